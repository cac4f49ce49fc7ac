using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>
/// Hair on the head: two smooth sheets hang from the crown, the fringe before the face and the rest behind it, and part into locks below.
/// </summary>
public sealed partial class Figure
{
    /// <summary>Heights of the highest and the widest place of the hair, and half its width.</summary>
    private const float Crown = 1.4f, Widest = 1.165f, Half = 0.236f;

    /// <summary>Locks of the fringe and of other hair in the texture, from the crown to the lowest tip, and from edge to edge.</summary>
    private static readonly SKRect frontPicture = new(520, 133, 1016, 187), backPicture = new(520, 197, 1016, 251);

    /// <summary>
    /// One line down a sheet: where its lock parts from the next one, how low the tip of the lock is, and how far from its middle the line
    /// runs, from -1 to 1. A broad lock shows the picture of several: `Middle` counts them up to its middle, `Wide` from there to its edge.
    /// </summary>
    private readonly record struct Line(float Turn, float Parting, float Tip, float Across, float Blunt, bool IsOdd, float Middle,
        float Wide)
    {
        public float Low => float.Lerp(Parting, Tip, MathF.Pow(1 - MathF.Pow(MathF.Abs(Across), Blunt), 0.75f));

        /// <summary>How far from the lock's middle a place is: below the parting the lock narrows towards its tip.</summary>
        public float AcrossAt(float height)
        {
            if (Wide > 1)
                return Across;
            var way = Math.Clamp((Parting - height) / MathF.Max(0.001f, Parting - Tip), 0, 1);
            var edge = MathF.Pow(1 - MathF.Pow(way, 1 / 0.75f), 1 / Blunt);
            return Math.Clamp(Across / MathF.Max(0.3f, edge), -1, 1);
        }
    }

    private SKColor Under => who.Hair.Times(0.84, 0.82, 0.9);

    /// <summary>How low it hangs behind, how far it stands off there, how blunt its locks end, and how far up they part.</summary>
    private (float Low, float Flare, float Blunt, float Parting) Cut => who.Word("hair", "short") switch
    {
        "straight" => (0.47f, 0.02f, 2.2f, 0.13f),
        "buns" or "wavy" => (0.5f, 0.1f, 2, 0.12f),
        "bob" => (0.925f, 0.08f, 2.6f, 0.035f),
        "sidebraid" => (0.93f, 0.07f, 2.2f, 0.06f),
        "fluffy" => (0.95f, 0.13f, 2, 0.08f),
        "short" or "onebun" or "topknot" or "braids" or "loops" or "plait" => (0.935f, 0.03f, 1.7f, 0.09f),
        "spiky" => (0.94f, 0.12f, 1.25f, 0.14f),
        _ => (0.935f, -0.03f, 1.7f, 0.08f),
    };

    private bool IsLong => Cut.Low < 0.8f;

    private bool IsBob => who.Word("hair", "") == "bob";

    private void Locks()
    {
        var fringe = Fringe();
        // A curtain has no tips: it falls from its parting to either side.
        var isCurtain = fringe.Length % 2 == 0;
        if (isCurtain)
            fringe = [fringe[0], fringe.MinBy(static point => point.Y), fringe[^1]];
        float first = Turn(fringe[0].X), last = Turn(fringe[^1].X);
        var points = Array.ConvertAll(fringe, static point => (Turn: Turn(point.X), Height: HeightOf(point.Y)));
        // The outer locks of the fringe begin under the hair behind them.
        Sheet(Lines([(first - 17, points[0].Height + 0.1f), .. points, (last + 17, points[^1].Height + 0.1f)],
            isCurtain ? 0.55f : 1.2f), true);

        var count = IsLong ? 8 : 9;
        var (from, wide) = (last - 4, (368 + first - last) / count);
        List<(float, float)> behind = [];
        for (var i = 0; i <= count * 2; i++)
        {
            var turn = from + i * wide / 2;
            var tip = Cut.Low + (IsBob ? 0 : i % 4 == 1 ? 0 : 0.03f) + (IsLong ? MathF.Abs(turn - 180) * 0.0006f : 0);
            behind.Add((turn, i % 2 == 1 ? tip : tip + Cut.Parting));
        }
        Sheet(Lines([.. behind], Cut.Blunt), false);
    }

