/*
 * Describes the pieces a conquest map is made of: tiles, the enemies on them and the boxes on
 * them. Each piece stores the id of its table row, and the row itself is looked up on first use
 * and then kept, so the id has to be set before the row is first read. ConquestTileMap links units
 * and boxes to tiles by their cells, and SyncDB brings in the state from the server's records.
 */
using System.Numerics;
using Newtonsoft.Json;

namespace Zorv.Data;

/// <summary>A piece of land. It may cover several cells.</summary>
[WireNamespace("Zorv.Conquest")]
public sealed class ConquestTile
{
    private const int StepBits = 32;

    /// <summary>
    /// Empty until the constructor or the first lookup fills it. ConquestTileExcel takes IsEmpty to
    /// mean that the lookup is still to be done.
    /// </summary>
    private ConquestTileExcel row;

    public ConquestTile()
    {
    }

    public ConquestTile(ConquestTileExcel excel)
    {
        ConquestTilePresetId = excel.Id;
        row = excel;
    }

    /// <summary>
    /// The list of cells is copied, but the unit and the box are the same objects as the other
    /// tile's. ConquestTileMap puts its own unit copies in their place when it runs Initialize.
    /// </summary>
    public ConquestTile(ConquestTile other)
    {
        TileUniqueId = other.TileUniqueId;
        ConquestTilePresetId = other.ConquestTilePresetId;
        Location = other.Location;
        AdditionalLocations = [.. other.AdditionalLocations];
        Rotate = other.Rotate;
        Unit = other.Unit;
        ConquestObject = other.ConquestObject;
        Step = other.Step;
        ConquestState = other.ConquestState;
        row = other.row;
    }

    /// <summary>The step in the upper half, a counter in the lower.</summary>
    public long TileUniqueId { get; set; }
    public long ConquestTilePresetId { get; set; }
    public HexLocation Location { get; set; }
    /// <summary>
    /// These are positions on the map, not distances from Location, which is why SetLocation has to
    /// move them too.
    /// </summary>
    public List<HexLocation> AdditionalLocations { get; private set; } = [];
    public Vector3 Rotate { get; set; }
    public ConquestUnit? Unit { get; set; }
    public ConquestObject? ConquestObject { get; set; }

    /// <summary>Stood here before an erosion came.</summary>
    [JsonIgnore] public ConquestUnit? OriginalUnit { get; set; }
    public int Step { get; set; }
    public int Level { get; set; }
    public TileState ConquestState { get; set; }

    /// <summary>
    /// Throws a DataException if the tables have no row for the preset id.
    /// </summary>
    [JsonIgnore]
    public ConquestTileExcel ConquestTileExcel => !row.IsEmpty ? row
        : row = DataManager.Need<ConquestData>().GetConquestTileExcel(ConquestTilePresetId)
            ?? throw new DataException($"There is no conquest tile {ConquestTilePresetId}.");

    [JsonIgnore] public string ResourcePath => "Conquest/Tile/" + ConquestTileExcel.PrefabName;
    /// <summary>
    /// Partly conquered land counts here, while the event conditions ask for full conquest.
    /// </summary>
    [JsonIgnore] public bool IsConquested => ConquestState is TileState.PartiallyConquested or TileState.FullyConquested;
    [JsonIgnore] public bool HasErosionEnemy => Unit != null && ConquestService.IsErosionEnemyType(Unit.ConquestUnitExcel.EnemyType);

    /// <summary>Its main cell first.</summary>
    [JsonIgnore] public IEnumerable<HexLocation> Cells => AdditionalLocations.Prepend(Location);

    /// <summary>
    /// Step 2 and counter 5 give 2 * 4294967296 + 5 = 8589934597. The counter must not be negative,
    /// or it would borrow from the step's half.
    /// </summary>
    public static long MakeId(int step, int counter) => ((long)(uint)step << StepBits) + counter;

    /// <summary>
    /// Conquered land with an erosion enemy on it doesn't count until the enemy is gone.
    /// </summary>
    public bool IsPlayerTerritory() => IsConquested && !HasErosionEnemy;

    public void SetLocation(HexLocation newLocation)
    {
        // The way must be worked out before Location changes. The map's TileLocationMap isn't
        // updated here, so a placed tile has to be deleted from the map before the move and added
        // again after it.
        var way = newLocation - Location;
        AdditionalLocations = AdditionalLocations.ConvertAll(cell => cell + way);
        Location = newLocation;
    }

    public void SetStep(int step)
    {
        Step = step;
        // The cast to int drops the old step and keeps the counter. 8589934597 (step 2, counter 5)
        // becomes 12884901893 for step 3. A map that already holds the tile in TileUniqueIdMap
        // keeps it under the old id.
        TileUniqueId = (int)TileUniqueId ^ ((long)(uint)step << StepBits);
    }

    public void SyncDB(ConquestTileDB tileDB)
    {
        ConquestState = tileDB.TileState;
        Level = (int)tileDB.Level;
    }

    /// <summary>
    /// One common cell is enough, be it a main or an additional one.
    /// </summary>
    public bool IsOverlap(ConquestTile tile) => Cells.Intersect(tile.Cells).Any();

    public ConquestTile Clone() => new(this);
}

/// <summary>An enemy on a tile.</summary>
[WireNamespace("Zorv.Conquest")]
public sealed class ConquestUnit
{
    private ConquestUnitExcel row;

    public ConquestUnit()
    {
    }

    public ConquestUnit(ConquestUnitExcel excel)
    {
        ConquestUnitId = excel.Id;
        row = excel;
    }

    public long EntityId { get; set; }
    public long ConquestUnitId { get; set; } = -1;
    public Vector3 Rotate { get; set; }
    public Vector3 Offset { get; set; }
    public HexLocation Location { get; set; }
    public long TileUniqueId { get; set; }

    [JsonIgnore]
    public ConquestUnitExcel ConquestUnitExcel => !row.IsEmpty ? row
        : row = DataManager.Need<ConquestData>().GetUnit(ConquestUnitId)
            ?? throw new DataException($"There is no conquest unit {ConquestUnitId}.");

    /// <summary>
    /// Answers from the row already held and looks nothing up, so it is false until
    /// ConquestUnitExcel has been read or the constructor was given a row.
    /// </summary>
    [JsonIgnore] public bool IsUnexpectedEnemy => !row.IsEmpty && row.EnemyType == ConquestEnemyType.UnexpectedEvent;

    /// <summary>
    /// All members hold values, so moving or turning the copy leaves this unit alone. The entity id
    /// is taken over.
    /// </summary>
    public ConquestUnit Clone() => (ConquestUnit)MemberwiseClone();
}

/// <summary>A box on a tile.</summary>
[WireNamespace("Zorv.Conquest")]
public sealed class ConquestObject
{
    private ConquestObjectExcel row;

    public ConquestObject()
    {
    }

    public ConquestObject(ConquestObjectExcel excel)
    {
        ConquestObjectId = excel.Id;
        row = excel;
    }

    public long EntityId { get; set; }
    public Vector3 Rotate { get; set; }
    public long ConquestObjectId { get; set; } = -1;
    public HexLocation Location { get; set; }

    /// <summary>
    /// Looked up and kept as for tiles and units; an unknown id throws a DataException.
    /// </summary>
    [JsonIgnore]
    public ConquestObjectExcel ConquestObjectExcel => !row.IsEmpty ? row
        : row = DataManager.Need<ConquestData>().GetConquestObject(ConquestObjectId)
            ?? throw new DataException($"There is no conquest object {ConquestObjectId}.");
}
