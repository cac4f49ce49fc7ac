namespace Zorv.Engine;

/// <summary>Plays clips on its object and everything below it, by name.</summary>
public sealed class ClipPlayer : Behaviour
{
    private readonly List<ClipState> states = [];
    private ClipBinder? binder;

    /// <summary>In the order in which they were listed.</summary>
    [Authored] private List<AnimationClip> clips = [];

    /// <summary>The first member that a clip moves takes the longest to compile. A start has it done beside its window's opening.</summary>
    public static void Prepare() => MemberCode.Of(typeof(Panel), nameof(Panel.Alpha));

    public IReadOnlyList<AnimationClip> Clips => clips;

    /// <summary>Played by `Play()` without a name; the first clip when none is set.</summary>
    public AnimationClip? Clip { get; set; }

    public bool PlayOnCreate { get; set; }

    /// <summary>Follows real time instead of game time.</summary>
    public bool IsUnscaled { get; set; }

    public bool IsPlaying()
    {
        foreach (var state in States())
            if (state.Enabled)
                return true;
        return false;
    }

    public bool IsPlaying(string clip) => Find(clip) is { Enabled: true };

    public bool Has(string clip) => Find(clip) != null;

    /// <summary>The running state of a clip; null for a name that isn't listed.</summary>
    public ClipState? this[string clip] => Find(clip);

    public void Add(AnimationClip clip)
    {
        if (clips.Find(other => other.Name == clip.Name) is AnimationClip old)
        {
            clips.Remove(old);
            states.RemoveAll(state => state.Clip == old);
        }
        clips.Add(clip);
    }

    public bool Play()
    {
        var clip = Clip ?? (clips.Count > 0 ? clips[0] : null);
        return clip != null && Play(clip.Name);
    }

    /// <summary>Starts a clip and stops the others of its layer. A missing one is logged and answers false.</summary>
    public bool Play(string clip) => CrossFade(clip, 0);

    /// <summary>Lets a clip take over from the others of its layer within so many seconds.</summary>
    public bool CrossFade(string clip, float seconds)
    {
        if (Find(clip) is not ClipState state)
        {
            Log.Warning($"'{Name}' has no clip '{clip}'.");
            return false;
        }
        foreach (var other in states)
        {
            if (other == state || other.Layer != state.Layer || !other.Enabled)
                continue;
            if (seconds <= 0)
                other.Stop();
            else
                other.Fade(0, seconds);
        }
        if (!state.Enabled)
        {
            state.Rewind();
            state.Weight = seconds > 0 ? 0 : 1;
        }
        state.Enabled = true;
        state.Fade(1, seconds);
        return true;
    }

    public void Stop()
    {
        foreach (var state in states)
            state.Stop();
    }

    public void Stop(string clip) => Find(clip)?.Stop();

    /// <summary>Poses the objects as the enabled clips ask for now, without moving time on.</summary>
    public void Sample()
    {
        var target = binder ??= new ClipBinder(SceneObject);
        target.Begin();
        foreach (var state in States())
            if (state.Enabled && state.Weight > 0)
                target.Apply(state.Tracks ??= target.Bind(state.Clip), state.ClipTime, state.Weight, state.Layer);
    }

    protected internal override void OnCreate()
    {
        if (PlayOnCreate)
            Play();
    }

    protected internal override void Animate()
    {
        var delta = IsUnscaled ? Time.UnscaledDelta : Time.Delta;
        var isRunning = false;
        for (var i = 0; i < states.Count; i++)
        {
            if (!states[i].Enabled)
                continue;
            isRunning = true;
            states[i].Advance(delta);
        }
        if (!isRunning)
        {
            Sleep();
            return;
        }
        Sample();
        // Called last, because an event may play or stop clips.
        for (var i = 0; i < states.Count; i++)
            states[i].Settle(binder!);
    }

    private List<ClipState> States()
    {
        if (states.Count < clips.Count)
            foreach (var clip in clips)
                if (states.Find(state => state.Clip == clip) == null)
                    states.Add(new ClipState(this, clip));
        return states;
    }

    private ClipState? Find(string clip)
    {
        foreach (var state in States())
            if (state.Name == clip)
                return state;
        return null;
    }

    internal void Wake() => Sleep(false);

    internal void Reorder() => states.Sort(static (a, b) => a.Layer.CompareTo(b.Layer));
}
