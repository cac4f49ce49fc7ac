/*
 * Works out start points, facings and destinations for skill entities and for the guides that
 * preview them. A place is found by GetSpawnPosition and then shifted by
 * CalcOffsetPointByOffsetDirection; a facing goes from GetSpawnDirection through DirectionOrOwn to
 * CalcDirectionByAngleOffset. Projectiles and beams share CalcDestination, which needs the start
 * position first, as offsets may follow the flight. Nothing is stored here, but a random range
 * draws from the battle's PseudoRandom, so such calls affect later draws; guides pass a range of
 * 0.
 */
namespace Zorv.Battles;

/// <summary>
/// Where a skill's entities appear, where they fly to and which way they face. Negative infinity stands for "no place".
/// A confused character takes the sides for each other.
/// </summary>
public static class TransformCalculator
{
    /// <summary>
    /// Compared with a squared length, so it stands for offsets shorter than 0.01: (0.005, 0)
    /// squares to 0.000025 and falls below it.
    /// </summary>
    private const float NoOffsetSquared = 0.0001f;

    /// <summary>
    /// One coordinate at negative infinity is enough, since any sum or difference with such a point
    /// would be useless as a direction.
    /// </summary>
    private static bool IsNowhere(Vec2 position) => float.IsNegativeInfinity(position.X) || float.IsNegativeInfinity(position.Y);

    private static bool IsConfused(BattleEntity executer) => executer.HasStatus(HeroStatus.Confusion);

    /// <summary>
    /// The swap for confusion happens in this and the next three helpers; code that asks
    /// BattleService directly would miss it. The group tag stays the executer's own, and the
    /// opposite question is asked instead.
    /// </summary>
    private static Vec2 AllyCenter(Battle battle, BattleEntity executer) =>
        IsConfused(executer) ? BattleService.GetEnemyCenter(battle, executer.GroupTag)
        : BattleService.GetAllyCenter(battle, executer.GroupTag);

    private static Vec2 EnemyCenter(Battle battle, BattleEntity executer) =>
        IsConfused(executer) ? BattleService.GetAllyCenter(battle, executer.GroupTag)
        : BattleService.GetEnemyCenter(battle, executer.GroupTag);

    /// <summary>
    /// Swapped like the centres, so a confused executer's directions and positions agree on which
    /// side is which.
    /// </summary>
    private static Vec2 AllyToEnemy(Battle battle, BattleEntity executer) =>
        IsConfused(executer) ? BattleService.GetEnemyToAllyDirection(battle, executer.GroupTag)
        : BattleService.GetAllyToEnemyDirection(battle, executer.GroupTag);

    private static Vec2 EnemyToAlly(Battle battle, BattleEntity executer) =>
        IsConfused(executer) ? BattleService.GetAllyToEnemyDirection(battle, executer.GroupTag)
        : BattleService.GetEnemyToAllyDirection(battle, executer.GroupTag);

    /// <summary>
    /// The "or" parts form one pattern, so the test for a missing target applies to all four types,
    /// not just the last. Types that don't use the target are valid even when it is nowhere.
    /// </summary>
    public static bool IsDirectionInvalid(SpawnDirectionTypes directionType, Vec2 targetPosition) =>
        directionType is SpawnDirectionTypes.Input
        or SpawnDirectionTypes.ToTarget or SpawnDirectionTypes.CasterToTarget or SpawnDirectionTypes.TargetToCaster
        && IsNowhere(targetPosition);

    // Positions.

