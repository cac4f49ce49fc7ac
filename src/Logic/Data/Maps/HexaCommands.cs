/*
 * Carries out what an event does to a campaign map: units and objects come and go, tiles appear or
 * hide, scenarios play, the battle ends. The state lives in two places that must agree, the tiles
 * of the `HexaTileMap` and the dictionaries of the save, so a `Run` that adds or removes something
 * updates both or leaves it to `CampaignService`. The map's unit and strategy lists serve as
 * templates, and clones of them enter play. Most steps also add a display record to `saveClone`,
 * in the order in which they happen.
 */
using Newtonsoft.Json;

namespace Zorv.Data;

/// <summary>
/// The explicit numbers keep each value the same when a member is added or moved.
/// </summary>
public enum HexaCommandType
{
    None = 0,
    UnitSpawn = 1,
    PlayScenario = 2,
    StrategySpawn = 3,
    TileSpawn = 4,
    TileHide = 5,
    EndBattle = 6,
    WaitTurn = 7,
    StrategyHide = 8,
    UnitDie = 9,
    UnitMove = 10,
}

[WireNamespace("Zorv.Campaign.HexaTileMapEvent.HexaTileMapCommand")]
public abstract class HexaCommand
{
    public long CommandId { get; set; }

    /// <summary>
    /// Follows from the class and is left out of the JSON.
    /// </summary>
    [JsonIgnore] public virtual HexaCommandType Type => HexaCommandType.None;

    /// <summary>
    /// Does nothing by default, which `HexaCommandWaitTurn` relies on. `saveClone` may be null and
    /// is passed on as it is.
    /// </summary>
    public virtual void Run(HexaTileMap map, CampaignMainStageSaveDB save, CampaignMainStageSaveDB? saveClone)
    {
    }

    /// <summary>The lists that a command names things by are never changed in play, so a copy shares them.</summary>
    public HexaCommand Clone() => (HexaCommand)MemberwiseClone();

    /// <summary>
    /// Gives null in place of the save, so only `saveClone` is handed over for the record.
    /// `HexaCommandEndBattle` calls the service itself because it passes the save too.
    /// </summary>
    private protected static void Show(CampaignMainStageSaveDB? saveClone, HexaDisplayType type, long entityId, HexLocation location,
        long parameter = 0) => CampaignService.AddDisplayInfo(null, saveClone, type, entityId, 0, location, parameter);
}

public sealed class HexaCommandUnitSpawn : HexaCommand
{
    public List<long> UnitEntityIds { get; } = [];

    public override HexaCommandType Type => HexaCommandType.UnitSpawn;

    /// <summary>Only enemies come this way. One that stands there makes room; a team stays, and has to fight.</summary>
    public override void Run(HexaTileMap map, CampaignMainStageSaveDB save, CampaignMainStageSaveDB? saveClone)
    {
        foreach (var id in UnitEntityIds)
        {
            // A missing unit is logged and skipped, and the rest of the list still comes.
            if (map.hexaUnitList.Find(unit => unit.EntityId == id) is not HexaUnit template)
            {
                Log.Error($"The map has no unit {id}.");
                continue;
            }
            // All of this is checked before anyone is removed, so a spawn that can't happen costs
            // no enemy its place. An id that is already in the save is skipped, so running the
            // command again doesn't double a living unit.
            if (template.IsPlayer || save.FindHexaUnit(id) != null || map.FindTile(template.Location) is not HexaTile tile
                || !tile.IsValidTile())
                continue;
            // `ToArray` takes a snapshot, because removing an enemy changes the dictionary that is
            // being searched.
            foreach (var other in save.EnemyInfos.Values.Where(unit => unit.Location == tile.Location).ToArray())
                CampaignService.RemoveEnemyHexaUnit(map, save, saveClone, other.EntityId);
            // Play changes the clone; the template in the map's list stays as it was.
            var unit = template.Clone();
            save.EnemyInfos.Add(id, unit);
            // A team that stands there keeps the tile. The new enemy is then known only through
            // the save, with the same location.
            tile.Unit ??= unit;
            Show(saveClone, HexaDisplayType.SpawnUnit, id, unit.Location);
        }
    }
}

public sealed class HexaCommandPlayScenario : HexaCommand
{
    public List<long> ScenarioList { get; } = [];

    public override HexaCommandType Type => HexaCommandType.PlayScenario;

    public override void Run(HexaTileMap map, CampaignMainStageSaveDB save, CampaignMainStageSaveDB? saveClone)
    {
        // Each record carries the scenario's id as its parameter, with no entity and no place. Map
        // and save stay unchanged.
        foreach (var id in ScenarioList)
            Show(saveClone, HexaDisplayType.PlayScenario, 0, HexLocation.Invalid, id);
    }
}

