/*
 * Plays a gust that strikes at about second 1.0 and lifts a figure by her umbrella. The gust isn't
 * a shared value: the poses, camera, umbrella, mast, vane and cups in `Wen` carry their own keys
 * for it, so retiming it means editing every one of those tracks. Mast, vane and cups are separate
 * things because they turn differently, yet they stand on one axis and make the same shift of
 * (0.02, -0.08) between 1.0 and 1.3. `Storm` paints the sky and town behind them.
 */
using System.Numerics;
using System.Text;
using SkiaSharp;
using static System.FormattableString;

namespace Zorv.ContentBuilder;

public static partial class ExScenes
{
    /// <summary>She opens her umbrella and counts to three. The gust comes on the second, as forecast, and takes her along.</summary>
    private static ExScene Wen => new()
    {
        Moves =
        [
            (0.62f, waiting),
            (0.95f, waiting with { Hip = new(0, -0.03f, 0), Head = new(-4, -4, 0) }),
            (1.2f, blown with { HipTurn = new(-6, 8, 26), Hair = -22 }),
            (1.5f, blown),
            (1.9f, blown with { Hip = new(0.01f, 0.22f, 0), HipTurn = new(-4, 6, 13), FootR = new(0.17f, 0.26f, -0.06f),
                FootL = new(0.12f, 0.3f, -0.12f) }),
        ],
        Views =
        [
            new(0.6f, new(0.35f, 0.7f, 2.0f), new(-0.04f, 0.84f, 0), -5),
            new(0.97f, new(0.25f, 0.66f, 2.05f), new(-0.06f, 0.88f, 0), -4),
            new(1.22f, new(0.0f, 0.5f, 2.35f), new(-0.12f, 1.06f, 0), 6),
            new(1.9f, new(-0.06f, 0.64f, 2.08f), new(-0.12f, 1.13f, 0), 4),
        ],
        Detail = 0.625f,
        Place = Storm,
        Things =
        [
            new()
            {
                // The Z tilt jumps from 26 to 44 as the gust hits, then swings through 30 and 37
                // to 32, each swing smaller than the last.
                Shape = Umbrella,
                Hand = Hand.Left,
                Turns = [(0.6f, new(-40, 0, 30)), (0.97f, new(-40, 0, 26)), (1.15f, new(-38, 0, 44)), (1.4f, new(-34, 0, 30)),
                    (1.65f, new(-34, 0, 37)), (1.9f, new(-34, 0, 32))],
            },
            new() { Shape = Mast, Way = [(0, new(0.78f, 0.1f, -0.6f)), (1.0f, new(0.78f, 0.1f, -0.6f)), (1.3f, new(0.8f, 0.02f, -0.6f))] },
            new()
            {
                Shape = Vane,
                Way = [(0, new(0.78f, 1.06f, -0.6f)), (1.0f, new(0.78f, 1.06f, -0.6f)), (1.3f, new(0.8f, 0.98f, -0.6f))],
                Turns = [(0.6f, new(0, 330, 0)), (0.96f, new(0, 310, 0)), (1.2f, new(0, 150, 0)), (1.36f, new(0, 196, 0)),
                    (1.5f, new(0, 172, 0)), (1.9f, new(0, 184, 0))],
            },
            new()
            {
                Shape = Cups,
                Way = [(0, new(0.78f, 0.86f, -0.6f)), (1.0f, new(0.78f, 0.86f, -0.6f)), (1.3f, new(0.8f, 0.78f, -0.6f))],
                Turns = [(0.6f, default), (0.97f, new(0, 60, 0)), (1.9f, new(0, 1300, 0))],
            },
        ],
        Says = [(1.06f, "o"), (1.5f, "")],
    };

    /// <summary>
    /// `waiting` and `blown` both branch from `poised`, so a change here doesn't reach `blown`. The
    /// key at 0.95 in `Wen` lowers the hips by 0.03, a dip just before the lift.
    /// </summary>
    private static readonly Pose waiting = poised with
    {
        Spine = new(2, -4, 0),
        Head = new(2, 8, -4),
        HandL = new(-0.25f, -0.05f, 0.12f),
    };

