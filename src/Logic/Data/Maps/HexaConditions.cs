/*
 * Decides whether an event on a campaign map is due. `IsSatisfied` is the entry: it guards against
 * missing state, asks the subclass through `IsMet`, and remembers a success so that most
 * conditions hold only once. The subclasses read the turn, the phase, the units on a tile or the
 * enemies in the save, and change nothing. The two about dead enemies also look at the executed
 * events, because an enemy missing from the save may simply not have come yet.
 */
using Newtonsoft.Json;

namespace Zorv.Data;

public enum HexaConditionType
{
    None = 0,
    StartCampaign = 1,
    TurnBeginEnd = 2,
    UnitDead = 3,
    PlayerArrivedInTileFirstTime = 4,
    AnyEnemyDead = 5,
    EveryTurn = 6,
    EnemyArrivedInTileFirstTime = 7,
    SpecificEnemyArrivedInTileFirstTime = 8,
}

[WireNamespace("Zorv.Campaign.HexaTileMapEvent.HexaTileMapCondition")]
public abstract class HexaCondition
{
    public long ConditionId { get; set; }

    /// <summary>On this copy of the map; over a whole play the save remembers.</summary>
    public bool AlreadyTriggered { get; set; }

    [JsonIgnore] public abstract HexaConditionType Type { get; }

    /// <summary>
    /// True lets the condition hold again and again; `AlreadyTriggered` then stays false.
    /// </summary>
    [JsonIgnore] public virtual bool Resuable => false;

    /// <summary>
    /// Asking has an effect: a condition that holds once answers true, and the next call on the
    /// same copy answers false. Ask once per check and keep the result.
    /// </summary>
    public bool IsSatisfied(HexaTileMap? map, CampaignMainStageSaveDB? save)
    {
        if (map == null || save == null || (AlreadyTriggered && !Resuable))
            return false;
        var isMet = IsMet(map, save);
        AlreadyTriggered = isMet && !Resuable;
        return isMet;
    }

    /// <summary>
    /// Reached only through `IsSatisfied`, so map and save are never null here.
    /// </summary>
    protected abstract bool IsMet(HexaTileMap map, CampaignMainStageSaveDB save);

    /// <summary>
    /// The copy keeps `AlreadyTriggered`. A subclass with a list has to copy it itself, as
    /// `MemberwiseClone` would share it.
    /// </summary>
    public virtual HexaCondition Clone() => (HexaCondition)MemberwiseClone();
}

/// <summary>Before the first turn: what stands on the map from the beginning comes this way.</summary>
public sealed class HexaConditionStartCampaign : HexaCondition
{
    public override HexaConditionType Type => HexaConditionType.StartCampaign;

    protected override bool IsMet(HexaTileMap map, CampaignMainStageSaveDB save) => save.CampaignState == CampaignState.BeforeStart;
}

public sealed class HexaConditionTurn : HexaCondition
{
    /// <summary>0 for any.</summary>
    public int TurnNumber { get; set; }
    public CampaignState CampaignState { get; set; }

    public override HexaConditionType Type => HexaConditionType.TurnBeginEnd;

    protected override bool IsMet(HexaTileMap map, CampaignMainStageSaveDB save)
    {
        // The turn is compared first, so a phase that isn't allowed throws only once the turn
        // fits. With turn 3 and `EndEnemyPhase`, the answer is false all through turn 2 and true
        // in turn 3 during that phase alone.
        if (TurnNumber != 0 && TurnNumber != save.CurrentTurn)
            return false;
        // The range relies on the order of the members of `CampaignState`.
        return CampaignState is >= CampaignState.BeginPlayerPhase and <= CampaignState.EndEnemyPhase ? CampaignState == save.CampaignState
            : throw new NotImplementedException($"Not Acceptable campaignState {CampaignState}");
    }
}

public sealed class HexaConditionUnitDead : HexaCondition
{
    public List<long> UnitEntityIds { get; set; } = [];

    public override HexaConditionType Type => HexaConditionType.UnitDead;

    /// <summary>An enemy that never came isn't dead.</summary>
    protected override bool IsMet(HexaTileMap map, CampaignMainStageSaveDB save)
    {
        // With nobody named, the condition holds at once.
        if (UnitEntityIds.Count == 0)
            return true;
        // A single listed enemy still in the save settles it, before the events are searched.
        if (UnitEntityIds.Exists(id => save.FindHexaUnitFromEnemy(id) != null))
            return false;
        var executed = CampaignService.ExecutedEvents(map, save).ToHashSet();
        // For each id, the first event that spawns it must have been executed. An id that no event
        // spawns makes the whole condition false.
        return UnitEntityIds.TrueForAll(id => map.Events.Find(part =>
            part.HexaCommands.OfType<HexaCommandUnitSpawn>().Any(spawn => spawn.UnitEntityIds.Contains(id))) is HexaEvent spawned
            && executed.Contains(spawned));
    }

    public override HexaCondition Clone()
    {
        var copy = (HexaConditionUnitDead)base.Clone();
        copy.UnitEntityIds = [.. UnitEntityIds];
        return copy;
    }
}

public sealed class HexaConditionArriveTile : HexaCondition
{
    public HexLocation TileLocation { get; set; }

    public override HexaConditionType Type => HexaConditionType.PlayerArrivedInTileFirstTime;

    /// <summary>
    /// Looks at who stands on the tile when asked; an empty tile doesn't match the pattern.
    /// </summary>
    protected override bool IsMet(HexaTileMap map, CampaignMainStageSaveDB save) => save.FindHexaUnit(TileLocation) is { IsPlayer: true };
}

public sealed class HexaConditionAnyEnemyDead : HexaCondition
{
    public override HexaConditionType Type => HexaConditionType.AnyEnemyDead;

    /// <summary>
    /// True as soon as one enemy from an executed spawn is missing from the save. Before any spawn
    /// has run there are no ids, and the answer is false.
    /// </summary>
    protected override bool IsMet(HexaTileMap map, CampaignMainStageSaveDB save) => CampaignService.ExecutedEvents(map, save)
        .SelectMany(static part => part.HexaCommands.OfType<HexaCommandUnitSpawn>()).SelectMany(static spawn => spawn.UnitEntityIds)
        .Any(id => save.FindHexaUnitFromEnemy(id) == null);
}

public sealed class HexaConditionEveryTurn : HexaCondition
{
    public override HexaConditionType Type => HexaConditionType.EveryTurn;

    public override bool Resuable => true;

    /// <summary>
    /// Together with `Resuable` this holds at every check, not just once in a turn; how often that
    /// is depends on the caller.
    /// </summary>
    protected override bool IsMet(HexaTileMap map, CampaignMainStageSaveDB save) => true;
}

public sealed class HexaConditionAnyEnemyArriveTile : HexaCondition
{
    public HexLocation TileLocation { get; set; }

    public override HexaConditionType Type => HexaConditionType.EnemyArrivedInTileFirstTime;

    protected override bool IsMet(HexaTileMap map, CampaignMainStageSaveDB save) => save.FindHexaUnit(TileLocation) is { IsPlayer: false };
}

public sealed class HexaConditionSpecificEnemyArriveTile : HexaCondition
{
    public long EntityId { get; set; }
    public HexLocation TileLocation { get; set; }

    public override HexaConditionType Type => HexaConditionType.SpecificEnemyArrivedInTileFirstTime;

    /// <summary>
    /// On an empty tile the left side is null, which equals no id, not even 0.
    /// </summary>
    protected override bool IsMet(HexaTileMap map, CampaignMainStageSaveDB save) => save.FindHexaUnit(TileLocation)?.EntityId == EntityId;
}
