/*
 * Joins a mission's table row with the player's state and decides when it counts, is listed, may
 * raise a toast or is unlocked. MissionBook holds these entries, passes progress to Sync, and puts
 * a claimed entry in place of an open one when the reward is taken. The rules of time and
 * visibility are worked out from the server clock, the tables and the account at each reading, so
 * they can change without a sync.
 */
namespace Zorv.Accounts;

/// <summary>One mission as the player sees it: what it asks for, and how far it is.</summary>
public abstract partial class MissionContentBase
{
    /// <summary>
    /// The table's own row; change the entry's properties, not this.
    /// </summary>
    internal readonly MissionInfo info;
    private string description = "";

    protected MissionContentBase(MissionInfo info)
    {
        this.info = info;
        Rewards = info.Rewards;
        LoginCount = -1;
        SeasonId = -1;
        if (info is not GuideMissionInfo guide || info.Category != MissionCategory.GuideMission)
            return;
        // Set before TabType, because Season looks itself up by SeasonId. A season that isn't
        // found gives None, which IsActive treats as locked.
        SeasonId = guide.SeasonId;
        LoginCount = guide.TabNumber;
        TabType = Season?.TabType ?? GuideMissionTabType.None;
    }

    public long CurrentCount { get; protected set; }

    public long CompleteCount { get; protected set; }

    /// <summary>The reward can be claimed, or was.</summary>
    public bool Complete { get; protected set; }

    /// <summary>The reward was claimed.</summary>
    public bool IsHistory { get; protected init; }

    /// <summary>Of a guide mission, the tab that lists it; -1 for others.</summary>
    public long LoginCount { get; }

    /// <summary>Of a guide mission; -1 for others.</summary>
    public long SeasonId { get; }

    public GuideMissionTabType TabType { get; }

    public bool IsCountChanged { get; protected set; }

    public long Id => info.Id;

    public DateTime EndDate => info.EndDate;

    /// <summary>Its own list: the next account gets the table's again.</summary>
    public List<ParcelInfo> Rewards { get; protected set; }

    public List<long> Params => info.CompleteConditionParameters;

    public long DisplayOrder => info.DisplayOrder;

    public MissionCategory Category => info.Category;

    public MissionCompleteConditionType CompleteConditionType => info.CompleteConditionType;

    /// <summary>
    /// A count of 0 means one for each parameter: with parameters 101, 102 and 103 it is 3.
    /// </summary>
    public long CompleteConditionCount =>
        info.CompleteConditionCount != 0 ? info.CompleteConditionCount : info.CompleteConditionParameters.Count;

    public string? ToastImagePath => info.ToastImagePath;

    public string[] Shortcuts => info.Shortcuts ?? [];

    public bool HasShortcut => Shortcuts.Length > 0;

    public bool IsEventContentMission => info is EventContentMissionInfo;

    public bool IsMiniGameMission => info is MiniGameMissionInfo;

    /// <summary>
    /// Built at the first reading and then kept, with the language and running events of that
    /// moment. An empty result is not kept and is built again next time.
    /// </summary>
    public string Description => description.Length > 0 ? description : description = GetMissionDescription();

    public bool IsEqual(MissionContentBase other) => IsEqual(other.Id);

    public bool IsEqual(long uniqueId) => Id == uniqueId;

    public override string ToString() => $"info {info}\nComp {Complete} / IsHistory {IsHistory}";

    /// <summary>
    /// Does nothing by default; MissionBook calls it for each progress record whose mission it
    /// finds, so an entry that follows progress overrides it.
    /// </summary>
    public virtual void Sync(MissionProgressDB progressDB, bool showToast)
    {
    }

    public virtual void RequestMissionReward()
    {
    }

    /// <summary>An event that was played before gives something else for the same missions.</summary>
    public void SwitchMissionRewardOnCondition()
    {
        // Puts another list in place instead of changing the current one, which belongs to the
        // table row. Other kinds of missions keep their rewards.
        if (info is EventContentMissionInfo ofEvent)
            Rewards = ofEvent.CompleteConditionRewards;
    }

