/*
 * Sweeps a raid: the inherited Count is sent as SweepCount, and the shared task syncs the season's
 * total point before the parcels. The message carries the answer or the error.
 */
namespace Zorv.Network;

public sealed class RaidSweepResponseMessage(WebAPIErrorCode error, RaidSweepResponse? response)
    : AnswerMessage<RaidSweepResponse>(error, response);

public sealed class RaidSweepNetworkTask() : AnyRaidSweepTask<RaidSweepRequest, RaidSweepResponse>(Account.RaidObject)
{
    protected override RaidSweepRequest BuildRequest() => new() { UniqueId = UniqueId, SweepCount = Count };

    protected override BaseMessage Ended(WebAPIErrorCode error, RaidSweepResponse? answer) => new RaidSweepResponseMessage(error, answer);
}
