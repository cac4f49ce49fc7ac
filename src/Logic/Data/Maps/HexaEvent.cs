namespace Zorv.Data;

/// <summary>
/// Something that happens on a map, once in a play: its commands run when its conditions hold. They change the copy of the map and the
/// save; what the player shall see of it goes into the save's copy, which may be missing.
/// </summary>
[WireNamespace("Zorv.Campaign.HexaTileMapEvent")]
public sealed class HexaEvent
{
    public string EventName { get; set; } = "";
    public long EventId { get; set; }
    public List<HexaCondition> HexaConditions { get; } = [];

    /// <summary>A copy, and so every event in play, asks for all of them.</summary>
    public MultipleConditionCheckType MultipleConditionCheckType { get; set; }
    public List<HexaCommand> HexaCommands { get; } = [];

    public HexaEvent Clone()
    {
        var copy = new HexaEvent { EventName = EventName, EventId = EventId };
        copy.HexaConditions.AddRange(HexaConditions.Select(static condition => condition.Clone()));
        copy.HexaCommands.AddRange(HexaCommands.Select(static command => command.Clone()));
        return copy;
    }

    public void RunCommandIfConditionSatisfied(HexaTileMap? map, CampaignMainStageSaveDB? save, CampaignMainStageSaveDB? saveClone)
    {
        if (map == null || save == null || save.ActivatedHexaEventsAndConditions.ContainsKey(EventId))
            return;
        List<long> fired;
        if (MultipleConditionCheckType == MultipleConditionCheckType.Or)
        {
            if (HexaConditions.Find(condition => condition.IsSatisfied(map, save)) is not HexaCondition first)
                return;
            fired = [first.ConditionId];
        }
        else
        {
            if (!HexaConditions.TrueForAll(condition => condition.IsSatisfied(map, save)))
                return;
            fired = HexaConditions.ConvertAll(static condition => condition.ConditionId);
        }
        // A wait of no turn would be due when it is too late.
        if (HexaCommands.OfType<HexaCommandWaitTurn>().FirstOrDefault() is HexaCommandWaitTurn { Turn: > 0 } wait)
            CampaignService.AddHexaEventDelayedActivationReservation(save, saveClone, wait, EventId);
        else
            Run(map, save, saveClone);
        CampaignService.AddActivatedHexaEventsAndConditionHistory(save, saveClone, EventId, fired);
    }

    /// <summary>What has waited for this turn.</summary>
    public void ExecuteDelayedEvent(HexaTileMap? map, CampaignMainStageSaveDB? save, CampaignMainStageSaveDB? saveClone)
    {
        if (map != null && save != null && save.ActivatedHexaEventsAndConditions.ContainsKey(EventId)
            && save.HexaEventDelayedExecutions.TryGetValue(save.CurrentTurn, out var due) && due.Contains(EventId))
            Run(map, save, saveClone);
    }

    private void Run(HexaTileMap map, CampaignMainStageSaveDB save, CampaignMainStageSaveDB? saveClone)
    {
        foreach (var command in HexaCommands)
            command.Run(map, save, saveClone);
    }
}
