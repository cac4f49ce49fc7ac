/*
 * Delivers one normal attack after a flight time that is fixed in the constructor, without moving
 * a body. The constructor works out a delay to the target and, if the target is linked to an
 * obstacle, one to that cover. Update counts frames against both and tests the cover first; if it
 * blocks, the obstacle is hit instead of the target. Deliver applies the bullet's abilities and
 * then raises Hit.
 */
namespace Zorv.Battles;

/// <summary>
/// The two entities differ only when an obstacle took the shot.
/// </summary>
public readonly struct NormalAttackDelivererEventArgs(string entityName, Vec2 position, BattleEntity target,
    BattleEntity originalTargetWhenHitObstacle)
{
    public string EntityName { get; } = entityName;
    public Vec2 CollidedPosition { get; } = position;
    /// <summary>What took the hit.</summary>
    public BattleEntity Target { get; } = target;
    /// <summary>What was attacked.</summary>
    public BattleEntity OriginalTargetWhenHitObstacle { get; } = originalTargetWhenHitObstacle;
}

/// <summary>A bullet of a normal attack. How long it flies is known when it is fired, so it only counts frames.</summary>
public sealed class NormalAttackDeliverer : Entity, IEquatable<NormalAttackDeliverer>
{
    /// <summary>
    /// Below zero, so the tests for a delay of 0 or more pass it over.
    /// </summary>
    private const int Done = -1;

    private readonly Vec2 startPosition;
    private long elapsed;

    /// <summary>
    /// Throws an ArgumentException if the value isn't one of a normal attack bullet. The start is
    /// where the invoker stands now; its later moves don't count.
    /// </summary>
    public NormalAttackDeliverer(SkillEntityValue skillEntityData, int skillId, SkillSlot skillSlot, EntityId id, BattleEntity invoker,
        BattleEntity target) : base(id)
    {
        BulletEntityData = skillEntityData as NormalAttackBulletEntityValue ?? throw new ArgumentException("skillEntityData");
        Invoker = invoker;
        SkillId = skillId;
        SkillSlot = skillSlot;
        Target = target;
        startPosition = invoker.Position2D;
        HitPosition = target.Position2D;
        DelayToObstacleBlockCheck = Done;
        GroundObstacle = (target as Character)?.GetLinkedObstacle();
        if (GroundObstacle is not null)
        {
            // The line may cross the box twice, going in and coming out; the crossing nearest to
            // the start is where the bullet arrives. Without a crossing the target's own position
            // stays.
            if (GroundObstacle.Body.Collision is OBB box && box.Intersects(new LineSegment(startPosition, HitPosition), out var crossings))
                HitPosition = crossings.MinBy(point => Vec2.SqrDistance(point, startPosition));
            DelayToObstacleBlockCheck = FlightTimeTo(HitPosition);
        }
        // Measured to where the target stands now. If it moves, the bullet is neither later nor
        // sooner.
        DelayToHitTarget = FlightTimeTo(target.Position2D);
    }

    /// <summary>Once.</summary>
    public event EventHandler<NormalAttackDelivererEventArgs>? Hit;

    public int SkillId { get; }
    public SkillSlot SkillSlot { get; }
    public NormalAttackBulletEntityValue BulletEntityData { get; }
    public string SkillEntityName => BulletEntityData.EntityName;
    public SkillApplyType SkillApplyType => BulletEntityData.ApplyType;
    public BattleEntity Invoker { get; set; }
    public BattleEntity Target { get; set; }

    /// <summary>The cover of the target.</summary>
    public GroundObstacle? GroundObstacle { get; set; }

    /// <summary>Where the bullet meets the target or its cover.</summary>
    public Vec2 HitPosition { get; set; }

    /// <summary>In frames; -1 once it is over.</summary>
    public int DelayToHitTarget { get; set; }

    /// <summary>In frames; -1 without a test to come.</summary>
    public int DelayToObstacleBlockCheck { get; set; }

    /// <summary>
    /// Two deliverers are equal if their EntityId is, whatever they carry; the operators go by this
    /// too and accept null on either side.
    /// </summary>
    public bool Equals(NormalAttackDeliverer? other) => other is not null && (ReferenceEquals(this, other) || EntityId == other.EntityId);

    public override bool Equals(object? obj) => Equals(obj as NormalAttackDeliverer);

    public override int GetHashCode() => EntityId.UniqueId;

    public static bool operator ==(NormalAttackDeliverer? a, NormalAttackDeliverer? b) => a is null ? b is null : a.Equals(b);

    public static bool operator !=(NormalAttackDeliverer? a, NormalAttackDeliverer? b) => !(a == b);

    /// <summary>A bullet without speed hits at once.</summary>
    private int FlightTimeTo(Vec2 position) => BulletEntityData.Speed <= 0 ? 0
        : Truncate.ToInt32((position - startPosition).Magnitude * 100f / BulletEntityData.Speed * LogicGameTime.LogicFramePerSecond);

    public void Update(Battle battle)
    {
        // Comes before the test for the target, so cover decides first if both are due in one
        // frame. As elapsed starts at 0, a delay of 15 is due in the sixteenth Update and a delay
        // of 0 in the first.
        if (DelayToObstacleBlockCheck >= 0 && elapsed >= DelayToObstacleBlockCheck && Target is Character)
        {
            DelayToObstacleBlockCheck = Done;
            // The cover is tested once, when the bullet gets there, not when it is fired. If it
            // doesn't block, the bullet goes on to the target.
            if (HeroService.CheckBlockedByObstacle(battle.PseudoRandom, Invoker, Target, SkillApplyType, battle.StageTopography,
                out var obstacle))
            {
                Deliver(battle, obstacle!, HitPosition);
                return;
            }
        }
        if (DelayToHitTarget >= 0 && elapsed >= DelayToHitTarget)
        {
            DelayToHitTarget = Done;
            // Uses the position of the target now, which may differ from HitPosition if it has
            // moved since the shot.
            Deliver(battle, Target, Target.Position2D);
        }
        elapsed++;
    }

    /// <summary>
    /// The abilities come first, so whoever listens to Hit finds their effects already applied.
    /// </summary>
    private void Deliver(Battle battle, BattleEntity hit, Vec2 position)
    {
        ProcessAbility(battle, hit, Target);
        OnHit(new NormalAttackDelivererEventArgs(BulletEntityData.LogicName, position, hit, Target));
    }

    private void OnHit(NormalAttackDelivererEventArgs e) => Hit?.Invoke(this, e);

    public void ProcessAbility(Battle battle, BattleEntity target, BattleEntity originalTarget)
    {
        if (Target is null)
            return;
        // Place and direction come from HitPosition, which the constructor set, not from the
        // position that Hit reports.
        foreach (var ability in BulletEntityData.Abilities)
            SkillService.ApplyAbility(battle, Invoker, target, originalTarget, SkillId, SkillSlot, 0, SkillEntityName, ability, HitPosition,
                HitPosition, HitPosition - startPosition, this, BulletEntityData.DamageDistributeRate);
    }
}
