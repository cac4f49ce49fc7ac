/*
 * Takes the pieces out of the cafe, then updates the account and tells listeners which ones went.
 */
namespace Zorv.Network;

public sealed class CafeRemoveFurnitureResponseMessage(List<long> removedServerIds) : NetworkResponseMessage
{
    public List<long> RemovedServerIds { get; } = removedServerIds;
}

/// <summary>Takes pieces back into the storeroom.</summary>
public sealed class CafeRemoveFurnitureNetworkTask : CafeTask<CafeRemoveFurnitureRequest, CafeRemoveFurnitureResponse>
{
    /// <summary>
    /// The same list goes into the request, the inventory removal and the message, so it must not
    /// change while the call runs.
    /// </summary>
    public List<long> RemovedServerIds { get; set; } = [];

    protected override CafeRemoveFurnitureRequest BuildRequest() => new() { FurnitureServerIds = RemovedServerIds };

    protected override void Apply(CafeRemoveFurnitureResponse answer)
    {
        // Done before the messages, so listeners no longer find the removed pieces.
        Account.FurnitureInventory.Remove(RemovedServerIds);
        Account.CafeInfo.SyncCafeInfo(answer.CafeDB, false);
        Tell(new CafeInfoSyncMessage());
    }

    protected override BaseMessage Done(CafeRemoveFurnitureResponse answer) => new CafeRemoveFurnitureResponseMessage(RemovedServerIds);
}
