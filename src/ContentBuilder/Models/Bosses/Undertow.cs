/*
 * Builds the diver Undertow and describes how he moves. The constructor mixes his colours, sets up
 * the joints, then hangs solid shapes (Part) and shining ones (Light) on them. Movements and
 * Announcements turn a time from 0 to 1 into a BossPose: Between goes from key to key, and
 * Breathe, Ripple and Gasp lay breath, rings and bubbles over the result. Announcements drive
 * Dive, Brace, Pull, Needle, Rise, Stare, Spin and the gasps, which no movement touches, so
 * neither disturbs the other's joints.
 */
using System.Numerics;
using SkiaSharp;
using static Zorv.ContentBuilder.Poses;

namespace Zorv.ContentBuilder;

/// <summary>
/// The diver from below the harbour. Behind the window of his helmet stands water, out of which his eyes look; he breathes from two tanks
/// on his back, holds an anchor in his left hand, and shoots with a pump that turns.
/// </summary>
public sealed class Undertow : Boss
{
    /// <summary>The battle sees him from his left: he turns his face to it, and aims past it.</summary>
    private const float Aside = -42;

    /// <summary>
    /// The window's radius, which its ring, the bar, the ink and the water share, so that they
    /// change together.
    /// </summary>
    private const float Glass = 0.54f;

    /// <summary>The middle of his window, seen from his neck.</summary>
    private static readonly Vector3 window = new(0, 0.84f, 1);

    /// <summary>The helmet's outside, from its lip up.</summary>
    private static readonly (float Y, float Radius)[] helmet =
    [
        (-0.04f, 0.6f), (-0.04f, 0.8f), (0.08f, 0.82f), (0.12f, 0.72f), (0.3f, 0.82f), (0.55f, 0.92f), (0.85f, 0.96f), (1.15f, 0.9f),
        (1.4f, 0.74f), (1.58f, 0.5f), (1.68f, 0.22f), (1.69f, 0.001f),
    ];

    /// <summary>What rises from his valve as long as he has air, and all at once when he has none.</summary>
    private static readonly string[] bubbles = ["Bubble1", "Bubble2", "Bubble3"], gasps = ["Gasp1", "Gasp2", "Gasp3", "Gasp4"];

    /// <summary>Rings that run out over the water, below which they wait.</summary>
    private static readonly string[] waves = ["Wave1", "Wave2"];

    private static readonly SKColor foam = SKColor.Parse("E9FBF7"), sea = SKColor.Parse("4FB3A5"), steel = SKColor.Parse("7C88A6");

    /// <summary>
    /// The constructor sets both before anything is built, since the builders paint with them.
    /// </summary>
    private readonly SKColor brass, cloth;

