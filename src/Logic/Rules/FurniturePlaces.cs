namespace Zorv.Rules;

/// <summary>
/// Where furniture may stand in the cafe's room: in cells of the floor or of a wall, y upwards there. A place is the middle of what the
/// piece
/// covers.
/// </summary>
public static class FurniturePlaces
{
    public const int FloorCells = 20, WallCells = 7;

    private const float Touching = 1e-3f;

    /// <summary>What hangs hangs, and each theme has a place of its own.</summary>
    public static bool Fits(FurnitureExcel row, FurnitureLocation location) => row.SubCategory switch
    {
        FurnitureSubCategory.Floor => location == FurnitureLocation.Floor,
        FurnitureSubCategory.Wallpaper => location == FurnitureLocation.WallRight,
        FurnitureSubCategory.Background => location == FurnitureLocation.WallLeft,
        FurnitureSubCategory.WallDecoration => location is FurnitureLocation.WallLeft or FurnitureLocation.WallRight,
        _ => location == FurnitureLocation.Floor,
    };

    /// <summary>Of the right kind, turned by quarters and wholly inside.</summary>
    public static bool IsInside(FurnitureDB piece)
    {
        if (!DataManager.Need<CafeData>().TryGetFurniture(piece.UniqueId, out var row) || !Fits(row, piece.Location))
            return false;
        if (row.Category == FurnitureCategory.Interiors)
            return true;
        var (left, bottom, right, top) = Footprint(row, piece);
        return piece.Rotation is 0 or 90 or 180 or 270 && left >= -Touching && bottom >= -Touching && right <= FloorCells + Touching
            && top <= (piece.Location == FurnitureLocation.Floor ? FloorCells : WallCells) + Touching;
    }

    /// <summary>Themes are out of every way; carpets lie under everything but other carpets.</summary>
    public static bool Meet(FurnitureDB piece, FurnitureDB other)
    {
        var cafe = DataManager.Need<CafeData>();
        if (piece.Location != other.Location || !cafe.TryGetFurniture(piece.UniqueId, out var row)
            || !cafe.TryGetFurniture(other.UniqueId, out var otherRow)
            || row.Category == FurnitureCategory.Interiors || otherRow.Category == FurnitureCategory.Interiors
            || row.SubCategory == FurnitureSubCategory.FloorDecoration != (otherRow.SubCategory == FurnitureSubCategory.FloorDecoration))
            return false;
        var (left, bottom, right, top) = Footprint(row, piece);
        var (otherLeft, otherBottom, otherRight, otherTop) = Footprint(otherRow, other);
        return left < otherRight - Touching && otherLeft < right - Touching && bottom < otherTop - Touching && otherBottom < top - Touching;
    }

    /// <summary>A room shows one trophy of each rarity.</summary>
    public static bool AreRivals(FurnitureDB piece, FurnitureDB other)
    {
        var cafe = DataManager.Need<CafeData>();
        return cafe.TryGetFurniture(piece.UniqueId, out var row) && cafe.TryGetFurniture(other.UniqueId, out var otherRow)
            && row.FurnitureFunctionType == FurnitureFunctionType.TrophyCollection
            && otherRow.FurnitureFunctionType == FurnitureFunctionType.TrophyCollection && row.Rarity == otherRow.Rarity;
    }

    private static (float Left, float Bottom, float Right, float Top) Footprint(FurnitureExcel row, FurnitureDB piece)
    {
        var liesAcross = piece is { Location: FurnitureLocation.Floor, Rotation: 90 or 270 };
        var width = (liesAcross ? row.SizeHeight : row.SizeWidth) / 2f;
        var height = (liesAcross ? row.SizeWidth : row.SizeHeight) / 2f;
        return (piece.PositionX - width, piece.PositionY - height, piece.PositionX + width, piece.PositionY + height);
    }
}
