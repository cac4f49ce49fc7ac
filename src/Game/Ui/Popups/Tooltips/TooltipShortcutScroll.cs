/*
 * Shows the ways to a thing as rows and takes the player there on a click. The controller measures
 * its frame once in OnCreate, and Resize later fits the frame to the number of rows, so it belongs
 * after the items are added. Each element turns one opener into a text, an availability and a
 * choice about stars: SetData calls SetDataInternal, which picks a case by the opener's type and
 * ends in SetPlace or a SetStage overload. The stars display reads the player's history for stages
 * and lights what was earned.
 */
namespace Zorv.Ui;

/// <summary>The ways to a thing. Its frame grows with them, up to four and a half rows.</summary>
public sealed class TooltipShortcutScrollController : ScrollViewController<UIOpenerBase>
{
    [Bind(Optional = true)] public Widget? resizeTarget;

    /// <summary>
    /// The height of the frame that isn't rows, added back in each Resize. It stays 0 when there is
    /// no frame or no panel to measure.
    /// </summary>
    private int dy;

    protected override void OnCreate()
    {
        base.OnCreate();
        // Measured here, before Resize changes the frame's height. A frame of 300 around a panel
        // of 260 with a softness of 5 gives 300 - 260 + 10 = 50.
        if (resizeTarget != null && Panel is Panel panel)
            dy = (int)MathF.Round(resizeTarget.Height - panel.Height + 2 * panel.ClipSoftness.Y, MidpointRounding.ToEven);
    }

    public void Resize()
    {
        if (resizeTarget == null)
            return;
        // With rows of 80 and a dy of 50, three rows give 50 + 240 = 290, while five or more stop
        // at 50 + 320 + 40 = 410.
        resizeTarget.Height = dy + (Count < 5 ? ItemSize * Count : 4 * ItemSize + ItemSize / 2);
        // Up to four rows fit whole, so dragging is off for them. Inactive children are included,
        // so that a row switched on later has the right setting.
        foreach (var drag in GetComponentsInChildren<DragScroll>(includeInactive: true))
            drag.Enabled = Count > 4;
        ResetScroll();
    }
}

/// <summary>One place: its name, whether the player can go there, and the stars that were earned.</summary>
public sealed class TooltipShortcutScrollElement : ScrollViewElement<UIOpenerBase>
{
    [Bind] public ButtonActivator shortcutButton = null!;
    [Bind] public SceneObject placeRoot = null!;
    [Bind] public Label placeLabel = null!;
    [Bind] public SceneObject stageRoot = null!;
    [Bind] public Label stageTypeLabel = null!;
    [Bind] public Label stageNameLabel = null!;
    [Bind(Optional = true)] public TooltipShortcutStarsDisplay? tooltipShortcutStarsDisplay;

    /// <summary>
    /// Kept for the click, which comes long after SetData; before the first SetData a click opens
    /// nothing.
    /// </summary>
    private UIOpenerBase? tooltipInfo;

    private static ZorvAccount Account => ZorvAccount.Instance;

    private static EventContentData Events => DataManager.Need<EventContentData>();

    protected override void OnCreate()
    {
        base.OnCreate();
        shortcutButton.onClick.Add(new EventCall(OnClickShortcut));
    }

    public override void SetData(UIOpenerBase opener)
    {
        tooltipInfo = opener;
        // The button is active only if the player can go there now. The same call fills the labels
        // and decides about the stars.
        shortcutButton.IsActive = SetDataInternal(opener, out var showStars);
        if (tooltipShortcutStarsDisplay != null)
            tooltipShortcutStarsDisplay.SceneObject.SetActive(showStars);
    }

    private void OnClickShortcut()
    {
        // Clearing comes before OpenUI, so that it doesn't touch what the opener brings up.
        UIManager.Instance.ClearNonStackedUI(null);
        tooltipInfo?.OpenUI();
    }

    /// <summary>
    /// Gives isAvailable back unchanged, so that a case can set the text and answer in one
    /// expression. Both roots are set, because the row may have shown a stage before.
    /// </summary>
    private bool SetPlace(string text, bool isAvailable)
    {
        stageRoot.SetActive(false);
        placeRoot.SetActive(true);
        placeLabel.Text = text;
        return isAvailable;
    }

    private void SetStage(string type, string name)
    {
        placeRoot.SetActive(false);
        stageRoot.SetActive(true);
        stageTypeLabel.Text = type;
        stageNameLabel.Text = name;
    }