    /// <summary>Scatters by up to `randomRange` centimetres: two draws, or none without a range.</summary>
    public static Vec2 GetSpawnPosition(Battle battle, BattleEntity executer, SpawnPositionTypes spawnPositionType, Vec2 targetPosition,
        Vec2 worldPosition, int randomRange, BattleEntity? skillCommandSelectedTarget, Vec2 skillCommandSelectedPosition)
    {
        var scatter = Vec2.Zero;
        // Skipping the draws matters as much as making them: each one moves the battle's random
        // sequence on, and a needless draw would change every later result.
        if (randomRange != 0)
        {
            // The distance is drawn before the angle, and that order is part of the sequence.
            // Centimetres become units by 0.01, so a draw of 50 lies 0.5 away, turned by up to a
            // full circle.
            var distance = battle.PseudoRandom.Next(0, randomRange);
            scatter = MathHelper.RotateDegree(new Vec2(distance * 0.01f, 0), battle.PseudoRandom.NextFloat() * 360);
        }
        // The switch binds tighter than the plus, so scatter is added to whichever place is
        // chosen. Negative infinity plus a finite scatter stays negative infinity, so "no place"
        // is still recognised afterwards. An unlisted type gives the scatter around zero.
        return scatter + spawnPositionType switch
        {
            SpawnPositionTypes.None or SpawnPositionTypes.Invoker => executer.Position2D,
            SpawnPositionTypes.InputPosition or SpawnPositionTypes.InputBattleEntity or SpawnPositionTypes.BattleEntity => targetPosition,
            SpawnPositionTypes.AliveAllyCenter => AllyCenter(battle, executer),
            SpawnPositionTypes.AliveEnemyCenter => EnemyCenter(battle, executer),
            SpawnPositionTypes.GroundCenter => battle.GroundCenter,
            SpawnPositionTypes.WorldPosition => worldPosition,
            SpawnPositionTypes.SkillCommandSelectedTarget => skillCommandSelectedTarget?.Position2D ?? skillCommandSelectedPosition,
            SpawnPositionTypes.SkillCommandSelectedPosition => skillCommandSelectedPosition,
            _ => Vec2.Zero,
        };
    }

    /// <summary>No place stays no place: an offset from infinity would be no number.</summary>
    public static Vec2 CalcOffsetPointByOffsetDirection(Battle battle, BattleEntity executer, SpawnDirectionTypes directionType,
        Vec2 offset, Vec2 localOrigin, Vec2 targetPosition, Vec2 worldPosition, Vec2 defaultDirection) =>
        offset.Equals(Vec2.Zero) || IsNowhere(localOrigin)
        ? localOrigin
        : MathHelper.LocalToWorldPosition(offset, localOrigin,
            offset.SqrMagnitude < NoOffsetSquared ? defaultDirection
                : GetOffsetForward(battle, executer, directionType, localOrigin, targetPosition, worldPosition, defaultDirection));

    /// <summary>
    /// Gives the forward direction in which a local offset is laid out. It is reached for offsets
    /// that aren't negligible, from an origin that exists.
    /// </summary>
    private static Vec2 GetOffsetForward(Battle battle, BattleEntity executer, SpawnDirectionTypes directionType, Vec2 origin,
        Vec2 targetPosition, Vec2 worldPosition, Vec2 defaultDirection)
    {
        // Must come first: the branches below would subtract from an infinite target.
        if (IsDirectionInvalid(directionType, targetPosition))
            return defaultDirection;
        // A target equal to the origin has no direction of its own, so the default takes its
        // place. Unlisted types, None included, follow the executer's facing, whereas
        // GetSpawnDirection answers Vec2.Up for them.
        return directionType switch
        {
            SpawnDirectionTypes.Input or SpawnDirectionTypes.ToTarget =>
                (targetPosition.Equals(origin) ? defaultDirection : targetPosition - origin).Normalized,
            SpawnDirectionTypes.AllyToEnemy => AllyToEnemy(battle, executer),
            SpawnDirectionTypes.EnemyToAlly => EnemyToAlly(battle, executer),
            SpawnDirectionTypes.AliveAllyCenter => (AllyCenter(battle, executer) - origin).Normalized,
            SpawnDirectionTypes.AliveEnemyCenter => (EnemyCenter(battle, executer) - origin).Normalized,
            SpawnDirectionTypes.WorldPosition => (worldPosition - origin).Normalized,
            SpawnDirectionTypes.CasterToTarget => (targetPosition - executer.Position2D).Normalized,
            SpawnDirectionTypes.TargetToCaster => (executer.Position2D - targetPosition).Normalized,
            _ => executer.Direction,
        };
    }

