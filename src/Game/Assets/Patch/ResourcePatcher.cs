/*
 * Holds one strategy for each kind of content and joins their answers into the lists, sizes and
 * paths that the rest of the game asks for. Initialize with a configuration creates the strategies
 * and loads what is stored locally. After the catalogs are updated, Initialize without arguments
 * settles the lists; then come the download, the integrity test and the writing of the catalogs.
 * Before the first step the strategies are null, and most members answer with false, zero, or
 * something empty.
 */
using System.Text;

namespace Zorv.Assets;

/// <summary>
/// Keeps the downloaded content up to date: tables, media, bundles and the asset loader's catalog. The patch screen drives it, step by
/// step.
/// </summary>
public sealed partial class ResourcePatcher : MonoSingleton<ResourcePatcher>, ITableArchives
{
    /// <summary>
    /// Looked up under this name among the local table archives; its content is also kept unpacked
    /// in the skill folder.
    /// </summary>
    private const string _skillZipFileName = "LevelSkill.zip";
    /// <summary>
    /// Seconds, used when the management data is missing or tells no limit above zero.
    /// </summary>
    private const float UsualLimitTime = 600;

    /// <summary>
    /// Null until Initialize gets a configuration, and replaced as a whole by each further call, so
    /// don't keep a strategy across one.
    /// </summary>
    private AddressableCatalogStrategy? _addressable;
    private BundlePatchStrategy? _asset;
    private TablePatchStrategy? _table;
    private MediaPatchStrategy? _media;

    private string _skillRoot = "", _bannerRoot = "";

    /// <summary>The archive of skill data that was last unpacked whole.</summary>
    private PatchFileInfo? _decompressCompleteSkillFileInfo;

    /// <summary>The player goes through the prologue before the full download.</summary>
    public bool IsPrologPlayOnlyNoPatchDownload { get; set; }

    /// <summary>
    /// The builder belongs to PatchLogicHolder and is shared, so clearing it here empties it for
    /// other users too.
    /// </summary>
    public StringBuilder PatchErrorkibanaLogs => PatchLogicHolder.ErrorLog;

    /// <summary>
    /// With no UI, or no patch screen open, the comparison with false holds for null, and the
    /// answer is true.
    /// </summary>
    public bool isFirstInstall => !UIManager.IsAlive || UIManager.Instance.Get<UIPatchDownload>()?.IsFirstInstall != false;

    /// <summary>Seconds that one transfer may take.</summary>
    public float DownloadLimitTime =>
        ManagementDataRepository.Instance.Data?.DownloadLimitTime is float told and > 0 ? told : UsualLimitTime;

    /// <summary>
    /// Leaves out the addressable catalog, which is loaded and updated separately, and skips kinds
    /// not created yet.
    /// </summary>
    private IEnumerable<IPatchStrategy> FileKinds => new IPatchStrategy?[] { _asset, _table, _media }.OfType<IPatchStrategy>();

    /// <summary>For an environment; without one the local content is all there is.</summary>
    public void Initialize(ServerInfoConnectionGroupData? config)
    {
        _addressable = new(config);
        _asset = new(config);
        _table = new(config);
        _media = new(config);
        _bannerRoot = PathHelper.Combine(GameMain.PersistentDataPath, "Banner");
        _skillRoot = PathHelper.Combine(GameMain.PersistentDataPath, "LevelSkill");
        // Lets the table reader find archives through this instance's ITableArchives members.
        BundleLogicDataReader.Installed = this;
        // Must follow the folder paths: the search for unpacked skill data reads _skillRoot.
        LoadLocalCatalog();
    }

    public void LoadLocalCatalog()
    {
        _asset?.LoadLocalCatalog();
        _table?.LoadLocalCatalog();
        _media?.LoadLocalCatalog();
        // Comes after the table catalog, because the archive and the signature in its marker's
        // name are taken from there.
        _decompressCompleteSkillFileInfo = FindUnpackedSkills();
    }

    /// <summary>
    /// Kept apart from LoadLocalCatalog, so a caller that needs this hash for
    /// NeedUpdateAddressableCatalog has to load it too.
    /// </summary>
    public void LoadAddressableCatalogHash() => _addressable?.LoadLocalCatalog();

    /// <summary>Settles what is to be fetched and deleted.</summary>
    public void Initialize()
    {
        PatchErrorkibanaLogs.Clear();
        _asset?.Initialize();
        _table?.Initialize();
        _media?.Initialize();
        // Only now a catalog that came with this start tells which archive it must be.
        _decompressCompleteSkillFileInfo = ResourceService.IsResourceRestore ? null : FindUnpackedSkills();
        // The flag works once. While set, it makes the skill data count as not unpacked, so the
        // next DecompressSkillData unpacks it again.
        ResourceService.IsResourceRestore = false;
    }

    public void Clear()
    {
        foreach (var kind in FileKinds)
            kind.Clear();
        _decompressCompleteSkillFileInfo = null;
        PatchErrorkibanaLogs.Clear();
    }

    // Catalogs. A kind that is not there counts as up to date.

    public bool NeedUpdateAddressableCatalog => _addressable?.NeedUpdate == true;

    public bool NeedUpdateAssetCatalog => _asset?.NeedUpdate == true;

    public bool NeedUpdateTableCatalog => _table?.NeedUpdate == true;

    public bool NeedUpdateMediaCatalog => _media?.NeedUpdate == true;

    public bool NeedUpdateCatalog =>
        NeedUpdateAddressableCatalog || NeedUpdateAssetCatalog || NeedUpdateTableCatalog || NeedUpdateMediaCatalog;

    public bool HasRemoteAssetCatalog => _asset?.HasRemoteCatalog == true;

    public bool HasRemoteTableCatalog => _table?.HasRemoteCatalog == true;

