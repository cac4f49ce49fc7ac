using System.Collections;
using System.Numerics;

namespace Zorv.Minigames;

/// <summary>A tile of the board as it is seen.</summary>
public sealed class TBGTileVisual : Behaviour
{
    public TBGHexaTileData Data { get; set; } = null!;

    /// <summary>Shown while the piece may go there.</summary>
    public SceneObject? HighLight { get; set; }

    public void SetHexaTilePosition() => Transform.LocalPosition = HexLocation.LocationToVector(Data.Location);

    public void SetHighLight(bool on) => HighLight?.SetActive(on);
}

/// <summary>What stands on a tile and can be met.</summary>
public sealed class TBGEncounterVisual : Behaviour
{
    public TBGHexaObjectDB Data { get; set; } = null!;

    protected override void OnEnable() => GetComponentInChildren<Animator>()?.Play("Base Layer.Normal.Idle");
}

/// <summary>The player's piece: the figure of the theme's leader, without what she needs to fight.</summary>
public sealed class TBGUnitVisual : Behaviour
{
    private Animator? ani;

    public static TBGUnitVisual SetHexaUnit(CharacterVisual character) => character.TurnIntoPiece().AddComponent<TBGUnitVisual>();

    protected override void OnStart()
    {
        ani = GetComponent<Animator>();
        PlayIdle();
    }

    protected override void OnEnable() => PlayIdle();

    public void PlayIdle() => ani?.Play("Base Layer.Normal.Idle");
}

/// <summary>
/// The board in the world behind its screen: tiles, the piece, what waits, and the ways that are open. It only shows the board's state and
/// never changes it.
/// </summary>
public sealed partial class TBGTileMapVisual : Behaviour
{
    private const string MapPath = "TBG/MapEditor/DefaultMap", HighLightPath = "Minigame/TBG/Strategy_Mobility",
        MarkPath = "Minigame/TBG/SpawnData/SpawnDataVisual";

    /// <summary>At her full size the piece would cover the tiles beside hers.</summary>
    private const float PieceScale = 1.5f;

    /// <summary>Degrees by which the piece is turned: players want to see its face.</summary>
    private const float TowardsPlayer = 165;

    [Bind] public SceneObject HexaTileRoot = null!;

    /// <summary>What the board lies on, and the things at its two ends.</summary>
    [Bind] public SceneObject Table = null!, Left = null!, Right = null!;

    public TBGHexaMapData Data { get; set; } = null!;

    public SceneObject MonsterRoot { get; private set; } = null!;

    public TBGUnitVisual? PlayerCharacter { get; private set; }

    public Dictionary<HexLocation, TBGTileVisual> TBGTileVisualMap { get; } = [];

    public Dictionary<long, TBGEncounterVisual> TBGEncounterVisualByServerId { get; } = [];

    /// <summary>For each cell that the piece may go to, the steps that lead there.</summary>
    public Dictionary<HexLocation, List<HexLocation>> MovementMap { get; } = [];

    private static TBGHexaMapDB? Map => TBGTask.SaveDB.CurrentMap;

    /// <summary>
    /// `made` gets null when the map's own template doesn't come. A tile without its picture can still be walked on. Outside a game one sees
    /// where things are put down.
    /// </summary>
    public static IEnumerator MakeHexaTileMap(TBGHexaMapData data, bool isInGame, Transform parent, Action<TBGTileMapVisual?> made)
    {
        var frame = Load(MapPath);
        var mark = Load(HighLightPath);
        var spawn = isInGame ? null : Load(MarkPath);
        // All looks are asked for together; the tiles keep the file's order.
        var looks = data.Tiles.Select(static tile => tile.ResourcePath).Distinct().ToDictionary(static path => path, Load);
        yield return frame;
        yield return mark;
        yield return spawn;
        foreach (var look in looks.Values)
            yield return look;
        if (parent == null)
            yield break;
        var map = frame.Value?.Create(parent).GetComponent<TBGTileMapVisual>();
        if (map != null)
        {
            map.Data = data;
            map.MonsterRoot = new SceneObject("UnitRoot", map.Transform);
            map.MonsterRoot.Transform.LocalEuler = new Vector3(21, 0, 0);
            foreach (var tile in data.Tiles)
                map.MakeHexaTile(tile, looks[tile.ResourcePath].Value, mark.Value);
            foreach (var entry in isInGame ? [] : data.Spawns)
                map.MakeSpawnData(entry, spawn?.Value);
            map.SetTable();
        }
        made(map);
    }

    private void SetTable()
    {
        var places = Data.Tiles.ConvertAll(static tile => HexLocation.LocationToVector(tile.Location));
        if (places.Count == 0)
            return;
        var (min, max) = (places.Aggregate(Vector3.Min), places.Aggregate(Vector3.Max));
        var height = Table.Transform.LocalPosition.Y;
        Table.Transform.LocalPosition = ((min + max) / 2) with { Y = height };
        Left.Transform.LocalPosition = new Vector3((min.X - max.X) / 2, 0, 0);
        Right.Transform.LocalPosition = -Left.Transform.LocalPosition;
    }

