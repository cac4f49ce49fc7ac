namespace Zorv.Presentation;

/// <summary>Makes a sound, or lets the timeline's object say a line.</summary>
public sealed class TimeLineAudioController : TimelineClip
{
    public enum AudioType
    {
        SFX = 0,
        Voice = 1,
    }

    /// <summary>Heard from everywhere, instead of from the timeline's object.</summary>
    public bool PlaySoundManager { get; set; }

    public AudioType Audio { get; set; }

    public AudioSourceData? AudioData { get; set; }

    protected override TimelineBehaviour? Create(TimelineDirector director, TimelineTrack track) =>
        new StartAction(() => Play(director.SceneObject));

    private void Play(SceneObject owner)
    {
        if (AudioData?.ValidateAudioClips() != true)
            return;
        if (PlaySoundManager)
            SoundManager.Instance.PlayByAudioData(AudioData, 1, null);
        else if (Audio == AudioType.Voice)
            owner.GetOrAddComponent<VoicePlayer>()
                .PlayVoice(new VoicePlayInfo
                {
                    SoundClip = AudioData.AudioClips[Random.Shared.Next(AudioData.AudioClips.Count)],
                    Volume = AudioData.Volume
                });
        else
            owner.GetOrAddComponent<AudioPlayer>().PlayByAudioData(AudioData);
    }
}

/// <summary>Changes how everything sounds, until another such clip or the end of the timeline.</summary>
public sealed class TimeLineAudioMixerSnapshotsController : TimelineClip
{
    private const float WayBack = 0.5f;

    public string TargetSnapshot { get; set; } = "";

    /// <summary>0 takes the usual time.</summary>
    public float TimeToReach { get; set; }

    /// <summary>Back to what the game sounds like.</summary>
    public bool DefaultSnapShot { get; set; }

    protected override TimelineBehaviour? Create(TimelineDirector director, TimelineTrack track) => new StartAction(Change, Return);

    private void Change()
    {
        if (DefaultSnapShot)
            Return();
        else if (TargetSnapshot != "")
            SoundManager.Instance.Mixer?.TransitionTo(TargetSnapshot,
                TimeToReach == 0 ? SoundManager.Instance.SnapshotTransitionTime : TimeToReach);
    }

    private static void Return()
    {
        if (SoundManager.IsAlive)
            SoundManager.Instance.TransitionToCurrentSnapShot(WayBack);
    }
}

public sealed class TimeLineBGMController : TimelineClip
{
    public long BGMId { get; set; }

    protected override TimelineBehaviour? Create(TimelineDirector director, TimelineTrack track) =>
        new StartAction(() => BGMPlayer.Instance.Play(BGMId));
}

/// <summary>The sound of a skill's cut-in, which is as fast as the cut-in. It isn't begun a second time while it is heard.</summary>
public sealed class TimeLineEXSkillCutinSFXController : TimelineClip
{
    private const float Share = 0.0001f;

    private Routine? playRoutine;

    /// <summary>Its pitch follows the cut-in alone, and not how much faster than usual the player has set the battle.</summary>
    public bool AfterCBT { get; set; }

    public AudioSourceData? AudioData { get; set; }

    protected override TimelineBehaviour? Create(TimelineDirector director, TimelineTrack track) => new StartAction(() => Play(director));

    private void Play(TimelineDirector director)
    {
        if (playRoutine is { IsDone: false } || AudioData?.ValidateAudioClips() != true)
            return;
        var pitch = TimeLinePlayer.Instance.GetTimeScale(director);
        // A scene that follows the game's time has none of its own; a sound without pitch would never end.
        if (pitch == 0)
            pitch = Time.Scale == 0 ? 1 : Time.Scale;
        if (!AfterCBT)
            pitch /= ConstData.CombatData.NormalTimeScale * Share;
        playRoutine = SoundManager.Instance.PlayByAudioData(AudioData, pitch, null, priority: 0);
    }
}
