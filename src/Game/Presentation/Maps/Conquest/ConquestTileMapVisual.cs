using System.Collections;
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>
/// The land of a conquest as the player sees it. Tiles stay as long as the map; the figures on them follow the model at each sync. What
/// can't be loaded is missing, with one line in the log, and the map goes on without it.
/// </summary>
public sealed class ConquestTileMapVisual : Behaviour
{
    /// <summary>Figures lean towards the camera, which looks down on them.</summary>
    private const float Lean = 21;

    private const float BorderHeight = 0.12f, BorderWidth = 0.09f;

    private static readonly Color border = new(1, 0.83f, 0.35f), next = new(0.4f, 0.95f, 0.85f);

    private readonly Dictionary<string, Template?> templates = [];
    private readonly List<ClosedCurveLineRenderer> borders = [], nextBorders = [];
    private Transform tileRoot = null!, unitRoot = null!;

    public ConquestTileMap Data { get; private set; } = null!;

    public StageDifficulty Difficulty { get; private set; }

    /// <summary>In the order of the map's file.</summary>
    public List<ConquestTileVisual> ConquestTileVisualList { get; } = [];

    public Dictionary<long, ConquestTileVisual> ConquestTileVisualMapByTileUniqueId { get; } = [];

    /// <summary>Tiles of higher steps lie in the fog.</summary>
    public int MaxOpenedStep { get; private set; } = -1;

    /// <summary>For the screen, which hangs its signs on them.</summary>
    public Action<ConquestTileVisual>? UnitMade { get; set; }

    protected override void OnCreate()
    {
        tileRoot = new SceneObject("HexaTileRoot", Transform).Transform;
        unitRoot = new SceneObject("UnitRoot", Transform).Transform;
        unitRoot.LocalEuler = new Vector3(Lean, 0, 0);
    }

    public ConquestTileVisual? FindTile(HexLocation location) =>
        Data.TileLocationMap.TryGetValue(location, out var tile) ? Find(tile.TileUniqueId) : null;

    public ConquestTileVisual? Find(long tileUniqueId) => ConquestTileVisualMapByTileUniqueId.GetValueOrDefault(tileUniqueId);

    // Building.

    public IEnumerator CoBuild(ConquestTileMap map, StageDifficulty difficulty)
    {
        Data = map;
        Difficulty = difficulty;
        yield return CoLoad(map.conquestTileList.Select(static tile => tile.ResourcePath));
        foreach (var tile in map.conquestTileList)
        {
            if (tile.ConquestTileExcel.TileType == ConquestTileType.Start)
                tile.ConquestState = TileState.FullyConquested;
            if (templates.GetValueOrDefault(tile.ResourcePath)?.Create(tileRoot).GetComponent<ConquestTileVisual>() is not ConquestTileVisual view)
                continue;
            view.Data = tile;
            view.SetConquestTilePosition();
            ConquestTileVisualList.Add(view);
            ConquestTileVisualMapByTileUniqueId.Add(tile.TileUniqueId, view);
        }
    }

    private IEnumerator CoLoad(IEnumerable<string> addresses)
    {
        var loads = addresses.Distinct().Where(address => !templates.ContainsKey(address))
            .Select(static address => (Address: address, Template: new Answer<Template?>(done => ResourceService.LoadAsync(address, done))))
            .ToArray();
        foreach (var (address, template) in loads)
        {
            yield return template;
            templates[address] = template.Value;
            if (template.Value == null)
                Log.Error($"The map stands without {address}.");
        }
    }

    /// <summary>The model learns the account's records. What the tiles show waits for `CoSync`.</summary>
    public void SyncDB()
    {
        var account = ZorvAccount.Instance.ConquestContentObject;
        Data.SyncTile(account.ConquestedTileDBs);
        Data.SyncObject(account.ConquestObjectDBs);
        foreach (var view in ConquestTileVisualList)
            view.IsUnitLocked = view.Data is { Unit.ConquestUnitExcel.EnemyType: ConquestEnemyType.MiddleBoss or ConquestEnemyType.Boss }
                && !ConquestService.CheckPrevGroupIdAllCleared(Data, Difficulty, account.ConquestedTileDBs, view.Data, out _);
    }

    /// <summary>Shows the land up to that step; a tile that still has a change to present, as it was before it.</summary>
    public IEnumerator CoSync(int maxOpenedStep)
    {
        MaxOpenedStep = maxOpenedStep;
        yield return CoLoad([ConquestBossShieldFx.Address, .. ConquestTileVisualList.SelectMany(static view =>
            new[] { UnitAddress(view.RefreshCache.Unit), UnitAddress(view.Data.Unit), ThingAddress(view.Data) }).OfType<string>()]);
        foreach (var view in ConquestTileVisualList)
            Refresh(view);
        RebuildBorderLine();
    }