    /// <summary>
    /// For skills without a given input: the executer's current target position stands in for it.
    /// </summary>
    public static Vec2 CalcAutoSpawnPosition(Battle battle, BattleEntity executer, SkillEntityValue value,
        BattleEntity? skillCommandSelectedTarget, Vec2 skillCommandSelectedPosition) =>
        CalcAutoSpawnPosition(battle, executer, value, executer.TargetPosition, skillCommandSelectedTarget, skillCommandSelectedPosition);

    public static Vec2 CalcAutoSpawnPosition(Battle battle, BattleEntity executer, SkillEntityValue value, Vec2 inputPosition,
        BattleEntity? skillCommandSelectedTarget, Vec2 skillCommandSelectedPosition)
    {
        // Scatter comes in here, before the offset, so the offset starts from the scattered point.
        var position = GetSpawnPosition(battle, executer, value.SpawnPositionType, inputPosition, value.SpawnWorldPosition,
            value.PositionRandomOffsetRange, skillCommandSelectedTarget, skillCommandSelectedPosition);
        // The default direction runs from the executer to the spawn point. With an InputPosition
        // spawn, no scatter and a ToTarget offset, target and origin coincide, so the offset
        // continues along that line: an executer at (0, 0), a target at (4, 0) and a forward
        // offset of 1 lead to a point beyond the target.
        return CalcOffsetPointByOffsetDirection(battle, executer, value.OffsetDirectionType, value.PositionOffset, position, inputPosition,
            value.SpawnWorldPosition, position - executer.Position2D);
    }

    /// <summary>A guide shows the middle of what the skill may hit: it draws nothing.</summary>
    public static Vec2 CalcSkillGuideAutoUsePosition(Battle battle, BattleEntity executer, LevelSkillEntityData entityData,
        Vec2 inputPosition, BattleEntity? skillCommandSelectedTarget, Vec2 skillCommandSelectedPosition)
    {
        // The 0 is the random range. It keeps a preview from moving the battle's random sequence,
        // whatever range the entity itself has.
        var position = GetSpawnPosition(battle, executer, entityData.SpawnPositionType, inputPosition, entityData.SpawnWorldPosition, 0,
            skillCommandSelectedTarget, skillCommandSelectedPosition);
        return CalcOffsetPointByOffsetDirection(battle, executer, entityData.OffsetDirectionType, entityData.PositionOffset, position,
            inputPosition, entityData.SpawnWorldPosition, WayFrom(executer.Position2D, position, executer));
    }

    /// <summary>
    /// Two equal points give no line, so the executer's facing is used. Otherwise the result keeps
    /// the full distance as its length: from (1, 0) to (4, 0) it is (3, 0), not a unit vector.
    /// </summary>
    private static Vec2 WayFrom(Vec2 start, Vec2 end, BattleEntity executer) => end.Equals(start) ? executer.Direction : end - start;

    // Directions.

    /// <summary>A target that is nowhere gives no direction: the executer's own holds.</summary>
    public static Vec2 GetSpawnDirection(Battle battle, BattleEntity executer, SpawnDirectionTypes type, Vec2 targetPosition,
        Vec2 startPosition, Vec2 worldPosition) => type switch
        {
            _ when IsDirectionInvalid(type, targetPosition) => executer.Direction,
            SpawnDirectionTypes.Invoker => executer.Direction,
            SpawnDirectionTypes.Input or SpawnDirectionTypes.ToTarget => (targetPosition - startPosition).Normalized,
            SpawnDirectionTypes.AllyToEnemy => AllyToEnemy(battle, executer),
            SpawnDirectionTypes.EnemyToAlly => EnemyToAlly(battle, executer),
            SpawnDirectionTypes.AliveAllyCenter => HeroService.Heading(executer, AllyCenter(battle, executer)),
            SpawnDirectionTypes.AliveEnemyCenter => HeroService.Heading(executer, EnemyCenter(battle, executer)),
            SpawnDirectionTypes.WorldPosition => (worldPosition - startPosition).Normalized,
            SpawnDirectionTypes.CasterToTarget => HeroService.Heading(executer, targetPosition),
            SpawnDirectionTypes.TargetToCaster => -HeroService.Heading(executer, targetPosition),
            _ => Vec2.Up,
        };

