/*
 * Plays films through VideoPlayer and checks how they start, keep time, end and fail. Each test
 * puts a player into a fresh World and lets Run step frames until the player reports what is
 * awaited. The films are files in a temporary folder, one of them made by ffmpeg, or come from the
 * small decoder ThreePictures, which is put into the static VideoPlayer.MakeDecoder.
 */
using System.Diagnostics;
using Zorv.Engine.Testing;

namespace Zorv.Engine.Tests;

[Collection(World.Collection)]
public sealed class VideoTests : IDisposable
{
    private readonly World world = new();
    private readonly string folder = Directory.CreateTempSubdirectory().FullName;

    public void Dispose()
    {
        world.Dispose();
        Directory.Delete(folder, true);
    }

    /// <summary>
    /// One file is missing and the other holds no film. Both must end once and log the name, even
    /// with looping on, which would otherwise start the failure over and over.
    /// </summary>
    [Theory]
    [InlineData("gone.mp4")]
    [InlineData("text.mp4")]
    public void A_film_that_cannot_be_shown_ends(string name)
    {
        File.WriteAllText(Path.Combine(folder, "text.mp4"), "no film");
        var (player, ended) = (new SceneObject("film").AddComponent<VideoPlayer>(), 0);
        player.Path = Path.Combine(folder, name);
        player.IsLooping = true;
        player.Ended += _ => ended++;
        player.Play();
        Run(() => ended > 0);
        Assert.Equal((1, true, false), (ended, player.IsPrepared, player.IsPlaying));
        Assert.Contains(world.Lines, line => line.Contains(name));
    }

    [Fact]
    public void A_film_plays_in_time()
    {
        var file = Path.Combine(folder, "-red.mp4");
        try
        {
            // The film has ten pictures of pure red and one second of sound.
            using var maker = Process.Start("ffmpeg",
                ["-v", "error", "-f", "lavfi", "-i", "color=red:size=32x16:rate=10:duration=1", "-f", "lavfi", "-i", "sine=duration=1",
                    "-c:v", "mpeg4", "-q:v", "2", "file:" + file]);
            maker.WaitForExit();
        }
        catch (System.ComponentModel.Win32Exception)
        {
            Assert.Skip("ffmpeg is not installed");
        }
        var (player, ended) = (new SceneObject("film").AddComponent<VideoPlayer>(), false);
        player.Path = file;
        player.WantsSound = true;
        player.Ended += _ => ended = true;
        player.Prepare();
        Run(() => player.IsPrepared);
        // Preparing already decodes the first picture, so the version is 1 before Play. A picture
        // has four bytes per pixel, red first and alpha last; the limits below leave room for
        // lossy compression.
        Assert.Equal((32, 16, 1, 32 * 16 * 4), (player.Width, player.Height, player.PictureVersion, player.Pixels.Length));
        Assert.True(player.Pixels[0] > 240 && player.Pixels[1] < 16 && player.Pixels[3] == 255);
        Assert.InRange(player.SoundTrack!.Length, 0.95f, 1.1f);
        player.Play();
        Run(() => ended);
        // Ten pictures in one second, each counted once, with the one from Prepare included.
        Assert.Equal(10, player.PictureVersion);
        Assert.InRange(player.Time, 0.95f, 1.3f);
    }

    /// <summary>
    /// Steps 0.01 seconds of game time per round and sleeps 5 milliseconds of real time, which
    /// gives work outside the frame a chance to finish. It gives up after 2000 rounds and shows the
    /// log as the reason.
    /// </summary>
    private void Run(Func<bool> condition)
    {
        for (var i = 0; i < 2000 && !condition(); i++, Thread.Sleep(5))
            world.Frames(1, 0.01f);
        Assert.True(condition(), string.Join('\n', world.Lines));
    }

    private sealed class ThreePictures : VideoDecoder
    {
        /// <summary>
        /// Never set back, not even by Open, so a decoder yields three pictures once and is then
        /// used up.
        /// </summary>
        private int left = 3;

        public override void Open(string path, float start) => (Width, Height) = (1, 1);
        public override bool Read(byte[] picture) => left-- > 0;
    }

    [Fact]
    public void A_film_that_has_ended_plays_again()
    {
        // The factory is static and would reach other tests, so finally puts the usual one back.
        var (usual, ended) = (VideoPlayer.MakeDecoder, 0);
        VideoPlayer.MakeDecoder = static () => new ThreePictures();
        try
        {
            var player = new SceneObject("film").AddComponent<VideoPlayer>();
            player.Ended += _ => ended++;
            player.Play();
            Run(() => ended == 1);
            player.Play();
            Run(() => ended == 2);
        }
        finally
        {
            VideoPlayer.MakeDecoder = usual;
        }
    }
}
