namespace Zorv.Assets;

/// <summary>Which content is patched, and what is cleared before.</summary>
public record struct PatchOption(bool UseAsset, bool UseMedia, bool UseTable, bool ClearCache, bool ClearAll)
{
    public readonly bool UseBundles => UseAsset || UseMedia || UseTable;

    public static PatchOption CreateAppOption(bool clearCache, bool clearAll) => new(true, true, true, clearCache, clearAll);
}
