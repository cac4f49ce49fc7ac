using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>
/// Hair on the head: a smooth cap, and over it pointed locks that overlap. All show one painted picture, so that their light forms a ring.
/// </summary>
public sealed partial class Figure
{
    /// <summary>Heights of the highest and the widest place of the hair, and half its width.</summary>
    private const float Crown = 1.4f, Widest = 1.165f, Half = 0.236f;

    /// <summary>
    /// A lock's picture in the texture, below the plain colours: from the crown to the lowest tip, and from edge to edge.
    /// </summary>
    private static readonly SKRect lockPicture = new(520, 136, 1016, 248);

    /// <summary>A lock's section, from its left edge to the right one. It is flat below.</summary>
    private static readonly (float Across, float Out)[] section = [(-1, 0), (-0.5f, 0.75f), (0, 1), (0.5f, 0.75f), (1, 0)];

    private SKColor Under => who.Hair.Times(0.84, 0.82, 0.9);

    /// <summary>How low it hangs behind, how far it stands off there, and how blunt it ends.</summary>
    private (float Low, float Flare, float Blunt) Cut => who.Word("hair", "short") switch
    {
        "straight" => (0.47f, 0.02f, 0.85f),
        "buns" or "wavy" => (0.5f, 0.1f, 0.85f),
        "bob" => (0.92f, 0.08f, 0.9f),
        "sidebraid" => (0.93f, 0.07f, 0.85f),
        "fluffy" => (0.95f, 0.13f, 0.85f),
        "short" or "onebun" or "topknot" or "braids" or "loops" or "plait" => (0.96f, 0.03f, 0.5f),
        "spiky" => (0.97f, 0.1f, 0.3f),
        _ => (0.955f, -0.03f, 0.5f),
    };

    private bool IsLong => Cut.Low < 0.8f;

    private bool IsBob => who.Word("hair", "") == "bob";

    private void Locks()
    {
        var points = Hair.Fringe(who.Word("fringe", "choppy"));
        float first = Turn(points[0].X), last = Turn(points[^1].X);
        Cap(first, last);
        var count = IsLong ? 7 : 8;
        var step = (first + 360 - last) / (count + 1);
        for (var i = 0; i < count; i++)
        {
            var turn = last + (i + 1) * step;
            // Every other one lies above its neighbours and reaches lower; long hair is longest in the middle of the back.
            var (lift, tip) = i % 2 == 0 ? (0.075f, 0) : (0.04f, 0.035f);
            if (IsLong)
                tip += MathF.Abs(turn - 180) * 0.0006f;
            // Where a bob swells, locks of one length bend alike, and none shows its edge through the next.
            if (IsBob)
                tip = 0;
            Lock(turn, turn, Cut.Low + tip, step * 0.92f, lift, Cut.Blunt);
        }
        Front(points, first, last);
        // The outer ones hang beside the face.
        Lock((first - 24 + Turn(points[1].X)) / 2, first, HeightOf(points[0].Y), (Turn(points[1].X) - first + 24) * 0.58f, 0.05f, 0.3f);
        Lock((last + 24 + Turn(points[^2].X)) / 2, last, HeightOf(points[^1].Y), (last + 24 - Turn(points[^2].X)) * 0.58f, 0.05f, 0.3f);
    }

