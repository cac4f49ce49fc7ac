namespace Zorv.Assets;

/// <summary>A sound as content describes it: its clips, and every setting of the source that plays it.</summary>
public sealed class AudioSourceData : DataAsset
{
    public int GroupId { get; set; }
    public bool IgnoreInterruptDelay { get; set; } = true;
    public bool IgnoreInterruptPlay { get; set; } = true;

    /// <summary>By its name in the mixer; empty goes past all groups.</summary>
    public string MixerGroup { get; set; } = "";
    public AudioMixerSnapshotInfo? MixerSnapshot { get; set; }

    /// <summary>One of them is played, whichever comes.</summary>
    public List<SoundClip?> AudioClips { get; set; } = [];
    public bool Loop { get; set; }
    public int Priority { get; set; } = 128;
    public float Volume { get; set; } = 1;

    /// <summary>0 leaves the source's own.</summary>
    public float Pitch { get; set; } = 1;
    public float Delay { get; set; }
    public float StereoPan { get; set; }
    public float SpatialBlend { get; set; }
    public SoundFalloff VolumeRolloff { get; set; } = SoundFalloff.Linear;
    public Curve? RolloffCurve { get; set; }
    public float MinDistance { get; set; } = 1;
    public float MaxDistance { get; set; } = 500;

    public sealed record AudioMixerSnapshotInfo(string TargetSnapshot, float TimeToReach);

    /// <summary>Forgets clips that are gone; false when none is left.</summary>
    public bool ValidateAudioClips()
    {
        AudioClips.RemoveAll(static clip => clip == null);
        return AudioClips.Count > 0;
    }

    public void SetAudioSources(SoundSource source)
    {
        source.PlayOnEnable = false;
        if (AudioClips.Count > 0)
            source.Clip = AudioClips[Random.Shared.Next(AudioClips.Count)];
        if (SoundManager.Instance.Mixer is SoundMixer mixer)
            source.Group = MixerGroup == "" ? null : mixer.FindGroups(MixerGroup).FirstOrDefault() ?? source.Group;
        source.Loop = Loop;
        source.Priority = Priority;
        source.Volume = Volume;
        if (Pitch > 0)
            source.Pitch = Pitch;
        source.Pan = StereoPan;
        source.SpatialBlend = SpatialBlend;
        source.Falloff = VolumeRolloff;
        source.FalloffCurve = RolloffCurve;
        source.MinDistance = MinDistance;
        source.MaxDistance = MaxDistance;
    }
}

/// <summary>A sound that an event of an animation clip or of a character's clip brings along.</summary>
public sealed class AnimationAudioEvent : DataAsset
{
    public AudioSourceData? AudioData { get; set; }
}
