/*
 * Turns a skill action's entity definitions into values when constructed, then keeps the targets,
 * position and direction of each in tables under its `LogicName`. The `SetEntityTarget`,
 * `SetSpawnPosition` and `SetSpawnDirection` methods fill these tables and have to run before the
 * spawn for entities that decide at skill start. `SpawnSkillEntity` picks the values due at a key,
 * searches again for those that decide at spawn, and calls the factory. The spawner hands itself
 * to the factory, so the `Find` methods can give the stored or freshly calculated results back.
 */
namespace Zorv.Battles;

/// <summary>What can put further skill entities on the ground: the skill itself, and entities that spawn others.</summary>
public interface IEntitySpawnable
{
    public int SkillId { get; }
    public SkillSlot SkillSlot { get; }
    public int ExtraCostUsed { get; }
    public BattleEntity Executer { get; }
    /// <summary>
    /// Null means that no target is known, which covers both an entity without a search and a
    /// search that found nothing.
    /// </summary>
    public BattleEntity? FindTarget(SkillEntityValue value);
    public List<BattleEntity>? FindTargets(SkillEntityValue value);
    /// <summary>
    /// `SkillEntitySpawner` answers `Vec2.NegativeInfinity` when no position has been decided, so
    /// compare with it before doing arithmetic on the result.
    /// </summary>
    public Vec2 FindSpawnPosition(Battle battle, SkillEntityValue value);
    public Vec2 FindSpawnDirection(Battle battle, SkillEntityValue value);
    public Vec2 GetInitialTargetPosition();
    public BattleEntity? GetSkillCommandSelectedTarget();
    public Vec2 GetSkillCommandSelectedPosition();
}

/// <summary>
/// Lets separate hits share one coupling object: whoever asks with the same frame and id must get
/// the same instance, or the hits would not know of each other.
/// </summary>
public interface IHitCheckCouplingProvider
{
    public HitCheckCoupling GetHitCheckCoupling(int frame, string couplingId);
}

/// <summary>Which way the executer turns when an entity comes, and what the entity found.</summary>
public readonly record struct SpawnResult(SpawnDirectionTypes DirectionOverride, List<BattleEntity>? Targets,
    Vec2 DirectionOverrideWorldPosition, bool UsesOwnRule);

/// <summary>
/// Decides what the entities of one skill use hit, where they appear and which way they face, and spawns them when their time comes.
/// </summary>
public sealed class SkillEntitySpawner : IEntitySpawnable, IHitCheckCouplingProvider
{
    /// <summary>
    /// A unit vector along x, given when no direction was stored, so the caller gets a usable
    /// direction instead of a zero vector.
    /// </summary>
    private static readonly Vec2 FallbackDirection = new(1, 0);

    /// <summary>
    /// The lists are cleared and refilled in place. An entity with no entry was never searched for;
    /// an empty list means the search is still to come or found nobody.
    /// </summary>
    private readonly Dictionary<string, List<BattleEntity>> skillEntityTargetTable = [];
    private readonly Dictionary<string, Vec2> skillEntityPositionTable = [];
    private readonly Dictionary<string, Vec2> skillEntityDirectionTable = [];
    /// <summary>
    /// Filled only by the timeline constructor. For normal attacks and follow-up entities a lookup
    /// gives the default pair.
    /// </summary>
    private readonly Dictionary<string, (SpawnDirectionTypes Type, Vec2 WorldPosition)> skillEntityDirectionOverrideTable = [];
    private readonly Dictionary<(int Frame, string Key), HitCheckCoupling> couplingTable = [];
    /// <summary>
    /// The zero vector stands for no override. Only the constructor for follow-up entities sets it.
    /// </summary>
    private readonly Vec2 overrideInputPosition;
    private readonly int skillLevel;
    /// <summary>
    /// The aim as last captured or set. It can differ from `Executer.TargetPosition`, which is read
    /// live wherever a placement is calculated.
    /// </summary>
    private Vec2 targetPosition;
    private BattleEntity? skillCommandSelectedTarget;
    private Vec2 skillCommandSelectedPosition;

    private SkillEntitySpawner(BattleEntity executer, int skillId, SkillSlot skillSlot, int skillLevel)
    {
        Executer = executer;
        SkillId = skillId;
        SkillSlot = skillSlot;
        this.skillLevel = skillLevel;
        targetPosition = executer.TargetPosition;
    }

