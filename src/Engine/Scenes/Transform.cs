/*
 * Holds an object's local position, rotation and scale and its place in the tree of parents and
 * children, and works out the world matrix only when it is read. A local change goes through Mark,
 * which makes the cached matrices of the whole subtree stale; WorldNow then refreshes from the
 * topmost stale ancestor down. Directions, conversions and the world setters build on those two.
 * SetParent changes links, scene roots and local values together, marks the subtree and then tells
 * the components. Vectors are rows, so a world matrix is the local one times the parent's.
 */
using System.Numerics;
using System.Runtime.InteropServices;

namespace Zorv.Engine;

/// <summary>Where an object stands, in its parent's frame. World matrices are cached; a change marks the subtree.</summary>
public sealed class Transform : Component
{
    /// <summary>
    /// Shared by the transforms that never had a child, to spare each an empty list. Nothing may be
    /// added to it: SetParent gives a parent its own list first.
    /// </summary>
    private static readonly List<Transform> NoChildren = [];

    private List<Transform> children = NoChildren;
    private Vector3 localPosition;
    private Quaternion localRotation = Quaternion.Identity;
    private Vector3 localScale = Vector3.One;
    private Matrix4x4 world = Matrix4x4.Identity;
    private Quaternion turn;
    /// <summary>
    /// True from the start, so the first read builds the matrix and changes before it raise no
    /// version.
    /// </summary>
    private bool stale = true;

    /// <summary>`turn` holds the rotation in the world; never while the matrix is stale.</summary>
    private bool knowsTurn;

    /// <summary>Hears of each change that raises the version.</summary>
    internal Widget? Widget;

    /// <summary>Rises whenever the world matrix may have changed since it was last read.</summary>
    public int Version { get; private set; }

    public Transform? Parent { get; private set; }

    public int ChildCount => children.Count;

    public Transform GetChild(int index) => children[index];

    /// <summary>
    /// A copy, so a caller can walk it while children join or leave the list.
    /// </summary>
    internal Transform[] Snapshot() => children.Count == 0 ? [] : [.. children];

    public Vector3 LocalPosition
    {
        get => localPosition;
        set
        {
            // An equal value leaves the subtree's matrices, the version and the widget alone.
            if (localPosition == value)
                return;
            localPosition = value;
            Mark();
        }
    }

    public Quaternion LocalRotation
    {
        get => localRotation;
        set
        {
            if (localRotation == value)
                return;
            localRotation = value;
            Mark();
        }
    }

    public Vector3 LocalScale
    {
        get => localScale;
        set
        {
            if (localScale == value)
                return;
            localScale = value;
            Mark();
        }
    }

    /// <summary>Degrees about x, y and z, applied z first.</summary>
    public Vector3 LocalEuler
    {
        get => Angles.ToEuler(localRotation);
        set => LocalRotation = Angles.FromEuler(value);
    }

    public Matrix4x4 World => WorldNow;

    /// <summary>The same without a copy, until the next change.</summary>
    public ref readonly Matrix4x4 WorldNow
    {
        get
        {
            if (stale)
            {
                // Asking the parent refreshes it first, and so on up to the root. A fresh matrix
                // thus never stands below a stale one, which Mark relies on.
                if (Parent is null)
                    world = LocalMatrix();
                else
                    Place(Parent.WorldNow);
                stale = false;
            }
            return ref world;
        }
    }

    /// <summary>The product of the local matrix and the parent's, row by row; the last column is always the same.</summary>
    private void Place(in Matrix4x4 above)
    {
        var (right, up, forward) = (above.X, above.Y, above.Z);
        // The local position measured along the parent's axes. With a parent at x 10, scaled by 2,
        // a local x of 3 lands at 3 * 2 + 10 = 16.
        world.W = right * localPosition.X + up * localPosition.Y + forward * localPosition.Z + above.W;
        if (localRotation.IsIdentity)
        {
            world.X = right * localScale.X;
            world.Y = up * localScale.Y;
            world.Z = forward * localScale.Z;
            return;
        }
        // The rows a unit quaternion gives as a matrix, each multiplied with the parent's axes at
        // once. A quarter turn about z has zz = wz = 0.5, so the X row becomes the parent's up.
        // The result must agree with LocalMatrix, which serves the roots.
        var (x, y, z, w) = (localRotation.X, localRotation.Y, localRotation.Z, localRotation.W);
        var (xx, yy, zz) = (x * x, y * y, z * z);
        var (xy, xz, yz) = (x * y, x * z, y * z);
        var (wx, wy, wz) = (w * x, w * y, w * z);
        world.X = (right * (1 - 2 * (yy + zz)) + up * (2 * (xy + wz)) + forward * (2 * (xz - wy))) * localScale.X;
        world.Y = (right * (2 * (xy - wz)) + up * (1 - 2 * (zz + xx)) + forward * (2 * (yz + wx))) * localScale.Y;
        world.Z = (right * (2 * (xz + wy)) + up * (2 * (yz - wx)) + forward * (1 - 2 * (yy + xx))) * localScale.Z;
    }

