namespace Zorv.Engine;

public enum DirectorClock
{
    Game,
    Real,

    /// <summary>Only its owner moves it, by setting `Time`.</summary>
    Manual,
}

public enum DirectorState
{
    Stopped,
    Playing,
    Paused,
}

/// <summary>Plays a timeline. Its time may be set forwards and backwards at any moment.</summary>
public sealed class TimelineDirector : Behaviour
{
    [Authored] private List<TrackBinding> bindings = [];
    [Authored] private List<Timeline> timelines = [];
    private readonly HashSet<TimelineTrack> muted = [];
    private readonly List<TimelineBehaviour> graph = [];
    private Timeline? timeline;
    private bool isBuilt, isStarted;

    [Authored]
    public Timeline? Timeline
    {
        get => timeline;
        set
        {
            if (ReferenceEquals(timeline, value))
                return;
            Stop();
            timeline = value;
            Duration = value?.Duration ?? 0;
        }
    }

    /// <summary>All that its template has for it, the usual one first; any of them may become `Timeline`.</summary>
    public IReadOnlyList<Timeline> Timelines => timelines;

    public bool PlayOnCreate { get; set; }

    public DirectorClock Clock { get; set; }

    /// <summary>Once ends and stops; Hold stays at the last moment.</summary>
    public WrapMode Wrap { get; set; }

    public float Duration { get; private set; }

    /// <summary>Seconds. Shown at the next frame, or by `Evaluate`.</summary>
    public float Time { get; set; }

    public DirectorState State
    {
        get;
        private set
        {
            field = value;
            if (value == DirectorState.Playing)
                Sleep(false);
        }
    }

    public event Action<TimelineDirector>? Played;
    public event Action<TimelineDirector>? Paused;
    public event Action<TimelineDirector>? Stopped;

    internal void Add(Timeline other)
    {
        timelines.Add(other);
        Timeline ??= other;
    }

    /// <summary>Here alone: others may play the same timeline. Shown when the graph is built the next time.</summary>
    public void Mute(TimelineTrack track, bool isMuted)
    {
        if (isMuted)
            muted.Add(track);
        else
            muted.Remove(track);
    }

    public void Bind(TimelineTrack track, EngineObject? target)
    {
        bindings.RemoveAll(binding => binding.Track == track);
        if (target != null)
            bindings.Add(new TrackBinding { Track = track, Target = target });
    }

    public EngineObject? BindingOf(TimelineTrack track) => bindings.Find(binding => binding.Track == track)?.Target;

    /// <summary>The object of what is bound to a track; without a binding of its own, that of the track around it.</summary>
    public SceneObject? BoundObject(TimelineTrack track) => BindingOf(track) switch
    {
        SceneObject node => node,
        Component component => component.SceneObject,
        _ => timeline?.AllTracks().FirstOrDefault(outer => outer.Nested.Contains(track)) is TimelineTrack outer ? BoundObject(outer) : null,
    };

    public void Play()
    {
        if (timeline == null || State == DirectorState.Playing)
            return;
        if (State == DirectorState.Stopped && Time >= Duration)
            Time = 0;
        State = DirectorState.Playing;
        Tell(Played);
        // A listener may have stopped it.
        if (State == DirectorState.Playing)
            Evaluate();
    }

    public void Pause()
    {
        if (State != DirectorState.Playing)
            return;
        State = DirectorState.Paused;
        Tell(Paused);
    }

    public void Resume()
    {
        if (State == DirectorState.Paused)
            State = DirectorState.Playing;
    }

    public void Stop() => Stop(keepsPicture: false);

    /// <summary>With `keepsPicture`, what the last moment shows stays: no clip takes back what it has done.</summary>
    public void Stop(bool keepsPicture)
    {
        var wasRunning = State != DirectorState.Stopped;
        State = DirectorState.Stopped;
        Release(keepsPicture);
        Time = 0;
        if (wasRunning)
            Tell(Stopped);
    }

    /// <summary>Makes the clips' behaviours anew, for bindings or mutes that have changed.</summary>
    public void RebuildGraph()
    {
        Release();
        isBuilt = true;
        if (timeline == null)
            return;
        foreach (var track in timeline.Tracks)
            Build(track);
    }

