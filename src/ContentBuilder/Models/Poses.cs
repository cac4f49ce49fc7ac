/*
 * Describes how figures move and turns that into data for a skeleton. A Pose holds a few targets
 * for body, hands and feet, and a Movement gives the Pose for a time from 0 to 1, mostly by
 * blending key poses in Between or by the walking cycle in Go. Solve bends spine and limbs to meet
 * a pose's targets and returns each joint's turn within its parent. Clip samples a movement
 * through Solve and thins the samples into curves, while Skin makes matrices for a single pose.
 * Both hand Solve the reach, how far along the weapon the left hand holds it.
 */
using System.Numerics;
using Zorv.Engine;

namespace Zorv.ContentBuilder;

/// <summary>Where a figure's parts are, in metres and degrees; arms and legs bend to reach their ends.</summary>
public sealed record Pose
{
    /// <summary>
    /// Added to the hips' place at rest. The feet don't follow it, so lowering the hips bends the
    /// knees.
    /// </summary>
    public Vector3 Hip { get; init; }
    public Vector3 HipTurn { get; init; }
    /// <summary>
    /// Measured from the hips. Solve gives the lower spine 0.4 of it and the chest the whole.
    /// </summary>
    public Vector3 Spine { get; init; }
    /// <summary>
    /// Measured from the chest, so a turned chest has to be undone here for her to look ahead: in
    /// aim, -12 stands against the spine's 14.
    /// </summary>
    public Vector3 Head { get; init; }

    /// <summary>Ankles, from where they stand at rest.</summary>
    public Vector3 FootR { get; init; }
    public Vector3 FootL { get; init; }
    /// <summary>
    /// The foot's pitch, measured in the world and not from the shin, so 0 keeps the sole flat
    /// however the leg is bent.
    /// </summary>
    public float ToeR { get; init; }
    public float ToeL { get; init; }

    /// <summary>The right hand's place from the rest chest's middle, and where its weapon points (pitch, yaw, roll).</summary>
    public Vector3 HandR { get; init; } = new(0.2f, -0.22f, 0.02f);
    /// <summary>
    /// Follows the hips' yaw but not the spine: with zeros the weapon points straight ahead even
    /// while the chest is turned.
    /// </summary>
    public Vector3 Weapon { get; init; }

    /// <summary>The left hand's place, unless it holds the weapon.</summary>
    public Vector3 HandL { get; init; } = new(-0.2f, -0.22f, 0.02f);
    /// <summary>
    /// A share from 0 to 1 by which the left hand goes from HandL to its hold on the weapon.
    /// Between two poses it blends, so the hand slides over and doesn't jump.
    /// </summary>
    public float HoldsWeapon { get; init; }

    /// <summary>
    /// Pitch in degrees for the hair at the back; the sides take 0.7 of it and also spread by half
    /// its size.
    /// </summary>
    public float Hair { get; init; }

    /// <summary>0 hides the weapon.</summary>
    public float Armed { get; init; } = 1;

    /// <summary>
    /// Blends number by number, angles included, and doesn't clamp t. Armed switches over at one
    /// half, so a weapon isn't seen half grown. A new property of Pose must be added here too, or
    /// blended poses fall back to its default.
    /// </summary>
    public static Pose Mix(Pose a, Pose b, float t) => new()
    {
        Hip = Vector3.Lerp(a.Hip, b.Hip, t),
        HipTurn = Vector3.Lerp(a.HipTurn, b.HipTurn, t),
        Spine = Vector3.Lerp(a.Spine, b.Spine, t),
        Head = Vector3.Lerp(a.Head, b.Head, t),
        FootR = Vector3.Lerp(a.FootR, b.FootR, t),
        FootL = Vector3.Lerp(a.FootL, b.FootL, t),
        ToeR = float.Lerp(a.ToeR, b.ToeR, t),
        ToeL = float.Lerp(a.ToeL, b.ToeL, t),
        HandR = Vector3.Lerp(a.HandR, b.HandR, t),
        HandL = Vector3.Lerp(a.HandL, b.HandL, t),
        Weapon = Vector3.Lerp(a.Weapon, b.Weapon, t),
        HoldsWeapon = float.Lerp(a.HoldsWeapon, b.HoldsWeapon, t),
        Hair = float.Lerp(a.Hair, b.Hair, t),
        Armed = t < 0.5f ? a.Armed : b.Armed,
    };
}

/// <summary>A movement as a function of time.</summary>
public sealed record Movement(string Name, float Length, bool IsLoop, Func<float, Pose> At)
{
    /// <summary>The movement of all in whose place a student plays this one; every other stands for itself.</summary>
    public string Replaces { get; init; } = Name;

    /// <summary>How she holds her eyes meanwhile, unless it is as all do.</summary>
    public Lids? Lids { get; init; }
}

/// <summary>
/// One set of movements for every figure. "Long" weapons are held with the left hand ahead, "Short" ones with both at the grip.
/// </summary>
public static class Poses
{
    /// <summary>Of a turn's four numbers, or in metres.</summary>
    private const float Unseen = 0.0004f;