    public bool HasRemoteMediaCatalog => _media?.HasRemoteCatalog == true;

    public string AddressableCatalogLocalPath => _addressable?.LocalCatalogPath ?? "";

    // Lists. What the title needs is fetched by itself on the first start, so it is no part of the rest then.

    public IEnumerable<PatchFileInfo> ToBeDownloadAsset => Rest(_asset?._toBeDownloads, _asset?._prologueDownloads);

    public IEnumerable<PatchFileInfo> ToBeDownloadTable => Rest(_table?._toBeDownloads, _table?._prologueDownloads);

    public IEnumerable<PatchFileInfo> ToBeDownloadMedia => Rest(_media?._toBeDownloads, _media?._prologueDownloads);

    /// <summary>
    /// Tables come first, then media, then bundles, and DownloadBundlesTest takes its files from
    /// the front. The sequence is evaluated anew on each pass, so the download routines copy it
    /// into a list first.
    /// </summary>
    public IEnumerable<PatchFileInfo> ToBeDownload => ToBeDownloadTable.Concat(ToBeDownloadMedia).Concat(ToBeDownloadAsset);

    public IEnumerable<PatchFileInfo> PrologueDownloadTable => _table?.PrologueDownloads ?? [];

    public IEnumerable<PatchFileInfo> PrologueDownloadMedia => _media?.PrologueDownloads ?? [];

    public IEnumerable<PatchFileInfo> PrologueDownloadAsset => _asset?.PrologueDownloads ?? [];

    public IEnumerable<PatchFileInfo> PrologueDownload => PrologueDownloadTable.Concat(PrologueDownloadMedia).Concat(PrologueDownloadAsset);

    public IEnumerable<string> ToBeDeletedAsset => _asset?.ToBeDeleted ?? [];

    public IEnumerable<string> ToBeDeletedTable => _table?.ToBeDeleted ?? [];

    public IEnumerable<string> ToBeDeletedMedia => _media?.ToBeDeleted ?? [];

    public IEnumerable<string> ToBeDeleted => ToBeDeletedTable.Concat(ToBeDeletedMedia).Concat(ToBeDeletedAsset);

    public IEnumerable<PatchFileInfo> DownloadFailedAsset => _asset?.DownloadFailedFiles ?? [];

    public IEnumerable<PatchFileInfo> DownloadFailedTable => _table?.DownloadFailedFiles ?? [];

    public IEnumerable<PatchFileInfo> DownloadFailedMedia => _media?.DownloadFailedFiles ?? [];

    public IEnumerable<PatchFileInfo> DownloadFailed => DownloadFailedAsset.Concat(DownloadFailedTable).Concat(DownloadFailedMedia);

    /// <summary>
    /// On a first install with files a, b, c and prologue a, this gives b and c; later it gives all
    /// three. Except compares by the equality of PatchFileInfo and also drops duplicates.
    /// </summary>
    private IEnumerable<PatchFileInfo> Rest(IEnumerable<PatchFileInfo>? files, IEnumerable<PatchFileInfo>? prologue) =>
        isFirstInstall ? (files ?? []).Except(prologue ?? []) : files ?? [];

    // Sizes in bytes.

    public long TotalBundleDownloadBytes =>
        (_table?.TotalDownloadBytes ?? 0) + (_asset?.TotalDownloadBytes ?? 0) + (_media?.TotalDownloadBytes ?? 0);

    /// <summary>
    /// Sums the lists above, so on a first install it leaves out the prologue files.
    /// </summary>
    public long TotalToBeBundleDownloadBytes => ToBeDownload.Sum(static file => file.Size);

    /// <summary>
    /// On a first install this is the size of the prologue part alone, otherwise that of the normal
    /// download; a missing strategy counts as 0.
    /// </summary>
    public long TableDownloadBytes => (isFirstInstall ? _table?.PrologDownloadBytes : _table?.DownloadBytes) ?? 0;

    public long AssetDownloadBytes => (isFirstInstall ? _asset?.PrologDownloadBytes : _asset?.DownloadBytes) ?? 0;

    public long MediaDownloadBytes => (isFirstInstall ? _media?.PrologDownloadBytes : _media?.DownloadBytes) ?? 0;

    // Places.

    public string GetMediaPath(string name) => _media?.GetFilePath(name) ?? "";

    /// <summary>
    /// Stays null when there is no strategy, whereas GetMediaPath gives an empty string.
    /// </summary>
    public string? GetMediaPathAsUrlFormat(string key) => _media?.GetMediaPathAsUrlFormat(key);

    public string GetTablePath(string bundleName) => _table?.GetFilePath(bundleName) ?? "";

    /// <summary>
    /// The path is lower-cased before the lookup, so the caller's spelling of case doesn't matter.
    /// </summary>
    public string? GetBundleNameFromRelativePath(string relativePath) =>
        _table?.GetBundleNameFromRelativePath(relativePath.ToLowerInvariant());

    /// <summary>
    /// The interface promises a string, so an unknown path becomes an empty one instead of null.
    /// </summary>
    string ITableArchives.FindArchive(string relativePath) => GetBundleNameFromRelativePath(relativePath) ?? "";

    string ITableArchives.GetFilePath(string archive) => GetTablePath(archive);

    /// <summary>
    /// Entries can be null before Initialize, so users test each folder for existence. The skill
    /// folder is in both lists, so either way of clearing removes the unpacked data.
    /// </summary>
    public IEnumerable<string?> BundleDirectories => [_asset?.LocalRoot, _table?.LocalRoot, _media?.LocalRoot, _skillRoot];

    public IEnumerable<string?> ResourceDirectories => [_skillRoot, _bannerRoot];

    private static void Post(BaseMessage message) => MessagingSystem.Instance.TriggerMessage(message);
}