    internal Matrix4x4 Local => LocalMatrix();

    /// <summary>From this frame's inside into its parent's; most things aren't turned at all.</summary>
    internal void PlaceBelow(ref Matrix4x4 place)
    {
        if (!localRotation.IsIdentity)
        {
            place *= LocalMatrix();
            return;
        }
        // Here the local matrix stands on the right, so the scale hits the columns, not the rows
        // as in LocalMatrix. It has to come before the position, which must stay unscaled. Adding
        // the position to the last row alone is enough only while the last column of `place` is 0,
        // 0, 0, 1.
        if (localScale != Vector3.One)
        {
            var scale = new Vector4(localScale, 1);
            place = new Matrix4x4 { X = place.X * scale, Y = place.Y * scale, Z = place.Z * scale, W = place.W * scale };
        }
        place.W += new Vector4(localPosition, 0);
    }

    /// <summary>What three products of matrices would give, for a fifth of their time; most things aren't turned at all.</summary>
    private Matrix4x4 LocalMatrix()
    {
        var (scale, place) = (localScale, localPosition);
        if (localRotation.IsIdentity)
            return new Matrix4x4(scale.X, 0, 0, 0, 0, scale.Y, 0, 0, 0, 0, scale.Z, 0, place.X, place.Y, place.Z, 1);
        // Scale first, then turn, then move: each row of the rotation is multiplied by the scale
        // of its own axis, and the position stays untouched in the last row.
        var turn = Matrix4x4.CreateFromQuaternion(localRotation);
        return new Matrix4x4(
            turn.M11 * scale.X, turn.M12 * scale.X, turn.M13 * scale.X, 0,
            turn.M21 * scale.Y, turn.M22 * scale.Y, turn.M23 * scale.Y, 0,
            turn.M31 * scale.Z, turn.M32 * scale.Z, turn.M33 * scale.Z, 0,
            place.X, place.Y, place.Z, 1);
    }

    public Vector3 Position
    {
        get => WorldNow.Translation;
        // Below a parent that is scaled to nothing, ToLocal gives zero, and so the local position
        // becomes zero.
        set => LocalPosition = Parent is null ? value : Parent.ToLocal(value);
    }

    public Quaternion Rotation
    {
        get
        {
            if (knowsTurn)
                return turn;
            // Quaternions multiply the other way round from the matrices here: the right one turns
            // first. Normalizing keeps rounding errors from growing down a deep tree.
            turn = Parent is null ? localRotation : Quaternion.Normalize(Parent.Rotation * localRotation);
            // Mark stops at a stale transform and wouldn't clear this flag, so a turn found while
            // the matrix is stale is worked out anew at each read.
            knowsTurn = !stale;
            return turn;
        }
        // Takes the parent's turn off again: under a parent turned 30 degrees about z, a wanted 90
        // is stored as 60.
        set => LocalRotation = Parent is null ? value : Quaternion.Normalize(Quaternion.Inverse(Parent.Rotation) * value);
    }

    /// <summary>Exact only while no parent is both turned and scaled unevenly.</summary>
    public Vector3 WorldScale => Parent is null ? localScale : Parent.WorldScale * localScale;

    /// <summary>Degrees about x, y and z in the world.</summary>
    public Vector3 Euler
    {
        get => Angles.ToEuler(Rotation);
        set => Rotation = Angles.FromEuler(value);
    }

    public Transform Root => Parent is null ? this : Parent.Root;