    /// <summary>
    /// The fringe is one smooth surface from the crown to the tips and notches; only its lower part swells to locks, with a line in each notch.
    /// </summary>
    private void Front(Vector2[] points, float first, float last)
    {
        const int rows = 7;
        var steps = points.Length > 13 ? 2 : 3;
        List<(float Turn, float Low, float Across)> columns = [(first, HeightOf(points[1].Y), 1)];
        for (var i = 1; i < points.Length - 2; i++)
        {
            var isNotch = i % 2 == 1;
            Vector2 notch = points[isNotch ? i : i + 1], tip = points[isNotch ? i + 1 : i];
            for (var step = 0; step < steps; step++)
            {
                // A lock leaves its notch steeply and bends towards its tip.
                var way = (isNotch ? step : steps - step) / (float)steps;
                columns.Add((Turn(float.Lerp(notch.X, tip.X, way)), HeightOf(float.Lerp(notch.Y, tip.Y, MathF.Pow(way, 0.7f))), 1 - way));
            }
        }
        columns.Add((Turn(points[^2].X), HeightOf(points[^2].Y), 1));
        columns.Add((last, HeightOf(points[^2].Y), 1));
        solid.Grid(rows, columns.Count - 1, false, (r, c) =>
        {
            var (turn, low, across) = columns[c];
            var t = Up(r);
            var swell = (1 - across * across) * 0.05f * (1 - t);
            return Place(turn, float.Lerp(low, Crown, t), r == 0 ? -0.14f : 0.04f * MathF.Min(1, (1 - t) * 4) + swell);
        }, (r, _) => r == 0 ? Under : null, Sway, false, (r, c) =>
        {
            // The line in a notch ends half way up, below the ring of light.
            var (_, low, across) = columns[c];
            return PictureAt(float.Lerp(low, Crown, Up(r)), float.Lerp(MathF.Sqrt(across), across * 0.75f, MathF.Min(1, Up(r) * 1.6f)));
        });

        // Row 0 folds the edge inwards.
        static float Up(int r) => MathF.Sin(Math.Max(0, r - 1) / (rows - 1f) * MathF.PI / 2);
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

    private static Hold Sway(Vector3 point)
    {
        var still = Rig.Find("Bip001 Head");
        if (point.Y > 1.02f || point.Z >= 0)
            return new(still);
        return point.Y > 0.9f ? new(still, Rig.Find("Hair_Back1"), (1.02f - point.Y) / 0.12f)
            : Rig.Hang("Hair_Back", point.Y - Rig.Lowered);
    }

    /// <summary>What shows between the locks behind, down to the nape.</summary>
    private void Cap(float first, float last)
    {
        const int rows = 6, columns = 12;
        var nape = IsLong ? 1.08f : IsBob ? 0.96f : 1;
        solid.Grid(rows, columns, false, (r, c) =>
        {
            // Row 0 folds the edge inwards.
            var up = MathF.Sin(Math.Max(0, r - 1) / (rows - 1f) * MathF.PI / 2);
            var y = float.Lerp(c is 0 or columns ? Widest : nape, Crown, up);
            return Place(float.Lerp(last, first + 360, c / (float)columns), y, r == 0 ? -0.16f : y < Widest ? -0.07f : 0);
        }, (r, _) => r == 0 ? Under : who.Hair, Sway);
    }

    /// <summary>From the crown down to the height `tip`, turning from one angle to another. `blunt` goes from 0, a point, to 1.</summary>
    private void Lock(float from, float to, float tip, float half, float lift, float blunt)
    {
        var rows = Math.Clamp((int)((Crown - tip) * 14), 5, 8);
        const float top = 1.2f, thick = 0.075f;
        const float radius = Crown - Widest;
        var isWavy = IsLong && Cut.Flare > 0.05f && tip < 0.8f;
        var length = tip > Widest ? radius * (top - MathF.Asin((tip - Widest) / radius)) : radius * top + Widest - tip;
        var begin = solid.Corners.Count;
        solid.Grid(rows, section.Length, true, (r, c) =>
        {
            var t = 1 - r / (float)rows;
            var end = MathF.Max(0, t * 2 - 1);
            var wide = half * MathF.Min(1, 0.7f + t * 0.6f) * (1 - MathF.Pow(end, 1.7f + blunt * 5));
            var y = Height(r);
            var wave = isWavy ? MathF.Sin((1.1f - y) * 17) * Math.Clamp((1.1f - y) * 5, 0, 1) : 0;
            // The lock comes out of the cap, and lies on top of it from there on.
            var off = float.Lerp(-0.06f, lift, MathF.Min(1, t * 2.6f)) + section[c].Out * thick * MathF.Min(0.4f + t * 2, 1 - end * 0.75f)
                + wave * 0.035f;
            return Place(float.Lerp(from, to, t * t) + section[c].Across * wide + wave * 3, y, off);
        }, (_, c) => c < 4 ? null : Under, Sway, false, (r, c) => PictureAt(Height(r), section[c].Across));
        // Lit as one head of hair rather than lock by lock.
        for (var i = begin; i < solid.Corners.Count; i++)
        {
            var (place, normal, _, _) = solid.Corners[i];
            var outwards = Vector3.Normalize(new(place.X, MathF.Max(0, place.Y - Widest), place.Z));
            solid.Corners[i] = solid.Corners[i] with { Normal = Vector3.Normalize(normal + outwards * 0.5f) };
        }

        // Down the round of the head, then straight.
        float Height(int r)
        {
            var way = (1 - r / (float)rows) * length;
            return way < radius * top ? Widest + radius * MathF.Sin(top - way / radius) : Widest + radius * top - way;
        }
    }

    /// <summary>A tied bunch: three locks side by side that bend smoothly through the points.</summary>
    private void Tail(Func<Vector3, Hold> hold, (float X, float Y, float Z, float Radius)[] points)
    {
        const int steps = 8;
        foreach (var (side, share) in (ReadOnlySpan<(float, float)>)[(0, 1), (1, 0.9f), (-1, 0.8f)])
        {
            var rings = new Ring[steps + 1];
            for (var i = 0; i <= steps; i++)
            {
                var at = At(i * share * (points.Length - 1) / steps);
                var end = MathF.Sqrt(MathF.Min(1, (steps - i) / (steps * 0.3f)));
                var wide = MathF.Max(0.004f, at.W * (side == 0 ? 0.86f : 0.6f) * end);
                rings[i] = new(new(at.X, at.Y, at.Z + side * at.W * 0.5f), wide, wide * 0.9f);
            }
            solid.Tube(rings, 6, who.Hair, hold, true, row => row > steps * 0.8f ? Under : who.Hair);
        }

        Vector4 At(float way)
        {
            var i = Math.Min((int)way, points.Length - 2);
            var t = way - i;
            Vector4 a = Point(i - 1), b = Point(i), c = Point(i + 1), d = Point(i + 2);
            return 0.5f * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t * t + (3 * b - a - 3 * c + d) * t * t * t);
        }

        Vector4 Point(int i)
        {
            var (x, y, z, radius) = points[Math.Clamp(i, 0, points.Length - 1)];
            return new(x, y, z, radius);
        }
    }

