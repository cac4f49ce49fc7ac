/*
 * Hits what it meets on a straight flight and, some frames after hitting a marked source, spawns
 * one further entity from where it is. Update moves, collects collisions, marks sources, deals the
 * hits and starts a Bounce coroutine for each newly marked one. Bounce runs in the
 * CoroutineManager, apart from Update, so a projectile that has ended at its first hit can still
 * bounce. The runs share bounceSources and isBounced, which let only one of them spawn.
 */
using System.Collections;

namespace Zorv.Battles;

/// <summary>Lets a further entity loose once, from a boss or an obstacle that it hits.</summary>
public class NonTargetBounceProjectile(EntityId id, int skillId, SkillSlot skillSlot, NontargetProjectileEntityValue entity,
    BattleEntity invoker, Vec2 initialDirection, int skillLevel, IEntitySpawnable? spawnable, long range)
    : NonTargetProjectile(id, skillId, skillSlot, entity, invoker, initialDirection, spawnable, range)
{
    /// <summary>
    /// The wait between a marked hit and its bounce. The sources are tested for life after it, so
    /// one that dies meanwhile doesn't count.
    /// </summary>
    private const int FramesToBounce = 2;

    private readonly NontargetBounceCondition bounceCondition = entity.BounceCondition;
    private readonly LevelSkillEntityData? bounceEntity = entity.BounceEntity;

    /// <summary>Bosses or obstacles hit so far, as the condition asks.</summary>
    private readonly List<BattleEntity> bounceSources = [];
    /// <summary>
    /// Set when a run has spawned. Hits after that start no more runs, and runs that still wait
    /// give up.
    /// </summary>
    private bool isBounced;

    public override void Update(Battle battle)
    {
        if (Elapsed >= EntityValue.FireDelayFrame)
        {
            MoveProjectile(battle);
            var collisions = FindCollideTargetAndObstacles(battle);
            foreach (var (target, obstacle) in collisions)
            {
                if (IsHitCountReached)
                    break;
                HitOccurredFrame.Add(Elapsed);
                // Marked before the hit is dealt, since an obstacle counts only while alive and
                // the hit may bring it down. The obstacle isn't looked at if the target has just
                // been marked.
                var bounces = MarkBounce(target) || MarkBounce(obstacle);
                ProcessHit(battle, obstacle ?? target, target);
                ProcessSplash(battle, Body.Position2D);
                HitHeroes.Add(target.EntityId);
                if (bounces && !isBounced)
                    CoroutineManager.Instance.StartCoroutine(Bounce(battle));
            }
            // Tested after the loop, so a projectile that doesn't pierce still hits all that it
            // touched in this frame, up to the hit limit.
            if (collisions.Count > 0 && !IsPiercing)
            {
                ExpireByHit();
                return;
            }
        }
        if (IsExpired(battle))
            Expire();
        else
            Elapsed++;
    }

    protected virtual void ExpireByHit() => Expire();

    private bool MarkBounce(BattleEntity? hit)
    {
        var bounces = bounceCondition switch
        {
            NontargetBounceCondition.Boss => hit is RaidBossCharacter,
            NontargetBounceCondition.Obstacle => hit is GroundObstacle { Alive: true },
            _ => false,
        };
        // A source is marked once, so a second hit on the same boss starts no further run. A null
        // hit matches no condition and leaves here.
        if (!bounces || bounceSources.Contains(hit!))
            return false;
        bounceSources.Add(hit!);
        return true;
    }

    /// <summary>One runs for every marked hit; the first that finds its source alive bounces.</summary>
    private IEnumerator Bounce(Battle battle)
    {
        yield return new WaitForPreUpdate(FramesToBounce);

        // Any marked source that is alive will do, not just the one whose hit started this run. A
        // run that finds none leaves isBounced unset, so a later one may still bounce.
        if (isBounced || !bounceSources.Exists(source => source.Alive) || bounceEntity is not LevelSkillEntityData next)
            yield break;
        // The place isn't used, but its random offset is part of the battle's draws.
        _ = TransformCalculator.GetSpawnPosition(battle, Invoker, next.SpawnPositionType, Body.Position2D, next.SpawnWorldPosition,
            next.PositionRandomOffsetRange, GetSkillCommandSelectedTarget(), GetSkillCommandSelectedPosition());
        var value = next.ToSkillEntityValue(skillLevel, 0, new TargetCandidateRule(next.EssentialCandidateRule, next.OptionalCandidateRule),
            next.TargetSortRule);
        // Gets the projectile's own damage rate, without the falloff of the hits so far.
        var spawner = new SkillEntitySpawner(Invoker, value, SkillSlot, SkillId, skillLevel, ExtraCostUsed, Body.Position2D,
            EntityValue.DamageDistributeRate);
        spawner.SetSkillCommandSelectedTargetAndPosition(GetSkillCommandSelectedTarget(), GetSkillCommandSelectedPosition());
        // Stay as they are, with no limit to the range, if the invoker is neither a character nor
        // an actor with a matching action, or if the timing isn't EntitySpawn.
        var (range, angle, minRange) = (long.MaxValue, 0L, 0L);
        if (next.DecideTiming == TransformDecideTiming.EntitySpawn)
        {
            if (Invoker is Character character)
            {
                var behavior = character.FindBehavior(SkillSlot);
                range = character.FindSkillRange(behavior);
                angle = character.FindSkillAngle(behavior);
                minRange = character.FindSkillMinRange(behavior);
                spawner.SetEntityTarget(battle, range, angle, minRange, Body.Position2D);
                spawner.SetSpawnPosition(battle, Body.Position2D);
            }
            else if (Invoker is SkillActor actor && actor.SkillProcessor.FindSkillAction(SkillSlot, false) is NewSkillAction action)
            {
                range = action.Range;
                angle = action.Angle;
                minRange = action.MinRange;
            }
        }
        else
        {
            spawner.SetEntityTarget(battle, range, angle, minRange);
            spawner.SetSpawnPosition(battle, Body.Position2D);
            // The target set above gives the first position. Without one both positions are the
            // projectile's own.
            spawner.SetSpawnDirection(battle, spawner.FindTarget(next.EntityName + "0")?.Position2D ?? Body.Position2D, Body.Position2D);
        }
        spawner.SpawnSkillEntity(battle, 0, range, angle, minRange);
        // Ends a piercing projectile too, which would otherwise fly on after its bounce.
        Expire();
        isBounced = true;
    }
}
