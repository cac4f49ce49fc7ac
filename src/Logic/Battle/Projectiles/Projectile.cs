/*
 * Holds the state and the building blocks of a flying skill entity, which a subclass puts together
 * in its Update. InitTransform has to make the body first; then the steps are the move, the search
 * for touched entities, ProcessHit and ProcessSplash. They share Elapsed, IsHit, HitHeroes and
 * HitOccurredFrame, but only ProcessSplash changes any of these here, so the subclass must count
 * its frames and record its hits. For what it spawns after a hit, the projectile acts as the
 * spawner and passes questions on to its own.
 */
namespace Zorv.Battles;

/// <summary>
/// Flies over the ground and hits what it touches. It waits its delay, moves and hits once a frame, and sets off what follows its hits.
/// </summary>
public abstract class Projectile : Entity, IEntitySpawnable, IEntityBody, IEquatable<Projectile>
{
    private readonly IEntitySpawnable? spawnable;
    /// <summary>
    /// Asked for once, at construction, and handed to the spawners that follow a hit, so those
    /// start from the targets of the launch.
    /// </summary>
    private readonly List<BattleEntity>? primaryTargets;
    private readonly long ownerSkillRange;
    /// <summary>
    /// Counts moves, apart from Elapsed, which also runs while the fire delay holds the projectile
    /// back.
    /// </summary>
    private int moveByFrameElapsed;
    /// <summary>
    /// Negative infinity means that no spawner gave a point. Flight by frames interpolates towards
    /// this value, so it needs a finite one before the first move.
    /// </summary>
    protected Vec2 targetPosition;

    protected Projectile(EntityId id, int skillId, SkillSlot skillSlot, int extraCostUsed, ProjectileEntityValue value,
        BattleEntity invoker, IEntitySpawnable? spawnable, long range) : base(id)
    {
        ExtraCostUsed = extraCostUsed;
        ownerSkillRange = range;
        this.spawnable = spawnable;
        EntityValue = value;
        targetPosition = spawnable?.GetInitialTargetPosition() ?? Vec2.NegativeInfinity;
        primaryTargets = spawnable?.FindTargets(value);
        Invoker = invoker;
        SkillId = skillId;
        SkillSlot = skillSlot;
    }

    public event EventHandler<ProjectileEventArgs>? Collided;

    /// <summary>Can come more than once; the first ends the projectile.</summary>
    public event EventHandler<ProjectileEventArgs>? Expired;

    public BattleEntity Invoker { get; }
    public EntityId InvokerId => Invoker?.EntityId ?? EntityId.Invalid;
    public int SkillId { get; }
    public SkillSlot SkillSlot { get; }
    public int ExtraCostUsed { get; }
    public ProjectileEntityValue EntityValue { get; }
    /// <summary>
    /// Null until InitTransform has run; position, direction, velocity and movement all read it.
    /// </summary>
    public Body2D Body { get; set; } = null!;
    public Vec2 StartPos { get; set; }
    public bool IsHit { get; set; }

    /// <summary>In frames.</summary>
    public int Elapsed { get; set; }

    /// <summary>The frames of the hits whose splash is still to come.</summary>
    public List<int> HitOccurredFrame { get; set; } = [];

    /// <summary>
    /// FindCollideTargets only reads this set. Code that lands a hit has to add the id, or the same
    /// entity is found again in the next frame.
    /// </summary>
    public HashSet<EntityId> HitHeroes { get; } = [];

    public string SkillEntityName => EntityValue.EntityName;
    public float Speed => EntityValue.Speed;
    public int FireDelay => EntityValue.FireDelayFrame;
    public int SplashDelay => EntityValue.SplashDelay;
    public long FrameToHit => EntityValue.FrameToHit;
    public bool IsStickToTargetAfterHit => EntityValue.IsStickToTargetAfterHit;
    public AreaEntityValue? SplashAreaEntity => EntityValue.SplashEntityData;
    public bool HasSplash => EntityValue.SplashEntityData is not null || EntityValue.SplashSpawner is not null
        || EntityValue.SkillEntitySpawner is not null;
    public TargetCandidateRule TargetCandidateRule => EntityValue.TargetCandidateRule;
    public TargetSortRule TargetSortRule => EntityValue.TargetSortRule;

    public Vec2 Position2D => Body.Position2D;

