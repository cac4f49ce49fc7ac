/*
 * Lays out a text in which marked words carry a smaller reading above them. Setting OriginalText
 * first cuts it into chunks that fit the line width, with chunks of their own for line breaks,
 * then gives each text chunk a pooled label placed after the one before. Without typing they all
 * appear at once; with it, OnTypeComplete brings the next chunk when one has ended, and
 * SetComplete cuts this short. regionLabel is switched off and serves as the template for style,
 * width and pivot. Chunks are measured while parsing, so after a change to regionLabel the text
 * has to be set again.
 */
using System.Numerics;
using System.Text;

namespace Zorv.Ui;

/// <summary>
/// A text in which words may carry their reading above them: `[ruby=かん]漢[/ruby]`. Each piece is a label of its own, placed line by line.
/// </summary>
public sealed class ZorvPhoneticText : Behaviour
{
    /// <summary>
    /// Either a piece of text, with or without a reading, or a line break, whose text is empty.
    /// </summary>
    public sealed record ZorvTextChunk(string Text, string PhoneticText = "", bool IsNewLine = false)
    {
        public bool HasPhonetic => PhoneticText != "";

        public override string ToString() => $"[{HasPhonetic}:{Text}/{PhoneticText}]";
    }

    private const string phoneticStart = "[ruby=", phoneticEnd = "[/ruby]";
    /// <summary>
    /// Stands for a line without limit, when the label grows with its text.
    /// </summary>
    private const float WithoutEnd = 100000;

    [Bind(Optional = true)] public Label regionLabel = null!;

    private readonly ComponentPool<Label> labelPool = new();
    /// <summary>
    /// One list for each line, from top to bottom. The last is empty right after a line break.
    /// </summary>
    private readonly List<List<Label>> displayedLabels = [];
    private readonly List<Label> phoneticLabels = [];
    private readonly List<ZorvTextChunk> chunks = [];
    private string originalText = "";
    private bool poolInitialized;
    /// <summary>
    /// Width still free on the line being filled. AddMarked and SplitTextChunk take from it,
    /// BreakLine fills it up again.
    /// </summary>
    private float leftWidth;

    public Action? onComplete { get; set; }

    public bool UseTypeWriter { get; set; }

    public bool HasTypeWriter => regionLabel.GetComponent<TypeWriterEffect>() != null;

    /// <summary>
    /// The size chunks are measured and shown with: regionLabel's own, or the smaller one that
    /// FitFontSize settles on.
    /// </summary>
    public float FontSize { get; private set; }

    public int CurrentChunkIndex { get; private set; }

    /// <summary>
    /// True between a line break and the next text chunk, which then goes below the label before it
    /// and not beside it.
    /// </summary>
    public bool IsNewLine { get; private set; }

    public IReadOnlyList<ZorvTextChunk> Chunks => chunks;

    /// <summary>
    /// Breaks stand between lines, so two of them make three lines.
    /// </summary>
    public int LineCount => chunks.Count == 0 ? 0 : chunks.Count(static chunk => chunk.IsNewLine) + 1;

    public Vector2 Pivot { get => regionLabel.Pivot; set => regionLabel.Pivot = value; }

    public void SetUILabelFontSize(float size) => regionLabel.FontSize = size;

    public string OriginalText
    {
        get => originalText;
        set
        {
            originalText = value;
            ParseText();
            StartDisplay();
        }
    }

    protected override void OnCreate()
    {
        if (regionLabel == null)
            regionLabel = GetComponentInChildren<Label>(includeInactive: true)!;
    }

    private ComponentPool<Label> LabelPool
    {
        get
        {
            if (!poolInitialized)
                labelPool.Initialize(regionLabel, 1, SceneObject);
            poolInitialized = true;
            return labelPool;
        }
    }

    public Label? GetFirstDisplayedLabel() => displayedLabels is [[var first, ..], ..] ? first : null;

    /// <summary>
    /// Passes over empty lines at the end: right after a break this is still the last label of the
    /// line above, from which DisplayChunk takes the next height.
    /// </summary>
    public Label? GetLastDisplayedLabel() => displayedLabels.FindLast(static line => line.Count > 0) is [.., var last] ? last : null;

    // Cutting the text into pieces and lines.

    private float FullWidth => regionLabel.Overflow == Overflow.Grow ? WithoutEnd : regionLabel.Width;

    private FontFace? Face => Fonts.Find(regionLabel.Font, regionLabel.IsBold);

