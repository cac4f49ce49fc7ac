/*
 * Joins the attendance books with their rewards per day and decides whether a board is open to an
 * account. LoadDataFromTables keys both sets of rows and then builds one AttendanceBookReward per
 * book, whose constructor reads the dates and collects the rewards. Get hands out these built
 * boards, while GetExcel gives the plain row. A board counted by date must have a period that fits
 * its size, or loading stops with an exception.
 */
namespace Zorv.Data;

/// <summary>The boards of daily rewards, by their id.</summary>
public class AttendanceData : DataBase
{
    private Dictionary<long, AttendanceExcel> bookDict = [];
    private Dictionary<(long Book, long Day), AttendanceRewardExcel> rewardDict = [];
    private Dictionary<long, AttendanceBookReward> bookRewardDictionary = [];

    public IEnumerable<AttendanceBookReward> All => bookRewardDictionary.Values;

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<AttendanceExcelTable>();
        LoadTableFromAsset<AttendanceRewardExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        bookDict = DataManager.GetTable<AttendanceExcelTable>().Rows().ToDictionary(row => row.Id);
        // The key of book and day makes a second row for the same day throw here, so the board's
        // constructor can add icons by day without meeting a duplicate.
        rewardDict = DataManager.GetTable<AttendanceRewardExcelTable>().Rows().ToDictionary(row => (row.AttendanceId, row.Day));
        // A lookup gives an empty sequence for a key it lacks, so a book without reward rows still
        // becomes a board, with no rewards. Rows that name an unknown book are not picked up by
        // any board; ValidateExcel reports them.
        var rewards = rewardDict.Values.ToLookup(row => row.AttendanceId);
        bookRewardDictionary = bookDict.ToDictionary(pair => pair.Key, pair => new AttendanceBookReward(pair.Value, rewards[pair.Key]));
    }

    public AttendanceBookReward? Get(long uniqueId) => bookRewardDictionary.GetValueOrDefault(uniqueId);

    public AttendanceExcel GetExcel(long uniqueId) => bookDict.GetValueOrDefault(uniqueId);

    public override bool ValidateExcel()
    {
        foreach (var book in bookDict.Values)
            DataValidator.Validate_AddUniqueId(this, book.Id);
        foreach (var reward in rewardDict.Values)
        {
            var id = reward.AttendanceId;
            if (!bookDict.TryGetValue(id, out var book))
                DataValidator.WriteErrorLog($"AttendanceRewardExcel.AttendanceId is not exists in AttendanceExcel. ID={id}");
            else if (reward.Day > book.BookSize)
                DataValidator.WriteErrorLog($"AttendanceRewardExcel.day over AttendanceRewardExcel.BookSide AttendanceBookUniqueId={id}");
            for (var i = 0; i < reward.RewardParcelTypeLength; i++)
                DataValidator.ValidateParcel(reward.RewardParcelType(i), reward.RewardId(i), "AttendanceRewardExcel");
        }
        return true;
    }
}

/// <summary>One board: when it is open, and what each of its days gives.</summary>
public class AttendanceBookReward
{
    public long UniqueId { get; set; }
    public AttendanceType Type { get; set; }
    public AccountState AccountType { get; set; }
    public long DisplayOrder { get; set; }
    public long AccountLevelLimit { get; set; }
    public string? Title { get; set; }
    public string? TitleImagePath { get; set; }
    public AttendanceCountRule CountRule { get; set; }
    public AttendanceResetType CountReset { get; set; }
    public long BookSize { get; set; }
    public DateTime StartDate { get; set; }
    public DateTime StartableEndDate { get; set; }
    public DateTime EndDate { get; set; }
    public long ExpiryDate { get; set; }
    public MailType MailType { get; set; }
    public Dictionary<long, string> DailyRewardIcons { get; set; } = [];
    public Dictionary<long, List<ParcelInfo>> DailyRewards { get; set; } = [];

    public AttendanceBookReward()
    {
    }

