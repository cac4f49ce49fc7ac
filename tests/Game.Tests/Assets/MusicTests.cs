/*
 * Plays a short tone through the game's music and voice loading and checks what comes out, with a
 * Recorder in place of the sound device. The constructor lays out mixer, catalog and recording,
 * then starts SoundManager, BGMPlayer and SoundOutput in that order. Play moves the world and the
 * Recorder forward together, so that game time and heard time stay in step. Some tests judge the
 * recorded loudness, others the state of the player's AudioSources or the answers of MediaService.
 */
using System.IO.Hashing;
using Zorv.Engine.Testing;

namespace Zorv.Game.Tests.Assets;

/// <summary>Music as it leaves the mixer. The recording is half a second of one tone.</summary>
[Collection(World.Collection)]
public sealed class MusicTests : IDisposable
{
    private readonly World world = new();
    private readonly Recorder recorder = new();

    public MusicTests()
    {
        Write("Audio/DefaultAudioSources/DefaultBGMSource.ui", "node DefaultBGMSource\n  + SoundSource\n");
        Write("Audio/AudioMixer/MasterMixer.mixer", """{ "groups": [{ "name": "Music", "parameter": "MusicUserSettingsVolume" }] }""");
        AssetLoader.Source = new FolderSource(world.Folder);
        GameConfig.Instance.LoadDefault();

        using var tone = typeof(MusicTests).Assembly.GetManifestResourceStream("tone.ogg")!;
        var bytes = new byte[tone.Length];
        tone.ReadExactly(bytes);
        var catalog = new MediaCatalog
        {
            Table = new()
            {
                ["tone"] = new()
                {
                    path = "tone.ogg",
                    fileName = "tone.ogg",
                    bytes = bytes.Length,
                    Crc = Crc32.HashToUInt32(bytes)
                }
            }
        };
        // Both names share one entry, and so one path, size and checksum. That gives a second
        // track without a second recording.
        catalog.Table["encore"] = catalog.Table["tone"];
        Directory.CreateDirectory(MediaPatchStrategy.Folder);
        File.WriteAllText(MediaPatchStrategy.Folder + "MediaCatalog.json", JsonService.SerializePlainObject(catalog));
        File.WriteAllText(MediaPatchStrategy.Folder + "MediaCatalog.hash", "1");
        ResourcePatcher.Instance.Initialize(null);
        // Written only after Initialize, because the patcher is asked where the file belongs. Size
        // and checksum match the catalog entry, as both come from the same bytes.
        File.WriteAllBytes(ResourcePatcher.Instance.GetMediaPath("tone"), bytes);

        var start = SoundManager.Instance.StartRoutine(SoundManager.Instance.CoInitialize())!;
        // The routine needs frames to finish, so the world runs until it is done. Only then are
        // the player and the output started.
        Assert.True(world.Until(() => start.IsDone));
        BGMPlayer.Instance.Initialize();
        SoundOutput.Start(recorder);
    }

    public void Dispose()
    {
        // The output stops first, while the world it plays from is still there.
        SoundOutput.Stop();
        world.Dispose();
    }

    private void Write(string path, string text)
    {
        var full = Path.Combine(world.Folder, path);
        Directory.CreateDirectory(Path.GetDirectoryName(full)!);
        File.WriteAllText(full, text);
    }

    /// <summary>Takes a block whenever the world's clock is due for one.</summary>
    private sealed class Recorder : ISoundDevice
    {
        private readonly List<float> left = [];
        /// <summary>
        /// Advance raises allowed and waits for pushed, which Push raises from another thread. Both
        /// are volatile so that neither side goes on looking at an old count.
        /// </summary>
        private volatile int allowed, pushed;
        /// <summary>
        /// Keeps the fraction of a block between calls. If a frame were worth 1.6 blocks, allowed
        /// would go 1, 3, 4 and lose nothing over time.
        /// </summary>
        private double due;

        public bool IsReady => pushed < allowed;

        public void Push(ReadOnlySpan<float> block)
        {
            // Samples come in pairs, left before right, and the first of each pair is enough to
            // measure loudness.
            for (var i = 0; i < block.Length; i += 2) left.Add(block[i]);
            // Counted last, so that the samples are in the list by the time Advance sees the new
            // count.
            pushed++;
        }

        public void Reopen()
        {
        }

        /// <summary>
        /// Spins until the blocks now due have arrived, so a test may read the samples right after
        /// it. The output must be running, or the wait has no end.
        /// </summary>
        public void Advance(double seconds)
        {
            due += seconds * SoundOutput.Rate / SoundOutput.BlockFrames;
            allowed = (int)due;
            while (pushed < allowed) Thread.Sleep(0);
        }

        /// <summary>How loud each hundredth of a second was, from the first sound on.</summary>
        public float[] Loudness() =>
            [.. left.SkipWhile(sample => sample == 0).Chunk(SoundOutput.Rate / 100)
                .Select(window => MathF.Sqrt(window.Average(sample => sample * sample)))];
    }