    private void ParseText()
    {
        chunks.Clear();
        // Width and font size have to stand before the first chunk is cut, since measuring reads
        // both.
        leftWidth = FullWidth;
        IsNewLine = false;
        FontSize = regionLabel.FontSize;
        if (originalText == "")
            return;
        if (regionLabel.Overflow == Overflow.Shrink)
            FitFontSize();
        var rest = originalText;
        while (rest.IndexOf(phoneticStart, StringComparison.Ordinal) is >= 0 and var start)
        {
            var (close, end) = (rest.IndexOf(']', start), rest.IndexOf(phoneticEnd, start, StringComparison.Ordinal));
            // A mark without its end is plain text.
            if (close < 0 || end < close)
                break;
            // "a[ruby=x]b[/ruby]c" gives plain "a", then "b" with the reading "x", and leaves "c"
            // for the next round.
            AddPlain(rest[..start]);
            AddMarked(new ZorvTextChunk(rest[(close + 1)..end], rest[(start + phoneticStart.Length)..close]));
            rest = rest[(end + phoneticEnd.Length)..];
        }
        AddPlain(rest);
    }

    private void FitFontSize()
    {
        var (layout, plain) = (new TextLayout(), TypeWriterEffect.RemoveCommands(originalText, true));
        // Goes down in steps of 2 until the broken text fits the height. From 24 the last size
        // tried is 4; if that is too large as well, the text keeps 2 without a further test.
        for (; FontSize > 2; FontSize -= 2)
        {
            layout.Read(plain, Color.White, regionLabel.IsBold, regionLabel.HasMarkup);
            layout.Break(Face, Face, FontSize, regionLabel.Width, 0, regionLabel.LetterSpacing);
            if (layout.LineCount * (FontSize * Label.LineScale + regionLabel.LineSpacing) <= regionLabel.Height + 0.5f)
                return;
        }
    }

    /// <summary>A word with a reading is never broken.</summary>
    private void AddMarked(ZorvTextChunk chunk)
    {
        var width = Measure(chunk.Text);
        // Breaks only if something already stands on the line. A word wider than a whole line
        // sticks out of its own, and leftWidth goes below zero, so the next letter that follows
        // moves to a new line.
        if (width > leftWidth && leftWidth < FullWidth)
            BreakLine();
        leftWidth -= width;
        chunks.Add(chunk);
    }

    private void BreakLine()
    {
        chunks.Add(new ZorvTextChunk("", IsNewLine: true));
        leftWidth = FullWidth;
    }

    private void AddPlain(string text)
    {
        var pieces = text.Split('\n');
        for (var i = 0; i < pieces.Length; i++)
        {
            // Blank lines collapse.
            if (pieces[i] == "")
                continue;
            for (var rest = pieces[i]; rest != "";)
            {
                var head = SplitTextChunk(ref rest);
                // Empty when not even the first letter fits behind what is on the line; then only
                // the break is added.
                if (head != "")
                    chunks.Add(new ZorvTextChunk(head));
                if (rest != "")
                    BreakLine();
            }
            // The break belongs to the piece before it, so "a\n\nb" gives a, one break and b.
            if (i < pieces.Length - 1)
                BreakLine();
        }
    }

    /// <summary>
    /// Has to count as SplitTextChunk does, advance plus letter spacing for each code point, or
    /// words and plain text would disagree about the space left. Without a font face the width is
    /// 0.
    /// </summary>
    private float Measure(string text) =>
        Face is FontFace face ? text.EnumerateRunes()
        .Sum(rune => GlyphAtlas.Advance(face, rune.Value, FontSize) + regionLabel.LetterSpacing) : 0;

