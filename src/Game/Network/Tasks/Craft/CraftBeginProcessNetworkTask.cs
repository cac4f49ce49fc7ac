/*
 * Starts the work of one craft slot, named by its id, and stores the returned slot state through
 * SyncNormal. The message takes an error code and an answer that may be null, so listeners check
 * before reading it.
 */
namespace Zorv.Network;

public sealed class CraftBeginProcessResponseMessage(WebAPIErrorCode error, CraftBeginProcessResponse? response)
    : AnswerMessage<CraftBeginProcessResponse>(error, response);

/// <summary>A slot begins to work.</summary>
public sealed class CraftBeginProcessNetworkTask : CraftTask<CraftBeginProcessRequest, CraftBeginProcessResponse>
{
    public long CraftSlotId { get; set; }

    protected override CraftBeginProcessRequest BuildRequest() => new() { SlotId = CraftSlotId };

    protected override void Apply(CraftBeginProcessResponse answer) => Account.CraftObject.SyncNormal(answer.CraftInfoDB);

    protected override BaseMessage Ended(WebAPIErrorCode error, CraftBeginProcessResponse? answer) =>
        new CraftBeginProcessResponseMessage(error, answer);
}
