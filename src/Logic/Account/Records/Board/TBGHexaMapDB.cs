/*
 * Lays out a board map for a player from its table data, keeps the objects on it and works out
 * where the piece can go. CreateHexaMapDB fills a new map group by group through TrySpawnObject
 * and then settles which treasure box is real. A map read from JSON has no owner yet, so
 * ResolveSaveDB has to run before MapData or a new spawn is asked for. For movement,
 * GetReachablesFrom searches outwards from a cell, and FindPathFromTo hands the cells it found to
 * a TBGHexaMapGraph, which picks the way.
 */
using Newtonsoft.Json;

namespace Zorv.Accounts;

/// <summary>One of a theme's two maps as it was laid out for this player.</summary>
public class TBGHexaMapDB
{
    /// <summary>
    /// Not written to JSON, so it is null after reading until ResolveSaveDB sets it.
    /// </summary>
    private TBGBoardSaveDB? saveDB;
    private TBGHexaMapData? mapData;

    public TBGThemaType MapType { get; set; }

    /// <summary>By server id, in the order in which they were put down.</summary>
    [JsonProperty("obj")] public Dictionary<long, TBGHexaObjectDB> Objects { get; set; } = [];

    /// <summary>
    /// Looked up on first use and then kept. A null isn't kept, so a call before ResolveSaveDB does
    /// no harm to a later one.
    /// </summary>
    [JsonIgnore]
    public TBGHexaMapData? MapData => mapData ??= saveDB == null ? null
        : Rows.GetHexaMapData(saveDB.EventContentId, saveDB.ThemaIndex, MapType);

    [JsonIgnore] public bool HasObjectDirty => Objects.Values.Any(item => item.IsDirty);

    /// <summary>
    /// The comparison with false leaves out boxes whose flag is still null; -1 stands for no real
    /// box.
    /// </summary>
    [JsonIgnore]
    public long RealTreasureObjectServerId =>
        Treasures().FirstOrDefault(box => box.IsFakeTreasure == false)?.ServerId ?? -1;

    private static MiniGameTableBoardData Rows => DataManager.Need<MiniGameTableBoardData>();

    /// <summary>Null when the file is missing or something of it can't be put down.</summary>
    public static TBGHexaMapDB? CreateHexaMapDB(IRandomService random, TBGBoardSaveDB saveDB, TBGThemaType mapType)
    {
        var map = new TBGHexaMapDB { saveDB = saveDB, MapType = mapType };
        if (map.MapData is not TBGHexaMapData data)
            return null;
        // The cells change places within their shuffle group alone, so a spawn gets a cell that
        // its own group names.
        foreach (var group in data.Spawns.GroupBy(spawn => spawn.ShuffleGroupId))
        {
            // All cells are shuffled before the first thing is drawn.
            var cells = group.Select(spawn => spawn.Location).Shuffle(random).ToArray();
            var next = 0;
            foreach (var spawn in group)
                if (!map.TrySpawnObject(random, spawn, cells[next++]))
                    return null;
        }
        // This waits until the groups are done, because the real box is drawn from the boxes of
        // the whole map.
        var boxes = map.Treasures().ToArray();
        if (boxes.Length > 0)
        {
            // The array is replaced before the loop, so boxes[0] is a random box. Of three boxes
            // one becomes real and two fake; a single box is real.
            boxes = [.. boxes.Shuffle(random)];
            foreach (var box in boxes)
                box.IsFakeTreasure = box != boxes[0];
        }
        return map;
    }

    public void ResolveSaveDB(TBGBoardSaveDB owner)
    {
        saveDB = owner;
        foreach (var item in Objects.Values)
            item.ResolveSaveDB(owner);
    }

    /// <summary>
    /// False means that the spawn failed, which makes CreateHexaMapDB give up the whole map. The
    /// order of the random draws is the object first, then its encounter.
    /// </summary>
    public bool TrySpawnObject(IRandomService random, TBGHexaSpawnData spawn, HexLocation location)
    {
        if (TryGetObjectFromTile(location, out _))
            return false;
        var candidates = spawn.SpawnRule switch
        {
            TBGHexaObjectSpawnRule.ObjectType => spawn.ObjectTypes?.SelectMany(Rows.GetObjectUniqueIdsByType).ToArray(),
            TBGHexaObjectSpawnRule.ObjectId => spawn.UniqueIds?.ToArray(),
            _ => null,
        };
        // A rule without candidates, or one whose list is null, puts nothing down and still counts
        // as success. An empty list is a failure.
        if (candidates == null)
            return true;
        if (candidates.Length == 0 || !Rows.TryGetObjectInfo(candidates[random.Next(candidates.Length)], out var info))
            return false;
        // An object without an encounter keeps -1 as its encounter id.
        var encounterId = -1L;
        if (TBGUtility.HasEncounter(info))
        {
            if (!Rows.TryGetAllEncounterInfos(saveDB!.EventContentId, saveDB.ThemaIndex, info.ObjectType, out var encounters))
                return false;
            encounterId = encounters.RandomElement(random).UniqueId;
        }
        // One above the highest id in use, so gaps stay open: 1, 2 and 5 give 6. The first object
        // gets 1.
        var serverId = Objects.Count == 0 ? 1 : Objects.Keys.Max() + 1;
        Objects.Add(serverId, TBGHexaObjectDB.CreateObjectDB(saveDB!, info, serverId, MapType, location, encounterId));
        return true;
    }

