namespace Zorv.Assets;

/// <summary>What the patcher asks of one kind of content.</summary>
public interface IPatchStrategy
{
    string LocalRoot { get; }
    string LocalCatalogPath { get; }
    string LocalCatalogHashPath { get; }
    bool IsLocalFileExists { get; }

    /// <summary>Null without a usable address.</summary>
    Uri? RemoteCatalogURL { get; }
    Uri? RemoteCatalogHashURL { get; }
    string? LocalCatalogHash { get; }
    string? RemoteCatalogHash { get; }
    bool HasRemoteCatalog { get; }
    bool NeedUpdate { get; }
    long DownloadBytes { get; }
    IEnumerable<string> ToBeDeleted { get; }
    IEnumerable<PatchFileInfo> DownloadFailedFiles { get; }
    IEnumerable<PatchFileInfo> DownloadFileInfo { get; }
    IEnumerable<PatchFileInfo> CRCCheckList { get; }

    bool LoadLocalCatalog();

    /// <summary>Fails with an InvalidDataException when the text is no catalog; what was known before then stays.</summary>
    void UpdateRemoteCatalog(string remoteHash, string jsonText);

    void ClearLocal();

    int DeleteDeprecatedFiles();

    void BuildDownloadFailedList();

    void Clear();
}