    /// <summary>
    /// The resting stance from which many movements start and to which they return, so that one
    /// clip can follow another without a jump. Changing it changes the ends of all of those.
    /// </summary>
    private static readonly Pose ready = new()
    {
        Spine = new(4, -14, 0),
        Head = new(-2, 10, 0),
        FootR = new(0.02f, 0, -0.035f),
        FootL = new(-0.015f, 0, 0.05f),
        HandR = new(0.1f, -0.2f, 0.12f),
        Weapon = new(28, -52, 0),
        HoldsWeapon = 1,
    };
    /// <summary>
    /// Weapon is left at zero, so it points along +z. AttackStart ends here, and the shots, the
    /// pauses between them and reloading start from here.
    /// </summary>
    private static readonly Pose aim = new()
    {
        Hip = new(0, -0.018f, 0),
        Spine = new(5, 14, 0),
        Head = new(3, -12, 4),
        FootR = new(0.035f, 0, -0.075f),
        FootL = new(-0.01f, 0, 0.085f),
        HandR = new(0.075f, -0.005f, 0.165f),
        HoldsWeapon = 1,
    };
    /// <summary>
    /// The moment of recoil: the hand comes back by 0.04 and the weapon's muzzle rises by 7
    /// degrees. AttackIng reaches it at 0.22 of its time and spends the rest going back to aim.
    /// </summary>
    private static readonly Pose kick = aim with
    {
        Spine = new(-2, 17, 0),
        HandR = new(0.08f, 0.014f, 0.125f),
        Weapon = new(-7, 1, 0),
        Head = new(0, -12, 5),
        Hair = 5
    };
    private static readonly Pose free = new() { Armed = 0, HandR = new(0.195f, -0.235f, 0.015f), HandL = new(-0.195f, -0.235f, 0.015f) };
    /// <summary>
    /// Just the legs matter: Kneel takes hips, feet and toe from here and leaves arms and head to
    /// the other pose.
    /// </summary>
    private static readonly Pose low = new()
    {
        Hip = new(0, -0.17f, -0.02f),
        FootR = new(0.03f, 0.02f, -0.17f),
        ToeR = 55,
        FootL = new(-0.02f, 0, 0.11f)
    };

    /// <summary>Down on the right knee, the upper body as in another pose.</summary>
    private static Pose Kneel(Pose pose) =>
        pose with
        {
            Hip = low.Hip,
            FootR = low.FootR,
            FootL = low.FootL,
            ToeR = low.ToeR,
            ToeL = 0,
            Spine = pose.Spine + new Vector3(6, 0, 0)
        };

    /// <summary>
    /// A sine that takes whole turns: Wave(0.25) is 1 and Wave(1) is back at 0. Loops join up as
    /// long as t is multiplied by whole numbers.
    /// </summary>
    internal static float Wave(float t) => MathF.Sin(t * MathF.Tau);
    /// <summary>
    /// Eases in and out and stays within 0 and 1: 0.25 gives about 0.156 and 0.5 gives 0.5. The
    /// clamp is assigned first, so the later uses of t see the clamped value.
    /// </summary>
    internal static float Soft(float t) => (t = Math.Clamp(t, 0, 1)) * t * (3 - 2 * t);

    /// <summary>
    /// The parts follow one another by small shifts in time, so breath seems to travel through the
    /// body. The hips move between 0 and -0.008, never above the pose, so the legs aren't
    /// stretched. One loop is one breath; VitalPanic passes t * 2 for two.
    /// </summary>
    internal static Pose Breathe(Pose pose, float t) => pose with
    {
        Hip = pose.Hip + new Vector3(0, -0.004f + 0.004f * Wave(t), 0),
        Spine = pose.Spine + new Vector3(1.4f * Wave(t + 0.1f), 0, 0),
        HandR = pose.HandR + new Vector3(0, 0.005f * Wave(t + 0.05f), 0),
        HandL = pose.HandL + new Vector3(0, 0.005f * Wave(t + 0.05f), 0),
        Head = pose.Head + new Vector3(-1.2f * Wave(t + 0.15f), 0, 0),
        Hair = pose.Hair + 1.5f * Wave(t + 0.3f),
    };

