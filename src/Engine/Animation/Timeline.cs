namespace Zorv.Engine;

/// <summary>Tracks of clips that a director plays together.</summary>
public sealed class Timeline : Asset
{
    private float? duration;

    public List<TimelineTrack> Tracks { get; set; } = [];

    /// <summary>The end of the last clip, unless it is set.</summary>
    public float Duration
    {
        get => duration ?? AllTracks().SelectMany(static track => track.Clips).Select(static clip => clip.End).DefaultIfEmpty().Max();
        set => duration = value;
    }

    /// <summary>Each track before those nested in it.</summary>
    public IEnumerable<TimelineTrack> AllTracks() => Tracks.SelectMany(static track => track.WithNested());
}

public class TimelineTrack
{
    public string Name { get; set; } = "";

    /// <summary>Its clips and those of nested tracks don't play.</summary>
    public bool Muted { get; set; }

    public List<TimelineTrack> Nested { get; set; } = [];

    public List<TimelineClip> Clips { get; set; } = [];

    internal IEnumerable<TimelineTrack> WithNested() => Nested.SelectMany(static track => track.WithNested()).Prepend(this);

    /// <summary>When a director builds its graph, once the track's clips have their behaviours.</summary>
    protected internal virtual void OnBuilt(TimelineDirector director)
    {
    }
}

/// <summary>What a track shows from one moment to another. It only holds data: every director makes its own behaviour from it.</summary>
public abstract class TimelineClip
{
    public float Start { get; set; }
    public float Duration { get; set; }
    public float End => Start + Duration;

    /// <summary>Seconds in which the clip gains and loses its weight.</summary>
    public float EaseIn { get; set; }
    public float EaseOut { get; set; }

    /// <summary>None for a clip that does nothing here.</summary>
    protected internal abstract TimelineBehaviour? Create(TimelineDirector director, TimelineTrack track);

    internal float WeightAt(float time)
    {
        var weight = 1f;
        if (EaseIn > 0)
            weight = Math.Min(weight, (time - Start) / EaseIn);
        if (EaseOut > 0)
            weight = Math.Min(weight, (End - time) / EaseOut);
        return Math.Clamp(weight, 0, 1);
    }
}

/// <summary>A clip at work in one director.</summary>
public abstract class TimelineBehaviour
{
    internal TimelineClip Clip = null!;
    internal bool IsPlaying;

    /// <summary>The director began to play, or was told to show a moment.</summary>
    protected internal virtual void OnGraphStart(TimelineDirector director)
    {
    }

    protected internal virtual void OnPlay(TimelineDirector director)
    {
    }

    /// <summary>Each frame between start and end; `time` counts from the clip's start.</summary>
    protected internal virtual void OnFrame(TimelineDirector director, float time, float weight)
    {
    }

    protected internal virtual void OnStop(TimelineDirector director)
    {
    }

    protected internal virtual void OnGraphStop(TimelineDirector director)
    {
    }
}

/// <summary>Poses the track's bound object with an animation clip.</summary>
public sealed class AnimationTimelineClip : TimelineClip
{
    public AnimationClip? Clip { get; set; }

    /// <summary>In place of `Clip`: one of the bound object's own clip player.</summary>
    public string ClipName { get; set; } = "";

    public float ClipIn { get; set; }
    public float Speed { get; set; } = 1;

    protected internal override TimelineBehaviour? Create(TimelineDirector director, TimelineTrack track)
    {
        if (director.BoundObject(track) is not SceneObject target)
            return null;
        if ((Clip ?? target.GetComponent<ClipPlayer>()?[ClipName]?.Clip) is AnimationClip clip)
            return new Player(this, clip, target);
        Log.Warning($"The timeline of '{director.Name}' has no clip '{ClipName}' for '{target.Name}'.");
        return null;
    }

    private sealed class Player(AnimationTimelineClip part, AnimationClip clip, SceneObject target) : TimelineBehaviour
    {
        private readonly ClipBinder binder = new(target);
        private ClipBinder.BoundTrack[]? tracks;

        protected internal override void OnFrame(TimelineDirector director, float time, float weight)
        {
            if (target == null)
                return;
            tracks ??= binder.Bind(clip);
            binder.Begin();
            binder.Apply(tracks, Clips.Wrap(part.ClipIn + time * part.Speed, clip.Length, clip.Wrap), weight, 0);
        }
    }
}

/// <summary>The track's bound object is active only while the clip lasts.</summary>
public sealed class ActivationTimelineClip : TimelineClip
{
    protected internal override TimelineBehaviour? Create(TimelineDirector director, TimelineTrack track) =>
        director.BoundObject(track) is SceneObject target ? new Switch(target) : null;

    private sealed class Switch(SceneObject target) : TimelineBehaviour
    {
        protected internal override void OnGraphStart(TimelineDirector director) => Set(false);
        protected internal override void OnPlay(TimelineDirector director) => Set(true);
        protected internal override void OnStop(TimelineDirector director) => Set(false);

        private void Set(bool active)
        {
            if (target != null)
                target.SetActive(active);
        }
    }
}
