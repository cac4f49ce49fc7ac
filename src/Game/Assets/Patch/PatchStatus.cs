/*
 * Names the stages and outcomes of patching. PatchStatus reaches callers through catalog callbacks
 * and through PatchStatusChangedMessage, so stages such as DownloadStart stand beside failures
 * such as DiskFull. The numbers don't follow the course of a patch: DownloadComplete is 13 and
 * DownloadStart 14, so compare by name.
 */
namespace Zorv.Assets;

public enum PatchStatus
{
    None = 0,
    ClientNetworkUnreachable = 1,
    PatchServerNotRespond = 2,
    InvalidUri = 3,
    HashFileNotExists = 4,
    PatchRequired = 5,
    PatchUnnecessary = 6,
    DownloadCatalogHashFailed = 7,
    DownloadCatalogFailed = 8,
    DownloadCatalogSuccess = 9,
    NoNeedToDownloadCatalog = 10,
    DownloadBundleFailed = 11,
    DownloadingPatch = 12,
    DownloadComplete = 13,
    DownloadStart = 14,
    ValidatingPatch = 15,
    ValidateFailed = 16,
    ProcessComplete = 17,
    DiskFull = 18,
}

public enum PatchType
{
    Asset = 0,
    Table = 1,
    Media = 2,
}

public enum DownloadBundleStatus
{
    None = 0,
    DownloadAddressableCatalogFailed = 1,
    DownloadCatalogSuccess = 2,
    DownloadMediaCatalogFailed = 3,
    DownloadTableCatalogFailed = 4,
    DownloadAssetCatalogFailed = 5,
    DeviceNotEnoughFreeSpace = 6,
    DownloadBundleFailed = 7,
    DownloadSuccess = 8,
}
