namespace Zorv.Rules;

/// <summary>
/// Strategy maps. Three things go together: the save, which holds one play; a copy of the stage's map, filled from it; and a copy of the
/// save from before, which takes the records of what happened. The screen plays those over the old places, so they go nowhere else.
/// </summary>
public static partial class CampaignService
{
    public const int EnemyHexaUnitActionCount = 1;
    public const int BuffMax = 10;

    public static HexaTileUnitMovementOrderComparer HexaTileUnitMovementOrderComparer { get; } = new();

    public static bool IsStartOrFixedStart(StrategyObjectType type) => type is StrategyObjectType.Start
        or (>= StrategyObjectType.FixedStart01 and <= StrategyObjectType.FixedStart04);

    // Records for the screen. The save itself keeps only planned moves and the end.

    public static void AddDisplayInfo(CampaignMainStageSaveDB? save, CampaignMainStageSaveDB? saveClone, HexaDisplayType type,
        long entityId,
        long uniqueId, HexLocation location, long parameter) =>
        AddDisplayInfo(save, saveClone, new HexaDisplayInfo(type, entityId, uniqueId, location, parameter));

    public static void AddDisplayInfo(CampaignMainStageSaveDB? save, CampaignMainStageSaveDB? saveClone, HexaDisplayInfo info)
    {
        save?.DisplayInfos?.Add(info);
        saveClone?.DisplayInfos?.Add(info);
    }

    public static void ClearDisplayInfo(CampaignMainStageSaveDB? save) => save?.DisplayInfos?.Clear();

    /// <summary>Where an enemy has planned to go.</summary>
    public static HexaDisplayInfo? FindMoveInfo(CampaignMainStageSaveDB? save, long entityId) =>
        save?.DisplayInfos?.Find(info => info.Type == HexaDisplayType.MoveUnit && info.EntityId == entityId);

    // Places.

    /// <summary>A tile that somebody holds keeps her: standing together on one cell is what makes two units fight.</summary>
    public static void ChangeHexaUnitLocationOnHexaTileMap(CampaignMainStageSaveDB? save, HexaTileMap? map, HexaUnit? unit,
        HexLocation location)
    {
        if (unit == null || unit.Location == location)
            return;
        if (map?.FindTile(unit.Location) is HexaTile from && from.Unit?.EntityId == unit.EntityId && from.Unit.IsPlayer == unit.IsPlayer)
            from.Unit = null;
        if (map?.FindTile(location) is HexaTile to)
            to.Unit ??= unit;
        unit.Location = location;
        if (unit.IsPlayer)
            unit.MovementOrder = GetNextMovementOrder(save);
    }

    public static int GetNextMovementOrder(CampaignMainStageSaveDB? save) => save?.EchelonInfos is not { Count: > 0 } teams ? 0
        : Math.Max(0, teams.Values.Max(static team => team.MovementOrder)) + 1;

    /// <summary>None when the stage has no map.</summary>
    public static HexaTileMap? CloneHexaTileMapAndApplyTileStates(CampaignStageInfo? stage, CampaignMainStageSaveDB? save)
    {
        if (save == null || stage?.HexaTileMap?.Clone() is not HexaTileMap map)
            return null;
        map.Initialize();
        map.ApplyTileStates(save);
        UpdateHexLocationFromSaveDBToHexTileMap(map, save);
        return map;
    }

    public static void UpdateHexLocationFromSaveDBToHexTileMap(HexaTileMap? map, CampaignMainStageSaveDB? save)
    {
        if (map == null || save == null)
            return;
        foreach (var tile in map.hexaTileList)
        {
            tile.Unit = null;
            tile.Strategy = null;
        }
        foreach (var unit in (save.EchelonInfos ?? []).Values.Concat((save.EnemyInfos ?? []).Values))
            if (map.FindTile(unit.Location) is HexaTile tile)
                tile.Unit ??= unit;
        foreach (var thing in (save.StrategyObjects ?? []).Values)
            if (map.FindTile(thing.Location) is { Strategy: null } tile && thing.TryInitExcel())
                tile.Strategy = thing;
    }

    public static void SaveHexaTileStatesInCampaignStrategySaveDB(HexaTileMap? map, CampaignMainStageSaveDB? save)
    {
        if (map != null && save != null)
            save.TileMapStates = map.ExtractTileStates();
    }

    // Fog.

    public static void SetFogIfNeeded(CampaignStageInfo? stage, HexaTileMap? map)
    {
        if (stage?.StrategyEnvironment != StrategyEnvironment.MapFog || map == null)
            return;
        foreach (var tile in map.hexaTileList)
            tile.IsFog = true;
    }

    /// <summary>Around an object that sees.</summary>
    public static void ClearFogOfWar(CampaignStageInfo? stage, HexaTileMap? map, CampaignMainStageSaveDB? save,
        CampaignMainStageSaveDB? saveClone, Strategy? thing)
    {
        if (thing != null && DataManager.Need<CampaignData>().TryGetStrategyObjectData(thing.Id, out var data))
            ClearFog(stage, map, save, saveClone, () => map!.GetTileInRadius(thing.Location, (int)data!.SightRange));
    }

    /// <summary>Around a unit, and along its way to the destination if it isn't there yet.</summary>
    public static void ClearFogOfWar(CampaignStageInfo? stage, HexaTileMap? map, CampaignMainStageSaveDB? save,
        CampaignMainStageSaveDB? saveClone, HexaUnit? unit, HexLocation destination)
    {
        if (unit != null)
            ClearFog(stage, map, save, saveClone, () => Way().Prepend(unit.Location)
                .SelectMany(place => map!.GetTileInRadius(place, unit.StrategySightRange)));

        IEnumerable<HexLocation> Way()
        {
            if (destination == unit.Location || map!.FindTile(destination) is not HexaTile tile || map.FindTile(unit.Location) == null)
                return [];
            unit.BuildMovementMap(map);
            return (map.GetPathFromMovementMap(unit, tile) ?? []).Select(static step => step.Location);
        }
    }

    private static void ClearFog(CampaignStageInfo? stage, HexaTileMap? map, CampaignMainStageSaveDB? save,
        CampaignMainStageSaveDB? saveClone, Func<IEnumerable<HexaTile>> seen)
    {
        if (stage?.StrategyEnvironment != StrategyEnvironment.MapFog || map == null || save == null)
            return;
        foreach (var tile in seen().Where(static tile => tile.IsFog))
        {
            tile.IsFog = false;
            AddDisplayInfo(null, saveClone, HexaDisplayType.ClearFogOfWar, 0, 0, tile.Location, 0);
        }
        SaveHexaTileStatesInCampaignStrategySaveDB(map, save);
    }
}