    public Undertow() : base("Undertow")
    {
        brass = Who.Trim.Lit(0.08);
        cloth = Who.Coat.Mix(SKColor.Parse("4F9AA6"), 0.5);
        // He goes under as a whole; the rest of him doesn't know.
        Joint("Dive", "", 0, 0, 0);
        Joint("Stand", "Dive", 0, 0, 0);
        Joint("Body", "Stand", 0, 1, 0);
        Joint("Suit", "Body", 0, 1, 0);
        Joint("Tanks", "Body", 0, 1.9f, -0.9f);
        // It lies in front of the dial that BuildSuit makes: 1 + 0.6 high, and 0.84 + 0.13 = 0.97
        // ahead, level with the gauge's rim.
        Joint("Needle", "Suit", 0, 1.6f, 0.97f);
        Joint("Brace", "Body", 0, 2.1f, 0);
        Joint("Head", "Brace", 0, 2.25f, 0.04f);
        Joint("Water", "Head", window.X, 2.25f + window.Y, 0.09f + window.Z);
        Joint("Rise", "Water", window.X, 2.25f + window.Y, 0.09f + window.Z);
        // A child of Head and not of Water, so that his eyes don't tip with the water. Stare
        // repeats the place for the announcements, as Rise does for Water and Spin for Valve.
        Joint("Eyes", "Head", window.X, 2.41f + window.Y, 0.13f + window.Z);
        Joint("Stare", "Eyes", window.X, 2.41f + window.Y, 0.13f + window.Z);
        Joint("Valve", "Head", 0, 4.08f, 0.04f);
        Joint("Spin", "Valve", 0, 4.08f, 0.04f);
        foreach (var (side, s) in new[] { ("R", 1f), ("L", -1f) })
        {
            // The legs hang from Stand and not from Body, so his feet stay put while he breathes
            // or bows.
            Joint("Leg" + side, "Stand", s * 0.4f, 1.05f, 0);
            Joint("Pull" + side, "Body", s * 0.92f, 1.86f, 0.02f);
            Joint("Arm" + side, "Pull" + side, s * 0.92f, 1.86f, 0.02f);
            Joint("Fore" + side, "Arm" + side, s * 1, 1.28f, 0.02f);
        }
        Joint("Pump", "ForeR", 1, 0.66f, 0.02f);
        Joint("Barrels", "Pump", 1, 0.66f, 0.5f);
        Joint("Muzzle", "Pump", 1, 0.66f, 1.2f);
        Joint("Anchor", "ForeL", -1, 0.66f, 0.02f);
        // At rest they wait 1.05 above his neck, where the helmet's radius is about 0.92. Even the
        // largest, of 0.35, is thus hidden while no pose drives it.
        foreach (var bubble in bubbles.Concat(gasps))
            Joint(bubble, "Head", 0, 3.3f, -0.1f);
        // Without a parent, so that the rings stay where they are while he dives or turns.
        foreach (var wave in waves)
            Joint(wave, "", 0, -0.25f, 0);
        BuildHelmet();
        BuildWindow();
        BuildSuit();
        BuildTanks();
        foreach (var (side, s) in new[] { ("R", 1f), ("L", -1f) })
        {
            BuildLeg(Part("Leg" + side));
            BuildArm(side, s);
        }
        BuildPump();
        BuildAnchor();
        BuildWater();
    }

    /// <summary>
    /// The hub of his valve ends at 4.08 + 0.03 + 0.09 = 4.2.
    /// </summary>
    public override float Height => 4.2f;

    public override float Size => 0.72f;

    /// <summary>
    /// One point more than count: the last falls on the first again and closes the tube. The circle
    /// lies flat, and is Tipped where it must stand upright.
    /// </summary>
    private static Vector3[] Circle(float radius, int count = 24) => [.. Enumerable.Range(0, count + 1)
        .Select(i => i * MathF.Tau / count).Select(turn => new Vector3(MathF.Sin(turn) * radius, 0, MathF.Cos(turn) * radius))];

    // The helmet.

    private void BuildHelmet()
    {
        var m = Part("Head");
        m.Turned(helmet, 30, r => r is 1 or 2 ? brass.Lit(0.3) : brass);
        // Its seam, from ear to ear.
        var side = helmet[6..].Select(static ring => new Vector3(ring.Radius, ring.Y, -0.06f)).ToArray();
        // The half from one ear to the top, then the same backwards with x negated. The topmost
        // point is left out the second time, since both would lie nearly at one place: six points
        // and five make eleven.
        m.Bent([.. side, .. side[..^1].Reverse().Select(static at => at with { X = -at.X })], 0.055f, brass.Lit(0.35));
        Port(m.At(window.X, window.Y, window.Z - 0.32f).Tipped(90), Glass, 0.36f, 10);
        foreach (var s in new[] { -1, 1 })
        {
            var port = m.At(s * 0.8f, 0.9f, -0.06f, s * 90).Tipped(90);
            Port(port, 0.27f, 0.2f, 6);
            port.Disc(0, 0.13f, 0, 0.28f, sea.Shade(), 16);
            // Air comes over his shoulders.
            m.Bent([new(s * 0.52f, 0.5f, -0.62f), new(s * 0.86f, 0.56f, -0.9f), new(s * 1.02f, 0.42f, -1.18f), new(s * 0.86f, 0.2f, -1.3f),
                new(s * 0.5f, 0, -1.2f)], 0.115f, Palette.Sand, 9);
        }
        // The bar that keeps the window whole.
        m.Rod(window + new Vector3(0, -Glass, 0.15f), window + new Vector3(0, Glass, 0.15f), 0.03f, steel, 6);
        m.Rod(new(0, 1.64f, 0), new(0, 1.84f, 0), 0.1f, steel, 10);
        m.Rod(new(0, 1.64f, 0), new(0, 1.72f, 0), 0.26f, steel.Shade(), 14, 0.2f);
        var wheel = Part("Spin");
        wheel.Bent(Circle(0.36f), 0.065f, Palette.Coral);
        for (var i = 0; i < 2; i++)
            wheel.At(0, 0, 0, i * 90 + 45).Rod(new(0, 0, -0.34f), new(0, 0, 0.34f), 0.045f, Palette.Coral, 6);
        wheel.Ball(0, 0.03f, 0, 0.12f, 0.09f, 0.12f, brass.Lit(0.3), 10);
    }