    /// <summary>
    /// One foot's way through a step: back along the ground as fast as the body goes ahead, then forward through the air. A runner's feet
    /// touch the ground for a third of the time and leave it behind her.
    /// </summary>
    private static (Vector3 Place, float Toe) Step(float t, float length, float height, float ground)
    {
        // Wraps t into 0 to 1, since the left foot is asked for at t + 0.5.
        t -= MathF.Floor(t);
        // Zero for a walk, where ground is 0.5. A run with ground and length of 0.36 shifts the
        // step back by about 0.035.
        var behind = length * (0.5f - ground) * 0.7f;
        if (t < ground)
        {
            // The heel lifts during the last 0.4 of the time on the ground. At 0.8 of it, rolled
            // is 0.5, the ankle is 0.0175 up and the foot is pitched by 15.5 degrees.
            var rolled = Math.Clamp((t / ground - 0.6f) / 0.4f, 0, 1);
            return (new(0, Heel(rolled), length * (0.5f - t / ground) - behind), 31 * rolled);
        }
        // The way through the air starts where the ground ended, with the heel up and the foot
        // half a length behind, and ends half a length ahead at height 0, so the foot's place has
        // no jump in it.
        var air = (t - ground) / (1 - ground);
        return (new(0, Heel(1 - air) + height * MathF.Sin(air * MathF.PI), length * (-0.5f + Soft(air)) - behind), 31 * (1 - air) - 12 * Soft(air));

        // While the toes stay on the ground, the ankle rises.
        static float Heel(float rolled) => 0.035f * Math.Max(0, rolled);
    }

    /// <summary>
    /// The body's speed is length / (ground * the clip's Length), and feet slide if that differs
    /// from how fast the figure is moved. MoveIng: 0.36 / (0.36 * 0.5) = 2 metres a second;
    /// Cafe_Walk: 0.2375 / (0.5 * 0.95) = 0.5.
    /// </summary>
    private static Pose Go(float t, Pose arms, float length, float height, float bounce, float lean, float swing, float ground = 0.5f)
    {
        var (right, toeR) = Step(t, length, height, ground);
        // Half a cycle later than the right. With ground below 0.5 both feet are in the air for
        // part of the time: 0.36 leaves 1 - 0.72 = 0.28 of the cycle.
        var (left, toeL) = Step(t + 0.5f, length, height, ground);
        // A walker is highest above the foot that carries her, a runner between two steps.
        var rise = ground < 0.5f ? 0.5f + 0.5f * Wave(t * 2 - ground + 0.75f) : MathF.Abs(Wave(t));
        // The chest turns against the hips and the hands swing against the feet: at t = 0 the
        // right foot is ahead and the right hand back. The head undoes most of the lean and turn,
        // so the eyes stay nearly level. Hair and bounce go twice per cycle, once for each step.
        return arms with
        {
            Hip = new(0, -0.02f - 0.18f * (0.5f - ground) + bounce * rise, 0),
            HipTurn = new(0, 7 * Wave(t + 0.25f), 0),
            Spine = new(lean, arms.Spine.Y - 9 * Wave(t + 0.25f), 0),
            Head = new(-lean * 0.7f, -arms.Spine.Y * 0.8f + 2 * Wave(t + 0.25f), 0),
            FootR = right,
            FootL = left,
            ToeR = toeR,
            ToeL = toeL,
            Hair = 6 + lean * 0.5f + 5 * Wave(t * 2),
            HandR = arms.HandR + new Vector3(0, 0.008f * Wave(t * 2), -swing * Wave(t + 0.25f)),
            HandL = arms.HandL + new Vector3(0, 0, swing * Wave(t + 0.25f)),
        };
    }

    /// <summary>
    /// Keys must be in order of time and there must be at least one. Each stretch is eased by
    /// itself, so the movement comes to rest at every key. Times before the first key give the
    /// first pose, thanks to the clamp in Soft, and times from the last key on give the last.
    /// </summary>
    internal static Pose Between(float t, params ReadOnlySpan<(float Time, Pose Pose)> keys)
    {
        for (var i = 1; i < keys.Length; i++)
            if (t < keys[i].Time)
                return Pose.Mix(keys[i - 1].Pose, keys[i].Pose,
                    Soft((t - keys[i - 1].Time) / (keys[i].Time - keys[i - 1].Time)));
        return keys[^1].Pose;
    }