    /// <summary>
    /// Keys are frames here. Entries at frames 0, 12 and 12 get the keys 0, 12 and 12 but the
    /// indexes 0, 1 and 2, so both entities of frame 12 spawn together and still keep separate
    /// table entries.
    /// </summary>
    public SkillEntitySpawner(BattleEntity executer, TimelineSkillActionData actionData, SkillSlot skillSlot, int skillLevel)
        : this(executer, actionData.SkillId, skillSlot, skillLevel)
    {
        DistributeType = actionData.DistributeType;
        var timeline = actionData.EntityTimeline ?? [];
        for (var position = 0; position < timeline.Count; position++)
            if (AddEntity(timeline[position], timeline[position].Frame, position, actionData) is SkillEntityValue value)
                skillEntityDirectionOverrideTable[value.LogicName] = (timeline[position].InvokerDirectionOverride,
                    timeline[position].InvokerDirectionOverrideWorldPosition);
    }

    /// <summary>
    /// The key is the shot's place in the list, not its frame, so the caller must pass 0, 1, 2 and
    /// so on to `SpawnSkillEntity`.
    /// </summary>
    public SkillEntitySpawner(BattleEntity executer, NormalAttackSkillActionData actionData, SkillSlot skillSlot, int skillLevel)
        : this(executer, actionData.SkillId, skillSlot, skillLevel)
    {
        DistributeType = actionData.DistributeType;
        var shots = actionData.ShotFrames ?? [];
        for (var position = 0; position < shots.Count; position++)
            AddEntity(shots[position], position, position, actionData);
    }

    /// <summary>For one entity that follows from another.</summary>
    public SkillEntitySpawner(BattleEntity executer, SkillEntityValue entityValue, SkillSlot skillSlot, int skillId, int skillLevel,
        int extraCostUsed, Vec2 overrideInputPosition, long damageDistributeRate) : this(executer, skillId, skillSlot, skillLevel)
    {
        ExtraCostUsed = extraCostUsed;
        this.overrideInputPosition = overrideInputPosition;
        // Takes a finished value instead of a definition, so this writes the rate into the
        // caller's own object.
        entityValue.SetDamageDistributeRate(damageDistributeRate);
        // The key is 0, so this entity spawns only when `SpawnSkillEntity` is called with 0.
        SkillEntityValues.Add((0, entityValue));
    }

    /// <summary>
    /// An entry without an entity adds nothing but still uses up its position: if the middle one of
    /// three is empty, the others keep the indexes 0 and 2.
    /// </summary>
    private SkillEntityValue? AddEntity(SkillEntityTimelineData entry, int key, int position, NewSkillActionData action)
    {
        if (entry.Entity == null)
            return null;
        var primary = new TargetCandidateRule(action.EssentialCandidateRule, action.OptionalCandidateRule);
        var value = entry.Entity.ToSkillEntityValue(skillLevel, position, primary, action.TargetSortRule);
        // Has to follow the conversion, because the overridden setter walks the nested values that
        // the value's constructor has just built.
        value.SetDamageDistributeRate(entry.DamageDistributeRate);
        SkillEntityValues.Add((key, value));
        return value;
    }

    public int SkillId { get; }
    public SkillSlot SkillSlot { get; }
    public int ExtraCostUsed { get; private set; }
    public BattleEntity Executer { get; }
    public SkillToTargetDistributeType DistributeType { get; }

    /// <summary>The key is a frame of the timeline, a shot's number, or 0.</summary>
    public List<(int Key, SkillEntityValue Value)> SkillEntityValues { get; } = [];

    /// <summary>
    /// One coordinate other than zero is enough, so (0, 3) counts as an input position and (0, 0)
    /// does not.
    /// </summary>
    private bool HasInputPosition => overrideInputPosition.X != 0 || overrideInputPosition.Y != 0;

    /// <summary>
    /// Points from the executer to the aim and is not normalised: an executer at (2, 1) aiming at
    /// (5, 5) gives (3, 4).
    /// </summary>
    private Vec2 AimDirection => (HasInputPosition ? overrideInputPosition : targetPosition) - Executer.Position2D;

    /// <summary>
    /// Call this before placements are calculated, since both parts go into each position
    /// calculation. Positions stored earlier are not updated.
    /// </summary>
    public void SetSkillCommandSelectedTargetAndPosition(BattleEntity? target, Vec2 position) =>
        (skillCommandSelectedTarget, skillCommandSelectedPosition) = (target, position);

