/*
 * Lists the guide mission seasons whose archive is open, in rows of up to four, sorted by a rule
 * and a direction kept in the client's save data. Initialize restores the saved choice and draws
 * the list, and a later change of the sorting is saved before the list is built anew. Each row
 * passes through the scroll view element to its widgets, which work out from the server clock and
 * the player's progress whether a season is locked, waits for an earlier one or can be entered. A
 * tap then opens the season, or a notice with the earlier season's banner.
 */
namespace Zorv.Screens;

/// <summary>Guide missions that have stayed.</summary>
public sealed class UIGuideMissionArchive : Behaviour
{
    /// <summary>
    /// The row template needs at least this many widgets, because SetData walks over the widgets
    /// and would drop seasons beyond them.
    /// </summary>
    private const int PerRow = 4;

    private static readonly List<SortingRule> sortingRuleList = [SortingRule.EventArchive_Default, SortingRule.EventArchive_Incomplete];

    [Bind] public ArchiveSorting sorting = null!;
    [Bind] public SceneObject emptyObject = null!;
    [Bind] public GuideMissionArchiveScrollViewController scrollViewController = null!;

    private static GuideMissionArchiveSaveData Saved => ClientSaveDataRepository.Instance.Get<GuideMissionArchiveSaveData>();

    protected override void OnCreate() => sorting.Changed += () =>
    {
        // Held in one local, so that both fields and the save reach the same object.
        var saved = Saved;
        saved.SortingRule = sorting.Rule;
        saved.SortingOrder = sorting.Order;
        saved.Save();
        ShowItems();
    };

    public void Initialize()
    {
        // Must come before ShowItems, which reads the rule and the order back from this control
        // and not from the save data.
        sorting.Initialize(sortingRuleList, Saved.SortingRule, Saved.SortingOrder);
        ShowItems();
    }

    private void ShowItems()
    {
        // Read once, so that all seasons are judged by the same moment.
        var now = ServerClock.Now;
        var missions = ZorvAccount.Instance.Mission;
        // False sorts before true, so the Incomplete rule puts seasons still to be cleared first.
        // Under another rule the key is false for all, and only start date and id decide. The id
        // settles equal dates, which keeps the order the same each time.
        var seasons = DataManager.Need<MissionData>().GuideMissionSeasonInfos.Where(season => season.IsArchiveOpen(now))
            .OrderBy(season => sorting.Rule == SortingRule.EventArchive_Incomplete && missions.IsGuideMissionClear(season))
            .ThenBy(static season => season.StartDate).ThenBy(static season => season.Id).ToList();
        // Turns over the whole order, the cleared key included. With A cleared in January and B
        // uncleared in March, Incomplete gives B, A ascending and A, B descending.
        if (sorting.Order == SortingOrder.Descending)
            seasons.Reverse();
        emptyObject.SetActive(seasons.Count == 0);
        scrollViewController.ClearItems();
        // Seven seasons make one row of four and one of three. The old rows must be gone by now,
        // or the new ones would be added to them.
        scrollViewController.AddItems(seasons.Chunk(PerRow));
        scrollViewController.ResetScroll();
    }
}

public sealed class GuideMissionArchiveScrollViewController : ScrollViewController<GuideMissionSeasonInfo[]>;

public sealed class GuideMissionArchiveScrollViewElement : ScrollViewElement<GuideMissionSeasonInfo[]>
{
    [Bind] public ArchivedGuideMissionWidget[] widgets = [];

    public override void SetData(GuideMissionSeasonInfo[] row)
    {
        // Goes over all widgets and not just the row, so a short last row hides the rest: with
        // three seasons and four widgets the fourth is switched off.
        for (var i = 0; i < widgets.Length; i++)
        {
            widgets[i].SceneObject.SetActive(i < row.Length);
            if (i < row.Length)
                widgets[i].SetData(row[i]);
        }
    }
}

public sealed class ArchivedGuideMissionWidget : Behaviour
{
    [Bind] public Picture mainWidget = null!;
    [Bind] public SceneObject lockCoverWidget = null!, clearWidget = null!, dotWidget = null!, lockObject = null!;
    [Bind] public ZorvButton enterButton = null!;
    [Bind] public Label lockReasonLabel = null!;

    private GuideMissionSeasonInfo season = null!;
    /// <summary>
    /// Worked out in SetData and kept for the tap, so it is as old as the last SetData.
    /// </summary>
    private bool isPreSeasonClear;

    /// <summary>
    /// Added once; it reads the fields at the moment of the tap, so a widget that was given another
    /// season opens that one.
    /// </summary>
    protected override void OnCreate() => enterButton.onClick.Add(() =>
    {
        // The clock is asked again, since time has passed since SetData.
        if (!season.IsOpened(ServerClock.Now))
            return;
        if (isPreSeasonClear)
            new GuideMissionUIOpener(season.Id).OpenUI();
        else
            UIManager.Instance.OpenAsync<UIPopup_EventArchiveNotice>(popup => popup.Initialize(season.PreSeasonId));
    });

    public void SetData(GuideMissionSeasonInfo season)
    {
        this.season = season;
        UIService.SetUITexture(mainWidget, $"{season.LobbyBannerImage}_{GameSetting.Language}", "");
        var missions = ZorvAccount.Instance.Mission;
        var content = missions.GuideMissionSeasonContents.Find(content => content.SeasonDB.SeasonId == season.Id);
        // A player without an entry for this season has null content, which counts as not clear.
        // True here therefore means that content isn't null, and the clear mark below relies on
        // that.
        isPreSeasonClear = content?.CheckPreSeasonClear() == true;
        var now = ServerClock.Now;
        var isOpen = season.IsOpened(now);
        // One of three states holds: not yet open shows the lock with the time left, open with the
        // earlier season unfinished shows the cover, and open with it finished allows the dot and
        // the clear mark.
        lockObject.SetActive(!isOpen);
        lockCoverWidget.SetActive(isOpen && !isPreSeasonClear);
        if (!isOpen)
            lockReasonLabel.Text = ScreenLooks.Localize("UI_EventPermanent_Lock_Remain_Time",
                UIService.GetRemainTimeText(season.StartDate - now));
        dotWidget.SetActive(isOpen && isPreSeasonClear && missions.ShowRedDotByCategory(MissionCategory.GuideMission, season.Id));
        clearWidget.SetActive(isOpen && isPreSeasonClear && content!.IsClearAll);
    }
}

/// <summary>The season before must be finished first; this is what it looks like.</summary>
public sealed class UIPopup_EventArchiveNotice : UIBase
{
    [Bind] public ZorvButton confirmButton = null!;
    [Bind] public Picture texture = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        confirmButton.onClick.Add(OnBack);
    }

    public void Initialize(long preSeasonId)
    {
        // An id that no season has empties the picture, so that no banner of an earlier call
        // stays.
        if (DataManager.Need<MissionData>().GuideMissionSeasonInfos.FirstOrDefault(season => season.Id == preSeasonId) is
            GuideMissionSeasonInfo before)
            UIService.SetUITexture(texture, $"{before.LobbyBannerImage}_{GameSetting.Language}", "");
        else
            texture.Texture = null;
    }

    public override void SampleLoading() => Initialize(1);
}
