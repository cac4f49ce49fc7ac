using System.Numerics;

namespace Zorv.Engine;

/// <summary>Draws a mesh. The joints of the mesh are objects below this one, by their names; those that are missing are made.</summary>
public sealed class MeshRenderer : Renderer
{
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
            bones = [];
        }
    }

    public Texture? Texture { get; set; }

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

    protected internal override void OnCreate() => _ = Bones;

    internal override void Draw(IGraphicsDevice device, in ViewPoint view)
    {
        if (mesh == null)
            return;
        var material = CurrentMaterial;
        var call = new DrawCall
        {
            Geometry = mesh.Prepare(device),
            Count = mesh.Triangles.Length,
            Material = material,
            Overrides = Overrides,
            Texture = Texture is { IsDestroyed: false } own ? own : null,
            World = Transform.World,
            Tint = Color,
        };
        if (Bones.Count > 0)
        {
            Pose(mesh.Joints);
            (call.Bones, call.BoneCount) = (pose, bones.Length);
        }
        var hasOutline = material.Shader == "toon";
        if (material.Blend == BlendMode.Normal)
        {
            call.IsDepthOnly = true;
            DrawWith(device, ref call, hasOutline);
            call.IsDepthOnly = false;
        }
        DrawWith(device, ref call, hasOutline);
    }

    private static void DrawWith(IGraphicsDevice device, ref DrawCall call, bool hasOutline)
    {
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
            var above = parent < 0 ? Transform : bones[parent];
            var bone = above.Find(name);
            if (bone is null)
            {
                bone = new SceneObject(name, above) { Layer = SceneObject.Layer }.Transform;
                bone.LocalPosition = parent < 0 ? position : position - joints[parent].Position;
            }
            bones[i] = bone;
        }
    }
}
