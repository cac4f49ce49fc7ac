namespace Zorv.Data;

/// <summary>What has happened, and where.</summary>
public sealed class ConquestEventTrigger
{
    public ConquestEventTrigger()
    {
    }

    public ConquestEventTrigger(ConquestEventTrigger other)
    {
        Type = other.Type;
        Tile = other.Tile;
        Unit = other.Unit;
        Parameter = other.Parameter;
    }

    public ConquestTriggerType Type { get; set; }
    public ConquestTile? Tile { get; set; }
    public ConquestUnit? Unit { get; set; }
    public string? Parameter { get; set; }
}

/// <summary>All that a condition may look at.</summary>
public sealed record ConquestCheck(ConquestEventTrigger Trigger, StageDifficulty Difficulty, ConquestTileMap Map,
    List<ConquestTileDB>? TileDBs, List<ConquestEventObjectDB>? ObjectDBs, Dictionary<StageDifficulty, int>? DifficultyToStepDict)
{
    public ConquestTileDB? RecordOf(long tileUniqueId) =>
        TileDBs?.Find(record => record.Difficulty == Difficulty && record.TileUniqueId == tileUniqueId);
}

/// <summary>Something that the map shows when its kind of happening occurs and its conditions hold.</summary>
[WireNamespace("Zorv.Conquest.ConquestTileMapEvent")]
public sealed class ConquestTileMapEvent
{
    public string EventName { get; set; } = "";

    /// <summary>With the map's hash, the name under which one that is shown once is remembered.</summary>
    public long TileMapEventId { get; set; }
    public ConquestTriggerType TriggerType { get; set; }
    public bool DisplayOnce { get; set; }
    public List<ConquestEventCondition> Conditions { get; } = [];
    public MultipleConditionCheckType MultipleConditionCheckType { get; set; }
    public List<ConquestCommand> Commands { get; } = [];

    /// <summary>Without what sets it off: such a copy is shown again and asks for all conditions.</summary>
    public ConquestTileMapEvent Clone()
    {
        var copy = new ConquestTileMapEvent { EventName = EventName, TileMapEventId = TileMapEventId };
        copy.Conditions.AddRange(Conditions.Select(static condition => condition.Clone()));
        copy.Commands.AddRange(Commands.Select(static command => command.Clone()));
        return copy;
    }

    public bool CheckCondition(ConquestCheck check) =>
        MultipleConditionCheckType == MultipleConditionCheckType.And ? Conditions.TrueForAll(condition => condition.CheckCondition(check))
        : Conditions.Exists(condition => condition.CheckCondition(check));

    /// <summary>Whether it is to be shown now.</summary>
    public bool IsTriggered(ConquestCheck check, HashSet<(ulong, long)> tileMapEventDB) =>
        !(DisplayOnce && tileMapEventDB.Contains((check.Map.TileMapHash, TileMapEventId))) && TriggerType == check.Trigger.Type
        && CheckCondition(check);

    public List<ConquestDisplayInfo> GetConquestDisplayInfos(ConquestEventTrigger trigger) =>
        Commands.ConvertAll(command => command.MakeConquestDisplayInfo(trigger));
}
