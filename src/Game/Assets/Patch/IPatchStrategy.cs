namespace Zorv.Assets;

/// What the patcher asks of one kind of content.
public interface IPatchStrategy
{
    string LocalRoot { get; }
    string LocalCatalogPath { get; }
    string LocalCatalogHashPath { get; }
    bool IsLocalFileExists { get; }

    /// Null without a usable address.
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

    /// Fails with an InvalidDataException when the text is no catalog; what was known before then stays.
    void UpdateRemoteCatalog(string remoteHash, string jsonText);

    void ClearLocal();

    int DeleteDeprecatedFiles();

    void BuildDownloadFailedList();

    void Clear();
}
