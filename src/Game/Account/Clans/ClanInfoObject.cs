/*
 * Keeps what the client knows of the player's club: the club itself, his own member row, and the
 * marks and lists that go with them. ClanInfoSync replaces club and member row together, while
 * ClanConferSync changes the member row alone. Initialize drops both rows and the two red dots;
 * Forget calls it and then clears the rest, so state added to the class needs a reset there too.
 * The two date helpers only make text and touch none of this.
 */
namespace Zorv.Accounts;

/// <summary>The player's club, and the way into and out of one.</summary>
public sealed partial class ClanInfoObject : IAccountPart
{
    /// <summary>Also one that he has only applied to.</summary>
    public ClanDB? MyClanInfoDB { get; private set; }

    public ClanMemberDB? MyClanMemberInfoDB { get; private set; }

    public int MyClanManagerCount { get; set; }

    /// <summary>The reward for today's visit waits to be shown.</summary>
    public bool MyClanAttendanceReward { get; set; }

    public bool MyClanAttendanceRewardRedDot { get; set; }

    public bool MyClanApplicantRedDot { get; set; }

    /// <summary>Students that the player lends to the others.</summary>
    public List<ClanAssistSlotDB> MyClanAssistSlotDBs { get; set; } = [];

    public void Initialize()
    {
        ClanInfoSync(null, null);
        MyClanAttendanceRewardRedDot = false;
        MyClanApplicantRedDot = false;
    }

    public void Forget()
    {
        Initialize();
        MyClanManagerCount = 0;
        MyClanAttendanceReward = false;
        MyClanAssistSlotDBs = [];
        chatConfig = null;
        joining = null;
    }

    /// <summary>
    /// Only the club row is tested, so this is true for an applicant as well.
    /// </summary>
    public bool GetMyClanState() => MyClanInfoDB != null;

    public ClanSocialGrade GetMyClanSocialGrade() => MyClanMemberInfoDB?.ClanSocialGrade ?? ClanSocialGrade.None;

    public void ClanInfoSync(ClanDB? clanInfoDB, ClanMemberDB? clanInfoMemberDB)
    {
        MyClanInfoDB = clanInfoDB;
        MyClanMemberInfoDB = clanInfoMemberDB;
    }

    public void ClanConferSync(ClanMemberDB? clanMemberDB) => MyClanMemberInfoDB = clanMemberDB;

    // Times as a chat tells them.

    public static string GetChatInputDate(DateTime messageTime) => (ServerClock.Now - messageTime) switch
    {
        { Days: >= 1 } passed => ScreenLooks.Localize("UI_Clan_Common_ClanChatting_DaysAgo", passed.Days),
        { Hours: >= 1 } passed => ScreenLooks.Localize("UI_Clan_Common_ClanChatting_HoursAgo", passed.Hours),
        { Minutes: >= 1 } passed => ScreenLooks.Localize("UI_Clan_Common_ClanChatting_MinutesAgo", passed.Minutes),
        _ => ScreenLooks.Localize("UI_Clan_Common_ClanChatting_Now"),
    };

    /// <summary>
    /// Under an hour it tells minutes and seconds. From one hour on, TotalHours is cut to a whole
    /// number: 26 h 30 min gives 26, where Hours would give 2.
    /// </summary>
    public static string GetDeployDate(TimeSpan deployTimer) =>
        deployTimer.TotalHours < 1 ? ScreenLooks.Localize("UI_EventContents_Date_Text_Minute", deployTimer.Minutes, deployTimer.Seconds)
        : ScreenLooks.Localize("UI_CUMULATIVETIME_CONTENT_HOUR", (int)deployTimer.TotalHours);
}
