using System.Numerics;
using static Zorv.ContentBuilder.Poses;

namespace Zorv.ContentBuilder;

/// <summary>
/// How a student stands when she waits to be sent out: one knows her by it, and no two stand alike. The word "stand" of her [look] names it,
/// and with it how she cheers; without one she holds her weapon ready.
/// </summary>
public static class Stances
{
    /// <summary>The movement that a stance takes the place of.</summary>
    public const string Replaced = "FormationIdle";

    private const string InCafeReplaced = "Cafe_Idle";

    /// <summary>Weight on the left leg, hips a little out.</summary>
    private static readonly Pose leaning = new()
    {
        Hip = new(-0.018f, -0.012f, 0),
        HipTurn = new(0, 0, 4),
        Spine = new(0, 0, -6),
        FootR = new(0.035f, 0, 0.045f),
        FootL = new(-0.01f, 0, -0.01f),
        HandL = new(-0.185f, -0.235f, 0.02f),
    };

    /// <summary>The weapon lies on her right shoulder.</summary>
    private static readonly Pose shouldered = leaning with { HandR = new(0.15f, -0.09f, 0.12f), Weapon = new(-122, -42, -22) };

    private static readonly Vector3 onHip = new(-0.165f, -0.215f, 0.03f);

    public static readonly Movement[] All =
    [
        Make("calm", 3.2f, shouldered with { HandL = onHip, Head = new(-2, -6, 3) }),
        Make("bouncy", 1.1f, new Pose
        {
            Spine = new(5, 0, 0),
            Head = new(-4, 0, -7),
            FootR = new(0.04f, 0, -0.03f),
            FootL = new(-0.04f, 0, 0.03f),
            HandR = new(0.17f, -0.04f, 0.1f),
            Weapon = new(-62, 20, 0),
            HandL = new(-0.17f, -0.07f, 0.12f),
        }, static (pose, t) => pose with
        {
            Hip = new(0, -0.02f + 0.035f * MathF.Abs(Wave(t)), 0),
            ToeR = 14 * MathF.Abs(Wave(t)),
            ToeL = 14 * MathF.Abs(Wave(t)),
            Hair = -6 * Wave(t * 2),
        }),
        // Heels together, one hand behind her back.
        Make("strict", 3.4f, new Pose
        {
            Spine = new(-4, 0, 0),
            Head = new(-4, 0, 0),
            HandR = new(0.1f, -0.03f, 0.13f),
            Weapon = new(-82, 0, 0),
            HandL = new(-0.1f, -0.2f, -0.1f),
        }),
        Make("sturdy", 2.6f, new Pose
        {
            Hip = new(0, -0.03f, 0),
            Spine = new(-5, -8, 0),
            Head = new(-3, 8, 0),
            FootR = new(0.07f, 0, 0.03f),
            FootL = new(-0.07f, 0, -0.02f),
            HandR = new(0.18f, -0.08f, 0.1f),
            Weapon = new(-125, -45, 0),
            HandL = onHip,
        }),
        // Both hands before her, toes together.
        Make("shy", 3, new Pose
        {
            Spine = new(5, 8, 0),
            Head = new(7, -10, 8),
            FootR = new(-0.015f, 0, 0.01f),
            FootL = new(0.015f, 0, 0),
            HandR = new(0.04f, -0.13f, 0.15f),
            Weapon = new(-20, 50, 0),
            HoldsWeapon = 1,
        }),
        // Upright, the weapon across her as on parade.
        Make("noble", 3.6f, leaning with
        {
            Spine = new(-5, 6, -4),
            Head = new(-5, -10, 2),
            HandR = new(0.08f, -0.2f, 0.14f),
            Weapon = new(-42, -68, 0),
            HoldsWeapon = 1,
        }),
        Make("playful", 1.9f, leaning with
        {
            Spine = new(8, 0, 5),
            Head = new(-6, 0, -9),
            HandR = new(0.18f, -0.18f, 0.11f),
            Weapon = new(-16, 62, -70),
            HandL = new(-0.16f, 0.02f, 0.13f),
        },
            static (pose, t) => pose with
            {
                HandL = pose.HandL + new Vector3(0, 0.03f * Wave(t), 0),
                HipTurn = new(0, 5 * Wave(t), 4),
            }),
        // A finger at her chin.
        Make("thoughtful", 3.8f, leaning with
        {
            Spine = new(3, -6, -4),
            Head = new(8, 10, 6),
            HandR = new(0.2f, -0.2f, 0.06f),
            Weapon = new(22, 48, 180),
            HandL = new(-0.035f, 0.02f, 0.15f),
        }),
        Make("cheerful", 1.7f, new Pose
        {
            Spine = new(-3, -6, -5),
            Head = new(-3, 4, 7),
            FootR = new(0.02f, 0, -0.01f),
            FootL = new(-0.02f, 0, 0.03f),
            HandR = new(0.2f, -0.2f, 0.08f),
            Weapon = new(-50, 60, 0),
            HandL = new(-0.28f, 0.1f, 0.06f),
        }, static (pose, t) => pose with { HandL = pose.HandL + new Vector3(0.05f * Wave(t * 2), 0, 0) }),
        // Down to the one she greets, and up again.
        Make("bow", 2.8f, new Pose
        {
            HandR = new(0.15f, -0.2f, 0.06f),
            Weapon = new(60, 0, 0),
            HandL = new(-0.13f, -0.2f, 0.08f),
        }, static (pose, t) => pose with
        {
            Hip = new(0, -0.01f, -0.05f * Deep(t)),
            Spine = new(4 + 28 * Deep(t), 0, 0),
            Head = new(-4 - 4 * Deep(t), 0, 0),
            HandR = pose.HandR + new Vector3(0, 0.02f, 0.06f) * Deep(t),
            HandL = pose.HandL + new Vector3(0, 0.02f, 0.06f) * Deep(t),
            Hair = 8 * Deep(t),
        }),
        // On her heels, the chin in one hand.
        Make("squat", 3.6f, new Pose
        {
            Hip = new(0, -0.2f, -0.04f),
            Spine = new(16, 0, 0),
            Head = new(-12, 6, 9),
            FootR = new(0.07f, 0.02f, 0.03f),
            FootL = new(-0.07f, 0.02f, 0.03f),
            ToeR = 26,
            ToeL = 26,
            HandR = new(0.18f, -0.13f, 0.18f),
            Weapon = new(-36, 62, 0),
            HandL = new(-0.07f, 0f, 0.16f),
        }),
        // Side on and ready, one arm behind her back.
        Make("guard", 2.2f, new Pose
        {
            Hip = new(0, -0.05f, 0),
            HipTurn = new(0, -28, 0),
            Spine = new(-4, -32, 0),
            Head = new(0, 34, 0),
            FootR = new(0.0f, 0, 0.12f),
            FootL = new(-0.03f, 0, -0.12f),
            HandR = new(0.2f, -0.02f, 0.2f),
            Weapon = new(-14, -10, 0),
            HandL = new(-0.06f, -0.16f, -0.13f),
        }, static (pose, t) => pose with { Hip = new(0, -0.05f + 0.014f * Wave(t * 2), 0) }),
        // The student nods off, and wakes.
        Make("drowsy", 4.6f, new Pose
        {
            Hip = new(0, -0.015f, 0),
            Spine = new(8, 0, 3),
            HandR = new(0.08f, -0.2f, 0.13f),
            Weapon = new(-28, -62, 0),
            HoldsWeapon = 1,
        }, static (pose, t) => pose with { Head = new(4 + 17 * Doze(t), 0, 6 + 5 * Doze(t)), Hip = new(0, -0.015f - 0.01f * Doze(t), 0) }),
        // One eye shut, her thumb held against what she will build.
        Make("measuring", 3.4f, shouldered with { Spine = new(-3, 10, -4), Head = new(0, -4, 9), HandL = new(-0.05f, 0.05f, 0.23f) },
            static (pose, t) => pose with { HandL = pose.HandL + new Vector3(0, 0.02f * Wave(t), -0.02f * Soft(MathF.Abs(Wave(t)))) }),
        // Her weapon stands before her, both hands on its end.
        Make("planted", 3, new Pose
        {
            Hip = new(0, -0.02f, 0),
            Spine = new(-5, 0, 0),
            Head = new(-3, 0, -4),
            FootR = new(0.06f, 0, 0.01f),
            FootL = new(-0.06f, 0, 0.01f),
            HandR = new(0.02f, -0.14f, 0.17f),
            Weapon = new(86, 0, 0),
            HandL = new(-0.03f, -0.11f, 0.17f),
        }),
        // She looks out for the next boat.
        Make("lookout", 4.2f, shouldered with { HandL = new(-0.215f, 0.18f, 0.12f) }, static (pose, t) => pose with
        {
            Spine = new(2, 14 * Wave(t), -4),
            Head = new(-3, 16 * Wave(t), 0),
        }),
        // What she wrote is pressed to her chest.
        Make("hugging", 2.8f, new Pose
        {
            Hip = new(0, -0.012f, 0),
            Spine = new(7, 0, 0),
            Head = new(5, 6, -8),
            FootR = new(-0.02f, 0, 0),
            FootL = new(0.02f, 0, 0.035f),
            HandR = new(0.02f, -0.08f, 0.13f),
            Weapon = new(-76, 38, 0),
            HandL = new(-0.04f, -0.05f, 0.15f),
        }, static (pose, t) => pose with { HipTurn = new(0, 6 * Wave(t), 0) }),
        // Half turned away, a hand before her mouth.
        Make("hiding", 3.2f, new Pose
        {
            HipTurn = new(0, 16, 0),
            Spine = new(4, 10, 4),
            Head = new(8, -22, 6),
            FootR = new(-0.01f, 0, -0.02f),
            FootL = new(0.015f, 0, 0.02f),
            HandR = new(0.14f, -0.22f, -0.04f),
            Weapon = new(62, 0, 0),
            HandL = new(-0.05f, 0.04f, 0.17f),
        }),
        // Her glasses slip, and are pushed up again.
        Make("glasses", 3, shouldered with { Spine = new(3, -8, -3), Head = new(4, 8, 4), HandL = new(-0.14f, 0.12f, 0.17f) },
            static (pose, t) => pose with { HandL = pose.HandL + new Vector3(0, 0.05f * Soft(Wave(t) * 2), 0) }),
        // Her finger beats the seconds.
        Make("ticking", 2, shouldered with { Spine = new(-2, -4, -3), HandL = new(-0.2f, 0.07f, 0.14f) }, static (pose, t) => pose with
        {
            HandL = pose.HandL + new Vector3(0.05f * Beat(t), -0.012f * MathF.Abs(Beat(t)), 0),
            Head = new(-2, 0, 5 * Beat(t)),
        }),
        // Her cheek lies in her hand.
        Make("gentle", 3.6f, shouldered with { Spine = new(2, -6, -5), Head = new(2, 4, -11), HandL = new(-0.17f, 0.1f, 0.13f) }),
        // She presents the stage, and herself.
        Make("showy", 2.4f, shouldered with
        {
            Spine = new(-5, -10, -7),
            Head = new(-4, 10, 6),
            FootR = new(0.03f, 0, -0.02f),
            FootL = new(0.05f, 0, 0.06f),
            HandL = new(-0.33f, 0.07f, 0.05f),
        }, static (pose, t) => pose with { HandL = pose.HandL + new Vector3(0, 0.03f * Wave(t), 0.03f * Wave(t + 0.25f)) }),
        // A hand at her headphones, her head on the beat.
        Make("listening", 1.6f, new Pose
        {
            Hip = new(0.012f, -0.01f, 0),
            Spine = new(4, 0, 4),
            HandR = new(0.17f, -0.2f, 0.08f),
            Weapon = new(-24, 64, 0),
            HandL = new(-0.232f, 0.17f, 0.05f),
        }, static (pose, t) => pose with { Head = new(3 + 6 * MathF.Abs(Wave(t)), 0, 7), ToeL = -9 * MathF.Abs(Wave(t)) }),
        // Like a young plant in the wind.
        Make("swaying", 2.6f, new Pose
        {
            FootR = new(0.01f, 0, 0),
            FootL = new(-0.01f, 0, 0),
            HandR = new(0.2f, -0.17f, 0.07f),
            Weapon = new(-34, 58, 0),
            HandL = new(-0.27f, 0.06f, 0.05f),
        }, static (pose, t) => pose with
        {
            HipTurn = new(0, 0, 3 * Wave(t)),
            Spine = new(-2, 0, -9 * Wave(t)),
            Head = new(-3, 0, 9 * Wave(t - 0.1f)),
            HandL = pose.HandL + new Vector3(0, 0.05f * Wave(t), 0),
        }),
    ];

