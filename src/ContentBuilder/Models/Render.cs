/*
 * Turns solids into a picture through one colour buffer and one depth buffer shared by all calls
 * of Draw. Draw poses the corners and moves them into camera space, Clip cuts each triangle at a
 * near plane, and Triangle projects it, tests the depth of each pixel and stores what Shade
 * returns. Since the buffers carry over, solids drawn one after another hide each other by
 * distance. Finish scales the result down to the requested size, and Texture makes texel arrays in
 * the layout that Draw reads.
 */
using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>
/// A small software renderer with the game's own shading (two steps of light, outline from the back faces), for sheets and
/// for pictures of places. It needs no graphics device. As in the game, +x lies to the right of a viewer that looks along +z.
/// </summary>
public sealed class Render
{
    /// <summary>
    /// Samples per pixel along each side: a 100 by 50 picture is computed at 300 by 150, and width
    /// and height below hold that enlarged size.
    /// </summary>
    private const int Fine = 3;

    private readonly int width, height;
    private readonly uint[] colors;
    private readonly float[] depths;
    private readonly Matrix4x4 view;
    private readonly float focus;
    private readonly Vector3 eye;

    /// <summary>
    /// Points from the surface towards the light. Only the normal's length is divided out later, so
    /// a new value needs length 1 for the limits in Shade to hold.
    /// </summary>
    public Vector3 Light { get; set; } = Vector3.Normalize(new(-0.5f, 0.85f, 0.6f));

    public Render(int width, int height, Vector3 eye, Vector3 target, float degrees)
    {
        this.width = width * Fine;
        this.height = height * Fine;
        this.eye = eye;
        colors = new uint[this.width * this.height];
        depths = new float[colors.Length];
        Array.Fill(depths, float.MaxValue);
        view = Matrix4x4.CreateLookAt(eye, target, Vector3.UnitY);
        // Pixels per unit at distance 1. The angle is the full vertical one: 90 degrees at an
        // enlarged height of 300 give 150 / tan 45° = 150.
        focus = this.height / 2f / MathF.Tan(degrees * MathF.PI / 360);
    }

    public void Draw(Solid solid, uint[] texture, Matrix4x4 place, Matrix4x4[]? bones = null, float outline = 0.0036f)
    {
        var count = solid.Corners.Count;
        var world = new Vector3[count];
        var normals = new Vector3[count];
        for (var i = 0; i < count; i++)
        {
            var corner = solid.Corners[i];
            var matrix = place;
            if (bones != null)
            {
                var own = bones[corner.Hold.Bone];
                // The corner's own bone gets what the other two leave: shares of 0.3 and 0.1 leave
                // it 0.6.
                if (corner.Hold.Share + corner.Hold.ThirdShare is > 0 and var others)
                    own = own * (1 - others) + bones[corner.Hold.Other] * corner.Hold.Share + bones[corner.Hold.Third] * corner.Hold.ThirdShare;
                matrix = own * place;
            }
            world[i] = Vector3.Transform(corner.Position, matrix);
            normals[i] = Vector3.Normalize(Vector3.TransformNormal(corner.Normal, matrix));
        }
        var seen = new Point[count];
        // The second pass draws a swollen hull, of which Triangle keeps only the faces turned
        // away, so it shows as a rim around the solid. An outline of 0 skips it.
        for (var pass = 0; pass < (outline > 0 ? 2 : 1); pass++)
        {
            for (var i = 0; i < count; i++)
            {
                var point = world[i];
                // The hull grows with the distance, so that the line keeps its width on the screen.
                if (pass == 1)
                    point += normals[i] * (outline * Vector3.Distance(point, eye) * 0.36f);
                seen[i] = new(Vector3.Transform(point, view), normals[i], solid.Corners[i].Uv);
            }
            for (var t = 0; t < solid.Triangles.Count; t += 3)
                Clip(texture, seen[solid.Triangles[t]], seen[solid.Triangles[t + 1]], seen[solid.Triangles[t + 2]], pass == 1);
        }
    }

    /// <summary>A corner as the camera sees it, looking along -z.</summary>
    private readonly record struct Point(Vector3 Place, Vector3 Normal, Vector2 Uv)
    {
        public static Point Mix(Point a, Point b, float t) =>
            new(Vector3.Lerp(a.Place, b.Place, t), Vector3.Lerp(a.Normal, b.Normal, t), Vector2.Lerp(a.Uv, b.Uv, t));
    }

    /// <summary>Cuts off what lies behind the camera.</summary>
    private void Clip(uint[] texture, Point a, Point b, Point c, bool isHull)
    {
        const float near = -0.1f;
        if (a.Place.Z < near && b.Place.Z < near && c.Place.Z < near) { Triangle(texture, a, b, c, isHull); return; }
        if (a.Place.Z >= near && b.Place.Z >= near && c.Place.Z >= near)
            return;
        // One corner in front of the plane leaves three corners, two leave four, hence the room
        // for 4. Their order is kept, because Triangle judges facing by it. An edge from z -0.3 to
        // 0.1 is cut at 0.2 / 0.4 = 0.5.
        Span<Point> corners = [a, b, c], kept = stackalloc Point[4];
        var count = 0;
        for (var i = 0; i < 3; i++)
        {
            Point from = corners[i], to = corners[(i + 1) % 3];
            if (from.Place.Z < near)
                kept[count++] = from;
            if (from.Place.Z < near != to.Place.Z < near)
                kept[count++] = Point.Mix(from, to, (near - from.Place.Z) / (to.Place.Z - from.Place.Z));
        }
        for (var i = 2; i < count; i++)
            Triangle(texture, kept[0], kept[i - 1], kept[i], isHull);
    }

