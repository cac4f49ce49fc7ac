/*
 * Reports the result of a ground stage battle. The shared ApplyResult updates the account and
 * groups the rewards, which then go out in the message.
 */
namespace Zorv.Network;

public sealed class EventContentMainGroundStageResultResponseMessage(WebAPIErrorCode error, Dictionary<RewardTag, List<ParcelInfo>> rewards,
    List<RewardConfirmData>? rewardConfirmDatas)
    : EventContentBattleResultMessage(error, rewards, rewardConfirmDatas);

public sealed class EventContentMainGroundStageResultNetworkTask
    : EventContentBattleResultTask<EventContentMainGroundStageResultRequest, EventContentMainGroundStageResultResponse>
{
    protected override EventContentMainGroundStageResultRequest BuildRequest() =>
        new() { EventContentId = EventContentId, Summary = Summary };

    protected override void Apply(EventContentMainGroundStageResultResponse answer) =>
        ApplyResult(answer, answer.CampaignStageHistoryDB, answer.ParcelResultDB, answer.FirstClearReward, answer.BonusReward,
        answer.ScenarioIds, answer.LevelUpCharacterDBs, answer.EventContentCollectionDBs);

    /// <summary>
    /// Overrides Ended and not Done, so the message can carry an error too. The answer may then be
    /// null, and Rewards stays empty if ApplyResult has not run.
    /// </summary>
    protected override BaseMessage Ended(WebAPIErrorCode error, EventContentMainGroundStageResultResponse? answer) =>
        new EventContentMainGroundStageResultResponseMessage(error, Rewards, UIService.GenerateRewardConfirmDatas(answer?.ParcelResultDB));
}