    public AttendanceBookReward(AttendanceExcel book, IEnumerable<AttendanceRewardExcel> rewards)
    {
        UniqueId = book.Id;
        Type = book.Type;
        AccountType = book.AccountType;
        DisplayOrder = book.DisplayOrder;
        AccountLevelLimit = book.AccountLevelLimit;
        Title = book.Title;
        TitleImagePath = book.TitleImagePath;
        CountRule = book.CountRule;
        CountReset = book.CountReset;
        BookSize = book.BookSize;
        ExpiryDate = book.ExpiryDate;
        MailType = book.MailType;
        // An unreadable start means open from the beginning of time, and an unreadable end means
        // no end. An unreadable StartableEndDate becomes the earliest date, so an event board then
        // opens just for accounts that already have a history on it.
        StartDate = TimeService.TryParse(book.StartDate, out var start) ? start : DateTime.MinValue;
        StartableEndDate = TimeService.TryParse(book.StartableEndDate, out var startableEnd) ? startableEnd : DateTime.MinValue;
        EndDate = TimeService.TryParse(book.EndDate, out var end) ? end : DateTime.MaxValue;
        if (CountRule == AttendanceCountRule.Date)
        {
            // A bare date means the game's day, which begins at the daily refresh; the end names the last day that counts.
            if (StartDate.TimeOfDay == TimeSpan.Zero)
                StartDate = TimeService.GetNextRefreshDate(StartDate);
            if (EndDate.TimeOfDay == TimeSpan.Zero)
                EndDate = TimeService.GetNextRefreshDate(EndDate.AddDays(1));
            if (!IsValidBookSize())
                throw new DataException($"AttendanceExcel : book {UniqueId} does not end on its last day");
        }
        foreach (var reward in rewards)
        {
            var day = reward.Day;
            DailyRewardIcons.Add(day, reward.RewardIcon);
            var given = DailyRewards[day] = [];
            // Slots of type None are skipped. A day that has nothing else keeps its empty list, so
            // its key is still present in DailyRewards.
            for (var i = 0; i < reward.RewardParcelTypeLength; i++)
                if (reward.RewardParcelType(i) is var type and not ParcelType.None)
                    given.Add(new ParcelInfo(type, reward.RewardId(i), reward.RewardAmount(i)));
        }
    }

    /// <summary>
    /// The end must fall within the board's last day. If the first day ends on the 2nd at 04:00 and
    /// BookSize is 7, the end must be later than the 7th at 04:00 and no later than the 8th at
    /// 04:00. The constructor calls this after it has moved bare dates to the refresh, and the
    /// result depends on that.
    /// </summary>
    public bool IsValidBookSize()
    {
        var firstDayEnd = TimeService.GetNextRefreshDate(StartDate);
        return firstDayEnd.AddDays(BookSize - 2) < EndDate && EndDate <= firstDayEnd.AddDays(BookSize - 1);
    }

    /// <summary>
    /// The start belongs to the period and the end does not. Without an account no board is open.
    /// </summary>
    public bool IsOpen(DateTime serverTime, AccountDB? accountDB, IEnumerable<AttendanceHistoryDB>? histories)
    {
        if (accountDB is null || serverTime < StartDate || serverTime >= EndDate)
            return false;
        // A newbie board stays open up to and including the level limit. An event board can be
        // begun until StartableEndDate, but an account with a history on it keeps it until
        // EndDate. An unknown type throws, though just within the board's period, since the date
        // test comes first.
        return Type switch
        {
            AttendanceType.Basic => true,
            AttendanceType.Newbie => AccountLevelLimit >= accountDB.Level,
            AttendanceType.Event or AttendanceType.EventCountDown or AttendanceType.Event20Days =>
                histories?.Any(history => history.AttendanceBookUniqueId == UniqueId) == true || serverTime <= StartableEndDate,
            _ => throw new NotSupportedException($"Attendance books of the type {Type} are unknown."),
        };
    }
}
