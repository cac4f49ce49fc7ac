namespace Zorv.Assets;

/// <summary>Where a catalog and its hash lie on the device and on the server. `localCatalog` is the path without an ending.</summary>
public abstract class LocalCatalogFiles(string localRoot, string localCatalog)
{
    public string LocalRoot => localRoot;

    public string LocalCatalogPath { get; } = localCatalog + ".json";

    public string LocalCatalogHashPath { get; } = localCatalog + ".hash";

    public bool IsLocalFileExists => File.Exists(LocalCatalogPath) && File.Exists(LocalCatalogHashPath);

    public Uri? RemoteCatalogURL { get; protected init; }

    public Uri? RemoteCatalogHashURL { get; protected init; }

    public void WriteBundleCatalog(string bundleDescriptorContents) => SafeFile.Replace(LocalCatalogPath, bundleDescriptorContents + "\n");

    /// <summary>The hash is the server's own word for its version. The line below it is the checksum of what lies here.</summary>
    public void WriteBundleCatalogHash(string hashContents) =>
        SafeFile.Replace(LocalCatalogHashPath, $"{hashContents}\n{CRCService.Compute(LocalCatalogPath)}\n");

    /// <summary>A damaged catalog may still be read, and would ask for files that no server has.</summary>
    protected bool IsCatalogWhole =>
        File.ReadAllLines(LocalCatalogHashPath) is not [_, var sum, ..] || sum == $"{CRCService.Compute(LocalCatalogPath)}";
}
