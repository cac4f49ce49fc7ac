using Newtonsoft.Json;

namespace Zorv.Network;

public class AccountCreateRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Account_Create;
    public string? DevId { get; set; }
    public long Version { get; set; }
    public long IMEI { get; set; }
    public string? AccessIP { get; set; }
    public string? MarketId { get; set; }
    public string? UserType { get; set; }
    public string? AdvertisementId { get; set; }
    public string? OSType { get; set; }
    public string? OSVersion { get; set; }
}

public class AccountCreateResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Account_Create;
}

public class AccountNicknameRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Account_Nickname;
    public string? Nickname { get; set; }
}

public class AccountNicknameResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Account_Nickname;
    public AccountDB? AccountDB { get; set; }
}

public class AccountAuthRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Account_Auth;
    public long Version { get; set; }
    public string? DevId { get; set; }
    public long IMEI { get; set; }
    public string? AccessIP { get; set; }
    public string? MarketId { get; set; }
    public string? UserType { get; set; }
    public string? AdvertisementId { get; set; }
    public string? OSType { get; set; }
    public string? OSVersion { get; set; }
    public string? DeviceUniqueId { get; set; }
    public string? DeviceModel { get; set; }
    public int DeviceSystemMemorySize { get; set; }
}

public class AccountAuthResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Account_Auth;
    public long CurrentVersion { get; set; }
    public long MinimumVersion { get; set; }
    public bool IsDevelopment { get; set; }
    public bool UpdateRequired { get; set; }
    public string? TTSCdnUri { get; set; }
    public AccountDB? AccountDB { get; set; }
    public List<AttendanceBookReward>? AttendanceBookRewards { get; set; }
    public List<AttendanceHistoryDB>? AttendanceHistoryDBs { get; set; }
    public List<OpenConditionDB>? OpenConditions { get; set; }
    public List<ProductPurchaseCountDB>? RepurchasableMonthlyProductCountDBs { get; set; }
    public List<ParcelInfo>? MonthlyProductParcel { get; set; }
    public List<ParcelInfo>? MonthlyProductMail { get; set; }
    public List<ParcelInfo>? BiweeklyProductParcel { get; set; }
    public List<ParcelInfo>? BiweeklyProductMail { get; set; }
    public List<ParcelInfo>? WeeklyProductParcel { get; set; }
    public List<ParcelInfo>? WeeklyProductMail { get; set; }
    public string? EncryptedUID { get; set; }
}

public class AccountCurrencySyncRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Account_CurrencySync;
}

public class AccountCurrencySyncResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Account_CurrencySync;
    public AccountCurrencyDB? AccountCurrencyDB { get; set; }
}

public class AccountSetRepresentCharacterAndCommentRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Account_SetRepresentCharacterAndComment;
    public int RepresentCharacterServerId { get; set; }
    public string? Comment { get; set; }
}

public class AccountSetRepresentCharacterAndCommentResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Account_SetRepresentCharacterAndComment;
    public AccountDB? AccountDB { get; set; }
    public CharacterDB? RepresentCharacterDB { get; set; }
}

public class AccountGetTutorialRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Account_GetTutorial;
}

public class AccountGetTutorialResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Account_GetTutorial;
    public List<long>? TutorialIds { get; set; }
}

public class AccountSetTutorialRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Account_SetTutorial;
    public List<long>? TutorialIds { get; set; }
}

public class AccountSetTutorialResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Account_SetTutorial;
}

public class AccountPassCheckRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Account_PassCheck;
    public string? DevId { get; set; }
    public bool OnlyAccountId { get; set; }
}

public class AccountPassCheckResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Account_PassCheck;
    public bool UseEncryptPacket { get; set; }
}

public class AccountCheckPellamRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Account_CheckPellam;
    public long UID { get; set; }
    public string? PellamToken { get; set; }
    public string? EnterTicket { get; set; }
    public bool PassCookieResult { get; set; }
    public string? Cookie { get; set; }
}

