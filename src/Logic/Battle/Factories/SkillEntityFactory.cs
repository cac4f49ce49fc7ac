/*
 * Turns the values that describe a skill's effects into hits, areas, projectiles, beams and auras
 * in a battle. SpawnSkillEntity picks a method by the value's class; that method typically tests
 * the chance, asks the IEntitySpawnable for targets, place and direction, takes an id from the
 * battle's provider and registers the result. A missing target is null and a missing place is a
 * vector of negative infinity, which IsNowhere recognises. For areas, the Create methods only
 * build, and SpawnArea adds the result to the battle. The class has no fields: what its calls
 * share is the battle, with its random source and its ids.
 */
using System.Collections;

namespace Zorv.Battles;

/// <summary>
/// Puts a skill's entities on the ground. Every chance test, id and question below stands in an order that the battle's random source
/// depends on.
/// </summary>
public static partial class SkillEntityFactory
{
    /// <summary>Subclasses are met before their bases.</summary>
    public static void SpawnSkillEntity(SkillEntityValue skillEntity, Battle battle, int SkillId, IEntitySpawnable spawnable,
        SkillSlot skillSlot, int skillLevel, int skillRange, int spawnIndex, BattleEntity executer,
        IHitCheckCouplingProvider? hitCheckCouplingProvider)
    {
        // A value of a class not listed spawns nothing and raises no error. A new subclass without
        // a case of its own is taken for its base: an unlisted kind of BattleItemEntityValue would
        // be spawned as a plain item.
        switch (skillEntity)
        {
            case NormalAttackBulletEntityValue bullet:
                // A normal attack has no chance test here. The target is looked for before the id
                // is taken, so an attack without a target uses up no id.
                if (spawnable.FindTarget(bullet) is BattleEntity target)
                    battle.AddNormalAttackDeliver(new NormalAttackDeliverer(bullet, SkillId, skillSlot,
                        battle.Provider.NextId(BattleEntityType.Projectile), executer, target));
                break;
            case TargetSkillEntityValue value: SpawnTargetSkill(battle, spawnable, value); break;
            // Areas are the one kind that makes use of the coupling provider.
            case AreaEntityValue value: SpawnArea(battle, spawnable, value, hitCheckCouplingProvider); break;
            case ProjectileEntityValue value: SpawnProjectile(battle, spawnable, value, skillLevel, skillRange); break;
            case BeamEntityValue value: SpawnBeam(battle, null, spawnable, value, skillLevel, skillRange); break;
            case AuraEntityValue value: SpawnAura(battle, spawnable, value); break;
            // From here to the plain battle item, spawnIndex goes along because it is part of the
            // request that clears earlier summons.
            case CharacterEntityValue value: SpawnSummonedCharacter(battle, spawnable, value, spawnIndex); break;
            case SupporterEntityValue value: SpawnSummonedSupporter(battle, spawnable, value, spawnIndex); break;
            case ObstacleEntityValue value: SpawnObstacle(battle, spawnable, value, spawnIndex); break;
            case BlockedAreaBattleItemEntityValue value: SpawnBlockedAreaBattleItem(battle, spawnable, value, spawnIndex); break;
            case AttachedBattleItemEntityValue value: SpawnAttachedBattleItem(battle, spawnable, value, spawnIndex); break;
            case BattleItemEntityValue value: SpawnBattleItem(battle, spawnable, value, spawnIndex); break;
            case SummonTSSEntityValue value: SpawnTSS(battle, spawnable, value); break;
            case SummonGroupSpawnerValue value: SpawnGroupSpawner(battle, spawnable, value); break;
            case AreaSpawnerValue value: SpawnAreaSpawner(battle, spawnable, value, skillRange); break;
            case SkillEntitySpawnerValue value: SpawnSkillEntityTimelineSpawner(battle, spawnable, value, skillRange); break;
            case RandomProjectileEntitySpawnerValue value:
                SpawnRandomProjectileSpawner(battle, spawnable, value, skillLevel, skillRange);
                break;
            case ForceMoveTargetEntityValue value: SpawnForceMoveTargetEntity(battle, spawnable, value); break;
        }
    }

