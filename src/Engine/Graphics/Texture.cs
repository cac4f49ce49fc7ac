using System.Buffers;

namespace Zorv.Engine;

/// <summary>A picture on the graphics card.</summary>
public sealed class Texture : DeviceAsset
{
    private static Texture? white;

    private Texture(int width, int height, TextureKind kind, bool smooth, ReadOnlySpan<byte> pixels)
    {
        if (width < 1 || height < 1)
            throw new ArgumentException($"A texture can't measure {width} x {height}.");
        Width = width;
        Height = height;
        Kind = kind;
        IsWhite = width == 1 && height == 1 && pixels.Length >= 4 && !pixels[..4].ContainsAnyExcept(byte.MaxValue);
        DeviceNumber = Graphics.Device?.CreateTexture(width, height, kind, smooth, pixels) ?? 0;
        if (DeviceNumber != 0)
            BytesOnCard += Bytes;
    }

    /// <summary>Of all pictures that are there now.</summary>
    public static long BytesOnCard { get; private set; }

    private long Bytes => (long)Width * Height * Kind switch
    {
        TextureKind.Mask => 1,
        TextureKind.SmoothTarget => 36,
        _ => 4,
    };

    public int Width { get; }

    public int Height { get; }

    public TextureKind Kind { get; }

    public int Handle => DeviceNumber;

    /// <summary>What it is laid over keeps its own colours, so that nothing needs to be read from it.</summary>
    public bool IsWhite { get; private set; }

    /// <summary>Nothing is seen through any of its points, as far as is known.</summary>
    internal bool IsOpaque { get => IsWhite || field; set; }

    /// <summary>One white pixel.</summary>
    public static Texture White
    {
        get
        {
            if (white == null || white.Handle == 0 && Graphics.Device != null)
                white = new Texture(1, 1, TextureKind.Picture, false, [255, 255, 255, 255]) { Name = "White" };
            return white;
        }
    }

    /// <summary>Four bytes a pixel, top row first, colours not multiplied by alpha.</summary>
    public static Texture FromPixels(int width, int height, byte[] rgba, bool smooth = true)
    {
        if (rgba.Length != width * height * 4)
            throw new ArgumentException($"{rgba.Length} bytes are no picture of {width} x {height}.", nameof(rgba));
        if (!HasAlpha(rgba))
            return new Texture(width, height, TextureKind.Picture, smooth, rgba) { IsOpaque = true };
        var pixels = (byte[])rgba.Clone();
        Premultiply(pixels);
        return FromPremultiplied(width, height, pixels, smooth);
    }

    internal static Texture FromPremultiplied(int width, int height, ReadOnlySpan<byte> pixels, bool smooth) =>
        new(width, height, TextureKind.Picture, smooth, pixels);

    internal static Texture Tile(int width, int height, ReadOnlySpan<byte> pixels) => new(width, height, TextureKind.Tile, true, pixels);

    /// <summary>Empty, for pictures that change often.</summary>
    public static Texture Blank(int width, int height) => new(width, height, TextureKind.Picture, true, []);

    /// <summary>Empty, one byte a pixel: white of that alpha.</summary>
    public static Texture Mask(int width, int height) => new(width, height, TextureKind.Mask, true, []);

    /// <summary>For cameras to draw into.</summary>
    public static Texture Target(int width, int height) => new(width, height, TextureKind.Target, true, []);

    /// <summary>`kind` is one of the targets.</summary>
    public static Texture Target(int width, int height, TextureKind kind) => new(width, height, kind, true, []);

    /// <summary>Replaces a part, counted from the upper left corner.</summary>
    public void Update(int x, int y, int width, int height, ReadOnlySpan<byte> pixels)
    {
        var size = Kind == TextureKind.Mask ? 1 : 4;
        if (x < 0 || y < 0 || width < 0 || height < 0 || x + width > Width || y + height > Height || pixels.Length < width * height * size)
            throw new ArgumentException($"{width} x {height} pixels at {x},{y} don't fit a texture of {Width} x {Height}.");
        if (DeviceNumber == 0 || width == 0 || height == 0)
            return;
        IsWhite = IsOpaque = false;
        pixels = pixels[..(width * height * size)];
        if (size == 1 || !HasAlpha(pixels))
        {
            Graphics.Device!.UpdateTexture(DeviceNumber, x, y, width, height, pixels);
            return;
        }
        var copy = ArrayPool<byte>.Shared.Rent(pixels.Length);
        pixels.CopyTo(copy);
        Premultiply(copy.AsSpan(0, pixels.Length));
        Graphics.Device!.UpdateTexture(DeviceNumber, x, y, width, height, copy.AsSpan(0, pixels.Length));
        ArrayPool<byte>.Shared.Return(copy);
    }

    /// <summary>Filtered edges would else take the colour that hides behind transparent pixels. False if there are none.</summary>
    internal static bool Premultiply(Span<byte> rgba)
    {
        var isChanged = false;
        for (var i = 0; i < rgba.Length; i += 4)
        {
            int alpha = rgba[i + 3];
            if (alpha == 255)
                continue;
            isChanged = true;
            rgba[i] = (byte)((rgba[i] * alpha + 127) / 255);
            rgba[i + 1] = (byte)((rgba[i + 1] * alpha + 127) / 255);
            rgba[i + 2] = (byte)((rgba[i + 2] * alpha + 127) / 255);
        }
        return isChanged;
    }

    private static bool HasAlpha(ReadOnlySpan<byte> rgba)
    {
        for (var i = 3; i < rgba.Length; i += 4)
            if (rgba[i] != 255)
                return true;
        return false;
    }

    protected override void Release()
    {
        if (DeviceNumber != 0)
        {
            Graphics.Device?.DeleteTexture(DeviceNumber);
            BytesOnCard -= Bytes;
        }
        DeviceNumber = 0;
    }
}