    /// <summary>A window's ring with its bolts, which looks up.</summary>
    private void Port(Mason m, float glass, float high, int bolts)
    {
        // Bands from the outside in: the wall, a lit bevel, the front, and the shaded inner wall
        // that goes back down to the glass.
        m.Turned([(0, glass + 0.16f), (high, glass + 0.15f), (high + 0.07f, glass + 0.1f), (high + 0.07f, glass + 0.02f), (0, glass)], 26,
            r => r == 1 ? steel.Lit(0.3) : r == 3 ? steel.Shade() : steel);
        for (var i = 0; i < bolts; i++)
        {
            var (sin, cos) = MathF.SinCos((i + 0.5f) * MathF.Tau / bolts);
            m.Ball(sin * (glass + 0.1f), high + 0.05f, cos * (glass + 0.1f), 0.05f, 0.05f, 0.05f, brass.Lit(0.35), 7, 4);
        }
    }

    private void BuildWindow()
    {
        // Ink shows as the dark air above the water. It is 0.03 wider than the glass, so that no
        // slit is left at the edge.
        Part("Head").At(window.X, window.Y, window.Z).Tipped(90).Disc(0, 0, 0, Glass + 0.03f, Palette.Ink, 24);
        Half(Light("Water"), 0, sea);
        // The same water once more: turned over, it fills what was air.
        Half(Light("Rise"), -0.02f, sea);
        foreach (var s in new[] { -1, 1 })
        {
            var eye = Light("Stare").At(s * 0.22f, 0, 0);
            eye.Ball(0, 0, 0, 0.115f, 0.14f, 0.03f, Who.Color("eyes", "sky", 1).Lit(0.75), 14, 8);
        }
    }

    /// <summary>Water that fills the window's lower half.</summary>
    private static void Half(Mason m, float z, SKColor color)
    {
        // Sixteen upright strips reach from the glass's lower edge to the waterline. Foam goes on
        // the half at z 0 alone; the exact comparison works because the callers hand in 0 and
        // -0.02. The first and last strips get none, as deep is 0 at their outer edge; the next
        // edge has 0.26 already.
        const int columns = 16;
        for (var i = 0; i < columns; i++)
        {
            var (left, right) = (At(i), At(i + 1));
            m.Solid.Facet(color, new(left.X, -left.Deep, z), new(right.X, -right.Deep, z), new(right.X, right.High, z),
                new(left.X, left.High, z));
            if (z == 0 && left.Deep > 0.1f && right.Deep > 0.1f)
                m.Solid.Facet(foam, new(left.X, left.High - 0.035f, 0.012f), new(right.X, right.High - 0.035f, 0.012f),
                    new(right.X, right.High, 0.012f), new(left.X, left.High, 0.012f));
        }

        static (float X, float Deep, float High) At(int i)
        {
            // Here x goes from -Glass to Glass, and deep is half the chord there, 0.54 in the
            // middle. Max keeps rounding from putting a negative number under the root, which
            // would give NaN. Two waves of 0.035 cross the window, and Min holds them within the
            // glass.
            var x = (i * 2f / columns - 1) * Glass;
            var deep = MathF.Sqrt(MathF.Max(0, Glass * Glass - x * x));
            return (x, deep, MathF.Min(deep, 0.035f * MathF.Sin(i * MathF.Tau / 8)));
        }
    }

    // What is below it.

