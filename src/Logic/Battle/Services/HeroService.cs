/*
 * Classifies statuses and behaviours, decides whether cover stops a shot, and measures distances
 * and headings between combatants. It holds no state: it works on its arguments, the character
 * data and the random service that the caller hands in. The status rules build on
 * FindForcedBehavior. CheckBlockedByObstacle gets its chance from GetTerrainBlockRate, which
 * combines terrain factors found through FindTerrainFactors with block rates. Missing entities
 * mostly give neutral results instead of exceptions, but the neutral value differs from method to
 * method.
 */
namespace Zorv.Battles;

/// <summary>What a combatant's statuses and behaviours mean, and how it stands to others and to the terrain.</summary>
public static class HeroService
{
    /// <summary>
    /// Compared with a squared length, so it stands for a distance of 0.00001.
    /// </summary>
    private const float SamePlaceSquared = 1e-10f;

    // Statuses.

    public static bool IsCrowdControl(HeroStatus status) =>
        status is HeroStatus.Dead or HeroStatus.Dying or HeroStatus.Exiled or HeroStatus.Suppressed
        or HeroStatus.Stasis or HeroStatus.Knockback or HeroStatus.Pulling or HeroStatus.Airborn or HeroStatus.Stoned or HeroStatus.Stunned
        or HeroStatus.Groggy
        or HeroStatus.Hit or HeroStatus.Charmed or HeroStatus.Fear or HeroStatus.Polymorph or HeroStatus.ForcedIdle or HeroStatus.Taunted
        or HeroStatus.Confusion
        or HeroStatus.MindControlled or HeroStatus.Silence or HeroStatus.Blind or HeroStatus.Entangle;

    /// <summary>
    /// Panic has a behaviour in the map but is excluded here. This is not the same set as
    /// IsCrowdControl: Paralysis, Emp and Purify force an action without being listed there, while
    /// Silence, Blind and Taunted are listed there and force none.
    /// </summary>
    public static bool IsForcingAction(HeroStatus status) => status != HeroStatus.Panic && FindForcedBehavior(status) != BehaviorType.None;

    public static bool IsInvokerNeeded(HeroStatus status) => status is HeroStatus.Charmed or HeroStatus.Fear or HeroStatus.Taunted;

    /// <summary>
    /// A subset of IsCrowdControl. Stunned, Knockback and Groggy, for instance, count as crowd
    /// control but can't be dispelled.
    /// </summary>
    public static bool IsDispellableCC(HeroStatus status) =>
        status is HeroStatus.Stoned or HeroStatus.Charmed or HeroStatus.Fear or HeroStatus.Polymorph
        or HeroStatus.Taunted or HeroStatus.Confusion or HeroStatus.MindControlled or HeroStatus.Silence;

    /// <summary>
    /// Several statuses share one behaviour, so the status can't be told back from the result.
    /// Charmed, Feared and Wander also count as moving in IsMovingBehavior. None means that the
    /// status dictates nothing, which is what IsForcingAction relies on.
    /// </summary>
    public static BehaviorType FindForcedBehavior(HeroStatus status) => status switch
    {
        HeroStatus.Dead => BehaviorType.Dead,
        HeroStatus.Dying => BehaviorType.Dying,
        HeroStatus.Exiled or HeroStatus.Suppressed or HeroStatus.Airborn or HeroStatus.Stunned => BehaviorType.Stunned,
        HeroStatus.Stasis or HeroStatus.Stoned => BehaviorType.Stasis,
        HeroStatus.Knockback => BehaviorType.Knockback,
        HeroStatus.Pulling => BehaviorType.Pulling,
        HeroStatus.Paralysis => BehaviorType.Paralysis,
        HeroStatus.Emp => BehaviorType.Emp,
        HeroStatus.Purify => BehaviorType.Purify,
        HeroStatus.Groggy => BehaviorType.Groggy,
        HeroStatus.Hit => BehaviorType.Hit,
        HeroStatus.Panic => BehaviorType.Panic,
        HeroStatus.Charmed => BehaviorType.Charmed,
        HeroStatus.Fear => BehaviorType.Feared,
        HeroStatus.Polymorph => BehaviorType.Wander,
        HeroStatus.ForcedIdle => BehaviorType.Idle,
        _ => BehaviorType.None,
    };

    /// <summary>No character row gives a status for good at present.</summary>
    public static List<HeroStatus>? GetPermanentStatus(CharacterExcel excel) => null;

    // Behaviours.

    public static bool IsNormalAttackBehavior(BehaviorType behavior) =>
        behavior is >= BehaviorType.NormalAttack01 and <= BehaviorType.NormalAttack10 or BehaviorType.MetamorphNormalAttack01;

    public static bool IsExSkillUseBehavior(BehaviorType behavior) =>
        behavior is >= BehaviorType.UseExSkill01 and <= BehaviorType.UseExSkill10;

    public static bool IsPublicSkillUseBehavior(BehaviorType behavior) =>
        behavior is >= BehaviorType.UsePublicSkill01 and <= BehaviorType.UsePublicSkill10;

