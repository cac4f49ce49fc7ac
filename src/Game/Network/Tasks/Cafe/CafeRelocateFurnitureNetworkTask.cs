/*
 * Sends the moved piece and replaces the cafe record with the answer's. Listeners get an empty
 * message that only says the move was granted, so they read the new place from the record.
 */
namespace Zorv.Network;

public sealed class CafeRelocateResponseMessage : NetworkResponseMessage;

/// <summary>Moves a piece.</summary>
public sealed class CafeRelocateFurnitureNetworkTask : CafeTask<CafeRelocateFurnitureRequest, CafeRelocateFurnitureResponse>
{
    public FurnitureDB? FurnitureDBToRelocate { get; set; }

    protected override CafeRelocateFurnitureRequest BuildRequest() => new() { FurnitureDB = FurnitureDBToRelocate };

    protected override void Apply(CafeRelocateFurnitureResponse answer) => Account.CafeInfo.SyncCafeInfo(answer.CafeDB, false);

    protected override BaseMessage Done(CafeRelocateFurnitureResponse answer) => new CafeRelocateResponseMessage();
}
