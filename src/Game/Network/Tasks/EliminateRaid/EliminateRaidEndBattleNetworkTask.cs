namespace Zorv.Network;

public sealed class EliminateRaidEndBattleMessage(WebAPIErrorCode error, EliminateRaidEndBattleResponse? response)
    : AnswerMessage<EliminateRaidEndBattleResponse>(error, response);

public sealed class EliminateRaidEndBattleNetworkTask : SessionTask<EliminateRaidEndBattleRequest, EliminateRaidEndBattleResponse>
{
    public EliminateRaidEndBattleRequest Request { get; set; } = new();

    public bool IsWin { get; set; }

    public string bossGroupName { get; set; } = "";

    public void InitRequest(SingleRaidBattle battle) => Request = new()
    {
        RaidServerId = battle.RaidServerId,
        EchelonId = (int)(battle.PlayerGroup as PlayerGroup)!.EchelonNumber,
        Summary = battle.BattleSummary,
        IsPractice = battle.IsPractice,
        AssistUseInfo = battle.Setting.ClanAssistUseInfo?.FirstOrDefault(),
    };

    protected override EliminateRaidEndBattleRequest BuildRequest() => Request;

    protected override void Apply(EliminateRaidEndBattleResponse answer)
    {
        Account.EliminateRaidObject.RaidEndBattleResponse = new(answer);
        SyncParcels(answer, answer.ParcelResultDB);
        if (!Request.IsPractice && IsWin)
            Account.EliminateRaidObject.SyncVictory(answer.BestRankingPoint, answer.RankingPoint, bossGroupName);
        // The reward is shown by the battle's end itself.
        NotificationFlag &= ~ServerNotificationFlag.CanReceiveEliminateRaidReward;
    }

    protected override BaseMessage Ended(WebAPIErrorCode error, EliminateRaidEndBattleResponse? answer) =>
        new EliminateRaidEndBattleMessage(error, answer);
}
