namespace Zorv.Engine;

/// <summary>The application's folders. Names from outside never leave them.</summary>
public static class Folders
{
    private static string root =
        Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create),
            "zorv");

    /// <summary>What must outlive the process: settings, saves, downloaded content.</summary>
    public static string Persistent => Made(Path.Combine(root, "data"));

    public static string Cache => Made(Path.Combine(root, "cache"));

    /// <summary>Read-only files delivered with the application.</summary>
    public static string BuiltIn { get; set; } = Path.Combine(AppContext.BaseDirectory, "builtin");

    public static void Use(string folder) => root = Path.GetFullPath(folder);

    private static string Made(string folder)
    {
        Directory.CreateDirectory(folder);
        return folder;
    }

    /// <summary>A path below `folder`; a name that leads elsewhere is an error.</summary>
    public static string Inside(string folder, string relative)
    {
        var full = Path.GetFullPath(Path.Combine(folder, relative.Replace('\\', '/').TrimStart('/')));
        var home = Path.GetFullPath(folder);
        if (!full.StartsWith(home.EndsWith(Path.DirectorySeparatorChar) ? home : home + Path.DirectorySeparatorChar,
            StringComparison.Ordinal))
            throw new UnauthorizedAccessException($"'{relative}' leads out of its folder.");
        return full;
    }
}

public static class SafeFile
{
    private static int writes;

    private const UnixFileMode OfUserAlone = UnixFileMode.UserRead | UnixFileMode.UserWrite;

    /// <summary>
    /// Writes beside and renames, so that a reader finds the old file or the new one, never half of one. No other user of the machine may
    /// read what is secret, not even for a moment.
    /// </summary>
    public static void Replace(string path, ReadOnlySpan<byte> bytes, bool isSecret = false)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        // Two threads may replace the same file at once; the last one wins.
        var beside = $"{path}.{Environment.ProcessId}-{Interlocked.Increment(ref writes)}.new";
        var options = new FileStreamOptions { Mode = isSecret ? FileMode.CreateNew : FileMode.Create, Access = FileAccess.Write, Share = FileShare.None };
        if (isSecret && !OperatingSystem.IsWindows())
            options.UnixCreateMode = OfUserAlone;
        if (isSecret)
            File.Delete(beside);
        try
        {
            using (var file = new FileStream(beside, options))
            {
                file.Write(bytes);
                file.Flush(flushToDisk: true);
            }
            File.Move(beside, path, overwrite: true);
        }
        catch
        {
            File.Delete(beside);
            throw;
        }
    }

    public static void Replace(string path, string text, bool isSecret = false) =>
        Replace(path, System.Text.Encoding.UTF8.GetBytes(text), isSecret);

    /// <summary>Always true where the system keeps no such marks.</summary>
    public static bool IsSecret(string path) => OperatingSystem.IsWindows() || (File.GetUnixFileMode(path) & ~OfUserAlone) == 0;

    /// <summary>For what the program can go on without: that it couldn't be written stands in the log alone.</summary>
    public static bool TryReplace(string path, string text, bool isSecret = false)
    {
        try
        {
            Replace(path, text, isSecret);
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"{path} can't be written: {error.Message}");
            return false;
        }
    }
}
