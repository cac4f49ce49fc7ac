/*
 * Tips the head about the figure's sideways axis until the look from between the eyes meets the
 * target's height. Bend saves the head's local rotation before turning it, and the next Update
 * puts it back, so the turns don't add up. Weight, which the base's Update moves, scales the turn.
 */
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>Lifts or lowers the head towards what the figure looks at.</summary>
public sealed class ZorvLookIK : ZorvIKBase
{
    public Transform? headBone;
    public Transform?[] eyes = [];

    private Quaternion? rest;

    internal override int Order => LookOrder;

    protected override void OnCreate()
    {
        base.OnCreate();
        if (headBone == null)
            Initialize();
    }

    public void Initialize()
    {
        headBone = Utility.FindDeepChild(Transform, "Bip001 Head");
        eyes = [Utility.FindDeepChild(Transform, "Bip001 eye_L"), Utility.FindDeepChild(Transform, "Bip001 eye_R")];
    }

    /// <summary>A clip that leaves the head alone must not find it turned.</summary>
    protected override void Update()
    {
        base.Update();
        if (rest is Quaternion turn && headBone is Transform head)
            head.LocalRotation = turn;
        rest = null;
    }

    protected internal override void Bend()
    {
        // FindTarget has to come before the test of Weight: it also reads the animator's flag,
        // without which a Weight of 0 would never rise.
        if (headBone is not Transform head || FindTarget() is not Transform goal || Weight <= 0)
            return;
        var (middle, count) = (Vector3.Zero, 0);
        foreach (var eye in eyes)
        {
            if (eye is null)
                continue;
            // Asked this way, the head's turn below finds nothing to compute anew.
            middle += eye.Parent!.ToWorld(eye.LocalPosition);
            count++;
        }
        if (count == 0)
        {
            Enabled = false;
            return;
        }
        var flat = (goal.Position - head.Position) with { Y = 0 };
        var sight = goal.Position - middle / count;
        var axis = -Visual!.Transform.Right;
        // AngleBetween has no sign, so the side of the axis gives one. An angle of -30 with a
        // MinDegree of -20 and a Weight of 0.5 turns the head by -10.
        var angle = AngleBetween(flat, sight) * (Vector3.Dot(Vector3.Cross(flat, sight), axis) >= 0 ? 1 : -1);
        rest = head.LocalRotation;
        head.Rotation = Turn(Math.Clamp(angle, MinDegree, MaxDegree) * Weight, axis) * head.Rotation;
    }
}
