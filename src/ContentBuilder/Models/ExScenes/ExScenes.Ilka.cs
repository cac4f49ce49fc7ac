/*
 * Builds the fishing scene: a long wait in fourthHour, then the haul in haulingIn, with the fish,
 * a splash and drops bursting out from 0.94 on. The rod's curve is defined once, in RodAt; the
 * rod's shape samples it, and RodTip adds its end to the hand's place in haulingIn to find where
 * the fish must hang. Whopper is modelled downwards from its own origin, the upper end of the
 * line, so its Turns swing it about the rod's tip. Pose, rodUp and RodAt may change, and the fish
 * follows.
 */
using System.Numerics;
using SkiaSharp;
using Zorv.Engine;
using static System.FormattableString;

namespace Zorv.ContentBuilder;

public static partial class ExScenes
{
    /// <summary>Four hours without a word, and then the one that she has always told of: it has grown again.</summary>
    private static ExScene Ilka => new()
    {
        Moves =
        [
            (0.6f, fourthHour),
            (0.88f, fourthHour),
            (1.12f, haulingIn with { Hip = new(0.02f, 0.02f, -0.02f), Hair = -14 }),
            (1.24f, haulingIn),
            (1.9f, haulingIn),
        ],
        Views =
        [
            new(0.6f, new(0.45f, 0.7f, 2.0f), new(-0.06f, 0.76f, 0), 3),
            new(0.88f, new(0.4f, 0.7f, 1.95f), new(-0.06f, 0.76f, 0), 3),
            new(1.14f, new(0.1f, 0.52f, 2.35f), new(-0.24f, 0.9f, 0), -6),
            new(1.9f, new(-0.05f, 0.56f, 2.2f), new(-0.24f, 0.91f, 0), -4),
        ],
        Detail = 0.75f,
        Place = static canvas =>
        {
            Sky(canvas, C("3F8F8A"), C("8CC9B0"), C("E9F2CC"));
            Glow(canvas, 330, 236, 380, C("FFFBE0"), 1);
            canvas.Fill("O330 236 60 60", C("FFFEF2"));
            canvas.Fill("M0 330 C120 262 210 272 300 330Z M560 330 C640 236 760 232 870 290 C930 270 980 280 1024 300 L1024 330Z",
                C("8FBFAE"));
            canvas.Fill("M700 336 C760 280 900 274 1024 322 L1024 344 L700 344Z M0 340 C60 300 150 306 220 340Z", C("5F9C90"));
            for (var i = 0; i < 9; i++)
            {
                // Multiplication and remainder go from left to right, so the heights run 34, 43,
                // 52, 61 and begin again. For i 3 the tree is 61 tall on a foot at about 307, on a
                // bank that follows the sine.
                float x = 742 + i * 33, tall = 34 + i * 5 % 4 * 9, foot = 322 - 16 * MathF.Sin(i * 0.4f);
                // Invariant keeps the decimal point in the path whatever the machine's culture; a
                // decimal comma would spoil the numbers. The base goes 8 below the foot, so the
                // trees sink into the hill.
                canvas.Fill(Invariant($"M{x} {foot - tall} L{x + 12} {foot + 8} L{x - 12} {foot + 8}Z"), C("47837C"));
            }
            using (var water = Shapes.Path("M0 336 L1024 336 L1024 576 L0 576Z"))
                canvas.Fill(water, Shapes.Gradient(new(0, 336), new(0, 576), C("BFE0C4"), C("4F9C96"), C("2A6A70")));
            for (var i = 0; i < 26; i++)
            {
                // The glints lie about x 330, straight below the sun, and scatter wider towards
                // the viewer. For i 1 the half width is 14 + 37 + 1.5 = 52.5 and the middle 330 +
                // 3 * 1.06, about 333.
                float y = 346 + i * 8, half = 14 + i * 37 % 50 + i * 1.5f, x = 330 + (i * 53 % 100 - 50) * (1 + i * 0.06f);
                canvas.Fill(Invariant($"M{x - half} {y} L{x} {y - 3} L{x + half} {y} L{x} {y + 3}Z"), C("FFFEF2").Alpha(0.8 - i * 0.02));
            }
            // The fog is clear at its upper and lower edge and thickest between them, so it
            // softens the waterline at 336 without showing an edge of its own.
            using (var fog = Shapes.Path("M0 290 L1024 290 L1024 390 L0 390Z"))
                canvas.Fill(fog, Shapes.Gradient(new(0, 290), new(0, 390), C("F4F8E0").Alpha(0), C("F4F8E0").Alpha(0.6),
                    C("F4F8E0").Alpha(0)));
            // Even reeds step in from the left edge as far as x 269, odd ones from the right as
            // far as 786, which keeps the sun and its glints in view.
            for (var i = 0; i < 34; i++)
            {
                // Reeds on both sides leave the water free.
                float x = i % 2 == 0 ? i * 8.6f - 6 : 1030 - i * 7.4f, top = 250 + i * 41 % 130 + i * 2.2f, lean = i * 17 % 40 - 20;
                // The stalk starts at 580, just below the picture, so its foot is not seen. The
                // lean, from -20 to 19, moves only the tip, since the control point stays above
                // the foot.
                canvas.Stroke(Invariant($"M{x} 580 Q{x} {top + 120} {x + lean} {top}"), i % 3 == 0 ? C("2F6B5C") : C("437F62"), 6);
                if (i % 3 == 1)
                    canvas.Stroke(Invariant($"M{x + lean} {top} l{-lean * 0.1f} 44"), C("8A5A3C"), 13);
            }
        },
        Things =
        [
            new()
            {
                Shape = static m =>
                {
                    m.Rod(new(0, -0.13f, 0), new(0, 0.07f, 0), 0.016f, C("D9A066"), 8);
                    m.Rod(new(0, 0.07f, 0.01f), new(0, 0.07f, 0.055f), 0.036f, C("E0B040"), 14);
                    m.Rod(new(0, 0.07f, 0.05f), new(0, 0.07f, 0.062f), 0.02f, C("8A5A3C"), 10);
                    // Thirteen points make twelve pieces, with shares from 0 to 1. RodAt(0) lies
                    // at height 0.06, inside the grip that ends at 0.07, so the two join.
                    m.Bent([.. Enumerable.Range(0, 13).Select(static i => RodAt(i / 12f))], 0.008f, C("6B4430"), 6);
                },
                Hand = Hand.Left,
                Turns = [(0.6f, new(0, 0, 46)), (0.88f, new(0, 0, 46)), (1.0f, new(0, 0, 60)), (1.14f, rodUp), (1.9f, rodUp)],
            },
            new()
            {
                Shape = Whopper,
                Way = [(0, new(-0.9f, -0.6f, -0.3f)), (0.94f, new(-0.9f, -0.6f, -0.3f)), (1.14f, RodTip()), (1.9f, RodTip())],
                Turns = [(0.94f, new(0, 0, 30)), (1.18f, new(0, -14, -16)), (1.5f, new(0, 6, -6)), (1.9f, new(0, -8, -12))],
                Sizes = [(0, 1.15f)],
            },
            new()
            {
                Shape = static m =>
                {
                    for (var i = 0; i < 14; i++)
                    {
                        var (sin, cos) = MathF.SinCos(i * MathF.Tau / 14);
                        // The heights repeat as 0.16, 0.22, 0.28 and 0.34. The next line pushes
                        // taller jets further out to the sides, from 0.32 to 0.41, so that the
                        // crown opens upwards.
                        var tall = 0.16f + i * 5 % 4 * 0.06f;
                        Vector3 top = new(sin * (0.24f + tall * 0.5f), tall, cos * 0.16f);
                        m.Rod(new(sin * 0.2f, -0.3f, cos * 0.1f), top, 0.07f, C("DDF5EC"), 8, 0.016f);
                        // The ball is wider than the jet's end, 0.026 against 0.016, and so rounds
                        // it off as a drop.
                        m.Ball(top.X, top.Y + 0.01f, top.Z, 0.026f, 0.03f, 0.026f, C("F2FCF6"), 8, 6);
                    }
                },
                Way = [(0.98f, new(-0.86f, -0.3f, -0.3f)), (1.16f, new(-0.86f, 0.2f, -0.3f)), (1.5f, new(-0.86f, -0.1f, -0.3f)),
                    (1.9f, new(-0.86f, -0.6f, -0.3f))],
                Sizes = [(0, 0), (0.98f, 0.3f), (1.18f, 1.1f), (1.9f, 1.3f)],
            },
            .. Enumerable.Range(0, 18).Select(static i =>
            {
                // Steps of 2.4 radians, about 137.5 degrees, scatter the drops around the circle
                // without visible rows and without a random source.
                var (sin, cos) = MathF.SinCos(i * 2.4f);
                Vector3 foot = new(-0.78f + 0.2f * cos, 0.1f, -0.1f);
                // The drops leave a foot only 0.2 to either side and spread to 0.55, between
                // heights 0.25 and 1.15. After 1.22 they drift 0.06 further out at most and sink
                // by 0.16.
                Vector3 top = new(-0.72f + 0.55f * cos, 0.7f + 0.45f * sin, -0.1f + 0.1f * sin);
                return new Thing
                {
                    Shape = droplet,
                    Way = [(0.98f, foot), (1.22f, top), (1.9f, top - new Vector3(-0.06f * cos, 0.16f, 0))],
                    Sizes = [(0, 0), (0.98f, 0), (1.08f, 0.7f + i % 3 * 0.4f), (1.9f, 0.5f + i % 3 * 0.3f)],
                };
            }),
        ],
        Says = [(0.6f, ""), (1.0f, "wide"), (1.34f, "open")],
    };

