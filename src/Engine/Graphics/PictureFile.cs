using StbImageSharp;

namespace Zorv.Engine;

/// A decoded picture on its way to the graphics card. `Read` may run on any thread.
public sealed record PictureFile(int Width, int Height, byte[] Pixels)
{
    private const int LargestSide = 8192;

    public static PictureFile Read(byte[] file)
    {
        using var stream = new MemoryStream(file, writable: false);
        if (ImageInfo.FromStream(stream) is not { Width: > 0 and <= LargestSide, Height: > 0 and <= LargestSide })
            throw new FormatException($"This is no picture of at most {LargestSide} pixels a side.");
        var image = ImageResult.FromMemory(file, ColorComponents.RedGreenBlueAlpha);
        Texture.Premultiply(image.Data);
        return new PictureFile(image.Width, image.Height, image.Data);
    }

    public Texture ToTexture(string name)
    {
        var texture = Texture.FromPremultiplied(Width, Height, Pixels, smooth: true);
        texture.Name = name;
        return texture;
    }
}
