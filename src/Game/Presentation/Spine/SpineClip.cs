namespace Zorv.Presentation;

/// <summary>
/// How characters play one clip of their skeleton: on which track, how it fades, what goes with it and what follows. All
/// characters share it, so what one of them is doing with it stands in her own `SpineClipState`.
/// </summary>
public sealed class SpineClip : DataAsset
{
    public enum BehaviorType
    {
        /// <summary>In place of the track's idle.</summary>
        BaseTrack = 0,

        /// <summary>Over the base tracks, on a track of its own.</summary>
        Masked = 1,

        /// <summary>As `Masked`, again and again after random waits.</summary>
        MaskedRandomTiming = 2,
    }

    public enum FinishType
    {
        DoNothing = 0,
        PlayIdle = 1,

        /// <summary>Fades the track out.</summary>
        FinishMask = 2,
        PlayNext = 3,
    }

    public enum PreDelayType
    {
        Immediate = 0,
        Random = 1,

        /// <summary>A random wait after `IntroDelayDuration`.</summary>
        DelayedRandom = 2,
    }

    public BehaviorType PlayMode { get; set; }

    /// <summary>For a clip that doesn't loop.</summary>
    public FinishType FinishMode { get; set; }

    /// <summary>Of the skeleton's clip. In lower case it is also the name by which this one is played.</summary>
    public string ClipName { get; set; } = "";

    /// <summary>A portrait leaves it alone while it plays.</summary>
    public bool IsTrackMainIdle { get; set; }

    /// <summary>The skeleton's own fading time instead of `IntroMix`.</summary>
    public bool UseDefaultIntroMix { get; set; } = true;

    public float IntroMix { get; set; }

    public bool Loop { get; set; }

    public int Track { get; set; }

    public bool UseDefaultOutroMix { get; set; } = true;

    public float OutroMix { get; set; }

    /// <summary>Seconds after the clip's end at which it begins to fade; before the end when negative.</summary>
    public float OutroStartOffset { get; set; }

    public PreDelayType RandomTimingIntroDelayMode { get; set; }

    public float IntroDelayDuration { get; set; } = 3;

    public float RandomDelayMin { get; set; } = 3;

    public float RandomDelayMax { get; set; } = 4;

    /// <summary>How often it is repeated at once: two blinks look more alive than one.</summary>
    public int AddRandomLoopMin { get; set; }

    public int AddRandomLoopMax { get; set; }

    public SpineClip? NextClipObject { get; set; }

    /// <summary>Begin together with this one. The first one of an expression is its blink.</summary>
    public SpineClip[] SyncPlayClipObjects { get; set; } = [];

    /// <summary>In order of their time.</summary>
    public SoundKey[] SoundKeys { get; set; } = [];

    /// <summary>`Event` is an `AnimationAudioEvent` or an `AmbientAudioEvent`.</summary>
    public sealed class SoundKey
    {
        public float Time { get; set; }
        public DataAsset? Event { get; set; }
    }
}

/// <summary>All clips of one character.</summary>
public sealed class SpineClipPool : DataAsset
{
    /// <summary>Always at work, each on a track of its own.</summary>
    public SpineClip[] IdleClipPool { get; set; } = [];

    public SpineClip[] Clips { get; set; } = [];

    /// <summary>Plays once, when she first appears.</summary>
    public SpineClip? StartClip { get; set; }
}

/// <summary>A clip on one character's own skeleton, and when she plays it next.</summary>
public sealed class SpineClipState(SpineClip settings, SkeletonClip clip, float defaultMix)
{
    public SpineClip Settings => settings;

    public SkeletonClip Clip => clip;

    public float ClipDuration => clip.Duration;

    public float IntroMix => settings.UseDefaultIntroMix ? defaultMix : settings.IntroMix;

    public float OutroMix => settings.UseDefaultOutroMix ? defaultMix : settings.OutroMix;

    /// <summary>When what follows is to begin; 0 lets its fading end together with the clip.</summary>
    public float FollowDelay(float duration) => settings.UseDefaultOutroMix ? 0 : duration + settings.OutroStartOffset;

    private float waitStart, wait;

    public bool IsWaitOver => Time.Now - waitStart >= wait;

    /// <summary>The first wait of a clip with random timing. False when there is none.</summary>
    public bool BeginFirstWait()
    {
        wait = 0;
        if (settings.RandomTimingIntroDelayMode != SpineClip.PreDelayType.Immediate)
            BeginWait(settings.RandomTimingIntroDelayMode == SpineClip.PreDelayType.DelayedRandom ? settings.IntroDelayDuration : 0);
        return wait > 0;
    }

    public void BeginWait(float fixedSeconds)
    {
        waitStart = Time.Now;
        wait = fixedSeconds + float.Lerp(settings.RandomDelayMin, settings.RandomDelayMax, Random.Shared.NextSingle());
    }
}
