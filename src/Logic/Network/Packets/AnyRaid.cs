using Newtonsoft.Json;

namespace Zorv.Network;

// What the seasonal and the eliminate raid say alike. Each of them says it under a protocol of its own.

public abstract class AnyRaidLobbyResponse<TLobby> : ResponsePacket where TLobby : RaidLobbyInfoDB
{
    public RaidSeasonType SeasonType { get; set; }
    public RaidGiveUpDB? RaidGiveUpDB { get; set; }
    public TLobby? RaidLobbyInfoDB { get; set; }
    public AccountCurrencyDB? AccountCurrencyDB { get; set; }
}

public abstract class AnyRaidOpponentListRequest : RequestPacket
{
    public long? Rank { get; set; }
    public long? Score { get; set; }
    public bool IsUpper { get; set; }
    public RankingSearchType SearchType { get; set; }
}

public abstract class AnyRaidCreateBattleRequest : RequestPacket
{
    public long RaidUniqueId { get; set; }
    public bool IsPractice { get; set; }
    public ClanAssistUseInfo? AssistUseInfo { get; set; }
}

public abstract class AnyRaidEnterBattleRequest : RequestPacket
{
    public long RaidServerId { get; set; }
    public long RaidUniqueId { get; set; }
    public bool IsPractice { get; set; }
    public long EchelonId { get; set; }
    public ClanAssistUseInfo? AssistUseInfo { get; set; }
}

/// <summary>The room that was created or entered, and its boss as he stands.</summary>
public abstract class AnyRaidRoomResponse : ResponsePacket
{
    public RaidDB? RaidDB { get; set; }
    public RaidBattleDB? RaidBattleDB { get; set; }
    public AccountCurrencyDB? AccountCurrencyDB { get; set; }
    public AssistCharacterDB? AssistCharacterDB { get; set; }
}

public abstract class AnyRaidEndBattleRequest : RequestPacket
{
    public int EchelonId { get; set; }
    public long RaidServerId { get; set; }
    public bool IsPractice { get; set; }
    public BattleSummary? Summary { get; set; }
    public ClanAssistUseInfo? AssistUseInfo { get; set; }

    [JsonIgnore] public RaidBossResultCollection? RaidBossResults => Summary?.RaidSummary?.RaidBossResults;

    [JsonIgnore] public IEnumerable<RaidDamage>? RaidBossDamages => RaidBossResults?.ToRaidDamageEnumerable();

    [JsonIgnore] public int LastBossIndex => RaidBossResults?.LastIndex ?? 0;
}

public abstract class AnyRaidEndBattleResponse : ResponsePacket
{
    public long RankingPoint { get; set; }
    public long BestRankingPoint { get; set; }
    public long ClearTimePoint { get; set; }
    public long HPPercentScorePoint { get; set; }
    public long DefaultClearPoint { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public abstract class AnyRaidGiveUpRequest : RequestPacket
{
    public long RaidServerId { get; set; }
    public bool IsPractice { get; set; }
}

public abstract class AnyRaidGiveUpResponse : ResponsePacket
{
    public int Tier { get; set; }
    public RaidGiveUpDB? RaidGiveUpDB { get; set; }
}

public abstract class AnyRaidSweepResponse : ResponsePacket
{
    public long TotalSeasonPoint { get; set; }
    public List<List<ParcelInfo>>? Rewards { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public abstract class AnyRaidSeasonRewardResponse : ResponsePacket
{
    public ParcelResultDB? ParcelResultDB { get; set; }
    public List<long>? ReceiveRewardIds { get; set; }
}

public abstract class AnyRaidRankingRewardResponse : ResponsePacket
{
    public long ReceivedRankingRewardId { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}
