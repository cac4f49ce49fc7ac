/*
 * Checks the mixer by the samples it puts out. Most tests play a constant full level, so that the
 * last frame of a block is the gain itself, and call SoundOutput.Mix by hand in place of a device.
 * Others let world.Frames carry the time on, or start a fake device that is fed in the background
 * and must be stopped again. Blocks hold left and right in turn, so a buffer is twice as long as
 * its count of frames.
 */
using System.Numerics;
using Zorv.Engine.Testing;

namespace Zorv.Engine.Tests;

[Collection(World.Collection)]
public sealed class SoundTests : IDisposable
{
    private readonly World world = new();

    public void Dispose() => world.Dispose();

    /// <summary>A steady level, so that a block's value is the gain.</summary>
    private static SoundClip Steady(float seconds = 10, int rate = 48000) =>
        SoundClip.FromSamples("steady", 1, rate, [.. Enumerable.Repeat(short.MaxValue, (int)(seconds * rate))]);

    /// <summary>
    /// Makes the source and sets its clip in one expression: the pattern matches whatever comes
    /// back and names it, and the comparison is there to carry the assignment.
    /// </summary>
    private static SoundSource Source(SoundClip clip) =>
        new SceneObject("source").AddComponent<SoundSource>() is var source && (source.Clip = clip) != null ? source : null!;

    /// <summary>
    /// Mixes two blocks into one buffer and reads the last frame of the second, so a source moves
    /// on by two blocks with each call.
    /// </summary>
    private static Vector2 Heard()
    {
        var block = new float[SoundOutput.BlockFrames * 2];
        SoundOutput.Mix(block);
        SoundOutput.Mix(block);
        return new(MathF.Round(block[^2], 3), MathF.Round(block[^1], 3));
    }

    [Theory]
    [InlineData("", 0.5f, 0.5f)]
    [InlineData("muted", 0, 0)]
    [InlineData("left", 0.5f, 0.25f)]
    [InlineData("group -20 dB", 0.05f, 0.05f)]
    [InlineData("parameter -80 dB", 0, 0)]
    [InlineData("snapshot half way", 0.281f, 0.281f)]
    [InlineData("4 m away", 0.125f, 0.125f)]
    [InlineData("4 m to the right", 0, 0.125f)]
    [InlineData("beyond a linear end", 0, 0)]
    [InlineData("output", 0.25f, 0.25f)]
    public void A_block_has_the_level_that_was_asked_for(string what, float left, float right)
    {
        // Music lies under Master, so a level set on Master reaches the source too. The parameter
        // is the name by which SetFloat finds Music.
        var mixer = SoundMixer.Read("""
            { "groups": [{ "name": "Master" }, { "name": "Music", "parent": "Master", "parameter": "MusicVolume" }], "snapshots": { "Quiet": { "Music": -10 } } }
            """);
        var source = Source(Steady());
        source.Volume = 0.5f;
        source.Group = mixer.FindGroup("Music");
        new SceneObject("ear").AddComponent<SoundListener>();
        // The names of the cases choose the blend: those with a distance are fully spatial, the
        // others ignore where the source is.
        source.SpatialBlend = what.Contains(" m ") || what.StartsWith("beyond", StringComparison.Ordinal) ? 1 : 0;
        switch (what)
        {
            case "muted": source.Mute = true; break;
            case "left": source.Pan = -0.5f; break;
            case "group -20 dB": mixer.FindGroup("Master")!.Level = -20; break;
            // -80 dB is a factor of 0.0001, which Heard rounds to 0. An unknown parameter is
            // answered with false.
            case "parameter -80 dB": Assert.True(mixer.SetFloat("MusicVolume", -80) && !mixer.SetFloat("Other", 0)); break;
            case "snapshot half way":
                Assert.True(mixer.TransitionTo("Quiet", 0.2f));
                // Half of 0.2 seconds brings Music half way to -10 dB; -5 dB is a factor of 0.562,
                // and half of that is 0.281.
                world.Frames(1, 0.1f);
                break;
            // The level falls with the distance: 0.5 / 4 = 0.125.
            case "4 m away": source.Transform.Position = new(0, 0, 4); break;
            case "4 m to the right": source.Transform.Position = new(4, 0, 0); break;
            case "beyond a linear end":
                source.Falloff = SoundFalloff.Linear;
                source.MaxDistance = 3;
                source.Transform.Position = new(0, 0, 4);
                break;
            case "output": SoundOutput.Volume = 0.5f; break;
        }
        source.Play();
        Assert.Equal(new Vector2(left, right), Heard());
    }

