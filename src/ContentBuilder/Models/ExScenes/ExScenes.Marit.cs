/*
 * Stages a storm around a figure who crouches, then spreads her arms. A painted sky, lighthouse
 * and sea form the backdrop; in front of it move a lifebuoy in her left hand, a breaking wave, a
 * row of lower waves and a block of rain, all built as meshes. The poses and the waves share one
 * clock: her arms are wide at 1.1, and the waves reach their height at 1.16, so a change to one
 * set of times needs the other checked. AlongCurve gives the big wave both its outline and the
 * places of its foam.
 */
using System.Numerics;
using SkiaSharp;
using static System.FormattableString;

namespace Zorv.ContentBuilder;

public static partial class ExScenes
{
    /// <summary>The wave comes, everybody is behind her, and she stands: with her arms wide, she is the harbour.</summary>
    private static ExScene Marit => new()
    {
        Moves =
        [
            (0.62f, bracing),
            (0.84f, bracing with { Hip = new(0, -0.07f, 0) }),
            (1.1f, sheltering with { Hip = new(0, 0.02f, 0), Hair = -18 }),
            (1.24f, sheltering),
            (1.9f, sheltering with { Spine = new(2, -5, 0), HandL = new(-0.33f, 0.04f, 0.06f) }),
        ],
        Views =
        [
            new(0.6f, new(0.35f, 0.5f, 2.0f), new(0.02f, 0.74f, 0), -8),
            new(1.12f, new(0.05f, 0.46f, 2.3f), new(-0.06f, 0.86f, 0), -5),
            new(1.9f, new(-0.08f, 0.52f, 2.08f), new(-0.07f, 0.88f, 0), -2),
        ],
        Detail = 0.75f,
        Place = static canvas =>
        {
            Sky(canvas, C("27364E"), C("41607A"), C("87A6B0"));
            // A cloud's height is 0.24 of its width, which gives fractions such as 40.8; Invariant
            // keeps the decimal point whatever the culture, as path text needs.
            foreach (var (x, y, wide) in new[] { (120, 60, 200), (420, 30, 240), (800, 70, 260), (620, 110, 170),
                (260, 130, 150), (990, 150, 150) })
                canvas.Fill(Invariant($"O{x} {y} {wide} {wide * 0.24f}"), C("1F2C42").Alpha(0.55));
            // Both beams start at the lamp, 786 150, and are painted before the tower, so that the
            // lantern covers their tips.
            using (var beam = Shapes.Path("M786 150 L-60 20 L-60 300Z"))
                canvas.Fill(beam, Shapes.Gradient(new(786, 0), new(-60, 0), C("FFF8DC").Alpha(0.95), C("B9D4E2").Alpha(0.2)));
            using (var beam = Shapes.Path("M786 150 L1090 90 L1090 230Z"))
                canvas.Fill(beam, Shapes.Gradient(new(786, 0), new(1090, 0), C("FFF8DC").Alpha(0.95), C("D6E4E4").Alpha(0.4)));
            canvas.Fill("M660 400 C690 350 740 344 790 340 C860 344 900 370 930 400Z", C("33455A"));
            canvas.Shape("M756 180 L816 180 L832 352 L740 352Z", C("F4EFE2"), 4, 14);
            canvas.Fill("M752 222 L820 222 L824 262 L748 262Z M744 304 L828 304 L832 346 L740 346Z", C("E2604E"));
            canvas.Shape("R748 168 76 14 3", C("33455A"), 3, 4);
            canvas.Shape("R762 126 48 42 3", C("FFF3C0"), 4, 0);
            canvas.Shape("M754 128 L786 96 L818 128Z", C("E2604E"), 4, 6);
            Glow(canvas, 786, 148, 110, C("FFF6D0"), 0.95);
            // The sea comes after the rock and hides its lower edge. The stroke below repeats this
            // crest line as foam, so the two path texts must change together.
            canvas.Fill("M0 400 C80 360 150 372 230 396 C330 420 420 366 520 384 C640 404 720 372 820 388 C910 400 970 380 1024 386 "
                + "L1024 576 L0 576Z", C("3F6A80"));
            canvas.Stroke("M0 400 C80 360 150 372 230 396 C330 420 420 366 520 384 C640 404 720 372 820 388 C910 400 970 380 1024 386",
                C("C9E2E6").Alpha(0.8), 6);
        },
        Things =
        [
            new()
            {
                Shape = Lifebuoy,
                Hand = Hand.Left,
                Turns = [(0.62f, new(10, 0, 60)), (0.84f, new(10, 0, 60)), (1.1f, new(0, 8, 4)), (1.24f, new(0, 8, 12)),
                    (1.9f, new(0, 8, 9))],
            },
            new()
            {
                Shape = BreakingWave,
                Way = [(0.6f, new(0.8f, -1.3f, -1.5f)), (0.9f, new(0.6f, -0.6f, -1.5f)), (1.16f, new(0.4f, 0.28f, -1.5f)),
                    (1.9f, new(0.36f, 0.26f, -1.5f))],
                Turns = [(0.6f, new(0, 0, -14)), (1.16f, new(0, 0, 0)), (1.9f, new(0, 0, 4))],
            },
            new()
            {
                Shape = static m => RowOfWaves(m, C("4A8296"), 0.42f, 1.9f),
                Way = [(0.6f, new(0.3f, -0.5f, -1.2f)), (1.16f, new(0, 0.16f, -1.2f)), (1.9f, new(-0.2f, 0.08f, -1.2f))],
            },
            new()
            {
                Shape = static m =>
                {
                    // The drops fill a column almost 5 high, which sinks by 3.4 during the scene,
                    // so that rain keeps coming from above.
                    for (var i = 0; i < 150; i++)
                    {
                        // The remainders of i * 0.618 and i * 0.37 spread the drops without a
                        // visible grid: drop 1 lands at x 0.52, y 0.03, z -0.73.
                        Vector3 top = new(i * 0.618f % 1 * 4.4f - 2.2f, i * 0.0334f, -0.4f - i * 0.37f % 1 * 0.9f);
                        // A streak leans 0.05 for 0.2 of height, the same slope as the path of the
                        // whole block, 0.85 for 3.4, so the drops fall along their own length.
                        m.Rod(top, top - new Vector3(0.05f, 0.2f, 0), 0.0035f, C("D4E8F0"), 3);
                    }
                },
                Way = [(0.5f, new(0.6f, 0, 0)), (1.9f, new(-0.25f, -3.4f, 0))],
            },
        ],
        Says = [(0.9f, "wide"), (1.5f, "")],
    };

