/*
 * Runs the life of an area in frames and applies its abilities to what its shape covers in the
 * frames listed in its data. Update is to be called once per frame: it may aim again, asks the
 * subclass through FindCollisionShape for the shape of the current hit, lets ProcessHit and Hit
 * deal with the targets, and then moves Elapsed on. CollisionBody holds the direction that
 * AimAgain sets, and hitBattleEntities remembers across frames who is to be passed over. Expired
 * is raised when Elapsed reaches Duration or when InterruptArea cuts the area short; updating has
 * to stop then, since a further Update would raise it again.
 */
namespace Zorv.Battles;

/// <summary>
/// Hits all that stand in it, in the frames that its data names. It lies where it was put, or follows the entity that carries it.
/// </summary>
public abstract class EffectArea : Entity, IEquatable<EffectArea>, IEntityBody
{
    private readonly SkillSlot skillSlot;
    /// <summary>
    /// Ids that later hit frames pass over. It is filled only while AllowDuplicateHit is false.
    /// </summary>
    private readonly HashSet<EntityId> hitBattleEntities = [];

    private EffectArea(EntityId id, BattleEntity invoker, int skillId, SkillSlot skillSlot, int extraCostUsed, AreaEntityValue value,
        Vec2 position, Vec2 direction, BattleEntity? targetEntity) : base(id)
    {
        if (value.HitFrames is not { Count: > 0 })
            throw new ArgumentException("An area hits in one frame at least.", nameof(value.HitFrames));
        Invoker = invoker;
        SkillId = skillId;
        this.skillSlot = skillSlot;
        ExtraCostUsed = extraCostUsed;
        EntityValue = value;
        InitialPosition = position;
        Forward = direction;
        TargetSource = targetEntity;
        // A circle of radius 0 stands in until the first hit, so that GetBody2D gives a placed and
        // turned body from the start.
        CollisionBody = new Body2D(new Circle(position, 0)) { Forward = direction };
        // The handler is added only for a Character; with another invoker the flag has no effect
        // here. OnExpired takes it off again.
        if (value.RemoveEntityIfSkillCancel && invoker is Character character)
            character.ActionInterrupted += Invoker_ActionInterrupted;
    }

    /// <summary>Lies on the ground.</summary>
    protected EffectArea(EntityId id, BattleEntity invoker, int skillId, SkillSlot skillSlot, int extraCostUsed, AreaEntityValue value,
        Vec2 center, Vec2 direction, Vec2 targetPosition, BattleEntity? targetEntity)
        : this(id, invoker, skillId, skillSlot, extraCostUsed, value, center, direction, targetEntity) =>
        TargetPosition = targetPosition;

    /// <summary>Follows an entity.</summary>
    protected EffectArea(EntityId id, BattleEntity invoker, int skillId, SkillSlot skillSlot, int extraCostUsed, AreaEntityValue value,
        BattleEntity positionSource, Vec2 direction, BattleEntity? targetEntity)
        : this(id, invoker, skillId, skillSlot, extraCostUsed, value,
            (positionSource ?? throw new ArgumentNullException(nameof(positionSource))).Position2D, direction, targetEntity) =>
        PositionSource = positionSource;

    public event EventHandler? Expired;

    public BattleEntity Invoker { get; }
    public EntityId InvokerId => Invoker?.EntityId ?? EntityId.Invalid;
    public int SkillId { get; }
    public int ExtraCostUsed { get; }
    public AreaEntityValue EntityValue { get; }
    public string SkillEntityName => EntityValue.EntityName;
    public int Duration => EntityValue.Duration;
    public List<int> HitFrames => EntityValue.HitFrames;
    public AreaCollisionProperty? CollisionProperty => EntityValue.CollisionProperty;
    public bool RotateEntityDirectionEveryFrame => EntityValue.RotateEntityDirectionEveryFrame;
    public bool ApplyOffsetRotateEntityDirection => EntityValue.ApplyOffsetRotateEntityDirection;

