/*
 * Lets the player edit a text while its scene object has the focus. Update reads the keys each
 * frame and edits through Insert and Remove; both assign Value, whose setter filters the text,
 * refreshes the label and runs OnChange. The caret is an index into the text's UTF-16 units, while
 * Limit counts whole code points. The caret's widget is made when first needed and then only
 * moved, shown or hidden.
 */
using System.Numerics;
using System.Text;

namespace Zorv.Engine;

/// <summary>A line or block of text that the player writes.</summary>
public sealed class TextInput : Behaviour, ITouchHandler
{
    [Authored] private string value = "";
    private int caret;
    /// <summary>
    /// Seconds of the caret's blinking; set to 0 by edits and focus changes so that it shows at
    /// once.
    /// </summary>
    private float blink;
    private Widget? mark;

    public Label? Label { get; set; }

    /// <summary>Shown while nothing is written.</summary>
    public Label? Hint { get; set; }

    /// <summary>Characters; 0 for no limit.</summary>
    public int Limit { get; set; }

    public bool IsMultiline { get; set; }

    public bool IsPassword { get; set; }

    /// <summary>Characters that may be written; null for all.</summary>
    public Func<Rune, bool>? Accepts { get; set; }

    public List<EventCall> OnChange { get; set; } = [];

    public List<EventCall> OnSubmit { get; set; } = [];

    public bool IsFocused => InterfaceInput.Focus == SceneObject;

    public string Value
    {
        get => value;
        set
        {
            // From here on `value` is the filtered text and `this.value` the field. An assignment
            // that filters down to the present text changes nothing and runs no OnChange.
            value = Cut(value ?? "", Limit);
            if (this.value == value)
                return;
            this.value = value;
            // Must come before Show, which asks the label for the caret's place and needs an index
            // within the new text.
            caret = Math.Min(caret, value.Length);
            Show();
            OnChange.Execute();
        }
    }

    private string Cut(string text, int most)
    {
        var kept = new StringBuilder();
        var count = 0;
        foreach (var rune in text.EnumerateRunes())
        {
            if (most > 0 && count >= most)
                break;
            // Refused characters don't count towards the limit: "a\nb" cut to 2 in a single line
            // gives "ab".
            if (Rune.IsControl(rune) && (rune.Value != '\n' || !IsMultiline) || Accepts?.Invoke(rune) == false)
                continue;
            kept.Append(rune);
            count++;
        }
        return kept.ToString();
    }

    protected internal override void OnCreate()
    {
        // What players write is never markup.
        if (Label != null)
            Label.HasMarkup = false;
        Show();
    }

    protected internal override void OnDisable()
    {
        if (IsFocused)
            InterfaceInput.SetFocus(null);
    }

    void ITouchHandler.OnClick()
    {
        if (!ActiveAndEnabled)
            return;
        // Wherever the click lands, writing goes on at the end.
        caret = value.Length;
        InterfaceInput.SetFocus(SceneObject);
    }

    void ITouchHandler.OnFocus(bool isFocused)
    {
        blink = 0;
        // Both gaining and losing the focus change the hint and the caret.
        Show();
    }

    protected internal override void Update()
    {
        if (!IsFocused)
            return;
        if (Input.Typed != "")
            Insert(Input.Typed);
        // The step is 2 for a surrogate pair, so that a character is erased whole and never leaves
        // half of itself.
        if (Input.IsPressed(Key.Erase) && caret > 0)
            Remove(caret - StepBefore(), StepBefore());
        if (Input.IsPressed(Key.Delete) && caret < value.Length)
            Remove(caret, StepAfter());
        if (Input.IsPressed(Key.Left) && caret > 0)
            caret -= StepBefore();
        if (Input.IsPressed(Key.Right) && caret < value.Length)
            caret += StepAfter();
        if (Input.IsPressed(Key.Home))
            caret = 0;
        if (Input.IsPressed(Key.End))
            caret = value.Length;
        if (Input.IsPressed(Key.Enter))
            Enter();
        if (Input.IsPressed(Key.Tab))
        {
            Input.TakeKeyboard();
            FocusNext();
            return;
        }
        blink += Time.UnscaledDelta;
        // Needed after edits, too: Insert moves the caret only after the setter has refreshed the
        // label.
        ShowMark();
    }

    /// <summary>The next field beside this one, round and round.</summary>
    private void FocusNext()
    {
        var fields = (Transform.Parent ?? Transform).SceneObject.GetComponentsInChildren<TextInput>();
        // Of three fields, the last leads to (2 + 1) % 3 = 0, the first. A lone field comes back
        // to itself.
        var next = fields[(fields.IndexOf(this) + 1) % fields.Count];
        next.caret = next.value.Length;
        InterfaceInput.SetFocus(next.SceneObject);
    }

    private int StepBefore() => caret > 1 && char.IsLowSurrogate(value[caret - 1]) ? 2 : 1;

    private int StepAfter() => caret + 1 < value.Length && char.IsHighSurrogate(value[caret]) ? 2 : 1;

    private void Enter()
    {
        if (IsMultiline)
        {
            Insert("\n");
            return;
        }
        // Runs while the field still has the focus, which is given up only afterwards.
        OnSubmit.Execute();
        InterfaceInput.SetFocus(null);
    }

    private void Insert(string text)
    {
        if (Limit > 0)
        {
            // What is written already stays; only the new letters are cut.
            var room = Limit - value.EnumerateRunes().Count();
            if (room <= 0)
                return;
            text = Cut(text, room);
        }
        var (before, at) = (value.Length, caret);
        Value = value.Insert(caret, text);
        // Moves by what was really added, since the filter may have refused letters.
        caret = Math.Clamp(at + value.Length - before, 0, value.Length);
        blink = 0;
    }

    private void Remove(int at, int count)
    {
        // Set first, so that the setter's refresh finds the caret where the removed text began.
        caret = at;
        Value = value.Remove(at, count);
        blink = 0;
    }

    private void Show()
    {
        if (Hint != null)
            Hint.SceneObject.SetActive(value == "" && !IsFocused);
        if (Label == null)
            return;
        // One star for each UTF-16 unit, so that the caret's index fits the stars as it fits the
        // text.
        Label.Text = IsPassword ? new string('*', value.Length) : value;
        ShowMark();
    }

    private void ShowMark()
    {
        if (Label == null || !IsFocused)
        {
            if (mark != null)
                mark.SceneObject.SetActive(false);
            return;
        }
        if (mark == null)
        {
            mark = new SceneObject("caret", Label.Transform) { Layer = SceneObject.Layer }.AddComponent<Plain>();
            mark.Pivot = new Vector2(0.5f, 1);
        }
        var place = Label.PlaceOf(caret);
        mark.Color = Label.Color;
        mark.Transform.LocalPosition = new Vector3(place, 0);
        mark.SetSize(new Vector2(4, Label.FontSize * Label.PrintedScale * 1.2f));
        // Visible in the first half of each second: at 0.3 and 1.2, but not at 0.7.
        mark.SceneObject.SetActive(blink % 1 < 0.5f);
    }
}

/// <summary>A rectangle of one colour.</summary>
public sealed class Plain : Widget
{
    /// <summary>
    /// The v edges run from 1 at the bottom to 0 at the top, because v counts from above.
    /// </summary>
    protected override void OnFill(WidgetGeometry into) => into.Add(Texture.White, LocalBox, new Vector4(0, 1, 1, 0), Color.ToBytes());
}
