/*
 * Covers the server calls of the shooting game: reading the history, entering a stage, reporting a
 * result and sweeping. Entering changes no account data here, whereas the result and the sweep
 * both sync the parcels of their answers. The calls share no state among themselves, so each task
 * has to be given its own ids or summary.
 */
namespace Zorv.Network;

/// <summary>What was reached today, for the shooter's lobby.</summary>
public sealed class MiniGameShootingLobbyNetworkTask : SessionTask<MiniGameShootingLobbyRequest, MiniGameShootingLobbyResponse>
{
    public long EventContentId { get; set; }

    protected override MiniGameShootingLobbyRequest BuildRequest() => new() { EventContentId = EventContentId };

    protected override void Apply(MiniGameShootingLobbyResponse answer) => Account.MiniGameShootingObject.SyncHistory(answer.HistoryDBs);
}

/// <summary>Asks whether a run can be paid; its result takes the fee.</summary>
public sealed class MiniGameShootingBattleEnterNetworkTask
    : SessionTask<MiniGameShootingBattleEnterRequest, MiniGameShootingBattleEnterResponse>
{
    public long EventContentId { get; set; }

    /// <summary>The stage.</summary>
    public long UniqueId { get; set; }

    protected override MiniGameShootingBattleEnterRequest BuildRequest() => new() { EventContentId = EventContentId, UniqueId = UniqueId };
}

public sealed class MiniGameShootingBattleResultNetworkTask
    : SessionTask<MiniGameShootingBattleResultRequest, MiniGameShootingBattleResultResponse>
{
    /// <summary>
    /// Has to be set before the task is sent, since BuildRequest passes it on unchecked.
    /// </summary>
    public MiniGameShootingSummary? Summary { get; set; }

    /// <summary>The server knows no such run, or has settled it already and its answer was lost: telling it again is of no use.</summary>
    public bool IsPast { get; private set; }

    protected override MiniGameShootingBattleResultRequest BuildRequest() => new() { Summary = Summary };

    protected override void Apply(MiniGameShootingBattleResultResponse answer) => SyncParcels(answer, answer.ParcelResultDB);

    /// <summary>
    /// Notes the kind of failure before the base class builds its message, so IsPast is already
    /// right when that message is made. Success or a different error, such as a failed connection,
    /// leaves it false, and the caller can tell that the result may still be worth sending.
    /// </summary>
    protected override BaseMessage? Ended(WebAPIErrorCode error, MiniGameShootingBattleResultResponse? answer)
    {
        IsPast = error == WebAPIErrorCode.MiniGameStageInvalidResult;
        return base.Ended(error, answer);
    }
}

public sealed class MiniGameShootingSweepResponseMessage(WebAPIErrorCode error, MiniGameShootingSweepResponse? response)
    : AnswerMessage<MiniGameShootingSweepResponse>(error, response);

/// <summary>
/// UniqueId and Count are inherited from SweepTask; the event id is all that is added to them here.
/// </summary>
public sealed class MiniGameShootingSweepNetworkTask : SweepTask<MiniGameShootingSweepRequest, MiniGameShootingSweepResponse>
{
    public long EventContentId { get; set; }

    protected override MiniGameShootingSweepRequest BuildRequest() =>
        new() { EventContentId = EventContentId, UniqueId = UniqueId, SweepCount = Count };

    protected override void Apply(MiniGameShootingSweepResponse answer) => SyncParcels(answer, answer.ParcelResultDB);

    /// <summary>
    /// The message is built for failures as well, so its response may be null and the error has to
    /// be looked at first.
    /// </summary>
    protected override BaseMessage Ended(WebAPIErrorCode error, MiniGameShootingSweepResponse? answer) =>
        new MiniGameShootingSweepResponseMessage(error, answer);
}
