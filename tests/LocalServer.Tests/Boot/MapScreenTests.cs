/*
 * Plays hex maps by tapping the client's own screens, then checks the screens, the account and the
 * map's save. A test goes home with a prepared account, opens a map by a stage's popup, by an
 * episode or from an event's lobby, and brings it to the player's phase. From there Play polls
 * until its end condition holds, and does at most one thing per poll: it answers a screen or moves
 * a team. IsAsked is the gate between steps, as it holds when the map is on top and its flow is
 * not playing. Server data is changed through a ServerCall, and the client learns of it at a
 * login.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>A map as its player plays it: from the list of stages to the list of stages.</summary>
[Collection(World.Collection)]
public sealed class MapScreenTests : PlayerAtHome
{
    private const long First = 1011105, Lanterns = 1012105;

    /// <summary>
    /// Looked up at every use, because a new login or another map may bring another screen; a kept
    /// reference could point to the old one.
    /// </summary>
    private static UICampaign Map => The<UICampaign>();

    /// <summary>The player is asked for an order.</summary>
    private static bool IsAsked => Stands<UICampaign>() && Map.Flow is { IsPlaying: false }
        && UIManager.Instance.OpenUIList.Last(static screen => screen is not UIOperator) == Map;

    /// <summary>
    /// Runs on the server's account before the client logs in, so the client starts with these
    /// histories and levels.
    /// </summary>
    private static void Prepare(ServerCall call)
    {
        WinAll(call);
        // WinAll has just marked the main stages as won too. Taking them out again makes a map's
        // first victory a real first one, while other kinds of stages stay won.
        call.Change(Books.Stages).Histories.RemoveAll(static history =>
            DataManager.Need<CampaignData>().GetStageInfo(history.StageUniqueId)?.ContentType == ContentType.CampaignMainStage);
        // Episodes 101 to 106 count as told, so that 107 is the next one for the test that starts
        // it.
        call.Change(Books.Stories).Histories.AddRange(new[] { 101, 102, 103, 104, 105, 106 }.Select(static episode =>
            new ScenarioHistoryDB { ScenarioUniqueId = episode, ClearDateTime = DateTime.UnixEpoch }));
        foreach (var student in call.Change(Books.Characters))
            student.Level = 60;
    }

    /// <summary>
    /// Turns a place on the map into a pixel and reports a press and a release there, with no
    /// movement between them. The five frames afterwards let the client take up the input before
    /// the caller looks at the result.
    /// </summary>
    private void Tap(HexLocation place)
    {
        var pixel = Map.PixelOf(Map.Map.HexaTileVisualMap[place]);
        Input.Report(0, TouchPhase.Began, pixel);
        Input.Report(0, TouchPhase.Ended, pixel);
        world.Frames(5);
    }

    /// <summary>
    /// Goes through the stage's popup as a player would, and returns when the map waits for an
    /// order. No team has been deployed by then.
    /// </summary>
    private void Enter(long stage)
    {
        Open<UIStageSelect>();
        // The list comes to rest first.
        world.Frames(90);
        // The popup is opened directly instead of by a tap in the list, so it must be given the
        // stage and the player's history of it here.
        UIManager.Instance.OpenAsync<UIPopup_StageInfo_New>(popup =>
            popup.SetData(DataManager.Need<CampaignData>().GetStageInfo(stage)!, ZorvAccount.Instance.CampaignInfo.GetHistory(stage)));
        Await(Stands<UIPopup_StageInfo_New>);
        The<UIPopup_StageInfo_New>().Tap("okButton");
        // The condition also acts: each poll sends Back while the explanation stands, until
        // nothing lies over the map.
        Await(static () =>
        {
            // The map explains itself on the first visit.
            if (Stands<UIInformationPopup>())
                Input.ReportKey(Key.Back);
            return IsAsked;
        });
    }

    /// <summary>
    /// Puts one team on the first free start tile, so a second call fills a second start. First
    /// throws when no start is free.
    /// </summary>
    private void Deploy()
    {
        Tap(Map.Map.HexaTileVisualList.First(static tile => tile.Data is { StartTile: true, Unit: null }).Data.Location);
        // The screen alone is not enough. Its team must be set up and no save may be under way
        // before the button is tapped.
        Await(static () => Stands<UIFormation>() && The<UIFormation>().UIEchelonInfo is { Init: true, SavesRunning: 0 });
        The<UIFormation>().Tap("ActionButton");
        Await(static () => IsAsked);
    }

    /// <summary>
    /// Null when the map is closed or no guide speaks, so it can be asked on any screen.
    /// </summary>
    private static UITutorialCharacterDialog? Guide =>
        UIManager.Instance.GetOpened<UICampaign>()?.GetComponentsInChildren<UITutorialCharacterDialog>().FirstOrDefault();

    /// <summary>
    /// Clicks the guide on until she is gone and input is accepted again. With no guide at all it
    /// merely waits for the input.
    /// </summary>
    private void Listen() => Await(static () =>
    {
        Guide?.OnClick();
        return Guide == null && UIManager.CanInputLayer.CanInput;
    });

    /// <summary>Answers whatever stands before the map, and moves the next team towards the goal, until that is true.</summary>
    private void Play(Func<bool> isOver) => Await(() =>
    {
        // Asked before anything is tapped, so a screen that the caller waits for is left standing.
        // Play(Stands<UIEventBuffSelectPopup>) therefore stops with the choice still open, though
        // a branch below would make it.
        if (isOver())
            return true;
        // A tap while input is locked would be lost, so this poll is skipped. The branches after
        // it run from what covers the map down to the map itself. A system popup without a visible
        // OK button fails the test at once with its message, instead of using up the 240 seconds.
        if (!UIManager.CanInputLayer.CanInput)
            return false;
        if (UIManager.Instance.Get<UIScenarioNew>() is { IsStanding: true } story)
            story.OnTouch();
        else if (Guide is UITutorialCharacterDialog guide)
            guide.OnClick();
        else if (Stands<UIPopup_System>() && The<UIPopup_System>().OkButton is { SceneObject.ActiveInHierarchy: true } ok)
            ok.Tap();
        else if (Stands<UIPopup_System>())
            Assert.Fail(The<UIPopup_System>().MessageLabels[0].Text);
        else if (Stands<UIEventBuffSelectPopup>())
            TapIfShown(The<UIEventBuffSelectPopup>().selectButton);
        else if (Stands<UIEventStageResult>() && The<UIEventStageResult>().okButton is { SceneObject.ActiveInHierarchy: true } read)
            read.Tap();
        else if (Stands<UICampaignVictory>())
            TapIfShown(The<UICampaignVictory>().confirmButton);
        else if (Stands<UIVictory>())
            TapIfShown(The<UIVictory>().showResultButton);
        else if (Stands<UIDefeat>())
            TapIfShown(The<UIDefeat>().showResultButton);
        else if (UIManager.Instance.IsOpened<UICampaign>() && Map.AirDropPopup.SceneObject.ActiveInHierarchy)
            Map.AirDropPopup.ButtonOk.Tap();
        else if (IsAsked && Map.Flow is { State: CampaignState.PlayerPhase } flow
            && flow.EchelonList.Find(static team => team.ActionCount > 0) is
            HexaUnit team)
            Move(flow, team);
        // What was tapped needs frames to take effect, so the end is judged at the next poll.
        return false;
    }, 240);

    /// <summary>
    /// Does nothing while the button is missing, hidden or not yet tappable. Callers poll, so the
    /// tap is simply tried again later.
    /// </summary>
    private static void TapIfShown(ZorvButton button)
    {
        if (button is { isColliderEnabled: true, SceneObject.ActiveInHierarchy: true })
            button.Tap();
    }

    /// <summary>
    /// Does one thing per call. For a team that is not selected, the first call selects it and the
    /// next one taps its next tile. When MapWalk knows no next tile, the turn is ended instead.
    /// </summary>
    private void Move(CampaignTask flow, HexaUnit team)
    {
        if (MapWalk.Next(flow.StageInfo!, flow.MainStageSave!, team.EntityId) is not HexLocation next)
            Map.TurnEndButton.Tap();
        else if (Map.CurSquad != team)
            Map.SelectSquad(team);
        else
            Tap(next);
    }

    [Fact]
    public void A_map_is_entered_played_and_won()
    {
        GoHome(Prepare);
        // Her guide tells it, step by step.
        var lessons = new long[] { 50, 51, 52, 53 };
        // The login has to come first, since this changes the client's own account. Without these
        // ids the guide speaks again on the map, and the check after the victory can see that all
        // four lessons came back.
        ZorvAccount.Instance.AccountInfo.TutorialCompletionIds.RemoveAll(lessons.Contains);
        Enter(First);
        Listen();
        Deploy();
        Listen();
        Assert.Single(Map.Flow.EchelonList);
        Map.Tap("StartCampaignButton");
        Await(static () => IsAsked && Map.Flow.State == CampaignState.PlayerPhase);
        Map.TacticSkipToggle.toggle.Value = true;
        Play(Stands<UICampaign_Result>);
        Assert.Empty(lessons.Except(ZorvAccount.Instance.AccountInfo.TutorialCompletionIds));
        Assert.False(UIManager.Instance.IsOpened<UICampaign>());
        // The gauge rises to what the map has brought.
        Await(static () => The<UICampaign_Result>().playerInfo.expGaugeLabel.Text.StartsWith($"{ZorvAccount.Instance.AccountInfo.Exp}/"));
        The<UICampaign_Result>().Tap("exitButton");
        // Keeps the last student introduced. The popup is gone when the wait ends, and its Current
        // may be null in between, hence the fallback to the value known so far.
        var met = 0L;
        Await(() =>
        {
            if (Stands<UIPopup_System>())
                Input.ReportKey(Key.Back);
            else if (Stands<UIRewardConfirm>())
            {
                met = The<UIRewardConfirm>().Current?.Id ?? met;
                The<UIRewardConfirm>().OnNext();
            }
            else if (Stands<UICampaignVictory>())
                TapIfShown(The<UICampaignVictory>().confirmButton);
            return Stands<UIStageSelect>() && !UIManager.Instance.IsOpened<UILoading>();
        });
        // Prepare removed the histories of main stages, so this one stems from the map just won.
        Assert.True(ZorvAccount.Instance.CampaignInfo.IsClearedEver(First));
        // The student that fought beside the player on the first evening joins, and is introduced.
        Assert.Equal(10005, met);
        Assert.DoesNotContain(UIManager.Instance.OpenUIList, static screen => screen is UICampaign_Result or UICampaignVictory or UIOperator);
    }

    [Fact]
    public void An_episode_s_map_leads_on_to_what_the_story_tells_next()
    {
        GoHome(Prepare);
        // Starts the episode directly, without the stage list. Play then touches the story on
        // until its map asks for an order.
        TaskManager.Instance.GetOrAddTask<ScenarioModeTask>().StartScenarioMode(107);
        Play(static () => IsAsked && Map.Flow is ScenarioCampaignTask);
        // Nothing was deployed here: the three teams stand on the map from its beginning, and the
        // second of them is a lent one.
        Assert.Equal(3, Map.Flow.EchelonList.Count);
        LookAtLentTeam(Map.Flow.EchelonList[1]);
        Map.Tap("StartCampaignButton");
        Await(static () => IsAsked && Map.Flow.State == CampaignState.PlayerPhase);
        Map.TacticSkipToggle.toggle.Value = true;
        Play(Stands<UICampaign_Result>);
        The<UICampaign_Result>().Tap("exitButton");
        // The history alone is not enough, because the story or the loading screen may still stand
        // while 107 already counts as cleared.
        Play(static () => ZorvAccount.Instance.ScenarioHistory.Cleared(107) && UIManager.CanInputLayer.CanInput
            && !UIManager.Instance.IsOpened<UIScenarioNew>() && !UIManager.Instance.IsOpened<UILoading>());
        Assert.DoesNotContain(UIManager.Instance.OpenUIList, static screen =>
            screen is UICampaign or UICampaign_Result or UICampaignVictory);
    }

    /// <summary>It can neither be changed nor called back.</summary>
    private void LookAtLentTeam(HexaUnit team)
    {
        // The first tap opens the menu over the team, whose buttons lead to the formation screen.
        Tap(team.Location);
        Map.Map.GetVisualUnit(team)!.HexaUI!.InfoButton[1].Tap();
        Await(static () => Stands<UIFormation>() && !The<UIFormation>().UIEchelonInfo.IsMainEmpty && UIManager.CanInputLayer.CanInput);
        // Zeros are empty slots. They are dropped from this list, and OfType drops places without
        // an occupant from the other, so the two compare in order: server id 5 matches a student
        // whose UniqueId is -5.
        var lent = ZorvAccount.Instance.EchelonInfo.GetFixedEchelon(team.EntityId)!;
        var screen = The<UIFormation>();
        // They have the numbers of their rows, with a sign before them.
        Assert.Equal(lent.MainServerId.Where(static id => id != 0), screen.UIEchelonInfo.Positions.Select(static place => place.Occupant)
            .OfType<CharacterObject>().Select(static student => -student.UniqueId));
        Assert.False(screen.ActionButton.SceneObject.ActiveSelf || screen.ReleaseButton!.SceneObject.ActiveSelf);
        screen.OnBack();
        Await(static () => IsAsked);
    }

    /// <summary>Turn, places and actions.</summary>
    private static string Told => $"{Map.Flow.State} {Map.Flow.MainStageSave!.CurrentTurn} " + string.Join(" ",
        Map.Flow.MainStageSave.EchelonInfos.Values.Concat(Map.Flow.MainStageSave.EnemyInfos.Values).Select(static unit =>
            $"{unit.EntityId} {unit.Location} {(unit.IsPlayer ? unit.ActionCount : 0)}"));

    [Fact]
    public void It_goes_on_after_another_login_and_a_retreat_gives_a_share_back()
    {
        GoHome(Prepare);
        Enter(First);
        Deploy();
        Map.Tap("StartCampaignButton");
        Await(static () => IsAsked && Map.Flow.State == CampaignState.PlayerPhase);
        Move(Map.Flow, Map.CurSquad!);
        Await(static () => IsAsked && Map.Flow.MainStageSave!.CurrentTurn == 2 && Map.Flow.State == CampaignState.PlayerPhase);
        // Told holds state, turn, places and actions but no health, so the change of health that
        // follows does not disturb the comparison after the login.
        var before = Told;
        // Changes just the server's save. The client sees the 4000 points when it loads the map
        // again, and then has somebody to heal.
        AtServer(static call =>
        {
            foreach (var team in ((CampaignMainStageSaveDB)call.Change(Books.Stages).Entered!).EchelonInfos.Values)
                foreach (var student in team.HpInfos!.Keys)
                    team.HpInfos[student] = 4000;
        });
        // The login is to end on the map instead of in the lobby, so the popup on the way is
        // confirmed until the map asks for an order.
        ComeAgain(static () =>
        {
            if (Stands<UIPopup_System>())
                TapIfShown(The<UIPopup_System>().OkButton);
            return IsAsked;
        });
        Assert.Equal(before, Told);

        var team = Map.CurSquad!;
        Tap(team.Location);
        Map.Map.GetVisualUnit(team)!.HexaUI!.InfoButton[0].Tap();
        Await(static () => Stands<UIFormation>() && !The<UIFormation>().UIEchelonInfo.IsMainEmpty && UIManager.CanInputLayer.CanInput);
        // The tabs are hidden, and so are their marks.
        Assert.DoesNotContain(The<UIFormation>().readyTag, static mark => mark.ActiveSelf);
        The<UIFormation>().OnBack();
        Await(static () => IsAsked);

        // The first one of the day costs nothing.
        Map.UICampaignSquadInfo.MainSlots[0].HealObject.Tap();
        Map.HealPopup.Tap("ButtonOk");
        Await(static () => !Map.HealPopup.SceneObject.ActiveSelf);
        // The healed student has a full bar, and the one beside it still shows what was set at the
        // server: 4000 points are 0.4 of its bar.
        Assert.Equal([1, 0.4f], Map.UICampaignSquadInfo.MainSlots.Take(2).Select(static slot => slot.HPSlider.Value));
        Assert.False(Map.UICampaignSquadInfo.MainSlots[0].HealObject.SceneObject.ActiveSelf);
        var now = ServerClock.Now;
        Assert.Equal(1, ZorvAccount.Instance.CampaignInfo.HealsOfToday);
        // The count of heals follows the server's time, so a day later it reads 0 without any
        // request. The time is put back afterwards, as the rest of the test belongs to the first
        // day.
        ClientTimeWatch.TakeServerTime(now.AddDays(1).Ticks);
        Assert.Equal(0, ZorvAccount.Instance.CampaignInfo.HealsOfToday);
        ClientTimeWatch.TakeServerTime(now.Ticks);

        // Read after the map was entered, so the 9 points found later are what the retreat alone
        // gives back.
        var points = ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.ActionPoint);
        Map.Tap("CampaignInfoButton");
        Map.CampaigInfoPopup.Tap("ButtonRetreat");
        Await(Stands<UIPopup_System>);
        The<UIPopup_System>().OkButton.Tap();
        Await(Stands<UICampaign_Result>);
        Assert.True(The<UICampaign_Result>().DefeatRoot.ActiveInHierarchy);
        Assert.Equal(points + 9, ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.ActionPoint));
        The<UICampaign_Result>().Tap("exitButton");
        Await(static () =>
        {
            if (Stands<UIDefeat>())
                TapIfShown(The<UIDefeat>().confirmButton);
            return Stands<UIStageSelect>() && !UIManager.Instance.IsOpened<UILoading>();
        });
        Assert.DoesNotContain(UIManager.Instance.OpenUIList, static screen => screen is UICampaign or UICampaign_Result or UIDefeat or UIOperator);
    }

    [Fact]
    public void It_is_begun_anew_from_its_middle_and_after_its_end()
    {
        GoHome(Prepare);
        Enter(First);
        Deploy();
        Map.Tap("StartCampaignButton");
        Await(static () => IsAsked && Map.Flow.State == CampaignState.PlayerPhase);
        Move(Map.Flow, Map.CurSquad!);
        Await(static () => IsAsked && Map.Flow.MainStageSave!.CurrentTurn == 2 && Map.Flow.State == CampaignState.PlayerPhase);
        Map.Tap("CampaignInfoButton");
        Map.CampaigInfoPopup.Tap("restartButton");
        Await(Stands<UICampaign_Popup_Restart>);
        The<UICampaign_Popup_Restart>().RestartButton.Tap();
        Await(static () => IsAsked && Map.Flow.State == CampaignState.BeforeStart);
        // A restart may leave the team on its start. Deploying is needed just when the map comes
        // back empty.
        if (Map.Flow.EchelonList.Count == 0)
            Deploy();
        Map.Tap("StartCampaignButton");
        // Turn 2 had been reached before the restart, so turn 1 shows that the map did begin anew.
        Await(static () => IsAsked && Map.Flow.State == CampaignState.PlayerPhase && Map.Flow.MainStageSave!.CurrentTurn == 1);

        Map.Tap("CampaignInfoButton");
        Map.CampaigInfoPopup.Tap("ButtonRetreat");
        Await(Stands<UIPopup_System>);
        The<UIPopup_System>().OkButton.Tap();
        Await(Stands<UICampaign_Result>);
        // The second way to begin anew leads from the result screen of a map that has ended, here
        // by a retreat.
        The<UICampaign_Result>().Tap("replayButton");
        Await(static () => IsAsked && Map.Flow.State == CampaignState.BeforeStart);
        Assert.False(UIManager.Instance.IsOpened<UICampaign_Result>());
        Map.Tap("BackButton");
        Await(static () => Stands<UIStageSelect>() && !UIManager.Instance.IsOpened<UILoading>());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_has_no_time_or_turns_left_has_lost_and_gets_a_share_back(bool isLate)
    {
        GoHome(Prepare);
        Enter(First);
        Deploy();
        Map.Tap("StartCampaignButton");
        Await(static () => IsAsked && Map.Flow.State == CampaignState.PlayerPhase);
        var points = ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.ActionPoint);
        // Brings the save to one limit at a time. When late, it was created two hours earlier and
        // stays in turn 1; otherwise the time moves by zero and the turn becomes the stage's last.
        void Age(CampaignMainStageSaveDB save)
        {
            save.CreateTime -= isLate ? TimeSpan.FromHours(2) : default;
            save.CurrentTurn = isLate ? 1 : (int)Map.Flow.StageInfo!.MaxTurn;
        }
        AtServer(call => Age((CampaignMainStageSaveDB)call.Change(Books.Stages).Entered!));
        // The client's map holds a save too and gets the same change, so that both sides agree
        // that the limit is reached.
        Age(Map.Flow.MainStageSave!);
        if (isLate)
        {
            // Running out of time brings a popup that leads straight back to the list, with no
            // result screen. Running out of turns shows once the last turn is ended.
            Await(Stands<UIPopup_System>);
            The<UIPopup_System>().ConfirmButton.Tap();
            Await(static () => Stands<UIStageSelect>() && !UIManager.Instance.IsOpened<UILoading>());
        }
        else
        {
            Map.TurnEndButton.Tap();
            Play(Stands<UICampaign_Result>);
            Assert.True(The<UICampaign_Result>().DefeatRoot.ActiveInHierarchy);
        }
        Assert.Equal(points + 9, ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.ActionPoint));
    }

    /// <summary>With two starts.</summary>
    private void EnterLanterns(Action<ServerCall>? prepare = null)
    {
        GoHome(call =>
        {
            Prepare(call);
            prepare?.Invoke(call);
            // Added after Prepare, which would remove them again with the other main stages.
            call.Change(Books.Stages).Histories.AddRange(new[] { First, 1012103 }.Select(stage =>
                new CampaignStageHistoryDB { StageUniqueId = stage, ClearTurnRecord = 1, FirstClearRewardReceive = call.Now }));
        });
        Enter(Lanterns);
        // Fills one of the two starts. The other stays free for a change of place or for a second
        // team.
        Deploy();
    }

    [Fact]
    public void A_map_can_t_begin_while_a_team_s_new_place_is_chosen()
    {
        EnterLanterns();
        var team = Map.CurSquad!;
        Tap(team.Location);
        Map.Map.GetVisualUnit(team)!.HexaUI!.PositionChange.Tap();
        Assert.False(Map.StartCampaignButton.isColliderEnabled);
        var place = Map.Map.HexaTileVisualList.First(static tile => tile.Data is { StartTile: true, Unit: null }).Data.Location;
        Tap(place);
        Await(() => IsAsked && Map.CurSquad!.Location == place);
        Assert.True(Map.StartCampaignButton.isColliderEnabled);
    }

    /// <summary>It would speak of the team that was chosen before.</summary>
    [Fact]
    public void A_team_s_menu_closes_when_another_one_is_chosen()
    {
        EnterLanterns(static call =>
        {
            var members = call.Change(Books.Echelons).Find(static team => team.EchelonType == EchelonType.Adventure)!.MainSlotServerIds;
            // Splits the last student off into a team of its own. Slots 11, 12, 13, 0 give last =
            // 2: the new team gets 13 as leader and first member, and the old one keeps 11, 12, 0,
            // 0. The slot is cleared last because the new team reads it first. The first team
            // needs two students, or it would be left empty.
            var last = members.FindLastIndex(static id => id != 0);
            var second = new EchelonDB(call.Account) { EchelonType = EchelonType.Adventure, EchelonNumber = 2, LeaderServerId = members[last] };
            second.MainSlotServerIds[0] = members[last];
            members[last] = 0;
            call.Change(Books.Echelons).Add(second);
        });
        // EnterLanterns has placed the first team already, so this puts the second one on the
        // remaining start.
        Deploy();
        Map.Tap("StartCampaignButton");
        Play(static () => IsAsked && Map.Flow.State == CampaignState.PlayerPhase);
        var (first, other) = (Map.Flow.EchelonList[0], Map.Flow.EchelonList[1]);
        // None is within reach of one that has walked already.
        first.ActionCount = 0;
        Map.SelectSquad(first);
        Tap(first.Location);
        Assert.True(Map.Map.GetVisualUnit(first)!.HexaUI!.SelectUI.ActiveSelf);
        Tap(other.Location);
        Assert.Equal(other, Map.CurSquad);
        Assert.False(Map.Map.GetVisualUnit(first)!.HexaUI!.SelectUI.ActiveSelf);
    }

    [Fact]
    public void It_is_told_that_a_team_was_called_back()
    {
        EnterLanterns();
        var team = Map.CurSquad!;
        Tap(team.Location);
        Map.Map.GetVisualUnit(team)!.HexaUI!.EditButton.Tap();
        Await(static () => Stands<UIFormation>() && The<UIFormation>().UIEchelonInfo is { Init: true });
        The<UIFormation>().ReleaseButton!.Tap();
        var told = ScreenLooks.Localize("Campaign_ReleaseEchelon");
        // The notice is no screen of its own to wait for, so the labels of all toast slots are
        // searched for its text.
        Await(() => Scenes.FindAll<UIToastSlot>().Any(toast => toast.GetComponentsInChildren<Label>().Exists(label => label.Text == told)));
        Assert.True(The<UIFormation>().ActionButton.SceneObject.ActiveSelf);
    }

    /// <summary>Her scenes are told, so her fight is not counted out.</summary>
    [Fact]
    public void The_lantern_king_is_fought_beyond_a_portal()
    {
        EnterLanterns();
        Map.Tap("StartCampaignButton");
        Play(static () => IsAsked && Map.Flow.State == CampaignState.PlayerPhase);
        Map.TacticSkipToggle.toggle.Value = true;
        var fights = 0;
        // Play asks this before it taps, so a victory screen is noticed before its button closes
        // it. Max keeps the 1 afterwards: it tells that a fight was shown, not how many.
        Play(() =>
        {
            fights = Math.Max(fights, Stands<UIVictory>() ? 1 : 0);
            return Stands<UICampaign_Result>();
        });
        Assert.Equal((1, true), (fights, The<UICampaign_Result>().VictoryRoot.ActiveInHierarchy));
        // What a first victory has brought is shown before another play.
        Assert.False(The<UICampaign_Result>().replayButton.SceneObject.ActiveSelf);
        // A fight clears the way back.
        var flow = CampaignTask.ActivatedTask!;
        // The replay is requested from the task itself, as the result screen has just been found
        // to hide its button. Leaving the new map must then still lead to the list, and from there
        // to UIWork.
        flow.RequestConfirmMainStage(flow.StageInfo!, false, null);
        Await(static () => IsAsked);
        Map.Tap("BackButton");
        Await(static () => Stands<UIStageSelect>() && !UIManager.Instance.IsOpened<UILoading>());
        The<UIStageSelect>().OnBack();
        Await(Stands<UIWork>);
    }

    [Fact]
    public void The_fair_offers_something_each_turn_and_leads_back_to_its_lobby()
    {
        const long Fair = 81803, Market = 8181703;
        game.Clock = static () => new DateTime(2026, 3, 12, 19, 0, 0);
        GoHome(static call =>
        {
            Prepare(call);
            // Prepare took the main stages out of the histories; this puts them back, so the
            // campaign is won here.
            WinAll(call);
            // Numbers 1 to 8 become the stages 8180103 to 8180803. Market is not among them, so
            // the last check of this test can be met only by playing it.
            call.Change(Books.Event(Fair)).Histories.AddRange(Enumerable.Range(1, 8).Select(stage =>
                new CampaignStageHistoryDB
                {
                    StageUniqueId = 8180003 + stage * 100,
                    ClearTurnRecord = 1,
                    FirstClearRewardReceive = call.Now,
                }));
            // The event needs a team of its own type, so the first campaign team is copied with
            // its leader and members.
            var known = call.Read(Books.Echelons).Find(static known => known.EchelonType == EchelonType.Adventure)!;
            var team = new EchelonDB { EchelonType = EchelonType.EventContent, EchelonNumber = 1, LeaderServerId = known.LeaderServerId };
            team.MainSlotServerIds.AddRange(known.MainSlotServerIds);
            call.Change(Books.Echelons).Add(team);
        });
        HearNews();
        DataManager.Need<EventContentData>().TryGetSeasonInfo(Fair, EventContentType.Stage, out var season);
        new EventLobbyUIOpener(season!).OpenUI();
        Await(static () =>
        {
            if (UIManager.Instance.Get<UIScenarioNew>() is { IsStanding: true } story)
                story.OnTouch();
            else if (Stands<UIRewardPopup>())
                TapIfShown(The<UIRewardPopup>().continueButton);
            return Stands<UIEventPlayGuide>();
        }, 120);
        The<UIEventPlayGuide>().OnBack();
        // What the story has brought may come behind the guide.
        world.Frames(60);
        // Closes the reward popup if there is one; without it nothing happens.
        UIManager.Instance.GetOpened<UIRewardPopup>()?.OnAndroidBackButton();
        DataManager.Need<EventContentData>().TryGetStageInfo(Market, out var stage);
        EventLobbyUIOpener.Opened!.ShowStageSelectInfo(stage!, null);
        Await(Stands<UIPopup_StageInfo_New>);
        The<UIPopup_StageInfo_New>().Tap("okButton");
        Await(static () =>
        {
            if (Stands<UIInformationPopup>())
                Input.ReportKey(Key.Back);
            return IsAsked;
        });
        Deploy();
        Map.Tap("StartCampaignButton");
        Play(Stands<UIEventBuffSelectPopup>);
        // Killed there, he is asked again.
        ComeAgain(static () =>
        {
            if (Stands<UIPopup_System>())
                TapIfShown(The<UIPopup_System>().OkButton);
            return Stands<UIEventBuffSelectPopup>();
        });
        // Set after the second login, on the map that was loaded by it.
        Map.TacticSkipToggle.toggle.Value = true;
        Play(Stands<UICampaign_Result>);
        Assert.True(The<UICampaign_Result>().VictoryRoot.ActiveInHierarchy);
        The<UICampaign_Result>().Tap("exitButton");
        var tellsCoins = false;
        Play(() =>
        {
            // Remembers that the screen was seen, because Play taps it away right after this
            // check.
            tellsCoins |= Stands<UIEventStageResult>();
            return Stands<UIEventLobby>() && !UIManager.Instance.IsOpened<UILoading>();
        });
        Assert.True(tellsCoins);
        Assert.True(ZorvAccount.Instance.EventContentInfo[Fair]!.IsClearedEver(Market));
    }
}
