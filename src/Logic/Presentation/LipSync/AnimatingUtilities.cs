/*
 * Answers small questions about phones and mouth shapes, and fits shapes or whole animations to
 * the set that a face can show. The animation overload runs the single-shape one over the default
 * value and each segment, and builds a new timeline, leaving its input as it was. Nothing is
 * stored between calls.
 */
namespace Zorv.LipSync;

/// <summary>How mouth shapes and phones relate to each other.</summary>
public static class AnimatingUtilities
{
    /// <summary>
    /// The letter y doesn't count as a vowel.
    /// </summary>
    public static bool IsVowel(char phone) => "aeiouAEIOU".Contains(phone);

    /// <summary>
    /// Only the first character decides, so "AH" is a vowel and "HA" isn't; null and empty text
    /// give false.
    /// </summary>
    public static bool IsVowel(string? phone) => phone is [var first, ..] && IsVowel(first);

    /// <summary>What a mouth falls back to when nothing holds it.</summary>
    public static MouthShape GetRelaxedMouthShape(MouthShape shape) => shape switch
    {
        MouthShape.A => MouthShape.A,
        MouthShape.B or MouthShape.C or MouthShape.F or MouthShape.H => MouthShape.B,
        MouthShape.D or MouthShape.E => MouthShape.C,
        MouthShape.G or MouthShape.X => MouthShape.X,
        _ => throw new ArgumentException("Invalid Shape"),
    };

    /// <summary>
    /// Ranks the shapes in four steps: A and X, then B, F and G, then C, E and H, then D. Shapes of
    /// the same rank aren't larger than each other, so false both ways means equal rank.
    /// </summary>
    public static bool IsLargerThan(this MouthShape shape, MouthShape other) => shape switch
    {
        MouthShape.A or MouthShape.X => false,
        MouthShape.B or MouthShape.F or MouthShape.G => other is MouthShape.A or MouthShape.X,
        MouthShape.C or MouthShape.E or MouthShape.H =>
            other is MouthShape.A or MouthShape.B or MouthShape.F or MouthShape.G or MouthShape.X,
        MouthShape.D => other != MouthShape.D,
        _ => throw new ArgumentException("Invalid Shape"),
    };

    /// <summary>The shape itself if a face has it, else the basic one that stands for it.</summary>
    public static MouthShape ConvertToTargetShapeSet(MouthShape shape, ShapeSet targetShapeSet)
    {
        if (targetShapeSet.Contains(shape))
            return shape;
        var basic = shape.ToBasicShape();
        // Only this one fallback is tried; a set without the basic shape makes the call throw.
        return targetShapeSet.Contains(basic)
            ? basic
            : throw new ArgumentException($"targetShapeSet must contain at least default sets. current: {targetShapeSet}");
    }

    public static ContinuousTimestamp<MouthShape> ConvertToTargetShapeSet(ContinuousTimestamp<MouthShape> animation,
        ShapeSet targetShapeSet)
    {
        // The default is converted first, so an unsuitable set throws here even if no segment
        // carries that shape.
        var result = new ContinuousTimestamp<MouthShape>(animation.TimeBound,
            ConvertToTargetShapeSet(animation.DefaultValue, targetShapeSet));
        // Insert joins a segment to an equal one before it, so the result can have fewer segments
        // than the input when two shapes turn into the same one.
        foreach (var segment in animation)
            result.Insert(segment with { Value = ConvertToTargetShapeSet(segment.Value, targetShapeSet) });
        return result;
    }
}