public class AccountCheckPellamResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Account_CheckPellam;
    public int ResultState { get; set; }
    public string? ResultMessag { get; set; }
    public string? Birth { get; set; }
    public bool UseEncryptPacket { get; set; }
}

public class AccountCallNameRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Account_CallName;
    public string? CallName { get; set; }
}

public class AccountCallNameResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Account_CallName;
    public AccountDB? AccountDB { get; set; }
}

public class AccountBirthDayRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Account_BirthDay;
    public DateTime BirthDay { get; set; }
}

public class AccountBirthDayResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Account_BirthDay;
    public AccountDB? AccountDB { get; set; }
}

public class AccountAuth2Request : AccountAuthRequest
{
    public override Protocol Protocol => Protocol.Account_Auth2;
}

public class AccountAuth2Response : AccountAuthResponse
{
    public override Protocol Protocol => Protocol.Account_Auth2;
}

public class AccountLinkRewardRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Account_LinkReward;
}

public class AccountLinkRewardResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Account_LinkReward;
}

public class AccountDismissRepurchasablePopupRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Account_DismissRepurchasablePopup;
    public List<long>? ProductIds { get; set; }
}

public class AccountDismissRepurchasablePopupResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Account_DismissRepurchasablePopup;
}

public class AccountInvalidateTokenRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Account_InvalidateToken;
}

public class AccountInvalidateTokenResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Account_InvalidateToken;
}

public class AccountLoginSyncRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Account_LoginSync;
    public List<Protocol>? SyncProtocols { get; set; }
}

/// <summary>The answers of the calls named in the request, in one.</summary>
public class AccountLoginSyncResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Account_LoginSync;

    /// <summary>Of no fixed class. The client reads the answers below.</summary>
    [JsonConverter(typeof(ResponseConverter))] public ResponsePacket? Responses { get; set; }

    public CafeGetInfoResponse? CafeGetInfoResponse { get; set; }
    public AccountCurrencySyncResponse? AccountCurrencySyncResponse { get; set; }
    public CharacterListResponse? CharacterListResponse { get; set; }
    public EquipmentItemListResponse? EquipmentItemListResponse { get; set; }
    public CharacterGearListResponse? CharacterGearListResponse { get; set; }
    public ItemListResponse? ItemListResponse { get; set; }
    public EchelonListResponse? EchelonListResponse { get; set; }
    public MemoryLobbyListResponse? MemoryLobbyListResponse { get; set; }
    public CampaignListResponse? CampaignListResponse { get; set; }
    public ArenaLoginResponse? ArenaLoginResponse { get; set; }
    public RaidLoginResponse? RaidLoginResponse { get; set; }
    public EliminateRaidLoginResponse? EliminateRaidLoginResponse { get; set; }
    public CraftInfoListResponse? CraftInfoListResponse { get; set; }
    public ClanLoginResponse? ClanLoginResponse { get; set; }
    public ChirrupOutLineResponse? ChirrupOutlineResponse { get; set; }
    public ScenarioListResponse? ScenarioListResponse { get; set; }
    public ShopGachaRecruitListResponse? ShopGachaRecruitListResponse { get; set; }
    public TimeAttackDungeonLoginResponse? TimeAttackDungeonLoginResponse { get; set; }
    public EventContentPermanentListResponse? EventContentPermanentListResponse { get; set; }
    public AttachmentGetResponse? AttachmentGetResponse { get; set; }
    public AttachmentEmblemListResponse? AttachmentEmblemListResponse { get; set; }
    public ContentSweepMultiSweepPresetListResponse? ContentSweepMultiSweepPresetListResponse { get; set; }
    public long FriendCount { get; set; }
    public string? FriendCode { get; set; }
}

public class AccountResetRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Account_Reset;
    public string? DevId { get; set; }
}

public class AccountResetResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Account_Reset;
}