    private static readonly Pose fourthHour = poised with
    {
        Hip = new(0, -0.14f, 0),
        Spine = new(14, -4, 0),
        Head = new(6, -12, 0),
        HandL = new(-0.16f, -0.14f, 0.18f),
    };

    /// <summary>
    /// RodTip measures the hand in this pose, and she keeps it from 1.24 to the end. If the last
    /// two Moves should use another pose, RodTip must use it too, or the fish hangs beside the rod.
    /// </summary>
    private static readonly Pose haulingIn = poised with
    {
        Hip = new(0.03f, -0.03f, -0.02f),
        Spine = new(-7, -12, -7),
        Head = new(-2, 4, 7),
        HandL = new(-0.28f, 0.06f, 0.14f),
    };

    /// <summary>The rod, bent by what it holds, from her hand to its tip.</summary>
    private static Vector3 RodAt(float share) =>
        new(-0.34f * share * share * share, 0.06f + 0.6f * share - 0.1f * share * share, -0.2f * share);

    /// <summary>Where the rod ends while she holds it up.</summary>
    private static Vector3 RodTip()
    {
        // The matrix takes points from the hand's own space into the scene, for the pose
        // haulingIn.
        var hand = Poses.Skin(haulingIn, 0)[Rig.Find("Bip001 L Hand")];
        // The hand's matrix places only the weapon point. The rod's end, (-0.34, 0.56, -0.2), is
        // turned by rodUp alone and then added, without the hand's own rotation.
        return Vector3.Transform(Rig.At("Bip001_Weapon_L"), hand) + Vector3.Transform(RodAt(1), Angles.FromEuler(rodUp));
    }

