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
    private Chain[] swinging = [];
    private Link[] links = [];
    private Vector3 objectScale, objectPrevPosition;
    private int skippedFrames, inertDelay = -1;
    private bool scaleChanged, isDue, isInertDue, shouldIgnoreInert, hasGathered;

    public bool Initialized { get; private set; }

    internal override int Order => SpringOrder;

    /// <summary>What pulls all links of a chain.</summary>
    private struct Chain
    {
        public DynamicBone Settings;
        public Vector3 Down, LocalGravity, Pull;
        public float DownAtRest;
    }

    /// <summary>
    /// A point while it swings. All of them lie in one array, roots first, then their children, and so on: neighbours don't wait
    /// for each other, which halves the time.
    /// </summary>
    private struct Link
    {
        public Transform? Bone;
        public int Chain, Parent, Depth;
        public bool IsFirstChild, HasChild, LimitsAxisY;
        public float Damping, Elasticity, Stiffness, Inert;
        public Vector3 RestPlace;
        public Quaternion RestTurn;

        /// <summary>As the animation has it: in the parent's frame, and in the world.</summary>
        public Vector3 Local;
        public float Length;
        public Quaternion LocalTurn, Turn;

        /// <summary>As the spring has it. `NewTurn` holds from when the first child has moved.</summary>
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
        swinging = new Chain[chains.Length];
        for (var i = 0; i < chains.Length; i++)
        {
            chains[i].InitTransforms();
            chains[i].SetupParticles();
            AddLinks(i, all);
            var down = chains[i].Gravity.Length() > NoLength ? Vector3.Normalize(chains[i].Gravity) : Vector3.Zero;
            var localGravity = chains[i].localGravity;
            swinging[i] = new()
            {
                Settings = chains[i],
                Down = down,
                LocalGravity = localGravity,
                DownAtRest = Vector3.Dot(localGravity, down)
            };
        }
        int[] order = [.. Enumerable.Range(0, all.Count).OrderBy(i => all[i].Depth)];
        links = [.. order.Select(i => all[i] with { Parent = Array.IndexOf(order, all[i].Parent) })];
        objectScale = BodyTransform.WorldScale;
        objectPrevPosition = BodyTransform.Position;
        Initialized = true;
    }

    private void AddLinks(int chain, List<Link> all)
    {
        var first = all.Count;
        foreach (var particle in chains[chain].particleList)
        {
            var parent = particle.ParentIndex < 0 ? -1 : first + particle.ParentIndex;
            all.Add(new Link
            {
                Bone = particle.Bone,
                Chain = chain,
                Parent = parent,
                Depth = parent < 0 ? 0 : all[parent].Depth + 1,
                IsFirstChild = parent == all.Count - 1,
                HasChild = particle.ChildIndex >= 0,
                LimitsAxisY = chains[chain].LimitAxisY,
                Damping = particle.Damping,
                Elasticity = particle.Elasticity,
                Stiffness = particle.Stiffness,
                Inert = particle.Inert,
                RestPlace = particle.InitLocalPosition,
                RestTurn = particle.InitLocalRotation,
                Local = particle.EndOffset,
                Length = particle.EndOffset.Length(),
                LocalTurn = Quaternion.Identity,
                Position = particle.Position,
                Previous = particle.Position,
            });
        }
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
        else if (scaleChanged && BodyTransform is Transform body && Vector3.DistanceSquared(body.WorldScale, objectScale) < SameScale)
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
            PutBack();
        }
    }

    /// <summary>So that the animation begins from the pose at rest.</summary>
    private void PutBack()
    {
        foreach (ref readonly var link in links.AsSpan())
        {
            if (link.Bone is not Transform bone || swinging[link.Chain].Settings.weight <= 0)
                continue;
            bone.LocalPosition = link.RestPlace;
            bone.LocalRotation = link.RestTurn;
        }
    }

    protected internal override void Bend()
    {
        if (!Initialized || BodyTransform is not Transform body || body == null)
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
        if (isSkipped)
            Follow(scale.X);
        else
            Swing(move, scale.X);
    }

    /// <summary>Each point stands where the animation has its bone, and begins from there without speed.</summary>
    private void Follow(float scale)
    {
        foreach (ref var link in links.AsSpan())
        {
            if (link.Parent < 0)
            {
                Begin(ref link);
                continue;
            }
            ref readonly var parent = ref links[link.Parent];
            Read(ref link, parent);
            link.Position = link.Previous = parent.Position + Turned(link.Local * scale, parent.Turn);
        }
    }

    /// <summary>Only a root is asked for its place in the world.</summary>
    private static void Begin(ref Link root)
    {
        var bone = root.Bone!;
        root.Position = bone.Parent is Transform above ? Vector3.Transform(bone.LocalPosition, above.WorldNow) : bone.LocalPosition;
        root.LocalTurn = bone.LocalRotation;
        root.Turn = root.NewTurn = bone.Rotation;
    }

    private static void Read(ref Link link, in Link parent)
    {
        if (link.Bone is not Transform bone)
            return;
        if (link.Local != bone.LocalPosition)
        {
            link.Local = bone.LocalPosition;
            link.Length = link.Local.Length();
        }
        link.LocalTurn = bone.LocalRotation;
        if (link.HasChild)
            link.Turn = Join(parent.Turn, link.LocalTurn);
    }

    /// <summary>Each link moves when its parent stands. Then each bone turns towards what hangs from it.</summary>
    private void Swing(Vector3 move, float scale)
    {
        foreach (ref var link in links.AsSpan())
        {
            ref var chain = ref swinging[link.Chain];
            if (link.Parent < 0)
            {
                Begin(ref link);
                // Gravity pulls only as far as the animation hasn't turned the chain downwards already.
                var turned = Vector3.Dot(Turned(chain.LocalGravity, link.Turn), chain.Down);
                chain.Pull = chain.Down * (Math.Max(chain.DownAtRest - turned, 0) * Time.Delta * Time.Delta * scale);
                continue;
            }
            ref var parent = ref links[link.Parent];
            Read(ref link, parent);
            var along = move * (shouldIgnoreInert ? 1 : link.Inert);
            var place = link.Position + along;
            var next = place + (link.Position - link.Previous) * (1 - link.Damping) + chain.Pull;
            link.Previous = place;
            link.Position = Hold(link, parent, next, scale);
            // What is no number would stay none for ever.
            if (!float.IsFinite(link.Position.X + link.Position.Y + link.Position.Z))
                link.Position = link.Previous = parent.Position + Turned(link.Local * scale, parent.Turn);
        }
        foreach (ref var link in links.AsSpan())
            if (link.Parent >= 0)
                Write(ref link, ref links[link.Parent], 1 / scale);
    }

    /// <summary>Near its place at rest, and as far from its parent as it was made.</summary>
    private static Vector3 Hold(in Link link, in Link parent, Vector3 place, float scale)
    {
        var length = link.Length * scale;
        if (link.Stiffness + link.Elasticity > 0)
        {
            var rest = parent.Position + Turned(link.Local * scale, parent.Turn);
            place += (rest - place) * link.Elasticity;
            var away = rest - place;
            var (far, limit) = (away.LengthSquared(), length * (1 - link.Stiffness) * 2);
            if (link.Stiffness > 0 && far > limit * limit)
                place += away * (1 - limit / MathF.Sqrt(far));
        }
        var way = place - parent.Position;
        if (way.LengthSquared() is > 0 and var apart)
            place = parent.Position + way * (length / MathF.Sqrt(apart));
        return link.LimitsAxisY ? HoldBack(link, parent, place) : place;
    }

    /// <summary>
    /// The first child turns its parent towards itself, and so stands where it is without being moved; others are moved there.
    /// </summary>
    private static void Write(ref Link link, ref Link parent, float perScale)
    {
        var way = Turned(link.Position - parent.Position, Quaternion.Conjugate(parent.NewTurn)) * perScale;
        if (link.IsFirstChild)
        {
            var turn = Between(link.Local, way, link.Length * link.Length);
            parent.NewTurn *= turn;
            parent.Bone!.LocalRotation = Join(parent.LocalTurn, turn);
        }
        else if (link.Bone is Transform bone)
        {
            bone.LocalPosition = way;
        }
        if (link.HasChild)
            link.NewTurn = Join(parent.NewTurn, link.LocalTurn);
    }

    private static Vector3 HoldBack(in Link link, in Link parent, Vector3 place)
    {
        var rest = link.Local;
        var now = Vector3.Transform(place - parent.Position, Quaternion.Inverse(parent.Turn));
        if (rest.X * now.Z - rest.Z * now.X <= 0)
            return place;
        var size = MathF.Sqrt((rest.X * rest.X + rest.Z * rest.Z) * (now.X * now.X + now.Z * now.Z));
        var angle = size < NoDirection ? 0 : MathF.Acos(Math.Clamp((rest.X * now.X + rest.Z * now.Z) / size, -1, 1));
        return parent.Position + Vector3.Transform(now, parent.Turn * Quaternion.CreateFromAxisAngle(Vector3.UnitY, angle));
    }

    /// <summary>Most bones aren't turned at all by the animation.</summary>
    private static Quaternion Join(Quaternion above, Quaternion local) =>
        local.IsIdentity ? above : above.IsIdentity ? local : above * local;

    /// <summary>A third of the work of `Vector3.Transform`.</summary>
    private static Vector3 Turned(Vector3 way, Quaternion turn)
    {
        var axis = turn.AsVector4().AsVector3();
        var aside = Vector3.Cross(axis, way) * 2;
        return way + aside * turn.W + Vector3.Cross(axis, aside);
    }

    /// <summary>The shortest turn between two ways of one length; none where there is no length.</summary>
    private static Quaternion Between(Vector3 from, Vector3 to, float lengthSquared)
    {
        var half = lengthSquared + Vector3.Dot(from, to);
        var size = 2 * lengthSquared * half;
        return size < NoDirection ? Quaternion.Identity : new Quaternion(Vector3.Cross(from, to), half) * (1 / MathF.Sqrt(size));
    }
}
