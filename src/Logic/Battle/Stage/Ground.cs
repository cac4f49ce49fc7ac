namespace Zorv.Battles;

/// <summary>The place of one battle: its navigation grid and the script that runs on it.</summary>
public sealed class Ground
{
    public Ground()
    {
    }

    public Ground(GroundGrid grid, GroundStage stage)
    {
        Grid = grid;
        Stage = stage;
    }

    public GroundGrid Grid { get; set; } = null!;

    public GroundStage Stage { get; set; } = null!;

    public int GridNodeLength => Grid?.GroundNodes.Length ?? 0;
}

/// <summary>Compares positions along a heading over the map.</summary>
public sealed class GroundDirection
{
    public Vec2 Direction;

    public Vec2 InverseTransformPoint(Vec2 pos) => MathHelper.PointToLocalSpace(pos, Vec2.Zero, Direction);

    public Vec2 InverseTransformPoint(Vec3 pos) => InverseTransformPoint(MathHelper.ConvertToLogic(pos));

    public bool IsTargetFurtherInMapDirection(Vec2 pivot, Vec2 target, float offset, bool isReverse)
    {
        var from = InverseTransformPoint(pivot).Y + offset;
        var to = InverseTransformPoint(target).Y;
        return isReverse ? to < from : from < to;
    }
}
