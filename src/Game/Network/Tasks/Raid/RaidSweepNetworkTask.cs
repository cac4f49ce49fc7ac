namespace Zorv.Network;

public sealed class RaidSweepResponseMessage(WebAPIErrorCode error, RaidSweepResponse? response)
    : AnswerMessage<RaidSweepResponse>(error, response);

public sealed class RaidSweepNetworkTask : SweepTask<RaidSweepRequest, RaidSweepResponse>
{
    protected override RaidSweepRequest BuildRequest() => new() { UniqueId = UniqueId, SweepCount = Count };

    protected override void Apply(RaidSweepResponse answer)
    {
        Account.RaidObject.SyncTotalRankingPoint(answer.TotalSeasonPoint);
        SyncParcels(answer, answer.ParcelResultDB);
    }

    protected override BaseMessage Ended(WebAPIErrorCode error, RaidSweepResponse? answer) => new RaidSweepResponseMessage(error, answer);
}
