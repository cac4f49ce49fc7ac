/*
 * Ties the commands and conditions of a stage's script to components in the scene. Initialize sets
 * the command's VisualizeDelegate and stores the command; when the delegate is invoked, it runs
 * Visualize under Guard, and Visualize does nothing unless a class overrides it. Conditions get no
 * delegate: their visuals hold data, and a few also take a position from it. Many classes are
 * empty but still needed, since GroundVisualFactory finds a visual by the type name of its command
 * or condition with "Visual" added.
 */
namespace Zorv.Presentation;

/// <summary>
/// Shows one command of a stage's script. It is called within the battle's own step: what it does to the battle waits for the frame's end.
/// </summary>
public abstract class GroundCommandVisual : Behaviour
{
    /// <summary>
    /// Looked up anew on each read, so a visual never holds on to a task that has ended. IsAlive is
    /// asked first, so Instance isn't touched once the manager is gone.
    /// </summary>
    protected static ZorvBattleTask? Task => TaskManager.IsAlive ? TaskManager.Instance.GetTask<ZorvBattleTask>() : null;

    /// <summary>
    /// Null outside a battle scene. The type pattern tests the reference, and the comparison after
    /// it tests the object itself, so callers need just one null check.
    /// </summary>
    protected static BattleSceneHandler? Handler => Task?.Handler is BattleSceneHandler handler && handler != null ? handler : null;

    /// <summary>
    /// Null when the manager is gone or has no battle screen to give. Visuals therefore reach it
    /// with ?. and show nothing in that case.
    /// </summary>
    protected static UIBattle? Screen => UIManager.IsAlive ? UIManager.Instance.Get<UIBattle>() : null;

    /// <summary>
    /// Goes by way of the game camera and asks it for its GroundCamera, so the result is null when
    /// the manager, the camera or that component is missing.
    /// </summary>
    protected static GroundCamera? Camera =>
        UIManager.IsAlive && UIManager.Instance.GameCamera is Engine.Camera camera && camera != null ? camera.GetComponent<GroundCamera>()
        : null;

    public abstract GroundCommand GetCommand();

    public abstract void SetCommand(GroundCommand command);

    /// <summary>
    /// Empty instead of abstract, so a command with nothing to show can go through Initialize like
    /// the others.
    /// </summary>
    public virtual void Visualize(Battle battle)
    {
    }

    /// <summary>
    /// Call this, not SetCommand alone, for a command that is to be shown: SetCommand stores it but
    /// leaves the delegate unset. The delegate is assigned, not added, so a command has one visual
    /// at a time and a second Initialize would replace the first.
    /// </summary>
    public void Initialize(GroundCommand command)
    {
        // One that fails must not end the battle.
        command.VisualizeDelegate = battle =>
        {
            // The delegate belongs to the command and can outlive this component. A plain
            // reference to this can't be null here; the comparison is the engine's, which is how a
            // destroyed component is told apart.
            if (this != null)
                BattleActorComponent.Guard(battle, Visualize);
        };
        // Runs the most derived override, where some visuals also place their node or hook the
        // command's events.
        SetCommand(command);
    }

    /// <summary>The characters that the stage's script calls by this name.</summary>
    protected static IEnumerable<CharacterVisual> ActorsOf(string? commandId) =>
        Handler?.ActorComponent.FindAll(actor => actor.BattleEntity?.CommandIdList?.Contains(commandId!) == true) ?? [];
}

/// <summary>
/// Does the cast to the exact command type in one place, so that subclasses read the command's own
/// members through Command.
/// </summary>
public abstract class GroundCommandVisual<T> : GroundCommandVisual where T : GroundCommand
{
    /// <summary>
    /// Null until SetCommand has run, although the type doesn't say so. Visualize may rely on it,
    /// because Initialize stores the command before it returns.
    /// </summary>
    public T Command { get; private set; } = null!;

    public override GroundCommand GetCommand() => Command;

    /// <summary>
    /// Throws InvalidCastException for a command of another type. An override must call this first
    /// if it reads Command.
    /// </summary>
    public override void SetCommand(GroundCommand command) => Command = (T)command;
}

/// <summary>Holds one condition of a stage's script.</summary>
public abstract class GroundConditionVisual : Behaviour
{
    /// <summary>
    /// The untyped face of a condition visual, which lets the factory hand over a condition without
    /// knowing its type.
    /// </summary>
    public abstract GroundCondition GetCondition();

    public abstract void SetCondition(GroundCondition condition);
}

public abstract class GroundConditionVisual<T> : GroundConditionVisual where T : GroundCondition
{
    /// <summary>
    /// Null until SetCondition has run, as with the commands above.
    /// </summary>
    public T Condition { get; private set; } = null!;

    public override GroundCondition GetCondition() => Condition;

    public override void SetCondition(GroundCondition condition) => Condition = (T)condition;
}

// Nothing of these is seen.

