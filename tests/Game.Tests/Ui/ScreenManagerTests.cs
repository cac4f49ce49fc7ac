/*
 * Checks how the screen manager opens, stacks, closes and releases screens, and that input comes
 * free again whatever goes wrong on the way. The constructor registers small screen definitions;
 * tests add others, open them and compare the stack, the open list and the events that each screen
 * recorded in Heard. UISlow stands in for slow or failing screens: it keeps loading until IsReady
 * is set. The last tests cover what works alongside the screens: sounds, swipes, the loading
 * screen's rule and sequences that lock input while they play.
 */
using Zorv.Engine.Testing;

namespace Zorv.Game.Tests;

[Collection(World.Collection)]
public sealed class ScreenManagerTests : ScreenTest
{
    public ScreenManagerTests()
    {
        // Each of these joins the stack and opens with an animation of 0.1, so there is a time
        // between being asked for and being ready for input.
        foreach (var name in new[] { "UIFirst", "UISecond", "UIThird", "UILobby" })
            Screens.Add("ui/" + name, "ui",
                $"screen {name}:Zorv.Game.Tests.{name}  IsAddStack\n  plain ground  size=400x400\nclips ChangeUIAni\n  Open 0.1 = fade(ground)\n");
    }

    [Fact]
    public void The_way_back_leads_through_the_stacked_screens_to_the_lobby()
    {
        var (first, second) = (Open<UIFirst>(), Open<UISecond>());
        Open<UIThird>();
        Assert.Equal("UIFirst UISecond UIThird", Stack);
        Assert.False(second.SceneObject.ActiveSelf);

        // UISecond is already on the stack, so opening it goes back to it: UIThird is dropped and
        // no second entry is made.
        Open<UISecond>();
        Assert.Equal("UIFirst UISecond", Stack);
        Assert.Equal(["opened", "closed", "opened"], second.Heard);

        Input.ReportKey(Key.Back);
        Assert.True(World.Until(() => first is { IsAnimationEnd: true } && UIManager.CanInputLayer.CanInput));
        // The first screen hears "back" and not a second "opened", so a screen can tell a return
        // from a fresh opening.
        Assert.Equal(["opened", "closed", "back"], first.Heard);
        Assert.Equal(("UIFirst", false), (Stack, Manager.IsOpened<UISecond>()));

        // UIFirst is the last entry on the stack, and going back from there opens the lobby.
        Input.ReportKey(Key.Back);
        Assert.True(World.Until(() => Manager.IsOpened<UILobby>() && Manager.Get<UILobby>()!.IsAnimationEnd));
        Assert.False(Manager.IsOpened<UIFirst>());
        Assert.True(UIManager.CanInputLayer.CanInput);
    }

    [Fact]
    public void A_screen_that_was_called_for_before_the_player_turned_back_stands_alone()
    {
        Screens.Add("ui/UISlow", "ui", "screen UISlow  IsAddStack\n  plain ground  size=400x400\n");
        // Readiness is set beforehand because Open waits until the screen has finished opening.
        Manager.GetAsync<UISlow>(static screen => screen!.IsReady = true);
        var below = Open<UISlow>();
        var left = Open<UISecond>();
        // Makes the screen below slow again, so that turning back to it is still under way when
        // UIThird is called for.
        below.IsReady = false;
        left.OnBack();
        Open<UIThird>();
        below.IsReady = true;
        World.Frames(30);
        // Both keep their place on the way back, but the late screen must not appear: just UIThird
        // is open, and the two others are inactive.
        Assert.Equal("UISlow UIThird", Stack);
        Assert.Equal(["UIThird"], Manager.OpenUIList.Select(static screen => screen.Name));
        Assert.Equal((false, false), (below.SceneObject.ActiveSelf, left.SceneObject.ActiveSelf));
        Assert.True(UIManager.CanInputLayer.CanInput);

        // The screen that was overtaken can still be reached with the back key.
        Input.ReportKey(Key.Back);
        Assert.True(World.Until(() => below is { IsAnimationEnd: true } && UIManager.CanInputLayer.CanInput));
    }

    [Fact]
    public void Each_screen_has_its_band_of_depths()
    {
        Open<UIFirst>();
        var popup = Open<UIPopup>(screen => screen.InitializeByInput(1, "", "", null, 0, "OK"));
        // The popup lies above an ordinary screen, and the fading cover at 290 above both, so that
        // it can hide them.
        Assert.Equal((0, 190), (Manager.Get<UIFirst>()!.GetComponent<Panel>()!.Depth, popup.GetComponent<Panel>()!.Depth));
        Assert.Equal(290, Manager.FadeInOutPanel.Depth);
    }

