/*
 * Samples the tracks of animation clips and writes them to objects below a root, blending where
 * several clips meet on one property. `ClipBinder.Bind` finds a `ClipTarget` for a track and keeps
 * it by path and property, so clips that move the same property share one target and its running
 * weight. For each frame `Begin` opens a new pass, then `Apply` runs for each clip, lower layers
 * first. Component members go through getters and setters that `MemberCode` compiles once for a
 * type and name. `RootWay` and `CallEvents` work on running time instead, which isn't wrapped to
 * the clip's length.
 */
using System.Linq.Expressions;
using System.Numerics;
using System.Reflection;

namespace Zorv.Engine;

/// <summary>
/// One animated property of one object. Clips of a frame are applied one after another: within a layer they share the value
/// by weight, a higher layer covers the lower ones.
/// </summary>
internal abstract class ClipTarget
{
    /// <summary>
    /// The pass and layer that `weight` belongs to; another pass or layer in `Apply` starts the sum
    /// again.
    /// </summary>
    private int pass, layer;
    private float weight;

    /// <summary>
    /// Every kind of property is carried in four floats, so that one blend serves them all; a
    /// target ignores the components it has no use for.
    /// </summary>
    protected abstract Vector4 Value { get; set; }

    protected virtual bool IsRotation => false;

    /// <summary>What can't be half way changes with the stronger clip.</summary>
    protected virtual bool IsSwitch => false;

    /// <summary>
    /// Keeps a running average without storing the clips: each one moves the present value by its
    /// share of the weight so far. Three clips of share 1 in one layer get parts 1, 1/2 and 1/3,
    /// which leaves a third of each. Calls for one layer must follow each other, since coming back
    /// to an earlier layer counts as a new one on top.
    /// </summary>
    public void Apply(Vector4 value, float share, int inLayer, int inPass)
    {
        if (pass != inPass || layer != inLayer)
        {
            // The first clip of a pass starts from 0, so any positive share gives part 1 and
            // replaces last frame's value. A higher layer starts with the rest that the lower ones
            // keep: share 0.4 gives weight 0.6 + 0.4 = 1 and part 0.4.
            weight = pass == inPass ? 1 - Math.Min(share, 1) : 0;
            pass = inPass;
            layer = inLayer;
        }
        weight += share;
        // A share of 0 at the start of a pass leaves the weight at 0; this avoids 0 / 0 and writes
        // nothing.
        var part = weight <= 0 ? 0 : Math.Min(1, share / weight);
        if (part >= 1 || IsSwitch && part >= 0.5f)
            Value = value;
        else if (!IsSwitch && part > 0)
            Value = IsRotation ? Slerp(Value, value, part) : Vector4.Lerp(Value, value, part);
    }

    /// <summary>
    /// Neighbouring poses are mostly a few degrees apart: a straight line between them then is off by less than a hundredth of a degree.
    /// </summary>
    private static Vector4 Slerp(Vector4 from, Vector4 to, float share)
    {
        // The dot product of two unit quaternions is the cosine of half the angle between them, so
        // 0.99 stands for about 16 degrees.
        const float near = 0.99f;
        var likeness = Vector4.Dot(from, to);
        // A quaternion and its negative are the same rotation. Turning the sign on a negative
        // product takes the shorter way, and normalizing restores the length that a straight line
        // loses.
        if (MathF.Abs(likeness) > near)
            return Vector4.Normalize(Vector4.Lerp(from, likeness < 0 ? -to : to, share));
        var turn = Quaternion.Slerp(new(from.X, from.Y, from.Z, from.W), new(to.X, to.Y, to.Z, to.W), share);
        return new(turn.X, turn.Y, turn.Z, turn.W);
    }

    public sealed class Position(Transform node) : ClipTarget
    {
        protected override Vector4 Value { get => new(node.LocalPosition, 0); set => node.LocalPosition = value.AsVector3(); }
    }

