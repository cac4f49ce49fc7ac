using System.Numerics;

namespace Zorv.Engine;

/// <summary>The colours behind a scene, by how high each part of the picture looks.</summary>
internal static class Sky
{
    private const int Rows = 12;

    private static readonly FlatGeometry Geometry = new();
    private static readonly Material Plain = new("copy");

    public static void Draw(IGraphicsDevice device, Camera camera)
    {
        Geometry.VertexCount = 0;
        for (var row = 0; row < Rows; row++)
        {
            var (low, high) = ((float)row / Rows, (float)(row + 1) / Rows);
            var corners = Geometry.AddQuad();
            corners[0] = Corner(camera, 0, low);
            corners[1] = Corner(camera, 1, low);
            corners[2] = Corner(camera, 1, high);
            corners[3] = Corner(camera, 0, high);
        }
        Geometry.Upload(device);
        device.SetView(Matrix4x4.Identity, default, 1);
        var call = new DrawCall { Material = Plain, Texture = Texture.White, World = Matrix4x4.Identity, Tint = Color.White };
        Geometry.DrawQuads(device, ref call, 0, Rows);
    }

    private static QuadVertex Corner(Camera camera, float x, float y)
    {
        var way = Vector3.Normalize(camera.ViewportToWorld(new Vector3(x, y, 1)) - camera.Transform.Position);
        var (top, horizon, bottom) = Lighting.Sky;
        // Most of the change lies near the horizon.
        var color = Color.Lerp(horizon, way.Y > 0 ? top : bottom, MathF.Sqrt(MathF.Abs(way.Y)));
        return new QuadVertex { Position = new Vector3(x * 2 - 1, y * 2 - 1, 0), Color = color.ToBytes() };
    }
}
