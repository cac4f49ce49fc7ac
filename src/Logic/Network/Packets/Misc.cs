/*
 * Defines the requests and answers of many small game services, from academy and attendance to
 * queue tickets and speech files. Each class overrides Protocol with a fixed value, and a request
 * has the same value as its answer. ResponseConverter creates an instance of each concrete answer
 * class to read that value, then uses it to choose the class for incoming JSON. An answer
 * therefore needs a public parameterless constructor and a Protocol that works before any data is
 * set. Nearly everything else is plain data with no checks of its own.
 */
using Newtonsoft.Json;

namespace Zorv.Network;

public class AcademyGetInfoRequest : RequestPacket
{
    /// <summary>
    /// There is no setter, so reading JSON cannot change the value; it depends on the class alone
    /// and is already right on a new instance.
    /// </summary>
    public override Protocol Protocol => Protocol.Academy_GetInfo;
}

/// <summary>
/// Either member stays null when the JSON leaves it out, so check each one before use.
/// </summary>
public class AcademyGetInfoResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Academy_GetInfo;
    public AcademyDB? AcademyDB { get; set; }
    public List<AcademyLocationDB>? AcademyLocationDBs { get; set; }
}

public class AcademyAttendScheduleRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Academy_AttendSchedule;
    public long ZoneId { get; set; }
}

/// <summary>
/// The request names only a zone; the outcome comes back here as a parcel result, an academy record
/// and a separate reward list.
/// </summary>
public class AcademyAttendScheduleResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Academy_AttendSchedule;
    public ParcelResultDB? ParcelResultDB { get; set; }
    public AcademyDB? AcademyDB { get; set; }
    /// <summary>
    /// Held in a different type from ParcelResultDB, so code that handles only the parcel result
    /// does not see these entries.
    /// </summary>
    public List<ParcelInfo>? ExtraRewards { get; set; }
}

/// <summary>
/// A claim can be named in two ways: through the map, or through the single book id and Day.
/// Nothing here keeps the two in step, so the caller must fill them consistently.
/// </summary>
public class AttendanceRewardRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Attendance_Reward;
    /// <summary>
    /// The key is the book and the value is the day: {7: 3, 9: 1} means day 3 of book 7 and day 1
    /// of book 9. One book can appear only once, so two of its days do not fit in one map.
    /// </summary>
    public Dictionary<long, long>? DayByBookUniqueId { get; set; }
    public long AttendanceBookUniqueId { get; set; }
    public long Day { get; set; }
}

public class AttendanceRewardResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Attendance_Reward;
    public List<AttendanceBookReward>? AttendanceBookRewards { get; set; }
    public List<AttendanceHistoryDB>? AttendanceHistoryDBs { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class AuditGachaStatisticsRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Audit_GachaStatistics;
    public long MerchandiseUniqueId { get; set; }
    public long ShopUniqueId { get; set; }
    public long Count { get; set; }
}

public class AuditGachaStatisticsResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Audit_GachaStatistics;
    /// <summary>
    /// Json.NET writes the long keys as JSON strings and parses them back on reading, so a key that
    /// is not a number makes the read fail.
    /// </summary>
    public Dictionary<long, long>? GachaResult { get; set; }
}

public class ClearDeckListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.ClearDeck_List;
    public long StageId { get; set; }
}

public class ClearDeckListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.ClearDeck_List;
    public List<ClearDeckDB>? ClearDeckDBs { get; set; }
}

public class CommonCheatRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Common_Cheat;
    public string? Cheat { get; set; }
    public List<CheatCharacterCustomPreset>? CharacterCustomPreset { get; set; }
}

/// <summary>
/// Gathers many kinds of records, each nullable, so a reader can apply those that arrived and leave
/// the rest alone.
/// </summary>
public class CommonCheatResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Common_Cheat;
    public AccountDB? Account { get; set; }
    public AccountCurrencyDB? AccountCurrency { get; set; }
    public List<CharacterDB>? CharacterDBs { get; set; }
    public List<EquipmentDB>? EquipmentDBs { get; set; }
    public List<WeaponDB>? WeaponDBs { get; set; }
    public List<GearDB>? GearDBs { get; set; }
    public List<ItemDB>? ItemDBs { get; set; }
    public List<ScenarioHistoryDB>? ScenarioHistoryDBs { get; set; }
    public List<ScenarioGroupHistoryDB>? ScenarioGroupHistoryDBs { get; set; }
    /// <summary>
    /// Not nullable, so an answer without it holds the enum's zero value and cannot be told from
    /// one that sent zero.
    /// </summary>
    public CheatFlags CheatFlags { get; set; }
}

