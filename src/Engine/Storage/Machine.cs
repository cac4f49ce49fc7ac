using System.ComponentModel;
using System.Diagnostics;
using System.Net.NetworkInformation;
using System.Security.Cryptography;
using System.Text;

namespace Zorv.Engine;

public enum NetworkReach
{
    None,

    /// <summary>Through a phone's carrier, where data may cost.</summary>
    Carrier,
    Local,
}

/// <summary>What the program may ask of the machine it runs on.</summary>
public static class Machine
{
    /// <summary>How the network can be reached. A program whose server runs on the same machine sets an answer of its own.</summary>
    public static Func<NetworkReach> Reach { get; set; } = static () => NetworkInterface.GetIsNetworkAvailable() ? NetworkReach.Local
        : NetworkReach.None;

    public static NetworkReach Network => Reach();

    public static string Platform => OperatingSystem.IsWindows() ? "Windows" : OperatingSystem.IsMacOS() ? "macOS" : "Linux";

    /// <summary>As its driver names it. The window tells it; empty without one.</summary>
    public static string GraphicsDevice { get; set; } = "";

    /// <summary>Else the processor draws every pixel, under one of these names.</summary>
    public static bool HasGraphicsCard => !GraphicsDevice.Contains("llvmpipe", StringComparison.Ordinal)
        && !GraphicsDevice.Contains("softpipe", StringComparison.Ordinal);

    public static int MemoryMegabytes => (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);

    /// <summary>
    /// Names this installation and nothing else; made at its first use and kept with the player's data. A device logs in with it, so it is
    /// the user's alone.
    /// </summary>
    public static string DeviceId
    {
        get
        {
            var file = Path.Combine(Folders.Persistent, "device-id");
            if (File.Exists(file) && File.ReadAllText(file).Trim() is { Length: 32 } known)
            {
                // The first versions let everybody read it.
                if (!SafeFile.IsSecret(file))
                    SafeFile.TryReplace(file, known, isSecret: true);
                return known;
            }
            var made = Guid.NewGuid().ToString("N");
            SafeFile.Replace(file, made, isSecret: true);
            return made;
        }
    }

    /// <summary>For reports, which others read: the id itself is a secret by which a device logs in.</summary>
    public static string DeviceFingerprint => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(DeviceId)))[..16];

    public static long FreeBytes(string folder) => new DriveInfo(Path.GetFullPath(folder)).AvailableFreeSpace;

    /// <summary>Whether writing failed for want of room: the system's own number says so (Linux 28, Windows 39 and 112).</summary>
    public static bool IsDiskFull(Exception error) => error is IOException && (error.HResult & 0xFFFF) is 28 or 39 or 112;

    /// <summary>Puts a text where other programs can paste it from. The window sets it; null without one.</summary>
    public static Action<string>? CopyText { get; set; }

    /// <summary>Shows a web page in the system's browser. Anything else than a web address is refused.</summary>
    public static bool OpenLink(string address)
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out var link) || link.Scheme != Uri.UriSchemeHttps
            && link.Scheme != Uri.UriSchemeHttp)
        {
            Log.Warning($"'{address}' is no web address.");
            return false;
        }
        try
        {
            using var browser = Process.Start(new ProcessStartInfo(link.AbsoluteUri) { UseShellExecute = true });
            return true;
        }
        catch (Exception error) when (error is Win32Exception or InvalidOperationException)
        {
            Log.Warning($"No browser opens {link.Host}: {error.Message}");
            return false;
        }
    }
}
