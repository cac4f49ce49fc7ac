/*
 * Plays the clap of a film board in front of a painted studio set. The board and its upper stick
 * are two separate things in the same hand, both placed through Gripped, so that they share one
 * frame while the stick turns by its own keys. The stick closes from -50 to 5 at 1.12; her dip at
 * 1.12, the view key at 1.15 and the flash that peaks at 1.16 are timed to that moment and should
 * move with it.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

public static partial class ExScenes
{
    /// <summary>Director, lead and stand-in: she claps her own scene.</summary>
    private static ExScene Nari => new()
    {
        Moves =
        [
            (0.62f, poised with { Spine = new(8, 20, 0), Head = new(4, -14, 0), HandL = new(-0.14f, -0.2f, 0.14f) }),
            (1.0f, poised with { Spine = new(0, 2, -4), Head = new(-2, 0, 7), HandL = new(-0.2f, 0.06f, 0.17f), Hair = -8 }),
            (1.12f, poised with { Spine = new(3, 0, -4), Head = new(2, 0, 8), HandL = new(-0.2f, 0.03f, 0.18f) }),
            (1.9f, poised with { Spine = new(-1, -3, -4), Head = new(-2, 2, 9), HandL = new(-0.21f, 0.05f, 0.17f) }),
        ],
        Views =
        [
            new(0.6f, new(-0.3f, 0.78f, 2.05f), new(-0.1f, 0.85f, 0), 6),
            new(1.1f, new(-0.2f, 0.75f, 2.05f), new(-0.16f, 0.88f, 0), 4),
            new(1.15f, new(-0.18f, 0.75f, 1.95f), new(-0.16f, 0.9f, 0), 4),
            new(1.9f, new(0.02f, 0.72f, 2.1f), new(-0.16f, 0.9f, 0), 2),
        ],
        Place = static canvas =>
        {
            Sky(canvas, C("20294A"), C("33457A"), C("4A6CA0"));
            // A painted evening on a wooden frame, lit from both sides.
            canvas.Shape("M312 84 L712 84 L712 420 L312 420Z", C("B98556"), 6, 10);
            // The picture is inset by 16 on all sides of the wooden shape, which leaves the frame
            // visible.
            using (var evening = Shapes.Path("M328 100 L696 100 L696 404 L328 404Z"))
                canvas.Fill(evening, Shapes.Gradient(new(0, 100), new(0, 404), C("F2785C"), C("FBB77A"), C("FFE3A8")));
            canvas.Fill("M470 350 C470 210 650 210 650 350Z", C("FFF3C9"));
            // The hills follow the sun, so that they cover its flat lower edge.
            canvas.Fill("M328 350 C400 300 470 330 540 350 C610 370 650 320 696 336 L696 404 L328 404Z", C("B5566A"));
            canvas.Fill("M0 450 L1024 450 L1024 576 L0 576Z", C("1B2240"));
            // One spotlight is drawn twice, the second time mirrored. Its coordinates count from
            // the middle of the canvas: the lamp at 296 to 386 lands at 808 to 898 on the right
            // and 126 to 216 on the left.
            foreach (var side in new[] { 1, -1 })
            {
                // Without this pair of Save and Restore the second pass would add its shift and
                // mirroring to those of the first.
                canvas.Save();
                canvas.Translate(512, 0);
                canvas.Scale(side, 1);
                // The beam reaches across the middle and fades to nothing. It comes before the
                // lamp, whose housing then covers its start.
                using (var beam = Shapes.Path("M302 130 L326 176 L-110 480 L-250 270Z"))
                    canvas.Fill(beam, Shapes.Gradient(new(320, 150), new(-160, 400), C("FFF6D0").Alpha(0.6), C("FFF6D0").Alpha(0)));
                canvas.Stroke("M332 170 L332 576 M332 440 L282 546 M332 440 L382 546", C("11172E"), 10);
                canvas.Shape("M296 112 L374 98 L386 186 L330 198Z", C("2B3355"), 5, 8);
                canvas.Fill("M296 112 L330 198 L316 196 L286 126Z", C("FFF6D0"));
                canvas.Restore();
            }
        },
        Things =
        [
            new()
            {
                Shape = static m =>
                {
                    m = Gripped(m);
                    // The board hangs below y 0, so that the stick can close above it.
                    m.Block(-0.15f, -0.25f, 0, 0.34f, 0.25f, 0.018f, C("2B3050"), C("2B3050"), 0.004f);
                    for (var i = 0; i < 2; i++)
                        m.Block(-0.15f, -0.1f - i * 0.075f, 0.01f, 0.29f, 0.01f, 0.006f, SKColors.White, SKColors.White, 0);
                    m.Ball(-0.27f, -0.21f, 0.01f, 0.018f, 0.018f, 0.006f, Palette.Coral, 8, 4);
                    // This row belongs to the board and stays still against it. The other row sits
                    // at 0.004, which is 0.044 higher; with bars 0.038 tall, a gap of 0.006 is
                    // left when the clap is shut.
                    Stripes(m, -0.04f);
                },
                Hand = Hand.Left,
                Turns = [(0.6f, new(0, 0, -14)), (1.0f, new(0, 0, 5)), (1.9f, new(0, 0, 3))],
            },
            new()
            {
                Shape = static m => Stripes(Gripped(m), 0.004f),
                Hand = Hand.Left,
                Turns = [(0.6f, new(0, 0, -50)), (1.02f, new(0, 0, -28)), (1.12f, new(0, 0, 5)), (1.9f, new(0, 0, 3))],
            },
            new()
            {
                Sprite = "Flare",
                Color = C("FFF2C0"),
                Way = [(0, new(-0.5f, 0.95f, 0.3f))],
                Sizes = [(0, 0), (1.1f, 0), (1.16f, 0.6f), (1.34f, 0)],
            },
        ],
        Says = [(0.95f, "wide"), (1.5f, "")],
    };

    private static void Stripes(Mason m, float y)
    {
        // The step equals the bar width, so the bars touch: six of 0.057 make 0.342, about the
        // board's 0.34. They start with white near the grip and run towards negative x. At 0.024
        // they are deeper than the board's 0.018 and stand out from it.
        for (var i = 0; i < 6; i++)
            m.Block(0.0f - i * 0.057f + 0.003f, y, 0.002f, 0.057f, 0.038f, 0.024f, i % 2 == 0 ? SKColors.White : C("2B3050"), null, 0);
    }
}
