using Newtonsoft.Json;

namespace Zorv.Network;

/// <summary>In which order rooms were listed.</summary>
public enum RaidRoomSortOption
{
    HPHigh = 0,
    HPLow = 1,
    RemainTimeHigh = 2,
    RemainTimeLow = 3,
}

public class RaidListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Raid_List;
    public string? RaidBossGroup { get; set; }
    public Difficulty RaidDifficulty { get; set; }
    public RaidRoomSortOption RaidRoomSortOption { get; set; }
}

public class RaidListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Raid_List;
    public List<RaidDB>? CreateRaidDBs { get; set; }
    public List<RaidDB>? EnterRaidDBs { get; set; }
    public List<RaidDB>? ListRaidDBs { get; set; }
}

public class RaidCompleteListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Raid_CompleteList;
}

public class RaidCompleteListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Raid_CompleteList;
    public List<RaidDB>? RaidDBs { get; set; }
    public long StackedDamage { get; set; }
    public List<long>? ReceiveRewardId { get; set; }
    public long CurSeasonUniqueId { get; set; }
}

public class RaidDetailRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Raid_Detail;
    public long RaidServerId { get; set; }
    public long RaidUniqueId { get; set; }
}

public class RaidDetailResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Raid_Detail;
    public RaidDetailDB? RaidDetailDB { get; set; }
    public List<long>? ParticipateCharacterServerIds { get; set; }
}

public class RaidSearchRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Raid_Search;
    public string? SecretCode { get; set; }
    public List<string>? Tags { get; set; }
}

public class RaidSearchResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Raid_Search;
    public List<RaidDB>? RaidDBs { get; set; }
}

public class RaidCreateBattleRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Raid_CreateBattle;
    public long RaidUniqueId { get; set; }
    public bool IsPractice { get; set; }
    public List<int>? Tags { get; set; }
    public bool IsPublic { get; set; }
    public Difficulty Difficulty { get; set; }
    public ClanAssistUseInfo? AssistUseInfo { get; set; }
}

public class RaidCreateBattleResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Raid_CreateBattle;
    public RaidDB? RaidDB { get; set; }
    public RaidBattleDB? RaidBattleDB { get; set; }
    public AccountCurrencyDB? AccountCurrencyDB { get; set; }
    public AssistCharacterDB? AssistCharacterDB { get; set; }
}

public class RaidEnterBattleRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Raid_EnterBattle;
    public long RaidServerId { get; set; }
    public long RaidUniqueId { get; set; }
    public bool IsPractice { get; set; }
    public long EchelonId { get; set; }
    public ClanAssistUseInfo? AssistUseInfo { get; set; }
}

public class RaidEnterBattleResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Raid_EnterBattle;
    public RaidDB? RaidDB { get; set; }
    public RaidBattleDB? RaidBattleDB { get; set; }
    public AccountCurrencyDB? AccountCurrencyDB { get; set; }
    public AssistCharacterDB? AssistCharacterDB { get; set; }
}

public class RaidBattleUpdateRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Raid_BattleUpdate;
    public long RaidServerId { get; set; }
    public int RaidBossIndex { get; set; }
    public long CumulativeDamage { get; set; }
    public long CumulativeGroggyPoint { get; set; }

    /// <summary>Written under its lower-case name.</summary>
    [JsonProperty, OmitEmpty] private List<DebuffDescription>? playerDebuffs;

    [JsonIgnore] public IReadOnlyList<DebuffDescription>? Debuffs => playerDebuffs;

    public void InitList(IEnumerable<DebuffDescription> debuffs) => playerDebuffs = [.. debuffs];
}

public class RaidBattleUpdateResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Raid_BattleUpdate;
    public RaidBattleDB? RaidBattleDB { get; set; }
}

public class RaidEndBattleRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Raid_EndBattle;
    public int EchelonId { get; set; }
    public long RaidServerId { get; set; }
    public bool IsPractice { get; set; }
    public BattleSummary? Summary { get; set; }
    public ClanAssistUseInfo? AssistUseInfo { get; set; }

    [JsonIgnore] public RaidBossResultCollection? RaidBossResults => Summary?.RaidSummary?.RaidBossResults;

    [JsonIgnore] public IEnumerable<RaidDamage>? RaidBossDamages => RaidBossResults?.ToRaidDamageEnumerable();

    [JsonIgnore] public int LastBossIndex => RaidBossResults?.LastIndex ?? 0;
}

public class RaidEndBattleResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Raid_EndBattle;
    public long RankingPoint { get; set; }
    public long BestRankingPoint { get; set; }
    public long ClearTimePoint { get; set; }
    public long HPPercentScorePoint { get; set; }
    public long DefaultClearPoint { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class RaidRewardRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Raid_Reward;
    public long RaidServerId { get; set; }
    public bool IsPractice { get; set; }
}

public class RaidRewardResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Raid_Reward;
    public long RankingPoint { get; set; }
    public long BestRankingPoint { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class RaidRewardAllRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Raid_RewardAll;
}

public class RaidRewardAllResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Raid_RewardAll;
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class RaidShareRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Raid_Share;
    public long RaidServerId { get; set; }
}

public class RaidShareResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Raid_Share;
    public RaidDB? RaidDB { get; set; }
}

public class RaidSeasonRewardRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Raid_SeasonReward;
}

public class RaidSeasonRewardResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Raid_SeasonReward;
    public ParcelResultDB? ParcelResultDB { get; set; }
    public List<long>? ReceiveRewardIds { get; set; }
}

public class RaidLobbyRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Raid_Lobby;
}

public class RaidLobbyResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Raid_Lobby;
    public RaidSeasonType SeasonType { get; set; }
    public RaidGiveUpDB? RaidGiveUpDB { get; set; }
    public SingleRaidLobbyInfoDB? RaidLobbyInfoDB { get; set; }
    public AccountCurrencyDB? AccountCurrencyDB { get; set; }
}

public class RaidGiveUpRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Raid_GiveUp;
    public long RaidServerId { get; set; }
    public bool IsPractice { get; set; }
}

public class RaidGiveUpResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Raid_GiveUp;
    public int Tier { get; set; }
    public RaidGiveUpDB? RaidGiveUpDB { get; set; }
}

public class RaidOpponentListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Raid_OpponentList;
    public long? Rank { get; set; }
    public long? Score { get; set; }
    public bool IsUpper { get; set; }
    public RankingSearchType SearchType { get; set; }
}

public class RaidOpponentListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Raid_OpponentList;
    public List<SingleRaidUserDB>? OpponentUserDBs { get; set; }
}

public class RaidRankingRewardRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Raid_RankingReward;
}

public class RaidRankingRewardResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Raid_RankingReward;
    public long ReceivedRankingRewardId { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class RaidLoginRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Raid_Login;
}

public class RaidLoginResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Raid_Login;
    public RaidSeasonType SeasonType { get; set; }
    public bool CanReceiveRankingReward { get; set; }
    public long Ranking { get; set; }
    public int? Tier { get; set; }
}

public class RaidSweepRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Raid_Sweep;
    public long UniqueId { get; set; }
    public long SweepCount { get; set; }
}

public class RaidSweepResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Raid_Sweep;
    public long TotalSeasonPoint { get; set; }
    public List<List<ParcelInfo>>? Rewards { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class RaidGetBestTeamRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Raid_GetBestTeam;
    public long SearchAccountId { get; set; }
}

public class RaidGetBestTeamResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Raid_GetBestTeam;
    public List<RaidTeamSettingDB>? RaidTeamSettingDBs { get; set; }
}
