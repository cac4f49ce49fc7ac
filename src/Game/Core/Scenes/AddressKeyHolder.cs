namespace Zorv.Core;

/// Asset addresses that one owner loaded and gives back together.
public sealed class AddressKeyHolder
{
    private readonly List<string> keys = [];

    public void Add(string key)
    {
        if (GameMain.UseDownloadAssetBundles && key.ToLowerInvariant() is var address && !keys.Contains(address))
            keys.Add(address);
    }

    public void Release()
    {
        if (!GameMain.UseDownloadAssetBundles)
            return;
        foreach (var key in keys)
            ResourceService.Release(key);
        AssetLoader.UnloadUnused();
    }
}