/// <summary>
/// Shares Common_Cheat with CommonCheatResponse and GetArenaTeamCheatResponse. ResponseConverter
/// keeps one class for each value, so it builds the same one of the three for every such answer;
/// code that wants this shape for certain must name the class when it deserializes.
/// </summary>
public class GachaSimulateCheatResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Common_Cheat;
    public Dictionary<long, int>? CharacterIdAndCount { get; set; }
    public long SimulationCount { get; set; }
    public long GoodsUniqueId { get; set; }
    public string? GoodsDevName { get; set; }
}

public class GetArenaTeamCheatResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Common_Cheat;
    public ArenaUserDB? Opponent { get; set; }
}

public class ContentLogUIOpenStatisticsRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.ContentLog_UIOpenStatistics;
    /// <summary>
    /// Counts are grouped by prefab: three openings of one prefab make a single entry with the
    /// value 3, not three entries.
    /// </summary>
    public Dictionary<string, int>? OpenCountPerPrefab { get; set; }
}

/// <summary>
/// Adds no data, but the class is still needed: ResponseConverter returns null for a protocol value
/// that has no class.
/// </summary>
public class ContentLogUIOpenStatisticsResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.ContentLog_UIOpenStatistics;
}

public class ContentSaveGetRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.ContentSave_Get;
}

/// <summary>
/// HasValidData is a value of its own and is not derived from ContentSaveDB, so the flag can be
/// true while the record is null. Check both.
/// </summary>
public class ContentSaveGetResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.ContentSave_Get;
    public bool HasValidData { get; set; }
    /// <summary>
    /// In Json.NET a converter named on a property wins over one on the type or in the serializer,
    /// so this value goes through ContentSaveConverter whatever the serializer's settings are.
    /// </summary>
    [JsonConverter(typeof(ContentSaveConverter))] public ContentSaveDB? ContentSaveDB { get; set; }
    public EventContentChangeDB? EventContentChangeDB { get; set; }
}

public class ContentSaveDiscardRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.ContentSave_Discard;
    public ContentType ContentType { get; set; }
    public long StageUniqueId { get; set; }
}

public class ContentSaveDiscardResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.ContentSave_Discard;
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class CumulativeTimeRewardListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.CumulativeTimeReward_List;
}

public class CumulativeTimeRewardListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.CumulativeTimeReward_List;
    public CumulativeTimeRewardInfo? RewardInfo { get; set; }
    public List<CumulativeTimeRewardDB>? RewardHistoryDBs { get; set; }
}

/// <summary>
/// The class says Receipt but its protocol member ends in Reward, so search by the protocol value
/// when tracing this exchange.
/// </summary>
public class CumulativeTimeRewardReceiptRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.CumulativeTimeReward_Reward;
    public long UniqueId { get; set; }
    /// <summary>
    /// A list, so one request can name several conditions under the same UniqueId.
    /// </summary>
    public List<long>? TimeConditions { get; set; }
}

/// <summary>
/// Repeats the two members of the list answer and adds the parcel result, so the same code can
/// refresh the reward state after either call.
/// </summary>
public class CumulativeTimeRewardReceiptResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.CumulativeTimeReward_Reward;
    public CumulativeTimeRewardInfo? RewardInfo { get; set; }
    public List<CumulativeTimeRewardDB>? RewardHistoryDBs { get; set; }
    public ParcelResultDB? ParcelResultDB { get; set; }
}

public class NetworkTimeSyncRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.NetworkTime_Sync;
}

/// <summary>
/// Both ticks are plain long values, so the compiler will not notice if they are swapped or
/// combined with a time in another unit.
/// </summary>
public class NetworkTimeSyncResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.NetworkTime_Sync;
    public long ReceiveTick { get; set; }
    public long EchoSendTick { get; set; }
}

public class NotificationLobbyCheckRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Notification_LobbyCheck;
}

public class NotificationLobbyCheckResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Notification_LobbyCheck;
    /// <summary>
    /// Reads as 0 when the field is missing, which looks the same as having no unread mail.
    /// </summary>
    public long UnreadMailCount { get; set; }
    public List<EventRewardIncreaseDB>? EventRewardIncreaseDBs { get; set; }
}

public class NotificationEventContentReddotRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Notification_EventContentReddotCheck;
}

/// <summary>
/// One long key leads to a list of entries in both maps. A map may be null and a key may be absent,
/// so test for both before indexing.
/// </summary>
public class NotificationEventContentReddotResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Notification_EventContentReddotCheck;
    public Dictionary<long, List<NotificationEventReddot>>? Reddots { get; set; }
    public Dictionary<long, List<EventContentCollectionDB>>? EventContentUnlockCGDBs { get; set; }
}

public class ProofTokenRequestQuestionRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.ProofToken_RequestQuestion;
}

public class ProofTokenRequestQuestionResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.ProofToken_RequestQuestion;
    public long Hint { get; set; }
    public string? Question { get; set; }
}