    private static readonly Pose bracing = poised with
    {
        Hip = new(0, -0.06f, 0),
        Spine = new(24, 12, 0),
        Head = new(0, -8, 0),
        HandL = new(-0.12f, -0.12f, 0.2f),
    };

    /// <summary>
    /// Starts from a fresh Pose and not from poised, unlike bracing, so whatever is not set here
    /// has Pose's own defaults.
    /// </summary>
    private static readonly Pose sheltering = new()
    {
        Hip = new(0, -0.03f, 0),
        Spine = new(0, -3, 0),
        Head = new(2, 2, 0),
        FootR = new(0.07f, 0, 0.02f),
        FootL = new(-0.07f, 0, 0),
        HandR = new(0.33f, 0.0f, 0.04f),
        Weapon = new(-64, 62, 0),
        HandL = new(-0.33f, 0.03f, 0.06f),
        Hair = -8,
    };

    /// <summary>Held by its lower rim.</summary>
    private static void Lifebuoy(Mason m)
    {
        const float radius = 0.17f, thick = 0.052f;
        // A little behind her fingers, so that they close over it.
        m = m.At(0, 0, -0.045f);
        // Share 0 is the lowest point and half a turn the highest. With far equal to radius, share
        // 0 gives y 0, the height of her hand, and share 0.5 gives 0.34.
        static Vector3 At(float share, float far) =>
            new(-0.07f - MathF.Sin(share * MathF.Tau) * far, radius - MathF.Cos(share * MathF.Tau) * far, 0);
        // Rows go round the ring and columns round its tube; row 32 falls on row 0 and closes it.
        // Two rows in eight are orange, which makes four bands.
        m.Solid.Grid(32, 12, true, (r, c) =>
        {
            var (sin, cos) = MathF.SinCos(c * MathF.Tau / 12);
            return m.Place(At(r / 32f, radius + sin * thick) + new Vector3(0, 0, -cos * thick));
        }, static (r, _) => r % 8 is 3 or 4 ? C("F2603A") : C("FFF8EA"), static _ => default);
        // Four bows of rope, each a quarter turn. The first runs from share 0.125 to 0.375, the
        // centres of two orange bands. Its ends lie at 0.216, just inside the outer rim at 0.222,
        // and its middle stands out to 0.246.
        for (var i = 0; i < 4; i++)
        {
            Vector3[] rope = [.. Enumerable.Range(0, 9).Select(step =>
                At((i + 0.5f + step / 8f) / 4, radius + 0.046f + 0.03f * MathF.Sin(step * MathF.PI / 8)))];
            m.Bent(rope, 0.009f, C("D9A066"), 6);
        }
    }

