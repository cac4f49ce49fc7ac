/*
 * Defines a scene of a reader among falling books: poses, camera views, objects and mouth shapes,
 * each keyed by a rising time, and a painted backdrop. Ottie builds a new scene on every read and
 * only assembles data; the drawing sits in delegates. Its poses vary reader, Library paints the
 * backdrop, and the places in falling are paired with shapes from volumes, which call OpenBook or
 * Volume. The books reach their places at 1.06, just after hush overshoots to 1.15 at 1.04, so the
 * two sets of keys belong together.
 */
using System.Numerics;
using SkiaSharp;
using static System.FormattableString;

namespace Zorv.ContentBuilder;

public static partial class ExScenes
{
    /// <summary>A shelf comes down. She holds up her sign, and even the books in the air are quiet.</summary>
    private static ExScene Ottie => new()
    {
        Moves =
        [
            (0.62f, reader with { Spine = new(12, -8, 0), Head = new(16, -8, 2), HandR = new(0.14f, -0.16f, 0.12f) }),
            // Her shoulders jump before she turns.
            (0.84f, reader with
            {
                Hip = new(0, 0.02f, 0),
                Spine = new(-6, -6, 0),
                Head = new(-6, 10, 0),
                HandR = new(0.2f, -0.06f, 0.14f),
                Hair = -18,
            }),
            (1.1f, reader),
            (1.9f, reader with { Spine = new(6, 4, -3), Head = new(4, -3, -7) }),
        ],
        Views =
        [
            new(0.6f, new(0.3f, 1.0f, 2.0f), new(-0.04f, 0.82f, 0), -3),
            new(1.05f, new(0.1f, 0.98f, 2.1f), new(-0.06f, 0.86f, 0), -4),
            new(1.9f, new(-0.08f, 0.97f, 1.84f), new(-0.07f, 0.9f, 0), -1),
        ],
        Detail = 0.625f,
        Place = static canvas => Soft(canvas, () => Library(canvas), 1.8f),
        Things =
        [
            new()
            {
                Shape = static m => OpenBook(m.At(0, 0.01f, 0.03f).Tipped(38), C("D9607A"), 0.13f, 24),
                Hand = Hand.Left,
                Turns = [(0.62f, new(-10, -14, 0)), (1.1f, new(0, 10, 4)), (1.9f, new(0, 12, 3))],
            },
            new()
            {
                Shape = hush,
                Hand = Hand.Right,
                Sizes = [(0, 0), (0.9f, 0.05f), (1.04f, 1.15f), (1.14f, 0.96f), (1.22f, 1)],
            },
            .. falling.Select(static (end, i) => new Thing
            {
                Shape = volumes[i % volumes.Length],
                // They stop where they are when she asks for it.
                Way = [(0.6f, end + new Vector3(0, 0.75f, 0)), (1.06f, end), (1.9f, end - new Vector3(0, 0.012f, 0))],
                Turns = [(0.6f, new(i * 50 - 130, i * 70, i * 40 - 120)), (1.06f, new(i * 37 % 50 - 5, i * 67 % 80 - 40, i * 59 % 90 - 45)),
                    (1.9f, new(i * 37 % 50 - 3, i * 67 % 80 - 38, i * 59 % 90 - 43))],
            }),
            .. Enumerable.Range(0, 2).Select(static i => new Thing
            {
                Sprite = "Ring",
                Color = C("FFF1C8").Alpha(0.5),
                Way = [(0, new(0, 0.88f, -0.3f))],
                Sizes = [(0, 0), (1.04f + i * 0.14f, 0.3f), (1.5f + i * 0.2f, 3.6f)],
            }),
        ],
        Says = [(0.78f, "wide"), (1.04f, "o"), (1.5f, "")],
    };

    /// <summary>
    /// A with expression replaces a whole vector and does not add to it: the key at 0.62 takes its
    /// own Spine and Head but keeps these feet and HandL. A change here reaches every key that
    /// leaves the value alone.
    /// </summary>
    private static readonly Pose reader = new()
    {
        Spine = new(4, 4, -3),
        Head = new(4, -4, -5),
        FootR = new(0.01f, 0, 0.02f),
        FootL = new(-0.01f, 0, -0.02f),
        HandR = new(0.25f, -0.04f, 0.12f),
        // What she holds stands upright.
        Weapon = new(-90, 0, 0),
        HandL = new(-0.24f, -0.07f, 0.14f),
        Armed = 0,
    };

