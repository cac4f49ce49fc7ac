/*
 * Components that each hold one command or condition of a map's event. Two abstract bases give
 * access without the exact class, so that ConquestEventVisual can gather holders of every sort
 * from the objects below it; the generic classes under them keep the typed value, and the sealed
 * ones fix its class and add what a designer sets. On saving, the event calls Save on its holders
 * first and only then collects what they hold.
 */
namespace Zorv.Presentation;

/// <summary>
/// What a conquest's map shows of its own, laid out in a scene: an object for each event, with its conditions and commands below it. Maps are played
/// from their files; a designer that makes one in a scene keeps its events here.
/// </summary>
public abstract class ConquestCommandVisual : Behaviour
{
    /// <summary>
    /// Hands out the held object itself, which ConquestEventVisual relies on: it numbers commands
    /// by writing DisplayOrder into what it gets here. Null means empty, and the event passes over
    /// it.
    /// </summary>
    public abstract ConquestCommand? GetCommand();

    /// <summary>One of another class leaves it empty.</summary>
    public abstract void SetCommand(ConquestCommand? command);

    /// <summary>
    /// Does nothing unless overridden. It runs before the event reads GetCommand, so an override
    /// can still change the held command in time.
    /// </summary>
    public virtual void Save()
    {
    }

    /// <summary>
    /// Called after the event has taken its own name, trigger and flags back from its data.
    /// </summary>
    public virtual void Load()
    {
    }
}

/// <summary>
/// A separate base from that of the commands, so that a search for one kind below an event doesn't
/// find the other.
/// </summary>
public abstract class ConquestConditionVisual : Behaviour
{
    public abstract ConquestEventCondition? GetCondition();

    /// <summary>One of another class leaves it empty.</summary>
    public abstract void SetCondition(ConquestEventCondition? condition);

    public virtual void Save()
    {
    }

    public virtual void Load()
    {
    }
}

public abstract class ConquestCommandVisual<T> : ConquestCommandVisual where T : ConquestCommand, new()
{
    /// <summary>
    /// Starts with a fresh command, so a newly added holder already counts for its event; it
    /// becomes empty only through SetCommand.
    /// </summary>
    private T? held = new();

    public override ConquestCommand? GetCommand() => held;

    /// <summary>
    /// A command that isn't a T becomes null instead of throwing. A fitting one is kept by
    /// reference, so later changes to it show on both sides.
    /// </summary>
    public override void SetCommand(ConquestCommand? command) => held = command as T;
}

public abstract class ConquestConditionVisual<T> : ConquestConditionVisual where T : ConquestEventCondition, new()
{
    /// <summary>
    /// A condition holder that nobody has touched thus adds a condition to its event when that is
    /// saved.
    /// </summary>
    private T? held = new();

    public override ConquestEventCondition? GetCondition() => held;

    public override void SetCondition(ConquestEventCondition? condition) => held = condition as T;
}

public sealed class ConquestCommandBossClearVisual : ConquestCommandVisual<ConquestCommandBossClear>
{
    public int Step;
}

public sealed class ConquestCommandBossOpenVisual : ConquestCommandVisual<ConquestCommandBossOpen>
{
    public ConquestUnitVisual? Unit;
}

public sealed class ConquestCommandCameraSettingVisual : ConquestCommandVisual<ConquestCommandCameraSetting>
{
    public int Step;
    public long CameraSettingId;
}

public sealed class ConquestCommandHideConquestUIVisual : ConquestCommandVisual<ConquestCommandHideConquestUI>
{
    public bool BlockNextCommand;
}

/// <summary>
/// Has no settings, yet needs a class of its own, because the abstract generic base can't be put on
/// an object.
/// </summary>
public sealed class ConquestCommandHideHexaUIVisual : ConquestCommandVisual<ConquestCommandHideHexaUI>;

public sealed class ConquestCommandOperatorVisual : ConquestCommandVisual<ConquestCommandOperator>
{
    public string GroupId = "";
}

public sealed class ConquestCommandPlayMapEnterScenarioVisual : ConquestCommandVisual<ConquestCommandPlayMapEnterScenario>
{
    public int Step;
    public StageDifficulty Difficulty;
}

public sealed class ConquestCommandPropAnimationHoldVisual : ConquestCommandVisual<ConquestCommandPropAnimationHold>
{
    public int PropKey;
    public string AnimationName = "";
}

public sealed class ConquestCommandPropAnimationVisual : ConquestCommandVisual<ConquestCommandPropAnimation>
{
    public int PropKey;
    public string AnimationName = "";
    public bool BlockNextCommand;
}

public sealed class ConquestCommandShowConquestUIVisual : ConquestCommandVisual<ConquestCommandShowConquestUI>
{
    public bool BlockNextCommand;
}

public sealed class ConquestCommandShowHexaUIVisual : ConquestCommandVisual<ConquestCommandShowHexaUI>;

public sealed class ConquestCommandStepCompleteVisual : ConquestCommandVisual<ConquestCommandStepComplete>
{
    public int Step;
}

public sealed class ConquestCommandStepOpenVisual : ConquestCommandVisual<ConquestCommandStepOpen>
{
    public int Step;
}

public sealed class ConquestCommandTileConquerVisual : ConquestCommandVisual<ConquestCommandTileConquer>
{
    /// <summary>
    /// Points to the tile's component in the scene rather than to a number, and is null until one
    /// is chosen.
    /// </summary>
    public ConquestTileVisual? Tile;
}

public sealed class ConquestCommandTileUpgradeVisual : ConquestCommandVisual<ConquestCommandTileUpgrade>
{
    public ConquestTileVisual? Tile;
}

public sealed class ConquestConditionDeadUnitLeaderVisual : ConquestConditionVisual<ConquestConditionDeadUnitLeader>;

public sealed class ConquestConditionStepBossDeadVisual : ConquestConditionVisual<ConquestConditionStepBossDead>
{
    public int Step;
}

public sealed class ConquestConditionStepOpenVisual : ConquestConditionVisual<ConquestConditionStepOpen>
{
    public int Step;
}

public sealed class ConquestConditionStepTileCompleteVisual : ConquestConditionVisual<ConquestConditionStepTileComplete>
{
    public int Step;
}

public sealed class ConquestConditionTileFriendlyTerritoryVisual : ConquestConditionVisual<ConquestConditionTileFriendlyTerritory>
{
    public ConquestTileVisual? Tile;
}

public sealed class ConquestConditionTileUniqueIdVisual : ConquestConditionVisual<ConquestConditionTileUniqueId>
{
    public ConquestTileVisual? Tile;
}

public sealed class ConquestConditionUnitOpenVisual : ConquestConditionVisual<ConquestConditionUnitOpen>
{
    /// <summary>
    /// This condition about a unit is tied to a tile, unlike ConquestCommandBossOpenVisual, which
    /// points to the unit itself.
    /// </summary>
    public ConquestTileVisual? Tile;
}
