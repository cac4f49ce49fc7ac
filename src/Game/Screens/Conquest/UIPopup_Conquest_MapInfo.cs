/*
 * Sums up the map for the chosen difficulty and lists the bases that can be worked on, in an order
 * that the player picks. SetData must run before opening: it prepares the sorting, collects the
 * list items and fills texts and counts, while OnOpened sorts and shows the list. A change of
 * sorting is written to the screen's local save data and leads to ShowList again.
 */
namespace Zorv.Screens;

/// <summary>The whole map in numbers, and its bases with what each of them brings.</summary>
public sealed class UIPopup_Conquest_MapInfo : UIBase
{
    [Bind] public Picture scenarioBG = null!;
    [Bind]
    public Label titleLabel = null!, mapName = null!, mapObjectiveText = null!, mapOpenLevelTitle = null!, mapOpenLevel = null!,
        mapConquestedTileNumTitle = null!, mapConquestedTileNum = null!, mapEliminatedEnemyNumTitle = null!, mapEliminatedEnemyNum = null!,
        listLabel = null!, conquestedBaseCount = null!, emptyNoticeLabel = null!;
    [Bind] public SceneObject emptyBox = null!;
    [Bind] public ArchiveSorting sorting = null!;
    [Bind] public UIConquestOperationListScrollViewController scrollView = null!;

    /// <summary>
    /// Filled by SetData and afterwards merely reordered: ShowList sorts it in place, so a new
    /// sorting needs no new lookup of the records.
    /// </summary>
    private readonly List<ConquestOperationListItemInfo> listItemInfo = [];
    /// <summary>
    /// Null until SetData has run. EventContentId and the sorting handler dereference it unchecked,
    /// so nothing that uses them may run earlier.
    /// </summary>
    private UIConquest uiConquest = null!;

    private static ConquestContentObject Conquest => ZorvAccount.Instance.ConquestContentObject;

    private long EventContentId => uiConquest.ConquestEventContentId;

    protected override void OnCreate()
    {
        base.OnCreate();
        // The handler is added once and reads uiConquest when it fires, so the choice is saved to
        // the screen set last.
        sorting.Changed += () =>
        {
            var saved = uiConquest.LocalSaveData;
            saved.SortingRule = sorting.Rule;
            saved.SortingOrder = sorting.Order;
            uiConquest.SaveLocalSaveData();
            ShowList();
        };
    }

    /// <summary>Before it opens.</summary>
    public void SetData(UIConquest screen)
    {
        uiConquest = screen;
        // Step and base level are offered for every event. The event's own rules must be appended
        // before Initialize, which receives the full list together with the saved choice.
        var rules = new List<SortingRule> { SortingRule.ConquestStep, SortingRule.ConquestBaseLevel };
        EventContentService.AppendEventSortingRule(EventContentId, false, ref rules);
        sorting.Initialize(rules, screen.LocalSaveData.SortingRule, screen.LocalSaveData.SortingOrder, EventContentId);
        listItemInfo.Clear();
        // OfType drops the records for which no item could be made, so the list holds no null.
        listItemInfo.AddRange(Conquest.GetOperatableTileDBList(screen.CurrentStageDifficulty).Select(static record => ConquestOperationListItemInfo.Of(record))
            .OfType<ConquestOperationListItemInfo>());
        ShowTexts(screen.EventExcel);
        // Without map data the three counts keep the text they had.
        if (Conquest.MapDataContainer is ConquestTileMapDataContainer maps)
            ShowCounts(maps, screen.CurrentStageDifficulty);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (uiConquest != null)
            ShowList();
    }

