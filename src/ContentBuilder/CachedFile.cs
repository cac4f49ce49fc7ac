using System.IO.Hashing;
using Zorv.Engine;

namespace Zorv.ContentBuilder;

/// <summary>Single files that no build needs to make twice. Each begins with its checksum: a damaged one is made anew.</summary>
internal static class CachedFile
{
    private const int SumLength = 16;

    public static byte[] Get(string folder, string name, Func<byte[]> make)
    {
        var path = Path.Combine(Sources.Cache, folder, name);
        if (File.Exists(path) && File.ReadAllBytes(path) is { Length: > SumLength } known
            && XxHash128.Hash(known.AsSpan(SumLength)).AsSpan().SequenceEqual(known.AsSpan(0, SumLength)))
            return known[SumLength..];
        var made = make();
        SafeFile.Replace(path, [.. XxHash128.Hash(made), .. made]);
        return made;
    }
}
