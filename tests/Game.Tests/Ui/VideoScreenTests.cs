/*
 * Plays made-up films through the video screen and checks that the story goes on once, the camera
 * is restored and the back key asks the right question. Films come from the static
 * VideoPlayer.MakeDecoder, which has to be replaced before a screen is opened. The ends field
 * counts the callbacks, and HasEnded waits for both a callback and the closed screen.
 */
using Zorv.Engine.Testing;

namespace Zorv.Game.Tests.Ui;

[Collection(World.Collection)]
public sealed class VideoScreenTests : ScreenTest, IDisposable
{
    /// <summary>So many grey pictures; none is no film.</summary>
    private sealed class Film(int pictures) : VideoDecoder
    {
        private int left = pictures;

        public override void Open(string path, float start)
        {
            // Zero pictures stand for a missing file: opening fails, and the screen must still
            // call back.
            if (left == 0)
                throw new FileNotFoundException();
            Width = 2;
            Height = 2;
            Rate = 10;
        }

        public override short[] ReadSound(string path) => new short[SoundRate];

        /// <summary>
        /// Counts down per decoder: with 5 pictures, five reads succeed and the sixth ends the
        /// film.
        /// </summary>
        public override bool Read(byte[] picture) => left-- > 0;
    }

    private readonly Func<VideoDecoder> before = VideoPlayer.MakeDecoder;
    private int ends;

    /// <summary>
    /// Hides the base method, and since the class lists IDisposable again, a call through the
    /// interface arrives here; the base must therefore be called by hand.
    /// </summary>
    public new void Dispose()
    {
        VideoPlayer.MakeDecoder = before;
        UIVideoPlay.IsClearedStory = static () => false;
        base.Dispose();
    }

    private UIVideoPlay Screen => Manager.Get<UIVideoPlay>()!;

    private bool HasEnded() => World.Until(() => ends > 0 && !Manager.IsOpened<UIVideoPlay>(), 5);

    [Theory]
    [InlineData(5)]
    [InlineData(0)]
    public void The_story_goes_on_after_a_film_and_without_one(int pictures)
    {
        VideoPlayer.MakeDecoder = () => new Film(pictures);
        UIVideoPlay.Open("film", () => ends++, false);
        // Without a film no sound ever starts, so there is nothing to wait for.
        if (pictures > 0)
            Assert.True(World.Until(() => Screen.AudioSource.IsPlaying, 3), string.Join("\n", World.Lines));
        Assert.True(HasEnded(), string.Join("\n", World.Lines));
        // Leaves time for a wrong second callback to show up in the count.
        World.Frames(5);
        Assert.Equal((1, true), (ends, UIManager.CanInputLayer.CanInput));
    }

    [Fact]
    public void The_world_is_seen_again_after_a_film_that_took_the_place_of_another()
    {
        VideoPlayer.MakeDecoder = static () => new Film(600);
        // Read before the first film. The second opens while the first is still playing, so a mask
        // saved at that moment could be the film's own.
        var mask = Manager.CurrentCamera!.CullingMask;
        UIVideoPlay.OpenScenario("first", "", null, true, UIVideoPlay.CanNotTouchTypes.None);
        Assert.True(World.Until(() => Manager.IsOpened<UIVideoPlay>() && Screen.VideoPlayer.IsPlaying, 3));
        UIVideoPlay.OpenScenario("second", "", () => ends++, true, UIVideoPlay.CanNotTouchTypes.None);
        Assert.True(World.Until(() => Screen.VideoPlayer.IsPlaying, 3));
        World.Frames(5);
        Screen.EndVideo();
        Assert.True(HasEnded());
        Assert.Equal((1, mask), (ends, Manager.CurrentCamera.CullingMask));
    }

    /// <summary>
    /// A touchable film offers to skip. Otherwise the type decides: None asks nothing, Never asks
    /// to quit even when the story is cleared, and TouchableByMode quits until it is cleared and
    /// skips afterwards.
    /// </summary>
    [Theory]
    [InlineData(true, UIVideoPlay.CanNotTouchTypes.None, false, "skip")]
    [InlineData(false, UIVideoPlay.CanNotTouchTypes.None, false, "")]
    [InlineData(false, UIVideoPlay.CanNotTouchTypes.Never, true, "quit")]
    [InlineData(false, UIVideoPlay.CanNotTouchTypes.TouchableByMode, false, "quit")]
    [InlineData(false, UIVideoPlay.CanNotTouchTypes.TouchableByMode, true, "skip")]
    public void The_back_key_asks_what_the_caller_allows(bool canTouch, UIVideoPlay.CanNotTouchTypes type, bool wasCleared, string question)
    {
        UIVideoPlay.IsClearedStory = () => wasCleared;
        VideoPlayer.MakeDecoder = static () => new Film(600);
        UIVideoPlay.OpenScenario("film", "", () => ends++, canTouch, type);
        // The back key is pressed only once input is free as well, as the layer may still be
        // blocked while the screen opens.
        Assert.True(World.Until(() => Manager.IsOpened<UIVideoPlay>() && Screen.VideoPlayer.IsPlaying
            && UIManager.CanInputLayer.CanInput, 3));
        Assert.Null(Screen.AudioSource.Clip);
        Screen.OnAndroidBackButton();
        World.Frames(30);
        var popup = Manager.IsOpened<UIPopup_System>() ? Manager.Get<UIPopup_System>() : null;
        Assert.Equal(question, popup == null ? "" : popup.IsQuitPopup ? "quit" : "skip");
        if (question != "skip")
            return;
        Tap(popup!.OkButton);
        Assert.True(HasEnded());
        Assert.Equal(1, ends);
    }
}
