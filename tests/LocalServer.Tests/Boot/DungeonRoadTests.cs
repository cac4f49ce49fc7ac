/*
 * Plays daily and school dungeons the way a player does, from a stage's row in the list to the
 * list again. A test that depends on the day sets game.Clock first; then GoHome prepares the
 * account through a ServerCall, a screen is opened, and Await holds each step until the screen
 * before it is ready. Win carries the whole way through popup, formation, battle and victory for
 * three of the tests, with the account that Prepare leaves. Stages are picked by their position in
 * the list, so the tests lean on the order of its rows.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>Dungeons, from their lists through their battles and back.</summary>
[Collection(World.Collection)]
public sealed class DungeonRoadTests : PlayerAtHome
{
    /// <summary>Old enough for every dungeon, with tickets, and a team for each.</summary>
    private static void Prepare(ServerCall call)
    {
        call.Ledger.Give([new ParcelInfo(ParcelType.AccountExp, 1, 100_000)]);
        foreach (var type in new[] { EchelonType.WeekDungeonChaserA, EchelonType.WeekDungeonChaserB, EchelonType.WeekDungeonChaserC,
            EchelonType.WeekDungeonBlood, EchelonType.WeekDungeonFindGift, EchelonType.SchoolDungeonA, EchelonType.TimeAttack })
            StandReadyFor(call, type);
    }

    /// <summary>
    /// Rows count from 0 in the order in which the screen yields its units. ElementAt throws if the
    /// list has fewer rows, so a list must stand before it is asked for one.
    /// </summary>
    private static UIWeekDungeonStageUnit Row<T>(int index) where T : DungeonStageSelect =>
        The<T>().GetComponentsInChildren<UIWeekDungeonStageUnit>().ElementAt(index);

    /// <summary>
    /// The list holds a single school, so the rows 0 and 1 that Win looks at are neighbouring
    /// stages of the same dungeon.
    /// </summary>
    [Fact]
    public void A_school_s_dungeon_is_won_and_opens_the_next() =>
        Win<UISchoolDungeonStageSelect>(static screen => screen.SetData(SchoolDungeonType.SchoolA));

    /// <summary>
    /// No clock is set here, so the kinds in the list depend on the day. They are asked for inside
    /// the callback, which Win runs after GoHome, and Prepare has teams ready for chases, blood and
    /// gifts alike.
    /// </summary>
    [Fact]
    public void A_dungeon_of_the_day_is_won_and_opens_the_next() =>
        Win<UIWeekDungeonStageSelect>(static screen =>
            screen.SetData(DataManager.Need<WeekDungeonData>().GetOpenWeekDungeonTypes(ServerClock.Now)));

    /// <summary>
    /// One minute before the change the list and the popup open as usual. At the change itself the
    /// enter button brings a system popup, and confirming it closes the list and leads home.
    /// </summary>
    [Fact]
    public void Whoever_looks_at_a_list_while_the_day_changes_is_told_and_led_back()
    {
        (WeekDungeonType Type, DateTime Change) closing;
        // FindClosing reads through DataManager, and GoHome has not run yet, so the sample tables
        // are put in use for just this block. The result leaves it through a variable declared
        // outside.
        using (SampleWorld.Tables.Use())
            closing = FindClosing();
        var (type, change) = closing;
        var now = change.AddMinutes(-1);
        // The lambda captures the variable and not its value: assigning now further down moves the
        // clock without setting it again.
        game.Clock = () => now;
        GoHome(Prepare);
        UIManager.Instance.OpenAsync<UIWeekDungeonStageSelect>(screen => screen.SetData([type]));
        Await(Stands<UIWeekDungeonStageSelect>);
        Row<UIWeekDungeonStageSelect>(0).enterButton.Tap();
        Await(Stands<UIWeekDungeonEnterPopup>);
        now = change;
        // The request only brings an exchange with the server after the clock has moved; its items
        // are not looked at. The local is never assigned again, so the wait below can end only
        // because the task itself compares equal to null once it is gone.
        var anything = NetworkTaskManager.CreateTask<ItemListNetworkTask>();
        NetworkTaskManager.Request(anything);
        Await(() => anything == null);
        The<UIWeekDungeonEnterPopup>().Tap("enterButton");
        Await(Stands<UIPopup_System>);
        The<UIPopup_System>().OnConfirmButtonClicked();
        Await(static () => IsHome() && !UIManager.Instance.IsOpened<UIWeekDungeonStageSelect>());

        // A battle that outlasts the day leads back to the list as well. Only stages lock each other there.
        UIManager.Instance.OpenAsync<UIWeekDungeonStageSelect>(screen => screen.SetData([type]));
        Await(Stands<UIWeekDungeonStageSelect>);
        // The clock still stands at the change, so this kind is closed by now, yet its first row
        // looks open. The refusal comes with the tap and cannot be read from the row.
        Assert.True(Row<UIWeekDungeonStageSelect>(0).able.ActiveSelf && Row<UIWeekDungeonStageSelect>(1).disable.ActiveSelf);
        Row<UIWeekDungeonStageSelect>(0).enterButton.Tap();
        Await(Stands<UIPopup_System>);
        The<UIPopup_System>().OnConfirmButtonClicked();
        Await(static () => IsHome() && !UIManager.Instance.IsOpened<UIWeekDungeonStageSelect>());
    }

    /// <summary>
    /// Both lobbies are visited by one player in one session. The second must still explain itself,
    /// so having seen the explanation of chases must not count for schools.
    /// </summary>
    [Fact]
    public void The_first_visit_to_chases_and_to_schools_explains_them()
    {
        GoHome(static call =>
        {
            Prepare(call);
            WinAll(call);
        });
        VisitTwice<UIWeekDungeonLobby>(static screen => screen.Initialize(ContentType.Chaser));
        VisitTwice<UISchoolDungeonLobby>(static _ => { });
    }

    /// <summary>
    /// Opens the same screen twice. The first round has to meet the information popup and closes
    /// it; the second has to reach the screen without one.
    /// </summary>
    private void VisitTwice<T>(Action<T> prepare) where T : UIBase
    {
        foreach (var isFirst in new[] { true, false })
        {
            UIManager.Instance.OpenAsync(prepare);
            if (isFirst)
            {
                Await(Stands<UIInformationPopup>);
                The<UIInformationPopup>().OnBack();
            }
            Await(Stands<T>);
            // A popup that comes late would slip past an immediate check, so it gets thirty frames
            // to appear before its absence is asserted.
            world.Frames(30);
            Assert.False(UIManager.Instance.IsOpened<UIInformationPopup>());
            The<T>().OnBack();
            // The next round opens the same screen, so this one must be gone and input free again
            // first.
            Await(static () => !UIManager.Instance.IsOpened<T>() && UIManager.CanInputLayer.CanInput);
        }
    }

    /// <summary>Until then no hint leads there.</summary>
    [Fact]
    public void The_first_hunt_for_gifts_begins_with_its_story()
    {
        // A Saturday.
        game.Clock = static () => new DateTime(2026, 3, 7, 12, 0, 0);
        GoHome(static call =>
        {
            Prepare(call);
            var story = DataManager.GetTable<ContentsScenarioExcelTable>().Rows()
                .First(static row => row.Id == XXHashService.CalculateHash("WeekDungeon_FindGift_Enter")).GetScenarioGroupIdArray();
            // Taking the story's groups out of the record makes this a first visit, whatever the
            // account had read before. The shortcut counts as closed only while they are missing,
            // as the assertion after GoHome shows.
            call.Change(Books.Stories).Groups.RemoveAll(group => story.Contains(group.ScenarioGroupUqniueId));
        });
        Assert.False(WeekDungeonTask.IsOpenForShortcut(WeekDungeonType.FindGift));
        UIManager.Instance.OpenAsync<UIWeekDungeonStageSelect>(static screen => screen.SetData([WeekDungeonType.FindGift]));
        // The condition acts as well as looks: each check touches a standing story once, which
        // carries it to its end. The list must also be active in the scene again, not merely
        // stand.
        Await(static () =>
        {
            if (UIManager.Instance.Get<UIScenarioNew>() is { IsStanding: true } story)
                story.OnTouch();
            return WeekDungeonTask.IsOpenForShortcut(WeekDungeonType.FindGift) && Stands<UIWeekDungeonStageSelect>()
                && The<UIWeekDungeonStageSelect>().SceneObject.ActiveInHierarchy;
        }, 60);
        Assert.True(Row<UIWeekDungeonStageSelect>(0).able.ActiveSelf);
    }

    [Fact]
    public void A_chase_names_the_schools_that_it_favours_and_begins_at_the_newest_stage()
    {
        // A Monday.
        game.Clock = static () => new DateTime(2026, 3, 2, 12, 0, 0);
        // Filled in by the callback that GoHome runs, because the open kinds are known only from
        // the tables and the server's time there.
        var type = default(WeekDungeonType);
        GoHome(call =>
        {
            Prepare(call);
            WinAll(call);
            var dungeons = DataManager.Need<WeekDungeonData>();
            type = dungeons.GetOpenWeekDungeonTypes(call.Now)
                .First(static open => open is WeekDungeonType.ChaserA or WeekDungeonType.ChaserB or WeekDungeonType.ChaserC);
            // Each stage of the kind gets a clear, so none is left locked behind another and the
            // newest is the last row, not the first.
            call.Change(Books.Stages).WeekDungeons.AddRange(dungeons.FindDungeons(type)
                .Select(row => new WeekDungeonStageHistoryDB
                {
                    AccountServerId = call.Account,
                    StageUniqueId = row.StageId,
                    StarGoalRecord = new() { [StarGoalType.Clear] = 1 },
                }));
        });
        // The clears were written at the server. The list is fetched and awaited before the screen
        // opens, so that its rows are built with them.
        var visit = NetworkTaskManager.CreateTask<WeekDungeonListNetworkTask>();
        NetworkTaskManager.Request(visit);
        Await(() => visit == null);
        UIManager.Instance.OpenAsync<UIWeekDungeonStageSelect>(screen => screen.SetData([type]));
        Await(Stands<UIWeekDungeonStageSelect>);
        var texts = The<UIWeekDungeonStageSelect>().GetComponentsInChildren<Label>().ConvertAll(static label => label.Text);
        var schools = SkillService.GetWeekDungeonGroupBuffs(type)!.Select(static buff => UIService.GetSchoolNameInCollection(buff.School));
        // Except leaves the favoured schools whose names stand in no label. Other texts on the
        // screen do no harm.
        Assert.Empty(schools.Except(texts));
        var newest = The<UIWeekDungeonStageSelect>().GetComponentsInChildren<UIWeekDungeonStageUnit>()[^1];
        Assert.True(newest.GetComponentInParent<ScrollView>()!.Panel.Shows(newest.Transform.Position), "the newest stage must be looked for");
    }

    /// <summary>A kind that is open today and closed tomorrow, and the moment between.</summary>
    private static (WeekDungeonType Type, DateTime Change) FindClosing()
    {
        var dungeons = DataManager.Need<WeekDungeonData>();
        // The search has no upper bound and ends only by returning. It compares noon with the next
        // noon; sixteen hours after noon is 04:00 the next morning, so a kind open on 2 March and
        // closed on 3 March gives 3 March, 04:00.
        for (var day = new DateTime(2026, 3, 2, 12, 0, 0); ; day = day.AddDays(1))
            foreach (var type in dungeons.GetOpenWeekDungeonTypes(day).Except(dungeons.GetOpenWeekDungeonTypes(day.AddDays(1))))
                return (type, day.AddHours(16));
    }

    /// <summary>What lies hidden there is found one after the other.</summary>
    [Fact]
    public void A_hunt_for_gifts_gives_what_was_found()
    {
        // A Saturday.
        game.Clock = static () => new DateTime(2026, 3, 7, 12, 0, 0);
        // The gifts are counted inside the callback, after GoHome, so the number is the stock just
        // before the battle. The boxes are a set because the watch runs at each check and meets
        // the same ones repeatedly.
        var (items, boxes) = (0L, new HashSet<DropItemBoxVisual>());
        Win<UIWeekDungeonStageSelect>(screen =>
        {
            items = Gifts();
            screen.SetData([WeekDungeonType.FindGift]);
        }, () => boxes.UnionWith(Scenes.FindAll<DropItemBoxVisual>()));
        Assert.Equal(items + 3, Gifts());
        Assert.Equal(3, boxes.Count);
        Assert.All(boxes, static box => Assert.True(box == null, "a box stays"));
        // The way back leads to the missions of the day; it had led to the chases.
        Assert.Equal(ContentType.WeekDungeon, UIManager.Instance.Get<UIWeekDungeonLobby>()?.Type);

        // Two items are summed, so the test holds whichever of them a box contains.
        static long Gifts() => ZorvAccount.Instance.ItemInventory.GetCountSum(500) + ZorvAccount.Instance.ItemInventory.GetCountSum(501);
    }

    /// <summary>
    /// The kind must be unplayed: row 0 open and row 1 locked is asserted first, or the opened row
    /// at the end would prove nothing. fill runs after GoHome and may read the account; watch runs
    /// at each check for the battle's end and so sees the scene while the battle lasts.
    /// </summary>
    private void Win<T>(Action<T> fill, Action? watch = null) where T : DungeonStageSelect
    {
        GoHome(Prepare);
        UIManager.Instance.OpenAsync(fill);
        Await(Stands<T>);
        Assert.True(Row<T>(0).able.ActiveSelf && Row<T>(1).disable.ActiveSelf);
        Row<T>(0).enterButton.Tap();
        Await(Stands<UIWeekDungeonEnterPopup>);
        The<UIWeekDungeonEnterPopup>().Tap("enterButton");
        Await(Stands<UIFormation>);
        The<UIFormation>().Tap("ActionButton");
        Await(() =>
        {
            watch?.Invoke();
            // The victory screen stands before its button takes touches, and a tap before that
            // would be lost.
            return Stands<UIVictory>() && The<UIVictory>().showResultButton.isColliderEnabled;
        }, 120);
        The<UIVictory>().Tap("showResultButton");
        Await(static () => The<UIVictory>().confirmButton.SceneObject.ActiveInHierarchy);
        The<UIVictory>().Tap("confirmButton");
        Await(static () => Stands<T>() && !UIManager.Instance.IsOpened<UILoading>(), 60);
        Assert.True(Row<T>(1).able.ActiveSelf);
    }
}
