using System.Globalization;
using System.Text;

namespace Zorv.Engine;

/// <summary>How a stretch of text looks. `Scale` and `Rise` serve raised and lowered letters.</summary>
public readonly record struct TextStyle(Color Color, bool IsBold, bool IsItalic, bool IsUnderlined, bool IsStruck, float Scale = 1,
    float Rise = 0);

/// <summary>A letter in its place: `X` and the line's number. Spaces and breaks have places, too.</summary>
public readonly record struct PlacedLetter(int CodePoint, int Style, float X, float Advance, int Line, int Index);

/// <summary>
/// Breaks a text into lines and finds each letter's place. Everything is measured at the design size, so a text breaks alike in every
/// window.
/// </summary>
public sealed class TextLayout
{
    /// <summary>Letters.</summary>
    private const int LeastLastLine = 4;

    private readonly List<(int CodePoint, int Style, int Index)> letters = [];
    private readonly List<float> widths = [];

    public List<TextStyle> Styles { get; } = [];

    public List<PlacedLetter> Letters { get; } = [];

    /// <summary>One a line.</summary>
    public IReadOnlyList<float> LineWidths => widths;

    public int LineCount => widths.Count;

    public float Width { get; private set; }

    /// <summary>False when lines had to be left out.</summary>
    public bool IsWhole { get; private set; }

    /// <summary>Markup: [RRGGBB] and [-], [b], [i], [u], [s], [sub], [sup], each with its end in the form [/b]; [c] does nothing.</summary>
    public void Read(string text, Color color, bool isBold, bool hasMarkup)
    {
        letters.Clear();
        Styles.Clear();
        var style = new TextStyle(color, isBold, false, false, false);
        Styles.Add(style);
        List<Color>? colors = null;
        for (var i = 0; i < text.Length;)
        {
            if (hasMarkup && text[i] == '[' && ReadMark(text, ref i, ref style, color, ref colors))
            {
                if (Styles[^1] != style)
                    Styles.Add(style);
                continue;
            }
            Rune.DecodeFromUtf16(text.AsSpan(i), out var rune, out var taken);
            if (rune.Value != '\r')
                letters.Add((rune.Value, Styles.Count - 1, i));
            i += taken;
        }
    }

    private static bool ReadMark(string text, ref int i, ref TextStyle style, Color color, ref List<Color>? colors)
    {
        var end = text.IndexOf(']', i);
        if (end < 0 || end - i > 10)
            return false;
        var mark = text.AsSpan(i + 1, end - i - 1);
        var isOn = mark.Length == 0 || mark[0] != '/';
        switch (isOn ? mark : mark[1..])
        {
            case "b": style = style with { IsBold = isOn }; break;
            case "i": style = style with { IsItalic = isOn }; break;
            case "u": style = style with { IsUnderlined = isOn }; break;
            case "s": style = style with { IsStruck = isOn }; break;
            case "sub": style = style with { Scale = isOn ? 0.7f : 1, Rise = isOn ? -0.2f : 0 }; break;
            case "sup": style = style with { Scale = isOn ? 0.7f : 1, Rise = isOn ? 0.35f : 0 }; break;
            case "c":
                // Texts of older tables frame colours with it.
                break;
            case "-" when isOn:
                if (colors is { Count: > 0 })
                    colors.RemoveAt(colors.Count - 1);
                style = style with { Color = colors is { Count: > 0 } ? colors[^1] : color };
                break;
            default:
                if (!isOn || mark.Length is not (6 or 8) || !Color.TryParse(mark, out var wanted))
                    return false;
                wanted = Engine.Styles.Toned(mark, wanted);
                // The text's own transparency holds for its marked parts, too.
                wanted = wanted.WithAlpha(wanted.A * color.A);
                (colors ??= []).Add(wanted);
                style = style with { Color = wanted };
                break;
        }
        i = end + 1;
        return true;
    }

