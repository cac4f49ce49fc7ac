namespace Zorv.App;

/// The running game: what it was told at its start, and where its files lie.
public static partial class GameMain
{
    /// Tables come from the downloaded archives rather than from loose files.
    public static bool UseDownloadTableBundles { get; set; }

    public static bool UseDownloadMediaAssets { get; set; }

    public static bool UseDownloadAssetBundles { get; set; }

    /// Such a device keeps less in memory and shrinks what it loads.
    public static bool IsLowMemoryDevice { get; set; } = Machine.MemoryMegabytes < 2100;

    /// Calls go out in the gateway's form. The login's answer decides.
    public static bool UseEncryptPacket { get; set; }

    public static string PersistentDataPath => Folders.Persistent;
}
