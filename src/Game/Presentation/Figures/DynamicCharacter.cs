using System.Numerics;

namespace Zorv.Presentation;

/// <summary>
/// Lets all that hangs from one figure swing. Before the animation it puts the bones back to rest, after it the chains follow.
/// </summary>
public sealed class DynamicCharacter : FigureStep
{
    private const float SameScale = 1e-10f, NoScale = 1e-4f, NoLength = 1e-5f, NoDirection = 1e-15f;

    /// <summary>Its axes tell where the unit moves, its `BodyTransform` how far.</summary>
    public Transform? UnitTransform;
    public Transform? BodyTransform;

    private DynamicBone[] chains = [];
    private Link[] links = [];
    private Range[] ranges = [];
    private Vector3 objectScale, objectPrevPosition;
    private int skippedFrames, inertDelay = -1;
    private bool scaleChanged, isDue, isInertDue, shouldIgnoreInert, hasGathered;

    public bool Initialized { get; private set; }

    internal override int Order => SpringOrder;

    /// <summary>A point while it swings. All of them lie in one array, chain after chain.</summary>
    private struct Link
    {
        public Transform? Bone;
        public int Parent;
        public bool HasChild;
        public float Damping, Elasticity, Stiffness, Inert;

        /// <summary>As the animation has it: in the parent's frame, and in the world.</summary>
        public Vector3 Local, World;
        public Quaternion LocalTurn, Turn;

        /// <summary>As the spring has it.</summary>
        public Vector3 Position, Previous;
        public Quaternion NewTurn;
    }

    public IReadOnlyList<DynamicBone> dynamicBones
    {
        get
        {
            if (hasGathered)
                return chains;
            hasGathered = true;
            return chains = [.. SceneObject.GetComponentsInChildren<DynamicBone>(includeInactive: true)];
        }
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        // The figure stands in its place only in the next frame.
        isDue = true;
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        if (!Initialized)
            return;
        foreach (var chain in dynamicBones)
            chain.InitTransforms();
    }

    /// <summary>Reads all chains anew, from bones that stand at rest.</summary>
    public void InitJob()
    {
        if (dynamicBones.Count == 0 || BodyTransform == null || UnitTransform == null)
        {
            Enabled = false;
            return;
        }
        var all = new List<Link>();
        ranges = new Range[chains.Length];
        for (var i = 0; i < chains.Length; i++)
        {
            var chain = chains[i];
            chain.InitTransforms();
            chain.SetupParticles();
            var first = all.Count;
            foreach (var particle in chain.particleList)
                all.Add(new Link
                {
                    Bone = particle.Bone,
                    Parent = particle.ParentIndex < 0 ? -1 : first + particle.ParentIndex,
                    HasChild = particle.ChildIndex >= 0,
                    Damping = particle.Damping,
                    Elasticity = particle.Elasticity,
                    Stiffness = particle.Stiffness,
                    Inert = particle.Inert,
                    Local = particle.EndOffset,
                    LocalTurn = Quaternion.Identity,
                    Position = particle.Position,
                    Previous = particle.Position,
                });
            ranges[i] = first..all.Count;
        }
        links = [.. all];
        objectScale = BodyTransform.WorldScale;
        objectPrevPosition = BodyTransform.Position;
        Initialized = true;
    }

    /// <summary>After a change of chains, of their settings or of the figure's size.</summary>
    public void ResetJobProperties() => InitJob();

    /// <summary>
    /// The chains hang as the animation has them for so many frames, and then begin without speed: for jumps from place to place.
    /// The largest number holds them until the next call, 0 lets them go.
    /// </summary>
    public void SkipCalculation(int frames)
    {
        if (frames < 1)
            skippedFrames = 0;
        else if (SceneObject.ActiveInHierarchy)
            skippedFrames = frames;
    }

    /// <summary>Without inertia everything moves rigidly with the body.</summary>
    public void ApplyInert(bool useInertia, int delayFrames)
    {
        isInertDue = !useInertia;
        inertDelay = delayFrames < 1 ? -1 : delayFrames;
        if (inertDelay < 0)
            shouldIgnoreInert = isInertDue;
    }

    public void RotateGravity(Quaternion worldRotation)
    {
        foreach (var chain in dynamicBones)
            chain.RotateGravity(worldRotation);
    }

    protected override void Update()
    {
        if (isDue)
        {
            isDue = false;
            InitJob();
            SkipCalculation(Math.Max(1, skippedFrames));
        }
        else if (scaleChanged && BodyTransform is { } body && Vector3.DistanceSquared(body.WorldScale, objectScale) < SameScale)
        {
            scaleChanged = false;
            InitJob();
            SkipCalculation(Math.Max(1, skippedFrames));
        }
        else if (Array.Exists(chains, static chain => chain == null))
        {
            hasGathered = false;
            InitJob();
        }
        else if (Initialized)
        {
            foreach (var chain in chains)
                if (chain.weight > 0)
                    chain.InitTransforms();
        }
    }

    protected internal override void Bend()
    {
        if (!Initialized || BodyTransform is not { } body || body == null)
            return;
        var scale = body.WorldScale;
        scaleChanged |= Vector3.DistanceSquared(scale, objectScale) >= SameScale;
        objectScale = scale;
        var move = body.Position - objectPrevPosition;
        objectPrevPosition = body.Position;
        if (inertDelay == 0)
            shouldIgnoreInert = isInertDue;
        if (inertDelay >= 0)
            inertDelay--;
        var isSkipped = skippedFrames > 0 || scaleChanged || scale.LengthSquared() < NoScale;
        if (skippedFrames is > 0 and < int.MaxValue)
            skippedFrames--;
        for (var i = 0; i < ranges.Length; i++)
        {
            var chain = links.AsSpan(ranges[i]);
            if (chain.IsEmpty)
                continue;
            Read(chain, links, scale.X);
            if (isSkipped)
            {
                foreach (ref var link in chain)
                    link.Position = link.Previous = link.World;
                continue;
            }
            Swing(chain, links, chains[i], move, scale.X);
            Write(chain, links, scale.X);
        }
    }