    /// <summary>Its figure, its thing and its look, as its cache tells them.</summary>
    public void Refresh(ConquestTileVisual view)
    {
        PlaceUnit(view);
        PlaceThing(view);
        view.RefreshState(MaxOpenedStep);
        view.IndicateExpandable(!view.Data.IsPlayerTerritory() && IsReachable(view.Data));
    }

    public void CacheClear()
    {
        foreach (var view in ConquestTileVisualList)
            view.ResetRefreshCache();
    }

    /// <summary>The fog goes, tile by tile from the left.</summary>
    public IEnumerator CoUnfogStep(int step)
    {
        MaxOpenedStep = Math.Max(MaxOpenedStep, step);
        Routine? last = null;
        foreach (var view in ConquestTileVisualList.Where(view => view.Data.Step == step && view.IsFog).OrderBy(static view =>
            view.Transform.LocalPosition.X))
        {
            last = view.StartRoutine(view.CoUnfog(MaxOpenedStep));
            yield return new WaitSeconds(0.05f);
        }
        if (last != null)
            yield return last;
    }

    /// <summary>Now and then some of the enemies on the step that is looked at move, so that the land seems held.</summary>
    public IEnumerator CoPlayUnitAnimation(ConquestEventExcel row, Func<int> viewedStep)
    {
        var chance = new PseudoRandom();
        while (row.AnimationUnitDelay > 0)
        {
            yield return new WaitSeconds(row.AnimationUnitDelay);
            var units = ConquestTileVisualList.FindAll(tile => tile.Data.Step == viewedStep() && tile.UnitVisual != null
                && tile.UnitVisual.SceneObject.ActiveInHierarchy).ConvertAll(static tile => tile.UnitVisual!);
            for (var i = chance.Next(row.AnimationUnitAmountMin, row.AnimationUnitAmountMax); i > 0 && units.Count > 0; i--)
            {
                var at = chance.Next(0, units.Count);
                units[at].PlayDynamicAnimation();
                units.RemoveAt(at);
            }
        }
    }

    private static string? UnitAddress(ConquestUnit? unit) =>
        unit == null || unit.ConquestUnitExcel.EnemyType == ConquestEnemyType.UnexpectedEvent ? null
        : "Character/" + unit.ConquestUnitExcel.PrefabName;

    /// <summary>A box shows itself on land that was taken.</summary>
    private static string? ThingAddress(ConquestTile tile) =>
        tile.Unit?.ConquestUnitExcel.EnemyType == ConquestEnemyType.UnexpectedEvent ? "Conquest/" + SurpriseOf(tile)
        : tile.ConquestObject is ConquestObject box && tile.IsConquested ? "Conquest/Object/" + box.ConquestObjectExcel.PrefabName : null;

    private static string SurpriseOf(ConquestTile tile) =>
        DataManager.Need<ConquestData>().TryGetUnexpectedEnemyExcel(tile.ConquestTileExcel.EventId, out var surprise)
        ? surprise.UnexpectedEventUnitInfos.Find(unit => unit.UnexpectedEventUnitId == tile.Unit!.ConquestUnitId)?.UnexpectedEventPrefab ?? ""
        : "";

    private void PlaceUnit(ConquestTileVisual tile)
    {
        var unit = tile.RefreshCache.Unit;
        var address = UnitAddress(unit);
        if (tile.UnitVisual != null && (address == null || tile.UnitVisual.Data != unit))
        {
            Destroy(tile.UnitVisual.SceneObject);
            tile.UnitVisual = null;
        }
        if (address == null || tile.UnitVisual != null
            || templates.GetValueOrDefault(address)?.Create(unitRoot).GetComponent<CharacterVisual>() is not CharacterVisual character)
            return;
        var view = ConquestUnitVisual.SetConquestUnit(character);
        view.Data = unit!;
        view.Transform.LocalScale = new Vector3(unit!.ConquestUnitExcel.Scale);
        view.Transform.LocalEuler = unit.Rotate;
        view.Transform.LocalPosition = unitRoot.ToLocal(tile.Transform.Position) + unit.Offset;
        view.PlayIdle();
        tile.UnitVisual = view;
        if (unit.ConquestUnitExcel.EnemyType is ConquestEnemyType.MiddleBoss or ConquestEnemyType.Boss)
            Guard(tile, view);
        UnitMade?.Invoke(tile);
    }

    /// <summary>A leader stands behind a shield until those before have fallen.</summary>
    private void Guard(ConquestTileVisual tile, ConquestUnitVisual leader)
    {
        if (templates.GetValueOrDefault(ConquestBossShieldFx.Address) is Template shield)
            leader.AddShield(shield);
    }

    private void PlaceThing(ConquestTileVisual tile)
    {
        var address = tile.RefreshCache.HasThing ? ThingAddress(tile.Data) : null;
        if (tile.ObjectVisual != null && tile.ObjectVisual.Name != address)
        {
            Destroy(tile.ObjectVisual);
            tile.ObjectVisual = null;
        }
        if (address == null || tile.ObjectVisual != null || templates.GetValueOrDefault(address)?.Create(tile.Transform) is not SceneObject made)
            return;
        made.Name = address;
        tile.ObjectVisual = made;
    }

