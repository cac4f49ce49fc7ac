/*
 * Works out whom a skill would reach while it is being aimed, and hands the result to `Shown`.
 * `GuideShapes` turns skill data into shapes, with lengths converted to metres and degrees passed
 * on as they are. Area and aura guides either take targets straight from `FindTargets` or keep the
 * candidates that touch their shape, depending on where the skill spawns. The beam guide builds a
 * corridor from its start to its destination, and remembers it so that `SetTransform` can turn the
 * guide the same way.
 */
namespace Zorv.Presentation;

/// <summary>The shapes that skills cover, as the battle builds them.</summary>
internal static class GuideShapes
{
    /// <summary>Null for what has no shape on the ground.</summary>
    public static Body2D? Of(LevelSkillEntityData? entity, Vec2 center, Vec2 direction) => entity switch
    {
        LevelCircleAreaEntityData circle => new(new Circle(center, MathHelper.ToMeter(circle.Radius))),
        LevelObbAreaEntityData box => new(new OBB(center, direction, MathHelper.ToMeter(box.Width), MathHelper.ToMeter(box.Height))),
        LevelDonutAreaEntityData donut =>
            new(new Donut(center, direction, MathHelper.ToMeter(donut.Radius), MathHelper.ToMeter(donut.ExcludeRadius), donut.Degree)),
        LevelFanAreaEntityData fan => new(new Fan(center, direction, MathHelper.ToMeter(fan.Radius), fan.Degree)),
        LevelAuraEntityData aura => new(new Circle(center, MathHelper.ToMeter(aura.Radius))),
        _ => null,
    };

    /// <summary>A corridor of that width from one place towards another.</summary>
    public static OBB Corridor(Vec2 start, Vec2 direction, float width, float length) =>
        new(start + direction * (length * 0.5f), direction, width, length);
}

/// <summary>Circles, fans, rings and boxes on the ground.</summary>
public sealed class AreaSkillGuideProcess(SkillGuide guide, LevelAreaEntityData area) : SkillGuideProcess(guide, area)
{
    public override (List<BattleEntity>? Targets, List<BattleEntity>? Factors) GetTargetList()
    {
        var place = PlaceOf(area, SkillGuide.Input2D, SkillGuide.Input2D);
        // Spawning on an entity, the skill goes by the targets found, so no shape is tested.
        if (SpawnPositionType == SpawnPositionTypes.BattleEntity)
            return Shown(FindTargets(place, AimDirection));
        // Either no shape or no candidate list ends it with two nulls. The shape is asked for
        // first, which spares the search when there is none.
        if (GuideShapes.Of(area, place, DirectionOf(area, SkillGuide.Input2D, Executer.Position2D)) is not Body2D body
            || FindCandidates(AimDirection) is not List<BattleEntity> found)
            return default;
        // Before the sorting, so that only entities inside the shape are put in order.
        found.RemoveAll(entity => !entity.Body.IsCollideNow(body));
        TargetingService.Reorder(found, TargetSortRule, Executer, place, SkillGuide.Chance);
        return Shown(found);
    }
}

/// <summary>A circle that goes with somebody, or stays where it was made.</summary>
public sealed class AuraSkillGuideProcess(SkillGuide guide, LevelAuraEntityData aura) : SkillGuideProcess(guide, aura)
{
    /// <summary>
    /// In the data's own unit, not in metres as the shape's radius is.
    /// </summary>
    public override long EntitySkillRange => aura.Radius;

    public override (List<BattleEntity>? Targets, List<BattleEntity>? Factors) GetTargetList()
    {
        var place = PlaceOf(aura, SkillGuide.Input2D, SkillGuide.Input2D);
        if (SpawnPositionType is SpawnPositionTypes.InputBattleEntity or SpawnPositionTypes.BattleEntity
            or SpawnPositionTypes.SkillCommandSelectedTarget)
            return Shown(FindTargets(place, AimDirection));
        // The direction is only there to fill the parameter: an aura becomes a circle, which
        // doesn't use it.
        var body = GuideShapes.Of(aura, place, Vec2.Up);
        return Shown(FindCandidates(AimDirection)?.FindAll(entity => entity.Body.IsCollideNow(body)));
    }
}

