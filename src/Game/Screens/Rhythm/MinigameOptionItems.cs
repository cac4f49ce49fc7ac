/*
 * Two option rows of the rhythm game, for note speed and note timing, which work alike. Initialize
 * takes the current value and wires the buttons; a property setter clamps each value and updates
 * label and buttons. The setters report nothing themselves: the change methods set the property
 * first and then pass the clamped result to onChangedValue. The timing row can also open a popup
 * that gets the row itself, through which a measured value can come back.
 */
namespace Zorv.Screens;

/// <summary>How fast notes come nearer, in tenths; the player reads it without the first two.</summary>
public sealed class UIPopup_MinigameOption_NoteSpeed : UIPopup_Option_Item
{
    private const int minSpeedValue = 30, maxSpeedValue = 90;

    private int speedOptionValue;

    [Bind] public ButtonActivator DecreaseOne = null!;
    [Bind] public ButtonActivator DecreasePointOne = null!;
    [Bind] public ButtonActivator IncreasePointOne = null!;
    [Bind] public ButtonActivator IncreaseOne = null!;
    [Bind] public Label SpeedValueLabel = null!;

    public int SpeedOptionValue
    {
        get => speedOptionValue;
        set
        {
            // Everything below uses the clamped value, so label and buttons can't disagree with
            // what is stored.
            speedOptionValue = Math.Clamp(value, minSpeedValue, maxSpeedValue);
            SpeedValueLabel.Text = FormatToFirstDecimal(speedOptionValue);
            // Both decrease buttons go by the limit alone, not by their step: at 35 the button for
            // -10 is still active and leads to 30.
            DecreaseOne.IsActive = DecreasePointOne.IsActive = speedOptionValue > minSpeedValue;
            IncreaseOne.IsActive = IncreasePointOne.IsActive = speedOptionValue < maxSpeedValue;
        }
    }

    /// <summary>
    /// Takes 20 off and splits the rest into whole and tenth: 30 reads "1.0", 45 reads "2.5" and 90
    /// reads "7.0". Below 20 the remainder could be negative, which the setter's lower limit of 30
    /// rules out.
    /// </summary>
    public static string FormatToFirstDecimal(int val) => $"{(val - 20) / 10}.{(val - 20) % 10}";

    public override void Initialize(object current, object? reference, Action<OptionType, object, float>? changedValueAction)
    {
        // Setting the property only fills the display, so the starting value isn't reported as a
        // change.
        SpeedOptionValue = (int)current;
        DecreaseOne.onClick.Set(() => ChangeValue(-10));
        DecreasePointOne.onClick.Set(() => ChangeValue(-1));
        IncreasePointOne.onClick.Set(() => ChangeValue(1));
        IncreaseOne.onClick.Set(() => ChangeValue(10));
        onChangedValue = changedValueAction;
    }

    private void ChangeValue(int val)
    {
        SpeedOptionValue += val;
        // Reads the property again instead of adding val itself: 85 plus 10 is stored and reported
        // as 90.
        onChangedValue?.Invoke(OptionType, SpeedOptionValue, 0);
    }
}

/// <summary>By how much notes come earlier, in sixtieths of a second. It can be measured.</summary>
public sealed class UIPopup_MinigameOption_NoteTiming : UIPopup_Option_Item
{
    private const int Limit = 30;

    private int offsetOptionValue;

    [Bind] public ButtonActivator DecreaseOne = null!;
    [Bind] public ButtonActivator IncreaseOne = null!;
    [Bind] public Label OffsetLevelValueLabel = null!;
    [Bind] public ZorvButton ResetButton = null!;
    [Bind] public ZorvButton UIPopupTimingButton = null!;

    public int OffsetOptionValue
    {
        get => offsetOptionValue;
        set
        {
            // The range is the same on both sides of zero, from -30 to 30, so the reset to 0
            // always fits.
            offsetOptionValue = Math.Clamp(value, -Limit, Limit);
            OffsetLevelValueLabel.Text = $"{offsetOptionValue}";
            DecreaseOne.IsActive = offsetOptionValue > -Limit;
            IncreaseOne.IsActive = offsetOptionValue < Limit;
        }
    }

    public override void Initialize(object current, object? reference, Action<OptionType, object, float>? changedValueAction)
    {
        OffsetOptionValue = (int)current;
        DecreaseOne.onClick.Set(() => Change(OffsetOptionValue - 1));
        IncreaseOne.onClick.Set(() => Change(OffsetOptionValue + 1));
        ResetButton.onClick.Set(() => Change(0));
        UIPopupTimingButton.onClick.Set(OnClickPopupUITiming);
        onChangedValue = changedValueAction;
    }

    /// <summary>
    /// Steps, reset and measured results all pass through here, so each is clamped before it is
    /// reported.
    /// </summary>
    private void Change(int value)
    {
        OffsetOptionValue = value;
        onChangedValue?.Invoke(OptionType, OffsetOptionValue, 0);
    }

    /// <summary>
    /// Takes the result as a new value, not as an addition: with 5 set and a result of 8 the offset
    /// becomes 8.
    /// </summary>
    public void SetValueFromAutosetResult(int resultValue) => Change(resultValue);

    private void OnClickPopupUITiming() =>
        UIManager.Instance.OpenAsync<UIPopup_MinigameRhythmOption_Timing>(popup => popup.Initialize(OffsetOptionValue, this));
}