    // When it is shown and when it counts.

    private GuideMissionSeasonInfo? Season => DataManager.Need<MissionData>().GetGuideSeason(SeasonId);

    /// <summary>
    /// Claimed ids lie in the book that the mission belongs to. Null when the event has no
    /// container.
    /// </summary>
    private List<long>? HistoryIds => info switch
    {
        EventContentMissionInfo ofEvent =>
            ZorvAccount.Instance.EventContentMission.GetEventContentMissionContainer(ofEvent.EventContentId)?.MissionHistoryList,
        MiniGameMissionInfo ofGame =>
            ZorvAccount.Instance.EventContentMiniGameMission.GetEventContentMissionContainer(ofGame.EventContentId)?.MissionHistoryList,
        _ => ZorvAccount.Instance.Mission.HistoryIds,
    };

    private bool ArePreMissionsCleared =>
        info.PreMissionIds.Count == 0 || CommonMissionService.ClearPreMissionsInHistory(HistoryIds, info.PreMissionIds);

    public bool IsCountable
    {
        get
        {
            var now = ServerClock.Now;
            // Event missions and minigame missions run on to the extension date, not to EndDate,
            // and for minigames no start is checked here. The rest keep to their own start and
            // end.
            var isInTime = info switch
            {
                EventContentMissionInfo ofEvent => ofEvent.StartDate <= now && now <= ofEvent.EventContentExtensionDate,
                MiniGameMissionInfo ofGame => now <= ofGame.EventContentExtensionDate,
                _ => TimeService.Between(now, info.StartDate, info.EndDate),
            };
            // Being in time is not enough: a guide mission also needs its season open, and a
            // sudden daily mission must be among those activated for the account.
            return isInTime && info.IsVisible && Category switch
            {
                MissionCategory.GuideMission => Season?.IsOpened(now) == true,
                MissionCategory.DailySudden =>
                    ZorvAccount.Instance.Mission.activatedDailySuddenMissionInfos.Exists(mission => mission.Id == Id),
                _ => true,
            };
        }
    }

    /// <summary>
    /// In a chain where B follows A, claiming A hides A, as it has a following mission, and lets B
    /// in, as A is now in the history. A claimed mission at the end of its chain stays.
    /// </summary>
    public bool CanShowToast => IsCountable && (IsHistory ? !info.HasFollowingMission : Complete || ArePreMissionsCleared);

    /// <summary>
    /// Guide missions are listed even while missions before them are unclaimed. Elsewhere those
    /// must be cleared, so a mission completed early may raise a toast before it is listed.
    /// </summary>
    public bool IsVisible => Category == MissionCategory.GuideMission
        ? Season?.IsOpened(ServerClock.Now) == true && info.IsVisible && !(IsHistory && info.HasFollowingMission)
        : CanShowToast && ArePreMissionsCleared;

    /// <summary>Guide missions are unlocked tab by tab.</summary>
    public bool IsActive => Category != MissionCategory.GuideMission || TabType switch
    {
        GuideMissionTabType.Daily => ZorvAccount.Instance.Mission.GetGuideMissionLoginCount(SeasonId) >= LoginCount,
        GuideMissionTabType.StageClear => IsTabOpen(),
        _ => false,
    };

    private bool IsTabOpen()
    {
        // LoginCount holds the tab number here. A tab without a condition row stays locked.
        if (!DataManager.Need<MissionData>().TryGetGuideMissionOpenStageConditionInfo(SeasonId, (int)LoginCount, out var condition))
            return false;
        var account = ZorvAccount.Instance;
        // Each condition applies when its lock text is set, and both must then be met. With
        // neither text set, the tab is open.
        return (string.IsNullOrEmpty(condition.LockScenarioTextLocalizeCode)
            || account.ScenarioHistory.Cleared(condition.ClearScenarioModeId))
            && (string.IsNullOrEmpty(condition.LockStageTextLocalizeCode) || account.CampaignInfo.IsClearedEver(condition.ClearStageId));
    }
}
