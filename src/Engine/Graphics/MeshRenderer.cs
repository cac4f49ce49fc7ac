/*
 * Turns a mesh into draw calls for the picture and for shadows, bent by its bones. Draw and
 * DrawShadow both go through Call, which uploads the mesh if needed, picks the triangles and fills
 * in the bones. Measure keeps the bounds in the world for IsSeen and Middle. Draw chooses its
 * shape by the same bounds without measuring them, so one of those two has to run first once the
 * object has moved.
 */
using System.Numerics;

namespace Zorv.Engine;

/// <summary>Draws a mesh. The joints of the mesh are objects below this one, by their names; those that are missing are made.</summary>
public sealed class MeshRenderer : Renderer
{
    private static readonly int ColorId = MaterialProperties.IdOf("_Color");

    private Mesh? mesh;
    private Transform[] bones = [];
    private Vector4[] pose = [];

    [Authored]
    public Mesh? Mesh
    {
        get => mesh;
        set
        {
            if (ReferenceEquals(mesh, value))
                return;
            mesh = value;
            // Without bones the count no longer fits a mesh with joints, so that Bones looks for
            // them anew; -1 has the bounds measured again.
            bones = [];
            boundsPlace = -1;
        }
    }

    public Texture? Texture { get; set; }

    /// <summary>A line around it, as far as its shader draws any. Wide floors need none.</summary>
    public bool HasOutline { get; set; } = true;

    public Color Color { get; set; } = Color.White;

    /// <summary>In the order of the mesh's joints.</summary>
    public IReadOnlyList<Transform> Bones
    {
        get
        {
            if (mesh != null && bones.Length != mesh.Joints.Length)
                FindBones(mesh.Joints);
            return bones;
        }
    }

    protected override Material UsualMaterial => Material.Toon;

    /// <summary>
    /// Read for its effect alone: missing bones are made before anything draws.
    /// </summary>
    protected internal override void OnCreate() => _ = Bones;

    /// <summary>Arms, hair and jumps reach beyond the shape in rest.</summary>
    private const float MovingRoom = 0.8f;

    /// <summary>Pixels by which a coarse shape may differ at most; nearly everywhere it is far less than one.</summary>
    private const float MostMoved = 4;

    private Vector3 middle, half;
    private int boundsPlace = -1;

    internal override bool IsSeen(in Frustum room)
    {
        if (mesh == null)
            return false;
        Measure(mesh);
        return room.Touches(middle, half);
    }

    internal override Vector3 Middle
    {
        get
        {
            if (mesh == null)
                return base.Middle;
            Measure(mesh);
            return middle;
        }
    }

    private void Measure(Mesh mesh)
    {
        if (boundsPlace == Transform.Version)
            return;
        boundsPlace = Transform.Version;
        ref readonly var world = ref Transform.WorldNow;
        middle = Vector3.Transform(mesh.Bounds.Center, world);
        var size = mesh.Bounds.Size / 2 + new Vector3(mesh.Joints.Length > 0 ? MovingRoom : 0);
        // Each axis of the box adds its reach without its sign, so that the result encloses the
        // turned box. Half sizes (2, 1, 0.5), turned by 90 degrees about Z, give (1, 2, 0.5).
        half = Vector3.Abs(new Vector3(world.M11, world.M12, world.M13)) * size.X
            + Vector3.Abs(new Vector3(world.M21, world.M22, world.M23)) * size.Y
            + Vector3.Abs(new Vector3(world.M31, world.M32, world.M33)) * size.Z;
    }

    internal override void Draw(IGraphicsDevice device, in ViewPoint view)
    {
        if (mesh == null)
            return;
        var call = Call(device, CoarsenessFor(view));
        var hasOutline = call.Material.Shader is "toon" or "figure" && HasOutline;
        if (call.Material.Blend == BlendMode.Normal)
        {
            // Depth comes first, so that a faded figure doesn't show its own far side through the
            // near one.
            call.IsDepthOnly = true;
            DrawWith(device, ref call, hasOutline);
            call.IsDepthOnly = false;
        }
        DrawWith(device, ref call, hasOutline);
    }

