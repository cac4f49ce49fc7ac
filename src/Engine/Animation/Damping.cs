using System.Numerics;

namespace Zorv.Engine;

/// <summary>Moves a value towards its target like a critically damped spring: softly, and never past it.</summary>
public static class Damping
{
    /// <summary>`smoothTime` is about the time it takes; `velocity` is the caller's to keep from step to step.</summary>
    public static float Step(float current, float target, ref float velocity, float smoothTime, float seconds,
        float fastest = float.PositiveInfinity)
    {
        var speed = new Vector3(velocity, 0, 0);
        var result = Step(new Vector3(current, 0, 0), new Vector3(target, 0, 0), ref speed, smoothTime, seconds, fastest);
        velocity = speed.X;
        return result.X;
    }

    public static Vector3 Step(Vector3 current, Vector3 target, ref Vector3 velocity, float smoothTime, float seconds,
        float fastest = float.PositiveInfinity)
    {
        if (seconds <= 0)
            return current;
        var pull = 2 / Math.Max(0.0001f, smoothTime);
        var gap = current - target;
        var longest = fastest * Math.Max(0.0001f, smoothTime);
        if (gap.Length() > longest)
            gap *= longest / gap.Length();
        // The exact solution over the step, so that long frames stay stable.
        var decay = MathF.Exp(-pull * seconds);
        var change = (velocity + pull * gap) * seconds;
        var goal = current - gap;
        velocity = (velocity - pull * change) * decay;
        var result = goal + (gap + change) * decay;
        if (Vector3.Dot(target - current, result - target) <= 0)
            return result;
        velocity = Vector3.Zero;
        return target;
    }

    public static float StepAngle(float current, float target, ref float velocity, float smoothTime, float seconds,
        float fastest = float.PositiveInfinity) =>
        Step(current, current + Angles.Between(current, target), ref velocity, smoothTime, seconds, fastest);
}
