namespace Zorv.Rules;

/// <summary>How the player's teams get about on a strategy map.</summary>
public static partial class CampaignService
{
    public static bool CanMoveHexaUnit(HexaTileMap? map, HexaUnit? unit, HexLocation destination)
    {
        if (unit == null || map?.FindTile(destination) is not HexaTile tile)
            return false;
        if (unit.Location == destination)
            return true;
        if (map.FindTile(unit.Location) == null)
            return false;
        unit.BuildMovementMap(map);
        return map.GetPathFromMovementMap(unit, tile) is { Count: > 0 } way && way.Count <= unit.Range;
    }

    /// <summary>
    /// A team that comes to an enemy fights first: what lies on the tile, and what would happen next, wait for that. Reach was checked
    /// before.
    /// </summary>
    public static void MoveHexaUnit(HexaUnit? unit, CampaignStageInfo? stage, HexaTileMap? map, CampaignMainStageSaveDB? save,
        CampaignMainStageSaveDB? saveClone, HexLocation destination, out Strategy? touched, out List<ParcelInfo>? parcels)
    {
        touched = null;
        parcels = null;
        if (unit == null || stage == null || map == null || save == null || destination == HexLocation.Invalid)
            return;
        unit.ActionCount--;
        ChangeHexaUnitLocationOnHexaTileMap(save, map, unit, destination);
        AddDisplayInfo(null, saveClone, HexaDisplayType.MoveUnit, unit.EntityId, 0, destination, 0);
        ClearFogOfWar(stage, map, save, saveClone, unit, destination);
        if (!IsEngaged(save))
            Arrive(unit, map, save, saveClone, out touched, out parcels);
    }

    /// <summary>What comes of standing on a tile: at once after a move, or after the fight for it.</summary>
    public static void Arrive(HexaUnit unit, HexaTileMap map, CampaignMainStageSaveDB save, CampaignMainStageSaveDB? saveClone,
        out Strategy? touched, out List<ParcelInfo>? parcels)
    {
        var place = unit.Location;
        CheckHexaTileMapConditionAndCommand(map, save, saveClone);
        touched = null;
        parcels = null;
        // The events may have taken her elsewhere. A box on the goal itself is found as well.
        if (unit.Location == place)
            HandleStrategyObject(unit, place, map, save, saveClone, out touched, out parcels);
    }

    public static bool IsEngaged(CampaignMainStageSaveDB? save) => (save?.EchelonInfos ?? []).Values
        .Any(team => (save!.EnemyInfos ?? []).Values.Any(enemy => enemy.Location == team.Location));

    public static void MoveHexaUnitByPortal<T>(HexaUnit? unit, CampaignStageInfo? stage, HexaTileMap? map, T? save, out T? saveClone,
        HexLocation destination) where T : CampaignMainStageSaveDB
    {
        saveClone = null;
        if (unit == null || stage == null || map == null || save == null || destination == HexLocation.Invalid)
            return;
        saveClone = (T)save.Clone();
        ChangeHexaUnitLocationOnHexaTileMap(save, map, unit, destination);
        AddDisplayInfo(null, saveClone, HexaDisplayType.WarpUnit, unit.EntityId, 0, destination, 0);
        ClearFogOfWar(stage, map, save, saveClone, unit, HexLocation.Invalid);
        CheckHexaTileMapConditionAndCommand(map, save, saveClone);
    }

    /// <summary>Where the portal under a unit leads; none when one of its own side stands there.</summary>
    public static Strategy? FindPortalExit(CampaignMainStageSaveDB? save, long entityId)
    {
        if (DataManager.Get<CampaignData>() is not CampaignData campaign || save?.FindHexaUnit(entityId) is not HexaUnit unit
            || save.FindStrategyObject(unit.Location) is not Strategy entrance
            || !campaign.TryGetStrategyObjectData(entrance.Id, out var data)
            || data!.Type is not (StrategyObjectType.Portal or StrategyObjectType.PortalOneWayEnterance)
            || FindCounterPartPortalObject(campaign, save, entrance, data) is not Strategy exit)
            return null;
        return save.FindHexaUnit(exit.Location) is HexaUnit other && other.IsPlayer == unit.IsPlayer ? null : exit;
    }

    public static Strategy? FindCounterPartPortalObject(CampaignData? campaign, CampaignMainStageSaveDB? save, Strategy? portal,
        StrategyObjectData? data)
    {
        StrategyObjectType? wanted = data?.Type switch
        {
            StrategyObjectType.Portal => StrategyObjectType.Portal,
            StrategyObjectType.PortalOneWayEnterance => StrategyObjectType.PortalOneWayExit,
            _ => null,
        };
        return campaign == null || portal == null || wanted == null ? null
            : (save?.StrategyObjects ?? []).Values.FirstOrDefault(other => other.EntityId != portal.EntityId
                && campaign.TryGetStrategyObjectData(other.Id, out var end) && end!.PortalId == data!.PortalId && end.Type == wanted);
    }

    /// <summary>Whether one of the same side stands there, with which the unit can change places.</summary>
    public static bool IsPositionSwap(CampaignMainStageSaveDB? save, HexaUnit? unit, HexLocation destination, out HexaUnit? other)
    {
        other = unit == null || destination == HexLocation.Invalid ? null : save?.FindHexaUnit(destination);
        return other != null && other != unit && other.IsPlayer == unit!.IsPlayer;
    }

    public static void SwapHexaUnitPosition(HexaUnit? first, HexaUnit? second, HexaTileMap? map, CampaignMainStageSaveDB? save,
        CampaignMainStageSaveDB? saveClone)
    {
        if (first == null || second == null || save == null || map?.FindTile(first.Location) is not HexaTile from
            || map.FindTile(second.Location) is not HexaTile to)
            return;
        first.Location = to.Location;
        to.Unit = first;
        second.Location = from.Location;
        from.Unit = second;
        AddDisplayInfo(null, saveClone, HexaDisplayType.MoveUnit, first.EntityId, 0, first.Location, 0);
        AddDisplayInfo(null, saveClone, HexaDisplayType.MoveUnit, second.EntityId, 0, second.Location, 0);
        CheckHexaTileMapConditionAndCommand(map, save, saveClone);
    }

    /// <summary>Where a team goes whose tile can't be stood on any more: the nearest start, else wherever there is room.</summary>
    public static HexaTile? GetEvacuationPosition(HexaTileMap map, HexLocation origin)
    {
        var starts = map.TileLocationMap.Values.Where(static tile => tile is { StartTile: true, Unit: not { IsPlayer: true } }).ToArray();
        return map.GetNearlestTileByTraceRouteSize(origin, starts)
            ?? starts.OrderBy(tile => HexLocation.Distance(origin, tile.Location)).FirstOrDefault()
            ?? map.TileLocationMap.Values.FirstOrDefault(static tile => tile.Unit == null && tile.IsValidTile());
    }
}
