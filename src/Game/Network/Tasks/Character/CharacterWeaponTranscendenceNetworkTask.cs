/*
 * Raises the star grade of a student's weapon. The request names the student, not the weapon.
 */
namespace Zorv.Network;

public sealed class CharacterWeaponTranscendenceResponseMessage : NetworkResponseMessage;

/// <summary>Raises a weapon by a star.</summary>
public sealed class CharacterWeaponTranscendenceNetworkTask
    : SessionTask<CharacterWeaponTranscendenceRequest, CharacterWeaponTranscendenceResponse>
{
    public long TargetCharacterId { get; set; }

    protected override CharacterWeaponTranscendenceRequest BuildRequest() => new() { TargetCharacterServerId = TargetCharacterId };

    /// <summary>
    /// Nothing but the parcel result is stored; the empty message leaves listeners to read the
    /// account.
    /// </summary>
    protected override void Apply(CharacterWeaponTranscendenceResponse answer) => SyncParcels(answer, answer.ParcelResultDB);

    protected override BaseMessage Done(CharacterWeaponTranscendenceResponse answer) => new CharacterWeaponTranscendenceResponseMessage();
}
