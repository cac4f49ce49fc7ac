/*
 * Runs a skill over its frames. Enter restores the turning rule from the definition and hands the
 * spawner its target, position and direction; each Update then asks the spawner what the current
 * frame brings, takes over targets it found if the user has none, and turns the user if told to.
 * When Duration is reached, BeforeFinished runs as a last step before the end, which
 * WeaponMountSkillAction uses to leave the weapon up. Interrupt goes past that step and instead
 * drops the target and command that belong to an EX or public skill.
 */
namespace Zorv.Battles;

/// <summary>Plays a skill's timeline: what it spawns in which frame, and which way its user turns.</summary>
public class TimelineSkillAction : NewSkillAction
{
    private readonly SpawnDirectionTypes invokerDirectionType;
    private readonly Vec2 invokerDirectionWorldPosition;

    public TimelineSkillAction(BattleEntity executer, BehaviorType behavior, SkillSlot slot, int level, TimelineSkillActionData definition)
        : base(executer, behavior, slot, definition)
    {
        RotateTurretOnly = definition.RotateTurretOnly;
        RotateInvokerDirectionEveryFrame = definition.RotateInvokerDirectionEveryFrame;
        invokerDirectionType = definition.InvokerDirection;
        invokerDirectionWorldPosition = definition.InvokerDirectionWorldPosition;
        // If several entries are tagged ActionEnd, the last in the list wins; without one,
        // Duration stays as the base set it.
        foreach (var entry in definition.EntityTimeline ?? [])
            if (entry.Tag == AbilityActivateTag.ActionEnd)
                Duration = entry.Frame;
        SkillEntitySpawner = new SkillEntitySpawner(executer, definition, slot, level);
    }

    /// <summary>For the presentation.</summary>
    public bool RotateTurretOnly { get; }
    public bool RotateInvokerDirectionEveryFrame { get; }
    public SkillEntitySpawner SkillEntitySpawner { get; }

    /// <summary>In force for the current use; what is spawned may change it.</summary>
    public SpawnDirectionTypes CurrentInvokerDirectionType { get; set; }
    public Vec2 CurrentInvokerDirectionWorldPosition { get; set; }

    public override void Enter(Battle battle)
    {
        base.Enter(battle);
        if (Executer is Character character)
            character.IsAttackEnterSkipByLastSkill = IsAttackEnterSkipByLastSkill;
        // What was spawned in the last use may have replaced both, so each use starts again from
        // the definition.
        CurrentInvokerDirectionType = invokerDirectionType;
        CurrentInvokerDirectionWorldPosition = invokerDirectionWorldPosition;
        LookAlong(battle, ExecuterDirectionType, ExecuterDirectionWorldPosition);
        SkillEntitySpawner.SetExtraCostUsed(Executer.GetExtraSkillCostUsed(SkillSlot));
        SkillEntitySpawner.SetInitialTargetPosition();
        SkillEntitySpawner.SetEntityTarget(battle, Range, Angle, MinRange, null, Executer.TargetPosition - Executer.Position2D);
        SkillEntitySpawner.SetSpawnPosition(battle);
        SkillEntitySpawner.SetSpawnDirection(battle);
        SkillEntitySpawner.SetSkillCommandSelectedTargetAndPosition(Executer.MainTarget, Executer.TargetPosition);
    }

    /// <summary>
    /// LookAt takes a point, not a direction, so the direction is added to the user's own position.
    /// </summary>
    private void LookAlong(Battle battle, SpawnDirectionTypes type, Vec2 worldPosition) =>
        Executer.LookAt(Executer.Position2D + TransformCalculator.GetSpawnDirection(battle, Executer, type, Executer.TargetPosition,
            Executer.Position2D, worldPosition));

