/*
 * Places the aiming guide for projectile skills and works out whom the shot would hit.
 * SkillGuide.UpdatePosition calls SetTransform on its main process, which turns the aim into a
 * landing place and hands it to Simulation. GetTargetList is asked afterwards and reads the aim
 * and the guide's place back from SkillGuide, so it depends on that order. The base class resolves
 * the aim and the flight path; the subclasses differ in how they gather targets: by destination
 * and the areas brought along, by a corridor up to the goal as well, or by a corridor as long as
 * the flight.
 */
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>Something that flies. The guide stands where it will arrive.</summary>
public abstract class ProjectileSkillTargetProcess(SkillGuide guide, ProjectileEntityData projectile) : SkillGuideProcess(guide, projectile)
{
    /// <summary>Those driven by a speed show the area that they leave behind, and take a selected target for the aimed one.</summary>
    protected bool HasSpeed { get; } = projectile is LevelProjectileEntityData;

    protected ProjectileEntityData Projectile { get; } = projectile;

    /// <summary>
    /// SkillBulletTimeProcess reads this to choose what the finger looks for: with
    /// InputBattleEntity or SkillCommandSelectedTarget it seeks a matching entity before it tries
    /// the ground.
    /// </summary>
    public override SpawnPositionTypes SpawnPositionType => Projectile.DestinationType;

    public override void SetTransform(Vec3 position)
    {
        // The aim is stored before FindAimed runs, because FindOwnTargets goes by
        // SkillGuide.Input2D, which comes from the main process and not from the argument here.
        Input = position;
        var aimed = FindAimed(position);
        if (HasSpeed && Projectile.SplashAreaEntityData is LevelAreaEntityData splash)
        {
            // Place and direction come from the splash here, so the projectile's own destination
            // offset and angle offset below are skipped.
            Simulation(PlaceOf(splash, aimed, aimed), DirectionOf(splash, aimed, Executer.Position2D));
            return;
        }
        var place = TransformCalculator.GetSpawnPosition(Battle, Executer, Projectile.DestinationType, aimed, aimed, 0, null, aimed);
        // The landing place is shifted before the direction is taken, so the flight angle goes by
        // the shifted place and not by the raw aim.
        place = TransformCalculator.CalcOffsetPointByOffsetDirection(Battle, Executer, Projectile.DestinationOffsetDirectionType,
            Projectile.DestinationPositionOffset, place, aimed, aimed, aimed - Executer.Position2D);
        Simulation(place, TransformCalculator.CalcDirectionByAngleOffset(Projectile, place - Executer.Position2D));
    }

    private Vec2 FindAimed(Vec3 position)
    {
        var aimed = MathHelper.ConvertToLogic(position);
        // The order of the cases matters: SkillCommandSelectedTarget with a speed follows the
        // entity at the aim, and without one it drops to the next case, which takes the first of
        // the skill's own targets. When no entity is found the raw aim is used, so the guide still
        // gets a place.
        return Projectile.DestinationType switch
        {
            SpawnPositionTypes.WorldPosition => Projectile.DestinationWorldPosition,
            SpawnPositionTypes.InputBattleEntity => FindBattleEntity(position)?.Position2D ?? aimed,
            SpawnPositionTypes.SkillCommandSelectedTarget when HasSpeed => FindBattleEntity(position)?.Position2D ?? aimed,
            SpawnPositionTypes.SkillCommandSelectedTarget or SpawnPositionTypes.BattleEntity => FindOwnTargets() is [var first, ..]
                ? first.Position2D : aimed,
            _ => aimed,
        };
    }

    protected List<BattleEntity>? FindOwnTargets() => FindTargets(Executer.Position2D, SkillGuide.Input2D - Executer.Position2D);

    /// <summary>
    /// True for a destination that is a picked entity, unless a projectile with a speed has a
    /// splash that spawns at Invoker. For example, InputBattleEntity with such a splash gives false
    /// when HasSpeed is set, and true when it isn't.
    /// </summary>
    protected override bool NeedCheckOriginalNodeType() =>
        Projectile.DestinationType is SpawnPositionTypes.InputBattleEntity or SpawnPositionTypes.SkillCommandSelectedTarget
        && !(HasSpeed && Projectile.SplashAreaEntityData is { SpawnPositionType: SpawnPositionTypes.Invoker });