    /// <summary>
    /// A started frame counts as a whole one: 0.3 seconds make 18 frames, and 1/60 makes one.
    /// </summary>
    private void Play(float seconds)
    {
        for (var i = 0; i < seconds * 60; i++)
        {
            // The game moves first, so the blocks taken next already have this frame's volumes.
            world.Frames(1);
            recorder.Advance(1 / 60.0);
        }
    }

    /// <summary>
    /// Builds a table of one row and reads it back through the parser, so that the player gets its
    /// row the way loaded data is read. Volume is 1, which leaves fades as the only thing that
    /// changes a source's volume.
    /// </summary>
    private static BGMExcel Row(long id, float loopStart, float loopEnd, float transition, float offset = 0, string path = "tone") =>
        DataManager.ParseFlatData<BGMExcelTable>(TableFile.Build(TableCatalog.Find("BGM")!, [new Dictionary<string, object?>
        {
            ["Id"] = id, ["Path"] = path, ["Volume"] = 1f, ["LoopStartTime"] = loopStart, ["LoopEndTime"] = loopEnd,
            ["LoopTranstionTime"] = transition, ["LoopOffsetTime"] = offset,
        }])).DataList(0)!.Value;

    /// <summary>
    /// Start and end of 0 mean the whole half second. The second case repeats a piece of 0.35
    /// seconds, the third one of 0.3 seconds with a fade of 0.1.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 0, "the whole recording, again and again")]
    [InlineData(0.1f, 0.45f, 0, "a part of it, exact to the sample")]
    [InlineData(0.15f, 0.45f, 0.1f, "a part of it, each time fading into the next")]
    public void A_loop_has_no_gap(float loopStart, float loopEnd, float transition, string why)
    {
        BGMPlayer.Instance.Play(Row(2, loopStart, loopEnd, transition));
        Assert.True(world.Until(() => BGMPlayer.Instance.AudioSources!.Any(source => source.IsPlaying)));
        Play(4);
        // The first half second fades in.
        var heard = recorder.Loudness()[60..^10];
        // Four seconds give about 400 windows, of which the cut leaves some 330. Fewer than 250
        // would mean that the sound began late or broke off.
        Assert.True(heard.Length > 250, why);
        // Neighbours are paired by their louder one, so a single weak window passes and two in a
        // row do not: 0.5, 0.01, 0.5 gives 0.5 twice, but 0.01, 0.01 gives 0.01.
        Assert.True(heard.Zip(heard.Skip(1), Math.Max).Min() > heard.Max() * 0.08f,
            $"{why}: quietest {heard.Min():0.000} of {heard.Max():0.000}");
    }

    [Fact]
    public void A_pause_keeps_its_place_and_a_running_track_is_not_restarted()
    {
        var music = BGMPlayer.Instance;
        music.Play(Row(2, 0, 0, 0));
        Assert.True(world.Until(() => music.AudioSources!.Any(source => source.IsPlaying)));
        Play(0.3f);
        var place = music.AudioSources![0].Time;
        // The same row again must change nothing. About 0.35 seconds have then been played, still
        // short of the recording's end, so a smaller Time could only come from a restart.
        music.Play(Row(2, 0, 0, 0));
        Play(0.05f);
        Assert.True(music.AudioSources[0].Time > place);
        place = music.AudioSources[0].Time;
        music.Pause(true);
        Play(0.2f);
        Assert.False(music.AudioSources[0].IsPlaying);
        music.Pause(false);
        Assert.True(world.Until(() => music.AudioSources.Any(source => source.IsPlaying)));
        // The 0.2 seconds spent paused must not show in Time, and the tolerance of 0.02 is far
        // below them.
        Assert.Equal(place, music.AudioSources[0].Time, 0.02f);
    }

    [Fact]
    public void A_voice_that_is_there_already_holds_up_no_other()
    {
        var answers = 0;
        for (var asked = 1; asked <= 3; asked++)
        {
            // The next request waits for the answer to the last, so the second and third meet a
            // clip that was loaded before. A null adds nothing to the count and lets the wait
            // fail.
            MediaService.LoadVoiceAsync("tone", clip => answers += clip == null ? 0 : 1);
            Assert.True(world.Until(() => answers == asked), $"{answers} of {asked}");
        }
    }

    /// <summary>The next patch fetches it anew.</summary>
    [Fact]
    public void A_recording_that_is_damaged_makes_room_for_a_whole_one()
    {
        MediaService.RemoveBGM("tone");
        var file = ResourcePatcher.Instance.GetMediaPath("tone");
        var bytes = File.ReadAllBytes(file);
        // The length stays as the catalog has it, so only the content gives the damage away.
        bytes.AsSpan(0, bytes.Length / 2).Clear();
        File.WriteAllBytes(file, bytes);
        var isTold = false;
        MediaService.LoadVoiceAsync("tone", clip => isTold = clip == null);
        Assert.True(world.Until(() => isTold));
        Assert.False(File.Exists(file));
    }

