/*
 * Decodes a picture file into one array, the full size first and the smaller ones behind it, and
 * makes a texture or a PNG file of it. Read tries PngReader and leaves to the general reader what
 * that one returns null for; after that, both results go through the same steps. Pixels and ToPng
 * use only the full size, while ToTexture hands on the whole array.
 */
using System.Buffers.Binary;
using System.IO.Compression;
using System.IO.Hashing;
using StbImageSharp;

namespace Zorv.Engine;

/// <summary>A decoded picture: four bytes a pixel, top row first, colours multiplied by alpha. It may be made on any thread.</summary>
public sealed record PictureFile(int Width, int Height)
{
    /// <summary>
    /// Keeps the sums in Read within an int: 8192 * 8192 * 4 is 268,435,456.
    /// </summary>
    private const int LargestSide = 8192;

    /// <summary>One that was read has the smaller ones behind it; the main thread only hands them on.</summary>
    private readonly byte[] sizes = [];

    private readonly bool isOpaque;

    /// <summary>
    /// The array is kept, not copied, and isOpaque stays false.
    /// </summary>
    public PictureFile(int width, int height, byte[] pixels) : this(width, height) => sizes = pixels;

    private PictureFile(int width, int height, byte[] pixels, bool isOpaque) : this(width, height, pixels) => this.isOpaque = isOpaque;

    /// <summary>
    /// Throws on what WithoutPixels returns, as no bytes are left to slice.
    /// </summary>
    public ReadOnlySpan<byte> Pixels => sizes.AsSpan(0, Width * Height * 4);

    /// <summary>All that is asked of a picture where no card shows it.</summary>
    public PictureFile WithoutPixels() => new(Width, Height, [], isOpaque);

    public static PictureFile Read(byte[] file)
    {
        using var stream = new MemoryStream(file, writable: false);
        if (ImageInfo.FromStream(stream) is not { Width: > 0 and <= LargestSide, Height: > 0 and <= LargestSide } size)
            throw new FormatException($"This is no picture of at most {LargestSide} pixels a side.");
        var (length, whole) = (size.Width * size.Height * 4, SmallerPictures.LengthOf(size.Width, size.Height));
        var pixels = PngReader.TryRead(file, size.Width, size.Height, whole);
        if (pixels == null)
        {
            pixels = ImageResult.FromMemory(file, ColorComponents.RedGreenBlueAlpha).Data;
            // PngReader already leaves this room for the smaller ones.
            Array.Resize(ref pixels, whole);
        }
        // Comes before Fill, so that the smaller ones are made from multiplied colours. Behind
        // `length` there is no picture yet.
        var isOpaque = !Texture.Premultiply(pixels.AsSpan(0, length));
        SmallerPictures.Fill(size.Width, size.Height, pixels);
        return new PictureFile(size.Width, size.Height, pixels, isOpaque);
    }

    public Texture ToTexture(string name, bool repeats = false)
    {
        var texture = repeats ? Texture.Tile(Width, Height, sizes) : Texture.FromPremultiplied(Width, Height, sizes, smooth: true);
        texture.Name = name;
        texture.IsOpaque = isOpaque;
        return texture;
    }

    /// <summary>As a PNG file without transparency.</summary>
    public byte[] ToPng()
    {
        var rows = new byte[(Width * 3 + 1) * Height];
        for (int y = 0, to = 0; y < Height; y++)
        {
            // The row's first byte stays 0, which means no filter. Alpha is dropped but the
            // colours stay multiplied: white at alpha 128 becomes a grey of 128.
            to++;
            for (var from = y * Width * 4; from < (y + 1) * Width * 4; from += 4, to += 3)
                Pixels.Slice(from, 3).CopyTo(rows.AsSpan(to));
        }
        using var packed = new MemoryStream();
        // Has to be closed before `packed` is read, as the last bytes are written only then.
        using (var zlib = new ZLibStream(packed, CompressionLevel.Optimal, leaveOpen: true))
            zlib.Write(rows);
        var header = new byte[13];
        BinaryPrimitives.WriteInt32BigEndian(header, Width);
        BinaryPrimitives.WriteInt32BigEndian(header.AsSpan(4), Height);
        // Eight bits a channel, then RGB without alpha; the last three bytes stay 0, so nothing is
        // interlaced.
        header[8] = 8;
        header[9] = 2;
        using var file = new MemoryStream();
        file.Write([0x89, (byte)'P', (byte)'N', (byte)'G', 13, 10, 26, 10]);
        Chunk(file, "IHDR"u8, header);
        Chunk(file, "IDAT"u8, packed.ToArray());
        Chunk(file, "IEND"u8, []);
        return file.ToArray();
    }

    private static void Chunk(MemoryStream file, ReadOnlySpan<byte> name, ReadOnlySpan<byte> data)
    {
        Span<byte> number = stackalloc byte[4];
        BinaryPrimitives.WriteInt32BigEndian(number, data.Length);
        file.Write(number);
        file.Write(name);
        file.Write(data);
        // The checksum covers name and data, but not the length.
        var sum = new Crc32();
        sum.Append(name);
        sum.Append(data);
        BinaryPrimitives.WriteUInt32BigEndian(number, sum.GetCurrentHashAsUInt32());
        file.Write(number);
    }
}