    /// <summary>
    /// Aims at the executer's current target from where it stands, with the origin as world
    /// position.
    /// </summary>
    public static Vec2 CalcAutoSpawnDirection(Battle battle, BattleEntity executer, SkillEntityValue value) =>
        CalcAutoSpawnDirection(battle, executer, value, executer.TargetPosition, executer.Position2D, Vec2.Zero);

    /// <summary>
    /// The base direction is settled first and turned by the entity's angle offset afterwards, so
    /// the angle is relative to the aim and not to the world.
    /// </summary>
    public static Vec2 CalcAutoSpawnDirection(Battle battle, BattleEntity executer, SkillEntityValue value, Vec2 inputPosition,
        Vec2 startPosition, Vec2 worldPosition) =>
        CalcDirectionByAngleOffset(value,
            DirectionOrOwn(battle, executer, value.SpawnDirectionType, inputPosition, startPosition, worldPosition));

    /// <summary>
    /// Takes the same two steps as CalcAutoSpawnDirection but reads the level data, so that the
    /// guide faces as the entity will.
    /// </summary>
    public static Vec2 CalcSkillGuideAutoSpawnDirection(Battle battle, BattleEntity executer, LevelSkillEntityData entityData,
        Vec2 inputPosition, Vec2 startPosition, Vec2 worldPosition) =>
        CalcDirectionByAngleOffset(entityData,
            DirectionOrOwn(battle, executer, entityData.SpawnDirectionType, inputPosition, startPosition, worldPosition));

    private static Vec2 DirectionOrOwn(Battle battle, BattleEntity executer, SpawnDirectionTypes type, Vec2 inputPosition,
        Vec2 startPosition, Vec2 worldPosition)
    {
        // A target on the start point leaves a zero vector. Turning that by an angle would still
        // give zero, so the executer's facing must replace it before the angle offset is applied.
        var direction = GetSpawnDirection(battle, executer, type, inputPosition, startPosition, worldPosition);
        return direction.X == 0 && direction.Y == 0 ? executer.Direction : direction;
    }

    /// <summary>
    /// Entities without an angle offset, and null, turn by 0 degrees and are merely normalized. A
    /// new entity kind with an angle needs an arm here and in the overload for level data, or its
    /// guide and its entity would face different ways.
    /// </summary>
    public static Vec2 CalcDirectionByAngleOffset(SkillEntityValue? value, Vec2 direction) =>
        MathHelper.RotateDegree(direction, value switch
        {
            FanAreaEntityValue fan => fan.AngleOffset,
            ObbAreaEntityValue box => box.AngleOffset,
            NontargetProjectileEntityValue projectile => projectile.AngleOffset,
            SummonEntityValue summon => summon.AngleOffset,
            _ => 0f,
        }).Normalized;

    /// <summary>
    /// Mirrors the overload for entity values, with a further arm for fixed-frame projectiles,
    /// which have their own level data type.
    /// </summary>
    public static Vec2 CalcDirectionByAngleOffset(LevelSkillEntityData? entityData, Vec2 direction) =>
        MathHelper.RotateDegree(direction, entityData switch
        {
            LevelFanAreaEntityData fan => fan.AngleOffset,
            LevelObbAreaEntityData box => box.AngleOffset,
            LevelNontargetProjectileEntityData projectile => projectile.AngleOffset,
            LevelFixedFrameNontargetProjectileEntityData projectile => projectile.AngleOffset,
            LevelSummonEntityData summon => summon.AngleOffset,
            _ => 0f,
        }).Normalized;

    // Destinations.

