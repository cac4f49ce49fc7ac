/*
 * Has the server make the wanted parcels out of lower ones and updates only the item and equipment
 * inventories. SyncParcels is not used, and the message brings listeners the answer together with
 * the screen's own plan.
 */
namespace Zorv.Network;

public sealed class ItemAutoSynthResponseMessage(ItemAutoSynthResponse response, object? validateDatas)
    : AnswerMessage<ItemAutoSynthResponse>(WebAPIErrorCode.None, response)
{
    public object? ValidateDatas { get; } = validateDatas;
}

/// <summary>Makes what is asked for out of lower pieces.</summary>
public sealed class ItemAutoSynthNetworkTask : SessionTask<ItemAutoSynthRequest, ItemAutoSynthResponse>
{
    public List<ParcelKeyPair>? TargetParcels { get; set; }

    /// <summary>What the screen has planned. For listeners of the message.</summary>
    public object? ValidateDatas { get; set; }

    protected override ItemAutoSynthRequest BuildRequest() => new() { TargetParcels = TargetParcels };

    /// <summary>Only bags change; the screen shows the result itself.</summary>
    protected override void Apply(ItemAutoSynthResponse answer)
    {
        // Without a result the bags stay as they are, but the message may still follow.
        if (answer.ParcelResultDB is not ParcelResultDB result)
            return;
        // Used-up stacks are named by id alone, so they are taken out one by one; a missing list
        // counts as empty.
        foreach (var id in result.RemovedItemIds ?? [])
            Account.ItemInventory.Remove(id);
        foreach (var id in result.RemovedEquipmentIds ?? [])
            Account.EquipmentInventory.Remove(id);
        // False here, where ItemListNetworkTask passes true with its full list: these are only the
        // items of this result.
        Account.ItemInventory.Sync(result.ItemDBs?.Values.ToList(), false);
        Account.EquipmentInventory.Sync(result.EquipmentDBs?.Values.ToList(), false);
    }

    protected override void Release() => AssetHost.ForceTouchOn();

    protected override BaseMessage Done(ItemAutoSynthResponse answer) => new ItemAutoSynthResponseMessage(answer, ValidateDatas);
}