    /// <summary>
    /// The test is handed the battle's shared random source, so adding, dropping or moving a call
    /// can change the outcome of later ones.
    /// </summary>
    private static bool IsLucky(Battle battle, SkillEntityValue value) =>
        ProbabilityService.IsSuccess(battle.PseudoRandom, value.SpawnRate);

    /// <summary>
    /// Negative infinity stands for a place that could not be found. Test for it before a position
    /// is used in arithmetic, where it would spread into the result.
    /// </summary>
    private static bool IsNowhere(Vec2 position) => position.Equals(Vec2.NegativeInfinity);

    // Hits without anything that flies.

    public static void SpawnTargetSkill(Battle battle, IEntitySpawnable spawnable, TargetSkillEntityValue entityValue)
    {
        // One test covers the whole group: either all targets are hit or none.
        if (!IsLucky(battle, entityValue))
            return;
        // A null list counts as no targets.
        foreach (var target in spawnable.FindTargets(entityValue) ?? [])
            ApplyAtOnce(battle, spawnable, entityValue, entityValue.Abilities, target);
    }

    /// <summary>
    /// Works through the abilities in list order for one target. The chance and the choice of
    /// targets are the callers' business.
    /// </summary>
    private static void ApplyAtOnce(Battle battle, IEntitySpawnable spawnable, SkillEntityValue value, List<SkillAbilityValue> abilities,
        BattleEntity target)
    {
        var executer = spawnable.Executer;
        // With nothing in flight, the hit happens where the target stands, and its direction is
        // the line from the executer: from (2, 1) to (5, 5) that is (3, 4), not scaled to length
        // 1. Positions are read again for each ability, so one that moves the target affects those
        // after it.
        foreach (var ability in abilities)
            SkillService.ApplyAbility(battle, executer, target, target, spawnable.SkillId, spawnable.SkillSlot, spawnable.ExtraCostUsed,
                value.EntityName, ability, target.Position2D, target.Position2D, target.Position2D - executer.Position2D, executer,
                value.DamageDistributeRate);
    }

    /// <summary>The skill's abilities work at once; the targets walk when the delay is over.</summary>
    public static void SpawnForceMoveTargetEntity(Battle battle, IEntitySpawnable spawnable, ForceMoveTargetEntityValue entityValue)
    {
        if (!IsLucky(battle, entityValue))
            return;
        // One goal is shared by all targets and is fixed before the delay begins. If no walkable
        // node is found, the abilities still work but nobody walks.
        var goal = battle.Ground.Grid.FindNearestCanStayNode(entityValue.WorldPositionToMove, GroundNodeType.WalkAble);
        foreach (var target in spawnable.FindTargets(entityValue) ?? [])
        {
            ApplyAtOnce(battle, spawnable, entityValue, entityValue.Abilities, target);
            // Only a Character can take the move command; any other target is left with the
            // abilities. Each character gets its own coroutine.
            if (target is Character character && goal is not null)
                CoroutineManager.Instance.StartCoroutine(CoMove(battle, character, goal, entityValue.MoveDelay));
        }
    }

    /// <summary>
    /// This is an iterator, so calling it does nothing until the coroutine manager advances it.
    /// </summary>
    private static IEnumerator CoMove(Battle battle, Character character, GroundNode goal, int delay)
    {
        // A delay of zero or less skips the wait, and the command is given on the first step.
        if (delay > 0)
            yield return new WaitForLateUpdate(delay);
        character.SetCurrentForceMoveCommandInfo(new ForceMoveCommandInfo(battle, goal, ForceMoveCommandInfo.PrioritySkill, true, true,
            false, Vec2.Zero));
    }

    // Areas. The chance is tested at each step on the way, so one below certainty counts three or four times.

