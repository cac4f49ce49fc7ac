namespace Zorv.Network;

/// <summary>What stands there now has an id of its own.</summary>
public sealed class CafeDeployResponseMessage(long newServerId) : NetworkResponseMessage
{
    public long NewServerId { get; } = newServerId;
}

/// <summary>Places a piece from the storeroom.</summary>
public sealed class CafeDeployFurnitureNetworkTask : CafeTask<CafeDeployFurnitureRequest, CafeDeployFurnitureResponse>
{
    public FurnitureDB? FurnitureDBToDeploy { get; set; }

    /// <summary>Once it is answered.</summary>
    public long NewServerId { get; private set; }

    protected override CafeDeployFurnitureRequest BuildRequest() => new() { FurnitureDB = FurnitureDBToDeploy };

    protected override void Apply(CafeDeployFurnitureResponse answer)
    {
        NewServerId = answer.NewFurnitureServerId;
        Account.CafeInfo.SyncCafeInfo(answer.CafeDB, false);
        Tell(new CafeInfoSyncMessage());
    }

    protected override BaseMessage Done(CafeDeployFurnitureResponse answer) => new CafeDeployResponseMessage(answer.NewFurnitureServerId);
}