    /// <summary>
    /// The rows of the world matrix are the object's axes, as long as its scale, hence the
    /// normalizing.
    /// </summary>
    public Vector3 Right => Vector3.Normalize(WorldNow.X.AsVector3());

    public Vector3 Up => Vector3.Normalize(WorldNow.Y.AsVector3());

    public Vector3 Forward => Vector3.Normalize(WorldNow.Z.AsVector3());

    /// <summary>The zero matrix while the object is scaled to nothing.</summary>
    public Matrix4x4 WorldToLocal
    {
        get
        {
            ref readonly var from = ref WorldNow;
            var (x, y, z) = Sides(from);
            var place = -from.W.AsVector3();
            // A zero side is how Sides reports a flat frame. Otherwise the sides stand in the
            // columns, and the last row takes the object's position back to the origin.
            return x == Vector3.Zero ? default : new Matrix4x4(
                x.X, y.X, z.X, 0,
                x.Y, y.Y, z.Y, 0,
                x.Z, y.Z, z.Z, 0,
                Vector3.Dot(place, x), Vector3.Dot(place, y), Vector3.Dot(place, z), 1);
        }
    }

    public Vector3 ToWorld(Vector3 local)
    {
        ref readonly var to = ref WorldNow;
        return (to.X * local.X + to.Y * local.Y + to.Z * local.Z + to.W).AsVector3();
    }

    /// <summary>Zero while the object is scaled to nothing.</summary>
    public Vector3 ToLocal(Vector3 point)
    {
        ref readonly var from = ref WorldNow;
        var (x, y, z) = Sides(from);
        var way = point - from.W.AsVector3();
        return new Vector3(Vector3.Dot(way, x), Vector3.Dot(way, y), Vector3.Dot(way, z));
    }

    /// <summary>
    /// By these a way is measured along each axis: a world matrix needs no more to be turned around. Zero when it is flat.
    /// </summary>
    private static (Vector3 X, Vector3 Y, Vector3 Z) Sides(in Matrix4x4 world)
    {
        var (right, up, forward) = (world.X.AsVector3(), world.Y.AsVector3(), world.Z.AsVector3());
        var across = Vector3.Cross(up, forward);
        // The determinant: the volume the three axes span, zero when one of them is lost. Each
        // side is square to the two other axes and shortened to undo its own: with a right of
        // length 2 its side is 0.5 long, so a way of 6 measures 3.
        var size = Vector3.Dot(right, across);
        return size == 0 ? default : (across / size, Vector3.Cross(forward, right) / size, Vector3.Cross(right, up) / size);
    }

    public void LookAt(Vector3 target)
    {
        var direction = target - Position;
        // Closer than a millionth of a unit there is no direction to speak of, and the rotation
        // stays.
        if (direction.LengthSquared() > 1e-12f)
            Rotation = Angles.Look(direction);
    }

    /// <summary>With `keepWorld` the object stays where it is seen.</summary>
    public void SetParent(Transform? parent, bool keepWorld = true)
    {
        if (ReferenceEquals(parent, Parent))
            return;
        if (parent is { IsDestroyed: true })
            throw new InvalidOperationException($"'{Name}' can't become a child of a destroyed object.");
        // Starts at the new parent itself, so an object can't become its own parent either. These
        // checks come before any change; a refusal leaves the tree as it was.
        for (var at = parent; at is not null; at = at.Parent)
            if (ReferenceEquals(at, this))
                throw new InvalidOperationException($"'{Name}' can't become a child of its own child '{parent!.Name}'.");
        // Has to be read while the old parent is still linked.
        var before = keepWorld ? World : default;
        Detach();
        // Speaks to the old scene, so it must run before MoveToScene puts another in its place.
        SceneObject.Scene.RemoveRoot(SceneObject);
        Parent = parent;
        if (parent is null)
        {
            SceneObject.Scene.AddRoot(SceneObject);
        }
        else
        {
            if (ReferenceEquals(parent.children, NoChildren))
                parent.children = [];
            parent.children.Add(this);
            MoveToScene(parent.SceneObject.Scene);
        }
        // The local matrix that gives the old world matrix under the new parent: seen at x 15
        // below a parent at 10, it becomes 5. Without an inverse the old world matrix itself
        // serves as the local one.
        if (keepWorld)
            SetLocal(parent is null || !Matrix4x4.Invert(parent.World, out var inverse) ? before : before * inverse);
        // SetLocal writes the fields without marking, and without `keepWorld` only the parent has
        // changed; either way the cached matrices no longer hold.
        Mark();
        SceneObject.RefreshActive();
        if (SceneObject.ActiveInHierarchy)
            TellMoved();
    }