    public static void SpawnArea(Battle battle, IEntitySpawnable action, AreaEntityValue areaEntityData,
        IHitCheckCouplingProvider? hitCheckCouplingProvider)
    {
        // With a rate of one half, an attached area has to pass three tests and appears in 1 of 8
        // cases; a standing one has to pass four and appears in 1 of 16. Null also comes back when
        // there is no target to follow or the shape isn't supported.
        if (!IsLucky(battle, areaEntityData) || CreateEffectArea(battle, action, areaEntityData) is not EffectArea area)
            return;
        // The coupling is set before the area enters the battle. It is looked up by the current
        // frame and the key; without a provider, AddToCoupling gets null.
        if (!string.IsNullOrEmpty(areaEntityData.HitCheckCouplingKey))
            area.AddToCoupling(hitCheckCouplingProvider?.GetHitCheckCoupling(battle.CurrentFrame, areaEntityData.HitCheckCouplingKey));
        // An attached area exists only if CreateLocalEffectArea found a target, which is why the
        // second search is taken to give one.
        if (IsAttached(areaEntityData))
            battle.AttachArea(area, action.FindTarget(areaEntityData)!);
        else
            battle.AddEffectArea(area);
    }

    /// <summary>
    /// Has to agree with the first arm of the switch in CreateEffectArea. If they differed, an area
    /// built to follow a target could be added as a standing one, or the reverse.
    /// </summary>
    private static bool IsAttached(AreaEntityValue value) =>
        value.AttachEntity && value.TargetCandidateRule.TargetingType == TargetingType.Target;

    public static EffectArea? CreateEffectArea(Battle battle, IEntitySpawnable action, AreaEntityValue entity)
    {
        ArgumentNullException.ThrowIfNull(battle);
        if (!IsLucky(battle, entity))
            return null;
        // AttachEntity counts only when a target is aimed at; an area aimed at a position ignores
        // it. A standing area is still made when its target is missing, with null in its place.
        return entity.TargetCandidateRule.TargetingType switch
        {
            TargetingType.Target when entity.AttachEntity => CreateLocalEffectArea(battle, action, entity),
            TargetingType.Target => CreateWorldEffectArea(battle, action, entity, action.FindTarget(entity)),
            TargetingType.Position => CreateWorldEffectArea(battle, action, entity, null),
            _ => null,
        };
    }

    /// <summary>The area moves with its target; without one there is nothing to follow.</summary>
    public static EffectArea? CreateLocalEffectArea(Battle battle, IEntitySpawnable action, AreaEntityValue areaEntity)
    {
        if (!IsLucky(battle, areaEntity) || action.FindTarget(areaEntity) is not BattleEntity target)
            return null;
        // The id is taken before the shape is looked at, so a value of an unlisted shape uses one
        // up and still gives null.
        var id = battle.Provider.NextId(BattleEntityType.EffectArea);
        var direction = action.FindSpawnDirection(battle, areaEntity);
        var (executer, skillId, slot, extraCost) = (action.Executer, action.SkillId, action.SkillSlot, action.ExtraCostUsed);
        return areaEntity switch
        {
            CircleAreaEntityValue circle => new CircleEffectArea(id, executer, skillId, slot, extraCost, circle, target, direction, target),
            DonutAreaEntityValue donut => new DonutEffectArea(id, executer, skillId, slot, extraCost, donut, target, direction, target),
            FanAreaEntityValue fan => new FanEffectArea(id, executer, skillId, slot, extraCost, fan, target, direction, target),
            ObbAreaEntityValue box => new OBBEffectArea(id, executer, skillId, slot, extraCost, box, target, direction, target),
            _ => null,
        };
    }

    /// <summary>
    /// Finds the id, place and direction, then leaves the building to the overload that takes them
    /// as arguments.
    /// </summary>
    public static EffectArea? CreateWorldEffectArea(Battle battle, IEntitySpawnable action, AreaEntityValue areaEntity,
        BattleEntity? targetEntity)
    {
        if (!IsLucky(battle, areaEntity))
            return null;
        // The order is id, position, direction. The id stays used up even if the chance test in
        // the overload fails.
        var id = battle.Provider.NextId(BattleEntityType.EffectArea);
        var position = action.FindSpawnPosition(battle, areaEntity);
        var direction = action.FindSpawnDirection(battle, areaEntity);
        return CreateWorldEffectArea(battle, id, action.Executer, action.SkillId, action.SkillSlot, action.ExtraCostUsed, areaEntity,
            position, direction, action.GetInitialTargetPosition(), targetEntity);
    }

