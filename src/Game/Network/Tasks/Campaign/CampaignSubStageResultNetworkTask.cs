/*
 * Sends the summary of a sub stage battle and stores its outcome: history, parcels, scenario ids
 * and levelled students. The message carries the error code next to the rewards.
 */
namespace Zorv.Network;

public sealed class CampaignSubStageResultResponseMessage(WebAPIErrorCode error, Dictionary<RewardTag, List<ParcelInfo>> rewards,
    List<RewardConfirmData>? rewardConfirmDatas) : NetworkResponseMessage(error)
{
    public Dictionary<RewardTag, List<ParcelInfo>> Rewards { get; } = rewards;

    public List<RewardConfirmData>? RewardConfirmDatas { get; } = rewardConfirmDatas;
}

public sealed class CampaignSubStageResultNetworkTask : SessionTask<CampaignSubStageResultRequest, CampaignSubStageResultResponse>
{
    public BattleSummary? Summary { get; set; }

    /// <summary>
    /// A Summary that was never set goes out as null.
    /// </summary>
    protected override CampaignSubStageResultRequest BuildRequest() => new() { Summary = Summary };

    protected override void Apply(CampaignSubStageResultResponse answer)
    {
        Account.CampaignInfo.SyncHistory(answer.CampaignStageHistoryDB, true);
        SyncParcels(answer, answer.ParcelResultDB);
        Account.CampaignInfo.CacheScenarioIds(answer.ScenarioIds);
        Account.CharacterInventory.Sync(answer.LevelUpCharacterDBs, false);
    }

    /// <summary>
    /// The answer can be null here, so each step into it is null-conditional and the helpers then
    /// receive null. The first clear reward is passed apart from the display sequence, under its
    /// own tag.
    /// </summary>
    protected override BaseMessage Ended(WebAPIErrorCode error, CampaignSubStageResultResponse? answer) =>
        new CampaignSubStageResultResponseMessage(error,
        RewardsByTag.Of(answer?.ParcelResultDB?.DisplaySequence, (RewardTag.FirstClear, answer?.FirstClearReward)),
        UIService.GenerateRewardConfirmDatas(answer?.ParcelResultDB));
}
