/*
 * Defines the commands that a conquest map event can carry and turns each into a
 * ConquestDisplayInfo. MakeConquestDisplayInfo is the way in: it creates the info, copies what all
 * commands share, and calls Fill, where the concrete class sets the display type and its own
 * values. Abstract classes in between cover commands that differ just in their display type, so
 * their subclasses supply Type and Shown. Some commands take their values from their own
 * properties, others from the trigger, and two of them need a trigger with a tile.
 */
using System.Globalization;
using Newtonsoft.Json;

namespace Zorv.Data;

/// <summary>
/// Each value except None is the Type of one sealed command below, so a new command needs a new
/// value here as well as its class.
/// </summary>
public enum ConquestCommandType
{
    None = 0,
    PropAnimation = 1,
    Operator = 2,
    TileConquer = 3,
    TileUpgrade = 4,
    BossOpen = 5,
    StepComplete = 6,
    MassErosion = 7,
    Erosion = 8,
    ErosionRemove = 9,
    StepOpen = 10,
    BossClear = 11,
    HideConquestUI = 12,
    ShowConquestUI = 13,
    HideHexaUI = 14,
    ShowHexaUI = 15,
    StepObjectComplete = 16,
    CameraSetting = 17,
    PropAnimationHold = 18,
    CheckTileErosion = 19,
    PlayMapEnterScenario = 20,
    UnexpectedEvent = 21,
}

/// <summary>One thing that an event shows.</summary>
[WireNamespace("Zorv.Conquest.ConquestTileMapEvent")]
public abstract class ConquestCommand
{
    /// <summary>
    /// Copied to the display info as it stands; nothing here sorts by it.
    /// </summary>
    public int DisplayOrder { get; set; }

    /// <summary>
    /// Fixed by the concrete class, so it is kept out of the JSON, where it would only repeat what
    /// the class already says.
    /// </summary>
    [JsonIgnore] public abstract ConquestCommandType Type { get; }

    /// <summary>
    /// A shallow copy of the concrete class. The properties of these commands are numbers, flags,
    /// enums and strings, so the copy can be changed without touching the source; a list added to a
    /// command would be shared between the two.
    /// </summary>
    public ConquestCommand Clone() => (ConquestCommand)MemberwiseClone();

    /// <summary>
    /// Makes a new info on every call and leaves the command unchanged, so one command can serve
    /// many triggers. What Fill does not set keeps the default of ConquestDisplayInfo.
    /// </summary>
    public ConquestDisplayInfo MakeConquestDisplayInfo(ConquestEventTrigger trigger)
    {
        var info = new ConquestDisplayInfo { TriggerType = trigger.Type, DisplayOrder = DisplayOrder };
        Fill(info, trigger);
        return info;
    }

    /// <summary>
    /// Has to set info.Type, which the caller leaves open. The trigger is passed for commands whose
    /// values are known only when the event happens.
    /// </summary>
    protected abstract void Fill(ConquestDisplayInfo info, ConquestEventTrigger trigger);
}

public sealed class ConquestCommandPropAnimation : ConquestCommand
{
    public int PropKey { get; set; }
    public string AnimationName { get; set; } = "";
    public bool BlockNextCommand { get; set; }

    public override ConquestCommandType Type => ConquestCommandType.PropAnimation;

    protected override void Fill(ConquestDisplayInfo info, ConquestEventTrigger trigger)
    {
        // Blocking is expressed by a display type of its own, since Parameter is already taken by
        // the name of the animation.
        info.Type = BlockNextCommand ? ConquestDisplayType.PropAnimationAndBlock : ConquestDisplayType.PropAnimation;
        info.EntityId = PropKey;
        info.Parameter = AnimationName;
    }
}

public sealed class ConquestCommandPropAnimationHold : ConquestCommand
{
    public int PropKey { get; set; }
    public string AnimationName { get; set; } = "";

    public override ConquestCommandType Type => ConquestCommandType.PropAnimationHold;

    protected override void Fill(ConquestDisplayInfo info, ConquestEventTrigger trigger)
    {
        // Has no blocking variant: the display type is the same for every hold command, and the
        // prop and animation are passed as in ConquestCommandPropAnimation.
        info.Type = ConquestDisplayType.PropAnimationHoldAndPlay;
        info.EntityId = PropKey;
        info.Parameter = AnimationName;
    }
}

public sealed class ConquestCommandOperator : ConquestCommand
{
    public string GroupId { get; set; } = "";

    public override ConquestCommandType Type => ConquestCommandType.Operator;

    protected override void Fill(ConquestDisplayInfo info, ConquestEventTrigger trigger)
    {
        info.Type = ConquestDisplayType.Operator;
        info.Parameter = GroupId;
    }
}