    /// <summary>
    /// Setting it normalises the vector, because Velocity and StepOf multiply it by the speed and a
    /// longer one would fly faster.
    /// </summary>
    public Vec2 Direction
    {
        get => Body.Forward;
        set => Body.Forward = value.Normalized;
    }

    /// <summary>Metres a second.</summary>
    public Vec2 Velocity => Body.Forward * EntityValue.Speed;

    public Body2D GetBody2D() => Body;

    public void SetPosition(Vec2 position) => Body.Warp(position);

    public void Move(Vec2 position) => Body.Move(position);

    /// <summary>
    /// The entity id alone decides equality, and the hash comes from the same id, so equal
    /// projectiles land in the same bucket of a set.
    /// </summary>
    public bool Equals(Projectile? other) => other is not null && (ReferenceEquals(this, other) || EntityId == other.EntityId);

    public override bool Equals(object? obj) => Equals(obj as Projectile);

    public override int GetHashCode() => EntityId.UniqueId;

    /// <summary>
    /// Tests with "is null" because a == null would call this operator again without end.
    /// </summary>
    public static bool operator ==(Projectile? a, Projectile? b) => a is null ? b is null : a.Equals(b);

    public static bool operator !=(Projectile? a, Projectile? b) => !(a == b);

    /// <summary>Makes the body, before the projectile enters the battle.</summary>
    public abstract void InitTransform(Vec2 pos);

    public abstract void Update(Battle battle);

    /// <summary>
    /// A subclass that can end without a hit has to override this before anyone asks it.
    /// </summary>
    public virtual bool IsExpired(Battle battle) => throw new NotSupportedException($"A {GetType().Name} ends by its hit, not by itself.");

    protected virtual void OnCollided(ProjectileEventArgs e) => Collided?.Invoke(this, e);

    protected virtual void OnExpired(ProjectileEventArgs e) => Expired?.Invoke(this, e);

    protected void Expire() => OnExpired(new ProjectileEventArgs(this, Body.Position2D));

    /// <summary>
    /// A circle takes its size from Width alone and ignores Height. Any other shape fails here,
    /// when the body is made, and not later in flight.
    /// </summary>
    public static Body2D CreateBody2D(ProjectileEntityValue entity, Vec2 pos, Vec2 dir)
    {
        Shape shape = entity.ShapeType switch
        {
            ShapeType.OBB => new OBB(pos, dir, entity.Width, entity.Height),
            ShapeType.Circle => new Circle(pos, entity.Width),
            _ => throw new DataException($"The projectile '{entity.EntityName}' is a {entity.ShapeType}; only boxes and circles fly."),
        };
        return new Body2D(shape, Vec2.Zero) { Forward = dir };
    }

    /// <summary>Towards a point, or the way the invoker faces when the projectile starts on it.</summary>
    protected void CreateBodyTowards(Vec2 pos, Vec2 destination)
    {
        // MoveByFrame measures the whole flight from StartPos, so it is set together with the
        // body. When both points are equal their difference is zero and has no direction, hence
        // the invoker's.
        StartPos = pos;
        Body = CreateBody2D(EntityValue, pos, destination == pos ? Invoker.Direction : (destination - pos).Normalized);
    }

    // Flight.

    protected void MoveProjectile(Battle battle)
    {
        // A frame count takes precedence over the speed. Zero selects flight by speed, which also
        // keeps it out of the division in ShareOfFlight.
        if (EntityValue.FrameToHit != 0)
            MoveByFrame(battle);
        else
            MoveBySpeed(battle);
    }

    protected virtual void MoveBySpeed(Battle battle) => Body.Move(Body.Position2D + StepOf(battle));

    /// <summary>
    /// Metres a second times seconds a frame: a speed of 15 at 0.02 seconds a frame moves 0.3
    /// metres.
    /// </summary>
    protected Vec2 StepOf(Battle battle) => Body.Forward * EntityValue.Speed * battle.GameTime.EngineSecondPerFrame;

    protected virtual void MoveByFrame(Battle battle)
    {
        // Interpolates from the start and not from the current place, so rounding doesn't add up
        // and a changed targetPosition bends the path at once. With FrameToHit 4 the calls give
        // shares of 0, 0.25, 0.5 and 0.75, and the fifth lands exactly on the target.
        Body.Move(moveByFrameElapsed < EntityValue.FrameToHit ? StartPos + (targetPosition - StartPos) * ShareOfFlight(moveByFrameElapsed)
            : targetPosition);
        moveByFrameElapsed++;
    }

