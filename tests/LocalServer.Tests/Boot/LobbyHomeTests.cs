/*
 * Plays the lobby through logins, the turn of a day, window sizes, broken-off battles and logouts,
 * and checks what the player finds there. GoHome brings up a lobby, optionally after preparing the
 * account on the server, and ComeAgain logs in anew to show what was kept. Conditions are polled
 * with Await, and some of them assert inside the poll, so that a wrong state in between fails as
 * well as a wrong end. Where the day matters, a local variable serves as the clock and must be set
 * before the login that is to see it.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>The lobby as a player has it, day after day.</summary>
[Collection(World.Collection)]
public sealed class LobbyHomeTests : PlayerAtHome
{
    private const long Stage = 1011101, FirstStory = 110101, Kaya = 10003;

    private static UILobby Lobby => The<UILobby>();

    /// <summary>
    /// Read from the client's save data at each use, so it shows the choice as it is now, also
    /// after another login.
    /// </summary>
    private static LobbyCharacterSelectData Chosen => ClientSaveDataRepository.Instance.Get<LobbyCharacterSelectData>();

    [Fact]
    public void She_greets_answers_a_touch_and_her_notices_come_once_a_day()
    {
        GoHome();
        Await(static () => Lobby.Container is { SpineCharacter: not null, ChatDialog.IsPlaying: true });
        Await(Stands<UINotice>);
        // The choice not to see it again today has to be made before the notice closes; both
        // checks further down rest on it.
        The<UINotice>().Tap("NotSeeingTodayToggle");
        The<UINotice>().Tap("closebutton");
        HearNews();
        var talk = Lobby.Container!.ChatDialog!;
        // The greeting must be over first. Otherwise the wait after the touch would be met by the
        // greeting still playing, and the touch would prove nothing.
        Await(() => !talk.IsPlaying);
        ScreenDriver.TapMiddle(Lobby.Container.bodyTouch!);
        Await(() => talk.IsPlaying && SoundManager.Instance.DefaultDialogAudioSource!.IsPlaying);

        // Neither on the way back from elsewhere, nor at another login today.
        Open<UIMailBox>();
        UIManager.Instance.ToLobby(null);
        Await(IsHome);
        // That something stays away can only be seen after giving it time to appear.
        world.Frames(120);
        Assert.False(UIManager.Instance.IsOpened<UINotice>());
        ComeAgain();
        world.Frames(120);
        Assert.False(UIManager.Instance.IsOpened<UINotice>());
    }

    private void Pick(params long[] students)
    {
        Open<UILobbyCharacterSelectPopup>();
        // A click on a student who is already chosen takes her out, so the old choice is clicked
        // away first and the new one clicked in. With two new students the list ends at two,
        // whoever stood in it before. ToArray fixes the ids before the first message goes out,
        // since the messages change the choice being read.
        foreach (var id in Chosen.CharacterIds!.Concat(students).ToArray())
            MessagingSystem.Instance.TriggerMessage(new ClickLobbyCharacterMessage(id));
        The<UILobbyCharacterSelectPopup>().Tap("OkButton");
    }

    [Fact]
    public void Whom_the_player_picked_stands_there_again_and_a_minute_of_peace_leaves_only_her()
    {
        GoHome();
        HearNews();
        var first = Chosen.CurrCharacterId;
        // The student already standing there is left out, so the wait for picked[0] can't be met
        // before the change has happened.
        long[] picked = [.. ZorvAccount.Instance.CharacterInventory.All.Select(static student => student.UniqueId).Where(id => id != first)
            .Take(2)];
        Pick(picked);
        Await(() => Lobby.Container?.CharacterId == picked[0] && UIManager.CanInputLayer.CanInput);
        HearNews();
        Lobby.Tap("NextCharacterSpineButton");
        Await(() => Lobby.Container?.CharacterId == picked[1]);
        ComeAgain();
        HearNews();
        // After the new login the student last shown is back, not the first of the choice, and the
        // choice still has both.
        Assert.Equal((picked[1], picked.Length), (Lobby.Container!.CharacterId, Chosen.CharacterIds!.Count));

        Assert.True(Lobby.Shows("StageSelectButton"));
        // The limit has to be longer than the minute of peace after which the view opens by
        // itself.
        Await(static () => Lobby.ScreenshotMode!.IsOpen, 70);
        Assert.False(Lobby.Shows("StageSelectButton"));
        world.Tap(new(640, 360));
        Await(static () => Stands<UILobby>() && Lobby.Shows("StageSelectButton"));
    }

    /// <summary>The place and the student in it: neither is seen alone.</summary>
    private static bool IsPictureWhole =>
        Lobby.Container is { BGTexture.Texture: not null, SpineCharacter.SceneObject.ActiveInHierarchy: true };

    [Fact]
    public void A_memory_comes_whole_and_begins_with_its_scene_which_can_be_skipped()
    {
        GoHome(static call => call.Ledger.Give([new ParcelInfo(ParcelType.MemoryLobby, Kaya, 1)]));
        HearNews();
        Pick(Kaya);
        // The assertion runs at each poll, so a place without its student, or a student without
        // her place, fails the test even if it lasts only a moment before the skip button shows.
        Await(static () =>
        {
            Assert.True(IsPictureWhole);
            return Lobby.Shows("MemoryLobbySkipButton") && UIManager.CanInputLayer.CanInput;
        });
        Assert.False(Lobby.Shows("StageSelectButton"));
        Lobby.Tap("MemoryLobbySkipButton");
        Await(Stands<UIPopup_System>);
        The<UIPopup_System>().Tap("OkButtonNormal");
        Await(static () => Lobby.Shows("StageSelectButton") && !Lobby.Shows("MemoryLobbySkipButton"));
        HearNews();
        Assert.True(Lobby.LobbySpineLoadInfo.Memory);

        // This login is watched through a condition of its own. As long as there is no visible
        // lobby nothing is demanded; from the first poll that sees one, the picture must be whole.
        ComeAgain(static () =>
        {
            var isSeen = UIManager.Instance.Get<UILobby>() is { SceneObject.ActiveInHierarchy: true };
            Assert.True(!isSeen || IsPictureWhole);
            return isSeen;
        });
        Assert.True(Lobby.LobbySpineLoadInfo.Memory);
    }

    /// <summary>The tickets of the last day are spent. Nothing is touched at four, and the student stands there alone.</summary>
    [Fact]
    public void A_lobby_that_stands_open_at_four_is_that_of_the_new_day()
    {
        // One minute before four. The lambda reads the variable and not a copy of its value, so
        // adding two minutes below moves the clock to 4:01, across the start of the new day.
        var now = new DateTime(2026, 3, 5, 3, 59, 0);
        game.Clock = () => now;
        GoHome(static call =>
        {
            WinAll(call);
            // Without tickets the badge is dark at first, so its lighting up later can only come
            // from the new day.
            call.Change(Books.Purse).CurrencyDict[CurrencyTypes.AcademyTicket] = 0;
        });
        HearNews();
        var badge = Lobby.GetComponentInChildren<UIAcademyRedDot>(includeInactive: true)!;
        Assert.True(HasGuide() && !badge.redDot.SceneObject.ActiveSelf);
        Await(static () => Lobby.ScreenshotMode!.IsOpen, 70);
        now = now.AddMinutes(2);
        // The client keeps time by its own watch, which has to be told the new moment separately.
        ClientTimeWatch.TakeServerTime(now.Ticks);
        // The condition is never met, so this runs for its whole length and leaves the lobby
        // untouched while the day turns.
        world.Within(5, static () => false);
        world.Tap(new(640, 360));
        // The guide banner is asserted at each poll, so a refresh that takes it away for a moment
        // fails too.
        Await(() =>
        {
            Assert.True(HasGuide());
            return badge.redDot.SceneObject.ActiveSelf;
        });
        Assert.DoesNotContain(world.Lines, static line => line.Contains("can't start", StringComparison.Ordinal));

        static bool HasGuide() => Lobby.smallBanners!.OfType<GuideMissionSmallBanner>().Any();
    }

    [Fact]
    public void The_lobby_reads_well_in_every_window()
    {
        GoHome();
        HearNews();
        // Gathered over both languages and all windows before anything is asserted, so one run
        // names all the faults it found.
        var faults = new List<string>();
        foreach (var language in new[] { Language.Kr, Language.Jp })
        {
            GameSetting.Language = language;
            ScreenLooks.RefreshLanguage();
            foreach (var (width, height) in InterfaceCheck.Windows)
            {
                Screen.Resize(width, height);
                // Leaving and coming back after the resize means that the lobby examined has been
                // shown anew at this size.
                UIManager.Instance.OpenAsync<UIMailBox>();
                Await(Stands<UIMailBox>);
                UIManager.Instance.ToLobby(null);
                Await(IsHome);
                HearNews();
                faults.AddRange(InterfaceCheck.FaultsOf(Lobby.SceneObject).Select(fault => $"{width} x {height}, {language}: {fault}"));
            }
        }
        // The language is static and outlives this test, so it is put back before the assertion
        // that may throw.
        GameSetting.Language = Language.Kr;
        Assert.Empty(faults);
    }

    /// <summary>
    /// Run once with a new account and once with one of level 30 that has won its stages, since the
    /// two see different buttons working.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void No_button_leads_out_of_the_game(bool isGrown)
    {
        GoHome(call =>
        {
            if (!isGrown)
                return;
            call.Ledger.Change(call.Ledger.Account).Level = 30;
            WinAll(call);
        });
        HearNews();
        // These change what stands in the lobby.
        string[] hers = [Lobby.PrevCharacterSpineButton!.Name, Lobby.NextCharacterSpineButton!.Name, Lobby.RotateSpineButton!.Name,
            Lobby.ScreenshotModeButton!.Name];
        // Searched again at each call, because a button kept from before may belong to a lobby
        // that has been freed. The loop goes by index and so relies on a lobby made anew listing
        // its buttons in the same order.
        ZorvButton[] Buttons() => [.. Lobby.GetComponentsInChildren<ZorvButton>(includeInactive: true)];
        for (var i = 0; i < Buttons().Length; i++)
        {
            // The cafe frees the lobby's memory: on the way back it is made anew.
            var button = Buttons()[i];
            // Of lists, what can be seen.
            if (!button.SceneObject.ActiveInHierarchy || button.GetComponent<TouchArea>() is not { Enabled: true } area || !IsSeen(area))
                continue;
            // This one shows a tip inside the lobby and opens no screen, so the count of opened
            // screens below would wrongly call it dead.
            if (button.Name == "apButton")
            {
                button.Tap();
                Assert.NotEqual("", Lobby.Read("apTip.tooltipLabel"));
                ScreenDriver.TapMiddle(Lobby);
                Assert.False(Lobby.Shows("apTip.tooltipParent"));
                continue;
            }
            // A fresh count for each button. The listener is attached before the tap, so a screen
            // that opens during the tap itself is counted, and detached before the way back, which
            // may open screens of its own.
            var opened = 0;
            bool Count(BaseMessage _) => ++opened > 0;
            MessagingSystem.Instance.AttachListener<UIOpenMessage>(Count);
            button.Tap();
            // Some ask the server first.
            if (hers.Contains(button.Name))
                world.Frames(30);
            else
                Assert.True(world.Until(() => opened > 0), $"{button.Name} leads nowhere");
            Await(static () => UIManager.CanInputLayer.CanInput);
            MessagingSystem.Instance.DetachListener<UIOpenMessage>(Count);
            // An open title would mean that the button has thrown the player out of the game.
            Assert.False(UIManager.Instance.IsOpened<UITitle>(), Story);
            GoBackToLobby();
        }
        Assert.DoesNotContain(world.Lines, static line => line.StartsWith("Error", StringComparison.Ordinal));

        // Corners 0 and 2 lie opposite each other, so half their sum is the centre: (0, 0) and
        // (200, 100) give (100, 50). The area counts as seen if what a touch finds there belongs
        // to it, which rules out buttons that are covered or scrolled out of their list.
        static bool IsSeen(TouchArea area)
        {
            var corners = area.GetComponent<Widget>()!.WorldCorners;
            return InterfaceInput.Find(InterfaceRoot.WorldToScreen((corners[0] + corners[2]) / 2)) is SceneObject found
                && found.Transform.IsChildOf(area.Transform);
        }

        void GoBackToLobby()
        {
            // Takes at most one step at each poll: first out of the picture view, then back to the
            // lobby, then the last popup closed. The lobby counts as reached at the 31st poll that
            // finds nothing to do, because a popup may still arrive late. A step sets the count
            // back to zero; a poll with input blocked leaves it as it is.
            var quiet = 0;
            Await(() =>
            {
                if (!UIManager.CanInputLayer.CanInput)
                    return false;
                // Asked before Lobby is touched, since a screen such as the cafe unloads it.
                if (!UIManager.Instance.IsLoaded<UILobby>())
                {
                    UIManager.Instance.ToLobby(null);
                    return false;
                }
                // A touch shows the way back for a moment.
                if (Lobby.ScreenshotMode is { IsOpen: true, lobbyButton.SceneObject.ActiveInHierarchy: true } view)
                    view.lobbyButton.Tap();
                else if (Lobby.ScreenshotMode!.IsOpen)
                    world.Tap(new(640, 360));
                else if (UIManager.Instance.UIStack is not [UILobby])
                    UIManager.Instance.ToLobby(null);
                else if (UIManager.Instance.OpenUIList.LastOrDefault(static screen => screen is not UILobby) is UIBase popup)
                    UIManager.Instance.Close(popup);
                else
                    return ++quiet > 30;
                quiet = 0;
                return false;
            }, 60);
        }
    }

    [Fact]
    public void A_thing_tells_how_many_there_are_and_its_way_leads_to_the_stage()
    {
        const long report = 10;
        GoHome(static call =>
        {
            call.Ledger.Give([new ParcelInfo(ParcelType.Item, report, 5)]);
            WinAll(call);
        });
        HearNews();
        Open<UINonEquipmentInventory>();
        var bag = The<UINonEquipmentInventory>();
        bag.MoveTo(ZorvAccount.Instance.ItemInventory.FindItem(report)!, null);
        world.Frames(30);
        bag.Tap("shortcutButton");
        Await(Stands<UIPopup_Tooltip>);
        var tooltip = The<UIPopup_Tooltip>();
        Assert.Equal(DataManager.Need<LocalizeEtcData>().GetName(ParcelType.Item, report), tooltip.Read("parcelTooltip.nameLabel"));
        world.Frames(30);
        // Needs at least one way that is open to the player, or First throws; the stages were won
        // beforehand for that.
        tooltip.parcelTooltip.scrollController.GetComponentsInChildren<TooltipShortcutScrollElement>()
            .First(static way => way.shortcutButton.IsActive).Tap("shortcutButton");
        Await(Stands<UIPopup_StageInfo_New>);
    }

    private static void EnterStage() =>
        TaskManager.Instance.GetOrAddTask<CampaignTask>().RequestEnterSubStage(DataManager.Need<CampaignData>().GetStageInfo(Stage)!, 1);

    /// <summary>
    /// The screen alone may stand before the fight does. More than 30 logic frames show that the
    /// battle is really running, and a missing task gives false.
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

    /// <summary>
    /// The same popup class serves other questions too, so the message decides whether this is the
    /// offer to resume.
    /// </summary>
    private static bool IsOffered() =>
        Stands<UIPopup_System>() && The<UIPopup_System>().Read("MessageLabels[0]") == ScreenLooks.Localize("CAMPAIGN_ALREADY_SAVEDATA");

    [Fact]
    public void A_stage_that_was_broken_off_is_offered_again()
    {
        // Two minutes before four. Three minutes are added during the battle, so the next login
        // falls at 4:01 on a new day and has stamps to give.
        var now = new DateTime(2026, 3, 12, 3, 58, 0);
        game.Clock = () => now;
        GoHome();
        // Taken before the stage is entered, as the base for the refund worked out at the end.
        var points = ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.ActionPoint);
        EnterStage();
        Await(IsFighting, 60);
        now = now.AddMinutes(3);
        ComeAgain(IsOffered);
        Assert.True(ZorvAccount.Instance.Attendance.ShouldAttendToday);
        The<UIPopup_System>().OkButton.Tap();
        // The day's stamps come with the lobby, not between the player and her battle.
        Await(static () =>
        {
            Assert.DoesNotContain(UIManager.Instance.OpenUIList, static screen => screen is AttendanceBoard);
            return IsFighting();
        }, 60);

        ComeAgain(IsOffered);
        // The back key must not give the battle up.
        Await(static () => The<UIPopup_System>().IsAnimationEnd && UIManager.CanInputLayer.CanInput);
        // The popup has finished its animation and accepts input by now, so the key really reaches
        // it and isn't merely lost.
        Input.ReportKey(Key.Back);
        world.Frames(30);
        Assert.True(IsOffered());
        The<UIPopup_System>().CancelButton.Tap();
        Await(IsHome);
        var price = DataManager.Need<CampaignData>().GetStageInfo(Stage)!.StageEnterCostAmount;
        // Giving up returns a percentage of the price. With 100 points, a price of 10 and a rate
        // of 90, for example, 100 - 10 + 9 leaves 99.
        Assert.Equal(points - price + price * ConstData.CommonData.StageFailedCurrencyRefundRate / 100,
            ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.ActionPoint));
        ComeAgain();
    }

    [Fact]
    public void Whoever_logs_out_in_the_middle_of_something_finds_the_title_as_it_was()
    {
        GoHome();
        var counts = new List<int>();
        // Six rounds go twice through battle, story and options, so whatever one of them leaves
        // behind is met again by the later rounds.
        for (var i = 0; i < 6; i++)
        {
            switch (i % 3)
            {
                case 0:
                    EnterStage();
                    Await(IsFighting, 60);
                    break;
                case 1:
                    TaskManager.Instance.GetOrAddTask<ScenarioTask>().StartScenarioGroupContinuous([FirstStory], null, 0, true);
                    Await(static () => UIManager.Instance.IsOpened<UIScenarioNew>(), 60);
                    break;
                default:
                    UIManager.Instance.OpenAsync<UIPopup_Option>();
                    Await(Stands<UIPopup_Option>);
                    break;
            }
            AssetHost.Logout();
            AwaitTitle();
            // Counted at the title with inactive objects included, so that leftovers which are
            // merely hidden show up too.
            counts.Add(Scenes.FindAll<Component>(includeInactive: true).Count);
            Assert.Equal(CameraClear.Color, UIManager.Instance.GameCamera!.Clear);
            // After a battle it is offered again.
            LogIn(i % 3 == 0 ? IsOffered : null);
            if (i % 3 == 0)
                The<UIPopup_System>().CancelButton.Tap();
            Await(IsHome);
            HearNews();
        }
        // Two percent either way of the first count: with 5000 components, 4900 to 5100 pass.
        // Leftovers that pile up from round to round leave that range.
        Assert.All(counts, count => Assert.InRange(count, counts[0] * 0.98, counts[0] * 1.02));
    }
}
