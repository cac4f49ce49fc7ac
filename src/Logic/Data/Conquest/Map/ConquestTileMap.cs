/*
 * Holds the tiles, enemies and boxes of one conquest map and keeps them in line with the server's
 * records. The lists are what the JSON stores; Initialize derives the cell and id lookups from
 * them and hangs units and boxes on their tiles, so it must run before anything is looked up. Find
 * gives the shared map and ForPlay a copy for one player, to which SyncTile and SyncObject then
 * apply the records. AddTile and DeleteTile serve drawing a map.
 */
using System.Numerics;
using Newtonsoft.Json;

namespace Zorv.Data;

/// <summary>The land of a conquest. The file tells how it lies; its holders, and those that have come since, the server's records tell.</summary>
[WireNamespace("Zorv.Conquest")]
public sealed class ConquestTileMap
{
    public const string Folder = "ConquestMap";

    public static readonly float XOffset = HexaTileMap.XOffset;
    public static readonly float YOffset = HexaTileMap.YOffset;
    public static readonly float EmptyOffset = HexaTileMap.EmptyOffset;
    public static readonly float Up = HexaTileMap.Up;

    public ConquestTileMap()
    {
    }

    /// <summary>Without boxes and standard events.</summary>
    public ConquestTileMap(ConquestTileMap? other)
    {
        // Without a source the map stays empty, with its default counters.
        if (other == null)
            return;
        LastEntityId = other.LastEntityId;
        LastTileUniqueId = other.LastTileUniqueId;
        TileMapHash = other.TileMapHash;
        Events.AddRange(other.Events.Select(static part => part.Clone()));
        // The cloned tiles still point at the source's units here. Initialize below replaces these
        // with the cloned units, matched by location.
        conquestTileList = other.conquestTileList.ConvertAll(static tile => tile.Clone());
        conquestUnitList = other.conquestUnitList.ConvertAll(static unit => unit.Clone());
        // No name is passed, so the hash copied above stays.
        Initialize(null);
    }

    /// <summary>
    /// Counted up before use, so the first entity of a new map gets 10001.
    /// </summary>
    public long LastEntityId { get; set; } = 10000;
    /// <summary>
    /// Only the counter half of a tile id; the first tile added to a new map gets counter 2.
    /// </summary>
    public int LastTileUniqueId { get; set; } = 1;

    /// <summary>In the order in which they are checked.</summary>
    public List<ConquestTileMapEvent> Events { get; } = [];
    public ConquestTileMapCommonEventContainer CommonEventContainer { get; set; } = new();
    /// <summary>
    /// Tiles added here directly are missing from the lookups until Initialize or AddTile enters
    /// them.
    /// </summary>
    public List<ConquestTile> conquestTileList = [];
    public List<ConquestUnit> conquestUnitList = [];
    public List<ConquestObject> conquestObjectList = [];

    /// <summary>Every cell of every tile.</summary>
    [JsonIgnore] public Dictionary<HexLocation, ConquestTile> TileLocationMap { get; } = [];
    /// <summary>
    /// Initialize fills this from the tile list, and the records of the server find their tiles
    /// through it.
    /// </summary>
    [JsonIgnore] public Dictionary<long, ConquestTile> TileUniqueIdMap { get; } = [];

    /// <summary>Of its name. What was shown once is remembered under it.</summary>
    [JsonIgnore] public ulong TileMapHash { get; private set; }

    /// <summary>
    /// Reads and parses the file on each call, so the caller gets a map of its own.
    /// </summary>
    public static ConquestTileMap LoadMapData(string filePath, string fileName) => Read(File.ReadAllText(filePath), fileName);

    private static ConquestTileMap Read(string text, string name)
    {
        var map = JsonService.DeserializeClass<ConquestTileMap>(text) ?? throw new InvalidDataException($"{name} holds no map.");
        // The lookups aren't part of the JSON, so a freshly read map has none until this call.
        map.Initialize(name);
        return map;
    }

    /// <summary>The file's own map, which all share and nothing changes.</summary>
    public static ConquestTileMap? Find(string name) => MapFiles.Find(Folder, name, text => Read(text, name));

    /// <summary>A copy that takes the records of one player. The boxes of the file only tell where the server puts them.</summary>
    public ConquestTileMap ForPlay()
    {
        // The constructor leaves the container out, so it is handed over here. It is the same
        // object for each copy and must not be generated anew during play.
        var copy = new ConquestTileMap(this) { CommonEventContainer = CommonEventContainer };
        // A copy of an event always asks for all its conditions and forgets what sets it off. These aren't changed in play.
        copy.Events.Clear();
        // These are the shared map's own event objects, put in place of the clones the constructor
        // made.
        copy.Events.AddRange(Events);
        // The cloned tiles still point at the boxes of the file. Only the clones are cleared, and
        // SyncBox later sets up the boxes that the records report as alive.
        foreach (var tile in copy.conquestTileList)
            tile.ConquestObject = null;
        return copy;
    }

