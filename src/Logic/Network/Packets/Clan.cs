/*
 * Defines the message pairs for clan membership: entering the lobby, searching, creating, joining,
 * managing members, chatting and lending assist characters. A request and its response return the
 * same Protocol member, which ties them together. Requests that act on the caller's own clan, such
 * as quit, dismiss and setting, carry no clan id, so the handler has to work out the clan from the
 * sender. Several responses declare nothing beyond Protocol, so their payload adds no clan data
 * and the caller must update or refetch its own state.
 */
namespace Zorv.Network;

public class ClanLobbyRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Clan_Lobby;
}

public class ClanLobbyResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Clan_Lobby;
    /// <summary>
    /// Chat connection settings come with the lobby, join and auto-join responses, but the login
    /// response does not declare them.
    /// </summary>
    public IrcServerConfig? IrcConfig { get; set; }
    /// <summary>
    /// Null when no clan is supplied for the account, so check it before reading clan data; the
    /// default list below is separate from it.
    /// </summary>
    public ClanDB? AccountClanDB { get; set; }
    public List<ClanDB>? DefaultExposedClanDBs { get; set; }
    /// <summary>
    /// The caller's own membership record, held apart from the full member list that follows.
    /// </summary>
    public ClanMemberDB? AccountClanMemberDB { get; set; }
    public List<ClanMemberDB>? ClanMemberDBs { get; set; }
}

public class ClanLoginRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Clan_Login;
}

public class ClanLoginResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Clan_Login;
    public ClanDB? AccountClanDB { get; set; }
    public ClanMemberDB? AccountClanMemberDB { get; set; }
    public List<AssistCharacterDB>? AssistCharacterDBs { get; set; }
}

public class ClanSearchRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Clan_Search;
    /// <summary>
    /// Both text criteria are nullable and independent of each other, so a search can supply a
    /// name, a code, both or neither.
    /// </summary>
    public string? SearchString { get; set; }
    /// <summary>
    /// Not nullable, so a search carries some join option even when the caller did not pick one;
    /// the type's default value is sent then.
    /// </summary>
    public ClanJoinOption ClanJoinOption { get; set; }
    public string? ClanUniqueCode { get; set; }
}

public class ClanSearchResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Clan_Search;
    public List<ClanDB>? ClanDBs { get; set; }
}

public class ClanCreateRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Clan_Create;
    public string? ClanNickName { get; set; }
    public ClanJoinOption ClanJoinOption { get; set; }
}

public class ClanCreateResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Clan_Create;
    public ClanDB? ClanDB { get; set; }
    public ClanMemberDB? ClanMemberDB { get; set; }
    /// <summary>
    /// Creation is the one clan response here that returns account currency, so the caller should
    /// refresh its balance from it.
    /// </summary>
    public AccountCurrencyDB? AccountCurrencyDB { get; set; }
}

public class ClanMemberRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Clan_Member;
    public long ClanDBId { get; set; }
    /// <summary>
    /// The member is addressed by account id together with the clan id, whereas kick and confer
    /// send the account id alone.
    /// </summary>
    public long MemberAccountId { get; set; }
}

public class ClanMemberResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Clan_Member;
    public ClanDB? ClanDB { get; set; }
    public ClanMemberDB? ClanMemberDB { get; set; }
    public ClanMemberDescriptionDB? ClanMemberDescriptionDB { get; set; }

    /// <summary>
    /// Computed on each read from ClanMemberDescriptionDB and never stored. A missing description
    /// gives 0, so 0 can mean either no description or no collected characters; check the
    /// description itself to tell them apart.
    /// </summary>
    public long CollectedCharactersCount => ClanMemberDescriptionDB?.CollectedCharactersCount ?? 0;
}

public class ClanApplicantRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Clan_Applicant;
    /// <summary>
    /// Starts at 0, so an unset offset asks from the beginning. No page size is declared with it,
    /// so the sender cannot choose one here.
    /// </summary>
    public long OffSet { get; set; }
}

public class ClanApplicantResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Clan_Applicant;
    /// <summary>
    /// Applicants use the same record type as full members, so the type alone does not show whether
    /// someone has been admitted.
    /// </summary>
    public List<ClanMemberDB>? ClanMemberDBs { get; set; }
}

public class ClanJoinRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Clan_Join;
    public long ClanDBId { get; set; }
}

public class ClanJoinResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Clan_Join;
    /// <summary>
    /// Nullable like the clan records below, so a caller must handle a join reply that brings no
    /// chat settings.
    /// </summary>
    public IrcServerConfig? IrcConfig { get; set; }
    public ClanDB? ClanDB { get; set; }
    public ClanMemberDB? ClanMemberDB { get; set; }
}

public class ClanQuitRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Clan_Quit;
}

public class ClanQuitResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Clan_Quit;
}

