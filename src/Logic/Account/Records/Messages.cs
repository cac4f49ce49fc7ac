/*
 * Plain records for mail, attendance, on-screen toasts, chirrup messages and the conditions under
 * which content opens. They mostly carry values; `AttendanceHistoryDB` also works out views of its
 * one dictionary, and `OpenConditionDB` can be filled from an excel row. The attendance views are
 * computed anew on each read and kept out of the JSON, so `AttendedDay` is the only state to
 * maintain.
 */
using Newtonsoft.Json;

namespace Zorv.Accounts;

public class MailDB
{
    public long ServerId { get; set; }
    public long AccountServerId { get; set; }
    public MailType Type { get; set; }
    public long UniqueId { get; set; }
    public string? Sender { get; set; }
    public string? Comment { get; set; }
    public DateTime SendDate { get; set; }
    public DateTime? ReceiptDate { get; set; }
    public DateTime? ExpireDate { get; set; }
    [OmitEmpty] public List<ParcelInfo>? ParcelInfos { get; set; }
    public List<ParcelInfo>? RemainParcelInfos { get; set; }
}

public class AttendanceHistoryDB
{
    public long ServerId { get; set; }
    public long AccountServerId { get; set; }
    public long AttendanceBookUniqueId { get; set; }
    /// <summary>
    /// Maps the number of a day to the date on which it was attended. The computed members below
    /// read it directly, so it must not be set to null.
    /// </summary>
    public Dictionary<long, DateTime> AttendedDay { get; set; } = [];
    public bool Expired { get; set; }

    /// <summary>
    /// `Max` throws on an empty sequence of dates, hence the check. With no attendance this is the
    /// default date, and `LastAttendedDay` then finds no pair and gives 0.
    /// </summary>
    [JsonIgnore] public DateTime LastAttendedDate => AttendedDay.Count == 0 ? default : AttendedDay.Values.Max();

    /// <summary>Of several days with the same latest date, the one added first.</summary>
    [JsonIgnore] public long LastAttendedDay => AttendedDay.FirstOrDefault(pair => pair.Value == LastAttendedDate).Key;

    /// <summary>The first ten days.</summary>
    [JsonIgnore]
    public Dictionary<long, DateTime?> AttendedDayNullable =>
        Enumerable.Range(1, 10).ToDictionary(day => (long)day, day => AttendedDay.TryGetValue(day, out var date) ? date : (DateTime?)null);
}

public class ToastDB
{
    public long UniqueId { get; set; }
    public string? Text { get; set; }
    public string? ToastId { get; set; }
    public DateTime BeginDate { get; set; }
    public DateTime EndDate { get; set; }
    public int LifeTime { get; set; }
    public int Delay { get; set; }
}

public class ChirrupOutLineDB
{
    public long CharacterDBId { get; set; }
    public long CharacterId { get; set; }
    public long LatestMessageGroupId { get; set; }
    public long? ChosenMessageId { get; set; }
    public DateTime LastUpdateDate { get; set; }
}

public class ChirrupChoiceDB
{
    public long CharacterDBId { get; set; }
    public long MessageGroupId { get; set; }
    public long ChosenMessageId { get; set; }
    public DateTime ChosenDate { get; set; }
}

public class OpenConditionDB
{
    public OpenConditionContent ContentType { get; set; }
    public bool HideWhenLocked { get; set; }
    public long AccountLevel { get; set; }
    public long ScenarioModeId { get; set; }
    public long CampaignStageUniqueId { get; set; }
    public MultipleConditionCheckType MultipleConditionCheckType { get; set; }
    public WeekDay OpenDayOfWeek { get; set; }
    public long OpenHour { get; set; }
    public WeekDay CloseDayOfWeek { get; set; }
    public long CloseHour { get; set; }
    public long CafeRank { get; set; }

    /// <summary>
    /// With this constructor present, Newtonsoft.Json creates an empty instance and sets the
    /// properties instead of calling the constructor that takes a row.
    /// </summary>
    public OpenConditionDB()
    {
    }

    /// <summary>
    /// Copies the row value by value, so later changes to this record don't reach the row. The row
    /// must not be null.
    /// </summary>
    public OpenConditionDB(OpenConditionExcel excel)
    {
        ContentType = excel.OpenConditionContentType;
        HideWhenLocked = excel.HideWhenLocked;
        AccountLevel = excel.AccountLevel;
        ScenarioModeId = excel.ScenarioModeId;
        // The names differ here: the row's `CampaignStageId` becomes `CampaignStageUniqueId`.
        CampaignStageUniqueId = excel.CampaignStageId;
        CafeRank = excel.CafeRank;
        MultipleConditionCheckType = excel.MultipleConditionCheckType;
        OpenDayOfWeek = excel.OpenDayOfWeek;
        OpenHour = excel.OpenHour;
        CloseDayOfWeek = excel.CloseDayOfWeek;
        CloseHour = excel.CloseHour;
    }
}
