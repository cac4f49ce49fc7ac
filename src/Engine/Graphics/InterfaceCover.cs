using System.Numerics;

namespace Zorv.Engine;

/// <summary>
/// Finds the picture or plain colour that fills the whole window: a menu's ground, for example. What lies below it needn't be drawn,
/// neither the interface nor what the cameras see.
/// </summary>
internal static class InterfaceCover
{
    /// <summary>The batch and its quad with which drawing may begin, -1 without a cover. `half` is half the size that is seen.</summary>
    public static (int Batch, int Quad) Find(List<QuadBatch> batches, int mask, Vector2 half)
    {
        for (var i = batches.Count - 1; i >= 0; i--)
            if (batches[i] is { ClipCount: 0, Tint.A: >= 1 } batch && Layers.Holds(mask, batch.Layer) && LetsNothingThrough(batch.Material)
                && Covers(batch, half))
                return (i, batch.Cover.Quad);
        return (-1, 0);
    }

    private static bool LetsNothingThrough(Material material) => ReferenceEquals(material, Material.Sprite);

    private static bool Covers(QuadBatch batch, Vector2 half)
    {
        if (batch.Cover.Version != batch.Version)
            batch.Cover = Largest(batch);
        var (_, quad, low, high) = batch.Cover;
        ref readonly var world = ref batch.World;
        if (quad < 0 || world.M12 != 0 || world.M21 != 0 || world.M13 != 0 || world.M23 != 0)
            return false;
        var (one, other) = (Vector2.Transform(low, world), Vector2.Transform(high, world));
        // Less than half a pixel is lost to rounding.
        half *= 0.9995f;
        return Math.Min(one.X, other.X) <= -half.X && Math.Min(one.Y, other.Y) <= -half.Y
            && Math.Max(one.X, other.X) >= half.X && Math.Max(one.Y, other.Y) >= half.Y;
    }

    /// <summary>Of those that are upright and have no transparent point.</summary>
    private static (int Version, int Quad, Vector2 Low, Vector2 High) Largest(QuadBatch batch)
    {
        var found = (batch.Version, -1, Vector2.Zero, Vector2.Zero);
        var size = 0f;
        if (!batch.Texture.IsOpaque)
            return found;
        for (var quad = 0; quad < batch.QuadCount; quad++)
        {
            var corners = batch.Vertices.AsSpan(quad * 4, 4);
            var (low, high) = (corners[0].Position.AsVector2(), corners[2].Position.AsVector2());
            var area = MathF.Abs((high.X - low.X) * (high.Y - low.Y));
            if (area < size || corners[1].Position.AsVector2() != new Vector2(low.X, high.Y)
                || corners[3].Position.AsVector2() != new Vector2(high.X, low.Y)
                || (corners[0].Color & corners[1].Color & corners[2].Color & corners[3].Color) >> 24 != byte.MaxValue)
                continue;
            found = (batch.Version, quad, low, high);
            size = area;
        }
        return found;
    }
}