public sealed class ConquestCommandTileConquer : ConquestCommand
{
    public long TileUniqueId { get; set; }

    public override ConquestCommandType Type => ConquestCommandType.TileConquer;

    protected override void Fill(ConquestDisplayInfo info, ConquestEventTrigger trigger)
    {
        info.Type = ConquestDisplayType.TileConquered;
        // The tile is the one stored in the command, not the tile of the trigger, so an event on
        // one tile can show the conquest of another.
        info.TileUniqueId = TileUniqueId;
    }
}

public sealed class ConquestCommandTileUpgrade : ConquestCommand
{
    public long TileUniqueId { get; set; }

    public override ConquestCommandType Type => ConquestCommandType.TileUpgrade;

    protected override void Fill(ConquestDisplayInfo info, ConquestEventTrigger trigger)
    {
        info.Type = ConquestDisplayType.TileUpgraded;
        info.TileUniqueId = TileUniqueId;
    }
}

public sealed class ConquestCommandBossOpen : ConquestCommand
{
    public long EntityId { get; set; }

    public override ConquestCommandType Type => ConquestCommandType.BossOpen;

    protected override void Fill(ConquestDisplayInfo info, ConquestEventTrigger trigger)
    {
        info.Type = ConquestDisplayType.BossOpen;
        // The boss is given by the id stored in the command; the trigger is not asked.
        info.EntityId = EntityId;
    }
}

/// <summary>Tells a step.</summary>
public abstract class ConquestStepCommand : ConquestCommand
{
    public int Step { get; set; }

    /// <summary>
    /// The one thing that subclasses have to supply for the display; the step itself is handled by
    /// the shared Fill.
    /// </summary>
    [JsonIgnore] protected abstract ConquestDisplayType Shown { get; }

    protected override void Fill(ConquestDisplayInfo info, ConquestEventTrigger trigger)
    {
        info.Type = Shown;
        // The step travels as text because Parameter is a string: step 3 becomes "3". The
        // invariant culture keeps the text the same whatever the language settings of the device.
        info.Parameter = Step.ToString(CultureInfo.InvariantCulture);
    }
}

public sealed class ConquestCommandStepComplete : ConquestStepCommand
{
    public override ConquestCommandType Type => ConquestCommandType.StepComplete;

    protected override ConquestDisplayType Shown => ConquestDisplayType.StepComplete;
}

public sealed class ConquestCommandStepOpen : ConquestStepCommand
{
    public override ConquestCommandType Type => ConquestCommandType.StepOpen;

    protected override ConquestDisplayType Shown => ConquestDisplayType.StepOpen;
}

public sealed class ConquestCommandBossClear : ConquestStepCommand
{
    public override ConquestCommandType Type => ConquestCommandType.BossClear;

    protected override ConquestDisplayType Shown => ConquestDisplayType.BossClear;
}

public sealed class ConquestCommandStepObjectComplete : ConquestStepCommand
{
    public override ConquestCommandType Type => ConquestCommandType.StepObjectComplete;

    protected override ConquestDisplayType Shown => ConquestDisplayType.StepObjectComplete;
}

public sealed class ConquestCommandCameraSetting : ConquestStepCommand
{
    public long CameraSettingId { get; set; }

    public override ConquestCommandType Type => ConquestCommandType.CameraSetting;

    protected override ConquestDisplayType Shown => ConquestDisplayType.CameraSetting;

    /// <summary>
    /// Extends the shared Fill instead of replacing it, so both values arrive: Step 2 with
    /// CameraSettingId 15 gives Parameter "2" and EntityId 15. Without the base call the display
    /// type would be missing too.
    /// </summary>
    protected override void Fill(ConquestDisplayInfo info, ConquestEventTrigger trigger)
    {
        base.Fill(info, trigger);
        info.EntityId = CameraSettingId;
    }
}

/// <summary>Hands on what the happening says.</summary>
public abstract class ConquestToldCommand : ConquestCommand
{
    [JsonIgnore] protected abstract ConquestDisplayType Shown { get; }

    protected override void Fill(ConquestDisplayInfo info, ConquestEventTrigger trigger)
    {
        info.Type = Shown;
        // Passed on unread, so its form is a matter between whoever raises the trigger and whoever
        // shows the info. The command has no value of its own to fall back on.
        info.Parameter = trigger.Parameter;
    }
}

public sealed class ConquestCommandMassErosion : ConquestToldCommand
{
    public override ConquestCommandType Type => ConquestCommandType.MassErosion;

    protected override ConquestDisplayType Shown => ConquestDisplayType.MassErosion;
}

public sealed class ConquestCommandErosion : ConquestToldCommand
{
    public override ConquestCommandType Type => ConquestCommandType.Erosion;

