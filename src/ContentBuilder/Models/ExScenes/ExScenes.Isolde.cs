/*
 * Builds the observatory scene from variations of the stargazer pose, a painted night sky framed
 * by the open dome, a telescope behind her and a spark at her left hand. The spark appears after
 * 0.95, is largest at 1.12 when the hand is up, and is gone at 1.72, just as the hand comes down
 * for the key at 1.75; those times belong together. The backdrop paints sky, stars and
 * constellation first and the dome last, so that its walls cover whatever strays over their edge.
 */
using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

public static partial class ExScenes
{
    private static readonly Pose stargazer = new()
    {
        Hip = new(-0.015f, -0.01f, 0),
        HipTurn = new(0, 0, 3),
        Spine = new(-5, 10, -4),
        Head = new(-6, -14, -5),
        FootR = new(0.03f, 0, 0.03f),
        HandR = new(0.15f, -0.12f, 0.11f),
        Weapon = new(-120, -40, -22),
        HandL = new(-0.31f, 0.11f, 0.08f),
    };

    /// <summary>She looks for one star among all, takes it between two fingers, and puts it out.</summary>
    private static ExScene Isolde => new()
    {
        Moves =
        [
            (0.62f, stargazer with { HandL = new(-0.24f, -0.2f, 0.04f), Head = new(12, 6, 5), Spine = new(5, 0, 0) }),
            (1.1f, stargazer),
            (1.6f, stargazer with { HandL = new(-0.31f, 0.12f, 0.09f) }),
            (1.75f, stargazer with { HandL = new(-0.28f, 0.07f, 0.09f), Head = new(-2, -8, -3) }),
        ],
        Views =
        [
            new(0.6f, new(0.15f, 0.6f, 2.2f), new(-0.06f, 0.84f, 0), 5),
            new(1.9f, new(-0.2f, 0.55f, 1.95f), new(-0.12f, 0.9f, 0), 3),
        ],
        Place = static canvas =>
        {
            Sky(canvas, C("1B1B45"), C("3A2C6E"), C("7A4F93"), C("D98AA0"));
            // A fixed seed gives the same sky on each run. The stars draw their numbers in turn,
            // so one more draw, or another order, changes the stars that follow.
            var random = new Random(3);
            canvas.Save();
            // The tilt about the picture's middle holds only for the five glows of the band;
            // Restore ends it before the stars are placed.
            canvas.RotateDegrees(-24, 512, 288);
            for (var i = 0; i < 5; i++)
                Glow(canvas, 160 + i * 180, 230 + i % 2 * 24, 170, C("B9A2F0"), 0.24);
            canvas.Restore();
            for (var i = 0; i < 150; i++)
            {
                // The product of two random numbers leans towards zero, so small stars are common
                // and large ones rare. Sizes run from 0.8 to just under 4.2.
                var size = 0.8f + random.NextSingle() * random.NextSingle() * 3.4f;
                canvas.Fill(FormattableString.Invariant($"O{random.Next(Width)} {random.Next(430)} {size} {size}"),
                    C("FFF6DA").Alpha(0.4 + random.NextDouble() * 0.6));
            }
            // The constellation lacks one star: hers.
            const string figure = "M596 118 L676 168 L690 262 L770 300 L752 392 M690 262 L640 300";
            canvas.Stroke(figure, C("FFF2C0").Alpha(0.5), 2.5f);
            // These are the corners of the figure without (640, 300), where its short second line
            // ends in nothing. Move a corner in the path and its star here must move too.
            foreach (var (x, y) in new[] { (596, 118), (676, 168), (690, 262), (770, 300), (752, 392) })
            {
                Glow(canvas, x, y, 26, C("FFF2C0"));
                canvas.Fill($"O{x} {y} 6 6", C("FFFBEA"));
            }
            // The dome stands open around the sky.
            canvas.Shape("M0 0 L250 0 C150 150 110 330 120 576 L0 576Z", C("3B2A58"), 5, 16);
            canvas.Shape("M1024 0 L800 0 C890 150 925 330 915 576 L1024 576Z", C("3B2A58"), 5, 16);
            // The brass edge follows the wall's curve back from foot to top, so no sky shows
            // between them, and being drawn later it covers the wall's outline.
            canvas.Fill("M250 0 L276 0 C176 150 134 330 142 576 L120 576 C110 330 150 150 250 0Z", Palette.Sun.Shade());
            canvas.Fill("M800 0 L774 0 C866 150 902 330 894 576 L915 576 C925 330 890 150 800 0Z", Palette.Sun.Shade());
        },
        Things =
        [
            new() { Shape = Telescope, Way = [(0, new(0.72f, 0.2f, -0.55f))] },
            new() { Sprite = "Spark", Color = C("FFF2C0"), Hand = Hand.Left, Sizes = [(0, 0), (0.95f, 0), (1.12f, 0.5f), (1.3f, 0.36f),
                (1.62f, 0.42f), (1.72f, 0)] },
        ],
    };

    /// <summary>It looks up over her shoulder, out of the dome.</summary>
    private static void Telescope(Mason m)
    {
        SKColor brass = C("E3AE4A"), tube = C("C3CBDD");
        m.Rod(new(0, -0.4f, 0), new(0, 0.36f, 0), 0.05f, C("4A3560"), 10, 0.04f);
        m.Ball(0, 0.4f, 0, 0.09f, 0.09f, 0.09f, brass, 12, 8);
        Vector3 low = new(0.26f, 0.16f, 0.05f), high = new(-0.3f, 0.9f, -0.1f);
        // Lerp does not stop at its ends, so shares below 0 or above 1 lie on the same line beyond
        // low and high. The eyepiece at -0.12 and the rim at 1.05 depend on that.
        Vector3 At(float share) => Vector3.Lerp(low, high, share);
        m.Rod(At(-0.12f), At(0), 0.045f, brass, 12);
        m.Rod(At(0), At(0.5f), 0.085f, tube, 16);
        m.Rod(At(0.5f), At(0.54f), 0.11f, brass, 16);
        // The front tube widens from 0.11 to 0.13, and the brass rim of 0.15 then stands out
        // around its end.
        m.Rod(At(0.54f), At(1), 0.11f, tube, 16, 0.13f);
        m.Rod(At(1), At(1.05f), 0.15f, brass, 16);
    }
}
