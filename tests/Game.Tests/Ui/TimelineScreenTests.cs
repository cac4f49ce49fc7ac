/*
 * Plays timelines through the UITimelinePlayer screen and through TimeLinePlayer itself, and
 * checks who is told when a scene ends. Stage and Lasting build small scenes, and Play queues one
 * with a callback that writes the director's name to told. The tests then advance frames and look
 * at the order in told, the time scale, the current camera and whether input is open. Together
 * they cover queued, skipped, failing, unskippable and looping scenes, and end with a sweep screen
 * that closes by itself.
 */
using Zorv.Engine.Testing;

namespace Zorv.Game.Tests.Ui;

[Collection(World.Collection)]
public sealed class TimelineScreenTests : ScreenTest
{
    /// <summary>
    /// Counts how often it is enabled, which reveals whether an activation clip took effect.
    /// </summary>
    private sealed class Lamp : Behaviour
    {
        public int Lit;

        protected override void OnEnable() => Lit++;
    }

    private readonly List<string> told = [];

    /// <summary>
    /// The camera starts disabled, so it can become the current one only when a scene is played.
    /// Without hasCamera the stage gets a director but no environment, and the last line adds that
    /// director.
    /// </summary>
    private static TimelineDirector Stage(string name, bool hasCamera = true)
    {
        var stage = new SceneObject(name);
        if (hasCamera)
        {
            var camera = new SceneObject("camera", stage.Transform).AddComponent<Camera>();
            camera.Enabled = false;
            stage.AddComponent<TimelineDirector>();
            stage.AddComponent<TimelineEnvironment>().TimelineCamera = camera;
        }
        return stage.GetOrAddComponent<TimelineDirector>();
    }

    private static Timeline Lasting(float seconds) => new() { Duration = seconds };

    /// <summary>
    /// The name is read when the scene ends, not when it is queued. A director destroyed by then
    /// compares equal to null and is written as "none".
    /// </summary>
    private void Play(TimelineDirector? director, Timeline? scene, bool canSkip = true, bool pauseGame = false) =>
        Manager.GetOrOpenAsync<UITimelinePlayer>(
        player => player!.Initialize(director, scene, canSkip, true, pauseGame, false,
            () => told.Add(director == null ? "none" : director.Name), null));

    /// <summary>
    /// Waits for the opening animation as well, since an opened screen may not be ready for taps
    /// yet.
    /// </summary>
    private void Opened() => Assert.True(World.Until(() => Manager.IsOpened<UITimelinePlayer>()
        && Manager.Get<UITimelinePlayer>()!.IsAnimationEnd, 2));

    [Fact]
    public void Scenes_take_turns_and_the_game_waits_only_for_those_that_stop_it()
    {
        Screens.Add("ui/UIFirst", "ui", "screen UIFirst\n  label text\n");
        var below = Open<UIFirst>();
        var (first, second, third) = (Stage("first"), Stage("second"), Stage("third"));
        var scene = Lasting(0.5f);
        // Five requests are queued: first stops the game, second comes twice with the same
        // timeline, first comes again with another timeline, and third stops the game again.
        Play(first, scene, pauseGame: true);
        Opened();
        Play(second, scene);
        Play(second, scene);
        Play(first, Lasting(9));
        Play(third, Lasting(0.5f), pauseGame: true);
        Assert.Equal((false, 0f), (below.SceneObject.ActiveSelf, Time.Scale));
        Assert.Equal("camera", Manager.CurrentCamera!.Name);

        // The time scale is 0 here, so the scene's half second must pass on a clock that the scale
        // doesn't stop.
        Assert.True(World.Until(() => told.Count == 1, 2));
        // The second scene doesn't stop the game, so the scale is back at 1. The first stage has
        // been destroyed after its scene.
        Assert.Equal((1f, true), (Time.Scale, first == null));
        // Asked for twice, it plays once, and both hear its end. So does a caller that wanted another scene of a stage that is gone.
        Assert.True(World.Until(() => told.Count == 4, 2));
        // Four entries are in, so the third scene has begun and holds the game again.
        Assert.Equal(0, Time.Scale);
        Assert.True(World.Until(() => !Manager.IsOpened<UITimelinePlayer>(), 2));
        Assert.Equal(["first", "second", "second", "none", "third"], told);
        // The end of the queue must give back what the scenes took: the screen below, the time
        // scale and, next, the game's camera.
        Assert.Equal((true, 1f), (below.SceneObject.ActiveSelf, Time.Scale));
        Assert.Same(Manager.GameCamera, Manager.CurrentCamera);
        Assert.False(TimeLinePlayer.Instance.IsPlaying);
    }