    /// <summary>
    /// Places where the books stop. Each starts 0.75 higher at 0.6, arrives at 1.06 and sinks only
    /// 0.012 more by 1.9. The index also picks shape and turn, so a new order changes which book
    /// hangs where.
    /// </summary>
    private static readonly Vector3[] falling =
    [
        new(0.74f, 1.26f, -0.3f), new(0.78f, 0.76f, -0.3f), new(-0.48f, 1.2f, -0.1f), new(-0.78f, 0.92f, -0.3f), new(1.05f, 1.02f, -0.7f),
        new(-1.05f, 1.3f, -0.7f), new(-0.62f, 0.58f, 0.1f), new(0.46f, 0.55f, 0.1f),
    ];

    /// <summary>
    /// Taken by index modulo the length: with eight places the last three use entries 0, 1 and 2
    /// again.
    /// </summary>
    private static readonly Action<Mason>[] volumes =
    [
        static m => OpenBook(m, C("F0A85A"), 0.13f, 48),
        static m => Volume(m, C("5F7FB8")),
        static m => OpenBook(m, C("7A5FA8"), 0.12f, 62),
        static m => Volume(m, C("E8735A")),
        static m => Volume(m, C("F2C85A")),
    ];

    /// <summary>What she says when it has to be quiet.</summary>
    private static readonly Action<Mason> hush = static m =>
    {
        // The hand points up; the bubble looks ahead, and its tail at her mouth.
        m = m.Tipped(90).Rolled(-24);
        m.Rod(new(0, -0.07f, 0), new(0, 0.26f, 0), 0.011f, C("C98F58"), 8);
        foreach (var (size, z, color) in new[] { (1.12f, 0f, "D9607A"), (1f, 0.008f, "FFF9EA") })
        {
            // The coloured pass is 12 percent larger and the pale one sits 0.008 nearer the front,
            // which leaves the first showing as a rim.
            Pebble(m, new(0, 0.33f, z), new(0.125f * size, 0.088f * size, 0.014f), C(color));
            m.Rod(new(-0.05f, 0.29f, z), new(-0.1f * size, 0.22f - (size - 1) * 0.1f, z), 0.034f * size, C(color), 8, 0.003f);
        }
        for (var i = -1; i < 2; i++)
            Pebble(m, new(i * 0.05f, 0.33f, 0.02f), new(0.017f, 0.017f, 0.008f), C("4A4470"));
    };

    /// <summary>A ball that turns with what it belongs to.</summary>
    private static void Pebble(Mason m, Vector3 middle, Vector3 half, SKColor color) => m.Solid.Grid(7, 16, true, (r, c) =>
    {
        // Row 0 gives up = -1 and row 7 gives up = 1, both with flat = 0, so the end rows shrink
        // to the poles. The factor half holds half sizes: 0.125 makes a width of 0.25.
        var (up, flat) = MathF.SinCos(r * MathF.PI / 7 - MathF.PI / 2);
        var (sin, cos) = MathF.SinCos(c * MathF.Tau / 16);
        return m.Place(middle + new Vector3(sin * flat, up, cos * flat) * half);
    }, (_, _) => color, static _ => default);

    /// <summary>It lies on its back and shows its pages; each half is lifted so many degrees.</summary>
    private static void OpenBook(Mason m, SKColor cover, float width, float lifted)
    {
        foreach (var side in new[] { -1, 1 })
        {
            // Each side gets half of lifted: 48 rolls them by 24 either way and leaves 132 degrees
            // between the pages.
            var half = m.Rolled(side * lifted / 2);
            half.Block(side * width / 2, -0.008f, 0, width, 0.008f, 0.19f, cover, cover, 0);
            half.Block(side * width * 0.47f, 0, 0, width * 0.9f, 0.018f, 0.176f, C("FFF6E2"), C("EAD9BC"), 0.004f);
            for (var i = 0; i < 5; i++)
                half.Block(side * width * 0.47f, 0.018f, i * 0.026f - 0.055f, width * 0.66f, 0.0015f, 0.006f, C("C9B496"), null, 0);
        }
    }