    /// <summary>Her eyes are taller than the portrait's and her brows lie higher: the locks before them are shorter, so that one sees both.</summary>
    private Vector2[] Fringe() => Array.ConvertAll(Hair.Fringe(who.Word("fringe", "choppy")), static point =>
        MathF.Abs(point.X - 256) < 90 && point.Y < 300 ? point with { Y = point.Y - 17 } : point);

    /// <summary>From partings and tips in turn, each by its angle and height.</summary>
    private static Line[] Lines((float Turn, float Height)[] points, float blunt)
    {
        List<Line> lines = [];
        var shown = 0f;
        for (var tip = 1; tip < points.Length; tip += 2)
            foreach (var side in (ReadOnlySpan<int>)[-1, 1])
            {
                var (turn, height) = points[tip];
                var parting = points[tip + side];
                var wide = 0.5f + MathF.Floor(MathF.Abs(parting.Turn - turn) / 20);
                if (side < 0)
                    shown += wide;
                // Lines run where the picture turns around, and between.
                var steps = (int)(wide * 2) * (wide < 1 ? 4 : 2);
                for (var step = side < 0 ? -steps : 1; step <= (side < 0 ? 0 : steps); step++)
                    if (step > -steps || tip == 1)
                        lines.Add(new(float.Lerp(turn, parting.Turn, MathF.Abs(step) / (float)steps),
                            MathF.Max(parting.Height, height + 0.001f), height, step / (float)steps, blunt, tip % 4 == 3, shown, wide));
                if (side > 0)
                    shown += wide;
            }
        return [.. lines];
    }

    /// <summary>A sheet of hair with an inner side. Its outer edges lie on the head, so that both sheets pass into each other.</summary>
    private void Sheet(Line[] lines, bool isFront)
    {
        var inner = isFront ? 1 : IsLong ? 6 : 3;
        var rows = inner + (isFront ? 10 : IsLong ? 15 : 11);
        var begin = solid.Corners.Count;
        solid.Grid(rows, lines.Length - 1, false, (r, c) =>
        {
            var line = lines[c];
            var y = Height(r, line);
            var (edge, across) = (c == 0 || c == lines.Length - 1, line.AcrossAt(y));
            var hanging = Math.Clamp((1.33f - y) / 0.16f, 0, 1);
            // Up on the head the fringe rises from the hair behind it without a step.
            var rise = edge ? 0 : Math.Clamp(MathF.Min(c, lines.Length - 1 - c) / 4f + (1.22f - y) * 8, 0, 1);
            var off = isFront ? float.Lerp(-0.03f, 0.045f * MathF.Min(1, (Crown - y) * 14), rise) : 0;
            if (!edge)
                off += (1 - across * across) * hanging * (isFront ? 0.045f : line.IsOdd ? 0.075f : 0.045f);
            if (r < inner && !edge)
                off -= isFront ? 0.12f : 0.1f;
            var wave = Cut.Flare > 0.05f && IsLong ? MathF.Sin((1.1f - y) * 17) * Math.Clamp((1.1f - y) * 5, 0, 1) : 0;
            return Place(line.Turn + wave * 3, y, off + wave * 0.04f);
        }, (r, _) => r < inner ? Under : null, Sway, false, (r, c) =>
        {
            var y = Height(r, lines[c]);
            return PictureAt(y, Wave(lines[c].Middle + lines[c].AcrossAt(y) * lines[c].Wide), isFront);
        });
        Round(begin);
        // Behind her the inner side lies in the shade, wherever the light comes from.
        var under = solid.Swatch(Under);
        for (var i = begin; i < solid.Corners.Count && !isFront; i++)
            if (solid.Corners[i] is var corner && corner.Uv == under)
                solid.Corners[i] = corner with { Normal = Vector3.Normalize(corner.Normal * 0.4f - Vector3.UnitY) };

        // Row `inner` runs along the tips. Above it the rows follow the round of the head.
        float Height(int r, Line line)
        {
            if (r < inner)
                return isFront ? line.Low + 0.012f : float.Lerp(MathF.Max(line.Low, 1.05f), line.Low, MathF.Sqrt(r / (float)inner));
            const float radius = Crown - Widest, quarter = radius * MathF.PI / 2;
            var length = line.Low > Widest ? radius * MathF.Acos((line.Low - Widest) / radius) : quarter + Widest - line.Low;
            var way = length * MathF.Pow((rows - r) / (float)(rows - inner), IsLong && !isFront ? 1.35f : 1.1f);
            return way < quarter ? Widest + radius * MathF.Cos(way / radius) : Widest + quarter - way;
        }
    }

