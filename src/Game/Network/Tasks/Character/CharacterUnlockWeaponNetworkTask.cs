/*
 * Unlocks a student's own weapon: the request names the student, and the new weapon from the
 * answer goes into WeaponListInfo. The message is empty, so listeners read the weapon from the
 * account.
 */
namespace Zorv.Network;

public sealed class CharacterUnlockWeaponResponseMessage : NetworkResponseMessage;

/// <summary>A student gets a weapon of her own.</summary>
public sealed class CharacterUnlockWeaponNetworkTask : SessionTask<CharacterUnlockWeaponRequest, CharacterUnlockWeaponResponse>
{
    public long TargetCharacterId { get; set; }

    protected override CharacterUnlockWeaponRequest BuildRequest() => new() { TargetCharacterServerId = TargetCharacterId };

    protected override void Apply(CharacterUnlockWeaponResponse answer) => Account.WeaponListInfo.Sync(answer.WeaponDB);

    protected override BaseMessage Done(CharacterUnlockWeaponResponse answer) => new CharacterUnlockWeaponResponseMessage();
}
