/*
 * Moves a body from its start in one direction and hits what it touches, each further hit weaker
 * by the falloff. InitTransform has to run first, as movement, collision and expiry work from the
 * start and the body that it sets. After the fire delay Update moves, collects all collisions with
 * their cover, then hits them in turn until the hit limit is reached.
 */
namespace Zorv.Battles;

/// <summary>Flies straight on and hits all that it meets, until it has gone its distance.</summary>
public class NonTargetProjectile(EntityId id, int skillId, SkillSlot skillSlot, NontargetProjectileEntityValue entity, BattleEntity invoker,
    Vec2 initialDirection, IEntitySpawnable? spawnable, long range)
    : Projectile(id, skillId, skillSlot, invoker.GetExtraSkillCostUsed(skillSlot), entity, invoker, spawnable, range)
{
    /// <summary>
    /// One list for all frames: the next search overwrites what the last one returned.
    /// </summary>
    private readonly List<(BattleEntity Target, GroundObstacle? Obstacle)> collisions = [];
    private readonly HitFalloff falloff = new(entity.ReduceDamageRatePerHit, entity.MaxReducedDamageRate);
    private int hitCount;

    /// <summary>The projectile doesn't end at its first hit.</summary>
    public bool IsPiercing { get; } = entity.Piercing;

    /// <summary>In metres.</summary>
    public float ExpireDistance { get; } = entity.ExpireDistance;

    /// <summary>Of any length.</summary>
    public Vec2 InitialDirection { get; } = initialDirection;

    public override void InitTransform(Vec2 pos)
    {
        StartPos = pos;
        Body = CreateBody2D(EntityValue, pos, InitialDirection == Vec2.Zero ? Invoker.Direction : InitialDirection);
    }

    /// <summary>
    /// Worked out from the start each time, not from the last position, so no rounding adds up.
    /// </summary>
    protected override void MoveByFrame(Battle battle) =>
        Body.Move(StartPos + InitialDirection.Normalized * (ExpireDistance * ShareOfFlight(Elapsed)));

    public override bool IsExpired(Battle battle) => MathHelper.MagnitudeGreater(Body.Position2D - StartPos, ExpireDistance);

    /// <summary>
    /// Passes the number of hits before this one. With a reduction of 2500, a floor of 5000 and a
    /// rate of 10000, the hits get about 10000, 7500, 5000 and again 5000.
    /// </summary>
    public override void ProcessHit(Battle battle, BattleEntity target, BattleEntity originalTarget) =>
        ProcessHit(battle, target, originalTarget, falloff.Apply(EntityValue.DamageDistributeRate, hitCount++));

    /// <summary>
    /// A MaxCount of 3 stops after three noted targets, 0 lets nothing be hit, and a negative one
    /// sets no limit.
    /// </summary>
    protected bool IsHitCountReached =>
        HitHeroes.Count >= EntityValue.TargetCandidateRule.MaxCount && EntityValue.TargetCandidateRule.MaxCount >= 0;

    /// <summary>All that the projectile touches, with the cover that takes the shot. All cover tests draw before the first hit.</summary>
    protected List<(BattleEntity Target, GroundObstacle? Obstacle)> FindCollideTargetAndObstacles(Battle battle)
    {
        collisions.Clear();
        if (FindCollideTargets(battle, Body) is List<BattleEntity> targets)
            foreach (var target in targets)
                collisions.Add((target, FindBlockingObstacle(battle, target)));
        return collisions;
    }

    public override void Update(Battle battle)
    {
        if (Elapsed >= EntityValue.FireDelayFrame)
        {
            MoveProjectile(battle);
            foreach (var (target, obstacle) in FindCollideTargetAndObstacles(battle))
            {
                if (IsHitCountReached)
                    break;
                HitOccurredFrame.Add(Elapsed);
                ProcessHit(battle, obstacle ?? target, target);
                // Noted even if the cover took the hit, so a covered target uses up the hit limit
                // too.
                HitHeroes.Add(target.EntityId);
                IsHit = true;
            }
        }
        // The splash stands first so that it is processed in every frame, also in those without a
        // hit. While it returns false the projectile doesn't end.
        if (ProcessSplash(battle, Body.Position2D) && ((IsHit && !IsPiercing) || IsExpired(battle)))
            Expire();
        else
            Elapsed++;
    }
}
