using Newtonsoft.Json;

namespace Zorv.Network;

public class EliminateRaidLoginRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EliminateRaid_Login;
}

public class EliminateRaidLoginResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EliminateRaid_Login;
    public RaidSeasonType SeasonType { get; set; }
    public bool CanReceiveRankingReward { get; set; }
}

public class EliminateRaidLobbyRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EliminateRaid_Lobby;
}

public class EliminateRaidLobbyResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EliminateRaid_Lobby;
    public RaidSeasonType SeasonType { get; set; }
    public RaidGiveUpDB? RaidGiveUpDB { get; set; }
    public EliminateRaidLobbyInfoDB? RaidLobbyInfoDB { get; set; }
    public AccountCurrencyDB? AccountCurrencyDB { get; set; }
}

public class EliminateRaidOpponentListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EliminateRaid_OpponentList;
    public long? Rank { get; set; }
    public long? Score { get; set; }
    public bool IsUpper { get; set; }
    public RankingSearchType SearchType { get; set; }
}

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
    public Dictionary<string, List<RaidTeamSettingDB>>? RaidTeamSettingDBsDict { get; set; }
}

public class EliminateRaidCreateBattleRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EliminateRaid_CreateBattle;
    public long RaidUniqueId { get; set; }
    public bool IsPractice { get; set; }
    public ClanAssistUseInfo? AssistUseInfo { get; set; }
}

public class EliminateRaidCreateBattleResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EliminateRaid_CreateBattle;
    public RaidDB? RaidDB { get; set; }
    public RaidBattleDB? RaidBattleDB { get; set; }
    public AccountCurrencyDB? AccountCurrencyDB { get; set; }
    public AssistCharacterDB? AssistCharacterDB { get; set; }
}

public class EliminateRaidEnterBattleRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EliminateRaid_EnterBattle;
    public long RaidServerId { get; set; }
    public long RaidUniqueId { get; set; }
    public bool IsPractice { get; set; }
    public long EchelonId { get; set; }
    public ClanAssistUseInfo? AssistUseInfo { get; set; }
}

public class EliminateRaidEnterBattleResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EliminateRaid_EnterBattle;
    public RaidDB? RaidDB { get; set; }
    public RaidBattleDB? RaidBattleDB { get; set; }
    public AccountCurrencyDB? AccountCurrencyDB { get; set; }
    public AssistCharacterDB? AssistCharacterDB { get; set; }
}

public class EliminateRaidEndBattleRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EliminateRaid_EndBattle;
    public int EchelonId { get; set; }
    public long RaidServerId { get; set; }
    public bool IsPractice { get; set; }
    public BattleSummary? Summary { get; set; }
    public ClanAssistUseInfo? AssistUseInfo { get; set; }

    [JsonIgnore] public RaidBossResultCollection? RaidBossResults => Summary?.RaidSummary?.RaidBossResults;

    [JsonIgnore] public IEnumerable<RaidDamage>? RaidBossDamages => RaidBossResults?.ToRaidDamageEnumerable();

    [JsonIgnore] public int LastBossIndex => RaidBossResults?.LastIndex ?? 0;
}

public class EliminateRaidEndBattleResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EliminateRaid_EndBattle;
    public long RankingPoint { get; set; }
    public long BestRankingPoint { get; set; }
    public long ClearTimePoint { get; set; }
    public long HPPercentScorePoint { get; set; }
    public long DefaultClearPoint { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class EliminateRaidGiveUpRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EliminateRaid_GiveUp;
    public long RaidServerId { get; set; }
    public bool IsPractice { get; set; }
}

public class EliminateRaidGiveUpResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EliminateRaid_GiveUp;
    public int Tier { get; set; }
    public RaidGiveUpDB? RaidGiveUpDB { get; set; }
}

public class EliminateRaidSweepRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EliminateRaid_Sweep;
    public long UniqueId { get; set; }
    public int SweepCount { get; set; }
}

public class EliminateRaidSweepResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EliminateRaid_Sweep;
    public long TotalSeasonPoint { get; set; }
    public List<List<ParcelInfo>>? Rewards { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class EliminateRaidSeasonRewardRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EliminateRaid_SeasonReward;
}

public class EliminateRaidSeasonRewardResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EliminateRaid_SeasonReward;
    public ParcelResultDB? ParcelResultDB { get; set; }
    public List<long>? ReceiveRewardIds { get; set; }
}

public class EliminateRaidRankingRewardRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.EliminateRaid_RankingReward;
}

public class EliminateRaidRankingRewardResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.EliminateRaid_RankingReward;
    public long ReceivedRankingRewardId { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}
