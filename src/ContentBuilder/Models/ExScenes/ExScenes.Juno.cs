/*
 * Builds the pressroom scene: poses varied from editor, a mirrored backdrop, a sheet of paper
 * running up behind her over two rollers, and loose front pages that fly out to both sides.
 * FrontPage models the page in her hand and the flying ones alike, and gets its paper and ink from
 * Printed, which bends both along the same curve. Web is flat and prints its own simpler pages.
 * From 0.5 to 1.9 the web climbs while the rollers turn, so those two spans must stay equal.
 */
using System.Numerics;
using SkiaSharp;
using static System.FormattableString;

namespace Zorv.ContentBuilder;

public static partial class ExScenes
{
    /// <summary>The press runs, the ink is still warm: she tears off the first sheet, and the whole street will know.</summary>
    private static ExScene Juno => new()
    {
        Moves =
        [
            (0.62f, editor with
            {
                Hip = new(0, -0.05f, 0),
                Spine = new(10, 22, 0),
                Head = new(14, -18, -6),
                HandL = new(-0.08f, -0.14f, 0.2f),
            }),
            (0.86f, editor with { Spine = new(12, 26, 0), Head = new(8, -16, -4), HandL = new(-0.06f, -0.12f, 0.2f) }),
            (1.08f, editor with { HandL = new(-0.31f, 0.1f, 0.12f), Hair = -18 }),
            (1.9f, editor with { Spine = new(-5, -9, -2), Head = new(3, 6, -6), HandL = new(-0.31f, 0.09f, 0.13f) }),
        ],
        Views =
        [
            new(0.6f, new(-0.35f, 0.75f, 1.9f), new(-0.06f, 0.82f, 0), 7),
            new(0.9f, new(-0.25f, 0.7f, 1.9f), new(-0.08f, 0.84f, 0), 6),
            new(1.1f, new(0.05f, 0.58f, 2.15f), new(-0.1f, 0.88f, 0), 3),
            new(1.9f, new(0.16f, 0.6f, 2.02f), new(-0.11f, 0.9f, 0), 4),
        ],
        Detail = 0.625f,
        Place = Pressroom,
        Things =
        [
            new()
            {
                // FrontPage has its origin in the middle of its lower edge. The shift brings the
                // point 0.12 to the right and 0.06 up, near the lower right corner, into her grip.
                Shape = static m => FrontPage(Gripped(m).At(-0.12f, -0.06f, 0)),
                Hand = Hand.Left,
                Turns = [(0.6f, new(20, 30, 34)), (0.88f, new(26, 34, 40)), (1.08f, new(-4, 4, -12)), (1.22f, new(0, 6, 4)),
                    (1.9f, new(0, 4, -1))],
            },
            new() { Shape = Web, Way = [(0.5f, new(0.02f, -2.1f, -0.8f)), (1.9f, new(0.02f, 0, -0.8f))] },
            .. new[] { 0.42f, 1.62f }.Select(static height => new Thing
            {
                Shape = roller,
                Way = [(0, new(0.02f, height, -0.84f))],
                Turns = [(0.5f, default), (1.9f, new(-620, 0, 0))],
            }),
            .. Enumerable.Range(0, 9).Select(static i =>
            {
                var (sin, cos) = MathF.SinCos(i * 2.1f);
                var side = i % 2 == 0 ? 1 : -1;
                // Whole-number division groups the pages: i % 4 / 2 is 0, 0, 1, 1 and i / 2 climbs
                // every second page. Page 5 therefore ends at x -0.66 and height 0.98, page 6 at
                // 0.9 and 1.22. None ends nearer to the middle than 0.66, so she stays clear of
                // them.
                var end = new Vector3(side * (0.66f + i % 4 / 2 * 0.24f), 0.5f + i / 2 * 0.24f, -0.35f + 0.2f * cos);
                return new Thing
                {
                    Shape = FrontPage,
                    Way = [(0.94f, new(0, 1.1f, -0.7f)), (1.2f, end), (1.9f, end + new Vector3(side * 0.16f, -0.14f, 0.1f))],
                    Turns = [(0.94f, default), (1.2f, new(30 * sin, 40 * cos, i * 53 % 80 - 40)),
                        (1.9f, new(50 * cos, 20 * sin, i * 53 % 80))],
                    // Large enough behind her, so that none flickers beside her as a speck.
                    Sizes = [(0, 0), (0.93f, 0), (0.94f, 0.45f), (1.2f, 0.62f)],
                };
            }),
        ],
        Says = [(1.02f, "wide"), (1.5f, "")],
    };