    public sealed class Scale(Transform node) : ClipTarget
    {
        protected override Vector4 Value { get => new(node.LocalScale, 0); set => node.LocalScale = value.AsVector3(); }
    }

    public sealed class Rotation(Transform node) : ClipTarget
    {
        protected override bool IsRotation => true;

        protected override Vector4 Value
        {
            // `is var` always matches; it names the rotation so that the property is read just
            // once.
            get => node.LocalRotation is var q ? new(q.X, q.Y, q.Z, q.W) : default;
            set => node.LocalRotation = new(value.X, value.Y, value.Z, value.W);
        }
    }

    public sealed class Active(SceneObject node) : ClipTarget
    {
        protected override bool IsSwitch => true;

        protected override Vector4 Value { get => new(node.ActiveSelf ? 1 : 0); set => node.SetActive(value.X > 0.5f); }
    }

    /// <summary>
    /// Works on one component instance, while `code` is shared by all components of the same type.
    /// </summary>
    public sealed class Member(Component owner, MemberCode code) : ClipTarget
    {
        protected override bool IsSwitch => code.IsSwitch;

        protected override Vector4 Value { get => code.Get(owner); set => code.Set(owner, value); }
    }
}

/// <summary>Reads and writes a number, vector, colour or switch of a component class by name.</summary>
internal sealed class MemberCode
{
    /// <summary>
    /// Also keeps null for names that can't be animated, so a failed search by reflection isn't
    /// repeated.
    /// </summary>
    private static readonly System.Collections.Concurrent.ConcurrentDictionary<(Type, string), MemberCode?> Known = [];

    private MemberCode(Func<Component, Vector4> get, Action<Component, Vector4> set, bool isSwitch)
    {
        Get = get;
        Set = set;
        IsSwitch = isSwitch;
    }

    public Func<Component, Vector4> Get { get; }
    public Action<Component, Vector4> Set { get; }
    public bool IsSwitch { get; }

    public static MemberCode? Of(Type type, string name) => Known.GetOrAdd((type, name), static key => Compile(key.Item1, key.Item2));

    /// <summary>
    /// Gives null if there is no such public instance member or its type has no conversion here. A
    /// property must be readable and writable, else a field of that name is tried.
    /// </summary>
    private static MemberCode? Compile(Type type, string name)
    {
        const BindingFlags flags = BindingFlags.Instance | BindingFlags.Public;
        MemberInfo? member = type.GetProperty(name, flags) is { CanRead: true, CanWrite: true } property ? property
            : type.GetField(name, flags);
        if (member == null)
            return null;
        var owner = Expression.Parameter(typeof(Component));
        var value = Expression.Parameter(typeof(Vector4));
        var place = Expression.MakeMemberAccess(Expression.Convert(owner, type), member);
        // The type's runtime name picks the conversion, as `float` finds `ToSingle`. A new type
        // needs both a `To` method named this way and a `From` overload, because the `From` lookup
        // below isn't checked for null.
        if (typeof(MemberCode).GetMethod("To" + place.Type.Name, BindingFlags.Static | BindingFlags.NonPublic) is not MethodInfo to)
            return null;
        var from = typeof(MemberCode).GetMethod("From", BindingFlags.Static | BindingFlags.NonPublic, [place.Type])!;
        // Numbers of type `int` count as switches too: they jump to the stronger clip's value
        // instead of passing through those between.
        return new MemberCode(
            Expression.Lambda<Func<Component, Vector4>>(Expression.Call(from, place), owner).Compile(),
            Expression.Lambda<Action<Component, Vector4>>(Expression.Assign(place, Expression.Call(to, value)), owner, value).Compile(),
            place.Type == typeof(bool) || place.Type == typeof(int));
    }

