namespace Zorv.Engine;

/// The folders a program may use. Names that come from a catalog, an archive or a server go through In, which keeps them inside.
public static class Folders
{
    /// What the player keeps: settings, save data, downloads.
    public static string Persistent { get; set; } = Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData), "zorv");

    /// What came with the program; read only.
    public static string BuiltIn { get; set; } = Path.Combine(AppContext.BaseDirectory, "content");

    /// What can be fetched or worked out again.
    public static string Cache { get; set; } = Path.Combine(Path.GetTempPath(), "zorv");

    /// The full path of a name below a folder. Throws for a name that leads out of it.
    public static string In(string folder, string name)
    {
        var root = Path.TrimEndingDirectorySeparator(Path.GetFullPath(folder));
        var path = Path.GetFullPath(Path.Combine(root, name.Replace('\\', '/')));
        return path == root || path.StartsWith(root + Path.DirectorySeparatorChar, StringComparison.Ordinal)
            ? path
            : throw new ArgumentException($"\"{name}\" leads out of {root}");
    }

    /// Replaces a file whole: readers see the old content or the new, never a part.
    public static void Replace(string path, ReadOnlySpan<byte> content)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        var beside = $"{path}.{Guid.NewGuid():N}.new";
        try
        {
            using (var file = new FileStream(beside, FileMode.CreateNew))
            {
                file.Write(content);
                file.Flush(true);
            }
            File.Move(beside, path, true);
        }
        catch
        {
            File.Delete(beside);
            throw;
        }
    }

    public static void Replace(string path, string text) => Replace(path, System.Text.Encoding.UTF8.GetBytes(text));
}
