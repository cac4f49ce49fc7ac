/*
 * Builds an animated scene in which the figure rises from a deep bow and throws a vending machine
 * across to the other side, with drink cans flying out of it. Danbi makes a new ExScene at each
 * read, while its poses are static fields derived from barehanded. The machine and the cans follow
 * keys of their own that must stay in step with the poses: the cans come loose at 1.06, just
 * before the machine is at its highest. Place paints the backdrop itself, from the mountain
 * forward to the name tablets.
 */
using System.Numerics;
using SkiaSharp;
using static System.FormattableString;

namespace Zorv.ContentBuilder;

public static partial class ExScenes
{
    /// <summary>The deepest bow, and then over her shoulder with it. What stands taller than a door flies best.</summary>
    private static ExScene Danbi => new()
    {
        Moves =
        [
            (0.6f, deepestBow),
            (0.74f, deepestBow),
            (0.92f, barehanded with
            {
                Hip = new(0, -0.13f, 0),
                Spine = new(22, 34, 0),
                Head = new(-8, -22, 0),
                HandR = new(0.2f, 0.06f, 0.1f),
                HandL = new(0.04f, -0.1f, 0.2f),
            }),
            (1.14f, throwing with { Hip = new(0, -0.05f, 0), Spine = new(12, -26, 6), Hair = -16 }),
            (1.3f, throwing),
            (1.9f, throwing with { Spine = new(1, -16, 5), HandL = new(-0.31f, 0.06f, 0.11f) }),
        ],
        Views =
        [
            new(0.6f, new(0.2f, 0.62f, 2.3f), new(0.12f, 0.72f, 0), 5),
            new(0.9f, new(0.15f, 0.55f, 2.3f), new(0.1f, 0.78f, 0), 3),
            new(1.16f, new(0.05f, 0.5f, 2.3f), new(-0.14f, 0.88f, 0), -6),
            new(1.9f, new(-0.08f, 0.54f, 2.1f), new(-0.15f, 0.89f, 0), -4),
        ],
        Detail = 0.75f,
        Place = static canvas =>
        {
            Sky(canvas, C("7FC4E6"), C("BFE3F0"), C("EEF6EC"));
            // A garden between open paper doors, and the mountain from which the ash comes.
            canvas.Fill("M290 330 L438 176 C460 190 486 190 508 174 L700 340Z", C("8FA9C4"));
            canvas.Fill("M438 176 C460 190 486 190 508 174 L548 212 L520 204 L498 224 L470 206 L446 220 L410 206Z", C("F4F7F8"));
            canvas.Fill("O500 138 34 20 O540 116 44 26 O592 96 34 20", C("FBFDFB"));
            canvas.Fill("M230 330 C330 282 420 322 512 306 C620 286 700 300 800 326 L800 400 L230 400Z", C("7DB58A"));
            canvas.Fill("O420 352 52 26 O560 350 60 30 O780 346 50 40", C("5F9E78"));
            // A stone lantern, a bent pine, and raked gravel.
            canvas.Fill("M230 372 C400 352 640 356 800 368 L800 396 L230 396Z", C("EDE6D0"));
            canvas.Stroke("M230 380 C400 362 640 366 800 377 M230 389 C400 373 640 376 800 386", C("CFC6AC"), 2.5f);
            canvas.Fill("R322 336 28 46 3 R308 374 56 14 4 R312 300 48 32 4", C("8E95A0"));
            canvas.Fill("M294 304 L336 272 L378 304Z R330 262 12 14 5", C("757D8A"));
            canvas.Fill("R326 308 20 18 2", C("FFE9A0"));
            canvas.Stroke("M690 386 C676 340 712 312 690 262 M700 318 C730 300 744 296 764 292 M698 290 C670 276 656 270 640 268",
                C("7A5340"), 11);
            canvas.Fill("O690 246 58 22 O752 282 48 18 O634 262 42 16", C("3F8468"));
            canvas.Fill("O682 240 44 13 O746 277 36 11 O629 257 31 10", C("5FA57C"));
            canvas.Fill("M0 392 L1024 392 L1024 576 L0 576Z", C("D9CF94"));
            canvas.Fill("M290 412 L734 412 L860 576 L120 576Z", C("EBE3AE"));
            canvas.Fill("M0 392 L1024 392 L1024 412 L0 412Z", C("A9794E"));
            // The seams of the floor fan out towards the viewer: each is 118 from the next at the
            // far edge and 216 at the near one.
            for (var i = -5; i <= 5; i++)
                canvas.Stroke(Invariant($"M{512 + i * 118} 412 L{512 + i * 216} 576"), C("5E8C6A"), 9);
            canvas.Stroke("M0 476 L1024 476", C("5E8C6A"), 8);
            foreach (var side in new[] { 1, -1 })
            {
                canvas.Save();
                canvas.Translate(512, 0);
                // One door is described to the right of the middle and mirrored for side = -1. The
                // posts begin at 222 from the middle, so the opening runs from 290 to 734, the
                // same as the far edge of the lighter floor.
                canvas.Scale(side, 1);
                canvas.Fill("M236 124 L540 124 L540 396 L236 396Z", C("FFF9E8"));
                canvas.Fill("M236 330 L540 330 L540 396 L236 396Z", C("C08C5A"));
                canvas.Stroke("M236 124 L236 396 M312 124 L312 330 M388 124 L388 396 M464 124 L464 330 M236 192 L540 192 M236 261 L540 261 "
                    + "M236 330 L540 330", C("9A6A42"), 6);
                canvas.Fill("R222 110 20 290 2", C("7F5236"));
                canvas.Restore();
            }
            canvas.Fill("M0 0 L1024 0 L1024 106 L0 106Z", C("F3E6C8"));
            canvas.Fill("M0 104 L1024 104 L1024 126 L0 126Z", C("7F5236"));
            // The members' names, each on a tablet of its own; the last one hangs lowest.
            for (var i = 0; i < 17; i++)
            {
                // Only i = 12, at x = 704, hangs lower. Its foot reaches 66 + 48 = 114 and so
                // overlaps the beam that starts at 104, which is why the tablets are drawn after
                // the beam.
                float x = 80 + i * 52, y = i == 12 ? 66 : 52;
                canvas.Fill(Invariant($"R{x} {y} 34 48 3"), C("D8A86C"));
                canvas.Stroke(Invariant($"M{x + 17} {y + 10} l0 26"), C("5A3E30"), 6);
            }
        },
        Things =
        [
            new()
            {
                // The way and the turns have to be read together: the machine keeps its place
                // until 0.84 and only tips by 5 degrees, then crosses from X 0.62 to -0.74,
                // highest at 1.08 when it lies on its side at 96 degrees. It ends nearly upside
                // down at 166.
                Shape = VendingMachine,
                Way = [(0.6f, new(0.62f, 0.66f, -0.62f)), (0.84f, new(0.62f, 0.66f, -0.62f)), (0.98f, new(0.42f, 1.16f, -0.62f)),
                    (1.08f, new(-0.12f, 1.5f, -0.66f)), (1.18f, new(-0.64f, 1.12f, -0.6f)), (1.9f, new(-0.74f, 1.0f, -0.56f))],
                Turns = [(0.6f, new(0, 8, 0)), (0.84f, new(0, 8, -5)), (0.98f, new(0, 4, 34)), (1.08f, new(0, 0, 96)),
                    (1.18f, new(-8, -10, 146)), (1.9f, new(-12, -16, 166))],
            },
            .. flyingCans.Select(static (end, i) => new Thing
            {
                Shape = i % 2 == 0 ? blueCan : yellowCan,
                Way = [(1.06f, new(-0.2f, 1.3f, -0.4f)), (1.24f, end), (1.9f, end + new Vector3(end.X * 0.12f, -0.1f, 0.03f))],
                Turns = [(1.06f, default), (1.24f, new(40 + i * 30, 0, i * 70 - 60)), (1.9f, new(90 + i * 20, 40, i * 70 + 30))],
                Sizes = [(0, 0), (1.07f, 0), (1.16f, 1)],
            }),
        ],
        Says = [(0.84f, "wide"), (1.6f, "open")],
    };