    /// <summary>Her pistol stands by her shoulder, as one waits behind a door for the answer.</summary>
    private static readonly Pose editor = new()
    {
        Hip = new(0.012f, -0.01f, 0),
        HipTurn = new(0, 10, -3),
        Spine = new(-4, -6, -2),
        Head = new(2, 4, -5),
        FootR = new(0.05f, 0, 0.02f),
        FootL = new(-0.03f, 0, -0.03f),
        HandR = new(0.25f, -0.09f, 0.1f),
        Weapon = new(-96, -46, -10),
        HandL = new(-0.31f, 0.08f, 0.12f),
    };

    private static readonly (SKColor Paper, SKColor Ink, SKColor Red) print = (C("FFF6E4"), C("4A3F5C"), C("D9486A"));

    /// <summary>A rectangle of print on paper that bends away to its sides.</summary>
    private static void Printed(Mason m, SKColor color, float x, float y, float width, float height, float bend, float above)
    {
        // A slab is flat, so only wide pieces are cut into four to follow the curve. Narrow ones
        // such as the lines of text stay whole.
        var parts = width > 0.12f ? 4 : 1;
        for (var i = 0; i < parts; i++)
        {
            var (left, right) = (x + width * i / parts, x + width * (i + 1) / parts);
            // The paper falls back with the square of the distance from the middle: at bend 0.9
            // its edge, 0.15 out, lies 0.02 behind. Ink must get the same bend as its paper, or it
            // sinks in or floats.
            Vector3 At(float across, float up) => new(across, up, above - bend * across * across);
            m.Slab(color, At(left, y), At(right, y), At(right, y + height), At(left, y + height));
        }
    }

    /// <summary>Today's headline, a picture and three columns, from the middle of its lower edge.</summary>
    private static void FrontPage(Mason m)
    {
        const float bend = 0.9f;
        Printed(m, print.Paper, -0.15f, 0, 0.3f, 0.4f, bend, 0);
        // The ink lies 0.003 above the paper. The widest flat piece, 0.09, cuts below the curve by
        // 0.9 * 0.045 * 0.045, about 0.0018, so it still stays in front. A wider uncut piece or a
        // stronger bend uses up that margin.
        void Ink(SKColor color, float x, float y, float width, float height) => Printed(m, color, x, y, width, height, bend, 0.003f);
        Ink(print.Red, -0.13f, 0.345f, 0.26f, 0.035f);
        Ink(print.Ink, -0.13f, 0.29f, 0.26f, 0.036f);
        Ink(print.Ink, -0.13f, 0.262f, 0.17f, 0.016f);
        Ink(C("F2B8A0"), -0.13f, 0.13f, 0.15f, 0.115f);
        // Six lines beside the picture; the last is shorter, as at the end of a paragraph.
        for (var i = 0; i < 6; i++)
            Ink(print.Ink.Lit(0.35), 0.04f, 0.235f - i * 0.02f, i == 5 ? 0.05f : 0.09f, 0.009f);
        // Columns 0.076 wide at steps of 0.092 leave gutters of 0.016, and the third ends at 0.13,
        // flush with the headline.
        for (var column = 0; column < 3; column++)
            for (var i = 0; i < 5; i++)
                Ink(print.Ink.Lit(0.35), -0.13f + column * 0.092f, 0.1f - i * 0.02f, i == 4 ? 0.045f : 0.076f, 0.009f);
    }

    /// <summary>The endless sheet, as it comes up from the rollers.</summary>
    private static void Web(Mason m)
    {
        // The sheet is 4.2 high and rises by 2.1 in the scene, from -2.1 to 0. Heights 0 to 2.1
        // are thus covered from start to end, and neither edge comes into that stretch.
        m.Slab(print.Paper, new(-0.66f, 0, 0), new(0.66f, 0, 0), new(0.66f, 4.2f, 0), new(-0.66f, 4.2f, 0));
        // Six rows of 0.7 fill the 4.2 exactly. The two pages in a row, 0.55 wide, leave 0.1
        // between them and 0.06 at the sides.
        for (var page = 0; page < 6; page++)
            foreach (var x in new[] { -0.6f, 0.05f })
            {
                var y = page * 0.7f;
                // The print lies 0.01 in front of the sheet, since both in one plane would
                // flicker.
                void Ink(SKColor color, float dx, float dy, float width, float height) => m.Slab(color, new(x + dx, y + dy, 0.01f),
                    new(x + dx + width, y + dy, 0.01f), new(x + dx + width, y + dy + height, 0.01f), new(x + dx, y + dy + height, 0.01f));
                Ink(print.Red.Lit(0.25), 0, 0.57f, 0.55f, 0.07f);
                Ink(print.Ink.Lit(0.45), 0, 0.48f, 0.55f, 0.06f);
                // The picture stands left on even rows and right on odd ones, and the five lines
                // of text after it take the other side.
                Ink(C("C9BBDC"), page % 2 * 0.28f, 0.24f, 0.27f, 0.2f);
                for (var i = 0; i < 5; i++)
                    Ink(print.Ink.Lit(0.65), (page + 1) % 2 * 0.29f, 0.41f - i * 0.042f, 0.26f, 0.018f);
                for (var i = 0; i < 4; i++)
                {
                    Ink(print.Ink.Lit(0.65), 0, 0.18f - i * 0.042f, 0.26f, 0.018f);
                    Ink(print.Ink.Lit(0.65), 0.29f, 0.18f - i * 0.042f, 0.26f, 0.018f);
                }
            }
    }

