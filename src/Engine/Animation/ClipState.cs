/*
 * Keeps the clock and blend weight of one clip for its player. In each frame the player calls
 * Advance on enabled states, poses the objects from ClipTime and Weight, then calls Settle, which
 * ends finished clips and calls the events passed since seenTime.
 */
namespace Zorv.Engine;

/// <summary>How one clip runs on one player.</summary>
public sealed class ClipState
{
    private readonly ClipPlayer player;
    private double time, seenTime;
    private float fadeTo = 1, fadeSpeed;
    private int layer;

    internal ClipBinder.BoundTrack[]? Tracks;

    internal ClipState(ClipPlayer player, AnimationClip clip)
    {
        this.player = player;
        Clip = clip;
        Wrap = clip.Wrap;
    }

    public AnimationClip Clip { get; }

    public string Name => Clip.Name;

    public float Length => Clip.Length;

    public bool Enabled
    {
        get;
        set
        {
            field = value;
            if (value)
                player.Wake();
        }
    }

    public float Speed { get; set; } = 1;

    public float Weight { get; set; } = 1;

    public WrapMode Wrap { get; set; }

    /// <summary>Higher layers cover lower ones.</summary>
    public int Layer
    {
        get => layer;
        set
        {
            layer = value;
            player.Reorder();
        }
    }

    /// <summary>Seconds played; loops count on.</summary>
    public float Time
    {
        get => (float)time;
        // Both clocks move, so a jump calls no events for the stretch it skips.
        set => time = seenTime = value;
    }

    public float NormalizedTime
    {
        get => Length > 0 ? (float)(time / Length) : 0;
        set => Time = value * Length;
    }

    internal float ClipTime => Clips.Wrap((float)time, Length, Wrap);

    internal void Rewind()
    {
        // Played backwards from 0, a Once clip would count as over in its first Settle.
        Time = Speed < 0 ? Length : 0;
        fadeTo = 1;
        fadeSpeed = 0;
    }

    internal void Stop()
    {
        Enabled = false;
        Rewind();
    }

    internal void Fade(float weight, float seconds)
    {
        fadeTo = weight;
        // The rate of a full change from 0 to 1: 0.5 seconds give 2 a second, so fading from 0.5
        // to 0 takes 0.25.
        fadeSpeed = seconds > 0 ? 1 / seconds : 0;
        if (seconds <= 0)
            Weight = weight;
    }

    internal void Advance(float delta)
    {
        time += delta * Speed;
        if (fadeSpeed <= 0)
            return;
        Weight = Weight < fadeTo ? Math.Min(fadeTo, Weight + fadeSpeed * delta) : Math.Max(fadeTo, Weight - fadeSpeed * delta);
        if (Weight == fadeTo)
            fadeSpeed = 0;
    }

    internal void Settle(ClipBinder binder)
    {
        if (!Enabled)
            return;
        // Copied first, because Stop sets both clocks back.
        var (from, to) = (seenTime, time);
        seenTime = time;
        var isOver = Wrap == WrapMode.Once && (Speed >= 0 ? time >= Length : time <= 0) || Weight <= 0 && fadeTo <= 0;
        if (isOver)
            Stop();
        // After Stop, so that an event can start this clip again without being undone.
        binder.CallEvents(Clip, from, to, Wrap);
    }
}
