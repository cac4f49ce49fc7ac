/*
 * Bodies that physics queries test: boxes, spheres, capsules and triangle meshes. While enabled, a
 * collider stands in the list of Physics, which checks Bounds first and then asks Hit for rays or
 * DistanceTo for other bodies. Convex colliders build a Shape from the current world matrix for
 * each answer, though the box works out rays by itself; a mesh goes through its triangles. Physics
 * also keeps Touching up to date and raises the contact events through the Tell methods.
 */
using System.Numerics;

namespace Zorv.Engine;

/// <summary>A body that rays and queries find, on the layer of its object. It pushes nothing.</summary>
public abstract class Collider : Behaviour
{
    /// <summary>
    /// Transform.Version at which `bounds` was found; -1 marks it as stale, so the next read builds
    /// it anew.
    /// </summary>
    private int boundsVersion = -1;
    private Box3 bounds;

    /// <summary>
    /// Bodies in contact as of the last check. Physics enters and removes a pair on both sides, so
    /// A holds B exactly when B holds A.
    /// </summary>
    internal readonly HashSet<Collider> Touching = [];

    /// <summary>Left out by queries that ask for solid bodies only.</summary>
    public bool IsTrigger { get; set; }

    /// <summary>Another body on a layer that this one's layer meets. Told in physics steps.</summary>
    public event Action<Collider>? Entered;
    public event Action<Collider>? Stayed;
    public event Action<Collider>? Left;

    public Box3 Bounds
    {
        get
        {
            // The matrix must be read so that the next change counts.
            var world = Transform.World;
            // Only a move or a call of Changed costs a rebuild; all reads in between get the
            // stored box.
            if (boundsVersion != Transform.Version)
            {
                bounds = FindBounds(world);
                boundsVersion = Transform.Version;
            }
            return bounds;
        }
    }

    /// <summary>
    /// Physics.FindContacts starts no search from a collider without listeners, but such a body is
    /// still found by one that has them.
    /// </summary>
    internal bool HasListeners => Entered != null || Stayed != null || Left != null;

    /// <summary>To be called when the form itself changed.</summary>
    protected void Changed() => boundsVersion = -1;

    /// <summary>
    /// Must enclose the whole form in world space, since queries drop a collider by this box before
    /// they ask for the exact form.
    /// </summary>
    private protected abstract Box3 FindBounds(Matrix4x4 world);

    /// <summary>Distance along the ray's unit direction and the surface's normal.</summary>
    internal abstract bool Hit(Ray ray, float longest, out float distance, out Vector3 normal);

    /// <summary>
    /// The gap to a shape in world space, 0 or less when they touch. `way` leads from this collider
    /// towards the shape, so Physics.Sweep can use it as the surface's normal.
    /// </summary>
    internal abstract float DistanceTo(in Shape shape, out Vector3 way);

    /// <summary>
    /// An event can only be raised inside the class that declares it, so Physics goes through these
    /// three.
    /// </summary>
    internal void TellEntered(Collider other) => Entered?.Invoke(other);
    internal void TellStayed(Collider other) => Stayed?.Invoke(other);
    internal void TellLeft(Collider other) => Left?.Invoke(other);

    protected internal override void OnEnable() => Physics.Add(this);

    /// <summary>
    /// Removal also tells Left for each contact still open, so listeners aren't left with a body
    /// that is gone.
    /// </summary>
    protected internal override void OnDisable() => Physics.Remove(this);
}

/// <summary>A collider of one convex body.</summary>
public abstract class ConvexCollider : Collider
{
    internal Shape Shape => MakeShape(Transform.World);

    private protected abstract Shape MakeShape(Matrix4x4 world);

    private protected override Box3 FindBounds(Matrix4x4 world) => MakeShape(world).Bounds;

    internal override float DistanceTo(in Shape shape, out Vector3 way) => Shape.Distance(shape, MakeShape(Transform.World), out way);

    /// <summary>
    /// The ray becomes the sweep of a point without size. The hit is closed in on step by step and
    /// counts once the gap is at most 1e-4.
    /// </summary>
    internal override bool Hit(Ray ray, float longest, out float distance, out Vector3 normal) =>
        Physics.Sweep(new Shape(ray.Origin, default, default, default, 0), ray.Direction, longest, this, out distance, out normal);
}

