using System.Collections;
using System.Globalization;

namespace Zorv.Assets;

public sealed partial class ResourcePatcher
{
    private const int ParallelLocal = 4, ParallelCarrier = 2;
    private const float SpeedInterval = 0.2f;

    private float patchCheckTime;
    private long UnitPSCheckDownloadedSize;
    private bool isStartPatchDownload;
    private long downloadedSize;

    /// <summary>The speed, as the patch screen writes it behind the size.</summary>
    public string BPS { get; private set; } = "";

    public IEnumerator DownloadBundles() => DownloadBundles([.. ToBeDownload], false, ParallelLocal);

    public IEnumerator DownloadPrologueBundles() => DownloadBundles([.. PrologueDownload], false, 1);

    public IEnumerator DownloadBundlesTest(int count) => DownloadBundles([.. ToBeDownload.Take(count)], false, ParallelLocal);

    /// <summary>
    /// Yields the number of ended transfers last. A file that fails counts as ended; the integrity test finds it.
    /// However the routine ends, no transfer outlives it.
    /// </summary>
    public IEnumerator DownloadBundles(IReadOnlyList<PatchFileInfo> patchFileInfos, bool isDownloadAfterCRC, int parallelLimit)
    {
        Post(new PatchStatusChangedMessage(PatchStatus.DownloadStart));
        var total = patchFileInfos.Sum(static file => file.Size);
        if (parallelLimit != 1)
            parallelLimit = Machine.Network switch
            {
                NetworkReach.Carrier => ParallelCarrier,
                NetworkReach.Local => ParallelLocal,
                _ => parallelLimit
            };
        downloadedSize = 0;
        UnitPSCheckDownloadedSize = 0;
        patchCheckTime = 0;
        isStartPatchDownload = true;
        using var run = new DownloadRun(patchFileInfos, parallelLimit, DownloadLimitTime);
        try
        {
            var progress = new DownloadProgressMessage { TotalBytes = total, TotalCount = patchFileInfos.Count };
            while (!run.IsDone)
            {
                Report(run, progress);
                yield return null;
            }
            Report(run, progress);
            if (run.Halted is { } halt)
            {
                PatchErrorkibanaLogs.Append(halt.Status == PatchStatus.ClientNetworkUnreachable ? $"[Download_NotReachable]{halt.File.URL}/"
                    : $"[Download_Error]{halt.File.URL}, Message : {halt.Detail}/");
                Post(new PatchStatusChangedMessage(halt.Status, halt.File.URL?.AbsoluteUri ?? "", halt.Detail));
                yield return run.Ended;
                yield break;
            }
            if (total > 0)
                yield return new WaitRealSeconds(0.5f);
            Post(new PatchStatusChangedMessage(PatchStatus.DownloadComplete));
        }
        finally
        {
            isStartPatchDownload = false;
        }
        yield return run.Ended;
    }

    private void Report(DownloadRun run, DownloadProgressMessage progress)
    {
        var received = run.Received;
        UnitPSCheckDownloadedSize += Math.Max(0, received - downloadedSize);
        progress.CurrentRecievedBytes = downloadedSize = received;
        if (run.Latest is (PatchFileInfo file, var part) && part < file.Size)
        {
            progress.SubProgressValue = (int)(part * 100 / file.Size);
            Post(progress);
        }
        progress.SubProgressValue = 100;
        while (run.Finished.TryDequeue(out _))
            Post(progress);
        while (run.Failed.TryDequeue(out var failed))
        {
            PatchErrorkibanaLogs.Append($"[Download_Error]{failed.File.URL}, Message : {failed.Message}/");
            Post(new PatchStatusChangedMessage(PatchStatus.DownloadBundleFailed, failed.File.URL?.AbsoluteUri ?? "", failed.Message));
        }
    }

    protected override void Update()
    {
        if (!isStartPatchDownload || (patchCheckTime += Time.UnscaledDelta) < SpeedInterval)
            return;
        var kilobytes = UnitPSCheckDownloadedSize * 5 / 1024f;
        BPS = kilobytes > 1024
            ? $" [{(UnitPSCheckDownloadedSize * 5 / 1048576f).ToString("N2", CultureInfo.InvariantCulture)} MB/s]"
            : $" [{(int)kilobytes} KB/s]";
        patchCheckTime = 0;
        UnitPSCheckDownloadedSize = 0;
    }

