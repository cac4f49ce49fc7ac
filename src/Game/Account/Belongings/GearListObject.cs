/*
 * Files each piece of gear under its character's server id, so that HasGear and GetGearSetting can
 * be asked by character without knowing the gear's own id. A changed piece makes its character
 * refresh the battle setting, if that character is in the inventory.
 */
namespace Zorv.Accounts;

/// <summary>Gear by the server id of the character whose own it is.</summary>
public sealed class GearListObject : RecordInventory<GearObject, GearDB>
{
    protected override long KeyOf(GearDB record) => record.BoundCharacterServerId;

    protected override GearObject Create(GearDB record) => new(record);

    protected override void Refill(GearObject asset, GearDB record) => asset.Update(record);

    protected override void OnChanged(GearObject asset) =>
        ZorvAccount.Instance.CharacterInventory.Find(asset.BoundCharacterServerId)?.RefreshBattleSetting();

    public bool HasGear(long characterServerId) => ContainsKey(characterServerId);

    /// <summary>All zero without one.</summary>
    public GearSetting GetGearSetting(long characterServerId) => Find(characterServerId)?.ToGearSetting() ?? default;

    /// <summary>
    /// The table takes the tier first, the base class passes the level first.
    /// </summary>
    protected override bool HasLevelData(int level, int tier) => DataManager.Need<GearData>().HasLevelData(tier, level);

    protected override long GetLevelExp(int level, int tier) => DataManager.Need<GearData>().GetRequiredExpToLevelUp(tier, level);
}
