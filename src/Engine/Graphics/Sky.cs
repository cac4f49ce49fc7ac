using System.Numerics;

namespace Zorv.Engine;

/// <summary>What lies behind a scene: a picture that goes all around, or plain colours, by where each part of the view looks.</summary>
internal static class Sky
{
    private const int Rows = 12, Columns = 12;

    /// <summary>Sine of the angle under the horizon at which a sky's picture ends; its upper edge is the zenith.</summary>
    private const float Lowest = 0.143f;

    private static readonly FlatGeometry Geometry = new();
    private static readonly Material Plain = new("copy");

    public static void Draw(IGraphicsDevice device, Camera camera)
    {
        var material = Lighting.SkyMaterial is { IsDestroyed: false } own ? own : Plain;
        var drift = material.GetFloat("_Drift") * Time.Now;
        var ahead = MathF.Atan2(camera.Transform.Forward.X, camera.Transform.Forward.Z);
        Geometry.VertexCount = 0;
        for (var row = 0; row < Rows; row++)
            for (var column = 0; column < Columns; column++)
            {
                var (left, right, low, high) = ((float)column / Columns, (column + 1f) / Columns, (float)row / Rows, (row + 1f) / Rows);
                var corners = Geometry.AddQuad();
                corners[0] = Corner(left, low);
                corners[1] = Corner(right, low);
                corners[2] = Corner(right, high);
                corners[3] = Corner(left, high);
            }
        Geometry.Upload(device);
        device.SetView(Matrix4x4.Identity, default, 1);
        material.TestsDepth = true;
        var call = new DrawCall
        {
            Material = material,
            Texture = ReferenceEquals(material, Plain) ? Texture.White : material.MainTexture,
            World = Matrix4x4.Identity,
            Tint = Color.White
        };
        Geometry.DrawQuads(device, ref call, 0, Rows * Columns);

        QuadVertex Corner(float x, float y)
        {
            var way = Vector3.Normalize(camera.ViewportToWorld(new Vector3(x, y, 1)) - camera.Transform.Position);
            var (top, horizon, bottom) = Lighting.Sky;
            // Most of the change lies near the horizon.
            var color = ReferenceEquals(material, Plain) ? Color.Lerp(horizon, way.Y > 0 ? top : bottom, MathF.Sqrt(MathF.Abs(way.Y)))
                : Color.White;
            // Counted from straight ahead, so that no seam crosses the view.
            var turn = ahead + MathF.IEEERemainder(MathF.Atan2(way.X, way.Z) - ahead, MathF.Tau);
            var height = (way.Y + Lowest) / (1 + Lowest);
            return new QuadVertex
            {
                Position = new Vector3(x * 2 - 1, y * 2 - 1, 0.9999999f),
                Uv = new Vector2(turn / MathF.Tau + drift, Math.Clamp(1 - height, 0.002f, 0.998f)),
                Color = color.ToBytes()
            };
        }
    }
}
