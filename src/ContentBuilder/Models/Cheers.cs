using System.Numerics;
using static Zorv.ContentBuilder.Poses;

namespace Zorv.ContentBuilder;

/// <summary>
/// How a student cheers after a victory, by the same word as her stance (`Stances`). Without one she jumps for joy, arms in the air, as all do.
/// </summary>
public static class Cheers
{
    private const string Replaced = "VictoryEnd";

    private static readonly Vector3 onHip = new(0.165f, -0.215f, 0.03f);

    /// <summary>Her weapon is put away, one foot a little ahead.</summary>
    private static readonly Pose free = new()
    {
        Armed = 0,
        FootR = new(0.02f, 0, -0.01f),
        FootL = new(-0.02f, 0, 0.03f),
        HandR = new(0.195f, -0.235f, 0.015f),
        HandL = new(-0.195f, -0.235f, 0.015f),
    };

    public static readonly Movement[] All =
    [
        // A fist for the crew.
        Make("calm", 1.3f, free with { Spine = new(-5, 6, 4), Head = new(-5, -4, 0), HandL = Left(onHip) }, static (pose, t) => pose with
        {
            Hip = new(0, 0.025f * Up(t), 0),
            ToeR = 16 * Up(t),
            ToeL = 16 * Up(t),
            HandR = Vector3.Lerp(new(0.24f, 0.02f, 0.1f), new(0.235f, 0.205f, 0.05f), Up(t)),
        }),
        // She salutes, and permits herself a smile.
        Make("strict", 3, free with
        {
            Spine = new(-5, 0, 0),
            Head = new(-3, 0, 0),
            FootR = new(-0.01f, 0, 0),
            FootL = new(0.01f, 0, 0),
            HandR = new(0.215f, 0.175f, 0.12f),
            HandL = new(-0.16f, -0.245f, 0),
        }) with { Lids = Lids.Open },
        // Look at this arm.
        Make("sturdy", 1.5f, free with
        {
            Hip = new(0, -0.02f, 0),
            Spine = new(-3, -14, 5),
            Head = new(-2, 14, 6),
            FootR = new(0.06f, 0, 0.02f),
            FootL = new(-0.05f, 0, -0.02f),
            HandL = new(0.07f, -0.01f, 0.15f),
        }, static (pose, t) => pose with { HandR = new(0.265f - 0.03f * Up(t), 0.09f + 0.05f * Up(t), 0.06f) }),
        // Hands folded beside her cheek.
        Make("shy", 2.2f, free with
        {
            Head = new(3, 0, 10),
            FootR = new(-0.015f, 0, 0),
            FootL = new(0.015f, 0, 0.02f),
            HandR = new(0.06f, 0.03f, 0.17f),
            HandL = new(0.01f, 0.03f, 0.175f),
        }, static (pose, t) => pose with { HipTurn = new(0, 9 * Wave(t), 0), Spine = new(2, 0, 4 * Wave(t)) }),
        // A bow for the audience, one arm across her, the other one swept out.
        Make("noble", 3, free with { HandR = new(-0.04f, -0.1f, 0.16f), HandL = new(-0.31f, -0.06f, -0.02f), FootL = new(-0.02f, 0, -0.07f) },
            static (pose, t) => pose with
            {
                Hip = new(0, -0.03f * Up(t), -0.02f * Up(t)),
                Spine = new(2 + 20 * Up(t), 8, 0),
                Head = new(-4 - 6 * Up(t), -6, 0),
                Hair = 6 * Up(t),
            }),
        // Paws, in turn.
        Make("playful", 1, free with { Spine = new(4, 0, 0), Head = new(-4, 0, 0) }, static (pose, t) => pose with
        {
            HipTurn = new(0, 0, 5 * Wave(t)),
            Head = new(-4, 0, -8 * Wave(t)),
            HandR = new(0.19f, 0.06f + 0.06f * Wave(t), 0.17f),
            HandL = new(-0.19f, 0.06f - 0.06f * Wave(t), 0.17f),
        }),
        // It comes from the heart, and goes to those far away.
        Make("thoughtful", 2.4f, free with { Spine = new(0, -6, -4), Head = new(-2, 4, 6), HandL = new(-0.01f, -0.07f, 0.15f) },
            static (pose, t) => pose with { HandR = new(0.275f + 0.03f * Wave(t), 0.14f, 0.08f) }),
        // With the whole arm.
        Make("cheerful", 0.9f, free with { Spine = new(-4, 0, 6), Head = new(-4, 0, -6), HandL = Left(onHip) }, static (pose, t) => pose with
        {
            Hip = new(0, 0.02f * MathF.Abs(Wave(t)), 0),
            HandR = new(0.27f + 0.055f * Wave(t), 0.17f, 0.06f),
        }),
        // Two blows into the air.
        Make("bow", 0.8f, free with
        {
            Hip = new(0, -0.06f, 0),
            FootR = new(0.07f, 0, -0.02f),
            FootL = new(-0.07f, 0, 0.02f),
            Head = new(-3, 0, 0),
        }, static (pose, t) => pose with
        {
            Spine = new(4, 16 * Wave(t), 0),
            HandR = new(0.12f, -0.04f, 0.14f + 0.1f * Wave(t)),
            HandL = new(-0.12f, -0.04f, 0.14f - 0.1f * Wave(t)),
        }),
        // Both hands behind her head: that was nothing.
        Make("squat", 2.8f, free with
        {
            Hip = new(-0.015f, -0.01f, 0),
            HipTurn = new(0, 0, 4),
            Spine = new(-8, 6, -5),
            Head = new(-4, -4, 4),
            HandR = new(0.245f, 0.15f, -0.06f),
            HandL = new(-0.245f, 0.15f, -0.06f),
        }),
        // The fencer's greeting: up before her face, and out.
        Make("guard", 2.2f, free with
        {
            HipTurn = new(0, -20, 0),
            Spine = new(-5, -8, 0),
            Head = new(-3, 26, 0),
            FootR = new(0.02f, 0, 0.06f),
            FootL = new(-0.03f, 0, -0.06f),
            HandL = new(-0.1f, -0.18f, -0.11f),
        }, static (pose, t) => pose with { HandR = Vector3.Lerp(new(0.32f, -0.07f, 0.07f), new(0.09f, 0.07f, 0.2f), Up(t)) }) with { Lids = Lids.Open },
        // At last: a good stretch.
        Make("drowsy", 3.4f, free, static (pose, t) => pose with
        {
            Spine = new(4 - 13 * Up(t), 0, 3 * Wave(t)),
            Head = new(8 - 18 * Up(t), 0, 5),
            ToeR = 14 * Up(t),
            ToeL = 14 * Up(t),
            HandR = Vector3.Lerp(new(0.22f, -0.05f, 0.14f), new(0.25f, 0.195f, -0.02f), Up(t)),
            HandL = Vector3.Lerp(new(-0.22f, -0.05f, 0.14f), new(-0.25f, 0.195f, -0.02f), Up(t)),
        }),
        // Thumb up: it holds.
        Make("measuring", 2.6f, free with { Spine = new(-3, 12, 3), Head = new(0, -10, -5), HandL = Left(onHip) },
            static (pose, t) => pose with { HandR = new(0.13f, 0.02f + 0.03f * Up(t), 0.23f) }) with { Lids = Lids.Open },
        // Arms crossed: nothing else was to be expected.
        Make("planted", 2, free with
        {
            Spine = new(-6, 0, 0),
            FootR = new(0.06f, 0, 0),
            FootL = new(-0.06f, 0, 0),
            HandR = new(-0.08f, -0.07f, 0.14f),
            HandL = new(0.08f, -0.1f, 0.155f),
        }, static (pose, t) => pose with { Head = new(-5 + 9 * Up(t), 0, 0) }),
        // Her arm goes round like the light of a tower.
        Make("lookout", 2.6f, free with { Spine = new(-2, 0, -5), Head = new(-3, 0, 0), HandR = onHip }, static (pose, t) => pose with
        {
            Spine = new(-2, 12 * Wave(t), -5),
            HandL = new(-0.27f - 0.03f * Wave(t + 0.25f), 0.15f, 0.05f + 0.08f * Wave(t)),
        }) with { Lids = Lids.Open },
        // Small claps, close to her.
        Make("gentle", 0.8f, free with { Spine = new(3, 0, 0), Head = new(3, 0, -8) }, static (pose, t) => pose with
        {
            HandR = new(0.035f + 0.05f * Up(t), -0.03f, 0.17f),
            HandL = new(-0.035f - 0.05f * Up(t), -0.03f, 0.17f),
        }),
        // To the second! Her finger says so.
        Make("ticking", 1, free with { Spine = new(-5, -8, -4), Head = new(-5, 6, 0), HandR = onHip }, static (pose, t) => pose with
        {
            Hip = new(0, 0.018f * Up(t), 0),
            HandL = new(-0.225f, 0.13f + 0.075f * Up(t), 0.1f),
        }) with { Lids = Lids.Open },
        // She holds herself, on tiptoe.
        Make("hugging", 1.4f, free with
        {
            Spine = new(4, 0, 0),
            Head = new(2, 0, 8),
            FootR = new(-0.02f, 0, 0),
            FootL = new(0.02f, 0, 0),
            HandR = new(-0.1f, -0.04f, 0.13f),
            HandL = new(0.1f, -0.02f, 0.145f),
        }, static (pose, t) => pose with { Hip = new(0, 0.02f * Up(t), 0), ToeR = 20 * Up(t), ToeL = 20 * Up(t), HipTurn = new(0, 6 * Wave(t), 0) }),
        // From behind her hands she looks whether all are glad.
        Make("hiding", 2.8f, free with { Spine = new(6, 0, 0), FootR = new(-0.02f, 0, 0), FootL = new(0.02f, 0, 0) },
            static (pose, t) => pose with
            {
                Head = new(9 - 9 * Up(t), 0, 6 * Up(t)),
                HandR = Vector3.Lerp(new(0.055f, 0.06f, 0.19f), new(0.17f, 0.02f, 0.16f), Up(t)),
                HandL = Vector3.Lerp(new(-0.055f, 0.06f, 0.19f), new(-0.17f, 0.02f, 0.16f), Up(t)),
            }),
        // As she had calculated.
        Make("glasses", 2.4f, free with { Spine = new(-3, 10, 4), Head = new(5, -8, -4), HandL = new(0.03f, -0.13f, 0.15f) },
            static (pose, t) => pose with { HandR = new(0.145f, 0.13f + 0.035f * Up(t), 0.17f) }) with { Lids = Lids.Open },
        // Arms wide for the applause, one foot behind the other.
        Make("showy", 2, free with
        {
            Head = new(-6, 0, -6),
            FootR = new(-0.01f, 0, 0.03f),
            FootL = new(0.06f, 0, -0.07f),
            ToeL = 30,
        }, static (pose, t) => pose with
        {
            Hip = new(0, -0.05f * Up(t), 0),
            Spine = new(-4 + 8 * Up(t), 0, 5 * Wave(t)),
            HandR = new(0.33f, 0.1f - 0.08f * Up(t), 0.06f),
            HandL = new(-0.33f, 0.1f - 0.08f * Up(t), 0.06f),
        }),
        // One hand at her ear, the other one leads the band.
        Make("listening", 1.2f, free with { Spine = new(2, 0, 5), HandL = new(-0.232f, 0.17f, 0.05f) }, static (pose, t) => pose with
        {
            Head = new(2 + 6 * MathF.Abs(Wave(t)), 0, 8),
            HandR = new(0.2f + 0.07f * Wave(t), 0.02f + 0.05f * MathF.Abs(Wave(t)), 0.16f),
        }) with { Lids = Lids.Open },
        // Branches in the wind.
        Make("swaying", 1.6f, free, static (pose, t) => pose with
        {
            HipTurn = new(0, 0, 4 * Wave(t)),
            Spine = new(-4, 0, -10 * Wave(t)),
            Head = new(-5, 0, 10 * Wave(t - 0.08f)),
            HandR = new(0.29f, 0.13f - 0.06f * Wave(t), 0.05f),
            HandL = new(-0.29f, 0.13f + 0.06f * Wave(t), 0.05f),
        }),
    ];

    public static Movement? Of(Character who) => Array.Find(All, cheer => cheer.Name == $"{Replaced}_{who.Word("stand", "")}");

    private static Movement Make(string word, float length, Pose pose, Func<Pose, float, Pose>? move = null) =>
        new($"{Replaced}_{word}", length, true, t => Breathe(move?.Invoke(pose, t) ?? pose, t)) { Replaces = Replaced };

    private static Vector3 Left(Vector3 right) => right with { X = -right.X };

    /// <summary>From down to up and down again.</summary>
    private static float Up(float t) => 0.5f - 0.5f * MathF.Cos(t * MathF.Tau);
}