    /// <summary>The first tile on a cell, or with an id, counts.</summary>
    public void Initialize(string? mapName)
    {
        // The hash changes only when a name is given; a copy keeps the one it took over.
        if (!string.IsNullOrEmpty(mapName))
            TileMapHash = XXHashService.CalculateHash64(mapName);
        foreach (var tile in conquestTileList)
        {
            // Only the main cell is tested. If it is taken, the tile gets none of its cells but
            // can still be found by its id. An additional cell that is already taken makes Add
            // throw.
            if (!TileLocationMap.ContainsKey(tile.Location))
                foreach (var cell in tile.Cells)
                    TileLocationMap.Add(cell, tile);
            TileUniqueIdMap.TryAdd(tile.TileUniqueId, tile);
        }
        // Needs the cell lookup built above. A unit on an additional cell belongs to the whole
        // tile, the last of several units on one tile counts, and a unit on no tile stays in the
        // list only.
        foreach (var unit in conquestUnitList)
            if (TileLocationMap.TryGetValue(unit.Location, out var tile))
                tile.Unit = unit;
        foreach (var thing in conquestObjectList)
            if (TileLocationMap.TryGetValue(thing.Location, out var tile))
                tile.ConquestObject = thing;
    }

    public long CreateNextEntityID() => ++LastEntityId;

    /// <summary>
    /// The tile's step must be set first. Step 2 with a last counter of 1 gives 8589934594.
    /// </summary>
    public long CreateNextTileUniqueId(ConquestTile tile) => ConquestTile.MakeId(tile.Step, ++LastTileUniqueId);

    // Neighbours.

    public ConquestTile? GetNeighborTile(HexLocation location, int direction) =>
        TileLocationMap.GetValueOrDefault(location + HexLocation.Directions[direction]);

    /// <summary>
    /// Looks from each cell of the tile in each direction. Cells without land drop out, as does the
    /// tile itself, whose own cells border each other. A neighbour that touches two cells would
    /// come up twice without Distinct.
    /// </summary>
    public List<ConquestTile> GetAllNeighborTile(ConquestTile tileData) =>
        [.. tileData.Cells.SelectMany(cell => HexLocation.Directions.Select(way => TileLocationMap.GetValueOrDefault(cell + way)))
            .OfType<ConquestTile>().Where(tile => tile != tileData).Distinct()];

    /// <summary>Own land, and what lies beside it.</summary>
    public bool IsReachable(ConquestTile tile) =>
        tile.IsPlayerTerritory()
        || (tile.ConquestTileExcel.Playable && GetAllNeighborTile(tile).Exists(static neighbour => neighbour.IsPlayerTerritory()));

    // How a map is drawn.

    public bool AddTile(ConquestTile tile)
    {
        // Each cell is tested before the first is entered, so a refused tile leaves the map
        // unchanged.
        if (tile.Cells.Any(TileLocationMap.ContainsKey))
            return false;
        foreach (var cell in tile.Cells)
            TileLocationMap.Add(cell, tile);
        // A tile that is already in the list keeps its id. A new one gets an id from its step,
        // which therefore has to be set before.
        if (!conquestTileList.Contains(tile))
        {
            tile.TileUniqueId = CreateNextTileUniqueId(tile);
            conquestTileList.Add(tile);
        }
        return true;
    }

    public void DeleteTile(ConquestTile tile)
    {
        // The cells are found from the tile's present location, so this must be called before the
        // tile is moved.
        foreach (var cell in tile.Cells)
            TileLocationMap.Remove(cell);
        conquestTileList.Remove(tile);
    }

    // What the server's records change.

    public void SyncTile(IEnumerable<ConquestTileDB?>? conquestTileDBs)
    {
        // A missing list counts as empty, and empty entries are passed over.
        foreach (var record in conquestTileDBs ?? [])
            SyncTile(record);
    }

    public void SyncTile(ConquestTileDB? conquestTileDB)
    {
        // Records of tiles that this map doesn't have are ignored.
        if (conquestTileDB != null && TileUniqueIdMap.TryGetValue(conquestTileDB.TileUniqueId, out var tile))
            tile.SyncDB(conquestTileDB);
    }

    public void SyncObject(IEnumerable<ConquestEventObjectDB>? conquestEventObjectDBs)
    {
        foreach (var record in conquestEventObjectDBs ?? [])
            SyncObject(record);
    }

