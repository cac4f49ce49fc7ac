using System.Numerics;

namespace Zorv.ContentBuilder;

public static partial class ExScenes
{
    private static readonly Pose bent = new()
    {
        Hip = new(0, -0.16f, -0.02f),
        Spine = new(30, 16, 0),
        Head = new(12, -8, 0),
        FootR = new(0.04f, 0, -0.08f),
        FootL = new(-0.03f, 0.1f, 0.16f),
        HandR = new(0.16f, -0.2f, 0.12f),
        // Up already, or it would sweep across her face.
        Weapon = new(-108, -42, -22),
        HandL = new(-0.08f, -0.24f, 0.16f),
    };

    /// <summary>
    /// One foot on the bow, the oar upright like a flag. Her hips are turned, or her leg would come straight at the camera: hands, weapon
    /// and chest turn back.
    /// </summary>
    private static readonly Pose captain = new()
    {
        Hip = new(-0.01f, -0.02f, 0),
        HipTurn = new(0, -60, -4),
        Spine = new(-6, 46, -3),
        Head = new(-3, 4, 4),
        FootR = new(0.04f, 0, -0.07f),
        FootL = new(-0.16f, 0.2f, 0.1f),
        HandR = new(0.184f, -0.09f, -0.079f),
        Weapon = new(-122, 18, -22),
        HandL = new(-0.066f, 0.03f, 0.274f),
        Hair = -8,
    };

    /// <summary>The rowing club's captain: up from the water at dusk, one foot on the bow, and the tide follows her.</summary>
    private static ExScene Ren => new()
    {
        Moves =
        [
            (0.62f, bent),
            (1.0f, captain with { Hip = new(-0.01f, 0.03f, 0), Hair = -16 }),
            (1.12f, captain),
            (1.9f, captain with { Spine = new(-7, 44, -3), Head = new(-5, 7, 5) }),
        ],
        Views =
        [
            new(0.6f, new(0.5f, 0.5f, 2.1f), new(0.05f, 0.7f, 0), -7),
            new(1.1f, new(0.25f, 0.62f, 2.3f), new(-0.06f, 0.76f, 0), -5),
            new(1.9f, new(0.08f, 0.66f, 2.22f), new(-0.06f, 0.78f, 0), -3),
        ],
        Detail = 0.625f,
        Place = static canvas => Far(canvas, "HarbourDusk", 380, 190, 1240),
        Things =
        [
            new()
            {
                Shape = static m =>
                {
                    m.Rod(new(0, -0.8f, 0), new(0, 0.35f, 0), 0.017f, C("D9A066"), 8);
                    m.Block(0, 0.19f, 0, 0.13f, 0.3f, 0.025f, Palette.Teal, Palette.Teal, 0.012f);
                    m.Block(0, 0.4f, 0, 0.132f, 0.06f, 0.028f, Palette.White, Palette.White, 0.004f);
                },
                Hand = Hand.Left,
                Turns = [(0.62f, new(38, 0, 14)), (1.02f, new(15, 0, 3)), (1.12f, new(15, 0, 6)), (1.9f, new(15, 0, 5))],
            },
            new()
            {
                Shape = static m => Boat(m),
                Way = [(0, new(0, -0.07f, -0.27f)), (1.0f, new(0, -0.05f, -0.27f)), (1.15f, new(0, -0.085f, -0.27f)),
                    (1.9f, new(0, -0.06f, -0.27f))],
            },
        ],
        Says = [(0.9f, "wide"), (1.25f, "")],
    };

    private static void Boat(Mason m)
    {
        // Two sides that meet ahead of her, and the stem between them.
        Vector3 stem = new(-0.5f, 0.3f, 0.42f);
        foreach (var (x, z) in new[] { (0.75f, 0.3f), (-0.55f, -0.7f) })
        {
            Vector3 back = new(x, 0.1f, z), down = new(0, -0.3f, 0);
            m.Slab(Palette.Teal, back + down, stem + down, stem, back);
            m.Rod(back, stem, 0.026f, C("E8B27E"), 8);
        }
        m.Rod(stem + new Vector3(0, -0.3f, 0), stem + new Vector3(-0.03f, 0.1f, 0.02f), 0.034f, C("C98A5A"), 8);
    }
}