    /// <summary>One of the start markers, which needn't be the first.</summary>
    public bool TryGetPlayerStartLocation(IRandomService random, out HexLocation location)
    {
        // Without a marker the result is false with HexLocation.Zero, and nothing is drawn from
        // random.
        var starts = Objects.Values.Where(item => item.ObjectInfo?.ObjectType == TBGObjectType.Start).ToArray();
        location = starts.Length == 0 ? HexLocation.Zero : starts.RandomElement(random).Location;
        return starts.Length > 0;
    }

    public bool TryGetObjectFromTile(HexLocation location, [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out TBGHexaObjectDB? found)
    {
        found = Objects.Values.FirstOrDefault(item => item.Location == location);
        return found != null;
    }

    /// <summary>
    /// An object that is used up, or of a kind without interaction such as a start marker, counts
    /// here as no object.
    /// </summary>
    public bool TryActiveGetInteractableObjectFromTile(HexLocation location,
        [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out TBGHexaObjectDB? found)
    {
        if (TryGetObjectFromTile(location, out found) && !found.IsInteractable)
            found = null;
        return found != null;
    }

    // Ways.

    /// <summary>Those beside the cell on which the piece may stand; none for a cell on which it may not.</summary>
    public IEnumerable<TBGHexaTileData> GetAllNeighborTiles(HexLocation location) => MapData is TBGHexaMapData data
        ? GetAllNeighborTiles(data.Tiles.Where(tile => tile.IsStandable()).FirstBy(tile => tile.Location), location) : [];

    /// <summary>
    /// Lazy, and in the order of HexLocation.Directions, on which the order of the search in
    /// GetReachablesFrom rests.
    /// </summary>
    public static IEnumerable<TBGHexaTileData> GetAllNeighborTiles(IReadOnlyDictionary<HexLocation, TBGHexaTileData> tiles,
        HexLocation location)
    {
        if (!tiles.ContainsKey(location))
            yield break;
        foreach (var direction in HexLocation.Directions)
            if (tiles.TryGetValue(location + direction, out var tile))
                yield return tile;
    }

    /// <summary>Cells with an active object are the ends of ways: what lies behind them isn't seen.</summary>
    public HashSet<TBGHexaMapReachablity> GetReachablesFrom(HexLocation start)
    {
        var reachables = new HashSet<TBGHexaMapReachablity>();
        if (MapData is not TBGHexaMapData data)
            return reachables;
        var objects = Objects.Values.FirstBy(item => item.Location);
        // Start is marked as seen at once, so the search doesn't come back to it and it is missing
        // from the result.
        var seen = new HashSet<HexLocation> { start };
        var open = new Queue<HexLocation>([start]);
        while (open.TryDequeue(out var cell))
        {
            var here = objects.GetValueOrDefault(cell);
            var blocks = here is { IsInteractable: true };
            if (cell != start)
                reachables.Add(new(cell, blocks ? here : null));
            // A blocking cell is reported but not searched further. With cells A, B, C in a row,
            // an active object on B and the start at A, B is found and C isn't. The start is
            // exempt, so a piece that stands on an active object can still leave.
            if (blocks && cell != start)
                continue;
            // The map passed here also holds cells on which the piece can't stand, hence the test
            // in the loop.
            foreach (var tile in GetAllNeighborTiles(data.TileLocationMap, cell))
                if (tile.IsStandable() && seen.Add(tile.Location))
                    open.Enqueue(tile.Location);
        }
        return reachables;
    }

    /// <summary>Both ends included; empty without a way. It may end at an object, but never passes one.</summary>
    public IEnumerable<HexLocation> FindPathFromTo(HexLocation start, HexLocation destination)
    {
        var cells = GetReachablesFrom(start)
            .Where(reachable => reachable.ActiveObjectDB == null || reachable.Location == destination || reachable.Location == start)
            .Select(reachable => reachable.Location);
        // Start is added because GetReachablesFrom leaves it out. A destination that can't be
        // reached is missing from the graph, and the way comes out empty.
        foreach (var cell in new TBGHexaMapGraph(cells.Append(start)).FindPath(start, destination))
            yield return cell;
    }

    private IEnumerable<TBGHexaObjectDB> Treasures() =>
        Objects.Values.Where(item => item.ObjectInfo?.ObjectType == TBGObjectType.TreasureBox);
}

/// <summary>A cell that can be reached, with the object that waits there.</summary>
public readonly record struct TBGHexaMapReachablity(HexLocation Location, TBGHexaObjectDB? ActiveObjectDB)
{
    /// <summary>
    /// Equality still compares the object too; equal values share a location, so the hash agrees
    /// with it.
    /// </summary>
    public override int GetHashCode() => Location.GetHashCode();

    public override string ToString() => ActiveObjectDB == null ? $"{Location}" : $"{Location} ({ActiveObjectDB})";
}