public sealed class HexaCommandStrategySpawn : HexaCommand
{
    public List<long> StrategyEntityIds { get; set; } = [];

    public override HexaCommandType Type => HexaCommandType.StrategySpawn;

    public override void Run(HexaTileMap map, CampaignMainStageSaveDB save, CampaignMainStageSaveDB? saveClone)
    {
        foreach (var id in StrategyEntityIds)
        {
            // The save is asked by entity id, the history by `Id`, since a once-per-account reward
            // counts as taken whichever entity gave it. `TryInitExcel` comes before `Type` is
            // read.
            if (save.StrategyObjects.ContainsKey(id) || map.hexaStrageyList.Find(known => known.EntityId == id) is not Strategy template
                || !template.TryInitExcel()
                || (template.Type == StrategyObjectType.ParcelOneTimePerAccount && save.StrategyObjectHistory.Contains(template.Id)))
                continue;
            var thing = template.Clone();
            // Without a free place the thing doesn't come at all, and neither save nor map has
            // been touched yet.
            if (FindPlace(map, thing.Location) is not HexaTile tile)
                continue;
            // The thing may have landed on a neighbour, so its own location has to follow before
            // the fog around it is cleared.
            thing.Location = tile.Location;
            tile.Strategy = thing;
            save.StrategyObjects.Add(id, thing);
            if (thing.Type != StrategyObjectType.Observatory)
                CampaignService.ClearFogOfWar(save.GetStageInfo(), map, save, saveClone, thing);
            // A switch of this kind closes its tile to movement from the moment it appears.
            if (thing.Type == StrategyObjectType.SwitchMovableWhenToggleOff)
                tile.CanNotMove = true;
            Show(saveClone, HexaDisplayType.SpawnStrategy, id, HexLocation.Invalid);
        }
    }

    /// <summary>
    /// The tile that is meant, or the first neighbour that has room. The record of it names no place, so the client finds it by this as well.
    /// </summary>
    public static HexaTile? FindPlace(HexaTileMap map, HexLocation location) => map.FindTile(location) is not { IsHide: false } tile ? null
        : tile.Strategy == null ? tile
        : map.GetAllNeighborTile(tile).Find(static neighbour => neighbour is { Strategy: null } && neighbour.IsValidTile());
}

public sealed class HexaCommandTileSpawn : HexaCommand
{
    public List<HexLocation> TileLocations { get; set; } = [];

    public override HexaCommandType Type => HexaCommandType.TileSpawn;

    public override void Run(HexaTileMap map, CampaignMainStageSaveDB save, CampaignMainStageSaveDB? saveClone)
    {
        // `OfType` drops places without a tile. The query runs lazily, so a place listed twice is
        // tested again after the first pass has shown it, and gets one record only.
        foreach (var tile in TileLocations.Select(map.FindTile).OfType<HexaTile>().Where(static tile => tile.IsHide))
        {
            tile.IsHide = false;
            Show(saveClone, HexaDisplayType.SpawnTile, 0, tile.Location);
        }
    }
}

public sealed class HexaCommandTileHide : HexaCommand
{
    public List<HexLocation> TileLocations { get; set; } = [];

    public override HexaCommandType Type => HexaCommandType.TileHide;

    public override void Run(HexaTileMap map, CampaignMainStageSaveDB save, CampaignMainStageSaveDB? saveClone)
    {
        foreach (var tile in TileLocations.Select(map.FindTile).OfType<HexaTile>().Where(static tile => !tile.IsHide))
        {
            // The tile is hidden and recorded before it is cleared, so whatever `ClearTile`
            // records comes after the `HideTile` entry.
            tile.IsHide = true;
            Show(saveClone, HexaDisplayType.HideTile, 0, tile.Location);
            CampaignService.ClearTile(map, save, saveClone, tile);
        }
    }
}

public sealed class HexaCommandEndBattle : HexaCommand
{
    public CampaignEndBattle EndBattleType { get; set; }

    public override HexaCommandType Type => HexaCommandType.EndBattle;

    public override void Run(HexaTileMap map, CampaignMainStageSaveDB save, CampaignMainStageSaveDB? saveClone)
    {
        // The first result stands: a later command to end the battle is ignored, whatever its
        // type.
        if (save.IsCampaignEnd())
            return;
        // Any other type, an unset one included, throws instead of ending the battle without a
        // result.
        if (EndBattleType is not (CampaignEndBattle.Win or CampaignEndBattle.Lose))
            throw new NotImplementedException($"A battle can't end as {EndBattleType}.");
        CampaignService.AddDisplayInfo(save, saveClone, HexaDisplayType.EndBattle, 0, 0, HexLocation.Zero, (long)EndBattleType);
    }
}