/// <summary>From its sender to where it is sent.</summary>
public sealed class BeamSkillGuideProcess(SkillGuide guide, LevelBeamEntityData beam) : SkillGuideProcess(guide, beam)
{
    /// <summary>
    /// The corridor of the last `GetTargetList`; null until that has run.
    /// </summary>
    private OBB? box;

    public override (List<BattleEntity>? Targets, List<BattleEntity>? Factors) GetTargetList()
    {
        var nearest = FindBattleEntity(SkillGuide.Input);
        // Stored even if no candidate is found below, so the guide still turns with the aim.
        box = FindBox();
        if (FindCandidates(TargetCandidateRule, SkillGuide.SkillCard.Action.Range, SkillGuide.SkillCard.Action.Angle, box.Center,
            box.Forward) is not { Count: > 0 } found)
            return default;
        // With `ApplyAbilityOnlyTarget` nobody on the way counts, and only the entity at the input
        // can be added below. Otherwise those in the corridor are put nearest to the executer
        // first; squared distances give the same order as real ones.
        var hit = beam.ApplyAbilityOnlyTarget ? []
            : EntityTargetFinder.FilterTargets(found, new Body2D(box))
            .OrderBy(entity => (entity.Position2D - Executer.Position2D).SqrMagnitude).ToList();
        // Cuts off the farthest: with a maximum of 3 and 5 hit, the two from index 3 on go. Zero
        // or less means no limit.
        if (beam.ApplyAbilityToHitTargetMaxCount > 0 && hit.Count > beam.ApplyAbilityToHitTargetMaxCount)
            hit.RemoveRange(beam.ApplyAbilityToHitTargetMaxCount, hit.Count - beam.ApplyAbilityToHitTargetMaxCount);
        // After the cut, so that the limit can't drop the entity aimed at. Removing it first keeps
        // it from being listed twice.
        if (nearest is not null)
        {
            hit.Remove(nearest);
            hit.Insert(0, nearest);
        }
        return Shown(hit);
    }

    private OBB FindBox()
    {
        var (start, aimed) = (PlaceOf(beam, SkillGuide.Input2D, SkillGuide.Input2D), SkillGuide.Input2D);
        // Where the destination is an entity, the beam is aimed at its position; if none is found,
        // the input point stays.
        if (beam.DestinationType is SpawnPositionTypes.InputBattleEntity or SpawnPositionTypes.SkillCommandSelectedTarget)
            aimed = FindBattleEntity(SkillGuide.Input)?.Position2D ?? aimed;
        else if (beam.DestinationType == SpawnPositionTypes.BattleEntity
            && FindTargets(Executer.Position2D, aimed - Executer.Position2D) is [var first, ..])
            aimed = first.Position2D;
        var way = TransformCalculator.CalcSkillGuideBeamDestination(Battle, Executer, beam, Executer.Position2D, aimed,
            beam.SpawnWorldPosition, null, aimed) - start;
        // The corridor's centre lies half its length along the direction, hence a unit vector:
        // from (0, 0) along (1, 0) with length 10 it is (5, 0).
        return GuideShapes.Corridor(start, way.Normalized, MathHelper.ToMeter(beam.ObbWidth), way.Magnitude);
    }

    /// <summary>The guide looks along the beam as it was shown last.</summary>
    public override void SetTransform(Vec3 position)
    {
        Input = position;
        var aimed = MathHelper.ConvertToLogic(position);
        if (SpawnPositionType == SpawnPositionTypes.InputBattleEntity && FindBattleEntity(position) is BattleEntity target)
            aimed = target.Position2D;
        // Before a corridor has been built, the direction comes from the aimed place and the
        // executer instead.
        Simulation(PlaceOf(beam, aimed, aimed), box?.Forward ?? DirectionOf(beam, aimed, Executer.Position2D));
    }
}