    /// <summary>
    /// The rod's last two Turns and RodTip share this value, so the drawn rod and the reckoned tip
    /// agree from 1.14 on.
    /// </summary>
    private static readonly Vector3 rodUp = new(0, 0, 4);

    private static readonly Action<Mason> droplet = static m => m.Ball(0, 0, 0, 0.015f, 0.021f, 0.015f, C("E6FAF4"), 8, 6);

    /// <summary>It hangs from the line's upper end, bent with anger.</summary>
    private static void Whopper(Mason m)
    {
        SKColor back = C("3F7F86"), belly = C("F2EBD2"), fin = C("E0A040");
        // The line begins at the origin, the point that Way puts at the rod's tip, and ends at the
        // first ring of the body.
        m.Rod(default, new(-0.02f, -0.22f, 0), 0.004f, SKColors.White, 5);
        // Middle and radius of the body from mouth to tail. Both tubes are built from these rows,
        // so a row added here lengthens back and belly together.
        ReadOnlySpan<(float X, float Y, float Radius)> spine =
            [(-0.02f, -0.2f, 0.06f), (-0.03f, -0.28f, 0.12f), (-0.07f, -0.4f, 0.165f), (-0.1f, -0.56f, 0.18f), (-0.11f, -0.72f, 0.16f),
                (-0.08f, -0.88f, 0.115f), (-0.01f, -1.02f, 0.065f), (0.07f, -1.12f, 0.04f)];
        Ring[] upper = new Ring[spine.Length], lower = new Ring[spine.Length];
        for (var i = 0; i < spine.Length; i++)
        {
            var (x, y, radius) = spine[i];
            upper[i] = new(m.Place(x, y, 0), radius, radius * 0.62f);
            // The belly is a slimmer tube shifted to one side, so that it shows past the back only
            // there. At radius 0.18 it reaches x 0.087 where the back ends at 0.08; on the other
            // side it stays hidden inside.
            lower[i] = new(m.Place(x + radius * 0.24f, y, 0), radius * 0.8f, radius * 0.64f);
        }
        m.Solid.Tube(upper, 16, back, static _ => default);
        m.Solid.Tube(lower, 16, belly, static _ => default);
        // The tail starts from a root within the end of the body, so its rays seem to grow out of
        // it. Five rim points give five rays and four skins.
        Fin(m, fin, new(0.07f, -1.08f, 0), [new(-0.1f, -1.36f, 0),
            new(0.04f, -1.3f, 0), new(0.16f, -1.2f, 0), new(0.3f, -1.24f, 0), new(0.4f, -1.14f, 0)]);
        Fin(m, fin, new(-0.2f, -0.62f, 0), [new(-0.2f, -0.34f, 0), new(-0.36f, -0.4f, 0), new(-0.4f, -0.54f, 0), new(-0.38f, -0.7f, 0),
            new(-0.33f, -0.82f, 0), new(-0.2f, -0.82f, 0)]);
        // This one stands off the side, with z from 0.115 to 0.2, where the two fins above lie
        // flat at z 0.
        Fin(m, fin, new(0.0f, -0.46f, 0.115f), [new(0.02f, -0.72f, 0.2f),
            new(0.1f, -0.7f, 0.2f), new(0.16f, -0.62f, 0.19f), new(0.16f, -0.54f, 0.18f)]);
        // Spots, and the gill.
        for (var i = 0; i < 7; i++)
            m.Ball(-0.15f - i % 2 * 0.06f, -0.44f - i * 0.065f, 0.088f - i % 2 * 0.022f, 0.022f, 0.022f, 0.02f, C("8FD0C0"), 8, 5);
        m.Bent([new(0.05f, -0.35f, 0.07f), new(0.0f, -0.37f, 0.1f), new(-0.07f, -0.38f, 0.108f), new(-0.13f, -0.36f, 0.09f)],
            0.008f, C("2C5F68"), 6);
        m.Bent([new(0.02f, -0.2f, 0.03f), new(0.0f, -0.235f, 0.055f), new(-0.04f, -0.25f, 0.06f)], 0.008f, C("C9604E"), 6);
        m.Ball(-0.06f, -0.3f, 0.075f, 0.034f, 0.034f, 0.02f, SKColors.White, 12, 6);
        // The pupil reaches z 0.102 and the white only 0.095, so it shows in front.
        m.Ball(-0.055f, -0.295f, 0.09f, 0.018f, 0.018f, 0.012f, C("2A2440"), 10, 5);
    }

    /// <summary>A fin: rays from one point, and skin between them.</summary>
    private static void Fin(Mason m, SKColor color, Vector3 root, ReadOnlySpan<Vector3> rim)
    {
        for (var i = 0; i < rim.Length; i++)
        {
            // The first rim point has no neighbour before it, so skin starts with the second. Slab
            // takes four corners; giving the last one twice makes a triangle. An empty rim draws
            // nothing.
            if (i > 0)
                m.Slab(color, root, rim[i - 1], rim[i], rim[i]);
            m.Rod(root, rim[i], 0.008f, color.Shade(), 5, 0.004f);
        }
    }
}
