/*
 * Holds the account's missions outside events and keeps them in step with the server. Initialize
 * fills the book from the tables; each list response then refills it if the day has changed,
 * applies the claimed ids and the progress, and sends messages so that lists and red dots refresh.
 * Toasts are held back until a first list has been taken in. RequestAll asks for these missions
 * and the guide seasons, and drives the two event mission books as well.
 */
namespace Zorv.Accounts;

/// <summary>The account's missions that belong to no event, guide missions among them.</summary>
public sealed partial class MissionObject : MissionBook, IAccountPart
{
    private bool isMissionToastReady;
    /// <summary>
    /// Server time of the last list taken in. Its default value makes the first response after
    /// Initialize count as a new day.
    /// </summary>
    private DateTime listedAt;

    /// <summary>Today's surprise: none or one.</summary>
    public List<MissionInfo> activatedDailySuddenMissionInfos { get; } = [];

    /// <summary>Until the first list has come, everything would look new.</summary>
    public bool IsMissionToastReady
    {
        get => isMissionToastReady;
        // True is accepted only while the mission content is available to the player. Otherwise
        // the flag stays false, and the next list response tries again.
        set => isMissionToastReady = value && ZorvAccount.Instance.OpenCondition.IsAvailable(OpenConditionContent.Mission);
    }

    /// <summary>
    /// Guide missions and DailyFixed ones don't light this dot, since Belongs leaves them out of
    /// All.
    /// </summary>
    public bool ShowRedDot => ShowRedDotByCategory(MissionCategory.All, 0);

    public void Initialize()
    {
        MissionCategorySortingOrder.Initialize();
        isMissionToastReady = false;
        listedAt = default;
        GuideMissionSeasonContents.Clear();
        activatedDailySuddenMissionInfos.Clear();
        Fill();
    }

    private void Fill() => Fill(DataManager.Get<MissionData>()?.AllMissions ?? []);

    /// <summary>
    /// Initialize alone leaves the chosen guide tabs in place; here they go too.
    /// </summary>
    public void Forget()
    {
        Initialize();
        GuideMissionTabActivationCaches.Clear();
    }

    /// <summary>At the end of a login, and on each new day.</summary>
    public void RequestAll()
    {
        RequestMissionList(false);
        RequestGuideMissionSeasons(false);
        foreach (var missions in new[] { ZorvAccount.Instance.EventContentMission, ZorvAccount.Instance.EventContentMiniGameMission })
        {
            // Which events run is known only by the server's clock.
            missions.Initialize();
            // ToList takes a snapshot, so the loop isn't broken if the collection changes while
            // requests are sent.
            foreach (var container in missions.GetAllEventContentMissionContainer().ToList())
                missions.RequestMissionList(container.EventContentId, false);
        }
    }

    /// <summary>
    /// Whether toasts are wanted is settled at sending: a request made before the first list has
    /// come stays silent.
    /// </summary>
    public void RequestMissionList(bool showToast) =>
        NetworkTaskManager.Send(new MissionListNetworkTask { ShowToast = showToast && IsMissionToastReady });

    /// <summary>
    /// The season id goes out only with guide missions; for any other category null is sent,
    /// whatever the caller passed.
    /// </summary>
    public void RequestMissionRewards(MissionCategory category, long seasonId)
    {
        NetworkTaskManager.Send(new MissionMultipleRewardNetworkTask
        {
            MissionCategory = category,
            GuideMissionSeasonId = category == MissionCategory.GuideMission ? seasonId : null,
        });
    }

    public void OnMissionListResponse(MissionListResponse? response, bool showToast)
    {
        if (response == null)
            return;
        // What was claimed yesterday can be done again today.
        if (!TimeService.IsSameDay(listedAt, ServerClock.Now))
            Fill();
        // Has to follow the day check, which compares with the time of the previous list.
        listedAt = ServerClock.Now;
        // Cleared even when the response names no sudden mission, so an earlier one doesn't
        // linger.
        activatedDailySuddenMissionInfos.Clear();
        if (response.DailySuddenMissionInfo is MissionInfo sudden)
            activatedDailySuddenMissionInfos.Add(sudden);
        SyncMissions(response.ProgressDBs, response.MissionHistoryUniqueIds, showToast);
        TellChanged();
        // Set only after SyncMissions, which reads the flag through SyncProgressMissions. That
        // order keeps the first list silent even if showToast is true.
        IsMissionToastReady = true;
    }

    public void SyncMissions(List<MissionProgressDB>? progressDBs, List<long>? historyIds, bool showToast)
    {
        SyncHistoryMissions(historyIds, true);
        SyncProgressMissions(progressDBs, true, showToast);
        // Sent after both syncs, so that listeners read the finished state.
        TellChanged();
    }

    private static void TellChanged()
    {
        MessagingSystem.Instance.TriggerMessage(new MissionListResponseMessage());
        MessagingSystem.Instance.TriggerMessage(new RedDotChangedMessage());
    }

    public void SyncHistoryMissions(List<long>? historyIds, bool overwriteDBs) => SyncHistory(historyIds, overwriteDBs);

    /// <summary>
    /// A List or an array passes through the cast as it is, another kind of IList is copied, and
    /// null stays null.
    /// </summary>
    public void SyncProgressMissions(IList<MissionProgressDB>? progressDBs, bool overwriteDBs, bool showToast) =>
        SyncProgress(progressDBs as IReadOnlyCollection<MissionProgressDB> ?? progressDBs?.ToList(), overwriteDBs,
            showToast && IsMissionToastReady);

    // Lists and badges.

    private static bool Belongs(MissionContentBase content, MissionCategory category) => category switch
    {
        MissionCategory.All => content.Category is not (MissionCategory.GuideMission or MissionCategory.DailyFixed),
        MissionCategory.Daily => content.Category is MissionCategory.Daily or MissionCategory.DailySudden,
        _ => content.Category == category,
    };

    /// <summary>
    /// Matches the category exactly, unlike Belongs: Daily doesn't bring in DailySudden here.
    /// </summary>
    public IEnumerable<MissionContentBase> GetVisibleMissionContents(MissionCategory category) =>
        MissionContentList.Where(content => content.Category == category && content.IsVisible);

    /// <summary>
    /// OpenFirst sets the leading order, and each ThenBy only breaks the ties that are left. Daily
    /// is sorted by DisplayOrder and then by category order; All skips DisplayOrder and goes
    /// straight to category order.
    /// </summary>
    public void RefreshCurrentMissions(MissionCategory category)
    {
        var contents = OpenFirst(MissionContentList.Where(content => Belongs(content, category) && content.IsVisible));
        if (category != MissionCategory.All)
            contents = contents.ThenBy(static content => content.DisplayOrder);
        if (category is MissionCategory.All or MissionCategory.Daily)
            contents = contents.ThenBy(static content => MissionCategorySortingOrder.GetOrder(content.Category));
        CurrentMissionContent = [.. contents];
    }

    /// <summary>The season counts only for guide missions.</summary>
    public bool ShowRedDotByCategory(MissionCategory category, long seasonId) => AnyToClaim(content =>
        Belongs(content, category) && (category != MissionCategory.GuideMission || (content.SeasonId == seasonId && content.IsActive)));
}
