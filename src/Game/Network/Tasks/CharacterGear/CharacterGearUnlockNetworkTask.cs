/*
 * Unlocks gear in one slot of a student.
 */
namespace Zorv.Network;

public sealed class CharacterGearUnlockResponseMessage : NetworkResponseMessage;

/// <summary>A student gets a piece of gear of her own.</summary>
public sealed class CharacterGearUnlockNetworkTask : SessionTask<CharacterGearUnlockRequest, CharacterGearUnlockResponse>
{
    public long TargetCharacterId { get; set; }

    /// <summary>
    /// The gear slot, sent as SlotIndex.
    /// </summary>
    public int Index { get; set; }

    protected override CharacterGearUnlockRequest BuildRequest() => new() { CharacterServerId = TargetCharacterId, SlotIndex = Index };

    protected override void Apply(CharacterGearUnlockResponse answer)
    {
        // The answer holds both the new gear and the student, and both are stored so that the two
        // lists agree.
        Account.GearListInfo.Sync(answer.GearDB);
        Account.CharacterInventory.Sync(answer.CharacterDB);
    }

    protected override BaseMessage Done(CharacterGearUnlockResponse answer) => new CharacterGearUnlockResponseMessage();
}
