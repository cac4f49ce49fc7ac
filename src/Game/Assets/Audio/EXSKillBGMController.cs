/*
 * Keeps a list of attached pieces and works on it once a frame: each piece's clock moves on, the
 * one with the lowest priority number is started if it is silent, and volumes move a step towards
 * it and away from the others. A detached piece that still sounds goes to a second list, fades
 * there and then returns its source to the pool. Last, the mixer levels of battle music and EX
 * skill music are moved in opposite directions. Initialize loads the pool's template
 * asynchronously, and pieces attached before it arrives are not played.
 */
namespace Zorv.Assets;

/// <summary>One attached piece.</summary>
public sealed class EXSkillBGMData
{
    /// <summary>The lowest is heard.</summary>
    public int Priority;
    public SoundClip? clip;

    /// <summary>Goes on while the piece is silent; -1 before its first frame.</summary>
    public float ElapsedTime = -1;
    public SoundSource? EngineSource;
    public bool IgnoreTimeScale;
}

/// <summary>
/// Mixes the music of EX skills: only the most important piece is heard, and the battle's own music steps back meanwhile.
/// </summary>
public sealed class EXSKillBGMController : Behaviour
{
    public const string AudioSourceTag = "ExSkillBGMAudioSource";

    /// <summary>
    /// Applied once a frame, so a full fade takes about ten frames, however long they last.
    /// </summary>
    private const float Step = 0.1f;
    private const int Sources = 5;

    /// <summary>
    /// A piece is in one list at most: in playList while attached, in removeList while its source
    /// fades out after Dettach.
    /// </summary>
    private readonly List<EXSkillBGMData> playList = [], removeList = [];
    private ComponentPool<SoundSource>? pool;
    private EXSkillBGMData? playTarget;

    /// <summary>While the pause menu's options are open, they set the levels.</summary>
    public static Func<bool> IsOptionOpen { get; set; } = static () => false;

    public bool Pause { get; private set; }

    public bool IsAlive => playList.Count > 0;

    public void Initialize()
    {
        playTarget = null;
        if (pool != null)
            return;
        ResourceService.LoadAsync<SoundSource>("Audio/DefaultAudioSources/DefaultEXSkillBGMSource", template =>
        {
            // The load may end after this controller has been destroyed, and then there is nothing
            // left to hold the pool.
            if (template == null || this == null)
                return;
            var source = SceneObject.Instantiate(template, Transform);
            source.SceneObject.Tag = AudioSourceTag;
            pool = new();
            pool.Initialize(source, Sources, SceneObject);
        }, addToDic: false);
    }

    public EXSkillBGMData Attach(SoundClip clip, int priority, bool ignoreTimeScale)
    {
        var data = new EXSkillBGMData
        {
            clip = clip,
            Priority = priority,
            IgnoreTimeScale = ignoreTimeScale,
            EngineSource = pool?.GetObject()
        };
        // The piece is returned but not listed, so each listed piece has a source, which the rest
        // of the class relies on; Dettach ignores an unlisted one.
        if (data.EngineSource == null)
        {
            Log.Error("The audio source of an EX skill's music is null.");
            return data;
        }
        // A source that Dettach returned while it was not playing still has its old clip, and
        // OnPause would resume it. The volume starts at 0 so that Update can fade the piece in.
        data.EngineSource.Clip = null;
        data.EngineSource.Volume = 0;
        data.EngineSource.Pitch = 1;
        playList.Add(data);
        return data;
    }

    public void Dettach(EXSkillBGMData bgmData)
    {
        if (!playList.Remove(bgmData))
            return;
        if (bgmData.EngineSource!.IsPlaying)
            removeList.Add(bgmData);
        else
            pool!.AddObject(bgmData.EngineSource);
    }

    public void ForceDettachAll()
    {
        // Runs backwards because Dettach takes the piece out of playList.
        for (var i = playList.Count - 1; i >= 0; i--)
            Dettach(playList[i]);
    }