    private static readonly Action<Mason> roller = static m =>
    {
        SKColor steel = C("8C7A9C"), dark = C("5A4A70");
        // The roller lies along x, the axis that its Turns spin it around.
        m.Rod(new(-0.72f, 0, 0), new(0.72f, 0, 0), 0.13f, steel, 20);
        foreach (var side in new[] { -1, 1 })
        {
            m.Rod(new(side * 0.72f, 0, 0), new(side * 0.8f, 0, 0), 0.17f, print.Red, 20);
            m.Rod(new(side * 0.8f, 0, 0), new(side * 1.1f, 0, 0), 0.05f, dark, 10);
        }
        // A plain cylinder looks the same at any angle. These six bars stand 0.01 out of its
        // surface, and they make the turning visible.
        for (var i = 0; i < 6; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 6);
            m.Rod(new(-0.7f, sin * 0.128f, cos * 0.128f), new(0.7f, sin * 0.128f, cos * 0.128f), 0.012f, dark, 4);
        }
    };

    /// <summary>Iron frames, ink pipes, and lamps that burn until the deadline.</summary>
    private static void Pressroom(SKCanvas canvas)
    {
        Sky(canvas, C("7C2F58"), C("B04A6C"), C("E0808A"));
        Glow(canvas, 512, 240, 560, C("FFD8C0"), 0.7);
        // The second pass mirrors the first about x 512. Everything inside is therefore drawn
        // once, with x counted from the middle outwards, and pipes that start at 0 meet their
        // mirror image without a gap.
        for (var i = 0; i < 2; i++)
        {
            // Save and Restore frame each pass, so that the second starts from the plain canvas
            // and not from the first one's shift.
            canvas.Save();
            canvas.Translate(512, 0);
            canvas.Scale(i == 0 ? 1 : -1, 1);
            // High windows, the city asleep behind them.
            canvas.Shape("M250 40 L400 10 L400 190 L250 200Z", C("54305E"), 5, 0);
            canvas.Fill("M262 54 L318 42 L318 110 L262 114Z M332 40 L390 28 L390 104 L332 108Z M262 126 L318 122 L318 186 L262 190Z "
                + "M332 120 L390 116 L390 180 L332 184Z", C("F7B98A"));
            canvas.Shape("M128 60 L204 56 L204 330 L128 330Z", C("54305E"), 5, 0);
            // The four rows of panes go from yellow towards pink by 0, 0.25, 0.5 and 0.75.
            for (var pane = 0; pane < 4; pane++)
                canvas.Fill(Invariant($"R136 {68 + pane * 65} 28 57 3 R170 {68 + pane * 65} 28 57 3"), C("FFD9A0").Mix(C("E8808A"), pane / 4.0));
            canvas.Stroke("M0 392 L214 392", C("8C3E62"), 24);
            // The same line again, thinner, lighter and 6 higher, gives the pipe its shine; it has
            // to come after the dark stroke.
            canvas.Stroke("M0 386 L214 386", C("D8708A"), 6);
            // The frame that carries the rollers.
            canvas.Shape("M214 -10 L262 -10 L276 576 L200 576Z", C("6A3560"), 5, 12);
            for (var bolt = 0; bolt < 8; bolt++)
                canvas.Fill(Invariant($"O238 {30 + bolt * 74} 8 8"), C("F2A65A"));
            canvas.Stroke("M276 250 L420 250 C450 250 450 300 450 330 L450 576", C("8C3E62"), 26);
            canvas.Stroke("M276 244 L420 244", C("D8708A"), 6);
            canvas.Shape("O360 360 74 74", C("D9486A"), 6, 12);
            canvas.Shape("O360 360 34 34", C("FFE9CC"), 5, 0);
            canvas.Stroke("M360 360 L378 338", C("4A3F5C"), 6);
            // The sheets pile up from 548 to 440, every other one pushed 8 aside, so that the
            // stack looks laid by hand.
            for (var stack = 0; stack < 7; stack++)
                canvas.Shape(Invariant($"R{296 + stack % 2 * 8} {548 - stack * 18} 150 17 4"), C("FFF3DE"), 3, 4);
            canvas.Restore();
        }
    }
}
