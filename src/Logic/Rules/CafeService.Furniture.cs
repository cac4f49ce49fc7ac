/*
 * Sorts a cafe's furniture into interior and exterior by its row in the furniture table, and finds
 * single pieces by kind, by place or by what changed. The IsInterior overloads end in one lookup
 * by furniture id, on which the two list queries and the search for a replaced piece rest.
 * Positions go to text and back through CafeItemCoordinate. Nothing here changes a cafe.
 */
namespace Zorv.Rules;

/// <summary>Where a piece of furniture stands, as it is stored in one text.</summary>
public class CafeItemCoordinate
{
    public float PositionX { get; set; }
    public float PositionY { get; set; }
    public float Rotation { get; set; }
}

public static partial class CafeService
{
    /// <summary>Floor, wallpaper and background: a cafe has one of each.</summary>
    public static bool IsInterior(FurnitureDB furnitureDB) => IsInterior(DataManager.Get<CafeData>(), furnitureDB);

    public static bool IsInterior(CafeData? cafeData, FurnitureDB furnitureDB) => IsInterior(cafeData, furnitureDB.UniqueId);

    /// <summary>
    /// Without a table, or for an id that it doesn't hold, the answer is false, so such a piece
    /// counts as exterior.
    /// </summary>
    public static bool IsInterior(CafeData? cafeData, long furnitureUniqueId) =>
        cafeData?.TryGetFurniture(furnitureUniqueId, out var row) == true && row.Category == FurnitureCategory.Interiors;

    /// <summary>The one in use, in whose place a new one comes.</summary>
    public static FurnitureDB? FindPreviousInterior(CafeDB? cafeDB, FurnitureDB? interiorDB)
    {
        // Once this check is passed, the table is loaded and has a row for the new piece; the
        // lookups below rely on that.
        if (cafeDB == null || interiorDB == null || !IsInterior(interiorDB))
            return null;
        var cafe = DataManager.Need<CafeData>();
        var kind = cafe.GetFurniture(interiorDB.UniqueId).SubCategory;
        // The new piece isn't left out by its id, so ask before it is placed: once in use it can
        // be its own result.
        foreach (var furniture in cafeDB.FurnitureDBs.Where(static furniture => furniture.Location != FurnitureLocation.Inventory))
        {
            if (furniture.Location == FurnitureLocation.None)
                throw new InvalidOperationException($"furniture [itemid {furniture.ServerId}] location is none");
            if (IsInterior(cafe, furniture) && cafe.GetFurniture(furniture.UniqueId).SubCategory == kind)
                return furniture;
        }
        return null;
    }

    public static FurnitureDB? GetFurniture(CafeDB? cafeDB, long uniqueId, FurnitureLocation furnitureLocation) =>
        cafeDB?.FurnitureDBs?.Find(furniture => furniture.UniqueId == uniqueId && furniture.Location == furnitureLocation);

    public static IEnumerable<FurnitureDB>? GetInteriorFurnitureDBs(CafeDB? cafeDB) => Where(cafeDB, isInterior: true);

    public static IEnumerable<FurnitureDB>? GetExteriorFurnitureDBs(CafeDB? cafeDB) => Where(cafeDB, isInterior: false);

    /// <summary>
    /// Location isn't looked at, so pieces in the inventory count too. No cafe or an empty list
    /// gives null; a list without a match gives an empty sequence.
    /// </summary>
    private static IEnumerable<FurnitureDB>? Where(CafeDB? cafeDB, bool isInterior) =>
        cafeDB?.FurnitureDBs is { Count: > 0 } furniture ? furniture.Where(piece => IsInterior(piece) == isInterior) : null;

    /// <summary>What was put up between the two: a new record, otherwise one that has left the inventory. 0 for none.</summary>
    public static long FindDeploiedFurnitureServerId(CafeDB before, CafeDB after)
    {
        // The two cafes have to be separate copies, or no difference shows. If piece 7 lay in the
        // inventory before and stands in the cafe after, the result is 7, unless after also holds
        // an unknown record: that one wins, wherever it is.
        var known = before.FurnitureDBs.ToLookup(static furniture => furniture.ServerId);
        if (after.FurnitureDBs.Find(furniture => !known.Contains(furniture.ServerId)) is FurnitureDB made)
            return made.ServerId;
        var deployed = after.FurnitureDBs.Where(static furniture => furniture.Location > FurnitureLocation.Inventory)
            .Select(static furniture => furniture.ServerId).ToHashSet();
        return before.FurnitureDBs.Find(furniture => furniture.Location == FurnitureLocation.Inventory
            && deployed.Contains(furniture.ServerId))?.ServerId ?? 0;
    }

    public static string? SerializeItemCoordinate(FurnitureDB? furnitureDB) =>
        furnitureDB == null ? null : JsonService.SerializePlainObject(new CafeItemCoordinate
        {
            PositionX = furnitureDB.PositionX,
            PositionY = furnitureDB.PositionY,
            Rotation = furnitureDB.Rotation,
        });

    /// <summary>
    /// Text that yields no object gives 0 for all three values.
    /// </summary>
    public static (float X, float Y, float Rotation) DeserializeItemCoordinate(string itemCoordinate) =>
        JsonService.DeserializePlainObject<CafeItemCoordinate>(itemCoordinate) is CafeItemCoordinate place
        ? (place.PositionX, place.PositionY, place.Rotation) : default;
}
