/*
 * Stages a bicycle ride from the short table `rides`, where each row holds a second, the bicycle's
 * position and turn, and the rider's upper body. `Tomo` turns that table into tracks for the
 * rider, frame, wheels, buns, streaks and rings, so an edit to a row moves them together.
 * `Ride.On` carries points from bicycle space into the scene, and `Ride.Pose` uses it to keep
 * hips, feet and left hand on the machine. `Bicycle`, `wheel` and `bun` build the solids around
 * their own origins, while `Pass` paints the backdrop in flat canvas coordinates.
 */
using System.Numerics;
using SkiaSharp;
using Zorv.Engine;
using static System.FormattableString;

namespace Zorv.ContentBuilder;

public static partial class ExScenes
{
    /// <summary>Downhill, and the hill ends sooner than the map said: feet off the pedals, and the bell rings on its own.</summary>
    private static ExScene Tomo => new()
    {
        Moves = [.. rides.Select(static ride => (ride.Second, ride.Pose))],
        Views =
        [
            new(0.6f, new(-0.5f, 0.55f, 2.2f), new(-0.08f, 0.74f, 0), 9),
            new(0.9f, new(-0.3f, 0.4f, 2.3f), new(-0.08f, 0.74f, 0), 9),
            new(1.15f, new(0.1f, 0.42f, 2.28f), new(-0.03f, 0.96f, 0), -6),
            new(1.9f, new(0.16f, 0.52f, 1.98f), new(0, 1.0f, 0), -8),
        ],
        Detail = 0.625f,
        Place = Pass,
        Things =
        [
            new()
            {
                // The frame is built without wheels, because they need a track of their own to
                // spin. Way and Turns both come from `rides`, so the two tracks share the same
                // seconds.
                Shape = Bicycle,
                Way = [.. rides.Select(static ride => (ride.Second, ride.At))],
                Turns = [.. rides.Select(static ride => (ride.Second, ride.Turn))],
            },
            .. new[] { -1, 1 }.Select(static end => new Thing
            {
                Shape = wheel,
                Way = [.. rides.Select(ride => (ride.Second, ride.On(new(0, 0.19f, end * 0.31f))))],
                Turns = [.. rides.Select(static ride => (ride.Second, ride.Turn + new Vector3(ride.Second * 900, 0, 0)))],
            }),
            .. Enumerable.Range(0, 3).Select(static i => new Thing
            {
                Shape = bun,
                Way = [(0.9f, rides[1].On(new(0, 0.58f, 0.32f))), (1.2f, new(-0.5f - i * 0.1f, 1.0f + i % 2 * 0.2f, 0.1f - i * 0.14f)),
                    (1.9f, new(-0.5f - i * 0.14f, 1.08f + i % 2 * 0.22f, 0.1f - i * 0.14f))],
                Turns = [(0.9f, default), (1.9f, new(16, i * 14 - 20, i * 50 - 60))],
                Sizes = [(0, 0), (0.9f, 0), (0.96f, 1.15f)],
            }),
            .. Enumerable.Range(0, 8).Select(static i =>
            {
                // What she leaves behind is air.
                Vector3 from = new((i % 3 - 1) * 0.3f, 0.2f + i * 0.14f, -0.7f - i * 5 % 4 * 0.16f);
                // Each streak slides 1.3 backwards in bicycle space, from z + 0.6 to z - 0.7. For
                // i = 5, `from` is (0.3, 0.9, -0.86), so z runs from -0.26 to -1.56. The size keys
                // hold it at zero until second 1.0, when the slide begins.
                return new Thing
                {
                    Sprite = "Streak",
                    Color = SKColors.White.Alpha(0.85),
                    Way = [(1.0f, rides[2].On(from + new Vector3(0, 0, 0.6f))), (1.9f, rides[3].On(from + new Vector3(0, 0, -0.7f)))],
                    Turns = [(0, new(0, 180, 62))],
                    Sizes = [(0, 0), (1.0f, 0), (1.15f, 0.5f + i * 3 % 4 * 0.12f)],
                };
            }),
            .. Enumerable.Range(0, 4).Select(static i => new Thing
            {
                Sprite = "Ring",
                Color = C("FFE27A").Alpha(0.8),
                Way = [(0, rides[^1].On(new(-0.075f, 0.72f, 0.2f)))],
                Sizes = [(0, 0), (1.0f + i * 0.18f, 0), (1.24f + i * 0.18f, 0.2f), (1.26f + i * 0.18f, 0)],
            }),
        ],
        Says = [(0.9f, "wide"), (1.7f, "open")],
    };