    /// <summary>Of the battle, not of the application.</summary>
    public new void OnPause(bool pause)
    {
        Pause = pause;
        foreach (var data in playList.Where(static data => data.EngineSource!.Clip != null))
        {
            if (pause)
                data.EngineSource!.Pause();
            else
                data.EngineSource!.Resume();
        }
    }

    public void PlayBGM(EXSkillBGMData? data)
    {
        if (data is not { EngineSource: SoundSource source, clip: SoundClip clip } || Pause || source.IsPlaying)
            return;
        source.Clip = clip;
        // A piece joins where it would be had it sounded from the start: after 75 seconds a clip
        // of 60 begins at 15. Advance has to run first, as the initial -1 is no valid place.
        source.Time = data.ElapsedTime % clip.Length;
        source.Play();
    }

    /// <summary>Among equals the one attached last.</summary>
    public EXSkillBGMData? FindPlayTarget()
    {
        EXSkillBGMData? found = null;
        foreach (var data in playList)
            if (found == null || data.Priority <= found.Priority)
                found = data;
        return found;
    }

    protected override void Update()
    {
        if (!Pause)
        {
            foreach (var data in playList)
                Advance(data);
            PlayBGM(playTarget = FindPlayTarget());
            foreach (var data in playList)
                if (data.EngineSource!.IsPlaying)
                    data.EngineSource.Volume = Math.Clamp(data.EngineSource.Volume + (data == playTarget ? Step : -Step), 0, 1);
            for (var i = removeList.Count - 1; i >= 0; i--)
                FadeOut(i);
        }
        // Runs in a pause too, so that the battle's music comes back while the pieces are held.
        if (!IsOptionOpen())
            MoveLevels();
    }

    private static void Advance(EXSkillBGMData data)
    {
        // Pitch and clock follow the same time scale, so at half speed the sound and ElapsedTime
        // both run at half speed and stay together.
        data.EngineSource!.Pitch = data.IgnoreTimeScale ? 1 : Time.Scale;
        data.ElapsedTime = data.ElapsedTime < 0 ? 0 : data.ElapsedTime + (data.IgnoreTimeScale ? Time.UnscaledDelta : Time.Delta);
    }

    private void FadeOut(int index)
    {
        var source = removeList[index].EngineSource!;
        source.Volume = Math.Max(0, source.Volume - Step);
        if (source.Volume > 0)
            return;
        removeList.RemoveAt(index);
        source.Stop();
        source.Clip = null;
        pool!.AddObject(source);
    }

    private static float UserLevel => DeviceSaveDataRepository.IsAlive && DeviceSaveDataRepository.Instance.Contains<DeviceOption>()
        ? DeviceSaveDataRepository.Instance.Get<DeviceOption>().BGM.GetVolume() : 1;

    private void MoveLevels()
    {
        var sound = SoundManager.Instance;
        if (!sound.GetMixerVolumeRatio(GameConfig.MusicMixerVolume, out var music)
            || !sound.GetMixerVolumeRatio(GameConfig.EXSkillMusicVolume, out var skill))
            return;
        // Fading pieces count as well, so the battle's music returns only after the last has gone.
        // With a user level of 0.8, music at 0.75 rises to 0.8 and not to 0.85.
        var isQuiet = Pause || playList.Count == 0 && removeList.Count == 0;
        (music, skill) = isQuiet ? (Math.Min(UserLevel, music + Step), Math.Max(0, skill - Step))
            : (Math.Max(0, music - Step), Math.Min(UserLevel, skill + Step));
        sound.SetVolume(GameConfig.EXSkillMusicVolume, skill, false);
        sound.SetVolume(GameConfig.MusicMixerVolume, music, false);
    }

    protected override void OnDestroy()
    {
        // No further Update will raise the battle's music, so it goes back to the user's level in
        // one step.
        if (SoundManager.IsAlive)
            SoundManager.Instance.SetVolume(GameConfig.MusicMixerVolume, UserLevel, false);
    }
}
