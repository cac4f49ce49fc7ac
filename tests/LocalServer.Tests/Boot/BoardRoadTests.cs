/*
 * Plays dice board 81503 through the client's own screens and checks what the save and the popups
 * then show. The three tests begin alike: the clock is set, GoHome prepares a player of level 12,
 * HearNews follows, and Enter opens the board, whose screen must stand before anything is asked of
 * it. The first test crosses a whole map by calling GoOn in a loop, one deed a call; the other two
 * lead the piece to a single encounter. Board reads the client's save, while AtServer and the
 * GoHome callbacks change the server's side.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>The dice journey on its screens: over the market to its box, and on to the next map.</summary>
[Collection(World.Collection)]
public sealed class BoardRoadTests : PlayerAtHome
{
    /// <summary>
    /// Set by GoOn once it has met dice in mid-throw and checked their sum. xUnit makes a new
    /// instance for each test, so it starts out false.
    /// </summary>
    private bool thrown;

    /// <summary>
    /// Looked up through the account on each use, so a wait that polls it also sees a save that was
    /// replaced meanwhile.
    /// </summary>
    private static TBGBoardSaveDB Board => ZorvAccount.Instance.TBGObject.SaveDB;

    [Fact]
    public void A_map_is_crossed_by_taps_and_the_next_one_stands_there()
    {
        game.Clock = static () => new DateTime(2026, 3, 4, 19, 0, 0);
        GoHome(static call =>
        {
            call.Ledger.Change(call.Ledger.Account).Level = 12;
            call.Change(Books.Purse).AccountLevel = 12;
            call.Change(Books.Purse).CurrencyDict[CurrencyTypes.ActionPoint] = 500;
        });
        HearNews();
        UITBGCampaign.Enter(81503);
        Await(Stands<UITBGCampaign>);
        Await(static () => The<UITBGCampaign>().Map?.MovementMap.Count > 0);
        var told = new HashSet<string>();
        // The map counts as crossed when ThemaIndex leaves 0. A journey that stalls would loop for
        // ever, so the three hundredth deed fails with the latest story.
        for (var deeds = 0; Board.ThemaIndex == 0; deeds++)
        {
            Assert.True(deeds < 300, Story);
            GoOn(told);
        }
        // The index in the save does not prove that the new map is drawn, so the wait also asks
        // for the screen itself, ways to move and more than 20 tiles.
        Await(static () => Stands<UITBGCampaign>() && The<UITBGCampaign>().Map is { MovementMap.Count: > 0, Data.Tiles.Count: > 20 });
        // Each throw was seen before it was told.
        Assert.Contains(told, static text => text.Contains("체력", StringComparison.Ordinal));
        // Without this, a run in which no pass of GoOn caught a throw would skip the check of the
        // sum unnoticed.
        Assert.True(thrown);
        UIManager.Instance.OnBack(The<UITBGCampaign>());
        Await(static () => UIManager.Instance.IsOpened<UILobby>() && UIManager.CanInputLayer.CanInput);
    }

    /// <summary>The hour that ends a day ends no encounter; the one that ends the season leads home, with a word.</summary>
    [Theory]
    [InlineData("2026-03-05 04:00:01", false)]
    [InlineData("2026-03-10 04:00:01", true)]
    public void The_board_waits_over_night_and_not_over_the_end_of_its_season(string next, bool isOver)
    {
        var morning = DateTime.Parse(next, System.Globalization.CultureInfo.InvariantCulture);
        // One minute before the turn: 04:00:01 gives 03:59:01. The clock's lambda captures this
        // variable, so assigning it later moves the time while the encounter is open.
        var now = morning.AddMinutes(-1);
        game.Clock = () => now;
        GoHome(static call =>
        {
            call.Ledger.Change(call.Ledger.Account).Level = 12;
            call.Change(Books.Purse).AccountLevel = 12;
        });
        HearNews();
        UITBGCampaign.Enter(81503);
        Await(static () => Stands<UITBGCampaign>() && The<UITBGCampaign>().Map?.MovementMap.Count > 0);
        // Takes a reachable tile that holds an active object, so that the move ends in an
        // encounter; First throws if there is none.
        var way = The<UITBGCampaign>().Map!.MovementMap.First(static way => Board.CurrentMap!.TryActiveGetInteractableObjectFromTile(way.Key, out _));
        TBGTask.ActivatedTask!.RequestMove(way.Value);
        Await(Stands<UIPopup_TBGIncounter>);
        // Kept before the time moves, because the encounter is expected to be null afterwards and
        // could no longer name its object.
        var met = Board.Encounter!.InvokerServerId;
        now = morning;
        // Ten taps at most, ended early by a closed encounter or a system popup. After a tap, 30
        // frames give a throw time to begin before its end is awaited; that wait also passes when
        // the popup is gone, as null does not match the pattern.
        for (var taps = 0; taps < 10 && Stands<UIPopup_TBGIncounter>() && !Stands<UIPopup_System>(); taps++)
        {
            The<UIPopup_TBGIncounter>().NextButton.Tap();
            Await(static () => UIManager.CanInputLayer.CanInput);
            world.Frames(30);
            Await(static () => UIManager.Instance.GetOpened<UIPopup_TBGIncounter>() is not { DiceTray.IsThrowing: true });
        }
        if (isOver)
        {
            Assert.Contains("끝났습니다", The<UIPopup_System>().Read("MessageLabels[0]"), StringComparison.Ordinal);
            The<UIPopup_System>().Tap("ConfirmButton");
            Await(static () => UIManager.Instance.OpenUIList is [UILobby, ..] && UIManager.CanInputLayer.CanInput);
        }
        else
        {
            // Played to its end past the turn of the day: no encounter is left and the object that
            // was met is no longer active.
            Assert.Equal((null, false), (Board.Encounter, Board.CurrentMap!.Objects[met].Activated));
            Assert.True(Stands<UITBGCampaign>());
        }
    }

    [Fact]
    public void A_touch_takes_what_lies_below_the_piece()
    {
        game.Clock = static () => new DateTime(2026, 3, 4, 19, 0, 0);
        GoHome(static call => call.Ledger.Change(call.Ledger.Account).Level = 12);
        HearNews();
        UITBGCampaign.Enter(81503);
        Await(Stands<UITBGCampaign>);
        var below = Board.CurrentMap!.Objects.Values.First(static item => item.ObjectInfo!.ObjectType == TBGObjectType.Random).Location;
        // Moves the piece on the server alone; the client learns of it by the sync, and the tap
        // must wait until its own save shows the new place.
        AtServer(call => call.Change(Books.Minigames).Boards[81503].Player.Location = below);
        TBGTask.ActivatedTask!.RequestSync(null);
        Await(() => Board.Player.Location == below);
        world.Tap(The<UITBGCampaign>().PixelOf(below));
        Await(Stands<UIPopup_TBGIncounter>);
    }

    private void GoOn(HashSet<string> told)
    {
        Await(static () => UIManager.CanInputLayer.CanInput && (Stands<UITBGCampaign>() || Stands<UIPopup_TBGIncounter>()));
        // The map may have changed during the wait above, after the caller's loop last looked, and
        // then nothing more may be done on the new one.
        if (Board.ThemaIndex != 0)
            return;
        var screen = The<UITBGCampaign>();
        if (Stands<UIPopup_TBGIncounter>())
        {
            var popup = The<UIPopup_TBGIncounter>();
            if (popup.DiceTray.IsThrowing)
            {
                // No button may be offered while dice roll. Afterwards the label must equal the
                // lit pips of all dice: 3 and 5 lit pips read "8".
                Assert.False(popup.ButtonSet1.ActiveInHierarchy || popup.ButtonSet2.ActiveInHierarchy);
                Await(() => !popup.DiceTray.IsThrowing);
                Assert.Equal(popup.DiceTray.SumLabel.Text, $"{popup.DiceTray.Dices.Sum(static die => die.Pips.Count(static pip => pip.ActiveSelf))}");
                thrown = true;
            }
            told.Add(popup.LabelInfoTitle.Text);
            // If neither set is shown yet, nothing is tapped and the next call looks again.
            if (popup.ButtonSet2.ActiveInHierarchy)
                popup.FightButton.Tap();
            else if (popup.ButtonSet1.ActiveInHierarchy)
                popup.NextButton.Tap();
            world.Frames(5);
        }
        else if (Board.Player.IsDead)
        {
            screen.PlayerHealth.ReviveButton.Tap();
            Await(static () => !Board.Player.IsDead);
        }
        else if (screen.Map is { MovementMap.Count: > 0 } map)
        {
            // What waits comes first, enemies before all.
            var goal = map.MovementMap.OrderByDescending(way => Board.CurrentMap!.TryActiveGetInteractableObjectFromTile(way.Key, out var found)
                ? found.IsBlockingPlayer ? 2 : 1 : 0).ThenByDescending(static way => way.Value.Count).First();
            // Tiles rank 2 for an object that blocks the player, 1 for another active object and 0
            // for none; equal ranks go to the longer way. A blocking object one step off thus
            // beats bare ground five steps off.
            TBGTask.ActivatedTask!.RequestMove(goal.Value);
            world.Frames(10);
        }
        else
        {
            world.Frames(1);
        }
    }
}
