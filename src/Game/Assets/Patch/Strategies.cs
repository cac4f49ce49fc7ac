namespace Zorv.Assets;

/// <summary>Asset bundles, each under its own name beside their catalog.</summary>
public sealed class BundlePatchStrategy(ServerInfoConnectionGroupData? config)
    : FilePatchStrategy<BundleDownloadInfo, BundleFile>(Folder, GetURLRoot(config), "bundleDownloadInfo")
{
    public static string Folder => BundleFile.Folder;

    protected override string RestoreTag => "[Asset Bundle_Restore]";

    public static string GetURLRoot(ServerInfoConnectionGroupData? config) => PatchLogicHolder.UrlRoot(config, "/Android/");

    protected override bool IsPrologueResource(BundleFile bundle) => bundle.IsInbuild;

    protected override string PathNamedBy(BundleFile bundle) => PatchLogicHolder.Plain(bundle.Name);

    public override Uri? GetFileUrl(BundleFile bundle) => PatchLogicHolder.FileUri(urlRoot, bundle.Name);

    public override string GetFilePath(BundleFile bundle) => LocalRoot + bundle.Name;
}

/// <summary>
/// Archives of design tables and battle data. They are measured at every start, because the game can't begin with a damaged one.
/// </summary>
public sealed class TablePatchStrategy(ServerInfoConnectionGroupData? config)
    : FilePatchStrategy<TableCatalog, TableBundle>(Folder, GetURLRoot(config), "TableCatalog")
{
    private readonly Dictionary<string, string> _bundleMap = [];

    public static string Folder => GameMain.PersistentDataPath + "/TableBundles/";

    protected override string RestoreTag => "[Table Bundle_Restore]";

    protected override bool VerifiesPresentFiles => true;

    public static string GetURLRoot(ServerInfoConnectionGroupData? config) => PatchLogicHolder.UrlRoot(config, "/TableBundles/");

    protected override bool IsPrologueResource(TableBundle bundle) => bundle.IsPrologue;

    protected override string PathNamedBy(TableBundle bundle) => PatchLogicHolder.Plain(bundle.Name);

    public override Uri? GetFileUrl(TableBundle bundle) => PatchLogicHolder.FileUri(urlRoot, bundle.Name);

    public override string GetFilePath(TableBundle bundle) => GetFilePath(bundle.Name);

    public string GetFilePath(string name) => PathOf(name);

    public static string PathOf(string name) => $"{Folder}{XXHashService.CalculateHash64(name)}";

    /// <summary>Null without a catalog.</summary>
    public IEnumerable<PatchFileInfo>? PrologCRCList() => AvailableCatalog?.Table!.Values.Where(IsPrologueResource).Select(InfoOf);

    /// <summary>Null when the catalog or the device lacks the archive.</summary>
    public PatchFileInfo? GetLocalPatchFileInfo(string bundleName) =>
        AvailableCatalog?.Table!.GetValueOrDefault(bundleName) is TableBundle bundle && InfoOf(bundle) is var info
        && File.Exists(info.LocalPath) ? info : null;

    /// <summary>Fails when two archives claim one path.</summary>
    public void MapRelativePathToBundleName()
    {
        _bundleMap.Clear();
        foreach (var bundle in AvailableCatalog?.Table!.Values ?? Enumerable.Empty<TableBundle>())
            foreach (var path in bundle.Includes ?? [])
                _bundleMap.Add(path, bundle.Name);
    }

    /// <summary>Paths are lower-case. Empty when no archive packs the file.</summary>
    public string GetBundleNameFromRelativePath(string relativePath) => _bundleMap.GetValueOrDefault(relativePath, "");
}

/// <summary>Music, voices, films and story pictures: files that are played from where they lie, delivered or downloaded.</summary>
public sealed class MediaPatchStrategy(ServerInfoConnectionGroupData? config)
    : FilePatchStrategy<MediaCatalog, Media>(Folder, GetURLRoot(config), "MediaCatalog")
{
    private readonly string streamingAssetPath = Folders.BuiltIn + "/";

    public static string Folder => GameMain.PersistentDataPath + "/MediaPatch/";

    protected override string RestoreTag => "[Media Bundle_Restore]";

    public static string GetURLRoot(ServerInfoConnectionGroupData? config) => PatchLogicHolder.UrlRoot(config, "/MediaResources/");

    protected override bool IsPrologueResource(Media media) => media.isChanged;

    protected override bool IsKeptInBuild(Media media) => media.isInbuild && !media.isChanged;

    protected override bool IsDelivered(Media media) => media.isInbuild;

    protected override string PathNamedBy(Media media) => media.path;

    public override Uri? GetFileUrl(Media media) => PatchLogicHolder.FileUri(urlRoot, media.path);

    public override string GetFilePath(Media media) => IsKeptInBuild(media)
        ? streamingAssetPath + media.path
        : $"{LocalRoot}{XXHashService.CalculateHash64(media.fileName)}";

    /// <summary>The file to play: empty without a catalog, null for an unknown key.</summary>
    public string? GetFilePath(string key) =>
        AvailableCatalog is not MediaCatalog catalog ? "" : catalog.TryGet(key, out var media) ? GetFilePath(media!) : null;

    public string GetMediaPathAsUrlFormat(string key)
    {
        var path = GetFilePath(key) ?? "";
        return path.StartsWith(LocalRoot, StringComparison.Ordinal) ? "file://" + path : path;
    }

    /// <summary>Keeps the catalogs: files are looked up in them for as long as the game runs.</summary>
    public override void Clear() => ClearDownloads();
}