    /// <summary>The integrity test: measures on workers what the catalogs say must be there.</summary>
    public IEnumerator BuildDownloadFailedList(Action? onComplete)
    {
        // The lists are made here: workers touch nothing that the main thread may change.
        var checks = new List<Task>();
        if (_asset is BundlePatchStrategy asset && asset.CRCCheckList.ToArray() is var bundles)
            checks.Add(Task.Run(() => asset.BuildDownloadFailedList(bundles)));
        if (_table is TablePatchStrategy table && table.CRCCheckList.ToArray() is var tables)
            checks.Add(Task.Run(() => table.BuildDownloadFailedList(tables)));
        if (_media is MediaPatchStrategy media && media.CRCCheckList.ToArray() is var files)
            checks.Add(Task.Run(() => media.BuildDownloadFailedList(files)));
        yield return Task.WhenAll(checks);
        onComplete?.Invoke();
    }

    /// <summary>
    /// After a passed integrity test. A full disk is told to the player; the old catalog then stays, and the next start patches again.
    /// </summary>
    public void WriteBundleCatalogFile()
    {
        try
        {
            _asset?.WriteBundleCatalogFile();
            _table?.WriteBundleCatalogFile();
            _media?.WriteBundleCatalogFile();
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error("The catalogs can't be stored", error);
            Post(new PatchStatusChangedMessage(PatchStatus.DiskFull, "", error.Message));
        }
    }

    // Skill data lies unpacked, because a battle reads single groups.

    /// <summary>The table archives needed before the title that are missing or damaged.</summary>
    public List<PatchFileInfo> TablePrologCRC() =>
        _table?.PrologCRCList() is IEnumerable<PatchFileInfo> list ? PatchLogicHolder.GetDownloadFailedPatchFiles([.. list]) : [];

    public void MapTableRawdataPathToBundleName() => _table?.MapRelativePathToBundleName();

    public bool NeedDecompress(PatchFileInfo localFileInfo) => !localFileInfo.Equals(_decompressCompleteSkillFileInfo);

    /// <summary>False when there is nothing to unpack, or when it failed; then the next call tries again.</summary>
    public bool DecompressSkillData()
    {
        if (_table?.GetLocalPatchFileInfo(_skillZipFileName) is not PatchFileInfo archive)
            return false;
        if (!NeedDecompress(archive))
            return true;
        _decompressCompleteSkillFileInfo = null;
        // Another game on the same device may be unpacking it, too.
        var fresh = $"{_skillRoot}.{Guid.NewGuid():N}.part";
        try
        {
            var count = Decompress(archive.LocalPath, archive.FileName, fresh);
            SafeFile.TakePlace(fresh, _skillRoot, MarkerOf(archive), $"{count}");
            _decompressCompleteSkillFileInfo = archive;
            return true;
        }
        catch (Exception error)
        {
            if (Directory.Exists(fresh))
                Directory.Delete(fresh, true);
            Log.Error("The skill data can't be unpacked", error);
            if (Machine.IsDiskFull(error))
                Post(new PatchStatusChangedMessage(PatchStatus.DiskFull, archive.FileName, error.Message));
            return false;
        }
    }

    private static string MarkerOf(PatchFileInfo archive) => archive.Signature + ".dat";

    private PatchFileInfo? FindUnpackedSkills() =>
        _table?.GetLocalPatchFileInfo(_skillZipFileName) is PatchFileInfo skills && IsUnpacked(skills) ? skills : null;

    /// <summary>An extraction that was cut off has no marker; files that were lost or written to since then show too.</summary>
    private bool IsUnpacked(PatchFileInfo archive)
    {
        var marker = new FileInfo(Path.Combine(_skillRoot, MarkerOf(archive)));
        if (!marker.Exists)
            return false;
        var files = new DirectoryInfo(_skillRoot).GetFiles("*.bytes");
        return File.ReadAllText(marker.FullName) == $"{files.Length}"
            && Array.TrueForAll(files, file => file.LastWriteTimeUtc <= marker.LastWriteTimeUtc);
    }

    /// <summary>Unpacks a table archive into a folder, under lower-case names; gives the number of files.</summary>
    public static int Decompress(string path, string bundleName, string outDirectory)
    {
        Directory.CreateDirectory(outDirectory);
        var count = 0;
        foreach (var (name, content) in BundleLogicDataReader.ReadAll(path, bundleName))
        {
            File.WriteAllBytes(Folders.Inside(outDirectory, name.ToLowerInvariant()), content);
            count++;
        }
        return count;
    }
}
