using System.Collections;

namespace Zorv.Screens;

/// <summary>The song rests. The back key doesn't choose between going on and giving up.</summary>
public sealed class UIPopup_MinigameRhythmPause : UIMinigameBgmInfo
{
    private static readonly Difficulty[] shown = [Difficulty.Normal, Difficulty.Hard, Difficulty.VeryHard, Difficulty.Extreme];

    [Bind] public ZorvButton ButtonX = null!;
    [Bind] public ZorvButton ContinueButton = null!;
    [Bind] public ZorvButton GiveUpButton = null!;
    [Bind] public SceneObject[] DifficultyLabelSprite = [];
    [Bind] public SceneObject DifficultyLabelSpecial = null!;
    [Bind] public Picture AlbumCoverTexture = null!;

    public override bool HasBGM => false;

    protected override void OnCreate()
    {
        base.OnCreate();
        ButtonX.onClick.Set(OnClickContinueGame);
        ContinueButton.onClick.Add(OnClickContinueGame);
        GiveUpButton.onClick.Add(OnClickGiveUp);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        var game = MinigameRhythmLogicManager.Instance;
        UIService.SetUITexture(AlbumCoverTexture, game.Setting.AlbumCoverPath, "");
        for (var i = 0; i < DifficultyLabelSprite.Length; i++)
            DifficultyLabelSprite[i].SetActive(!game.Setting.IsSpecial && shown[i] == game.Setting.GameDifficulty);
        DifficultyLabelSpecial.SetActive(game.Setting.IsSpecial);
        if (game.Setting.BgmInfo != null)
            SetData(game.Setting.BgmInfo);
    }

    public void OnClickContinueGame()
    {
        UIManager.Instance.Close(this);
        MinigameRhythmLogicManager.Instance.ResumeGame();
    }

    public void OnClickGiveUp()
    {
        UIManager.Instance.Close(this);
        MinigameRhythmLogicManager.Instance.GameOver();
    }

    public override void OnBack()
    {
    }

    public override void Sample() => RhythmSample.Win();
}

/// <summary>What the player wants of the rhythm game. Every change counts at once.</summary>
public sealed class UIPopup_MinigameRhythmOptionNew : UIBase
{
    private List<UIPopup_Option_Item> items = [];
    private MiniGameRhythmSaveData RhythmSaveData = null!;

    [Bind] public ZorvButton closeButton = null!;
    [Bind] public OptionTabController TabController = null!;

    /// <summary>How it is played, and how it looks.</summary>
    [Bind] public SceneObject[] pages = [];

    private MinigameRhythmOption RhythmOption => RhythmSaveData.RhythmOption!;

    public override bool HasBGM => false;

    protected override void OnCreate()
    {
        base.OnCreate();
        closeButton.onClick.Set(OnBack);
        items = GetComponentsInChildren<UIPopup_Option_Item>(includeInactive: true);
        TabController.Initialize();
        TabController.OnChanged += (isOn, tab) => pages[(int)tab - 1].SetActive(isOn);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        RhythmSaveData = ClientSaveDataRepository.Instance.Get<MiniGameRhythmSaveData>();
        foreach (var item in items)
            Fill(item);
        TabController.SetTab(OptionTab.Game);
    }

    private void Fill(UIPopup_Option_Item item)
    {
        switch (item.OptionType)
        {
            case OptionType.NoteSpeed when item is UIPopup_MinigameOption_NoteSpeed:
                item.Initialize(RhythmOption.NoteSpeed, RhythmOption.NoteSpeed, ChangedMinigameOption);
                break;
            case OptionType.NoteTiming when item is UIPopup_MinigameOption_NoteTiming:
                item.Initialize(RhythmOption.OffsetLevel, RhythmOption.OffsetLevel, ChangedMinigameOption);
                break;
            case OptionType.NoteColor when item is UIPopup_Option_Toggle:
                item.Initialize(RhythmOption.NotePresetIndex, Enum.GetValues<MinigameNoteColor>(), ChangedMinigameOption);
                break;
            case OptionType.NoteScale when item is UIPopup_Option_Toggle:
                item.Initialize(RhythmOption.NoteScaleOption, Enum.GetValues<MinigameNoteScale>(), ChangedMinigameOption);
                break;
            case OptionType.Fever when item is UIPopup_Option_Toggle:
                item.Initialize(RhythmOption.FeverOn, Enum.GetValues<ToggleValue>(), ChangedMinigameOption);
                break;
            case OptionType.NoteSFX when item is UIPopup_Option_Toggle:
                item.Initialize(RhythmOption.SoundEffectOn, Enum.GetValues<ToggleValue>(), ChangedMinigameOption);
                break;
        }
    }

