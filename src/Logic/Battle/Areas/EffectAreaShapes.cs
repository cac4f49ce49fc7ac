/*
 * Gives each kind of area the shape that it hits with at a given step. The constructors build the
 * whole shape once from the data, after the base has set position and direction;
 * FindCollisionShape then returns that shape, a scaled copy or a part of it. SectorEffectArea
 * holds the choice of step for fans and rings, while its subclasses only build the shapes. Areas
 * that change shape return null once their steps have run out, and the base then skips the hit.
 */
namespace Zorv.Battles;

public sealed class CircleEffectArea : EffectArea
{
    public CircleEffectArea(EntityId id, BattleEntity invoker, int skillId, SkillSlot skillSlot, int extraCostUsed,
        CircleAreaEntityValue value, Vec2 center, Vec2 direction, Vec2 targetPosition, BattleEntity? targetEntity)
        : base(id, invoker, skillId, skillSlot, extraCostUsed, value, center, direction, targetPosition, targetEntity) =>
        TotalCircle = new Circle(center, value.Radius);

    public CircleEffectArea(EntityId id, BattleEntity invoker, int skillId, SkillSlot skillSlot, int extraCostUsed,
        CircleAreaEntityValue value, BattleEntity positionSource, Vec2 direction, BattleEntity? targetEntity)
        : base(id, invoker, skillId, skillSlot, extraCostUsed, value, positionSource, direction, targetEntity) =>
        TotalCircle = new Circle(InitialPosition, value.Radius);

    public Circle TotalCircle { get; }
    public float Radius => TotalCircle.Radius;

    protected override Shape? FindCollisionShape(int step)
    {
        // Transformations meant for sectors or boxes leave a circle whole. Only an area on the
        // ground hands out the shared TotalCircle; one that follows an entity needs a new circle
        // at the present position.
        if (TransformType is not (AreaTransformTypes.RadiusIncrement or AreaTransformTypes.RadiusDecrement))
            return PositionSource is null ? TotalCircle : new Circle(Position2D, Radius);
        // With radius 6 and a count of 3, a growing circle has radius 2, 4 and 6 at steps 0, 1 and
        // 2, a shrinking one 6, 4 and 2, and step 3 gives null. The step is tested first, so a
        // count of 0 never reaches the division.
        return step >= TransformCount ? null : new Circle(Position2D, Radius / TransformCount * CountRadiusParts(step));
    }
}

/// <summary>A sector whose sweep can go round in parts.</summary>
public abstract class SectorEffectArea : EffectArea
{
    protected SectorEffectArea(EntityId id, BattleEntity invoker, int skillId, SkillSlot skillSlot, int extraCostUsed,
        FanAreaEntityValue value, Vec2 center, Vec2 direction, Vec2 targetPosition, BattleEntity? targetEntity)
        : base(id, invoker, skillId, skillSlot, extraCostUsed, value, center, direction, targetPosition, targetEntity)
    {
    }

    protected SectorEffectArea(EntityId id, BattleEntity invoker, int skillId, SkillSlot skillSlot, int extraCostUsed,
        FanAreaEntityValue value, BattleEntity positionSource, Vec2 direction, BattleEntity? targetEntity)
        : base(id, invoker, skillId, skillSlot, extraCostUsed, value, positionSource, direction, targetEntity)
    {
    }

    /// <summary>The whole shape with its radii scaled.</summary>
    protected abstract Shape CreateScaled(int parts, int count);

    /// <summary>
    /// Angles are in radians and absolute, not relative to Forward.
    /// </summary>
    protected abstract Shape CreateSector(float startAngle, float sweepAngle);

    protected abstract Shape Total { get; }
    /// <summary>
    /// Fixed when the area is made. Sectors of an area that follows an entity move with it but keep
    /// these angles.
    /// </summary>
    protected abstract (float Start, float Sweep) TotalAngles { get; }