    /// <summary>
    /// This has to stay above deepestBow and throwing. Static field initialisers run in the order
    /// of the text, so the two would otherwise copy from a value that is not set yet. It does not
    /// build on poised, so whatever is not listed keeps the defaults of Pose.
    /// </summary>
    private static readonly Pose barehanded = new() { Armed = 0, FootR = new(0.06f, 0, 0.04f), FootL = new(-0.06f, 0, -0.04f) };

    private static readonly Pose deepestBow = barehanded with
    {
        Hip = new(0, -0.01f, -0.1f),
        Spine = new(52, 0, 0),
        Head = new(16, 0, 0),
        HandR = new(0.12f, -0.16f, -0.06f),
        HandL = new(-0.12f, -0.16f, -0.06f),
        Hair = 10,
    };

    private static readonly Pose throwing = barehanded with
    {
        Hip = new(0.02f, -0.04f, 0),
        Spine = new(2, -14, 5),
        Head = new(-5, 4, 4),
        HandR = new(-0.02f, -0.09f, 0.24f),
        HandL = new(-0.31f, 0.04f, 0.11f),
        Hair = -6,
    };

    /// <summary>
    /// Where each can is at 1.24. From there to 1.9 it drifts outwards by 12 percent of its X and
    /// sinks by 0.1, so the one at -1.02 ends at about -1.14. An entry added here adds a can, blue
    /// at even places and yellow at odd ones.
    /// </summary>
    private static readonly Vector3[] flyingCans =
        [new(0.22f, 1.5f, -0.4f), new(-1.02f, 1.42f, -0.4f), new(0.46f, 1.3f, -0.4f), new(-0.42f, 0.6f, -0.3f), new(0.72f, 0.94f, -0.4f)];

