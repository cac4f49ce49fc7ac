using System.Collections;

namespace Zorv.Minigames;

public enum MinigameSFXType
{
    EmptyHit = 1,
    SingleHit,
    DoubleHit,
    FlickHit,
    LongHit,
}

/// <summary>The music of a song and the sounds of its hits, on sources of their own, past the mixer's groups.</summary>
public sealed class MinigameAudioManager : Behaviour
{
    /// <summary>The music begins in time when it is asked for a little before.</summary>
    private const float Ahead = 0.15f;

    /// <summary>Nothing is wholly silent: a switched-off channel would be taken for a missing sound.</summary>
    private const float Quietest = 0.0001f;

    private SoundSource music = null!, hits = null!, hold = null!;
    private float nativeAudioBgmPlaybackTime;

    public SoundClip? EmptyHitSFX;
    public SoundClip? SingleHitSFX;
    public SoundClip? DoubleHitSFX;
    public SoundClip? FlickHitSFX;
    public SoundClip? LongHitSFX;

    private static MinigameRhythmLogicManager Manager => MinigameRhythmLogicManager.Instance;

    /// <summary>The song is here.</summary>
    public bool HasMusic => music.Clip != null;

    protected override void OnCreate()
    {
        music = SceneObject.AddComponent<SoundSource>();
        hits = SceneObject.AddComponent<SoundSource>();
        hold = SceneObject.AddComponent<SoundSource>();
        music.Priority = 0;
        hits.Priority = 1;
        hold.Priority = 1;
        hold.Loop = true;
    }

    /// <summary>Loads the song. Without it there is nothing to play.</summary>
    public IEnumerator Initialize(string path)
    {
        SetPlayOptions();
        MinigameRhythmLogicManager.BroadcastGameStart += InitialPlayAudio;
        MinigameRhythmLogicManager.BroadcastPauseGame += Pause;
        MinigameRhythmLogicManager.BroadcastResumeGame += Resume;
        MinigameRhythmLogicManager.RequestUnsubscribeEvents += UnsubscribeEvent;
        var load = new Answer<SoundClip?>(done => MediaService.LoadBGMAsync(path, false, done));
        yield return load;
        music.Clip = load.Value;
    }

    public static float VolumeOf(DeviceOption.Audio channel, float loudest)
    {
        var volume = channel.GetVolume();
        return volume == 0 ? Quietest : MathF.Pow(volume, 3.3333f) * loudest;
    }

    private void SetPlayOptions()
    {
        var option = DeviceSaveDataRepository.Instance.Get<DeviceOption>();
        music.Volume = VolumeOf(option.BGM, 0.31622776f);
        hits.Volume = hold.Volume = VolumeOf(option.FXS, 0.5f);
    }

    /// <summary>The clock starts as long before the music as the manager waits.</summary>
    public void InitialPlayAudio()
    {
        nativeAudioBgmPlaybackTime = 0;
        Manager.StartRoutine(WaitAndPlay(Manager.PauseTime));
    }

    private IEnumerator WaitAndPlay(float waitTime)
    {
        yield return new WaitRealSeconds(waitTime - Ahead);
        SetPlayOptions();
        if (Manager.TimeManager is MinigameTimeManager clock)
            music.PlayInTime(nativeAudioBgmPlaybackTime, clock.MusicTimeAt);
    }

    /// <summary>What still waits ends with the clock's own reaction.</summary>
    public void Pause()
    {
        music.Stop();
        hold.Stop();
        Manager.StopAllRoutines();
    }

    /// <summary>The music goes on when the clock reaches the place at which it was left, or its beginning.</summary>
    public void Resume()
    {
        var time = Manager.GetCurrentMusicTime();
        nativeAudioBgmPlaybackTime = Math.Max(time, 0);
        Manager.StartRoutine(WaitAndPlay(Manager.PauseTime - Math.Min(time, 0)));
    }

    public void StopAudio() => music.Stop();

    public void PlaySFXinNativeSource(MinigameSFXType sfxType)
    {
        var (source, clip) = sfxType switch
        {
            MinigameSFXType.SingleHit => (hits, SingleHitSFX),
            MinigameSFXType.DoubleHit => (hits, DoubleHitSFX),
            MinigameSFXType.FlickHit => (hits, FlickHitSFX),
            MinigameSFXType.LongHit => (hold, LongHitSFX),
            _ => (hits, EmptyHitSFX),
        };
        source.Clip = clip;
        source.Play();
    }

    public void StopSFXinNativeSource()
    {
        hits.Stop();
        hold.Stop();
    }

    /// <summary>The song ends: nothing of it may sound on.</summary>
    public void UnloadNativeAudioSource()
    {
        StopSFXinNativeSource();
        music.Clip = null;
    }

    public void UnsubscribeEvent()
    {
        MinigameRhythmLogicManager.BroadcastGameStart -= InitialPlayAudio;
        MinigameRhythmLogicManager.BroadcastPauseGame -= Pause;
        MinigameRhythmLogicManager.BroadcastResumeGame -= Resume;
        MinigameRhythmLogicManager.RequestUnsubscribeEvents -= UnsubscribeEvent;
    }
}