    /// <summary>Lit as one head of hair rather than lock by lock.</summary>
    private void Round(int begin)
    {
        for (var i = begin; i < solid.Corners.Count; i++)
        {
            var (place, normal, _, _) = solid.Corners[i];
            var outwards = Vector3.Normalize(new(place.X, MathF.Max(0, place.Y - Widest), place.Z + 0.012f));
            if (Vector3.Dot(normal, outwards) > 0)
                solid.Corners[i] = solid.Corners[i] with { Normal = Vector3.Normalize(normal + outwards * 0.9f) };
        }
    }

    /// <summary>
    /// A place of the hair, by its turn in degrees and its height; `off` is how far it stands off, as a share of half the width.
    /// </summary>
    private Vector3 Place(float turn, float y, float off)
    {
        var up = (y - Widest) / (Crown - Widest);
        var behind = Math.Clamp((MathF.Abs(MathF.IEEERemainder(turn, 360)) - 70) / 30, 0, 1);
        var reach = off;
        if (up > 0)
            reach += MathF.Sqrt(MathF.Max(0, 1 - up * up));
        else
        {
            reach += 1 - 0.035f * MathF.Min(4, up * up) * float.Lerp(1, 0.3f, behind);
            // A bob is widest half way down and curls in below.
            reach += behind * Cut.Flare * (IsBob ? 1.6f * MathF.Sin(MathF.Min(1.15f, -up) * 4)
                : MathF.Min(1.6f, -up) * (IsLong ? 0.55f : 1));
        }
        if (IsLong)
            reach *= float.Lerp(1, 0.86f, behind * Math.Clamp((0.95f - y) * 3, 0, 1));
        var (sin, cos) = MathF.SinCos(turn * MathF.PI / 180);
        return new(sin * reach * Half, y, cos * reach * 0.232f - 0.012f);
    }

    /// <summary>What hangs behind swings; towards the face it keeps to the head.</summary>
    private static Hold Sway(Vector3 point)
    {
        var still = Rig.Find("Bip001 Head");
        var free = Math.Clamp(-point.Z / 0.07f, 0, 1);
        if (point.Y > 1.02f || free == 0)
            return new(still);
        if (point.Y > 0.9f)
            return new(still, Rig.Find("Hair_Back1"), (1.02f - point.Y) / 0.12f * free);
        var hang = Rig.Hang("Hair_Back", point.Y - Rig.Lowered);
        return free == 1 ? hang : new(hang.Bone, hang.Other, hang.Share * free, still, 1 - free);
    }

    /// <summary>A tied bunch: three locks side by side that bend smoothly through the points.</summary>
    private void Tail(Func<Vector3, Hold> hold, (float X, float Y, float Z, float Radius)[] points)
    {
        const int steps = 12, sides = 12;
        foreach (var (side, share) in (ReadOnlySpan<(float, float)>)[(0, 1), (1, 0.92f), (-1, 0.84f)])
        {
            var rings = new Ring[steps + 1];
            for (var i = 0; i <= steps; i++)
            {
                var at = Along(points, i * share / steps);
                var end = MathF.Sqrt(MathF.Min(1, (steps - i) / (steps * 0.4f)));
                var wide = MathF.Max(0.002f, at.W * (side == 0 ? 0.9f : 0.66f) * end);
                rings[i] = new(new(at.X, at.Y, at.Z + side * at.W * 0.45f), wide, wide * 0.9f);
            }
            Rope(rings, sides, hold);
        }
    }