    /// <summary>Frames since its creation.</summary>
    public int Elapsed { get; private set; }
    public bool IsExpired => Elapsed >= Duration;
    /// <summary>The direction it was made with.</summary>
    public Vec2 Forward { get; }
    public Vec2 InitialPosition { get; }
    /// <summary>
    /// Read anew on each call, so an area that follows an entity hits where that entity stands in
    /// the hit frame.
    /// </summary>
    public Vec2 Position2D => PositionSource is null ? InitialPosition : PositionSource.Position2D;
    /// <summary>That of the last hit.</summary>
    public Body2D CollisionBody { get; private set; }
    public BattleEntity? PositionSource { get; }
    public BattleEntity? TargetSource { get; }
    public Vec2 TargetPosition { get; }
    public HitCheckCoupling? HitCheckCoupling { get; private set; }

    protected AreaTransformTypes TransformType => CollisionProperty?.TransformType ?? AreaTransformTypes.None;
    protected int TransformCount => CollisionProperty?.TransformCount ?? 1;

    public Body2D GetBody2D() => CollisionBody;

    /// <summary>Shares with other areas what was hit in a frame.</summary>
    public void AddToCoupling(HitCheckCoupling? hitCheckCoupling) => HitCheckCoupling = hitCheckCoupling;

    /// <summary>
    /// What the hit of a step covers, counted from 0; null once the area has gone through its transformation. An area that lies on the
    /// ground and keeps its shape gives the shape itself, so that it stays turned as it last aimed.
    /// </summary>
    protected abstract Shape? FindCollisionShape(int step);

    /// <summary>How many of `TransformCount` parts of its radius a growing or shrinking area has.</summary>
    protected int CountRadiusParts(int step) => TransformType == AreaTransformTypes.RadiusIncrement ? step + 1 : TransformCount - step;

    public virtual void Update(Battle battle)
    {
        ArgumentNullException.ThrowIfNull(battle);
        if (RotateEntityDirectionEveryFrame)
            AimAgain(battle);
        // The place of Elapsed in HitFrames is the step. With HitFrames [5, 10] the sixth Update
        // finds step 0 and the eleventh step 1; in other frames IndexOf gives -1. A frame listed
        // twice counts once, at its first place. A null shape fails the pattern and leaves
        // CollisionBody as it was.
        if (HitFrames.IndexOf(Elapsed) is var step and >= 0 && FindCollisionShape(step) is Shape shape)
        {
            CollisionBody = new Body2D(shape);
            ProcessHit(battle, CollisionBody);
        }
        // Raised after the hit, so a hit frame of 0 falls in the first Update and one of Duration
        // - 1 in the last.
        Elapsed++;
        if (IsExpired)
            OnExpired();
    }

    private void AimAgain(Battle battle)
    {
        // A target entity is tracked as it moves; without one the aim is the fixed TargetPosition.
        var aim = TargetSource is null ? TargetPosition : TargetSource.Position2D;
        if (!ApplyOffsetRotateEntityDirection)
        {
            var direction = TransformCalculator.CalcAutoSpawnDirection(battle, Invoker, EntityValue, aim, Position2D,
                EntityValue.SpawnWorldPosition);
            // A zero vector points nowhere, so the body keeps the direction that it had.
            if (!direction.Equals(Vec2.Zero))
                CollisionBody.Forward = direction;
            return;
        }
        // Here the body stands PositionOffset away from a pivot. The direction is reckoned from
        // the pivot, and the body is turned around it, so both calls must use the same origin and
        // offset.
        var origin = CollisionBody.WithoutOffset(EntityValue.PositionOffset);
        CollisionBody.TurnAround(origin, EntityValue.PositionOffset,
            TransformCalculator.CalcAutoSpawnDirection(battle, Invoker, EntityValue, aim, origin, EntityValue.SpawnWorldPosition));
    }

