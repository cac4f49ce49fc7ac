using System.Collections;

namespace Zorv.App;

/// The running game: the steps of its start, and what every part of it may ask for. The flags live for the whole run.
public sealed partial class GameMain : MonoSingleton<GameMain>
{
    public const int CollectCycleTime = 60;

    /// Of the build; the delivered configuration may name another.
    public static Language Language { get; set; }

    /// Records which assets the prologue asks for.
    public static bool WritePrologKey { get; set; }

    public static bool UseSplitDownload { get; set; }

    /// Tables come from the downloaded archives rather than from loose files.
    public static bool UseDownloadTableBundles { get; set; }

    public static bool UseDownloadMediaAssets { get; set; }

    public static bool UseDownloadAssetBundles { get; set; }

    public static bool UseWorkResources { get; set; } = true;

    /// Tables and services are ready: a login may begin.
    public static bool DataManagerLoaded { get; private set; }

    public static bool IsBattleLog { get; set; } = true;

    public static bool IsTacticCheatOpened { get; set; }

    public static bool SkipTutorial { get; set; }

    public static bool SkipCompulsoryTutorial { get; set; }

    /// The player is logged in, and the content is whole.
    public static bool EndPatchDownload { get; set; }

    public static bool UseSQLiteTestClear { get; set; }

    public static bool UseSQLiteForcelyCrash { get; set; }

    /// Checks every table after loading it.
    public static bool ValidateData { get; set; }

    /// Calls go out in the gateway's form. The login's answer decides.
    public static bool UseEncryptPacket { get; set; }

    public static long ClientBuild_Revision { get; set; }

    public static long ServerBuild_Current { get; set; }

    public static long ServerBuild_Minimum { get; set; }

    public static bool ServerBuild_IsDev { get; set; } = true;

    public static bool ServerBuild_UpdateRequired { get; set; }

    /// The chosen connection group.
    public static string lastServer { get; private set; } = "";

    /// Such a device keeps less in memory and shrinks what it loads.
    public static bool IsLowMemoryDevice { get; set; } = Machine.MemoryMegabytes < 2100;

    public static string PersistentDataPath => Folders.Persistent;

    public static string StreamingAssetsPath => Folders.BuiltIn;

    public static string ClientInfo => $"{ClientBuild_Revision}{(IsDebugBuild ? "D" : "R")}";

    public static string ServerInfo => $"{ServerBuild_Current}{(ServerBuild_IsDev ? "D" : "R")}/Min {ServerBuild_Minimum}";

#if DEBUG
    private const bool IsDebugBuild = true;
#else
    private const bool IsDebugBuild = false;
#endif

    protected override void OnCreate()
    {
        UseWorkResources = false;
        Hosts.Connect();
    }

    public IEnumerator InitApp()
    {
        yield return ResourceLoader.Instance.InitializeAddressables();
        ScreenLooks.Begin();
        KibanaLoggingConfiguration.Instance.Initialize();
        MediaService.ClearMediaResources();
        GameConfig.Instance.LoadOrDefault();
        DeviceSaveDataRepository.Instance.Initialize();
        yield return InitGameData(false);
        InitSDK();
    }

    /// Reads the delivered configuration and finds the servers. `isInitOnlyServerData` keeps the last server.
    public IEnumerator InitGameData(bool isInitOnlyServerData)
    {
        UseDownloadMediaAssets = UseDownloadTableBundles = UseDownloadAssetBundles = true;
        var defaultGroup = ReadMainConfig(isInitOnlyServerData);
        if (!isInitOnlyServerData)
        {
            GameSetting.Language = Language;
            TablesAhead.Begin();
        }
        yield return ServerInfoDataRepository.Instance.DownloadServerInfoDataHttp2();
        if (!isInitOnlyServerData)
            GameConfig.Instance.SetLastServer(defaultGroup);
        lastServer = GameConfig.Instance.FindLastServer();
        ManagementDataRepository.Instance.Initialize(lastServer);
    }

    /// Gives the connection group that a fresh start uses.
    private static string ReadMainConfig(bool onlyServerAddress)
    {
        var group = "";
        try
        {
            if (ResourceService.Load<byte[]>(GameMainConfigFile.Resource) is not { } file)
                return group;
            var setting = GameMainConfigFile.Read(file);
            if (!onlyServerAddress)
            {
                if (bool.TryParse(setting("SkipTutorial"), out var skip))
                    SkipTutorial = skip;
                if (Enum.TryParse<Language>(GivenLanguage ?? setting("Language"), out var language))
                    Language = language;
                group = setting("DefaultConnectionGroup") ?? "";
            }
            if (setting("ServerInfoDataUrl") is { } url)
                ServerInfoDataRepository.Instance.Initialize(url);
        }
        catch (Exception error)
        {
            Log.Error("The delivered configuration", error);
        }
        return group;
    }

    /// Wins over the delivered configuration.
    public static string? GivenLanguage { get; set; }

    public static void InitSDK()
    {
        try
        {
            if (PlatformServiceManager.Instance.CurrentPlatformService is { State: PlatformServiceState.Default } service)
                service.Init();
        }
        catch (Exception error)
        {
            // The title tries again and tells the player.
            Log.Error("The start of the platform service", error);
        }
    }

    /// After the content was brought up to date. Yields texts that tell how far it is; whoever runs it takes one step a frame.
    public IEnumerator CoInitialize(Action? endAction)
    {
        DataManagerLoaded = false;
        GameSessionManager.Instance.Initialize();
        GameSessionManager.Instance.SetServerUrl(GameConfig.Instance.FindLastServer());
        if (TableService.HasChanged)
        {
            var load = CoInitDataManager(false);
            while (load.MoveNext())
                yield return load.Current;
        }
        GameSessionManager.Instance.DownloadProhibitedWord();
        if (ProhibitedWordDownLoadService.Downloading is { } words)
            yield return words;
        TimeScaleService.Set(ConstData.CommonData.BaseTimeScale * 0.0001f);
        BGMPlayer.Instance.Initialize();
        AmbientAudioPlayer.Instance.Initialize();
        ZorvAccount.Instance.Initialize();
        TaskManager.Instance.Initialize();
        ScreenLooks.RefreshLanguage();
        DataManagerLoaded = true;
        yield return null;
        endAction?.Invoke();
    }

    protected override void OnFocus(bool focused)
    {
        if (focused && EndPatchDownload && AssetHost.AccountServerId() != 0)
            StartRoutine(CoNetworkTimeSync());
    }

    public static IEnumerator CoNetworkTimeSync()
    {
        yield return null;
        ClientTimeWatch.Instance.RequestNetworkTimeSync();
    }

    protected override void OnQuit()
    {
        base.OnQuit();
        SaveConfig();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        SaveConfig();
    }

    private static void SaveConfig()
    {
        if (GameConfig.Instance.IsLoaded)
            GameConfig.Instance.SaveLocal();
    }
}