    [Fact]
    public void Time_goes_on_without_a_device_and_loops_keep_their_window()
    {
        var source = Source(Steady(1, 24000));
        source.Play();
        source.PlayOneShot(Steady(0.5f));
        // No device is started, so the frames move the sounds on. The one-shot ends at 0.5 and the
        // clip at 1, and after 1.1 seconds no voice is left.
        world.Frames(9, 0.1f);
        Assert.True(source.IsPlaying);
        Assert.Equal(0.9f, source.Time, 0.001f);
        world.Frames(2, 0.1f);
        Assert.False(source.IsPlaying);
        Assert.Equal(0, SoundOutput.VoiceCount);

        source.Loop = true;
        source.LoopStart = 0.2f;
        source.LoopEnd = 0.6f;
        source.Play();
        // From 0 to 0.6 takes 0.6 seconds, and the remaining 0.4 fill the window from 0.2 to 0.6
        // once, which ends at 0.2 again.
        world.Frames(10, 0.1f);
        Assert.Equal(0.2f, source.Time, 0.001f);
        source.Pause();
        world.Frames(10, 0.1f);
        Assert.Equal((false, 0.2f), (source.IsPlaying, MathF.Round(source.Time, 3)));
        source.Resume();
        source.Time = 0.5f;
        var block = new float[4800 * 2];
        // 4800 frames are 0.1 seconds, which take the time from 0.5 to the loop's end and so back
        // to 0.2. The last sample shows that no gap opens at the seam.
        SoundOutput.Mix(block);
        Assert.Equal(0.6f - 0.4f, source.Time - 0, 0.001f);
        Assert.True(block[^2] > 0.99f);
    }

