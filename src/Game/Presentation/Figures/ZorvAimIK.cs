using System.Numerics;

namespace Zorv.Presentation;

/// <summary>
/// Turns the arm that aims up or down towards the target, with its weapon in the hand, and keeps the other hand where it holds it.
/// </summary>
public sealed class ZorvAimIK : ZorvIKBase
{
    private const int Iterations = 4;

    /// <summary>Squared: a hand that is a millimetre off can't be seen.</summary>
    private const float Margin = 0.001f * 0.001f;

    public Transform? mainWeapon;
    public Transform? subWeapon;

    private readonly Vector3[] points = new Vector3[4];
    private readonly float[] lengths = new float[3];
    private Transform[] rightArms = [], leftArms = [];
    private AimIKType aimIKType;

    /// <summary>The first bones of both arms lead, because often only they are turned.</summary>
    private Rest[] rests = [];
    private int bent;

    private readonly record struct Rest(Transform Bone, Vector3 Place, Quaternion Turn);

    internal override int Order => AimOrder;

    public AimIKType IKType
    {
        get => aimIKType;
        set => aimIKType = value;
    }

    private Transform[] MainBones => aimIKType is AimIKType.OneHandLeft or AimIKType.TwoHandLeft ? leftArms : rightArms;

    private Transform[] SubBones => aimIKType is AimIKType.TwoHandLeft ? rightArms : leftArms;

    protected override void OnCreate()
    {
        base.OnCreate();
        Initialize(aimIKType);
    }

    public void Initialize(AimIKType type)
    {
        subWeapon = Utility.FindDeepChild(Transform, "Bip001_Weapon_L");
        mainWeapon = Utility.FindDeepChild(Transform, "Bip001_Weapon_R") ?? Utility.FindDeepChild(Transform, "Bip001_Weapon");
        rightArms = ArmOf("R");
        leftArms = ArmOf("L");
        IEnumerable<Transform?> bones = [.. rightArms.Take(1), .. leftArms.Take(1), .. rightArms.Skip(1), .. leftArms.Skip(1), mainWeapon,
            subWeapon];
        rests = [.. bones.OfType<Transform>().Select(static bone => new Rest(bone, bone.LocalPosition, bone.LocalRotation))];
        aimIKType = type;
    }

    private Transform[] ArmOf(string side)
    {
        string[] parts = ["Clavicle", "UpperArm", "Forearm", "Hand"];
        Transform[] bones = [.. parts.Select(part => Utility.FindDeepChild(Transform, $"Bip001 {side} {part}")).OfType<Transform>()];
        return bones.Length == 4 ? bones : [];
    }

    /// <summary>Clips turn most bones but move none: what was moved here would stay moved, and the arm grow.</summary>
    protected override void Update()
    {
        base.Update();
        foreach (ref readonly var rest in rests.AsSpan(0, bent))
        {
            rest.Bone.LocalPosition = rest.Place;
            rest.Bone.LocalRotation = rest.Turn;
        }
        bent = 0;
    }

    protected internal override void Bend()
    {
        if (aimIKType is AimIKType.None or AimIKType.Max || MainBones.Length == 0 || mainWeapon is not Transform weapon
            || FindTarget() is not Transform goal || Weight <= 0)
            return;
        bent = Math.Min(2, rests.Length);
        var shoulder = MainBones[0].Position;
        var turn = FindTurn(shoulder, goal.Position);
        Aim(MainBones, weapon, turn);
        if (aimIKType is AimIKType.TwoHandRight or AimIKType.TwoHandLeft or AimIKType.Tripod && SubBones.Length > 0)
            Support(SubBones, shoulder, turn);
        else if (aimIKType == AimIKType.Dual && SubBones.Length > 0 && subWeapon is Transform second)
            Aim(SubBones, second, turn);
    }

    /// <summary>From the horizon to the target, no further than an arm goes.</summary>
    private Quaternion FindTurn(Vector3 shoulder, Vector3 goal)
    {
        var sight = goal - shoulder;
        var flat = sight with { Y = 0 };
        var limit = sight.Y < 0 ? -MinDegree : MaxDegree;
        return Turn(Math.Min(AngleBetween(flat, sight), limit) * Weight, Vector3.Cross(flat, sight));
    }

    /// <summary>The weapon keeps its place in the hand; it needs to be moved only when it hangs from something else.</summary>
    private void Aim(Transform[] arm, Transform weapon, Quaternion turn)
    {
        var hand = arm[^1];
        if (ReferenceEquals(weapon.Parent, hand))
        {
            arm[0].Rotation = turn * arm[0].Rotation;
            return;
        }
        bent = rests.Length;
        var (place, before) = (hand.ToLocal(weapon.Position), hand.Rotation);
        var held = weapon.Rotation;
        arm[0].Rotation = turn * arm[0].Rotation;
        weapon.Position = hand.ToWorld(place);
        weapon.Rotation = hand.Rotation * Quaternion.Inverse(before) * held;
    }

    /// <summary>The weapon turns about the shoulder that aims, and with it the place where the other hand holds it.</summary>
    private void Support(Transform[] arm, Vector3 shoulder, Quaternion turn)
    {
        var first = arm[0].Position;
        points[0] = first;
        for (var i = 1; i < points.Length; i++)
            points[i] = first + Vector3.Transform(arm[i].Position - first, turn);
        var goal = shoulder + Vector3.Transform(arm[^1].Position - shoulder, turn);
        var above = turn * arm[0].Rotation;
        arm[0].Rotation = above;
        if (Vector3.DistanceSquared(points[^1], goal) < Margin)
            return;
        bent = rests.Length;
        var reach = 0f;
        for (var i = 0; i < lengths.Length; i++)
            reach += lengths[i] = Vector3.Distance(points[i], points[i + 1]);
        if (Vector3.DistanceSquared(goal, first) >= reach * reach)
            Stretch(goal);
        else
            Reach(goal);
        var scale = arm[0].WorldScale.X;
        for (var i = 1; i < points.Length; i++)
        {
            arm[i].LocalPosition = Vector3.Transform(points[i] - points[i - 1], Quaternion.Conjugate(above)) / scale;
            above *= arm[i].LocalRotation;
        }
    }

    private void Stretch(Vector3 goal)
    {
        var way = Direction(goal - points[0]);
        for (var i = 1; i < points.Length; i++)
            points[i] = points[i - 1] + way * lengths[i - 1];
    }

    /// <summary>From the hand back to the shoulder and forth again, until the hand is there.</summary>
    private void Reach(Vector3 goal)
    {
        var last = points.Length - 1;
        for (var round = 0; round < Iterations && Vector3.DistanceSquared(points[last], goal) >= Margin; round++)
        {
            points[last] = goal;
            for (var i = last - 1; i > 0; i--)
                points[i] = points[i + 1] + Direction(points[i] - points[i + 1]) * lengths[i];
            for (var i = 0; i < last; i++)
                points[i + 1] = points[i] + Direction(points[i + 1] - points[i]) * lengths[i];
        }
    }

    private static Vector3 Direction(Vector3 way) => way.LengthSquared() > 1e-10f ? Vector3.Normalize(way) : Vector3.Zero;
}