    /// <summary>A smooth way through points, from 0 to 1.</summary>
    private static Vector4 Along((float X, float Y, float Z, float Radius)[] points, float share)
    {
        var way = share * (points.Length - 1);
        var i = Math.Min((int)way, points.Length - 2);
        return Smooth(i, way - i, i =>
        {
            var (x, y, z, radius) = points[Math.Clamp(i, 0, points.Length - 1)];
            return new(x, y, z, radius);
        });
    }

    /// <summary>Hair along rings, from its root to its tip.</summary>
    private void Rope(Ring[] rings, int sides, Func<Vector3, Hold> hold) => solid.Grid(rings.Length - 1, sides, true, (r, c) =>
    {
        var way = Vector3.Normalize(rings[Math.Min(r + 1, rings.Length - 1)].Middle - rings[Math.Max(r - 1, 0)].Middle);
        var ahead = Vector3.Normalize(Vector3.UnitZ - way * way.Z);
        var (sin, cos) = MathF.SinCos(c * MathF.Tau / sides);
        var wide = r == 0 ? 0.3f : 1;
        return rings[r].Middle + (Vector3.Cross(way, ahead) * (sin * rings[r].Across) + ahead * (cos * rings[r].Along)) * wide;
    }, (_, _) => null, hold, false, (r, c) =>
        PictureAt(float.Lerp(1.36f, Cut.Low, r / (rings.Length - 1f)), Wave(c * 4f / sides + 0.5f), false));

    /// <summary>Up and down between -1 and 1, so that neighbouring locks meet at the same edge.</summary>
    private static float Wave(float way) => 1 - 4 * MathF.Abs(way / 2 - MathF.Floor(way / 2) - 0.5f);

    /// <summary>
    /// Lumps that lean to either side in turn, as plaited hair shows them. They meet in the middle: seen from afar, all are one.
    /// </summary>
    private void Plait(Func<Vector3, Hold> hold, int lumps, Func<float, (Vector3 Middle, float Wide)> at,
        Func<float, Vector3>? ahead = null)
    {
        const int rows = 5, sides = 7;
        for (var i = 0; i < lumps; i++)
        {
            var t = (i + 0.5f) / lumps;
            var (middle, wide) = at(t);
            var way = Vector3.Normalize(at(t + 0.01f).Middle - at(t - 0.01f).Middle);
            var front = ahead?.Invoke(t) ?? Vector3.UnitZ;
            front = Vector3.Normalize(front - way * Vector3.Dot(front, way));
            var side = Vector3.Cross(way, front) * (i % 2 == 0 ? 1 : -1);
            var along = way * 0.8f - side * 0.6f;
            var across = Vector3.Cross(along, front);
            middle += side * (wide * 0.3f);
            solid.Grid(rows, sides, true, (r, c) =>
            {
                if (r is 0 or rows)
                    return at((i + r / rows) / (float)lumps).Middle;
                var (up, flat) = MathF.SinCos(r * MathF.PI / rows - MathF.PI / 2);
                var (sin, cos) = MathF.SinCos(c * MathF.Tau / sides);
                return middle + along * (up * wide * 0.95f) + (across * sin * 0.66f + front * cos * 0.8f) * (flat * wide);
            }, (_, _) => null, hold, false, (r, c) =>
                PictureAt(float.Lerp(1.3f, Cut.Low, r / (float)rows), Wave(c * 4f / sides + 0.5f), false));
        }
    }

    /// <summary>A knot of hair.</summary>
    private void Bun(Vector3 middle, Vector3 half)
    {
        var begin = solid.Corners.Count;
        solid.Grid(9, 16, true, (r, c) =>
        {
            var (up, flat) = MathF.SinCos(r * MathF.PI / 9 - MathF.PI / 2);
            var (sin, cos) = MathF.SinCos(c * MathF.Tau / 16);
            return middle + new Vector3(sin * flat * half.X, up * half.Y, cos * flat * half.Z);
        }, (_, _) => null, head, false, (r, c) => PictureAt(float.Lerp(1.18f, 1.4f, r / 9f), Wave(c / 4f + r * 0.12f), false));
        // Its shade begins lower than the head's: in one line with that, one would seem to see through the head.
        for (var i = begin; i < solid.Corners.Count; i++)
            solid.Corners[i] = solid.Corners[i] with { Normal = Vector3.Normalize(solid.Corners[i].Normal + new Vector3(0, 1.6f, 0)) };
    }

