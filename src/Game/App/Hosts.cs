namespace Zorv.App;

/// <summary>Answers what assets and network ask of the screens, the clock and the account.</summary>
internal static class Hosts
{
    public static void Connect()
    {
        AssetHost.ConnectionGroup = static () => FindGroup(GameConfig.Instance.FindLastServer());
        AssetHost.RefreshServerInfo = static () => ServerInfoDataRepository.Instance.DownloadServerInfoDataHttp2();
        AssetHost.DownloadLimitTime = static () => ManagementDataRepository.Instance.Data?.DownloadLimitTime ?? 0;
        AssetHost.ServerTime = static () => ClientTimeWatch.Instance.CurrentTime;
        AssetHost.AccountServerId = static () => ZorvAccount.Instance.AccountInfo.SessionKey?.AccountServerId ?? 0;
        AssetHost.OwnedCharacterIds = static () => ZorvAccount.Instance.CharacterInventory.All.Select(static student => student.UniqueId);
        AssetHost.CharacterUniqueId = static serverId => ZorvAccount.Instance.CharacterInventory.Find(serverId)?.UniqueId ?? 0;
        AssetHost.TrophyGroupCount = static () => DataManager.Get<CafeData>()?.TrophyCollectionGroupIds.Count() ?? 0;
        AssetHost.HasRaidSeason = static season => DataManager.Get<RaidData>()?.GetRaidSeasonInfo(ContentType.Raid, season) != null;
        AssetHost.ParentConquestEvent = static id => DataManager.Get<ConquestData>()?.TryGetParentEventId(id, out var parent) == true ? parent : null;
        AssetHost.ForceTouchOn = UIManager.CanInputLayer.ForceTouchOn;
        AssetHost.IsFirstInstall = static () => UIManager.Instance.Get<UIPatchDownload>()?.IsFirstInstall ?? true;
        AssetHost.ShowPopup = static (title, message, button, action) => UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.Initialize(title, message, button, action));
        AssetHost.RemoveAllScreens = static (rule, force) => [.. UIManager.Instance.RemoveAll(rule == null ? null : screen => rule(screen), force).Select(static screen => screen.Name)];
        AssetHost.Logout = static () => TaskManager.Instance.AddTask<LogoutTask>();
        AudioPlayer.Pitch = static () => TimeScaleService.AudioPitch;
        BGMPlayer.IsVideoOpen = static () => UIManager.Instance.IsOpened(nameof(UIVideoPlay));

        NetworkHost.FindConnectionGroup = FindGroup;
        NetworkHost.DownloadManagementData = static answer => ManagementDataRepository.Instance.DownloadManagementData(answer);
        NetworkHost.ClientUpTime = static () => ClientTimeWatch.Instance.ClientUpTime;
        NetworkHost.SyncServerTime = static ticks =>
        {
            // Only a login starts the clock.
            if (ClientTimeWatch.IsAlive && ClientTimeWatch.Instance.Initialized)
                ClientTimeWatch.Instance.SyncServerTimeTicksForDeserialize(ticks);
        };
        NetworkHost.DownloadProhibitedWords = ProhibitedWordDownLoadService.DownloadProhibitedWord;
        NetworkHost.FilterWords = ProhibitedWordDownLoadService.Filter;
        NetworkHost.IsLoginNow = static () => TaskManager.IsAlive && TaskManager.Instance.GetTask<LoginTask>() is { } login && !login.IsLoginFinished();
    }

    private static ServerInfoConnectionGroupData? FindGroup(string name) => ServerInfoDataRepository.Instance.GetConfig(name, Entry.Version);
}
