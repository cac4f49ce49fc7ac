/*
 * Describes the JSON document through which the operator steers the running game: notices,
 * banners, maintenance, locks, surveys and popups. Json.NET creates a ManagementData and fills its
 * properties and the entry classes by name, or by the key in JsonProperty where the two differ.
 * After that it calls PassOverGaps, which removes null entries from the arrays of the root. The
 * classes only carry values: comparing dates, versions or status is left to their users. Renaming
 * a property without a JsonProperty changes the key that is read.
 */
using System.Runtime.Serialization;
using Newtonsoft.Json;

namespace Zorv.Data;

/// <summary>
/// The numbers belong to the document's format, so an existing one must keep its meaning. Json.NET
/// also accepts a number without a name here, such as 3, so code that branches on the status needs
/// a case for the rest. A missing key leaves None.
/// </summary>
public enum ServerStatus
{
    None = 0,
    Open = 1,
    WhiteListOnly = 5,
    Error = 6,
    Maintenance = 7,
}

/// <summary>
/// Always is 0 and therefore also what an entry without this key gets.
/// </summary>
public enum PopupType
{
    Always = 0,
    OneTime = 1,
}

public enum GuidePopupType
{
    SurveyGuidePopup = 0,
    GuidePopup = 1,
}

/// <summary>
/// A banner without this key counts as Lobby, the value 0.
/// </summary>
public enum BannerDisplayType
{
    Lobby = 0,
    Gacha = 1,
}

/// <summary>The operator's live document for one group of servers. The names are its JSON keys.</summary>
public class ManagementData
{
    /// <summary>
    /// Null when the document lacks the key, so readers must expect null as well as an empty array.
    /// This goes for the other arrays too.
    /// </summary>
    public ManagementNoticeData[]? Notices { get; set; }
    public ManagementNoticeData[]? Events { get; set; }
    public ManagementNoticeData[]? Issues { get; set; }
    /// <summary>
    /// A single object, null when the document has none; it needs no clearing of gaps.
    /// </summary>
    public ManagementMaintenanceData? Maintenance { get; set; }
    public ManagementBannerData[]? Banners { get; set; }
    public ServerStatus ServerStatus { get; set; }
    public string? LatestClientVersion { get; set; }
    public ManagementGachaProbabilityDisplayData[]? GachaProbabilityDisplay { get; set; }
    public string? MarketAppleId { get; set; }
    public PopupMessageData? NotificationBeforeMaintenance { get; set; }
    public ManagementContentLockData[]? ContentLock { get; set; }
    public ManagementGachaPeriodDisplayData[]? GachaPeriodDisplay { get; set; }
    public ManagementRaidPeriodDisplayData[]? RaidPeriodDisplay { get; set; }
    public ManagementSurveyData? Survey { get; set; }
    public ManagementGuidePopupData[]? GuidePopup { get; set; }

    /// <summary>Seconds; 0 means the patcher's own limit of 600.</summary>
    public float DownloadLimitTime { get; set; }

    /// <summary>The lobby and the recruitment don't open over an empty entry, as a comma too many leaves one.</summary>
    [OnDeserialized]
    private void PassOverGaps(StreamingContext context)
    {
        (Notices, Events, Issues) = (Filled(Notices), Filled(Events), Filled(Issues));
        (Banners, GuidePopup, ContentLock) = (Filled(Banners), Filled(GuidePopup), Filled(ContentLock));
        (GachaProbabilityDisplay, GachaPeriodDisplay) = (Filled(GachaProbabilityDisplay), Filled(GachaPeriodDisplay));
        // With this one, the arrays of this class have each been through Filled. A new array
        // property needs its own call here, or its null entries reach the readers.
        RaidPeriodDisplay = Filled(RaidPeriodDisplay);
    }

    /// <summary>
    /// Null stays null, so a missing key can still be told from an empty list. OfType skips null
    /// entries: [a, null, b] becomes [a, b], and an array of nothing but null becomes an empty one.
    /// The order is kept.
    /// </summary>
    private static T[]? Filled<T>(T[]? entries) where T : class => entries == null ? null : [.. entries.OfType<T>()];
}

