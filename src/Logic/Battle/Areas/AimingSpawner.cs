namespace Zorv.Battles;

/// <summary>
/// Decides for the entities of a timeline what they aim at, where they appear and which way they face: at its start, and again for
/// those that decide when they appear.
/// </summary>
public abstract class AimingSpawner : PlanningSpawner
{
    private readonly SkillEntityValue spawnerValue;
    private readonly SkillEntityValue[] entities;
    private readonly long ownerSkillRange;

    protected AimingSpawner(EntityId id, BattleEntity invoker, int skillId, SkillSlot skillSlot, int duration, int extraCostUsed,
        SkillEntityValue spawnerValue, IEnumerable<SkillEntityValue> entities, long range, BattleEntity? skillCommandSelectedTarget,
        Vec2 skillCommandSelectedPosition)
        : base(id, invoker, skillId, skillSlot, duration, extraCostUsed, skillCommandSelectedTarget, skillCommandSelectedPosition)
    {
        this.spawnerValue = spawnerValue;
        this.entities = [.. entities];
        ownerSkillRange = range;
    }

    /// <summary>None when the entities face as their own rules say.</summary>
    public Vec2? Direction { get; private set; }
    protected Vec2 Position { get; private set; }
    /// <summary>Shared by the entities that keep to the skill's own targets.</summary>
    protected IReadOnlyList<BattleEntity>? PrimaryTargets { get; private set; }

    protected virtual IReadOnlyList<BattleEntity>? FindInitialTargets() => Executer.CurrentTargets;

    /// <summary>The searches made here still go by the executer's own direction.</summary>
    public override void Init(Battle battle, Vec2 position, Vec2? direction = null)
    {
        Position = position + DrawOffset(battle, spawnerValue.PositionRandomOffsetRange);
        PrimaryTargets = FindInitialTargets();
        foreach (var value in entities)
            SetEntityTarget(battle, value);
        skillEntityPositionTable.Clear();
        foreach (var value in entities)
            skillEntityPositionTable[value.LogicName] = CalcPosition(battle, value, Position);
        skillEntityDirectionTable.Clear();
        foreach (var value in entities)
            skillEntityDirectionTable[value.LogicName] = direction ?? CalcDirection(battle, value);
        Elapsed = 0;
        Direction = direction;
    }

    /// <summary>From the entity that made the spawner; what the entities have been given at the start stays.</summary>
    public void SetPrimaryTargets(Battle battle, IReadOnlyList<BattleEntity>? primaryTargets) =>
        PrimaryTargets = spawnerValue.UsePrimaryTargetingRule ? primaryTargets : FindTargets(battle, spawnerValue);

    private static bool SearchesEntities(SkillEntityValue value) =>
        value.TargetCandidateRule.NeedSearchTarget && value.TargetCandidateRule.ApplyEntityType != TargetEntityType.None;

    private TargetSearch SearchFor(SkillEntityValue value) => new(value.TargetCandidateRule, value.TargetSortRule)
    {
        Direction = Direction ?? Executer.Direction,
        Range = ownerSkillRange,
        SkillSlot = SkillSlot,
        CheckConfusion = true,
    };

    private List<BattleEntity>? FindTargets(Battle battle, SkillEntityValue value) =>
        Executer.EntityTargetFinder.FindTargets(battle, SearchFor(value) with { TargetPosition = Position });

    private void SetEntityTarget(Battle battle, SkillEntityValue value)
    {
        if (!SearchesEntities(value))
            return;
        var targets = ResetTargets(value);
        if (value.UsePrimaryTargetingRule)
        {
            if (PrimaryTargets is not { Count: > 0 })
                PrimaryTargets = FindTargets(battle, value);
            targets.AddRange(PrimaryTargets ?? []);
        }
        else if (value.DecideTiming != TransformDecideTiming.EntitySpawn)
        {
            targets.AddRange(FindTargets(battle, value) ?? []);
        }
    }

    private Vec2 CalcPosition(Battle battle, SkillEntityValue value, Vec2 input) =>
        TransformCalculator.CalcAutoSpawnPosition(battle, Executer, value, input, GetSkillCommandSelectedTarget(),
            GetSkillCommandSelectedPosition());

    private Vec2 CalcDirection(Battle battle, SkillEntityValue value) =>
        TransformCalculator.CalcAutoSpawnDirection(battle, Executer, value, skillEntityPositionTable[value.LogicName], Position,
            value.SpawnWorldPosition);

    /// <summary>For an entity about to appear that decides then. The first target in line stays in the search.</summary>
    protected void DecideAtSpawn(Battle battle, SkillEntityValue value)
    {
        if (value.DecideTiming != TransformDecideTiming.EntitySpawn || !SearchesEntities(value))
            return;
        var search = SearchFor(value);
        if (value.UsePrimaryTargetingRule && FindTarget(value) is BattleEntity first)
            search = search with { MustInclude = first, KeepMustIncludeOutOfRange = value.EntitySpawnIncludeOutOfRangeInputTarget };
        var found = Executer.EntityTargetFinder.FindTargets(battle, search);
        var targets = ResetTargets(value);
        if (found is not { Count: > 0 })
            return;
        targets.AddRange(found);
        skillEntityPositionTable[value.LogicName] = CalcPosition(battle, value, found[0].Position2D);
        skillEntityDirectionTable[value.LogicName] = Direction ?? CalcDirection(battle, value);
    }

    /// <summary>Entities that face by their own rules look again when they appear.</summary>
    protected void FaceAtSpawn(Battle battle, SkillEntityValue value)
    {
        if (Direction is null)
            skillEntityDirectionTable[value.LogicName] = CalcDirection(battle, value);
    }
}
