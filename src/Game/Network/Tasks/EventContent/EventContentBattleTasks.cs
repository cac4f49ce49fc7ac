/*
 * Holds what event battles share, in two pairs of a task and its message: one for entering a
 * stage, one for reporting its result. Derived tasks build the request; for results they pass the
 * parts of their answer to ApplyResult, which updates the account and leaves the grouped rewards
 * in Rewards for the message.
 */
namespace Zorv.Network;

public abstract class EventContentEnterBattleMessage(CampaignStageInfo? stageInfo, CampaignStageHistoryDB? stageHistory, long echelonNumber)
    : NetworkResponseMessage
{
    public CampaignStageInfo? StageInfo { get; } = stageInfo;

    public CampaignStageHistoryDB? StageHistory { get; } = stageHistory;

    public long EchelonNumber { get; } = echelonNumber;
}

/// <summary>Into a stage that is a single battle.</summary>
public abstract class EventContentEnterBattleTask<TRequest, TResponse>
    : SessionTask<TRequest, TResponse> where TRequest : RequestPacket where TResponse : ResponsePacket, new()
{
    public long EventContentId { get; set; }

    /// <summary>
    /// Needed before sending, since the derived tasks read its UniqueId for the request without a
    /// null test.
    /// </summary>
    public CampaignStageInfo? StageInfo { get; set; }

    /// <summary>For listeners of the message.</summary>
    public CampaignStageHistoryDB? StageHistory { get; set; }

    public long EchelonNumber { get; set; }
}

public abstract class EventContentBattleResultMessage(WebAPIErrorCode error, Dictionary<RewardTag, List<ParcelInfo>> rewards,
    List<RewardConfirmData>? rewardConfirmDatas) : NetworkResponseMessage(error)
{
    public Dictionary<RewardTag, List<ParcelInfo>> Rewards { get; } = rewards;

    public List<RewardConfirmData>? RewardConfirmDatas { get; } = rewardConfirmDatas;
}

public abstract class EventContentBattleResultTask<TRequest, TResponse>
    : SessionTask<TRequest, TResponse> where TRequest : RequestPacket where TResponse : ResponsePacket, new()
{
    public long EventContentId { get; set; }

    public BattleSummary? Summary { get; set; }

    /// <summary>
    /// Starts empty and is filled by ApplyResult, so a message built without an applied answer
    /// still gets a dictionary and not null.
    /// </summary>
    protected Dictionary<RewardTag, List<ParcelInfo>> Rewards { get; private set; } = [];

    protected void ApplyResult(TResponse answer, CampaignStageHistoryDB? history, ParcelResultDB? result, List<ParcelInfo>? firstClear,
        List<ParcelInfo>? bonus, List<long>? scenarioIds, List<CharacterDB>? levelUps, List<EventContentCollectionDB>? collection)
    {
        Account.EventContentInfo.SyncHistory(EventContentId, history, true);
        // Groups the parcels by tag, with first clear and event bonus given their own; the next
        // call needs this dictionary already built.
        Rewards = RewardsByTag.Of(result?.DisplaySequence, (RewardTag.FirstClear, firstClear), (RewardTag.EventBonus, bonus));
        // Summary must be set by now, because whether the player won is read from it.
        Account.EventInfo.SubEventRewardCheck(EventContentId, Rewards, Summary!.IsPlayerWin);
        SyncParcels(answer, result);
        Account.EventContentInfo.CacheScenarioIds(EventContentId, scenarioIds);
        Account.CharacterInventory.Sync(levelUps, false);
        Account.EventContentCollection.Sync(collection, true, false);
    }
}