    private static readonly Pose carry = ready with { HandR = new(0.1f, -0.13f, 0.13f), Weapon = new(-18, -58, 0), Spine = new(0, -8, 0) };
    /// <summary>
    /// With HoldsWeapon at 0 the left hand lets go and reaches down to the hip, while the weapon
    /// tilts up and the head looks down.
    /// </summary>
    private static readonly Pose pouch = aim with
    {
        HandR = new(0.07f, -0.08f, 0.14f),
        Weapon = new(-24, -18, -18),
        HandL = new(-0.12f, -0.27f, 0.05f),
        HoldsWeapon = 0,
        Head = new(14, -16, 0)
    };
    /// <summary>
    /// The same stance with the hand brought up to the weapon, so going from pouch to feed moves
    /// little but the left arm.
    /// </summary>
    private static readonly Pose feed = pouch with { HandL = new(0.0f, -0.1f, 0.22f) };
    /// <summary>
    /// HoldsWeapon stays 1 from ready, so the left hand goes along with the weapon when the body is
    /// thrown back.
    /// </summary>
    private static readonly Pose struck = ready with
    {
        Spine = new(-15, 10, 6),
        Head = new(-14, 6, 8),
        Hip = new(0, -0.02f, -0.035f),
        HandR = new(0.15f, -0.12f, 0.1f),
        Hair = -14
    };
    private static readonly Pose knees = new()
    {
        Hip = new(0, -0.21f, -0.05f),
        FootR = new(0.01f, 0.02f, -0.2f),
        FootL = new(-0.01f, 0.02f, -0.2f),
        ToeR = 60,
        ToeL = 60,
        Spine = new(24, 0, 4),
        Head = new(22, 0, 6),
        HandR = new(0.17f, -0.24f, 0.08f),
        HandL = new(-0.17f, -0.24f, 0.1f),
        Weapon = new(50, -20, 0)
    };
    /// <summary>
    /// The hips' pitch of 78 is over the 45 at which Solve takes a figure to be lying: it then tips
    /// the hands' frame as well and points the feet back.
    /// </summary>
    private static readonly Pose lying = knees with
    {
        Hip = new(0, -0.3f, -0.1f),
        HipTurn = new(78, 0, 0),
        Spine = new(6, 0, 4),
        Head = new(-18, 34, 0),
        FootR = new(0.05f, 0.02f, -0.48f),
        FootL = new(-0.04f, 0.02f, -0.46f),
        HandR = new(0.22f, 0.04f, 0.14f),
        HandL = new(-0.2f, -0.05f, 0.12f),
        Hair = 0
    };
    private static readonly Pose cheerLow = free with
    {
        Hip = new(0, -0.06f, 0),
        Spine = new(10, 0, 0),
        HandR = new(0.17f, -0.1f, 0.12f),
        HandL = new(-0.17f, -0.1f, 0.12f)
    };
    /// <summary>
    /// Hips and feet rise by nearly the same amount, about 0.12, so she leaves the ground and
    /// doesn't merely stretch.
    /// </summary>
    private static readonly Pose cheerHigh = free with
    {
        Hip = new(0, 0.12f, 0),
        Spine = new(-9, 0, 0),
        Head = new(-8, 0, 0),
        FootR = new(0.02f, 0.11f, -0.06f),
        FootL = new(-0.02f, 0.13f, -0.02f),
        ToeR = 35,
        ToeL = 30,
        HandR = new(0.3f, 0.16f, 0.03f),
        HandL = new(-0.3f, 0.16f, 0.03f),
        Hair = -16
    };
    private static readonly Pose wave = free with
    {
        Spine = new(-2, -6, -4),
        Head = new(0, 6, 7),
        HandR = new(0.3f, 0.13f, 0.08f),
        HandL = new(-0.16f, -0.18f, 0.07f)
    };

    /// <summary>Lifted by the collar: arms up, legs dangling.</summary>
    private static readonly Pose lifted = free with
    {
        Hip = new(0, 0.06f, 0),
        Spine = new(4, 0, 0),
        Head = new(6, 0, 0),
        HandR = new(0.25f, 0.12f, 0.07f),
        HandL = new(-0.25f, 0.12f, 0.07f),
        FootR = new(0.01f, 0.04f, 0.04f),
        FootL = new(-0.01f, 0.02f, -0.05f),
        ToeR = 42,
        ToeL = 46,
        Hair = -6
    };

    /// <summary>
    /// The legs swing in opposite directions. Whole multiples of t keep the loop closed.
    /// </summary>
    private static Pose Dangle(float t) => lifted with
    {
        HipTurn = new(0, 0, 4 * Wave(t)),
        FootR = lifted.FootR + new Vector3(0, 0.02f * Wave(t * 2), 0.07f * Wave(t)),
        FootL = lifted.FootL + new Vector3(0, 0.02f * Wave(t * 2 + 0.5f), -0.07f * Wave(t)),
    };

    /// <summary>In step with others, one foot down on each beat.</summary>
    internal static Pose March(float t) => Go(t, carry, 0.3f, 0.12f, 0.05f, 6, 0.02f);

    /// <summary>Held by a song that doesn't end.</summary>
    internal static Pose Shaken(float t) => lifted with
    {
        Hip = new(0.012f * Wave(t * 4), 0.02f, 0),
        HipTurn = new(0, 12 * Wave(t * 2), 5 * Wave(t * 4)),
        Spine = new(-6, 0, 8 * Wave(t * 4)),
    };

    /// <summary>
    /// The left hand lets go of the weapon to point ahead, the right one lowers it, and the head's
    /// -20 undoes nearly all of the spine's 22.
    /// </summary>
    private static readonly Pose point = aim with
    {
        HoldsWeapon = 0,
        HandL = new(-0.12f, 0.02f, 0.24f),
        HandR = new(0.16f, -0.17f, 0.05f),
        Weapon = new(-8, 0, 0),
        Spine = new(2, 22, 0),
        Head = new(0, -20, 0)
    };

