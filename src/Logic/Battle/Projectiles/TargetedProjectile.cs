/*
 * Gives projectiles their shared hit handling: the extra hits along the way, the damage falloff
 * and the record of who was hit. A subclass calls HitOthers from its Update after moving, and may
 * call Hit for its main target. Both ways end in ProcessHit, which advances one shared hit
 * counter, so the order of hits decides how much each is reduced.
 */
namespace Zorv.Battles;

/// <summary>Flies to a target or a place, and may hit others on its way.</summary>
public abstract class TargetedProjectile : Projectile
{
    private static readonly TargetSortRule NearestFirst = new()
    {
        SortCriteria = TargetSortCriteria.Distance,
        OrderBy = TargetSortOrder.Lowest
    };

    private readonly TargetCandidateRule? extraHitTargetRule;
    private readonly List<BattleEntity> extraHitTargets = [];
    private readonly bool piercing;
    private readonly int maxExtraHitCount;
    private readonly HitFalloff falloff;
    /// <summary>
    /// Counts the hits already processed. The first hit passes 0 to the falloff, the second 1, and
    /// so on; the extra hit limit reads the same number.
    /// </summary>
    private int currentExtraHitCount;

    protected TargetedProjectile(EntityId id, int skillId, SkillSlot skillSlot, TargetProjectileEntityValue entity, BattleEntity invoker,
        IEntitySpawnable? spawnable, long range)
        : base(id, skillId, skillSlot, invoker.GetExtraSkillCostUsed(skillSlot), entity, invoker, spawnable, range)
    {
        // Without a side to check, the rule stays null and HitOthers returns at once.
        if (entity.ExtraHitCheckTargetSide == TargetSideId.None)
            return;
        piercing = entity.Piercing;
        maxExtraHitCount = entity.MaxExtraHitCount;
        falloff = new HitFalloff(entity.ReduceDamageRatePerHit, entity.MaxReducedDamageRatePerHit);
        extraHitTargetRule = new TargetCandidateRule(new EssentialCandidateRule
        {
            TargetSide = entity.ExtraHitCheckTargetSide,
            TargetingType = TargetingType.Target,
            ApplyEntityType = entity.ExtraHitCheckTargetEntityType,
            MaxTargetCount = -1,
        }, OptionalCandidateRule.Default);
    }

    /// <summary>The target that the projectile is meant for takes no extra hit.</summary>
    protected virtual BattleEntity? MainTarget => null;

    /// <summary>Every hit counts, the main one too.</summary>
    public override void ProcessHit(Battle battle, BattleEntity target, BattleEntity originalTarget) =>
        ProcessHit(battle, target, originalTarget, falloff.Apply(EntityValue.DamageDistributeRate, currentExtraHitCount++));

    private List<BattleEntity>? FindExtraHitTargets(Battle battle, TargetCandidateRule rule)
    {
        var found = Invoker.EntityTargetFinder.FindCandidates(battle, rule, true, long.MaxValue, 0, 0, Body.Position2D, Body.Forward,
            SkillSlot);
        if (found is not { Count: > 0 })
            return null;
        // The order matters: the nearest are hit first, so they suffer the least falloff and use
        // up the limit before those farther away.
        TargetingService.Reorder(found, NearestFirst, Invoker, Body.Position2D, battle.PseudoRandom);
        var touched = 0;
        // Packs the touched ones to the front of the same list. The write index never passes the
        // read index, so nothing unread is lost: of A, B and C with only C touched, C moves to
        // place 0 and the last two places are cut.
        for (var i = 0; i < found.Count; i++)
            if (found[i] != MainTarget && !extraHitTargets.Contains(found[i]) && Body.IsCollide(found[i].Body))
                found[touched++] = found[i];
        found.RemoveRange(touched, found.Count - touched);
        return found;
    }

    protected void HitOthers(Battle battle)
    {
        if (extraHitTargetRule is null || FindExtraHitTargets(battle, extraHitTargetRule) is not List<BattleEntity> others)
            return;
        foreach (var other in others)
        {
            // The limit comes after the cover test: that one draws for everybody touched.
            var obstacle = FindBlockingObstacle(battle, other);
            // A negative maximum means no limit. With 2, hits go through at counts 0 and 1, and
            // from 2 on the entity is passed over without being remembered in extraHitTargets.
            if (maxExtraHitCount >= 0 && currentExtraHitCount >= maxExtraHitCount)
                continue;
            extraHitTargets.Add(other);
            Hit(battle, other, obstacle);
            // Ends the flight from the next frame on; the others touched in this frame still get
            // their turn in the loop.
            if (!piercing)
                IsHit = true;
        }
    }

    /// <summary>
    /// With an obstacle, that takes the hit in the target's place, yet HitHeroes still records the
    /// target. The event names both, with EntityId.Invalid when there was no cover.
    /// </summary>
    protected void Hit(Battle battle, BattleEntity target, GroundObstacle? obstacle)
    {
        ProcessHit(battle, obstacle ?? target, target);
        HitHeroes.Add(target.EntityId);
        HitOccurredFrame.Add(Elapsed);
        OnCollided(new ProjectileEventArgs(this, Body.Position2D, target.EntityId, obstacle?.EntityId ?? EntityId.Invalid));
    }
}