    [Fact]
    public void A_screen_that_is_missing_or_fails_never_blocks_the_player()
    {
        // No such screen is registered, and the lock that opening puts on input must still be
        // lifted.
        Manager.OpenAsync("UINowhere");
        Assert.True(World.Until(() => UIManager.CanInputLayer.CanInput, 3), UIManager.CanInputLayer.GetInputLayerString());

        // Throws from the callback that prepares the screen. The error has to reach the log, the
        // screen must not count as open, and the next one must open normally.
        Manager.OpenAsync<UIFirst>(_ => throw new InvalidOperationException("on purpose"));
        Assert.True(World.Until(() => World.Lines.Exists(static line => line.Contains("on purpose"))
            && UIManager.CanInputLayer.CanInput, 3));
        Assert.False(Manager.IsOpened<UIFirst>());
        Assert.Equal("opened", Open<UISecond>().Heard[^1]);

        // The second callback closes the screen right away. Input has to come free although nobody
        // leaves it by hand.
        Manager.OpenAsync<UIThird>(null, screen => Manager.Close(screen));
        Assert.True(World.Until(() => Manager.IsLoaded<UIThird>() && UIManager.CanInputLayer.CanInput, 3),
            "It closed before its animation had ended.");
    }

    [Fact]
    public void A_screen_that_is_closed_while_it_loads_never_appears()
    {
        Screens.Add("ui/UISlow", "ui", "screen UISlow  IsAddStack IsFadeOutIn\n  plain ground  size=400x400\n");
        // Closed before loading has begun to deliver anything: the screen may still be loaded, but
        // it must not keep input locked.
        Manager.OpenAsync<UISlow>();
        Manager.Close<UISlow>();
        Assert.True(World.Until(() => Manager.IsLoaded<UISlow>() && UIManager.CanInputLayer.CanInput, 3));

        // The second way: the screen exists by now and waits for IsReady, so it is closed in the
        // middle of opening, with the cover possibly in front.
        Manager.OpenAsync<UISlow>();
        Assert.True(World.Until(() => Manager.Get<UISlow>()!.IsLoading, 3));
        Manager.Close<UISlow>();
        Assert.True(World.Until(() => UIManager.CanInputLayer.CanInput && !Manager.FadeInOutTween.SceneObject.ActiveSelf, 3),
            "What covered the screens has to go.");
        Manager.Get<UISlow>()!.IsReady = true;
        // The third way closes it from its own preparing callback, before it is shown.
        Manager.OpenAsync<UISlow>(screen => Manager.Close(screen));
        Assert.True(World.Until(() => UIManager.CanInputLayer.CanInput && !Manager.FadeInOutTween.SceneObject.ActiveSelf, 3));
        // After three attempts the screen has not once heard "opened" and has left no entry on the
        // stack.
        Assert.Equal((false, "", false), (Manager.IsOpened<UISlow>(), Stack, Manager.Get<UISlow>()!.Heard.Contains("opened")));

        // The closings must not spoil the screen for good: an ordinary opening still works.
        Assert.Equal("opened", Open<UISlow>().Heard[^1]);
    }

    [Fact]
    public void The_top_bar_that_made_room_for_a_screen_returns_when_that_does_not_come()
    {
        // Defines UIFirst again under the same address, this time with a top bar. This must come
        // before the screen is opened.
        Screens.Add("ui/UIFirst", "ui", "screen UIFirst  IsAddStack\n  plain ground  size=400x400\n  use TopBar title=UI_Sort\n");
        Screens.Add("ui/UISlow", "ui", "screen UISlow  IsAddStack HideTopBarOnOpenStart\n  plain ground  size=400x400\n");
        var bar = Open<UIFirst>().TopBar!.tween!;
        Manager.OpenAsync<UISlow>();
        // UISlow hides the bar as soon as its opening starts, while it is still loading. The bar's
        // tween then no longer runs forward.
        Assert.True(World.Until(() => Manager.Get<UISlow>() is { IsLoading: true } && !bar.IsForward, 3));
        Manager.Close<UISlow>();
        Assert.True(World.Until(() => bar.IsForward, 3));
    }

    [Fact]
    public void A_screen_that_fails_behind_the_cover_takes_the_cover_away()
    {
        Screens.Add("ui/UISlow", "ui", "screen UISlow  IsFadeOutIn\n  plain ground  size=400x400\n");
        // The screen is made ready first, so that the exception is the one thing that can hold up
        // the opening.
        Manager.GetAsync<UISlow>(static screen => screen!.IsReady = true);
        Manager.OpenAsync<UISlow>(static _ => throw new InvalidOperationException("on purpose"));
        Assert.True(World.Until(() => World.Lines.Exists(static line => line.Contains("on purpose")), 3));
        Assert.True(World.Until(() => !Manager.FadeInOutTween.SceneObject.ActiveSelf, 3));
    }