    // Questions.

    public bool IsReachable(ConquestTile tile) => tile.Step <= MaxOpenedStep && Data.IsReachable(tile);

    public (int Conquested, int Total) GetConquestedAndTotalTileCount(int step)
    {
        var tiles = Data.conquestTileList.FindAll(tile => tile.Step == step && tile.ConquestTileExcel.Playable);
        return (step > MaxOpenedStep ? 0 : tiles.Count(static tile => tile.IsPlayerTerritory()), tiles.Count);
    }

    /// <summary>Of a team's ordinary members on that step, also where the flood stands in their place.</summary>
    public (int Remaining, int Total) GetRemainingAndTotalNormalEnemy(int step, ConquestTeamType team)
    {
        var tiles = Data.conquestTileList.FindAll(tile => tile.Step == step && tile.ConquestTileExcel.Playable
            && ((tile.HasErosionEnemy ? tile.OriginalUnit : null) ?? tile.Unit)?.ConquestUnitExcel is { EnemyType: ConquestEnemyType.Normal } row
            && row.Team == team);
        return (tiles.Count(static tile => !tile.IsConquested), tiles.Count);
    }

    public (int Obtained, int Total) GetObtainedAndTotalObjectCount(long eventContentId, int step) =>
        ((ZorvAccount.Instance.ConquestContentObject.ConquestObjectDBs ?? []).Count(record => record is ConquestTreasureBoxDB { IsAlive: false }
            && Data.TileUniqueIdMap.TryGetValue(record.TileUniqueId, out var tile) && tile.Step == step),
            DataManager.Need<ConquestData>().TryGetConquestObjectExcelByMultiKey(eventContentId, ConquestObjectType.ParcelOneTimePerAccount, step,
                out var row) ? row.StepObjectCount : 0);

    // The border of the player's land, and a thinner one round what can be taken next.

    public void RebuildBorderLine()
    {
        Draw(borders, border, BorderWidth, GetBorderLines(BorderHeight, tile => tile.Step <= MaxOpenedStep
            && (Find(tile.TileUniqueId)?.RefreshCache.IsOwn ?? tile.IsPlayerTerritory())));
        Draw(nextBorders, next, BorderWidth / 2, GetBorderLines(BorderHeight - 0.001f, tile => IsReachable(tile)
            && Find(tile.TileUniqueId)?.RefreshCache is { IsOwn: false, IsConquested: false, IsEroded: false, IsUnitLocked: false }));
    }

    private void Draw(List<ClosedCurveLineRenderer> drawn, Color color, float width, List<List<Vector3>> lines)
    {
        while (drawn.Count < lines.Count)
        {
            var line = new SceneObject("Border", Transform).AddComponent<ClosedCurveLineRenderer>();
            line.isClosed = true;
            line.width = width;
            drawn.Add(line);
        }
        foreach (var (i, line) in drawn.Index())
        {
            line.SceneObject.SetActive(i < lines.Count);
            line.ClearVertices();
            if (i < lines.Count)
                line.SetVertices(lines[i]);
            line.GetComponent<MeshRenderer>()!.Color = color;
        }
    }

    /// <summary>
    /// The closed outlines of an area, in the map's own space. An edge leads from corner to corner round its cell, and no corner begins two
    /// of them, so that each outline is found by following them.
    /// </summary>
    public List<List<Vector3>> GetBorderLines(float offsetHeight, Predicate<ConquestTile> predicate)
    {
        var edges = new Dictionary<HexLocation, (HexLocation End, Vector3 Start)>();
        foreach (var (cell, tile) in Data.TileLocationMap)
        {
            if (!predicate(tile))
                continue;
            for (var way = 0; way < HexLocation.NeighborCount; way++)
                if (!Data.TileLocationMap.TryGetValue(cell + HexLocation.Directions[way], out var beside) || !predicate(beside))
                {
                    var before = (way + HexLocation.NeighborCount - 1) % HexLocation.NeighborCount;
                    edges[Corner(cell, before)] = (Corner(cell, way),
                        HexLocation.GetVertexPosition(cell, before, way) + new Vector3(0, offsetHeight - HexaTileMap.Up + 1, 0));
                }
        }
        var lines = new List<List<Vector3>>();
        while (edges.Count > 0)
        {
            var line = new List<Vector3>();
            for (var at = edges.Keys.First(); edges.Remove(at, out var edge); at = edge.End)
                line.Add(edge.Start);
            lines.Add(line);
        }
        return lines;

        // The three cells round a corner give it one name.
        static HexLocation Corner(HexLocation cell, int corner) =>
            cell * 3 + HexLocation.Directions[corner] + HexLocation.Directions[(corner + 1) % HexLocation.NeighborCount];
    }
}
