using System.Collections;
using System.Diagnostics;
using System.IO.Hashing;
using Zorv.Assets;
using Zorv.Core;
using Zorv.Engine;
using Zorv.LocalServer;
using Zorv.Network;

namespace Zorv.Bench;

/// <summary>
/// The patcher beside `curl --parallel` on the same files from the same server, in turn. Ours also checks every byte, and marks every file.
/// </summary>
internal static class Patching
{
    /// <summary>A patch lasts minutes: its first second, in which the code is still being compiled, must not settle the middle.</summary>
    private const int Turns = 9;

    public static IEnumerable<string> Run()
    {
        foreach (var (count, size, text) in new[] { (2_000, 50_000, "2,000 files of 50 KB"), (1, 500_000_000, "one file of 500 MB") })
        {
            var home = Directory.CreateTempSubdirectory("patching").FullName;
            string line;
            try
            {
                line = Measure(home, count, size).GetAwaiter().GetResult();
            }
            finally
            {
                Directory.Delete(home, true);
            }
            yield return $"{text}: {line}";
        }
    }

    private static async Task<string> Measure(string home, int count, int size)
    {
        var served = Path.Combine(home, "served");
        Publish(Path.Combine(served, "Android"), count, size);
        await using var server = await ContentServer.Start(served, 0);
        List<double> ours = [], curls = [];
        for (var turn = 0; turn < Turns; turn++)
        {
            ours.Add(Patch(NewFolder(home), server));
            curls.Add(Curl(NewFolder(home), server, count));
        }
        var (our, curl) = (Middle(ours), Middle(curls));
        var megabytes = count * (long)size / 1e6;
        return $"{megabytes / our:0} MB/s, curl {megabytes / curl:0} MB/s, {curl / our:0.00} times (goal: 0.9)";
    }

    /// <summary>
    /// Each turn has a folder of its own. The earlier ones are emptied and written before, or a flush would do it in our time; they
    /// are not deleted, because for a minute the file system is slow to use such places again.
    /// </summary>
    private static string NewFolder(string home)
    {
        var turns = Directory.CreateDirectory(Path.Combine(home, "turns"));
        foreach (var file in turns.EnumerateFiles("*", SearchOption.AllDirectories))
            File.WriteAllBytes(file.FullName, []);
        using var sync = Process.Start("sync", ["--file-system", home]);
        sync.WaitForExit();
        return turns.CreateSubdirectory($"{turns.GetDirectories().Length}").FullName;
    }

    private static double Middle(List<double> seconds) => seconds.Order().ElementAt(seconds.Count / 2);

    private static void Publish(string folder, int count, int size)
    {
        Directory.CreateDirectory(folder);
        var content = new byte[size];
        new Random(1).NextBytes(content);
        var files = Enumerable.Range(0, count).Select(i =>
        {
            BitConverter.TryWriteBytes(content, i);
            File.WriteAllBytes(Path.Combine(folder, $"file{i}"), content);
            return new BundleFile { Name = $"file{i}", Size = size, Crc = Crc32.HashToUInt32(content) };
        });
        File.WriteAllText(Path.Combine(folder, "bundleDownloadInfo.json"),
            JsonService.SerializePlainObject(new BundleDownloadInfo { BundleFiles = [.. files] }));
        File.WriteAllText(Path.Combine(folder, "bundleDownloadInfo.hash"), "1");
    }

    /// <summary>From the first file asked for to the last one in its place.</summary>
    private static double Patch(string folder, ContentServer server)
    {
        Folders.Use(folder);
        var patcher = ResourcePatcher.Instance;
        patcher.Initialize(new ServerInfoConnectionGroupData { AddressablesCatalogUrlRoot = server.Root + "/content" });
        Until(patcher.UpdateAssetBundleCatalog(null));
        patcher.Initialize();
        var files = patcher.ToBeDownload.ToArray();
        var watch = Stopwatch.StartNew();
        using var run = new DownloadRun(files, 4, 600);
        while (!run.IsDone) Thread.Sleep(1);
        var seconds = watch.Elapsed.TotalSeconds;
        if (run.Finished.Count != files.Length || files.Length == 0)
            throw new InvalidOperationException($"{run.Finished.Count} of {files.Length} files came.");
        return seconds;

        void Until(IEnumerator routine)
        {
            for (var running = patcher.StartRoutine(routine)!; !running.IsDone; Thread.Sleep(1)) GameLoop.Frame(0.01f);
        }
    }

    private static double Curl(string folder, ContentServer server, int count)
    {
        var start = new ProcessStartInfo("curl",
            ["--parallel", "--no-progress-meter", "--fail", "--remote-name-all",
                $"{server.Root}/content/Android/file[0-{count - 1}]"])
        { WorkingDirectory = folder };
        var watch = Stopwatch.StartNew();
        using var curl = Process.Start(start)!;
        curl.WaitForExit();
        var seconds = watch.Elapsed.TotalSeconds;
        return curl.ExitCode == 0 && Directory.EnumerateFiles(folder).Count() == count ? seconds
            : throw new InvalidOperationException("curl did not bring all files.");
    }
}
