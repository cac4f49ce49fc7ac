/*
 * Builds the scene in which a stamp raises a fence: poses varied from planted, a painted
 * glasshouse, and a potted seedling in her left hand. The boot is up at 0.86 and down at 1.0;
 * pickets, clods, the seedling's growth and the open mouth are all timed to start between 0.94 and
 * 0.98, so they belong to that one step and should move with it. Pot and Seedling are separate
 * things at the same hand because only the plant grows and sways on its own. The fence and the
 * clods are each made by a loop whose index sets place and time.
 */
using System.Numerics;
using SkiaSharp;
using static System.FormattableString;

namespace Zorv.ContentBuilder;

public static partial class ExScenes
{
    /// <summary>One stamp, and the fence stands: no crow comes near this seedling.</summary>
    private static ExScene Kaya => new()
    {
        Moves =
        [
            (0.62f, planted with
            {
                Hip = new(0, -0.13f, 0),
                Spine = new(26, -4, 0),
                Head = new(8, 0, 0),
                FootL = new(-0.06f, 0.16f, 0.1f),
                HandL = new(-0.14f, -0.16f, 0.17f),
            }),
            (0.86f, planted with
            {
                Hip = new(0, 0.02f, 0),
                Spine = new(8, -4, 0),
                FootL = new(-0.08f, 0.2f, 0.08f),
                HandL = new(-0.2f, -0.1f, 0.17f),
                Hair = -14,
            }),
            (1.0f, planted with { Hip = new(0, -0.07f, 0), Spine = new(6, -6, 0), Hair = 8 }),
            (1.2f, planted),
            (1.9f, planted with { Spine = new(-7, -9, 4), Head = new(-4, 6, 7), HandL = new(-0.31f, -0.02f, 0.12f) }),
        ],
        Views =
        [
            new(0.6f, new(0.35f, 0.45f, 2.0f), new(0, 0.66f, 0), -7),
            new(0.98f, new(0.15f, 0.52f, 2.2f), new(-0.04f, 0.76f, 0), -5),
            new(1.04f, new(0.13f, 0.5f, 2.22f), new(-0.05f, 0.8f, 0), -6),
            new(1.9f, new(-0.12f, 0.62f, 2.06f), new(-0.08f, 0.86f, 0), -3),
        ],
        Detail = 0.625f,
        Place = Glasshouse,
        Things =
        [
            new()
            {
                Shape = static m =>
                {
                    // Seedling begins with the same shift and scale. Change one without the other
                    // and the plant no longer stands in its pot.
                    m = m.At(-0.035f, 0, 0.01f, 0, 1.2f);
                    // The profile pairs give height first and then radius, so this turns a closed
                    // floor and a wall that widens from 0.05 to 0.07.
                    m.Turned([(-0.01f, 0), (-0.01f, 0.05f), (0.08f, 0.07f)], 16, static _ => C("D9714A"));
                    // The rim goes out to 0.086 and back in, and the profile ends at radius 0,
                    // which closes the soil at height 0.1, below the rim at 0.115. The first two
                    // rows take the clay colour and the rest that of soil.
                    m.Turned([(0.08f, 0.082f), (0.115f, 0.086f), (0.115f, 0.07f), (0.1f, 0)], 16,
                        static row => row < 2 ? C("EC8A5E") : C("6B4630"));
                    // Its name, on a little sign.
                    m.Rod(new(-0.045f, 0.09f, 0.03f), new(-0.055f, 0.17f, 0.035f), 0.005f, C("C98A5A"), 5);
                    m.Block(-0.056f, 0.155f, 0.035f, 0.07f, 0.045f, 0.008f, C("FFF8E6"));
                },
                Hand = Hand.Left,
                Turns = [(0, new(0, 0, 10)), (1.1f, new(0, 0, -6)), (1.3f, default)],
            },
            new()
            {
                Shape = Seedling,
                Hand = Hand.Left,
                Turns = [(0.6f, new(0, -30, 14)), (1.05f, new(0, 10, -14)), (1.2f, new(0, 0, 9)), (1.36f, new(0, 0, -4)), (1.9f, default)],
                Sizes = [(0, 0.5f), (0.98f, 0.5f), (1.16f, 1.22f), (1.3f, 1)],
            },
            .. Enumerable.Range(-8, 17).Select(static i =>
            {
                // From her outwards, one after the other.
                float start = 0.94f + MathF.Abs(i) * 0.035f, x = i * 0.215f, z = -0.75f + MathF.Abs(i) * 0.035f;
                // The distance from the middle delays a picket and brings it forward: the middle
                // one starts at 0.94, the outermost, 1.72 to either side, at 1.22, and these
                // settle at 1.5. Each shoots up to 0.07, dips to -0.02 and comes to rest at 0.
                return new Thing
                {
                    Shape = picket,
                    Way = [(start, new(x, -0.95f, z)), (start + 0.1f, new(x, 0.07f, z)), (start + 0.2f, new(x, -0.02f, z)),
                        (start + 0.28f, new(x, 0, z))],
                    Turns = [(0, new(0, MathF.Sign(i) * -9, 0))],
                };
            }),
            .. Enumerable.Range(0, 10).Select(static i =>
            {
                // The ten clods start between -0.9 and 0.9, and the remainder gives them uneven
                // heights: for i 3, 111 % 50 = 11, so 0.86. Their x grows by up to 1.4 times on
                // the way, which fans them out.
                float x = (i - 4.5f) * 0.2f, high = 0.75f + i * 37 % 50 / 100f;
                return new Thing
                {
                    Shape = clod,
                    Way = [(0.96f, new(x, 0.1f, -0.25f)), (1.12f, new(x * 1.1f, high * 0.8f, -0.2f)), (1.26f, new(x * 1.2f, high, -0.16f)),
                        (1.44f, new(x * 1.3f, high * 0.75f, -0.12f)), (1.66f, new(x * 1.4f, -0.3f, -0.1f))],
                    Turns = [(0.9f, default), (1.7f, new(200, i * 60, 140))],
                    Sizes = [(0, 0), (0.96f, 0), (0.98f, 0.6f + i * 3 % 4 * 0.2f)],
                };
            }),
        ],
        Says = [(0.94f, "wide"), (1.6f, "")],
    };

