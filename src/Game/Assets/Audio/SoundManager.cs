/*
 * Loads the mixer and a set of source templates, sets mixer levels and snapshots, and plays short
 * sounds on pooled sources. CoInitialize has to finish first, because until then the mixer, the
 * pool and the default sources may be missing. UI, scenario and data-driven sounds fetch or
 * receive a clip, draw a source from the pool and run CoPlay, which waits out the clip and gives
 * the source back. Dialog lines bypass the pool and share one source, so a new line cuts the old
 * one. Volumes arrive as ratios from 0 to 1 and reach the mixer as decibels.
 */
using System.Collections;

namespace Zorv.Assets;

/// <summary>
/// Owns the mixer and the sources that all players copy theirs from, and plays the short sounds that need no player: clicks, story effects,
/// dialogs.
/// </summary>
public sealed class SoundManager : MonoSingleton<SoundManager>
{
    private const string Templates = "Audio/DefaultAudioSources/";
    private const float Silence = -80, Loudest = 20, Quietest = 0.001f;
    private const int FewSources = 5, ManySources = 20;

    /// <summary>
    /// SetVolume ignores a name that is not in this list, so a new mixer parameter has to be added
    /// here before its level can be set.
    /// </summary>
    private static readonly string[] Parameters = [GameConfig.MusicMixerVolume, GameConfig.FxMixerVolume, GameConfig.VoiceMixerVolume,
        GameConfig.EXSkillMusicVolume];

    private readonly ComponentPool<SoundSource> pool = new();
    private readonly List<SoundSource> playScenarioSources = [];
    /// <summary>
    /// Stays null when the mixer did not load or has no group "Fx UI"; UI and scenario sounds then
    /// play without a group.
    /// </summary>
    private SoundGroup? default2DSoundGroup;
    private bool isInitialized;

    /// <summary>Of the snapshots that a cut-scene sets.</summary>
    public float SnapshotTransitionTime { get; set; } = 0.5f;

    /// <summary>Voices of skill cut-ins: bullet time and pauses leave them alone.</summary>
    public List<SoundSource> VoicePlayingSource { get; } = [];

    public SoundSource? DefaultSFXSource { get; private set; }
    public SoundSource? DefaultVoiceSource { get; private set; }
    public SoundSource? DefaultBGMSource { get; private set; }
    public SoundSource? DefaultAmbienceSource { get; private set; }
    public SoundSource? DefaultDialogAudioSource { get; private set; }
    public SoundMixer? Mixer { get; private set; }
    public string? CurrentSnapShot { get; private set; }

    private static int InitialPoolCount => GameMain.IsLowMemoryDevice ? FewSources : ManySources;

    /// <summary>
    /// Paired with the removal in OnDestroy: the event holds a reference to this manager and would
    /// go on calling it after its end.
    /// </summary>
    protected override void OnCreate() => SoundOutput.DeviceChanged += OnDeviceChanged;

    protected override void OnDestroy()
    {
        base.OnDestroy();
        SoundOutput.DeviceChanged -= OnDeviceChanged;
    }

    private void OnDeviceChanged()
    {
        Log.Error("Audio Device was Changed!!!");
        ApplyOptions();
    }

    private static void ApplyOptions()
    {
        // Does nothing before the save data exists or while it holds no sound options, so it may
        // be called early.
        if (DeviceSaveDataRepository.IsAlive && DeviceSaveDataRepository.Instance.Contains<DeviceOption>())
            DeviceSaveDataRepository.Instance.Get<DeviceOption>().ApplySound();
    }

    /// <summary>Once; later calls only set the levels again. A template that does not load leaves its sounds out.</summary>
    public IEnumerator CoInitialize()
    {
        if (!isInitialized)
        {
            var mixer = new Answer<SoundMixer?>(static done =>
                ResourceService.LoadAsync("Audio/AudioMixer/MasterMixer", done, addToDic: false));
            (Answer<SoundSource?> Load, Action<SoundSource> Take)[] sources =
            [
                (Load("DialogAudioSource"), source => DefaultDialogAudioSource = source),
                (Load("DefaultUISource"), MakePool),
                (Load("DefaultSFXSource"), source => DefaultSFXSource = source),
                (Load("DefaultVoiceSource"), source => DefaultVoiceSource = source),
                (Load("DefaultBGMSource"), source => DefaultBGMSource = source),
                (Load("DefaultAmbienceSource"), source => DefaultAmbienceSource = source),
            ];
            yield return mixer;
            // The mixer is stored before the templates are taken, and the levels are set after
            // both, because SetVolume reaches only a mixer that is there.
            if (mixer.Value != null)
            {
                SoundMixer.Main = Mixer = mixer.Value;
                default2DSoundGroup = Mixer.FindGroups("Fx UI").FirstOrDefault();
            }
            foreach (var (load, take) in sources)
            {
                yield return load;
                if (load.Value != null)
                    take(SceneObject.Instantiate(load.Value, Transform));
            }
            isInitialized = true;
        }
        SetSnapShot("Organize", 0.5f);
        ApplyOptions();
    }

