/*
 * Plays battles from the lobby to their end in the running game: won, lost, retried, refused by
 * the server, skipped or left by logging out. Typically a test goes home, enters a stage and waits
 * with Await until IsFighting holds; then Ask, GiveUp or the victory's buttons lead on to
 * UIStageSelect or the lobby. Conditions such as IsBack and Closed also press buttons, so Await
 * drives the screens while it waits. game.Spoil is asked with the protocol of a request: null lets
 * it through, anything else becomes the answer. Several tests count what a battle leaves in the
 * scenes.
 */
using Zorv.ContentBuilder;
using Zorv.Engine.Testing;
using World = Zorv.Engine.Testing.World;

namespace Zorv.LocalServer.Tests;

/// <summary>From the lobby into a stage, through its battle and its results, and home again.</summary>
[Collection(World.Collection)]
public sealed class BattleRoadTests : PlayerAtHome
{
    private const long Stage = 1011101, Festival = 1012106;

    /// <summary>
    /// Asks the task for the stage directly, without the stage list. The call only starts the
    /// entry; the battle comes up later, so callers have to wait for it.
    /// </summary>
    private static void EnterStage(long stage = Stage) =>
        TaskManager.Instance.GetOrAddTask<CampaignTask>().RequestEnterSubStage(DataManager.Need<CampaignData>().GetStageInfo(stage)!, 1);

    [Fact]
    public void A_stage_is_won_and_the_player_comes_home_with_what_it_gave()
    {
        GoHome();
        var account = ZorvAccount.Instance;
        var gold = account.GetCurrentCurrency(CurrencyTypes.Gold);
        EnterStage();
        Await(Stands<UIVictory>, 120);
        var victory = The<UIVictory>();
        // The winners stand in the victory's scene, wherever the fight has left them.
        var winners = Scenes.Active.Roots.SelectMany(static root => root.GetComponentsInChildren<TimelineActor>())
            .Where(static actor => actor.EntityVisual != null).ToArray();
        // Five actors with a visual are expected, each standing exactly on its visual: a visual
        // left where the fight ended would differ in position.
        Assert.Equal(5, winners.Length);
        Assert.All(winners, static actor => Assert.Equal(actor.Transform.Position, actor.EntityVisual!.Transform.Position));
        Await(() => victory.showResultButton.isColliderEnabled);
        Assert.True(account.CampaignInfo.GetHistory(Stage)!.IsClearedEver);
        victory.Tap("summaryButton");
        Await(Stands<UIPopup_BattleSummary>);
        Input.ReportKey(Key.Back);
        Await(static () => !UIManager.Instance.IsOpened<UIPopup_BattleSummary>() && UIManager.CanInputLayer.CanInput);
        victory.Tap("showResultButton");
        // The first victory leads to the main story: it is said once, and she may go there at once. Before, she has seen what she won.
        Await(static () => UIManager.Instance.IsOpened<UIRewardPopup>() && The<UIRewardPopup>() is { IsPlaying: false, ParcelCount: > 0 });
        // Taken when the rewards have finished playing. The message about the story may not come
        // for 5 seconds, in unscaled time so that a battle's speed doesn't count.
        var seen = Time.UnscaledNow;
        Await(Stands<UIPopup_System>);
        Assert.True(Time.UnscaledNow - seen > 5);
        Assert.Contains(The<UIPopup_System>().MessageLabels, static label => label.Text.Contains("메인 스토리", StringComparison.Ordinal));
        Assert.Contains("할 일", victory.Read("opened.lines[0]"));
        The<UIPopup_System>().CancelButton.Tap();
        Await(() => victory.confirmButton.SceneObject.ActiveInHierarchy);
        Assert.True(UIManager.Instance.IsOpened<UIRewardPopup>() && account.GetCurrentCurrency(CurrencyTypes.Gold) > gold);
        victory.Tap("confirmButton");
        Await(IsBack);
    }