    private void ProcessHit(Battle battle, Body2D body)
    {
        // The finder chooses candidates by the rules in the data; whether the area really touches
        // them is tested below with the body of this hit.
        var found = Invoker.EntityTargetFinder.FindTargets(battle,
            new TargetSearch(EntityValue.TargetCandidateRule, EntityValue.TargetSortRule)
            {
                TargetPosition = Position2D,
                Direction = body.Forward,
                SkillSlot = skillSlot,
                CheckConfusion = true,
            });
        if (found is null)
            return;
        foreach (var entity in found)
            if (!hitBattleEntities.Contains(entity.EntityId) && entity.Body.IsCollide(body))
                Hit(battle, entity);
    }

    private void Hit(Battle battle, BattleEntity entity)
    {
        // The entity is noted before the obstacle check, so areas that share the coupling skip it
        // in this frame even when an obstacle takes the hit.
        if (HitCheckCoupling is not null)
        {
            if (HitCheckCoupling.HitAlready(battle.CurrentFrame, entity))
                return;
            HitCheckCoupling.AddToHit(battle.CurrentFrame, entity);
        }
        var target = entity;
        // An obstacle can take the hit in place of the entity. The check is given the battle's own
        // random source, so calling it more or less often can shift later rolls.
        if (HeroService.CheckBlockedByObstacle(battle.PseudoRandom, Invoker, entity, EntityValue.ApplyType, battle.StageTopography,
            out var obstacle))
        {
            // The loop below notes only the id of what was really hit, here the obstacle. Without
            // CheckBlockHit the sheltered entity stays open to the next hit frame.
            if (EntityValue is { CheckBlockHit: true, AllowDuplicateHit: false })
                hitBattleEntities.Add(entity.EntityId);
            target = obstacle!;
        }
        var position = Position2D;
        foreach (var ability in EntityValue.AreaAbilities)
        {
            // The last difference points from the area to the entity that was found, also where
            // the obstacle is the target.
            SkillService.ApplyAbility(battle, Invoker, target, entity, SkillId, skillSlot, ExtraCostUsed, SkillEntityName, ability,
                position, position, entity.Position2D - position, this, EntityValue.DamageDistributeRate);
            if (!EntityValue.AllowDuplicateHit)
                hitBattleEntities.Add(target.EntityId);
        }
    }

    private void Invoker_ActionInterrupted(object? sender, ActionChangedEventArgs e) => InterruptArea();

    public void InterruptArea()
    {
        // Elapsed jumps to the end first, so that IsExpired already holds while the listeners of
        // Expired run.
        Elapsed = Duration;
        OnExpired();
    }

    private void OnExpired()
    {
        // Taking off a handler that was never added does nothing, so the flag need not be checked
        // again. Left on, it would keep the ended area reachable from the character and end it
        // anew at each later interruption.
        if (Invoker is Character character)
            character.ActionInterrupted -= Invoker_ActionInterrupted;
        Expired?.Invoke(this, EventArgs.Empty);
    }

    /// <summary>
    /// Identity rests on EntityId alone, and GetHashCode uses the same id; the two must change
    /// together.
    /// </summary>
    public virtual bool Equals(EffectArea? other) => other is not null && (ReferenceEquals(this, other) || EntityId == other.EntityId);

    public override bool Equals(object? obj) => Equals(obj as EffectArea);

    public override int GetHashCode() => EntityId.GetHashCode();

    /// <summary>
    /// The reference test makes two nulls equal and spares the call on a null left side.
    /// </summary>
    public static bool operator ==(EffectArea? a, EffectArea? b) => ReferenceEquals(a, b) || (a is not null && a.Equals(b));

    public static bool operator !=(EffectArea? a, EffectArea? b) => !(a == b);

    public override string ToString() => $"Type: {GetType().Name}/EntityId: {EntityId}";
}
