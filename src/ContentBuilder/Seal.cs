using System.Globalization;
using System.IO.Hashing;

namespace Zorv.ContentBuilder;

/// <summary>
/// A built folder's last file: length and checksum of all others. Whatever happened to the folder since, a start finds it and builds anew.
/// </summary>
public static class Seal
{
    private const string Name = "seal.tsv";
    private const int Few = 200;

    public static void Close(string folder)
    {
        var lines = FilesOf(folder).AsParallel().AsOrdered().Select(file => $"{Path.GetRelativePath(folder, file)}\t{SumOf(file)}")
            .ToArray();
        File.WriteAllLines(Path.Combine(folder, Name), [.. lines, SumOf(lines)]);
    }

    /// <summary>Seals a finished folder and puts it where it belongs. If another builder was faster, its folder stays.</summary>
    public static void Publish(string unfinished, string folder)
    {
        Close(unfinished);
        try
        {
            Directory.Move(unfinished, folder);
        }
        catch (IOException) when (Directory.Exists(folder))
        {
            Directory.Delete(unfinished, recursive: true);
        }
    }

    /// <summary>Lets go of a folder that other builders may be tidying away too.</summary>
    public static void Delete(DirectoryInfo folder)
    {
        try
        {
            folder.Delete(recursive: true);
        }
        catch (DirectoryNotFoundException)
        {
            // Another was faster.
        }
    }

    public static bool IsWhole(string folder)
    {
        var seal = Path.Combine(folder, Name);
        if (!File.Exists(seal))
            return false;
        try
        {
            var lines = File.ReadAllLines(seal);
            if (lines.Length == 0 || lines[^1] != SumOf(lines[..^1]))
                return false;
            // A drawing's few files are read faster than threads are called, and drawings are looked at side by side.
            return lines.Length < Few ? Array.TrueForAll(lines[..^1], Holds) : lines[..^1].AsParallel().All(Holds);
        }
        // A lost file, or one that can't be read.
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or AggregateException)
        {
            return false;
        }

        bool Holds(string line) => line.Split('\t', 2) is [var file, var sum] && SumOf(Path.Combine(folder, file)) == sum;
    }

    /// <summary>Tells whether a folder can be used. One that was damaged makes room for a new one.</summary>
    public static bool Check(string folder)
    {
        if (!Directory.Exists(folder))
            return false;
        if (IsWhole(folder))
            return true;
        Engine.Log.Warning($"{folder} was damaged and is built anew.");
        Delete(new DirectoryInfo(folder));
        return false;
    }

    /// <summary>
    /// Builders work in folders that are called after their process. Those of killed ones stay; no build takes an hour.
    /// </summary>
    public static void Sweep(string root)
    {
        foreach (var left in new DirectoryInfo(root).GetDirectories()
            .Where(static folder => folder.Name.Contains('.') && folder.LastWriteTimeUtc < DateTime.UtcNow.AddHours(-1)))
            Delete(left);
    }

    private static IEnumerable<string> FilesOf(string folder) =>
        Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories).Order(StringComparer.Ordinal);

    private static string SumOf(string[] lines) =>
        Convert.ToHexStringLower(XxHash128.Hash(System.Text.Encoding.UTF8.GetBytes(string.Join('\n', lines))));

    private static string SumOf(string file)
    {
        var bytes = File.ReadAllBytes(file);
        return string.Create(CultureInfo.InvariantCulture, $"{bytes.Length} {Convert.ToHexStringLower(XxHash128.Hash(bytes))}");
    }
}
