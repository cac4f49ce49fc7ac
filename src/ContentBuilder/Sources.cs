/*
 * Finds the folder of descriptions by searching upwards and names the folder for cached content.
 */
namespace Zorv.ContentBuilder;

/// <summary>Where the descriptions stand and where built content goes.</summary>
public static class Sources
{
    /// <summary>
    /// Searched once; a failure reaches the first user wrapped in a TypeInitializationException.
    /// </summary>
    public static readonly string Content = FindContent();

    /// <summary>
    /// An empty XDG_CACHE_HOME counts as unset.
    /// </summary>
    public static string Cache => Path.Combine(
        Environment.GetEnvironmentVariable("XDG_CACHE_HOME") is { Length: > 0 } home
            ? home : Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.UserProfile), ".cache"),
        "zorv", "content");

    private static string FindContent()
    {
        // The current folder's parents go first, and the nearest match wins.
        foreach (var start in new[] { Environment.CurrentDirectory, AppContext.BaseDirectory })
            for (var folder = new DirectoryInfo(start); folder != null; folder = folder.Parent)
                if (File.Exists(Path.Combine(folder.FullName, "content", "ui", "styles")))
                    return Path.Combine(folder.FullName, "content");
        throw new DirectoryNotFoundException("no folder content/ with ui/styles above the current folder or the program");
    }
}
