using System.Text;
using System.Text.RegularExpressions;

namespace Zorv.Engine;

/// <summary>Files are replaced whole, never written over.</summary>
public static partial class SafeFile
{
    private const UnixFileMode OfUserAlone = UnixFileMode.UserRead | UnixFileMode.UserWrite;

    private static int writes;

    /// <summary>How a file ends that is being written, by its process and its number there, or fetched. Folders may, too.</summary>
    [GeneratedRegex(@"\.(\d+-\d+\.new|[0-9a-f]{32}\.part)$")]
    private static partial Regex Unfinished();

    /// <summary>
    /// Writes beside and renames, so that a reader finds the old file or the new one, never half of one. No other user of the machine may
    /// read what is secret, not even for a moment.
    /// </summary>
    public static void Replace(string path, ReadOnlySpan<byte> bytes, bool isSecret = false)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        // Two threads may replace the same file at once; the last one wins.
        var beside = $"{path}.{Environment.ProcessId}-{Interlocked.Increment(ref writes)}.new";
        var options = new FileStreamOptions
        {
            Mode = isSecret ? FileMode.CreateNew : FileMode.Create,
            Access = FileAccess.Write,
            Share = FileShare.None,
        };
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
        Replace(path, Encoding.UTF8.GetBytes(text), isSecret);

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

    /// <summary>
    /// Brings the files of an unpacked folder to their place one by one: another process may read there, or bring the same ones. The mark
    /// tells that all of them are there, so it comes last; only then goes what isn't among them.
    /// </summary>
    public static void TakePlace(string fresh, string folder, string mark, string text)
    {
        Directory.CreateDirectory(folder);
        var markPath = Path.Combine(folder, mark);
        var current = new HashSet<string> { markPath };
        foreach (var file in Directory.GetFiles(fresh))
        {
            var place = Path.Combine(folder, Path.GetFileName(file));
            File.Move(file, place, overwrite: true);
            current.Add(place);
        }
        Directory.Delete(fresh);
        Replace(markPath, text);
        foreach (var old in Directory.GetFiles(folder).Where(file => !current.Contains(file) && !IsUnfinished(file)))
            File.Delete(old);
    }

    /// <summary>Another process may be at work on it.</summary>
    public static bool IsUnfinished(string path) => Unfinished().IsMatch(path);

    /// <summary>Clears away what killed processes left below a folder. One at work there never rests for an hour.</summary>
    public static void Sweep(string folder)
    {
        var everywhere = new EnumerationOptions
        {
            RecurseSubdirectories = true,
            IgnoreInaccessible = true,
            AttributesToSkip = FileAttributes.ReparsePoint,
        };
        foreach (var left in new DirectoryInfo(folder).EnumerateFileSystemInfos("*", everywhere)
            .Where(static file => IsUnfinished(file.Name) && file.LastWriteTimeUtc < DateTime.UtcNow.AddHours(-1)))
        {
            try
            {
                if (left is DirectoryInfo unpacked)
                    unpacked.Delete(recursive: true);
                else
                    left.Delete();
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException)
            {
                Log.Warning($"{left.FullName} can't be cleared away: {error.Message}");
            }
        }
    }
}