    /// <summary>
    /// At gets the share of the time gone by, from 0 to 1, and not seconds; Length sets the pace. A
    /// movement that loops has to give the same pose at 0 and 1, and one that doesn't should begin
    /// and end in a pose its neighbours share, such as ready, aim or cheerLow.
    /// </summary>
    public static readonly Movement[] All =
    [
        new("Idle", 2.4f, true, t => Breathe(ready, t)),
        new("FormationIdle", 2.8f, true, t => Breathe(carry, t)),
        new("FormationPickup", 1.1f, true, Dangle),
        // At two metres a second, as fast as students run.
        new("MoveIng", 0.5f, true, t => Go(t, carry, 0.36f, 0.13f, 0.05f, 13, 0.01f, ground: 0.36f)),
        new("MoveIngEnd", 0.3f, false,
            t => Between(t, (0, Go(0.1f, carry, 0.3f, 0.1f, 0.02f, 8, 0)),
                (0.5f, ready with { Hip = new(0, -0.05f, 0), Spine = new(12, 0, 0) }), (1, ready))),
        new("MoveEnd", 0.3f, false,
            t => Between(t, (0, ready), (0.5f, ready with { Hip = new(0, -0.03f, 0), Spine = new(9, -14, 0) }), (1, ready))),
        new("MoveJump", 0.7f, false,
            t => Between(t, (0, carry with { Hip = new(0, -0.09f, 0) }),
                (0.4f, carry with { Hip = new(0, 0.2f, 0), FootR = new(0, 0.2f, -0.12f), FootL = new(0, 0.26f, 0.14f), Hair = -12 }),
                (0.8f, carry with { Hip = new(0, -0.1f, 0) }), (1, carry))),
        new("AttackStart", 0.25f, false, t => Between(t, (0, ready), (1, aim))),
        new("AttackIng", 0.2f, false, t => Between(t, (0, aim), (0.22f, kick), (1, aim))),
        new("AttackDelay", 1.6f, true, t => Breathe(aim, t)),
        new("AttackEnd", 0.3f, false, t => Between(t, (0, aim), (1, ready))),
        new("Reload", 1.3f, false,
            t => Between(t, (0, aim), (0.24f, pouch), (0.5f, pouch with { HandL = new(-0.13f, -0.3f, 0.03f) }), (0.7f, feed),
                (0.8f, feed with { HandL = new(0.01f, -0.07f, 0.2f) }), (1, aim))),
        new("Callsign", 1, false, t => Between(t, (0, ready), (0.3f, point), (0.75f, point), (1, ready))),
        new("VitalHit", 0.35f, false, t => Between(t, (0, ready), (0.25f, struck), (1, ready))),
        new("VitalPanic", 1.2f, true,
            t => Breathe(knees with { HandR = new(0.12f, 0.02f, 0.14f), HandL = new(-0.12f, 0.02f, 0.14f), Armed = 0 }, t * 2)),
        new("VitalDyingIng", 2, true, t => Breathe(knees, t)),
        new("VitalDeath", 1, false,
            t => Between(t, (0, struck), (0.4f, knees), (0.8f, lying), (0.88f, lying with { Hip = lying.Hip + new Vector3(0, 0.012f, 0) }),
                (1, lying))),
        new("VictoryStart", 0.5f, false, t => Between(t, (0, ready), (1, cheerLow))),
        new("VictoryEnd", 0.9f, true, t => Between(t, (0, cheerLow), (0.42f, cheerHigh), (0.85f, cheerLow), (1, cheerLow))),
        new("Appear", 0.6f, false,
            t => Between(t, (0, carry with { Hip = new(0, 0.5f, 0), FootR = new(0, 0.5f, -0.06f), FootL = new(0, 0.52f, 0.04f),
                Hair = -20 }), (0.5f, carry with { Hip = new(0, -0.13f, 0), Spine = new(22, 0, 0) }), (1, ready))),
        new("Exs1", 1.6f, false, t =>
            Between(t, (0, ready), (0.2f, point with { HandL = new(-0.3f, 0.2f, 0.09f), Head = new(-10, -14, 0) }), (0.42f, aim),
                (0.5f, kick), (0.56f, aim), (0.64f, kick), (0.7f, aim), (0.78f, kick), (1, aim))),
        new("Kneel_Idle", 2.4f, true,
            t => Breathe(Kneel(ready with { HandR = new(0.09f, -0.08f, 0.12f), Weapon = new(-48, -24, 0), Spine = new(10, -6, 0) }), t)),
        new("Kneel_MoveEnd", 0.3f, false, t => Between(t, (0, ready), (1, Kneel(ready)))),
        new("Kneel_AttackStart", 0.25f, false, t => Between(t, (0, Kneel(ready)), (1, Kneel(aim)))),
        new("Kneel_AttackIng", 0.2f, false, t => Between(t, (0, Kneel(aim)), (0.22f, Kneel(kick)), (1, Kneel(aim)))),
        new("Kneel_AttackDelay", 1.6f, true, t => Breathe(Kneel(aim), t)),
        new("Kneel_AttackEnd", 0.3f, false, t => Between(t, (0, Kneel(aim)), (1, Kneel(ready)))),
        new("Kneel_Reload", 1.3f, false,
            t => Between(t, (0, Kneel(aim)), (0.25f, Kneel(pouch)), (0.5f, Kneel(pouch)), (0.72f, Kneel(feed)), (1, Kneel(aim)))),
        new("Cafe_Idle", 3, true, t => Breathe(free, t)),
        new("Cafe_Walk", 0.95f, true, t => Go(t, free, 0.2375f, 0.055f, 0.012f, 2, 0.075f)),
        new("Cafe_Reaction", 1.2f, false,
            t => Between(t, (0, free), (0.25f, wave), (0.4f, wave with { HandR = new(0.23f, 0.18f, 0.08f) }), (0.55f, wave),
                (0.7f, wave with { HandR = new(0.23f, 0.18f, 0.08f) }), (1, free))),
        new("Cafe_Sit", 3, true, t =>
            Breathe(free with { Hip = new(0, -0.17f, -0.06f), FootR = new(0, 0.02f, 0.19f), FootL = new(0, 0.02f, 0.19f), ToeR = -14,
                ToeL = -14, HandR = new(0.11f, -0.23f, 0.15f), HandL = new(-0.11f, -0.23f, 0.15f) }, t)),
    ];

