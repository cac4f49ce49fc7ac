namespace Zorv.Rules;

/// <summary>The turns of a strategy map: first the player moves, then the enemies plan, fight and go.</summary>
public static partial class CampaignService
{
    /// <summary>
    /// On to the next resting phase, whose records stand in the copy. A map that has ended stays as it is, and so does the enemies'
    /// turn while a fight is due.
    /// </summary>
    public static void AdvancePhase<T>(CampaignStageInfo? stage, HexaTileMap? map, T? save, out T? saveClone)
        where T : CampaignMainStageSaveDB
    {
        saveClone = save?.Clone() as T;
        if (stage == null || map == null || save == null || save.IsCampaignEnd())
            return;
        switch (save.CampaignState)
        {
            case CampaignState.BeforeStart:
                Clear(save, saveClone);
                CheckHexaTileMapConditionAndCommand(map, save, saveClone);
                BeginTurn(map, save, saveClone);
                break;
            case CampaignState.PlayerPhase:
                Clear(save, saveClone);
                if (Enter(CampaignState.EndPlayerPhase, map, save, saveClone))
                {
                    save.CampaignState = CampaignState.BeginEnemyPhase;
                    ProcessStrategyObjectEndTurn(map, save, saveClone);
                    CheckHexaTileMapConditionAndCommand(map, save, saveClone);
                }
                if (!save.IsCampaignEnd())
                {
                    // The screen shows which units have acted: none yet.
                    foreach (var enemy in (saveClone?.EnemyInfos ?? []).Values)
                        enemy.IsActionComplete = false;
                    DecideAIDestination(stage, save, saveClone, long.MinValue);
                    save.CampaignState = CampaignState.EnemyPhase;
                }
                break;
            case CampaignState.EnemyPhase:
                if (HasEncounter(save))
                    return;
                ApplyAIMovementAndClearAIDestination(map, save, saveClone, null);
                Clear(save, saveClone);
                if (Enter(CampaignState.EndEnemyPhase, map, save, saveClone))
                    BeginTurn(map, save, saveClone);
                break;
        }
        if (saveClone == null)
            return;
        saveClone.CampaignState = save.CampaignState;
        saveClone.CurrentTurn = save.CurrentTurn;
    }

    private static void Clear(CampaignMainStageSaveDB save, CampaignMainStageSaveDB? saveClone)
    {
        ClearDisplayInfo(save);
        ClearDisplayInfo(saveClone);
    }

    /// <summary>False when that was the end.</summary>
    private static bool Enter(CampaignState phase, HexaTileMap map, CampaignMainStageSaveDB save, CampaignMainStageSaveDB? saveClone)
    {
        save.CampaignState = phase;
        CheckHexaTileMapConditionAndCommand(map, save, saveClone);
        return !save.IsCampaignEnd();
    }

    private static void BeginTurn(HexaTileMap map, CampaignMainStageSaveDB save, CampaignMainStageSaveDB? saveClone)
    {
        save.CurrentTurn++;
        RefreshHexaUnitProperty(save, saveClone);
        save.CampaignState = CampaignState.BeginPlayerPhase;
        ExecuteDelayedEvent(map, save, saveClone);
        if (Enter(CampaignState.BeginPlayerPhase, map, save, saveClone))
            save.CampaignState = CampaignState.PlayerPhase;
    }

    /// <summary>Spawners send their next enemy, where their tile is free.</summary>
    public static void ProcessStrategyObjectEndTurn(HexaTileMap? map, CampaignMainStageSaveDB? save, CampaignMainStageSaveDB? saveClone)
    {
        if (map == null || save == null)
            return;
        foreach (var thing in save.StrategyObjects.Values)
        {
            if (!DataManager.Need<CampaignData>().TryGetStrategyObjectData(thing.Id, out var data))
                return;
            if (data!.Type != StrategyObjectType.EnemySpawn || map.FindTile(thing.Location) is not { Unit: null }
                || map.hexaUnitList.FirstOrDefault() is not HexaUnit template)
                continue;
            long entityId;
            do
                entityId = save.GetNextEnemyEntityId();
            while (save.EnemyInfos.ContainsKey(entityId));
            var unit = template.Clone();
            unit.EntityId = entityId;
            unit.Id = thing.GetValueAndIncrementIndex();
            unit.IsPlayer = false;
            // Its own place is the template's: no tile must lose a unit for it.
            unit.Location = HexLocation.Invalid;
            save.EnemyInfos.Add(entityId, unit);
            ChangeHexaUnitLocationOnHexaTileMap(save, map, unit, thing.Location);
            AddDisplayInfo(null, saveClone, HexaDisplayType.SpawnUnitFromUniqueId, entityId, unit.Id, unit.Location, 0);
        }
    }

    public static void RefreshHexaUnitProperty(CampaignMainStageSaveDB? save, CampaignMainStageSaveDB? saveClone)
    {
        if (save == null)
            return;
        foreach (var one in new[] { save, saveClone }.OfType<CampaignMainStageSaveDB>())
            foreach (var unit in (one.EchelonInfos ?? []).Values.Concat((one.EnemyInfos ?? []).Values))
                unit.RefreshHexaUnitProperty(save.CurrentTurn);
    }