    private float PictureX(float height) =>
        float.Lerp(lockPicture.Left, lockPicture.Right, Math.Clamp((Crown - height) / (Crown - Cut.Low), 0, 1));

    private Vector2 PictureAt(float height, float across) =>
        new(PictureX(height) / Solid.TextureWidth, (lockPicture.MidY + across * lockPicture.Height / 2) / Solid.TextureHeight);

    /// <summary>Darker tips, a line along both edges, and the light that lies around the head.</summary>
    private void PaintLock(SKCanvas canvas)
    {
        var (hair, around) = (who.Hair, lockPicture);
        around.Inflate(8, 8);
        canvas.Save();
        canvas.ClipRect(around);
        using var colors = SKShader.CreateLinearGradient(
            new(around.Left, 0), new(around.Right, 0), [hair, hair, hair.Times(0.86, 0.82, 0.93)], [0, 0.45f, 1], SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = colors };
        canvas.DrawRect(around, paint);
        float middle = lockPicture.MidY, half = lockPicture.Height / 2, high = PictureX(1.335f), low = PictureX(1.3f);
        canvas.Fill(FormattableString.Invariant(
            $"""
            M{high} {middle} Q{high} {middle - half * 0.7f} {low} {middle - half * 0.8f} Q{low} {middle} {PictureX(1.285f)} {middle + half * 0.1f}
            Q{low} {middle + half * 0.4f} {low} {middle + half * 0.75f} Q{high} {middle + half * 0.6f} {high} {middle}Z
            """), hair.Lit(0.3));
        foreach (var edge in (ReadOnlySpan<float>)[lockPicture.Top, lockPicture.Bottom])
            canvas.Stroke(FormattableString.Invariant($"M{high} {edge} L{around.Right} {edge}"), hair.Line().Mix(hair, 0.3), 10);
        canvas.Restore();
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
                    solid.Ball(new(s * 0.225f, 1.215f, -0.04f), new(0.03f, 0.042f, 0.042f), who.Trim, head, 8, 4);
                    Tail(Side, [(s * 0.23f, 1.23f, -0.045f, 0.036f), (s * 0.30f, 1.22f, -0.05f, 0.06f), (s * 0.36f, 1.1f, -0.05f, 0.072f),
                        (s * 0.375f, 0.95f, -0.05f, 0.066f), (s * 0.365f, 0.8f, -0.04f, 0.046f), (s * 0.385f, 0.68f, -0.03f, 0.006f)]);
                    break;
                case "drill":
                    solid.Ball(new(s * 0.23f, 1.17f, 0.01f), new(0.035f, 0.045f, 0.04f), who.Trim, head, 8, 4);
                    Strand(Side, [.. Enumerable.Range(0, 15)
                        .Select(i => (s * (0.262f + 0.012f * MathF.Sin(i)), 1.16f - i * 0.031f, 0f,
                            (i % 3 == 0 ? 0.044f : 0.072f) * (1 - i * 0.038f)))]);
                    break;
                case "braids":
                    Strand(Side, [.. Enumerable.Range(0, 14)
                        .Select(i => (s * (0.19f - i * 0.004f), 1.0f - i * 0.031f, 0.09f + i * 0.004f,
                            i == 13 ? 0.004f : i % 3 == 0 ? 0.025f : 0.046f))]);
                    solid.Ball(new(s * 0.145f, 0.64f, 0.135f), new(0.026f, 0.014f, 0.026f), who.Trim, Side, 8, 3);
                    break;
                case "buns":
                    solid.Ball(new(s * 0.155f, 1.37f, -0.03f), new(0.078f, 0.072f, 0.072f), who.Hair, head, 12, 7);
                    break;
                case "sidebraid" when s > 0:
                    Strand(Side, [.. Enumerable.Range(0, 15)
                        .Select(i => (0.19f - i * 0.006f, 1.0f - i * 0.031f, 0.08f + i * 0.006f,
                            i == 14 ? 0.004f : i % 3 == 0 ? 0.026f : 0.053f))]);
                    break;
                case "plait" when s < 0:
                    // Thick, and before her left shoulder, so that it is seen from the front too.
                    Strand(Side, [.. Enumerable.Range(0, 17)
                        .Select(i => (-0.205f + i * 0.006f, 1.03f - i * 0.031f, 0.06f + MathF.Min(i, 8) * 0.01f,
                            i == 16 ? 0.004f : i % 3 == 0 ? 0.034f : 0.068f))]);
                    solid.Ball(new(-0.118f, 0.585f, 0.14f), new(0.04f, 0.017f, 0.04f), who.Trim, Side, 8, 3);
                    break;
                case "loops":
                    solid.Ball(new(s * 0.215f, 1.08f, 0.05f), new(0.038f, 0.028f, 0.038f), who.Trim, head, 6, 3);
                    Ringlet(new(s * 0.235f, 0.965f, 0.045f), 0.062f, 0.1f, Side);
                    break;
                case "crown" when s > 0:
                    solid.Grid(30, 5, true, (r, c) =>
                    {
                        // Around the head, highest above the forehead.
                        var (sin, cos) = MathF.SinCos(r * MathF.Tau / 30);
                        var (outwards, up) = MathF.SinCos(c * MathF.Tau / 5);
                        var thick = r % 3 == 0 ? 0.03f : 0.046f;
                        return new(sin * (0.2f + outwards * thick), 1.305f + cos * 0.03f + up * thick, cos * (0.19f + outwards * thick) - 0.012f);
                    }, (r, _) => r % 3 == 2 ? Under : who.Hair, head);
                    break;
                case "topknot" when s > 0:
                    solid.Ball(new(0, 1.405f, -0.02f), new(0.05f, 0.028f, 0.05f), who.Trim, head, 10, 4);
                    foreach (var (x, z) in (ReadOnlySpan<(float, float)>)
                        [(0, 0.02f), (0.1f, 0), (-0.1f, 0), (0.04f, -0.09f), (-0.04f, -0.09f)])
                        solid.Tube([new(new(x * 0.1f, 1.41f, -0.02f + z * 0.1f), 0.03f, 0.03f),
                            new(new(x * 0.6f, 1.47f, -0.02f + z * 0.6f), 0.042f, 0.034f),
                            new(new(x * 1.15f, 1.505f, -0.02f + z * 1.15f), 0.028f, 0.022f),
                            new(new(x * 1.6f, x == 0 ? 1.55f : 1.5f, -0.02f + z * 1.6f), 0.003f, 0.003f)], 6, who.Hair, head);
                    break;
                case "pony" when s > 0:
                    // The tail falls to one side, so that it is seen from the front too.
                    solid.Ball(new(0.07f, 1.385f, -0.1f), new(0.045f, 0.04f, 0.045f), who.Trim, head, 8, 4);
                    Tail(Back, [(0.07f, 1.39f, -0.11f, 0.04f), (0.14f, 1.46f, -0.16f, 0.062f), (0.24f, 1.39f, -0.24f, 0.084f),
                        (0.31f, 1.2f, -0.27f, 0.086f), (0.32f, 0.98f, -0.27f, 0.07f), (0.34f, 0.8f, -0.26f, 0.048f),
                        (0.38f, 0.68f, -0.26f, 0.006f)]);
                    break;
                case "onebun" when s > 0:
                    solid.Ball(new(0, 1.42f, -0.06f), new(0.088f, 0.074f, 0.08f), who.Hair, head, 12, 7);
                    break;
            }
        }
    }

    /// <summary>A plait whose end is tied up again beside the head.</summary>
    private void Ringlet(Vector3 middle, float wide, float high, Func<Vector3, Hold> hold) => solid.Grid(15, 5, true, (r, c) =>
    {
        var (sin, cos) = MathF.SinCos(r * MathF.Tau / 15);
        var (ahead, outwards) = MathF.SinCos(c * MathF.Tau / 5);
        var thick = r % 3 == 0 ? 0.022f : 0.034f;
        return middle + new Vector3(sin * (wide + outwards * thick), cos * (high + outwards * thick), ahead * thick);
    }, (r, _) => r % 3 == 2 ? Under : who.Hair, hold);

    private void Strand(Func<Vector3, Hold> hold, (float X, float Y, float Z, float Radius)[] points)
    {
        var rings = points.Select(point => new Ring(new(point.X, point.Y, point.Z), point.Radius, point.Radius * 0.86f)).ToArray();
        // Below each bulge lies a shade.
        solid.Tube(rings, 6, who.Hair, hold, true, row => points[row + 1].Radius < points[row].Radius ? Under : who.Hair);
    }
}
