/*
 * Boxes and rays for the quick test that rules colliders out before the exact one, and for the box
 * collider's own ray test.
 */
using System.Numerics;

namespace Zorv.Engine;

/// <summary>A box along the axes.</summary>
public readonly record struct Box3(Vector3 Min, Vector3 Max)
{
    public Vector3 Center => (Min + Max) / 2;
    public Vector3 Size => Max - Min;

    /// <summary>
    /// Edges count, so boxes that share only a face touch, and Contains can pass a box without
    /// size.
    /// </summary>
    public bool Touches(Box3 other) =>
        Min.X <= other.Max.X && Max.X >= other.Min.X && Min.Y <= other.Max.Y && Max.Y >= other.Min.Y && Min.Z <= other.Max.Z
        && Max.Z >= other.Min.Z;

    public bool Contains(Vector3 point) => Touches(new Box3(point, point));

    public Box3 With(Box3 other) => new(Vector3.Min(Min, other.Min), Vector3.Max(Max, other.Max));

    /// <summary>Where a ray enters, in lengths of its direction; 0 from inside, null when it misses.</summary>
    public float? Hit(Ray ray, float longest = float.PositiveInfinity)
    {
        var (near, far) = (0f, longest);
        for (var axis = 0; axis < 3; axis++)
        {
            var (from, way) = (ray.Origin[axis], ray.Direction[axis]);
            // A parallel ray never crosses these two faces, and 0 / 0 would give NaN.
            if (way == 0)
            {
                if (from < Min[axis] || from > Max[axis])
                    return null;
                continue;
            }
            var (a, b) = ((Min[axis] - from) / way, (Max[axis] - from) / way);
            // Each axis narrows the stretch inside the box. From x = -3 along +x, a box from -1 to
            // 1 leaves 2 to 4, so 2 is returned.
            near = Math.Max(near, Math.Min(a, b));
            far = Math.Min(far, Math.Max(a, b));
            if (near > far)
                return null;
        }
        return near;
    }
}

public readonly record struct Ray(Vector3 Origin, Vector3 Direction)
{
    public Vector3 At(float distance) => Origin + Direction * distance;
}
