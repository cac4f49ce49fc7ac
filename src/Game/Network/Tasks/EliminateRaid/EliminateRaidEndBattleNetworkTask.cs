/*
 * Reports the end of an eliminate raid battle; the shared raid task does the common work on
 * Account.EliminateRaidObject.
 */
namespace Zorv.Network;

public sealed class EliminateRaidEndBattleMessage(WebAPIErrorCode error, EliminateRaidEndBattleResponse? response)
    : AnswerMessage<EliminateRaidEndBattleResponse>(error, response);

public sealed class EliminateRaidEndBattleNetworkTask()
    : AnyRaidEndBattleTask<EliminateRaidEndBattleRequest, EliminateRaidEndBattleResponse>(Account.EliminateRaidObject)
{
    /// <summary>
    /// Set by the caller, because the victory is recorded under this group together with the best
    /// and the current ranking points.
    /// </summary>
    public string bossGroupName { get; set; } = "";

    protected override void SyncVictory(EliminateRaidEndBattleResponse answer) =>
        Account.EliminateRaidObject.SyncVictory(answer.BestRankingPoint, answer.RankingPoint, bossGroupName);

    protected override BaseMessage Ended(WebAPIErrorCode error, EliminateRaidEndBattleResponse? answer) =>
        new EliminateRaidEndBattleMessage(error, answer);
}