/// <summary>
/// Sends the answer alone, without the question it belongs to, so ProofTokenRequestQuestionRequest
/// has to come first to obtain the Question and Hint.
/// </summary>
public class ProofTokenSubmitRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.ProofToken_Submit;
    public long Answer { get; set; }
}

public class ProofTokenSubmitResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.ProofToken_Submit;
}

/// <summary>
/// WaitingTicket exists here and in the answer, so a ticket received from one call can be handed
/// back in a later one.
/// </summary>
public class QueuingGetTicketRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Queuing_GetTicket;
    public long PellamUID { get; set; }
    public string? PellamToken { get; set; }
    public bool MakeStandby { get; set; }
    public bool PassCheck { get; set; }
    public bool PassCheckPellam { get; set; }
    public string WaitingTicket { get; set; } = "";
    /// <summary>
    /// Goes out as it stands unless the caller sets it, so set it before sending.
    /// </summary>
    public string ClientVersion { get; set; } = "0.0.0";
}

public class QueuingGetTicketResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Queuing_GetTicket;
    public string WaitingTicket { get; set; } = "";
    public string EnterTicket { get; set; } = "";
    public long TicketSequence { get; set; }
    public long AllowedSequence { get; set; }
    public double RequiredSecondsPerUser { get; set; }
    public string Birth { get; set; } = "";
    public string ServerSeed { get; set; } = "";

    /// <summary>
    /// Sets three strings to null, not to the values a new instance starts with, although their
    /// types are not nullable; code that reads them after a reset must allow for null. ServerSeed
    /// is not touched and keeps its value.
    /// </summary>
    public void Reset()
    {
        WaitingTicket = null!;
        EnterTicket = null!;
        Birth = null!;
        TicketSequence = 0;
        AllowedSequence = 0;
        RequiredSecondsPerUser = 0;
    }
}

public class RecipeCraftRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Recipe_Craft;
    public long RecipeCraftUniqueId { get; set; }
    public long RecipeIngredientUniqueId { get; set; }
}

/// <summary>
/// Used-up equipment and used-up items are reported separately but in the same type, so mixing up
/// the two members still compiles.
/// </summary>
public class RecipeCraftResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Recipe_Craft;
    public ParcelResultDB? ParcelResultDB { get; set; }
    public ConsumeResultDB? EquipmentConsumeResultDB { get; set; }
    public ConsumeResultDB? ItemConsumeResultDB { get; set; }
}

public class ResetableContentGetRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.ResetableContent_Get;
}

public class ResetableContentGetResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.ResetableContent_Get;
    /// <summary>
    /// Unless an attribute or resolver says otherwise, the property name is also the JSON name.
    /// Changing the spelling would leave this null without any error.
    /// </summary>
    public List<ResetableContentValueDB>? ResetableContentValueDBs { get; set; }
}

public class SessionInfoRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Session_Info;
}

public class SessionInfoResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Session_Info;
    public SessionDB? SessionDB { get; set; }
}

public class SkipHistoryListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.SkipHistory_List;
}

public class SkipHistoryListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.SkipHistory_List;
    public SkipHistoryDB? SkipHistoryDB { get; set; }
}

/// <summary>
/// Sends a SkipHistoryDB and gets one back. The answer's record is a new object, so the caller must
/// adopt it if it wants the returned state.
/// </summary>
public class SkipHistorySaveRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.SkipHistory_Save;
    public SkipHistoryDB? SkipHistoryDB { get; set; }
}

public class SkipHistorySaveResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.SkipHistory_Save;
    public SkipHistoryDB? SkipHistoryDB { get; set; }
}

public class SystemVersionRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.System_Version;
}

/// <summary>
/// Versions are numbers here and compare directly, unlike the text ClientVersion of the queue
/// request.
/// </summary>
public class SystemVersionResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.System_Version;
    public long CurrentVersion { get; set; }
    public long MinimumVersion { get; set; }
    public bool IsDevelopment { get; set; }
}

public class ToastListRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.Toast_List;
}

public class ToastListResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.Toast_List;
    /// <summary>
    /// Starts as an empty list where the other lists here start as null, so a loop works even if
    /// the JSON omits it. An explicit JSON null can still replace it.
    /// </summary>
    public List<ToastDB> ToastDBs { get; set; } = [];
}

public class TTSGetFileRequest : RequestPacket
{
    public override Protocol Protocol => Protocol.TTS_GetFile;
}

/// <summary>
/// Check IsFileReady before using the address, which may be null.
/// </summary>
public class TTSGetFileResponse : ResponsePacket
{
    public override Protocol Protocol => Protocol.TTS_GetFile;
    public bool IsFileReady { get; set; }
    public string? TTSFileS3Uri { get; set; }
}
