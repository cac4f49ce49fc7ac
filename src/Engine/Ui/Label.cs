/*
 * Lays out a text in its widget's box and turns it into textured quads. Changes to the text or its
 * style end in Reflow, which marks the layout as stale; Arrange reads and breaks the text again
 * when a size is asked for or OnFill draws. How text and box meet depends on the overflow: Clamp
 * looks for the longest beginning that fits, Shrink for the largest scale, and the Grow kinds
 * resize the label. Draw works from the finished layout, so Arrange has to run before printedScale
 * or the line widths are used.
 */
using System.Numerics;

namespace Zorv.Engine;

/// <summary>
/// The order counts: Reflow recognises the kinds that resize the label by comparing with Grow, so
/// these must stay last.
/// </summary>
public enum Overflow
{
    /// <summary>Letters become smaller until the text fits.</summary>
    Shrink,

    /// <summary>What doesn't fit is left out, and "…" stands for it.</summary>
    Clamp,

    /// <summary>The label takes the text's size.</summary>
    Grow,

    /// <summary>The label keeps its width and takes the text's height.</summary>
    GrowHeight,
}

public enum TextAlign
{
    Left,
    Center,
    Right,
}

public enum VerticalAlign
{
    Top,
    Middle,
    Bottom,
}

public enum TextEffect
{
    None,
    Shadow,
    Outline,
}

/// <summary>Shows a text.</summary>
public class Label : Widget
{
    /// <summary>
    /// The steps of an outline, which draws the text once for each. Diagonals of 0.7 reach about as
    /// far as the straight ones: 0.7 both ways makes 0.99.
    /// </summary>
    private static readonly Vector2[] Around = [new(-1, 0), new(1, 0), new(0, -1), new(0, 1), new(-0.7f, -0.7f), new(-0.7f, 0.7f),
        new(0.7f, -0.7f), new(0.7f, 0.7f)];

    /// <summary>From one line to the next, in letter sizes.</summary>
    public const float LineScale = 1.2f;

    [Authored] private string text = "", key = "", font = "";
    [Authored] private bool isBold, hasMarkup = true;
    [Authored] private float fontSize = 40, lineSpacing, letterSpacing;
    [Authored] private int mostLines;
    [Authored] private Overflow overflow;
    [Authored] private TextAlign align = TextAlign.Center;
    [Authored] private VerticalAlign verticalAlign = VerticalAlign.Middle;
    [Authored] private TextEffect effect;
    [Authored] private Color effectColor = Color.Black;
    [Authored] private Vector2 effectDistance = new(2);

    private TextLayout? layout;
    /// <summary>
    /// True when the layout holds lines broken for the present text and style; Arrange still
    /// compares the label's size and the text version.
    /// </summary>
    private bool isBroken;
    private float printedScale = 1;
    /// <summary>
    /// Null until the key has been looked up once, which is how OnEnable knows that it still has
    /// to.
    /// </summary>
    private string? seenKeyText;

    /// <summary>How a key becomes a text of the player's language.</summary>
    public static Func<string, string> Localize { get; set; } = static key => key;

    /// <summary>To be called when the language has changed or its texts were loaded.</summary>
    public static void RefreshTexts()
    {
        foreach (var label in Scenes.FindAll<Label>(includeInactive: true))
            label.RefreshKey();
    }

    /// <summary>Writing it drops the key.</summary>
    public string Text
    {
        get => text;
        set
        {
            // With the key left in place, the next RefreshTexts would write over the new text.
            key = "";
            Write(value ?? "");
        }
    }

    /// <summary>Its text is taken at load and whenever the language changes.</summary>
    public string Key
    {
        get => key;
        set
        {
            key = value;
            if (SceneObject is { Scene.IsTemplate: false })
                RefreshKey();
        }
    }

    public string Font { get => font; set => Set(ref font, value); }
    public bool IsBold { get => isBold; set => Set(ref isBold, value); }

    /// <summary>Off for names and whatever else players write.</summary>
    public bool HasMarkup { get => hasMarkup; set => Set(ref hasMarkup, value); }

    /// <summary>What a player wrote, for a place inside a text with markup: nothing in it counts as a mark.</summary>
    public static string Unmarked(string text) => text.Replace("[", "[\u200B");
    public float FontSize { get => fontSize; set => Set(ref fontSize, value); }

