namespace Zorv.Battles;

public readonly record struct GroundNodeLocation(int X, int Y)
{
    public override int GetHashCode() => unchecked(Y ^ (X * 397));
}

/// <summary>One point of the navigation grid. A node's identity is its number in the grid's file.</summary>
public sealed class GroundNode : IEquatable<GroundNode>
{
    private readonly int hash;

    /// <summary>An offset or a placeholder.</summary>
    public GroundNode(int x, int y)
    {
        X = x;
        Y = y;
        NodeType = GroundNodeType.NotWalkAble;
        hash = -1;
    }

    public GroundNode(int x, int y, Vec3 position, GroundNodeType type, bool canNotUseSkill, int hash)
    {
        X = x;
        Y = y;
        this.hash = hash;
        Position2D = MathHelper.ConvertToLogic(position);
        PositionHeight = position.Y;
        OriginalNodeType = NodeType = type;
        CanNotUseSkill = canNotUseSkill;
    }

    public int X { get; }
    public int Y { get; }
    public GroundNodeType OriginalNodeType { get; }
    public GroundNodeType NodeType { get; set; }
    public Vec2 Position2D { get; }
    public float PositionHeight { get; }

    /// <summary>Public skills aren't aimed at characters that stand here.</summary>
    public bool CanNotUseSkill { get; }

    /// <summary>The connected region that the node belongs to.</summary>
    public sbyte Layer { get; set; }
    public sbyte OriginalLayer { get; set; }

    /// <summary>Too close to an obstacle that support units can't crash through.</summary>
    public bool TSSBlocked { get; set; }

    /// <summary>
    /// Obstacles beside which no character should stop here, and those that have a cover point here. Never empty: none instead.
    /// </summary>
    public HashSet<GroundObstacle>? CanNotStandByNearObstacles { get; set; }
    public HashSet<GroundObstacle>? CanStandByNearObstacles { get; set; }

    public Vec3 PositionVisual => new(Position2D.X, PositionHeight, Position2D.Y);

    public int Index => hash;

    // Not a number without both: every comparison with it fails.

    public static float DistanceSqr(GroundNode? a, GroundNode? b) =>
        a is null || b is null ? float.NaN : (a.Position2D - b.Position2D).SqrMagnitude;

    public static float DistanceSqr(GroundNode? a, GroundPoint? b) =>
        a is null || b is null ? float.NaN : (a.Position2D - b.Position).SqrMagnitude;

    public static float DistanceSqr(GroundNode? a, Vec2 b) => a is null ? float.NaN : (a.Position2D - b).SqrMagnitude;

    public bool Equals(GroundNode? other) => other is not null && hash == other.hash;

    public override bool Equals(object? obj) => Equals(obj as GroundNode);

    public override int GetHashCode() => hash;

    public static bool operator ==(GroundNode? a, GroundNode? b) => ReferenceEquals(a, b) || (a is not null && a.Equals(b));

    public static bool operator !=(GroundNode? a, GroundNode? b) => !(a == b);
}
