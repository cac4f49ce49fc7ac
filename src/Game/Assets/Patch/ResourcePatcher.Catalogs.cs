/*
 * Fetches catalogs and finds out whether the server has newer ones. UpdateCatalog downloads the
 * small hash first and compares it with the stored one; only on a difference or a missing file
 * does it fetch the catalog, plain or zipped, and hand both to the strategy. Nested routines run
 * through CoroutineWithData: the caller yields Routine, then reads Result, which is the last value
 * yielded. CheckUpdateCatalogHash makes the same hash comparison without fetching a catalog.
 */
using System.Collections;
using System.IO.Compression;
using System.Text;

namespace Zorv.Assets;

public sealed partial class ResourcePatcher
{
    /// <summary>
    /// 256 &lt;&lt; 20 is 268,435,456 bytes. It bounds the transfer and also the unpacked zip
    /// entry, because a small archive can unpack to far more than was downloaded.
    /// </summary>
    private const long LargestCatalog = 256 << 20;

    /// <summary>
    /// Refilled and posted again for each report, so a listener should read the values on delivery
    /// rather than keep the message.
    /// </summary>
    private static readonly DownloadCatalogProgressMessage catalogProgressMessage = new();

    public IEnumerator UpdateAddressableCatalog(Action<PatchStatus>? result) => UpdateCatalog(_addressable, result);

    public IEnumerator UpdateAssetBundleCatalog(Action<PatchStatus>? result) => UpdateCatalog(_asset, result);

    public IEnumerator UpdateTableCatalog(Action<PatchStatus>? result) => UpdateCatalog(_table, result);

    public IEnumerator UpdateMediaCatalog(Action<PatchStatus>? result) => UpdateCatalog(_media, result);

    /// <summary>Fetches a catalog whose hash has changed, and reports once.</summary>
    public IEnumerator UpdateCatalog(IPatchStrategy? strategy, Action<PatchStatus>? result)
    {
        // Each way out of this routine invokes the callback once. The two missing addresses end it
        // before anything is sent.
        if (strategy?.RemoteCatalogHashURL is not Uri hashUrl)
        {
            result?.Invoke(PatchStatus.DownloadCatalogHashFailed);
            yield break;
        }
        if (strategy.RemoteCatalogURL is not Uri catalogUrl)
        {
            result?.Invoke(PatchStatus.DownloadCatalogFailed);
            yield break;
        }
        var hash = new CoroutineWithData<(bool, string)>(this, DownloadTextStepRoutineReturnValue(hashUrl.AbsoluteUri));
        yield return hash.Routine;
        if (hash.Result is not (true, string text))
        {
            result?.Invoke(PatchStatus.DownloadCatalogHashFailed);
            Report("DownloadCatalogHashFailed", hashUrl);
            yield break;
        }
        var remoteHash = OneLine(text);
        // An equal hash is not enough: if the local file is gone, the catalog is fetched again
        // although nothing new was published.
        if (string.Equals(strategy.LocalCatalogHash, remoteHash, StringComparison.Ordinal) && strategy.IsLocalFileExists)
        {
            result?.Invoke(PatchStatus.NoNeedToDownloadCatalog);
            yield break;
        }
        var catalog = new CoroutineWithData<(bool, string)>(this, DownloadCatalog(strategy));
        yield return catalog.Routine;
        // The hash is handed over only together with its document. Were it stored earlier, a
        // failed download would look up to date on the next check.
        if (catalog.Result is (true, string document) && TryTake(strategy, remoteHash, document))
        {
            result?.Invoke(PatchStatus.DownloadCatalogSuccess);
            yield break;
        }
        result?.Invoke(PatchStatus.DownloadCatalogFailed);
        Report("DownloadCatalogFailed", catalogUrl);
    }

    /// <summary>
    /// Turns storage and format errors into false, so that UpdateCatalog can still report
    /// DownloadCatalogFailed. Other exceptions pass through and end the routine.
    /// </summary>
    private static bool TryTake(IPatchStrategy strategy, string hash, string document)
    {
        try
        {
            strategy.UpdateRemoteCatalog(hash, document);
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or InvalidDataException)
        {
            Log.Error($"The catalog of {strategy.GetType().Name}", error);
            return false;
        }
    }

    /// <summary>Yields (success, text) last.</summary>
    public IEnumerator DownloadCatalog(IPatchStrategy strategy)
    {
        // The caller must have made sure that the address is not null, as UpdateCatalog does.
        var url = strategy.RemoteCatalogURL!;
        if (!url.AbsolutePath.EndsWith("zip", StringComparison.OrdinalIgnoreCase))
        {
            var text = new CoroutineWithData<(bool Success, string Text)>(this, DownloadTextStepRoutineReturnValue(url.AbsoluteUri));
            yield return text.Routine;
            yield return (text.Result.Success, text.Result.Success ? text.Result.Text : "");
            yield break;
        }
        var bytes = new CoroutineWithData<(bool Success, byte[] Bytes)>(this, DownloadBinary(url.AbsoluteUri));
        yield return bytes.Routine;
        // The archive is held in memory and unpacked in one go, within a single frame.
        yield return bytes.Result.Success ? Unzip(bytes.Result.Bytes) : (false, "");
    }