    private void ShowTexts(ConquestEventExcel row)
    {
        var (step, tile, manage) = (uiConquest.LocalizeStep, uiConquest.LocalizeTile, ScreenLooks.Localize(row.LocalizeManage));
        titleLabel.Text = ScreenLooks.Localize("UI_CONQUESTMAPMANAGE_TITLE", ScreenLooks.Localize(row.LocalizeMapInfo));
        mapName.Text = ScreenLooks.Localize(row.EvnetMapNameLocalize);
        UIService.SetUITexture(scenarioBG, "UIs/01_Common/39_Conquest/" + row.EvnetScenarioBG, "");
        if (DataManager.Need<ConquestData>().TryGetConquestMapExcelData(EventContentId, uiConquest.CurrentStageDifficulty, out var map))
            mapObjectiveText.Text = ScreenLooks.Localize(map.MapGoalLocalize);
        listLabel.Text = ScreenLooks.Localize("UI_CONQUESTMAPMANAGE_MANAGE_TITLE", manage);
        emptyNoticeLabel.Text = ScreenLooks.Localize("UI_CONQUESTMAPMANAGE_MANAGE_NULL", manage);
        mapOpenLevelTitle.Text = ScreenLooks.Localize("UI_CONQUESTMAPMANAGE_CONQUEST_LASTSTEP", step);
        // MaxOpenedStep counts from zero, so a value of 2 is shown as 3. VeryHard shows a fixed
        // text in place of a step.
        mapOpenLevel.Text = uiConquest.CurrentStageDifficulty == StageDifficulty.VeryHard ? ScreenLooks.Localize("UI_EVENT_LOCKSTAGE_TEXT_VERYHARD")
            : ScreenLooks.Localize("UI_CONQUESTMAPMANAGE_MANAGE_STEP", uiConquest.MaxOpenedStep + 1, step);
        mapConquestedTileNumTitle.Text = ScreenLooks.Localize("UI_CONQUESTMAPMANAGE_CONQUEST_TILE_AMOUNT", tile);
        mapEliminatedEnemyNumTitle.Text = ScreenLooks.Localize("UI_CONQUESTMAPMANAGE_CONQUEST_ENEMY_AMOUNT", tile);
    }

    private void ShowCounts(ConquestTileMapDataContainer maps, StageDifficulty difficulty)
    {
        // This count is also given the highest opened step; the two below go by difficulty alone.
        mapConquestedTileNum.Text = Share(maps.GetAllStepConquestedAndTotalTileCount(difficulty, uiConquest.MaxOpenedStep));
        mapEliminatedEnemyNum.Text = Share(maps.GetAllStepDefeatedAndTotalEnemy(difficulty));
        conquestedBaseCount.Text = Share(maps.GetConquestedAndAllBaseTileCount(difficulty));

        static string Share((int Done, int All) count) => ScreenLooks.Localize("UI_CONQUESTMAPMANAGE_MANAGE_AMOUNT", count.Done, count.All);
    }

    private void ShowList()
    {
        var sign = sorting.Order == SortingOrder.Descending ? -1 : 1;
        // The rules are compared in turn until one differs, and 0 is left if none does. The sign
        // applies to the whole outcome, so the tie-breakers turn round with the order as well.
        // Descending by step, 2 against 3 gives -1, times -1 is 1, and step 3 comes first.
        listItemInfo.Sort((a, b) => sign * Order(sorting.Rule).Select(rule => Value(a, rule).CompareTo(Value(b, rule))).FirstOrDefault(static result => result != 0));
        emptyBox.SetActive(listItemInfo.Count == 0);
        scrollView.SceneObject.SetActive(listItemInfo.Count > 0);
        // The list view is emptied first because ShowList runs again with the same items at each
        // change of sorting, and they would otherwise be added a second time.
        scrollView.ClearItems();
        scrollView.AddItems(listItemInfo);
        scrollView.ResetScroll();
    }

    /// <summary>What decides after the chosen rule.</summary>
    private static SortingRule[] Order(SortingRule rule) => rule switch
    {
        SortingRule.EventToken4 or SortingRule.EventToken5 => [rule, SortingRule.ConquestTileId],
        SortingRule.ConquestStep => [rule, SortingRule.ConquestBaseLevel, SortingRule.ConquestTileId],
        _ => [rule, SortingRule.ConquestStep, SortingRule.ConquestTileId],
    };

    /// <summary>
    /// Rules other than the three named ones stand for an event currency: their distance from
    /// EventItem is cast to the item type, and the coin's id picks the amount that the base brings.
    /// An unknown coin, or a base that doesn't bring it, counts as 0 and so sorts lowest.
    /// </summary>
    private long Value(ConquestOperationListItemInfo item, SortingRule rule) => rule switch
    {
        SortingRule.ConquestStep => item.ConquestTileData.Step,
        SortingRule.ConquestBaseLevel => item.TileLevel,
        SortingRule.ConquestTileId => item.ConquestTileData.ConquestTilePresetId,
        _ => DataManager.Need<EventContentData>().TryGetEventContentCurrencyItemExcel(EventContentId,
            (EventContentItemType)(rule - SortingRule.EventItem), out var coin) ? item.rewardItemIdAmountDict.GetValueOrDefault(coin.ItemUniqueId) : 0,
    };

    /// <summary>
    /// The screen arrives in a callback, so SetData and ShowList are called here by hand.
    /// SampleLoading goes first, because SetData reads from the screen.
    /// </summary>
    public override void SampleOpened() => UIManager.Instance.GetAsync<UIConquest>(map =>
    {
        if (map == null)
            return;
        map.SampleLoading();
        SetData(map);
        ShowList();
    });
}