public sealed class GroundCommandActivateAreaVisual : GroundCommandVisual<GroundCommandActivateArea>;
/// <summary>
/// The name is part of the contract: GroundCommandAddSkillCost is looked up as
/// "GroundCommandAddSkillCostVisual". Renaming either of the two still compiles, but the factory
/// then finds no visual and logs a warning.
/// </summary>
public sealed class GroundCommandAddSkillCostVisual : GroundCommandVisual<GroundCommandAddSkillCost>;
public sealed class GroundCommandBattleTimerVisual : GroundCommandVisual<GroundCommandBattleTimer>;
public sealed class GroundCommandChangeSkillCardVisual : GroundCommandVisual<GroundCommandChangeSkillCard>;
public sealed class GroundCommandCharacterDieVisual : GroundCommandVisual<GroundCommandCharacterDie>;
public sealed class GroundCommandCreateRandomNumberVisual : GroundCommandVisual<GroundCommandCreateRandomNumber>;
public sealed class GroundCommandCreateSyncUseSkillVisual : GroundCommandVisual<GroundCommandCreateSyncUseSkill>;
public sealed class GroundCommandDestroyObstacleVisual : GroundCommandVisual<GroundCommandDestroyObstacle>;
public sealed class GroundCommandEndBattleVisual : GroundCommandVisual<GroundCommandEndBattle>;
public sealed class GroundCommandForceIdleVisual : GroundCommandVisual<GroundCommandForceIdle>;
public sealed class GroundCommandForceMoveToFormationBeaconVisual : GroundCommandVisual<GroundCommandForceMoveToFormationBeacon>;
public sealed class GroundCommandForceMoveToGroundPointVisual : GroundCommandVisual<GroundCommandForceMoveToGroundPoint>;
/// <summary>
/// The command's own type name already ends in "Command", and the lookup only appends "Visual", so
/// both words have to stay.
/// </summary>
public sealed class GroundCommandResetForceMoveToFormationBeaconCommandVisual
    : GroundCommandVisual<GroundCommandResetForceMoveToFormationBeaconCommand>;
public sealed class GroundCommandSetStatusImmuneVisual : GroundCommandVisual<GroundCommandSetStatusImmune>;
public sealed class GroundCommandSetStatusVisual : GroundCommandVisual<GroundCommandSetStatus>;
public sealed class GroundCommandSetSyncUseSkillGroupVisual : GroundCommandVisual<GroundCommandSetSyncUseSkillGroup>;
public sealed class GroundCommandSetTimeScaleVisual : GroundCommandVisual<GroundCommandSetTimeScale>;
public sealed class GroundCommandSkipUntargetableCheckInMoveVisual : GroundCommandVisual<GroundCommandSkipUntargetableCheckInMove>;
public sealed class GroundCommandSpawnEntityVisual : GroundCommandVisual<GroundCommandSpawnEntity>;
public sealed class GroundCommandSpawnPlayerVisual : GroundCommandVisual<GroundCommandSpawnPlayer>;
public sealed class GroundCommandStartSectionVisual : GroundCommandVisual<GroundCommandStartSection>;
public sealed class GroundCommandTemporaryCanUseSkillAreaVisual : GroundCommandVisual<GroundCommandTemporaryCanUseSkillArea>;
public sealed class GroundCommandUseSkillVisual : GroundCommandVisual<GroundCommandUseSkill>;
public sealed class GroundCommandWaitSecondsVisual : GroundCommandVisual<GroundCommandWaitSeconds>;

/// <summary>
/// Conditions follow the same naming rule. The factory cuts "GroundCondition" from the node's name,
/// so this one appears in the tree as "AliveCharacterCountCheckBySpawnTemplateId".
/// </summary>
public sealed class GroundConditionAliveCharacterCountCheckBySpawnTemplateIdVisual
    : GroundConditionVisual<GroundConditionAliveCharacterCountCheckBySpawnTemplateId>;
public sealed class GroundConditionAliveCharacterCountCheckVisual : GroundConditionVisual<GroundConditionAliveCharacterCountCheck>;
public sealed class GroundConditionAllyCostCountVisual : GroundConditionVisual<GroundConditionAllyCostCount>;
public sealed class GroundConditionATGCheckVisual : GroundConditionVisual<GroundConditionATGCheck>;
public sealed class GroundConditionBattleStartedVisual : GroundConditionVisual<GroundConditionBattleStarted>;
public sealed class GroundConditionCharacterHPChangedVisual : GroundConditionVisual<GroundConditionCharacterHPChanged>;
public sealed class GroundConditionCharacterPhaseChangedVisual : GroundConditionVisual<GroundConditionCharacterPhaseChanged>;
public sealed class GroundConditionCharactersDeadVisual : GroundConditionVisual<GroundConditionCharactersDead>;
public sealed class GroundConditionCheckRandomNumberVisual : GroundConditionVisual<GroundConditionCheckRandomNumber>;
public sealed class GroundConditionClearAllWaveVisual : GroundConditionVisual<GroundConditionClearAllWave>;
public sealed class GroundConditionClearGradeFindGiftVisual : GroundConditionVisual<GroundConditionClearGradeFindGift>;
public sealed class GroundConditionEndFindGiftVisual : GroundConditionVisual<GroundConditionEndFindGift>;
public sealed class GroundConditionEndWaveVisual : GroundConditionVisual<GroundConditionEndWave>;
public sealed class GroundConditionLogicEffectVisual : GroundConditionVisual<GroundConditionLogicEffect>;
public sealed class GroundConditionObstacleDestroyedVisual : GroundConditionVisual<GroundConditionObstacleDestroyed>;
public sealed class GroundConditionSectionStartedVisual : GroundConditionVisual<GroundConditionSectionStarted>;
public sealed class GroundConditionStartWaveVisual : GroundConditionVisual<GroundConditionStartWave>;
public sealed class GroundConditionStatusCheckVisual : GroundConditionVisual<GroundConditionStatusCheck>;
public sealed class GroundConditionWaitForSecondsVisual : GroundConditionVisual<GroundConditionWaitForSeconds>;