    private static float ToSingle(Vector4 value) => value.X;
    /// <summary>
    /// A cast alone would cut 2.9999 down to 2.
    /// </summary>
    private static int ToInt32(Vector4 value) => (int)MathF.Round(value.X);
    private static bool ToBoolean(Vector4 value) => value.X > 0.5f;
    private static Vector2 ToVector2(Vector4 value) => value.AsVector2();
    private static Vector3 ToVector3(Vector4 value) => value.AsVector3();
    private static Vector4 ToVector4(Vector4 value) => value;
    private static Color ToColor(Vector4 value) => Color.FromVector(value);

    /// <summary>
    /// Fills all four components, though only X is read back.
    /// </summary>
    private static Vector4 From(float value) => new(value);
    private static Vector4 From(int value) => new(value);
    private static Vector4 From(bool value) => new(value ? 1 : 0);
    private static Vector4 From(Vector2 value) => new(value, 0, 0);
    private static Vector4 From(Vector3 value) => new(value, 0);
    private static Vector4 From(Vector4 value) => value;
    private static Vector4 From(Color value) => value.ToVector();
}

/// <summary>Connects clips with the objects below one root, and poses those objects.</summary>
internal sealed class ClipBinder(SceneObject root)
{
    /// <summary>
    /// Null marks a property that wasn't found, which keeps the warning from coming again with the
    /// next clip.
    /// </summary>
    private readonly Dictionary<(string Path, string Property), ClipTarget?> targets = [];
    private int pass;

    /// <summary>`MovesRoot` is the place of the animated object itself.</summary>
    public sealed record BoundTrack(ClipTarget Target, ClipTrack Track, bool IsAngles, bool MovesRoot)
    {
        private readonly TrackCurve? whole = Track.Whole;
        /// <summary>
        /// Passed by reference at each sample, so it lasts from one call to the next and belongs to
        /// this bound track alone.
        /// </summary>
        private int piece;

        public Vector4 At(float time) => whole is null ? ClipBinder.At(Track.Curves, time) : whole.At(time, ref piece);
    }

    /// <summary>What the tree doesn't have is left out and logged once.</summary>
    public BoundTrack[] Bind(AnimationClip clip)
    {
        var bound = new List<BoundTrack>(clip.Tracks.Count);
        foreach (var track in clip.Tracks)
        {
            var isAngles = track.Property == "angles";
            // Angles and quaternions turn the same node, so they share one key; with two targets
            // they would overwrite each other instead of blending.
            var key = (track.Path, isAngles ? "rotation" : track.Property);
            if (!targets.TryGetValue(key, out var target))
            {
                targets[key] = target = Find(track);
                if (target == null)
                    Log.Warning($"The clip '{clip.Name}' moves '{track.Path}' {track.Property}, which '{root.Name}' doesn't have.");
            }
            // Sampling reads the first curve unchecked, so a track without curves must not get
            // through.
            if (target != null && track.Curves.Length > 0)
                bound.Add(new BoundTrack(target, track, isAngles, key == ("", "position")));
        }
        return [.. bound];
    }

    /// <summary>
    /// Call it once before the clips of a frame. Without it the old weights go on counting, and the
    /// first clip blends with last frame's pose instead of replacing it.
    /// </summary>
    public void Begin() => pass++;

    /// <summary>
    /// `time` must already be wrapped to the clip. `keepsRoot` leaves the root's position alone,
    /// for callers that move the object themselves.
    /// </summary>
    public void Apply(BoundTrack[] tracks, float time, float weight, int layer, bool keepsRoot = false)
    {
        foreach (var track in tracks)
        {
            if (keepsRoot && track.MovesRoot)
                continue;
            var value = track.At(time);
            if (track.IsAngles)
            {
                // Converted before blending, because the rotation target mixes quaternions.
                var turn = Angles.FromEuler(value.AsVector3());
                value = new(turn.X, turn.Y, turn.Z, turn.W);
            }
            track.Target.Apply(value, weight, layer, pass);
        }
    }