    // From a pose to the bones' turns.

    /// <summary>Each joint's turn within its parent, and where the hips are.</summary>
    public static Quaternion[] Solve(Pose pose, float reach, out Vector3 hips)
    {
        // Joints that aren't set below keep no turn of their own. Their world turn and place stay
        // zero, though, so a joint's parent has to be set before the joint itself; that fixes the
        // order of the calls here.
        var local = new Quaternion[Rig.Joints.Length];
        Array.Fill(local, Quaternion.Identity);
        var world = new Quaternion[local.Length];
        var at = new Vector3[local.Length];
        hips = Rig.At("Bip001") + pose.Hip;
        at[0] = hips;
        // Joint 0 is the root: its turn in the world is its own, and its place is returned through
        // hips, since turns alone can't move it.
        local[0] = world[0] = Angles.FromEuler(pose.HipTurn);

        // Sets a joint's turn in the world, then its place follows from its parent.
        int Set(string name, Quaternion? turn = null)
        {
            var i = Rig.Find(name);
            var parent = Rig.Joints[i].Parent;
            // Without a turn a joint goes along with its parent, and its own turn comes out as
            // none.
            world[i] = turn ?? world[parent];
            // A world turn is the parent's times the joint's own, so the parent's inverse in front
            // leaves the latter.
            local[i] = Quaternion.Normalize(Quaternion.Inverse(world[parent]) * world[i]);
            // Uses the parent's turn, not the joint's: turning a joint moves what hangs from it
            // and not the joint itself.
            at[i] = at[parent] + Vector3.Transform(Rig.Joints[i].Position - Rig.Joints[parent].Position, world[parent]);
            return i;
        }
        // Both spine turns are measured from the hips, so they don't add up: for a lean of 10
        // degrees this joint leans 4 and the chest 10, a bend of 6 between them.
        Set("Bip001 Spine", world[0] * Angles.FromEuler(pose.Spine * 0.4f));
        var chest = Set("Bip001 Spine1", world[0] * Angles.FromEuler(pose.Spine));
        var neck = Set("Bip001 Neck", world[chest] * Angles.FromEuler(pose.Head * 0.3f));
        var head = Set("Bip001 Head", world[chest] * Angles.FromEuler(pose.Head));
        Set("Bip001 eye_R");
        Set("Bip001 eye_L");
        Set("Hair_Back", world[head] * Angles.FromEuler(new(pose.Hair, 0, 0)));
        // The size without its sign keeps the sideways spread in one direction, whether the hair
        // swings ahead or back; the left side mirrors it.
        Set("Hair_R", world[head] * Angles.FromEuler(new(pose.Hair * 0.7f, 0, MathF.Abs(pose.Hair) * 0.5f)));
        Set("Hair_L", world[head] * Angles.FromEuler(new(pose.Hair * 0.7f, 0, -MathF.Abs(pose.Hair) * 0.5f)));

        // Hands are placed from the chest, so that they lean and turn with it.
        var middle = at[chest] + Vector3.Transform(new(0, 0.15f, 0), world[chest]);
        // The frame for hands and weapon. Their starting point moves with the chest, but
        // directions take just the hips' yaw and, when she is lying, their pitch. Leaning the
        // spine thus carries the hands along without tilting the weapon.
        var upright = Angles.FromEuler(new(0, pose.HipTurn.Y, 0)) * (pose.HipTurn.X > 45 ? Angles.FromEuler(new(pose.HipTurn.X, 0, 0))
            : Quaternion.Identity);
        var right = middle + Vector3.Transform(pose.HandR, upright);
        var weapon = upright * Angles.FromEuler(pose.Weapon);
        var left = middle + Vector3.Transform(pose.HandL, upright);
        // The point on the weapon that lies reach metres ahead of the right hand, with a small
        // offset of 0.012 to the side and up.
        var held = right + Vector3.Transform(new Vector3(-0.012f, 0.012f, reach), weapon);
        left = Vector3.Lerp(left, held, pose.HoldsWeapon);
        // The second vector says where elbows go: outwards, down and back. The left arm has it
        // mirrored and gets no turn for the hand, which then follows the forearm.
        Limb("R", "UpperArm", "Forearm", "Hand", right, Vector3.Transform(new(0.7f, -0.7f, -0.6f), upright), weapon);
        Limb("L", "UpperArm", "Forearm", "Hand", left, Vector3.Transform(new(-0.7f, -0.7f, -0.6f), upright), null);
        // The weapon's turn is given in the world, so it points as the pose says, whatever its
        // parent does.
        Set("Bip001_Weapon", weapon);
        // Feet are placed from where they rest in the model, not from the hips, so they stay
        // planted while the body moves. Knees bend towards where the hips face.
        foreach (var (side, foot, toe) in new[] { ("R", pose.FootR, pose.ToeR), ("L", pose.FootL, pose.ToeL) })
            Limb(side, "Thigh", "Calf", "Foot", Rig.At($"Bip001 {side} Foot") + foot, Vector3.Transform(Vector3.UnitZ, world[0]),
                Angles.FromEuler(new(toe + (pose.HipTurn.X > 45 ? 70 : 0), 0, 0)));
        return local;

        void Limb(string side, string upper, string lower, string end, Vector3 target, Vector3 bend, Quaternion? endTurn)
        {
            string a = $"Bip001 {side} {upper}", b = $"Bip001 {side} {lower}", c = $"Bip001 {side} {end}";
            // The collarbone is the arm's parent and has to be placed first; legs have nothing of
            // the kind.
            if (upper == "UpperArm")
                Set($"Bip001 {side} Clavicle");
            // Set here without a turn, just to learn where the limb begins; the real turn follows
            // once the middle joint is known.
            var i = Set(a);
            float first = Vector3.Distance(Rig.At(a), Rig.At(b)), second = Vector3.Distance(Rig.At(b), Rig.At(c));
            var way = target - at[i];
            // Keeps the length to what the two bones can span. With bones of 0.2 and 0.2 it stays
            // between 0.01 and 0.398; a target further away is pointed at with a nearly straight
            // limb but not reached.
            var length = Math.Clamp(way.Length(), MathF.Abs(first - second) + 0.01f, first + second - 0.002f);
            way = Vector3.Normalize(way);
            // Takes out the part of bend that lies along the limb, leaving a direction at right
            // angles to it. Bend must not run parallel to the limb, or nothing is left to
            // normalise.
            bend = Vector3.Normalize(bend - way * Vector3.Dot(bend, way));
            // By the law of cosines, how far along the straight way the middle joint lies; the
            // root below gives how far it stands out. Bones of 0.2 and a length of 0.32 give 0.16
            // along and 0.12 out. Max guards the root against a tiny negative number from
            // rounding.
            var along = (first * first - second * second + length * length) / (2 * length);
            var joint = at[i] + way * along + bend * MathF.Sqrt(MathF.Max(0, first * first - along * along));
            var goal = at[i] + way * length;
            // At rest arms bend backwards and legs forwards.
            var rest = upper == "UpperArm" ? new Vector3(0, 0, -1) : Vector3.UnitZ;
            Set(a, Turn(Rig.At(b) - Rig.At(a), rest, joint - at[i], bend));
            // The lower joint's place depends on the upper one's new turn, so it is worked out
            // again before the bone is aimed at the goal.
            var j = Set(b);
            Set(b, Turn(Rig.At(c) - Rig.At(b), rest, goal - at[j], bend));
            Set(c, endTurn);
        }
    }