    /// <summary>Where her bicycle is at a moment, how it is turned, and how she sits on it.</summary>
    private readonly record struct Ride(float Second, Vector3 At, Vector3 Turn, Pose Upper, Vector3 FootR, Vector3 FootL, float Seat = 0)
    {
        /// <summary>
        /// Turns the point about the bicycle's origin first and adds the position after; the other
        /// way round, the position itself would be swung about as well.
        /// </summary>
        public Vector3 On(Vector3 place) => At + Vector3.Transform(place, Angles.FromEuler(Turn));

        /// <summary>Her left hand keeps the handlebar, whatever the rest of her does.</summary>
        public Pose Pose
        {
            // Works in two passes, since the hand can't be placed until the hips, their turn and
            // the spine have settled where the chest is. It's computed afresh on each read.
            get
            {
                // Hip and feet are stored as offsets from the bones' resting places, hence the
                // subtraction of `Rig.At`. Seat lifts the hips off the saddle: 0.05 in the third
                // ride puts them at 0.55 instead of 0.5. Values for these fields in `Upper` are
                // overwritten.
                var pose = Upper with
                {
                    Hip = On(new(0, 0.5f + Seat, -0.13f)) - Rig.At("Bip001"),
                    HipTurn = Turn,
                    FootR = On(FootR) - Rig.At("Bip001 R Foot"),
                    FootL = On(FootL) - Rig.At("Bip001 L Foot"),
                };
                const string chest = "Bip001 Spine1";
                // Takes a point 0.15 above the resting chest bone and carries it through that
                // bone's matrix in the first-pass pose, which gives the spot the hand is measured
                // from.
                var middle = Vector3.Transform(Rig.At(chest) + new Vector3(0, 0.15f, 0), Poses.Skin(pose, 0)[Rig.Find(chest)]);
                // Undoes the heading only; pitch and roll stay in. At a heading of -58 this turns
                // vectors by +58.
                var upright = Quaternion.Inverse(Angles.FromEuler(new(0, Turn.Y, 0)));
                // The left hand aims at (-0.13, 0.69, 0.12), where the left grip begins in
                // `Bicycle`, so move both together. The right hand and weapon are written in scene
                // directions and lose the heading here: a weapon Y of -42 at heading -58 becomes
                // 16.
                return pose with
                {
                    HandL = Vector3.Transform(On(new(-0.13f, 0.69f, 0.12f)) - middle, upright),
                    HandR = Vector3.Transform(Upper.HandR, upright),
                    Weapon = Upper.Weapon - new Vector3(0, Turn.Y, 0),
                };
            }
        }
    }

    /// <summary>
    /// Hips, feet and left hand don't belong here, as `Ride.Pose` replaces them. `flying` restates
    /// each of these five values, so changing one affects only the first two rides, but a newly
    /// added field would pass on to `flying` too.
    /// </summary>
    private static readonly Pose racing = new()
    {
        Spine = new(22, 26, 0),
        Head = new(-12, 20, 0),
        HandR = new(0.17f, -0.1f, 0.11f),
        Weapon = new(-122, -42, -22),
        Hair = 14,
    };

    /// <summary>With a shout, and her gun's bell above her head.</summary>
    private static readonly Pose flying = racing with
    {
        Spine = new(4, 24, 0),
        Head = new(-4, 8, 6),
        HandR = new(0.34f, 0.09f, 0.05f),
        Weapon = new(-64, 66, 0),
        Hair = -24,
    };

