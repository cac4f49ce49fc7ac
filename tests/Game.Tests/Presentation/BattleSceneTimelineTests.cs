/*
 * Plays the scene that comes before a fight and checks which callbacks run, in what order, and
 * that camera, sound and light return to the game afterwards. A posted EngageTimelineMessage
 * reaches the handler on the stage, which loads the scene under itself and plays it on the
 * timeline screen. The theory then lets it run, skips, destroys or clears it, or starts with a
 * missing scene or a busy player.
 */
using Zorv.Engine.Testing;

namespace Zorv.Game.Tests.Presentation;

[Collection(World.Collection)]
public sealed class BattleSceneTimelineTests : ScreenTest
{
    /// <summary>
    /// Callbacks add their word here in the order they run, so a repeated or misplaced one shows in
    /// the joined text.
    /// </summary>
    private readonly List<string> told = [];

    private void Post(string path) => MessagingSystem.Instance.TriggerMessage(new EngageTimelineMessage(
        path, true, true, _ => told.Add("played"), _ => told.Add("stopped"), _ => told.Add("last"), _ => told.Add("fight")));

    /// <summary>
    /// This is also true before the screen opens, so the test must first wait for "played".
    /// </summary>
    private bool IsOver => Manager.Get<UITimelinePlayer>() is not UITimelinePlayer screen || !Manager.IsOpened<UITimelinePlayer>();

    /// <summary>
    /// The fight is called when the scene ends, is skipped or cannot be found. Destroying it gives
    /// no fight and turns the last two words round; clearing the player gives nothing after
    /// "played".
    /// </summary>
    [Theory]
    [InlineData("seen to its end", "played fight last stopped")]
    [InlineData("skipped", "played fight last stopped")]
    [InlineData("missing", "played fight last")]
    [InlineData("waiting for another scene", "played fight last stopped")]
    [InlineData("destroyed", "played fight stopped last")]
    [InlineData("left in the middle", "played")]
    public void The_fight_begins_once_or_not_at_all(string what, string expected)
    {
        // The scene brings its own camera, listener and lamp, so each takeover can be seen. The
        // lamp has no color in the text, because UseMainLightColor is to give it the sun's.
        Screens.Add("scenes/engage", "ui", """
            node engage
              + TimelineEnvironment  TimelineLight=lamp TimelineCharLight=lamp TimelineAudioListener=eye UseMainLightColor
              timeline duration=0.5
                track shake:CameraShakeTrack
                  clip CameraShakePlayable  Duration=0.5 intensity=1,1,0
              node eye
                + Camera
                + SoundListener
              node lamp
                + Light
                + CharacterLight  isAttachedToMainLight
            """);
        var sun = new SceneObject("sun") { Tag = "MainLight" }.AddComponent<Light>();
        sun.Color = new Color(1, 0.5f, 0);
        var ear = AudioListenerManager.Instance.MainAudioListener;
        var stage = new SceneObject("stage");
        stage.AddComponent<EngageTimelineHandler>();
        var other = new SceneObject("other").AddComponent<TimelineDirector>();
        var mustWait = what == "waiting for another scene";
        if (mustWait)
        {
            // A timeline of 999 seconds keeps the player busy until the test stops it.
            Manager.GetOrOpenAsync<UITimelinePlayer>(screen =>
                screen!.Initialize(other, new Timeline { Duration = 999 }, false, true, false, false, null, null));
            Assert.True(World.Until(() => TimeLinePlayer.Instance.IsPlayingOn(other), 5));
        }
        Post(what == "missing" ? "scenes/none" : "scenes/engage");
        if (mustWait)
        {
            // The scene is already loaded under the stage, but no callback may run while the other
            // one plays.
            Assert.True(World.Until(() => stage.Transform.ChildCount > 0, 5));
            World.Frames(5);
            Assert.Empty(told);
            TimeLinePlayer.Instance.Stop(other);
        }
        Assert.True(World.Until(() => told.Contains("played"), 5));
        World.Frames(3);
        var isShown = what != "missing";
        // For a missing scene nothing is taken over, so the current light is the sun itself and
        // the colors agree without a copy.
        Assert.Equal((isShown, isShown, sun.Color),
            (Manager.CurrentCamera != Manager.GameCamera, SoundListener.Current != ear, Light.Current!.Color));
        Assert.Equal(!isShown, sun.Enabled);
        switch (what)
        {
            case "skipped":
                Manager.Get<UITimelinePlayer>()!.OnClickSkipOk();
                break;
            case "destroyed":
                EngineObject.Destroy(stage.Transform.GetChild(0).SceneObject);
                break;
            case "left in the middle":
                TimeLinePlayer.Instance.Clear();
                // A skip that arrives after the clearing must not start the fight.
                MessagingSystem.Instance.TriggerMessage(new TimelineSkipMessage());
                break;
        }
        Assert.True(World.Until(() => IsOver, 5));
        // Further frames give a late or second callback time to show up.
        World.Frames(5);
        Assert.Equal(expected, string.Join(' ', told));
        // What is left has picture, light and sound.
        Assert.Same(Manager.GameCamera, Manager.CurrentCamera);
        Assert.Same(ear, SoundListener.Current);
        Assert.Same(sun, Light.Current);
    }
}
