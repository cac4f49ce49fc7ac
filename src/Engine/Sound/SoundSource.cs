using System.Numerics;

namespace Zorv.Engine;

public enum SoundFalloff
{
    /// <summary>Half as loud at twice the distance.</summary>
    Logarithmic,
    Linear,

    /// <summary>By the source's own curve, from 0 at its place to 1 at `MaxDistance`.</summary>
    Curve,
}

/// <summary>Plays recordings from its object's place.</summary>
public sealed class SoundSource : Behaviour
{
    private readonly List<(Voice Voice, float Volume)> extra = [];
    private Voice? voice;
    private SoundClip? clip;
    private float time;

    /// <summary>Another clip ends the one that plays.</summary>
    [Authored]
    public SoundClip? Clip
    {
        get => clip;
        set
        {
            if (ReferenceEquals(clip, value))
                return;
            Stop();
            clip = value;
        }
    }

    /// <summary>The group it plays through, for templates: by its name in the main mixer.</summary>
    public string GroupName { get; set; } = "";

    public SoundGroup? Group { get; set; }

    /// <summary>0 to 1.</summary>
    public float Volume { get; set; } = 1;

    /// <summary>Speed and height together.</summary>
    public float Pitch { get; set; } = 1;

    public bool Loop { get; set; }

    /// <summary>Seconds between which a loop runs; an end of 0 is the clip's.</summary>
    public float LoopStart { get; set; }
    public float LoopEnd { get; set; }

    public bool Mute { get; set; }

    /// <summary>-1 is left, 1 is right.</summary>
    public float Pan { get; set; }

    /// <summary>0 is the most important, 255 the least.</summary>
    public int Priority { get; set; } = 128;

    /// <summary>0 is heard everywhere, 1 fades with the distance and comes from its side.</summary>
    public float SpatialBlend { get; set; }

    public float MinDistance { get; set; } = 1;
    public float MaxDistance { get; set; } = 500;
    public SoundFalloff Falloff { get; set; }
    public Curve? FalloffCurve { get; set; }

    public bool PlayOnEnable { get; set; }

    public bool IsPaused { get; private set; }

    public bool IsPlaying => !IsPaused && voice is Voice playing && !playing.IsDone || extra.Exists(static item => !item.Voice.IsDone);

    /// <summary>Seconds within the clip.</summary>
    public float Time
    {
        get => voice == null ? time : (float)(voice.Position / voice.Clip.Rate);
        set
        {
            time = Math.Clamp(value, 0, clip?.Length ?? 0);
            if (voice != null)
                lock (SoundOutput.Lock)
                    voice.Position = (double)time * voice.Clip.Rate;
        }
    }

    public void Play()
    {
        var from = voice == null ? time : 0;
        Stop();
        if (clip == null || !IsActive)
            return;
        voice = new Voice(clip) { Position = (double)from * clip.Rate };
        Begin(voice, 1);
    }

    /// <summary>
    /// Keeps to another clock from its first sample on, where `Play` begins with whatever block comes next. `clock` tells which second of
    /// the clip belongs to a moment of `Time.Steady`; it is asked on the mixer's thread. Silent until that reaches `from`.
    /// </summary>
    public void PlayInTime(float from, Func<double, double> clock)
    {
        Stop();
        if (clip == null || !IsActive)
            return;
        voice = new Voice(clip) { Position = (double)from * clip.Rate, Clock = clock };
        Begin(voice, 1);
    }

    /// <summary>Plays beside what plays already, and can't be stopped alone.</summary>
    public void PlayOneShot(SoundClip sound, float scale = 1)
    {
        if (!IsActive)
            return;
        var shot = new Voice(sound);
        extra.Add((shot, scale));
        Begin(shot, scale);
    }

    public void Pause()
    {
        IsPaused = voice != null;
        Refresh();
    }

    public void Resume()
    {
        IsPaused = false;
        Refresh();
    }

    public void Stop()
    {
        if (voice != null)
            SoundOutput.Remove(voice);
        voice = null;
        time = 0;
        IsPaused = false;
        foreach (var (shot, _) in extra)
            SoundOutput.Remove(shot);
        extra.Clear();
    }

    protected internal override void OnEnable()
    {
        if (PlayOnEnable)
            Play();
    }

    protected internal override void OnDisable() => Stop();

