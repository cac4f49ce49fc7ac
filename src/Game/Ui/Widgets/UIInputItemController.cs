/*
 * Raises and lowers a chosen count between minCount and CanInputCount. A tap goes straight to
 * Step; a press only sets the pressed state and the direction, and Update then calls Step at
 * shrinking intervals until release or the limit. Step announces itself with
 * ClickExpendablesMessage, which UIMaxMinButtonController hears to redraw its buttons. IsInputItem
 * holds the direction and must be set before IsCanNotInput is read, as the limit depends on it.
 */
namespace Zorv.Ui;

/// <summary>A chosen count has changed.</summary>
public sealed class ClickExpendablesMessage(UIInputItemController material) : BaseMessage
{
    public UIInputItemController Material { get; } = material;
}

/// <summary>
/// Sent by every SetCountButtons, so it follows single steps too and not just the two buttons.
/// </summary>
public sealed class ClickMaxMinButtonMessage : BaseMessage;

/// <summary>A count that taps raise and lower, and a held button ever faster.</summary>
public class UIInputItemController : Behaviour
{
    /// <summary>
    /// In seconds: the first held step comes after 0.2, the next after 0.19, and so on down to one
    /// step a frame.
    /// </summary>
    private const float FirstDelay = 0.2f, Faster = 0.01f;

    [Bind(Optional = true)] public Label? CanInputCountLabel;
    [Bind(Optional = true)] public Label? InputCountLabel;

    private float pressInputDelayTime = FirstDelay, duration;
    private bool pressed;

    public long CanInputCount { get; set; }
    public long InputCount { get; set; }
    public bool IsInputItem { get; private set; }
    public bool IsFillData { get; protected set; }

    /// <summary>The least that may stay chosen.</summary>
    public long minCount { get; set; }

    protected virtual bool IsDragging => false;

    protected virtual bool CanAddIngredient => true;

    /// <summary>
    /// With minCount 0 and a stock of 3, adding works at 0, 1 and 2, removing at 3, 2 and 1.
    /// </summary>
    protected virtual bool IsCanNotInput => IsInputItem ? InputCount >= CanInputCount : minCount >= InputCount;

    public void OnClickItem()
    {
        IsInputItem = true;
        OnClickAddIngredient();
    }

    public void OnClickTakeOutItem()
    {
        IsInputItem = false;
        OnClickRemoveIngredient();
    }

    public virtual void OnClickAddIngredient()
    {
        IsInputItem = true;
        if (!IsCanNotInput)
            Step(1);
    }

    public virtual void OnClickRemoveIngredient()
    {
        IsInputItem = false;
        if (!IsCanNotInput)
            Step(-1);
    }

    public void OnPressItem(bool press) => OnPressAddIngredient(press);

    public void OnPressTakeOutItem(bool press) => OnPressRemoveIngredient(press);

    public virtual void OnPressAddIngredient(bool press) => Hold(true, press);

    public virtual void OnPressRemoveIngredient(bool press) => Hold(false, press);

    private void Hold(bool isAdding, bool press)
    {
        IsInputItem = isAdding;
        pressed = press;
        // Each new press starts slow again, whatever speed the last one reached.
        pressInputDelayTime = FirstDelay;
    }

    /// <summary>A hidden button doesn't report its release.</summary>
    protected override void OnDisable() => pressed = false;

    private void Step(int count)
    {
        // The count moves only where the label is bound, but the message goes out either way.
        if (InputCountLabel != null && (pressed == false || InputCount >= minCount))
        {
            InputCount += count;
            InputCountLabel.Text = $"{InputCount}";
        }
        MessagingSystem.Instance.TriggerMessage(new ClickExpendablesMessage(this));
    }

    protected override void Update()
    {
        if (IsDragging)
            return;
        if (!pressed)
        {
            duration = 0;
            return;
        }
        duration += Time.Delta;
        if (duration <= pressInputDelayTime)
            return;
        // Normally one step a frame. If the subtraction takes the delay below zero, the loop may
        // run once more, which sets it to exactly 0.
        while (!IsCanNotInput && (!IsInputItem || CanAddIngredient))
        {
            Step(IsInputItem ? 1 : -1);
            duration = 0;
            pressInputDelayTime = pressInputDelayTime > 0 ? pressInputDelayTime - Faster : 0;
            if (pressInputDelayTime >= 0)
                return;
        }
        // Reached at the limit: the hold ends and a new press is needed.
        pressed = false;
    }
}

/// <summary>With buttons for the most and the least, which show when they can't act.</summary>
public class UIMaxMinButtonController : UIInputItemController
{
    public enum Active
    {
        On,
        Off,
    }

    [Bind(Optional = true)] public SceneObject[] Plus = [];
    [Bind(Optional = true)] public SceneObject[] Minus = [];
    [Bind(Optional = true)] public SceneObject[] Max = [];
    [Bind(Optional = true)] public SceneObject[] Min = [];

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Hear<ClickExpendablesMessage>(_ => SetCountButtons());
    }

    public void OnClickMax()
    {
        // Sets the count without Step, so no ClickExpendablesMessage goes out.
        InputCount = CanInputCount;
        SetCountButtons();
    }

    public void OnClickMin()
    {
        InputCount = minCount;
        SetCountButtons();
    }

    public virtual void SetCountButtons()
    {
        if (InputCountLabel != null)
            InputCountLabel.Text = $"{InputCount}";
        var (canRaise, canLower) = (InputCount < CanInputCount, InputCount > 1);
        Show(Plus, canRaise);
        Show(Max, canRaise);
        Show(Minus, canLower);
        Show(Min, canLower);
        MessagingSystem.Instance.TriggerMessage(new ClickMaxMinButtonMessage());
    }

    private static void Show(SceneObject[] looks, bool isOn)
    {
        // The enum value is the index: element 0 shows while the button can act, element 1 while
        // it can't, and an empty array does nothing.
        for (var i = 0; i < looks.Length; i++)
            looks[i].SetActive(i == (int)(isOn ? Active.On : Active.Off));
    }
}
