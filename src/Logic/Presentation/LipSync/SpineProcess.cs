namespace Zorv.LipSync;

/// <summary>How far the mouth is open at a moment.</summary>
public readonly record struct ScaleKeyframe
{
    public enum CurveType
    {
        None = 0,

        /// <summary>Holds until the next key.</summary>
        Stepped = 1,

        /// <summary>Runs straight to the next key.</summary>
        Bezier = 2,
    }

    public ScaleKeyframe(float frameTime, float xScale, float yScale, CurveType curve)
    {
        FrameTime = (float)Math.Round((double)frameTime, 2);
        XScale = xScale;
        YScale = yScale;
        Curve = curve;
    }

    public float FrameTime { get; }
    public float XScale { get; }
    public float YScale { get; }
    public CurveType Curve { get; }
}

/// <summary>Makes a skeleton's clip out of timed mouth shapes.</summary>
public static class SpineProcess
{
    private const int transitionDuration = 8;

    /// <summary>`animation` is in order of time. A clip that already has the name stays: ask before.</summary>
    public static void AddMouthAnimation(SkeletonData data, IReadOnlyList<TimedValue<MouthShape>> animation, string animationName,
        SpineMouthInfo mouth)
    {
        var (shown, scaled) = ConvertToSpineTimelines(animation, mouth);
        data.Clips.Add(new SkeletonClip
        {
            Name = animationName,
            Duration = LipsyncUtils.FrameToTime(animation[^1].EndTime),
            Slots = [shown],
            Bones = [scaled],
        });
    }

    public static (SlotTrack Shown, BoneTrack Scaled) ConvertToSpineTimelines(IReadOnlyList<TimedValue<MouthShape>> animation,
        SpineMouthInfo mouth)
    {
        var shown = new SlotTrack
        {
            Slot = mouth.MouthSlotIndex,
            Attachments = [.. animation.Select(segment =>
                new AttachmentKey(LipsyncUtils.FrameToTime(segment.BeginTime), mouth.ShapeToAttachmentNames[segment.Value]))],
        };
        var keys = ExtractScaleKeyframes(animation);
        // The mouth's bone lies on its side: what opens the mouth is its own x.
        return (shown, new BoneTrack
        {
            Bone = mouth.MouthBoneIndex,
            ScaleX = Through(keys, static key => key.YScale),
            ScaleY = Through(keys, static key => key.XScale)
        });
    }

    /// <summary>An open mouth keeps its width, then passes on to the next shape's; a closed one is drawn as it is.</summary>
    public static List<ScaleKeyframe> ExtractScaleKeyframes(IReadOnlyList<TimedValue<MouthShape>> animation)
    {
        var keys = new List<ScaleKeyframe>(animation.Count * 3 + 1);
        for (var i = 0; i < animation.Count; i++)
        {
            var segment = animation[i];
            var (current, next) = ((X: 1f, Y: 1f), (X: 1f, Y: 1f));
            if (MouthShapeExtensions.openShapes.Contains(segment.Value))
            {
                current = GetShapeScale(segment.Value);
                if (i + 1 < animation.Count)
                    next = GetShapeScale(animation[i + 1].Value);
            }
            Add(segment.BeginTime, current, ScaleKeyframe.CurveType.Bezier);
            if (segment.Duration > transitionDuration)
                Add(segment.EndTime - transitionDuration, current, ScaleKeyframe.CurveType.Bezier);
            Add(segment.EndTime - 1, next, ScaleKeyframe.CurveType.Stepped);
        }
        Add(animation[^1].EndTime, (1, 1), ScaleKeyframe.CurveType.None);
        return keys;

        void Add(int time, (float X, float Y) scale, ScaleKeyframe.CurveType curve) =>
            keys.Add(new(LipsyncUtils.FrameToTime(time), scale.X, scale.Y, curve));
    }

    /// <summary>Finer shapes open as far as the basic ones that stand for them.</summary>
    public static (float X, float Y) GetShapeScale(MouthShape shape) => (1, shape.ToBasicShape() switch
    {
        MouthShape.A => 0.1f,
        MouthShape.B => 0.3f,
        MouthShape.C => 0.8f,
        MouthShape.E => 0.7f,
        MouthShape.F => 0.5f,
        _ => 1,
    });

    private static Curve Through(List<ScaleKeyframe> keys, Func<ScaleKeyframe, float> value)
    {
        var made = new CurveKey[keys.Count];
        var slope = 0f;
        for (var i = 0; i < made.Length; i++)
        {
            var next = 0f;
            if (keys[i].Curve == ScaleKeyframe.CurveType.Stepped)
                next = float.PositiveInfinity;
            else if (i + 1 < made.Length && keys[i + 1].FrameTime > keys[i].FrameTime)
                next = (value(keys[i + 1]) - value(keys[i])) / (keys[i + 1].FrameTime - keys[i].FrameTime);
            made[i] = new CurveKey(keys[i].FrameTime, value(keys[i]), slope, next);
            slope = next;
        }
        return new Curve(made);
    }
}
