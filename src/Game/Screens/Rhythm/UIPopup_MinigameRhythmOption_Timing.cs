/*
 * Finds the player's tap offset in three steps, of which currentStep tells the one shown: an
 * example, the measuring itself, and the result to adjust. Begin restarts the metronome and the
 * clock for the first two steps. In the second, each press goes through OnClickTimingButton to
 * Accept, which fills one place of userInputTiming. When the places are full, their mean becomes
 * OffsetOptionValue and ShowMeasured brings up the third step. Only confirming there hands the
 * value to the option given to Initialize, which has to be called before the popup is used.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>Measures by how much the player taps early or late: a bar runs over a mark once in two seconds.</summary>
public sealed class UIPopup_MinigameRhythmOption_Timing : UIBase
{
    /// <summary>Of a cycle, in milliseconds. The beat comes in its last quarter.</summary>
    private const int Cycle = 2000, Beat = 1500;

    /// <summary>
    /// In sixtieths of a second, so half a second either way. A measured tap stays within -29 to
    /// 29; the ends are reached only by the buttons or through Initialize.
    /// </summary>
    private const int Limit = 30;

    private int[] userInputTiming = [];
    /// <summary>
    /// lastInputTimingInSecond holds the time of the last accepted tap in milliseconds, counted
    /// from measurementStartedTime.
    /// </summary>
    private int userInputIndex, lastInputTimingInSecond, currentStep, offsetOptionValue;
    private double measurementStartedTime;
    /// <summary>
    /// Two sources, so that the sound of a tap doesn't take the place of the running metronome's
    /// clip.
    /// </summary>
    private SoundSource metronome = null!, taps = null!;
    private UIPopup_MinigameOption_NoteTiming? uiMinigameTimingOption;
    private Routine? measuring;

    [Bind] public Label OffsetLevelValueLabel = null!;
    [Bind] public SceneObject Set_1 = null!;
    [Bind] public SceneObject Set_2 = null!;
    [Bind] public SceneObject Set_3 = null!;
    [Bind] public ZorvButton CancelButton = null!;
    [Bind] public ZorvButton StartButton = null!;
    [Bind] public ZorvButton ButtonX = null!;
    [Bind] public ClipPlayer NoteTimingExampleAnimation = null!;
    [Bind] public ClipPlayer NoteTimingAnimation = null!;
    [Bind] public ParticleEffect TouchEffect = null!;
    [Bind] public ZorvButton TimingButton = null!;
    /// <summary>
    /// Its length sets how many taps are asked for.
    /// </summary>
    [Bind] public Label[] TimingResults = [];
    [Bind] public ButtonActivator DecreaseOne = null!;
    [Bind] public ButtonActivator IncreaseOne = null!;
    [Bind] public ZorvButton ResetButton = null!;
    [Bind] public ZorvButton Set3CancelButton = null!;
    [Bind] public ZorvButton Set3ConfirmButton = null!;

    public SoundClip? MetronomeClip;
    public SoundClip? TouchRightTimingSFX;
    public SoundClip? TouchNormalSFX;

    public override bool HasBGM => false;

    /// <summary>Sixtieths of a second; above 0 for an early tap.</summary>
    public int OffsetOptionValue
    {
        get => offsetOptionValue;
        // Every change passes through here, which keeps the label and the two buttons in step with
        // the value. From 30, one more is clamped to 30, and IncreaseOne is inactive there.
        set
        {
            offsetOptionValue = Math.Clamp(value, -Limit, Limit);
            OffsetLevelValueLabel.Text = $"{offsetOptionValue}";
            DecreaseOne.IsActive = offsetOptionValue > -Limit;
            IncreaseOne.IsActive = offsetOptionValue < Limit;
        }
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        metronome = SceneObject.AddComponent<SoundSource>();
        metronome.Loop = true;
        taps = SceneObject.AddComponent<SoundSource>();
        CancelButton.onClick.Add(OnBack);
        ButtonX.onClick.Set(OnBack);
        StartButton.onClick.Add(OnClickStartMeasureTiming);
        // Taken when the finger goes down; waiting for a click would add the time the button is
        // held.
        TimingButton.onPress.Add(() => OnClickTimingButton(true));
        DecreaseOne.onClick.Add(() => OffsetOptionValue--);
        IncreaseOne.onClick.Add(() => OffsetOptionValue++);
        ResetButton.onClick.Add(() => OffsetOptionValue = 0);
        Set3CancelButton.onClick.Add(ShowExample);
        Set3ConfirmButton.onClick.Add(OnClickApplyAndClose);
    }

    public void Initialize(int offsetVal, UIPopup_MinigameOption_NoteTiming? item)
    {
        uiMinigameTimingOption = item;
        OffsetOptionValue = offsetVal;
        var volume = MinigameAudioManager.VolumeOf(DeviceSaveDataRepository.Instance.Get<DeviceOption>().FXS, 0.5f);
        metronome.Volume = volume;
        taps.Volume = volume;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        ShowExample();
    }

    private void ShowStep(int step)
    {
        currentStep = step;
        Set_1.SetActive(step == 1);
        Set_2.SetActive(step == 2);
        Set_3.SetActive(step == 3);
    }

    /// <summary>
    /// Also the way back from the third step, so it drops all former taps. OffsetOptionValue is
    /// left as it is.
    /// </summary>
    private void ShowExample()
    {
        BGMPlayer.Instance.Pause(true);
        ShowStep(1);
        userInputIndex = 0;
        lastInputTimingInSecond = 0;
        userInputTiming = new int[TimingResults.Length];
        foreach (var label in TimingResults)
            label.Text = "-";
        Begin(NoteTimingExampleAnimation);
    }

    public void OnClickStartMeasureTiming()
    {
        ShowStep(2);
        Begin(NoteTimingAnimation);
    }

    /// <summary>One at a time, and none that outlives the popup.</summary>
    private void Begin(ClipPlayer player)
    {
        StopRoutine(measuring);
        measuring = StartRoutine(Measure(player));
    }

    private IEnumerator Measure(ClipPlayer player)
    {
        metronome.Stop();
        metronome.Clip = MetronomeClip;
        // The zero of the clock lies one second ahead. A tap before it gives a negative time,
        // which Accept refuses.
        measurementStartedTime = Time.Steady + 1;
        // Heard when it is due, whichever picture asked for it.
        metronome.PlayInTime(0, moment => moment - measurementStartedTime);
        // The picture starts half a second before the clock's zero, so the first beat, at 1500,
        // comes about two seconds into the clip.
        yield return new WaitRealSeconds(0.5f);
        player.Stop();
        player.Play("UIAni_Mini_Rhythm_OptionNoteTiming");
    }

    public void OnClickTimingButton(bool pressed)
    {
        // The second step stays up for a moment after the last tap, so the index has to be checked
        // too, or a further tap would write past the array.
        if (!pressed || currentStep != 2 || userInputIndex >= userInputTiming.Length)
            return;
        var time = (int)((Time.Steady - measurementStartedTime) * 1000);
        if (!Accept(time))
        {
            Play(TouchNormalSFX);
            return;
        }
        TouchEffect.Play();
        Play(TouchRightTimingSFX);
        if (userInputIndex < userInputTiming.Length)
            return;
        // Whole division drops the fraction towards 0: four taps with a sum of 23 give 5, and -23
        // gives -5. An empty array can't get here, as the check above returns first.
        OffsetOptionValue = userInputTiming.Sum() / userInputTiming.Length;
        StopRoutine(measuring);
        measuring = StartRoutine(ShowMeasured());
    }

    /// <summary>One tap a cycle, in the half around its beat. The value is its earliness in sixtieths of a second.</summary>
    public bool Accept(int milliseconds)
    {
        // A tap at 1560 is accepted; one at 1800 is refused, being no more than 1000 later. Even a
        // tap at 1999 blocks only up to 2999, and the next half opens at 3001, so no cycle is lost
        // to the one before.
        if (milliseconds <= lastInputTimingInSecond + 1000 || milliseconds % Cycle <= 1000)
            return false;
        // Times 3 / 50 is 60 / 1000 in whole numbers. A tap at 1440 is 60 ms early and gives 3;
        // one at 3560 is 60 ms late and gives -3.
        var value = (Beat - milliseconds % Cycle) * 3 / 50;
        userInputTiming[userInputIndex] = value;
        TimingResults[userInputIndex].Text = $"{value}";
        lastInputTimingInSecond = milliseconds;
        userInputIndex++;
        return true;
    }

    private void Play(SoundClip? clip)
    {
        taps.Clip = clip;
        taps.Play();
    }

    private IEnumerator ShowMeasured()
    {
        // Leaves the last label in sight before the set is changed.
        yield return new WaitRealSeconds(0.4f);
        metronome.Stop();
        BGMPlayer.Instance.Pause(false);
        ShowStep(3);
    }

    public void OnClickApplyAndClose()
    {
        if (uiMinigameTimingOption != null)
            uiMinigameTimingOption.SetValueFromAutosetResult(OffsetOptionValue);
        OnBack();
    }

    /// <summary>However it is left, the lobby's music goes on.</summary>
    public override void OnClosed()
    {
        base.OnClosed();
        StopRoutine(measuring);
        metronome.Stop();
        // The third step has already let the music go on, and 0 means that the popup isn't open.
        if (currentStep is 1 or 2)
            BGMPlayer.Instance.Pause(false);
        currentStep = 0;
    }

    public override void Sample()
    {
        // Comes first, since Initialize reads the volume from the saved options.
        DeviceSaveDataRepository.Instance.Initialize();
        Initialize(4, null);
    }
}