    /// <summary>
    /// Relies on the order of the enum: whatever is declared with a value between the two ends
    /// counts as skill use, so a new member placed there changes the answer.
    /// </summary>
    public static bool IsSkillUseBehavior(BehaviorType behavior) =>
        behavior is >= BehaviorType.NormalAttack01 and <= BehaviorType.UsePublicSkill10;

    public static bool IsMovingBehavior(BehaviorType behavior) =>
        behavior is BehaviorType.Move or BehaviorType.MoveToFormationBeacon or BehaviorType.Walk
        or BehaviorType.Seek or BehaviorType.Flee or BehaviorType.Evade or BehaviorType.Wander or BehaviorType.SeekPosition
        or BehaviorType.Feared
        or BehaviorType.Charmed or BehaviorType.Following;

    /// <summary>
    /// MetamorphNormalAttack01 has no arm of its own here, although IsNormalAttackBehavior names it
    /// separately.
    /// </summary>
    public static SkillType GetSkillType(BehaviorType behavior) => behavior switch
    {
        >= BehaviorType.NormalAttack01 and <= BehaviorType.NormalAttack10 => SkillType.Normal,
        >= BehaviorType.UseExSkill01 and <= BehaviorType.UseExSkill10 => SkillType.Ex,
        >= BehaviorType.UsePublicSkill01 and <= BehaviorType.UsePublicSkill10 => SkillType.Public,
        _ => SkillType.None,
    };

    /// <summary>
    /// Only these two slots are settled here; the rest go to SkillService.FindBehaviorType.
    /// </summary>
    public static BehaviorType GetBehaviorType(SkillSlot slot) => slot switch
    {
        SkillSlot.EnterBattleGround => BehaviorType.EnterGround,
        SkillSlot.MetamorphNormalAttack => BehaviorType.MetamorphNormalAttack01,
        _ => SkillService.FindBehaviorType(slot),
    };

    // Terrain. Only characters and supporters are used to one; a grade is theirs for each topography.

    /// <summary>Whether the target's cover takes the shot. What is certain or impossible draws nothing.</summary>
    public static bool CheckBlockedByObstacle(IPseudoRandomService random, BattleEntity? shooter, BattleEntity? target,
        SkillApplyType skillApplyType, StageTopography stageTopography, out GroundObstacle? linkedObstacle)
    {
        // A false result doesn't imply null: once the target is a character and the shot can be
        // blocked, the linked obstacle is handed out even if it is destroyed or fails to stop the
        // shot.
        linkedObstacle = null;
        if (skillApplyType is SkillApplyType.None or SkillApplyType.Hitscan || target is not Character character)
            return false;
        linkedObstacle = character.GetLinkedObstacle();
        if (linkedObstacle is not { IsDestroyed: false } obstacle)
            return false;
        // AlwaysBlocked has to come first, or the Shelter arm would catch it and leave it to
        // chance. Shelter rolls against the other types that get this far, Cover only against
        // Direct. Each roll takes from the caller's random service, so adding or dropping one
        // would shift later results.
        return (obstacle.ObstacleCoverType, skillApplyType) switch
        {
            (ObstacleCoverType.Shelter or ObstacleCoverType.Cover, SkillApplyType.AlwaysBlocked) => true,
            (ObstacleCoverType.Shelter, _) or (ObstacleCoverType.Cover, SkillApplyType.Direct) =>
                ProbabilityService.IsSuccess(random, GetTerrainBlockRate(stageTopography, shooter, target, obstacle)),
            _ => false,
        };
    }

    /// <summary>
    /// The target's terrain factor less the shooter's, plus the block rates of target and obstacle:
    /// 1000 - 300 + 500 + 2000 gives 3200. The sum is not clamped here and can be negative.
    /// </summary>
    public static long GetTerrainBlockRate(StageTopography stageTopography, BattleEntity? shooter, BattleEntity? target,
        GroundObstacle blockedBy) =>
        GetTerrainBlockFactor(stageTopography, target) - GetTerrainShotFactor(stageTopography, shooter)
        + (target is Character or SupportActor ? target.CurrentStat[StatType.BlockRate] : 0) + blockedBy.CurrentStat[StatType.BlockRate];

    /// <summary>
    /// Every topography other than Indoor and Outdoor is treated as street.
    /// </summary>
    public static StatType GetTerrainAdaptationStatType(StageTopography stageTopography) => stageTopography switch
    {
        StageTopography.Indoor => StatType.IndoorBattleAdaptation,
        StageTopography.Outdoor => StatType.OutdoorBattleAdaptation,
        _ => StatType.StreetBattleAdaptation,
    };

    /// <summary>
    /// Picks the row by the topography and by the entity's current adaptation stat for it, so a
    /// change to that stat changes the factors at once. Null lets each caller choose its own
    /// default.
    /// </summary>
    private static TerrainAdaptationFactorExcel? FindTerrainFactors(StageTopography stageTopography, BattleEntity? entity) =>
        entity is Character or SupportActor
        ? DataManager.Need<CharacterData>()
        .GetTerrainAdaptationFactorExcel(stageTopography, entity.CurrentStat[GetTerrainAdaptationStatType(stageTopography)])
        : null;

