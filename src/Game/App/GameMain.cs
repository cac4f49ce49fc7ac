using System.Collections;

namespace Zorv.App;

/// <summary>The running game: the steps of its start, and what every part of it may ask for. The flags live for the whole run.</summary>
public sealed partial class GameMain : MonoSingleton<GameMain>
{
    public const int CollectCycleTime = 60;

    /// <summary>Of the build; the delivered configuration may name another.</summary>
    public static Language Language { get; set; }

    /// <summary>Records which assets the prologue asks for.</summary>
    public static bool WritePrologKey { get; set; }

    public static bool UseSplitDownload { get; set; }

    /// <summary>Tables come from the downloaded archives rather than from loose files.</summary>
    public static bool UseDownloadTableBundles
    {
        get => SkillDataFile.AreUnpacked;
        set => SkillDataFile.AreUnpacked = value;
    }

    public static bool UseDownloadMediaAssets { get; set; }

    public static bool UseDownloadAssetBundles { get; set; }

    public static bool UseWorkResources { get; set; } = true;

    /// <summary>Tables and services are ready: a login may begin.</summary>
    public static bool DataManagerLoaded { get; private set; }

    public static bool IsBattleLog { get; set; } = true;

    public static bool IsTacticCheatOpened { get; set; }

    public static bool SkipTutorial { get; set; }

    public static bool SkipCompulsoryTutorial { get; set; }

    /// <summary>The player is logged in, and the content is whole.</summary>
    public static bool EndPatchDownload { get; set; }

    public static bool UseSQLiteTestClear { get; set; }

    public static bool UseSQLiteForcelyCrash { get; set; }

    /// <summary>Checks every table after loading it.</summary>
    public static bool ValidateData { get; set; }

    /// <summary>Calls go out in the gateway's form. The login's answer decides.</summary>
    public static bool UseEncryptPacket { get; set; }

    public static long ClientBuild_Revision { get; set; }

    public static long ServerBuild_Current { get; set; }

    public static long ServerBuild_Minimum { get; set; }

    public static bool ServerBuild_IsDev { get; set; } = true;

    public static bool ServerBuild_UpdateRequired { get; set; }

    /// <summary>The chosen connection group.</summary>
    public static string lastServer { get; private set; } = "";

    /// <summary>Such a device keeps less in memory and shrinks what it loads.</summary>
    public static bool IsLowMemoryDevice { get; set; } = Machine.MemoryMegabytes < 2100;

    public static string PersistentDataPath => Folders.Persistent;

    public static string StreamingAssetsPath => Folders.BuiltIn;

    public static string ClientInfo => $"{ClientBuild_Revision}{(IsDebugBuild ? "D" : "R")}";

    public static string ServerInfo => $"{ServerBuild_Current}{(ServerBuild_IsDev ? "D" : "R")}/Min {ServerBuild_Minimum}";

#if DEBUG
    internal const bool IsDebugBuild = true;
#else
    internal const bool IsDebugBuild = false;
#endif

    protected override void OnCreate()
    {
        UseWorkResources = false;
        Hosts.Connect();
    }

    public IEnumerator InitApp()
    {
        // The game's data begins with the tables, which take longest, and then waits for the servers.
        var data = StartRoutine(InitGameData(false));
        yield return ResourceLoader.Instance.InitializeAddressables();
        ScreenLooks.Begin();
        KibanaLoggingConfiguration.Instance.Initialize();
        MediaService.ClearMediaResources();
        GameConfig.Instance.LoadOrDefault();
        DeviceSaveDataRepository.Instance.Initialize();
        GraphicsManager.Instance.Initialize();
        yield return data;
        InitSDK();
    }

    /// <summary>Reads the delivered configuration and finds the servers. `isInitOnlyServerData` keeps the last server.</summary>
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

    /// <summary>Gives the connection group that a fresh start uses.</summary>
    private static string ReadMainConfig(bool onlyServerAddress)
    {
        var group = "";
        try
        {
            if (ResourceService.Load<byte[]>(GameMainConfigFile.Resource) is not byte[] file)
                return group;
            var setting = GameMainConfigFile.Read(file);
            if (!onlyServerAddress)
            {
                if (bool.TryParse(setting("SkipTutorial"), out var skip))
                    SkipTutorial = skip;
                if (bool.TryParse(setting("SkipCompulsoryTutorial"), out var skipCompulsory))
                    SkipCompulsoryTutorial = skipCompulsory;
                if (Enum.TryParse<Language>(GivenLanguage ?? setting("Language"), out var language))
                    Language = language;
                group = setting("DefaultConnectionGroup") ?? "";
            }
            if (setting("ServerInfoDataUrl") is string url)
                ServerInfoDataRepository.Instance.Initialize(url);
        }
        catch (Exception error)
        {
            Log.Error("The delivered configuration", error);
        }
        return group;
    }

    /// <summary>Wins over the delivered configuration.</summary>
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

    /// <summary>
    /// After the content was brought up to date. Yields texts that tell how far it is; the title takes one step a frame.
    /// </summary>
    public IEnumerator CoInitialize(Action? endAction)
    {
        DataManagerLoaded = false;
        GameSessionManager.Instance.Initialize();
        GameSessionManager.Instance.SetServerUrl(GameConfig.Instance.FindLastServer());
        var load = TableService.HasChanged ? CoInitDataManager(false) : Array.Empty<object>().GetEnumerator();
        var isLoading = load.MoveNext();
        // Until it only waits for what its workers read. The next steps need the tables alone.
        for (; isLoading && load.Current != null; isLoading = load.MoveNext())
            yield return load.Current;
        GameSessionManager.Instance.DownloadProhibitedWord();
        if (ProhibitedWordDownLoadService.Downloading is Routine words)
            yield return words;
        TimeScaleService.Set(ConstData.CommonData.BaseTimeScale * 0.0001f);
        BGMPlayer.Instance.Initialize();
        AmbientAudioPlayer.Instance.Initialize();
        ZorvAccount.Instance.Initialize();
        TaskManager.Instance.Initialize();
        ScreenLooks.RefreshLanguage();
        for (; isLoading; isLoading = load.MoveNext())
            yield return load.Current;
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
