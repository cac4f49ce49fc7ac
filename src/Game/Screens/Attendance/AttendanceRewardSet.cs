/*
 * Fills one attendance board with a book's days and marks the day that has just been earned. Set
 * has to come first: it stores the book, draws titles and remaining time, and builds a slot for
 * each day from the Slot template. Stamp then relies on that book and on the order of the slots to
 * find the day to mark. The histories stay in ZorvAccount and are looked up anew at each use, so
 * an answer must have reached the account before Stamp is called.
 */
namespace Zorv.Screens;

/// <summary>The days of one book, each with what it brings.</summary>
public sealed class AttendanceRewardSet : Behaviour
{
    private readonly List<UIAttendanceSlot> slots = [];

    [Bind] public Grid Grid = null!;
    [Bind] public UIAttendanceSlot Slot = null!;
    [Bind] public Picture TitleTexture = null!, DecorationTexture = null!;
    [Bind] public Label TitleLabel = null!, EventInfoLabel = null!, RemainDayLabel = null!;
    [Bind] public SceneObject RemainDayLabelTransform = null!;

    public AttendanceBookReward Book { get; private set; } = null!;

    public AttendanceExcel Excel => DataManager.Need<AttendanceData>().GetExcel(Book.UniqueId);

    /// <summary>
    /// A book without a history gets an empty one that is not added to the account, so whatever is
    /// written to it is lost.
    /// </summary>
    private static AttendanceHistoryDB HistoryOf(AttendanceBookReward book) =>
        ZorvAccount.Instance.Attendance.AttendanceHistoryDBs.Find(history => history.AttendanceBookUniqueId == book.UniqueId)
        ?? new() { AttendanceBookUniqueId = book.UniqueId };

    /// <summary>The one that she comes for now.</summary>
    public static long DayOf(AttendanceBookReward book) => AttendanceService.CalcAttendDay(book, ServerClock.Now, HistoryOf(book));

    public void Set(AttendanceBookReward book)
    {
        // Goes first, because Excel finds its row through Book.UniqueId.
        Book = book;
        var (row, history) = (Excel, HistoryOf(book));
        ShowPicture(TitleTexture, row.TitleImagePath, $"_{GameSetting.Language}".ToLowerInvariant());
        ShowPicture(DecorationTexture, row.DecorationImagePath, "");
        // The text stands in only where the row names no title picture, so the two don't lie over
        // each other.
        TitleLabel.Text = string.IsNullOrEmpty(row.TitleImagePath) ? ScreenLooks.Localize(book.Title ?? "") : "";
        EventInfoLabel.Text = ScreenLooks.Localize(row.InfomationLocalizeCode);
        ShowRemainingTime(history);
        foreach (var old in slots)
        {
            old.SceneObject.SetActive(false);
            Destroy(old.SceneObject);
        }
        slots.Clear();
        // Stamp looks for day n at slots[n - 1], which holds only while the days are sorted here
        // and run from 1 without a gap.
        foreach (var (day, rewards) in book.DailyRewards.OrderBy(static entry => entry.Key))
        {
            var slot = SceneObject.Instantiate(Slot, Grid.Transform);
            // The template is switched off at the end of this method, so on a later call its copy
            // has to be switched on.
            slot.SceneObject.SetActive(true);
            slot.Set(day, rewards[0], history.AttendedDay.ContainsKey(day));
            slots.Add(slot);
        }
        Slot.SceneObject.SetActive(false);
        Grid.RepositionLater();
    }

    private static void ShowPicture(Picture picture, string? address, string ending)
    {
        picture.SceneObject.SetActive(!string.IsNullOrEmpty(address));
        if (!string.IsNullOrEmpty(address))
            picture.Load(address + ending, "", null);
    }

    /// <summary>A newcomer's time runs from her first stamp; the daily book begins again and again.</summary>
    private void ShowRemainingTime(AttendanceHistoryDB history)
    {
        var (now, isNewbie) = (ServerClock.Now, Book.AccountType == AccountState.Newbie);
        RemainDayLabelTransform.SetActive(Book.Type != AttendanceType.Basic && (!isNewbie || history.LastAttendedDay != 0));
        var left = Book.EndDate - now;
        if (isNewbie && ZorvAccount.Instance.AccountInfo.AccountDB is AccountDB account)
            left = NewbieContentService.CalcNewbieAttendanceRemainingTimeFromDate(now, account, Book.UniqueId, history);
        // Days and Hours are parts, not totals: 1 day and 5 hours left tells 1 day, 5 hours and 40
        // minutes tells 5 hours.
        RemainDayLabel.Text = now > Book.EndDate ? ScreenLooks.Localize("AttendanceEvent_EndDate_Minute", 0)
            : left.Days >= 1 ? ScreenLooks.Localize("AttendanceEvent_EndDate_Day", left.Days)
            : left.Hours >= 1 ? ScreenLooks.Localize("AttendanceEvent_EndDate_Hour", left.Hours)
            : ScreenLooks.Localize("AttendanceEvent_EndDate_Under_OneHour");
    }

    /// <summary>On the day that the answer has just added.</summary>
    public void Stamp()
    {
        var day = HistoryOf(Book).LastAttendedDay;
        // Day 0 means no stamp yet, and a day past the last slot has nothing to mark; both leave
        // the slots as they are.
        if (day >= 1 && day <= slots.Count)
            slots[(int)day - 1].OnComplete();
        ShowRemainingTime(HistoryOf(Book));
    }
}

/// <summary>One day: its first gift, and the stamp of a player that came.</summary>
public sealed class UIAttendanceSlot : Behaviour
{
    private const float CompleteAlpha = 0.5f;

    [Bind] public UIRewardInfo reward = null!;
    [Bind] public Label DayLabel = null!;
    [Bind] public Widget content = null!, Complete = null!;

    protected override void OnCreate()
    {
        // A touch anywhere on the board asks for the stamp.
        foreach (var area in GetComponentsInChildren<TouchArea>(includeInactive: true))
            area.Enabled = false;
    }

    public void Set(long day, ParcelInfo parcel, bool complete)
    {
        reward.SetData(parcel, RewardTag.Default);
        DayLabel.Text = ScreenLooks.Localize("UI_AttendanceSlot_Day", day);
        Complete.SceneObject.SetActive(complete);
        content.Alpha = complete ? CompleteAlpha : 1;
    }

    public void OnComplete()
    {
        // Switched on before the search below, which unlike the one in OnCreate doesn't ask for
        // inactive objects.
        Complete.SceneObject.SetActive(true);
        content.Alpha = CompleteAlpha;
        foreach (var tween in Complete.SceneObject.GetComponentsInChildren<Tween>())
        {
            tween.PlayForward();
            tween.ResetToBeginning();
        }
    }
}
