/*
 * Sends the chosen node for a craft slot, with CraftNodeIndex travelling as the request's
 * LeafNodeIndex. Nothing is written to the account by this class; the result reaches listeners
 * only through the message, whose answer may be null.
 */
namespace Zorv.Network;

public sealed class CraftSelectNodeResponseMessage(WebAPIErrorCode error, CraftSelectNodeResponse? response)
    : AnswerMessage<CraftSelectNodeResponse>(error, response);

/// <summary>Chooses what a slot is to make.</summary>
public sealed class CraftSelectNodeNetworkTask : CraftTask<CraftSelectNodeRequest, CraftSelectNodeResponse>
{
    public long CraftSlotId { get; set; }

    public long CraftNodeIndex { get; set; }

    protected override CraftSelectNodeRequest BuildRequest() => new() { SlotId = CraftSlotId, LeafNodeIndex = CraftNodeIndex };

    protected override BaseMessage Ended(WebAPIErrorCode error, CraftSelectNodeResponse? answer) =>
        new CraftSelectNodeResponseMessage(error, answer);
}
