using System.Collections.Concurrent;
using System.IO.Hashing;

namespace Zorv.Engine.Testing;

/// <summary>
/// Every test begins in an empty world and loads the same pictures as the one before. They are decoded once a process, by the
/// game's own reader. Of their pixels, which no card shows here, only those of small ones are kept: a white one is drawn unlike others.
/// </summary>
internal static class PictureMemory
{
    private const int SmallPixels = 64;

    private static readonly ConcurrentDictionary<UInt128, PictureFile> Known = new();

    public static void Begin()
    {
        foreach (var kind in new[] { "png", "jpg", "tile" })
            AssetLoader.Register(kind, new(static (_, bytes) => Read(bytes),
                (entry, picture) => ((PictureFile)picture).ToTexture(entry.Address, repeats: kind == "tile")));
    }

    private static PictureFile Read(byte[] bytes) => Known.GetOrAdd(XxHash128.HashToUInt128(bytes), static (_, bytes) =>
    {
        var picture = PictureFile.Read(bytes);
        return picture.Width * picture.Height <= SmallPixels ? picture : picture.WithoutPixels();
    }, bytes);
}
