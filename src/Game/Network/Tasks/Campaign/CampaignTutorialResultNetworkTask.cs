/*
 * Sends the battle summary of a tutorial stage and stores the stage history and the parcels. The
 * message carries the error code with the rewards, sorted by tag, and the data for confirming
 * them.
 */
namespace Zorv.Network;

public sealed class CampaignTutorialRewardMessage(WebAPIErrorCode error, Dictionary<RewardTag, List<ParcelInfo>> rewards,
    List<RewardConfirmData>? rewardConfirmDatas) : NetworkResponseMessage(error)
{
    public Dictionary<RewardTag, List<ParcelInfo>> Rewards { get; } = rewards;

    public List<RewardConfirmData>? RewardConfirmDatas { get; } = rewardConfirmDatas;
}

public sealed class CampaignTutorialResultNetworkTask : SessionTask<CampaignTutorialStageResultRequest, CampaignTutorialStageResultResponse>
{
    public BattleSummary? Summary { get; set; }

    protected override CampaignTutorialStageResultRequest BuildRequest() => new() { Summary = Summary };

    protected override void Apply(CampaignTutorialStageResultResponse answer)
    {
        Account.CampaignInfo.SyncHistory(answer.CampaignStageHistoryDB, true);
        SyncParcels(answer, answer.ParcelResultDB);
    }

    /// <summary>
    /// Copes with a null answer: the null-conditional reads then give null to both helpers, and the
    /// message still carries the error. FirstClearReward is added under its own tag.
    /// </summary>
    protected override BaseMessage Ended(WebAPIErrorCode error, CampaignTutorialStageResultResponse? answer) =>
        new CampaignTutorialRewardMessage(error,
        RewardsByTag.Of(answer?.ParcelResultDB?.DisplaySequence, (RewardTag.FirstClear, answer?.FirstClearReward)),
        UIService.GenerateRewardConfirmDatas(answer?.ParcelResultDB));
}