/// <summary>Stands where the area is.</summary>
public sealed class GroundConditionAreaVisual : GroundConditionVisual<GroundConditionArea>
{
    public override void SetCondition(GroundCondition condition)
    {
        // Has to come first: it fills Condition, which the next line reads.
        base.SetCondition(condition);
        Transform.Position = Condition.Position;
    }
}

public sealed class GroundConditionAreaAlwaysCheckVisual : GroundConditionVisual<GroundConditionAreaAlwaysCheck>
{
    /// <summary>
    /// Repeats the override above because the two visuals have different type arguments and so
    /// share no base that knows a Position.
    /// </summary>
    public override void SetCondition(GroundCondition condition)
    {
        base.SetCondition(condition);
        Transform.Position = Condition.Position;
    }
}

public sealed class GroundCommandChangeGroundNodeTypeVisual : GroundCommandVisual<GroundCommandChangeGroundNodeType>
{
    public override void SetCommand(GroundCommand command)
    {
        base.SetCommand(command);
        Transform.Position = Command.Position;
        // Only a rectangle gives a direction to face. Without one the node keeps the rotation it
        // has.
        if (Command.Rect is GroundConditionAreaBase.RectData area)
            Transform.Face(area.Direction);
    }
}

// One line each.

public sealed class GroundCommandAddToCameraTargetVisual : GroundCommandVisual<GroundCommandAddToCameraTarget>
{
    /// <summary>
    /// A null list counts as an empty one, and without a ground camera nothing happens.
    /// </summary>
    public override void Visualize(Battle battle) => Camera?.IncludeTargets(Command.EntityCommandIds ?? []);
}

public sealed class GroundCommandRemoveFromCameraTargetVisual : GroundCommandVisual<GroundCommandRemoveFromCameraTarget>
{
    public override void Visualize(Battle battle) => Camera?.ExcludeTargets(Command.EntityCommandIds ?? []);
}

public sealed class GroundCommandPlayPropAnimationVisual : GroundCommandVisual<GroundCommandPlayPropAnimation>
{
    /// <summary>
    /// A prop that isn't found is skipped, and a missing animation name is passed on as an empty
    /// one.
    /// </summary>
    public override void Visualize(Battle battle) =>
        PropAnimationVisualManager.Instance.GetPoropAnimationVisual(Command.propKey)?.PlayAnimation(Command.animationName ?? "");
}

public sealed class GroundCommandResetPropAnimationVisual : GroundCommandVisual<GroundCommandResetPropAnimation>
{
    public override void Visualize(Battle battle) =>
        PropAnimationVisualManager.Instance.GetPoropAnimationVisual(Command.propKey)?.ResetAnimation(Command.animationName ?? "");
}

public sealed class GroundCommandSetActiveSkillCardColiderVisual : GroundCommandVisual<GroundCommandSetActiveSkillCardColider>
{
    public override void Visualize(Battle battle) => Screen?.SetSkillCardColliders(Command.Active);
}

public sealed class GroundCommandSetSkillDeckVisual : GroundCommandVisual<GroundCommandSetSkillDeck>
{
    public override void Visualize(Battle battle) => Screen?.InitSkillCard();
}

public sealed class GroundCommandSkipBattleResultVisual : GroundCommandVisual<GroundCommandSkipBattleResult>
{
    public override void Visualize(Battle battle)
    {
        // The pattern takes the handler once, so the check and the assignment see the same object.
        // The flag is only ever raised here, not lowered.
        if (Handler is BattleSceneHandler handler)
            handler.SkipToRewardInVictory = true;
    }
}

public sealed class GroundCommandTutorialVisual : GroundCommandVisual<GroundCommandTutorial>
{
    /// <summary>
    /// Passes the stage along with the character, so the tutorial task gets both; without such a
    /// task the command shows nothing.
    /// </summary>
    public override void Visualize(Battle battle) =>
        TaskManager.Instance.GetTask<TutorialTask>()?.BattleGroundCheckTutorial(Command.CharacterId, battle.StageId);
}