    /// <summary>
    /// X is subtracted because the right-handed view would otherwise put +x on the left, and Y
    /// because rows count downwards. Z becomes the positive distance.
    /// </summary>
    private Vector3 Project(Vector3 place) =>
        new(width / 2f - place.X / -place.Z * focus, height / 2f - place.Y / -place.Z * focus, -place.Z);

    private void Triangle(uint[] texture, Point a, Point b, Point c, bool isHull)
    {
        Vector3 p = Project(a.Place), q = Project(b.Place), r = Project(c.Place);
        var area = (q.X - p.X) * (r.Y - p.Y) - (q.Y - p.Y) * (r.X - p.X);
        // The solid keeps triangles of positive area and the hull those of negative area. Zero
        // must go, as the weights below are divided by it.
        if (area == 0 || area > 0 == isHull)
            return;
        static float Least(float a, float b, float c) => MathF.Min(a, MathF.Min(b, c));
        static float Most(float a, float b, float c) => MathF.Max(a, MathF.Max(b, c));
        // The limits differ so that a triangle off the screen gives an empty loop: beyond the
        // right edge, left is width and right is width - 1.
        int left = (int)Math.Clamp(Least(p.X, q.X, r.X), 0, width), right = (int)Math.Clamp(Most(p.X, q.X, r.X), -1, width - 1);
        int top = (int)Math.Clamp(Least(p.Y, q.Y, r.Y), 0, height), bottom = (int)Math.Clamp(Most(p.Y, q.Y, r.Y), -1, height - 1);
        var rows = texture.Length / Solid.TextureWidth;
        for (var y = top; y <= bottom; y++)
            for (var x = left; x <= right; x++)
            {
                float px = x + 0.5f, py = y + 0.5f;
                var k1 = ((r.X - q.X) * (py - q.Y) - (r.Y - q.Y) * (px - q.X)) / area;
                var k2 = ((p.X - r.X) * (py - r.Y) - (p.Y - r.Y) * (px - r.X)) / area;
                var k3 = 1 - k1 - k2;
                if (k1 < 0 || k2 < 0 || k3 < 0)
                    continue;
                // Across the screen 1/z changes evenly, not z, so the weights are divided by
                // depth: halfway between depths 1 and 3 lies 1 / (0.5 + 0.167) = 1.5, not 2.
                float i1 = k1 / p.Z, i2 = k2 / q.Z, i3 = k3 / r.Z, z = 1 / (i1 + i2 + i3);
                var place = y * width + x;
                if (z >= depths[place])
                    continue;
                depths[place] = z;
                var uv = (a.Uv * i1 + b.Uv * i2 + c.Uv * i3) * z;
                var texel = texture[Math.Clamp((int)(uv.Y * rows), 0, rows - 1) * Solid.TextureWidth
                    + Math.Clamp((int)(uv.X * Solid.TextureWidth), 0, Solid.TextureWidth - 1)];
                var normal = (a.Normal * i1 + b.Normal * i2 + c.Normal * i3) * z;
                colors[place] = Shade(texel, Vector3.Dot(normal, Light) / MathF.Max(0.001f, normal.Length()), isHull);
            }
    }

    private static uint Shade(uint texel, float light, bool isHull)
    {
        float r = texel & 255, g = texel >> 8 & 255, b = texel >> 16 & 255;
        if (isHull)
            (r, g, b) = (r * 0.42f, g * 0.36f, b * 0.5f);
        else
        {
            // Full shade up to 0.02, none from 0.07, and a short ramp between that softens the
            // edge: 0.045 gives 0.5, so red is scaled by 0.9.
            var dark = 1 - Math.Clamp((light - 0.02f) / 0.05f, 0, 1);
            r = r * (1 - 0.2f * dark);
            g = g * (1 - 0.24f * dark);
            b = b * (1 - 0.12f * dark);
        }
        return (uint)r | (uint)g << 8 | (uint)b << 16 | 0xFF000000;
    }

    public unsafe SKImage Finish()
    {
        fixed (uint* pixels = colors)
        {
            // Pixels that no triangle reached are still 0, thus transparent, and blend with opaque
            // neighbours into soft edges when scaled down.
            using var large = SKImage.FromPixelCopy(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul),
                (IntPtr)pixels);
            using var surface = SKSurface.Create(new SKImageInfo(width / Fine, height / Fine, SKColorType.Rgba8888, SKAlphaType.Premul));
            surface.Canvas.DrawImage(large, new SKRect(0, 0, width, height), new SKRect(0, 0, width / Fine, height / Fine),
                new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
            return surface.Snapshot();
        }
    }

    public static uint[] Texture(Action<SKCanvas> draw, int height = Solid.TextureHeight)
    {
        using var surface = SKSurface.Create(new SKImageInfo(Solid.TextureWidth, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        draw(surface.Canvas);
        // This is a view into the surface's own memory, so the texels are copied out before the
        // surface is disposed.
        using var pixels = surface.PeekPixels();
        return pixels.GetPixelSpan<uint>().ToArray();
    }
}
