/*
 * Defines a broadcast scene in the mountains in two halves: speaking, with the first two poses
 * built on onAir, and listening, with the last two built on catching. The microphone belongs to
 * the left hand and turns with keys at the same times as the poses, so both must be retimed
 * together. From 1.12 ring sprites shrink one after another as the answer. Place paints from the
 * sky forward to the firs, and HornSpeakers builds the post of loudspeakers.
 */
using SkiaSharp;
using static System.FormattableString;

namespace Zorv.ContentBuilder;

public static partial class ExScenes
{
    /// <summary>On air from the mountains: one greeting, and then she holds out the microphone for what comes back.</summary>
    private static ExScene Sori => new()
    {
        Moves =
        [
            (0.62f, onAir),
            (0.86f, onAir with { Spine = new(14, 8, 0), Head = new(-6, -4, 0) }),
            (1.12f, catching with { Hair = -14, HandL = new(-0.34f, 0.13f, 0.08f) }),
            (1.9f, catching with { Head = new(-3, -2, 13) }),
        ],
        Views =
        [
            new(0.6f, new(0.25f, 0.75f, 1.75f), new(-0.02f, 0.88f, 0), 6),
            new(0.9f, new(0.18f, 0.72f, 1.75f), new(-0.02f, 0.88f, 0), 5),
            new(1.15f, new(-0.02f, 0.62f, 2.12f), new(-0.08f, 0.9f, 0), 4),
            new(1.9f, new(-0.16f, 0.62f, 1.98f), new(-0.09f, 0.91f, 0), 2),
        ],
        Detail = 0.75f,
        Place = static canvas =>
        {
            Sky(canvas, C("57478F"), C("8F7CC4"), C("EBC2E0"), C("FFF2C2"));
            // The glows share the middle (560, 330) with the rings drawn next, so the sound seems
            // to leave the light; move them together.
            Glow(canvas, 560, 330, 470, C("F6FFCC"), 1);
            Glow(canvas, 560, 330, 300, C("FFFFF4"), 1);
            // What she has said goes out over the ridges.
            for (var i = 0; i < 6; i++)
                canvas.Stroke(Invariant($"O560 330 {130 + i * 74} {130 + i * 74}"), C("F4FFC8").Alpha(0.62 - i * 0.09), 9 - i);
            canvas.Fill("M0 300 L90 236 L170 286 L286 150 L352 214 L398 190 L520 330 L640 262 L730 310 L846 166 L930 254 L1024 210 "
                + "L1024 576 L0 576Z", C("B3A6CC"));
            // Their far sides lie in the shade.
            canvas.Fill("M286 150 L352 214 L398 190 L440 236 L420 330 L330 330 L306 250Z "
                + "M846 166 L930 254 L1024 210 L1024 330 L900 330 L864 250Z",
                C("A294C2"));
            // The snow starts at the same peaks as the ridge, (286, 150) and (846, 166); a change
            // to one outline needs the other.
            canvas.Fill("M286 150 L330 193 L312 208 L296 192 L278 216 L262 197 L246 197Z M846 166 L888 210 L868 226 L852 206 L834 228 "
                + "L820 209 L807 214Z", C("F1EAF6"));
            canvas.Fill("M0 390 C90 330 170 350 250 390 C340 300 430 320 520 400 C640 330 700 360 780 396 C860 320 950 330 1024 372 "
                + "L1024 576 L0 576Z", C("7F8FA8"));
            // Painted between the ridge and the hill, so the haze veils only what lies behind. Its
            // alpha rises from 0 at 380, which leaves no upper edge.
            using (var fog = Shapes.Path("M0 380 L1024 380 L1024 470 L0 470Z"))
                canvas.Fill(fog, Shapes.Gradient(new(0, 380), new(0, 470), C("EEF6D0").Alpha(0), C("EEF6D0").Alpha(0.75)));
            canvas.Fill("M0 470 C160 410 320 430 470 466 C640 500 820 420 1024 446 L1024 576 L0 576Z", C("4E7A72"));
            // The station itself: a hut with a mast, and a light in its window.
            canvas.Save();
            // Shifts the whole hut at once: the wall written at (772, 442) lands at (714, 398).
            // The Restore below keeps the firs out of the shift.
            canvas.Translate(-58, -44);
            // The braces end on the legs: at y = 404 the left leg has come in by 24 * 56 / 216,
            // about 6, from 812 to 818. The walls come later and cover the feet.
            canvas.Stroke("M812 460 L836 244 L860 460 M818 404 L856 404 M823 356 L850 356 "
                + "M828 308 L844 308 M818 404 L850 356 M823 356 L844 308",
                C("4A3F70"), 5);
            Glow(canvas, 836, 240, 46, C("FF8A70"), 0.9);
            canvas.Fill("O836 240 8 8", C("FF7058"));
            canvas.Shape("R772 442 128 58 4", C("F2EBD8"), 4, 10);
            canvas.Shape("M758 446 L790 408 L884 408 L914 446Z", C("6A5A9A"), 4, 8);
            canvas.Fill("R792 458 34 24 3 R846 458 34 24 3", C("FFD873"));
            Glow(canvas, 836, 470, 90, C("FFE9A0"), 0.45);
            canvas.Restore();
            // With x from -10 to 1039 the row passes both sides of the picture. The first fir is
            // 34 + 522 * 0.09, about 81 high; near the middle they have about 34 to 55.
            for (var i = 0; i < 30; i++)
            {
                // Firs, taller towards the sides.
                float x = i * 36 + i * 7 % 11 - 10, tall = 34 + MathF.Abs(x - 512) * 0.09f + i * 5 % 4 * 7, y = 506 + i * 3 % 5 * 7;
                canvas.Fill(Invariant($"M{x} {y - tall} L{x + tall * 0.3f} {y + 20} L{x - tall * 0.3f} {y + 20}Z"), C("33594F"));
            }
            // The firs' feet are at y = 526 or more and this edge is at 522 or less, so the ground
            // hides them all.
            canvas.Fill("M0 522 L1024 516 L1024 576 L0 576Z", C("33594F"));
        },
        Things =
        [
            new()
            {
                Shape = static m =>
                {
                    m.Rod(new(0, -0.1f, 0), new(0, 0.07f, 0), 0.017f, C("3A3358"), 10, 0.022f);
                    // The station's own colours.
                    m.Block(0, 0.03f, 0, 0.07f, 0.06f, 0.07f, C("A8D06A"), C("A8D06A"), 0.008f);
                    m.Block(0, 0.048f, 0.034f, 0.042f, 0.022f, 0.006f, SKColors.White, SKColors.White, 0.002f);
                    m.Rod(new(0, 0.088f, 0), new(0, 0.102f, 0), 0.036f, C("3A3358"), 14);
                    m.Ball(0, 0.132f, 0, 0.044f, 0.046f, 0.044f, C("D5D9E6"), 14, 9);
                    m.Rod(new(0, 0.128f, 0), new(0, 0.138f, 0), 0.046f, C("8E93AC"), 14);
                },
                Hand = Hand.Left,
                Turns = [(0.62f, new(4, 0, -16)), (0.86f, new(4, 0, -16)), (1.12f, new(8, 0, 30)), (1.9f, new(8, 0, 24))],
                Sizes = [(0, 1.2f)],
            },
            new() { Shape = HornSpeakers, Way = [(0, new(0.82f, 0, -0.55f))] },
            // The echo comes home, ring after ring.
            .. Enumerable.Range(0, 4).Select(static i =>
            {
                // Starts come at 1.12, 1.29, 1.46 and 1.63. A ring stays at size 0 until then,
                // leaps to 1.5 within 0.01 and closes in; without the second zero key it would
                // grow slowly from time 0.
                var start = 1.12f + i * 0.17f;
                return new Thing
                {
                    Sprite = "Ring",
                    Color = C("F4FFC8").WithAlpha(210),
                    Way = [(0, new(-0.46f, 1.04f, -0.3f - i * 0.01f))],
                    Sizes = [(0, 0), (start, 0), (start + 0.01f, 1.5f), (start + 0.5f, 0.16f), (start + 0.52f, 0)],
                };
            }),
        ],
        Says = [(0.66f, "open"), (0.84f, "wide"), (1.15f, "")],
    };