    /// <summary>Added between lines and between letters.</summary>
    public float LineSpacing { get => lineSpacing; set => Set(ref lineSpacing, value); }
    public float LetterSpacing { get => letterSpacing; set => Set(ref letterSpacing, value); }

    /// <summary>0 for as many as fit.</summary>
    public int MostLines { get => mostLines; set => Set(ref mostLines, value); }
    public Overflow Overflow { get => overflow; set => Set(ref overflow, value); }
    public TextAlign Align { get => align; set => Set(ref align, value); }
    public VerticalAlign VerticalAlign { get => verticalAlign; set => Set(ref verticalAlign, value); }
    public TextEffect Effect { get => effect; set => Set(ref effect, value); }
    public Color EffectColor { get => effectColor; set => Set(ref effectColor, value); }
    public Vector2 EffectDistance { get => effectDistance; set => Set(ref effectDistance, value); }

    /// <summary>What the text covers.</summary>
    public Vector2 PrintedSize
    {
        get
        {
            var lines = Arrange();
            return new Vector2(lines.Width, HeightOf(lines.LineCount, fontSize * printedScale));
        }
    }

    /// <summary>Below 1 when letters had to shrink.</summary>
    public float PrintedScale
    {
        get
        {
            Arrange();
            return printedScale;
        }
    }

    /// <summary>False when a part of the text is left out.</summary>
    public bool IsWhole => Arrange().IsWhole && !isCut;

    public int LineCount => Arrange().LineCount;

    protected override Material UsualMaterial => Material.Text;

    private protected override bool IsText => true;

    public void RefreshKey()
    {
        if (key == "")
            return;
        seenKeyText = Localize(key);
        // Not through Text, which would drop the key.
        Write(seenKeyText);
    }

    private void Write(string value)
    {
        if (text == value)
            return;
        text = value;
        Reflow();
    }

