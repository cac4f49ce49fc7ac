/*
 * Tells the server which stage of an event's game is being entered. Nothing from the answer is
 * kept here; the message is a bare signal that the call was granted.
 */
namespace Zorv.Network;

public sealed class MiniGameEnterStageResponseMessage : NetworkResponseMessage;

public sealed class MiniGameEnterStageNetworkTask : SessionTask<MiniGameEnterStageRequest, MiniGameEnterStageResponse>
{
    public long EventContentId { get; set; }

    /// <summary>The stage.</summary>
    public long UniqueId { get; set; }

    protected override MiniGameEnterStageRequest BuildRequest() => new() { EventContentId = EventContentId, UniqueId = UniqueId };

    protected override BaseMessage Done(MiniGameEnterStageResponse answer) => new MiniGameEnterStageResponseMessage();
}
