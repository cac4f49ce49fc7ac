/*
 * Puts a piece into a character's slot or empties it. Character and equipment are synced together,
 * because the link between them shows on both sides.
 */
namespace Zorv.Network;

public sealed class EquipmentEquipResponseMessage : NetworkResponseMessage;

/// <summary>A student puts a piece on; 0 takes hers off.</summary>
public sealed class EquipmentEquipNetworkTask : SessionTask<EquipmentItemEquipRequest, EquipmentItemEquipResponse>
{
    public long CharacterId { get; set; }

    public int Slot { get; set; }

    public long EquipServerId { get; set; }

    protected override EquipmentItemEquipRequest BuildRequest() =>
        new() { CharacterServerId = CharacterId, SlotIndex = Slot, EquipmentServerId = EquipServerId };

    protected override void Apply(EquipmentItemEquipResponse answer)
    {
        Account.CharacterInventory.Sync(answer.CharacterDB);
        // Takes a list, since one change can touch more than one piece.
        Account.EquipmentInventory.Sync(answer.EquipmentDBs, false);
    }

    protected override BaseMessage Done(EquipmentItemEquipResponse answer) => new EquipmentEquipResponseMessage();
}
