/*
 * Supplies the shared stack inventory with what is special to equipment: creation, refilling,
 * level tables, feeding values and a filter that knows worn from stored. A piece is worn when it
 * is bound to a character, and a change to such a piece makes that character drop its cached
 * battle values. Feeding adds a bonus for a matching category: a material worth 100 with an extra
 * 20 gives 120 to its own kind and 100 to others.
 */
namespace Zorv.Accounts;

/// <summary>The equipment that the player owns, worn or stored, and what raises it.</summary>
public sealed class EquipmentInventoryObject : StackInventory<EquipmentObject, EquipmentDB>
{
    /// <summary>
    /// The last argument has to be true for the filter to count as empty; false would already hide
    /// worn pieces.
    /// </summary>
    private EquipmentFilter filterOption = new(null, null, null, null, true);

    public override EquipmentFilter FilterOption => filterOption;

    public override void Initialize()
    {
        base.Initialize();
        filterOption = new(null, null, null, null, true);
    }

    protected override EquipmentObject Create(EquipmentDB record) => new(record);

    protected override void Refill(EquipmentObject asset, EquipmentDB record) => asset.Update(record);

    protected override bool KeepsFirst => false;

    protected override void OnChanged(EquipmentObject asset)
    {
        // A stored piece strengthens nobody, so there is nothing to refresh. The wearer may not be
        // in the inventory, in which case the call is skipped.
        if (asset.IsBounded)
            ZorvAccount.Instance.CharacterInventory.Find(asset.BoundCharacterServerId)?.RefreshBattleSetting();
    }

    public EquipmentObject? FindEquipment(long uniqueId, bool ignoreBounded) =>
        All.FirstOrDefault(piece => piece.UniqueId == uniqueId && (ignoreBounded || !piece.IsBounded));

    /// <summary>
    /// A null filter and an empty one both let everything through. The pieces that remain go to the
    /// base's overload, which takes bSorted.
    /// </summary>
    public List<EquipmentObject> GetList(bool bSorted, EquipmentFilter? filter) =>
        GetList(bSorted, [.. All.Where(piece => filter is not { IsFilterEmpty: false } || filter.IsShowAfterFiltering(piece))]);

    public List<EquipmentObject> GetEquipmentsInStorage() => [.. All.Where(static piece => !piece.IsBounded)];

    /// <summary>Whether there is anything that raises weapons.</summary>
    public bool HasAnyExpGrowth() => All.Any(static piece =>
        piece.Category is EquipmentCategory.WeaponExpGrowthA or EquipmentCategory.WeaponExpGrowthB or EquipmentCategory.WeaponExpGrowthC
        or EquipmentCategory.WeaponExpGrowthZ);

    /// <summary>
    /// Whether a level exists depends on the level alone, but the experience it needs, in
    /// GetLevelExp, depends on the tier too.
    /// </summary>
    protected override bool HasLevelData(int level, int tier) => EquipmentItemData.HasLevelExpData(level);

    protected override long GetLevelExp(int level, int tier) => DataManager.Need<EquipmentItemData>().GetRequiredExpToLevelUp(level, tier);

    /// <summary>A material of its own kind gives a piece more.</summary>
    protected override long FeedExpFor(EquipmentObject asset, EquipmentObject ingredient) => ingredient.LevelUpFeedExp
        + (ingredient.EquipmentStatExcel is { IsEmpty: false } stats && stats.EquipmentCategory == asset.Category ? stats.LevelUpFeedAddExp
            : 0);

    /// <summary>
    /// The price follows from the experience gained; which material gives it, and how many, makes
    /// no difference.
    /// </summary>
    protected override long FeedCost(EquipmentObject ingredient, long count, long exp) => EquipmentDBService.LevelUpCurrencyRequired(exp);

    /// <summary>Whether a first-tier piece of that kind lies ready for somebody.</summary>
    public bool HasAnyNotEquipped(EquipmentCategory category) =>
        All.Any(piece => !piece.IsBounded && piece.Tier == 1 && piece.Category == category);

    /// <summary>
    /// Ids that find no piece drop out, so the result can be shorter than the input: if the second
    /// of three ids finds nothing, the third piece comes at index 1. Don't use the index as a slot
    /// number.
    /// </summary>
    public List<EquipmentSetting> GetEquipmentSettings(IEnumerable<long> equipServerIds) =>
        [.. equipServerIds.Select(Find).OfType<EquipmentObject>().Select(static piece => piece.ToEquipmentSetting())];

    /// <summary>
    /// The list is filled in either case and is empty, not null, when the answer is false.
    /// </summary>
    public bool HasAnyMaxStack(out List<EquipmentObject> equipments)
    {
        equipments = [.. All.Where(static piece => piece.IsMaxStack)];
        return equipments.Count > 0;
    }

    /// <summary>
    /// The same test as HasAnyMaxStack, but it stops at the first full stack and builds no list.
    /// </summary>
    public bool IsMax => All.Any(static piece => piece.IsMaxStack);

    public sealed class EquipmentFilter(List<Rarity>? rarityList, List<long>? tierList, List<int>? gradeList,
        List<EquipmentCategory>? categoryList, bool includeEquipped)
        : InventoryFilterBase(rarityList, tierList, gradeList)
    {
        public List<EquipmentCategory>? CategoryList { get; } = categoryList;

        public bool IncludeEquipped { get; } = includeEquipped;

        /// <summary>
        /// IncludeEquipped belongs here because GetList skips an empty filter: without it, a filter
        /// that only hides worn pieces would have no effect.
        /// </summary>
        public override bool IsFilterEmpty => base.IsFilterEmpty && CategoryList.IsNullOrEmpty() && IncludeEquipped;

        /// <summary>
        /// The conditions add up: with one category listed and IncludeEquipped false, a piece of
        /// that category still fails while somebody wears it.
        /// </summary>
        public override bool IsShowAfterFiltering(AssetObjectBase item) => base.IsShowAfterFiltering(item) && item is EquipmentObject piece
            && Allows(CategoryList, piece.Category) && (IncludeEquipped || !piece.IsBounded);
    }
}
