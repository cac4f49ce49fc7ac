namespace Zorv.Presentation;

public sealed class SingleRaidEndingSubScene(BattleSceneHandler mainScene) : SettledEndingSubScene(mainScene)
{
    protected override void Send()
    {
        var (task, battle) = (NetworkTaskManager.CreateTask<RaidEndBattleNetworkTask>(), (SingleRaidBattle)Battle);
        task.IsWin = IsWin;
        task.Request = new RaidEndBattleRequest
        {
            RaidServerId = battle.RaidServerId,
            EchelonId = (int)battle.PlayerGroup.EchelonNumber,
            Summary = battle.BattleSummary,
            IsPractice = battle.IsPractice,
            AssistUseInfo = battle.Setting.ClanAssistUseInfo?.FirstOrDefault(),
        };
        Request(task);
    }

    protected override void OpenLobby() => ZorvAccount.Instance.RaidObject.OpenLobby();
}

public sealed class RaidEndingSubScene(BattleSceneHandler mainScene) : SettledEndingSubScene(mainScene)
{
    protected override void Send()
    {
        var task = NetworkTaskManager.CreateTask<RaidEndBattleNetworkTask>();
        task.IsWin = IsWin;
        task.Request = new RaidEndBattleRequest { RaidServerId = ((MultiRaidBattle)Battle).RaidServerId, Summary = Battle.BattleSummary };
        Request(task);
    }

    protected override void OpenLobby() => BattleExit.To<UIRaidLobby>();
}

public sealed class EliminateRaidEndingSubScene(BattleSceneHandler mainScene) : SettledEndingSubScene(mainScene)
{
    protected override void Send()
    {
        var task = NetworkTaskManager.CreateTask<EliminateRaidEndBattleNetworkTask>();
        task.IsWin = IsWin;
        task.InitRequest((SingleRaidBattle)Battle);
        task.bossGroupName = ZorvAccount.Instance.EliminateRaidObject.RaidLobbyInfo?.PlayingRaidDB?.BossGroup ?? "";
        Request(task);
    }

    protected override void OpenLobby() => ZorvAccount.Instance.EliminateRaidObject.OpenLobby();
}

public sealed class TimeAttackEndingSubScene(BattleSceneHandler mainScene) : SettledEndingSubScene(mainScene)
{
    protected override void Send()
    {
        var task = NetworkTaskManager.CreateTask<TimeAttackDungeonEndBattleNetworkTask>();
        task.EchelonId = (int)Battle.PlayerGroup.EchelonNumber;
        task.RoomId = Battle.Setting.TimeAttackSetting?.TimeAttackServerId ?? 0;
        task.Summary = Battle.BattleSummary;
        task.AssistUseInfo = Battle.Setting.ClanAssistUseInfo?.FirstOrDefault();
        Request(task);
    }

    /// <summary>The battle outlasted its room: the result says so.</summary>
    protected override bool IsRefusal(ErrorPacket error) => error.ErrorCode != WebAPIErrorCode.TimeAttackDungeonRoomTimeOut;

    protected override void OpenLobby() => BattleExit.To<UITimeAttackLobby>();
}

public sealed class WorldRaidEndingSubScene(BattleSceneHandler mainScene) : SettledEndingSubScene(mainScene)
{
    protected override void Send()
    {
        var (task, battle) = (NetworkTaskManager.CreateTask<WorldRaidBattleResultNetworkTask>(), (WorldRaidBattle)Battle);
        task.Request = new WorldRaidBattleResultRequest
        {
            SeasonId = battle.SeasonId,
            GroupId = battle.GroupId,
            UniqueId = battle.StageId,
            EchelonId = battle.PlayerGroup.EchelonNumber,
            IsPractice = battle.IsPractice,
            IsTicket = battle.IsTicket,
            Summary = battle.BattleSummary,
            AssistUseInfos = battle.Setting.ClanAssistUseInfo,
        };
        Request(task);
    }

    protected override string KeyOf(ErrorPacket error) =>
        error.ErrorCode == WebAPIErrorCode.WorldRaidBossAlreadyDead ? "POPUP_TEXT_WORLDBOSSLIST_ALREADYDEADBOSS" : base.KeyOf(error);

    protected override void OpenLobby() => BattleExit.To<UIWorldRaidLobby>();
}