public class ClanPermitRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Clan_Permit;
    public long ApplicantAccountId { get; set; }
    /// <summary>
    /// Selects the outcome for the applicant: true accepts and false refuses. False is also the
    /// default, so a sender that forgets to set it sends a refusal.
    /// </summary>
    public bool IsPerMit { get; set; }
}

public class ClanPermitResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Clan_Permit;
    public ClanDB? ClanDB { get; set; }
    public ClanMemberDB? ClanMemberDB { get; set; }
}

public class ClanKickRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Clan_Kick;
    public long MemberAccountId { get; set; }
}

public class ClanKickResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Clan_Kick;
}

public class ClanSettingRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Clan_Setting;
    /// <summary>
    /// Name and notice can be null, which lets a sender leave either out; an empty string is a
    /// different value from null.
    /// </summary>
    public string? ChangedClanName { get; set; }
    public string? ChangedNotice { get; set; }
    /// <summary>
    /// Cannot be null, so a change of name or notice also sends a join option. Fill in the current
    /// one first, or the type's default goes out instead.
    /// </summary>
    public ClanJoinOption ClanJoinOption { get; set; }
}

public class ClanSettingResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Clan_Setting;
    public ClanDB? ClanDB { get; set; }
}

public class ClanConferRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Clan_Confer;
    public long MemberAccountId { get; set; }
    public ClanSocialGrade ConferingGrade { get; set; }
}

public class ClanConferResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Clan_Confer;
    public ClanMemberDB? ClanMemberDB { get; set; }
    /// <summary>
    /// Sent beside the target's record because conferring a grade involves two members, the target
    /// and the caller; refresh both from this reply.
    /// </summary>
    public ClanMemberDB? AccountClanMemberDB { get; set; }
    public ClanDB? ClanDB { get; set; }
    public ClanMemberDescriptionDB? ClanMemberDescriptionDB { get; set; }
}

public class ClanDismissRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Clan_Dismiss;
}

public class ClanDismissResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Clan_Dismiss;
}

public class ClanAutoJoinRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Clan_AutoJoin;
}

public class ClanAutoJoinResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Clan_AutoJoin;
    /// <summary>
    /// Has the same three properties as the join response, so both ways of joining can be handled
    /// alike.
    /// </summary>
    public IrcServerConfig? IrcConfig { get; set; }
    public ClanDB? ClanDB { get; set; }
    public ClanMemberDB? ClanMemberDB { get; set; }
}

public class ClanMemberListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Clan_MemberList;
    public long ClanDBId { get; set; }
}

public class ClanMemberListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Clan_MemberList;
    public ClanDB? ClanDB { get; set; }
    public List<ClanMemberDB>? ClanMemberDBs { get; set; }
}

public class ClanCancelApplyRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Clan_CancelApply;
}

public class ClanCancelApplyResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Clan_CancelApply;
}

public class ClanMyAssistListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Clan_MyAssistList;
}

public class ClanMyAssistListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Clan_MyAssistList;
    public List<ClanAssistSlotDB>? ClanAssistSlotDBs { get; set; }
}

public class ClanSetAssistRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Clan_SetAssist;
    public EchelonType EchelonType { get; set; }
    /// <summary>
    /// An assist position is picked by echelon type and slot number together, so the same number
    /// under another type is another slot.
    /// </summary>
    public int SlotNumber { get; set; }
    public long CharacterDBId { get; set; }
}

public class ClanSetAssistResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Clan_SetAssist;
    public ClanAssistSlotDB? ClanAssistSlotDB { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
    public ClanAssistRewardInfo? RewardInfo { get; set; }
}

public class ClanChatLogRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Clan_ChatLog;
    public string? Channel { get; set; }
    /// <summary>
    /// If never set, this is DateTime.MinValue and not null, so the request then has no real lower
    /// bound.
    /// </summary>
    public DateTime FromDate { get; set; }
}

public class ClanChatLogResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Clan_ChatLog;
    /// <summary>
    /// The log arrives as one string and not as a list of entries, so the receiver has to parse it.
    /// </summary>
    public string? ClanChatLog { get; set; }
}

public class ClanCheckRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Clan_Check;
}

public class ClanCheckResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Clan_Check;
}

public class ClanAllAssistListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Clan_AllAssistList;
    public EchelonType EchelonType { get; set; }
}

public class ClanAllAssistListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Clan_AllAssistList;
    public List<AssistCharacterDB>? AssistCharacterDBs { get; set; }
    /// <summary>
    /// Rental history is a separate list from the assist characters, so entries must be matched by
    /// their contents and not by position.
    /// </summary>
    public List<ClanAssistRentHistoryDB>? AssistCharacterRentHistoryDBs { get; set; }
    public long ClanDBId { get; set; }
}