    private static string Text(string key) => ScreenLooks.Localize(key);

    private static bool IsAvailable(OpenConditionContent content) => Account.OpenCondition.IsAvailable(content);

    /// <summary>
    /// Stricter in form than a plain lookup: a null result from Check counts as closed too.
    /// </summary>
    private static bool Opens(OpenConditionContent content) => Account.OpenCondition.Check(content) is { Condition: OpenCondition.Open };

    /// <summary>Tells whether the player can go there now.</summary>
    private bool SetDataInternal(UIOpenerBase opener, out bool showStars)
    {
        showStars = false;
        // Order matters where one type has several cases: the event shop must precede the plain
        // shop, and the two known dungeon categories the general one, or the wider case would take
        // them.
        switch (opener)
        {
            case ByNameUIOpener screen:
                return SetPlace(Text("UIPopup_Tooltip_Shortcut_" + screen.UIName), Account.OpenCondition.IsUIOpen(screen.UIName));
            case CampaignStageUIOpener stage: return SetStage(stage, out showStars);
            case EventStageUIOpener stage: return SetStage(stage, out showStars);
            case WeekDungeonStageUIOpener stage: return SetStage(stage, out showStars);
            case SchoolDungeonStageUIOpener stage: return SetStage(stage, out showStars);
            case ConquestUIOpener:
                // For the season cases the opener's UniqueId is the id of the event content, not
                // of a stage.
                return SetPlace(Text("UI_CONQUESTLOBBY_TITLE"),
                    SeasonIsAvailable(opener.UniqueId, EventContentType.Stage, needsTime: true));
            case DiceRaceUIOpener:
                return SetPlace(Text("UI_DiceRace_Title"), SeasonIsAvailable(opener.UniqueId, EventContentType.DiceRace, needsTime: false));
            case EventFortuneGachaShopUIOpener:
                return SetPlace(Text("Event_FortuneGacha_Shop_Title"),
                    SeasonIsAvailable(opener.UniqueId, EventContentType.FortuneGachaShop, needsTime: false));
            case WeekDungeonTypeUIOpener dungeon:
                return SetPlace(Text($"WeekDungeon_Title_{dungeon.Type}"), WeekDungeonTask.IsOpenForShortcut(dungeon.Type));
            case WeekDungeonCategoryUIOpener { Type: ContentType.WeekDungeon }:
                return SetPlace(Text("UI_WeekDungeon"), IsAvailable(OpenConditionContent.WeekDungeon));
            case WeekDungeonCategoryUIOpener { Type: ContentType.Chaser }:
                return SetPlace(Text("UI_WORK_BUTTON_Chaser"), IsAvailable(OpenConditionContent.WeekDungeon_Chase));
            case WeekDungeonCategoryUIOpener: return SetPlace("", false);
            case SecretStoneUIOpener:
                // Goes by the lock reason alone: the place is available when Check gives a result
                // whose reason is None.
                return SetPlace(Text("UI_Gacha_Title"),
                    Account.OpenCondition.Check(OpenConditionContent.Gacha) is { Reason: OpenConditionLockReason.None });
            // An event shop follows the open condition of its event's season, not that of the
            // ordinary shop, and is closed when no event is found.
            case ShopUIOpener { IsOfEvent: true } stalls:
                return SetPlace(Text($"Tooltip_Shop_{stalls.ShopCategory}"),
                    stalls.FindEvent() is EventContentSeasonInfo season && IsAvailable(season.OpenConditionContent));
            case ShopUIOpener shop: return SetPlace(Text($"Tooltip_Shop_{shop.ShopCategory}"), IsAvailable(OpenConditionContent.Shop));
            case ItemInventoryUIOpener inventory:
                return SetPlace(Text("Tooltip_ItemInventory_" + SuffixOf(inventory.UsingResultParcelType)), true);
            case ScenarioVolumeUIOpener volume: return SetVolume(volume.ScenarioModeId);
            case CraftUIOpener:
                return SetPlace(Text("UIPopup_Tooltip_Shortcut_UIShiftingCraft"), Opens(OpenConditionContent.ShiftingCraft));
            case AcademyUIOpener: return SetPlace(Text("UIPopup_Tooltip_Shortcut_UIAcademyLobby"), Opens(OpenConditionContent.Academy));
            case SchoolDungeonUIOpener:
                return SetPlace(Text("UIPopup_Tooltip_Shortcut_UISchoolDungeonLobby"), Opens(OpenConditionContent.SchoolDungeon));
            default: return false;
        }
    }

