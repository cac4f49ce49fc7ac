/*
 * Checks the PNG readers and the halving of pictures against files built here by hand. Write
 * filters the rows, packs them and wraps them in chunks, so the tests choose the channels and the
 * row filter themselves. Both readers must then return the same RGBA bytes that went in.
 */
using System.Buffers.Binary;
using System.IO.Compression;

namespace Zorv.Engine.Tests;

public class PngTests
{
    private const int Width = 9, Height = 6;

    /// <summary>
    /// Two channel counts times five filters give ten cases.
    /// </summary>
    public static TheoryData<int, int> Kinds =>
        new(from channels in new[] { 3, 4 } from filter in Enumerable.Range(0, 5) select (channels, filter));

    [Theory]
    [MemberData(nameof(Kinds))]
    public void A_picture_comes_back_from_every_kind_of_row(int channels, int filter)
    {
        var pixels = new byte[Width * Height * 4];
        // The seed runs from 30 to 34 and from 40 to 44, so a failing case gets the same pixels
        // again.
        new Random(channels * 10 + filter).NextBytes(pixels);
        // Three-channel files carry no alpha, and the readers fill in 255, so the expected pixels
        // need it too.
        for (var i = 3; i < pixels.Length; i += 4)
            pixels[i] = 255;
        var file = Write(pixels, channels, filter);
        Assert.Equal(pixels, PngReader.TryRead(file, Width, Height));
        Assert.Equal(pixels, PictureFile.Read(file).Pixels.ToArray());
        // The general reader tells what is wrong with a damaged one.
        Assert.Null(PngReader.TryRead(file[..^30], Width, Height));
    }

    /// <summary>Sides that can't be halved lose their last line.</summary>
    [Fact]
    public void Smaller_sizes_follow_a_picture_and_each_pixel_is_the_middle_of_four()
    {
        byte[] rgba = [.. Enumerable.Range(0, 5 * 3).SelectMany(static i => new[] { (byte)(i * 10), (byte)255, (byte)0, (byte)(255 - i) })];
        var all = rgba.Concat(new byte[SmallerPictures.LengthOf(5, 3) - rgba.Length]).ToArray();
        SmallerPictures.Fill(5, 3, all);
        Assert.Equal(rgba, all[..60]);
        // 5x3 halves to 2x1 and then 1x1, which adds 8 and 4 bytes to the first 60. The first red
        // is (0 + 10 + 50 + 60) / 4 = 30, the second (20 + 30 + 70 + 80) / 4 = 50, and the last
        // one is their middle, 40.
        Assert.Equal<byte>([30, 255, 0, 252, 50, 255, 0, 250, 40, 255, 0, 251], all[60..]);
    }

    private static byte[] Write(byte[] pixels, int channels, int filter)
    {
        var rows = new List<byte>();
        for (var y = 0; y < Height; y++)
        {
            rows.Add((byte)filter);
            // The differences are cast to byte and wrap: 5 - 10 is stored as 251, and the reader's
            // addition wraps back to 5.
            for (var x = 0; x < Width; x++)
                for (var c = 0; c < channels; c++)
                    rows.Add((byte)(At(x, y, c) - Guess(At(x - 1, y, c), At(x, y - 1, c), At(x - 1, y - 1, c))));
        }
        using var packed = new MemoryStream();
        // The stream must be closed before packed is read, since closing writes the last
        // compressed bytes.
        using (var zlib = new ZLibStream(packed, CompressionLevel.Fastest, leaveOpen: true))
            zlib.Write([.. rows]);
        return [0x89, .. "PNG"u8, 13, 10, 26, 10,
            .. Chunk("IHDR"u8, [0, 0, 0, Width, 0, 0, 0, Height, 8, (byte)(channels == 4 ? 6 : 2), 0, 0, 0]),
            .. Chunk("IDAT"u8, packed.ToArray()), .. Chunk("IEND"u8, [])];

        int At(int x, int y, int c) => x < 0 || y < 0 ? 0 : pixels[(y * Width + x) * 4 + c];

        // On a tie MinBy keeps the first candidate, so the order left, up, corner matters. With
        // 10, 20 and 15 the sum is 10 + 20 - 15 = 15, and corner wins with distance 0.
        int Guess(int left, int up, int corner) => filter switch
        {
            0 => 0,
            1 => left,
            2 => up,
            3 => (left + up) / 2,
            _ => new[] { left, up, corner }.MinBy(near => Math.Abs(left + up - corner - near)),
        };
    }

    private static byte[] Chunk(ReadOnlySpan<byte> name, byte[] data)
    {
        var length = new byte[4];
        BinaryPrimitives.WriteInt32BigEndian(length, data.Length);
        // The checksum covers name and data but not the length. Crc32.Hash gives the low byte
        // first and PNG wants the high byte first, hence the Reverse.
        return [.. length, .. name, .. data, .. System.IO.Hashing.Crc32.Hash([.. name, .. data]).Reverse()];
    }
}