    [Fact]
    public void A_skip_asks_first_and_shows_the_last_moment()
    {
        var stage = Stage("scene");
        var lamp = new SceneObject("lamp").AddComponent<Lamp>();
        // The lamp is bound to a clip that runs from 8 to 10, so ordinary play in this short test
        // doesn't reach it.
        var scene = new Timeline { Tracks = [new TimelineTrack { Clips = [new ActivationTimelineClip { Start = 8, Duration = 2 }] }] };
        stage.Bind(scene.Tracks[0], lamp);
        // Setting up the lamp may already have enabled it, so the count starts afresh here.
        lamp.Lit = 0;
        var (skips, ends) = (0, 0);
        // Kept in a variable because the same delegate is needed to detach it later.
        MessageHandlerDelegate listener = _ => ++skips > 0;
        MessagingSystem.Instance.AttachListener<TimelineSkipMessage>(listener);
        Manager.OpenAsync<UITimelinePlayer>(player => player!.Initialize(stage, scene, true, false, false, false, () => ends++, null));
        Opened();
        var player = Manager.Get<UITimelinePlayer>()!;

        Tap(player.skipButton);
        // Passing 0 leaves out the check of the held time, as the moment of the question isn't
        // known yet.
        Answer(popup => popup.CancelButton, 0);
        var at = stage.Time;
        World.Frames(10);
        // After a refusal the scene runs on, yet stays before the clip at 8. The lamp's one count
        // below must therefore come from the skip.
        Assert.InRange(stage.Time, at + 0.1f, 8);

        // The application is left and comes back to the same question.
        GameLoop.Pause(true);
        GameLoop.Pause(false);
        at = stage.Time;
        Answer(popup => popup.OkButton, at);
        Assert.False(Manager.IsOpened<UITimelinePlayer>());
        // The lamp was lit once although the scene was left before 8, so skipping still applies
        // the final state. Message and end callback each came once.
        Assert.Equal((1, 1, 1, 1f), (lamp.Lit, skips, ends, Time.Scale));
        MessagingSystem.Instance.DetachListener<TimelineSkipMessage>(listener);

        // Waits until the question can take input, checks that game and scene stand still, presses
        // the chosen button and waits for the popup to go.
        void Answer(Func<UIPopup_System, ZorvButton> button, float heldAt)
        {
            Assert.True(World.Until(() => Manager.Get<UIPopup_System>() is { IsAnimationEnd: true }
                && UIManager.CanInputLayer.CanInput, 2));
            Assert.Equal(0, Time.Scale);
            if (heldAt > 0)
                Assert.Equal(heldAt, stage.Time);
            Tap(button(Manager.Get<UIPopup_System>()!));
            Assert.True(World.Until(() => !Manager.IsOpened<UIPopup_System>(), 2));
        }
    }

    [Theory]
    [InlineData("no director")]
    [InlineData("no timeline")]
    [InlineData("a timeline that can't be set up")]
    [InlineData("the director is destroyed")]
    [InlineData("the battle's scenes are cleared")]
    [InlineData("the screen is closed")]
    public void Whoever_waits_for_a_scene_is_told(string fault)
    {
        var stage = Stage("scene");
        // The missing track list makes the set-up fail. The length of 60 keeps a healthy scene
        // from ending by itself within the waits below.
        var scene = fault == "a timeline that can't be set up" ? new Timeline { Duration = 60, Tracks = null! } : Lasting(60);
        Play(fault == "no director" ? null : stage, fault == "no timeline" ? null : scene, pauseGame: true);
        // Gives the scene time to start, so that the last three cases interrupt a running one.
        World.Frames(20);
        if (fault == "the director is destroyed")
            EngineObject.Destroy(stage.SceneObject);
        else if (fault == "the battle's scenes are cleared")
            TimeLinePlayer.Instance.Clear();
        else if (fault == "the screen is closed")
            Manager.RemoveAll(null, false);
        Assert.True(World.Until(() => told.Count > 0 && !Manager.IsOpened<UITimelinePlayer>(), 3), fault);
        // A few more frames, so that a callback called twice would be caught by the next check.
        World.Frames(3);
        Assert.Single(told);
        Assert.Equal((1f, true), (Time.Scale, UIManager.CanInputLayer.CanInput));
    }

    [Fact]
    public void A_scene_that_nobody_may_skip_only_answers_with_a_toast()
    {
        // Play passes canSkip as true by default. It is the stage without a camera that takes the
        // skip button away here.
        Play(Stage("scene", hasCamera: false), Lasting(1));
        Opened();
        var player = Manager.Get<UITimelinePlayer>()!;
        Assert.False(player.skipButton.SceneObject.ActiveSelf);
        player.OnAndroidBackButton();
        World.Frames(5);
        Assert.False(Manager.IsOpened<UIPopup_System>());
        Assert.True(World.Until(() => told.Count == 1, 3));
    }

    [Fact]
    public void A_loop_goes_on_until_it_is_stopped_and_keeps_its_place_while_it_is_held()
    {
        var (stage, player, loops) = (Stage("loop"), TimeLinePlayer.Instance, 0);
        player.PlayLoop(stage, Lasting(1), 2, false, () => told.Add("stopped"), () => told.Add("last"), () => loops++);
        World.Frames(50, 0.1f);
        // While somebody waits for the last moment, a slow frame counts a thirtieth of a second.
        Assert.Equal(3, loops);
        player.Pause(stage);
        // Lets the pause settle before the time is read. The next twenty frames must then leave it
        // unchanged.
        World.Frames(2, 0.1f);
        var at = stage.Time;
        World.Frames(20, 0.1f);
        Assert.Equal(at, stage.Time);
        player.Resume(stage);
        player.Stop(stage);
        // Stopping calls the first callback alone: "last" isn't written, even after three loops.
        Assert.Equal("stopped", Assert.Single(told));
        Assert.False(player.IsPlaying);
    }

    [Fact]
    public void The_sweep_closes_by_itself()
    {
        Manager.OpenAsync<UISwipeLtoR>();
        Assert.True(World.Until(() => Manager.Get<UISwipeLtoR>() is { director.State: DirectorState.Playing }, 2));
        // The moving node is the parent of the bound one. It starts far left and must cross to
        // beyond 2000 before the screen closes.
        var place = Manager.Get<UISwipeLtoR>()!.parent.Transform.Parent!;
        Assert.InRange(place.LocalPosition.X, -5000, -2000);
        Assert.True(World.Until(() => place.LocalPosition.X > 2000, 3));
        Assert.True(World.Until(() => !Manager.IsOpened<UISwipeLtoR>(), 3));
        Assert.True(UIManager.CanInputLayer.CanInput);
    }
}
