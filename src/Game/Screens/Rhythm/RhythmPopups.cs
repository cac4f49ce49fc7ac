/*
 * Pauses a running song and edits the rhythm game's options. The pause popup reads what it shows
 * from the Setting of MinigameRhythmLogicManager and, after closing itself, hands control back
 * through ResumeGame or GameOver. The two option popups both work on MiniGameRhythmSaveData and
 * fetch it when they open. The larger one writes changes straight into that object and calls Save
 * on closing, while the smaller one edits its own number and writes it back on confirm.
 */
namespace Zorv.Screens;

/// <summary>The song rests. The back key doesn't choose between going on and giving up.</summary>
public sealed class UIPopup_MinigameRhythmPause : UIMinigameBgmInfo
{
    /// <summary>
    /// Runs parallel to DifficultyLabelSprite: the label at index 2 stands for VeryHard. With more
    /// than four labels bound, OnOpened would read past the end of this array for a song that isn't
    /// special.
    /// </summary>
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
        // A Hard song lights the label at index 1 and darkens the rest. A special song darkens
        // them all, and its own label below takes their place.
        for (var i = 0; i < DifficultyLabelSprite.Length; i++)
            DifficultyLabelSprite[i].SetActive(!game.Setting.IsSpecial && shown[i] == game.Setting.GameDifficulty);
        DifficultyLabelSpecial.SetActive(game.Setting.IsSpecial);
        // Without song info the labels keep the text they had.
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
    /// <summary>
    /// Null until the first OnOpened, which is why OnClosed asks before saving.
    /// </summary>
    private MiniGameRhythmSaveData RhythmSaveData = null!;

    [Bind] public ZorvButton closeButton = null!;
    [Bind] public OptionTabController TabController = null!;

    /// <summary>How it is played, and how it looks.</summary>
    [Bind] public SceneObject[] pages = [];

    /// <summary>
    /// Reads through to the save object, so setting a property here changes the save data in memory
    /// at once. The option must exist there before the popup opens.
    /// </summary>
    private MinigameRhythmOption RhythmOption => RhythmSaveData.RhythmOption!;

    public override bool HasBGM => false;

    protected override void OnCreate()
    {
        base.OnCreate();
        closeButton.onClick.Set(OnBack);
        // The items on the page that isn't showing are inactive; without includeInactive they
        // would be missed and never filled.
        items = GetComponentsInChildren<UIPopup_Option_Item>(includeInactive: true);
        TabController.Initialize();
        // Tab numbers start at 1 and pages at 0, so tab 1 switches pages[0]. A tab numbered 0
        // would give index -1.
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
        // A case needs both the option type and the matching item class. An item that fits neither
        // is left as it was laid out.
        switch (item.OptionType)
        {
            case OptionType.NoteSpeed when item is UIPopup_MinigameOption_NoteSpeed:
                // The two number items get their current value twice, whereas the toggles below
                // get the current value and the list of choices.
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

    /// <summary>
    /// The items report their changes here. The value comes boxed, as a number or as an enum, and
    /// Convert.ToInt32 takes both, turning null into 0. The switch then casts the number back to
    /// the enum of that option.
    /// </summary>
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

    /// <summary>
    /// The number being edited. The save data stays untouched until OnClickConfirm, so leaving
    /// through cancel or the X drops it.
    /// </summary>
    private int offsetSettingValue;

    [Bind] public ZorvButton CancelButton = null!;
    [Bind] public ZorvButton ConfirmButton = null!;
    [Bind] public ZorvButton ButtonX = null!;
    [Bind] public ZorvButton ResetButton = null!;
    [Bind] public Label offsetValueLabel = null!;
    [Bind] public ButtonActivator PlusButtonActivator = null!;
    [Bind] public ButtonActivator MinusButtonActivator = null!;

    public override bool HasBGM => false;

    /// <summary>
    /// All changes go through this setter, which keeps number, label and buttons in step. At 20, a
    /// further plus asks for 21, is clamped to 20, and leaves the plus button inactive because 20
    /// &lt; 20 is false. A stored offset outside the range is clamped in the same way when it is
    /// shown.
    /// </summary>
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
        // The increment reads and writes the property, not the field, so the limit and the label
        // are taken care of.
        PlusButtonActivator.onClick.Add(() => OffsetSettingValue++);
        MinusButtonActivator.onClick.Add(() => OffsetSettingValue--);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Set through the property so that the label and both buttons match from the start.
        OffsetSettingValue = ClientSaveDataRepository.Instance.Get<MiniGameRhythmSaveData>().RhythmOption!.OffsetLevel;
    }

    public void OnClickConfirm()
    {
        var save = ClientSaveDataRepository.Instance.Get<MiniGameRhythmSaveData>();
        save.RhythmOption!.OffsetLevel = OffsetSettingValue;
        // Saved before OnBack, which on its own is what the cancel button calls.
        save.Save();
        OnBack();
    }

    public override void Sample() => ClientSaveDataRepository.Instance.Initialize();
}
