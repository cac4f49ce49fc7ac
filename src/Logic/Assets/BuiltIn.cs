/*
 * Looks in the path's folder for a file of that name with any extension, and gives null when
 * folder or file is missing.
 */
namespace Zorv.Assets;

/// <summary>Files delivered with the application, by their path without extension.</summary>
public static class BuiltIn
{
    public static byte[]? ReadBytes(string path)
    {
        var full = Folders.Inside(Folders.BuiltIn, path);
        var folder = Path.GetDirectoryName(full)!;
        // If several extensions share the name, the first one listed is taken.
        var file = Directory.Exists(folder) ? Directory.EnumerateFiles(folder, Path.GetFileName(full) + ".*").FirstOrDefault() : null;
        return file == null ? null : File.ReadAllBytes(file);
    }

    public static string? ReadText(string path) =>
        ReadBytes(path) is byte[] bytes ? new StreamReader(new MemoryStream(bytes)).ReadToEnd() : null;
}
