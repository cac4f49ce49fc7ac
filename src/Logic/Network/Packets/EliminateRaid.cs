/*
 * Binds the EliminateRaid exchanges to their Protocol values, from login and lobby through battles
 * to sweeps and rewards. Much of the payload is inherited: classes built on the AnyRaid bases add
 * just the Protocol override, so their fields are changed in the base and that change reaches
 * whatever else derives from it. Classes built directly on RequestPacket or ResponsePacket declare
 * their own fields, if they have any. Request and response of a pair return the same value.
 */
namespace Zorv.Network;

public class EliminateRaidLoginRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EliminateRaid_Login;
}

public class EliminateRaidLoginResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EliminateRaid_Login;
    public RaidSeasonType SeasonType { get; set; }
    /// <summary>
    /// Defaults to false, so a response whose builder skips this property reads as no ranking
    /// reward to receive.
    /// </summary>
    public bool CanReceiveRankingReward { get; set; }
}

public class EliminateRaidLobbyRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EliminateRaid_Lobby;
}

/// <summary>
/// Closes the generic lobby response over EliminateRaidLobbyInfoDB, which gives the shared base
/// this mode's own lobby record type.
/// </summary>
public class EliminateRaidLobbyResponse : AnyRaidLobbyResponse<EliminateRaidLobbyInfoDB>
{
    public override Protocol Protocol => Protocol.EliminateRaid_Lobby;
}

public class EliminateRaidOpponentListRequest : AnyRaidOpponentListRequest
{
    public override Protocol Protocol => Protocol.EliminateRaid_OpponentList;
}

/// <summary>
/// Built on the plain ResponsePacket although its request uses an AnyRaid base, because the list
/// here is typed to EliminateRaidUserDB.
/// </summary>
public class EliminateRaidOpponentListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EliminateRaid_OpponentList;
    public List<EliminateRaidUserDB>? OpponentUserDBs { get; set; }
}

public class EliminateRaidGetBestTeamRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EliminateRaid_GetBestTeam;
    public long SearchAccountId { get; set; }
}

public class EliminateRaidGetBestTeamResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EliminateRaid_GetBestTeam;
    /// <summary>
    /// Grouped by a string key, with a list of teams under it: {"x": [t1, t2]} is one key with two
    /// teams. Key lookup is case-sensitive unless the dictionary is built with another comparer.
    /// </summary>
    public Dictionary<string, List<RaidTeamSettingDB>>? RaidTeamSettingDBsDict { get; set; }
}

public class EliminateRaidCreateBattleRequest : AnyRaidCreateBattleRequest
{
    public override Protocol Protocol => Protocol.EliminateRaid_CreateBattle;
}

/// <summary>
/// Shares its base with the enter-battle response, so both replies have one shape and differ in
/// their Protocol value.
/// </summary>
public class EliminateRaidCreateBattleResponse : AnyRaidRoomResponse
{
    public override Protocol Protocol => Protocol.EliminateRaid_CreateBattle;
}

public class EliminateRaidEnterBattleRequest : AnyRaidEnterBattleRequest
{
    public override Protocol Protocol => Protocol.EliminateRaid_EnterBattle;
}

public class EliminateRaidEnterBattleResponse : AnyRaidRoomResponse
{
    public override Protocol Protocol => Protocol.EliminateRaid_EnterBattle;
}

public class EliminateRaidEndBattleRequest : AnyRaidEndBattleRequest
{
    public override Protocol Protocol => Protocol.EliminateRaid_EndBattle;
}

public class EliminateRaidEndBattleResponse : AnyRaidEndBattleResponse
{
    public override Protocol Protocol => Protocol.EliminateRaid_EndBattle;
}

public class EliminateRaidGiveUpRequest : AnyRaidGiveUpRequest
{
    public override Protocol Protocol => Protocol.EliminateRaid_GiveUp;
}

public class EliminateRaidGiveUpResponse : AnyRaidGiveUpResponse
{
    public override Protocol Protocol => Protocol.EliminateRaid_GiveUp;
}

public class EliminateRaidSweepRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EliminateRaid_Sweep;
    public long UniqueId { get; set; }
    /// <summary>
    /// An int, whereas the sweep count in ContentSweepRequest is a long; converting from that one
    /// needs an explicit cast.
    /// </summary>
    public int SweepCount { get; set; }
}

public class EliminateRaidSweepResponse : AnyRaidSweepResponse
{
    public override Protocol Protocol => Protocol.EliminateRaid_Sweep;
}

public class EliminateRaidSeasonRewardRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EliminateRaid_SeasonReward;
}

public class EliminateRaidSeasonRewardResponse : AnyRaidSeasonRewardResponse
{
    public override Protocol Protocol => Protocol.EliminateRaid_SeasonReward;
}

public class EliminateRaidRankingRewardRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EliminateRaid_RankingReward;
}

public class EliminateRaidRankingRewardResponse : AnyRaidRankingRewardResponse
{
    public override Protocol Protocol => Protocol.EliminateRaid_RankingReward;
}
