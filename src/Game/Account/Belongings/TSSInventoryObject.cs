/*
 * Keeps the player's support units by server id, with a filter by weapon type besides the common
 * criteria. RecordInventory drives it: for a record it asks KeyOf, then calls Refill on a unit
 * already held or Create for a new one. Levels and their experience come from the same
 * CharacterData that characters use, and tier plays no part in them.
 */
namespace Zorv.Accounts;

/// <summary>The support units that the player owns.</summary>
public sealed class TSSInventoryObject : RecordInventory<TSSObject, CharacterDB>
{
    private TSSFilter filterOption = new(null, null, null, null);

    public override TSSFilter FilterOption => filterOption;

    public override void Initialize()
    {
        base.Initialize();
        filterOption = new(null, null, null, null);
    }

    protected override long KeyOf(CharacterDB record) => record.ServerId;

    protected override TSSObject Create(CharacterDB record) => new(record);

    protected override void Refill(TSSObject asset, CharacterDB record) => asset.Update(record);

    protected override bool HasLevelData(int level, int tier) => DataManager.Need<CharacterData>().HasLevelExpData(level);

    protected override long GetLevelExp(int level, int tier) => DataManager.Need<CharacterData>().GetRequiredExpToLevelUp(level);

    /// <summary>
    /// Grades come before tiers here, but the base takes tiers first, as ItemFilter does; mind the
    /// order when passing lists.
    /// </summary>
    public sealed class TSSFilter(List<Rarity>? rarityList, List<int>? gradeList, List<long>? tierList, List<WeaponType>? weaponTypeList)
        : InventoryFilterBase(rarityList, tierList, gradeList)
    {
        public List<WeaponType>? WeaponTypeList { get; } = weaponTypeList;

        public override bool IsFilterEmpty => base.IsFilterEmpty && WeaponTypeList.IsNullOrEmpty();

        public override bool IsShowAfterFiltering(AssetObjectBase item) =>
            base.IsShowAfterFiltering(item) && item is CharacterObject unit && Allows(WeaponTypeList, unit.WeaponType);
    }
}