    [Fact]
    public void A_screen_that_fails_while_it_opens_or_closes_leaves_the_way_free()
    {
        Screens.Add("ui/UISlow", "ui", "screen UISlow  IsAddStack IsFadeOutIn\n  plain ground  size=400x400\n");
        Open<UIFirst>();
        // The screen loads but is told to fail both when it opens and when it closes.
        Manager.GetAsync<UISlow>(static screen => (screen!.IsReady, screen.FailsToOpen, screen.FailsToClose) = (true, true, true));
        Manager.OpenAsync<UISlow>();
        // Despite the failure the screen keeps its place on the stack, and neither the cover nor
        // the input lock stays behind.
        Assert.True(World.Until(() => Stack == "UIFirst UISlow" && UIManager.CanInputLayer.CanInput
            && !Manager.FadeInOutTween.SceneObject.ActiveSelf, 3), "The cover stays.");

        Open<UISecond>();
        Assert.Equal("UIFirst UISlow UISecond", Stack);
        // One of the screens fails on closing, and the others must still be closed and the open
        // list emptied.
        Manager.CloseAll();
        Assert.Empty(Manager.OpenUIList);
    }

    [Fact]
    public void The_loading_screen_is_waited_for_and_leaves_nothing_broken_when_all_is_cleared()
    {
        var heard = new List<string>();
        Manager.StartRoutine(Run());
        Assert.True(World.Until(() => heard.Count == 3, 5), string.Join(" ", heard));
        // The order is the point: the first callback runs after the screen is covered, and the
        // routine that waits goes on only after both callbacks.
        Assert.Equal(["covered", "open", "over"], heard);
        Assert.True(Manager.IsOpened<UILoading>());

        Manager.ClearUI();
        // The repeater must outlive the loading screen that held it, as the screen opened next
        // shows too.
        Assert.True(Manager.UIRepeater != null, "The loading screen only held it.");
        Assert.Equal("opened", Open<UIFirst>().Heard[^1]);

        // Runs as a routine of the manager, so "over" is added when the nested opening has ended.
        System.Collections.IEnumerator Run()
        {
            yield return Manager.CoOpenLoadingUIWithFadeOut(() => heard.Add("open"), () => heard.Add("covered"));
            heard.Add("over");
        }
    }

    [Fact]
    public void A_question_can_be_answered_while_the_loading_screen_stands()
    {
        Open<UIFirst>();
        Manager.StartRoutine(Manager.CoOpenLoadingUIWithFadeOut(null, null));
        // Waits until the cover has gone and just the loading screen is left, so that the popup is
        // tried against that alone.
        Assert.True(World.Until(() => Manager.IsOpened<UILoading>() && !Manager.FadeInOutTween.SceneObject.ActiveSelf, 5));
        var isAnswered = false;
        Tap(Open<UIPopup_System>(popup => popup.Initialize("?", () => isAnswered = true)).ConfirmButton);
        Assert.True(World.Until(() => isAnswered, 2));
        // With the popup answered, the key would reach the loading screen, which must stay.
        Input.ReportKey(Key.Back);
        World.Frames(30);
        Assert.True(Manager.IsOpened<UILoading>(), "The back key uncovered what is still loading.");
    }

    /// <summary>Its second answer gives something up for good, so only a touch may give it.</summary>
    [Fact]
    public void A_choice_keeps_the_back_key_from_the_screens_that_open_below_it()
    {
        Open<UIFirst>();
        var answers = new List<string>();
        // The two callbacks record which answer was given, so a back key that counted as an answer
        // would show up in the list.
        var choice = Open<UIPopup_System>(popup =>
            popup.InitializeChoiceWithKey("", "", "", () => answers.Add("ok"), () => answers.Add("cancel")));
        // Opens after the choice but lies below it, so the key has to be held back from this
        // screen too.
        var second = Open<UISecond>();
        Input.ReportKey(Key.Back);
        World.Frames(30);
        // Nothing has moved: no screen went back, no answer was given, and the screen below is not
        // being watched.
        Assert.Equal(("UIFirst UISecond", 0, false), (Stack, answers.Count, second.IsWatched));
        choice.Tap("OkButtonNormal");
        Assert.Equal(["ok"], answers);
        // Once the choice is answered, the same key works again on the screen that was below it.
        Input.ReportKey(Key.Back);
        Assert.True(World.Until(() => Stack == "UIFirst" && UIManager.CanInputLayer.CanInput, 3));
    }