    /// <summary>Both boots on her own soil.</summary>
    private static readonly Pose planted = poised with
    {
        Hip = new(0, -0.03f, 0),
        HipTurn = default,
        Spine = new(-5, -7, 3),
        Head = new(-3, 4, 6),
        FootR = new(0.07f, 0, -0.02f),
        FootL = new(-0.08f, 0, 0.04f),
        HandL = new(-0.31f, -0.04f, 0.12f),
    };

    private static void Seedling(Mason m)
    {
        m = m.At(-0.035f, 0, 0.01f, 0, 1.2f);
        SKColor stem = C("5E9E4E"), light = C("9AD65E"), deep = C("6FBB52");
        // The stem starts at 0.09, just under the soil at 0.1, so it seems rooted.
        m.Bent([new(0, 0.09f, 0), new(0.008f, 0.17f, 0), new(0, 0.25f, 0), new(0.012f, 0.31f, 0)], 0.009f, stem, 6);
        // Height on the stem, turn about it, length and colour of a leaf. The heights stay below
        // the stem's end at 0.31; a higher leaf would hang in the air.
        foreach (var (y, turn, length, color) in new[]
        {
            (0.17f, 80f, 0.075f, deep), (0.2f, 262f, 0.13f, light), (0.25f, 30f, 0.1f, deep), (0.3f, 100f, 0.075f, light),
            (0.305f, 255f, 0.11f, deep),
        })
        {
            // A leaf gets its own frame on the stem, turned and then tipped, so stalk and blade
            // can simply be drawn along z.
            var leaf = m.At(0.004f, y, 0, turn).Tipped(-32);
            leaf.Rod(default, new(0, 0, length * 0.4f), 0.004f, stem, 4);
            // A very flat ball makes the blade. For a length of 0.13 its middle lies at 0.0715 and
            // its tip at 0.143, and it begins right at the stem.
            leaf.Ball(0, 0, length * 0.55f, length * 0.3f, 0.008f, length * 0.55f, color, 10, 4);
        }
        foreach (var (x, y, z) in new[] { (0.05f, 0.165f, 0.045f), (-0.05f, 0.24f, 0.04f) })
        {
            m.Ball(x, y, z, 0.026f, 0.025f, 0.026f, C("EE4F3A"), 10, 7);
            // The green cap sits 0.024 above the middle of the fruit, almost at its top, 0.025.
            m.Ball(x, y + 0.024f, z, 0.013f, 0.004f, 0.013f, stem, 6, 4);
        }
    }

    private static readonly Action<Mason> picket = static m =>
    {
        SKColor white = C("FFFAEE"), shade = C("E6DCCB");
        // The rails are 0.24 wide while the pickets stand 0.215 apart, so they overlap and the
        // fence reads as one. They lie behind the board.
        m.Block(0, 0.5f, -0.03f, 0.24f, 0.05f, 0.02f, shade, shade, 0);
        m.Block(0, 0.24f, -0.03f, 0.24f, 0.05f, 0.02f, shade, shade, 0);
        Vector2[] board = [new(-0.062f, 0), new(0.062f, 0), new(0.062f, 0.62f), new(0, 0.71f), new(-0.062f, 0.62f)];
        // The corners move down by 0.35 and the matrix brings them up again, so the board stays
        // where it was drawn while the plate's own origin lies near its middle. Change both
        // numbers together.
        m.Solid.Plate([.. board.Select(static corner => corner - new Vector2(0, 0.35f))], 0.014f, white,
            Matrix4x4.CreateTranslation(m.Place(0, 0.35f, 0)), default);
        // The nails sit at the middle of the rails: 0.24 and 0.5, plus half of the rail's height
        // of 0.05.
        foreach (var y in new[] { 0.265f, 0.525f })
            m.Ball(0, y, 0.02f, 0.01f, 0.01f, 0.006f, C("A7B0B8"), 6, 4);
    };

