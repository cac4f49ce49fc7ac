/*
 * Plays a client across the change of day at 04:00, and then one fed with empty login data. The
 * two day tests move Now, enter once and call RenewOnNewDay by hand, so whatever comes back does
 * so within the same login. Rewards are claimed through Run on both sides of four, to show what is
 * used up and what returns. The last test skips the server's answers and passes login responses
 * straight to Account.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>A player that stays over the change of the day, and one that comes with nothing.</summary>
[Collection(World.Collection)]
public sealed class NewDayTests : PlayedByCalls
{
    private const long DailyLogin = 1001;

    [Fact]
    public void Daily_missions_are_there_again_at_four_without_a_new_login()
    {
        Now = new DateTime(2026, 3, 5, 3, 59, 0);
        Enter();
        // Entering alone completes this mission, so it can be claimed at once; the claim then
        // turns IsHistory on.
        Assert.True(Account.Mission.IsComplete(DailyLogin));
        Run<MissionMultipleRewardNetworkTask>(static task => task.MissionCategory = MissionCategory.All);
        Assert.True(Account.Mission.Find(DailyLogin)!.IsHistory);
        // At 03:59 a renewal must change nothing: the claimed mission stays in the history.
        Account.RenewOnNewDay();
        Assert.True(Account.Mission.Find(DailyLogin)!.IsHistory);

        // The server is restarted at night: the open game asks again, and neither leaves nor complains.
        Now = new DateTime(2026, 3, 5, 4, 0, 0);
        play.Server.Spoil = static _ => new WireFault.Status(500);
        Account.RenewOnNewDay();
        // The condition never holds, so this simply lets the world run on for its limit of 3 while
        // the server answers 500.
        world.Until(static () => false, 3);
        Assert.Empty(play.Notices);
        play.Server.Spoil = static _ => null;
        Now = Now.AddMinutes(1);
        var isRenewed = false;
        // Attached after the failed attempt, so the flag can only be set by a renewal that follows
        // the server's recovery.
        MessagingSystem.Instance.AttachListener<NewDayMessage>(_ => isRenewed = true);
        Assert.True(world.Until(() =>
        {
            Account.RenewOnNewDay();
            // Checked on each turn of the wait, because the guide missions must not vanish even
            // for a moment while the renewal is under way.
            Assert.NotEmpty(Account.Mission.GuideMissionSeasonContents);
            return isRenewed;
        }));
        // The claim is gone but the mission is complete again, without another login. The rise in
        // action points below proves that the reward is really paid a second time.
        Assert.Equal((false, true), (Account.Mission.Find(DailyLogin)!.IsHistory, Account.Mission.IsComplete(DailyLogin)));
        var points = Account.GetCurrentCurrency(CurrencyTypes.ActionPoint);
        Run<MissionMultipleRewardNetworkTask>(static task => task.MissionCategory = MissionCategory.All);
        Assert.True(Account.GetCurrentCurrency(CurrencyTypes.ActionPoint) > points);
    }

    [Fact]
    public void The_days_stamps_are_offered_again_at_four_without_a_new_login()
    {
        var stamps = 0;
        // Times are 03:30, 04:30, 05:30 and 03:30 on the next date. Stamps are due at the first
        // two only: 05:30 is in the day already stamped, and the last is still before four and so
        // belongs to that same day.
        foreach (var hours in new[] { 0, 1, 2, 24 })
        {
            Now = new DateTime(2026, 3, 5, 3, 30, 0).AddHours(hours);
            if (hours == 0)
                Enter();
            Account.Attendance.RenewOnNewDay(Account.AccountInfo.AccountDB);
            // Copied first, so the loop keeps a fixed list while the claims are answered.
            var due = Account.Attendance.AttendanceBookRewards.ToArray();
            Assert.Equal(hours is 0 or 1, due.Length > 0);
            foreach (var book in due)
                Assert.True(Run<AttendanceRewardNetworkTask>(task =>
                    task.Req = new() { DayByBookUniqueId = new() { [book.UniqueId] = AttendanceRewardSet.DayOf(book) } }).IsAnswered);
            stamps += due.Length;
            // The running total must match the days in the histories, so a stamp that is lost or
            // counted twice shows up at once.
            Assert.Equal(stamps, Account.Attendance.AttendanceHistoryDBs.Sum(static history => history.AttendedDay.Count));
        }
    }

    /// <summary>No cafe, no club, no event, no list at all, and no word lists.</summary>
    [Fact]
    public void An_account_without_anything_raises_nothing()
    {
        Account.Initialize();
        Account.Enter(0);
        // Here each nested answer is null; the second sync below has them present, but as freshly
        // constructed objects.
        Account.SyncLogin(new AccountLoginSyncResponse());
        Account.Enter(1);
        var login = new AccountLoginSyncResponse();
        foreach (var part in typeof(AccountLoginSyncResponse).GetProperties()
            .Where(static part => part.PropertyType.IsSubclassOf(typeof(ResponsePacket))))
            part.SetValue(login, Activator.CreateInstance(part.PropertyType));
        Account.SyncLogin(login);
        Account.OpenCondition.Refresh();
        // Runs the public static checks that take no arguments and return bool. Their results
        // don't matter, but one that throws fails the test through Invoke.
        foreach (var ask in typeof(RedDotService).GetMethods()
            .Where(static ask => ask.IsStatic && ask.ReturnType == typeof(bool) && ask.GetParameters().Length == 0))
            ask.Invoke(null, null);
        Assert.Equal("Mina", ProhibitedWordDownLoadService.Filter("Mina"));
        Assert.DoesNotContain(world.Lines, static line => line.StartsWith("Error", StringComparison.Ordinal)
            || line.StartsWith("Warning", StringComparison.Ordinal));
    }
}
