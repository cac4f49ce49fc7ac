/*
 * Moves the clock across three moments while the arena screen stays open, and checks that the
 * screen follows without being opened again. The server reads now through game.Clock, and Come
 * sets it together with the client's watch, then waits until the screen rests. HearRewards closes
 * the popups that rewards bring. A second test enters after the calendar's end and expects the
 * closed arena.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>The arena stands open while the day's reward comes, the day begins and the season ends.</summary>
[Collection(World.Collection)]
public sealed class ArenaHoursRoadTests : PlayerAtHome
{
    private DateTime now = new(2026, 3, 30, 13, 50, 0);

    private static UIArenaAccountInfo Panel => The<UIArena>().AccountInfo;

    /// <summary>
    /// Only the arena may be open, its opening animation done and input free; a popup above it
    /// makes the list longer and fails the pattern.
    /// </summary>
    private static bool IsAtRest => UIManager.Instance.OpenUIList is [UIArena { IsAnimationEnd: true }] && UIManager.CanInputLayer.CanInput;

    private static void Prepare(ServerCall call)
    {
        call.Ledger.Give([new ParcelInfo(ParcelType.AccountExp, 1, 100_000)]);
        WinAll(call);
    }

    [Fact]
    public void Reward_tickets_and_season_change_when_their_hour_comes()
    {
        game.Clock = () => now;
        GoHome(Prepare);
        HearNews();
        Open<UIWork>();
        The<UIWork>().arenaButton.Tap();
        Await(static () => IsAtRest);
        // A reward may already wait on entering. It is taken first, so that the button at 14:00
        // can only come from the new hour.
        if (Panel.dailyRewardButton.IsActive)
            Panel.dailyRewardButton.Tap();
        world.Frames(120);
        HearRewards();
        Assert.False(Panel.dailyRewardButton.IsActive);
        Assert.True(The<UIArena>().seasonClosingLabel.SceneObject.ActiveInHierarchy);
        Assert.Contains("04/01", The<UIArena>().seasonClosingLabel.Text, StringComparison.Ordinal);

        Come(new(2026, 3, 30, 14, 0, 5));
        Assert.True(Panel.dailyRewardButton.IsActive);
        Panel.dailyRewardButton.Tap();
        Await(static () => !Panel.dailyRewardButton.IsActive);
        HearRewards();
        Assert.False(Panel.dailyRewardButton.IsActive);

        // All fights of the day are done.
        AtServer(static call => call.Ledger.Pay(new ParcelCost([new ParcelInfo(CurrencyTypes.ArenaTicket, 3)])));
        // Three tickets were paid on the server alone. At 04:00 the day turns, and the label has
        // to read 5 again.
        Come(new(2026, 3, 31, 4, 0, 5));
        Assert.StartsWith("5/", Panel.ticketAmountLabel.Text, StringComparison.Ordinal);

        var season = ZorvAccount.Instance.ArenaObject.SeasonId;
        Come(new(2026, 4, 1, 4, 0, 5));
        Await(() => ZorvAccount.Instance.ArenaObject.SeasonId == season + 1);
        world.Frames(300);
        Assert.True(IsAtRest, Story);
        Assert.False(The<UIArena>().seasonClosingLabel.SceneObject.ActiveInHierarchy);
        Assert.True(The<UIArena>().OpponentListObject.ActiveInHierarchy);
    }

    [Fact]
    public void Between_seasons_its_sign_and_its_lobby_say_so()
    {
        // The calendar has ended.
        now = new(2031, 2, 4, 12, 0, 0);
        game.Clock = () => now;
        GoHome(Prepare);
        HearNews();
        Open<UIWork>();
        Assert.False(The<UIWork>().arenaOpenIndicatorList[0].ActiveSelf);
        The<UIWork>().arenaButton.Tap();
        Await(static () => IsAtRest);
        Assert.True(The<UIArena>().ArenaClosedObject.ActiveInHierarchy);
    }

    private void HearRewards() => Await(static () =>
    {
        // Await asks this again and again, so each pass closes at most one popup, and only when it
        // has finished its animation and input is free.
        if (UIManager.CanInputLayer.CanInput && UIManager.Instance.OpenUIList is [.., not UIArena] && UIManager.Instance.OpenUIList[^1].IsAnimationEnd)
            UIManager.Instance.OpenUIList[^1].OnAndroidBackButton();
        return IsAtRest;
    });

    /// <summary>Both clocks have come so far.</summary>
    private void Come(DateTime moment)
    {
        now = moment;
        ClientTimeWatch.TakeServerTime(now.Ticks);
        world.Frames(150);
        // The opponents are old by then.
        Await(static () => IsAtRest);
    }
}