    private static readonly Action<Mason> clod = static m => m.Ball(0, 0, 0, 0.03f, 0.024f, 0.027f, C("7A5238"), 6, 4);

    /// <summary>The club's glasshouse in the morning, beds before it and a scarecrow that birds like.</summary>
    private static void Glasshouse(SKCanvas canvas)
    {
        Sky(canvas, C("5FC3D8"), C("A9E6D2"), C("F2F9C8"));
        Glow(canvas, 260, 90, 360, C("FFFBE0"), 0.9);
        foreach (var (x, y, size) in new[]
        {
            (90, 240, 92), (210, 280, 70), (830, 270, 84), (950, 225, 105), (1010, 290, 70), (20, 300, 66),
        })
        {
            canvas.Fill(Invariant($"O{x} {y} {size} {size * 0.9f}"), C("6DB46A"));
            // The lighter crown is shifted up and to the left by a share of the size, and is small
            // enough to leave a dark rim of the bush around it.
            canvas.Fill(Invariant($"O{x - size * 0.2f} {y - size * 0.24f} {size * 0.68f} {size * 0.56f}"), C("86C976"));
        }
        // Glass: a dome between two wings.
        const string wings = "M196 390 L196 262 L300 196 L724 196 L828 262 L828 390Z";
        const string dome = "M352 390 L352 214 C352 40 672 40 672 214 L672 390Z";
        canvas.Shape(wings, C("86CFC6"), 0, 0);
        // The bars are added to the outline's path, so one stroke draws both. The bar at 248
        // starts at 229, the middle of the slope from 262 to 196.
        canvas.Stroke(wings + "M196 262 L828 262 M248 229 L248 390 M300 196 L300 390 M776 229 L776 390 M724 196 L724 390", SKColors.White, 8);
        canvas.Fill(dome, C("A2DFD0"));
        // The plants come before the pale streak and the white bars, and so seem to stand behind
        // the glass.
        canvas.Fill("M380 390 C380 330 430 300 452 330 C470 270 540 262 560 320 C590 290 646 320 646 390Z", C("5FAE6E"));
        canvas.Fill("M392 360 L392 222 C394 150 430 110 470 94 L430 360Z", SKColors.White.Alpha(0.5));
        // The dome's curve peaks at about 84, where the middle bar begins; another arch needs
        // another start for it.
        canvas.Stroke(dome + "M352 214 L672 214 M352 302 L672 302 M512 84 L512 390 M432 390 L432 214 C436 150 470 100 512 84 "
            + "C554 100 588 150 592 214 L592 390", SKColors.White, 9);
        canvas.Fill("R502 40 20 50 6 O512 40 15 15", SKColors.White);
        // The lawn covers the lower edge of the building, at 390, so that no straight base shows.
        canvas.Fill("M0 384 C260 366 760 366 1024 384 L1024 576 L0 576Z", C("7FC063"));
        for (var row = 0; row < 3; row++)
        {
            canvas.Save();
            canvas.Translate(0, 422 + row * 50);
            // The scale comes after the shift, so it enlarges the bed about its own row line and
            // leaves the rows 50 apart.
            canvas.Scale(1 + row * 0.4f);
            canvas.Fill("R-20 -4 1064 18 8", C("8A5F42"));
            for (var i = 0; i < 17; i++)
            {
                canvas.Save();
                // Dividing by the row's scale cancels it for the spacing: plants grow towards the
                // viewer but stay 66 apart on the canvas. In row 2, plant 3 gets 236 / 1.8, about
                // 131, and lands at 236.
                canvas.Translate((i * 66 + row * 29 - 20) / (1 + row * 0.4f), 0);
                canvas.Fill("O-9 -8 14 9 O9 -9 14 9 O0 -17 12 13", i % 2 == 0 ? C("4F9E52") : C("63B158"));
                if ((i + row) % 3 == 0)
                    canvas.Fill("O-8 -9 5 5 O7 -15 5 5", C("F0604A"));
                canvas.Restore();
            }
            canvas.Restore();
        }
        // He has a name, and friends.
        canvas.Translate(62, 62);
        // Together with the shift of 62 this draws the scarecrow and the bird at 0.86 of their
        // numbers: the pole's top, at (862, 216), lands near (803, 248). Scenery meant at full
        // size belongs above these two calls.
        canvas.Scale(0.86f);
        canvas.Stroke("M862 404 L862 216 M800 262 L924 250", C("9A6A44"), 9);
        canvas.Shape("M818 250 L908 243 L900 340 L826 340Z", C("F2B84B"), 4, 10);
        canvas.Shape("O862 212 27 27", C("F7E3B4"), 4, 8);
        canvas.Shape("M812 196 C840 184 884 182 914 190 L890 178 L882 150 L842 152 L838 182Z", C("C9774A"), 4, 8);
        canvas.Fill("O853 210 4 5 O872 209 4 5", C("5A4636"));
        // The bird comes last, so that it sits in front of the arm's end.
        canvas.Fill("M908 246 C904 226 924 220 932 232 L944 236 L932 240 C930 250 918 252 908 246Z", C("4B86B4"));
    }
}
