using System.Collections;

namespace Zorv.Assets;

/// <summary>Opens the asset loader over the downloaded bundles, and again when their catalog has changed.</summary>
public sealed class ResourceLoader : MonoSingleton<ResourceLoader>
{
    private static Task<AssetCatalog>? ahead;

    private bool _addressableInitialized;

    private static string InstalledCatalog => PathHelper.Combine(GameMain.PersistentDataPath, "catalog_Remote.json");

    /// <summary>The first document of all takes its time. It can be read before the delivered files are there.</summary>
    public static void ReadAhead()
    {
        var path = InstalledCatalog;
        if (File.Exists(path))
            ahead = Task.Run(() => Read(path));
    }

    private static AssetCatalog Read(string path) => AssetCatalog.Parse(File.ReadAllText(path));

    /// <summary>Delivered files first: they are there before anything was downloaded.</summary>
    public IEnumerator InitializeAddressables()
    {
        using var section = new SectionProfiler("ResourceLoader.InitializeAddressables");
        if (_addressableInitialized)
            yield break;
        _addressableInitialized = true;
        Open(InstalledCatalog);
    }

    /// <summary>Only after a new catalog came: everything loaded through the old one is given back before.</summary>
    public IEnumerator InitalizeAddressableWithCatalog(PatchStatus status, string cachedCatalogPath)
    {
        if (!_addressableInitialized || status != PatchStatus.DownloadCatalogSuccess)
            yield break;
        AssetHost.RemoveAllScreens(static screen => screen.GetType().Name is nameof(UITitle) or nameof(UIPatchDownload)
            or nameof(UITitleVideoPlay), true);
        yield return ResourceService.co_ReleaseAll(null, true);
        Open(cachedCatalogPath);
    }

    private static void Open(string catalogPath)
    {
        var delivered = new FolderSource(Folders.BuiltIn);
        var read = Interlocked.Exchange(ref ahead, null);
        try
        {
            AssetLoader.Source = File.Exists(catalogPath)
                ? new CombinedSource(new BundleSource(read?.GetAwaiter().GetResult() ?? Read(catalogPath), BundlePatchStrategy.Folder),
                    delivered)
                : new CombinedSource(delivered);
        }
        catch (Exception error) when (error is IOException or InvalidDataException or Newtonsoft.Json.JsonException)
        {
            // The patcher finds the hash without its catalog and fetches it again.
            Log.Error("The asset catalog can't be read", error);
            File.Delete(catalogPath);
            AssetLoader.Source = new CombinedSource(delivered);
        }
    }
}
