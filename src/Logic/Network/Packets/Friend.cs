namespace Zorv.Network;

public class FriendListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Friend_List;
}

public class FriendListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Friend_List;
    public FriendIdCardDB? FriendIdCardDB { get; set; }
    public IdCardBackgroundDB[]? IdCardBackgroundDBs { get; set; }
    public FriendDB[]? FriendDBs { get; set; }
    public FriendDB[]? SentRequestFriendDBs { get; set; }
    public FriendDB[]? ReceivedRequestFriendDBs { get; set; }
}

public class FriendRemoveRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Friend_Remove;
    public long TargetAccountId { get; set; }
}

public class FriendRemoveResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Friend_Remove;
    public FriendDB[]? FriendDBs { get; set; }
    public FriendDB[]? SentRequestFriendDBs { get; set; }
    public FriendDB[]? ReceivedRequestFriendDBs { get; set; }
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

public class FriendSetIdCardResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Friend_SetIdCard;
}

public class FriendSearchRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Friend_Search;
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

public class FriendSendFriendRequestResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Friend_SendFriendRequest;
    public FriendDB[]? FriendDBs { get; set; }
    public FriendDB[]? SentRequestFriendDBs { get; set; }
    public FriendDB[]? ReceivedRequestFriendDBs { get; set; }
}

public class FriendAcceptFriendRequestRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Friend_AcceptFriendRequest;
    public long TargetAccountId { get; set; }
}

public class FriendAcceptFriendRequestResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Friend_AcceptFriendRequest;
    public FriendDB[]? FriendDBs { get; set; }
    public FriendDB[]? SentRequestFriendDBs { get; set; }
    public FriendDB[]? ReceivedRequestFriendDBs { get; set; }
}

public class FriendDeclineFriendRequestRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Friend_DeclineFriendRequest;
    public long TargetAccountId { get; set; }
}

public class FriendDeclineFriendRequestResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Friend_DeclineFriendRequest;
    public FriendDB[]? FriendDBs { get; set; }
    public FriendDB[]? SentRequestFriendDBs { get; set; }
    public FriendDB[]? ReceivedRequestFriendDBs { get; set; }
}

public class FriendCancelFriendRequestRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Friend_CancelFriendRequest;
    public long TargetAccountId { get; set; }
}

public class FriendCancelFriendRequestResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Friend_CancelFriendRequest;
    public FriendDB[]? FriendDBs { get; set; }
    public FriendDB[]? SentRequestFriendDBs { get; set; }
    public FriendDB[]? ReceivedRequestFriendDBs { get; set; }
}

public class FriendCheckRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Friend_Check;
}

public class FriendCheckResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Friend_Check;
}