    /// <summary>Its script goes to the rewards by itself.</summary>
    [Fact]
    public void The_festival_tells_its_story_and_pays_out_once()
    {
        GoHome(static call =>
        {
            WinAll(call);
            // WinAll has won this stage too; without its history the festival is won for the first
            // time again and can pay its reward.
            call.Change(Books.Stages).Histories.RemoveAll(static history => history.StageUniqueId == Festival);
            call.Change(Books.Characters).ForEach(static student => student.Level = 25);
        });
        var (account, hasHeard) = (ZorvAccount.Instance, false);
        var gold = account.GetCurrentCurrency(CurrencyTypes.Gold);
        EnterStage(Festival);
        // Each pass touches the story on whenever it stands still. hasHeard shows that it did
        // appear, and wasn't passed over on the way to the rewards.
        Await(() =>
        {
            if (UIManager.Instance.Get<UIScenarioNew>() is { IsStanding: true } story)
            {
                hasHeard = true;
                story.OnTouch();
            }
            return UIManager.Instance.IsOpened<UIRewardPopup>();
        }, 300);
        Assert.True(hasHeard && account.CampaignInfo.GetHistory(Festival)!.IsClearedEver
            && account.GetCurrentCurrency(CurrencyTypes.Gold) > gold);
        var victory = The<UIVictory>();
        Await(() =>
        {
            if (victory.nextButton is { SceneObject.ActiveInHierarchy: true } && UIManager.CanInputLayer.CanInput)
                victory.Tap("nextButton");
            return victory.confirmButton.SceneObject.ActiveInHierarchy;
        });
        victory.Tap("confirmButton");
        Await(IsBack);
    }

    [Fact]
    public void A_battle_is_commanded_begun_anew_and_given_up_and_the_next_one_starts_clean()
    {
        GoHome();
        EnterStage();
        Await(IsFighting, 60);
        // The first battle is kept to tell it from its successor, and its speed so that UseCard
        // can see when the card has given it back.
        var (first, speed) = (TheBattle, Time.Scale);
        UseCard();

        Ask("ButtonRetry");
        // IsFighting still holds for the old battle until it is replaced, so the reference is
        // compared as well.
        Await(() => IsFighting() && TheBattle != first, 60);
        var second = TheBattle;
        UseCard();
        GiveUp();
        Assert.DoesNotContain(Scenes.FindAll<Behaviour>(includeInactive: true), static left => left is EntityVisual or GroundVisual
            or BattleSceneHandler);
        Assert.Equal(1, Time.Scale);

        EnterStage();
        Await(() => IsFighting() && TheBattle != second, 60);
        // One visual for each living character, inactive ones counted too: any figure left from
        // the battles before would make the number too high.
        Assert.Equal(TheBattle.AllAliveCharacters.Count(), Scenes.FindAll<CharacterVisual>(includeInactive: true).Count);

        void UseCard()
        {
            // The event is subscribed before the card is used, so it can't be missed. The wait at
            // the end lasts until the card's timeline is over and time runs at the battle's own
            // speed again; otherwise a retry or exit would fall into it.
            var used = 0;
            TheBattle.PlayerSkillCardUsed += (_, _) => used++;
            Await(static () => Commander.Ready != null);
            new Commander(world).Use(Commander.Ready!);
            Await(() => used == 1 && Time.Scale == speed && !SkillTimelinePlayer.IsPlayingAny);
        }
    }

    [Fact]
    public void A_team_in_which_nobody_is_left_pays_no_fee()
    {
        GoHome();
        // Only the client's inventory is emptied. The handler watches for the entry request, which
        // would take the fee, and lets each call through by returning null.
        ZorvAccount.Instance.CharacterInventory.Initialize();
        var isPaid = false;
        game.Spoil = asked =>
        {
            isPaid |= asked == Protocol.Campaign_EnterSubStage;
            return null;
        };
        EnterStage();
        Await(static () => Stands<UIPopup_System>() && The<UIPopup_System>().ConfirmButton.SceneObject.ActiveInHierarchy);
        The<UIPopup_System>().Tap("ConfirmButton");
        Await(Stands<UILobby>);
        Assert.False(isPaid);
    }

    [Theory]
    [InlineData(BattleTypes.SingleRaid)]
    [InlineData(BattleTypes.MultiRaid)]
    [InlineData(BattleTypes.EliminateRaid)]
    [InlineData(BattleTypes.WorldRaid)]
    public void A_raid_whose_result_is_refused_shows_why_and_leads_home(BattleTypes kind)
    {
        GoHome();
        var flow = TaskManager.Instance.GetTask<ZorvBattleTask>()!;
        flow.StartGame(SampleBattle.Create("Raid_King_1", 3, SampleBattle.RecommendedTeam, 0, kind)!);
        Await(IsFighting, 60);
        flow.ForceClearBattle();
        Await(static () => Stands<UIPopup_System>() && The<UIPopup_System>().ConfirmButton.SceneObject.ActiveInHierarchy);
        // The handler is still in its Ending state while the message stands: the way home opens
        // only after it is confirmed.
        Assert.Equal(BattleSceneState.Ending, flow.Handler!.BattleState);
        The<UIPopup_System>().Tap("ConfirmButton");
        Await(static () => Stands<UILobby>() && !UIManager.Instance.IsOpened<UILoading>());
    }

