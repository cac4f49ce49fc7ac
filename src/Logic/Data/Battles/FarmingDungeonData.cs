/*
 * Indexes the places from which farming dungeons are entered, by week dungeon type, by school
 * dungeon type and by content type. LoadDataFromTables wraps each table row in a
 * FarmingDungeonLocationManageExcelData, which works out the opening period once, and keeps just
 * the rows whose content type and dungeon type fit together. The lookups and ValidateExcel see
 * only those kept rows. MultiSweepParameter stands apart from this: it carries the values of a
 * sweep request and is not used by the loading.
 */
namespace Zorv.Data;

/// <summary>Where a farming dungeon's button stands, and when it is open.</summary>
public class FarmingDungeonLocationManageExcelData
{
    private readonly FarmingDungeonLocationManageExcel row;

    /// <summary>A blank date on either side means: always open.</summary>
    public FarmingDungeonLocationManageExcelData(FarmingDungeonLocationManageExcel row)
    {
        this.row = row;
        var always = string.IsNullOrWhiteSpace(row.OpenStartDateTime) || string.IsNullOrWhiteSpace(row.OpenEndDateTime);
        // A date that is filled in but can't be parsed leaves just its own side unbounded; the
        // other side still counts.
        OpenDate = !always && TimeService.TryParse(row.OpenStartDateTime, out var open) ? open : DateTime.MinValue;
        EndDate = !always && TimeService.TryParse(row.OpenEndDateTime, out var end) ? end : DateTime.MaxValue;
    }

    public long FarmingDungeonLocationId => row.FarmingDungeonLocationId;
    public ContentType ContentType => row.ContentType;
    public WeekDungeonType WeekDungeonType => row.WeekDungeonType;
    public SchoolDungeonType SchoolDungeonType => row.SchoolDungeonType;
    public long Order => row.Order;
    public string LocationButtonImagePath => row.LocationButtonImagePath;
    public uint LocalizeCodeTitle => row.LocalizeCodeTitle;
    public uint LocalizeCodeInfo => row.LocalizeCodeInfo;
    public DateTime OpenDate { get; }
    public DateTime EndDate { get; }

    /// <summary>
    /// The three tests exclude one another but don't cover all cases: a row with both types set is
    /// neither week, school nor invalid.
    /// </summary>
    public bool IsWeekDungeonData => WeekDungeonType != WeekDungeonType.None && SchoolDungeonType == SchoolDungeonType.None;
    public bool IsSchoolDungeonData => WeekDungeonType == WeekDungeonType.None && SchoolDungeonType != SchoolDungeonType.None;
    public bool IsInvalid => WeekDungeonType == WeekDungeonType.None && SchoolDungeonType == SchoolDungeonType.None;

    public bool IsOpen(DateTime now) => TimeService.Between(now, OpenDate, EndDate);
}

/// <summary>One stage to be swept several times in one request.</summary>
public class MultiSweepParameter
{
    /// <summary>
    /// Stays null unless it is set directly or through the constructor that takes an event id.
    /// </summary>
    public long? EventContentId;
    public ContentType ContentType;
    public long StageId;
    public int SweepCount;

    public MultiSweepParameter()
    {
    }

    public MultiSweepParameter(ContentType contentType, long stageId, int sweepCount)
    {
        ContentType = contentType;
        StageId = stageId;
        SweepCount = sweepCount;
    }

    public MultiSweepParameter(long eventContentId, ContentType contentType, long stageId, int sweepCount)
        : this(contentType, stageId, sweepCount) =>
        EventContentId = eventContentId;
}

public class FarmingDungeonData : DataBase
{
    /// <summary>
    /// Holds one location per type, whereas locationManageExcelDatasByContentType keeps all the
    /// accepted ones, including several of one type.
    /// </summary>
    private Dictionary<WeekDungeonType, FarmingDungeonLocationManageExcelData> weekDungeonLocationManageExcelDatas = [];
    private Dictionary<SchoolDungeonType, FarmingDungeonLocationManageExcelData> schoolDungeonLocationManageExcelDatas = [];
    private Dictionary<ContentType, List<FarmingDungeonLocationManageExcelData>> locationManageExcelDatasByContentType = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<FarmingDungeonLocationManageExcelTable>();

    protected override void LoadDataFromTables()
    {
        // The list has to be built here. If the query stayed deferred, each pass below would wrap
        // the rows in new objects, and the Contains tests would find none of them.
        var locations = DataManager.GetTable<FarmingDungeonLocationManageExcelTable>().Rows()
            .Select(row => new FarmingDungeonLocationManageExcelData(row)).ToList();
        // Chaser rows carry a WeekDungeonType as well, so they share the week dictionary but keep
        // their own list by content type.
        var week = locations.Where(data => data.ContentType is ContentType.WeekDungeon or ContentType.Chaser
            && data.WeekDungeonType != WeekDungeonType.None).ToList();
        var school = locations.Where(data => data.ContentType == ContentType.SchoolDungeon
            && data.SchoolDungeonType != SchoolDungeonType.None).ToList();
        weekDungeonLocationManageExcelDatas = week.LastBy(data => data.WeekDungeonType);
        schoolDungeonLocationManageExcelDatas = school.LastBy(data => data.SchoolDungeonType);
        // Contains compares references, as the class defines no equality of its own. Filtering
        // locations, rather than joining week and school, keeps the order of the table.
        locationManageExcelDatasByContentType = locations.Where(data => week.Contains(data) || school.Contains(data))
            .ListsBy(data => data.ContentType);
    }

    public bool TryGetValue(WeekDungeonType weekDungeonType, out FarmingDungeonLocationManageExcelData? data) =>
        weekDungeonLocationManageExcelDatas.TryGetValue(weekDungeonType, out data);

    public bool TryGetValue(SchoolDungeonType schoolDungeonType, out FarmingDungeonLocationManageExcelData? data) =>
        schoolDungeonLocationManageExcelDatas.TryGetValue(schoolDungeonType, out data);

    /// <summary>
    /// Unlike the TryGetValue lookups, a content type without locations gives an empty sequence, so
    /// callers can loop without a null check.
    /// </summary>
    public IEnumerable<FarmingDungeonLocationManageExcelData> FindFarmingDungeonLocationManageExcelDataByContentType(ContentType contentType) =>
        locationManageExcelDatasByContentType.GetValueOrDefault(contentType) ?? [];

    public override bool ValidateExcel()
    {
        foreach (var data in locationManageExcelDatasByContentType.Values.SelectMany(list => list))
        {
            var place = $"[FarmingDungeonLocationId : {data.FarmingDungeonLocationId}]";
            if (data.IsInvalid)
                DataValidator.WriteErrorLog($"{place} WeekDungeonType과 SchoolDungeonType이 모두 None입니다.");
            // Loading has already dropped the rows whose own dungeon type is None, so what this
            // catches is a row with both types set: a SchoolDungeon row that also has a
            // WeekDungeonType fails IsSchoolDungeonData.
            if (data.ContentType == ContentType.SchoolDungeon ? !data.IsSchoolDungeonData : !data.IsWeekDungeonData)
                DataValidator.WriteErrorLog(data.ContentType == ContentType.SchoolDungeon
                    ? $"{place}, ContentType이 {data.ContentType} 이지만 SchoolDungeonType이 {data.SchoolDungeonType} 입니다."
                    : $"{place}, ContentType이 {data.ContentType} 이지만 WeekDungeonType이 {data.WeekDungeonType} 입니다.");
        }
        // True even after errors; the log is the only place they show.
        return true;
    }
}