    public static Vec2 CalcProjectileDestination(Battle battle, BattleEntity executer, ProjectileEntityValue projectile, Vec2 startPosition,
        Vec2 destination, Vec2 worldPosition, BattleEntity? skillCommandSelectedTarget, Vec2 skillCommandSelectedPosition) =>
        CalcDestination(battle, executer, projectile.DestinationType, projectile.DestinationPositionRandomOffsetRange,
            projectile.DestinationOffsetDirectionType, projectile.DestinationPositionOffset, startPosition, destination, worldPosition,
            skillCommandSelectedTarget, skillCommandSelectedPosition);

    /// <summary>
    /// Beams take the same route as projectiles; just the source of the settings differs. The
    /// random range may scatter the end point, so calling this twice for one beam can give two
    /// different ends.
    /// </summary>
    public static Vec2 CalcBeamDestination(Battle battle, BattleEntity executer, BeamEntityValue beam, Vec2 startPosition, Vec2 destination,
        Vec2 worldPosition, BattleEntity? skillCommandSelectedTarget, Vec2 skillCommandSelectedPosition) =>
        CalcDestination(battle, executer, beam.DestinationType, beam.DestinationPositionRandomOffsetRange,
            beam.DestinationOffsetDirectionType, beam.DestinationPositionOffset, startPosition, destination, worldPosition,
            skillCommandSelectedTarget, skillCommandSelectedPosition);

    /// <summary>
    /// Passes 0 as the random range, so the guide shows the unscattered destination and repeated
    /// calls draw nothing.
    /// </summary>
    public static Vec2 CalcSkillGuideProjectileDestination(Battle battle, BattleEntity executer, ProjectileEntityData projectile,
        Vec2 startPosition, Vec2 destination, Vec2 worldPosition, BattleEntity? skillCommandSelectedTarget,
        Vec2 skillCommandSelectedPosition) =>
        CalcDestination(battle, executer, projectile.DestinationType, 0, projectile.DestinationOffsetDirectionType,
            projectile.DestinationPositionOffset, startPosition, destination, worldPosition, skillCommandSelectedTarget,
            skillCommandSelectedPosition);

    /// <summary>
    /// Unscattered for the same reason as the projectile guide: it can be recalculated freely while
    /// the player aims.
    /// </summary>
    public static Vec2 CalcSkillGuideBeamDestination(Battle battle, BattleEntity executer, LevelBeamEntityData beam, Vec2 startPosition,
        Vec2 destination, Vec2 worldPosition, BattleEntity? skillCommandSelectedTarget, Vec2 skillCommandSelectedPosition) =>
        CalcDestination(battle, executer, beam.DestinationType, 0, beam.DestinationOffsetDirectionType,
            beam.DestinationPositionOffset, startPosition, destination, worldPosition, skillCommandSelectedTarget,
            skillCommandSelectedPosition);

    /// <summary>The destination itself serves as the target, so offsets follow the line of flight.</summary>
    private static Vec2 CalcDestination(Battle battle, BattleEntity executer, SpawnPositionTypes type, int randomRange,
        SpawnDirectionTypes offsetDirectionType, Vec2 offset, Vec2 startPosition, Vec2 destination, Vec2 worldPosition,
        BattleEntity? skillCommandSelectedTarget, Vec2 skillCommandSelectedPosition)
    {
        // Here the given destination plays the part of the target position, so the input types
        // return it, while types such as AliveEnemyCenter ignore it.
        var position = GetSpawnPosition(battle, executer, type, destination, worldPosition, randomRange, skillCommandSelectedTarget,
            skillCommandSelectedPosition);
        // The position is passed both as origin and as target. For Input and ToTarget the two are
        // equal, so GetOffsetForward falls back to the default, the way from start to destination.
        // Flying from (0, 0) to (3, 0), that forward is (1, 0). If start and destination coincide,
        // WayFrom supplies the executer's facing.
        return CalcOffsetPointByOffsetDirection(battle, executer, offsetDirectionType, offset, position, position, worldPosition,
            WayFrom(startPosition, position, executer));
    }
}