    /// <summary>
    /// The cast to float matters: 3 of 4 frames gives 0.75, where whole numbers would give 0.
    /// </summary>
    protected float ShareOfFlight(int frames) => MathHelper.Clamp(frames / (float)EntityValue.FrameToHit, 0f, 1f);

    // Hits.

    /// <summary>
    /// Touches the body and has not been hit. The rule's count cuts the candidates of the whole ground first, so an entity touched can
    /// still be left out.
    /// </summary>
    public List<BattleEntity>? FindCollideTargets(Battle battle, Body2D body)
    {
        // The search runs around the projectile's own body, while touching is tested with the body
        // passed in, which may be another shape. No candidates gives null, candidates without a
        // touch give an empty list, so callers must handle both.
        var found = Invoker.EntityTargetFinder.FindTargets(battle,
            new TargetSearch(EntityValue.TargetCandidateRule, EntityValue.TargetSortRule)
            {
                TargetPosition = Body.Position2D,
                Direction = Body.Forward,
                SkillSlot = SkillSlot,
                CheckConfusion = true,
            });
        if (found is not { Count: > 0 })
            return null;
        // Packs the matches to the front of the same list and cuts off the rest. From A, B, C, D
        // with A already hit and C out of reach it leaves B, D, still in sorted order, which lets
        // FindCollideTarget take the first.
        var touched = 0;
        for (var i = 0; i < found.Count; i++)
            if (!HitHeroes.Contains(found[i].EntityId) && body.IsCollide(found[i].Body))
                found[touched++] = found[i];
        found.RemoveRange(touched, found.Count - touched);
        return found;
    }

    public BattleEntity? FindCollideTarget(Battle battle, Body2D body) =>
        FindCollideTargets(battle, body) is { Count: > 0 } found ? found[0] : null;

    /// <summary>The cover that takes the shot in the target's place. Asking may draw.</summary>
    protected GroundObstacle? FindBlockingObstacle(Battle battle, BattleEntity target) =>
        HeroService.CheckBlockedByObstacle(battle.PseudoRandom, Invoker, target, EntityValue.ApplyType, battle.StageTopography,
            out var obstacle) ? obstacle : null;

    /// <summary>`target` takes the hit, `originalTarget` was touched.</summary>
    public virtual void ProcessHit(Battle battle, BattleEntity target, BattleEntity originalTarget) =>
        ProcessHit(battle, target, originalTarget, EntityValue.DamageDistributeRate);

    /// <summary>
    /// Lets a subclass pass another damage share than the one in the data. It only applies the
    /// abilities in their listed order; marking the hit, noting its frame and raising Collided are
    /// left to the caller.
    /// </summary>
    protected void ProcessHit(Battle battle, BattleEntity target, BattleEntity originalTarget, long damageDistributeRate)
    {
        foreach (var ability in EntityValue.Abilities)
            SkillService.ApplyAbility(battle, Invoker, target, originalTarget, SkillId, SkillSlot, ExtraCostUsed, EntityValue.EntityName,
                ability, Body.Position2D, Body.Position2D, Body.Forward, this, damageDistributeRate);
    }

    // What follows a hit.

    /// <summary>Sets off what is due, the latest hit first. True when nothing is left to come.</summary>
    protected bool ProcessSplash(Battle battle, Vec2 position)
    {
        if (!HasSplash)
            return true;
        // Runs backwards so that RemoveAt shifts only entries already visited.
        for (var i = HitOccurredFrame.Count - 1; i >= 0; i--)
        {
            // A hit in frame 10 with a delay of 5 is still waiting at Elapsed 14 and is set off at
            // 15. Each hit has its own entry and so its own splash.
            if (Elapsed < HitOccurredFrame[i] + EntityValue.SplashDelay)
                continue;
            HitOccurredFrame.RemoveAt(i);
            if (EntityValue.SplashEntityData is AreaEntityValue area)
                SpawnSplashArea(battle, area, PlaceSplash(battle, area, position), position);
            SpawnAreaSpawner(battle, EntityValue.SplashSpawner, position);
            SpawnSkillEntitySpawner(battle, EntityValue.SkillEntitySpawner, position);
        }
        // An empty list counts as finished, even if no hit was ever noted, so the caller must ask
        // only after a hit.
        return HitOccurredFrame.Count == 0;
    }