    private void BuildSuit()
    {
        var m = Part("Suit");
        m.Turned([(-0.2f, 0.3f), (-0.16f, 0.62f), (0, 0.8f), (0.25f, 0.9f), (0.5f, 0.92f), (0.8f, 0.86f), (1.1f, 0.7f)], 32,
            _ => cloth, 0.03f, 9);
        // A plate of copper lies on his shoulders.
        m.Turned([(0.78f, 1), (0.84f, 1.06f), (0.92f, 1.04f), (1.1f, 0.9f), (1.22f, 0.74f)], 30, r => r < 2 ? brass.Lit(0.3) : brass);
        for (var i = 0; i < 10; i++)
        {
            var (sin, cos) = MathF.SinCos((i + 0.5f) * MathF.Tau / 10);
            m.Ball(sin * 1, 1, cos * 1, 0.06f, 0.05f, 0.06f, steel, 7, 4);
        }
        // Lead keeps him below.
        m.Turned([(-0.02f, 0.82f), (0, 0.9f), (0.14f, 0.94f), (0.17f, 0.86f)], 26, _ => Palette.Cocoa);
        // Eight places, 45 degrees apart; the front one, at 0, stays free, which leaves seven
        // weights.
        for (var i = 0; i < 8; i++)
            if (i != 0)
                m.At(0, -0.05f, 0, i * 45).Block(0, 0, 0.96f, 0.36f, 0.26f, 0.16f, steel, steel.Shade(), 0.04f);
        var gauge = m.At(0, 0.6f, 0.84f).Tipped(90);
        gauge.Turned([(0, 0.34f), (0.1f, 0.34f), (0.13f, 0.29f), (0.07f, 0.28f)], 22, _ => brass.Lit(0.3));
        gauge.Disc(0, 0.075f, 0, 0.29f, Palette.White, 20);
        // Depths are stacked so that nothing is swallowed: the dial at 0.84 + 0.075 = 0.915, the
        // red at 0.93, the needle at 0.97.
        var red = m.At(0, 0.6f, 0.93f);
        // Five wedges of 18 degrees, from 80 to 170. In OnDial 0 is up and angles grow towards his
        // left, as the needle leans, so the 118 to 128 of the later Choked keys lie within the
        // red.
        for (var i = 0; i < 5; i++)
            red.Facet(Palette.Coral, new(0, 0, 0), OnDial(80 + i * 18), OnDial(98 + i * 18));
        // It needs no line around it: so small, that would be all one sees.
        var needle = Light("Needle");
        needle.Rod(new(0, -0.07f, 0), new(0, 0.25f, 0), 0.035f, Palette.Ink, 6, 0.015f);
        needle.Ball(0, 0, 0, 0.06f, 0.06f, 0.03f, Palette.Ink, 8, 4);

        static Vector3 OnDial(float degrees)
        {
            var (sin, cos) = MathF.SinCos(degrees * MathF.PI / 180);
            return new(-sin * 0.27f, cos * 0.27f, 0);
        }
    }

    private void BuildTanks()
    {
        var m = Part("Tanks");
        foreach (var s in new[] { -1, 1 })
        {
            // Ten rings make nine bands. Band 3 is the white stripe from 0.55 to 0.75, for which
            // two more rings of the same radius are needed; bands 7 and 8 are the steel neck.
            m.At(s * 0.44f, -0.95f, -0.2f).Turned([(0, 0.001f), (0, 0.3f), (0.08f, 0.38f), (0.55f, 0.38f), (0.75f, 0.38f), (1.5f, 0.38f),
                (1.72f, 0.28f), (1.8f, 0.12f), (1.92f, 0.12f), (1.93f, 0.001f)], 18, static r => r switch
                {
                    3 => Palette.White,
                    > 6 => steel,
                    _ => Palette.Coral,
                });
            m.Ball(s * 0.44f, 1.02f, -0.2f, 0.17f, 0.08f, 0.17f, brass, 9, 5);
        }
        m.Block(0, -0.3f, -0.02f, 1.5f, 0.16f, 0.3f, Palette.Cocoa);
    }

    private void BuildLeg(Mason m)
    {
        // The joint is 1.05 high and the sole is set 1.05 below it, so that he stands on 0.
        m.Rod(new(0, 0.1f, 0), new(0, -0.6f, 0), 0.37f, cloth.Shade(), 14, 0.33f);
        m.Rod(new(0, -0.52f, 0), new(0, -0.64f, 0), 0.39f, brass, 14);
        m.Rod(new(0, -0.62f, 0), new(0, -0.86f, 0), 0.34f, Palette.Slate, 14, 0.37f);
        m.Ball(0, -0.84f, 0.2f, 0.36f, 0.24f, 0.5f, Palette.Slate, 14, 8);
        m.Ball(0, -0.85f, 0.44f, 0.33f, 0.22f, 0.32f, brass, 12, 7);
        m.Block(0, -1.05f, 0.18f, 0.72f, 0.14f, 1.06f, steel.Shade(), steel.Shade(), 0.04f);
    }

