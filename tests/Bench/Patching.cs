using System.Collections;
using System.Diagnostics;
using System.IO.Hashing;
using Zorv.App;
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
    private const int Turns = 5;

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
        Folders.Use(Path.Combine(home, "device"));
        List<double> ours = [], curls = [];
        for (var turn = 0; turn < Turns; turn++)
        {
            Clean(home);
            ours.Add(Patch(server));
            Clean(home);
            curls.Add(Curl(home, server, count));
        }
        var (our, curl) = (Middle(ours), Middle(curls));
        var megabytes = count * (long)size / 1e6;
        return $"{megabytes / our:0} MB/s, curl {megabytes / curl:0} MB/s, {curl / our:0.00} times (goal: 0.9)";
    }

    /// <summary>What the last turn has left to write and to delete must not be done in the next one's time, which flushes.</summary>
    private static void Clean(string home)
    {
        foreach (var folder in new[] { BundlePatchStrategy.Folder, CurlFolder(home) })
        {
            if (Directory.Exists(folder)) Directory.Delete(folder, true);
            Directory.CreateDirectory(folder);
        }
        using var sync = Process.Start("sync", ["--file-system", home]);
        sync.WaitForExit();
    }

    private static string CurlFolder(string home) => Path.Combine(home, "curl");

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
    private static double Patch(ContentServer server)
    {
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

    private static double Curl(string home, ContentServer server, int count)
    {
        var folder = CurlFolder(home);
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
