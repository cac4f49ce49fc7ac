using Newtonsoft.Json;

namespace Zorv.Data;

public enum TBGTileType
{
    None = 0,
    Start = 1,
    Movable = 2,
    UnMovable = 3,
}

public enum TBGHexaObjectSpawnRule
{
    Nothing = 0,
    ObjectId = 1,
    ObjectType = 2,
}

/// <summary>A cell of a board: what is drawn there, and whether the player's piece may stand on it.</summary>
public class TBGHexaTileData
{
    public TBGHexaTileData()
    {
    }

    public TBGHexaTileData(TBGHexaTileData? other)
    {
        if (other == null)
            return;
        ResourcePath = other.ResourcePath;
        TileType = other.TileType;
        Location = other.Location;
    }

    public string ResourcePath { get; set; } = "";
    public TBGTileType TileType { get; set; }
    public HexLocation Location { get; set; }

    public bool IsStandable() => TileType is TBGTileType.Start or TBGTileType.Movable;
}

/// <summary>Where something is put when a board is laid out, and what it may be. Entries of one group exchange their cells.</summary>
public class TBGHexaSpawnData
{
    public TBGHexaObjectSpawnRule SpawnRule { get; set; }
    public HexLocation Location { get; set; }
    public List<long>? UniqueIds { get; set; }
    public List<TBGObjectType>? ObjectTypes { get; set; }
    public long ShuffleGroupId { get; set; }

    public override string ToString() => SpawnRule switch
    {
        TBGHexaObjectSpawnRule.ObjectType => $"TBGHexaSpawn: ObjectType {string.Join(",", ObjectTypes ?? [])}",
        TBGHexaObjectSpawnRule.ObjectId => $"TBGHexaSpawn: ObjectId {string.Join(",", UniqueIds ?? [])}",
        TBGHexaObjectSpawnRule.Nothing => "TBGHexaSpawn: Nothing",
        _ => throw new NotImplementedException($"{SpawnRule}"),
    };
}

/// <summary>
/// The file of a board: its tiles and what stands there at the start. All plays share it, so they only read it; tools that draw one
/// change it.
/// </summary>
public class TBGHexaMapData
{
    public const string Folder = "Minigame/TableBoardMapData";

    public TBGHexaMapData()
    {
    }

    public TBGHexaMapData(TBGHexaMapData other)
    {
        Tiles = [.. other.Tiles];
        Spawns = [.. other.Spawns];
    }

    public List<TBGHexaTileData> Tiles { get; set; } = [];
    public List<TBGHexaSpawnData> Spawns { get; set; } = [];
    [JsonIgnore] public Dictionary<HexLocation, TBGHexaTileData> TileLocationMap { get; } = [];

    public static TBGHexaMapData LoadHexaMapData(string filePath) => Read(File.ReadAllText(filePath));

    /// <summary>With its tiles indexed.</summary>
    public static TBGHexaMapData Read(string text)
    {
        var map = JsonService.DeserializeClass<TBGHexaMapData>(text) ?? throw new InvalidDataException("The file holds no board.");
        map.Initialize();
        return map;
    }

    /// <summary>The first tile of a cell counts.</summary>
    public void Initialize()
    {
        foreach (var tile in Tiles)
            TileLocationMap.TryAdd(tile.Location, tile);
    }

    /// <summary>False when something lies there already.</summary>
    public bool AddHexaTile(TBGHexaTileData tile)
    {
        if (!TileLocationMap.TryAdd(tile.Location, tile))
            return false;
        if (!Tiles.Contains(tile))
            Tiles.Add(tile);
        return true;
    }

    public void DeleteTile(TBGHexaTileData tile)
    {
        TileLocationMap.Remove(tile.Location);
        Tiles.Remove(tile);
    }

    public bool AddSpawnData(TBGHexaSpawnData spawn)
    {
        if (!Spawns.Contains(spawn))
            Spawns.Add(spawn);
        return true;
    }

    public void DeleteSpawnData(TBGHexaSpawnData spawn) => Spawns.Remove(spawn);
}
