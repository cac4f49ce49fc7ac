/*
 * Tests the countdown board around logins on days in January. The clock reads a local that each
 * test moves, so a new day begins when that local is assigned and the client next hears from the
 * server. The first test logs in again to be greeted, the second lets the board run out while the
 * lobby is covered.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>The days before a festival.</summary>
[Collection(World.Collection)]
public sealed class CountdownRoadTests : PlayerAtHome
{
    private const long January = 301;

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Each_day_of_a_countdown_greets_once_and_gives_its_reward(bool isBagFull)
    {
        var now = new DateTime(2026, 1, 6, 12, 0, 0);
        // The lambda reads the variable and not a copy, so the assignment below moves the server's
        // time as well.
        game.Clock = () => now;
        GoHome();
        now = now.AddDays(1);
        // The bag is filled after the first login and before the one that gives the reward. With
        // no room left, a different popup shows the amounts.
        if (isBagFull)
            AtServer(static call => call.Ledger.Give([new ParcelInfo(ParcelType.Item, 11, int.MaxValue)]));
        ComeAgain(Stands<UICountdown>);
        The<UICountdown>().tapArea.Tap();
        if (isBagFull)
        {
            Await(Stands<UIPopup_AttendanceReward>);
            Assert.Equal(["x5", "x20,000"], The<UIPopup_AttendanceReward>().GetComponentsInChildren<ClanAttendanceRewardParcel>()
                .Select(static place => place.count.Text));
            The<UIPopup_AttendanceReward>().Tap("confirmButton");
        }
        else
        {
            Await(Stands<UIRewardPopup>);
            The<UIRewardPopup>().OnAndroidBackButton();
        }
        Await(IsHome);
        // The 7th counts as day 1 of the book although the player was there on the 6th. A second
        // login on the same day must bring no board.
        Assert.Equal([1L], ZorvAccount.Instance.Attendance.AttendanceHistoryDBs.Find(static book =>
            book.AttendanceBookUniqueId == January)!.AttendedDay.Keys);
        ComeAgain();
        Assert.False(UIManager.Instance.IsOpened<UICountdown>());
    }

    /// <summary>A battle that goes on at the login leads past the lobby, perhaps until the festival has begun.</summary>
    [Fact]
    public void A_board_that_has_ended_before_the_lobby_opens_is_left_out()
    {
        var now = new DateTime(2026, 1, 6, 12, 0, 0);
        game.Clock = () => now;
        GoHome();
        // Another window covers the lobby, so the board waits when it is synced and its time can
        // pass meanwhile.
        Open<UICharacterCollection>();
        ZorvAccount.Instance.Attendance.Sync([DataManager.Need<AttendanceData>().Get(January)!], null);
        now = new DateTime(2026, 1, 10, 4, 0, 1);
        // The client's clock follows the server's through its answers, so something has to be sent
        // before the new time can be seen.
        NetworkTaskManager.Send<MailCheckNetworkTask>();
        Await(() => ServerClock.Now >= now);
        Return();
        Assert.DoesNotContain(world.Lines, static line => line.StartsWith("Error", StringComparison.Ordinal));
        Assert.DoesNotContain(ZorvAccount.Instance.Attendance.AttendanceBookRewards, static book => book.UniqueId == January);
    }
}
