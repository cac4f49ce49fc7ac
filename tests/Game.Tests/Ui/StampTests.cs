/*
 * Takes the stamp out of two screen templates and checks that it sounds when played, not when it
 * merely appears. The sound manager has to finish its own start first, because the stamp's source
 * plays through it.
 */
using Zorv.Engine.Testing;

namespace Zorv.Game.Tests;

[Collection(Engine.Testing.World.Collection)]
public sealed class StampTests(SampleWorld sample) : SampleScreenTest(sample)
{
    [Theory]
    [InlineData("UIStageSelect", "stamp")]
    [InlineData("UIEventLobby", "completeStampTexture")]
    public void A_completed_place_is_stamped_aloud(string screen, string stamp)
    {
        var sounds = SoundManager.Instance.StartRoutine(SoundManager.Instance.CoInitialize());
        Assert.True(World.Until(() => sounds!.IsDone, 5));
        var template = AssetLoader.LoadNow($"ui/{screen}").As<Template>()!;
        // A copy of the stamp alone is enough: the rest of the screen, with whatever it needs,
        // isn't opened.
        var sound = SceneObject.Instantiate(Utility.FindDeepChild(template.Root.Transform, stamp)!.GetComponent<UIAudioPlay>()!);
        sound.SceneObject.SetActive(true);
        World.Frames(60);
        // Being switched on for 60 frames must not start the sound, so the playing seen below
        // comes from Play.
        Assert.False(sound.soundSource!.IsPlaying);
        sound.Play();
        Assert.True(World.Until(() => sound.soundSource!.IsPlaying, 3), string.Join("\n", World.Lines));
    }
}
