using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// A small software renderer with the game's own shading (two steps of light, outline from the back faces), for sheets and
/// for pictures of places. It needs no graphics device.
public sealed class Render
{
    const int Fine = 3;

    readonly int width, height;
    readonly uint[] colors;
    readonly float[] depths;
    readonly Matrix4x4 view;
    readonly float focus;
    readonly Vector3 eye;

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
                if (corner.Hold.Share > 0) own = own * (1 - corner.Hold.Share) + bones[corner.Hold.Other] * corner.Hold.Share;
                matrix = own * place;
            }
            world[i] = Vector3.Transform(corner.Position, matrix);
            normals[i] = Vector3.Normalize(Vector3.TransformNormal(corner.Normal, matrix));
        }
        var at = new Vector3[count];
        for (var pass = 0; pass < (outline > 0 ? 2 : 1); pass++)
        {
            for (var i = 0; i < count; i++)
            {
                var point = world[i];
                // The hull grows with the distance, so that the line keeps its width on the screen.
                if (pass == 1) point += normals[i] * (outline * Vector3.Distance(point, eye) * 0.36f);
                var seen = Vector3.Transform(point, view);
                at[i] = new(width / 2f + seen.X / -seen.Z * focus, height / 2f - seen.Y / -seen.Z * focus, -seen.Z);
            }
            for (var t = 0; t < solid.Triangles.Count; t += 3)
                Triangle(solid, texture, at, normals, solid.Triangles[t], solid.Triangles[t + 1], solid.Triangles[t + 2], pass == 1);
        }
    }

    void Triangle(Solid solid, uint[] texture, Vector3[] at, Vector3[] normals, int a, int b, int c, bool isHull)
    {
        Vector3 p = at[a], q = at[b], r = at[c];
        if (p.Z < 0.05f || q.Z < 0.05f || r.Z < 0.05f) return;
        var area = (q.X - p.X) * (r.Y - p.Y) - (q.Y - p.Y) * (r.X - p.X);
        if (area == 0 || area < 0 == isHull) return;
        int left = Math.Max(0, (int)MathF.Min(p.X, MathF.Min(q.X, r.X))), right = Math.Min(width - 1, (int)MathF.Max(p.X, MathF.Max(q.X, r.X)));
        int top = Math.Max(0, (int)MathF.Min(p.Y, MathF.Min(q.Y, r.Y))), bottom = Math.Min(height - 1, (int)MathF.Max(p.Y, MathF.Max(q.Y, r.Y)));
        Vector2 u = solid.Corners[a].Uv, v = solid.Corners[b].Uv, w = solid.Corners[c].Uv;
        for (var y = top; y <= bottom; y++)
            for (var x = left; x <= right; x++)
            {
                float px = x + 0.5f, py = y + 0.5f;
                var k1 = ((r.X - q.X) * (py - q.Y) - (r.Y - q.Y) * (px - q.X)) / area;
                var k2 = ((p.X - r.X) * (py - r.Y) - (p.Y - r.Y) * (px - r.X)) / area;
                var k3 = 1 - k1 - k2;
                if (k1 < 0 || k2 < 0 || k3 < 0) continue;
                float i1 = k1 / p.Z, i2 = k2 / q.Z, i3 = k3 / r.Z, z = 1 / (i1 + i2 + i3);
                var place = y * width + x;
                if (z >= depths[place]) continue;
                depths[place] = z;
                var uv = (u * i1 + v * i2 + w * i3) * z;
                var texel = texture[Math.Clamp((int)(uv.Y * Solid.TextureHeight), 0, Solid.TextureHeight - 1) * Solid.TextureWidth + Math.Clamp((int)(uv.X * Solid.TextureWidth), 0, Solid.TextureWidth - 1)];
                var normal = (normals[a] * i1 + normals[b] * i2 + normals[c] * i3) * z;
                colors[place] = Shade(texel, Vector3.Dot(normal, Light) / MathF.Max(0.001f, normal.Length()), isHull);
            }
    }

    static uint Shade(uint texel, float light, bool isHull)
    {
        float r = texel & 255, g = texel >> 8 & 255, b = texel >> 16 & 255;
        if (isHull) (r, g, b) = (r * 0.42f, g * 0.36f, b * 0.5f);
        else
        {
            var dark = 1 - Math.Clamp((light - 0.02f) / 0.05f, 0, 1);
            (r, g, b) = (r * (1 - 0.2f * dark), g * (1 - 0.24f * dark), b * (1 - 0.12f * dark));
        }
        return (uint)r | (uint)g << 8 | (uint)b << 16 | 0xFF000000;
    }

    public unsafe SKImage Finish()
    {
        fixed (uint* pixels = colors)
        {
            using var large = SKImage.FromPixelCopy(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul), (IntPtr)pixels);
            using var surface = SKSurface.Create(new SKImageInfo(width / Fine, height / Fine, SKColorType.Rgba8888, SKAlphaType.Premul));
            surface.Canvas.DrawImage(large, new SKRect(0, 0, width, height), new SKRect(0, 0, width / Fine, height / Fine), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
            return surface.Snapshot();
        }
    }

    public static uint[] Texture(Action<SKCanvas> draw)
    {
        using var surface = SKSurface.Create(new SKImageInfo(Solid.TextureWidth, Solid.TextureHeight, SKColorType.Rgba8888, SKAlphaType.Premul));
        draw(surface.Canvas);
        using var pixels = surface.PeekPixels();
        return pixels.GetPixelSpan<uint>().ToArray();
    }
}