    private static Answer<Template?> Load(string path) => new(done => ResourceService.LoadAsync(path, done));

    private void MakeHexaTile(TBGHexaTileData data, Template? look, Template? mark)
    {
        if (look?.Create(HexaTileRoot.Transform).GetOrAddComponent<TBGTileVisual>() is not TBGTileVisual tile)
            return;
        tile.Data = data;
        tile.SetHexaTilePosition();
        tile.HighLight = data.IsStandable() ? mark?.Create(tile.Transform) : null;
        tile.SetHighLight(false);
        TileVisualList.Add(tile);
        TBGTileVisualMap.TryAdd(data.Location, tile);
    }

    /// <summary>The piece and all that waits, loaded together.</summary>
    public IEnumerator InitializeWithSaveDB()
    {
        var models = (Map?.Objects.Values ?? Enumerable.Empty<TBGHexaObjectDB>()).Where(static item => item.Activated && item.ObjectInfo != null)
            .ToDictionary(static item => item, static item => Load("Minigame/TBG/Object/" + item.ObjectInfo!.PrefabName));
        yield return MakePlayerCharacter();
        foreach (var (item, model) in models)
        {
            yield return model;
            if (this != null)
                MakeEncounter(item, model.Value);
        }
    }

    private IEnumerator MakePlayerCharacter()
    {
        if (TBGTask.ActivatedTask?.ThemaInfo is not TBGThemaInfo thema
            || !DataManager.Need<CharacterData>().TryGetCharacterExcel(thema.ThemaLeaderId, out var row))
            yield break;
        var model = new Answer<Template?>(done => ResourceService.LoadAsync("Character/" + row.ModelPrefabName, done));
        yield return model;
        if (this == null || model.Value?.Create(MonsterRoot.Transform).GetComponent<CharacterVisual>() is not CharacterVisual figure)
            yield break;
        PlayerCharacter = TBGUnitVisual.SetHexaUnit(figure);
        PlayerCharacter.Transform.LocalScale = new Vector3(PieceScale);
        PlayerCharacter.Transform.LocalEuler = new Vector3(0, TowardsPlayer, 0);
        SetPlayerPosition();
    }

    private void MakeEncounter(TBGHexaObjectDB item, Template? model)
    {
        if (!TBGTileVisualMap.TryGetValue(item.Location, out var tile)
            || model?.Create(tile.Transform).GetOrAddComponent<TBGEncounterVisual>() is not TBGEncounterVisual visual)
            return;
        visual.Data = item;
        TBGEncounterVisualByServerId.TryAdd(item.ServerId, visual);
    }

    /// <summary>What was used up goes.</summary>
    public void ClearObjects()
    {
        foreach (var (id, visual) in TBGEncounterVisualByServerId.ToArray())
        {
            if (Map?.Objects.GetValueOrDefault(id) is { Activated: true })
                continue;
            Destroy(visual.SceneObject);
            TBGEncounterVisualByServerId.Remove(id);
        }
    }

    public void SetPlayerPosition()
    {
        if (PlayerCharacter != null)
            PlayerCharacter.Transform.Position = PlaceOf(TBGTask.SaveDB.Player.Location);
    }

    /// <summary>In the world, where a piece stands on that cell.</summary>
    public Vector3 PlaceOf(HexLocation location) => HexaTileRoot.Transform.ToWorld(HexLocation.LocationToVector(location));

    public void ClearMovementMap()
    {
        foreach (var tile in TBGTileVisualMap.Values)
            tile.SetHighLight(false);
        MovementMap.Clear();
    }

    /// <summary>The fewest steps to each cell. What waits somewhere can be reached, but not crossed.</summary>
    public void BuildMovementMap()
    {
        ClearMovementMap();
        var waiting = (Map?.Objects.Values ?? Enumerable.Empty<TBGHexaObjectDB>()).Where(static item => item is { Activated: true, IsPassable: false })
            .Select(static item => item.Location).ToHashSet();
        var start = TBGTask.SaveDB.Player.Location;
        MovementMap.Add(start, []);
        var open = new Queue<HexLocation>([start]);
        while (open.TryDequeue(out var cell))
            foreach (var direction in HexLocation.Directions)
            {
                var next = cell + direction;
                if (MovementMap.ContainsKey(next) || Data.TileLocationMap.GetValueOrDefault(next)?.IsStandable() != true)
                    continue;
                MovementMap.Add(next, [.. MovementMap[cell], next]);
                if (!waiting.Contains(next))
                    open.Enqueue(next);
            }
        MovementMap.Remove(start);
        foreach (var cell in MovementMap.Keys)
            TBGTileVisualMap.GetValueOrDefault(cell)?.SetHighLight(true);
    }
}