    /// <summary>Where it starts, which way it flies and how far it is to its goal.</summary>
    protected (Vec2 Start, Vec2 Direction, float Length) FindWay()
    {
        // The start need not be the user's own position, so the way is the destination minus this
        // start. The corridor for extra hits ends at the resulting length; the one for straight
        // flight ignores it.
        var start = PlaceOf(Projectile, SkillGuide.Input2D, SkillGuide.Input2D);
        var way = TransformCalculator.CalcSkillGuideProjectileDestination(Battle, Executer, Projectile, Executer.Position2D,
            SkillGuide.Input2D, Projectile.SpawnWorldPosition, null, SkillGuide.Input2D) - start;
        return (start, way.Normalized, way.Magnitude);
    }
}

/// <summary>
/// Flies to somebody or to a place, and brings areas and other things along. Walls and covers on its way aren't looked at.
/// </summary>
public class TargetProjectileSkillTargetProcess(SkillGuide guide, ProjectileEntityData projectile)
    : ProjectileSkillTargetProcess(guide, projectile)
{
    public override (List<BattleEntity>? Targets, List<BattleEntity>? Factors) GetTargetList()
    {
        // One entity can be added more than once, as the chosen target and again within the
        // splash. SkillGuide merges the lists into sets before it marks anybody.
        var (targets, factors) = (new List<BattleEntity>(), new List<BattleEntity>());
        if (Projectile.DestinationType == SpawnPositionTypes.BattleEntity)
        {
            // Without a list of own targets both results are null, and the areas brought along
            // aren't searched either.
            if (FindOwnTargets() is not List<BattleEntity> chosen)
                return default;
            Add(Projectile, chosen);
        }
        else if (Projectile.DestinationType is SpawnPositionTypes.InputBattleEntity or SpawnPositionTypes.SkillCommandSelectedTarget
            && FindBattleEntity(SkillGuide.Input) is BattleEntity target)
        {
            Add(Projectile, [target]);
        }
        // The first of them that could hit no target ends the search.
        _ = AddAreas() && AddSplash() && AddOthers();
        return (targets, factors);

        void Add(LevelSkillEntityData entity, List<BattleEntity> found)
        {
            // Whoever is found gets marked as a target; only entities with HighlightAndFactor also
            // get their damage factor shown.
            targets.AddRange(found);
            if (entity.HighlightOption == HighlightOption.HighlightAndFactor)
                factors.AddRange(found);
        }

        // TrueForAll stops at the first false. Entries without a LevelAreaEntityData count as true
        // and are passed over, and a missing spawner counts as an empty timeline.
        bool AddAreas() => (Projectile.AreaSpawnerData?.EntityTimeline ?? [])
            .TrueForAll(entry => entry.AreaData is not LevelAreaEntityData area
                || AddWithin(area, RuleOf(area), Arrival(Projectile.SpawnWorldPosition), null));

        // The splash is searched with its own essential rule joined to the projectile's optional
        // rule.
        bool AddSplash() => Projectile.SplashAreaEntityData is not LevelAreaEntityData splash
            || AddWithin(splash, RuleOf(splash.EssentialCandidateRule, Projectile.OptionalCandidateRule),
                Arrival(Projectile.DestinationWorldPosition), null);

        bool AddOthers() => (Projectile.SkillEntitySpawnerData?.EntityTimeline ?? [])
            .TrueForAll(entry => entry.Entity is not LevelSkillEntityData other
            || AddWithin(other, RuleOf(other), Arrival(Projectile.SpawnWorldPosition), HasSpeed ? SkillGuide.Input2D : null));

        bool AddWithin(LevelSkillEntityData entity, TargetCandidateRule rule, Vec2 arrival, Vec2? selected)
        {
            // An entity that isn't to be highlighted is skipped without ending the search.
            if (entity.HighlightOption == HighlightOption.None)
                return true;
            var place = PlaceOf(entity, arrival, selected ?? arrival);
            var direction = place - Executer.Position2D;
            // Null ends the whole search, while an empty list only adds nobody and lets the next
            // entity have its turn.
            if (FindCandidates(rule, long.MaxValue, 0, place, direction) is not List<BattleEntity> found)
                return false;
            if (GuideShapes.Of(entity, place, direction.Normalized) is Body2D body)
                Add(entity, found.FindAll(candidate => candidate.Body.IsCollideNow(body)));
            return true;
        }
    }

    private TargetCandidateRule RuleOf(LevelSkillEntityData entity) =>
        entity.OverrideTargetingRule ? new TargetCandidateRule(entity.EssentialCandidateRule, entity.OptionalCandidateRule)
        : TargetCandidateRule;

    /// <summary>
    /// Measured from where the guide stands now, so the guide must have been placed for the current
    /// aim first.
    /// </summary>
    private Vec2 Arrival(Vec2 worldPosition) =>
        TransformCalculator.CalcOffsetPointByOffsetDirection(Battle, Executer, Projectile.DestinationOffsetDirectionType,
        Projectile.DestinationPositionOffset, SkillGuide.Position2D, SkillGuide.Position2D, worldPosition,
        SkillGuide.Position2D - Executer.Position2D);
}

