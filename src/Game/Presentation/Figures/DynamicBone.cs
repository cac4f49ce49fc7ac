using System.Numerics;

namespace Zorv.Presentation;

/// <summary>
/// A chain of bones that swings: hair, a skirt's panel, a scarf. It only holds its settings; the figure's `DynamicCharacter`
/// moves all chains together. Shares are those of one frame, whatever its length.
/// </summary>
public sealed class DynamicBone : Behaviour
{
    /// <summary>Squared: as good as nothing.</summary>
    private const float Nothing = 1e-10f;

    public DynamicCharacter? Character;

    /// <summary>The first bone, which stays with its parent.</summary>
    public Transform? Root;

    /// <summary>The share of its speed that it loses.</summary>
    public float Damping = 0.1f;

    /// <summary>Along the chain, from 0 to 1; multiplies the setting. So do the others.</summary>
    public Curve? DampingDistrib;

    /// <summary>The share of the way back to its place.</summary>
    public float Elasticity = 0.1f;
    public Curve? ElasticityDistrib;

    /// <summary>How little it may leave its place: 1 holds it there.</summary>
    public float Stiffness = 0.1f;
    public Curve? StiffnessDistrib;

    /// <summary>The share of the body's way that it takes along without swinging.</summary>
    public float Inert;
    public Curve? InertDistrib;

    /// <summary>An invisible last point, so that the last bone can turn: as a share of the last bone's length...</summary>
    public float EndLength;

    /// <summary>...or as a way in the body's frame.</summary>
    public Vector3 EndOffset;

    /// <summary>In the world, for a chain that isn't turned.</summary>
    public Vector3 Gravity;

    /// <summary>Children that end the chain.</summary>
    public List<Transform> Exclusions = [];

    /// <summary>The chain swings to one side of its parent's y axis only.</summary>
    public bool LimitAxisY;

    /// <summary>At 0 the bones aren't put back before the animation.</summary>
    public float weight = 1;

    private Quaternion gravityRotation = Quaternion.Identity;
    private Transform bodyTransform = null!;

    /// <summary>Root first, each before what hangs from it, the first child next to its parent.</summary>
    public List<Particle> particleList { get; } = [];

    public int NumParticleList => particleList.Count;

    /// <summary>`Gravity` in the root's frame, when the chain was set up.</summary>
    public Vector3 localGravity { get; private set; }

    public float boneTotalLength { get; private set; }

    private bool HasEnd => EndLength > 0 || EndOffset.LengthSquared() >= Nothing;

    /// <summary>One point of the chain as it is at rest.</summary>
    public sealed class Particle
    {
        /// <summary>None for the invisible last point.</summary>
        public Transform? Bone { get; init; }
        public int ParentIndex { get; init; } = -1;

        /// <summary>The child that was added last.</summary>
        public int ChildIndex { get; set; } = -1;
        public float Damping { get; set; }
        public float Elasticity { get; set; }
        public float Stiffness { get; set; }
        public float Inert { get; set; }

        /// <summary>From the root, along the chain.</summary>
        public float BoneLength { get; set; }
        public Vector3 Position { get; set; }

        /// <summary>Of the last point, in its parent's frame.</summary>
        public Vector3 EndOffset { get; set; }
        public Vector3 InitLocalPosition { get; init; }
        public Quaternion InitLocalRotation { get; init; } = Quaternion.Identity;
    }

    /// <summary>Reads the chain from its bones, which stand at rest.</summary>
    public void SetupParticles()
    {
        if (Character == null)
            Character = SceneObject.GetComponentInParent<DynamicCharacter>();
        bodyTransform = Character?.BodyTransform ?? Character?.UnitTransform ?? Transform;
        particleList.Clear();
        if (Root == null)
            return;
        localGravity = InFrameOf(Root, Gravity);
        boneTotalLength = 0;
        AppendParticles(Root, -1, 0);
        UpdateParameters();
    }

    private static Vector3 InFrameOf(Transform bone, Vector3 direction) => Vector3.Transform(direction, Quaternion.Inverse(bone.Rotation));

    private void AppendParticles(Transform? bone, int parentIndex, float length)
    {
        var parent = parentIndex < 0 ? null : particleList[parentIndex];
        if (parent != null)
            parent.ChildIndex = particleList.Count;
        Particle particle;
        if (bone is not null)
        {
            particle = new()
            {
                Bone = bone,
                ParentIndex = parentIndex,
                Position = bone.Position,
                InitLocalPosition = bone.LocalPosition,
                InitLocalRotation = bone.LocalRotation
            };
        }
        else
        {
            var offset = EndOf(parent!.Bone!);
            particle = new() { ParentIndex = parentIndex, EndOffset = offset, Position = parent.Bone!.ToWorld(offset) };
        }
        if (parent != null)
            length += Vector3.Distance(parent.Position, particle.Position);
        particle.BoneLength = length;
        boneTotalLength = Math.Max(boneTotalLength, length);
        var index = particleList.Count;
        particleList.Add(particle);
        if (bone is null)
            return;
        for (var i = 0; i < bone.ChildCount; i++)
        {
            var child = bone.GetChild(i);
            if (!Exclusions.Contains(child))
                AppendParticles(child, index, length);
            else if (HasEnd)
                AppendParticles(null, index, length);
        }
        if (bone.ChildCount == 0 && HasEnd)
            AppendParticles(null, index, length);
    }

    private Vector3 EndOf(Transform last)
    {
        if (EndLength <= 0)
            return last.ToLocal(last.Position + Vector3.Transform(EndOffset, bodyTransform.Rotation));
        return last.Parent is Transform parent ? last.ToLocal(last.Position * 2 - parent.Position) * EndLength
            : new Vector3(EndLength, 0, 0);
    }

    private void UpdateParameters()
    {
        foreach (var particle in particleList)
        {
            var at = boneTotalLength > 0 ? particle.BoneLength / boneTotalLength : 0;
            particle.Damping = Share(Damping, DampingDistrib, at);
            particle.Elasticity = Share(Elasticity, ElasticityDistrib, at);
            particle.Stiffness = Share(Stiffness, StiffnessDistrib, at);
            particle.Inert = Share(Inert, InertDistrib, at);
        }

        float Share(float setting, Curve? along, float at) =>
            Math.Clamp(along is { Keys.Count: > 0 } && boneTotalLength > 0 ? setting * along.At(at) : setting, 0, 1);
    }

    /// <summary>Back to where the bones stood when the chain was set up.</summary>
    public void InitTransforms()
    {
        foreach (var particle in particleList)
        {
            if (particle.Bone is not Transform bone)
                continue;
            bone.LocalPosition = particle.InitLocalPosition;
            bone.LocalRotation = particle.InitLocalRotation;
        }
    }

    /// <summary>Turns what pulls the chain, for a figure that lies or hangs; always from the gravity of its template.</summary>
    public void RotateGravity(Quaternion worldRotation)
    {
        Gravity = Vector3.Transform(Vector3.Transform(Gravity, Quaternion.Inverse(gravityRotation)), worldRotation);
        gravityRotation = worldRotation;
        if (Character is { Initialized: true })
            Character.ResetJobProperties();
    }
}