    private static void Volume(Mason m, SKColor cover)
    {
        // The covers run from -0.024 to -0.017 and from 0.017 to 0.024, the pages from -0.018 to
        // 0.018. They enter both covers by 0.001, so no gap shows.
        m.Block(0, -0.024f, 0, 0.13f, 0.007f, 0.18f, cover, cover, 0);
        m.Block(0, 0.017f, 0, 0.13f, 0.007f, 0.18f, cover, cover, 0);
        m.Block(-0.062f, -0.02f, 0, 0.008f, 0.04f, 0.18f, cover.Shade(), cover.Shade(), 0);
        m.Block(0, -0.018f, 0, 0.118f, 0.036f, 0.168f, C("FFF6E2"), C("F3E4C8"), 0);
    }

    private static void Library(SKCanvas canvas)
    {
        Sky(canvas, C("16424A"), C("205A60"), C("2F7472"));
        string[] spines = ["D9705A", "E9B45A", "F0DDB8", "5F8FA8", "8A6FA8", "3F9088", "C9546A"];
        for (var row = 0; row < 6; row++)
        {
            // Floors lie 96 apart and a board is 13 high, which leaves 83; the tallest book, 56 +
            // 4 * 6 = 80, just fits.
            var floor = 92 + row * 96;
            var x = 8f;
            for (var i = 0; x < Width; i++)
            {
                float width = 15 + (i * 7 + row * 5) % 4 * 5, height = 56 + (i * 11 + row * 3) % 5 * 6;
                // One has been missing for twelve years.
                if (row == 1 && x is > 676 and < 704)
                {
                    // Row 1 reaches x = 673, then 703, which falls in the window; the jump to 737
                    // leaves it, so there is one gap. Other widths or another start could step
                    // over the window.
                    x += 34;
                    continue;
                }
                // Steps of 5 pass through all seven colours before one returns, and i / 7 shifts
                // the order by one after each seven books.
                var spine = C(spines[(i * 5 + row * 2 + i / 7) % 7]).Mix(C("1F5058"), 0.48);
                canvas.Fill(Invariant($"R{x} {floor - height} {width - 2} {height} 2"), spine);
                canvas.Fill(Invariant($"R{x + 3} {floor - height + 10} {width - 8} 5 1"), C("F4E3B8").Alpha(0.5));
                x += width;
            }
            canvas.Fill(Invariant($"R0 {floor} 1024 13 0"), C("8A5A3C"));
        }
        foreach (var x in new[] { 0, 250, 500, 750, 1000 })
            canvas.Fill(Invariant($"R{x} 0 22 576 0"), C("74482F"));
        canvas.Stroke("M300 576 L226 0 M372 576 L298 0", C("C98F58"), 12);
        // The rails lean 74 over 576, about 8.5 for each 66 down, which the 9 per rung follows.
        for (var i = 0; i < 9; i++)
            canvas.Stroke(Invariant($"M{232 + i * 9} {36 + i * 66} L{302 + i * 9} {36 + i * 66}"), C("C98F58"), 9);
        // A reading lamp with a green shade on either side.
        Glow(canvas, 512, 250, 420, C("FFD890"), 0.36);
        foreach (var x in new[] { 236, 792 })
        {
            Glow(canvas, x, 190, 190, C("FFE2A0"), 0.85);
            canvas.Stroke(Invariant($"M{x} 0 L{x} 136"), C("C9A24E"), 6);
            canvas.Fill(Invariant($"O{x} 178 34 16"), C("FFF6D8"));
            // The shade goes on last and hides the upper part of the lamp, leaving what lies below
            // 180 to shine.
            canvas.Shape(Invariant($"M{x - 66} 180 C{x - 60} 124 {x + 60} 124 {x + 66} 180Z"), C("3FA07A"), 4, 8);
        }
    }
}