/// <summary>
/// Shared by Notices, Events and Issues, so a change here affects the three lists.
/// </summary>
public class ManagementNoticeData
{
    [JsonProperty("NoticeId")]
    public long Id { get; set; }
    /// <summary>
    /// A missing date stays at DateTime.MinValue. An entry without an EndDate therefore looks long
    /// over, not endless.
    /// </summary>
    public DateTime StartDate { get; set; }
    public DateTime EndDate { get; set; }
    public string? Url { get; set; }
    public string? Title { get; set; }
    /// <summary>
    /// Unsigned: a negative number in the document can't be converted and makes reading fail,
    /// unlike DisplayOrder in ManagementGuidePopupData, which is signed.
    /// </summary>
    public uint DisplayOrder { get; set; }
}

public class ManagementBannerData
{
    /// <summary>
    /// Only the key in the document has the longer name; code uses Id. The other entries with a
    /// JsonProperty on their Id work alike.
    /// </summary>
    [JsonProperty("BannerId")]
    public long Id { get; set; }
    public DateTime StartDate { get; set; }
    public DateTime EndDate { get; set; }
    public string? Url { get; set; }

    /// <summary>One picture each, below `Url`.</summary>
    [JsonProperty("FileName")]
    public string[]? FileNames { get; set; }
    /// <summary>
    /// As a plain int it is 0 when the key is missing, so a missing link and a written 0 look the
    /// same.
    /// </summary>
    public int LinkedLobbyBannerId { get; set; }
    public EventContentType BannerType { get; set; }
    public BannerDisplayType BannerDisplayType { get; set; }
}

public class ManagementMaintenanceData
{
    public DateTime StartDate { get; set; }
    public DateTime EndDate { get; set; }
    public string? Text { get; set; }
}

public class ManagementGachaProbabilityDisplayData
{
    [JsonProperty("GachaProbabilityDisplayId")]
    public int Id { get; set; }
    public string? Url { get; set; }
    public int LinkedLobbyBannerId { get; set; }
    public int GachaDisplayTag { get; set; }
}

public class ManagementContentLockData
{
    public ContentLockType ContentLockType { get; set; }
    public DateTime StartDate { get; set; }
    public DateTime EndDate { get; set; }
}

/// <summary>
/// Like ManagementMaintenanceData, but with a PopupType, as this message is shown as a popup.
/// </summary>
public class PopupMessageData
{
    public PopupType PopupType { get; set; }
    public DateTime StartDate { get; set; }
    public DateTime EndDate { get; set; }
    public string? Text { get; set; }
}

public class ManagementGachaPeriodDisplayData
{
    [JsonProperty("GachaPeriodDisplayId")]
    public int Id { get; set; }
    public string? Text { get; set; }
}

public class ManagementRaidPeriodDisplayData
{
    public int SeasonId { get; set; }
    public string? Text { get; set; }
}

/// <summary>
/// The document holds at most one survey, as an object and not as an array. Without a SurveyId in
/// the document, the id reads as 0.
/// </summary>
public class ManagementSurveyData
{
    public int SurveyId { get; set; }
    public PopupType PopupType { get; set; }
    public DateTime StartDate { get; set; }
    public DateTime EndDate { get; set; }
    public string? FileName { get; set; }
    public string? Url { get; set; }
    public string? Text { get; set; }
    public string? NotifyUrl { get; set; }
}

/// <summary>
/// Serves both kinds of popup in GuidePopupType. An entry that leaves out the kind is read as
/// SurveyGuidePopup, whose value is 0.
/// </summary>
public class ManagementGuidePopupData
{
    [JsonProperty("GuidePopupId")]
    public long Id { get; set; }
    public GuidePopupType GuidePopupType { get; set; }
    public PopupType PopupType { get; set; }
    public DateTime StartDate { get; set; }
    public DateTime EndDate { get; set; }
    public string? FileName { get; set; }
    public string? Url { get; set; }
    public string? Message { get; set; }
    public int SurveyId { get; set; }
    public string? NotifyUrl { get; set; }
    public string? GotoUrl { get; set; }
    public int DisplayOrder { get; set; }
}