    /// <summary>The last entry that holds anything.</summary>
    private static (bool, string) Unzip(byte[] bytes)
    {
        try
        {
            using var zip = new ZipArchive(new MemoryStream(bytes));
            // Folder entries have length zero and are passed over. An archive with nothing but
            // empty entries gives (false, "").
            return zip.Entries.LastOrDefault(static entry => entry.Length > 0) is ZipArchiveEntry entry
                ? (true, Encoding.UTF8.GetString(ZipContent.Read(entry, LargestCatalog))) : (false, "");
        }
        catch (InvalidDataException error)
        {
            // On failure the second value holds the error text, so callers must look at the flag
            // before they use it as a catalog.
            return (false, error.Message);
        }
    }

    /// <summary>While the game runs: whether something new was published. Then the patcher starts anew with it.</summary>
    public IEnumerator CheckUpdateCatalogHash(Action<bool> callback)
    {
        yield return ServerInfoDataRepository.Instance.DownloadServerInfoDataHttp2();
        if (!PatchLogicHolder.GetPatchOption().UseBundles)
        {
            callback(false);
            yield break;
        }
        var config = AssetHost.ConnectionGroup();
        var changed = false;
        // The fresh strategies serve only to ask the server under the new configuration; the
        // running ones stay in place until a change is certain. The addressable catalog is not
        // compared here.
        foreach (var (current, fresh) in new (IPatchStrategy?, IPatchStrategy)[]
            { (_asset, new BundlePatchStrategy(config)), (_table, new TablePatchStrategy(config)),
                (_media, new MediaPatchStrategy(config)) })
        {
            // Prefers the hash of the remote catalog taken in this run and falls back to the
            // stored one: with "" and "a1" the known hash is "a1". A kind that is missing gives
            // null, which equals no answer and so counts as changed.
            var known = string.IsNullOrEmpty(current?.RemoteCatalogHash) ? current?.LocalCatalogHash : current.RemoteCatalogHash;
            yield return CheckUpdateCatalogHash(fresh, known, isChanged => changed |= isChanged);
        }
        // Comes before the callback, so that a listener told of a change already finds the new
        // strategies.
        if (changed)
            Initialize(config);
        callback(changed);
    }

    /// <summary>A server that does not answer counts as a change.</summary>
    public IEnumerator CheckUpdateCatalogHash(IPatchStrategy strategy, string? curHash, Action<bool> isChanged)
    {
        if (strategy.RemoteCatalogHashURL is not Uri url)
        {
            isChanged(true);
            yield break;
        }
        var hash = new CoroutineWithData<(bool Success, string Text)>(this, DownloadTextStepRoutineReturnValue(url.AbsoluteUri));
        yield return hash.Routine;
        isChanged(!hash.Result.Success || !string.Equals(OneLine(hash.Result.Text), curHash, StringComparison.Ordinal));
    }

    /// <summary>Yields (success, text or error) last.</summary>
    public static IEnumerator DownloadTextStepRoutineReturnValue(string url)
    {
        // Disposed when the routine ends. The report stands in the loop's step, so it runs after
        // each waited frame, including the one in which the call finished.
        using var call = new WebCall(url) { MaxBytes = LargestCatalog }.Send();
        for (; !call.IsDone; ReportProgress(call, url, "json"))
            yield return null;
        yield return (call.IsSuccess, call.IsSuccess ? call.Text : call.Error);
    }

    /// <summary>Yields (success, bytes) last.</summary>
    public static IEnumerator DownloadBinary(string url)
    {
        using var call = new WebCall(url) { MaxBytes = LargestCatalog }.Send();
        for (; !call.IsDone; ReportProgress(call, url, "zip"))
            yield return null;
        yield return (call.IsSuccess, call.IsSuccess ? call.Data! : []);
    }

    private static void ReportProgress(WebCall call, string url, string ending)
    {
        // The text routine fetches hashes as well as catalogs. Matching the ending keeps a hash
        // with another ending from moving the progress bar, and an unknown total gives no report.
        if (call.BytesTotal is long total && url.EndsWith(ending, StringComparison.OrdinalIgnoreCase))
            OnDownloadProgress(call.BytesReceived, total);
    }

    public static void OnDownloadProgress(long downloaded, long downloadLength)
    {
        catalogProgressMessage.Downloaded = downloaded;
        catalogProgressMessage.DownloadLength = downloadLength;
        Post(catalogProgressMessage);
    }

    /// <summary>
    /// The hashes are compared ordinally, so a line break at the end would look like a change:
    /// "ab12\r\n" becomes "ab12".
    /// </summary>
    private static string OneLine(string text) => text.Replace("\r", "").Replace("\n", "");

    private static void Report(string type, Uri url) =>
        new KibanaLogModel { Type = type, Message = $"Device UniqueId : {Machine.DeviceFingerprint}, URL : {url}" }.ForLastAccount()
        .SendLog();
}