    /// <summary>
    /// Replaces three parts of poised and takes the rest from there, as catching does, so a change
    /// to poised reaches both halves of the scene.
    /// </summary>
    private static readonly Pose onAir = poised with
    {
        Spine = new(6, 8, 0),
        Head = new(2, -10, 0),
        HandL = new(-0.13f, -0.07f, 0.19f),
    };

    private static readonly Pose catching = poised with
    {
        Spine = new(-3, -8, 4),
        Head = new(-3, 0, 11),
        HandL = new(-0.33f, 0.11f, 0.09f),
    };

    /// <summary>The loudspeakers of a station that has one listener.</summary>
    private static void HornSpeakers(Mason m)
    {
        m.Rod(new(0, -0.3f, 0), new(0, 1.62f, 0), 0.035f, C("4A4468"), 10, 0.028f);
        foreach (var (y, turn, size) in new[] { (1.36f, -44f, 1f), (1.0f, 44f, 1.1f), (0.6f, -40f, 0.95f) })
        {
            var horn = m.At(0, y, 0, turn, size);
            horn.Rod(new(0, 0, 0.02f), new(0, 0, 0.12f), 0.055f, C("5A4E7A"), 12);
            ReadOnlySpan<float> bell = [0.045f, 0.06f, 0.085f, 0.125f, 0.185f];
            // Five radii make four pieces, so the loop stops one short. Each piece ends where the
            // next begins: the first runs from 0.12 to 0.175, the last from 0.285 to 0.34.
            for (var i = 0; i < bell.Length - 1; i++)
                horn.Rod(new(0, 0, 0.12f + i * 0.055f), new(0, 0, 0.175f + i * 0.055f), bell[i], C("A8D06A"), 20, bell[i + 1]);
            horn.Rod(new(0, 0, 0.335f), new(0, 0, 0.352f), 0.198f, C("F2F7E0"), 20);
            // Painted as deep as it would be.
            horn.Rod(new(0, 0, 0.34f), new(0, 0, 0.355f), 0.172f, C("86B052"), 20);
            // Each disc is smaller and ends 0.003 further forward than the last, at 0.355, 0.358
            // and 0.361, so the wider ones stay visible as rings and no two faces coincide.
            horn.Rod(new(0, 0, 0.34f), new(0, 0, 0.358f), 0.128f, C("658C48"), 20);
            horn.Rod(new(0, 0, 0.34f), new(0, 0, 0.361f), 0.086f, C("48663F"), 16);
            horn.Ball(0, 0, 0.36f, 0.046f, 0.046f, 0.05f, C("3A3358"), 12, 6);
        }
    }
}