    protected override Shape? FindCollisionShape(int step)
    {
        // The box transformations mean nothing to a sector, so it hits whole, at each step and
        // without end.
        if (TransformType is AreaTransformTypes.None or AreaTransformTypes.ObbCenterIncrement or AreaTransformTypes.ObbCenterDecrement)
            return PositionSource is null ? Total : CreateScaled(1, 1);
        if (step >= TransformCount)
            return null;
        if (TransformType is AreaTransformTypes.RadiusIncrement or AreaTransformTypes.RadiusDecrement)
            return CreateScaled(CountRadiusParts(step), TransformCount);
        // The whole sweep is cut into equal parts. With a sweep of 90 degrees and a count of 3,
        // counterclockwise parts begin 0, 30 and 60 degrees after the start, clockwise ones 60, 30
        // and 0.
        var (start, sweep) = TotalAngles;
        var isRound = TransformType is AreaTransformTypes.FanClockwiseRound or AreaTransformTypes.FanCounterClockwiseRound;
        var isClockwise = TransformType is AreaTransformTypes.FanClockWise or AreaTransformTypes.FanClockwiseRound;
        // A round trip spends half of its steps on the way out. For a count of 1 the whole-number
        // half is 0, and Math.Max keeps the division below finite.
        var count = isRound ? Math.Max(1, TransformCount / 2) : TransformCount;
        var part = sweep / count;
        // On the way back the area swings between the two parts where it turned.
        if (isRound && step >= count)
        {
            // A clockwise round trip of 6 steps over 90 degrees goes out through 60, 30 and 0.
            // Steps 3, 4 and 5 become 1, 0 and 1 with the direction reversed, which gives 30, 0
            // and 30. With 8 steps the way out has 4 parts, step 4 becomes 0, and the part at the
            // turn is hit twice running.
            step = step % 2;
            isClockwise = !isClockwise;
        }
        // Clockwise counts down from the end of the sweep, and `step + 1` is there because a
        // sector is given by its lower angle.
        return CreateSector(isClockwise ? start + sweep - part * (step + 1) : start + part * step, part);
    }
}

public sealed class FanEffectArea : SectorEffectArea
{
    private readonly Fan totalFan;

    public FanEffectArea(EntityId id, BattleEntity invoker, int skillId, SkillSlot skillSlot, int extraCostUsed, FanAreaEntityValue value,
        Vec2 center, Vec2 direction, Vec2 targetPosition, BattleEntity? targetEntity)
        : base(id, invoker, skillId, skillSlot, extraCostUsed, value, center, direction, targetPosition, targetEntity) =>
        (totalFan, TotalAngles) = CreateTotal(value);

    public FanEffectArea(EntityId id, BattleEntity invoker, int skillId, SkillSlot skillSlot, int extraCostUsed, FanAreaEntityValue value,
        BattleEntity positionSource, Vec2 direction, BattleEntity? targetEntity)
        : base(id, invoker, skillId, skillSlot, extraCostUsed, value, positionSource, direction, targetEntity) =>
        (totalFan, TotalAngles) = CreateTotal(value);

    protected override Shape Total => totalFan;
    protected override (float Start, float Sweep) TotalAngles { get; }

    private (Fan, (float, float)) CreateTotal(FanAreaEntityValue value)
    {
        // The angles are read back from the finished fan, so the parts that are cut from them
        // agree with the whole shape. The data holds degrees, the shape wants radians.
        var fan = new Fan(InitialPosition, Forward, value.Radius, MathHelper.DegreeToRadian(value.Degree));
        return (fan, (fan.StartAngleInRadian, fan.SweepAngleInRadian));
    }

    /// <summary>
    /// Only the radius changes; the direction and the sweep stay those of the whole fan.
    /// </summary>
    protected override Shape CreateScaled(int parts, int count) =>
        new Fan(Position2D, Forward, totalFan.Radius / count * parts, TotalAngles.Sweep);

    protected override Shape CreateSector(float startAngle, float sweepAngle) =>
        new Fan(Position2D, totalFan.Radius, startAngle, sweepAngle);
}

public sealed class DonutEffectArea : SectorEffectArea
{
    private readonly Donut totalDonut;

    public DonutEffectArea(EntityId id, BattleEntity invoker, int skillId, SkillSlot skillSlot, int extraCostUsed,
        DonutAreaEntityValue value, Vec2 center, Vec2 direction, Vec2 targetPosition, BattleEntity? targetEntity)
        : base(id, invoker, skillId, skillSlot, extraCostUsed, value, center, direction, targetPosition, targetEntity) =>
        (totalDonut, TotalAngles) = CreateTotal(value);