    /// <summary>The light lies high on the head, above the partings.</summary>
    private const float Shine = 1.305f;

    private Vector2 PictureAt(float height, float across, bool isFront)
    {
        var picture = isFront ? frontPicture : backPicture;
        return new(PictureX(height, isFront) / Solid.TextureWidth, (picture.MidY + across * picture.Height / 2) / Solid.TextureHeight);
    }

    private float PictureX(float height, bool isFront) => float.Lerp(frontPicture.Left, frontPicture.Right,
        Math.Clamp((Crown - height) / (Crown - (isFront ? 0.88f : Cut.Low)), 0, 1));

    /// <summary>A lock has a side away from the light, single hairs that run into its tip, lines where it parts, and a gleam.</summary>
    private void PaintLock(SKCanvas canvas, bool isFront)
    {
        var picture = isFront ? frontPicture : backPicture;
        var hair = who.Hair;
        float half = picture.Height / 2, right = picture.Right;
        float X(float height) => PictureX(height, isFront);
        var around = picture;
        around.Inflate(8, 5);
        canvas.Save();
        canvas.ClipRect(around);
        using (var paint = new SKPaint
        {
            Shader = SKShader.CreateLinearGradient(new(X(1.25f), 0), new(right, 0),
                [hair, isFront ? hair.Lit(0.13) : hair.Times(0.87, 0.85, 0.93)], SKShaderTileMode.Clamp),
        })
            canvas.DrawRect(around, paint);
        canvas.Translate(0, picture.MidY);
        // The side away from the light.
        canvas.Fill(FormattableString.Invariant(
            $"M{X(1.27f)} {half + 6} Q{X(1.2f)} {half * 0.35f} {X(1.1f)} {half * 0.3f} L{right + 9} {half * 0.1f} V{half + 6}Z"),
            hair.Shade().Alpha(0.5));
        foreach (var (across, from, to) in (ReadOnlySpan<(float, float, float)>)
            [(-0.5f, 1.24f, 0), (-0.08f, 1.2f, 0.3f), (0.6f, 1.22f, 0.15f)])
            Hairline(X(from), float.Lerp(right, X(from), to), across * half, 2.2f, hair.Line().Mix(hair, 0.5));
        foreach (var edge in (ReadOnlySpan<float>)[-half, half])
            Hairline(X(1.285f), right + 200, edge, 8, hair.Line().Mix(hair, 0.2));
        // A ring about combed hair: its upper edge is smooth, and below each strand ends in a point.
        var gleam = Hair.Gleam(hair);
        ReadOnlySpan<float> strands = [0.03f, 0.055f, 0.035f, 0.07f, 0.045f, 0.06f, 0.025f];
        for (var i = 0; i < strands.Length; i++)
        {
            var (y, wide, top) = ((i - 3) / 3.5f * half, half / 6.6f, Shine - MathF.Abs(i - 3) * 0.002f);
            var between = X(top - strands[i] * 0.5f);
            canvas.Fill(FormattableString.Invariant(
                $"""
                M{X(top)} {y - wide} Q{X(top + 0.006f)} {y} {X(top)} {y + wide} Q{between} {y + wide * 0.8f} {X(top - strands[i])} {y}
                Q{between} {y - wide * 0.8f} {X(top)} {y - wide}Z
                """), gleam);
        }
        canvas.Restore();

        // It begins as a point.
        void Hairline(float from, float to, float y, float width, SKColor color)
        {
            var (middle, up, down) = ((from + to) / 2, y - width / 2, y + width / 2);
            canvas.Fill(FormattableString.Invariant($"M{from} {y} Q{middle} {up} {to} {up} V{down} Q{middle} {down} {from} {y}Z"), color);
        }
    }

    /// <summary>How far to the side, in degrees, a point of the portrait lies on the head.</summary>
    private static float Turn(float x)
    {
        var d = x - 256;
        return 0.5f * d + 0.18f * d * MathF.Abs(d) / 130;
    }