public sealed class BoxCollider : ConvexCollider
{
    private Vector3 center, size = Vector3.One;

    /// <summary>
    /// A new form doesn't alter Transform.Version, so without Changed the old bounds would stay in
    /// use.
    /// </summary>
    [Authored] public Vector3 Center { get => center; set { center = value; Changed(); } }
    [Authored] public Vector3 Size { get => size; set { size = value; Changed(); } }

    /// <summary>
    /// The half axes go through the matrix one by one, so rotation, scale and even shear reach the
    /// box.
    /// </summary>
    private protected override Shape MakeShape(Matrix4x4 world) => new(Vector3.Transform(center, world),
        Vector3.TransformNormal(new(size.X / 2, 0, 0), world), Vector3.TransformNormal(new(0, size.Y / 2, 0), world),
        Vector3.TransformNormal(new(0, 0, size.Z / 2), world), 0);

    internal override bool Hit(Ray ray, float longest, out float distance, out Vector3 normal)
    {
        distance = 0;
        normal = -ray.Direction;
        // A matrix with a scale of 0 on some axis has no inverse; the sweep needs none.
        if (!Matrix4x4.Invert(Transform.World, out var inverse))
            return base.Hit(ray, longest, out distance, out normal);
        // The direction isn't normalized again, so lengths along the local ray equal those in the
        // world. At scale 2, a ray 5 from the middle of a unit box starts at 2.5 with a direction
        // 0.5 long: (2.5 - 0.5) / 0.5 = 4, which is also 5 - 1 in the world.
        var local = new Ray(Vector3.Transform(ray.Origin, inverse), Vector3.TransformNormal(ray.Direction, inverse));
        if (new Box3(center - size / 2, center + size / 2).Hit(local, longest) is not float at)
            return false;
        distance = at;
        // Measured in half sizes, the face that was hit is the axis nearest to 1 or -1, whatever
        // the box's proportions. The lower limit avoids a division by 0 for a flat box.
        var place = (local.At(at) - center) / Vector3.Max(size / 2, new(1e-6f));
        var side = Vector3.Abs(place);
        var face = side.X >= side.Y && side.X >= side.Z ? new Vector3(MathF.Sign(place.X), 0, 0)
            : side.Y >= side.Z ? new(0, MathF.Sign(place.Y), 0) : new(0, 0, MathF.Sign(place.Z));
        // Normals need the transposed inverse: under uneven scale the plain matrix would tilt them
        // off the surface.
        var turned = Vector3.TransformNormal(face, Matrix4x4.Transpose(inverse));
        // A ray that starts inside has at = 0 and no face it came through, so it keeps the normal
        // against its direction.
        if (at > 0 && turned.LengthSquared() > 0)
            normal = Vector3.Normalize(turned);
        return true;
    }
}

public sealed class SphereCollider : ConvexCollider
{
    private Vector3 center;
    private float radius = 0.5f;

    [Authored] public Vector3 Center { get => center; set { center = value; Changed(); } }
    [Authored] public float Radius { get => radius; set { radius = value; Changed(); } }

    private protected override Shape MakeShape(Matrix4x4 world)
    {
        // The shape stays a sphere under uneven scale and takes the largest one: radius 0.5 at
        // scale (1, 3, 2) becomes 1.5.
        var scale = Vector3.Abs(Transform.WorldScale);
        return new(Vector3.Transform(center, world), default, default, default, radius * Math.Max(scale.X, Math.Max(scale.Y, scale.Z)));
    }
}

/// <summary>A capsule that stands along its y axis.</summary>
public sealed class CapsuleCollider : ConvexCollider
{
    private Vector3 center;
    private float radius = 0.5f, height = 2;

    [Authored] public Vector3 Center { get => center; set { center = value; Changed(); } }
    [Authored] public float Radius { get => radius; set { radius = value; Changed(); } }

    /// <summary>With both caps.</summary>
    [Authored] public float Height { get => height; set { height = value; Changed(); } }

    private protected override Shape MakeShape(Matrix4x4 world)
    {
        var scale = Vector3.Abs(Transform.WorldScale);
        // The half axis reaches only to the middle of a cap: height 2 and radius 0.5 give 1 - 0.5
        // = 0.5. A height below twice the radius gives 0, which leaves a sphere. The y scale
        // stretches this line, but not the caps.
        return new(Vector3.Transform(center, world), Vector3.TransformNormal(new(0, Math.Max(0, height / 2 - radius), 0), world), default,
            default, radius * Math.Max(scale.X, scale.Z));
    }
}