    /// <summary>Takes what still fits on the line. At least one letter goes on an empty one, or it would never end.</summary>
    private string SplitTextChunk(ref string rest)
    {
        var (x, at, face) = (0f, 0, Face);
        var isEmptyLine = leftWidth >= FullWidth;
        // Index of the last letter that may begin a line, to which the cut can go back.
        var lineStart = 0;
        while (at < rest.Length)
        {
            // A short markup tag takes no width and is passed over whole: in "[FF0000]" the
            // closing bracket is 7 places on. If it is more than 12 places away, the bracket
            // counts as a letter.
            if (rest[at] == '[' && regionLabel.HasMarkup && rest.IndexOf(']', at) is > 0 and var end && end - at <= 12)
            {
                at = end + 1;
                continue;
            }
            // Reads whole code points, so a surrogate pair is measured once and not cut in two.
            Rune.DecodeFromUtf16(rest.AsSpan(at), out var rune, out var length);
            var next = x + (face == null ? 0 : GlyphAtlas.Advance(face, rune.Value, FontSize) + regionLabel.LetterSpacing);
            if (!LocalizeService.WrapCharacters.Contains(rest[at], StringComparison.Ordinal))
                lineStart = at;
            // Suppose "。" may not begin a line and only "ab" of "ab。" fits. At "。" lineStart is
            // still 1, so the cut goes back there: "a" stays and "b。" moves down.
            if (next > leftWidth + 0.01f && (at > 0 || !isEmptyLine))
            {
                // Signs that may not begin a line take the letter before them along.
                if (lineStart > 0)
                    at = lineStart;
                break;
            }
            x = next;
            at = at + length;
        }
        var head = rest[..at];
        // x may still count letters that were given back. That does no harm, since the rest is
        // then not empty and AddPlain's BreakLine sets the width anew.
        leftWidth = leftWidth - x;
        rest = rest[at..];
        return head;
    }

    // Showing the pieces.

    private void Reset()
    {
        regionLabel.Enabled = false;
        IsNewLine = false;
        CurrentChunkIndex = 0;
        foreach (var label in phoneticLabels.Concat(displayedLabels.SelectMany(static line => line)))
        {
            label.Text = "";
            labelPool.AddObject(label);
        }
        phoneticLabels.Clear();
        displayedLabels.Clear();
    }

    private void StartDisplay()
    {
        Reset();
        if (chunks.Count == 0)
            return;
        // Typing starts with the first chunk alone; OnTypeComplete brings the others one by one.
        if (UseTypeWriter && HasTypeWriter)
            DisplayChunk(chunks[0], true);
        else
            DisplayAll();
    }

    private void DisplayAll()
    {
        foreach (var chunk in chunks)
            DisplayChunk(chunk, false);
        // A line break repositions the line it ends, but nothing follows the last line.
        RepositionLastLine();
    }

    /// <summary>Also ends the typing.</summary>
    public void SetComplete()
    {
        // Half-typed labels go back to the pool first, then the whole text is laid out anew.
        Reset();
        DisplayAll();
        // Math.Max keeps the index at 0 for an empty text.
        CurrentChunkIndex = Math.Max(0, chunks.Count - 1);
        onComplete?.Invoke();
    }

    /// <summary>
    /// On the last chunk of a typed text the label's own effect decides, otherwise the index does.
    /// An empty text counts as completed, as 0 &gt;= -1.
    /// </summary>
    public bool IsCompleted() =>
        CurrentChunkIndex == chunks.Count - 1 && UseTypeWriter
        && GetLastDisplayedLabel()?.GetComponent<TypeWriterEffect>() is TypeWriterEffect typing
        ? typing.IsCompleted() : CurrentChunkIndex >= chunks.Count - 1;

    /// <summary>
    /// A pooled label may still have the parent, edges and state of its last use, so these are set
    /// afresh. A word hangs below this text, a reading below its word's label and so moves with it.
    /// </summary>
    private Label TakeLabel(Transform parent)
    {
        var label = LabelPool.GetObject()!;
        label.SceneObject.SetActive(true);
        label.Enabled = true;
        label.Transform.SetParent(parent, keepWorld: false);
        label.Edges = default;
        label.Pivot = regionLabel.Pivot;
        return label;
    }

