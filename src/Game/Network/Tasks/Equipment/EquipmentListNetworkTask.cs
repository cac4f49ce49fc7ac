/*
 * Loads all equipment into the account with a request without parameters.
 */
namespace Zorv.Network;

public sealed class EquipmentListResponseMessage : NetworkResponseMessage;

/// <summary>All equipment.</summary>
public sealed class EquipmentListNetworkTask : SessionTask<EquipmentItemListRequest, EquipmentItemListResponse>
{
    protected override EquipmentItemListRequest BuildRequest() => new();

    /// <summary>
    /// Passes true because this is the complete list; the growth and equip tasks pass false.
    /// </summary>
    protected override void Apply(EquipmentItemListResponse answer) => Account.EquipmentInventory.Sync(answer.EquipmentDBs, true);

    protected override BaseMessage Done(EquipmentItemListResponse answer) => new EquipmentListResponseMessage();
}
