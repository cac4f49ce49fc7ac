using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>A room runs out, a day begins and the season ends, all while the player stands in the raid's lobby.</summary>
[Collection(World.Collection)]
public sealed class RaidHoursRoadTests : PlayerAtHome
{
    private const long Boss = 30201;

    private DateTime now = new(2026, 3, 4, 23, 0, 0);

    private static string Tickets => The<UIRaidLobby>().TicketCount.Text;

    private static bool IsAtRest => UIManager.Instance.OpenUIList is [UIRaidLobby { IsAnimationEnd: true }] && UIManager.CanInputLayer.CanInput;

    [Fact]
    public void Room_day_and_season_end_and_each_is_told_once()
    {
        game.Clock = () => now;
        GoHome(static call =>
        {
            call.Ledger.Give([new ParcelInfo(ParcelType.AccountExp, 1, 100_000)]);
            WinAll(call);
            StandReadyFor(call, EchelonType.Raid);
        });
        HearNews();
        // Somebody has fought there, and left the boss with half of his health.
        var key = ZorvAccount.Instance.AccountInfo.SessionKey;
        var room = Ask<RaidCreateBattleResponse>(new RaidCreateBattleRequest { RaidUniqueId = Boss }, key).RaidDB!;
        AtServer(static call =>
        {
            var boss = call.Change(Books.Raid).Room!.RaidBossDBs![0];
            boss.BossCurrentHP /= 2;
        });
        Open<UIWork>();
        The<UIWork>().raidButton.Tap();
        Await(() => IsAtRest && Row.ReEnterButton.SceneObject.ActiveInHierarchy);
        Assert.StartsWith("3/", Tickets, StringComparison.Ordinal);

        Come(room.End.AddSeconds(5));
        Await(Stands<UIPopup_RaidNewRecord_Default>);
        The<UIPopup_RaidNewRecord_Default>().OnAndroidBackButton();
        Await(() => IsAtRest && Row.EnterButton.SceneObject.ActiveInHierarchy);
        Rest();

        Come(new(2026, 3, 5, 4, 0, 5));
        Rest();
        Assert.StartsWith("6/", Tickets, StringComparison.Ordinal);

        // A player that still chooses a team is refused, and finds the lobby as it is by then.
        Row.EnterButton.Tap();
        Await(Stands<UIPopup_RaidEnter>);
        The<UIPopup_RaidEnter>().EnterButton.Tap();
        Await(static () => Stands<UIFormation>() && The<UIFormation>().UIEchelonInfo is { Init: true, SavesRunning: 0 });
        Come(new(2026, 3, 6, 4, 0, 5));
        The<UIFormation>().Tap("ActionButton");
        // The team has room for others.
        Await(Stands<UIPopup_System>);
        The<UIPopup_System>().OkButton.Tap();
        Await(Stands<UIPopup_RaidEnterCheck>);
        The<UIPopup_RaidEnterCheck>().OkButton.Tap();
        Await(Stands<UIPopup_System>);
        The<UIPopup_System>().Tap("ConfirmButton");
        Await(static () => !UIManager.Instance.IsOpened<UIPopup_System>() && UIManager.CanInputLayer.CanInput);
        if (Stands<UIFormation>())
            The<UIFormation>().OnAndroidBackButton();
        Await(static () => IsAtRest && The<UIRaidLobby>().SettlementObject.ActiveInHierarchy);
        Rest();

        // The settlement ends without a touch.
        Come(ZorvAccount.Instance.RaidObject.RaidLobbyInfo!.SettlementEndDate.AddSeconds(5));
        Await(static () => IsAtRest && The<UIRaidLobby>().EmptyObject.ActiveInHierarchy);
        Rest();
        Assert.Contains("03/15 04:00", The<UIRaidLobby>().CloseCenterLabel.Text, StringComparison.Ordinal);

        // Behind the calendar's last season no other is promised, least of all one that is over.
        Come(new(2031, 1, 12, 20, 0, 0));
        Return();
        UIManager.Instance.OpenAsync<UIRaidLobby>();
        Await(static () => IsAtRest);
        Assert.Equal(("바다가 잔잔합니다.", "-"), (The<UIRaidLobby>().CloseCenterLabel.Text, The<UIRaidLobby>().SeasonTo.Text));
    }

    private static UIRaidRoomList_New Row =>
        The<UIRaidLobby>().GetComponentsInChildren<UIRaidRoomList_New>().First(static row => row.StageId == Boss);

    /// <summary>Nothing more is told.</summary>
    private void Rest()
    {
        world.Frames(600);
        Assert.True(IsAtRest, Story);
    }

    /// <summary>Both clocks have come so far.</summary>
    private void Come(DateTime moment)
    {
        now = moment;
        ClientTimeWatch.TakeServerTime(now.Ticks);
        world.Frames(90);
    }
}
