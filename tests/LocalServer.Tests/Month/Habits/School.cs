/*
 * Spends a visit's free part on the students and its tickets on the school's zones. TakeFree talks
 * to each student in turn, then claims the reward for cumulative time, and UseTickets attends
 * schedules until tickets or open zones run out. Each step sends a network task and then reads the
 * account again, so the next choice rests on what the last one changed.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>Visits to the schools, where most students are; their messages, with all that comes of them; what staying gives.</summary>
internal sealed class School : Habit
{
    private int deepest = 1;

    public override OpenConditionContent Content => OpenConditionContent.Academy;

    public override void TakeFree()
    {
        foreach (var student in Account.CharacterInventory.All.Select(static student => student.ServerId).ToList())
            Talk(student);
        Player.Do<SessionInfoNetworkTask>();
        Player.Do<CumulativeTimeRewardListNetworkTask>();
        var stay = Account.CumulativeTimeRewardInfo;
        if (stay is { ShowRedDot: true, RewardInfo.UniqueId: var week })
            Player.Do<CumulativeTimeRewardReceiptNetworkTask>(task => (task.Request.UniqueId, task.Request.TimeConditions) = (week,
                stay.Contents.Where(static goal => goal.State == CumulativeTimeContentObject.ProgressState.Active)
                    .Select(static goal => goal.TimeCondition).ToList()));
        var favourite = Account.CharacterInventory.All.MaxBy(static student => student.FavorRank)!;
        // The assignment inside the text moves the record, so a line is printed only when the
        // highest bond rises; a rank of 1 prints nothing.
        if (favourite.FavorRank > deepest)
            Console.WriteLine($"{Player.Clock:yyyy-MM-dd HH:mm} bond with {favourite.UniqueId}: {deepest = favourite.FavorRank}");
    }

    public override void UseTickets()
    {
        Player.Do<AcademyGetInfoNetworkTask>();
        while (Account.GetCurrentCurrency(CurrencyTypes.AcademyTicket) > 0 && Liveliest() is > 0 and var zone)
            Player.Do<AcademyAttendScheduleNetworkTask>(task => task.SelectedZoneId = zone);
    }

    /// <summary>
    /// Zones with equally many visitors keep the table's order, and 0 comes out when none can be
    /// attended, which ends the loop in UseTickets.
    /// </summary>
    private static long Liveliest() => DataManager.GetTable<AcademyZoneExcelTable>().Rows().Select(static row => row.Id)
        .Where(Account.AcademyInfo.CanAttendZoneSchecule)
        .OrderByDescending(static zone => Account.AcademyInfo.FindZoneVisitors(zone)?.Count ?? 0).FirstOrDefault();

    /// <summary>Reads what she has written, always takes the first answer, and goes where she asks to.</summary>
    private void Talk(long student)
    {
        var (messages, academy) = (Account.ChirrupInfo, DataManager.Need<AcademyData>());
        if (messages.HasUnreadMessage(student) && messages.NeedToSync(student))
            Player.Do<ChirrupMessageListNetworkTask>(task => task.ServerId = student);
        // Histories are built anew after each read, and the loop ends only once none of them
        // counts new messages.
        while (messages.TryGetHistories(student, out var said) && said.Find(static one => one.NewMessageCount > 0) is ChirrupHistory next)
        {
            var group = academy.FindMessageGroups(next.MessageGroupId)!;
            // A group that opens with an answer needs that choice sent along; 0 goes with plain
            // messages.
            if (!next.IsRead)
                Read(next.MessageGroupId, group[0].MessageCondition == AcademyMessageConditions.Answer ? group[0].MessageId : 0);
            if (academy.FindMessageGroups(group[0].NextGroupId) is [{ MessageCondition: AcademyMessageConditions.Answer } answer, ..])
                Read(answer.MessageGroupId, answer.MessageId);
            // Only the group's last message is asked for a meeting; without one, or with one
            // already attended, the search starts over.
            if (academy.FindFavorScheduleData(group[^1].FavorScheduleId) is not AcademyFavorScheduleData meeting
                || messages.HaveAttendedFavorSchedule(meeting.ScheduleGroupId, meeting.Id))
                continue;
            var met = Player.Ask<ChirrupFavorScheduleRequest, ChirrupFavorScheduleResponse>(new() { ScheduleId = meeting.Id });
            messages.SyncFavorRecords(met?.FavorScheduleRecords);
            messages.BuildHistories(student, false);
        }

        void Read(long group, long answer)
        {
            Player.Do<ChirrupReadNetworkTask>(task =>
                (task.ServerId, task.MessageGroupId, task.ChoiceMessageId) = (student, group, answer));
            messages.BuildHistories(student, false);
        }
    }
}
