/*
 * Plays raids, a time attack and an elimination raid from their lobbies through battle and back,
 * on a server whose books are filled beforehand. Prepare gives each test the same two teams, a
 * lone untrained student and four raised ones, and ChooseTeam picks between them by tab, which
 * settles whether a battle is lost or won. SeeVictory and LeaveFor then lead through the result
 * screens to the lobby, where the tests read what the client has learned. The server's clock is
 * set before GoHome, so that the whole visit happens at one fixed moment.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>From the list of modes to a raid's boss and back: a team that falls, one that beats him, and what the lobby then tells.</summary>
[Collection(World.Collection)]
public sealed class RaidRoadTests : PlayerAtHome
{
    private static long Amount(long item) => ZorvAccount.Instance.GetCurrentAssetCount(new ParcelInfo(ParcelType.Item, item, 1));

    /// <summary>A student that can't win, and a team that does, for each kind of raid.</summary>
    private static void Prepare(ServerCall call)
    {
        call.Ledger.Give([new ParcelInfo(ParcelType.AccountExp, 1, 100_000),
            .. Enumerable.Range(10001, 10).Select(static id => new ParcelInfo(ParcelType.Character, id, 1))]);
        WinAll(call);
        // Read after the gift, so the ten new characters count too. Only those of the Main squad
        // are kept, since they fill the main slots below.
        var strikers = call.Change(Books.Characters)
            .Where(static student => DataManager.Need<CharacterData>().GetCharacterData(student.UniqueId).SquadType == SquadType.Main)
            .ToArray();
        // The first striker is left out and stays as given: that is the student who can't win.
        foreach (var student in strikers[1..])
        {
            student.Level = 70;
            student.StarGrade = 5;
        }
        // Each kind gets team 1 with strikers[..1] and team 2 with strikers[1..5], so at least
        // five strikers must exist or the slice throws. Main slots are filled up to four with
        // zeros: the lone student gets three, the full team none.
        foreach (var type in new[] { EchelonType.Raid, EchelonType.EliminateRaid01, EchelonType.EliminateRaid02, EchelonType.EliminateRaid03,
            EchelonType.TimeAttack })
            foreach (var (i, team) in new[] { strikers[..1], strikers[1..5] }.Index())
                call.Change(Books.Echelons).Add(new EchelonDB(call.Account)
                {
                    EchelonType = type,
                    EchelonNumber = i + 1,
                    LeaderServerId = team[0].ServerId,
                    MainSlotServerIds = [.. team.Select(static student => student.ServerId), .. new long[4 - team.Length]],
                    SupportSlotServerIds = [0, 0],
                });
    }

    /// <summary>
    /// The first team's defeat must leave the room open with the boss worn down, so that the second
    /// team enters the same room again and finishes him.
    /// </summary>
    [Fact]
    public void A_boss_that_one_team_has_worn_down_falls_to_the_next()
    {
        game.Clock = static () => new DateTime(2026, 3, 4, 19, 0, 0);
        GoHome(Prepare);
        Open<UIWork>();
        The<UIWork>().raidButton.Tap();
        Await(static () => Stands<UIRaidLobby>() && UIManager.CanInputLayer.CanInput);
        Row<UIRaidRoomList_New>().EnterButton.Tap();
        Await(Stands<UIPopup_RaidEnter>);
        The<UIPopup_RaidEnter>().EnterButton.Tap();
        ChooseTeam(0);
        Await(Stands<UIPopup_RaidEnterCheck>);
        The<UIPopup_RaidEnterCheck>().OkButton.Tap();
        // A whole battle runs before this holds, hence the longer limit.
        Await(static () => Stands<UIDefeat>() && The<UIDefeat>().showResultButton.SceneObject.ActiveInHierarchy, 240);
        The<UIDefeat>().Tap("showResultButton");
        LeaveFor<UIRaidLobby>();

        var raid = ZorvAccount.Instance.RaidObject;
        // Only the one student who fell may be marked as having taken part.
        Assert.Single(raid.RaidLobbyInfo!.ParticipateCharacterServerIds!);
        // The room is still open, so row and popup are left through ReEnterButton, and no
        // UIPopup_RaidEnterCheck is awaited this time.
        Row<UIRaidRoomList_New>().ReEnterButton.Tap();
        Await(Stands<UIPopup_RaidEnter>);
        The<UIPopup_RaidEnter>().ReEnterButton.Tap();
        var medals = Amount(9101);
        ChooseTeam(1);
        SeeVictory();
        LeaveFor<UIRaidLobby>();
        Assert.True(Amount(9101) > medals);
        Await(Stands<UIPopup_RaidNewRecord_Default>);
        // With the boss beaten no room may be left in play, and the points must have brought a
        // rank.
        Assert.True(raid.RaidLobbyInfo is { PlayingRaidDB: null, Ranking: > 0, TotalRankingPoint: > 0 });
    }

    /// <summary>
    /// Two scored battles are written into the room beforehand, so the lost one is its third; the
    /// reward popup must still come for the points already earned.
    /// </summary>
    [Fact]
    public void A_race_tells_what_it_has_earned_though_its_last_battle_is_lost()
    {
        game.Clock = static () => new DateTime(2026, 3, 4, 19, 0, 0);
        GoHome(static call =>
        {
            Prepare(call);
            call.Change(Books.TimeAttack).Rooms.Add(new()
            {
                AccountId = call.Account,
                SeasonId = 3,
                RoomId = call.NextNumber(),
                CreateDate = call.Now,
                BattleHistoryDBs = [new() { GeasId = 32301, DefaultPoint = 100_000 }, new() { GeasId = 32301, DefaultPoint = 100_000 }],
            });
        });
        Open<UIWork>();
        UIManager.Instance.OpenAsync<UITimeAttackLobby>();
        Await(static () => Stands<UITimeAttackLobby>() && UIManager.CanInputLayer.CanInput);
        The<UITimeAttackLobby>().GetComponentsInChildren<UITimeAttack_DifficultyListItem>().Last().enterButton.Tap();
        Await(Stands<UIPopup_TimeAttackEnter>);
        The<UIPopup_TimeAttackEnter>().enterButton.Tap();
        Await(IsReady);
        // No tab is set here, so the team that the screen opens with goes in, and it has to lose.
        The<UIFormation>().Tap("ActionButton");
        Await(static () => Stands<UIDefeat>() && The<UIDefeat>().showResultButton.SceneObject.ActiveInHierarchy, 240);
        The<UIDefeat>().Tap("showResultButton");
        Await(Stands<UIRewardPopup>);
        LeaveFor<UITimeAttackLobby>();
    }

    [Fact]
    public void One_of_three_bosses_is_chosen_on_the_chart_beaten_and_then_swept()
    {
        game.Clock = static () => new DateTime(2026, 3, 10, 19, 0, 0);
        GoHome(static call =>
        {
            Prepare(call);
            // Two tickets of each kind: the test enters twice, once to fight and once to sweep,
            // and takes whichever boss is unlocked.
            call.Ledger.Give([.. new[] { CurrencyTypes.EliminateTicketA, CurrencyTypes.EliminateTicketB, CurrencyTypes.EliminateTicketC }
                .Select(static ticket => new ParcelInfo(ParcelType.Currency, (long)ticket, 2))]);
        });
        Open<UIWork>();
        The<UIWork>().eliminateRaidButton!.Tap();
        ChooseBoss();
        The<UIPopup_RaidEnter>().EnterButton.Tap();
        ChooseTeam(1);
        Await(Stands<UIPopup_RaidEnterCheck>);
        The<UIPopup_RaidEnterCheck>().OkButton.Tap();
        SeeVictory();
        LeaveFor<UIEliminateRaidLobby>();
        Await(Stands<UIPopup_EliminateRaidNewRecord>);
        // One boss was fought, so exactly one group may have a best score.
        Assert.Single(((EliminateRaidLobbyInfoDB)ZorvAccount.Instance.EliminateRaidObject.RaidLobbyInfo!).BestRankingPointPerBossGroup!);

        // Beaten enemies needn't be fought again.
        The<UIPopup_EliminateRaidNewRecord>().OnAndroidBackButton();
        ChooseBoss();
        // The label is held rather than its text, so that reading it again after the sweep shows
        // whether the lobby below the result was brought up to date.
        var points = The<UIEliminateRaidLobby>().listView.seasonInfoUI.RankingPoint;
        var before = points.Text;
        The<UIPopup_RaidEnter>().stageSweep.Tap("startButton");
        Await(Stands<UIPopup_System>);
        The<UIPopup_System>().OkButton.Tap();
        Await(Stands<UISweepResult>);
        Assert.NotEqual(before, points.Text);

        // Goes from the chart to the first unlocked boss, then to the row with the lowest stage,
        // and leaves UIPopup_RaidEnter standing for the caller to fight or sweep. It needs the
        // elimination lobby on top with its chart in view.
        void ChooseBoss()
        {
            Await(static () => UIManager.Instance.OpenUIList[^1] is UIEliminateRaidLobby && UIManager.CanInputLayer.CanInput
                && The<UIEliminateRaidLobby>().mapView.SceneObject.ActiveInHierarchy);
            The<UIEliminateRaidLobby>().mapView.targetBosses.First(static boss => !boss.lockCover.ActiveSelf).button.Tap();
            Await(static () => The<UIEliminateRaidLobby>().listView.SceneObject.ActiveInHierarchy && UIManager.CanInputLayer.CanInput);
            Row<UIEliminateRaidRoomScrollViewElement>().EnterButton.Tap();
            Await(Stands<UIPopup_RaidEnter>);
        }
    }

    /// <summary>The story hides the lobby just when the list is about to open what was won.</summary>
    [Fact]
    public void A_difficulty_that_was_earned_is_open_behind_the_first_story()
    {
        game.Clock = static () => new DateTime(2026, 3, 4, 19, 0, 0);
        GoHome(static call =>
        {
            Prepare(call);
            // A win on Normal is what should open the next difficulty, the second row checked
            // below.
            call.Change(Books.Raid).Won["Greatwave_2"] = Difficulty.Normal;
            var story = DataManager.GetTable<ContentsScenarioExcelTable>().Rows()
                .First(static row => row.Id == XXHashService.CalculateHash(ConstData.CombatData.RaidOpenScenarioId)).GetScenarioGroupIdArray();
            // With these groups gone from the books the story counts as unseen, and the lobby has
            // to show it again.
            call.Change(Books.Stories).Groups.RemoveAll(group => story.Contains(group.ScenarioGroupUqniueId));
        });
        UIManager.Instance.OpenAsync<UIRaidLobby>();
        var isTold = false;
        // The condition also acts: each time it is asked while the story stands, it touches the
        // story onwards. isTold keeps a lobby that stands before the story from ending the wait
        // too early.
        Await(() =>
        {
            if (UIManager.Instance.Get<UIScenarioNew>() is { IsStanding: true } story)
            {
                isTold = true;
                story.OnTouch();
            }
            return isTold && Stands<UIRaidLobby>() && The<UIRaidLobby>().SceneObject.ActiveInHierarchy
                && !Row<UIRaidRoomList_New>(1).RaidBossInfo.Dim.ActiveSelf;
        }, 60);
    }

    /// <summary>
    /// Gathers the rows of all open screens and orders them by stage, so index 0 is the lowest and
    /// 1 the next. ElementAt throws if there are too few.
    /// </summary>
    private static T Row<T>(int index = 0) where T : RaidRoomRow => UIManager.Instance.OpenUIList
        .SelectMany(static screen => screen.GetComponentsInChildren<T>()).OrderBy(static row => row.StageId).ElementAt(index);

    /// <summary>
    /// Takes the tab, counted from 0, while EchelonEntityId counts from 1: team 1 waits for 2.
    /// Without that check the screen could still be ready with the former team. Each team leaves
    /// places free, so a popup has to be confirmed before the battle.
    /// </summary>
    private void ChooseTeam(int team)
    {
        Await(IsReady);
        The<UIFormation>().TabController.SetTab(team);
        Await(() => IsReady() && The<UIFormation>().UIEchelonInfo.EchelonEntityId == team + 1);
        The<UIFormation>().Tap("ActionButton");
        // Somebody else could come, too.
        Await(Stands<UIPopup_System>);
        The<UIPopup_System>().OkButton.Tap();
    }

    /// <summary>
    /// Waits for the button's collider, since a tap before that would be lost, and expects the
    /// score and each best-record mark to be shown before it moves on.
    /// </summary>
    private void SeeVictory()
    {
        Await(static () => Stands<UIVictory>() && The<UIVictory>().showResultButton.isColliderEnabled, 240);
        Assert.True(The<UIVictory>().raidScores.ActiveSelf && The<UIVictory>().RaidPointBestRecord.All(static mark => mark.ActiveSelf));
        The<UIVictory>().Tap("showResultButton");
    }

    /// <summary>
    /// Taps the confirm button of whichever result screen shows it, each time the condition is
    /// asked, so the caller needn't know how many pages follow. It ends only when the wanted screen
    /// stands and the loading screen is gone.
    /// </summary>
    private void LeaveFor<T>() where T : UIBase => Await(static () =>
    {
        if (UIManager.Instance.GetOpened<UIVictory>() is { confirmButton.SceneObject.ActiveInHierarchy: true } victory)
            victory.confirmButton.Tap();
        if (UIManager.Instance.GetOpened<UIDefeat>() is { confirmButton.SceneObject.ActiveInHierarchy: true } defeat)
            defeat.confirmButton.Tap();
        return Stands<T>() && !UIManager.Instance.IsOpened<UILoading>();
    }, 60);

    /// <summary>
    /// A save still running would mean that the shown team isn't settled yet, so it counts as not
    /// ready.
    /// </summary>
    private static bool IsReady() => Stands<UIFormation>() && The<UIFormation>().UIEchelonInfo is { Init: true, SavesRunning: 0 };
}
