namespace Zorv.Network;

/// <summary>Uses up an item.</summary>
public abstract class ItemUseTask<TRequest, TResponse>
    : SessionTask<TRequest, TResponse> where TRequest : RequestPacket where TResponse : ResponsePacket, new()
{
    /// <summary>None is left of it when the answer has no record.</summary>
    protected static void SyncUsed(long serverId, ItemDB? rest)
    {
        if (rest != null)
            Account.ItemInventory.Sync([rest], false);
        else
            Account.ItemInventory.Remove(serverId);
    }
}