    protected override ConquestDisplayType Shown => ConquestDisplayType.Erosion;
}

public sealed class ConquestCommandErosionRemove : ConquestToldCommand
{
    public override ConquestCommandType Type => ConquestCommandType.ErosionRemove;

    protected override ConquestDisplayType Shown => ConquestDisplayType.ErosionRemove;

    protected override void Fill(ConquestDisplayInfo info, ConquestEventTrigger trigger)
    {
        base.Fill(info, trigger);
        // Needs a trigger with a tile; without one this line throws a NullReferenceException.
        // Triggers that lead to this command must therefore set Tile.
        info.TileUniqueId = trigger.Tile!.TileUniqueId;
    }
}

/// <summary>
/// Commands that switch the conquest screen and say whether the next command has to wait.
/// </summary>
public abstract class ConquestScreenCommand : ConquestCommand
{
    public bool BlockNextCommand { get; set; }

    [JsonIgnore] protected abstract ConquestDisplayType Shown { get; }

    protected override void Fill(ConquestDisplayInfo info, ConquestEventTrigger trigger)
    {
        info.Type = Shown;
        // Gives "True" or "False" with a capital letter, so a reader has to compare accordingly or
        // use bool.Parse. Here blocking goes into Parameter, unlike the prop animation, which has
        // a second display type for it.
        info.Parameter = BlockNextCommand.ToString();
    }
}

public sealed class ConquestCommandHideConquestUI : ConquestScreenCommand
{
    public override ConquestCommandType Type => ConquestCommandType.HideConquestUI;

    protected override ConquestDisplayType Shown => ConquestDisplayType.HideConquestUI;
}

public sealed class ConquestCommandShowConquestUI : ConquestScreenCommand
{
    public override ConquestCommandType Type => ConquestCommandType.ShowConquestUI;

    protected override ConquestDisplayType Shown => ConquestDisplayType.ShowConquestUI;
}

public sealed class ConquestCommandHideHexaUI : ConquestCommand
{
    public override ConquestCommandType Type => ConquestCommandType.HideHexaUI;

    /// <summary>
    /// The display type is the whole message. There is no blocking flag here, unlike in the
    /// commands for the conquest UI.
    /// </summary>
    protected override void Fill(ConquestDisplayInfo info, ConquestEventTrigger trigger) => info.Type = ConquestDisplayType.HideHexaUI;
}

public sealed class ConquestCommandShowHexaUI : ConquestCommand
{
    public override ConquestCommandType Type => ConquestCommandType.ShowHexaUI;

    protected override void Fill(ConquestDisplayInfo info, ConquestEventTrigger trigger) => info.Type = ConquestDisplayType.ShowHexaUI;
}

public sealed class ConquestCommandCheckTileErosion : ConquestCommand
{
    public override ConquestCommandType Type => ConquestCommandType.CheckTileErosion;

    /// <summary>
    /// Passes neither tile nor parameter on, even if the trigger has them.
    /// </summary>
    protected override void Fill(ConquestDisplayInfo info, ConquestEventTrigger trigger) =>
        info.Type = ConquestDisplayType.CheckTileErosion;
}

public sealed class ConquestCommandPlayMapEnterScenario : ConquestCommand
{
    public int Step { get; set; }
    public StageDifficulty Difficulty { get; set; }

    public override ConquestCommandType Type => ConquestCommandType.PlayMapEnterScenario;

    protected override void Fill(ConquestDisplayInfo info, ConquestEventTrigger trigger)
    {
        info.Type = ConquestDisplayType.PlayMapEnterScenario;
        // Step goes into EntityId, not into Parameter as in ConquestStepCommand, because Parameter
        // holds the name of the difficulty. Step 2 on Normal gives EntityId 2 and Parameter
        // "Normal".
        info.EntityId = Step;
        info.Parameter = Difficulty.ToString();
    }
}

/// <summary>The happening names the enemy.</summary>
public sealed class ConquestCommandUnexpectedEvent : ConquestCommand
{
    public override ConquestCommandType Type => ConquestCommandType.UnexpectedEvent;

    protected override void Fill(ConquestDisplayInfo info, ConquestEventTrigger trigger)
    {
        info.Type = ConquestDisplayType.UnexpectedEvent;
        // The tile comes from the trigger and must be there, as for ConquestCommandErosionRemove.
        info.TileUniqueId = trigger.Tile!.TileUniqueId;
        // The parameter has to be a whole number in text form, so "1203" gives EntityId 1203.
        // Null, other text or a number beyond the range of int makes Parse throw, and no info is
        // returned. The text itself is not copied to Parameter.
        info.EntityId = int.Parse(trigger.Parameter!, CultureInfo.InvariantCulture);
    }
}
