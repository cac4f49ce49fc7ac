/*
 * Reads and writes small text and JSON files, and empties, counts and joins paths. Both JSON
 * writers end in the plain Save, which replaces the file through SafeFile.
 */
using System.Text;
using Newtonsoft.Json;

namespace Zorv.App;

/// <summary>Small JSON files and folders of the device. Files are replaced whole.</summary>
public static class EngineFileHelper
{
    public static void Save(string fileName, string text) => SafeFile.Replace(fileName, text);

    /// <summary>
    /// Throws without a file, where the generic Load gives null.
    /// </summary>
    public static string Load(string fileName) => File.ReadAllText(fileName);

    public static string Load(string fileName, Encoding encoding) => File.ReadAllText(fileName, encoding);

    /// <summary>Null without a file.</summary>
    public static T? Load<T>(string fileName, JsonSerializerSettings? settings = null) where T : class =>
        File.Exists(fileName) ? JsonConvert.DeserializeObject<T>(File.ReadAllText(fileName), settings) : null;

    /// <summary>
    /// Load the file with matching settings, or values may not come back as they were.
    /// </summary>
    public static void Save<T>(string fileName, T value, JsonSerializerSettings settings) =>
        Save(fileName, JsonConvert.SerializeObject(value, settings));

    public static void SaveAsJson<T>(string fileName, T value) => Save(fileName, JsonService.SerializePlainObject(value));

    /// <summary>Gives the number of files that lay directly in the folder.</summary>
    public static int MakeDirectoryEmpty(string localRoot)
    {
        var folder = new DirectoryInfo(localRoot);
        // Listed before deleting, so the count survives. The folder itself stays, and must exist.
        // Two files beside a subfolder of five give 2, though all seven go.
        var files = folder.GetFiles();
        foreach (var file in files)
            file.Delete();
        foreach (var inner in folder.GetDirectories())
            inner.Delete(recursive: true);
        return files.Length;
    }

    /// <summary>
    /// Counts subfolders too, so that same folder would give 7.
    /// </summary>
    public static int CountOfFiles(string root) =>
        Directory.Exists(root) ? Directory.EnumerateFiles(root, "*", SearchOption.AllDirectories).Count() : 0;

    /// <summary>
    /// A rooted later path discards those before it, as Path.Combine does.
    /// </summary>
    public static string Combine(params string[] paths) => Path.Combine(paths).Replace('\\', '/');
}