    private static Answer<SoundSource?> Load(string name) =>
        new(done => ResourceService.LoadAsync(Templates + name, done, addToDic: false));

    private void MakePool(SoundSource source)
    {
        // The template is switched off before the pool gets it; CoPlay switches a source on when
        // it has something to play.
        source.SceneObject.SetActive(false);
        pool.Initialize(source, InitialPoolCount, SceneObject);
    }

    public void InitializePool() => pool.Clear(InitialPoolCount);

    // Levels. A ratio becomes decibels on a scale of its own: half as much is 20 dB less.

    /// <summary>`saveConfig` keeps whole decibels.</summary>
    public void SetVolume(string mixerVolume, float value, bool saveConfig)
    {
        if (!Parameters.Contains(mixerVolume))
            return;
        // A ratio of 0.7 becomes about -10.3 dB. The cast cuts that to -10 for saving, which reads
        // back as about 0.71, while the mixer gets the exact value. Saving doesn't need a mixer.
        var decibels = CalcDecibel(Math.Clamp(value, 0, 1));
        if (saveConfig)
            GameConfig.Instance.Set(mixerVolume, (long)decibels);
        Mixer?.SetFloat(mixerVolume, decibels);
    }

    /// <summary>
    /// 1 gives 0 dB, 0.5 gives -20 and 0.25 gives -40. Ratios under 0.001 skip the logarithm, which
    /// has no finite value at 0. SetVolume clamps first, so the branch above 1 is only for other
    /// callers.
    /// </summary>
    public static float CalcDecibel(float ratio) => ratio < Quietest ? Silence : ratio > 1 ? Loudest : 20 * MathF.Log2(ratio);

    /// <summary>
    /// The inverse: -20 dB gives 0.5, -80 and below give 0, and levels above 0 dB are held at 1.
    /// </summary>
    public static float CalcDecibelToRatio(float decibel) => decibel <= Silence ? 0 : Math.Min(1, MathF.Pow(2, decibel / 20));

    public bool GetMixerVolumeRatio(string mixerVolume, out float volume)
    {
        volume = 0;
        if (Mixer == null || !Mixer.GetFloat(mixerVolume, out var decibels))
            return false;
        volume = CalcDecibelToRatio(decibels);
        return true;
    }

    /// <summary>As it was saved; full when nothing was.</summary>
    public static float GetVolumeRatio(string mixerVolume) =>
        mixerVolume is GameConfig.MusicMixerVolume or GameConfig.FxMixerVolume or GameConfig.VoiceMixerVolume
        ? CalcDecibelToRatio(GameConfig.Instance.FindNumber(mixerVolume)) : 0;

    public void SetSnapShot(string snapShotName, float time)
    {
        // The name is kept only when the mixer accepted the change, so TransitionToCurrentSnapShot
        // returns to the last snapshot that worked.
        if (Mixer?.TransitionTo(snapShotName, time) == true)
            CurrentSnapShot = snapShotName;
    }

    public void TransitionToCurrentSnapShot(float time)
    {
        if (CurrentSnapShot != null)
            Mixer?.TransitionTo(CurrentSnapShot, time);
    }

    // Sounds that end by themselves.

    public void PlayUISound(string commonSoundID, float pitch = 1)
    {
        // An unknown sound, an empty path or missing sound data ends here in silence.
        if (DataManager.Get<SoundData>()?.GetSoundUIPath(commonSoundID) is { Length: > 0 } path)
            GetClip(path, clip => Begin(clip, default2DSoundGroup, pitch));
    }

    public void Play(string path, SoundGroup? outputGroup) => GetClip(path, clip => Begin(clip, outputGroup));

    public void PlayScenarioSound(string fileName) => GetClip("Audio/SFX_ScenarioEffect/" + fileName, clip =>
    {
        // Only sources that really started are remembered, for StopScenarioSounds to stop
        // together.
        if (Begin(clip, default2DSoundGroup) is SoundSource source)
            playScenarioSources.Add(source);
    });

