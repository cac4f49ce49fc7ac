namespace Zorv.Network;

public sealed class RaidEndBattleMessage(WebAPIErrorCode error, RaidEndBattleResponse? response)
    : AnswerMessage<RaidEndBattleResponse>(error, response);

public sealed class RaidEndBattleNetworkTask : SessionTask<RaidEndBattleRequest, RaidEndBattleResponse>
{
    public RaidEndBattleRequest Request { get; set; } = new();

    public bool IsWin { get; set; }

    protected override RaidEndBattleRequest BuildRequest() => Request;

    protected override void Apply(RaidEndBattleResponse answer)
    {
        Account.RaidObject.RaidEndBattleResponse = new(answer);
        SyncParcels(answer, answer.ParcelResultDB);
        if (!Request.IsPractice && IsWin)
            Account.RaidObject.SyncVictory(answer.BestRankingPoint, answer.RankingPoint);
        // The reward is shown by the battle's end itself.
        NotificationFlag &= ~ServerNotificationFlag.CanReceiveRaidReward;
    }

    protected override BaseMessage Ended(WebAPIErrorCode error, RaidEndBattleResponse? answer) => new RaidEndBattleMessage(error, answer);
}
