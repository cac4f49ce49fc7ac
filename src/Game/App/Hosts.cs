namespace Zorv.App;

/// <summary>Answers what assets and network ask of the screens, the clock and the account.</summary>
internal static class Hosts
{
    public static void Connect()
    {
        AssetHost.ConnectionGroup = static () => FindGroup(GameConfig.Instance.FindLastServer());
        ServerClock.Source = static () => ClientTimeWatch.Instance.CurrentTime;
        AssetHost.AccountServerId = static () => ZorvAccount.Instance.AccountInfo.SessionKey?.AccountServerId ?? 0;
        AssetHost.OwnedCharacterIds = static () => ZorvAccount.Instance.CharacterInventory.All.Select(static student => student.UniqueId);
        AssetHost.ParentConquestEvent = static id => DataManager.Get<ConquestData>()?.TryGetParentEventId(id, out var parent) == true
            ? parent : null;
        AssetHost.ForceTouchOn = UIManager.CanInputLayer.ForceTouchOn;
        AssetHost.RemoveAllScreens = static (rule, force) =>
            [.. UIManager.Instance.RemoveAll(rule == null ? null : screen => rule(screen), force).Select(static screen => screen.Name)];
        AssetHost.Logout = static () => TaskManager.Instance.AddTask<LogoutTask>();
        AssetHost.CallName = static () => ZorvAccount.Instance.AccountInfo.Callname;
        AssetHost.RaidSeasonId = static () => ZorvAccount.Instance.PlayingRaidObject.RaidSeasonInfo?.Id ?? 0;
        AssetHost.WorldRaidSeasonId = static () => ZorvAccount.Instance.WorldRaidObject.CurrentSeasonInfo?.SeasonId ?? 0;
        AudioPlayer.Pitch = static () => TimeScaleService.AudioPitch;
        BGMPlayer.IsVideoOpen = static () => UIManager.Instance.IsOpened(nameof(UIVideoPlay));

        NetworkHost.FindConnectionGroup = FindGroup;
        NetworkHost.DownloadManagementData = static answer => ManagementDataRepository.Instance.DownloadManagementData(answer);
        NetworkHost.ExpireCafe = ZorvAccount.Instance.CafeInfo.Expire;
        NetworkHost.RepresentCharacterId = static () => ZorvAccount.Instance.AccountInfo.RepresentCharacterUniqueId;
        NetworkHost.SyncProgressMissions = ZorvAccount.Instance.SyncProgressMissions;
        NetworkHost.SyncOpenConditions = ZorvAccount.Instance.OpenCondition.Sync;
        NetworkHost.ExpireTimeAttackDungeon = ZorvAccount.Instance.TimeAttackObject.ResetSyncTime;
        RedDotChangedMessageReceiver.HasArenaReward = static () => ZorvAccount.Instance.ArenaObject.ShowRedDot;
    }

    private static ServerInfoConnectionGroupData? FindGroup(string name) =>
        ServerInfoDataRepository.Instance.GetConfig(name, Entry.Version);
}
