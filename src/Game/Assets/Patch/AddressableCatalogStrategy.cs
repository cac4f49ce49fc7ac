/*
 * Keeps one catalog file and its hash current in the persistent data folder and tells the patcher
 * whether a newer one exists. LoadLocalCatalog reads the stored hash, UpdateRemoteCatalog checks
 * and stores a downloaded text, and NeedUpdate compares the hashes these two have set. Members
 * that would list or remove single files throw, so callers must not ask for them here.
 */
namespace Zorv.Assets;

/// <summary>
/// The asset loader's own catalog. It lists no files to fetch; a new one is stored as soon as it came, because the loader opens it before
/// any bundle is fetched.
/// </summary>
public sealed class AddressableCatalogStrategy : LocalCatalogFiles, IPatchStrategy
{
    private string? _remoteCatalogHash = "";

    public AddressableCatalogStrategy(ServerInfoConnectionGroupData? config)
        : base(GameMain.PersistentDataPath, PathHelper.Combine(GameMain.PersistentDataPath, "catalog_Remote"))
    {
        if (GetURLRoot(config) is not { Length: > 0 } url)
            return;
        RemoteCatalogURL = PatchLogicHolder.CreateUri(url);
        // Swaps the ending: .../catalog_Android.zip gives .../catalog_Android.hash.
        RemoteCatalogHashURL = PatchLogicHolder.CreateUri(url[..^".zip".Length] + ".hash");
    }

    public string? LocalCatalogHash { get; private set; } = "";

    public string? RemoteCatalogHash => _remoteCatalogHash;

    public bool HasRemoteCatalog => !string.IsNullOrEmpty(_remoteCatalogHash);

    public bool NeedUpdate => PatchLogicHolder.NeedUpdate(this);

    public long DownloadBytes => 0;

    public IEnumerable<string> ToBeDeleted => throw NoFiles();

    public IEnumerable<PatchFileInfo> DownloadFailedFiles => throw NoFiles();

    public IEnumerable<PatchFileInfo> DownloadFileInfo => throw NoFiles();

    public IEnumerable<PatchFileInfo> CRCCheckList => throw NoFiles();

    public static string GetURLRoot(ServerInfoConnectionGroupData? config) =>
        PatchLogicHolder.UrlRoot(config, "/Android/catalog_Android.zip");

    /// <summary>The catalog itself is read by the loader.</summary>
    public bool LoadLocalCatalog()
    {
        // The existence test must come first, because IsCatalogWhole reads the hash file and would
        // throw without it.
        LocalCatalogHash = IsLocalFileExists && IsCatalogWhole ? AssetBundleService.LoadLocalHash(LocalCatalogHashPath) : "";
        return LocalCatalogHash != "";
    }

    public void UpdateRemoteCatalog(string remoteHash, string jsonText)
    {
        try
        {
            // Parsed just to refuse bad text before the stored files are touched; the result is
            // dropped.
            AssetCatalog.Parse(jsonText);
        }
        catch (Newtonsoft.Json.JsonException error)
        {
            throw new InvalidDataException($"The asset catalog can't be read: {error.Message}", error);
        }
        // The hash file also holds a checksum computed from the stored catalog, so the catalog has
        // to be written first.
        WriteBundleCatalog(jsonText);
        WriteBundleCatalogHash(remoteHash);
        LocalCatalogHash = _remoteCatalogHash = remoteHash;
    }

    public void ClearLocal()
    {
        // Hash first: a stop in between leaves a catalog alone, which LoadLocalCatalog counts as
        // missing.
        File.Delete(LocalCatalogHashPath);
        File.Delete(LocalCatalogPath);
        LocalCatalogHash = "";
    }

    public int DeleteDeprecatedFiles() => throw NoFiles();

    public void BuildDownloadFailedList() => throw NoFiles();

    public void Clear()
    {
    }

    public override string ToString() => PatchLogicHolder.Describe(this);

    private static NotSupportedException NoFiles() => new("The asset loader's catalog has no files of its own.");
}