    [Theory]
    [InlineData(0, 0, 0, "a whole recording")]
    [InlineData(0.1f, 0.45f, 0, "an exact loop")]
    [InlineData(0.15f, 0.45f, 0.1f, "a loop that fades into itself")]
    public void The_next_screen_goes_on_with_the_same_track(float loopStart, float loopEnd, float transition, string why)
    {
        var music = BGMPlayer.Instance;
        music.Play(Row(2, loopStart, loopEnd, transition));
        Assert.True(world.Until(() => music.AudioSources!.Any(source => source.IsPlaying)));
        // Gets past the fade at the start, so that the volume is full when the same track is asked
        // for again.
        Play(2);
        music.Play(Row(2, loopStart, loopEnd, transition));
        for (var frame = 0; frame < 60; frame++)
        {
            Play(1 / 60f);
            // Volumes are added up because a fading loop shares them between two sources, say 0.6
            // and 0.4. A restart with a new fade from silence would fall below 0.9.
            Assert.True(music.AudioSources!.Sum(source => source.IsPlaying ? source.Volume : 0) > 0.9f, why);
        }
    }

    [Fact]
    public void Music_that_was_stopped_stays_silent_even_if_another_track_was_on_its_way()
    {
        var music = BGMPlayer.Instance;
        music.Play(Row(2, 0, 0, 0));
        Assert.True(world.Until(() => music.AudioSources!.Any(source => source.IsPlaying)));
        music.Play(Row(3, 0, 0, 0));
        // Short enough that the change to the second track is still under way when Stop comes.
        Play(0.1f);
        music.Stop();
        Play(2);
        Assert.DoesNotContain(music.AudioSources!, source => source.IsPlaying);
        // The stopped track must start when asked for again, and not pass for one that is already
        // running.
        music.Play(Row(3, 0, 0, 0));
        Assert.True(world.Until(() => music.AudioSources!.Any(source => source.IsPlaying)));
    }

    [Fact]
    public void A_loop_that_fades_takes_no_other_track_along()
    {
        var music = BGMPlayer.Instance;
        // The fade of 2 seconds is longer than the looped piece of 0.35, so it is far from over
        // when the other track comes.
        music.Play(Row(2, 0.1f, 0.45f, 2, offset: 1));
        Assert.True(world.Until(() => music.AudioSources!.Any(source => source.IsPlaying)));
        Play(0.1f);
        music.Play(Row(3, 0, 0, 0));
        Play(3);
        // Three seconds outlast the old fade. A source left over from the first track would push
        // the sum above 1.
        Assert.Equal(1, music.AudioSources!.Where(source => source.IsPlaying).Sum(source => source.Volume));
    }

    [Fact]
    public void A_track_leaves_memory_when_the_next_one_comes()
    {
        var last = Begin("tone");
        Begin("encore");
        GC.Collect();
        Assert.False(last.IsAlive);

        // Kept out of line so that no reference to the clip stays behind in the caller's frame,
        // where it could keep the clip alive through the collection.
        [System.Runtime.CompilerServices.MethodImpl(System.Runtime.CompilerServices.MethodImplOptions.NoInlining)]
        WeakReference Begin(string path)
        {
            // The length of the name serves as the id, 4 for "tone" and 6 for "encore", so the
            // second is not taken for the running track.
            BGMPlayer.Instance.Play(Row(path.Length, 0.1f, 0.45f, 0, path: path));
            Assert.True(world.Until(() => BGMPlayer.Instance.AudioSources!.Any(source => source.IsPlaying && source.Clip!.Name == path)));
            return new(BGMPlayer.Instance.AudioSources!.First(source => source.IsPlaying).Clip);
        }
    }

    [Fact]
    public void A_damaged_recording_is_answered_too()
    {
        var path = ResourcePatcher.Instance.GetMediaPath("tone");
        var bytes = File.ReadAllBytes(path);
        // Its checksum fits, so that only the decoder finds out.
        bytes[163] ^= 255;
        // Overwrites the four bytes from 80 on. Places and number fit this one recording, and
        // another tone.ogg would need its own.
        BitConverter.TryWriteBytes(bytes.AsSpan(80), 0xe1a98391);
        File.WriteAllBytes(path, bytes);
        MediaService.ClearMediaResources();
        var answers = new List<SoundClip?>();
        MediaService.LoadVoiceAsync("tone", answers.Add);
        MediaService.LoadVoiceAsync("unknown", answers.Add);
        Assert.True(world.Until(() => answers.Count == 2));
        // The broken recording and the unknown name both end in a null, and neither leaves its
        // caller waiting.
        Assert.Equal([null, null], answers);
    }
}