    /// <summary>
    /// Serves callers that already have an id and a place. It still tests the chance, and the area
    /// it returns is not yet in the battle.
    /// </summary>
    public static EffectArea? CreateWorldEffectArea(Battle battle, EntityId id, BattleEntity executer, int skillId, SkillSlot skillSlot,
        int extraCostUsed, AreaEntityValue value, Vec2 spawnPosition, Vec2 spawnDirection, Vec2 targetPosition, BattleEntity? targetEntity)
    {
        if (!IsLucky(battle, value))
            return null;
        return value switch
        {
            CircleAreaEntityValue circle =>
                new CircleEffectArea(id, executer, skillId, skillSlot, extraCostUsed, circle, spawnPosition, spawnDirection, targetPosition,
                    targetEntity),
            DonutAreaEntityValue donut =>
                new DonutEffectArea(id, executer, skillId, skillSlot, extraCostUsed, donut, spawnPosition, spawnDirection, targetPosition,
                    targetEntity),
            FanAreaEntityValue fan =>
                new FanEffectArea(id, executer, skillId, skillSlot, extraCostUsed, fan, spawnPosition, spawnDirection, targetPosition,
                    targetEntity),
            ObbAreaEntityValue box =>
                new OBBEffectArea(id, executer, skillId, skillSlot, extraCostUsed, box, spawnPosition, spawnDirection, targetPosition,
                    targetEntity),
            _ => null,
        };
    }

    // Projectiles. They enter the battle together, after all of them are built.