    /// <summary>
    /// Must stay below `racing` and `flying`, because static fields are initialised in textual
    /// order. `Tomo` picks rows by index for the buns ([1]), streaks ([2] and [3]) and rings (the
    /// last), so a row inserted between them shifts what those follow. Between the first two rows
    /// the feet trade heights, 0.14 and 0.26, for half a turn of the pedals.
    /// </summary>
    private static readonly Ride[] rides =
    [
        new(0.62f, default, new(7, -58, 0), racing, new(0.07f, 0.14f, 0), new(-0.07f, 0.26f, 0)),
        new(0.9f, new(0, -0.04f, 0), new(9, -58, 0), racing with { Spine = new(28, 26, 0) }, new(0.07f, 0.26f, 0), new(-0.07f, 0.14f, 0)),
        new(1.15f, new(0, 0.15f, 0), new(-20, -36, 0), flying, new(0.34f, 0.44f, -0.28f), new(-0.35f, 0.56f, 0.1f), 0.05f),
        new(1.9f, new(0, 0.18f, 0), new(-14, -42, 0), flying with { Head = new(-5, 12, 8), Hair = -18 }, new(0.34f, 0.4f, -0.28f),
            new(-0.35f, 0.6f, 0.1f), 0.03f),
    ];

    private static void Bicycle(Mason m)
    {
        SKColor frame = C("EE5B4A"), chrome = C("DCE6EE"), leather = C("8A5A3C");
        // `rear` and `front` have to match the wheel centres in `Tomo`, which are y 0.19 and z
        // ±0.31; otherwise the wheels leave the forks.
        Vector3 rear = new(0, 0.19f, -0.31f), front = new(0, 0.19f, 0.31f), pedals = new(0, 0.17f, -0.03f), seat = new(0, 0.4f, -0.13f),
            head = new(0, 0.53f, 0.19f), low = new(0, 0.42f, 0.22f);
        m.Rod(pedals, seat + new Vector3(0, 0.03f, -0.01f), 0.016f, frame, 8);
        m.Rod(pedals, low, 0.019f, frame, 8);
        m.Rod(seat, head - new Vector3(0, 0.04f, 0), 0.015f, frame, 8);
        m.Rod(low, head, 0.021f, frame, 8);
        foreach (var side in new[] { -1, 1 })
        {
            // Stays and fork run on both sides of the wheel: 0.026 out at the hub, narrowing to
            // 0.013 where the rear stays meet the frame.
            Vector3 off = new(side * 0.026f, 0, 0);
            m.Rod(rear + off, pedals + off * 0.5f, 0.009f, frame, 6);
            m.Rod(rear + off, seat + off * 0.5f, 0.009f, frame, 6);
            m.Rod(front + off, low + off * 0.7f, 0.011f, chrome, 6);
            m.Rod(rear + off * 1.6f, new(side * 0.05f, 0.405f, -0.33f), 0.006f, chrome, 5);
            m.Bent([head + new Vector3(0, 0.1f, 0), new(side * 0.07f, 0.67f, 0.2f), new(side * 0.13f, 0.69f, 0.15f),
                new(side * 0.145f, 0.69f, 0.08f)], 0.009f, chrome, 6);
            m.Rod(new(side * 0.135f, 0.69f, 0.12f), new(side * 0.147f, 0.69f, 0.055f), 0.015f, leather, 8);
            // Cranks and pedals.
            Vector3 foot = new(side * 0.045f, 0.17f + side * 0.05f, -0.03f + side * 0.05f);
            // `side` also shifts height and depth, so the cranks point opposite ways instead of
            // mirroring each other: the right one ends at (0.045, 0.22, 0.02), the left at
            // (-0.045, 0.12, -0.08).
            m.Rod(new(side * 0.03f, 0.17f, -0.03f), foot, 0.008f, chrome, 6);
            m.Block(foot.X + side * 0.035f, foot.Y - 0.01f, foot.Z, 0.06f, 0.018f, 0.045f, C("4A4458"));
        }
        m.Rod(head, head + new Vector3(0, 0.11f, 0), 0.012f, chrome, 8);
        m.Rod(new(0.022f, 0.17f, -0.03f), new(0.03f, 0.17f, -0.03f), 0.048f, chrome, 14);
        m.Ball(0, 0.44f, -0.15f, 0.055f, 0.026f, 0.085f, leather, 12, 6);
        // The seat behind hers is taken: it has a name on it.
        m.Block(0, 0.405f, -0.33f, 0.12f, 0.04f, 0.2f, Palette.Teal);
        // The teal seat ends at z -0.43, so a plate centred on -0.432 stands slightly proud of it
        // and isn't swallowed.
        m.Block(0, 0.41f, -0.432f, 0.07f, 0.03f, 0.006f, SKColors.White, null, 0);
        // The ring sprites in `Tomo` spread from almost this point, (-0.075, 0.72, 0.2), so they
        // have to move along with the bell.
        m.Ball(-0.075f, 0.715f, 0.17f, 0.032f, 0.026f, 0.032f, Palette.Sun, 12, 8);
        // Bread for the way down.
        m.At(0, 0, 0.32f).Turned([(0.46f, 0.0f), (0.46f, 0.075f), (0.53f, 0.09f), (0.6f, 0.105f), (0.6f, 0.09f), (0.5f, 0.07f)], 12,
            static row => row % 2 == 0 ? C("D9A45E") : C("C08A48"));
    }