    private SoundSource? Begin(SoundClip? clip, SoundGroup? group, float pitch = 1)
    {
        // The clip is tested first, so a failed load draws no source from the pool.
        if (clip == null || pool.GetObject() is not SoundSource source)
            return null;
        // A pooled source still has the pitch, volume and group of its last sound, since CoPlay
        // clears only the clip. All of them are set again before it starts.
        source.Pitch = pitch;
        source.Volume = 1;
        source.Clip = clip;
        source.Group = group;
        StartRoutine(CoPlay(source));
        return source;
    }

    public void StopScenarioSounds()
    {
        foreach (var source in playScenarioSources)
            if (source != null)
                source.Stop();
        playScenarioSources.Clear();
    }

    public static void Play3DSound(SoundSource? source)
    {
        if (source == null)
            return;
        // Keeps the source from starting again by itself when its object is next enabled.
        source.PlayOnEnable = false;
        source.Play();
    }

    public static void GetClip(string path, Action<SoundClip?> callback) => ResourceService.LoadAsync(path, callback);

    private IEnumerator CoPlay(SoundSource? source)
    {
        if (source == null)
            yield break;
        if (source.Clip is SoundClip clip)
        {
            source.SceneObject.SetActive(true);
            // A looping source would still sound when it goes back to the pool, as the wait below
            // covers one pass only.
            source.Loop = false;
            source.Play();
            // A faster sound gives its source back sooner, by this measure.
            yield return new WaitRealSeconds(clip.Length * (2 - source.Pitch));
            // The source may have been destroyed during the wait; it is then neither touched nor
            // pooled.
            if (source == null)
                yield break;
            source.Clip = null;
        }
        // Also reached at once by a source without a clip, so that it isn't lost to the pool.
        pool.AddObject(source);
    }

    public Routine? PlayByAudioData(AudioSourceData data, float pitch, Action? onFinished, int? priority = null) =>
        StartRoutine(CoPlayByAudioData(data, pitch, null, onFinished, priority));

    public Routine? PlaySkillCutinVoice(AudioSourceData data, float pitch, SoundClip clip, Action? onFinished) =>
        StartRoutine(CoPlayByAudioData(data, pitch, clip, onFinished, 0));

    private IEnumerator CoPlayByAudioData(AudioSourceData data, float pitch, SoundClip? voice, Action? onFinished, int? priority)
    {
        // A given voice replaces the clips of the data, so these are checked only without one. The
        // source is drawn last, when there is surely something to play.
        if ((voice != null || data.ValidateAudioClips()) && pool.GetObject() is SoundSource source)
        {
            // The data fills the source first; pitch, priority and voice then override what it
            // set. A skill cut-in passes priority 0, and null means the priority of the data.
            data.SetAudioSources(source);
            source.Pitch = pitch;
            source.Priority = priority ?? data.Priority;
            if (voice != null)
            {
                source.Clip = voice;
                VoicePlayingSource.Add(source);
            }
            yield return CoPlay(source);
            // Without a voice the source was not listed, and Remove does nothing.
            VoicePlayingSource.Remove(source);
        }
        // Also runs when nothing could be played, so a caller that waits for the end is not left
        // hanging.
        onFinished?.Invoke();
    }

    // Dialogs: one source, one line at a time.

    /// <summary>The line's length in seconds.</summary>
    public float PlayVoice(SoundClip? clip)
    {
        // Zero tells the caller that there is no line to wait for.
        if (clip == null || DefaultDialogAudioSource == null)
            return 0;
        var source = DefaultDialogAudioSource;
        source.Stop();
        source.Pitch = 1;
        source.Clip = clip;
        source.Play();
        return clip.Length;
    }

    public void PlayDialog(SoundClip? clip) => PlayVoice(clip);

    public void StopVoice()
    {
        if (DefaultDialogAudioSource != null)
            DefaultDialogAudioSource.Stop();
    }

    public void StopDialogVoice() => StopVoice();

    /// <summary>Starts a silent source, and stops one that ends in silence.</summary>
    public static IEnumerator CoChangeVolume(SoundSource? source, float from, float to, float duration)
    {
        if (source == null)
            yield break;
        // A fade to 0 doesn't start a silent source, as there would be nothing to hear.
        if (to != 0 && !source.IsPlaying)
        {
            source.Volume = from;
            source.Play();
        }
        // Unscaled time lets the fade run on while the game is slowed or paused. From 0 to 1 over
        // 2 seconds, the volume is 0.25 after half a second. A duration of 0 skips the loop, and
        // with it the division.
        for (var elapsed = 0f; elapsed < duration; elapsed += Time.UnscaledDelta)
        {
            source.Volume = from + elapsed / duration * (to - from);
            yield return null;
            if (source == null)
                yield break;
        }
        // The loop ends short of the target, so the exact value is set here.
        source.Volume = to;
        if (to == 0)
            source.Stop();
    }
}
