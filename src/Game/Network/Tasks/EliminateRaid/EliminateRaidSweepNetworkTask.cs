namespace Zorv.Network;

public sealed class EliminateRaidSweepResponseMessage(WebAPIErrorCode error, EliminateRaidSweepResponse? response)
    : AnswerMessage<EliminateRaidSweepResponse>(error, response);

public sealed class EliminateRaidSweepNetworkTask : SweepTask<EliminateRaidSweepRequest, EliminateRaidSweepResponse>
{
    protected override EliminateRaidSweepRequest BuildRequest() => new() { UniqueId = UniqueId, SweepCount = checked((int)Count) };

    protected override void Apply(EliminateRaidSweepResponse answer)
    {
        Account.EliminateRaidObject.SyncTotalRankingPoint(answer.TotalSeasonPoint);
        SyncParcels(answer, answer.ParcelResultDB);
    }

    protected override BaseMessage Ended(WebAPIErrorCode error, EliminateRaidSweepResponse? answer) =>
        new EliminateRaidSweepResponseMessage(error, answer);
}
