using System.Numerics;

namespace Zorv.MinigameShooting;

/// <summary>Where a skill hits, seen from a fighter: x to his right, y ahead of him.</summary>
public abstract class Area : DataAsset
{
    private static readonly List<Collider> bodies = [];
    private static readonly List<Character> characters = [];

    public Vector2 Offset { get; set; }

    public Vector3 GetCenter(Vector3 pos, Vector3 forward) =>
        pos + Flat.Turn(new Vector3(Offset.X, 0, Offset.Y), Flat.AngleOf(forward));

    /// <summary>The next question fills the same list anew.</summary>
    public List<Character> GetContainsCharacters(Vector3 pos, Vector3 forward)
    {
        bodies.Clear();
        characters.Clear();
        Find(GetCenter(pos, forward), Flat.Direction(forward), MGSManager.Instance.UnitLayer, bodies);
        foreach (var body in bodies)
            if (body.GetComponent<CharacterParts>() is CharacterParts part)
                characters.Add(part.Character);
        return characters;
    }

    protected abstract void Find(Vector3 center, Vector3 forward, int layerMask, List<Collider> found);
}

public sealed class CircleArea : Area
{
    public float Radius { get; set; }

    protected override void Find(Vector3 center, Vector3 forward, int layerMask, List<Collider> found) =>
        Physics.OverlapSphere(center, Radius, found, layerMask);
}

/// <summary>Reaches so many degrees to either side, and takes in bodies that only reach across an edge.</summary>
public sealed class FanArea : Area
{
    private static readonly List<RayHit> hits = [];

    public float Radius { get; set; }

    public int Degree { get; set; }

    protected override void Find(Vector3 center, Vector3 forward, int layerMask, List<Collider> found)
    {
        Physics.OverlapSphere(center, Radius, found, layerMask);
        for (var i = found.Count - 1; i >= 0; i--)
            if (Flat.AngleBetween(forward, found[i].Bounds.Center - center) > Degree)
                found.RemoveAt(i);
        if (forward == default || Radius <= 0)
            return;
        foreach (var side in (ReadOnlySpan<int>)[Degree, -Degree])
        {
            hits.Clear();
            Physics.RaycastAll(new Ray(center, Flat.Turn(forward, side)), hits, Radius, layerMask);
            foreach (var hit in hits)
                if (!found.Contains(hit.Collider))
                    found.Add(hit.Collider);
        }
    }
}

public sealed class OBBArea : Area
{
    /// <summary>Across the way that the fighter faces.</summary>
    public float Width { get; set; }

    /// <summary>Along it.</summary>
    public float Height { get; set; }

    protected override void Find(Vector3 center, Vector3 forward, int layerMask, List<Collider> found) =>
        Physics.OverlapBox(center, new Vector3(Width / 2, 0, Height / 2), Flat.Facing(forward), found, layerMask);
}

/// <summary>Directions on the ground. Angles are degrees; a positive one turns ahead (+z) to the right (+x).</summary>
internal static class Flat
{
    private const float Least = 1e-5f;

    /// <summary>Of length 1, or 0 where there is none.</summary>
    public static Vector3 Direction(Vector3 way)
    {
        way.Y = 0;
        var length = way.Length();
        return length > Least ? way / length : default;
    }

    public static float AngleOf(Vector3 forward) => MathF.Atan2(forward.X, forward.Z) * 180 / MathF.PI;

    public static Vector3 Turn(Vector3 way, float degrees)
    {
        var (sin, cos) = MathF.SinCos(degrees * MathF.PI / 180);
        return new Vector3(way.X * cos + way.Z * sin, way.Y, way.Z * cos - way.X * sin);
    }

    public static float AngleBetween(Vector3 one, Vector3 other)
    {
        var lengths = one.Length() * other.Length();
        return lengths < 1e-15f ? 0 : MathF.Acos(Math.Clamp(Vector3.Dot(one, other) / lengths, -1, 1)) * 180 / MathF.PI;
    }

    public static Quaternion Facing(Vector3 forward) => Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.Atan2(forward.X, forward.Z));
}
