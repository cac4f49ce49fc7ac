/*
 * Plays the time attack mode through its screens, from the lobby to the payment. Prepare fills the
 * books with students and one team per battle; OpenLobby and OpenRoom then lead to a room that can
 * be played. Fight runs one battle with a given team, using ChooseEasiest to reach the formation
 * and ComeBack to return from the victory screen. Some tests move the clock by a day to let a room
 * expire. State and Gold are read from the account at each use, so a value needed for comparison
 * must be kept beforehand.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>A room against the clock: three battles by different students, one payment, and the short way afterwards.</summary>
[Collection(World.Collection)]
public sealed class TimeAttackRoadTests : PlayerAtHome
{
    private const int Battles = 3;

    private static TimeAttackDungeonObject State => ZorvAccount.Instance.TimeAttackObject;

    private static long Gold => ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.Gold);

    /// <summary>Three teams that share no student.</summary>
    private static void Prepare(ServerCall call)
    {
        // Gives the experience, three tickets and the ten students 10001 to 10010.
        call.Ledger.Give([new ParcelInfo(ParcelType.AccountExp, 1, 100_000), new ParcelInfo(CurrencyTypes.TimeAttackDungeonTicket, 3),
            .. Enumerable.Range(10001, 10).Select(static id => new ParcelInfo(ParcelType.Character, id, 1))]);
        foreach (var student in call.Change(Books.Characters))
            student.Level = 60;
        // Only the main squad can fill these slots, so the others are dropped before the teams are
        // cut.
        var strikers = call.Read(Books.Characters)
            .Where(static student => DataManager.Need<CharacterData>().GetCharacterData(student.UniqueId).SquadType == SquadType.Main)
            .Select(static student => student.ServerId);
        // Cuts the strikers into threes: eight would give teams of 3, 3 and 2. The last then gets
        // 0 in its third slot, like the unused fourth, but team[1] means that at least two are
        // needed. Numbers start at 1, which is why Fight waits for team + 1.
        foreach (var (i, team) in strikers.Chunk(3).Take(Battles).Index())
            call.Change(Books.Echelons).Add(new EchelonDB(call.Account)
            {
                EchelonType = EchelonType.TimeAttack,
                EchelonNumber = i + 1,
                LeaderServerId = team[0],
                MainSlotServerIds = [team[0], team[1], team.ElementAtOrDefault(2), 0],
                SupportSlotServerIds = [0, 0],
            });
    }

    /// <summary>
    /// Gold must not change before any of the three battles; the payment comes only when the room
    /// is closed by the last. The sweep must then pay the same amount once more, hence twice paid.
    /// </summary>
    [Fact]
    public void A_room_is_played_out_paid_once_and_swept()
    {
        GoHome(Prepare);
        OpenLobby();
        OpenRoom();
        var before = Gold;
        for (var i = 0; i < Battles; i++)
        {
            Assert.Equal(before, Gold);
            Fight(i);
        }
        var paid = Gold - before;
        Assert.True(paid > 0 && !State.AnyRoomOpened);

        EnterPlace();
        The<UITimeAttackLobby>().detailbottom.Tap("sweepButton");
        Await(Stands<UIPopup_TimeAttackSweep>);
        The<UIPopup_TimeAttackSweep>().stageSweep.Tap("startButton");
        Confirm();
        Await(() => Gold == before + 2 * paid);
    }

    /// <summary>
    /// One of three battles is fought, then a day passes. Entering the lobby must settle the
    /// expired room and show its result.
    /// </summary>
    [Fact]
    public void A_room_that_was_forgotten_is_paid_at_the_next_visit()
    {
        GoHome(Prepare);
        OpenLobby();
        OpenRoom();
        Fight(0);
        var gold = Gold;
        game.Clock = static () => DateTime.Now.AddDays(1);
        ComeAgain();
        TaskManager.Instance.StartRoutine(State.Co_EnterTimeAttackDungeonLobby());
        Await(Stands<UIPopup_TimeAttackResult>);
        Assert.True(Gold > gold && !State.AnyRoomOpened);
    }

    [Fact]
    public void A_battle_that_outlasts_its_room_is_shown_without_points()
    {
        GoHome(Prepare);
        OpenLobby();
        OpenRoom();
        ChooseEasiest();
        Await(IsReady);
        The<UIFormation>().Tap("ActionButton");
        Await(Stands<UIBattle>, 60);
        // Moved while the battle runs, so it was entered in time but ends after the room has
        // expired.
        game.Clock = static () => DateTime.Now.AddDays(1);
        Await(static () => Stands<UIVictory>() && The<UIVictory>().showResultButton.isColliderEnabled, 120);
        Assert.True(The<UIVictory>().TimeAttackDisplay.timeoutResultRoot.ActiveSelf);
        ComeBack();
    }

    [Fact]
    public void A_student_of_a_neighbour_fights_and_is_paid_for()
    {
        GoHome(static call =>
        {
            Prepare(call);
            // The fee is taken from this gold.
            call.Ledger.Give([new ParcelInfo(CurrencyTypes.Gold, 500_000)]);
        });
        OpenLobby();
        OpenRoom();
        var gold = Gold;
        ChooseEasiest();
        Await(IsReady);
        Borrow(10005);
        // Kept now, because the formation is gone once the battle is over and the history is
        // compared with this id.
        var lent = The<UIFormation>().UIEchelonInfo.AssistUse!;
        The<UIFormation>().Tap("ActionButton");
        Await(static () => The<UIFormation>().uIFormation_AssistNoticePopup!.SceneObject.ActiveInHierarchy);
        The<UIFormation>().uIFormation_AssistNoticePopup!.okButton.Tap();
        ComeBack();
        // Gold falls by exactly the fee of 2,000, as the room is not yet played out and pays
        // nothing.
        Assert.Equal(gold - 2_000, Gold);
        Assert.Contains(State.RoomDBs!.Values.Single().BattleHistoryDBs!.Single().MainCharacterDBs, fighter => fighter.IsAssist
            && fighter.ServerId == lent.CharacterDBId);

        // One a room: the next is refused before anything is paid.
        gold = Gold;
        ChooseEasiest();
        Await(IsReady);
        The<UIFormation>().TabController.SetTab(1);
        Await(static () => IsReady() && The<UIFormation>().UIEchelonInfo.EchelonEntityId == 2);
        // The borrowed student must not already stand in the second team, so 10003 is taken if
        // 10002 does.
        Borrow(The<UIFormation>().UIEchelonInfo.Positions.Any(static position => position.Occupant?.UniqueId == 10002) ? 10003 : 10002);
        Assert.NotNull(The<UIFormation>().UIEchelonInfo.AssistUse);
        The<UIFormation>().Tap("ActionButton");
        // The refusal comes as a popup instead of a battle, and the gold is still what it was.
        Await(Stands<UIPopup_System>);
        Assert.Equal(gold, Gold);
    }

    private void Borrow(long student)
    {
        The<UIFormation>().UIEchelonInfo.Tap("EditButton");
        Await(Stands<UIPopup_Formation_CharEdit>);
        var editor = The<UIPopup_Formation_CharEdit>();
        editor.SetMyOrAssistFilterTab(UIPopup_Formation_CharEdit.AssistFilterTabIndex);
        // The neighbours' students appear only after the tab has changed, so the slot is searched
        // again on each poll.
        Await(() => Offer() != null && UIManager.CanInputLayer.CanInput);
        Offer()!.button.Tap();
        editor.Tap("OkButton");
        Await(() => !UIManager.Instance.IsOpened<UIPopup_Formation_CharEdit>() && IsReady());

        // Looks for a slot that holds the wanted student and carries an AssistDB, which tells a
        // lent student from one's own of the same id. Null while none is there.
        UIPopupFormationCharSlot? Offer() =>
            editor.GetComponentsInChildren<UIPopupFormationCharSlot>()
            .FirstOrDefault(slot => slot.slotInfo?.Character is { AssistDB: not null } lent && lent.UniqueId == student);
    }

    private void OpenLobby()
    {
        UIManager.Instance.OpenAsync<UITimeAttackLobby>();
        Await(Stands<UITimeAttackLobby>);
        EnterPlace();
    }

    /// <summary>
    /// Separate from OpenLobby because after the last battle the lobby already stands and only the
    /// place has to be entered again. Ends when the lobby's opening sequence is over and its list
    /// is active.
    /// </summary>
    private void EnterPlace()
    {
        The<UITimeAttackLobby>().Tap("OpenSlot.enterButton");
        Await(static () => The<UITimeAttackLobby>() is { IsSequencing: false, listObject.ActiveSelf: true });
    }

    private void OpenRoom()
    {
        The<UITimeAttackLobby>().detailbottom.Tap("createButton");
        Await(Stands<UIPopup_TimeAttackCreateCheck>);
        The<UIPopup_TimeAttackCreateCheck>().Tap("confirmButton");
        // Waits for the account to know the room as well as for the lobby, since the battles need
        // both.
        Await(static () => State.AnyPlayableRoom && Stands<UITimeAttackLobby>());
    }

    private void Confirm()
    {
        Await(Stands<UIPopup_System>);
        The<UIPopup_System>().OkButton.Tap();
    }

    private void ChooseEasiest()
    {
        The<UITimeAttackLobby>().GetComponentInChildren<UITimeAttack_DifficultyListItem>()!.Tap("enterButton");
        Await(Stands<UIPopup_TimeAttackEnter>);
        The<UIPopup_TimeAttackEnter>().Tap("enterButton");
    }

    /// <summary>
    /// Plays one battle with the team of this index, counted from 0. The tab is changed only when
    /// the formation is ready, and the start waits until the matching team is shown, or the
    /// previous one would be sent.
    /// </summary>
    private void Fight(int team)
    {
        ChooseEasiest();
        Await(IsReady);
        The<UIFormation>().TabController.SetTab(team);
        Await(() => IsReady() && The<UIFormation>().UIEchelonInfo.EchelonEntityId == team + 1);
        The<UIFormation>().Tap("ActionButton");
        ComeBack();
    }

    private void ComeBack()
    {
        // The button exists before it can be pressed, so its collider is awaited too.
        Await(static () => Stands<UIVictory>() && The<UIVictory>().showResultButton.isColliderEnabled, 120);
        The<UIVictory>().Tap("showResultButton");
        // Polls for both ways back: it presses the confirm button if that appears and ends once
        // the lobby stands without a loading screen.
        Await(static () =>
        {
            // Only the last battle has rewards to look at.
            if (Stands<UIVictory>() && The<UIVictory>().confirmButton.SceneObject.ActiveInHierarchy)
                The<UIVictory>().Tap("confirmButton");
            return Stands<UITimeAttackLobby>() && !UIManager.Instance.IsOpened<UILoading>();
        }, 60);
    }

    /// <summary>
    /// A formation with a save still running would start with a team the server doesn't know yet,
    /// so no save may be open.
    /// </summary>
    private static bool IsReady() => Stands<UIFormation>() && The<UIFormation>().UIEchelonInfo is { Init: true, SavesRunning: 0 };
}
