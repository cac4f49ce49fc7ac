using Zorv.Engine.Testing;

[assembly: AssemblyFixture(typeof(Zorv.LocalServer.Tests.Downloads))]

namespace Zorv.LocalServer.Tests;

/// <summary>
/// What the first player of a process has downloaded. Those after her find it on their devices: first starts have tests of their own.
/// </summary>
public sealed class Downloads : IDisposable
{
    private static string? kept;

    internal static void Give(string device)
    {
        if (kept != null)
            DeviceFiles.Copy(kept, device, isContentAlone: true);
    }

    internal static void Keep(string device)
    {
        if (kept != null)
            return;
        kept = Directory.CreateTempSubdirectory("zorv-downloads-").FullName;
        DeviceFiles.Copy(device, kept, isContentAlone: true);
    }

    public void Dispose()
    {
        if (kept != null)
            Directory.Delete(kept, recursive: true);
    }
}