    [Fact]
    public void The_least_important_voices_are_silent_but_go_on()
    {
        for (var i = 0; i < SoundOutput.MostVoices + 10; i++)
        {
            var source = Source(Steady());
            // The ten loud sources have the higher number, which makes them the least important,
            // and there are ten more sources than voices. One of them being heard would add 1 to
            // the sum.
            source.Volume = i < 10 ? 1 : 0.001f;
            source.Priority = i < 10 ? 200 : 100;
            source.Play();
        }
        // The quiet voices add up to 64 times 0.001. The silent ones must have moved on by the
        // same two blocks of 1024 frames.
        Assert.Equal(0.064f, Heard().X, 0.001f);
        Assert.All(Scenes.FindAll<SoundSource>(), source => Assert.Equal(2048 / 48000f, source.Time, 1e-5f));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Vorbis_files_play_whole_and_streamed(bool stream)
    {
        using var file = typeof(SoundTests).Assembly.GetManifestResourceStream("tone.ogg")!;
        var bytes = new byte[file.Length];
        file.ReadExactly(bytes);
        var clip = SoundClip.FromVorbis("tone", bytes, stream);
        Assert.Equal((1, 24000, 0.5f, stream), (clip.Channels, clip.Rate, clip.Length, clip.IsStreamed));
        var source = Source(clip);
        source.Loop = true;
        // Starting inside the clip makes both ways of reading seek before they loop.
        source.Time = 0.1f;
        source.Play();
        var block = new float[48000 * 2];
        SoundOutput.Mix(block);
        // 440 Hz cross zero upwards 440 times a second; the loop's seam may cost one.
        var crossings = 0;
        for (var i = 2; i < block.Length; i += 2)
            if (block[i - 2] <= 0 && block[i] > 0)
                crossings++;
        Assert.InRange(crossings, 437, 442);
        Assert.Throws<InvalidDataException>(() => SoundClip.FromVorbis("broken", [1, 2, 3, 4]));
    }

    [Fact]
    public void Filters_take_their_side_of_the_spectrum()
    {
        var source = Source(Steady());
        source.Play();
        var ear = new SceneObject("ear").AddComponent<SoundListener>();
        // A constant level is a frequency of 0, which a low pass lets through whole and a high
        // pass takes away.
        ear.LowPass = 8888;
        Assert.Equal(1, Heard().X, 0.01f);
        ear.HighPass = 666;
        // Switching the high pass on is a jump for the filter, so two blocks go by before the
        // level is read.
        Heard();
        Assert.Equal(0, Heard().X, 0.01f);
    }

    private sealed class Device : ISoundDevice
    {
        public volatile int Blocks;
        public volatile float Last;

        public bool IsReady => true;

        public void Push(ReadOnlySpan<float> block)
        {
            // Last is written before Blocks, so a thread that sees the new count sees the level of
            // that block as well.
            Last = block[^1];
            Blocks++;
            Thread.Sleep(1);
        }

        /// <summary>
        /// IsReady stays true, so there is no reason to reopen this device, and a call is an error.
        /// </summary>
        public void Reopen() => throw new InvalidOperationException("It was there.");
    }

    [Fact]
    public void A_device_is_fed_until_it_is_stopped()
    {
        var device = new Device();
        var source = Source(Steady());
        source.Play();
        SoundOutput.Start(device);
        Assert.True(world.Until(() => device.Blocks > 3));
        SoundOutput.Stop();
        // Read after Stop, when the count has to stand still to be compared with the time of the
        // source.
        var blocks = device.Blocks;
        Assert.Equal(1, device.Last, 0.001f);
        // The device alone moves the time on, not the frames.
        Assert.Equal(blocks * SoundOutput.BlockFrames / 48000f, source.Time, 0.001f);
    }

    /// <summary>Takes three blocks, and no more until somebody has looked for it twice.</summary>
    private sealed class Headset : ISoundDevice
    {
        private volatile int blocks, looks;

        /// <summary>
        /// Ready for three blocks, then not until Reopen has been called twice, and from then on
        /// for good.
        /// </summary>
        public bool IsReady => blocks < 3 || looks > 1;

        public void Push(ReadOnlySpan<float> block)
        {
            blocks++;
            Thread.Sleep(1);
        }

        public void Reopen() => looks++;
    }

    [Fact]
    public void A_headset_that_is_pulled_out_ends_no_wait_and_its_return_is_told_once()
    {
        var told = 0;
        void Hear() => told++;
        SoundOutput.DeviceChanged += Hear;
        var line = Source(Steady());
        line.Play();
        SoundOutput.Start(new Headset());
        try
        {
            // The clip lasts 10 seconds and the device stops taking blocks after three, so the
            // time must go on without it for the sound to end.
            Assert.True(world.Until(() => !line.IsPlaying));
            Assert.True(world.Until(() => told > 0));
            world.Frames(300);
            Assert.Equal(1, told);
        }
        finally
        {
            // The output and its event are static and would outlive the test, so both are undone
            // even if an assertion fails.
            SoundOutput.Stop();
            SoundOutput.DeviceChanged -= Hear;
        }
    }

    [Theory]
    [InlineData(44100)]
    [InlineData(32000)]
    [InlineData(22050)]
    public void Sounds_of_every_rate_and_length_play_to_their_end(int rate)
    {
        var block = new float[SoundOutput.BlockFrames * 2];
        // The many lengths end at different fractions of an output frame. The longest, 1399
        // samples at 22050, makes about 3045 frames and still fits into three blocks of 1024.
        for (var length = 1000; length < 1400; length++)
        {
            var source = Source(SoundClip.FromSamples("short", 1, rate, new short[length]));
            source.Play();
            for (var i = 0; i < 3; i++)
                SoundOutput.Mix(block);
            Assert.False(source.IsPlaying);
        }
        Assert.Empty(world.Lines);
    }

    /// <summary>
    /// Music that is started, or goes on after a pause, lies the same way beside the clock of its notes each time, whenever the mixer wakes
    /// and however the device wants its blocks.
    /// </summary>
    [Fact]
    public void Music_keeps_to_the_clock_that_it_is_started_with()
    {
        const int rate = SoundOutput.Rate, click = 30000;
        var samples = new short[2 * rate];
        samples[click] = short.MaxValue;
        var source = Source(SoundClip.FromSamples("click", 1, rate, samples));
        var random = new Random(5);
        var pace = new BlockPace();
        var block = new float[SoundOutput.BlockFrames * 2];
        var mixed = 0;
        var apart = new List<double>();
        for (var start = 0; start < 20; start++)
        {
            // Starts 50 to 150 ms after what is mixed so far, at an uneven moment. The seed is
            // fixed, so a failure can be repeated.
            var begins = (double)mixed / rate + 0.05 + random.NextDouble() * 0.1;
            // Every second one goes on from its middle.
            source.PlayInTime(start % 2 * 0.5f, moment => moment - begins + start % 2 * 0.5);
            for (var heard = -1; heard < 0; mixed += SoundOutput.BlockFrames)
            {
                // The device takes 10 ms at a time, and the mixer looks every 2 ms.
                var wanted = Math.Ceiling(mixed / 480.0) * 480 / rate;
                SoundOutput.Mix(block, pace.Next(wanted + random.NextDouble() * 0.002));
                // FindIndex gives -1 if nothing is found, and -1 / 2 is 0 for integers, so 0
                // stands for no click here and is turned back into -1 to keep the loop going.
                heard = Array.FindIndex(block, static sample => sample > 0.4f) / 2;
                if (heard > 0 && start > 0)
                    apart.Add((double)(mixed + heard) / rate - begins - (double)click / rate + start % 2 * 0.5);
                if (heard == 0)
                    heard = -1;
            }
        }
        // A constant distance is allowed; what counts is that it varies by no more than a tenth of
        // a block, about 2 ms.
        Assert.InRange(apart.Max() - apart.Min(), 0, SoundOutput.BlockFrames / 10.0 / rate);
    }
}