    /// <summary>Her face stays as it was.</summary>
    private static readonly Pose blown = poised with
    {
        Hip = new(0.02f, 0.2f, 0),
        HipTurn = new(-5, 8, 17),
        Spine = new(-2, -8, -6),
        Head = new(6, -2, -12),
        FootR = new(0.2f, 0.24f, -0.05f),
        FootL = new(0.15f, 0.3f, -0.12f),
        ToeR = 40,
        ToeL = 46,
        HandL = new(-0.34f, 0.12f, 0.06f),
        Hair = -12,
    };

    private static void Umbrella(Mason m)
    {
        SKColor cloth = C("43C4B6"), rib = C("E6EEF4");
        const int ribs = 8;
        const float top = 0.56f;
        // Gives four points from crown to rim, moving outwards as they drop. The half step puts
        // rib 0 at 22.5 degrees, and rib 8 falls on rib 0 again, so the last panel closes the
        // canopy.
        static Vector3[] Rib(int i)
        {
            var (sin, cos) = MathF.SinCos((i + 0.5f) * MathF.Tau / ribs);
            return [.. new[] { (0.01f, 0f), (0.2f, 0.035f), (0.34f, 0.11f), (0.42f, 0.2f) }
                .Select(corner => new Vector3(sin * corner.Item1, top - corner.Item2, cos * corner.Item1))];
        }
        for (var i = 0; i < ribs; i++)
        {
            // Alternating shades only meet cleanly all the way round while the number of ribs is
            // even.
            var color = i % 2 == 0 ? cloth : cloth.Lit(0.14);
            var (rows, next) = (Rib(i), Rib(i + 1));
            // Four points on a rib make three bands. The corners go down this rib and back up the
            // next, so that they trace the outline of the panel.
            for (var row = 0; row < 3; row++)
                m.Slab(color, rows[row], rows[row + 1], next[row + 1], next[row]);
            // Its edge hangs in a bow from rib to rib.
            m.Slab(C("F2FBFA"), rows[3], rows[3] - new Vector3(0, 0.022f, 0), next[3] - new Vector3(0, 0.022f, 0), next[3]);
            // The rib runs 0.01 to 0.012 beneath the cloth so as not to poke through, and joins it
            // only at the rim.
            m.Bent([rows[0] - new Vector3(0, 0.012f, 0), rows[1] - new Vector3(0, 0.01f, 0), rows[2] - new Vector3(0, 0.01f, 0), rows[3]],
                0.005f, rib, 4);
            // Struts rise from the shaft at y 0.36 to the second point of each rib. The sleeve
            // drawn later, from 0.35 to 0.38, covers the place where they meet.
            m.Rod(new(0, top - 0.2f, 0), rows[1] - new Vector3(0, 0.01f, 0), 0.004f, rib, 4);
            m.Ball(rows[3].X, rows[3].Y, rows[3].Z, 0.01f, 0.01f, 0.01f, Palette.Sun, 6, 4);
        }
        m.Rod(new(0, -0.02f, 0), new(0, top + 0.06f, 0), 0.009f, C("8C9CB4"), 8);
        m.Rod(new(0, top - 0.21f, 0), new(0, top - 0.18f, 0), 0.02f, C("4C5C7C"), 8);
        m.Bent([new(0, 0.04f, 0), new(0, -0.09f, 0), new(0.012f, -0.125f, 0), new(0.04f, -0.135f, 0), new(0.062f, -0.11f, 0)], 0.015f,
            C("C98A5A"), 8);
    }