    /// <summary>How far the clip itself carries the object between two moments of running time.</summary>
    public static Vector3 RootWay(BoundTrack[] tracks, AnimationClip clip, float from, float to)
    {
        // Only the first track that moves the root counts; without one the way is zero.
        foreach (var track in tracks)
            if (track.MovesRoot)
                return Place(track.Track.Curves, clip, to) - Place(track.Track.Curves, clip, from);
        return default;

        static Vector3 Place(Curve[] curves, AnimationClip clip, float time)
        {
            var place = At(curves, Clips.Wrap(time, clip.Length, clip.Wrap));
            // Each finished round adds the way of a whole clip. If a clip of length 2 runs evenly
            // from 0 to 3, time 1.5 lies at 2.25 and time 2.5 at 0.75 + 3 = 3.75, so the way is
            // 1.5 and not a jump back.
            if (clip.Wrap == WrapMode.Loop && clip.Length > 0)
                place += (At(curves, clip.Length) - At(curves, 0)) * MathF.Floor(time / clip.Length);
            return place.AsVector3();
        }
    }

    private static Vector4 At(Curve[] curves, float time)
    {
        // The first curve fills all components and further ones replace theirs, so a single curve
        // on `scale` scales evenly.
        var value = new Vector4(curves[0].At(time));
        if (curves.Length > 1)
            value.Y = curves[1].At(time);
        if (curves.Length > 2)
            value.Z = curves[2].At(time);
        if (curves.Length > 3)
            value.W = curves[3].At(time);
        return value;
    }

    private ClipTarget? Find(ClipTrack track)
    {
        var node = track.Path == "" ? root.Transform : root.Transform.Find(track.Path);
        if (node is null)
            return null;
        switch (track.Property)
        {
            case "position": return new ClipTarget.Position(node);
            case "rotation" or "angles": return new ClipTarget.Rotation(node);
            case "scale": return new ClipTarget.Scale(node);
            case "active": return new ClipTarget.Active(node.SceneObject);
        }
        // What is left has the form `Type.member`, split at the first dot.
        var dot = track.Property.IndexOf('.');
        if (dot < 0)
            return null;
        // Base class names match as well, so a track may name a class that the component derives
        // from. The member is looked up on the actual type, and the search goes on if a matching
        // component lacks it.
        foreach (var component in node.SceneObject.Components)
            for (var type = component.GetType(); type != typeof(Component) && type != null; type = type.BaseType)
                if (type.Name.AsSpan().SequenceEqual(track.Property.AsSpan(0, dot))
                    && MemberCode.Of(component.GetType(), track.Property[(dot + 1)..]) is MemberCode code)
                    return new ClipTarget.Member(component, code);
        return null;
    }

    /// <summary>
    /// Calls what stands between two moments of running time. `from` itself belongs to the frame before, but for the very start.
    /// </summary>
    public void CallEvents(AnimationClip clip, double from, double to, WrapMode wrap)
    {
        if (clip.Events.Count == 0 || from == to)
            return;
        var length = clip.Length;
        foreach (var item in clip.Events)
        {
            var at = item.Time;
            // An event at 0 needs its own case, since `from` is otherwise excluded. In a loop an
            // event is passed when its count of rounds grows: with length 2, event 0.5 and a step
            // from 1.8 to 2.7, the floors are 0 and 1. It is called once even if the step spans
            // several rounds, and not when a loop runs backwards. Other modes compare running time
            // directly, in both directions.
            var isPassed = at == 0 && from == 0 && to > 0
                || (wrap == WrapMode.Loop && length > 0
                    ? Math.Floor((to - at) / length) > Math.Floor((from - at) / length) && to > from
                    : from < to ? from < at && at <= to : to <= at && at < from);
            if (!isPassed)
                continue;
            // Set before the call, so that the receiver can tell which clip the event came from.
            item.Clip = clip;
            root.Call(item.Operation, item);
        }
    }
}