    public override void Update(Battle battle)
    {
        StartOnce();
        UpdateRootMotion(battle);
        SpawnSkillEntity(battle, Elapsed);
        CountFrame();
        if (Elapsed < Duration)
            return;
        // Elapsed has moved on, so this is the end frame itself. With a Duration of 3 the updates
        // spawn 0, 1, then 2 and 3 together; without this call, an entry on frame 3 would be lost.
        SpawnSkillEntity(battle, Elapsed);
        BeforeFinished();
        OnFinished();
    }

    protected virtual void BeforeFinished()
    {
    }

    private void SpawnSkillEntity(Battle battle, int frame)
    {
        var range = HeroService.IsNormalAttackBehavior(BehaviorType) ? Executer.CurrentStat[StatType.WeaponRange] : Range;
        var result = SkillEntitySpawner.SpawnSkillEntity(battle, frame, range, Angle, MinRange);
        var container = Executer.TargetContainer;
        // A found target is taken over only where the user has no main target, so one already
        // chosen stays. Targets must be null or hold an entry, since the first is read by index.
        if (!result.UsesOwnRule && PrimaryTargetingType == TargetingType.Target && !container.HasMainTarget
            && result.Targets?[0] != container.MainTarget)
            container.SetTarget(container.BehaviorType, result.Targets, PrimaryCandidateRule);
        // An override turns the user at once, even if turning in every frame is off, and stays in
        // force until the next Enter.
        if (result.DirectionOverride != SpawnDirectionTypes.None)
        {
            CurrentInvokerDirectionType = result.DirectionOverride;
            CurrentInvokerDirectionWorldPosition = result.DirectionOverrideWorldPosition;
        }
        else if (!RotateInvokerDirectionEveryFrame)
            return;
        TurnExecuter(battle, result.Targets?[0] ?? container.MainTarget);
    }

    private void TurnExecuter(Battle battle, BattleEntity? target)
    {
        switch (CurrentInvokerDirectionType)
        {
            case SpawnDirectionTypes.None:
                break;
            case SpawnDirectionTypes.ToTarget or SpawnDirectionTypes.CasterToTarget:
                Executer.LookAt(target);
                break;
            case SpawnDirectionTypes.WorldPosition:
                LookAlong(battle, SpawnDirectionTypes.WorldPosition, CurrentInvokerDirectionWorldPosition);
                break;
            case SpawnDirectionTypes.TargetToCaster:
                // Two at the same spot give no direction, so the old one stays.
                if (target is not null && target.Position2D - Executer.Position2D is Vec2 way && !way.Equals(Vec2.Zero))
                    Executer.Direction = way;
                break;
            default:
                LookAlong(battle, CurrentInvokerDirectionType, Vec2.Zero);
                break;
        }
    }

    public override void Interrupt()
    {
        base.Interrupt();
        // Only an EX or public skill that still owns the target clears it; a target set for
        // another behavior is kept.
        if (Executer.TargetContainer.BehaviorType != BehaviorType
            || !(HeroService.IsExSkillUseBehavior(BehaviorType) || HeroService.IsPublicSkillUseBehavior(BehaviorType)))
            return;
        // A command waiting for a different skill stays.
        if (Executer is Character { CurrentSkillCommandInfo: SkillCommandInfo command } character
            && character.FindBehavior(command.SkillToUse) == BehaviorType)
            character.CurrentSkillCommandInfo = null;
        Executer.ClearTarget();
    }
}

/// <summary>Leaves the weapon raised.</summary>
public sealed class WeaponMountSkillAction(BattleEntity executer, BehaviorType behavior, SkillSlot slot, int level,
    TimelineSkillActionData definition)
    : TimelineSkillAction(executer, behavior, slot, level, definition)
{
    public bool IsWeaponMountAfterSkill { get; } = definition.IsWeaponMountAfterSkill;

    protected override void BeforeFinished()
    {
        // Reached only when the skill runs its full length. IdleAction lowers the weapon later.
        if (IsWeaponMountAfterSkill && Executer is Character character)
            character.IsWeaponMounted = true;
    }
}