    public static List<Projectile>? SpawnProjectile(Battle battle, IEntitySpawnable action, ProjectileEntityValue projectileEntity,
        int skillLevel, long skillRange)
    {
        ArgumentNullException.ThrowIfNull(battle);
        // Null tells the caller that the chance failed; an empty list tells that it passed but
        // nothing could fly.
        if (!IsLucky(battle, projectileEntity))
            return null;
        var projectiles = new List<Projectile>();
        // The cases cast the value to the class that ProjectileType promises, so data in which the
        // two disagree throws at the cast. A type without a case leaves the list empty.
        switch (projectileEntity.ProjectileType)
        {
            case ProjectileTypes.TargetCharacter:
                // Null as the start makes Launch ask for the spawn position once per target, after
                // the projectile and its id have been made.
                foreach (var target in action.FindTargets(projectileEntity) ?? [])
                    Launch(AtCharacter((TargetProjectileEntityValue)projectileEntity, target), null);
                break;
            case ProjectileTypes.TargetPosition:
                // Here the destination is asked for before the spawn position; the Nontarget case
                // does it the other way round. The pattern with var always matches and only names
                // the start, so that Land can test it.
                if (FindDestination() is Vec2 place && action.FindSpawnPosition(battle, projectileEntity) is var start
                    && Land(start, place) is Vec2 end)
                    Launch(new TargetPositionProjectile(NextId(), action.SkillId, action.SkillSlot,
                        (TargetProjectileEntityValue)projectileEntity, action.Executer, end, action, skillRange), start);
                break;
            case ProjectileTypes.Nontarget:
                var origin = action.FindSpawnPosition(battle, projectileEntity);
                // The direction runs from the start to the point that Land gives, not to the raw
                // aim: from (1, 2) to (4, 6) it is (3, 4). The aim goes along as well because a
                // destructible projectile takes it.
                if (FindDestination() is Vec2 aim && Land(origin, aim) is Vec2 goal)
                    Launch(Straight((NontargetProjectileEntityValue)projectileEntity, origin, aim, goal - origin), origin);
                break;
        }
        // Until this loop, searches for further targets and places see a battle without the new
        // projectiles. A character bound to a destructible one is already there.
        foreach (var projectile in projectiles)
            battle.AddProjectile(projectile);
        return projectiles;

        EntityId NextId() => battle.Provider.NextId(BattleEntityType.Projectile);

        // Drops a projectile that has no place to start from, though its id is used up by then.
        // InitTransform comes before the list, so whatever reaches the battle has been placed.
        void Launch(Projectile projectile, Vec2? start)
        {
            var place = start ?? action.FindSpawnPosition(battle, projectileEntity);
            if (IsNowhere(place))
                return;
            projectile.InitTransform(place);
            projectiles.Add(projectile);
        }

        // None when there is nowhere to fly to.
        Vec2? FindDestination() => FindDestinationPoint(action, projectileEntity) is var point
            && (projectileEntity.DestinationType == SpawnPositionTypes.WorldPosition || !IsNowhere(point)) ? point : null;

        // The middle of a side that is gone is nowhere: what flew from or to there would never end.
        Vec2? Land(Vec2 start, Vec2 place) =>
            TransformCalculator.CalcProjectileDestination(battle, action.Executer, projectileEntity, start, place,
            projectileEntity.DestinationWorldPosition, action.GetSkillCommandSelectedTarget(),
            action.GetSkillCommandSelectedPosition()) is var end
            && !IsNowhere(start) && !IsNowhere(end) ? end : null;

        // The bounce class is tested first because it is a TargetProjectileEntityValue too and
        // would otherwise fly as a plain one. It alone takes the skill level here.
        Projectile AtCharacter(TargetProjectileEntityValue value, BattleEntity target) => value is TargetBounceProjectileEntityValue bounce
            ? new TargetCharacterBounceProjectile(NextId(), action.SkillId, action.SkillSlot, bounce, action.Executer, target, action,
                skillRange, skillLevel)
            : new TargetCharacterProjectile(NextId(), action.SkillId, action.SkillSlot, value, action.Executer, target, action, skillRange);

        // Destructible values are picked first, whatever their BounceCondition says; for the rest
        // that condition decides between bouncing and plain.
        Projectile Straight(NontargetProjectileEntityValue value, Vec2 start, Vec2 place, Vec2 direction)
        {
            if (value is NontargetDestructibleProjectileEntityValue destructible)
            {
                var projectile = new NonTargetBounceDestructibleProjectile(NextId(), action.SkillId, action.SkillSlot, destructible,
                    action.Executer, place, direction, skillLevel, action, skillRange);
                // The bound character is spawned at once, at the projectile's start and before the
                // projectile itself enters the battle. Getting none is treated as an error in the
                // data, so a destructible projectile is never returned without one.
                var carrier = battle.SpawnProjectileBoundCharacter(action, destructible.CharacterEntityForStat, start, direction, 0,
                    action.SkillSlot, 0)
                    ?? throw new DataException(
                        $"'{destructible.CharacterEntityForStat.SpawnTemplateId}' can't be bound to the projectile '{value.EntityName}'.");
                // Each of the two holds the other, and both links are set before the projectile is
                // handed back.
                projectile.SetCharacterForStat(carrier);
                carrier.SetProjectile(projectile);
                return projectile;
            }
            return value.BounceCondition != NontargetBounceCondition.None
                ? new NonTargetBounceProjectile(NextId(), action.SkillId, action.SkillSlot, value, action.Executer, direction, skillLevel,
                    action, skillRange)
                : new NonTargetProjectile(NextId(), action.SkillId, action.SkillSlot, value, action.Executer, direction, action,
                    skillRange);
        }
    }

    /// <summary>The player's point wins for skills aimed at a point, the target for all others; each stands in for the other.</summary>
    private static Vec2 FindDestinationPoint(IEntitySpawnable action, ProjectileEntityValue value)
    {
        // When the aimed point is valid, no target is searched for. If both sources fail the
        // result is nowhere, which FindDestination then checks.
        if (value.DestinationType == SpawnPositionTypes.InputPosition)
            return action.GetInitialTargetPosition() is var aimed && !IsNowhere(aimed) ? aimed : TargetPoint();
        return TargetPoint() is var point && !IsNowhere(point) ? point : action.GetInitialTargetPosition();

        // Without a target, the point that the executer's TargetContainer holds is used.
        Vec2 TargetPoint() => action.FindTarget(value)?.Position2D ?? action.Executer.TargetContainer.TargetPosition;
    }

    // Beams and auras.