/// <summary>Any surface, as triangles in its object's frame.</summary>
public sealed class MeshCollider : Collider
{
    [Authored] private Vector3[] corners = [];
    [Authored] private int[] triangles = [];

    public IReadOnlyList<Vector3> Corners => corners;
    public IReadOnlyList<int> Triangles => triangles;

    /// <summary>Three indices a triangle.</summary>
    public void Set(Vector3[] newCorners, int[] newTriangles)
    {
        // The cast turns negative indices into huge ones, so one comparison covers both ends. Hit
        // and DistanceTo rely on this check and index without their own.
        if (newTriangles.Length % 3 != 0 || newTriangles.Any(index => (uint)index >= newCorners.Length))
            throw new ArgumentException("The triangles name corners that aren't there.", nameof(newTriangles));
        // The arrays are kept, not copied. A later change to the form should come through Set
        // again, so that it is checked and the bounds are renewed.
        corners = newCorners;
        triangles = newTriangles;
        Changed();
    }

    private protected override Box3 FindBounds(Matrix4x4 world)
    {
        // Without corners the box stays inside out, from plus to minus infinity, and Touches fails
        // for it.
        var (min, max) = (new Vector3(float.PositiveInfinity), new Vector3(float.NegativeInfinity));
        foreach (var corner in corners)
        {
            var place = Vector3.Transform(corner, world);
            min = Vector3.Min(min, place);
            max = Vector3.Max(max, place);
        }
        return new(min, max);
    }

    internal override bool Hit(Ray ray, float longest, out float distance, out Vector3 normal)
    {
        // Shrinks with each hit, so a later triangle must be at least as near to replace it.
        distance = longest;
        normal = default;
        var world = Transform.World;
        var isHit = false;
        for (var i = 0; i < triangles.Length; i += 3)
        {
            var a = Vector3.Transform(corners[triangles[i]], world);
            var (ab, ac) = (Vector3.Transform(corners[triangles[i + 1]], world) - a,
                Vector3.Transform(corners[triangles[i + 2]], world) - a);
            var across = Vector3.Cross(ray.Direction, ac);
            // Near 0 when the ray runs along the triangle's plane or the triangle has no area. Its
            // sign isn't tested, so both sides can be hit.
            var slope = Vector3.Dot(ab, across);
            if (MathF.Abs(slope) < 1e-12f)
                continue;
            var from = ray.Origin - a;
            var u = Vector3.Dot(from, across) / slope;
            var other = Vector3.Cross(from, ab);
            var v = Vector3.Dot(ray.Direction, other) / slope;
            var at = Vector3.Dot(ac, other) / slope;
            // u and v are the shares of ab and ac in the hit point, so the point is inside when
            // neither is negative and their sum is at most 1. For corners (0,0,0), (1,0,0),
            // (0,1,0), a ray from (0.25,0.25,1) along -z gives u = v = 0.25 and at = 1.
            if (u < 0 || v < 0 || u + v > 1 || at < 0 || at > distance)
                continue;
            isHit = true;
            distance = at;
            normal = Vector3.Normalize(Vector3.Cross(ab, ac));
            // The order of the corners doesn't matter, as the normal is turned against the ray.
            if (Vector3.Dot(normal, ray.Direction) > 0)
                normal = -normal;
        }
        return isHit;
    }

    internal override float DistanceTo(in Shape shape, out Vector3 way)
    {
        var world = Transform.World;
        // Stays infinite without triangles, so an empty mesh overlaps nothing. Only the surface
        // counts: a body wholly within a closed mesh has a gap to it.
        var least = float.PositiveInfinity;
        way = Vector3.UnitY;
        for (var i = 0; i < triangles.Length; i += 3)
        {
            var triangle = new Shape(Vector3.Transform(corners[triangles[i]], world), Vector3.Transform(corners[triangles[i + 1]], world),
                Vector3.Transform(corners[triangles[i + 2]], world));
            var distance = Shape.Distance(shape, triangle, out var towards);
            if (distance < least)
            {
                least = distance;
                way = towards;
            }
        }
        return least;
    }
}
