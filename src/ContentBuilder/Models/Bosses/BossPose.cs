using System.Numerics;

namespace Zorv.ContentBuilder;

/// <summary>A boss's movement as a function of time, which runs from 0 to 1.</summary>
public sealed record BossMovement(string Name, float Length, bool IsLoop, Func<float, BossPose> At);

/// <summary>Where a joint is, seen from its place at rest: turned by degrees, moved by metres, and how large.</summary>
public readonly record struct Placed(Vector3 Turn, Vector3 Move, float Size)
{
    public static readonly Placed Rest = new(default, default, 1);

    public static Placed Mix(Placed from, Placed to, float t) =>
        new(Vector3.Lerp(from.Turn, to.Turn, t), Vector3.Lerp(from.Move, to.Move, t), float.Lerp(from.Size, to.Size, t));
}

/// <summary>Where a boss's joints are; those that it doesn't name are at rest. Each call adds to what the pose has already.</summary>
public sealed class BossPose
{
    public static readonly BossPose Rest = new([]);

    private readonly Dictionary<string, Placed> joints;

    private BossPose(Dictionary<string, Placed> joints) => this.joints = joints;

    public IEnumerable<string> Joints => joints.Keys;

    public Placed Of(string joint) => joints.GetValueOrDefault(joint, Placed.Rest);

    /// <summary>In degrees: nods, turns to his left, leans to his left.</summary>
    public BossPose Turn(string joint, float nod, float turn = 0, float lean = 0) =>
        With(joint, Of(joint) with { Turn = Of(joint).Turn + new Vector3(nod, turn, lean) });

    public BossPose Move(string joint, float x, float y, float z) =>
        With(joint, Of(joint) with { Move = Of(joint).Move + new Vector3(x, y, z) });

    public BossPose Size(string joint, float size) => With(joint, Of(joint) with { Size = Of(joint).Size * size });

    private BossPose With(string joint, Placed placed) => new(new(joints) { [joint] = placed });

    /// <summary>Softly from one pose to the next; times run from 0 to 1.</summary>
    public static BossPose Between(float t, params ReadOnlySpan<(float Time, BossPose Pose)> keys)
    {
        for (var i = 1; i < keys.Length; i++)
            if (t < keys[i].Time)
                return Mix(keys[i - 1].Pose, keys[i].Pose, Poses.Soft((t - keys[i - 1].Time) / (keys[i].Time - keys[i - 1].Time)));
        return keys[^1].Pose;
    }

    private static BossPose Mix(BossPose from, BossPose to, float t) =>
        new(from.Joints.Union(to.Joints).ToDictionary(static joint => joint, joint => Placed.Mix(from.Of(joint), to.Of(joint), t)));
}