    private void HairStyle()
    {
        Hold Back(Vector3 p) => Rig.Hang("Hair_Back", p.Y - Rig.Lowered);
        foreach (var s in (ReadOnlySpan<int>)[1, -1])
        {
            Hold Side(Vector3 p) => Rig.Hang(s > 0 ? "Hair_R" : "Hair_L", p.Y - Rig.Lowered);
            switch (who.Word("hair", "short"))
            {
                case "twin":
                    solid.Ball(new(s * 0.235f, 1.215f, -0.04f), new(0.032f, 0.045f, 0.045f), who.Trim, head, 12, 7);
                    Tail(Side, [(s * 0.23f, 1.23f, -0.045f, 0.036f), (s * 0.30f, 1.22f, -0.05f, 0.06f), (s * 0.36f, 1.1f, -0.05f, 0.072f),
                        (s * 0.375f, 0.95f, -0.05f, 0.066f), (s * 0.365f, 0.8f, -0.04f, 0.046f), (s * 0.385f, 0.68f, -0.03f, 0.006f)]);
                    break;
                case "drill":
                    solid.Ball(new(s * 0.24f, 1.17f, 0.01f), new(0.035f, 0.045f, 0.04f), who.Trim, head, 12, 7);
                    Curl(Side, s);
                    break;
                case "braids":
                    Plait(Side, 11, t => (new(s * (0.195f - t * 0.05f), 1.01f - t * 0.36f, 0.09f + t * 0.05f), 0.05f - t * 0.012f));
                    solid.Ball(new(s * 0.145f, 0.64f, 0.14f), new(0.03f, 0.016f, 0.03f), who.Trim, Side, 10, 5);
                    Tuft(Side, new(s * 0.145f, 0.64f, 0.14f), 0.034f, 0.075f);
                    break;
                case "buns":
                    Bun(new(s * 0.155f, 1.37f, -0.03f), new(0.08f, 0.074f, 0.074f));
                    break;
                case "sidebraid" when s > 0:
                    Plait(Side, 12, static t => (new(0.2f - t * 0.08f, 1.01f - t * 0.4f, 0.08f + t * 0.07f), 0.058f - t * 0.014f));
                    solid.Ball(new(0.118f, 0.6f, 0.15f), new(0.032f, 0.016f, 0.032f), who.Trim, Side, 10, 5);
                    Tuft(Side, new(0.118f, 0.6f, 0.15f), 0.036f, 0.08f);
                    break;
                case "plait" when s < 0:
                    // Thick, and before her left shoulder, so that it is seen from the front too.
                    Plait(Side, 12, static t =>
                        (new(-0.21f + t * 0.09f, 1.04f - t * 0.44f, 0.06f + MathF.Min(t * 1.6f, 0.8f) * 0.1f), 0.076f - t * 0.02f));
                    solid.Ball(new(-0.118f, 0.59f, 0.14f), new(0.042f, 0.02f, 0.042f), who.Trim, Side, 10, 5);
                    Tuft(Side, new(-0.118f, 0.59f, 0.14f), 0.045f, 0.09f);
                    break;
                case "loops":
                    // Plaits whose ends are tied up again beside the head.
                    solid.Ball(new(s * 0.215f, 1.08f, 0.05f), new(0.038f, 0.028f, 0.038f), who.Trim, head, 10, 6);
                    for (var strand = 0; strand < 2; strand++)
                        Rope([.. Enumerable.Range(0, 33).Select(i => MathF.SinCos(i * MathF.Tau / 32)).Select((turn, i) =>
                        {
                            var (aside, ahead) = MathF.SinCos(i * MathF.Tau / 8 + strand * MathF.PI);
                            var away = 1 + aside * 0.17f;
                            return new Ring(new(s * (0.24f + turn.Sin * 0.066f * away), 0.965f + turn.Cos * 0.1f * away, 0.045f + ahead * 0.014f),
                                0.024f, 0.024f);
                        })], 8, Side);
                    break;
                case "crown" when s > 0:
                    // Around the head, highest above the forehead.
                    Plait(head, 24, static t =>
                    {
                        var (sin, cos) = MathF.SinCos(t * MathF.Tau);
                        return (new(sin * 0.2f, 1.305f + cos * 0.03f, cos * 0.19f - 0.012f), 0.054f);
                    }, static t => new(MathF.Sin(t * MathF.Tau), 0.8f, MathF.Cos(t * MathF.Tau)));
                    break;
                case "topknot" when s > 0:
                    solid.Ball(new(0, 1.405f, -0.02f), new(0.05f, 0.028f, 0.05f), who.Trim, head, 14, 6);
                    foreach (var (x, z) in (ReadOnlySpan<(float, float)>)
                        [(0, 0.02f), (0.1f, 0), (-0.1f, 0), (0.04f, -0.09f), (-0.04f, -0.09f)])
                        Rope([.. Enumerable.Range(0, 8).Select(i => Along([(x * 0.1f, 1.41f, -0.02f + z * 0.1f, 0.028f),
                            (x * 0.6f, 1.47f, -0.02f + z * 0.6f, 0.042f), (x * 1.15f, 1.505f, -0.02f + z * 1.15f, 0.03f),
                            (x * 1.6f, x == 0 ? 1.55f : 1.5f, -0.02f + z * 1.6f, 0.002f)], i / 7f))
                            .Select(static at => new Ring(new(at.X, at.Y, at.Z), at.W, at.W * 0.85f))], 8, head);
                    break;
                case "pony" when s > 0:
                    // The tail falls to one side, so that it is seen from the front too.
                    solid.Ball(new(0.07f, 1.385f, -0.1f), new(0.047f, 0.042f, 0.047f), who.Trim, head, 12, 7);
                    Tail(Back, [(0.07f, 1.39f, -0.11f, 0.04f), (0.14f, 1.46f, -0.16f, 0.062f), (0.24f, 1.39f, -0.24f, 0.084f),
                        (0.31f, 1.2f, -0.27f, 0.086f), (0.32f, 0.98f, -0.27f, 0.07f), (0.34f, 0.8f, -0.26f, 0.048f),
                        (0.38f, 0.68f, -0.26f, 0.006f)]);
                    break;
                case "onebun" when s > 0:
                    Bun(new(0, 1.42f, -0.06f), new(0.088f, 0.076f, 0.08f));
                    break;
            }
        }
    }