    /// <summary>As high as a house, and about to fall over her.</summary>
    private static void BreakingWave(Mason m)
    {
        // Its back and its hollow, from the foot to the tip.
        Vector2[] back = [new(2.3f, -0.6f), new(2.05f, 0.3f), new(1.8f, 0.9f), new(1.5f, 1.36f), new(1.15f, 1.62f), new(0.8f, 1.68f),
            new(0.52f, 1.58f), new(0.36f, 1.4f)];
        Vector2[] hollow = [new(0.5f, -0.6f), new(0.78f, 0.16f), new(0.98f, 0.56f), new(1.05f, 0.9f), new(0.98f, 1.18f), new(0.8f, 1.34f),
            new(0.58f, 1.38f), new(0.38f, 1.34f)];
        // One colour for each strip from back to hollow. The length also sets the number of
        // strips, so adding a colour makes the mesh finer.
        SKColor[] water = [C("2B5E78"), C("2B5E78"), C("3F7F98"), C("2F6883"), C("2F6883"), C("5FA3B4"), C("3F7F98"),
            C("3F7F98"), C("BFE0E4")];
        m.Solid.Grid(28, water.Length, false, (r, c) =>
        {
            var share = c / (float)water.Length;
            // Rows climb from foot to tip, and the columns blend from one outline to the other.
            // The outlines are 1.8 apart at the foot and nearly meet at the tip, which gives the
            // wave its taper.
            var at = Vector2.Lerp(AlongCurve(back, r / 28f), AlongCurve(hollow, r / 28f), share);
            // The sine bulges the middle forward by up to 0.25 and leaves both edges at z 0.
            return m.Place(new(at, 0.25f * MathF.Sin(share * MathF.PI)));
        }, (_, c) => water[c], static _ => default, isInside: true);
        for (var i = 0; i < 32; i++)
        {
            // Foam along the crest, in larger pieces towards its tip.
            var at = AlongCurve(back, 0.1f + i * 0.0288f);
            // Growth along the crest plus an uneven step of 0 to 0.036: piece 0 is 0.05, piece 1
            // about 0.088 and piece 31 about 0.118.
            var size = 0.05f + i * 0.0018f + i * 7 % 4 * 0.012f;
            m.Ball(at.X, at.Y, 0.05f, size, size, size * 0.6f, C("F6FCFC"), 10, 6);
        }
        // Smaller flecks under the tip, lowered by 0, 0.15, 0.1, 0.05, 0 and 0.15 so that they do
        // not form a line.
        for (var i = 0; i < 6; i++)
            m.Ball(0.3f + i * 0.075f, 1.3f - i * 11 % 4 * 0.05f, 0.06f, 0.055f - i * 0.003f, 0.065f, 0.04f, C("F6FCFC"), 10, 6);
    }

    /// <summary>A soft line through points: where it is after a share of them.</summary>
    private static Vector2 AlongCurve(Vector2[] points, float share)
    {
        // Needs at least two points and a share from 0 to 1. The limit lets share 1 use the last
        // segment: with 8 points, i is 6 and t is 1, which gives the last point exactly.
        var i = Math.Min((int)(share * (points.Length - 1)), points.Length - 2);
        Vector2 from = points[i], to = points[i + 1];
        // At either end the missing neighbour is replaced by the end point itself.
        Vector2 before = points[Math.Max(i - 1, 0)], after = points[Math.Min(i + 2, points.Length - 1)];
        var t = share * (points.Length - 1) - i;
        // A Catmull-Rom spline: it passes through the points, and its direction at a point follows
        // the line between that point's neighbours.
        return from + (to - before) * (0.5f * t) + (before * 2 - from * 5 + to * 4 - after) * (0.5f * t * t)
            + ((from - to) * 3 + after - before) * (0.5f * t * t * t);
    }

    /// <summary>A row of waves with foam on their crests, as a stage has them.</summary>
    private static void RowOfWaves(Mason m, SKColor color, float tall, float shift)
    {
        const int columns = 56;
        Vector3 Crest(int i)
        {
            // The crests stand sharp and lean.
            var x = i * 6f / columns - 3;
            // The absolute sine touches zero in a sharp corner, so 1 - wave peaks there; the
            // crests stand about 1.65 apart.
            var wave = MathF.Abs(MathF.Sin(x * 1.9f + shift));
            // The second, slower sine varies the crests between 0.6 and 1 of tall, so that they
            // are not all alike.
            return new(x, tall * (1 - wave) * (0.8f + 0.2f * MathF.Sin(x * 1.3f + shift)), 0);
        }
        for (var i = 0; i < columns; i++)
        {
            // Neighbouring columns share a crest point, so no gap opens between them. The three
            // bands below, foam, light and body, meet at 0.07 and 0.154 under the crest; the long
            // foot moves with the crest.
            Vector3 left = Crest(i), right = Crest(i + 1), down = new(0, -0.07f, 0), foot = new(0, -1.4f, 0);
            m.Slab(C("F2FAFA"), left + down, right + down, right, left);
            m.Slab(color.Lit(0.2), left + down * 2.2f, right + down * 2.2f, right + down, left + down);
            m.Slab(color, left + foot, right + foot, right + down * 2.2f, left + down * 2.2f);
        }
    }
}
