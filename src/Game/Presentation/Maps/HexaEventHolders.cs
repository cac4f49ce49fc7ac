/*
 * Scene components that each hold one HexaCommand or HexaCondition, so that a map's events can
 * hang on objects in a scene. The two abstract bases let a caller read or replace what is held
 * without knowing its class, and the generic layer beneath them does the storing for a fixed class
 * T. The sealed classes choose T, and some add settings or references to the tiles, units and
 * strategies of the scene. HexaEventVisual stands apart from these and carries a whole HexaEvent.
 */
namespace Zorv.Presentation;

/// <summary>
/// What happens on a map, laid out on its tiles and units in a scene. Maps are played from their files; a designer that makes one in a scene keeps
/// its events here.
/// </summary>
public abstract class HexaCommandVisual : Behaviour
{
    public abstract HexaCommand? GetCommand();

    /// <summary>One of another class leaves it empty.</summary>
    public abstract void SetCommand(HexaCommand? command);
}

public abstract class HexaConditionVisual : Behaviour
{
    public abstract HexaCondition? GetCondition();

    /// <summary>One of another class leaves it empty.</summary>
    public abstract void SetCondition(HexaCondition? condition);
}

public abstract class HexaCommandVisual<T> : HexaCommandVisual where T : HexaCommand, new()
{
    /// <summary>
    /// Starts as a fresh T, so GetCommand gives a command even when SetCommand was never called; it
    /// is null only after a set that did not fit.
    /// </summary>
    private T? held = new();

    public override HexaCommand? GetCommand() => held;

    /// <summary>
    /// The cast gives null for null and for a class that is not T, and throws nothing. A fitting
    /// command is kept by reference, so the caller and this component share one object.
    /// </summary>
    public override void SetCommand(HexaCommand? command) => held = command as T;
}

public abstract class HexaConditionVisual<T> : HexaConditionVisual where T : HexaCondition, new()
{
    private T? held = new();

    public override HexaCondition? GetCondition() => held;

    /// <summary>
    /// Works as for commands: a condition that is not a T empties the holder, and the earlier one
    /// is not kept.
    /// </summary>
    public override void SetCondition(HexaCondition? condition) => held = condition as T;
}

public sealed class HexaEventVisual : Behaviour
{
    public HexaEvent hexaEvent = new();
}

public sealed class HexaCommandEndBattleVisual : HexaCommandVisual<HexaCommandEndBattle>
{
    public CampaignEndBattle EndBattleType;
}

public sealed class HexaCommandPlayScenarioVisual : HexaCommandVisual<HexaCommandPlayScenario>
{
    public List<long> ScenarioList = [];
}

public sealed class HexaCommandStrategyHideVisual : HexaCommandVisual<HexaCommandStrategyHide>
{
    public List<StrategyVisual> Strategies = [];
}

public sealed class HexaCommandStrategySpawnVisual : HexaCommandVisual<HexaCommandStrategySpawn>
{
    public List<StrategyVisual> Strategies = [];
}

public sealed class HexaCommandTileHideVisual : HexaCommandVisual<HexaCommandTileHide>
{
    public List<HexaTileVisual> Tiles = [];
}

public sealed class HexaCommandTileSpawnVisual : HexaCommandVisual<HexaCommandTileSpawn>
{
    public List<HexaTileVisual> Tiles = [];
}

public sealed class HexaCommandUnitDieVisual : HexaCommandVisual<HexaCommandUnitDie>
{
    public List<HexaUnitVisual> Units = [];
}

public sealed class HexaCommandUnitMoveVisual : HexaCommandVisual<HexaCommandUnitMove>
{
    /// <summary>
    /// Both are null until assigned, so a reader has to check each of them.
    /// </summary>
    public HexaUnitVisual? Unit;
    public HexaTileVisual? Tile;
}

public sealed class HexaCommandUnitSpawnVisual : HexaCommandVisual<HexaCommandUnitSpawn>
{
    public List<HexaUnitVisual> Units = [];
}

public sealed class HexaCommandWaitTurnVisual : HexaCommandVisual<HexaCommandWaitTurn>
{
    public int Turn;
}

public sealed class HexaConditionAnyEnemyArriveTileVisual : HexaConditionVisual<HexaConditionAnyEnemyArriveTile>
{
    public HexaTileVisual? Tile;
}

/// <summary>
/// Needs no settings; naming T is enough for the base to create and hold the condition.
/// </summary>
public sealed class HexaConditionAnyEnemyDeadVisual : HexaConditionVisual<HexaConditionAnyEnemyDead>;

public sealed class HexaConditionArriveTileVisual : HexaConditionVisual<HexaConditionArriveTile>
{
    public HexaTileVisual? Tile;
}

public sealed class HexaConditionEveryTurnVisual : HexaConditionVisual<HexaConditionEveryTurn>;

public sealed class HexaConditionSpecificEnemyArriveTileVisual : HexaConditionVisual<HexaConditionSpecificEnemyArriveTile>
{
    /// <summary>
    /// Two separate references, either of which may be null: the tile to be reached and the unit
    /// that has to reach it.
    /// </summary>
    public HexaTileVisual? Tile;
    public HexaUnitVisual? Unit;
}

public sealed class HexaConditionStartCampaignVisual : HexaConditionVisual<HexaConditionStartCampaign>;

public sealed class HexaConditionTurnVisual : HexaConditionVisual<HexaConditionTurn>
{
    public int Turn;
    public CampaignState State;
}

public sealed class HexaConditionUnitDeadVisual : HexaConditionVisual<HexaConditionUnitDead>
{
    public List<HexaUnitVisual> Units = [];
}