    [Fact]
    public void A_boss_that_all_have_fought_is_named_when_he_falls()
    {
        GoHome();
        // The result is answered with an empty response instead of asking the server, so the
        // victory screen opens; the stage id set below decides which boss it names.
        game.Spoil = static asked => asked == Protocol.WorldRaid_BattleResult ? WireFault.Answer(asked, new WorldRaidBattleResultResponse())
            : null;
        var boss = DataManager.Need<WorldRaidData>().WorldRaidSeasonInfos.First().RaidBossGroup[0].GroupId;
        DataManager.Need<WorldRaidData>().TryGetStageInfosByGroupId(boss, out var stages);
        var setting = SampleBattle.Create("Raid_King_1", 3, SampleBattle.RecommendedTeam, 0, BattleTypes.WorldRaid)!;
        setting.StageId = stages[0].Id;
        setting.RaidSetting!.LastBossIndex = 0;
        var flow = TaskManager.Instance.GetTask<ZorvBattleTask>()!;
        flow.StartGame(setting);
        Await(IsFighting, 60);
        flow.ForceClearBattle();
        Await(Stands<UIVictory>, 60);
        Assert.Contains(stages[0].GetStageBossName(), The<UIVictory>().WorldRaidResultDamageLabel.Text);
    }

    [Fact]
    public void Who_fights_a_boss_with_others_tells_them_and_sees_what_they_do()
    {
        const long Other = 77, Damage = 5000;
        GoHome();
        var reports = 0;
        game.Spoil = asked =>
        {
            if (asked != Protocol.Raid_BattleUpdate)
                return null;
            reports++;
            return WireFault.Answer(asked,
                new RaidBattleUpdateResponse
                {
                    RaidBattleDB =
                    new() { RaidMembers = new(new RaidMemberDescription(Other, 10001, "Mina", Damage)) }
                });
        };
        TaskManager.Instance.GetTask<ZorvBattleTask>()!.StartGame(SampleBattle.Create("Raid_King_1", 3, SampleBattle.RecommendedTeam, 0,
            BattleTypes.MultiRaid)!);
        Await(IsFighting, 60);
        var raid = (MultiRaidBattle)TheBattle;
        // The count is taken between frames 180 and 229, and 3 reports must have gone out by then.
        // While paused, 60 rendered frames may add none: reports follow the battle's frames, not
        // the screen's.
        Await(() => raid.CurrentFrame is >= 180 and < 230);
        Await(() => reports == 3 && raid.GetDamage(Other) == Damage);
        TimeScaleService.Pause(this, 0, 1);
        world.Frames(60);
        Assert.Equal(3, reports);
        TimeScaleService.Resume(this);
    }

    [Fact]
    public void A_storys_battle_that_was_won_once_may_be_skipped()
    {
        const long First = 101, Episode = 102;
        GoHome(static call =>
        {
            // The episode needs a history of its own for its battle to be skippable. A team is put
            // ready as well, since the formation screen comes before the fight.
            foreach (var id in new[] { First, Episode })
                call.Change(Books.Stories).Histories.Add(new()
                {
                    AccountServerId = call.Account,
                    ScenarioUniqueId = id,
                    ClearDateTime = call.Now
                });
            StandReadyFor(call, EchelonType.Scenario);
        });
        TaskManager.Instance.GetOrAddTask<ScenarioModeTask>().StartScenarioMode(Episode);
        Listen(static () => Stands<UIFormation>() && The<UIFormation>().UIEchelonInfo is { Init: true, SavesRunning: 0 });
        The<UIFormation>().Tap("ActionButton");
        Await(IsFighting, 60);
        Assert.StartsWith("02 ", The<UIBattle>().Read("StageLabel"), StringComparison.Ordinal);
        The<UIBattle>().Tap("SkipActiveButton");
        Await(Stands<UIPopup_System>);
        The<UIPopup_System>().OkButton.Tap();
        Listen(static () => Stands<UIScenarioMode_MainChapter>());
        world.Frames(60);
        Assert.False(UIManager.Instance.IsOpened<UIPopup_System>() || UIManager.Instance.IsOpened<UILoading>());

        // Stories may come before the formation and after the skipped battle. Each pass touches an
        // open one on, then asks for the real goal, within a limit of 120.
        void Listen(Func<bool> isOver) => Await(() =>
        {
            if (UIManager.Instance.Get<UIScenarioNew>() is { IsStanding: true } story)
                story.OnTouch();
            return isOver();
        }, 120);
    }

