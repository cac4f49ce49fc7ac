/*
 * Raises one piece of equipment to the next tier. Apply stores the piece first, then settles the
 * cost.
 */
namespace Zorv.Network;

public sealed class EquipmentItemTierResponseMessage(WebAPIErrorCode error, EquipmentItemTierUpResponse? response)
    : AnswerMessage<EquipmentItemTierUpResponse>(error, response);

/// <summary>Turns a piece into the next tier's.</summary>
public sealed class EquipmentItemTierNetworkTask : SessionTask<EquipmentItemTierUpRequest, EquipmentItemTierUpResponse>
{
    public long TargetEquipmentId { get; set; }

    protected override EquipmentItemTierUpRequest BuildRequest() => new() { TargetEquipmentServerId = TargetEquipmentId };

    protected override void Apply(EquipmentItemTierUpResponse answer)
    {
        Account.EquipmentInventory.Sync(answer.EquipmentDB);
        // One consume result goes to both equipment and items, as the materials can be of either
        // kind; without both calls, spent ones would stay in an inventory.
        Account.EquipmentInventory.Sync(answer.ConsumeResultDB);
        Account.ItemInventory.Sync(answer.ConsumeResultDB);
        SyncParcels(answer, answer.ParcelResultDB);
    }

    protected override BaseMessage Ended(WebAPIErrorCode error, EquipmentItemTierUpResponse? answer) =>
        new EquipmentItemTierResponseMessage(error, answer);
}