    public void SetExtraCostUsed(int extraCostUsed) => ExtraCostUsed = extraCostUsed;

    /// <summary>
    /// Captures the executer's present aim again; without this call the aim stays as it was at
    /// construction or at the last set.
    /// </summary>
    public void SetInitialTargetPosition() => targetPosition = Executer.TargetPosition;

    public void SetInitialTargetPosition(Vec2 position) => targetPosition = position;

    public Vec2 GetInitialTargetPosition() => targetPosition;

    public BattleEntity? GetSkillCommandSelectedTarget() => skillCommandSelectedTarget;

    public Vec2 GetSkillCommandSelectedPosition() => skillCommandSelectedPosition;

    /// <summary>
    /// Clears the existing list instead of replacing it, so a list handed out earlier through
    /// `FindTargets` or a `SpawnResult` changes along with it. Anyone who needs the old targets
    /// must copy them first.
    /// </summary>
    private List<BattleEntity> ResetTargets(SkillEntityValue value)
    {
        if (skillEntityTargetTable.TryGetValue(value.LogicName, out var targets))
            targets.Clear();
        else
            skillEntityTargetTable[value.LogicName] = targets = [];
        return targets;
    }

    /// <summary>
    /// Both conditions must hold. An entity that fails gets no list from the searching methods, so
    /// `FindTargets` gives null for it unless a list was stored another way.
    /// </summary>
    private static bool SearchesEntities(SkillEntityValue value) =>
        value.TargetCandidateRule.NeedSearchTarget && value.TargetCandidateRule.ApplyEntityType != TargetEntityType.None;

    /// <summary>
    /// Takes the rules from the value, where the choice between the entity's own and the skill's is
    /// already made; callers add only what differs, such as a position or a target to include.
    /// </summary>
    private TargetSearch SearchFor(SkillEntityValue value, long range, long angle, long minRange, Vec2 direction) =>
        new(value.TargetCandidateRule, value.TargetSortRule)
        {
            Range = range,
            Angle = angle,
            MinRange = minRange,
            Direction = direction,
            SkillSlot = SkillSlot,
            CheckConfusion = true,
        };

    /// <summary>At the start of the skill. The first search for a direction serves the entities after it as well.</summary>
    public void SetEntityTarget(Battle battle, long range, long angle, long minRange, Vec2? targetPosition = null,
        Vec2? targetDirection = null)
    {
        // Starts with the targets the executer already has, so entities under the primary rule
        // search only if there are none.
        var current = Executer.CurrentTargets;
        // Counts the entities served so far, for handing out targets in turn. Entities skipped by
        // the two `continue` lines do not advance it; entities with their own rule do.
        var n = 0;
        foreach (var (_, value) in SkillEntityValues)
        {
            if (!SearchesEntities(value))
                continue;
            var targets = ResetTargets(value);
            // Leaves an empty list behind, because the whole search happens at spawn. Under the
            // primary rule an entity still gets targets now, since the first of them is carried
            // into the later search.
            if (value.DecideTiming == TransformDecideTiming.EntitySpawn && !value.UsePrimaryTargetingRule)
                continue;
            // A given direction wins, then one towards the given position, then the aim.
            // `targetPosition` is the parameter here and hides the field, which is used only
            // through `AimDirection`.
            targetDirection ??= targetPosition is Vec2 position ? position - Executer.Position2D : AimDirection;
            var search = SearchFor(value, range, angle, minRange, targetDirection.Value) with { TargetPosition = targetPosition };
            if (!value.UsePrimaryTargetingRule)
            {
                // The result goes into this entity's list alone and leaves `current` untouched, so
                // it does not affect what the primary-rule entities share.
                targets.AddRange(Executer.EntityTargetFinder.FindTargets(battle, search) ?? []);
            }
            else
            {
                // A result is kept in `current` for the entities after this one. If nothing is
                // found, the next of them searches again with its own value's limits.
                if (current is not { Count: > 0 })
                    current = Executer.EntityTargetFinder.FindTargets(battle, search);
                if (current is { Count: > 0 })
                    switch (DistributeType)
                    {
                        // Goes round the targets: with two targets, three primary-rule entities in
                        // a row from the start get the first, the second and the first again.
                        case SkillToTargetDistributeType.EachToEachTarget: targets.Add(current[n % current.Count]); break;
                        case SkillToTargetDistributeType.AllToOneTarget: targets.Add(current[0]); break;
                        default: targets.AddRange(current); break;
                    }
            }
            // A negative `MaxCount` means no limit, and 0 empties the list. With five targets and
            // a limit of 3, `RemoveRange(3, 2)` keeps the first three, so the order of the list
            // decides who stays.
            if (value.TargetCandidateRule.MaxCount >= 0 && targets.Count > value.TargetCandidateRule.MaxCount)
                targets.RemoveRange(value.TargetCandidateRule.MaxCount, targets.Count - value.TargetCandidateRule.MaxCount);
            n++;
        }
    }