    /// <summary>
    /// Picks the base place by the area's spawn type, then shifts it by the offset. Only the area
    /// moves; the hit position itself still goes along as its target position.
    /// </summary>
    private Vec2 PlaceSplash(Battle battle, AreaEntityValue area, Vec2 position)
    {
        var place = TransformCalculator.GetSpawnPosition(battle, Invoker, area.SpawnPositionType, position, area.SpawnWorldPosition,
            area.PositionRandomOffsetRange, GetSkillCommandSelectedTarget(), GetSkillCommandSelectedPosition());
        return TransformCalculator.CalcOffsetPointByOffsetDirection(battle, Invoker, area.OffsetDirectionType, area.PositionOffset, place,
            position, area.SpawnWorldPosition, Body.Forward);
    }

    protected bool SpawnSplashArea(Battle battle, AreaEntityValue? value, Vec2 spawnPosition, Vec2 targetPosition)
    {
        ArgumentNullException.ThrowIfNull(battle);
        // The null test comes first, so that no entity id is used up when there is nothing to
        // spawn.
        if (value is null || SkillEntityFactory.CreateWorldEffectArea(battle, battle.Provider.NextId(BattleEntityType.EffectArea), Invoker,
            SkillId, SkillSlot, ExtraCostUsed, value, spawnPosition, Body.Forward, targetPosition, null) is not EffectArea area)
            return false;
        battle.AddEffectArea(area);
        return true;
    }

    protected bool SpawnAreaSpawner(Battle battle, AreaSpawnerValue? value, Vec2 position)
    {
        ArgumentNullException.ThrowIfNull(battle);
        if (value is null || SkillEntityFactory.CreateAreaSpawner(battle.Provider.NextId(BattleEntityType.EffectArea), Invoker, SkillId,
            SkillSlot, ExtraCostUsed, value, ownerSkillRange, GetSkillCommandSelectedTarget(),
            GetSkillCommandSelectedPosition()) is not AreaSpawner spawner)
            return false;
        // Placed and given its targets before it is added, so the battle doesn't receive a
        // half-prepared spawner.
        spawner.Init(battle, position, Body.Forward);
        spawner.SetPrimaryTargets(battle, primaryTargets);
        battle.AddSpawner(spawner);
        return true;
    }

    protected bool SpawnSkillEntitySpawner(Battle battle, SkillEntitySpawnerValue? value, Vec2 position)
    {
        ArgumentNullException.ThrowIfNull(battle);
        // Passes this projectile as the spawner's source, so a timeline that asks for its initial
        // targets gets them through FindTargets below.
        if (value is null || SkillEntityFactory.CreateSkillEntityTimelineSpawner(battle.Provider.NextId(BattleEntityType.EffectArea),
            Invoker, SkillId, SkillSlot, ExtraCostUsed, value, this, ownerSkillRange, GetSkillCommandSelectedTarget(),
            GetSkillCommandSelectedPosition()) is not SkillEntityTimelineSpawner spawner)
            return false;
        spawner.Init(battle, position, Body.Forward);
        spawner.SetPrimaryTargets(battle, primaryTargets);
        battle.AddSpawner(spawner);
        return true;
    }

    // What the spawned entities ask is answered by the projectile's own spawner, and always for the projectile itself.

    public BattleEntity Executer => Invoker;

    /// <summary>
    /// The argument is ignored on purpose of the lookup: a planning spawner keeps its tables by
    /// logic name, and the name of what follows a hit need not be in them, while the projectile's
    /// own was planned.
    /// </summary>
    public BattleEntity? FindTarget(SkillEntityValue value) => spawnable?.FindTarget(EntityValue);

    public List<BattleEntity>? FindTargets(SkillEntityValue value) => spawnable?.FindTargets(EntityValue);

    public Vec2 FindSpawnPosition(Battle battle, SkillEntityValue value) =>
        spawnable?.FindSpawnPosition(battle, EntityValue) ?? Vec2.NegativeInfinity;

    public Vec2 FindSpawnDirection(Battle battle, SkillEntityValue value) =>
        spawnable?.FindSpawnDirection(battle, EntityValue) ?? Vec2.NegativeInfinity;

    public Vec2 GetInitialTargetPosition() => targetPosition;

    public BattleEntity? GetSkillCommandSelectedTarget() => spawnable?.GetSkillCommandSelectedTarget();

    public Vec2 GetSkillCommandSelectedPosition() => spawnable?.GetSkillCommandSelectedPosition() ?? Vec2.NegativeInfinity;
}