    public static List<Beam>? SpawnBeam(Battle battle, BattleEntity? chainBeamSpawner, IEntitySpawnable action, BeamEntityValue entityValue,
        int skillLevel, long skillRange)
    {
        ArgumentNullException.ThrowIfNull(battle);
        // As with projectiles, null means a failed chance, while an empty list means there was
        // nothing to aim at.
        if (!IsLucky(battle, entityValue))
            return null;
        var beams = new List<Beam>();
        switch (entityValue.DestinationType)
        {
            case SpawnPositionTypes.Invoker or SpawnPositionTypes.InputBattleEntity or SpawnPositionTypes.BattleEntity:
                // One beam for each target, so no targets means no beams.
                foreach (var target in action.FindTargets(entityValue) ?? [])
                    Add(target);
                break;
            case SpawnPositionTypes.SkillCommandSelectedTarget:
                if (action.GetSkillCommandSelectedTarget() is BattleEntity selected)
                    Add(selected);
                break;
            // The other destination types give exactly one beam, with no target entity.
            default:
                Add(null);
                break;
        }
        return beams;

        void Add(BattleEntity? target)
        {
            // Beams ask for ids of the Projectile type. Each is added as soon as it is built, so a
            // later beam is made with the earlier ones already in the battle.
            var beam = new Beam(battle, battle.Provider.NextId(BattleEntityType.Projectile), action.SkillId, action.SkillSlot, skillLevel,
                entityValue, action.Executer, chainBeamSpawner, target, action, skillRange);
            beams.Add(beam);
            battle.AddBeam(beam);
        }
    }

    public static Aura? SpawnAura(Battle battle, IEntitySpawnable action, AuraEntityValue entityValue)
    {
        ArgumentNullException.ThrowIfNull(battle);
        if (!IsLucky(battle, entityValue))
            return null;
        // Stays null for an aura that nobody carries, which also skips the test for a dead
        // carrier.
        BattleEntity? carrier = null;
        Vec2 position;
        switch (entityValue.SpawnPositionType)
        {
            case SpawnPositionTypes.SkillCommandSelectedPosition:
                position = action.GetSkillCommandSelectedPosition();
                break;
            // These types need a carrier: without one there is no aura, and with one the aura
            // starts where the carrier stands.
            case SpawnPositionTypes.Invoker or SpawnPositionTypes.InputBattleEntity or SpawnPositionTypes.BattleEntity
                or SpawnPositionTypes.SkillCommandSelectedTarget:
                carrier = FindCarrier(action, entityValue);
                if (carrier is null)
                    return null;
                position = carrier.Position2D;
                break;
            default:
                position = action.FindSpawnPosition(battle, entityValue);
                break;
        }
        // With the flag set, a carrier already dead or dying gets no aura. The test stands before
        // the id is taken, so none is used up.
        if (entityValue.RemoveEntityIfAttachSpawnTargetDie && carrier is not null
            && (carrier.HasStatus(HeroStatus.Dead) || carrier.HasStatus(HeroStatus.Dying)))
            return null;
        var target = action.FindTarget(entityValue);
        // The target is optional. Without one, the initial target position of the skill is passed
        // and the last argument is null.
        var aura = new Aura(battle.Provider.NextId(BattleEntityType.Projectile), action.Executer, carrier, action.SkillId, action.SkillSlot,
            action.ExtraCostUsed, entityValue, position, action.FindSpawnDirection(battle, entityValue),
            target?.Position2D ?? action.GetInitialTargetPosition(), target);
        // The aura is added first and initialised afterwards, the reverse of the order in Start,
        // so Initialize runs with the aura already in the battle.
        battle.AddAura(aura);
        aura.Initialize(battle);
        return aura;
    }

    /// <summary>The character that carries an entity along.</summary>
    private static BattleEntity? FindCarrier(IEntitySpawnable action, SkillEntityValue value) => value.SpawnPositionType switch
    {
        SpawnPositionTypes.Invoker => action.Executer,
        SpawnPositionTypes.InputBattleEntity or SpawnPositionTypes.BattleEntity => action.FindTarget(value),
        SpawnPositionTypes.SkillCommandSelectedTarget => action.GetSkillCommandSelectedTarget(),
        _ => null,
    };
}
