/*
 * Builds the scene objects of a strategy map and keeps them in step with the campaign save.
 * CoBuild runs first and makes a view for each tile; CoSync then removes, adds and places units
 * and strategies, and can be repeated with each new state. CoMakeEnemy and CoMakeStrategy add a
 * single one between syncs. All of them load through CoLoad into one template store, which the
 * tiles share, and find their tile by its location, so a thing whose location has no tile gets no
 * view.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>
/// The map of a stage as the player sees it. Tiles stay as long as the map stands; units and things follow the save whenever an answer was
/// shown. What can't be loaded is missing, and the map goes on without it.
/// </summary>
public sealed class HexaTileMapVisual : Behaviour
{
    private const string SkipStart = "Campaign/Tile/TacticSkip_Start", SkipEnd = "Campaign/Tile/TacticSkip_End";

    /// <summary>Figures lean towards the camera, which looks down on them.</summary>
    private const float Lean = 21;

    /// <summary>
    /// Scale and turn in degrees about the Y axis for teams; enemies take their scale from their
    /// table row and their rotation from their own data.
    /// </summary>
    private const float TeamScale = 1.5f, TeamTurn = 120;

    /// <summary>What tiles need beside themselves.</summary>
    private static readonly string[] marks = [HexaTileVisual.HighLightPath, HexaTileVisual.CenterHighLightPath, HexaTileVisual.FogPath,
        HexaTileVisual.TeleportOutPath, HexaTileVisual.TeleportInPath, SkipStart, SkipEnd];

    /// <summary>
    /// An address with a null template has been tried and failed. The entry stays, so it is not
    /// loaded again.
    /// </summary>
    private readonly Dictionary<string, Template?> templates = [];
    private ParticleEffect? skipStart, skipEnd;

    /// <summary>The map as the last answer that was shown has left it.</summary>
    public HexaTileMap Data { get; private set; } = null!;

    public Transform HexaTileRoot { get; private set; } = null!;

    public Transform MonsterRoot { get; private set; } = null!;

    /// <summary>In the order of the map's file.</summary>
    public List<HexaTileVisual> HexaTileVisualList { get; } = [];

    /// <summary>
    /// If two tiles share a location, the first in the file is the one found here; the list holds
    /// both.
    /// </summary>
    public Dictionary<HexLocation, HexaTileVisual> HexaTileVisualMap { get; } = [];

    public List<HexaUnitVisual> UnitVisualList { get; } = [];

    public List<StrategyVisual> StrategyVisualList { get; } = [];

    /// <summary>For the screen, which hangs its signs on them.</summary>
    public Action<HexaUnitVisual>? UnitMade { get; set; }

    public Action<StrategyVisual>? StrategyMade { get; set; }

    protected override void OnCreate()
    {
        HexaTileRoot = new SceneObject(nameof(HexaTileRoot), Transform).Transform;
        MonsterRoot = new SceneObject(nameof(MonsterRoot), Transform).Transform;
        // The whole root is tilted, not each figure, so a tile's position must be converted into
        // this root's space before a unit is put there.
        MonsterRoot.LocalEuler = new Vector3(Lean, 0, 0);
    }

    public HexaTileVisual? FindTile(HexLocation location) => HexaTileVisualMap.GetValueOrDefault(location);

    public HexaUnitVisual? FindUnit(long entityId) => UnitVisualList.Find(view => view.Data.EntityId == entityId);

    public HexaUnitVisual? GetVisualUnit(HexaUnit? data) => data == null ? null : FindUnit(data.EntityId);

    public StrategyVisual? FindStrategy(long entityId) => StrategyVisualList.Find(view => view.Data.EntityId == entityId);

    // Building. Everything is loaded side by side; what stands there keeps the file's order.

    public IEnumerator CoBuild(HexaTileMap map)
    {
        Data = map;
        // The marks must be there before the first Refresh: a tile remembers a part it could not
        // create as null and does not try again.
        yield return CoLoad([.. marks, .. map.hexaTileList.Select(static tile => tile.ResourcePath)]);
        foreach (var tile in map.hexaTileList)
        {
            // A tile without a template still gets an empty object, so the list keeps one view for
            // each tile of the file, as the pairing by index in CoSync needs.
            var body = templates.GetValueOrDefault(tile.ResourcePath)?.Create(HexaTileRoot)
                ?? new SceneObject(tile.ResourcePath, HexaTileRoot);
            var view = body.GetComponent<HexaTileVisual>() ?? body.AddComponent<HexaTileVisual>();
            view.Templates = templates;
            view.Data = tile;
            view.SetHexaTilePosition();
            HexaTileVisualList.Add(view);
            HexaTileVisualMap.TryAdd(tile.Location, view);
            view.Refresh();
        }
    }

    private IEnumerator CoLoad(IEnumerable<string> addresses)
    {
        // ToArray creates all the loads before the first is waited for; left lazy, each would be
        // created only when its turn came. Distinct and the key check drop repeated and known
        // addresses.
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

    /// <summary>Shows the save as it is: the lost ones go, the new ones come, and all stand in their places.</summary>
    public IEnumerator CoSync(HexaTileMap map, CampaignMainStageSaveDB save, Func<HexaUnit, CharacterExcel?> leaderOf)
    {
        Data = map;
        HexaUnit[] units = [.. save.EnemyInfos.Values, .. save.EchelonInfos.Values];
        var leaders = units.Where(static unit => unit.IsPlayer).ToDictionary(static unit => unit, leaderOf);
        // An address is null when a team has no leader or an enemy's row can't be read. Such a
        // unit gets no new figure, but one that already stands is still moved.
        var figures = units.ToDictionary(static unit => unit, unit => !unit.IsPlayer ? AddressOf(unit)
            : leaders[unit] is CharacterExcel leader ? "Character/" + leader.ModelPrefabName : null);
        yield return CoLoad([.. figures.Values.OfType<string>(), .. save.StrategyObjects.Values.Select(AddressOf).OfType<string>()]);
        // Copied into an array first, because DeleteUnit removes from the list that is being
        // searched.
        foreach (var gone in UnitVisualList.Where(view => !units.Any(unit => IsSame(view.Data, unit))).ToArray())
            DeleteUnit(gone);
        // Done before the tiles get their new data, as DeleteStrategy also clears the strategy in
        // the data the tiles hold so far.
        foreach (var gone in StrategyVisualList.Where(view => !save.StrategyObjects.ContainsKey(view.Data.EntityId)).ToArray())
            DeleteStrategy(gone);
        // Pairs by index, so the given map must list its tiles in the order of the one that was
        // built. The strategy links are cleared here and set again by Place.
        foreach (var (tile, view) in map.hexaTileList.Zip(HexaTileVisualList))
        {
            view.Data = tile;
            view.StrategyVisual = null;
        }
        foreach (var thing in save.StrategyObjects.Values)
            Place(thing);
        // Comes after the data and the strategies are set, since Refresh passes fog and state on
        // to the strategy of the tile.
        foreach (var tile in HexaTileVisualList)
            tile.Refresh();
        foreach (var (unit, address) in figures)
        {
            // Units meet only when the other side shares the location: a team and an enemy on one
            // tile are moved 0.4 to either side, while two teams there are not moved apart.
            Place(unit, address, units.Any(other => other.Location == unit.Location && other.IsPlayer != unit.IsPlayer),
                leaders.GetValueOrDefault(unit)?.EnterStrategyAnimationName);
            // In the player's turn it no longer matters what the enemies have done.
            if (FindUnit(unit) is HexaUnitVisual view)
                view.SetDisabled(!unit.IsPlayer && unit.IsActionComplete && save.CampaignState == CampaignState.EnemyPhase);
        }
    }

    /// <summary>
    /// Compares the side as well as the number, unlike the search by entity id alone.
    /// </summary>
    private HexaUnitVisual? FindUnit(HexaUnit unit) => UnitVisualList.Find(known => IsSame(known.Data, unit));

    /// <summary>A team and an enemy may bear the same number.</summary>
    private static bool IsSame(HexaUnit one, HexaUnit other) => one.EntityId == other.EntityId && one.IsPlayer == other.IsPlayer;

    /// <summary>
    /// The row may be read only after TryInitExcel has succeeded; otherwise there is no address.
    /// </summary>
    private static string? AddressOf(HexaUnit enemy) => enemy.TryInitExcel() ? "Character/" + enemy.CampaignUnitExcel.PrefabName : null;

    private static string? AddressOf(Strategy thing) =>
        thing.TryInitExcel() ? "Campaign/Strategy/" + thing.CampaignStrategyExcel.PrefabName : null;

    /// <summary>For the records of an answer, which bring units before the save knows of them.</summary>
    public IEnumerator CoMakeEnemy(HexaUnit enemy)
    {
        if (AddressOf(enemy) is not string address)
            yield break;
        yield return CoLoad([address]);
        // No meeting is passed, so the enemy stands in the middle of its tile.
        Place(enemy, address);
    }

    public IEnumerator CoMakeStrategy(Strategy thing)
    {
        if (AddressOf(thing) is not string address)
            yield break;
        yield return CoLoad([address]);
        Place(thing);
        if (FindTile(thing.Location) is HexaTileVisual tile)
            tile.Refresh();
    }

    /// <summary>
    /// Moves the view of a known unit, or makes one first. Without a tile nothing changes, and a
    /// view that exists stays where it was.
    /// </summary>
    private void Place(HexaUnit unit, string? address, bool meets = false, string? enterState = null)
    {
        if (FindTile(unit.Location) is not HexaTileVisual tile)
            return;
        var view = FindUnit(unit);
        if (view == null)
        {
            if (address == null || templates.GetValueOrDefault(address)?.Create(MonsterRoot) is not SceneObject figure
                || figure.GetComponent<CharacterVisual>() is not CharacterVisual character)
                return;
            view = HexaUnitVisual.SetHexaUnit(character);
            // The order counts: InitData finds the animator with which InitVisual starts the idle
            // state, and the rotation set in between is what InitVisual turns the gravity by.
            view.InitData(unit, enterState);
            var scale = unit.IsPlayer ? TeamScale : unit.CampaignUnitExcel.Scale;
            view.Transform.LocalScale = new Vector3(scale);
            view.Transform.LocalEuler = unit.IsPlayer ? new Vector3(0, TeamTurn, 0) : unit.Rotate;
            view.InitVisual();
            UnitVisualList.Add(view);
            // The listener gets a view that has its data and is in the list, but is not yet on its
            // tile.
            UnitMade?.Invoke(view);
        }
        view.Data = unit;
        view.StandOn(tile, meets);
        // Fog hides enemies only; a team stays visible on a fogged tile.
        view.SetFog(tile.Data.IsFog && !unit.IsPlayer);
    }

    private void Place(Strategy thing)
    {
        if (FindTile(thing.Location) is not HexaTileVisual tile)
            return;
        var view = FindStrategy(thing.EntityId);
        if (view == null)
        {
            if (AddressOf(thing) is not string address
                || templates.GetValueOrDefault(address)?.Create(tile.Transform) is not SceneObject body
                || body.GetComponent<StrategyVisual>() is not StrategyVisual made)
                return;
            view = made;
            view.Data = thing;
            body.Transform.LocalEuler = thing.Rotate;
            // Gathers the renderers that the fog later switches; before this call SetFog would
            // find none.
            view.InitVisual();
            StrategyVisualList.Add(view);
            StrategyMade?.Invoke(view);
        }
        view.Data = thing;
        tile.StrategyVisual = view;
    }

    public void DeleteUnit(HexaUnitVisual view)
    {
        UnitVisualList.Remove(view);
        Destroy(view.SceneObject);
    }

    public void DeleteStrategy(StrategyVisual view)
    {
        StrategyVisualList.Remove(view);
        // Each tile lets go of the view and its data of the strategy, so a later Refresh does not
        // reach for a destroyed object.
        foreach (var tile in HexaTileVisualList)
            if (tile.StrategyVisual == view)
            {
                tile.StrategyVisual = null;
                tile.Data.Strategy = null;
            }
        Destroy(view.SceneObject);
    }

    public void HideHighLights()
    {
        foreach (var tile in HexaTileVisualList)
            tile.HideHighLight();
    }

    // A battle that is only counted out.

    public void PlayTacticSkipStartEffect(HexLocation location) => skipStart = PlayOn(location, SkipStart, skipStart);

    public IEnumerator PlayTacticSkipEndEffect(HexLocation location)
    {
        if (skipStart != null)
            skipStart.SceneObject.SetActive(false);
        skipEnd = PlayOn(location, SkipEnd, skipEnd);
        // Without a tile or a usable template there is nothing to wait for, and the routine ends
        // at once.
        if (skipEnd == null)
            yield break;
        yield return new WaitSeconds(skipEnd.Duration);
        // Asked again because another call may have replaced or emptied the field during the wait.
        if (skipEnd != null)
            skipEnd.SceneObject.SetActive(false);
    }

    /// <summary>
    /// Uses the given effect again if there is one and creates it otherwise; callers store the
    /// result for next time.
    /// </summary>
    private ParticleEffect? PlayOn(HexLocation location, string address, ParticleEffect? effect)
    {
        if (FindTile(location) is not HexaTileVisual tile)
            return null;
        if (effect == null)
            effect = templates.GetValueOrDefault(address)?.Create(tile.Transform).GetComponent<ParticleEffect>();
        if (effect == null)
            return null;
        // Keeps the local offset, so a reused effect moves along to the new tile instead of
        // staying at the old one.
        effect.Transform.SetParent(tile.Transform, keepWorld: false);
        effect.SceneObject.SetActive(true);
        effect.Play();
        return effect;
    }
}
