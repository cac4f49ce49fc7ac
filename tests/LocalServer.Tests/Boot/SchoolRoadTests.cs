/*
 * Follows a student through the messenger into a meeting, spends a ticket on a school room, and
 * collects the reward for time played. WithFriend and OpenChat bring the player to a known student
 * and her chat; SkipStory gets through the scene that a meeting plays. The properties search the
 * open screens and the account again at each use, so they follow redrawn lists, but the screen
 * they search must be open. Tests that depend on the hour capture a local now in game.Clock and
 * move it themselves.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>An afternoon with the students: messages, a meeting, a ticket for a room of the school.</summary>
[Collection(World.Collection)]
public sealed class SchoolRoadTests : PlayerAtHome
{
    private const long Ren = 10001, Lounge = 101;

    /// <summary>
    /// First throws if the student isn't owned, so WithFriend has to come before any use.
    /// </summary>
    private static CharacterObject Friend => ZorvAccount.Instance.CharacterInventory.All.First(static student => student.UniqueId == Ren);

    private static IEnumerable<UIAcademyMessangerMessageUnit> Rows =>
        The<UIAcademyMessanger>().messageList.GetComponentsInChildren<UIAcademyMessangerMessageUnit>();

    /// <summary>
    /// The student is given before her rank is set, because Find looks for her among the characters
    /// already there.
    /// </summary>
    private void WithFriend(int rank) => GoHome(call =>
    {
        WinAll(call);
        call.Ledger.Give([new ParcelInfo(ParcelType.Character, Ren, 1)]);
        call.Change(Books.Characters).Find(static student => student.UniqueId == Ren)!.FavorRank = rank;
    });

    /// <summary>
    /// Starts from the lobby, so the player must be home. The row is found by the student's server
    /// id, not by its place in the list.
    /// </summary>
    private void OpenChat()
    {
        HearNews();
        The<UILobby>().GetComponentInChildren<UIAcademyMessangerIcon>()!.Tap("button");
        Await(Stands<UIAcademyMessanger>);
        var messenger = The<UIAcademyMessanger>();
        messenger.tab[MessangerDisplayType.Chat].Tap();
        messenger.studentPopulator.GetComponentsInChildren<UIAcademyMessangerStudentPopulatorUnit>()
            .First(static row => row.ServerId == Friend.ServerId).Tap("eventTrigger");
    }

    [Fact]
    public void A_student_writes_waits_for_an_answer_and_asks_for_a_meeting()
    {
        WithFriend(3);
        OpenChat();
        // The student types; then two answers are offered.
        Await(static () => Rows.Any(static row => row.answerRoot.SceneObject.ActiveInHierarchy));
        // Nothing but her one row may stand before the answer, and Single below depends on that.
        Assert.Single(Rows);
        Rows.Single().answerRoot.buttons[1].Tap();
        // The answer stands there, and she reacts to it.
        Await(static () => IsRead(1000104));
        Await(static () => !The<UIAcademyMessanger>().studentPopulator.GetComponentsInChildren<UIAcademyMessangerStudentPopulatorUnit>()
            .Exists(static row => row.ServerId == Friend.ServerId && row.notiRoot.ActiveInHierarchy));
        Assert.Single(Rows, static row => row.userMessage.SceneObject.ActiveInHierarchy);
        // What a closer bond brings comes at the next opening, one thing at a time.
        foreach (var group in new[] { 1000105, 1000106 })
        {
            // Leaving for the lobby and coming back is what brings the next group, so the loop
            // makes one full visit for 1000105 and another for 1000106.
            The<UIAcademyMessanger>().OnAndroidBackButton();
            Await(IsHome);
            OpenChat();
            Await(() => IsRead(group), 60);
        }
        Await(static () => Rows.Any(static row => row.favorRoot.SceneObject.ActiveInHierarchy));
        // Heights are taken in message order and must already be descending: 0, -120, -300 would
        // pass, while 0, -300, -120 would mean a later message stands above an earlier one.
        var lowest = Rows.OrderBy(static row => row.ItemDataIndex).Select(static row => row.Transform.LocalPosition.Y).ToArray();
        Assert.Equal(lowest.OrderDescending(), lowest);

        Rows.First(static row => row.favorRoot.SceneObject.ActiveInHierarchy).favorRoot.favorScheduleButton.Tap();
        Await(static () => The<UIAcademyMessanger>().scheduleInfo.SceneObject.ActiveInHierarchy);
        // The panel is active before it can be used, so some frames pass and input must be free
        // before the button is tapped.
        world.Frames(30);
        Await(static () => UIManager.CanInputLayer.CanInput);
        The<UIAcademyMessanger>().scheduleInfo.scheduleButton.Tap();
        Await(Stands<UIScenarioNew>);
        SkipStory();
        Await(Stands<UIRewardPopup>, 60);
        The<UIRewardPopup>().OnAndroidBackButton();
        Await(static () => Stands<UIAcademyMessanger>()
            && !Rows.Any(static row => row.favorRoot.SceneObject.ActiveInHierarchy));
        Assert.True(ZorvAccount.Instance.ChirrupInfo.HaveAttendedFavorSchedule(Ren, 1000101));
        // What was read is known after the next login.
        The<UIAcademyMessanger>().OnBack();
        Await(IsHome);
        ComeAgain();
        Assert.True(ZorvAccount.Instance.ChirrupInfo.TryGetOutlineDB(Friend.ServerId, out var outline));
        // The last group read in the loop above has to come back from the server as the latest
        // one.
        Assert.Equal(1000106, outline.LatestMessageGroupId);
    }

    /// <summary>
    /// A student without histories counts as not read, so this can be polled before the first
    /// message arrives.
    /// </summary>
    private static bool IsRead(long group) => ZorvAccount.Instance.ChirrupInfo.TryGetHistories(Friend.ServerId, out var histories)
        && histories.Exists(history => history.MessageGroupId == group && history.IsRead);

    private void SkipStory()
    {
        world.Frames(60);
        // The key does nothing while a title card stands.
        Await(static () =>
        {
            // The key is pressed again at each poll until the question appears, because a single
            // press could fall on a title card. Once the question is open no further press is
            // sent.
            if (UIManager.CanInputLayer.CanInput && !UIManager.Instance.IsOpened<UIPopup_ScenarioSkip>())
                The<UIScenarioNew>().OnAndroidBackButton();
            return Stands<UIPopup_ScenarioSkip>();
        });
        The<UIPopup_ScenarioSkip>().OnClickConfirm();
    }

    [Fact]
    public void A_ticket_leads_into_a_room_and_bond_and_place_grow()
    {
        var now = new DateTime(2026, 3, 4, 19, 0, 0);
        game.Clock = () => now;
        WithFriend(1);
        // The academy is asked for first, since the next step writes into Today and takes it as
        // present.
        Ask<AcademyGetInfoResponse>(new AcademyGetInfoRequest(), ZorvAccount.Instance.AccountInfo.SessionKey);
        AtServer(static call =>
        {
            // The student is placed in the room by hand, so the test doesn't depend on who would
            // be there that day. Her server id is read from the characters' book, so that the
            // visitor is the very student the player owns.
            call.Change(Books.Academy).Today!.ZoneVisitCharacterDBs![Lounge] =
                [new() { UniqueId = Ren, ServerId = call.Read(Books.Characters).Find(static one => one.UniqueId == Ren)!.ServerId }];
            // From 39 a single visit is enough for the rank-up screen and the rank 2 expected
            // below.
            call.Change(Books.Places).Find(static place => place.LocationId == 1)!.Exp = 39;
        });
        HearNews();
        // Rank and points are joined into one number so that a new rank counts as growth even if
        // the points start again: rank 1 with 10 points is 1010, rank 2 with none is 2000.
        var (tickets, favour) = (Tickets, Friend.FavorExp + Friend.FavorRank * 1000);
        The<UILobby>().Tap("AcademyButton");
        Await(Stands<UIAcademyLobby>);
        Await(static () => Places.First().IsOpen);
        world.Frames(60);
        Places.First().Tap("button");
        Await(Stands<UIAcademyLocation>);
        // Two rooms open before the player's eyes; then the student's balloon leads in.
        Await(static () => Balloon is { button.isColliderEnabled: true, Lock.ActiveSelf: false });
        Balloon!.Tap("button");
        Await(Stands<UIAcademyScheduleInfoPopup>);
        The<UIAcademyScheduleInfoPopup>().Tap("startSchedulebutton");
        Await(Stands<UIAcademyScheduleProgress>);
        Await(Stands<UIAcademyLocationRankUp>);
        The<UIAcademyLocationRankUp>().OnAndroidBackButton();
        // The bond screen may come before the result, so it is closed whenever a poll finds it,
        // and the wait ends with the result alone.
        Await(static () =>
        {
            if (Stands<UIFavorGrowthDirecting>())
                The<UIFavorGrowthDirecting>().OnAndroidBackButton();
            return Stands<UIAcademyScheduleResult>();
        });
        Assert.Equal(1, The<UIAcademyScheduleResult>().thumbnails.Count(static face => face.SceneObject.ActiveSelf));
        The<UIAcademyScheduleResult>().OnAndroidBackButton();
        Await(Stands<UIAcademyLocation>);
        Assert.Equal(tickets - 1, Tickets);
        Assert.True(Friend.FavorExp + Friend.FavorRank * 1000 > favour);
        Assert.Equal(2, ZorvAccount.Instance.AcademyInfo.GetLocationRank(1));
        // The third room has opened, once; the visited one is done for today.
        Await(static () => AcademyZones(103) && !ZorvAccount.Instance.AcademyInfo.CanAttendZoneSchecule(Lounge));
        // The balloon can still be tapped after the visit; the frames give a popup time to appear
        // before the test says that none did.
        Balloon!.Tap("button");
        world.Frames(30);
        Assert.False(UIManager.Instance.IsOpened<UIAcademyScheduleInfoPopup>());

        // What tells where a gift comes from leads into a room that is still free today.
        The<UIAcademyLocation>().OnAndroidBackButton();
        The<UIAcademyLobby>().OnAndroidBackButton();
        Await(IsHome);
        UIManager.Instance.OpenAsync<UIPopup_Tooltip>(static popup =>
            popup.SetData(new(ParcelType.Item, 511), The<UILobby>().GetComponentInChildren<Widget>()!, true, 1));
        Await(Stands<UIPopup_Tooltip>);
        world.Frames(30);
        // The way is picked by its localized label, since the tooltip may list several places.
        The<UIPopup_Tooltip>().GetComponentsInChildren<TooltipShortcutScrollElement>()
            .First(static way => way.placeLabel.Text == ScreenLooks.Localize("UIPopup_Tooltip_Shortcut_UIAcademyLobby"))
            .Tap("shortcutButton.button");
        Await(Stands<UIAcademyScheduleInfoPopup>);
        // At four in the morning the students move on. A player that looks at a room finds those that are there now, and may still go in.
        AtServer(static call => call.Change(Books.Academy).Today!.ZoneVisitCharacterDBs![102] = []);
        // From 4 March 19:00 this goes to 5 March 04:00. The client isn't told the time directly
        // here; the request that follows gives it the occasion to notice the new day while the
        // popup stays open.
        now = now.Date.AddDays(1).AddHours(4);
        NetworkTaskManager.Send<SessionInfoNetworkTask>();
        Await(static () => !ZorvAccount.Instance.AcademyInfo.IsOutdated && ZorvAccount.Instance.AcademyInfo.CanAttendZoneSchecule(Lounge));
        Assert.Equal(3, Tickets);
        The<UIAcademyScheduleInfoPopup>().Tap("startSchedulebutton");
        Await(Stands<UIAcademyScheduleProgress>);

        // Reads the client's own save data, where the opened rooms are noted.
        static bool AcademyZones(long zone) => ClientSaveDataRepository.Instance.Get<OpenedAcademyZones>().Contains(zone);
    }

    private static long Tickets => ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.AcademyTicket);

    private static long Gold => ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.Gold);

    private static IEnumerable<UIAcademyLocationUnit> Places => The<UIAcademyLobby>().GetComponentsInChildren<UIAcademyLocationUnit>();

    /// <summary>
    /// Null when she has no balloon in this location; the wait above treats that as not yet there.
    /// </summary>
    private static UIAcademyZoneBalloon? Balloon => The<UIAcademyLocation>().GetComponentsInChildren<UIAcademyZoneBalloon>()
        .FirstOrDefault(static balloon => balloon.CharacterId == Ren);

    [Fact]
    public void Play_time_is_paid_once_and_counts_on_after_a_login()
    {
        var now = new DateTime(2026, 3, 4, 19, 0, 0);
        game.Clock = () => now;
        GoHome();
        HearNews();
        // Time moves in steps of one minute with a request after each, so the server hears from
        // the player all along, unlike the two hours skipped below.
        void Play(int minutes)
        {
            for (var i = 0; i < minutes; i++)
            {
                now = now.AddMinutes(1);
                Ask<SessionInfoResponse>(new SessionInfoRequest(), ZorvAccount.Instance.AccountInfo.SessionKey);
            }
        }
        Play(10);
        // This seat was free.
        now = now.AddHours(2);
        ComeAgain();
        HearNews();
        Play(6);
        var gold = Gold;
        The<UILobby>().GetComponentInChildren<UICumulativeTimeRedDot>()!.Tap("button");
        Await(Stands<UICumulativeTime>);
        // Ten minutes before the login and six after it make 16, with some room on both sides. If
        // the two hours away were counted it would be about 136.
        Assert.InRange(ZorvAccount.Instance.CumulativeTimeRewardInfo.CurrentTotalElapsedTime.TotalMinutes, 15, 18);
        The<UICumulativeTime>().Tap("allReceiptButton");
        Await(Stands<UIRewardPopup>);
        The<UIRewardPopup>().OnAndroidBackButton();
        Await(Stands<UICumulativeTime>);
        Assert.Equal(gold + 5000, Gold);
        Assert.False(The<UICumulativeTime>().allReceiptButton.SceneObject.ActiveInHierarchy);
    }
}