    /// <summary>What has half faded throws none.</summary>
    internal void DrawShadow(IGraphicsDevice device)
    {
        // Both alphas count: 0.8 here and 0.6 in the material make 0.48, too little for a shadow.
        if (mesh == null || !CurrentMaterial.IsSolid || Color.A * CurrentMaterial.GetVector(ColorId).W < 0.5f)
            return;
        var call = Call(device, Machine.HasGraphicsCard ? 0 : mesh.Coarse.Length);
        call.IsDepthOnly = true;
        call.ShowsBack = true;
        device.Draw(call);
    }

    /// <summary>The coarsest shape that leaves out nothing that a player misses there; 0 for the whole one.</summary>
    private int CoarsenessFor(in ViewPoint view)
    {
        if (view.Pixels <= 0)
            return 0;
        // Depth of the nearest point that the bounds may have. Without perspective depth changes
        // no size, so 1 will do.
        var distance = view.IsOrthographic ? 1 : Vector3.Dot(middle - view.Position, view.Forward) - half.Length();
        var coarseness = mesh!.Coarse.Length;
        // An error covers error * scale * Pixels / distance pixels. With 1000 Pixels, scale 1 and
        // two coarse shapes the limits are 7.5 and 3.75 units: at 8 the coarsest is taken, at 5
        // the finer one, at 3 the whole.
        while (coarseness > 0 && distance <= Mesh.CoarseErrors[coarseness - 1] * Transform.WorldScale.Y * view.Pixels / MostMoved)
            coarseness--;
        return coarseness;
    }

    private DrawCall Call(IGraphicsDevice device, int coarseness)
    {
        var geometry = mesh!.Prepare(device);
        var (first, count) = (0, mesh.Triangles.Length);
        // Mesh.Prepare uploads the coarse lists behind the whole one. With 300, 120 and 60
        // corners, coarseness 2 starts at 420 and takes 60.
        for (var i = 0; i < coarseness; i++)
            (first, count) = (first + count, mesh.Coarse[i].Length);
        var call = new DrawCall
        {
            Geometry = geometry,
            First = first,
            Count = count,
            Material = CurrentMaterial,
            Overrides = Overrides,
            Texture = Texture is { IsDestroyed: false } own ? own : null,
            World = Transform.World,
            Tint = Color,
        };
        // The property, not the field: reading it finds the bones that Pose needs.
        if (Bones.Count == 0)
            return call;
        Pose(mesh.Joints);
        call.Bones = pose;
        call.BoneCount = bones.Length;
        return call;
    }

    private static void DrawWith(IGraphicsDevice device, ref DrawCall call, bool hasOutline)
    {
        // Draw passes the same call twice, and the first time may have left this set.
        call.IsOutline = false;
        device.Draw(call);
        if (!hasOutline)
            return;
        call.IsOutline = true;
        device.Draw(call);
    }

    /// <summary>Bones lead from the mesh in rest to the world.</summary>
    private void Pose(MeshJoint[] joints)
    {
        for (var i = 0; i < joints.Length; i++)
        {
            var world = bones[i].World;
            var rest = joints[i].Position;
            // A joint at rest is only moved, never turned, so its position is taken off before the
            // bone's own matrix works. With rest (0, 1, 0) and an unturned bone at (5, 1, 0),
            // place is (5, 0, 0).
            var place = world.Translation - Vector3.TransformNormal(rest, world);
            pose[i * 3] = new Vector4(world.M11, world.M21, world.M31, place.X);
            pose[i * 3 + 1] = new Vector4(world.M12, world.M22, world.M32, place.Y);
            pose[i * 3 + 2] = new Vector4(world.M13, world.M23, world.M33, place.Z);
        }
    }

    private void FindBones(MeshJoint[] joints)
    {
        bones = new Transform[joints.Length];
        pose = new Vector4[joints.Length * 3];
        for (var i = 0; i < joints.Length; i++)
        {
            var (name, parent, position) = joints[i];
            // Mesh accepts no joint that stands before its parent, so bones[parent] is filled by
            // now.
            var above = parent < 0 ? Transform : bones[parent];
            var bone = above.Find(name);
            if (bone is null)
            {
                bone = new SceneObject(name, above) { Layer = SceneObject.Layer }.Transform;
                // Joints at rest have no turns, so the difference is the local place. A bone that
                // was found keeps its own.
                bone.LocalPosition = parent < 0 ? position : position - joints[parent].Position;
            }
            bones[i] = bone;
        }
    }
}