    private static string SuffixOf(ParcelType type) => type switch
    {
        ParcelType.Recipe => "SelectionItem",
        ParcelType.GachaGroup => "RandomItem",
        _ => "",
    };

    /// <summary>
    /// A season must exist and its open condition be met. With needsTime it must also be playable
    /// at the server's time; without it a season outside that time still counts.
    /// </summary>
    private static bool SeasonIsAvailable(long eventContentId, EventContentType type, bool needsTime) =>
        Events.TryGetSeasonInfo(eventContentId, type, out var season)
        && IsAvailable(season.OpenConditionContent) && (!needsTime || EventContentData.IsEventPlayable(season, ServerClock.Now));

    private bool SetStage(CampaignStageUIOpener opener, out bool showStars)
    {
        // Stars are shown for any stage that has info, even one not yet cleared; then they are all
        // dark. A stage without info becomes an empty place that can't be clicked.
        showStars = DataManager.Need<CampaignData>().GetStageInfo(opener.UniqueId) is not null;
        if (DataManager.Need<CampaignData>().GetStageInfo(opener.UniqueId) is not CampaignStageInfo stage)
            return SetPlace("", false);
        SetStage(Text("Tooltip_Campaign") + (stage.StageDifficulty == StageDifficulty.Hard ? "(Hard)" : ""), stage.GetStageNumber());
        tooltipShortcutStarsDisplay?.Initialize(opener);
        return CampaignService.IsOpenStage(stage, Account.CampaignInfo.StageHistoryDBs, Account.ScenarioHistory.ClearModeIds);
    }

    private bool SetStage(EventStageUIOpener opener, out bool showStars)
    {
        showStars = false;
        // The opener's UniqueId is tried as a stage first and only then, below, as an event, so a
        // stage wins if both exist.
        if (Events.TryGetStageInfo(opener.UniqueId, out var stage))
        {
            // Story stages of an event show no stars, though their history is still read below.
            showStars = stage.ContentType != ContentType.EventContentStoryStage;
            SetStage(Text("Tooltip_EventStage"), $"{Text($"Event_Difficulty_{stage.StageDifficulty}")} {stage.GetStageNumber()}");
            tooltipShortcutStarsDisplay?.Initialize(opener);
            // Three things must hold: the player has progress for the event, the season's open
            // condition is met, and the stage itself is open. The season check skips the time, and
            // the clock goes to IsOpenStage instead.
            return Account.EventContentInfo[stage.EventContentId] is EventContentObject progress
                && SeasonIsAvailable(stage.EventContentId, EventContentType.Stage, needsTime: false)
                && EventContentService.IsOpenStage(ServerClock.Now, stage, Account.ScenarioHistory.GroupHistoryDBs,
                    progress.StageHistoryDBs, progress.StagePoint, null);
        }
        if (!Events.TryGetSeasonInfo(opener.UniqueId, EventContentType.Stage, out _))
            return SetPlace("", false);
        // A difficulty of None adds nothing to the title; any other adds its localized name in
        // brackets.
        var difficulty = opener.MyStageDifficulty == StageDifficulty.None ? ""
            : $"({Text($"Event_Difficulty_{opener.MyStageDifficulty}")})";
        return SetPlace(Text("Tooltip_EventStage") + difficulty,
            SeasonIsAvailable(opener.UniqueId, EventContentType.Stage, needsTime: true));
    }

    private bool SetStage(WeekDungeonStageUIOpener opener, out bool showStars)
    {
        showStars = DataManager.Need<WeekDungeonData>().TryGetDungeonExcel(opener.UniqueId, out var row);
        if (!showStars)
            return false;
        // The three chaser types share one title; every other type has a text key built from its
        // own name.
        var isChase = row.WeekDungeonType is WeekDungeonType.ChaserA or WeekDungeonType.ChaserB or WeekDungeonType.ChaserC;
        SetStage(Text(isChase ? "WeekDungeon_Title_Chaser" : $"WeekDungeon_Title_{row.WeekDungeonType}"),
            UIService.GetWeekDungeonStageName(row));
        tooltipShortcutStarsDisplay?.Initialize(opener);
        return TaskManager.Instance.GetOrAddTask<WeekDungeonTask>().IsOpenForShortcut(opener.UniqueId);
    }