    private void BuildArm(string side, float s)
    {
        // The upper arm ends at (0.08, -0.58), which is the fore joint's place seen from the
        // shoulder, and the glove at -0.62 encloses the joints of pump and anchor. Change joints
        // and shapes together.
        var upper = Part("Arm" + side);
        upper.Ball(0, 0, 0, 0.38f, 0.36f, 0.38f, cloth, 14, 9);
        upper.Rod(new(0, -0.05f, 0), new(s * 0.08f, -0.58f, 0), 0.31f, cloth, 12, 0.3f);
        var lower = Part("Fore" + side);
        lower.Ball(0, 0, 0, 0.31f, 0.29f, 0.31f, cloth, 12, 7);
        lower.Rod(new(0, 0, 0), new(0, -0.4f, 0), 0.3f, cloth, 12, 0.32f);
        lower.Rod(new(0, -0.34f, 0), new(0, -0.46f, 0), 0.36f, brass, 14);
        lower.Ball(0, -0.62f, 0, 0.28f, 0.27f, 0.28f, Palette.Cocoa, 12, 8);
    }

    private void BuildPump()
    {
        var m = Part("Pump");
        m.Rod(new(0, 0, -0.5f), new(0, 0, 0.46f), 0.3f, brass, 14);
        foreach (var z in new[] { -0.5f, 0.36f })
            m.Rod(new(0, 0, z), new(0, 0, z + 0.12f), 0.36f, steel, 14);
        m.Ball(0, 0, -0.5f, 0.26f, 0.26f, 0.2f, steel, 12, 7);
        var barrels = Part("Barrels");
        // Five barrels, 72 degrees apart. The pose kick turns them on by one place and AttackIng
        // ends at two, 144; as they are alike, that looks the same as 0, and the next shot can
        // begin at aim without a jump.
        for (var i = 0; i < 5; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 5);
            barrels.Rod(new(sin * 0.19f, cos * 0.19f, -0.05f), new(sin * 0.19f, cos * 0.19f, 0.68f), 0.09f, steel.Lit(0.2), 8);
        }
        foreach (var z in new[] { 0.2f, 0.5f })
            barrels.Rod(new(0, 0, z), new(0, 0, z + 0.1f), 0.32f, Palette.Coral, 14);
    }

    private void BuildAnchor()
    {
        var m = Part("Anchor");
        var iron = steel.Mix(Palette.Navy, 0.3);
        m.Rod(new(0, -0.7f, 0), new(0, 1.5f, 0), 0.1f, iron, 9);
        m.Rod(new(-0.5f, 1.2f, 0), new(0.5f, 1.2f, 0), 0.085f, Palette.Cocoa, 8);
        m.At(0, 1.68f, 0).Tipped(90).Bent(Circle(0.2f, 14), 0.06f, iron);
        // Eleven points over 2.5 radians, half of them to each side. The ends come to x 0.74 and y
        // -0.1, where the flukes are set.
        Vector3[] arc = [.. Enumerable.Range(0, 11).Select(static i => (i / 10f - 0.5f) * 2.5f)
            .Select(static turn => new Vector3(MathF.Sin(turn) * 0.78f, 0.15f - MathF.Cos(turn) * 0.78f, 0))];
        m.Bent(arc, 0.11f, iron, 9);
        foreach (var s in new[] { -1, 1 })
            m.At(s * 0.74f, -0.1f, 0).Leaning(s * 14).Rod(new(0, -0.14f, 0), new(0, 0.32f, 0), 0.2f, iron, 4, 0.01f);
        m.Rod(new(0, -0.14f, 0), new(0, 0.14f, 0), 0.14f, Palette.Sand, 9);
    }

    private void BuildWater()
    {
        foreach (var (i, bubble) in bubbles.Index())
            Bubble(Light(bubble), 0.13f + i * 0.03f);
        foreach (var (i, gasp) in gasps.Index())
            Bubble(Light(gasp), 0.27f + i % 2 * 0.08f);
        // Built with radius 1, so that the size which Ripple sets is the ring's radius.
        foreach (var wave in waves)
            Light(wave).Bent(Circle(1, 32), 0.018f, foam, 5);
    }

    private static void Bubble(Mason m, float radius)
    {
        m.Ball(0, 0, 0, radius, radius, radius, SKColor.Parse("A5E6E2"), 12, 8);
        m.Ball(radius * -0.5f, radius * 0.5f, radius * 0.45f, radius * 0.4f, radius * 0.4f, radius * 0.4f, Palette.White, 7, 5);
    }

    // Movements.

    private static readonly BossPose ready = BossPose.Rest.Turn("Stand", 0, Aside).Move("Stand", 0, -0.12f, 0).Turn("ArmR", -28, 20, 14)
        .Turn("ForeR", -38).Turn("Pump", 62, 18).Turn("ArmL", -18, 0, -20).Turn("ForeL", -30).Turn("Anchor", 48, 0, 20);

    /// <summary>
    /// Nods of -66, -24 and 90 from arm to pump add up to 0, so the barrels point level, and the
    /// arm's turn of -Aside takes back that of Stand.
    /// </summary>
    private static readonly BossPose aim = BossPose.Rest.Turn("Stand", 0, Aside).Move("Stand", 0, -0.12f, 0).Turn("ArmR", -66, -Aside, 4)
        .Turn("ForeR", -24).Turn("Pump", 90).Turn("ArmL", -10, 0, -26).Turn("ForeL", -30).Turn("Anchor", 40, 0, 26).Turn("Head", 4, 8);

    /// <summary>
    /// It has to stay below aim, since static fields are set in the order of the text and aim would
    /// still be null above. The poses made from ready and slumped depend on their order in the same
    /// way.
    /// </summary>
    private static readonly BossPose kick = aim.Turn("ArmR", -10).Turn("Body", -4).Move("Pump", 0, 0, -0.12f).Turn("Barrels", 0, 0, 72);

    /// <summary>He shakes the water out of his pump.</summary>
    private static readonly BossPose lowered = aim.Turn("ArmR", 30).Turn("ForeR", -40).Turn("Pump", 50),
        shaken = aim.Turn("ArmR", 10).Turn("ForeR", -66).Turn("Pump", -20).Turn("Barrels", 0, 0, 144);

    /// <summary>The anchor high over his head, and down into the water.</summary>
    private static readonly BossPose lifted = ready.Turn("Body", -10).Turn("Head", -12).Turn("ArmL", -130, 0, -6).Turn("ForeL", 10)
            .Turn("Anchor", 100).Turn("ArmR", 20),
        struckDown = ready.Turn("Body", 18).Turn("Head", 8).Move("Stand", 0, -0.12f, 0).Turn("ArmL", -34, 0, 10).Turn("ForeL", 14)
            .Turn("Anchor", 6);

    private static readonly BossPose struck = ready.Turn("Body", -9, 0, 4).Turn("Head", -10, 0, 10).Turn("Water", 0, 0, 34)
        .Size("Eyes", 0.7f);

    private static readonly BossPose slumped = ready.Move("Stand", 0, -0.3f, 0).Turn("Body", 20).Turn("Head", 16, 0, 6).Turn("ArmR", 24)
        .Turn("ArmL", 8).Turn("Anchor", -28).Size("Eyes", 0.75f);

    /// <summary>So deep that only his window looks out.</summary>
    private static readonly BossPose below = ready.Move("Stand", 0, -4.6f, 0);

    /// <summary>His helmet swims, empty.</summary>
    private static readonly BossPose sunken = slumped.Move("Stand", 0, -1.5f, 0).Turn("Body", 6),
        fallen = slumped.Move("Stand", 0, -2.25f, 0).Turn("Body", -10).Turn("Head", -34, 0, 26).Size("Eyes", 0.02f).Turn("Water", 0, 0, -26)
            .Turn("ArmL", -20).Move("Anchor", 0, -1, 0);

    /// <summary>He breathes, the water in his helmet sways, his valve turns, and bubbles rise from it.</summary>
    private static BossPose Breathe(BossPose pose, float t, float much = 1)
    {
        // The valve turns once round in a loop, so its end meets its start. The anchor nods
        // against the arm by the same amount and in the same phase, which keeps it steady in his
        // hand. Eyes, valve and bubbles don't heed much, and keep their measure when he panics.
        pose = pose
            .Move("Body", 0, 0.035f * Wave(t) * much, 0)
            .Turn("Body", 1.2f * Wave(t + 0.2f) * much)
            .Size("Suit", 1 + 0.018f * Wave(t + 0.1f) * much)
            .Turn("Head", 1.6f * Wave(t + 0.3f) * much, 0, 2 * Wave(t) * much)
            .Turn("Water", 0, 0, 13 * Wave(t + 0.3f) * much)
            .Move("Eyes", 0.05f * Wave(t + 0.4f), 0.03f * Wave(t * 2), 0)
            .Turn("Valve", 0, 360 * t, 0)
            .Turn("Tanks", 1.5f * Wave(t + 0.6f) * much)
            .Turn("ArmR", 2 * Wave(t + 0.25f) * much)
            .Turn("ArmL", 2 * Wave(t + 0.35f) * much)
            .Turn("Anchor", -2 * Wave(t + 0.35f) * much);
        // The bubbles are a third of the way apart, and the remainder sends each back to the start
        // when it has arrived. Their sideways drift is -1, 0 and 1.
        foreach (var (i, bubble) in bubbles.Index())
            pose = Float(pose, bubble, (t + i / 3f) % 1, i - 1);
        return pose;
    }

    /// <summary>From within his helmet up into the air, where it bursts.</summary>
    private static BossPose Float(BossPose pose, string bubble, float way, float aside)
    {
        // It grows to full size in the first fifth of the way and shrinks in the last eighth: 0.1
        // gives 0.5, and 0.95 gives 0.4. At both ends it is 0.01, so the leap from 1 back to 0
        // isn't seen.
        var size = Math.Clamp(MathF.Min(way * 5, (1 - way) * 8), 0.01f, 1);
        return pose.Move(bubble, aside * 0.34f * way + 0.1f * Wave(way * 1.5f), 1.9f * way, -0.3f * way).Size(bubble, size);
    }

    /// <summary>Rings run out from where he stands, beginning at that moment.</summary>
    private static BossPose Ripple(BossPose pose, float t, float start, float wide)
    {
        foreach (var (i, wave) in waves.Index())
        {
            // The second ring starts 0.12 after the first, and both run for 0.34. In Exs1, from
            // 0.54 on, the second thus ends just at 1; begun later, it would be cut off. Halfway,
            // with wide at 4.5, the radius is 1 + 0.5 * 4.5 = 3.25. Outside its time a ring is
            // moved by 0: it stays below, but the pose still names it.
            var way = (t - start - i * 0.12f) / 0.34f;
            pose = way is > 0 and < 0.99f ? pose.Move(wave, 0, 0.3f, 0).Size(wave, 1 + way * wide) : pose.Move(wave, 0, 0, 0);
        }
        return pose;
    }

    /// <summary>
    /// Ends are matched: AttackStart arrives at aim, where AttackIng and Reload begin and end, and
    /// AttackEnd, Exs1, VitalHit and Appear finish in ready. Change one end alone and he jumps.
    /// </summary>
    public override IReadOnlyList<BossMovement> Movements { get; } =
    [
        new("Idle", 3, true, static t => Breathe(ready, t)),
        new("MoveIng", 1.3f, true, static t => Breathe(ready, t, 1.5f).Turn("Body", 5, 0, 6 * Wave(t))
            .Turn("LegR", 26 * Wave(t)).Turn("LegL", -26 * Wave(t)).Move("Stand", 0, 0.08f * MathF.Abs(Wave(t)), 0)),
        new("AttackStart", 0.25f, false, static t => BossPose.Between(t, (0, ready), (1, aim))),
        new("AttackIng", 0.2f, false, static t => BossPose.Between(t, (0, aim), (0.3f, kick), (1, aim.Turn("Barrels", 0, 0, 144)))),
        new("AttackDelay", 2.4f, true, static t => Breathe(aim, t, 0.6f)),
        new("AttackEnd", 0.3f, false, static t => BossPose.Between(t, (0, aim), (1, ready))),
        new("Reload", 1.3f, false, static t =>
            BossPose.Between(t, (0, aim), (0.25f, lowered), (0.45f, shaken), (0.65f, lowered), (1, aim))),
        // His anchor strikes the water, and the water comes.
        new("Exs1", 1.6f, false, static t => Ripple(BossPose.Between(t, (0, ready), (0.34f, lifted), (0.46f, lifted), (0.56f, struckDown),
            (0.72f, struckDown), (1, ready)), t, 0.54f, 4.5f)),
        new("VitalHit", 0.35f, false, static t => BossPose.Between(t, (0, ready), (0.3f, struck), (1, ready))),
        new("VitalPanic", 1.6f, true, static t => Breathe(slumped, t, 2.2f)),
        // The water takes him back; his helmet comes up once more, and rocks.
        new("VitalDeath", 2.2f, false, static t => Ripple(BossPose.Between(t, (0, struck), (0.22f, slumped), (0.5f, sunken),
            (0.68f, fallen.Move("Stand", 0, -0.5f, 0)), (0.82f, fallen.Move("Stand", 0, 0.1f, 0).Turn("Head", 0, 0, -16)), (1, fallen)),
            t, 0.4f, 2.6f)),
        new("Appear", 1.8f, false, static t => Ripple(BossPose.Between(t, (0, below), (0.3f, ready.Move("Stand", 0, -2.7f, 0)),
            (0.5f, ready.Move("Stand", 0, -2.7f, 0).Turn("Head", 0, 16)), (0.82f, ready.Move("Stand", 0, 0.16f, 0).Turn("Head", -8)),
            (1, ready)), t, 0.5f, 3)),
    ];

    /// <summary>
    /// Breath ends with Spin at 1080 and not at rest: three whole turns look like none, whereas
    /// going back to 0 would unwind the valve.
    /// </summary>
    public override IReadOnlyList<BossMovement> Announcements { get; } =
    [
        // His needle falls, the water closes over his eyes, and he gasps; then he lifts his anchor, so that it is seen from afar.
        new("Breath", 2.8f, false, static t => Gasp(t, BossPose.Between(t, (0, BossPose.Rest),
            (0.12f, Choked(60, 90, 180, 14)), (0.24f, Choked(125, 180, 460, -6)), (0.34f, Choked(118, 180, 700, 15)),
            (0.44f, Choked(128, 180, 900, -4)), (0.54f, Choked(122, 180, 1000, 15)),
            (0.66f, Choked(128, 180, 1080, -14).Turn("PullL", -70, 0, -14)), (0.86f, Choked(122, 180, 1080, -10).Turn("PullL", -60, 0, -8)),
            (1, BossPose.Rest.Turn("Spin", 0, 1080))))),
        // As long as the air lasts that he was brought, only his eyes are above the water.
        new("Dive", 15.4f, false, static t => BossPose.Between(t, (0, BossPose.Rest), (0.07f, Sunk(0)), (0.25f, Sunk(-40)),
            (0.45f, Sunk(30)), (0.65f, Sunk(-30)), (0.93f, Sunk(0)), (1, BossPose.Rest))),
    ];

    /// <summary>
    /// Water at 180 turns Rise right over, so that it fills the upper half of the window. Bowing
    /// also lowers Brace: 15 degrees take it down by 15 * 0.012 = 0.18, and a negative bow lifts
    /// it.
    /// </summary>
    private static BossPose Choked(float needle, float water, float spin, float bowed) => BossPose.Rest.Turn("Needle", 0, 0, needle)
        .Turn("Rise", 0, 0, water).Size("Stare", 1.45f).Turn("Spin", 0, spin).Turn("Brace", bowed).Move("Brace", 0, bowed * -0.012f, 0);

    /// <summary>
    /// His eyes rest at 2.41 + 0.84 = 3.25, so sinking by 2.75 leaves them at 0.5. The turn is on
    /// Dive, and so takes the whole of him round.
    /// </summary>
    private static BossPose Sunk(float turn) => BossPose.Rest.Move("Dive", 0, -2.75f, 0).Turn("Dive", 0, turn);

    private static BossPose Gasp(float t, BossPose pose)
    {
        foreach (var (i, gasp) in gasps.Index())
        {
            // Four gasps set out 0.1 apart from 0.16 on and take 0.34 each, so the last is gone at
            // 0.8. Outside its time a gasp isn't named, and rests within the helmet.
            var way = (t - 0.16f - i * 0.1f) / 0.34f;
            // Sides alternate and widen from gasp to gasp: -1, 1.4, -1.8, 2.2.
            if (way is > 0 and < 1)
                pose = Float(pose, gasp, way, (i % 2 * 2 - 1) * (1 + i * 0.4f));
        }
        return pose;
    }
}
