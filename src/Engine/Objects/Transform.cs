/*
 * Holds the tree that places scene objects: local position, rotation and scale are stored, and
 * world values are worked out through the parents when asked for. A setter marks the node and the
 * tree below it dirty, and the next read of LocalToWorld rebuilds the matrices it needs, climbing
 * to the parents. SetParent is the complete move: it unlinks, links, restores the world placement
 * and refreshes activity, while Attach and Detach change nothing but links. A root in a scene
 * stands in that scene's list instead of a parent's.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Engine;

/// Place, rotation and scale below a parent. y points up and z forward, in a left-handed space.
/// World matrices are cached; a change marks the tree below.
public sealed class Transform : Component, IEnumerable<Transform>
{
    private readonly List<Transform> children = [];
    private Vector3 position;
    private Vector3 scale = Vector3.One;
    private Quaternion rotation = Quaternion.Identity;
    private Matrix4x4 world = Matrix4x4.Identity;
    /// <summary>
    /// Reading a node's matrix reads its parents' too, so a clean node has clean parents, and below
    /// a dirty node everything is dirty. MarkDirty relies on this.
    /// </summary>
    private bool isDirty = true;

    public Transform? Parent { get; private set; }

    public Transform Root => Parent is null ? this : Parent.Root;

    public int Count => children.Count;

    public Transform this[int index] => children[index];

    /// Rises whenever the world matrix may have changed since it was last read.
    public int Version { get; private set; }

    public Vector3 LocalPosition
    {
        get => position;
        set { if (position != value) { position = value; MarkDirty(); } }
    }

    public Quaternion LocalRotation
    {
        get => rotation;
        set { if (rotation != value) { rotation = value; MarkDirty(); } }
    }

    public Vector3 LocalScale
    {
        get => scale;
        set { if (scale != value) { scale = value; MarkDirty(); } }
    }

    /// Degrees; applied in the order z, x, y.
    public Vector3 LocalAngles
    {
        get => Angles.FromRotation(rotation);
        set => LocalRotation = Angles.ToRotation(value);
    }

    public Vector3 WorldAngles
    {
        get => Angles.FromRotation(Rotation);
        set => Rotation = Angles.ToRotation(value);
    }

    public Vector3 Position
    {
        get => LocalToWorld.Translation;
        // The parent's inverse undoes its whole placement: below an unturned parent at x = 10 with
        // scale 2, a world x of 14 is stored as 2.
        set => LocalPosition = Parent is null ? value : Vector3.Transform(value, Parent.WorldToLocal);
    }

    public Quaternion Rotation
    {
        get => Parent is null ? rotation : Parent.Rotation * rotation;
        // A quaternion product turns by its right factor first, so the parent's inverse stands on
        // the left. Normalizing keeps rounding errors from building up.
        set => LocalRotation = Parent is null ? value : Quaternion.Normalize(Quaternion.Inverse(Parent.Rotation) * value);
    }

    /// Exact only while no parent is both turned and scaled unevenly.
    public Vector3 WorldScale => Parent is null ? scale : Parent.WorldScale * scale;

    public Vector3 Right => Vector3.Transform(Vector3.UnitX, Rotation);
    public Vector3 Up => Vector3.Transform(Vector3.UnitY, Rotation);

    public Vector3 Forward
    {
        get => Vector3.Transform(Vector3.UnitZ, Rotation);
        set => Rotation = Angles.Look(value, Vector3.UnitY);
    }

    public Matrix4x4 LocalToWorld
    {
        get
        {
            if (!isDirty)
                return world;
            isDirty = false;
            // Vectors are rows here, so factors apply from left to right: scale, rotation,
            // position, and the parent's matrix last.
            var local = Matrix4x4.CreateScale(scale) * Matrix4x4.CreateFromQuaternion(rotation);
            local.Translation = position;
            return world = Parent is null ? local : local * Parent.LocalToWorld;
        }
    }

    /// The zero matrix while the object is scaled to nothing.
    public Matrix4x4 WorldToLocal => Matrix4x4.Invert(LocalToWorld, out var inverse) ? inverse : default;

    public Vector3 ToWorld(Vector3 point) => Vector3.Transform(point, LocalToWorld);
    public Vector3 ToLocal(Vector3 point) => Vector3.Transform(point, WorldToLocal);

    public void LookAt(Vector3 target)
    {
        // From its own place there is no direction to look in, so the rotation stays.
        if (target != Position)
            Rotation = Angles.Look(target - Position, Vector3.UnitY);
    }

    /// Hangs the object below another one, or at the root of its scene. Keeps its world placement unless told otherwise.
    public void SetParent(Transform? parent, bool keepWorld = true)
    {
        // A template's root given null also ends here and stays a template, since it has no parent
        // already.
        if (ReferenceEquals(parent, Parent) || IsDestroyed)
            return;
        if (parent is { IsDestroyed: true })
            throw new InvalidOperationException($"{Name} can't go below a destroyed object");
        // A loop would make Root and the other climbs through the parents run without end.
        if (parent != null && parent.IsBelow(this))
            throw new InvalidOperationException($"{Name} can't go below {parent.Name}, which is part of it");
        // Measured before Detach, since these go through the old parent, and the scene is found
        // through the old root.
        var (place, turn, size) = (Position, Rotation, WorldScale);
        var scene = SceneObject.Scene;
        Detach();
        if (parent != null)
            Attach(parent);
        else
            (scene ?? Scene.Active).Add(SceneObject);
        if (keepWorld)
        {
            Position = place;
            Rotation = turn;
            var outer = parent == null ? Vector3.One : parent.WorldScale;
            LocalScale = new(Ratio(size.X, outer.X), Ratio(size.Y, outer.Y), Ratio(size.Z, outer.Z));
        }
        // The setters skip equal values, so local values that happen to stay the same would leave
        // a matrix cached from the old parent.
        MarkDirty();
        // Comes last, so that hooks called by a change of activity find the new parent and
        // placement.
        SceneObject.RefreshTree();

        // A world size of 2 below an outer scale of 4 gives 0.5. Below a scale of 0 no factor
        // restores the size, so 0 stands in for infinity or NaN.
        static float Ratio(float part, float whole) => whole == 0 ? 0 : part / whole;
    }

    /// True for the object itself, too.
    public bool IsBelow(Transform other)
    {
        for (var node = this; node is not null; node = node.Parent)
            if (ReferenceEquals(node, other))
                return true;
        return false;
    }

    public int SiblingIndex
    {
        get => Siblings.IndexOf(this);
        set
        {
            var siblings = Siblings;
            // Taken out first, so the index counts the others: among three siblings int.MaxValue
            // is clamped to 2, the end of the remaining two.
            siblings.Remove(this);
            siblings.Insert(Math.Clamp(value, 0, siblings.Count), this);
        }
    }

    public void MoveToFront() => SiblingIndex = 0;
    public void MoveToEnd() => SiblingIndex = int.MaxValue;

    /// <summary>
    /// A template's root gets a new list holding itself alone, so its index is 0 and setting it has
    /// no effect.
    /// </summary>
    private List<Transform> Siblings => Parent is not null ? Parent.children : SceneObject.RootScene?.RootTransforms ?? [this];

    /// A child by its name, or something deeper by a path such as "frame/title". Inactive ones count.
    public Transform? Find(string path)
    {
        var slash = path.IndexOf('/');
        var first = slash < 0 ? path.AsSpan() : path.AsSpan(0, slash);
        // A child with the right name that lacks the rest of the path doesn't end the search; the
        // next child of that name is tried.
        foreach (var child in children)
            if (first.SequenceEqual(child.Name) && (slash < 0 ? child : child.Find(path[(slash + 1)..])) is { } found)
                return found;
        return null;
    }

    /// Anywhere below, in hierarchy order. Inactive ones count.
    public Transform? FindDeep(string name)
    {
        foreach (var child in children)
            if ((child.Name == name ? child : child.FindDeep(name)) is { } found)
                return found;
        return null;
    }

    /// <summary>
    /// A foreach over a Transform uses this struct and allocates nothing. Adding, removing or
    /// reordering children meanwhile makes its next step throw.
    /// </summary>
    public List<Transform>.Enumerator GetEnumerator() => children.GetEnumerator();
    IEnumerator<Transform> IEnumerable<Transform>.GetEnumerator() => GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    internal void Attach(Transform parent)
    {
        Parent = parent;
        parent.children.Add(this);
    }

    /// <summary>
    /// Clears the link on both sides, to a parent or to the scene's list, and leaves the object in
    /// no scene until it is attached or added again.
    /// </summary>
    internal void Detach()
    {
        Parent?.children.Remove(this);
        Parent = null;
        SceneObject.RootScene?.Remove(SceneObject);
    }

    /// <summary>
    /// Copies local values, so below a different parent the world placement differs.
    /// </summary>
    internal void CopyPlacement(Transform other)
    {
        (position, rotation, scale) = (other.position, other.rotation, other.scale);
        MarkDirty();
    }

    private void MarkDirty()
    {
        // Sparing the tree below also means that Version rises once for many changes until the
        // matrix is read. Whoever compares versions must read LocalToWorld, or the next change
        // goes unnoticed.
        if (isDirty)
            return;
        isDirty = true;
        Version++;
        foreach (var child in children)
            child.MarkDirty();
    }
}
