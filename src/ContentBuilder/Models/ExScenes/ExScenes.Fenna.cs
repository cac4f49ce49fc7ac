/*
 * Builds one short scene as data: timed poses, timed views, a backdrop, and things that are held
 * or float. Reading the Fenna property makes a new ExScene from the salute and guard poses below.
 * Moves, Views, Sizes and Says share one clock, so the flare peaks at 1.18, just after she reaches
 * guard at 1.12. Shift a moment in one list and the others must shift with it.
 */
namespace Zorv.ContentBuilder;

public static partial class ExScenes
{
    /// <summary>The salute, and then she waits: the first thrust is the other one's.</summary>
    private static ExScene Fenna => new()
    {
        Moves =
        [
            (0.62f, salute),
            (0.88f, salute),
            (1.12f, guard),
            (1.9f, guard with { HandR = new(0.25f, 0.0f, 0.17f), Spine = new(-5, -10, 0) }),
        ],
        Views =
        [
            new(0.6f, new(-0.3f, 0.6f, 2.05f), new(0.05f, 0.82f, 0), 5),
            new(1.05f, new(-0.1f, 0.6f, 2.1f), new(0.13f, 0.88f, 0), 4),
            new(1.9f, new(0.2f, 0.55f, 1.95f), new(0.13f, 0.89f, 0), 2),
        ],
        Detail = 0.625f,
        Place = static canvas => Far(canvas, "Harbour", 560, 120, 1200),
        Things =
        [
            new()
            {
                Shape = static m =>
                {
                    m.Rod(new(0, 0, -0.05f), new(0, 0, 0.05f), 0.013f, Palette.Navy, 6);
                    m.Rod(new(0, 0, 0.05f), new(0, 0, 0.085f), 0.055f, Palette.Sun, 12, 0.03f);
                    // The blade starts at 0.08, inside the bell that ends at 0.085, so no gap
                    // shows between them. The ball at 0.725 closes the tip at 0.72 in the same
                    // way.
                    m.Rod(new(0, 0, 0.08f), new(0, 0, 0.72f), 0.009f, C("DCE6F2"), 6, 0.005f);
                    m.Ball(0, 0, 0.725f, 0.012f, 0.012f, 0.012f, Palette.Coral, 6, 4);
                },
                Hand = Hand.Right,
            },
            new() { Sprite = "Flare", Way = [(0, new(0.62f, 1.3f, 0.3f))], Sizes = [(0, 0), (1.08f, 0), (1.18f, 0.4f), (1.4f, 0)] },
        ],
        Says = [(0.7f, ""), (1.12f, "i"), (1.6f, "")],
    };

    /// <summary>
    /// The keys at 0.62 and 0.88 both use this pose, and that is what holds her still before she
    /// moves to guard.
    /// </summary>
    private static readonly Pose salute = new()
    {
        Spine = new(-2, -6, 0),
        Head = new(4, 4, 0),
        // Her blade stands beside her face.
        HandR = new(0.21f, -0.02f, 0.16f),
        Weapon = new(-90, 0, 0),
        HandL = new(-0.13f, -0.2f, -0.08f),
        Armed = 0,
    };

    private static readonly Pose guard = new()
    {
        Hip = new(0, -0.06f, 0),
        HipTurn = new(0, 24, 0),
        Spine = new(-4, -8, 0),
        Head = new(0, -14, 0),
        FootR = new(0.06f, 0, 0.1f),
        FootL = new(-0.06f, 0, -0.12f),
        HandR = new(0.25f, -0.02f, 0.16f),
        Weapon = new(-44, 38, 0),
        HandL = new(-0.2f, 0.12f, -0.1f),
        Armed = 0,
        Hair = -10,
    };
}
