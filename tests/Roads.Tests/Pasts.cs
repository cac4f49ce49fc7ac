using System.Collections.Concurrent;

[assembly: AssemblyFixture(typeof(Zorv.Roads.Tests.Pasts))]

namespace Zorv.Roads.Tests;

/// <summary>
/// What walked roads have left, for those that begin there. It goes after the last test and not with the process: that gets ten seconds to
/// end, which a busy disk exceeds, and then counts as failed without a word.
/// </summary>
public sealed class Pasts : IDisposable
{
    private static readonly ConcurrentBag<string> folders = [];

    internal static void Keep(string folder) => folders.Add(folder);

    public void Dispose()
    {
        foreach (var folder in folders)
            Directory.Delete(folder, recursive: true);
    }
}
