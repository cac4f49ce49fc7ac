/*
 * Claims the reward of one raid, syncs parcels and ranking points, and shows what was granted,
 * after a level-up popup if the level changed. The list is kept in a field from Apply to Done,
 * which puts it in the message.
 */
namespace Zorv.Network;

public sealed class RaidRewardResponseMessage(WebAPIErrorCode error, List<ParcelInfo>? rewards, long rankingPoint, long bestRankingPoint)
    : NetworkResponseMessage(error)
{
    public List<ParcelInfo>? RewardParcelInfos { get; } = rewards;

    public long RankingPoint { get; } = rankingPoint;

    public long BestRankingPoint { get; } = bestRankingPoint;
}

public sealed class RaidRewardNetworkTask : SessionTask<RaidRewardRequest, RaidRewardResponse>
{
    private List<ParcelInfo>? rewards;

    public RaidRewardRequest Request { get; set; } = new();

    protected override RaidRewardRequest BuildRequest() => Request;

    protected override void Apply(RaidRewardResponse answer)
    {
        // Practice grants nothing here: rewards stays null and no points are synced, yet the
        // notification below is still cleared.
        if (!Request.IsPractice)
            Reward(answer);
        // Clears this one bit and leaves the other notifications as they are.
        NotificationFlag &= ~ServerNotificationFlag.CanReceiveRaidReward;
    }

    /// <summary>A new level is celebrated first; what was granted counts at once all the same.</summary>
    private void Reward(RaidRewardResponse answer)
    {
        rewards = UIService.ParcelResultDBToParcelInfos(answer.ParcelResultDB);
        // Must be read before SyncParcels, which can raise the level. With 10 before and 11 after,
        // the popup gets 11; with 10 both times the rewards show directly.
        var before = Account.AccountInfo.Level;
        SyncParcels(answer, answer.ParcelResultDB);
        Account.RaidObject.SyncVictory(answer.BestRankingPoint, answer.RankingPoint);
        var level = Account.AccountInfo.Level;
        if (level == before)
            ShowRewards();
        else
            ResultStep.Show<UILevelUpPopup>(popup => popup.Initialize(level, true, ShowRewards), ShowRewards);

        void ShowRewards() => UIService.ShowRewardUI([.. rewards], answer.ParcelResultDB?.DisplaySequence,
            answer.ParcelResultDB?.CharacterNewUniqueIds);
    }

    /// <summary>
    /// The message takes the current point before the best one, the reverse of SyncVictory; both
    /// are long, so a swap would compile.
    /// </summary>
    protected override BaseMessage Done(RaidRewardResponse answer) =>
        new RaidRewardResponseMessage(WebAPIErrorCode.None, rewards, answer.RankingPoint, answer.BestRankingPoint);
}
