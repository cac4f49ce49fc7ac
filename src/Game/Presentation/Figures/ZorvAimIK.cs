using System.Numerics;

namespace Zorv.Presentation;

/// <summary>
/// Turns the arm that aims up or down towards the target, with its weapon in the hand, and keeps the other hand where it holds it.
/// </summary>
public sealed class ZorvAimIK : ZorvIKBase
{
    private const int Iterations = 4;

    /// <summary>Squared: nobody sees a hand that is a millimetre off.</summary>
    private const float Margin = 0.001f * 0.001f;

    public Transform? mainWeapon;
    public Transform? subWeapon;

    private readonly Dictionary<Transform, (Vector3 Place, Quaternion Turn)> rest = [];
    private readonly Vector3[] points = new Vector3[4];
    private readonly float[] lengths = new float[3];
    private Transform[] rightArms = [], leftArms = [];
    private AimIKType aimIKType;
    private bool isBent;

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
        (rightArms, leftArms) = (ArmOf("R"), ArmOf("L"));
        rest.Clear();
        foreach (var bone in rightArms.Concat(leftArms).Append(mainWeapon).Append(subWeapon).OfType<Transform>())
            rest[bone] = (bone.LocalPosition, bone.LocalRotation);
        aimIKType = type;
    }

    private Transform[] ArmOf(string side)
    {
        Transform[] bones = [.. new[] { "Clavicle", "UpperArm", "Forearm", "Hand" }.Select(part => Utility.FindDeepChild(Transform, $"Bip001 {side} {part}")).OfType<Transform>()];
        return bones.Length == 4 ? bones : [];
    }

    /// <summary>Clips turn most bones but move none: what was moved here would stay moved, and the arm grow.</summary>
    protected override void Update()
    {
        base.Update();
        if (!isBent)
            return;
        isBent = false;
        foreach (var (bone, (place, turn)) in rest)
        {
            bone.LocalPosition = place;
            bone.LocalRotation = turn;
        }
    }

    protected internal override void Bend()
    {
        if (aimIKType is AimIKType.None or AimIKType.Max || MainBones.Length == 0 || mainWeapon is not { } weapon || FindTarget() is not { } goal || Weight <= 0)
            return;
        isBent = true;
        var turn = FindTurn(MainBones[0].Position, goal.Position);
        var hasSupport = aimIKType is AimIKType.TwoHandRight or AimIKType.TwoHandLeft or AimIKType.Tripod && SubBones.Length > 0;
        var grip = hasSupport ? weapon.ToLocal(SubBones[^1].Position) : default;
        Aim(MainBones, weapon, turn);
        if (hasSupport)
            Support(weapon.ToWorld(grip), turn);
        else if (aimIKType == AimIKType.Dual && SubBones.Length > 0 && subWeapon is { } second)
            Aim(SubBones, second, turn);
    }

    /// <summary>From the horizon to the target, no further than an arm goes.</summary>
    private Quaternion FindTurn(Vector3 shoulder, Vector3 goal)
    {
        var sight = goal - shoulder;
        var flat = sight with { Y = 0 };
        var limit = sight.Y < 0 ? -MinDegree : MaxDegree;
        return Quaternion.Slerp(Quaternion.Identity, Turn(Math.Min(AngleBetween(flat, sight), limit), Vector3.Cross(flat, sight)), Weight);
    }

    /// <summary>The weapon keeps its place in the hand, whatever it hangs from.</summary>
    private static void Aim(Transform[] arm, Transform weapon, Quaternion turn)
    {
        var hand = arm[^1];
        var (place, before) = (hand.ToLocal(weapon.Position), hand.Rotation);
        var held = weapon.Rotation;
        arm[0].Rotation = turn * arm[0].Rotation;
        weapon.Position = hand.ToWorld(place);
        weapon.Rotation = hand.Rotation * Quaternion.Inverse(before) * held;
    }

    private void Support(Vector3 goal, Quaternion turn)
    {
        var arm = SubBones;
        arm[0].Rotation = turn * arm[0].Rotation;
        var reach = 0f;
        for (var i = 0; i < points.Length; i++)
        {
            points[i] = arm[i].Position;
            if (i > 0)
                reach += lengths[i - 1] = Vector3.Distance(points[i - 1], points[i]);
        }
        if (Vector3.DistanceSquared(goal, points[0]) >= reach * reach)
            Stretch(goal);
        else
            Reach(goal);
        for (var i = 0; i < points.Length; i++)
            arm[i].Position = points[i];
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
