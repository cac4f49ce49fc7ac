/*
 * Carries the raid calls: finding or creating a room, fighting, and collecting rewards, along with
 * season, ranking and sweep queries. A battle is opened by creating or entering, reported on
 * through battle updates, and closed by ending it or giving up. Classes built on an AnyRaid base
 * take their shared members from it and mainly supply the Protocol value here. ResponseConverter
 * uses that value to choose the answer class, so each answer needs a value of its own.
 * RaidBattleUpdateRequest is the one class with logic, as it fills a private list through a
 * method.
 */
using Newtonsoft.Json;

namespace Zorv.Network;

/// <summary>In which order rooms were listed.</summary>
public enum RaidRoomSortOption
{
    /// <summary>
    /// Being 0, this is the order a RaidListRequest asks for when the caller sets none. The numbers
    /// are fixed because Json.NET writes enums as numbers by default, so reordering must not change
    /// them.
    /// </summary>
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

/// <summary>
/// Three lists of the same type keep created, entered and listed rooms apart. The record type does
/// not show which list it came from, so keep that in mind when merging them.
/// </summary>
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

/// <summary>
/// RaidServerId and RaidUniqueId are both long and easily swapped; the other requests here that
/// name a raid by RaidServerId send it alone.
/// </summary>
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
    /// <summary>
    /// Tags are text in a search but int in RaidCreateBattleRequest, so one list cannot be passed
    /// to the other.
    /// </summary>
    public List<string>? Tags { get; set; }
}

public class RaidSearchResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Raid_Search;
    public List<RaidDB>? RaidDBs { get; set; }
}

/// <summary>
/// Adds the room's settings to the shared create request. IsPublic is false unless set, so a public
/// room has to be asked for.
/// </summary>
public class RaidCreateBattleRequest : AnyRaidCreateBattleRequest
{
    public override Protocol Protocol => Protocol.Raid_CreateBattle;
    public List<int>? Tags { get; set; }
    public bool IsPublic { get; set; }
    public Difficulty Difficulty { get; set; }
}

/// <summary>
/// Adds no members to AnyRaidRoomResponse, and neither does RaidEnterBattleResponse, so one routine
/// can handle both ways into a room through the base class.
/// </summary>
public class RaidCreateBattleResponse : AnyRaidRoomResponse
{
    public override Protocol Protocol => Protocol.Raid_CreateBattle;
}

public class RaidEnterBattleRequest : AnyRaidEnterBattleRequest
{
    public override Protocol Protocol => Protocol.Raid_EnterBattle;
}

public class RaidEnterBattleResponse : AnyRaidRoomResponse
{
    public override Protocol Protocol => Protocol.Raid_EnterBattle;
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

    /// <summary>
    /// Gives read access to the private field. JsonIgnore keeps the same list from being written a
    /// second time under the name Debuffs.
    /// </summary>
    [JsonIgnore] public IReadOnlyList<DebuffDescription>? Debuffs => playerDebuffs;

    /// <summary>
    /// Copies the items into a new list, so later changes to the caller's collection do not reach
    /// the packet. A second call replaces the first list instead of adding to it, and a null
    /// argument throws.
    /// </summary>
    public void InitList(IEnumerable<DebuffDescription> debuffs) => playerDebuffs = [.. debuffs];
}

public class RaidBattleUpdateResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Raid_BattleUpdate;
    public RaidBattleDB? RaidBattleDB { get; set; }
}

/// <summary>
/// Its members come from the shared base, so a change there also affects other requests that derive
/// from it.
/// </summary>
public class RaidEndBattleRequest : AnyRaidEndBattleRequest
{
    public override Protocol Protocol => Protocol.Raid_EndBattle;
}

public class RaidEndBattleResponse : AnyRaidEndBattleResponse
{
    public override Protocol Protocol => Protocol.Raid_EndBattle;
}

public class RaidRewardRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Raid_Reward;
    public long RaidServerId { get; set; }
    /// <summary>
    /// False unless set, so a practice run must be marked by the caller.
    /// </summary>
    public bool IsPractice { get; set; }
}

public class RaidRewardResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Raid_Reward;
    public long RankingPoint { get; set; }
    public long BestRankingPoint { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

/// <summary>
/// Names no raid, unlike RaidRewardRequest, and its answer gives one parcel result without ranking
/// points.
/// </summary>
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

public class RaidSeasonRewardResponse : AnyRaidSeasonRewardResponse
{
    public override Protocol Protocol => Protocol.Raid_SeasonReward;
}

public class RaidLobbyRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Raid_Lobby;
}

/// <summary>
/// Closes the generic base with the lobby record for single raids. ResponseConverter creates
/// answers by reflection, which needs a concrete, closed class like this one.
/// </summary>
public class RaidLobbyResponse : AnyRaidLobbyResponse<SingleRaidLobbyInfoDB>
{
    public override Protocol Protocol => Protocol.Raid_Lobby;
}

public class RaidGiveUpRequest : AnyRaidGiveUpRequest
{
    public override Protocol Protocol => Protocol.Raid_GiveUp;
}

public class RaidGiveUpResponse : AnyRaidGiveUpResponse
{
    public override Protocol Protocol => Protocol.Raid_GiveUp;
}

public class RaidOpponentListRequest : AnyRaidOpponentListRequest
{
    public override Protocol Protocol => Protocol.Raid_OpponentList;
}

/// <summary>
/// Derives from ResponsePacket directly and declares its own list, although the request uses a
/// shared base. Code written for a shared raid answer will not accept it.
/// </summary>
public class RaidOpponentListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Raid_OpponentList;
    public List<SingleRaidUserDB>? OpponentUserDBs { get; set; }
}

public class RaidRankingRewardRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Raid_RankingReward;
}

public class RaidRankingRewardResponse : AnyRaidRankingRewardResponse
{
    public override Protocol Protocol => Protocol.Raid_RankingReward;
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
    /// <summary>
    /// Null shows that no tier was given, while Ranking has no such state and reads as 0 when
    /// missing.
    /// </summary>
    public int? Tier { get; set; }
}

public class RaidSweepRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Raid_Sweep;
    public long UniqueId { get; set; }
    /// <summary>
    /// Not limited here: zero and negative counts can be sent, so the caller has to keep it in
    /// range.
    /// </summary>
    public long SweepCount { get; set; }
}

public class RaidSweepResponse : AnyRaidSweepResponse
{
    public override Protocol Protocol => Protocol.Raid_Sweep;
}

public class RaidGetBestTeamRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Raid_GetBestTeam;
    /// <summary>
    /// Takes an account id, not a raid id; the answer returns that search's team settings as a
    /// list.
    /// </summary>
    public long SearchAccountId { get; set; }
}

public class RaidGetBestTeamResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Raid_GetBestTeam;
    public List<RaidTeamSettingDB>? RaidTeamSettingDBs { get; set; }
}
