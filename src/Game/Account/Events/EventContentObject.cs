/*
 * Holds one event's stage histories, points, claimed rewards and bonus rewards on top of the stage
 * progress it inherits. Sync replaces the lists from the adventure list answer, while the
 * sub-stage save and the claimed rewards can also be updated singly. The static closing check
 * stands apart from this state and opens a notice as a side effect.
 */
namespace Zorv.Accounts;

/// <summary>What the player has reached in one event.</summary>
public sealed class EventContentObject : StageProgress
{
    protected override bool IsOfEvent => true;

    public List<CampaignStageHistoryDB> StageHistoryList => StageHistoryDBs;

    public List<StrategyObjectHistoryDB> StrategyObjectHistoryList => StrategyObjectHistoryDBs;

    public CampaignMainStageSaveDB? MainStageSave => MainStageSaveData;

    public CampaignSubStageSaveDB? SubStageSave { get; private set; }

    public List<long>? CachedScenarioIdList => ScenarioIds;

    /// <summary>Rewards for the sum of all stages.</summary>
    public List<long> AlreadyReceiveRewardIdList { get; private set; } = [];

    /// <summary>Some stages open at a number of points.</summary>
    public long StagePoint { get; private set; }

    public List<EventContentBonusRewardDB> BonusRewardList { get; private set; } = [];

    /// <summary>
    /// Replaces rather than merges, and turns missing lists into empty ones, so that readers such
    /// as IsClearedEverAnyStage need no null check. Sub-stage saves are not touched.
    /// </summary>
    public void Sync(EventContentAdventureListResponse response)
    {
        StageHistoryDBs = response.StageHistoryDBs ?? [];
        StrategyObjectHistoryDBs = response.StrategyObjecthistoryDBs ?? [];
        BonusRewardList = response.EventContentBonusRewardDBs ?? [];
        StagePoint = response.StagePoint;
        SyncAlreadyReceiveRewardIdList(response.AlreadyReceiveRewardId);
    }

    public void SyncSubStageSaveData(CampaignSubStageSaveDB? saveData) => SubStageSave = saveData;

    public void SyncAlreadyReceiveRewardIdList(List<long>? ids) => AlreadyReceiveRewardIdList = ids ?? [];

    public bool IsClearedEverAnyStage() => StageHistoryDBs.Exists(static history => history.IsClearedEver);

    /// <summary>
    /// Event, stage and parcel key must all match, since the list holds rewards of many stages.
    /// Null when no such record came.
    /// </summary>
    public EventContentBonusRewardDB? FindBonusReward(EventContentStageInfo stageInfo, ParcelKeyPair parcelKeyPair) =>
        BonusRewardList.Find(reward =>
        reward.EventContentId == stageInfo.EventContentId && reward.EventStageUniqueId == stageInfo.UniqueId
        && reward.BonusParcelInfo?.Key == parcelKeyPair);

    /// <summary>False after the event's last day; a notice then leads to the lobby.</summary>
    public static bool CheckCloseTime(EventContentSeasonInfo seasonInfo)
    {
        // The end is exclusive: at exactly ExtensionTime the event already counts as closed.
        if (ServerClock.Now < seasonInfo.ExtensionTime)
            return true;
        // Opened on each failed check, so a caller that only wants to know the state will still
        // bring up the notice.
        UIManager.Instance.OpenAsync<UIPopup_System>(static popup =>
            popup.InitializeWithKey("EventContent_Not_Open", static () => UIManager.Instance.ToLobby(null)));
        return false;
    }
}
