/*
 * Plays a text into a label over unscaled time, so it goes on while the game is paused. Setting
 * OriginalText also derives the final text without commands; StartAnimation then resets the
 * progress, and Update turns elapsed time into calls of Step. Step reads the original text at
 * index, collects what is visible in a buffer and lets Show write it out. SetComplete puts the
 * final text in the label, whether the end was reached or a caller cuts the animation short.
 */
using System.Globalization;
using System.Text;

namespace Zorv.Ui;

/// <summary>
/// Reveals a label's text letter by letter. `[wa:500]` waits so many milliseconds, `[cls]` begins anew; other marks go to the label whole.
/// </summary>
public sealed class TypeWriterEffect : Behaviour
{
    private const string Pause = "[wa:", Clear = "[cls]";

    public float IntervalTime = 0.04f;
    /// <summary>
    /// Seconds, like the interval above; it replaces that interval after a line break instead of
    /// adding to it.
    /// </summary>
    public float LineIntervalTime = 0.2f;

    private readonly StringBuilder shown = new();
    private string originalText = "", handledText = "";
    private Label? text;
    private bool bStarted, bCompleted;
    private int index, lineCount;
    /// <summary>
    /// The moment up to which letters have been paid for, not the time of the last frame; a pause
    /// moves it into the future.
    /// </summary>
    private float prevTime;

    public Action? onComplete { get; set; }
    public Action? onTextChaged { get; set; }

    private Label? Text => text != null ? text : text = GetComponent<Label>();

    public string OriginalText
    {
        get => originalText;
        set => (originalText, handledText) = (value, RemoveCommands(value, false));
    }

    public float FontSize
    {
        get => Text?.FontSize ?? 0;
        set
        {
            if (Text is Label label)
                label.FontSize = value;
        }
    }

    public bool IsStarted() => bStarted;

    /// <summary>
    /// Once true, the answer is kept until StartAnimation. An empty text counts as complete without
    /// being started.
    /// </summary>
    public bool IsCompleted() => bCompleted || (bCompleted = handledText == "" || Text?.Text == handledText);

    /// <summary>For display or, with line breaks in place of new beginnings, for the log.</summary>
    public static string RemoveCommands(string text, bool isLog)
    {
        // In "Hi[wa:500] you" the mark spans 2 to 9, so eight characters go and "Hi you" is left.
        // A pause without its bracket cuts off the rest of the text.
        for (var at = text.IndexOf(Pause, StringComparison.Ordinal); at >= 0; at = text.IndexOf(Pause, StringComparison.Ordinal))
            text = text.IndexOf(']', at) is > 0 and var end ? text.Remove(at, end + 1 - at) : text[..at];
        if (isLog)
            return text.Replace(Clear, "\n");
        // Only what follows the last clearing remains: "a[cls]b[cls]c" gives "c", while the log
        // gets three lines.
        return text[(text.LastIndexOf(Clear, StringComparison.Ordinal) is >= 0 and var last ? last + Clear.Length : 0)..];
    }

    public void StartAnimation()
    {
        shown.Clear();
        bCompleted = false;
        index = 0;
        prevTime = Time.UnscaledNow;
        if (originalText == "")
        {
            SetComplete(true);
            return;
        }
        // Turns a written backslash and n into a real line break. It goes through the property so
        // that the final text is derived again and matches.
        OriginalText = originalText.Replace("\\n", "\n");
        lineCount = originalText.Count(static letter => letter == '\n') + 1;
        bStarted = true;
        Show();
    }

    public void SetComplete(bool invoke)
    {
        if (Text is Label label)
            label.Text = handledText;
        bCompleted = true;
        // Runs on each call that asks for it, even if the text was already complete.
        if (invoke)
            onComplete?.Invoke();
    }

    protected override void Update()
    {
        if (bCompleted || !bStarted || Text == null || originalText == "")
            return;
        // Time that lies ahead is a pause.
        for (var count = (int)((Time.UnscaledNow - prevTime) / Math.Max(IntervalTime, 0.001f)); count > 0 && !bCompleted; count--)
            Step();
    }

    private void Step()
    {
        // Reached when the buffer never equalled the final text, as with an unclosed pause;
        // SetComplete then replaces what was shown.
        if (index >= originalText.Length)
        {
            SetComplete(true);
            return;
        }
        // Marks in a row cost no time of their own, except that a pause ends the step. A bracket
        // that is never closed is revealed like a letter.
        while (index < originalText.Length && originalText[index] == '[' && originalText.IndexOf(']', index) is > 0 and var end)
        {
            var mark = originalText[index..(end + 1)];
            index = end + 1;
            if (mark.StartsWith(Pause, StringComparison.Ordinal)
                && int.TryParse(mark.AsSpan(Pause.Length, mark.Length - Pause.Length - 1), CultureInfo.InvariantCulture,
                    out var milliseconds))
            {
                // For "[wa:500]" the three digits between prefix and bracket are parsed, and the
                // next letter is due half a second later.
                prevTime += milliseconds / 1000f;
                return;
            }
            if (mark == Clear)
                shown.Clear();
            else
                shown.Append(mark);
        }
        if (index < originalText.Length)
        {
            var letter = originalText[index++];
            shown.Append(letter);
            prevTime += letter == '\n' ? LineIntervalTime : IntervalTime;
        }
        Show();
        // Comes before the check for the end, so the last letter is announced ahead of onComplete.
        onTextChaged?.Invoke();
        if (shown.Length == handledText.Length && shown.Equals(handledText))
            SetComplete(true);
    }

    /// <summary>The label takes its final number of lines from the start.</summary>
    private void Show()
    {
        var lines = 1;
        // Counts the lines reached so far and pads with the rest. "A\nB" has two, so after "A" one
        // empty line is added, and after the break none.
        for (var i = 0; i < index && i < originalText.Length; i++)
            lines += originalText[i] == '\n' ? 1 : 0;
        Text!.Text = shown + new string('\n', Math.Max(0, lineCount - lines));
    }
}