    /// <summary>
    /// More than 30 logic frames have to be over, so that the tests act on a battle that moves and
    /// not on its first moment.
    /// </summary>
    private static bool IsFighting() =>
        Stands<UIBattle>() && TaskManager.Instance.GetTask<ZorvBattleTask>() is
        {
            Handler:
            {
                BattleState: BattleSceneState.InBattle,
                LogicFrame: > 30
            }
        };

    /// <summary>Stops the battle, presses that button of the menu and confirms it.</summary>
    private void Ask(string button)
    {
        if (!UIManager.Instance.IsOpened<UIPause>())
            The<UIBattle>().Tap("PauseButton");
        Await(Stands<UIPause>);
        The<UIPause>().Tap(button);
        Await(Stands<UIPopup_System>);
        The<UIPopup_System>().OkButton.Tap();
    }

    [Fact]
    public void A_new_beginning_that_is_not_granted_leaves_the_player_every_other_way()
    {
        GoHome();
        EnterStage();
        Await(IsFighting, 60);
        // The handler reads the variable at each request, so the later assignment changes the
        // answer without a new handler.
        var (battle, answer) = (TheBattle, WireFault.Error(WebAPIErrorCode.CampaignStagePlayLimit));
        game.Spoil = asked => asked == Protocol.ContentSave_Get ? answer : null;
        Ask("ButtonRetry");
        Await(static () => Stands<UIPopup_System>() && The<UIPopup_System>().ConfirmButton.SceneObject.ActiveInHierarchy);
        The<UIPopup_System>().Tap("ConfirmButton");
        Await(Stands<UIPause>);
        The<UIPause>().Tap("ButtonContinueBind[1]");
        // The same battle object has to run on, and more than 10 frames further proves that it
        // isn't still paused.
        var frame = battle.CurrentFrame;
        Await(() => TheBattle == battle && battle.CurrentFrame > frame + 10);

        // The entry is over.
        answer = WireFault.Answer(Protocol.ContentSave_Get, new ContentSaveGetResponse());
        // An empty save means there is no entry to begin anew. Confirming now leads to the stage
        // list, where the refusal before led back to the pause.
        Ask("ButtonRetry");
        Await(static () => Stands<UIPopup_System>() && The<UIPopup_System>().ConfirmButton.SceneObject.ActiveInHierarchy);
        The<UIPopup_System>().Tap("ConfirmButton");
        Await(IsBack, 60);
        Assert.Equal(1, Time.Scale);
    }

    [Fact]
    public void Ten_new_beginnings_leave_nothing_behind()
    {
        GoHome();
        EnterStage();
        Await(IsFighting, 60);
        var counts = new List<int>();
        for (var i = 0; i < 10; i++)
        {
            var before = TheBattle;
            Ask("ButtonRetry");
            Await(() => IsFighting() && TheBattle != before, 60);
            // Inactive components count too, so what is switched off but kept also shows. The
            // third battle is the measure: at 5000 components the last may have 4900 to 5100.
            counts.Add(Scenes.FindAll<Component>(includeInactive: true).Count);
        }
        // The first may still fill pools; what a fight shows at this moment differs by a few sparks.
        Assert.InRange(counts[^1], counts[2] * 0.98, counts[2] * 1.02);
        Assert.Equal(TheBattle.AllAliveCharacters.Count(), Scenes.FindAll<CharacterVisual>(includeInactive: true).Count);
    }

