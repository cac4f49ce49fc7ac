/*
 * Keeps weapons under the server id of the character they are bound to, so there is at most one
 * per character. RecordInventory creates or refills the weapon from a record and then calls
 * OnChanged, which makes the character refresh its battle setting.
 */
namespace Zorv.Accounts;

/// <summary>Weapons by the server id of the character whose own they are.</summary>
public sealed class WeaponListObject : RecordInventory<WeaponObject, WeaponDB>
{
    protected override long KeyOf(WeaponDB record) => record.BoundCharacterServerId;

    protected override WeaponObject Create(WeaponDB record) => new(record);

    protected override void Refill(WeaponObject asset, WeaponDB record) => asset.Update(record);

    /// <summary>
    /// Find gives null when the character isn't held or isn't valid, and the refresh is then
    /// skipped.
    /// </summary>
    protected override void OnChanged(WeaponObject asset) =>
        ZorvAccount.Instance.CharacterInventory.Find(asset.BoundCharacterServerId)?.RefreshBattleSetting();

    public bool HasWeapon(long characterServerId) => ContainsKey(characterServerId);

    /// <summary>All zero without one.</summary>
    public WeaponSetting GetWeaponSetting(long characterServerId) => Find(characterServerId)?.ToWeaponSetting() ?? default;

    protected override bool HasLevelData(int level, int tier) => DataManager.Need<WeaponData>().HasLevelData(level);

    protected override long GetLevelExp(int level, int tier) => DataManager.Need<WeaponData>().GetRequiredExpToLevelUp(level);
}