    protected internal override void LateUpdate()
    {
        if (voice == null && extra.Count == 0)
        {
            Sleep();
            return;
        }
        if (voice != null && voice.IsDone)
        {
            SoundOutput.Remove(voice);
            voice = null;
            time = 0;
        }
        for (var i = extra.Count - 1; i >= 0; i--)
        {
            if (!extra[i].Voice.IsDone)
                continue;
            SoundOutput.Remove(extra[i].Voice);
            extra.RemoveAt(i);
        }
        Refresh();
    }

    private bool IsActive => Enabled && SceneObject.ActiveInHierarchy;

    private void Begin(Voice started, float scale)
    {
        Set(started, scale, FindGains(), ReferenceEquals(started, voice));
        SoundOutput.Add(started);
        Sleep(false);
    }

    private void Refresh()
    {
        var gains = FindGains();
        lock (SoundOutput.Lock)
        {
            if (voice != null)
                Set(voice, 1, gains, isMain: true);
            foreach (var (shot, scale) in extra)
                Set(shot, scale, gains, isMain: false);
        }
    }

    private void Set(Voice target, float scale, Vector2 gains, bool isMain)
    {
        target.LeftGain = gains.X * scale;
        target.RightGain = gains.Y * scale;
        target.Speed = Math.Max(0, Pitch);
        target.Priority = Priority;
        if (!isMain)
            return;
        target.Loop = Loop;
        target.IsPaused = IsPaused;
        target.LoopStart = (long)(LoopStart * target.Clip.Rate);
        target.LoopEnd = (long)(LoopEnd * target.Clip.Rate);
    }

    /// <summary>How loud the source is on either side of the listener.</summary>
    private Vector2 FindGains()
    {
        if (Mute)
            return default;
        if (Group == null && GroupName != "")
            Group = SoundMixer.Main?.FindGroup(GroupName);
        var gain = Math.Clamp(Volume, 0, 1) * (Group?.Mixer.GainOf(Group) ?? 1);
        var side = Pan;
        if (SpatialBlend > 0 && SoundListener.Current is SoundListener listener)
        {
            var way = Transform.Position - listener.Transform.Position;
            var distance = way.Length();
            gain *= 1 + (FadeAt(distance) - 1) * SpatialBlend;
            if (distance > 1e-3f)
                side += (Vector3.Dot(way / distance, listener.Transform.Right) * Math.Min(1,
                    distance / Math.Max(MinDistance, 1e-3f)) - side) * SpatialBlend;
        }
        // In the middle both sides are full; towards one side the other falls away.
        side = Math.Clamp(side, -1, 1);
        return new Vector2(gain * Math.Min(1, 1 - side), gain * Math.Min(1, 1 + side));
    }

    private float FadeAt(float distance) => Falloff switch
    {
        SoundFalloff.Curve when FalloffCurve != null => Math.Clamp(FalloffCurve.At(distance / MaxDistance), 0, 1),
        SoundFalloff.Linear => MaxDistance <= MinDistance ? distance <= MinDistance ? 1 : 0
            : 1 - Math.Clamp((distance - MinDistance) / (MaxDistance - MinDistance), 0, 1),
        _ => MinDistance / Math.Clamp(distance, MinDistance, Math.Max(MinDistance, MaxDistance)),
    };
}

/// <summary>Where the player hears from. The one switched on last counts.</summary>
public sealed class SoundListener : Behaviour
{
    private static readonly List<SoundListener> All = [];

    private float lowPass, highPass;

    public static SoundListener? Current => All.Count > 0 ? All[^1] : null;

    /// <summary>Hertz above which everything is muffled; 0 is off.</summary>
    public float LowPass { get => lowPass; set { lowPass = value; Apply(); } }

    /// <summary>Hertz below which everything is thinned; 0 is off.</summary>
    public float HighPass { get => highPass; set { highPass = value; Apply(); } }

    protected internal override void OnEnable()
    {
        All.Add(this);
        Apply();
    }

    protected internal override void OnDisable()
    {
        All.Remove(this);
        if (Current is SoundListener other)
            other.Apply();
        else
            SoundOutput.SetFilters(0, 0);
    }

    internal static void Reset() => All.Clear();

    private void Apply()
    {
        if (ReferenceEquals(Current, this))
            SoundOutput.SetFilters(lowPass, highPass);
    }
}
