/*
 * Sweeps an eliminate raid stage through the shared sweep task.
 */
namespace Zorv.Network;

public sealed class EliminateRaidSweepResponseMessage(WebAPIErrorCode error, EliminateRaidSweepResponse? response)
    : AnswerMessage<EliminateRaidSweepResponse>(error, response);

public sealed class EliminateRaidSweepNetworkTask()
    : AnyRaidSweepTask<EliminateRaidSweepRequest, EliminateRaidSweepResponse>(Account.EliminateRaidObject)
{
    /// <summary>
    /// A Count outside the int range throws an OverflowException: 2147483648 fails here instead of
    /// being sent as -2147483648.
    /// </summary>
    protected override EliminateRaidSweepRequest BuildRequest() => new() { UniqueId = UniqueId, SweepCount = checked((int)Count) };

    protected override BaseMessage Ended(WebAPIErrorCode error, EliminateRaidSweepResponse? answer) =>
        new EliminateRaidSweepResponseMessage(error, answer);
}
