/*
 * Defines the message pairs for the friend feature: listing, removing, searching, the friend
 * request cycle and the player's own id card. The classes hold data only; a request and its
 * response are tied together by overriding Protocol with the same value, so both sides of a pair
 * must change together. Replies to list, remove, send, accept, decline and cancel inherit the
 * three list properties from FriendListsResponse, while the detailed info, id card, search and
 * check replies derive straight from ResponsePacket and carry no such lists.
 */
namespace Zorv.Network;

/// <summary>Whatever changes between friends, all lists come back.</summary>
public abstract class FriendListsResponse : ResponsePacket
{
    /// <summary>
    /// The three arrays are independent and start as null, which differs from an empty array: null
    /// means nobody assigned the list, empty means it was assigned with no entries. Code that fills
    /// a derived response has to set each one itself.
    /// </summary>
    public FriendDB[]? FriendDBs { get; set; }
    public FriendDB[]? SentRequestFriendDBs { get; set; }
    public FriendDB[]? ReceivedRequestFriendDBs { get; set; }
}

public class FriendListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Friend_List;
}

/// <summary>
/// Besides the inherited lists, this reply adds the id card and its backgrounds, which the replies
/// to later friend changes do not repeat.
/// </summary>
public class FriendListResponse : FriendListsResponse
{
    public override Protocol Protocol => Protocol.Friend_List;
    public FriendIdCardDB? FriendIdCardDB { get; set; }
    public IdCardBackgroundDB[]? IdCardBackgroundDBs { get; set; }
}

public class FriendRemoveRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Friend_Remove;
    public long TargetAccountId { get; set; }
}

public class FriendRemoveResponse : FriendListsResponse
{
    public override Protocol Protocol => Protocol.Friend_Remove;
}

public class FriendGetFriendDetailedInfoRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Friend_GetFriendDetailedInfo;
    public long FriendAccountId { get; set; }
}

public class FriendGetFriendDetailedInfoResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Friend_GetFriendDetailedInfo;
    public string? Nickname { get; set; }
    public long Level { get; set; }
    public string? ClanName { get; set; }
    public string? Comment { get; set; }
    public long FriendCount { get; set; }
    public string? FriendCode { get; set; }
    public long RepresentCharacterUniqueId { get; set; }
    public long CharacterCount { get; set; }
    /// <summary>
    /// The nullable numbers from here to RaidTier can say "no value" apart from zero: an unset
    /// ArenaRanking is null, whereas the non-nullable Level or FriendCount would read 0.
    /// </summary>
    public long? LastNormalCampaignClearStageId { get; set; }
    public long? LastHardCampaignClearStageId { get; set; }
    public long? ArenaRanking { get; set; }
    public long? RaidRanking { get; set; }
    public int? RaidTier { get; set; }
    public AssistCharacterDB[]? AssistCharacterDBs { get; set; }
}

public class FriendGetIdCardRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Friend_GetIdCard;
}

public class FriendGetIdCardResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Friend_GetIdCard;
    public FriendIdCardDB? FriendIdCardDB { get; set; }
}

/// <summary>
/// Carries the whole card rather than a set of changes. The flags and ids are not nullable, so a
/// property left unset looks like a deliberate false or 0; for example, setting only Comment also
/// sends ShowRaidRanking as false.
/// </summary>
public class FriendSetIdCardRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Friend_SetIdCard;
    public string? Comment { get; set; }
    public long RepresentCharacterUniqueId { get; set; }
    public bool SearchPermission { get; set; }
    public bool AutoAcceptFriendRequest { get; set; }
    public bool ShowAccountLevel { get; set; }
    public bool ShowFriendCode { get; set; }
    public bool ShowRaidRanking { get; set; }
    public bool ShowArenaRanking { get; set; }
    public long BackgroundId { get; set; }
}

/// <summary>
/// Has no card of its own to return; the pair that carries one back is FriendGetIdCard.
/// </summary>
public class FriendSetIdCardResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Friend_SetIdCard;
}

public class FriendSearchRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Friend_Search;
    /// <summary>
    /// Nullable, so a search can be sent without a code, leaving LevelOption as the other
    /// criterion. LevelOption cannot be absent and falls back to its enum's zero value.
    /// </summary>
    public string? FriendCode { get; set; }
    public FriendSearchLevelOption LevelOption { get; set; }
}

public class FriendSearchResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Friend_Search;
    public FriendDB[]? SearchResult { get; set; }
}

public class FriendSendFriendRequestRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Friend_SendFriendRequest;
    public long TargetAccountId { get; set; }
}

public class FriendSendFriendRequestResponse : FriendListsResponse
{
    public override Protocol Protocol => Protocol.Friend_SendFriendRequest;
}

public class FriendAcceptFriendRequestRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Friend_AcceptFriendRequest;
    public long TargetAccountId { get; set; }
}

public class FriendAcceptFriendRequestResponse : FriendListsResponse
{
    public override Protocol Protocol => Protocol.Friend_AcceptFriendRequest;
}

public class FriendDeclineFriendRequestRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Friend_DeclineFriendRequest;
    public long TargetAccountId { get; set; }
}

public class FriendDeclineFriendRequestResponse : FriendListsResponse
{
    public override Protocol Protocol => Protocol.Friend_DeclineFriendRequest;
}

public class FriendCancelFriendRequestRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Friend_CancelFriendRequest;
    public long TargetAccountId { get; set; }
}

public class FriendCancelFriendRequestResponse : FriendListsResponse
{
    public override Protocol Protocol => Protocol.Friend_CancelFriendRequest;
}

public class FriendCheckRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Friend_Check;
}

public class FriendCheckResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Friend_Check;
}