    // What the enemies do.

    /// <summary>
    /// Plans one enemy after the other, on behind the given one, until a plan leads to a team: that fight comes first.
    /// </summary>
    public static void DecideAIDestination(CampaignStageInfo? stage, CampaignMainStageSaveDB? save, CampaignMainStageSaveDB? saveClone,
        long lastPlannedEntityId)
    {
        if (save == null || CloneHexaTileMapAndApplyTileStates(stage, save) is not HexaTileMap map)
            return;
        foreach (var enemy in save.EnemyInfos.Values.Where(enemy => enemy.EntityId > lastPlannedEntityId)
            .OrderBy(static enemy => enemy.EntityId))
        {
            enemy.IsActionComplete = false;
            if (!enemy.TryInitExcel())
                continue;
            var isFight = enemy.CampaignUnitExcel.AIMoveType switch
            {
                StrategyAIType.None => false,
                StrategyAIType.Guard => DecideGuard(enemy, map, save, saveClone),
                StrategyAIType.Pursuit => DecidePursuit(enemy, map, save, saveClone),
                var other => throw new NotImplementedException($"{other}"),
            };
            if (isFight)
                return;
        }
    }

    /// <summary>Goes only for a team within its range.</summary>
    public static bool DecideGuard(HexaUnit? enemy, HexaTileMap? map, CampaignMainStageSaveDB? save, CampaignMainStageSaveDB? saveClone)
    {
        if (enemy == null || save == null || map?.GetAIUnitTraceRoute(enemy, HexaTileUnitMovementOrderComparer) is not { } route
            || route.Count > enemy.CampaignUnitExcel.MoveRange)
            return false;
        Plan(enemy, map, save, saveClone, route.Last());
        return true;
    }

    /// <summary>Comes nearer as far as it can, but not onto its own kind.</summary>
    public static bool DecidePursuit(HexaUnit? enemy, HexaTileMap? map, CampaignMainStageSaveDB? save, CampaignMainStageSaveDB? saveClone)
    {
        if (enemy == null || save == null || map?.GetAIUnitTraceRoute(enemy, HexaTileUnitMovementOrderComparer) is not { } route)
            return false;
        var range = enemy.CampaignUnitExcel.MoveRange;
        if (route.Count <= range)
        {
            Plan(enemy, map, save, saveClone, route.Last());
            return true;
        }
        if (route.Take(range).LastOrDefault(tile => tile.Unit == null || tile.Unit.IsPlayer != enemy.IsPlayer) is HexaTile nearest)
            Plan(enemy, map, save, saveClone, nearest);
        return false;
    }

    private static void Plan(HexaUnit enemy, HexaTileMap map, CampaignMainStageSaveDB save, CampaignMainStageSaveDB? saveClone,
        HexaTile destination)
    {
        AddDisplayInfo(save, saveClone, HexaDisplayType.MoveUnit, enemy.EntityId, 0, destination.Location, 0);
        // Those that plan after her reckon with it.
        if (map.FindTile(enemy.Location) is HexaTile from)
            from.Unit = null;
        destination.Unit = enemy;
    }

    /// <summary>Somebody has to fight before the enemies' turn can end.</summary>
    public static bool HasEncounter(CampaignMainStageSaveDB? save) => FindEncounter(save) != null;

    /// <summary>The enemy that has come to a team, or plans to, and that team.</summary>
    public static (HexaUnit Team, HexaUnit Enemy)? FindEncounter(CampaignMainStageSaveDB? save)
    {
        foreach (var enemy in (save?.EnemyInfos ?? []).Values)
            foreach (var team in (save!.EchelonInfos ?? []).Values)
                if (team.Location == enemy.Location || FindMoveInfo(save, enemy.EntityId)?.Location == team.Location)
                    return (team, enemy);
        return null;
    }

    /// <summary>Everybody goes as planned; with an engaging enemy, only those before her and she herself.</summary>
    public static void ApplyAIMovementAndClearAIDestination(HexaTileMap? map, CampaignMainStageSaveDB? save,
        CampaignMainStageSaveDB? saveClone, HexaUnit? engaging)
    {
        if (save?.DisplayInfos == null)
            return;
        foreach (var enemy in (save.EnemyInfos ?? []).Values.Where(enemy => !enemy.IsActionComplete
            && (engaging == null || enemy.EntityId <= engaging.EntityId)).OrderBy(static enemy => enemy.EntityId).ToArray())
        {
            enemy.IsActionComplete = true;
            if (FindMoveInfo(save, enemy.EntityId) is not HexaDisplayInfo plan)
                continue;
            ChangeHexaUnitLocationOnHexaTileMap(save, map, enemy, plan.Location);
            ChangeHexaUnitLocationOnHexaTileMap(saveClone, null, saveClone?.EnemyInfos?.GetValueOrDefault(enemy.EntityId), plan.Location);
            save.DisplayInfos.Remove(plan);
        }
    }
}