    /// <summary>Lost ones, and a won one in between. Fifty of them end like these.</summary>
    [Fact]
    public void Battle_after_battle_leaves_nothing_behind()
    {
        GoHome(static call => call.Ledger.Give([new ParcelInfo(ParcelType.Currency, (long)CurrencyTypes.ActionPoint, 500)]));
        // One tally for each battle. A kind fails only if it grew both from the third to the
        // fourth and from the fourth to the fifth: 3, 4, 5 fails, while 3, 5, 5 passes. A kind
        // that is missing counts as 0.
        var left = new List<Dictionary<string, int>>();
        for (var i = 0; i < 5; i++)
        {
            EnterStage();
            Await(IsFighting, 60);
            if (i == 1)
            {
                Await(static () => Stands<UIVictory>() && The<UIVictory>().showResultButton.isColliderEnabled, 200);
                The<UIVictory>().Tap("showResultButton");
                Await(IsBack, 60);
            }
            else
            {
                Await(static () => TheBattle.CurrentFrame > 200, 60);
                GiveUp();
            }
            // Whatever still ends, ends soon.
            Await(static () => !Remains().Any());
            // Trailing digits are cut from the name, so that "spark7" and "spark12" fall into one
            // kind.
            left.Add(Scenes.FindAll<Component>(includeInactive: true)
                .CountBy(static part => $"{part.GetType().Name} {part.Name.TrimEnd([.. "0123456789"])}").ToDictionary());
        }
        // A pool keeps as many bubbles or sparks as were once seen together, which is a matter of moments. What is left behind grows each time.
        Assert.DoesNotContain(left[4], kind => left[3].GetValueOrDefault(kind.Key) is var before
            && kind.Value > before && before > left[2].GetValueOrDefault(kind.Key));
    }

    [Fact]
    public void Whoever_logs_out_of_a_battle_finds_it_again_each_time()
    {
        GoHome();
        EnterStage();
        Await(IsFighting, 60);
        for (var i = 0; i < 3; i++)
        {
            var before = TheBattle;
            ComeAgain(() => IsFighting() && TheBattle != before);
            Assert.Equal(TheBattle.AllAliveCharacters.Count(), Scenes.FindAll<CharacterVisual>(includeInactive: true).Count);
        }
        GiveUp();
        Await(static () => !Remains().Any());
    }

    /// <summary>
    /// Names what keeps a battle from being fully over: its visuals, living particles, routines,
    /// held input or changed time, and loads or calls under way. It yields lazily, so Any stops at
    /// the first.
    /// </summary>
    private static IEnumerable<string> Remains()
    {
        foreach (var part in Scenes.FindAll<Behaviour>(includeInactive: true))
            if (part is EntityVisual or GroundVisual or BattleSceneHandler or ParticleEffect { ActiveAndEnabled: true, IsAlive: true })
                yield return part.Name;
        foreach (var routine in GameLoop.Routines.Names)
            yield return routine;
        if (!UIManager.CanInputLayer.CanInput || Time.Scale != 1)
            yield return "a lock";
        // On a busy machine, what the screen behind the battle shows comes late.
        if (AssetLoader.IsBusy || WebCall.UnderWay > 0)
            yield return "a load";
    }

    private void GiveUp()
    {
        // Leads from the menu through the defeat's two buttons to the stage list. Each tap there
        // waits until its button is shown, and the end waits for the loading screen to go.
        Ask("ButtonExitBind[1]");
        Await(static () => Stands<UIDefeat>() && The<UIDefeat>().showResultButton.SceneObject.ActiveInHierarchy, 60);
        The<UIDefeat>().Tap("showResultButton");
        Await(static () => The<UIDefeat>().confirmButton.SceneObject.ActiveInHierarchy);
        The<UIDefeat>().Tap("confirmButton");
        Await(static () => Stands<UIStageSelect>() && !UIManager.Instance.IsOpened<UILoading>());
    }

    /// <summary>
    /// Read from the task at each use, so it changes with a retry; a test that compares battles
    /// keeps its own reference. There has to be a battle task when it is called.
    /// </summary>
    private static Battle TheBattle => TaskManager.Instance.GetTask<ZorvBattleTask>()!.Battle!;