    /// <summary>Shows the moment that `Time` tells.</summary>
    public void Evaluate()
    {
        if (!isBuilt)
            RebuildGraph();
        if (!isStarted)
        {
            isStarted = true;
            Tell(static (behaviour, director) => behaviour.OnGraphStart(director));
        }
        // Those that end go first, so that a switch may pass from one clip to the next.
        for (var i = 0; i < graph.Count; i++)
            if (graph[i].IsPlaying && !IsInside(graph[i].Clip))
                End(graph[i]);
        for (var i = 0; i < graph.Count; i++)
        {
            var behaviour = graph[i];
            if (!IsInside(behaviour.Clip))
                continue;
            if (!behaviour.IsPlaying)
            {
                behaviour.IsPlaying = true;
                Guard(behaviour, static (b, director) => b.OnPlay(director));
            }
            Guard(behaviour, static (b, director) => b.OnFrame(director, director.Time - b.Clip.Start, b.Clip.WeightAt(director.Time)));
        }
    }

    protected internal override void OnCreate()
    {
        if (PlayOnCreate)
            Play();
    }

    protected internal override void Animate()
    {
        if (State != DirectorState.Playing)
        {
            Sleep();
            return;
        }
        if (Clock != DirectorClock.Manual)
            Time += Clock == DirectorClock.Game ? Engine.Time.Delta : Engine.Time.UnscaledDelta;
        if (Time < Duration || Clock == DirectorClock.Manual)
        {
            Evaluate();
            return;
        }
        if (Wrap is WrapMode.Loop or WrapMode.PingPong)
            Time = Duration > 0 ? Time % Duration : 0;
        else
            Time = Duration;
        Evaluate();
        if (Wrap == WrapMode.Once)
            Stop();
    }

    protected internal override void OnDisable() => Stop();

    /// <summary>The last moment belongs to the clips that end with the timeline.</summary>
    private bool IsInside(TimelineClip clip) => Time >= clip.Start && (Time < clip.End || Time >= Duration && clip.End >= Duration);

    private void Build(TimelineTrack track)
    {
        if (track.Muted || muted.Contains(track))
            return;
        foreach (var clip in track.Clips)
        {
            try
            {
                if (clip.Create(this, track) is not TimelineBehaviour behaviour)
                    continue;
                behaviour.Clip = clip;
                graph.Add(behaviour);
            }
            catch (Exception error)
            {
                Log.Error($"{clip.GetType().Name} of the timeline on '{Name}'", error);
            }
        }
        try
        {
            track.OnBuilt(this);
        }
        catch (Exception error)
        {
            Log.Error($"{track.GetType().Name} of the timeline on '{Name}'", error);
        }
        foreach (var nested in track.Nested)
            Build(nested);
    }

    private void End(TimelineBehaviour behaviour)
    {
        behaviour.IsPlaying = false;
        Guard(behaviour, static (b, director) => b.OnStop(director));
    }

    private void Release(bool keepsPicture = false)
    {
        isBuilt = false;
        foreach (var behaviour in graph)
            if (behaviour.IsPlaying && !keepsPicture)
                End(behaviour);
        if (isStarted)
            Tell(static (behaviour, director) => behaviour.OnGraphStop(director));
        isStarted = false;
        graph.Clear();
    }

    private void Tell(Action<TimelineBehaviour, TimelineDirector> call)
    {
        for (var i = 0; i < graph.Count; i++)
            Guard(graph[i], call);
    }

    private void Tell(Action<TimelineDirector>? listeners)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try
            {
                listener(this);
            }
            catch (Exception error)
            {
                Log.Error($"A listener of the timeline on '{Name}'", error);
            }
        }
    }

    /// <summary>A clip that fails must not keep the others, and a routine that waits for the end, from going on.</summary>
    private void Guard(TimelineBehaviour behaviour, Action<TimelineBehaviour, TimelineDirector> call)
    {
        try
        {
            call(behaviour, this);
        }
        catch (Exception error)
        {
            Log.Error($"{behaviour.GetType().Name} of the timeline on '{Name}'", error);
        }
    }
}

/// <summary>Copied with its director, so that the copy's tracks move the copy's objects.</summary>
[Authored]
internal sealed class TrackBinding
{
    public TimelineTrack Track = null!;
    public EngineObject Target = null!;
}