    /// <summary>Rests on either side, and goes over quickly.</summary>
    private static float Beat(float t) => Math.Clamp(Wave(t) * 2.4f, -1, 1);

    /// <summary>Slowly down, up with a start.</summary>
    private static float Doze(float t) => t < 0.8f ? t / 0.8f * (t / 0.8f) : (1 - t) / 0.2f;

    /// <summary>How far down she bows: a while up, a while down.</summary>
    private static float Deep(float t) => Math.Clamp(0.4f + 1.1f * Wave(t), 0, 1);

    private static Movement Make(string word, float length, Pose pose, Func<Pose, float, Pose>? move = null) =>
        new($"{Replaced}_{word}", length, true, t => Breathe(move?.Invoke(pose, t) ?? pose, t)) { Replaces = Replaced };

    /// <summary>All that she does in her own way while she is out.</summary>
    public static Movement[]? AllOf(Character who) =>
        Of(who) is not Movement stance ? null : Cheers.Of(who) is Movement cheer ? [stance, cheer] : [stance];

    /// <summary>
    /// In the cafe she stands the same way, without her weapon and at ease: with her legs as far apart as in a fight, she would seem to have
    /// stopped in the middle of a step.
    /// </summary>
    public static Movement? InCafe(Character who)
    {
        const float Ease = 0.3f;
        return Of(who) is not Movement stance ? null
            : new($"{InCafeReplaced}_{who.Word("stand", "")}", stance.Length, true, t => AtEase(stance.At(t))) { Replaces = InCafeReplaced };

        static Pose AtEase(Pose pose) => pose with
        {
            Armed = 0,
            HoldsWeapon = 0,
            HandR = new(0.195f, -0.235f, 0.015f),
            Hip = pose.Hip * Ease,
            HipTurn = pose.HipTurn * Ease,
            FootR = pose.FootR * Ease,
            FootL = pose.FootL * Ease,
        };
    }

    public static Movement? Of(Character who)
    {
        if (who.Word("stand", "") is not { Length: > 0 } word)
            return null;
        return Array.Find(All, stance => stance.Name == $"{Replaced}_{word}")
            ?? throw new FormatException($"{who.File}: stand: no '{word}', but {string.Join(", ", All.Select(static stance => stance.Name[(Replaced.Length + 1)..]))}");
    }
}