    /// <summary>
    /// Palette.Sun is read inside the lambda, so only when a can is built and not while the static
    /// fields are being set up.
    /// </summary>
    private static readonly Action<Mason> blueCan = static m => DrinkCan(m, C("3F8FC9")), yellowCan = static m => DrinkCan(m, Palette.Sun);

    private static void DrinkCan(Mason m, SKColor color)
    {
        m.Rod(new(0, -0.06f, 0), new(0, 0.06f, 0), 0.038f, color, 12);
        // The band is 0.0015 wider than the can. With equal radii the two surfaces would coincide
        // and the band would not show cleanly.
        m.Rod(new(0, -0.012f, 0), new(0, 0.022f, 0), 0.0395f, SKColors.White, 12);
        m.Rod(new(0, 0.06f, 0), new(0, 0.07f, 0), 0.036f, C("D5DCE6"), 12, 0.03f);
    }

    /// <summary>It stands as high as a door, and always bows back.</summary>
    private static void VendingMachine(Mason m)
    {
        SKColor red = C("E4574C"), dark = C("A93A3E");
        // The body reaches from -0.6 to 0.6, so the origin lies at its middle and the machine
        // tumbles about that point, not about its foot.
        m.Block(0, -0.6f, 0, 0.66f, 1.2f, 0.44f, red, red, 0.03f);
        m.Block(0, -0.61f, 0, 0.6f, 0.05f, 0.4f, C("4A3A4C"), C("4A3A4C"), 0.01f);
        m.Block(0, -0.04f, 0.215f, 0.56f, 0.56f, 0.03f, C("FFF6DA"), C("FFF6DA"), 0.01f);
        SKColor[] colors = [C("3F8FC9"), Palette.Sun, C("5FA86A"), SKColors.White, C("E58A3C")];
        for (var row = 0; row < 3; row++)
        {
            m.Block(0, -0.015f + row * 0.18f, 0.24f, 0.54f, 0.02f, 0.03f, dark, dark, 0.002f);
            // The colours move on by two from row to row, so that no can stands above one of its
            // own colour: the first column gets colours 0, 2 and 4. The loop for the buttons uses
            // the same spacing of 0.105, which keeps each button under its column.
            for (var i = 0; i < 5; i++)
                m.Rod(new(-0.21f + i * 0.105f, 0.01f + row * 0.18f, 0.24f), new(-0.21f + i * 0.105f, 0.115f + row * 0.18f, 0.24f), 0.034f,
                    colors[(i + row * 2) % 5], 10);
        }
        for (var i = 0; i < 5; i++)
            m.Block(-0.21f + i * 0.105f, -0.1f, 0.225f, 0.055f, 0.03f, 0.02f, C("BFE3F0"), C("BFE3F0"), 0.004f);
        m.Block(-0.19f, -0.3f, 0.225f, 0.1f, 0.14f, 0.02f, C("D5DCE6"), C("D5DCE6"), 0.004f);
        m.Block(0.06f, -0.48f, 0.225f, 0.34f, 0.15f, 0.02f, C("4A3A4C"), C("4A3A4C"), 0.004f);
    }
}
