/*
 * Reports a battle of an event's sub stage. Apply only unpacks the answer for ApplyResult, which
 * the base class shares between such results, and the message is made from the Rewards held there.
 */
namespace Zorv.Network;

public sealed class EventContentSubStageResultResponseMessage(WebAPIErrorCode error, Dictionary<RewardTag, List<ParcelInfo>> rewards,
    List<RewardConfirmData>? rewardConfirmDatas)
    : EventContentBattleResultMessage(error, rewards, rewardConfirmDatas);

public sealed class EventContentSubStageResultNetworkTask
    : EventContentBattleResultTask<EventContentSubStageResultRequest, EventContentSubStageResultResponse>
{
    protected override EventContentSubStageResultRequest BuildRequest() => new() { EventContentId = EventContentId, Summary = Summary };

    protected override void Apply(EventContentSubStageResultResponse answer) =>
        ApplyResult(answer, answer.CampaignStageHistoryDB, answer.ParcelResultDB, answer.FirstClearReward, answer.BonusReward,
        answer.ScenarioIds, answer.LevelUpCharacterDBs, answer.EventContentCollectionDBs);

    /// <summary>
    /// The confirmations are made here from the answer's parcels. Without an answer, null goes in,
    /// so GenerateRewardConfirmDatas has to accept it.
    /// </summary>
    protected override BaseMessage Ended(WebAPIErrorCode error, EventContentSubStageResultResponse? answer) =>
        new EventContentSubStageResultResponseMessage(error, Rewards, UIService.GenerateRewardConfirmDatas(answer?.ParcelResultDB));
}