    private void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        Reflow();
    }

    private void Reflow()
    {
        isBroken = false;
        MarkChanged();
        // The size of these labels follows from their text, so it is set at once and not first at
        // the next drawing: whoever reads Width or Height next finds the new one.
        if (overflow >= Overflow.Grow && SceneObject is { Scene.IsTemplate: false })
            Arrange();
    }

    protected internal override void OnEnable()
    {
        base.OnEnable();
        if (key != "" && seenKeyText == null)
            RefreshKey();
    }

    private FontFace? FaceOf(bool bold) => Fonts.Find(font, bold || isBold);

    /// <summary>
    /// Spacing lies between lines only: three lines of size 40 with a spacing of 4 take 3 × 48 + 2
    /// × 4 = 152.
    /// </summary>
    private float HeightOf(int lines, float size) => lines * LineHeight(size) + Math.Max(0, lines - 1) * lineSpacing;

    private static float LineHeight(float size) => size * LineScale;

    private Vector2 brokenFor;
    private int brokenVersion = -1;
    /// <summary>
    /// Needed beside the layout's own IsWhole, which can be true again once Clamp has laid out a
    /// shortened text.
    /// </summary>
    private bool isCut;

    private TextLayout Arrange()
    {
        var (room, lines) = (new Vector2(Width, Height), layout ??= new TextLayout());
        // The text version rises when faces are registered or the interface root is refreshed, so
        // letters are measured anew even if the label itself hasn't changed.
        if (isBroken && brokenFor == room && brokenVersion == Interface.TextVersion)
            return lines;
        isBroken = true;
        isCut = false;
        lines.Read(text, Color, isBold, hasMarkup);
        printedScale = 1;
        switch (overflow)
        {
            case Overflow.Grow:
                lines.Break(FaceOf(false), FaceOf(true), fontSize, 0, mostLines, letterSpacing);
                SetSize(new Vector2(MathF.Ceiling(lines.Width), HeightOf(lines.LineCount, fontSize)));
                break;
            case Overflow.GrowHeight:
                lines.Break(FaceOf(false), FaceOf(true), fontSize, Width, mostLines, letterSpacing);
                SetSize(new Vector2(Width, HeightOf(lines.LineCount, fontSize)));
                break;
            case Overflow.Clamp:
                // A number of lines has one spacing fewer, so one is added to the height before
                // dividing. Height 100, size 40 and spacing 4 give 104.5 / 52, so two lines, which
                // take exactly 100. One line stays however low the label is.
                var most = Math.Max(1, (int)((Height + lineSpacing + 0.5f) / (LineHeight(fontSize) + lineSpacing)));
                Clamp(lines, mostLines > 0 ? Math.Min(mostLines, most) : most);
                break;
            default:
                Shrink(lines);
                break;
        }
        // Taken after SetSize. With the size from before, a label that has just grown would count
        // as stale at the next call.
        brokenFor = new Vector2(Width, Height);
        brokenVersion = Interface.TextVersion;
        return lines;
    }

    private void Clamp(TextLayout lines, int most)
    {
        if (Fits(text))
            return;
        isCut = true;
        // Halves the range between a beginning taken to fit and one that is too long: of 10
        // characters it tries 5, then 7 or 2. The lower end of 0 is taken untested, so a label too
        // small even for "…" still gets it.
        var (enough, tooMuch) = (0, text.Length);
        while (tooMuch - enough > 1)
        {
            var middle = (enough + tooMuch) / 2;
            if (Fits(Beginning(middle)))
                enough = middle;
            else
                tooMuch = middle;
        }
        // The last try may have been one that failed, and Fits leaves its result in the layout, so
        // the winner is laid out once more.
        Fits(Beginning(enough));

        string Beginning(int length) => text[..length].TrimEnd() + "…";

        bool Fits(string part)
        {
            lines.Read(part, Color, isBold, hasMarkup);
            lines.Break(FaceOf(false), FaceOf(true), fontSize, Width, most, letterSpacing);
            return lines.IsWhole;
        }
    }

    private void Shrink(TextLayout lines)
    {
        if (Fits(1))
            return;
        // Seven halvings bring the range from 0.9 down to about 0.007, with 0.55 tried first, then
        // 0.775 or 0.325. The scale of 0.1 is used even when the text doesn't fit at it.
        var (low, high) = (0.1f, 1f);
        for (var i = 0; i < 7; i++)
        {
            var middle = (low + high) / 2;
            if (Fits(middle))
                low = middle;
            else
                high = middle;
        }
        Fits(low);

        bool Fits(float scale)
        {
            printedScale = scale;
            // One line never breaks, it only shrinks.
            lines.Break(FaceOf(false), FaceOf(true), fontSize * scale, mostLines == 1 ? 0 : Width, mostLines, letterSpacing);
            // A single line above half scale may be taller than the label: size 40 has a line
            // height of 48, which passes from a Height of 37 on, as 37 × 1.3 is 48.1. Other texts
            // may stand out by half a unit.
            return lines.IsWhole && lines.Width <= Width + 0.5f
                && (lines.LineCount <= 1 && scale > 0.5f && LineHeight(fontSize * scale) <= Height * 1.3f
                    || HeightOf(lines.LineCount, fontSize * scale) <= Height + 0.5f);
        }
    }

    /// <summary>Where a letter of the text begins, by its index; the end for one beyond.</summary>
    public Vector2 PlaceOf(int index)
    {
        var lines = Arrange();
        var at = lines.Letters.FindIndex(letter => letter.Index >= index);
        var last = lines.Letters.Count > 0 ? lines.Letters[^1] : default;
        var (line, x) = at >= 0 ? (lines.Letters[at].Line, lines.Letters[at].X)
            : last.CodePoint == '\n' ? (last.Line + 1, 0) : (last.Line, last.X + last.Advance);
        return new Vector2(StartOf(lines, line) + x, TopOf(lines) - line * (LineHeight(fontSize * printedScale) + lineSpacing));
    }

    private float StartOf(TextLayout lines, int line)
    {
        var (box, width) = (LocalBox, line < lines.LineCount ? lines.LineWidths[line] : 0);
        return align switch { TextAlign.Left => box.Left, TextAlign.Right => box.Right - width, _ => box.Center.X - width / 2 };
    }

    private float TopOf(TextLayout lines)
    {
        // A text taller than the box runs over at the bottom when aligned to the top, at the top
        // when aligned to the bottom, and evenly at both ends in the middle.
        var (box, height) = (LocalBox, HeightOf(lines.LineCount, fontSize * printedScale));
        return verticalAlign switch
        {
            VerticalAlign.Top => box.Top,
            VerticalAlign.Bottom => box.Bottom + height,
            _ => box.Center.Y + height / 2
        };
    }

    protected override void OnFill(WidgetGeometry into)
    {
        if (text == "")
            return;
        if (overflow is Overflow.Shrink or Overflow.Clamp || !isBroken)
            isBroken &= brokenFor == new Vector2(Width, Height);
        // The colour may have changed since the text was read.
        isBroken &= layout?.Styles is [var first, ..] && first.Color == Color;
        var lines = Arrange();
        // The effect is added first, so that the letters lie over it. Its alpha is multiplied by
        // the label's, so that it fades along with the text.
        if (effect != TextEffect.None)
        {
            var color = (effectColor * new Color(1, 1, 1, Color.A)).ToBytes();
            // Up is positive here, so the sign is turned: a distance of 2, 2 puts the shadow 2 to
            // the right and 2 down.
            if (effect == TextEffect.Shadow)
                Draw(into, lines, new Vector2(effectDistance.X, -effectDistance.Y), color);
            else
                foreach (var way in Around)
                    Draw(into, lines, way * effectDistance, color);
        }
        Draw(into, lines, default, null);
    }

    private void Draw(WidgetGeometry into, TextLayout lines, Vector2 way, uint? oneColor)
    {
        var size = fontSize * printedScale;
        // Glyphs are asked for in pixels of the window: a letter of size 40 with 2 units to the
        // pixel takes a glyph of 20.
        var pixel = InterfaceRoot.UnitsPerPixel;
        var (top, lineHeight) = (TopOf(lines), LineHeight(size));
        var letters = lines.Letters;
        for (var i = 0; i < letters.Count; i++)
        {
            var letter = letters[i];
            if (letter.CodePoint == '\n')
                continue;
            var style = lines.Styles[letter.Style];
            if (Fonts.Find(font, style.IsBold) is not FontFace face)
                continue;
            var letterSize = size * style.Scale;
            var x = StartOf(lines, letter.Line) + letter.X;
            // The middle of ascent and descent lies in the middle of the line.
            var y = top - letter.Line * (lineHeight + lineSpacing) - lineHeight / 2 - (face.Ascent - face.Descent) / 2 * size
                + style.Rise * size;
            var color = oneColor ?? style.Color.ToBytes();
            // Spaces and letters without a picture add no quad here, but still get their part of
            // an underline or a strike.
            if (letter.CodePoint != ' '
                && GlyphAtlas.TryGet(face, letter.CodePoint, Math.Max(1, (int)MathF.Round(letterSize / pixel)), out var glyph)
                && glyph.Size.X > 0)
            {
                // Whole pixels keep letters sharp.
                var (left, bottom) = (Snap(x, pixel) + glyph.Offset.X * pixel + way.X, Snap(y, pixel) + glyph.Offset.Y * pixel + way.Y);
                var (right, upper) = (left + glyph.Size.X * pixel, bottom + glyph.Size.Y * pixel);
                into.Add(glyph.Page, new Box2(left, bottom, right, upper), new Vector4(glyph.Uv.X, glyph.Uv.W, glyph.Uv.Z, glyph.Uv.Y),
                    color);
                if (style.IsItalic)
                {
                    // These are the corners of the quad just added, so this must follow Add
                    // directly. They slant about the base line y: a corner 30 above it moves 6 to
                    // the right, one below it to the left.
                    var corners = into.Vertices.AsSpan(into.QuadCount * 4 - 4, 4);
                    foreach (ref var corner in corners)
                        corner.Position.X += (corner.Position.Y - y) * 0.2f;
                }
            }
            if (style.IsUnderlined)
                Line(x, y - 0.12f * size, color);
            if (style.IsStruck)
                Line(x, y + 0.3f * size, color);

            // A letter draws its own stretch of the line, as long as its advance. The thickness is
            // at least one pixel, or small text could lose the line.
            void Line(float from, float at, uint lineColor) =>
                into.Add(Texture.White, new Box2(from + way.X, at + way.Y, from + letter.Advance + way.X,
                    at + way.Y + Math.Max(pixel, size * 0.06f)), new Vector4(0, 1, 1, 0), lineColor);
        }
    }

    /// <summary>
    /// To the nearest multiple of the step: 7.3 with a step of 2 becomes 8.
    /// </summary>
    private static float Snap(float value, float step) => MathF.Round(value / step) * step;
}
