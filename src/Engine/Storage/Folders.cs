namespace Zorv.Engine;

/// <summary>The application's folders. Names from outside never leave them.</summary>
public static class Folders
{
    private static string root =
        Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify),
            "zorv");

    /// <summary>What must outlive the process: settings, saves, downloaded content.</summary>
    public static string Persistent => Made(Path.Combine(root, "data"));

    public static string Cache => Made(Path.Combine(root, "cache"));

    /// <summary>Read-only files delivered with the application.</summary>
    public static string BuiltIn { get; set; } = Path.Combine(AppContext.BaseDirectory, "builtin");

    public static void Use(string folder) => root = Path.GetFullPath(folder);

    private static string Made(string folder)
    {
        try
        {
            Directory.CreateDirectory(folder);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            // A reader finds nothing there; a writer hears why it can't be.
        }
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