    /// <summary>Gives every entity the same targets. Null when one of them searches none: then nothing is to be spawned.</summary>
    public List<(int Key, SkillEntityValue Value)>? SetEntityTarget(Battle battle, List<BattleEntity>? targets)
    {
        // Entities before the one that causes the null answer have already had their lists
        // replaced, so after null the tables must not be taken as unchanged.
        foreach (var (_, value) in SkillEntityValues)
        {
            if (value.TargetCandidateRule.ApplyEntityType == TargetEntityType.None)
                return null;
            var own = ResetTargets(value);
            // With no targets given, the lists are still emptied, but positions and directions
            // stay as they were.
            if (targets == null)
                continue;
            // Copies into the entity's own list, so later clearing does not touch the caller's.
            // Neither `MaxCount` nor `DistributeType` is applied on this path.
            own.AddRange(targets);
            StorePlacement(battle, value);
        }
        return SkillEntityValues;
    }

    private void StorePlacement(Battle battle, SkillEntityValue value)
    {
        skillEntityPositionTable[value.LogicName] = CalcPosition(battle, value);
        skillEntityDirectionTable[value.LogicName] = TransformCalculator.CalcAutoSpawnDirection(battle, Executer, value);
    }

    /// <summary>
    /// Prefers the override position of a follow-up entity to the executer's live target position.
    /// `SetSpawnPosition` uses the other overload to pass its own input.
    /// </summary>
    private Vec2 CalcPosition(Battle battle, SkillEntityValue value) =>
        CalcPosition(battle, value, HasInputPosition ? overrideInputPosition : Executer.TargetPosition);

    private Vec2 CalcPosition(Battle battle, SkillEntityValue value, Vec2 inputPosition) =>
        TransformCalculator.CalcAutoSpawnPosition(battle, Executer, value, inputPosition, skillCommandSelectedTarget,
            skillCommandSelectedPosition);

    /// <summary>The first target in line stays in the search.</summary>
    private void DecideTargetsAtSpawn(Battle battle, SkillEntityValue value, long range, long angle, long minRange)
    {
        if (!SearchesEntities(value))
            return;
        // Read before `ResetTargets`, which clears this same list: the first target has to be in
        // the search before it is wiped. Entities with their own rule pass no such target.
        var targets = skillEntityTargetTable.GetValueOrDefault(value.LogicName);
        var search = SearchFor(value, range, angle, minRange, AimDirection);
        if (value.UsePrimaryTargetingRule && targets is { Count: > 0 })
            search = search with { MustInclude = targets[0], KeepMustIncludeOutOfRange = value.EntitySpawnIncludeOutOfRangeInputTarget };
        var found = Executer.EntityTargetFinder.FindTargets(battle, search);
        targets = ResetTargets(value);
        // Null leaves the entity with an empty list, while a position and direction stored earlier
        // remain.
        if (found == null)
            return;
        targets.AddRange(found);
        StorePlacement(battle, value);
    }

    public void SetSpawnPosition(Battle battle, Vec2? inputPosition = null)
    {
        // Drops all earlier positions, including those stored while targets were being set, so the
        // order of these calls decides which result lasts.
        skillEntityPositionTable.Clear();
        foreach (var (_, value) in SkillEntityValues)
            skillEntityPositionTable[value.LogicName] = CalcPosition(battle, value, inputPosition ?? Executer.TargetPosition);
    }

    public void SetSpawnDirection(Battle battle)
    {
        skillEntityDirectionTable.Clear();
        foreach (var (_, value) in SkillEntityValues)
            skillEntityDirectionTable[value.LogicName] = TransformCalculator.CalcAutoSpawnDirection(battle, Executer, value);
    }

    /// <summary>
    /// For a caller that knows both points. The other overload leaves it to the calculator to
    /// derive the direction from the executer and the value.
    /// </summary>
    public void SetSpawnDirection(Battle battle, Vec2 inputPosition, Vec2 startPosition)
    {
        skillEntityDirectionTable.Clear();
        foreach (var (_, value) in SkillEntityValues)
            skillEntityDirectionTable[value.LogicName] =
                TransformCalculator.GetSpawnDirection(battle, Executer, value.SpawnDirectionType, inputPosition, startPosition,
                    value.SpawnWorldPosition);
    }

