/*
 * Reports a finished raid, time attack or world raid to the server and names the lobby to return
 * to. Each class supplies two steps to SettledEndingSubScene: Send builds a task from the battle's
 * result and passes it to Request, and OpenLobby leads back. Two of them also change how an error
 * in the reply is judged or worded.
 */
namespace Zorv.Presentation;

/// <summary>
/// The task fills its own request from the battle, which must be a SingleRaidBattle or the cast
/// throws.
/// </summary>
public sealed class SingleRaidEndingSubScene(BattleSceneHandler mainScene) : SettledEndingSubScene(mainScene)
{
    protected override void Send()
    {
        var task = new RaidEndBattleNetworkTask { IsWin = IsWin };
        task.InitRequest((SingleRaidBattle)Battle);
        Request(task);
    }

    protected override void OpenLobby() => ZorvAccount.Instance.RaidObject.OpenLobby();
}

/// <summary>
/// Unlike the single raid, the request is built here, from the server's raid id and the summary,
/// and needs a MultiRaidBattle.
/// </summary>
public sealed class RaidEndingSubScene(BattleSceneHandler mainScene) : SettledEndingSubScene(mainScene)
{
    protected override void Send()
    {
        var request = new RaidEndBattleRequest { RaidServerId = ((MultiRaidBattle)Battle).RaidServerId, Summary = Battle.BattleSummary };
        Request(new RaidEndBattleNetworkTask { IsWin = IsWin, Request = request });
    }

    protected override void OpenLobby() => BattleExit.To<UIRaidLobby>();
}

public sealed class EliminateRaidEndingSubScene(BattleSceneHandler mainScene) : SettledEndingSubScene(mainScene)
{
    protected override void Send()
    {
        // The boss group comes from the account's lobby data, not from the battle, and is "" when
        // no raid is noted as being played there.
        var task = new EliminateRaidEndBattleNetworkTask
        {
            IsWin = IsWin,
            bossGroupName = ZorvAccount.Instance.EliminateRaidObject.RaidLobbyInfo?.PlayingRaidDB?.BossGroup ?? "",
        };
        task.InitRequest((SingleRaidBattle)Battle);
        Request(task);
    }

    protected override void OpenLobby() => ZorvAccount.Instance.EliminateRaidObject.OpenLobby();
}

/// <summary>
/// Without a time attack setting the room is sent as 0. Of the borrowed assists only the first goes
/// along, or null if there is none.
/// </summary>
public sealed class TimeAttackEndingSubScene(BattleSceneHandler mainScene) : SettledEndingSubScene(mainScene)
{
    protected override void Send()
    {
        Request(new TimeAttackDungeonEndBattleNetworkTask
        {
            EchelonId = (int)Battle.PlayerGroup.EchelonNumber,
            RoomId = Battle.Setting.TimeAttackSetting?.TimeAttackServerId ?? 0,
            Summary = Battle.BattleSummary,
            AssistUseInfo = Battle.Setting.ClanAssistUseInfo?.FirstOrDefault(),
        });
    }

    /// <summary>The battle outlasted its room: the result says so.</summary>
    protected override bool IsRefusal(ErrorPacket error) => error.ErrorCode != WebAPIErrorCode.TimeAttackDungeonRoomTimeOut;

    protected override void OpenLobby() => BattleExit.To<UITimeAttackLobby>();
}

/// <summary>
/// Both steps cast to WorldRaidBattle, so this ending fits no other kind of battle. Here the whole
/// list of assists is sent, not just the first.
/// </summary>
public sealed class WorldRaidEndingSubScene(BattleSceneHandler mainScene) : SettledEndingSubScene(mainScene)
{
    protected override void Send()
    {
        var battle = (WorldRaidBattle)Battle;
        var request = new WorldRaidBattleResultRequest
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
        Request(new WorldRaidBattleResultNetworkTask { Request = request });
    }

    /// <summary>
    /// Only a boss that is already dead gets its own text; other errors keep the base's.
    /// </summary>
    protected override string KeyOf(ErrorPacket error) =>
        error.ErrorCode == WebAPIErrorCode.WorldRaidBossAlreadyDead ? "POPUP_TEXT_WORLDBOSSLIST_ALREADYDEADBOSS" : base.KeyOf(error);

    /// <summary>
    /// The season is read from the battle, so the battle must still be there when the lobby opens.
    /// </summary>
    protected override void OpenLobby() => ZorvAccount.Instance.WorldRaidObject.ReturnToLobby(((WorldRaidBattle)Battle).SeasonId);
}
