using System.Text;

namespace Zorv.Assets;

/// <summary>Rules that the strategies and the patcher share.</summary>
public static class PatchLogicHolder
{
    /// <summary>Collects what went wrong until the patch screen sends it.</summary>
    public static StringBuilder ErrorLog { get; } = new();

    public static PatchOption GetPatchOption() =>
        PatchOption.CreateAppOption(ResourceService.IsClearAccountCache, ResourceService.IsClearCache);

    public static string CombineFileName(string name, string extension) => PathHelper.CombineFileName(name, extension);

    /// <summary>An unknown remote hash calls for nothing, an unknown local one for everything.</summary>
    public static bool NeedUpdate(IPatchStrategy strategy) => string.IsNullOrEmpty(strategy.LocalCatalogHash)
        || !string.IsNullOrEmpty(strategy.RemoteCatalogHash)
        && !string.Equals(strategy.LocalCatalogHash, strategy.RemoteCatalogHash, StringComparison.Ordinal);

    public static List<PatchFileInfo> GetDownloadFailedPatchFiles(IPatchStrategy strategy) =>
        GetDownloadFailedPatchFiles([.. strategy.CRCCheckList]);

    /// <summary>In the list's order. The check reads every byte, so it uses several cores.</summary>
    public static List<PatchFileInfo> GetDownloadFailedPatchFiles(IReadOnlyList<PatchFileInfo> checkList)
    {
        var isIntact = new bool[checkList.Count];
        Parallel.For(0, isIntact.Length, new ParallelOptions { MaxDegreeOfParallelism = Math.Min(4, Environment.ProcessorCount) },
            i => isIntact[i] = checkList[i].IsIntact());
        return [.. checkList.Where((_, i) => !isIntact[i])];
    }

    /// <summary>Catalogs, hashes and what is delivered with the application stay.</summary>
    public static int DeleteDeprecatedFiles(IPatchStrategy strategy)
    {
        var count = 0;
        foreach (var path in strategy.ToBeDeleted.ToArray())
        {
            if (path.Contains(Folders.BuiltIn, StringComparison.Ordinal) || Path.GetExtension(path).ToLowerInvariant() is ".json" or ".hash"
                || !File.Exists(path))
                continue;
            File.Delete(path);
            count++;
        }
        return count;
    }

    // Addresses. A checksum proves no origin: that rests on the connection, so plain http reaches this machine only.

    /// <summary>Null for a text that is no usable address, which is told to the remote log.</summary>
    public static Uri? CreateUri(string path)
    {
        // A bare name: no server is known yet, which is no fault of its address.
        if (!path.Contains('/'))
            return null;
        string fault;
        try
        {
            var address = new Uri(path, UriKind.Absolute);
            if (ServerInfoConnectionGroupData.IsTrusted(address))
                return address;
            fault = "Content comes over https only.";
        }
        catch (UriFormatException error)
        {
            fault = error.Message;
        }
        new KibanaLogModel
        {
            Type = "Invalid Catalog Url",
            Message = $"{fault}, Url : {path}, Runtime Platform : {Machine.Platform}, Device Unique Id : {Machine.DeviceFingerprint}",
        }.ForLastAccount().SendLog();
        return null;
    }

    internal static string UrlRoot(ServerInfoConnectionGroupData? config, string folder) =>
        config == null ? "" : config.AddressablesCatalogUrlRoot + folder;

    /// <summary>Null as long as no server is known.</summary>
    internal static Uri? FileUri(string urlRoot, string path) =>
        urlRoot == "" ? null : new(urlRoot + string.Join('/', path.Replace('\\', '/').Split('/').Select(Uri.EscapeDataString)));

    // Names from a catalog.

    /// <summary>Empty, and so refused, when the name has a folder in it.</summary>
    internal static string Plain(string? name) => name == null || name.AsSpan().IndexOfAny('/', '\\') >= 0 ? "" : name;

    internal static bool StaysInside(string? path) =>
        !string.IsNullOrEmpty(path) && !Path.IsPathRooted(path) && !path.Contains('\0') && !path.Contains(':')
        && !path.Split('/', '\\').Any(static part => part is "" or "." or "..");

    internal static string Describe(IPatchStrategy strategy) =>
        $"LocalRoot: {strategy.LocalRoot}\nLocalCatalogPath: {strategy.LocalCatalogPath}\n"
        + $"RemoteCatalogURL: {strategy.RemoteCatalogURL}\nRemoteCatalogHashURL: {strategy.RemoteCatalogHashURL}";
}

public static class AssetBundleService
{
    /// <summary>One line, whatever line ends the file has; empty without a file.</summary>
    public static string LoadLocalHash(string localHashPath) =>
        File.Exists(localHashPath) ? File.ReadLines(localHashPath).FirstOrDefault("") : "";
}