    /// <summary>`width` 0 never breaks but at line ends; `mostLines` 0 takes all.</summary>
    public void Break(FontFace? regular, FontFace? bold, float size, float width, int mostLines, float spacing = 0)
    {
        Letters.Clear();
        widths.Clear();
        Width = 0;
        IsWhole = true;
        var (x, line, lineStart, breakAt, splitAt) = (0f, 0, 0, -1, -1);
        for (var i = 0; i < letters.Count; i++)
        {
            var (codePoint, styleIndex, index) = letters[i];
            if (codePoint == '\n')
            {
                Letters.Add(new(codePoint, styleIndex, x, 0, line, index));
                if (!End(Letters.Count))
                    return;
                continue;
            }
            var advance = AdvanceOf(i);
            if (width > 0 && x + advance > width + 0.01f && codePoint != ' ' && Letters.Count > lineStart)
            {
                // Back to the last place where the line may break; a word longer than the line is cut.
                var cut = breakAt > lineStart ? AtWord(WithCompany(breakAt, i - (Letters.Count - breakAt), lineStart))
                    : splitAt > lineStart ? splitAt : Letters.Count;
                i -= Letters.Count - cut;
                Letters.RemoveRange(cut, Letters.Count - cut);
                if (!End(cut))
                    return;
                i--;
                continue;
            }
            Letters.Add(new(codePoint, styleIndex, x, advance, line, index));
            x += advance;
            var next = i + 1 < letters.Count ? letters[i + 1].CodePoint : '\n';
            if (MayBreakAfter(codePoint, next))
                breakAt = Letters.Count;
            else if (MaySplitAfter(codePoint, next))
                splitAt = Letters.Count;
        }
        End(Letters.Count);

        float AdvanceOf(int letter)
        {
            var style = Styles[letters[letter].Style];
            return (style.IsBold ? bold : regular) is FontFace font
                ? GlyphAtlas.Advance(font, letters[letter].CodePoint, size * style.Scale) + spacing : 0;
        }

        // A paragraph's last line has room, and begins with a word rather than with a word's end.
        int AtWord(int cut)
        {
            if (BeginsWord(cut) || mostLines > 0 && line + 1 >= mostLines)
                return cut;
            var last = 0f;
            for (var next = cut; next < letters.Count && letters[next].CodePoint != '\n' && last <= width; next++)
                last += AdvanceOf(next);
            for (var at = cut - 1; at >= lineStart + (cut - lineStart + 1) / 2; at--)
            {
                last += AdvanceOf(at);
                if (last > width)
                    return cut;
                if (BeginsWord(at))
                    return at;
            }
            return cut;
        }

        bool End(int upTo)
        {
            // Spaces at a line's end take no room.
            var last = upTo - 1;
            while (last >= lineStart && Letters[last].CodePoint is ' ' or '\n')
                last--;
            var lineWidth = last < lineStart ? 0 : Letters[last].X + Letters[last].Advance - spacing;
            widths.Add(lineWidth);
            Width = Math.Max(Width, lineWidth);
            x = 0;
            lineStart = upTo;
            breakAt = splitAt = -1;
            line++;
            return IsWhole = mostLines <= 0 || line < mostLines || upTo >= letters.Count;
        }
    }

    /// <summary>
    /// A paragraph of long lines that would end with two or three letters parts earlier. `next` is the first letter after the cut.
    /// </summary>
    private int WithCompany(int cut, int next, int lineStart)
    {
        if (cut - lineStart < 2 * LeastLastLine)
            return cut;
        var left = 0;
        while (left < LeastLastLine && next + left < letters.Count && letters[next + left].CodePoint != '\n')
            left++;
        // At most half a line moves, so that it surely fits.
        for (var at = cut - (LeastLastLine - left); left < LeastLastLine && at >= lineStart + (cut - lineStart + 1) / 2; at--)
            if (MayBreakAfter(Letters[at - 1].CodePoint, Letters[at].CodePoint))
                return at;
        return cut;
    }

    /// <summary>Japanese has no spaces, but most of its words begin with another kind of letter than the word before ends with.</summary>
    private bool BeginsWord(int letter)
    {
        var before = letters[letter - 1].CodePoint;
        var first = letters[letter].CodePoint;
        return MayBreakAfter(before, first) && (" -\u200B、。！？…・：）」』】,.!?:)を".Contains((char)Math.Min(before, char.MaxValue))
            || "（「『【".Contains((char)Math.Min(first, char.MaxValue))
            || IsKatakana(first) || IsHiragana(before) && !IsHiragana(first) && before is not ('お' or 'ご'));
    }

    /// <summary>
    /// Korean and western words stay whole, and those in katakana; other Chinese and Japanese letters may part, but for signs that can't
    /// begin or end a line.
    /// </summary>
    private static bool MayBreakAfter(int codePoint, int next) =>
        MaySplitAfter(codePoint, next) && !(IsKatakana(codePoint) && IsKatakana(next));

    /// <summary>Also within a word in katakana, which is split where it is longer than a line.</summary>
    private static bool MaySplitAfter(int codePoint, int next)
    {
        if (codePoint is ' ' or '-' or '\u200B')
            return true;
        if (!IsIdeographic(codePoint) && !IsIdeographic(next))
            return false;
        return !"、。，．・：；？！）］｝」』】〉》〕ーぁぃぅぇぉっゃゅょァィゥェォッャュョ…‥!?),.:;]}%々".Contains((char)Math.Min(next, char.MaxValue))
            && !"（［｛「『【〈《〔([{¥￥$＄".Contains((char)Math.Min(codePoint, char.MaxValue));
    }

    private static bool IsHiragana(int codePoint) => codePoint is >= 0x3041 and <= 0x309F;

    private static bool IsKatakana(int codePoint) => codePoint is >= 0x30A1 and <= 0x30FA or 0x30FC;

    private static bool IsIdeographic(int codePoint) =>
        codePoint is >= 0x2E80 and <= 0x312F or >= 0x31F0 and <= 0xA4CF or >= 0xF900 and <= 0xFAFF or >= 0xFF00 and <= 0xFFEF or >= 0x20000
        and <= 0x3FFFF;

    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"{Letters.Count} letters in {LineCount} lines");
}