    /// <summary>
    /// Lies in the YZ plane with its hub at the origin, so an X angle spins it on its axle. `Tomo`
    /// adds 900 degrees a second to the bicycle's pitch, which makes 1152 degrees, or 3.2 turns,
    /// from second 0.62 to 1.9.
    /// </summary>
    private static readonly Action<Mason> wheel = static m =>
    {
        // Twenty-four segments need 25 points: the last one comes back to the first and closes the
        // circle.
        Span<Vector3> tyre = stackalloc Vector3[25], rim = stackalloc Vector3[25];
        for (var i = 0; i <= 24; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 24);
            tyre[i] = new(0, sin * 0.175f, cos * 0.175f);
            rim[i] = tyre[i] * 0.9f;
        }
        m.Bent(tyre, 0.016f, C("4A4458"), 6);
        m.Bent(rim, 0.008f, C("FFF6E0"), 5);
        for (var i = 0; i < 12; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 12);
            m.Rod(new(0, 0, 0), new(0, sin * 0.16f, cos * 0.16f), 0.0028f, C("DCE6EE"), 4);
        }
        m.Rod(new(-0.03f, 0, 0), new(0.03f, 0, 0), 0.018f, C("DCE6EE"), 8);
        // Sits 0.11 off the hub, so it circles with the wheel and makes the spin visible.
        m.Ball(0, 0.11f, 0, 0.012f, 0.022f, 0.022f, Palette.Sun, 8, 5);
    };

    private static readonly Action<Mason> bun = static m =>
    {
        m.Ball(0, 0, 0, 0.11f, 0.036f, 0.04f, C("D98F42"), 14, 10);
        // Five pale scores across the crust, shrinking with the square of their distance from the
        // middle to follow the taper: half-heights are 0.033, 0.030 and 0.021.
        for (var i = -2; i < 3; i++)
            m.At(i * 0.036f, 0.006f, 0.012f, 28).Ball(0, 0, 0, 0.009f, 0.033f - i * i * 0.003f, 0.034f - i * i * 0.003f, C("FFE3AC"), 8, 6);
    };

    /// <summary>The road down from the pass, and far below the bay.</summary>
    private static void Pass(SKCanvas canvas)
    {
        // Painted from far to near, as later fills cover earlier ones: sky, wind, clouds, sea,
        // headlands, town, meadows and road.
        Sky(canvas, C("2487DC"), C("62BFF0"), C("D8F4F0"), C("FFF3D0"));
        Glow(canvas, 250, 110, 360, C("FFF6D0"), 0.9);
        // The wind that she makes.
        for (var i = 0; i < 18; i++)
        {
            canvas.Save();
            // Wedges stand 20 degrees apart with an uneven extra of 0 to 10, so i = 3 lands at 70.
            // They turn about (512, 330) and begin at least 208 from it, which leaves the middle
            // clear. Without Save and Restore the angles would add up.
            canvas.RotateDegrees(i * 20 + i * 7 % 11, 512, 330);
            var wide = 30 + i % 3 * 14;
            canvas.Fill(Invariant($"M{720 + i * 13 % 60} 330 L1400 {330 - wide} L1400 {330 + wide}Z"), SKColors.White.Alpha(0.22));
            canvas.Restore();
        }
        foreach (var (x, y, size) in new[]
        {
            (400, 110, 0.5f), (560, 70, 0.36f), (120, 270, 1.05f), (330, 334, 0.5f), (800, 214, 1.2f), (590, 338, 0.62f), (985, 336, 0.8f),
        })
        {
            canvas.Save();
            canvas.Translate(x, y);
            canvas.Scale(size);
            // The same eight circles are filled three times, each pass higher, smaller and
            // lighter, so the darker colours remain as shade along the underside.
            foreach (var (color, drop, share) in new[] { (C("C4E2F4"), 0, 1f), (C("EAF6FC"), -9, 0.93f), (SKColors.White, -20, 0.84f) })
                foreach (var (across, up, wide) in new[]
                {
                    (-118, 18, 26), (-84, -4, 40), (-34, -38, 52), (26, -56, 46), (66, -22, 48), (112, 8, 34), (144, 24, 18), (0, 6, 50),
                })
                    canvas.Fill(Invariant($"O{across} {up + drop} {wide * share} {wide * share}"), color);
            canvas.Restore();
        }
        // Plain interpolation will do here because the coordinates are whole numbers. Fractions go
        // through `Invariant`, or a culture with decimal commas would spoil the path text.
        foreach (var (x, y) in new[] { (620, 150), (660, 128), (690, 162) })
            canvas.Stroke($"M{x - 16} {y - 6} Q{x - 7} {y - 12} {x} {y} Q{x + 7} {y - 12} {x + 16} {y - 6}", SKColors.White, 3.5f);
        canvas.Fill("M0 366 L1024 366 L1024 450 L0 450Z", C("3DA0CC"));
        canvas.Fill("M0 366 L1024 366 L1024 376 L0 376Z", C("8AD6E6"));
        for (var i = 0; i < 9; i++)
            canvas.Fill(Invariant($"R{i * 113 + 20} {388 + i * 17 % 26} {40 + i * 11 % 30} 4 2"), C("BDEBF2").Alpha(0.8));
        foreach (var (x, y) in new[] { (420, 384), (560, 392) })
            canvas.Fill($"M{x} {y - 26} L{x + 18} {y - 4} L{x} {y - 4}Z M{x - 4} {y - 20} L{x - 4} {y - 4} L{x - 14} {y - 4}Z "
                + $"M{x - 18} {y} L{x + 22} {y} L{x + 14} {y + 8} L{x - 10} {y + 8}Z", SKColors.White);
        canvas.Fill("M0 352 C90 306 210 320 330 396 L330 440 L0 440Z", C("5AA48C"));
        canvas.Fill("M640 410 C770 300 900 306 1024 330 L1024 470 L640 470Z", C("66B47C"));
        // A town that she will be through in no time.
        for (var i = 0; i < 11; i++)
        {
            // The remainders scatter the houses the same way on every run. For i = 3 the integer
            // sums give x 777, y 381 and size 25.
            float x = 690 + i * 29, y = 404 - i * 17 % 34 - i * 2, size = 18 + i * 5 % 8;
            canvas.Fill(Invariant($"R{x} {y} {size} {size} 1"), C("FFF3DC"));
            canvas.Fill(Invariant($"M{x - 4} {y + 1} L{x + size / 2} {y - size * 0.6f} L{x + size + 4} {y + 1}Z"),
                i % 3 == 0 ? C("F08A4E") : C("E5604E"));
        }
        // Comes after the town and headlands so that it hides their lower edges.
        canvas.Fill("M0 430 C200 384 380 404 560 424 C760 444 900 414 1024 420 L1024 576 L0 576Z", C("86C65A"));
        for (var i = 0; i < 16; i++)
        {
            float x = i * 71 - 10, y = 430 + i * 29 % 22, size = 13 + i * 7 % 9;
            canvas.Fill(Invariant($"O{x} {y} {size} {size * 1.1f}"), C("4FA05A"));
            canvas.Fill(Invariant($"O{x - 3} {y - 4} {size * 0.6f} {size * 0.6f}"), C("6CBB60"));
        }
        canvas.Fill("M0 500 C220 452 420 472 620 492 C800 508 920 482 1024 488 L1024 576 L0 576Z", C("A6D65C"));
        canvas.Fill("M190 600 C400 530 730 528 706 486 C690 458 480 466 484 440 C488 426 560 422 604 419 L618 424 "
            + "C588 428 530 432 528 443 C524 460 786 450 800 492 C812 540 640 546 600 600Z", C("F6EBD2"));
        // Posts shrink from 20 to 13 in height as they climb to the right, which sets them farther
        // off along the road.
        for (var i = 0; i < 8; i++)
            canvas.Fill(Invariant($"R{250 + i * 62} {548 - i * 9.5f} 7 {20 - i} 2"), SKColors.White);
    }
}
