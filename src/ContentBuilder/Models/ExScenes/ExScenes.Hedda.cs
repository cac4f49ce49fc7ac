/*
 * Builds the scene at the kiln: poses derived from firing, a painted brick wall with a burning
 * mouth, and a glowing bowl in her left hand. The backdrop is painted from back to front, so the
 * order of its calls decides what covers what. Rise takes the things that Shower yields and swaps
 * their first two positions, so that they travel from the second to the first between 0.6 and 1.9;
 * it needs at least two keys in each Way.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

public static partial class ExScenes
{
    /// <summary>A little too early, as always: the kiln stands open, and the bowl still glows.</summary>
    private static ExScene Hedda => new()
    {
        Moves =
        [
            (0.62f, firing with
            {
                Hip = new(0, -0.05f, -0.01f),
                Spine = new(24, -24, 0),
                Head = new(4, -16, 0),
                HandL = new(-0.24f, -0.16f, 0.02f),
            }),
            (1.08f, firing with { HandL = new(-0.31f, -0.01f, 0.1f) }),
            (1.9f, firing with { Spine = new(-3, -4, 0), Head = new(2, -8, -3), HandL = new(-0.31f, 0.02f, 0.11f) }),
        ],
        Views =
        [
            new(0.6f, new(0.3f, 0.52f, 2.0f), new(-0.05f, 0.72f, 0), -7),
            new(1.1f, new(0.05f, 0.54f, 2.1f), new(-0.1f, 0.79f, 0), -5),
            new(1.9f, new(-0.12f, 0.58f, 1.98f), new(-0.1f, 0.8f, 0), -3),
        ],
        Place = static canvas =>
        {
            Sky(canvas, C("3A1F2C"), C("6B2F2C"), C("8A3F2C"));
            // Counting from -1 lets the odd rows, shifted by half a brick, still cover the left
            // edge: their first brick runs from -45 to 45.
            for (var row = 0; row < 13; row++)
                for (var i = -1; i < 12; i++)
                {
                    // A regular pattern picks the light bricks, as at row 1, i 1, where 7 + 5 = 12
                    // divides by 4. The others darken downwards, from a share of 0 in the top row
                    // to 12/26, about 0.46, in the last.
                    var brick = (row * 7 + i * 5) % 4 == 0 ? C("9A4A38") : C("86402F").Mix(C("5E2B2A"), row / 26.0);
                    // Bricks of 90 by 40 on a grid of 96 by 46 leave joints 6 wide, through which
                    // the sky colours show as mortar.
                    canvas.Fill($"R{i * 96 + row % 2 * 48 + 3} {row * 46 + 3} 90 40 7", brick);
                }
            Glow(canvas, 600, 330, 460, C("FF9A3C"), 0.75);
            canvas.Shape("M330 576 L330 300 C330 60 870 60 870 300 L870 576Z", C("C9744E"), 6, 0);
            using (var fire = Shapes.Path("M385 576 L385 310 C385 120 815 120 815 310 L815 576Z"))
                canvas.Fill(fire, Shapes.Gradient(new(0, 130), new(0, 576), C("FF7A2E"), C("FFB43C"), C("FFF1B0")));
            foreach (var (x, height) in new[] { (420, 250), (500, 330), (590, 290), (680, 350), (765, 240) })
            {
                // Height counts up from the floor at 576, so the flame of 330 has its tip at 246
                // and its shoulders at 411 and 356. A base is 118 wide and the flames stand at
                // most 90 apart, so neighbours overlap and look brighter there.
                var top = 576 - height;
                canvas.Fill($"M{x - 60} 576 C{x - 60} {top + height / 2} {x + 6} {top + height / 3} {x} {top} "
                    + $"C{x + 50} {top + height / 3} {x + 64} {top + height / 2} {x + 58} 576Z", C("FFE08A").Alpha(0.55));
            }
        },
        Things =
        [
            new()
            {
                Sprite = "Disc",
                Color = C("FFB050").Alpha(0.65),
                Hand = Hand.Left,
                Sizes = [(0, 0.7f), (1.1f, 0.8f), (1.5f, 0.68f), (1.9f, 0.8f)],
            },
            new()
            {
                Shape = static m =>
                {
                    // Four rods stacked without gaps make the bowl, paler from foot to rim. The
                    // last is a thin disc of glowing filling, 0.118 wide inside a rim of 0.125, so
                    // the wall stays visible around it.
                    m.Rod(new(0, 0.0f, 0.02f), new(0, 0.03f, 0.02f), 0.045f, C("E8622E"), 12, 0.05f);
                    m.Rod(new(0, 0.03f, 0.02f), new(0, 0.1f, 0.02f), 0.06f, C("FF8A3C"), 14, 0.115f);
                    m.Rod(new(0, 0.1f, 0.02f), new(0, 0.15f, 0.02f), 0.115f, C("FFC060"), 14, 0.125f);
                    m.Rod(new(0, 0.15f, 0.02f), new(0, 0.156f, 0.02f), 0.118f, C("FFF0B8"), 14, 0.112f);
                },
                Hand = Hand.Left,
            },
            .. Rise("Spark", C("FFC46B")),
        ],
    };

    /// <summary>Feet apart before the heat.</summary>
    private static readonly Pose firing = poised with
    {
        Hip = new(0, -0.035f, 0),
        HipTurn = default,
        Spine = new(0, -8, 0),
        Head = new(3, -2, 0),
        FootR = new(0.06f, 0, -0.03f),
        FootL = new(-0.06f, 0, 0.03f),
    };

    /// <summary>Sparks and the like go up all about her.</summary>
    private static IEnumerable<Thing> Rise(string sprite, SKColor color) =>
        Shower(sprite, color).Select(static thing => thing with { Way = [(0.6f, thing.Way[1].At), (1.9f, thing.Way[0].At)] });
}