    [Fact]
    public void The_cafe_s_doors_release_memory_and_the_way_back_survives_it()
    {
        Screens.Add("ui/UICafe", "ui", "screen UICafe:Zorv.Game.Tests.UICafe  IsAddStack\n  plain ground  size=400x400\n");
        ClientSaveDataRepository.Instance.Load<ClientOption>();
        // The handler is static and shared with other tests, so it is kept here and put back in
        // the finally block.
        var removeAll = AssetHost.RemoveAllScreens;
        // Connects the release of memory to the real manager. A missing rule is handed on as null
        // and not wrapped, since a wrapper would call it and fail.
        AssetHost.RemoveAllScreens = static (rule, force) =>
            [.. UIManager.Instance.RemoveAll(rule == null ? null : screen => rule(screen), force).Select(static screen => screen.Name)];
        try
        {
            var lobby = Open<UILobby>();
            // The exception comes after opening, at a time when the loading screen may still
            // stand; that must be taken away all the same.
            Manager.OpenAsync<UICafe>(null, static _ => throw new InvalidOperationException("on purpose"));
            Assert.True(World.Until(() => Manager.Get<UICafe>() is { IsAnimationEnd: true }, 5));
            var cafe = Manager.Get<UICafe>()!;
            Assert.True(World.Until(() => !Manager.IsOpened<UILoading>() && !Manager.FadeInOutTween.SceneObject.ActiveSelf, 5));
            // The variable still holds the screen opened above, so this is true because a
            // destroyed screen compares equal to null. The lobby was released, not just hidden.
            Assert.True(lobby == null);

            cafe.OnBack();
            Assert.True(World.Until(() => Manager.Get<UILobby>() is { IsAnimationEnd: true } && UIManager.CanInputLayer.CanInput, 10),
                UIManager.CanInputLayer.GetInputLayerString());
            Assert.True(World.Until(() => !Manager.IsOpened<UILoading>() && !Manager.FadeInOutTween.SceneObject.ActiveSelf, 5));
            // On the way out the cafe is unloaded in its turn and the lobby is the one entry on
            // the stack.
            Assert.Equal(("UILobby", false, false), (Stack, Manager.IsLoaded<UICafe>(), Manager.UIRepeater.SceneObject.ActiveSelf));
            // The one deliberate error may be in the log, and no other.
            Assert.Single(World.Lines, static line => line.Contains("on purpose") || line.StartsWith("Error", StringComparison.Ordinal));
        }
        finally
        {
            AssetHost.RemoveAllScreens = removeAll;
        }
    }

    [Fact]
    public void A_screen_that_may_stand_twice_on_the_way_back_does_not_hide_itself()
    {
        Open<UIFirst>();
        Open<UICharacterDetail>();
        // Opens the screen again while it is on top. Hiding the previous top screen would hide the
        // new one, as both are the same object.
        Manager.OpenAsync<UICharacterDetail>();
        World.Frames(30);
        Assert.True(Manager.IsOpened<UICharacterDetail>() && Manager.Get<UICharacterDetail>()!.SceneObject.ActiveSelf);
        Assert.True(UIManager.CanInputLayer.CanInput);
    }

    [Fact]
    public void A_sound_that_comes_with_a_screen_is_heard_once_while_it_is_open()
    {
        var screen = Open<UIFirst>();
        var bell = new SceneObject("bell", screen.Transform);
        // Inactive while it is built, so that PlayOnEnable has no effect until the first
        // activation in Rings.
        bell.SetActive(false);
        var player = bell.AddComponent<AudioPlayer>();
        player.PlayOnEnable = true;
        // At 8000 samples a second the clip lasts a minute, so it can't run out by itself during
        // the test.
        player.AudioSourceDatas = [new() { AudioClips = [SoundClip.FromSamples("ring", 1, 8000, new short[8000 * 60])] }];
        bell.AddComponent<AudioUIController>();
        // The first activation plays the sound, the second one while the same screen is open does
        // not.
        Assert.Equal((true, false), (Rings(), Rings()));
        Manager.Close(screen);
        Open<UIFirst>();
        // Closing and opening the screen makes the sound due once more, and again just once.
        Assert.Contains(player.SourceObjects, static source => source.State == AudioSourceStates.Playing);
        Assert.False(Rings());

        bool Rings()
        {
            bell.SetActive(false);
            bell.SetActive(true);
            return player.SourceObjects.Exists(static source => source.State == AudioSourceStates.Playing);
        }
    }

