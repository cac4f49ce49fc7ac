/*
 * Collects what can be claimed without playing: attendance, mail, chapter rewards and missions.
 * TakeFree asks the account what is open and sends one task for each kind or entry. Missions go in
 * bulk first, and those that StandsAlone picks out are then claimed singly.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>Stamps, letters, missions and the gifts of a chapter: whatever only waits to be taken.</summary>
internal sealed class Letters : Habit
{
    public override void TakeFree()
    {
        // One request answers all attendance books together, each book id paired with its day.
        if (Account.Attendance.ShouldAttendToday)
            Player.Do<AttendanceRewardNetworkTask>(static task =>
                task.Req.DayByBookUniqueId = Account.Attendance.AttendanceBookRewards
                    .ToDictionary(static book => book.UniqueId, AttendanceRewardSet.DayOf));
        if (Account.MailBox.UnreadMails is { Count: > 0 } mails)
            Player.Do<MailReceivingNetworkTask>(task => task.Request.MailServerIds = mails.ConvertAll(static mail => mail.ServerId));
        // The inner loop ends only when the account itself reports no more reward for that chapter
        // and difficulty, so it relies on the task updating the account.
        foreach (var chapter in DataManager.Need<CampaignData>().ChapterUniqueIds)
            foreach (var difficulty in new[] { StageDifficulty.Normal, StageDifficulty.Hard })
                while (Account.CampaignInfo.CanReceiveChapterReward(chapter, difficulty))
                    Player.Do<CampaignChapterClearRewardNetworkTask>(task =>
                        (task.ChapterUniqueId, task.Difficulty) = (chapter, difficulty));
        Player.Do<MissionMultipleRewardNetworkTask>(static task => task.MissionCategory = MissionCategory.All);
        foreach (var season in DataManager.Need<MissionData>().GuideMissionSeasonInfos.Where(season => season.IsOpened(Player.Clock)))
            Player.Do<MissionMultipleRewardNetworkTask>(task =>
                (task.MissionCategory, task.GuideMissionSeasonId) = (MissionCategory.GuideMission, season.Id));
        // What stands beside the lists, and what a whole book is worth.
        foreach (var mission in Account.Mission.MissionContentList.Where(StandsAlone).Select(static content => content.Id).ToList())
            Player.Do<MissionRewardNetworkTask>(task => task.Request.MissionUniqueId = mission);
    }

    /// <summary>
    /// Complete, visible and not yet history, and either of the DailyFixed category or a guide
    /// mission with tab number 0.
    /// </summary>
    private static bool StandsAlone(MissionContentBase content) => content is { Complete: true, IsHistory: false, IsVisible: true }
        && (content.Category == MissionCategory.DailyFixed
            || CommonMissionService.GetMissionInfo(content.Id) is GuideMissionInfo { TabNumber: 0 });
}
