/*
 * Carries the calls of the time attack dungeon: login and lobby, then creating, entering, ending
 * or giving up a battle, and sweeping. A create response hands back a RoomDB, while the enter, end
 * and give-up requests name a room by RoomId, so a room has to be known before they can be filled
 * in. Responses that change a room return it as a RoomDB for the caller to take over. Both packets
 * of a pair share one Protocol value.
 */
namespace Zorv.Network;

public class TimeAttackDungeonLobbyRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.TimeAttackDungeon_Lobby;
}

public class TimeAttackDungeonLobbyResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.TimeAttackDungeon_Lobby;
    /// <summary>
    /// Null until assigned, so a lookup by key needs a null check first; PreviousRoomDB is a
    /// separate field and isn't reached through this dictionary.
    /// </summary>
    public Dictionary<long, TimeAttackDungeonRoomDB>? RoomDBs { get; set; }
    public TimeAttackDungeonRoomDB? PreviousRoomDB { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
    public bool AchieveSeasonBestRecord { get; set; }
    public long SeasonBestRecord { get; set; }
}

public class TimeAttackDungeonCreateBattleRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.TimeAttackDungeon_CreateBattle;
    /// <summary>
    /// Practice is chosen only here: the later requests have no such flag and refer to the battle
    /// by RoomId alone.
    /// </summary>
    public bool IsPractice { get; set; }
}

public class TimeAttackDungeonCreateBattleResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.TimeAttackDungeon_CreateBattle;
    public TimeAttackDungeonRoomDB? RoomDB { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class TimeAttackDungeonEnterBattleRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.TimeAttackDungeon_EnterBattle;
    public long RoomId { get; set; }
    public ClanAssistUseInfo? AssistUseInfo { get; set; }
}

public class TimeAttackDungeonEnterBattleResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.TimeAttackDungeon_EnterBattle;
    public AssistCharacterDB? AssistCharacterDB { get; set; }
}

public class TimeAttackDungeonEndBattleRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.TimeAttackDungeon_EndBattle;
    public int EchelonId { get; set; }
    public long RoomId { get; set; }
    public BattleSummary? Summary { get; set; }
    /// <summary>
    /// The enter request has this field too, so a borrowed character has to be stated again when
    /// the battle ends.
    /// </summary>
    public ClanAssistUseInfo? AssistUseInfo { get; set; }
}

public class TimeAttackDungeonEndBattleResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.TimeAttackDungeon_EndBattle;
    public TimeAttackDungeonRoomDB? RoomDB { get; set; }
    /// <summary>
    /// The three point values are set independently; nothing here adds up DefaultPoint and
    /// TimePoint, so whoever fills the response must keep the total in step.
    /// </summary>
    public long TotalPoint { get; set; }
    public long DefaultPoint { get; set; }
    public long TimePoint { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class TimeAttackDungeonSweepRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.TimeAttackDungeon_Sweep;
    /// <summary>
    /// A sweep names no room, only a count; the room comes back in the response.
    /// </summary>
    public long SweepCount { get; set; }
}

public class TimeAttackDungeonSweepResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.TimeAttackDungeon_Sweep;
    /// <summary>
    /// A list of lists, so reading single rewards takes two loops, and flattening it loses the
    /// grouping.
    /// </summary>
    public List<List<ParcelInfo>>? Rewards { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
    public TimeAttackDungeonRoomDB? RoomDB { get; set; }
}

public class TimeAttackDungeonGiveUpRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.TimeAttackDungeon_GiveUp;
    public long RoomId { get; set; }
}

public class TimeAttackDungeonGiveUpResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.TimeAttackDungeon_GiveUp;
    public TimeAttackDungeonRoomDB? RoomDB { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
    /// <summary>
    /// This and SeasonBestRecord appear in the lobby response as well, so a record can be refreshed
    /// from either call.
    /// </summary>
    public bool AchieveSeasonBestRecord { get; set; }
    public long SeasonBestRecord { get; set; }
}

public class TimeAttackDungeonLoginRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.TimeAttackDungeon_Login;
}

public class TimeAttackDungeonLoginResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.TimeAttackDungeon_Login;
    public TimeAttackDungeonRoomDB? PreviousRoomDB { get; set; }
}
