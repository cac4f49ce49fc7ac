namespace Zorv.Network;

public class ArenaEnterLobbyRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Arena_EnterLobby;
}

public class ArenaEnterLobbyResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Arena_EnterLobby;
    public ArenaPlayerInfoDB? ArenaPlayerInfoDB { get; set; }
    public List<ArenaUserDB>? OpponentUserDBs { get; set; }
    public long MapId { get; set; }
    public DateTime AutoRefreshTime { get; set; }
}

public class ArenaLoginRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Arena_Login;
}

public class ArenaLoginResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Arena_Login;
    public ArenaPlayerInfoDB? ArenaPlayerInfoDB { get; set; }
}

public class ArenaSettingChangeRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Arena_SettingChange;
    public long MapId { get; set; }
}

public class ArenaSettingChangeResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Arena_SettingChange;
}

public class ArenaOpponentListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Arena_OpponentList;
}

public class ArenaOpponentListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Arena_OpponentList;
    public long PlayerRank { get; set; }
    public List<ArenaUserDB>? OpponentUserDBs { get; set; }
    public DateTime AutoRefreshTime { get; set; }
}

public class ArenaEnterBattleRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Arena_EnterBattle;
    public long OpponentAccountServerId { get; set; }
    public long OpponentIndex { get; set; }
}

public class ArenaEnterBattleResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Arena_EnterBattle;
    public AccountCurrencyDB? AccountCurrencyDB { get; set; }
    public ArenaBattleDB? ArenaBattleDB { get; set; }
    public ArenaPlayerInfoDB? ArenaPlayerInfoDB { get; set; }
    public ParcelResultDB? VictoryRewards { get; set; }
    public ParcelResultDB? SeasonRewards { get; set; }
    public ParcelResultDB? AllTimeRewards { get; set; }
}

public class ArenaEnterBattlePart1Request : RequestPacket
{
    public override Protocol Protocol => Protocol.Arena_EnterBattlePart1;
    public long OpponentAccountServerId { get; set; }
    public long OpponentRank { get; set; }
    public int OpponentIndex { get; set; }
}

public class ArenaEnterBattlePart1Response : ResponsePacket
{
    public override Protocol Protocol => Protocol.Arena_EnterBattlePart1;
    public ArenaBattleDB? ArenaBattleDB { get; set; }
}

public class ArenaEnterBattlePart2Request : RequestPacket
{
    public override Protocol Protocol => Protocol.Arena_EnterBattlePart2;
    public ArenaBattleDB? ArenaBattleDB { get; set; }
}

public class ArenaEnterBattlePart2Response : ResponsePacket
{
    public override Protocol Protocol => Protocol.Arena_EnterBattlePart2;
    public ArenaBattleDB? ArenaBattleDB { get; set; }
    public ArenaPlayerInfoDB? ArenaPlayerInfoDB { get; set; }
    public AccountCurrencyDB? AccountCurrencyDB { get; set; }
    public ParcelResultDB? VictoryRewards { get; set; }
    public ParcelResultDB? SeasonRewards { get; set; }
    public ParcelResultDB? AllTimeRewards { get; set; }
}

public class ArenaBattleResultRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Arena_BattleResult;
    public ArenaBattleDB? ArenaBattleDB { get; set; }
}

public class ArenaBattleResultResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Arena_BattleResult;
}

public class ArenaCumulativeTimeRewardRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Arena_CumulativeTimeReward;
}

public class ArenaCumulativeTimeRewardResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Arena_CumulativeTimeReward;
    public long TimeRewardAmount { get; set; }
    public DateTime TimeRewardLastUpdateTime { get; set; }
    public ParcelResultDB? ParcelResult { get; set; }
}

public class ArenaDailyRewardRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Arena_DailyReward;
}

public class ArenaDailyRewardResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Arena_DailyReward;
    public ParcelResultDB? ParcelResult { get; set; }
    public DateTime DailyRewardActiveTime { get; set; }
}

public class ArenaRankListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Arena_RankList;
    public int StartIndex { get; set; }
    public int Count { get; set; }
}

public class ArenaRankListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Arena_RankList;
    public List<ArenaUserDB>? TopRankedUserDBs { get; set; }
}

public class ArenaHistoryRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Arena_History;
    public DateTime SearchStartDate { get; set; }
    public int Count { get; set; }
}

public class ArenaHistoryResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Arena_History;
    public List<ArenaHistoryDB>? ArenaHistoryDBs { get; set; }
    public List<ArenaDamageReportDB>? ArenaDamageReportDB { get; set; }
}

public class ArenaCheckSeasonCloseRewardRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Arena_CheckSeasonCloseReward;
}

public class ArenaCheckSeasonCloseRewardResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Arena_CheckSeasonCloseReward;
}

public class ArenaSyncEchelonSettingTimeRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Arena_SyncEchelonSettingTime;
}

public class ArenaSyncEchelonSettingTimeResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Arena_SyncEchelonSettingTime;
    public DateTime EchelonSettingTime { get; set; }
}
