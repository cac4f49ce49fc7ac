/*
 * Spawns the entities of a passive skill's timeline, each at its own frame. The first Update plans
 * targets, positions and directions for the whole timeline, and each Update then spawns the
 * entries due in that frame. Undo goes back over the targets to remove the skill's effects.
 */
namespace Zorv.Battles;

/// <summary>Carries out one trigger of a passive skill.</summary>
public sealed class PassiveSkillSpawner(EntityId id, BattleEntity executer, BattleEntity? forcedTarget, PassiveSkill skill)
    : PlanningSpawner(id, executer, skill.SkillId, skill.Slot, skill.TimelineDuration, 0, forcedTarget,
        forcedTarget?.Position2D ?? Vec2.Zero)
{
    /// <summary>The target that the trigger itself has chosen.</summary>
    public BattleEntity? ForcedTarget { get; } = forcedTarget;

    public PassiveSkill Skill => skill;

    public List<(int Frame, SkillEntityValue Value)> EntityTimeline => skill.EntityTimeline;

    public override void Init(Battle battle, Vec2 position, Vec2? direction = null) =>
        throw new NotSupportedException("A passive skill places its entities itself, when its first frame comes.");

    public override void Update(Battle battle)
    {
        // Planned before the loop, as entries of frame 0 are spawned in this same call.
        if (Elapsed == 0)
            Plan(battle);
        var frame = Elapsed;
        for (var i = 0; i < EntityTimeline.Count; i++)
            if (EntityTimeline[i].Frame == frame)
                SkillEntityFactory.SpawnSkillEntity(EntityTimeline[i].Value, battle, SkillId, this, SkillSlot, skill.Level, int.MaxValue,
                    frame, Executer, this);
        // Counted up before the test for the end, so the entries of the current frame have already
        // been spawned when OnExpired runs.
        Elapsed = unchecked(Elapsed + 1);
        if (IsExpired)
            OnExpired();
    }

    /// <summary>
    /// Three passes, one after the other: all targets, then all positions, then all directions. An
    /// entry of frame 30 is planned at frame 0 too. Entries with the same LogicName share a place
    /// in the position and direction tables, where the last one stays.
    /// </summary>
    private void Plan(Battle battle)
    {
        foreach (var (_, value) in EntityTimeline)
            AddTargetEntities(battle, value);
        skillEntityPositionTable.Clear();
        foreach (var (_, value) in EntityTimeline)
            skillEntityPositionTable[value.LogicName] =
                TransformCalculator.CalcAutoSpawnPosition(battle, Executer, value, GetSkillCommandSelectedTarget(),
                    GetSkillCommandSelectedPosition());
        skillEntityDirectionTable.Clear();
        foreach (var (_, value) in EntityTimeline)
            skillEntityDirectionTable[value.LogicName] = TransformCalculator.CalcAutoSpawnDirection(battle, Executer, value);
    }

    private void AddTargetEntities(Battle battle, SkillEntityValue value)
    {
        var targets = ResetTargets(value);
        // An entity searches by its own rule unless it uses the primary one and the skill leaves
        // the choice to the trigger. Then the forced target is the only one, and without it, or
        // with another target type, the list gets nothing. A search that finds nothing may return
        // null, which counts as empty.
        if (!value.UsePrimaryTargetingRule || skill.SkillTargetType == PassiveSkillTargetType.UseSkillEntityTargetingRule)
            targets.AddRange(Executer.EntityTargetFinder.FindTargets(battle,
                new TargetSearch(value.TargetCandidateRule, value.TargetSortRule)
                {
                    TargetPosition = Executer.Position2D,
                    Direction = Executer.Direction,
                    SkillSlot = SkillSlot,
                    CheckConfusion = true,
                }) ?? []);
        else if (ForcedTarget is not null && skill.SkillTargetType
            is PassiveSkillTargetType.UseTriggerSource or PassiveSkillTargetType.UseTriggerTarget
            or PassiveSkillTargetType.UseTriggerTargetExceptSelf)
            targets.Add(ForcedTarget);
    }

    /// <summary>Takes back what the skill has put on its targets; possible after the spawner's own end too.</summary>
    public void Undo()
    {
        // A target that is listed for two entities is asked twice, both times with the same
        // SkillId.
        foreach (var targets in skillEntityTargetTable.Values)
            foreach (var target in targets)
                target.RemoveLogicEffect(SkillId);
    }
}
