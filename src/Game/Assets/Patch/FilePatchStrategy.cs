/*
 * Compares a catalog stored on the device with one from the server and works out which files to
 * fetch, check and delete. LoadLocalCatalog and UpdateRemoteCatalog fill the two catalogs in
 * memory; Initialize then sorts missing or damaged files into a prologue list and a general one,
 * with their byte sums. After the transfer, BuildDownloadFailedList measures the files in
 * CRCCheckList, and WriteBundleCatalogFile stores the remote catalog as the new local one.
 * CRCCheckList depends on the byte sums, so Initialize has to run before it.
 */
namespace Zorv.Assets;

/// <summary>What bundles, tables and media share: two catalogs, the lists of what to fetch, to check and to delete.</summary>
public abstract class FilePatchStrategy<TCatalog, TEntry> : LocalCatalogFiles, IPatchStrategy
    where TCatalog : class, IPatchCatalog<TEntry> where TEntry : class, ICatalogEntry
{
    protected readonly string urlRoot;
    protected string? _jsonTextCache;

    internal List<PatchFileInfo>? _prologueDownloads, _toBeDownloads;
    internal long _prologDownloadBytes, _downloadBytes;

    /// <summary>
    /// Both roots are joined to the name as they stand, so they must end with their separator. An
    /// empty urlRoot leaves just the name, and without a slash in it CreateUri gives null and logs
    /// nothing.
    /// </summary>
    protected FilePatchStrategy(string localRoot, string urlRoot, string catalogName) : base(localRoot, localRoot + catalogName)
    {
        this.urlRoot = urlRoot;
        RemoteCatalogURL = PatchLogicHolder.CreateUri(urlRoot + catalogName + ".json");
        RemoteCatalogHashURL = PatchLogicHolder.CreateUri(urlRoot + catalogName + ".hash");
        Directory.CreateDirectory(localRoot);
    }

    public string? LocalCatalogHash { get; private set; } = "";

    public string? RemoteCatalogHash { get; private set; } = "";

    public TCatalog? LocalCatalog { get; private set; }

    public TCatalog? RemoteCatalog { get; private set; }

    public TCatalog? AvailableCatalog => RemoteCatalog ?? LocalCatalog;

    public bool HasRemoteCatalog => !string.IsNullOrEmpty(RemoteCatalogHash) && RemoteCatalog != null;

    public bool NeedUpdate => PatchLogicHolder.NeedUpdate(this);

    public IReadOnlyList<PatchFileInfo> ToBeDownload => _toBeDownloads ?? [];

    public IReadOnlyList<PatchFileInfo> PrologueDownloads => _prologueDownloads ?? [];

    public long DownloadBytes => _downloadBytes;

    public long PrologDownloadBytes => _prologDownloadBytes;

    public long TotalDownloadBytes => _downloadBytes + _prologDownloadBytes;

    public IEnumerable<PatchFileInfo> DownloadFailedFiles { get; private set; } = [];

    public IEnumerable<PatchFileInfo> DownloadFileInfo => ToBeDownload.Concat(PrologueDownloads);

    /// <summary>Stands before a damaged file's name in the patch error log.</summary>
    protected abstract string RestoreTag { get; }

    /// <summary>Files that are there with their marker are measured again.</summary>
    protected virtual bool VerifiesPresentFiles => ResourceService.IsResourceRestore;

    protected abstract bool IsPrologueResource(TEntry entry);

    /// <summary>The application brings the file along, so it is never fetched.</summary>
    protected virtual bool IsKeptInBuild(TEntry entry) => false;

    /// <summary>The delivered copy needs no check.</summary>
    protected virtual bool IsDelivered(TEntry entry) => false;

    /// <summary>An entry whose name leads out of its folder condemns its catalog.</summary>
    protected abstract string PathNamedBy(TEntry entry);

    public abstract Uri? GetFileUrl(TEntry entry);

    public abstract string GetFilePath(TEntry entry);

    public bool LoadLocalCatalog()
    {
        try
        {
            // Gives an empty text without a file, so IsCatalogWhole, which reads that file, is not
            // reached when it is missing.
            var hash = AssetBundleService.LoadLocalHash(LocalCatalogHashPath);
            // A broken catalog counts as missing, with its hash: both are fetched again.
            if (hash != "" && File.Exists(LocalCatalogPath))
            {
                if (!IsCatalogWhole)
                    throw new InvalidDataException("It was damaged.");
                LocalCatalog = Parse(File.ReadAllText(LocalCatalogPath));
                LocalCatalogHash = hash;
            }
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or InvalidDataException)
        {
            Log.Warning($"{LocalCatalogPath} is fetched again: {error.Message}");
            ClearLocal();
        }
        return !string.IsNullOrEmpty(LocalCatalogHash) && LocalCatalog != null;
    }

    public void UpdateRemoteCatalog(string remoteHash, string jsonText)
    {
        // Parse may throw, so it runs before anything is assigned. Nothing reaches the disk here;
        // WriteBundleCatalogFile does that later.
        RemoteCatalog = Parse(jsonText);
        RemoteCatalogHash = remoteHash;
        _jsonTextCache = jsonText;
    }

    private TCatalog Parse(string text)
    {
        TCatalog? catalog;
        try
        {
            catalog = JsonService.DeserializePlainObject<TCatalog>(text);
        }
        catch (Newtonsoft.Json.JsonException error)
        {
            throw new InvalidDataException($"The catalog can't be read: {error.Message}", error);
        }
        if (catalog?.Entries is not IEnumerable<TEntry> entries)
            throw new InvalidDataException("The catalog has no list of files.");
        // One bad entry refuses the whole catalog. A negative size would spoil the byte sums, and
        // a path such as ../a.bin could land outside LocalRoot.
        foreach (var entry in entries)
            if (entry == null || entry.EntrySize < 0 || !PatchLogicHolder.StaysInside(PathNamedBy(entry)))
                throw new InvalidDataException($"The catalog names a file that can't be: '{entry?.EntryName}'.");
        return catalog;
    }

    /// <summary>
    /// Called when everything that the remote catalog lists was found whole. The catalog comes first: a hash without it would call the
    /// device up to date.
    /// </summary>
    public void WriteBundleCatalogFile()
    {
        if (RemoteCatalog == null)
            return;
        // If the run stops between the two writes, the checksum in the old hash file no longer
        // fits the new catalog, and LoadLocalCatalog discards the pair.
        WriteBundleCatalog(JsonService.SerializePlainObject(RemoteCatalog));
        WriteBundleCatalogHash(RemoteCatalogHash ?? "");
        LocalCatalog = RemoteCatalog;
        LocalCatalogHash = RemoteCatalogHash;
    }

    public void ClearLocal() => (LocalCatalog, LocalCatalogHash) = (null, "");

    public virtual void Clear()
    {
        LocalCatalog = null;
        RemoteCatalog = null;
        LocalCatalogHash = null;
        RemoteCatalogHash = null;
        ClearDownloads();
    }

    protected void ClearDownloads()
    {
        _jsonTextCache = null;
        // Emptied in place, so whoever got the list from PrologueDownloads or ToBeDownload sees it
        // empty as well.
        _prologueDownloads?.Clear();
        _toBeDownloads?.Clear();
    }

    protected PatchFileInfo InfoOf(TEntry entry) => new(entry, GetFileUrl(entry), GetFilePath(entry), LocalRoot);

    /// <summary>Settles what is to be fetched.</summary>
    public void Initialize()
    {
        // Fresh lists and sums let this run again, for instance after a transfer, without counting
        // a file twice.
        _prologueDownloads = [];
        _toBeDownloads = [];
        _prologDownloadBytes = 0;
        _downloadBytes = 0;
        foreach (var entry in AvailableCatalog?.Entries ?? [])
        {
            var info = InfoOf(entry);
            // DownloadRun marks a file after moving it into place, so a file without its marker
            // counts as missing.
            if (File.Exists(info.LocalPath) && File.Exists(info.HashFilePath))
            {
                if (VerifiesPresentFiles ? info.IsIntact() : info.IsKept())
                    continue;
                PatchLogicHolder.ErrorLog.Append($"{RestoreTag}{info.FileName}/");
            }
            // Asked after the check above, so a damaged copy of such a file is logged but not
            // fetched.
            if (IsKeptInBuild(entry))
                continue;
            // With a prologue entry of 100 bytes and another of 250, the sums are 100 and 250, and
            // TotalDownloadBytes is 350.
            if (IsPrologueResource(entry))
            {
                _prologueDownloads.Add(info);
                _prologDownloadBytes += info.Size;
            }
            else
            {
                _toBeDownloads.Add(info);
                _downloadBytes += info.Size;
            }
        }
    }

    public IEnumerable<PatchFileInfo> CRCCheckList
    {
        get
        {
            var (remote, local) = (RemoteCatalog?.Entries, LocalCatalog?.Entries);
            // Without a remote catalog the local one is checked, and without a local one the whole
            // remote. When both hashes are, say, "v7" but 350 bytes were to be fetched, files were
            // missing under an unchanged catalog; comparing equal versions could not point to
            // them, so the whole list is checked. With nothing to fetch, or with different hashes,
            // Diff chooses.
            var chosen = remote == null ? local ?? []
                : local == null || TotalDownloadBytes > 0 && string.Equals(RemoteCatalogHash, LocalCatalogHash, StringComparison.Ordinal)
                    ? remote
                : CatalogEntries.Diff(remote, local);
            return chosen.Where(entry => !IsDelivered(entry)).Select(InfoOf);
        }
    }

    public void BuildDownloadFailedList() => BuildDownloadFailedList([.. CRCCheckList]);

    /// <summary>Runs on a worker, over a list that was made on the main thread.</summary>
    internal void BuildDownloadFailedList(IReadOnlyList<PatchFileInfo> checkList)
    {
        // Emptied first, so that a check that fails midway leaves no result of an earlier one.
        DownloadFailedFiles = [];
        DownloadFailedFiles = PatchLogicHolder.GetDownloadFailedPatchFiles(checkList);
    }

    public IEnumerable<string> ToBeDeleted
    {
        get
        {
            // Without a catalog nothing is known to be outdated, so nothing is offered for
            // deletion.
            if (AvailableCatalog?.Entries is not IEnumerable<TEntry> entries)
                yield break;
            var claimed = entries.Select(InfoOf)
                .SelectMany(info => new[] { Path.GetFileName(info.LocalPath), Path.GetFileName(info.HashFilePath) }).ToHashSet();
            // Looks at the top folder alone and compares bare names. The catalog and its hash file
            // can be yielded too; PatchLogicHolder.DeleteDeprecatedFiles passes them over by their
            // endings.
            foreach (var path in Directory.EnumerateFiles(LocalRoot))
                if (!claimed.Contains(Path.GetFileName(path)) && !SafeFile.IsUnfinished(path))
                    yield return path;
        }
    }

    public int DeleteDeprecatedFiles() => PatchLogicHolder.DeleteDeprecatedFiles(this);

    public override string ToString() => PatchLogicHolder.Describe(this);
}
