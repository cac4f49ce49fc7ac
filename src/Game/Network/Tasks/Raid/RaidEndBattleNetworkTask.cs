/*
 * Reports the end of a raid battle through the shared end-of-battle task and passes the answer or
 * the error on in a message.
 */
namespace Zorv.Network;

public sealed class RaidEndBattleMessage(WebAPIErrorCode error, RaidEndBattleResponse? response)
    : AnswerMessage<RaidEndBattleResponse>(error, response);

public sealed class RaidEndBattleNetworkTask() : AnyRaidEndBattleTask<RaidEndBattleRequest, RaidEndBattleResponse>(Account.RaidObject)
{
    /// <summary>
    /// The best point goes first and the current one second; keep that order.
    /// </summary>
    protected override void SyncVictory(RaidEndBattleResponse answer) =>
        Account.RaidObject.SyncVictory(answer.BestRankingPoint, answer.RankingPoint);

    protected override BaseMessage Ended(WebAPIErrorCode error, RaidEndBattleResponse? answer) => new RaidEndBattleMessage(error, answer);
}
