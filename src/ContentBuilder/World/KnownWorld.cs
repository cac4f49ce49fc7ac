using System.IO.Hashing;
using System.Runtime.InteropServices;
using Zorv.Engine;

namespace Zorv.ContentBuilder;

/// <summary>
/// Remembers the world that was read and found whole last, and by what one sees without reading whether it still is: no source and no
/// built file has another length or date, and the machine has run since. Otherwise a start reads them all.
/// </summary>
public sealed class KnownWorld(string root, string programs)
{
    /// <summary>Work trees share the cache, each with sources of its own.</summary>
    private readonly string file = Path.Combine(root, $"known-{Sum(Sources.Content)}.txt");
    private readonly string sources = $"{programs} {SumOf(Sources.Content)} {ArtBuilder.Wanted}";

    /// <summary>None when anything may have changed.</summary>
    public string? Find()
    {
        try
        {
            return File.Exists(file) && File.GetLastWriteTimeUtc(file) > DateTime.UtcNow.AddMilliseconds(-Environment.TickCount64)
                && File.ReadAllLines(file) is [var folder, var built, var from] && from == sources && SumOf(folder) == built ? folder : null;
        }
        catch (IOException)
        {
            return null;
        }
    }

    public void Remember(string folder) => SafeFile.Replace(file, System.Text.Encoding.UTF8.GetBytes($"{folder}\n{SumOf(folder)}\n{sources}"));

    private static string Sum(string text) => Convert.ToHexStringLower(XxHash64.Hash(MemoryMarshal.AsBytes(text.AsSpan())));

    private static string SumOf(string folder)
    {
        var files = new DirectoryInfo(folder).GetFiles("*", SearchOption.AllDirectories);
        Array.Sort(files, static (one, other) => string.CompareOrdinal(one.FullName, other.FullName));
        var sum = new XxHash128();
        foreach (var file in files)
        {
            sum.Append(MemoryMarshal.AsBytes(file.FullName.AsSpan()));
            sum.Append(MemoryMarshal.AsBytes<long>([file.Length, file.LastWriteTimeUtc.Ticks]));
        }
        return Convert.ToHexStringLower(sum.GetCurrentHash());
    }
}