    /// <summary>Where the animation has put the bones. Only the root is asked for its place in the world.</summary>
    private static void Read(Span<Link> chain, Link[] all, float scale)
    {
        foreach (ref var link in chain)
        {
            if (link.Bone is { } bone)
                (link.Local, link.LocalTurn) = (bone.LocalPosition, bone.LocalRotation);
            if (link.Parent < 0)
            {
                (link.World, link.Turn) = (link.Bone!.Position, link.Bone.Rotation);
                continue;
            }
            ref readonly var parent = ref all[link.Parent];
            link.World = parent.World + Vector3.Transform(link.Local * scale, parent.Turn);
            link.Turn = parent.Turn * link.LocalTurn;
        }
    }

    private void Swing(Span<Link> chain, Link[] all, DynamicBone settings, Vector3 move, float scale)
    {
        ref var root = ref chain[0];
        root.Previous = root.Position;
        root.Position = root.World;
        // Gravity pulls only as far as the animation hasn't turned the chain downwards already.
        var down = settings.Gravity.Length() > NoLength ? Vector3.Normalize(settings.Gravity) : Vector3.Zero;
        var turned = Vector3.Transform(settings.localGravity, root.Turn);
        var pull = down * (Math.Max(Vector3.Dot(settings.localGravity, down) - Vector3.Dot(turned, down), 0) * Time.Delta * Time.Delta * scale);
        for (var i = 1; i < chain.Length; i++)
        {
            ref var link = ref chain[i];
            var along = move * (shouldIgnoreInert ? 1 : link.Inert);
            var speed = link.Position - link.Previous;
            link.Previous = link.Position + along;
            link.Position += speed * (1 - link.Damping) + pull + along;
        }
        for (var i = 1; i < chain.Length; i++)
        {
            ref var link = ref chain[i];
            ref readonly var parent = ref all[link.Parent];
            var offset = Vector3.Transform(link.Local * scale, parent.Turn);
            var length = offset.Length();
            if (link.Stiffness + link.Elasticity > 0)
            {
                var rest = parent.Position + offset;
                link.Position += (rest - link.Position) * link.Elasticity;
                var away = rest - link.Position;
                var (far, limit) = (away.Length(), length * (1 - link.Stiffness) * 2);
                if (link.Stiffness > 0 && far > limit)
                    link.Position += away * ((far - limit) / far);
            }
            var back = parent.Position - link.Position;
            if (back.Length() is > 0 and var apart)
                link.Position += back * ((apart - length) / apart);
            if (settings.LimitAxisY)
                HoldBack(ref link, parent);
            // What is no number would stay none for ever.
            if (!float.IsFinite(link.Position.X + link.Position.Y + link.Position.Z))
                link.Position = link.Previous = link.World;
        }
    }

    private static void HoldBack(ref Link link, in Link parent)
    {
        var rest = link.Local;
        var now = Vector3.Transform(link.Position - parent.Position, Quaternion.Inverse(parent.Turn));
        if (rest.X * now.Z - rest.Z * now.X <= 0)
            return;
        var size = MathF.Sqrt((rest.X * rest.X + rest.Z * rest.Z) * (now.X * now.X + now.Z * now.Z));
        var angle = size < NoDirection ? 0 : MathF.Acos(Math.Clamp((rest.X * now.X + rest.Z * now.Z) / size, -1, 1));
        link.Position = parent.Position + Vector3.Transform(now, parent.Turn * Quaternion.CreateFromAxisAngle(Vector3.UnitY, angle));
    }

    private static void Write(Span<Link> chain, Link[] all, float scale)
    {
        for (var i = 0; i < chain.Length; i++)
        {
            ref var link = ref chain[i];
            if (link.Bone is not { } bone)
                continue;
            var hasParent = link.Parent >= 0;
            ref readonly var parent = ref all[Math.Max(0, link.Parent)];
            var turn = hasParent ? parent.NewTurn * link.LocalTurn : link.Turn;
            link.NewTurn = turn;
            if (link.HasChild)
                link.NewTurn = Quaternion.Normalize(Between(Vector3.Transform(chain[i + 1].Local, turn), chain[i + 1].Position - link.Position) * turn);
            if (hasParent)
            {
                var inverse = Quaternion.Conjugate(parent.NewTurn);
                bone.LocalRotation = inverse * link.NewTurn;
                bone.LocalPosition = Vector3.Transform(link.Position - parent.Position, inverse) / scale;
            }
            else
            {
                // What it hangs from has not changed, so the turn itself can be taken over.
                bone.LocalRotation = Quaternion.Normalize(link.LocalTurn * Quaternion.Conjugate(link.Turn) * link.NewTurn);
            }
        }
    }

    /// <summary>The shortest turn from one direction to another; none where either has no length.</summary>
    private static Quaternion Between(Vector3 from, Vector3 to)
    {
        var size = MathF.Sqrt(from.LengthSquared() * to.LengthSquared());
        if (size < NoDirection)
            return Quaternion.Identity;
        var turn = new Quaternion(Vector3.Cross(from, to), size + Vector3.Dot(from, to));
        return turn.LengthSquared() < NoDirection ? Quaternion.Identity : Quaternion.Normalize(turn);
    }
}