    private bool SetStage(SchoolDungeonStageUIOpener opener, out bool showStars)
    {
        showStars = DataManager.Need<SchoolDungeonData>().TryGetDungeonExcel(opener.UniqueId, out var row);
        if (!showStars)
            return false;
        SetStage(Text("UIPopup_Tooltip_Shortcut_UISchoolDungeonLobby"), UIService.GetSchoolDungeonStageName(row));
        tooltipShortcutStarsDisplay?.Initialize(opener);
        return TaskManager.Instance.GetOrAddTask<SchoolDungeonTask>().IsStageOpen(opener.UniqueId);
    }

    private bool SetVolume(long? modeId)
    {
        var stories = DataManager.Need<ScenarioModeData>();
        if (modeId is not long id || !stories.TryGetModeExcel(id, out var row))
            return SetPlace("", false);
        // The two texts number their arguments differently. For volume 3, chapter 2, episode 5 the
        // final main text gets (2, 5), so its {0} is the chapter, while the others get (3, 2, 5)
        // and their {0} is the volume.
        var text = row.ModeType == ScenarioModeTypes.Main && stories.TryGetLofVolumeId(out var last) && last == row.VolumeId
            ? string.Format(Text("UIPopup_Tooltip_Shortcut_UIScenarioMode_Volume_Main_Final"), row.ChapterId, row.EpisodeId)
            : string.Format(Text($"UIPopup_Tooltip_Shortcut_UIScenarioMode_Volume_{row.ModeType}"), row.VolumeId, row.ChapterId,
                row.EpisodeId);
        return SetPlace(text, Account.CanWatchScenarioMode(row));
    }
}

/// <summary>The stars that a stage has given.</summary>
public sealed class TooltipShortcutStarsDisplay : Behaviour
{
    /// <summary>
    /// One activator for each star, in the order of the stage's goals. Show pairs them with its
    /// flags by index.
    /// </summary>
    [Bind] public ObjectActivator[] stars = [];

    public void Initialize(CampaignStageUIOpener opener) => Show(ZorvAccount.Instance.CampaignInfo.GetHistory(opener.UniqueId));

    /// <summary>
    /// A failed lookup is turned into null, which Show takes as no stars earned.
    /// </summary>
    public void Initialize(EventStageUIOpener opener) =>
        Show(ZorvAccount.Instance.EventContentInfo.TryGetStageHistory(opener.UniqueId, out var history) ? history : null);

    public void Initialize(WeekDungeonStageUIOpener opener)
    {
        // All go dark first, since a missing row or history returns early and would otherwise
        // leave the stars of the stage shown before.
        InactivateAll();
        if (!DataManager.Need<WeekDungeonData>().TryGetDungeonExcel(opener.UniqueId, out var row)
            || TaskManager.Instance.GetTask<WeekDungeonTask>()?.FindHistory(opener.UniqueId) is not WeekDungeonStageHistoryDB history)
            return;
        // Nothing stored says which stars were earned, so each is worked out: the record count for
        // goal i is tested against that goal's amount.
        Show([.. Enumerable.Range(0, row.StarGoalLength)
            .Select(i => WeekDungeonService.StarGoalAchieved(row.StarGoal(i), row.StarGoalAmount(i),
                WeekDungeonService.GetRecordCount(history, row.StarGoal(i)), true))]);
    }

    public void Initialize(SchoolDungeonStageUIOpener opener)
    {
        InactivateAll();
        // Here the flags are stored. A missing list or one that is too short counts as not earned:
        // with three goals and a single true flag the result is true, false, false.
        if (DataManager.Need<SchoolDungeonData>().TryGetDungeonExcel(opener.UniqueId, out var row)
            && TaskManager.Instance.GetTask<SchoolDungeonTask>()?.FindHistory(opener.UniqueId) is SchoolDungeonStageHistoryDB history)
            Show([.. Enumerable.Range(0, row.StarGoalLength).Select(i => history.StarFlags?.ElementAtOrDefault(i) == true)]);
    }

    public void InactivateAll()
    {
        foreach (var star in stars)
            star.IsActive = false;
    }

    private void Show(CampaignStageHistoryDB? history)
    {
        InactivateAll();
        if (history != null)
            Show([history.Star1Flag, history.Star2Flag, history.Star3Flag]);
    }

    /// <summary>
    /// Sets only as many stars as both arrays have. With two flags and three stars the third keeps
    /// its state, which is why the callers run InactivateAll first.
    /// </summary>
    private void Show(bool[] flags)
    {
        for (var i = 0; i < Math.Min(flags.Length, stars.Length); i++)
            stars[i].IsActive = flags[i];
    }
}