    [Fact]
    public void A_swipe_reaches_the_top_screen_when_it_is_long_and_clear()
    {
        var screen = Open<UIFirst>();
        // Ten units to the left are too short, and 100 across with 100 up or down has no clear
        // direction, so neither is reported.
        Swipe(new(600, 300), new(590, 300));
        Swipe(new(600, 300), new(700, 400));
        Assert.Null(screen.Swiped);
        // 300 to the left against 20 across it is long and clear enough.
        Swipe(new(600, 300), new(300, 320));
        Assert.Equal(SwipeDir.Left, screen.Swiped);

        // A frame passes after each report, so that the touch is processed step by step as from a
        // finger.
        void Swipe(System.Numerics.Vector2 from, System.Numerics.Vector2 to)
        {
            Input.Report(0, TouchPhase.Began, from);
            World.Frames(1);
            Input.Report(0, TouchPhase.Moved, to);
            World.Frames(1);
            Input.Report(0, TouchPhase.Ended, to);
            World.Frames(2);
        }
    }

    /// <summary>
    /// The cafe alone does not decide it: going from there to the lobby shows the loading screen,
    /// going to an event collection does not.
    /// </summary>
    [Theory]
    [InlineData("UICafe", "UILobby", true)]
    [InlineData("UITrophyCollection", "UICafe", false)]
    [InlineData("UICafe", "UIEventCollection_1", false)]
    [InlineData("UILobby", "UIWork", false)]
    public void Only_the_cafe_s_doors_show_the_loading_screen(string from, string to, bool expected) =>
        Assert.Equal(expected, UIManager.IsClearTargetUI(from, to));

    [Fact]
    public void A_sequence_plays_its_phases_in_the_order_in_which_they_came()
    {
        var (played, sequence) = (new List<int>(), new Sequencer<UIManager>(Manager));
        // Phase 5 is added first and also starts late, yet it must play before phase 0. The
        // numbers name phases and do not sort them.
        sequence.AddTrack(5, () => played.Add(5), startDelay: 0.1f);
        sequence.AddTrack(0, () => played.Add(0));
        sequence.Play(_ => played.Add(-1));
        World.Frames(2);
        Assert.False(UIManager.CanInputLayer[InputLayer.UIDirector]);
        // Two phases exist, so this one is the third of them, number 2; it is placed before phase 5.
        sequence.AddTrack(() => played.Add(2));
        World.Frames(20);
        // The late step is missing from the list because its phase was put before the one in
        // progress; the end callback, -1, comes last.
        Assert.Equal([5, 0, -1], played);
        Assert.True(UIManager.CanInputLayer[InputLayer.UIDirector]);
    }

    [Fact]
    public void A_sequence_whose_steps_end_at_once_loses_none_and_blocks_nobody()
    {
        var (played, sequence) = (new List<int>(), new Sequencer<UIManager>(Manager));
        // The step ends at once and adds a new phase while it runs, which must still be played
        // before the sequence ends.
        sequence.AddTrack(0, () => sequence.AddTrack(1, () => played.Add(1)));
        // An end callback that throws must not leave the director's input layer locked.
        sequence.Play(_ => throw new InvalidOperationException("on purpose"));
        World.Frames(2);
        Assert.Equal([1], played);
        Assert.True(UIManager.CanInputLayer[InputLayer.UIDirector]);

        sequence.AddTrack(0, () => played.Add(2), startDelay: 0.1f);
        // This step clears the sequence while the other step of the same phase is still waiting
        // for its delay.
        sequence.AddTrack(0, () => sequence.Clear());
        sequence.Play();
        // No frame has passed since Play, so clearing must free the input at once. The delayed
        // step is gone as well, and 2 is not added later.
        Assert.True(UIManager.CanInputLayer[InputLayer.UIDirector]);
        World.Frames(20);
        Assert.Equal([1], played);
    }

    [Fact]
    public void Of_two_sequences_the_first_to_end_frees_no_touch()
    {
        var (screen, popup) = (new Sequencer<UIManager>(Manager), new Sequencer<UIManager>(Manager));
        // The delays of 0.5 and 0.1 make the popup's sequence end first, while the screen's is
        // still running.
        screen.AddTrack(static () => { }, startDelay: 0.5f);
        popup.AddTrack(static () => { }, startDelay: 0.1f);
        screen.Play();
        popup.Play();
        // Input is checked in every frame until the longer sequence ends, so even a single free
        // frame in between is found.
        for (var frame = 0; screen.IsPlaying; frame++)
        {
            Assert.False(UIManager.CanInputLayer.CanInput, $"A touch gets through in frame {frame}.");
            World.Frames(1);
        }
        Assert.True(UIManager.CanInputLayer.CanInput);
    }
}