    public DonutEffectArea(EntityId id, BattleEntity invoker, int skillId, SkillSlot skillSlot, int extraCostUsed,
        DonutAreaEntityValue value, BattleEntity positionSource, Vec2 direction, BattleEntity? targetEntity)
        : base(id, invoker, skillId, skillSlot, extraCostUsed, value, positionSource, direction, targetEntity) =>
        (totalDonut, TotalAngles) = CreateTotal(value);

    protected override Shape Total => totalDonut;
    protected override (float Start, float Sweep) TotalAngles { get; }

    private (Donut, (float, float)) CreateTotal(DonutAreaEntityValue value)
    {
        // Needs InitialPosition and Forward, so it can be called only once the base constructor is
        // done.
        var donut = new Donut(InitialPosition, Forward, value.Radius, value.ExcludeRadius, MathHelper.DegreeToRadian(value.Degree));
        return (donut, (donut.StartAngleInRadian, donut.SweepAngleInRadian));
    }

    protected override Shape CreateScaled(int parts, int count) =>
        new Donut(Position2D, Forward, totalDonut.OuterRadius / count * parts, totalDonut.InnerRadius / count * parts, TotalAngles.Sweep);

    protected override Shape CreateSector(float startAngle, float sweepAngle) =>
        new Donut(Position2D, totalDonut.OuterRadius, totalDonut.InnerRadius, startAngle, sweepAngle);
}

/// <summary>A box along its direction. It can hit segment by segment; the segments stay where the box was made.</summary>
public sealed class OBBEffectArea : EffectArea
{
    private readonly OBB totalOBB;
    /// <summary>
    /// Centers of the segments in the order of the steps, so that a step is the index. Empty unless
    /// the box is segmented.
    /// </summary>
    private readonly List<Vec2> collisionShapeCenters = [];
    private readonly float perCollisionHeight;

    public OBBEffectArea(EntityId id, BattleEntity invoker, int skillId, SkillSlot skillSlot, int extraCostUsed, ObbAreaEntityValue value,
        Vec2 center, Vec2 direction, Vec2 targetPosition, BattleEntity? targetEntity)
        : base(id, invoker, skillId, skillSlot, extraCostUsed, value, center, direction, targetPosition, targetEntity) =>
        (totalOBB, perCollisionHeight) = CreateTotal(value);

    public OBBEffectArea(EntityId id, BattleEntity invoker, int skillId, SkillSlot skillSlot, int extraCostUsed, ObbAreaEntityValue value,
        BattleEntity positionSource, Vec2 direction, BattleEntity? targetEntity)
        : base(id, invoker, skillId, skillSlot, extraCostUsed, value, positionSource, direction, targetEntity) =>
        (totalOBB, perCollisionHeight) = CreateTotal(value);

    private bool IsSegmented => TransformType is AreaTransformTypes.ObbCenterIncrement or AreaTransformTypes.ObbCenterDecrement;

    private (OBB, float) CreateTotal(ObbAreaEntityValue value)
    {
        // At least one segment, so that the division holds for a count of 0 or less.
        var count = Math.Max(1, TransformCount);
        var height = value.Height / count;
        if (IsSegmented)
            for (var i = 0; i < count; i++)
            {
                // Distance of a segment's center from the center of the box along its local y
                // axis. With height 9 and 3 segments it is -3, 0 and 3; the decrementing kind
                // negates it and so runs 3, 0 and -3.
                var distance = height * 0.5f - value.Height * 0.5f + height * i;
                collisionShapeCenters.Add(
                    MathHelper.LocalToWorldPosition(new Vec2(0,
                        TransformType == AreaTransformTypes.ObbCenterIncrement ? distance : -distance), InitialPosition, Forward));
            }
        return (new OBB(InitialPosition, Forward, value.Width, value.Height), height);
    }

    protected override Shape? FindCollisionShape(int step)
    {
        // Radius and fan transformations leave the box whole. One on the ground returns the shared
        // box, one that follows an entity a new box at the present position.
        if (!IsSegmented)
            return PositionSource is null ? totalOBB : new OBB(Position2D, Forward, totalOBB.Width, totalOBB.Height);
        // The list has one center even for a count of 0, so the second test is what keeps such an
        // area from hitting.
        return step >= collisionShapeCenters.Count || step >= TransformCount ? null
            : new OBB(collisionShapeCenters[step], Forward, totalOBB.Width, perCollisionHeight);
    }
}
