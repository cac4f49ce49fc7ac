namespace Zorv.Core;

/// <summary>Addresses that an owner loaded and gives back together when it goes.</summary>
public sealed class AddressKeyHolder
{
    private readonly List<string> keys = [];

    private static bool IsIdle => GameLoop.QuitRequested || !GameMain.UseDownloadAssetBundles;

    public void Add(string key)
    {
        if (!IsIdle && key.ToLowerInvariant() is var address && !keys.Contains(address))
            keys.Add(address);
    }

    public void Release()
    {
        if (IsIdle)
            return;
        foreach (var key in keys)
            ResourceService.Release(key);
        AssetLoader.UnloadUnused();
    }
}