    public void ChangedMinigameOption(OptionType type, object value, float sliderValue)
    {
        var number = Convert.ToInt32(value);
        switch (type)
        {
            case OptionType.NoteSpeed: RhythmOption.NoteSpeed = number; break;
            case OptionType.NoteTiming: RhythmOption.OffsetLevel = number; break;
            case OptionType.NoteColor: RhythmOption.NotePresetIndex = (MinigameNoteColor)number; break;
            case OptionType.NoteScale: RhythmOption.NoteScaleOption = (MinigameNoteScale)number; break;
            case OptionType.Fever: RhythmOption.FeverOn = (ToggleValue)number; break;
            case OptionType.NoteSFX: RhythmOption.SoundEffectOn = (ToggleValue)number; break;
        }
    }

    /// <summary>There is no way to discard a change.</summary>
    public override void OnClosed()
    {
        base.OnClosed();
        RhythmSaveData?.Save();
    }

    public override void Sample()
    {
        ClientSaveDataRepository.Instance.Initialize();
        DeviceSaveDataRepository.Instance.Initialize();
    }
}

/// <summary>The offset alone, without measuring it.</summary>
public sealed class UIPopup_MinigameRhythmOption : UIBase
{
    private const int Limit = 20;

    private int offsetSettingValue;

    [Bind] public ZorvButton CancelButton = null!;
    [Bind] public ZorvButton ConfirmButton = null!;
    [Bind] public ZorvButton ButtonX = null!;
    [Bind] public ZorvButton ResetButton = null!;
    [Bind] public Label offsetValueLabel = null!;
    [Bind] public ButtonActivator PlusButtonActivator = null!;
    [Bind] public ButtonActivator MinusButtonActivator = null!;

    public override bool HasBGM => false;

    public int OffsetSettingValue
    {
        get => offsetSettingValue;
        set
        {
            offsetSettingValue = Math.Clamp(value, -Limit, Limit);
            offsetValueLabel.Text = $"{offsetSettingValue}";
            PlusButtonActivator.IsActive = offsetSettingValue < Limit;
            MinusButtonActivator.IsActive = offsetSettingValue > -Limit;
        }
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        CancelButton.onClick.Add(OnBack);
        ButtonX.onClick.Set(OnBack);
        ConfirmButton.onClick.Add(OnClickConfirm);
        ResetButton.onClick.Add(() => OffsetSettingValue = 0);
        PlusButtonActivator.onClick.Add(() => OffsetSettingValue++);
        MinusButtonActivator.onClick.Add(() => OffsetSettingValue--);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        OffsetSettingValue = ClientSaveDataRepository.Instance.Get<MiniGameRhythmSaveData>().RhythmOption!.OffsetLevel;
    }

    public void OnClickConfirm()
    {
        var save = ClientSaveDataRepository.Instance.Get<MiniGameRhythmSaveData>();
        save.RhythmOption!.OffsetLevel = OffsetSettingValue;
        save.Save();
        OnBack();
    }

    public override void Sample() => ClientSaveDataRepository.Instance.Initialize();
}

/// <summary>Measures by how much the player taps early or late: a bar runs over a mark once in two seconds.</summary>
public sealed class UIPopup_MinigameRhythmOption_Timing : UIBase
{
    /// <summary>Of a cycle, in milliseconds. The beat comes in its last quarter.</summary>
    private const int Cycle = 2000, Beat = 1500;

    private const int Limit = 30;

    private int[] userInputTiming = [];
    private int userInputIndex, lastInputTimingInSecond, currentStep, offsetOptionValue;
    private double measurementStartedTime;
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
        measurementStartedTime = Time.Steady + 1;
        // Heard when it is due, whichever picture asked for it.
        metronome.PlayInTime(0, moment => moment - measurementStartedTime);
        yield return new WaitRealSeconds(0.5f);
        player.Stop();
        player.Play("UIAni_Mini_Rhythm_OptionNoteTiming");
    }

    public void OnClickTimingButton(bool pressed)
    {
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
        OffsetOptionValue = userInputTiming.Sum() / userInputTiming.Length;
        StopRoutine(measuring);
        measuring = StartRoutine(ShowMeasured());
    }

    /// <summary>One tap a cycle, in the half around its beat. The value is its earliness in sixtieths of a second.</summary>
    public bool Accept(int milliseconds)
    {
        if (milliseconds <= lastInputTimingInSecond + 1000 || milliseconds % Cycle <= 1000)
            return false;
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
        if (currentStep is 1 or 2)
            BGMPlayer.Instance.Pause(false);
        currentStep = 0;
    }

    public override void Sample()
    {
        DeviceSaveDataRepository.Instance.Initialize();
        Initialize(4, null);
    }
}