    /// <summary>What looks out below a plait's tie.</summary>
    private void Tuft(Func<Vector3, Hold> hold, Vector3 from, float wide, float length) =>
        Rope([.. Enumerable.Range(0, 6).Select(i => i / 5f).Select(t => new Ring(from - new Vector3(0, t * length, 0),
            wide * MathF.Sin(0.6f + t * 2.5f), wide * 0.8f * MathF.Sin(0.6f + t * 2.5f)))], 8, hold);

    /// <summary>A bunch that winds down to its tip: rolls that lean, each smaller than the one above it.</summary>
    private void Curl(Func<Vector3, Hold> hold, int side)
    {
        var top = new Vector3(side * 0.268f, 1.207f, 0);
        for (var i = 0; i < 7; i++)
        {
            var wide = 0.084f - i * 0.0085f;
            var high = wide * 0.56f;
            var (upper, lower) = (top, top - new Vector3(side * 0.002f, high * 1.45f, 0));
            var middle = (upper + lower) / 2;
            solid.Grid(7, 14, true, (r, c) =>
            {
                if (r is 0 or 7)
                    return r == 0 ? lower : upper;
                var (up, flat) = MathF.SinCos(r * MathF.PI / 7 - MathF.PI / 2);
                var (sin, cos) = MathF.SinCos(c * MathF.Tau / 14);
                flat = MathF.Pow(MathF.Max(0, flat), 0.7f);
                return middle + new Vector3(sin * flat * wide, up * high + side * sin * flat * wide * 0.35f, cos * flat * wide * 0.94f);
            }, (_, _) => null, hold, false, (r, c) =>
                PictureAt(1.32f - MathF.Abs(MathF.IEEERemainder(c / 14f - 0.04f, 1)) * 0.5f, (r / 3.5f - 1) * 0.86f, false));
            top = lower;
        }
        Tuft(hold, top + new Vector3(0, 0.015f, 0), 0.026f, 0.08f);
    }
}