    /// <summary>
    /// The object's own components hear first, then those of its children, all the way down.
    /// Counting by index bears a list that changes during a call, where a foreach would throw.
    /// </summary>
    private void TellMoved()
    {
        var components = SceneObject.Components;
        for (var i = 0; i < components.Count; i++)
            components[i].ParentChanged();
        for (var i = 0; i < children.Count; i++)
            children[i].TellMoved();
    }

    internal void MoveToScene(Scene scene)
    {
        SceneObject.Scene = scene;
        foreach (var child in children)
            child.MoveToScene(scene);
    }

    private void SetLocal(Matrix4x4 local)
    {
        // A matrix that can't be split into scale, rotation and translation gives only its
        // position; rotation and scale stay as they were.
        if (Matrix4x4.Decompose(local, out var scale, out var rotation, out var translation))
        {
            localScale = scale;
            localRotation = rotation;
            localPosition = translation;
        }
        else
            localPosition = local.Translation;
    }

    /// <summary>
    /// Cuts the link alone. The scene's roots and the cached matrix are left to the caller, as
    /// SetParent handles them.
    /// </summary>
    internal void Detach()
    {
        Parent?.children.Remove(this);
        Parent = null;
    }

    public int SiblingIndex
    {
        get => Parent is null ? SceneObject.Scene.IndexOf(SceneObject) : Parent.children.IndexOf(this);
        set
        {
            if (Parent is null)
            {
                SceneObject.Scene.MoveRoot(SceneObject, value);
                return;
            }
            // Taken out first, so the value is the final index: among four children a 9 is clamped
            // to 3, the last place. Matrices don't depend on the order, so nothing is marked.
            Parent.children.Remove(this);
            Parent.children.Insert(Math.Clamp(value, 0, Parent.children.Count), this);
            if (SceneObject.ActiveInHierarchy)
                TellMoved();
        }
    }

    /// <summary>By name, or by a path of names.</summary>
    public Transform? Find(string path)
    {
        // For "arm/hand" the name is "arm", and the child so named looks for "hand". Only the
        // first child of that name is entered.
        var slash = path.IndexOf('/');
        var name = slash < 0 ? path : path[..slash];
        foreach (var child in children)
            if (child.Name == name)
                return slash < 0 ? child : child.Find(path[(slash + 1)..]);
        return null;
    }

    /// <summary>Anywhere below, in hierarchy order.</summary>
    public Transform? FindDeep(string name)
    {
        // A child comes before all that is below it, and that before the next child.
        foreach (var child in children)
            if ((child.Name == name ? child : child.FindDeep(name)) is Transform found)
                return found;
        return null;
    }

    /// <summary>
    /// Counts the object itself: asked about itself, it answers true.
    /// </summary>
    public bool IsChildOf(Transform ancestor)
    {
        for (var at = this; at is not null; at = at.Parent)
            if (ReferenceEquals(at, ancestor))
                return true;
        return false;
    }

    /// <summary>Below a stale matrix every other one is stale, too.</summary>
    private void Mark()
    {
        // Several changes between two reads of the matrix therefore raise the version and tell the
        // widget just once.
        if (!stale)
            MarkTree();
    }

    private void MarkTree()
    {
        stale = true;
        knowsTurn = false;
        Version++;
        Widget?.Moved();
        // The span looks straight into the list, so nothing that is called from here may add or
        // remove children. A stale child is skipped with all below it.
        foreach (var child in CollectionsMarshal.AsSpan(children))
            if (!child.stale)
                child.MarkTree();
    }

    /// <summary>
    /// Writes the fields directly, so that three changes cost one mark. Parent and children stay.
    /// </summary>
    internal void CopyFrom(Transform source)
    {
        localPosition = source.localPosition;
        localRotation = source.localRotation;
        localScale = source.localScale;
        Mark();
    }
}
