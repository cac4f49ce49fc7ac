/*
 * Builds file names and slash-separated paths by string work alone, without touching the disk.
 * Empty parts are skipped, and "." or ".." stay as they are.
 */
using System.Text;

namespace Zorv.Core;

public static class PathHelper
{
    /// <summary>
    /// A null name counts as empty: null with "txt" gives ".txt".
    /// </summary>
    public static string CombineFileName(string? name, string extension) =>
        extension.StartsWith('.') ? name + extension : $"{name}.{extension}";

    /// <summary>With forward slashes; a part that begins with "/" replaces everything before it.</summary>
    public static string Combine(params string[] paths)
    {
        var joined = new StringBuilder();
        foreach (var part in paths)
        {
            ArgumentNullException.ThrowIfNull(part, nameof(paths));
            if (part.Length == 0)
                continue;
            if (part[0] == '/')
                joined.Clear();
            else if (joined.Length > 0 && joined[^1] != '/')
                joined.Append('/');
            joined.Append(part);
        }
        return joined.Replace('\\', '/').ToString();
    }
}
