/*
 * Flies at its target and, after the hit, starts a coroutine that searches around the body and
 * fires the nested projectile data at what it finds. Each hop uses data one level deeper, and the
 * chain ends when they hold no further bounce or no target is left. HitHeroes is the memory of the
 * chain and is passed on to the bounce projectiles fired.
 */
using System.Collections;

namespace Zorv.Battles;

/// <summary>Leaps on from its target to others nearby, as often as its data are nested.</summary>
public sealed class TargetCharacterBounceProjectile(EntityId id, int skillId, SkillSlot skillSlot,
    TargetBounceProjectileEntityValue entityData, BattleEntity invoker, BattleEntity target, IEntitySpawnable? spawnable, long range,
    int skillLevel)
    : TargetCharacterProjectile(id, skillId, skillSlot, entityData, invoker, target, spawnable, range)
{
    /// <summary>The chain doesn't return to a character that it has hit.</summary>
    public void AddToHitHero(IReadOnlyCollection<EntityId>? hitList)
    {
        if (hitList is { Count: > 0 })
            HitHeroes.UnionWith(hitList);
    }

    public override void Update(Battle battle)
    {
        if (Elapsed < EntityValue.FireDelayFrame)
        {
            Elapsed++;
            return;
        }
        if (!IsHit)
        {
            MoveProjectile(battle);
            HitTargetOrTurn(battle);
        }
        // Tested again and not as an else, so a hit made just above is followed up in the same
        // frame.
        if (IsHit)
        {
            StickToTarget();
            if (ProcessSplash(battle, Body.Position2D))
                Expire();
            if (entityData.BounceProjectileEntity is LevelTargetBounceProjectileEntityData next)
                CoroutineManager.Instance.StartCoroutine(Bounce(battle, next));
        }
        Elapsed++;
    }

    /// <summary>Goes on when the effects of the frame have been resolved.</summary>
    private IEnumerator Bounce(Battle battle, LevelTargetBounceProjectileEntityData next)
    {
        var ownRule = new TargetCandidateRule(next.EssentialCandidateRule, next.OptionalCandidateRule);
        // Chooses the rules for this search only. The projectile fired carries its own rule either
        // way.
        var (candidateRule, sortRule) = next.OverrideTargetingRule ? (ownRule, next.TargetSortRule)
            : (EntityValue.TargetCandidateRule, EntityValue.TargetSortRule);
        // What follows may run after the projectile has expired, so its body, target and hit list
        // must still be readable then.
        yield return WaitForLateUpdate.Next;

        if (FindBounceTargets(battle, next, candidateRule, sortRule) is not { Count: > 0 } targets)
            yield break;
        var value = next.ToSkillEntityValue(skillLevel, 0, ownRule, next.TargetSortRule);
        var spawner = new SkillEntitySpawner(Invoker, value, SkillSlot, SkillId, skillLevel, ExtraCostUsed, Body.Position2D,
            EntityValue.DamageDistributeRate);
        spawner.SetSkillCommandSelectedTargetAndPosition(GetSkillCommandSelectedTarget(), GetSkillCommandSelectedPosition());
        var timeline = spawner.SetEntityTarget(battle, targets);
        spawner.SetSpawnPosition(battle, Body.Position2D);
        spawner.SetSpawnDirection(battle, spawner.FindTarget(next.EntityName + "0")?.Position2D ?? Body.Position2D, Body.Position2D);
        // Runs after the search, which may have reset HitHeroes, so the new projectiles get the
        // list as it stands for this hop.
        foreach (var (_, entity) in timeline ?? [])
            foreach (var projectile in SkillEntityFactory.SpawnProjectile(battle, spawner, (ProjectileEntityValue)entity, skillLevel,
                entityData.BounceRadius) ?? [])
                (projectile as TargetCharacterBounceProjectile)?.AddToHitHero(HitHeroes);
    }

    private List<BattleEntity>? FindBounceTargets(Battle battle, LevelTargetBounceProjectileEntityData next,
        TargetCandidateRule candidateRule, TargetSortRule sortRule)
    {
        // The count is not applied in the search, because the current target is among the
        // candidates: with a count of 1 it could take the only place and the chain would stop.
        var candidates = Invoker.EntityTargetFinder.FindTargets(battle, new TargetSearch(candidateRule, sortRule)
        {
            TargetPosition = Body.Position2D,
            Direction = Body.Forward,
            Range = entityData.BounceRadius,
            SkillSlot = SkillSlot,
            ApplyMaxCount = false,
            CheckConfusion = true,
        });
        if (candidates is not { Count: > 0 })
            return null;
        var targets = candidates.FindAll(candidate => candidate != Target && !HitHeroes.Contains(candidate.EntityId));
        // When all others nearby have been hit, the memory shrinks to the current target. After A
        // and then B, the chain may return to A but not strike B again at once.
        if (targets.Count == 0 && next.AllowBounceTargetDuplication)
        {
            HitHeroes.Clear();
            HitHeroes.Add(Target.EntityId);
            targets = candidates.FindAll(candidate => candidate != Target);
        }
        // A negative count means no limit, and 0 empties the list, which ends the chain.
        if (candidateRule.MaxCount >= 0 && candidateRule.MaxCount < targets.Count)
            targets.RemoveRange(candidateRule.MaxCount, targets.Count - candidateRule.MaxCount);
        return targets;
    }
}
