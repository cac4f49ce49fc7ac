namespace Zorv.Assets;

/// <summary>What the patcher asks of one kind of content.</summary>
public interface IPatchStrategy
{
    public string LocalRoot { get; }
    public string LocalCatalogPath { get; }
    public string LocalCatalogHashPath { get; }
    public bool IsLocalFileExists { get; }

    /// <summary>Null without a usable address.</summary>
    public Uri? RemoteCatalogURL { get; }
    public Uri? RemoteCatalogHashURL { get; }
    public string? LocalCatalogHash { get; }
    public string? RemoteCatalogHash { get; }
    public bool HasRemoteCatalog { get; }
    public bool NeedUpdate { get; }
    public long DownloadBytes { get; }
    public IEnumerable<string> ToBeDeleted { get; }
    public IEnumerable<PatchFileInfo> DownloadFailedFiles { get; }
    public IEnumerable<PatchFileInfo> DownloadFileInfo { get; }
    public IEnumerable<PatchFileInfo> CRCCheckList { get; }

    public bool LoadLocalCatalog();

    /// <summary>Fails with an InvalidDataException when the text is no catalog; what was known before then stays.</summary>
    public void UpdateRemoteCatalog(string remoteHash, string jsonText);

    public void ClearLocal();

    public int DeleteDeprecatedFiles();

    public void BuildDownloadFailedList();

    public void Clear();
}