    /// <summary>The turn that lays one pair of directions upon another.</summary>
    private static Quaternion Turn(Vector3 from, Vector3 fromSide, Vector3 to, Vector3 toSide)
    {
        // Three directions at right angles as rows. The first keeps exactly to x, while side just
        // settles the turn about it, so the two must not be parallel.
        static Matrix4x4 Frame(Vector3 x, Vector3 side)
        {
            x = Vector3.Normalize(x);
            var y = Vector3.Normalize(Vector3.Cross(side, x));
            var z = Vector3.Cross(x, y);
            return new(x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, 0, 0, 0, 1);
        }
        // For such a frame the transpose is the inverse. Vectors are rows here, so the left matrix
        // works first: out of the old frame, then into the new one.
        return Quaternion.CreateFromRotationMatrix(Matrix4x4.Transpose(Frame(from, fromSide)) * Frame(to, toSide));
    }

    /// <summary>What takes the model's corners from rest to the pose.</summary>
    public static Matrix4x4[] Skin(Pose pose, float reach)
    {
        var local = Solve(pose, reach, out var hips);
        var world = new Matrix4x4[local.Length];
        var skin = new Matrix4x4[local.Length];
        // Relies on Rig.Joints listing parents before their children, as world[parent] is read
        // here.
        for (var i = 0; i < local.Length; i++)
        {
            var (name, parent, position) = Rig.Joints[i];
            var own = Matrix4x4.CreateFromQuaternion(local[i]);
            // Hiding shrinks the weapon to a thousandth and not to 0, which would leave a matrix
            // that can't be inverted. Clip uses the same limit.
            if (name == "Bip001_Weapon")
                own = Matrix4x4.CreateScale(MathF.Max(0.001f, pose.Armed)) * own;
            // The root starts from the solved hips, the others from their offset to the parent at
            // rest.
            world[i] = own * (parent < 0 ? Matrix4x4.CreateTranslation(hips)
                : Matrix4x4.CreateTranslation(position - Rig.Joints[parent].Position) * world[parent]);
            // First moves a corner so that the joint's place at rest is the origin, then to where
            // the joint is now. With no turns and unmoved hips the two cancel out.
            skin[i] = Matrix4x4.CreateTranslation(-position) * world[i];
        }
        return skin;
    }

