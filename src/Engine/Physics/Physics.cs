/*
 * Keeps the list of enabled colliders and answers rays, overlaps and box casts against it. Each
 * query filters by layer and trigger, then by bounds, and only then asks the collider for its
 * exact form. Sweep moves a convex body towards one collider and serves both BoxCast and the rays
 * of convex colliders. FindContacts compares the same colliders with each other, remembers pairs
 * in their Touching sets and tells both sides when a contact begins, lasts or ends.
 */
using System.Numerics;
using System.Runtime.InteropServices;

namespace Zorv.Engine;

/// <summary>`Distance` counts from the ray's or the body's start.</summary>
public readonly record struct RayHit(Collider Collider, Vector3 Point, Vector3 Normal, float Distance);

/// <summary>Asks which colliders stand where. Masks hold one bit for each layer.</summary>
public static class Physics
{
    private static readonly List<Collider> Colliders = [];
    /// <summary>
    /// One mask for each of 32 layers; -1 has all bits set, so at first every layer meets every
    /// other and itself.
    /// </summary>
    private static readonly int[] Meets = [.. Enumerable.Repeat(-1, 32)];

    /// <summary>Whether bodies of two layers tell each other of contacts.</summary>
    public static void SetContact(int layer, int other, bool meets)
    {
        // Both masks change together, so HasContact gives the same answer in either order. For
        // layers 1 and 3, Meets[1] gets the bit 8 and Meets[3] the bit 2. Only FindContacts goes
        // by these masks; queries use the mask they are given.
        if (meets)
            (Meets[layer], Meets[other]) = (Meets[layer] | 1 << other, Meets[other] | 1 << layer);
        else
            (Meets[layer], Meets[other]) = (Meets[layer] & ~(1 << other), Meets[other] & ~(1 << layer));
    }

    public static bool HasContact(int layer, int other) => Layers.Holds(Meets[layer], other);

    /// <summary>The nearest hit.</summary>
    public static bool Raycast(Ray ray, out RayHit hit, float longest = float.PositiveInfinity, int mask = -1, bool triggers = true)
    {
        hit = default;
        // Colliders expect a unit direction, which makes distances world lengths. The given one
        // must not be zero, as normalizing that gives NaN.
        var unit = ray with { Direction = Vector3.Normalize(ray.Direction) };
        foreach (var collider in Colliders)
        {
            if (!Counts(collider, mask, triggers) || collider.Bounds.Hit(unit, longest) == null
                || !collider.Hit(unit, longest, out var distance, out var normal))
                continue;
            hit = new RayHit(collider, unit.At(distance), normal, distance);
            // Later colliders must now be hit within this distance, so the last hit stored is the
            // nearest, and bounds farther off are dropped early.
            longest = distance;
        }
        return hit.Collider is not null;
    }

    /// <summary>Every collider on the way, nearest first, into the caller's list.</summary>
    public static void RaycastAll(Ray ray, List<RayHit> hits, float longest = float.PositiveInfinity, int mask = -1, bool triggers = true)
    {
        // Here `longest` stays as given, since hits behind the nearest are wanted too. A collider
        // adds at most one hit, its nearest.
        var unit = ray with { Direction = Vector3.Normalize(ray.Direction) };
        var first = hits.Count;
        foreach (var collider in Colliders)
            if (Counts(collider, mask, triggers) && collider.Bounds.Hit(unit, longest) != null
                && collider.Hit(unit, longest, out var distance, out var normal))
                hits.Add(new RayHit(collider, unit.At(distance), normal, distance));
        // Sorts only what this call added; entries the caller already had keep their places in
        // front.
        CollectionsMarshal.AsSpan(hits)[first..].Sort(static (a, b) => a.Distance.CompareTo(b.Distance));
    }

    /// <summary>
    /// Like the box query below, adds to `found` without emptying it first.
    /// </summary>
    public static void OverlapSphere(Vector3 center, float radius, List<Collider> found, int mask = -1, bool triggers = true) =>
        Overlap(new Shape(center, default, default, default, radius), found, mask, triggers);

    public static void OverlapBox(Vector3 center, Vector3 halfSize, Quaternion rotation, List<Collider> found, int mask = -1,
        bool triggers = true) =>
        Overlap(Box(center, halfSize, rotation), found, mask, triggers);

    /// <summary>Moves a box along a direction until it touches something, or something that `counts`.</summary>
    public static bool BoxCast(Vector3 center, Vector3 halfSize, Quaternion rotation, Vector3 direction, out RayHit hit,
        float longest = float.PositiveInfinity, int mask = -1, bool triggers = true, Func<Collider, bool>? counts = null)
    {
        hit = default;
        var box = Box(center, halfSize, rotation);
        direction = Vector3.Normalize(direction);
        // Half the extent of the turned box along the world axes, so it covers any rotation.
        var half = box.Bounds.Size / 2;
        foreach (var collider in Colliders)
        {
            if (!Counts(collider, mask, triggers))
                continue;
            var bounds = collider.Bounds;
            // Growing the bounds by the box's half extent lets its middle be tested as a mere ray.
            // `counts` is asked after that and before the costly sweep, so it may also see
            // colliders that the box then misses.
            if (new Box3(bounds.Min - half, bounds.Max + half).Hit(new Ray(center, direction), longest) == null
                || counts?.Invoke(collider) == false || !Sweep(box, direction, longest, collider, out var distance, out var normal))
                continue;
            var touching = box.MovedBy(direction * distance);
            // The point is the corner of the box that reaches farthest into the surface; when a
            // face lies flat on it, that is one of the face's corners.
            hit = new RayHit(collider, touching.Farthest(-normal), normal, distance);
            longest = distance;
        }
        return hit.Collider is not null;
    }

