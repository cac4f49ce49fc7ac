using System.Numerics;

namespace Zorv.Engine;

/// <summary>A picture that stands in a scene. Neighbours in drawing order that share a picture and a material are drawn at once.</summary>
public sealed class SpriteRenderer : Renderer
{
    public const float PixelsPerUnit = 100;

    private Texture? texture;
    private Color color = Color.White;
    private uint colorBytes = uint.MaxValue;
    private Vector4 region = new(0, 0, 1, 1);
    private Vector2 size, pivot = new(0.5f, 0.5f);

    [Authored]
    public Texture? Texture
    {
        get => texture;
        set => Change(ref texture, value);
    }

    [Authored]
    public Color Color
    {
        get => color;
        set
        {
            Change(ref color, value);
            colorBytes = value.ToBytes();
        }
    }

    /// <summary>Left, top, right and bottom as shares of the picture.</summary>
    [Authored]
    public Vector4 Region
    {
        get => region;
        set => Change(ref region, value);
    }

    /// <summary>In units; 0 takes the picture's own, 100 pixels a unit.</summary>
    [Authored]
    public Vector2 Size
    {
        get => size;
        set => Change(ref size, value);
    }

    /// <summary>Which point of the picture stands at the object: 0,0 is the lower left corner.</summary>
    [Authored]
    public Vector2 Pivot
    {
        get => pivot;
        set => Change(ref pivot, value);
    }

    protected override Material UsualMaterial => Material.Sprite;

    internal Texture CurrentTexture => texture is { IsDestroyed: false } own ? own : Texture.White;

    private void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        Version++;
    }

    internal void Write(Span<QuadVertex> corners, in Matrix4x4 world)
    {
        var shown = size;
        if (shown == default)
            shown = texture is { IsDestroyed: false } own
                ? new Vector2(own.Width * (region.Z - region.X), own.Height * (region.W - region.Y)) / PixelsPerUnit
                : Vector2.One;
        var across = new Vector3(world.M11, world.M12, world.M13) * shown.X;
        var up = new Vector3(world.M21, world.M22, world.M23) * shown.Y;
        var lowerLeft = world.Translation - across * pivot.X - up * pivot.Y;
        var (left, top, right, bottom) = (region.X, region.Y, region.Z, region.W);
        corners[0] = new QuadVertex { Position = lowerLeft, Uv = new(left, bottom), Color = colorBytes };
        corners[1] = new QuadVertex { Position = lowerLeft + across, Uv = new(right, bottom), Color = colorBytes };
        corners[2] = new QuadVertex { Position = lowerLeft + across + up, Uv = new(right, top), Color = colorBytes };
        corners[3] = new QuadVertex { Position = lowerLeft + up, Uv = new(left, top), Color = colorBytes };
    }
}
