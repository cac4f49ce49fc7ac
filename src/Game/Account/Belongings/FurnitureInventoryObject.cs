/*
 * Keeps the player's furniture and answers questions about it by kind, by place and by point. The
 * base class calls Create and Refill to turn server records into FurnitureObject instances and to
 * refresh existing ones. The queries scan All at each call and read each piece's present Location
 * and corners, so a piece that was just moved is found at its new place. The nested filter adds
 * categories to the base's restrictions.
 */
using System.Numerics;

namespace Zorv.Accounts;

/// <summary>The furniture that the player owns, stored or placed.</summary>
public sealed class FurnitureInventoryObject : StackInventory<FurnitureObject, FurnitureDB>
{
    private FurnitureFilter filterOption = new(null, null, null, null, null);

    public override FurnitureFilter FilterOption => filterOption;

    public override void Initialize()
    {
        base.Initialize();
        // Replaced as a whole, because the two category lists have no setter. Five nulls restrict
        // nothing.
        filterOption = new(null, null, null, null, null);
    }

    protected override FurnitureObject Create(FurnitureDB record) => new(record);

    protected override void Refill(FurnitureObject asset, FurnitureDB record) => asset.Update(record);

    /// <summary>By server id, what is left of it.</summary>
    public void Sync(Dictionary<long, long>? usedItemServerIdAndAmount) => SetCounts(usedItemServerIdAndAmount);

    public List<FurnitureObject> Find(FurnitureCategory category) => [.. All.Where(piece => piece.HasRow && piece.Category == category)];

    public List<FurnitureObject> Find(FurnitureSubCategory subCategory) =>
        [.. All.Where(piece => piece.HasRow && piece.SubCategory == subCategory)];

    public List<FurnitureObject> Find(FurnitureLocation location) => [.. All.Where(piece => piece.Location == location)];

    /// <summary>
    /// Evaluated anew at each enumeration, whereas the lists from Find are snapshots.
    /// </summary>
    public IEnumerable<FurnitureObject> PlacedFurnitures =>
        All.Where(static piece => piece.Location is FurnitureLocation.Floor or FurnitureLocation.WallLeft or FurnitureLocation.WallRight);

    public FurnitureObject? GetFloor() => FindInterior(FurnitureSubCategory.Floor, FurnitureLocation.Floor);

    /// <summary>
    /// Looked up on the right wall alone; a wallpaper whose location is WallLeft isn't returned.
    /// </summary>
    public FurnitureObject? GetWallpaper() => FindInterior(FurnitureSubCategory.Wallpaper, FurnitureLocation.WallRight);

    private FurnitureObject? FindInterior(FurnitureSubCategory kind, FurnitureLocation location) =>
        All.FirstOrDefault(piece => piece.HasRow && piece.SubCategory == kind && piece.Location == location);

    /// <summary>
    /// Without ignoreLocation a placed piece is passed over, and the result is null if none lies in
    /// storage.
    /// </summary>
    public FurnitureObject? FindFurniture(long uniqueId, bool ignoreLocation) =>
        All.FirstOrDefault(piece => piece.UniqueId == uniqueId && (ignoreLocation || piece.Location == FurnitureLocation.Inventory));

    /// <summary>Whether something to walk around stands there.</summary>
    public bool IsPositionOccupied(Vector2 pos, FurnitureLocation location) =>
        PlacedFurnitures.Any(piece => piece.HasRow && piece.Category == FurnitureCategory.Furnitures
        && piece.LeftTop.X <= pos.X && pos.X <= piece.RightBottom.X && piece.RightBottom.Y <= pos.Y && pos.Y <= piece.LeftTop.Y);

    public bool AnyBubbleFurniture =>
        All.Any(static piece => piece.HasRow && piece.FurnitureExcel.FurnitureFunctionType != FurnitureFunctionType.None);

    public sealed class FurnitureFilter(List<Rarity>? rarityList, List<long>? tierList, List<int>? gradeList,
        List<FurnitureCategory>? categoryList, List<FurnitureSubCategory>? subCategoryList)
        : InventoryFilterBase(rarityList, tierList, gradeList)
    {
        public List<FurnitureCategory>? CategoryList { get; } = categoryList;

        public List<FurnitureSubCategory>? SubCategoryList { get; } = subCategoryList;

        /// <summary>
        /// Has to ask the two lists of its own as well, or a filter by category alone would pass
        /// for empty.
        /// </summary>
        public override bool IsFilterEmpty => base.IsFilterEmpty && CategoryList.IsNullOrEmpty() && SubCategoryList.IsNullOrEmpty();

        /// <summary>
        /// An item that isn't furniture is turned away even by an empty filter. A piece without a
        /// row is compared by the default category.
        /// </summary>
        public override bool IsShowAfterFiltering(AssetObjectBase item) => base.IsShowAfterFiltering(item) && item is FurnitureObject piece
            && Allows(CategoryList, piece.Category) && Allows(SubCategoryList, piece.SubCategory);
    }
}