    public static AnimationClip Clip(Movement movement, float reach)
    {
        // The number of steps: 20 a second for single movements, 32 for loops of up to 1.2 seconds
        // and 7 for longer, calmer ones, but at least 2. MoveIng gets 0.5 * 32 = 16, Idle 2.4 * 7
        // = 16.8, rounded up to 17. There is one frame more than steps, so both ends are sampled.
        var count = Math.Max(2, (int)MathF.Ceiling(movement.Length * (movement.IsLoop ? movement.Length > 1.2f ? 7 : 32 : 20)));
        var frames = new Quaternion[count + 1][];
        var hips = new Vector3[count + 1];
        var armed = new float[count + 1];
        for (var i = 0; i <= count; i++)
        {
            var pose = movement.At(i / (float)count);
            frames[i] = Solve(pose, reach, out hips[i]);
            armed[i] = MathF.Max(0.001f, pose.Armed);
            // Neighbouring keys must lie in the same half of the sphere, or the way between them goes round it.
            for (var j = 0; i > 0 && j < frames[i].Length; j++)
                if (Quaternion.Dot(frames[i][j], frames[i - 1][j]) < 0)
                    frames[i][j] = -frames[i][j];
        }
        // Makes one curve from one number of each frame; position and turn are split into their
        // parts, as each is thinned by itself.
        Curve Along(Func<int, float> value) => Through([.. Enumerable.Range(0, count + 1).Select(value)], movement.Length);
        var clip = new AnimationClip
        {
            Name = movement.Name,
            Length = movement.Length,
            Wrap = movement.IsLoop ? WrapMode.Loop : WrapMode.Hold
        };
        // The root is the one joint that gets a place; the others keep their offsets and just
        // turn.
        clip.Add(Rig.PathOf(0), "position", Along(i => hips[i].X), Along(i => hips[i].Y), Along(i => hips[i].Z));
        for (var joint = 0; joint < Rig.Joints.Length; joint++)
        {
            if (Rig.IsStill(joint))
                continue;
            clip.Add(Rig.PathOf(joint), "rotation", Along(i => frames[i][joint].X), Along(i => frames[i][joint].Y),
                Along(i => frames[i][joint].Z), Along(i => frames[i][joint].W));
        }
        var size = Along(i => armed[i]);
        clip.Add(Rig.PathOf(Rig.Find("Bip001_Weapon")), "scale", size, size, size);
        clip.Length = movement.Length;
        return clip;
    }

    /// <summary>Straight lines from one bend to the next: a key on the way between two shows nothing, and each takes its time to be read.</summary>
    private static Curve Through(float[] values, float length)
    {
        // A value that stays within Unseen of its first one becomes a constant, which spares the
        // many joints that hardly move.
        if (Array.TrueForAll(values, value => MathF.Abs(value - values[0]) < Unseen))
            return Curve.Constant(Round(values[0]));
        var (last, from) = (values.Length - 1, 0);
        var points = new List<(float, float)> { (0, Round(values[0])) };
        // Stretches a line from the last key as far as it still fits, and sets a key where one
        // step more would miss a value. From 0, 1, 2, 2, 2 the keys at 0, 2 and 4 remain. The test
        // for the last value comes first, so that to + 1 can't run past the end.
        for (var to = 1; to <= last; to++)
            if (to == last || !IsStraight(values, from, to + 1))
            {
                points.Add((Round(to * length / last), Round(values[to])));
                from = to;
            }
        return Curve.Linear([.. points]);
    }

    /// <summary>
    /// Looks at the values strictly between the two ends, so neighbours count as straight. Each may
    /// miss the line by up to Unseen.
    /// </summary>
    private static bool IsStraight(float[] values, int from, int to)
    {
        for (var i = from + 1; i < to; i++)
            if (MathF.Abs(float.Lerp(values[from], values[to], (i - from) / (float)(to - from)) - values[i]) > Unseen)
                return false;
        return true;
    }

    /// <summary>
    /// Four places err by at most 0.00005, well under Unseen, and keep the written numbers short.
    /// </summary>
    private static float Round(float value) => MathF.Round(value, 4);
}