    /// <summary>The top of the observatory's roof.</summary>
    private static void Mast(Mason m)
    {
        // With the mast's base at y 0.1 the pole ends at 1.05, and the vane's track starts at
        // 1.06, just above it. A longer pole needs new heights in `Wen`.
        m.Rod(new(0, 0.2f, 0), new(0, 0.95f, 0), 0.016f, C("B8C4D8"), 8);
        m.Rod(new(0, -0.4f, 0), new(0, 0.42f, 0), 0.62f, C("54688E"), 8, 0.05f);
        m.Ball(0, 0.44f, 0, 0.05f, 0.05f, 0.05f, Palette.Sun, 10, 7);
        // The pairs act as switches for the axis: (1, 0) lays a bar along X and (0, 1) one along
        // Z.
        foreach (var (x, z) in new[] { (1, 0), (0, 1) })
            m.Rod(new(-0.14f * x, 0.78f, -0.14f * z), new(0.14f * x, 0.78f, 0.14f * z), 0.007f, C("B8C4D8"), 5);
    }

    /// <summary>A rooster: it knows first.</summary>
    private static void Vane(Mason m)
    {
        // The arrow and beak point to -X, the direction that the Y angles in `Wen` swing about.
        // After the gust those angles pass 150, 196, 172 and 184, closing in on 180 from alternate
        // sides.
        SKColor copper = C("F0774E"), gold = Palette.Sun;
        m.Rod(new(-0.26f, 0, 0), new(0.24f, 0, 0), 0.009f, gold, 6);
        // This plate goes to `m.Solid` directly, so the mason's current place has to be handed
        // over as a matrix.
        m.Solid.Plate([new(-0.34f, 0), new(-0.24f, -0.05f), new(-0.24f, 0.05f)], 0.01f, gold,
            Matrix4x4.CreateTranslation(m.Place(0, 0, 0)), default);
        m.Ball(0, 0.1f, 0, 0.1f, 0.07f, 0.014f, copper, 14, 8);
        m.Ball(-0.09f, 0.17f, 0, 0.042f, 0.08f, 0.013f, copper, 12, 8);
        // Tail feathers fan out from one root at rolls of -18, -48 and -78 degrees. Rolling before
        // the 0.09 offset is what spreads their tips.
        for (var i = 0; i < 3; i++)
            m.At(0.07f, 0.12f, 0).Rolled(-18 - i * 30).Ball(0, 0.09f, 0, 0.03f, 0.1f, 0.011f, i == 1 ? gold : copper.Shade(), 10, 6);
        m.Ball(-0.09f, 0.262f, 0, 0.036f, 0.026f, 0.01f, C("E5484A"), 8, 5);
        m.Rod(new(-0.12f, 0.205f, 0), new(-0.17f, 0.195f, 0), 0.016f, gold, 6, 0.002f);
        foreach (var side in new[] { -1, 1 })
            m.Ball(-0.1f, 0.212f, side * 0.013f, 0.009f, 0.009f, 0.004f, C("3A4468"), 6, 4);
        m.Rod(new(0, 0, 0), new(0, 0.05f, 0), 0.012f, gold, 6);
    }

    /// <summary>
    /// Built around the Y axis, so the Y angles in `Wen` spin it: 60 degrees up to second 0.97,
    /// then 1240 more by 1.9.
    /// </summary>
    private static void Cups(Mason m)
    {
        for (var i = 0; i < 3; i++)
        {
            // Each arm starts from the unturned mason at 0, 120 or 240 degrees, and its cup at
            // 0.15 overlaps the arm's end at 0.13.
            var arm = m.At(0, 0, 0, i * 120);
            arm.Rod(default, new(0, 0, 0.13f), 0.006f, C("DCE6EE"), 5);
            arm.Ball(0, 0, 0.15f, 0.026f, 0.034f, 0.034f, C("F4F8FC"), 10, 6);
        }
        m.Rod(new(0, -0.08f, 0), new(0, 0.02f, 0), 0.013f, C("8C9CB4"), 8);
    }

