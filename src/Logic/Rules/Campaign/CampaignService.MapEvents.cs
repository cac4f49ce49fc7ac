namespace Zorv.Rules;

/// <summary>What happens on a map by itself, what the save remembers of it, and enemies that go without a fight.</summary>
public static partial class CampaignService
{
    /// <summary>After every step of a turn or a move.</summary>
    public static void CheckHexaTileMapConditionAndCommand(HexaTileMap? map, CampaignMainStageSaveDB? save,
        CampaignMainStageSaveDB? saveClone) =>
        RunEvents(map, save, part => part.RunCommandIfConditionSatisfied(map, save, saveClone));

    /// <summary>What has waited for this turn.</summary>
    public static void ExecuteDelayedEvent(HexaTileMap? map, CampaignMainStageSaveDB? save, CampaignMainStageSaveDB? saveClone) =>
        RunEvents(map, save, part => part.ExecuteDelayedEvent(map, save, saveClone));

    private static void RunEvents(HexaTileMap? map, CampaignMainStageSaveDB? save, Action<HexaEvent> run)
    {
        if (map == null || save == null)
            return;
        UpdateHexLocationFromSaveDBToHexTileMap(map, save);
        map.Events.ForEach(run);
        SaveHexaTileStatesInCampaignStrategySaveDB(map, save);
    }

    public static void AddActivatedHexaEventsAndConditionHistory(CampaignMainStageSaveDB? save, CampaignMainStageSaveDB? saveClone,
        long eventId, List<long> conditionIds)
    {
        if (save?.ActivatedHexaEventsAndConditions == null)
            return;
        save.ActivatedHexaEventsAndConditions.Add(eventId, conditionIds);
        saveClone?.ActivatedHexaEventsAndConditions?.Add(eventId, conditionIds);
    }

    public static void AddHexaEventDelayedActivationReservation(CampaignMainStageSaveDB? save, CampaignMainStageSaveDB? saveClone,
        HexaCommand? command, long eventId)
    {
        if (save == null || command is not HexaCommandWaitTurn wait)
            return;
        var due = save.CurrentTurn + wait.Turn;
        foreach (var list in new[] { save.HexaEventDelayedExecutions, saveClone?.HexaEventDelayedExecutions })
            if (list != null)
            {
                list.TryAdd(due, []);
                list[due].Add(eventId);
            }
    }

    /// <summary>Those whose commands have run, or run in this turn.</summary>
    public static IEnumerable<HexaEvent> ExecutedEvents(HexaTileMap? map, CampaignMainStageSaveDB? save) =>
        map == null || save?.ActivatedHexaEventsAndConditions == null ? []
        : map.Events.Where(part => save.ActivatedHexaEventsAndConditions.ContainsKey(part.EventId)
            && !(save.HexaEventDelayedExecutions ?? []).Any(wait => wait.Key > save.CurrentTurn && wait.Value.Contains(part.EventId)));

    /// <summary>
    /// Stories of what happened while the map was laid out. There was no copy yet that could take them, so they go out with the start.
    /// </summary>
    public static List<long> GetStartScenarioIds(HexaTileMap? map, CampaignMainStageSaveDB? save) =>
        save?.CampaignState != CampaignState.BeforeStart ? []
        : [.. ExecutedEvents(map, save).SelectMany(static part => part.HexaCommands.OfType<HexaCommandPlayScenario>())
            .SelectMany(static story => story.ScenarioList)];

    // Enemies that go without a fight.

    public static void RemoveEnemyHexaUnits(HexaTileMap? map, CampaignMainStageSaveDB? save, CampaignMainStageSaveDB? saveClone,
        List<long>? entityIds) => entityIds?.ForEach(id => RemoveEnemyHexaUnit(map, save, saveClone, id));

    public static void RemoveEnemyHexaUnit(HexaTileMap? map, CampaignMainStageSaveDB? save, CampaignMainStageSaveDB? saveClone,
        long entityId)
    {
        if (map == null || save?.FindHexaUnitFromEnemy(entityId) is not HexaUnit enemy)
            return;
        if (map.FindTile(enemy.Location) is HexaTile tile && tile.Unit is { IsPlayer: false } standing && standing.EntityId == entityId)
            tile.Unit = null;
        save.EnemyInfos.Remove(entityId);
        AddDisplayInfo(null, saveClone, HexaDisplayType.DieUnit, entityId, 0, HexLocation.Invalid, 0);
        CheckRemovedUnitIsStageClearTargetBoss(map, save, saveClone, entityId);
    }

    /// <summary>The unit whose defeat wins the map: the first that an event with an end asks to be dead. 0 for none.</summary>
    public static long FindClearTargetBoss(HexaTileMap? map) => map?.Events
        .Find(static part => part.HexaConditions.Exists(static condition => condition.Type == HexaConditionType.UnitDead)
            && part.HexaCommands.Exists(static command => command.Type == HexaCommandType.EndBattle))
        ?.HexaConditions.OfType<HexaConditionUnitDead>().First().UnitEntityIds.FirstOrDefault() ?? 0;

    /// <summary>A boss that got away can't be beaten any more.</summary>
    public static void CheckRemovedUnitIsStageClearTargetBoss(HexaTileMap map, CampaignMainStageSaveDB save,
        CampaignMainStageSaveDB? saveClone, long entityId)
    {
        if (saveClone == null || entityId != FindClearTargetBoss(map) || saveClone.IsCampaignEnd())
            return;
        AddDisplayInfo(save, saveClone, HexaDisplayType.BossExile, 0, 0, HexLocation.Invalid, 0);
        AddDisplayInfo(save, saveClone, HexaDisplayType.EndBattle, 0, 0, HexLocation.Zero, (long)CampaignEndBattle.Lose);
    }

    /// <summary>A tile can't be stood on any more: enemies fall, a team goes back to a start.</summary>
    public static void ClearTile(HexaTileMap map, CampaignMainStageSaveDB save, CampaignMainStageSaveDB? saveClone, HexaTile tile)
    {
        foreach (var enemy in save.EnemyInfos.Values.Where(unit => unit.Location == tile.Location).ToArray())
            RemoveEnemyHexaUnit(map, save, saveClone, enemy.EntityId);
        foreach (var team in save.EchelonInfos.Values.Where(unit => unit.Location == tile.Location).ToArray())
            if (GetEvacuationPosition(map, tile.Location) is HexaTile safe)
            {
                ChangeHexaUnitLocationOnHexaTileMap(save, map, team, safe.Location);
                AddDisplayInfo(null, saveClone, HexaDisplayType.WarpUnitFromHideTile, team.EntityId, 0, safe.Location, 0);
            }
    }
}
