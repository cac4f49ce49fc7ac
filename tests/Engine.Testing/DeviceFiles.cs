using System.Runtime.InteropServices;

namespace Zorv.Engine.Testing;

/// <summary>
/// Copies what a game has left on its device. Downloaded content is linked: the game only ever replaces such a file as a whole. Whoever
/// damages one on purpose must replace it, too.
/// </summary>
public static partial class DeviceFiles
{
    private static readonly string[] Downloaded = ["AssetBundls", "LevelSkill", "MediaPatch", "TableBundles"];

    /// <summary>
    /// A file that is being written is taken when it is done. With `isContentAlone`, the other device knows nothing of settings and accounts.
    /// </summary>
    public static void Copy(string from, string to, bool isContentAlone = false)
    {
        foreach (var file in Directory.EnumerateFiles(from, "*", SearchOption.AllDirectories))
        {
            var name = Path.GetRelativePath(from, file);
            var isContent = IsContent(name);
            if (isContentAlone && !isContent)
                continue;
            var copy = Path.Combine(to, name);
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            if (!isContent || Link(file, copy) != 0)
                CopyWhenDone(file, copy);
        }
    }

    private static bool IsContent(string name) =>
        name.Split(Path.DirectorySeparatorChar) is ["data", var folder, .., var file] && Downloaded.Contains(folder)
        && !file.EndsWith(".part", StringComparison.Ordinal);

    private static void CopyWhenDone(string file, string copy)
    {
        for (var tries = 0; ; tries++)
            try
            {
                File.Copy(file, copy, overwrite: true);
                return;
            }
            catch (FileNotFoundException)
            {
                // The file was complete, and got its name.
                return;
            }
            catch (IOException) when (tries < 500)
            {
                Thread.Sleep(10);
            }
    }

    [LibraryImport("libc", EntryPoint = "link", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int Link(string file, string copy);
}