    [Fact]
    public void A_team_stands_as_it_was_left_and_a_refused_change_is_taken_back()
    {
        GoHome();
        var started = 0;
        Open();
        var places = Places();
        var (first, second) = (places[0].Occupant!.UniqueId, places[1].Occupant?.UniqueId);
        // Putting a character on another place swaps the two, so (first, second) becomes (second,
        // first). The second place may be empty; then second is null and the first place ends up
        // empty.
        places[1].ChangeCharacter(places[0].Character!);
        Await(IsReady);
        The<UIFormation>().OnBack();
        Await(IsHome);
        Open();
        places = Places();
        Assert.Equal((second, first), (places[0].Occupant?.UniqueId, places[1].Occupant!.UniqueId));

        // The save is refused, so the move to the third place has to be undone: after the message
        // the character is back on the second.
        game.Spoil = static asked => asked == Protocol.Echelon_Save ? WireFault.Error(WebAPIErrorCode.EchelonEmptyLeader) : null;
        places[2].ChangeCharacter(places[1].Character!);
        Await(Stands<UIPopup_System>);
        The<UIPopup_System>().Tap("ConfirmButton");
        Await(() => IsReady() && places[1].Occupant?.UniqueId == first);
        game.Spoil = static _ => null;

        The<UIFormation>().UIEchelonInfo.Tap("EditButton");
        Await(Stands<UIPopup_Formation_CharEdit>);
        The<UIPopup_Formation_CharEdit>().Tap("AutoTeamSettingButton");
        The<UIPopup_Formation_CharEdit>().Tap("OkButton");
        Await(static () => !UIManager.Instance.IsOpened<UIPopup_Formation_CharEdit>() && IsReady());
        Assert.NotNull(places[0].Occupant);
        The<UIFormation>().Tap("ActionButton");
        Await(() => started == 1);

        void Open()
        {
            UIManager.Instance.OpenAsync<UIFormation>(screen =>
                screen.Init(UIFormation.From.SubStage, Stage, (_, number) => started = number, StageTopography.Street, null, -1, false));
            Await(static () => Stands<UIFormation>() && IsReady());
        }

        static TeamPosition[] Places() => The<UIFormation>().UIEchelonInfo.Positions;

        static bool IsReady() => UIManager.Instance.Get<UIFormation>()?.UIEchelonInfo is { Init: true, SavesRunning: 0 }
            && UIManager.CanInputLayer.CanInput;
    }

    [Theory]
    [InlineData("refused")]
    [InlineData("refused as unknown")]
    [InlineData("cut off")]
    public void A_result_that_the_server_does_not_take_holds_nobody_up(string fault)
    {
        GoHome();
        // Two answers are errors the server gives; the last is a body that ends after its first
        // brace and so can't be read.
        game.Spoil = asked => asked != Protocol.Campaign_SubStageResult ? null : fault switch
        {
            "refused" => WireFault.Error(WebAPIErrorCode.CampaignStagePlayLimit),
            "refused as unknown" => WireFault.Error(WebAPIErrorCode.CampaignStageInvalidSaveData),
            _ => new WireFault.Other("{"),
        };
        EnterStage();
        Await(Stands<UIPopup_System>, 120);
        if (fault == "cut off")
        {
            // What the server has settled is unknown: the next login tells.
            Await(static () => Closed() && Stands<UITitle>(), 120);
            return;
        }
        // A result refused as unknown skips the victory, and its message leads straight to the
        // list; the plain refusal still lets the player see it.
        if (fault != "refused as unknown")
        {
            Await(static () => Closed() && Stands<UIVictory>() && The<UIVictory>().showResultButton.isColliderEnabled, 120);
            The<UIVictory>().Tap("showResultButton");
        }
        Await(static () => Closed() && IsBack(), 60);
    }

    /// <summary>At the list from which the stage was entered. What the victory still has to show is put away.</summary>
    private static bool IsBack()
    {
        // It takes one step at each call: the mission popup is closed first, else the victory is
        // confirmed. The result is true only when the list stands and loading is over.
        if (Stands<UIStageMissionPopup>())
            Input.ReportKey(Key.Back);
        else if (Stands<UIVictory>() && The<UIVictory>().confirmButton.SceneObject.ActiveInHierarchy)
            The<UIVictory>().Tap("confirmButton");
        return Stands<UIStageSelect>() && !UIManager.Instance.IsOpened<UILoading>();
    }

    /// <summary>The message is read and put away; on a slow machine a call that is asked again may bring another.</summary>
    private static bool Closed()
    {
        // The tap may not close the popup at once, so the check after it can fail in this pass and
        // hold in the next.
        if (Stands<UIPopup_System>())
            The<UIPopup_System>().Tap("ConfirmButton");
        return !UIManager.Instance.IsOpened<UIPopup_System>();
    }
}
