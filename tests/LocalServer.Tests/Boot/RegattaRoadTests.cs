/*
 * Plays an event's dice board, its timed sub-event and an interrupted battle through the client's
 * screens, with the server's data prepared beforehand. The tests start with Begin, which sets the
 * clock, brings the player home with a prepared account and opens the event. From there they tap,
 * wait with Await until the expected screen stands, and compare what ZorvAccount or the lobby
 * shows. The field now is the shared state: the game's clock reads it, so assigning it moves that
 * clock, while the client's clock has to be told separately.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>A regatta of the archive: its board of buoys, and the fog that comes over it for an hour.</summary>
[Collection(World.Collection)]
public sealed class RegattaRoadTests : PlayerAtHome
{
    private const long Regatta = 827, Fog = 828, Oars = 8270, Dice = 8271, SureDice = 8272, Whistles = 8273;

    /// <summary>
    /// xUnit makes a new instance for each test, so a test that moves this doesn't disturb the next
    /// one.
    /// </summary>
    private DateTime now = new(2026, 3, 14, 12, 0, 0);

    /// <summary>
    /// The clock is set before GoHome, so the login already happens at the test's time. The
    /// callback runs prepare after WinAll, so what a test writes there has the last word.
    /// </summary>
    private void Begin(Action<ServerCall> prepare)
    {
        game.Clock = () => now;
        GoHome(call =>
        {
            WinAll(call);
            prepare(call);
        });
        HearNews();
        OpenEvent(Regatta);
    }

    [Fact]
    public void A_lap_over_the_board_ends_with_its_reward()
    {
        // Ten sure dice are the starting stock against which the 9 at the end of the test is
        // measured.
        Begin(static call => call.Ledger.Give([new ParcelInfo(ParcelType.Item, Dice, 10), new ParcelInfo(ParcelType.Item, SureDice, 10)]));
        The<UIEventLobby>().Tap("menuController.menuItems[0].button");
        AwaitScreen<UISportsDiceRace>();
        Assert.Equal(4, The<UISportsDiceRace>().GetComponentsInChildren<DiceRaceShow>(includeInactive: true).Count);
        // Six ahead somebody greets her; six more end the lap.
        for (var turn = 1; turn <= 2; turn++)
        {
            // The list counts from zero, so entry 5 is the throw of six: after it Node is 6.
            The<UISportsDiceRace>().Tap("confirmDiceInfo.confirmDiceItems[5].selectButton");
            Await(Stands<UIPopup_System>);
            The<UIPopup_System>().OkButton.Tap();
            Await(Stands<UIRewardPopup>);
            AwaitScreen<UISportsDiceRace>();
            // Turn 1 gives (6 % 12, 1 / 2) = (6, 0), and turn 2 gives (12 % 12, 2 / 2) = (0, 1).
            // The node wraps at twelve and integer division counts the finished laps.
            Assert.Equal((turn * 6 % 12, turn / 2), (Race.Node, Race.LapCount));
        }
        The<UISportsDiceRace>().Tap("diceRaceRewardInfoButton");
        Await(Stands<UIPopup_DiceRaceReward>);
        The<UIPopup_DiceRaceReward>().Tap("diceRaceRewardReceiveButton");
        Await(Stands<UIRewardPopup>);
        Assert.Equal((1, 9), (Race.ReceiveRewardLapCount, ZorvAccount.Instance.ItemInventory.GetCountSum(SureDice)));
    }

    private static EventContentDiceRaceDB Race => ZorvAccount.Instance.EventContentDiceRaceObject.EventContentDiceRace!;

    [Fact]
    public void The_fog_lifts_while_the_player_stands_in_it()
    {
        // The fog is written as already active and last changed at the present moment, so its hour
        // begins with the test.
        Begin(call =>
        {
            call.Ledger.Give([new ParcelInfo(ParcelType.Item, Whistles, 3), new ParcelInfo(ParcelType.Item, Oars, 60)]);
            call.Change(Books.Event(Regatta)).Change = new()
            {
                EventContentId = Fog,
                ChangeFlag = true,
                ChangeCount = 2,
                AccumulateChangeCount = 1,
                LastUpdateDate = now,
            };
        });
        var lobby = The<UIEventLobby>();
        Assert.True(lobby.subEventPlayTime.ActiveInHierarchy);
        // The points of the fog are counted in the regatta.
        var points = lobby.GetComponentInChildren<UIEventLobbyContentController_StageList_EventItem>()!;
        Assert.Equal(("60/350", true), (points.eventItemRewardSliderLabel.Text, points.eventItemRewardRedDot.ActiveSelf));
        // One minute past the hour. Assigning now moves the game's clock, and TakeServerTime
        // brings the client to the same moment; with one of them left behind the two would
        // disagree about the fog.
        now = now.AddMinutes(61);
        ClientTimeWatch.TakeServerTime(now.Ticks);
        Await(Stands<UIPopup_System>);
        The<UIPopup_System>().Tap("ConfirmButton");
        // The lobby has to be the first open screen and input has to be free before the event can
        // be opened again.
        Await(static () => UIManager.Instance.OpenUIList is [UILobby, ..] && UIManager.CanInputLayer.CanInput);
        OpenEvent(Regatta);
        Assert.False(lobby.subEventPlayTime.ActiveInHierarchy);
        Assert.True(lobby.subEventApChargeGauge.ActiveInHierarchy);
    }

    /// <summary>The lobby tells the whistles of the changes that came since the last look.</summary>
    [Fact]
    public void A_broken_off_battle_goes_on_with_the_changes_that_were_told()
    {
        // ChangeFlag stays unset here: two changes are already on record when the battle begins,
        // and that 2 is what the last assertion looks for.
        Begin(call =>
        {
            StandReadyFor(call, EchelonType.EventContent);
            call.Change(Books.Event(Regatta)).Change = new()
            {
                EventContentId = Fog,
                ChangeCount = 2,
                AccumulateChangeCount = 2,
                LastUpdateDate = now,
            };
        });
        DataManager.Need<EventContentData>().TryGetStageInfo(82701, out var stage);
        TaskManager.Instance.GetOrAddTask<EventContentTask>().RequestEnterMainGroundStage(stage!, 1);
        Await(Stands<UIBattle>, 60);
        ComeAgain(Stands<UIPopup_System>);
        // A client that was started anew remembers none.
        ZorvAccount.Instance.EventInfo.Forget();
        The<UIPopup_System>().OkButton.Tap();
        Await(Stands<UIBattle>, 60);
        // Forget has emptied the client's memory before the popup was confirmed, so this 2 has to
        // have come back with the resumed battle.
        Assert.Equal(2, ZorvAccount.Instance.EventInfo.PerSubEventChangeCount);
    }
}