/// <summary>Hits also what lies on its way.</summary>
public sealed class ExtraHitTargetProjectileSkillTargetProcess(SkillGuide guide, LevelExtraHitTargetProjectileEntityData projectile)
    : TargetProjectileSkillTargetProcess(guide, projectile)
{
    /// <summary>
    /// Built from the projectile's extra-hit data alone, so those on the way may differ in side and
    /// type from the skill's own targets.
    /// </summary>
    private readonly TargetCandidateRule extraHitTargetRule = new(new EssentialCandidateRule
    {
        TargetSide = projectile.ExtraHitCheckTargetSide,
        TargetingType = TargetingType.Target,
        ApplyEntityType = projectile.ExtraHitCheckTargetEntityType,
        MaxTargetCount = -1,
    }, OptionalCandidateRule.Default);

    public override (List<BattleEntity>? Targets, List<BattleEntity>? Factors) GetTargetList()
    {
        var (targets, factors) = base.GetTargetList();
        if (projectile.ExtraHitCheckTargetSide == TargetSideId.None || FindExtraHitTargets() is not { Count: > 0 } hit)
            return (targets, factors);
        // The base gives null lists when it found no own targets; those hit on the way still
        // count, so fresh lists take their place.
        targets = targets ?? [];
        factors = factors ?? [];
        targets.AddRange(hit);
        if (projectile.HighlightOption == HighlightOption.HighlightAndFactor)
            factors.AddRange(hit);
        return (targets, factors);
    }

    private List<BattleEntity>? FindExtraHitTargets()
    {
        var (start, direction, length) = FindWay();
        // The corridor runs from the start to the goal and no further, as wide as the projectile's
        // Height in metres.
        var body = new Body2D(GuideShapes.Corridor(start, direction, MathHelper.ToMeter(projectile.Height), length));
        return FindCandidates(extraHitTargetRule, long.MaxValue, 0, start, direction)?.FindAll(entity => body.IsCollide(entity.Body));
    }

    /// <summary>The guide's first part reaches from the goal back to the start.</summary>
    protected override void Simulation(Vec2 position, Vec2 forward)
    {
        base.Simulation(position, forward);
        if (SkillGuide.Transform.ChildCount == 0)
            return;
        // The length is read from where the guide stands after the base call, so that call has to
        // come first.
        var (way, length) = (SkillGuide.Transform.GetChild(0), (SkillGuide.Position2D - FindWay().Start).Magnitude);
        way.LocalScale = new Vector3(1, 1, length);
        // Half the length backwards centres the part between goal and start. With a length of 6, a
        // part one unit long and centred on its origin is scaled to 6, moved to -3, and covers -6
        // to 0.
        way.LocalPosition = new Vector3(0, 0, length * -0.5f);
    }
}

/// <summary>Flies straight on until something stops it.</summary>
public sealed class NonTargetProjectileSkillTargetProcess(SkillGuide guide, ProjectileEntityData projectile)
    : ProjectileSkillTargetProcess(guide, projectile)
{
    /// <summary>In metres, for those that don't tell.</summary>
    private const float UsualDistance = 200;

    private readonly (bool Piercing, long ExpireDistance) flight = projectile switch
    {
        LevelNontargetProjectileEntityData straight => (straight.Piercing, straight.ExpireDistance),
        LevelFixedFrameNontargetProjectileEntityData straight => (straight.Piercing, straight.ExpireDistance),
        _ => default,
    };

    public override (List<BattleEntity>? Targets, List<BattleEntity>? Factors) GetTargetList()
    {
        if (FindTargets(SkillGuide.Position2D, SkillGuide.Input2D - Executer.Position2D) is not List<BattleEntity> found)
            return default;
        var (start, direction, _) = FindWay();
        // An ExpireDistance of 0 means that none is given, so the corridor becomes 200 metres
        // long.
        var length = flight.ExpireDistance == 0 ? UsualDistance : MathHelper.ToMeter(flight.ExpireDistance);
        var body = new Body2D(GuideShapes.Corridor(start, direction, MathHelper.ToMeter(Projectile.Height), length));
        // Sorted by distance from the user, nearest first; squared distances give the same order.
        // The case below relies on it.
        var hit = EntityTargetFinder.FilterTargets(found, body).OrderBy(entity => (entity.Position2D - Executer.Position2D).SqrMagnitude)
            .ToList();
        // Without piercing the flight ends at the nearest: of three in the corridor only the first
        // is shown, with piercing all three.
        return Shown(flight.Piercing || hit.Count < 2 ? hit : [hit[0]]);
    }
}
