/*
 * Checks volumes, voices, effects, ambience and skill music through the state of their sources and
 * of the mixer. The constructor writes the default sources and a mixer, then runs the start of
 * SoundManager to its end. A test starts a sound, lets the world run some frames and looks at what
 * is playing, waiting or silent. Waits are counted in frames of a sixtieth of a second, so delays,
 * fades and clip lengths must be read against them. Singletons such as BattleVoiceController are
 * shared between the players in a test.
 */
using Zorv.Engine.Testing;
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Assets;

/// <summary>What the player hears, block by block, without a device.</summary>
[Collection(World.Collection)]
public sealed class SoundTests : IDisposable
{
    private const int Rate = SoundOutput.Rate;

    private readonly World world = new();

    public SoundTests()
    {
        var sources = Directory.CreateDirectory(Path.Combine(world.Folder, "builtin", "Audio", "DefaultAudioSources")).FullName;
        // The group names must match those in the mixer below, through which the sources are
        // heard.
        foreach (var (name, group) in new[] { ("DialogAudioSource", "Voice"), ("DefaultUISource", "Fx UI"), ("DefaultSFXSource", "Fx"),
            ("DefaultVoiceSource", "Voice"), ("DefaultBGMSource", "Music"),
            ("DefaultAmbienceSource", "Fx"), ("DefaultEXSkillBGMSource", "EX") })
            File.WriteAllText(Path.Combine(sources, name + ".ui"), $"node {name}\n  + SoundSource  GroupName=\"{group}\"\n");
        var mixer = Directory.CreateDirectory(Path.Combine(world.Folder, "builtin", "Audio", "AudioMixer")).FullName;
        // "Fx UI" has no parameter of its own and hangs below "Fx". The two snapshots are there
        // for SetSnapShot to find.
        File.WriteAllText(Path.Combine(mixer, "MasterMixer.mixer"), """
            { "groups": [{ "name": "Music", "parameter": "MusicUserSettingsVolume" },
              { "name": "EX", "parameter": "EXSkillMusicSettingVolume" }, { "name": "Fx", "parameter": "FxUserSettingsVolume" },
              { "name": "Fx UI", "parent": "Fx" }, { "name": "Voice", "parameter": "VoiceUserSettingsVolume" }], "snapshots": { "Organize": {}, "Quiet": { "Music": -20 } } }
            """);
        AssetLoader.Source = new FolderSource(Path.Combine(world.Folder, "builtin"));
        GameConfig.Instance.LoadDefault();
        var start = SoundManager.Instance.StartRoutine(SoundManager.Instance.CoInitialize())!;
        Assert.True(world.Until(() => start.IsDone));
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// One channel of equal samples, as long as asked for. With Rate samples to the second, 1.5
    /// seconds are reported as exactly 1.5.
    /// </summary>
    private static SoundClip Steady(float seconds, float level = 1) =>
        SoundClip.FromSamples("steady", 1, Rate, [.. Enumerable.Repeat((short)(short.MaxValue * level), (int)(seconds * Rate))]);

    /// <summary>
    /// The result is 20 times the binary logarithm of the ratio: 0.25 is two halvings and gives
    /// -40. For 0 and 0.0005 it is -80 instead.
    /// </summary>
    [Theory]
    [InlineData(0, -80)]
    [InlineData(0.0005f, -80)]
    [InlineData(0.25f, -40)]
    [InlineData(0.5f, -20)]
    [InlineData(1, 0)]
    [InlineData(2, 20)]
    public void Half_as_much_is_twenty_decibels_less(float ratio, float decibels) =>
        Assert.Equal(decibels, SoundManager.CalcDecibel(ratio), 0.001f);

    [Fact]
    public void Volumes_reach_the_mixer_and_the_settings()
    {
        var sound = SoundManager.Instance;
        sound.SetVolume("FxUserSettingsVolume", 0.03f, true);
        sound.SetVolume("Master", 0.5f, true);
        // 20 times the binary logarithm of 0.03 is about -101.2, and the setting keeps a whole
        // number. So -80 is not the lowest value there is.
        Assert.Equal(-101, GameConfig.Instance.FindNumber("FxUserSettingsVolume"));
        // The mixer above has no parameter called Master, and no setting is kept for it even
        // though saving was asked for.
        Assert.False(GameConfig.Instance.ContainsKey("Master"));
        sound.SetVolume("VoiceUserSettingsVolume", 0.5f, false);
        Assert.True(sound.GetMixerVolumeRatio("VoiceUserSettingsVolume", out var ratio));
        Assert.Equal(0.5f, ratio, 0.001f);
        // With false the mixer changes and the settings do not, so the stored ratio is still 1.
        Assert.Equal(1, SoundManager.GetVolumeRatio("VoiceUserSettingsVolume"));
        sound.SetSnapShot("Quiet", 0);
        sound.SetSnapShot("Unknown", 0);
        // An unknown name leaves the last valid snapshot in force.
        Assert.Equal("Quiet", sound.CurrentSnapShot);
    }

    [Fact]
    public void A_dialog_tells_its_length_and_a_missing_line_says_nothing()
    {
        // A missing clip is answered with a length of 0, so a caller that waits for the line goes
        // on at once.
        Assert.Equal(0, SoundManager.Instance.PlayVoice(null));
        Assert.Equal(1.5f, SoundManager.Instance.PlayVoice(Steady(1.5f)));
        Assert.True(SoundManager.Instance.DefaultDialogAudioSource!.IsPlaying);
        SoundManager.Instance.StopVoice();
        Assert.False(SoundManager.Instance.DefaultDialogAudioSource.IsPlaying);
    }

    /// <summary>
    /// The smaller number is the more important one. An equal one does not cut in, so 5 after 5
    /// leaves the first line playing.
    /// </summary>
    [Theory]
    [InlineData(5, 5, false)]
    [InlineData(5, 4, true)]
    public void A_more_important_line_cuts_the_other(int playing, int next, bool isCut)
    {
        var player = new SceneObject("Ren").AddComponent<VoicePlayer>();
        player.PlayVoice(new VoicePlayInfo { SoundClip = Steady(5), Volume = 1, Priority = playing });
        world.Frames(2);
        Assert.True(player.IsPlaying());
        player.PlayVoice(new VoicePlayInfo { SoundClip = Steady(5), Volume = 1, Priority = next });
        world.Frames(2);
        // Single also makes sure that the line that lost is not playing beside the other.
        Assert.Equal(isCut ? next : playing,
            player.SourceObjects.Single(source => source.State == AudioSourceStates.Playing).VoicePlayInfo!.Priority);
    }

    [Fact]
    public void Effects_of_one_group_replace_each_other_and_wait_for_their_delay()
    {
        var player = new SceneObject("Ren").AddComponent<AudioPlayer>();
        player.PlayByAudioPlayInfo(new AudioPlayInfo { SoundClip = Steady(3), Volume = 1, Delay = 0.3f });
        world.Frames(6);
        // Six frames are 0.1 seconds, less than the delay of 0.3.
        Assert.Equal(AudioSourceStates.Delay, player.SourceObjects[0].State);
        player.PlayByAudioPlayInfo(new AudioPlayInfo { SoundClip = Steady(0.2f), Volume = 1 });
        world.Frames(3);
        // Neither effect names a group, so they share one, and the new effect takes the place of
        // the one that was still waiting.
        Assert.Single(player.SourceObjects, source => source.State == AudioSourceStates.Playing);
        world.Frames(30);
        // By now 39 frames, or 0.65 seconds, have passed. The short clip is over, and the replaced
        // effect did not start when its delay would have ended.
        Assert.All(player.SourceObjects, source => Assert.Equal(AudioSourceStates.None, source.State));
    }

    [Fact]
    public void Ambience_fades_from_one_noise_to_the_next()
    {
        var ambience = AmbientAudioPlayer.Instance;
        var rain = new AmbientAudioEvent { Clip = Steady(9), CrossFadeDuration = 0.5f };
        ambience.Play(rain);
        // The same event again must not start a second source, which the single volume below
        // proves.
        ambience.Play(rain);
        world.Frames(40);
        Assert.Equal([1f], Audible());
        ambience.Play(new AmbientAudioEvent { Clip = Steady(9), Volume = 0.5f, CrossFadeDuration = 0.5f });
        world.Frames(15);
        // Fifteen frames are 0.25 seconds, the middle of the fade, so the old noise and the new
        // one are both playing.
        Assert.Equal(2, Audible().Length);
        world.Frames(30);
        Assert.Equal([0.5f], Audible());
        ambience.Stop(0);
        // No frame runs in between: a stop with a duration of 0 works at once.
        Assert.Empty(Audible());

        // Rounded to two places, so that small remainders of a fade do not upset the comparison.
        float[] Audible() => [.. ambience.SceneObject.GetComponentsInChildren<SoundSource>().Where(source => source.IsPlaying)
            .Select(source => MathF.Round(source.Volume, 2))];
    }

    [Fact]
    public void A_pause_interrupts_effects_and_lines_and_does_not_end_them()
    {
        var effects = new SceneObject("Ren").AddComponent<AudioPlayer>();
        effects.PlayByAudioPlayInfo(new AudioPlayInfo { SoundClip = Steady(1), Volume = 1 });
        var voice = effects.SceneObject.AddComponent<VoicePlayer>();
        voice.PlayVoice(new VoicePlayInfo { SoundClip = Steady(1), Volume = 1 });
        world.Frames(10);
        AudioService.AllPauseAudioSources(true, false);
        // One and a half seconds, longer than the clips themselves. Were the pause not taken into
        // account, they would have ended in it.
        world.Frames(90);
        AudioService.AllPauseAudioSources(false, false);
        world.Frames(10);
        Assert.True(effects.SourceObjects[0].EngineSource!.IsPlaying);
        Assert.True(voice.IsPlaying() && voice.SourceObjects[0].EngineSource!.IsPlaying);
        world.Frames(60);
        // Without the pause, 80 frames have been played, or 1.33 seconds, so both clips of one
        // second have come to their end.
        Assert.Equal((AudioSourceStates.None, false), (effects.SourceObjects[0].State, voice.IsPlaying()));
    }

    [Fact]
    public void A_character_that_was_hidden_in_the_middle_of_a_line_speaks_again()
    {
        var player = new SceneObject("Ren").AddComponent<VoicePlayer>();
        player.PlayVoice(new VoicePlayInfo { SoundClip = Steady(5), Volume = 1, Priority = -1 });
        world.Frames(2);
        // The controller remembers the priority of the line being spoken, and -1 is more important
        // than its resting value of 0.
        Assert.Equal(-1, BattleVoiceController.Instance.CurrentBestPriority);
        player.SceneObject.SetActive(false);
        player.SceneObject.SetActive(true);
        world.Frames(2);
        Assert.False(player.IsPlaying());
        // Hiding the figure has to give the priority back too, because the next line comes with
        // the same -1 and would not outrank it.
        Assert.Equal(0, BattleVoiceController.Instance.CurrentBestPriority);
        player.PlayVoice(new VoicePlayInfo { SoundClip = Steady(5), Volume = 1, Priority = -1 });
        world.Frames(2);
        Assert.True(player.IsPlaying());
    }

    /// <summary>
    /// A figure whose animator state and skill flag can be set from outside. A change of either one
    /// counts as moving on, and the other members stay fixed.
    /// </summary>
    private sealed class Figure : Behaviour, IAudioEntity
    {
        public int AnimatorState { get; set; }
        public bool IsUsingExSkill { get; set; }
        public bool IsPlayerSide => true;
        public bool IsLivingStudent => true;
        public long CharacterId => 0;
        public IReadOnlyList<string> ControllerNames => [];
    }

    [Theory]
    [InlineData(false, "a step's sound ends with the step")]
    [InlineData(true, "an explosion sounds on")]
    public void A_figure_that_moves_on_takes_some_of_its_sounds_along(bool isIndependent, string why)
    {
        var figure = new SceneObject("Ren").AddComponent<Figure>();
        var player = figure.SceneObject.AddComponent<AudioPlayer>();
        // Starts a sound, moves the figure on after 0.1 seconds and tells half a second later
        // whether something is playing. The clip lasts 3 seconds, so it cannot have ended by
        // itself.
        bool Sounds(float delay, Action moveOn)
        {
            player.PlayByAudioData(new AudioSourceData
            {
                AudioClips = [Steady(3)],
                Delay = delay,
                IgnoreInterruptDelay = isIndependent,
                IgnoreInterruptPlay = isIndependent
            });
            world.Frames(6);
            moveOn();
            world.Frames(30);
            return player.SourceObjects.Exists(source => source.State == AudioSourceStates.Playing);
        }
        // With a delay of 0.3 the sound is still waiting when the figure moves on, so
        // IgnoreInterruptDelay decides. In the next line it is already playing, and
        // IgnoreInterruptPlay decides.
        Assert.True(isIndependent == Sounds(0.3f, () => figure.AnimatorState++), why);
        Assert.True(isIndependent == Sounds(0, () => figure.AnimatorState++), why);
        // The start of a skill interrupts a sound just as a new state does.
        Assert.True(isIndependent == Sounds(0, () => figure.IsUsingExSkill = true), why);
    }

    /// <summary>A figure has sounds for sixty states. They are there before the fight begins.</summary>
    [Fact]
    public void All_sounds_of_a_figure_are_asked_for_at_once()
    {
        using var tables = new TablesInMemory();
        // Sixty rows for one controller, with a clip of its own for each state, so that no load
        // can answer for another.
        tables.With("AudioAnimator", [.. Enumerable.Range(1, 60).Select(static state =>
            new { ControllerNameHash = XXHashService.CalculateHash("Ren"), StateNameHash = (uint)state,
                AudioClipPath = new[] { $"Step{state}" } })]).Load<AudioData>();
        var sounds = Directory.CreateDirectory(Path.Combine(world.Folder, "builtin", "Audio", "SFX_Common")).FullName;
        using (var tone = typeof(SoundTests).Assembly.GetManifestResourceStream("tone.ogg")!)
        using (var file = File.Create(Path.Combine(sounds, "Step1.ogg")))
            tone.CopyTo(file);
        for (var state = 2; state <= 60; state++)
            File.Copy(Path.Combine(sounds, "Step1.ogg"), Path.Combine(sounds, $"Step{state}.ogg"));
        // Set again now that the sound files are in the folder.
        AssetLoader.Source = new FolderSource(Path.Combine(world.Folder, "builtin"));
        var isBuilt = false;
        SoundManager.Instance.StartRoutine(AudioService.CreateAnimatorAudioTable("Ren", table => isBuilt = table!.Count == 60));
        // Fifty frames are fewer than the sixty sounds. Loading them one after another, with at
        // least a frame for each, could not be done in time.
        for (var frames = 0; !isBuilt; frames++)
        {
            Assert.True(frames < 50, "one waits for the other");
            // The reading thread keeps to no clock of ours.
            Thread.Sleep(20);
            world.Frames(1);
        }
    }

    /// <summary>With its own delay and volume, and by its group it is stopped.</summary>
    [Fact]
    public void A_clip_names_a_sound_with_all_that_belongs_to_it()
    {
        var player = new SceneObject("Ren").AddComponent<AudioPlayer>();
        var step = new ClipEvent
        {
            Argument = new AnimationAudioEvent
            {
                AudioData = new()
                {
                    AudioClips = [Steady(3)],
                    GroupId = 4,
                    Delay = 0.2f,
                    Volume = 0.5f
                }
            }
        };
        player.PlayAudio(step);
        // 0.1 seconds, half of the delay of 0.2. The twelve frames after the check bring it to
        // 0.3, and the sound plays.
        world.Frames(6);
        Assert.Equal(AudioSourceStates.Delay, player.SourceObjects[0].State);
        world.Frames(12);
        Assert.Equal((AudioSourceStates.Playing, 0.5f), (player.SourceObjects[0].State, player.SourceObjects[0].EngineSource!.Volume));
        // The same event serves for stopping, where its group 4 finds the sound.
        player.StopAudio(step);
        // Half a second is far less than the clip's three, so a sound that no longer plays was
        // stopped and did not run out.
        world.Frames(30);
        Assert.NotEqual(AudioSourceStates.Playing, player.SourceObjects[0].State);
    }

    [Fact]
    public void In_a_battle_each_says_one_line_and_a_shared_one_is_said_once()
    {
        var battle = BattleVoiceController.Instance;
        battle.Initialize();
        var students = new[] { "Ren", "Mirae", "Tomo" }.Select(name =>
        {
            var figure = new SceneObject(name).AddComponent<EntityAudioController>();
            figure.VoicePlayer = figure.SceneObject.AddComponent<VoicePlayer>();
            return figure;
        }).ToArray();
        // The lines have one VoiceHash in common, so those marked as shared count as the same
        // line, whoever says it.
        VoicePlayInfo Line(int priority, bool isShared = false) =>
            new() { SoundClip = Steady(1), Volume = 1, Priority = priority, OnlyOne = isShared, VoiceHash = 7 };
        foreach (var student in students) battle.AddPlayList(student, Line(0, isShared: true));
        world.Frames(3);
        Assert.Single(students, student => student.VoicePlayer!.IsPlaying());

        // The lines last one second, so after 90 frames the first round is over and cannot disturb
        // the second.
        world.Frames(90);
        // Given out of order on purpose: of 5, 3 and 4 the smallest wins, not the first or the
        // last.
        foreach (var priority in new[] { 5, 3, 4 }) battle.AddPlayList(students[0], Line(priority));
        battle.AddPlayList(students[1], Line(0));
        world.Frames(3);
        // Both students speak, each one line. The one with priority 3 drops to half volume beside
        // the more important 0, which keeps its full volume.
        Assert.Equal([(3, 0.5f), (0, 1)], students[..2].Select(student => student.VoicePlayer!.SourceObjects[0])
            .Select(source => (source.VoicePlayInfo!.Priority, source.EngineSource!.Volume)));
    }

    [Fact]
    public void The_most_important_skill_s_music_takes_over_and_gives_back()
    {
        var music = BGMPlayer.Instance;
        music.Initialize();
        music.InitEXSkillController();
        // Loaded ahead, so that the source is there when the first skill asks for its music.
        AssetLoader.LoadNow("audio/defaultaudiosources/defaultexskillbgmsource");
        var first = music.PlayEXSkillBGM(Steady(1), 128, true)!;
        var second = music.PlayEXSkillBGM(Steady(1), 100, true)!;
        world.Frames(90);
        // Of 128 and 100 the smaller wins. The first skill's music is silent but not gone, and the
        // normal music is turned down through the mixer.
        Assert.Equal((0, 1, 0, 1), (Volume(first), Volume(second), Level("MusicUserSettingsVolume"), Level("EXSkillMusicSettingVolume")));
        music.StopExSkillBGM(second);
        world.Frames(12);
        // The first one comes back to full volume, and the stopped one has let go of its clip.
        Assert.Equal((1, null), (Volume(first), second.EngineSource!.Clip));
        music.PauseExSkillBGM(true);
        world.Frames(12);
        // While the skill music is paused the normal music is heard again, so the two mixer levels
        // change places.
        Assert.Equal((1, 0), (Level("MusicUserSettingsVolume"), Level("EXSkillMusicSettingVolume")));
        music.PauseExSkillBGM(false);
        world.Frames(12);
        music.ClearEXSkillBGMController();
        world.Frames(1);
        // Clearing the controller must bring the normal music back within a single frame.
        Assert.Equal(1, Level("MusicUserSettingsVolume"));

        static float Volume(EXSkillBGMData data) => MathF.Round(data.EngineSource!.Volume, 2);

        // A parameter the mixer does not know gives -1, which cannot be mistaken for the 0 of
        // silence.
        static float Level(string parameter) =>
            SoundManager.Instance.GetMixerVolumeRatio(parameter, out var ratio) ? MathF.Round(ratio, 2) : -1;
    }
}
