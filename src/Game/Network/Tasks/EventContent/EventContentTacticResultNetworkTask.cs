/*
 * Reports a battle fought on an event map. Apply brings characters, map and collection up to date,
 * then copies the rewards from the map's end summary into a field, from which Ended builds the
 * message.
 */
namespace Zorv.Network;

public sealed class EventContentTacticResultResponseMessage(WebAPIErrorCode error, long tacticRank,
    Dictionary<RewardTag, List<ParcelInfo>> rewards, List<RewardConfirmData>? rewardConfirmDatas)
    : NetworkResponseMessage(error)
{
    /// <summary>Above 0 when the battle was won.</summary>
    public long TacticRank { get; } = tacticRank;

    public Dictionary<RewardTag, List<ParcelInfo>> Rewards { get; } = rewards;

    public List<RewardConfirmData>? RewardConfirmDatas { get; } = rewardConfirmDatas;
}

/// <summary>What a finished map has given travels in its summary; the result screen applies it.</summary>
public sealed class EventContentTacticResultNetworkTask
    : TacticResultTask<EventContentTacticResultRequest, EventContentTacticResultResponse>
{
    private Dictionary<RewardTag, List<ParcelInfo>> rewards = [];

    public long EventContentId { get; set; }

    protected override IStrategyMapState? MapState => Account.EventContentInfo[EventContentId];

    protected override EventContentTacticResultRequest BuildRequest() =>
        new() { EventContentId = EventContentId, Summary = Summary, Hand = Hand, SkipSummary = SkipSummary };

    protected override void Apply(EventContentTacticResultResponse answer)
    {
        MapState?.CacheScenarioIds(answer.ScenarioIds);
        Account.CharacterInventory.Sync(answer.LevelUpCharacterDBs, false);
        // Only the rewards of the touched object count. If object 7 was touched and there are
        // rewards for 7 and 9, those of 7 are used. It is null without an object or an entry.
        var found = answer.StrategyObject is Strategy touched ? answer.StrategyObjectRewards?.GetValueOrDefault(touched.EntityId) : null;
        SyncMap(answer, answer.SaveDataDB, answer.StrategyObject, found);
        Account.EventContentCollection.Sync(answer.EventContentCollectionDBs, true, false);
        // Read after SyncMap, so that it sees the updated map. The copy keeps added or removed
        // tags out of the stored summary, but the lists inside are shared. It is empty when there
        // is no summary.
        rewards = new(Account.EventContentInfo[EventContentId]?.MainStageEndSummary?.Rewards ?? []);
        // The battle summary decides who won. Only without one does the rank count: 3 is a win, 0
        // is not.
        Account.EventInfo.SubEventRewardCheck(EventContentId, rewards, Summary?.IsPlayerWin ?? answer.TacticRank > 0);
    }

    /// <summary>
    /// Without an answer the rank is 0, which reads as not won.
    /// </summary>
    protected override BaseMessage Ended(WebAPIErrorCode error, EventContentTacticResultResponse? answer) =>
        new EventContentTacticResultResponseMessage(error, answer?.TacticRank ?? 0, rewards,
            UIService.GenerateRewardConfirmDatas(answer?.ParcelResultDB));
}