    private void DisplayChunk(ZorvTextChunk chunk, bool isTyped)
    {
        if (chunk.IsNewLine)
        {
            IsNewLine = true;
            // Has to come before the new list is added, because it works on the last one.
            RepositionLastLine();
            displayedLabels.Add([]);
            // A break has nothing to type, so the next chunk follows at once.
            if (isTyped)
                OnTypeComplete();
            return;
        }
        // Asked before the new label joins its line; afterwards the answer would be that label
        // itself.
        var before = GetLastDisplayedLabel();
        var label = TakeLabel(Transform);
        label.Overflow = Overflow.Grow;
        label.FontSize = FontSize;
        label.Align = regionLabel.Align;
        label.LineSpacing = regionLabel.LineSpacing;
        label.LetterSpacing = regionLabel.LetterSpacing;
        var typing = label.GetComponent<TypeWriterEffect>();
        if (!isTyped || typing == null)
        {
            label.Text = TypeWriterEffect.RemoveCommands(chunk.Text, false);
            if (typing != null)
            {
                // The label may come from a text that was cut short, and is asked whether it has ended.
                typing.Enabled = false;
                typing.OriginalText = chunk.Text;
                typing.SetComplete(false);
            }
        }
        else
        {
            typing.onComplete = OnTypeComplete;
            typing.onTextChaged = RepositionLastLine;
            typing.Enabled = true;
            typing.OriginalText = chunk.Text;
        }
        // Read only for its effect, before Width and Height are used for placing.
        _ = label.PrintedSize;
        if (displayedLabels.Count == 0)
            displayedLabels.Add([]);
        // A new line starts at x = 0, lower by the height of the label before. On the same line
        // the step depends on the pivot: the former width for a left one, the new width for a
        // right one, half of both for a centred one, so widths of 40 and 60 stand 50 apart.
        if (before == null)
            label.Transform.LocalPosition = Vector3.Zero;
        else if (IsNewLine)
            label.Transform.LocalPosition = new Vector3(0, before.Transform.LocalPosition.Y - before.Height, 0);
        else
            label.Transform.LocalPosition =
                before.Transform.LocalPosition with
                {
                    X = before.Transform.LocalPosition.X + Pivot.X switch
                    {
                        0.5f => (before.Width + label.Width) / 2,
                        1 => label.Width,
                        _ => before.Width
                    }
                };
        displayedLabels[^1].Add(label);
        IsNewLine = false;
        // A typed chunk gets its reading only when its word is complete, from OnTypeComplete.
        if (isTyped && typing != null)
            typing.StartAnimation();
        else if (chunk.HasPhonetic)
            SetPhoneticLabelData(chunk, TakeLabel(label.Transform), label);
    }

    /// <summary>Centred and right-aligned lines move as they grow.</summary>
    private void RepositionLastLine()
    {
        // With a left pivot a label's place depends only on those before it, so nothing has to
        // move.
        if (displayedLabels is not [.., { Count: > 0 } line] || Pivot.X == 0)
            return;
        // Widths of 40 and 60 make 100: centred labels go to -30 and 20, right-aligned ones to -60
        // and 0. The height is the first label's.
        var (total, x, y) = (line.Sum(static label => label.Width), 0f, line[0].Transform.LocalPosition.Y);
        foreach (var label in line)
        {
            label.Transform.LocalPosition = new Vector3(Pivot.X == 0.5f ? x + label.Width / 2 - total / 2 : x + label.Width - total, y, 0);
            x += label.Width;
        }
    }

    /// <summary>Half as large, directly above its word.</summary>
    private void SetPhoneticLabelData(ZorvTextChunk chunk, Label reading, Label word)
    {
        reading.Overflow = Overflow.Shrink;
        reading.FontSize = (int)(FontSize * 0.5f);
        reading.Align = TextAlign.Center;
        reading.MostLines = 1;
        reading.LineSpacing = 0;
        reading.LetterSpacing = 0;
        // The box is only as wide as the word, and Overflow.Shrink makes a longer reading smaller
        // so that it doesn't run over its neighbours.
        reading.SetSize(new Vector2(word.Width, (int)(regionLabel.FontSize * 0.5f) + 1));
        if (reading.GetComponent<TypeWriterEffect>() is TypeWriterEffect typing)
            typing.Enabled = false;
        reading.Text = chunk.PhoneticText;
        // Measured from the word's pivot, which the reading shares. A top pivot lifts it by its
        // own height, a bottom one by the word's, any other by half of both: heights of 30 and 16
        // give 23.
        reading.Transform.LocalPosition = new Vector3(0,
            Pivot.Y switch { 1 => reading.Height, 0 => word.Height, _ => (word.Height + reading.Height) / 2 }, 0);
        phoneticLabels.Add(reading);
    }

    private void OnTypeComplete()
    {
        // A line break comes through here too, but has no reading, so only the index moves on.
        if (CurrentChunkIndex < chunks.Count && chunks[CurrentChunkIndex] is { HasPhonetic: true } chunk
            && GetLastDisplayedLabel() is Label word)
            SetPhoneticLabelData(chunk, TakeLabel(word.Transform), word);
        // Raised before the next chunk is shown, because a line break calls back into this method
        // at once and would otherwise be shown again and again. After the last chunk the index
        // equals the count, which IsCompleted takes as done.
        CurrentChunkIndex++;
        if (CurrentChunkIndex < chunks.Count)
            DisplayChunk(chunks[CurrentChunkIndex], true);
        else
            onComplete?.Invoke();
    }
}