    /// <summary>A low, as on her charts: the clouds turn about it, and she has drawn in the lines.</summary>
    private static void Storm(SKCanvas canvas)
    {
        Sky(canvas, C("1F2F5C"), C("36578A"), C("5E8FB4"), C("A9CBD4"));
        // Clouds, chart lines and eye share this centre and the same vertical squash of about
        // 0.62, which makes them read as one tilted disc.
        const float x = 640, y = 190;
        Glow(canvas, x, y, 420, C("DDF2F4"), 0.85);
        for (var arm = 0; arm < 12; arm++)
        {
            // From the rim to the eye, the nearer bands over the farther ones: puffs outside, a smooth hem inside.
            var (outside, inside) = (new StringBuilder("M"), new StringBuilder());
            // Bands shrink from 700 to 106, so the later, inner ones are painted over the outer
            // ones.
            var far = 700 - arm * 54f;
            for (var i = 0; i <= 90; i++)
            {
                var turn = arm * 2.2f + i * 0.062f;
                var (sin, cos) = MathF.SinCos(turn);
                // The sine is zero at both ends of the sweep, so the band tapers to a point there
                // and is thickest halfway, at 0.26 of `far`.
                var thick = far * 0.26f * MathF.Sin(i * MathF.PI / 90);
                var radius = far * (1 - i * 0.0022f);
                // The absolute sine never dips below zero, so the edge bulges outwards in a row of
                // humps, between 0.62 and 1.0 of the thickness.
                var puff = radius + thick * (0.62f + 0.38f * MathF.Abs(MathF.Sin(i * 0.5f)));
                outside.Append(Invariant($"{x + cos * puff:0.#} {y + sin * puff * 0.62f:0.#}L"));
                // Inserting at the front reverses the inner edge. The joined path runs out along
                // the puffs from 0 to 90, returns along the hem from 90 to 0, and closes because
                // point 0 carries the Z.
                inside.Insert(0, Invariant($"{x + cos * radius:0.#} {y + sin * radius * 0.62f:0.#}{(i == 0 ? "Z" : "L")}"));
            }
            // Dividing by 12.0 keeps the fraction; whole-number division would leave each band at
            // the darkest shade.
            var shade = C("2E4378").Mix(C("9CC0D2"), arm / 12.0);
            canvas.Shape(outside.Append(inside).ToString(), shade, 0, 14);
        }
        for (var ring = 0; ring < 5; ring++)
            canvas.Stroke(Invariant($"O{x} {y} {120 + ring * 92} {(120 + ring * 92) * 0.62f}"), SKColors.White.Alpha(0.3), 2.5f);
        canvas.Fill(Invariant($"O{x} {y} 58 36"), C("F4FCFA"));
        Glow(canvas, 226, 250, 190, C("FFF2B8"), 0.6);
        canvas.Stroke("M262 60 L232 130 L256 150 L214 226 L240 240 L196 330 L212 344 L180 430 M256 150 L292 196 L284 226 M240 240 L272 290",
            C("FFF6C8"), 4);
        // The town below has been told in time.
        for (var i = 0; i < 18; i++)
        {
            // Houses are 62 wide at steps of 60, so no gap opens between them. For i = 3, `left`
            // is 160 and `high` is 71, which puts the wall's top at 505; the wall runs 10 past 576
            // to hide its lower edge.
            float left = i * 60 - 20, high = 60 + i * 37 % 50;
            var wall = i % 2 == 0 ? C("2A3A66") : C("334878");
            canvas.Fill(Invariant($"R{left} {576 - high} 62 {high + 10} 2"), wall);
            canvas.Fill(Invariant($"M{left - 6} {578 - high} L{left + 31} {540 - high} L{left + 68} {578 - high}Z"), wall);
            // The remainder leaves one window dark in two houses of every four: the left one at i
            // = 0, the right one at i = 1, and none at 2 and 3.
            for (var window = 0; window < 2; window++)
                if ((i * 3 + window) % 4 != 0)
                    canvas.Fill(Invariant($"R{left + 12 + window * 24} {594 - high} 12 15 2"), C("FFD98A"));
        }
        // Rain comes last, in front of everything. Starts range up to x 1099, past the right side,
        // because the drops slant 26 to the left and would otherwise thin out there.
        for (var i = 0; i < 70; i++)
            canvas.Stroke(Invariant($"M{i * 173 % 1100} {i * 97 % 576} l-26 44"), C("E4F2FF").Alpha(0.35), 2);
    }
}