    public void SyncObject(ConquestEventObjectDB conquestEventObjectDB)
    {
        if (!TileUniqueIdMap.TryGetValue(conquestEventObjectDB.TileUniqueId, out var tile))
            return;
        var data = DataManager.Need<ConquestData>();
        // The class of the record decides what is placed or taken away. Ids unknown to the tables
        // match no case and change nothing, and applying the same record again has no further
        // effect.
        switch (conquestEventObjectDB)
        {
            case ConquestUnexpectedEnemyDB enemy when data.TryGetUnitExcel(enemy.UnitId, out var unit):
                if (!enemy.IsAlive)
                    Remove(tile, unit.Id);
                else if (tile.Unit?.ConquestUnitId != unit.Id)
                    Put(tile, unit.Id);
                break;
            case ConquestTreasureBoxDB box when data.TryGetConquestObjectExcel(box.ObjectId, out var row):
                SyncBox(tile, row, box.IsAlive);
                break;
            // The enemy depends on both the tile's preset and the erosion, so one erosion can
            // bring different units to different tiles.
            case ConquestErosionDB erosion when data.TryGetConquestUnitExcelByErosionId(tile.ConquestTilePresetId, erosion.ErosionId,
                out var unit):
                if (erosion.IsAlive)
                    Erode(tile, unit.Id, erosion.ErosionId);
                else
                    Free(tile, unit.Id);
                break;
        }
    }

    private void SyncBox(ConquestTile tile, ConquestObjectExcel row, bool isAlive)
    {
        // Only a difference between record and tile leads to a change. A living box that already
        // stands there keeps its entity id.
        var stands = tile.ConquestObject?.ConquestObjectId == row.Id;
        if (isAlive && !stands)
        {
            tile.ConquestObject = new(row) { EntityId = CreateNextEntityID(), Location = tile.Location };
            conquestObjectList.Add(tile.ConquestObject);
        }
        else if (!isAlive && stands)
        {
            conquestObjectList.Remove(tile.ConquestObject!);
            tile.ConquestObject = null;
        }
    }

    private void Remove(ConquestTile tile, long unitId)
    {
        // The id is compared so that the record of a dead enemy can't take away another unit that
        // stands there now.
        if (tile.Unit is not ConquestUnit unit || unit.ConquestUnitId != unitId)
            return;
        conquestUnitList.Remove(unit);
        tile.Unit = null;
    }

    /// <summary>Foreign land falls back to its holder, and own land without all its stars can be fought for again.</summary>
    private void Free(ConquestTile tile, long unitId)
    {
        // If the erosion enemy isn't the one standing here, the remembered holder is left as it
        // is.
        if (tile.Unit?.ConquestUnitId != unitId)
            return;
        Remove(tile, unitId);
        // The holder never left conquestUnitList when the erosion came, so it needn't be added
        // again. Without a holder the tile is left with no enemy.
        tile.Unit = tile.OriginalUnit;
        tile.OriginalUnit = null;
    }

    private void Put(ConquestTile tile, long unitId, float turn = 0)
    {
        // The unit gets a new entity id and stands on the tile's main cell, turned about the
        // vertical axis. A former unit is only replaced on the tile; its entry in the list stays.
        tile.Unit = new()
        {
            EntityId = CreateNextEntityID(),
            ConquestUnitId = unitId,
            Location = tile.Location,
            TileUniqueId = tile.TileUniqueId,
            Rotate = new Vector3(0, turn, 0),
        };
        conquestUnitList.Add(tile.Unit);
    }

    private void Erode(ConquestTile tile, long unitId, long erosionId)
    {
        if (tile.Unit?.ConquestUnitId == unitId)
            return;
        // Only the first holder is remembered. If unit 20 erodes the land of unit 10 and unit 30
        // follows, 10 is still the one that comes back.
        tile.OriginalUnit ??= tile.Unit;
        // The result isn't checked, so a tile without a rotation of its own is eroded all the
        // same.
        DataManager.Need<ConquestData>().TryGetErosionUnitRotation(tile.ConquestTilePresetId, erosionId, out var turn);
        Put(tile, unitId, turn);
    }

    public void AddUnexpectedEnemy(ConquestTile tile, long unitId)
    {
        // An unknown unit, or one that already stands here, changes nothing.
        if (DataManager.Need<ConquestData>().TryGetUnitExcel(unitId, out _) && tile.Unit?.ConquestUnitId != unitId)
            Put(tile, unitId);
    }

    public void AddErosionEnemy(ConquestTile tile, ConquestErosionDB erosionDB)
    {
        // Takes the same way as a living erosion record in SyncObject, but doesn't look at
        // IsAlive.
        if (DataManager.Need<ConquestData>().TryGetConquestUnitExcelByErosionId(tile.ConquestTilePresetId, erosionDB.ErosionId, out var unit))
            Erode(tile, unit.Id, erosionDB.ErosionId);
    }
}
