using System.Collections.Concurrent;
using System.IO.Hashing;

namespace Zorv.Engine.Testing;

/// <summary>
/// Every test begins in an empty world and loads the same pictures as the one before. They are decoded once a process, by the
/// game's own reader; each test still gets textures of its own.
/// </summary>
internal static class PictureMemory
{
    private const long MostBytes = 96 << 20;

    private static readonly ConcurrentDictionary<UInt128, PictureFile> Known = new();
    private static long size;

    public static void Begin()
    {
        foreach (var kind in new[] { "png", "jpg" })
            AssetLoader.Register(kind,
                new(static (_, bytes) => Read(bytes), static (entry, picture) => ((PictureFile)picture).ToTexture(entry.Address)));
    }

    private static PictureFile Read(byte[] bytes)
    {
        var key = XxHash128.HashToUInt128(bytes);
        if (Known.TryGetValue(key, out var known))
            return known;
        var picture = PictureFile.Read(bytes);
        if (Interlocked.Add(ref size, picture.Pixels.Length) <= MostBytes)
            Known.TryAdd(key, picture);
        return picture;
    }
}
