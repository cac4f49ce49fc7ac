/*
 * Answers yes-or-no questions that decide whether an event of a conquest map takes place. A
 * condition holds at most a step or a tile id as its setting and reads the rest from the
 * ConquestCheck passed to CheckCondition: the map, the player's records and the trigger. Some
 * conditions look at the state of the land, others at the tile, unit or text that set the event
 * off. The standard events of ConquestTileMapCommonEventContainer are built from several of them.
 */
using System.Globalization;
using Newtonsoft.Json;

namespace Zorv.Data;

public enum ConquestEventConditionType
{
    None = 0,
    TileFriendlyTerritory = 1,
    StepTileComplete = 2,
    StepBossDead = 3,
    StepOpen = 4,
    DeadUnitLeader = 5,
    TileUniqueId = 6,
    UnitOpen = 7,
    StepObjectComplete = 8,
}

/// <summary>What an event of a conquest map asks. What opens a step is asked by `ConquestCondition`.</summary>
[WireNamespace("Zorv.Conquest.ConquestTileMapEvent")]
public abstract class ConquestEventCondition
{
    /// <summary>
    /// The class alone decides the value, so it is left out of the JSON.
    /// </summary>
    [JsonIgnore] public abstract ConquestEventConditionType Type { get; }

    public abstract bool CheckCondition(ConquestCheck check);

    /// <summary>
    /// The copy is shallow, which is enough while the settings are plain numbers. A condition that
    /// held a list would share it with its copy.
    /// </summary>
    public ConquestEventCondition Clone() => (ConquestEventCondition)MemberwiseClone();
}

/// <summary>The tile is wholly the player's.</summary>
public sealed class ConquestConditionTileFriendlyTerritory : ConquestEventCondition
{
    public long TileUniqueId { get; set; }

    public override ConquestEventConditionType Type => ConquestEventConditionType.TileFriendlyTerritory;

    /// <summary>
    /// A tile without a record gives null and so false, and partly conquered land doesn't count
    /// either.
    /// </summary>
    public override bool CheckCondition(ConquestCheck check) => check.Map.TileUniqueIdMap.ContainsKey(TileUniqueId)
        && check.RecordOf(TileUniqueId)?.TileState == TileState.FullyConquested;
}

public sealed class ConquestConditionStepTileComplete : ConquestEventCondition
{
    public int Step { get; set; }

    public override ConquestEventConditionType Type => ConquestEventConditionType.StepTileComplete;

    /// <summary>
    /// States come from the player's records, not from the map's tiles. With three tiles that count
    /// and two fully conquered the answer is false. A step without such tiles answers true, as All
    /// does on an empty sequence.
    /// </summary>
    public override bool CheckCondition(ConquestCheck check) =>
        check.Map.conquestTileList.Where(tile => tile.Step == Step && tile.ConquestTileExcel.Playable
            && tile.ConquestTileExcel.TileType != ConquestTileType.Start)
            .All(tile => check.RecordOf(tile.TileUniqueId)?.TileState == TileState.FullyConquested);
}

public sealed class ConquestConditionStepBossDead : ConquestEventCondition
{
    public int Step { get; set; }

    public override ConquestEventConditionType Type => ConquestEventConditionType.StepBossDead;

    /// <summary>
    /// A trigger without a tile may ask about any step. With Step 3, a trigger on a tile of step 2
    /// fails before the records are looked at.
    /// </summary>
    public override bool CheckCondition(ConquestCheck check) => (check.Trigger.Tile == null || check.Trigger.Tile.Step == Step)
        && ConquestService.IsBossCleared(Step, check.Difficulty, check.Map, check.TileDBs);
}

public sealed class ConquestConditionStepOpen : ConquestEventCondition
{
    public int Step { get; set; }

    public override ConquestEventConditionType Type => ConquestEventConditionType.StepOpen;

    /// <summary>
    /// The highest open step covers those below it: with 3 open, steps 1 to 3 pass and 4 fails. A
    /// missing dictionary or difficulty answers false.
    /// </summary>
    public override bool CheckCondition(ConquestCheck check) =>
        check.DifficultyToStepDict?.TryGetValue(check.Difficulty, out var open) == true && open >= Step;
}

public sealed class ConquestConditionDeadUnitLeader : ConquestEventCondition
{
    public override ConquestEventConditionType Type => ConquestEventConditionType.DeadUnitLeader;

    /// <summary>
    /// A trigger without a unit compares null and answers false. An enemy of type Boss doesn't
    /// count here.
    /// </summary>
    public override bool CheckCondition(ConquestCheck check) =>
        check.Trigger.Unit?.ConquestUnitExcel.EnemyType == ConquestEnemyType.MiddleBoss;
}

public sealed class ConquestConditionTileUniqueId : ConquestEventCondition
{
    public long TileUniqueId { get; set; }

    public override ConquestEventConditionType Type => ConquestEventConditionType.TileUniqueId;

    public override bool CheckCondition(ConquestCheck check) => check.Trigger.Tile?.TileUniqueId == TileUniqueId;
}

/// <summary>All enemies before the one on that tile are beaten.</summary>
public sealed class ConquestConditionUnitOpen : ConquestEventCondition
{
    public long TileUniqueId { get; set; }

    public override ConquestEventConditionType Type => ConquestEventConditionType.UnitOpen;

    /// <summary>
    /// An id that isn't on the map answers false, without asking the service.
    /// </summary>
    public override bool CheckCondition(ConquestCheck check) => check.Map.TileUniqueIdMap.TryGetValue(TileUniqueId, out var tile)
        && ConquestService.CheckPrevGroupIdAllCleared(check.Map, check.Difficulty, check.TileDBs, tile, out _);
}

/// <summary>All boxes of a step are taken. The happening names the event.</summary>
public sealed class ConquestConditionStepObjectComplete : ConquestEventCondition
{
    public int Step { get; set; }

    public override ConquestEventConditionType Type => ConquestEventConditionType.StepObjectComplete;

    /// <summary>
    /// The trigger's text must parse as an event id, which together with the step finds the row
    /// with the number needed. Records count by the step of their tile, and those on unknown tiles
    /// are left out. If the row asks for 3, two taken boxes fail and three pass. Missing records
    /// count as none.
    /// </summary>
    public override bool CheckCondition(ConquestCheck check) =>
        long.TryParse(check.Trigger.Parameter, CultureInfo.InvariantCulture, out var eventId)
        && DataManager.Need<ConquestData>().TryGetConquestObjectExcelByMultiKey(eventId, ConquestObjectType.ParcelOneTimePerAccount, Step,
            out var row)
        && (check.ObjectDBs ?? []).Count(record => record is { ObjectType: ConquestEventObjectType.TreasureBox, IsAlive: false }
            && check.Map.TileUniqueIdMap.TryGetValue(record.TileUniqueId, out var tile) && tile.Step == Step) >= row.StepObjectCount;
}
