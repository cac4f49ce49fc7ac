using System.Numerics;

namespace Zorv.Engine;

/// <summary>The room that a view takes in, as six planes that look inwards.</summary>
internal readonly struct Frustum
{
    private readonly Vector4 left, right, bottom, top, near, far;

    public Frustum(in Matrix4x4 m)
    {
        var (x, y, z, w) = (new Vector4(m.M11, m.M21, m.M31, m.M41), new Vector4(m.M12, m.M22, m.M32, m.M42),
            new Vector4(m.M13, m.M23, m.M33, m.M43), new Vector4(m.M14, m.M24, m.M34, m.M44));
        left = w + x;
        right = w - x;
        bottom = w + y;
        top = w - y;
        near = w + z;
        far = w - z;
    }

    /// <summary>A box by its middle and half its size. Some that lie close beside a corner count as inside.</summary>
    public bool Touches(Vector3 middle, Vector3 half) =>
        Reaches(left, middle, half) && Reaches(right, middle, half) && Reaches(bottom, middle, half) && Reaches(top, middle, half)
        && Reaches(near, middle, half) && Reaches(far, middle, half);

    private static bool Reaches(Vector4 plane, Vector3 middle, Vector3 half)
    {
        var way = plane.AsVector3();
        return Vector3.Dot(way, middle) + plane.W + Vector3.Dot(Vector3.Abs(way), half) >= 0;
    }
}