    public List<BattleEntity>? FindTargets(SkillEntityValue value) => skillEntityTargetTable.GetValueOrDefault(value.LogicName);

    public BattleEntity? FindTarget(SkillEntityValue value) => FindTarget(value.LogicName);

    /// <summary>
    /// Treats a missing list and an empty one alike and gives null for both.
    /// </summary>
    public BattleEntity? FindTarget(string logicName) =>
        skillEntityTargetTable.TryGetValue(logicName, out var targets) && targets.Count > 0 ? targets[0] : null;

    public Vec2 FindSpawnPosition(Battle battle, SkillEntityValue value)
    {
        // Calculated anew on each call, so the position follows the executer's aim until the
        // spawn. `Vec2.NegativeInfinity` marks an executer without a target position; then the
        // stored position is used.
        if (value.DecideTiming == TransformDecideTiming.EntitySpawn && !Executer.TargetPosition.Equals(Vec2.NegativeInfinity))
            return CalcPosition(battle, value);
        return skillEntityPositionTable.TryGetValue(value.LogicName, out var position) ? position : Vec2.NegativeInfinity;
    }

    public Vec2 FindSpawnDirection(Battle battle, SkillEntityValue value)
    {
        // Needs both a target position and a target direction; if either is unset, the stored
        // direction serves, unless the type is one of those listed below.
        var isDecidedNow = value.DecideTiming == TransformDecideTiming.EntitySpawn
            && !Executer.TargetPosition.Equals(Vec2.NegativeInfinity) && !Executer.TargetDirection.Equals(Vec2.NegativeInfinity);
        // These types are calculated on each call whatever the timing: an `Invoker` entity decided
        // at skill start still takes its direction at the moment of asking. Other types use the
        // table, then the fallback.
        if (isDecidedNow || value.SpawnDirectionType is SpawnDirectionTypes.Invoker or SpawnDirectionTypes.AllyToEnemy
            or SpawnDirectionTypes.EnemyToAlly
            or SpawnDirectionTypes.AliveAllyCenter or SpawnDirectionTypes.AliveEnemyCenter or SpawnDirectionTypes.WorldPosition)
            return TransformCalculator.CalcAutoSpawnDirection(battle, Executer, value);
        return skillEntityDirectionTable.GetValueOrDefault(value.LogicName, FallbackDirection);
    }

    /// <summary>Spawns what is due at the key. The answer reflects the last of them.</summary>
    public SpawnResult SpawnSkillEntity(Battle battle, int key, long range, long angle, long minRange)
    {
        // Stays at its default when nothing is due: no targets, the default direction type and
        // `UsesOwnRule` false.
        var result = default(SpawnResult);
        for (var i = 0; i < SkillEntityValues.Count; i++)
        {
            var (due, value) = SkillEntityValues[i];
            if (due != key)
                continue;
            // Must come before the factory call, which receives this spawner and could otherwise
            // read the old targets.
            if (value.DecideTiming == TransformDecideTiming.EntitySpawn)
                DecideTargetsAtSpawn(battle, value, range, angle, minRange);
            SkillEntityFactory.SpawnSkillEntity(value, battle, SkillId, this, SkillSlot, skillLevel, int.MaxValue, key, Executer, this);
            var (type, worldPosition) = skillEntityDirectionOverrideTable.GetValueOrDefault(value.LogicName);
            // An empty list is turned into null, so callers need only one test. Otherwise this is
            // the list from the table itself, which the next `ResetTargets` for the entity clears.
            result = new SpawnResult(type, FindTargets(value) is { Count: > 0 } targets ? targets : null, worldPosition,
                !value.UsePrimaryTargetingRule);
        }
        return result;
    }

    /// <summary>
    /// Creates the coupling at the first request and keeps it for the life of the spawner: frame 12
    /// with the same id gives the same object twice, frame 13 a new one.
    /// </summary>
    public HitCheckCoupling GetHitCheckCoupling(int frame, string couplingId)
    {
        if (!couplingTable.TryGetValue((frame, couplingId), out var coupling))
            couplingTable[(frame, couplingId)] = coupling = new HitCheckCoupling();
        return coupling;
    }
}