/// <summary>Everything else in its event comes so many turns later.</summary>
public sealed class HexaCommandWaitTurn : HexaCommand
{
    /// <summary>
    /// Only a number to be read: `Run` isn't overridden here, so running this command delays
    /// nothing by itself.
    /// </summary>
    public int Turn { get; set; }

    public override HexaCommandType Type => HexaCommandType.WaitTurn;
}

public sealed class HexaCommandStrategyHide : HexaCommand
{
    public List<long> StrategyEntityIds { get; set; } = [];

    public override HexaCommandType Type => HexaCommandType.StrategyHide;

    /// <summary>One end of a portal takes the other along.</summary>
    public override void Run(HexaTileMap map, CampaignMainStageSaveDB save, CampaignMainStageSaveDB? saveClone)
    {
        foreach (var id in StrategyEntityIds)
        {
            // Covers a portal whose two ends are both listed: with ids 7 and 8, hiding 7 takes 8
            // along, and the pass for 8 finds nothing left to do.
            if (!save.StrategyObjects.TryGetValue(id, out var thing) || !thing.TryInitExcel())
                continue;
            var campaign = DataManager.Need<CampaignData>();
            campaign.TryGetStrategyObjectData(thing.Id, out var data);
            // Sought while the first end is still in the save. For anything but a portal it is
            // null, and `OfType` below drops it.
            var other = thing.Type is StrategyObjectType.Portal or StrategyObjectType.PortalOneWayEnterance
                or StrategyObjectType.PortalOneWayExit ? CampaignService.FindCounterPartPortalObject(campaign, save, thing, data) : null;
            foreach (var gone in new[] { thing, other }.OfType<Strategy>())
            {
                save.StrategyObjects.Remove(gone.EntityId);
                // The tile is emptied only if it holds this very object, so another one standing
                // there isn't lost.
                if (map.FindTile(gone.Location) is HexaTile tile && tile.Strategy?.EntityId == gone.EntityId)
                    tile.Strategy = null;
                Show(saveClone, HexaDisplayType.HideStrategy, gone.EntityId, HexLocation.Invalid);
            }
        }
    }
}

public sealed class HexaCommandUnitDie : HexaCommand
{
    public List<long> UnitEntityIds { get; } = [];

    public override HexaCommandType Type => HexaCommandType.UnitDie;

    /// <summary>
    /// Leaves the whole list to the service, which gets both map and save.
    /// </summary>
    public override void Run(HexaTileMap map, CampaignMainStageSaveDB save, CampaignMainStageSaveDB? saveClone) =>
        CampaignService.RemoveEnemyHexaUnits(map, save, saveClone, UnitEntityIds);
}

public sealed class HexaCommandUnitMove : HexaCommand
{
    public long EntityId { get; set; }
    public HexLocation Location { get; set; }

    public override HexaCommandType Type => HexaCommandType.UnitMove;

    /// <summary>Where no way leads, she is there at once. Another enemy makes room.</summary>
    public override void Run(HexaTileMap map, CampaignMainStageSaveDB save, CampaignMainStageSaveDB? saveClone)
    {
        // Only an enemy in the save can be moved, and only from a valid tile. The target merely
        // has to exist on the map.
        if (save.FindHexaUnitFromEnemy(EntityId) is not HexaUnit unit || map.FindTile(unit.Location)?.IsValidTile() != true
            || map.FindTile(Location) is not HexaTile tile)
            return;
        // She herself is left out, or a move to the cell where she already stands would remove
        // her. Teams aren't among `EnemyInfos` and stay.
        foreach (var other in save.EnemyInfos.Values.Where(other => other != unit && other.Location == Location).ToArray())
            CampaignService.RemoveEnemyHexaUnit(map, save, saveClone, other.EntityId);
        // The limit leaves room for a detour: for cells 3 apart it is 2 * 3 + 1 = 7. If no path is
        // found within it, the move is shown as a warp.
        map.BuildMovementMap(unit, 2 * HexLocation.Distance(unit.Location, Location) + 1, out var steps, out _);
        unit.MovementMap = steps;
        // Must be asked before the location changes, while the steps from the old cell are on the
        // unit. The answer only chooses the display; she moves either way.
        var walks = map.GetPathFromMovementMap(unit, tile) != null;
        unit.ClearMovement();
        CampaignService.ChangeHexaUnitLocationOnHexaTileMap(save, map, unit, Location);
        Show(saveClone, walks ? HexaDisplayType.MoveUnit : HexaDisplayType.WarpUnit, EntityId, Location);
    }
}