    public static BasisPoint GetTerrainAccuracyFactor(StageTopography stageTopography, BattleEntity? shooter) =>
        new(FindTerrainFactors(stageTopography, shooter)?.AccuracyFactor ?? 0);

    public static BasisPoint GetTerrainDodgeFactor(StageTopography stageTopography, BattleEntity? target) =>
        new(FindTerrainFactors(stageTopography, target)?.DodgeFactor ?? 0);

    public static long GetTerrainShotFactor(StageTopography stageTopography, BattleEntity? shooter) =>
        FindTerrainFactors(stageTopography, shooter)?.ShotFactor ?? 0;

    public static long GetTerrainBlockFactor(StageTopography stageTopography, BattleEntity? target) =>
        FindTerrainFactors(stageTopography, target)?.BlockFactor ?? 0;

    /// <summary>
    /// Falls back to BasisPoint.Multiplier where the other factors fall back to 0.
    /// </summary>
    public static long GetTerrainAttackPowerFactor(StageTopography stageTopography, BattleEntity? target) =>
        FindTerrainFactors(stageTopography, target)?.AttackPowerFactor ?? BasisPoint.Multiplier;

    // Distances, from body to body.

    public static float Distance(BattleEntity? hero01, BattleEntity? hero02) => hero01 is null || hero02 is null ? 0
        : MathF.Max(0, Vec2.Distance(hero01.Position2D, hero02.Position2D) - hero01.BodyRadius - hero02.BodyRadius);

    /// <summary>
    /// A missing character gives NaN, with which every ordering comparison is false; the overload
    /// for two entities gives 0 instead. The distance runs from the edge of the body, so a point 5
    /// away from a body of radius 0.5 is at 4.5, and one inside it at 0.
    /// </summary>
    public static float Distance(BattleEntity? character, Vec2 targetPosition) =>
        character is null ? float.NaN : MathF.Max(0, Vec2.Distance(character.Position2D, targetPosition) - character.BodyRadius);

    /// <summary>
    /// The null tests are needed because Distance would report 0, as if the two touched. With an
    /// entity missing, both this and IsDistanceSmaller are false, so neither is the negation of the
    /// other.
    /// </summary>
    public static bool IsDistanceGreater(BattleEntity? hero01, BattleEntity? hero02, float dist) =>
        hero01 is not null && hero02 is not null && MathHelper.AlmostGreater(Distance(hero01, hero02), dist);

    public static bool IsDistanceSmaller(BattleEntity? hero01, BattleEntity? hero02, float dist) =>
        hero01 is not null && hero02 is not null && MathHelper.AlmostLess(Distance(hero01, hero02), dist);

    // Averages over the members that make up a side. Asked every frame, so they walk by index.

    private static bool Counts(BattleEntity entity) =>
        entity is not (SummonedCharacter or ProjectileBoundCharacter or Character { IsNPC: true });

    /// <summary>
    /// The mean is not normalised: (1, 0) and (0, 1) give (0.5, 0.5), and opposite directions
    /// cancel out to zero. A null list gives zero as well.
    /// </summary>
    public static Vec2 CalcDirectionAverage(IReadOnlyList<BattleEntity>? entities)
    {
        var (sum, count) = (Vec2.Zero, 0);
        for (var i = 0; i < (entities?.Count ?? 0); i++)
            if (Counts(entities![i]))
            {
                sum = sum + entities[i].Direction;
                count = count + 1;
            }
        return count == 0 ? Vec2.Zero : sum / count;
    }

    public static Vec2 CalcPositionCenter(IReadOnlyList<BattleEntity>? entities)
    {
        // Null is told apart from a list in which nobody counts: the first gives negative
        // infinity, the second zero.
        if (entities is null)
            return Vec2.NegativeInfinity;
        var (sum, count) = (Vec2.Zero, 0);
        for (var i = 0; i < entities.Count; i++)
            if (Counts(entities[i]))
            {
                sum = sum + entities[i].Position2D;
                count = count + 1;
            }
        return count == 0 ? Vec2.Zero : sum / count;
    }

    // Headings.

    public static Vec2 Heading(BattleEntity battleEntity, Vec2 targetPosition)
    {
        ArgumentNullException.ThrowIfNull(battleEntity);
        var way = targetPosition - battleEntity.Position2D;
        // A vector this short has no dependable direction, so the entity keeps the one it has.
        return way.SqrMagnitude < SamePlaceSquared ? battleEntity.Direction : way.Normalized;
    }

    public static Vec2 HeadingTarget(BattleEntity battleEntity)
    {
        ArgumentNullException.ThrowIfNull(battleEntity);
        return battleEntity.TargetContainer.HasTarget ? Heading(battleEntity, battleEntity.TargetContainer.TargetPosition)
            : battleEntity.Direction;
    }
}
