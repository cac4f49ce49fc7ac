using Newtonsoft.Json;

namespace Zorv.Data;

/// <summary>
/// The map of a stage: its tiles, what may come up on them, and what happens when. What the tables give is a template, and play goes on
/// copies of it. A tile's place in the list is its identity in saves.
/// </summary>
[WireNamespace("Zorv.Campaign")]
public sealed partial class HexaTileMap
{
    /// <summary>The width of a cell and the way from row to row, each widened by a gap, and the height at which things stand.</summary>
    public static readonly float XOffset = 1.732f;
    public static readonly float YOffset = 1.5f;
    public static readonly float EmptyOffset = 0.03f;
    public static readonly float Up = 1;

    public int LastEntityId { get; set; } = 10000;

    /// <summary>Too large to be seen whole: the camera begins where the teams start.</summary>
    public bool IsBig { get; set; }

    /// <summary>In the order in which they are checked.</summary>
    public List<HexaEvent> Events { get; } = [];

    public List<HexaTile> hexaTileList = [];
    public List<HexaUnit> hexaUnitList = [];
    public List<Strategy> hexaStrageyList = [];

    [JsonIgnore] public Dictionary<HexLocation, HexaTile> TileLocationMap { get; } = [];

    /// <summary>Changes with anything in the file that it was read from.</summary>
    [JsonIgnore] public ulong Fingerprint { get; private set; }

    public static HexaTileMap LoadHexaMapData(string filePath) => Read(File.ReadAllText(filePath));

    public static HexaTileMap Read(string text)
    {
        var map = JsonService.DeserializeClass<HexaTileMap>(text) ?? throw new InvalidDataException("The text holds no map.");
        map.Initialize();
        map.Fingerprint = XXHashService.CalculateHash64(text);
        return map;
    }

    /// <summary>Of two tiles on one cell the first counts.</summary>
    public void Initialize()
    {
        foreach (var tile in hexaTileList)
            if (!TileLocationMap.TryAdd(tile.Location, tile))
                Log.Error($"Two tiles of a map lie on {tile.Location}.");
    }

    public HexaTileMap Clone()
    {
        var copy = new HexaTileMap
        {
            LastEntityId = LastEntityId,
            IsBig = IsBig,
            hexaTileList = hexaTileList.ConvertAll(static tile => tile.Clone()),
            hexaUnitList = hexaUnitList.ConvertAll(static unit => unit.Clone()),
            hexaStrageyList = hexaStrageyList.ConvertAll(static thing => thing.Clone()),
        };
        copy.Events.AddRange(Events.Select(static part => part.Clone()));
        return copy;
    }

    public int CreateNextEntityID() => ++LastEntityId;

    public HexaTile? FindTile(HexLocation location) => TileLocationMap.GetValueOrDefault(location);

    public HexaTile? GetNeighborTile(HexaTile tile, int direction) => FindTile(tile.Location + HexLocation.Directions[direction]);

    public List<HexaTile?> GetAllNeighborTile(HexaTile tile) =>
        [.. HexLocation.Directions.Select(direction => FindTile(tile.Location + direction))];

    /// <summary>Ring after ring. A radius of 0 sees nothing, not even its own tile.</summary>
    public List<HexaTile> GetTileInRadius(HexLocation center, int radius)
    {
        if (radius == 0)
            return [];
        var cells = Enumerable.Range(1, Math.Max(0, radius)).SelectMany(ring => HexLocation.GetLocationRing(center, ring));
        return [.. cells.Prepend(center).Select(FindTile).OfType<HexaTile>()];
    }

    public bool AddHexaTile(HexaTile tile)
    {
        if (!TileLocationMap.TryAdd(tile.Location, tile))
            return false;
        if (!hexaTileList.Contains(tile))
            hexaTileList.Add(tile);
        return true;
    }

    public void DeleteTile(HexaTile tile)
    {
        TileLocationMap.Remove(tile.Location);
        hexaTileList.Remove(tile);
    }

    public bool IsBattleReady(HexaUnit unit) => TileLocationMap[unit.Location].IsBattleReady;

    public List<HexaUnit> GetAllEnemyUnit() =>
        [.. hexaTileList.Select(static tile => tile.Unit).OfType<HexaUnit>().Where(static unit => !unit.IsPlayer)
            .OrderBy(static unit => unit.EntityId)];

    public void ApplyTileStates(CampaignMainStageSaveDB? record)
    {
        foreach (var (index, state) in record?.TileMapStates ?? [])
            if (index >= 0 && index < hexaTileList.Count)
                ApplyTileState(hexaTileList[index], state);
    }

    public void ApplyTileState(HexaTile tile, HexaTileState state)
    {
        tile.IsHide = state.IsHide;
        tile.IsFog = state.IsFog;
        tile.CanNotMove = state.CanNotMove;
    }

    public Dictionary<int, HexaTileState> ExtractTileStates()
    {
        var states = new Dictionary<int, HexaTileState>(hexaTileList.Count);
        for (var i = 0; i < hexaTileList.Count; i++)
        {
            var state = hexaTileList[i].ExtractTileState();
            state.Id = i;
            states.Add(i, state);
        }
        return states;
    }
}