    /// <summary>Goes as far as the gap allows, again and again, until the bodies touch or pass each other.</summary>
    internal static bool Sweep(Shape body, Vector3 direction, float longest, Collider target, out float distance, out Vector3 normal)
    {
        distance = 0;
        normal = -direction;
        // The limit ends sweeps that close in too slowly; they count as a miss.
        for (var i = 0; i < 64; i++)
        {
            var gap = target.DistanceTo(body.MovedBy(direction * distance), out var way);
            // `way` is zero when the bodies' cores overlap. Then the normal of the step before
            // stays, or the one against the direction if the body started there.
            if (way.LengthSquared() > 0)
                normal = Vector3.Normalize(way);
            if (gap <= 1e-4f)
                return true;
            // The share of each unit travelled that closes the gap. At 0 or less the body moves
            // sideways or away.
            var approach = -Vector3.Dot(direction, normal);
            if (approach <= 0)
                return false;
            // With a gap of 2 and a direction 60 degrees off the normal, approach is 0.5 and the
            // body goes 4 further.
            distance += gap / approach;
            if (distance > longest)
                return false;
        }
        return false;
    }

    internal static void Add(Collider collider) => Colliders.Add(collider);

    internal static void Remove(Collider collider)
    {
        // Taken off the list before anyone is told, so a query made by a listener no longer finds
        // it.
        Colliders.Remove(collider);
        if (collider.Touching.Count == 0)
            return;
        // Part removes from Touching, which must not change while it is walked; hence the copy.
        foreach (var other in collider.Touching.ToArray())
            Part(collider, other);
    }

    /// <summary>Tells which colliders touch; only for those that have a listener.</summary>
    internal static void FindContacts()
    {
        for (var i = 0; i < Colliders.Count; i++)
        {
            var collider = Colliders[i];
            if (!collider.HasListeners)
                continue;
            // Listeners may disable colliders while they are told, which shifts the list. The loop
            // ends once this collider no longer stands at its index.
            for (var j = 0; j < Colliders.Count && i < Colliders.Count && Colliders[i] == collider; j++)
            {
                var other = Colliders[j];
                // Of two that both have listeners, the earlier one asks.
                if (other == collider || other.HasListeners && j < i)
                    continue;
                // From cheap to costly: layers, boxes, then exact forms. Layers that no longer
                // meet also make this false, which ends a contact that was open. IsTrigger plays
                // no part here.
                var touches = Layers.Holds(Meets[collider.SceneObject.Layer], other.SceneObject.Layer)
                    && collider.Bounds.Touches(other.Bounds) && Touches(collider, other);
                // Add is false for a known pair, which tells a new contact from a lasting one.
                if (touches && collider.Touching.Add(other))
                {
                    other.Touching.Add(collider);
                    collider.TellEntered(other);
                    other.TellEntered(collider);
                }
                else if (touches)
                {
                    collider.TellStayed(other);
                    other.TellStayed(collider);
                }
                else if (collider.Touching.Contains(other))
                {
                    Part(collider, other);
                }
            }
        }
    }

    /// <summary>
    /// Empties the list without telling Left; the layer masks stay as set.
    /// </summary>
    internal static void Reset() => Colliders.Clear();

    private static void Part(Collider one, Collider other)
    {
        // Both sides forget the pair before either is told, so a listener that disables one of
        // them doesn't set off a second Left for it.
        one.Touching.Remove(other);
        other.Touching.Remove(one);
        one.TellLeft(other);
        other.TellLeft(one);
    }

    /// <summary>
    /// DistanceTo needs a convex shape on one side, so whichever collider has one provides it. Two
    /// meshes never touch.
    /// </summary>
    private static bool Touches(Collider one, Collider other) => one is ConvexCollider convex ? other.DistanceTo(convex.Shape, out _) <= 0
        : other is ConvexCollider second && one.DistanceTo(second.Shape, out _) <= 0;

    private static void Overlap(Shape shape, List<Collider> found, int mask, bool triggers)
    {
        var bounds = shape.Bounds;
        foreach (var collider in Colliders)
            if (Counts(collider, mask, triggers) && collider.Bounds.Touches(bounds) && collider.DistanceTo(shape, out _) <= 0)
                found.Add(collider);
    }

    /// <summary>
    /// Turned half axes with a radius of 0, so the corners stay sharp.
    /// </summary>
    private static Shape Box(Vector3 center, Vector3 half, Quaternion turn) => new(center,
        Vector3.Transform(new(half.X, 0, 0), turn), Vector3.Transform(new(0, half.Y, 0), turn), Vector3.Transform(new(0, 0, half.Z), turn),
        0);

    private static bool Counts(Collider collider, int mask, bool triggers) =>
        Layers.Holds(mask, collider.SceneObject.Layer) && (triggers || !collider.IsTrigger);
}
