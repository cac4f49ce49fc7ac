namespace Zorv.Engine;

/// <summary>
/// Numbered tracks of clips on one skeleton. Higher tracks are applied over lower ones; on each, a new clip fades in over the old.
/// </summary>
public sealed class SkeletonTracks(SkeletonData data)
{
    private static readonly SkeletonClip Empty = new() { Name = "<empty>" };

    private readonly List<TrackEntry?> tracks = [];
    private readonly List<(Action<TrackEntry> Call, TrackEntry Entry)> calls = [];
    private readonly List<(TrackEntry Entry, SkeletonEvent Event)> events = [];
    private readonly List<TrackEntry> over = [];
    private readonly Stack<TrackEntry> spare = [];
    private bool isCalling;

    public SkeletonData Data => data;

    /// <summary>One more than the highest track that was ever used.</summary>
    public int Count => tracks.Count;

    public float DefaultMix { get; set; } = data.DefaultMix;

    public event Action<TrackEntry, SkeletonEvent>? Event;

    public TrackEntry? this[int track] => track >= 0 && track < tracks.Count ? tracks[track] : null;

    /// <summary>Replaces what the track plays and drops what it has queued.</summary>
    public TrackEntry Set(int track, SkeletonClip clip, bool loop, float? mix = null) => Set(Make(track, clip, loop, mix));

    private TrackEntry Set(TrackEntry entry)
    {
        DropQueue(this[entry.Track]);
        Begin(entry);
        Call();
        return entry;
    }

    /// <summary>
    /// Plays a clip once, and so many times again. What comes for as long as a character lives, such as a blink, needs no new
    /// entries: they are used again when they are over.
    /// </summary>
    public void Repeat(int track, SkeletonClip clip, int again, float? mix = null)
    {
        Set(MakeAgain(track, clip, mix));
        for (var i = 0; i < again; i++)
            Queue(MakeAgain(track, clip, DefaultMix), clip.Duration);
    }

    /// <summary>Null for an unknown clip.</summary>
    public TrackEntry? Set(int track, string clip, bool loop, float? mix = null) =>
        data.FindClip(clip) is SkeletonClip found ? Set(track, found, loop, mix) : null;

    /// <summary>
    /// Starts `delay` seconds after the entry before it did. With 0 or less, its fading ends when that entry ends, that much earlier.
    /// </summary>
    public TrackEntry Queue(int track, SkeletonClip clip, bool loop, float delay = 0, float? mix = null) =>
        Queue(Make(track, clip, loop, mix), delay);

    private TrackEntry Queue(TrackEntry entry, float delay)
    {
        var last = this[entry.Track];
        if (last == null)
        {
            Begin(entry);
            Call();
            return entry;
        }
        while (last.Next != null)
            last = last.Next;
        last.Next = entry;
        if (delay <= 0)
        {
            var length = last.Clip.Duration;
            var end = last.Loop && length > 0 ? length * (1 + (int)(last.TrackTime / length)) : Math.Max(length, last.TrackTime);
            delay = Math.Max(0, end - entry.MixDuration + delay);
        }
        entry.Delay = delay;
        return entry;
    }

    public TrackEntry? Queue(int track, string clip, bool loop, float delay = 0, float? mix = null) =>
        data.FindClip(clip) is SkeletonClip found ? Queue(track, found, loop, delay, mix) : null;

    /// <summary>Fades the track out.</summary>
    public TrackEntry SetEmpty(int track, float mix) => Set(track, Empty, false, mix);

    public TrackEntry QueueEmpty(int track, float mix, float delay = 0) => Queue(track, Empty, false, delay, mix);

    public void SetAllEmpty(float mix)
    {
        for (var i = 0; i < tracks.Count; i++)
            if (tracks[i] != null)
                SetEmpty(i, mix);
    }

    /// <summary>Ends the track at once, without fading.</summary>
    public void Clear(int track)
    {
        if (this[track] is not TrackEntry entry)
            return;
        tracks[track] = null;
        DropQueue(entry);
        // With those that were still fading out below it.
        for (var gone = entry; gone != null; gone = gone.From)
            End(gone);
        Call();
    }

    public void Clear()
    {
        for (var i = 0; i < tracks.Count; i++)
            Clear(i);
    }

    public void Update(float delta)
    {
        for (var i = 0; i < tracks.Count; i++)
        {
            if (tracks[i] is not TrackEntry entry)
                continue;
            entry.Advance(delta);
            for (var old = entry.From; old != null; old = old.From)
            {
                // One that fades out still comes to its end, but its events are over.
                old.Advance(delta);
                Notice(old, hasEvents: false);
            }
            Notice(entry);
            if (entry.Next is TrackEntry next && entry.TrackTime >= next.Delay)
            {
                // The rest of the frame belongs to the next entry.
                var rest = entry.TrackTime - next.Delay;
                entry.Next = null;
                Begin(next);
                next.Advance(rest);
                Notice(next);
                entry = next;
            }
            if (entry.MixTime >= entry.MixDuration)
                EndFading(entry);
            if (entry.IsEmpty && entry.MixTime >= entry.MixDuration && entry.Next == null)
            {
                tracks[i] = null;
                End(entry);
            }
        }
        Call();
    }

    private void EndFading(TrackEntry entry)
    {
        for (var old = entry.From; old != null; old = old.From)
            End(old);
        entry.From = null;
    }

    /// <summary>Lets go of all that still fades out: the player is hidden.</summary>
    public void EndFading()
    {
        foreach (var entry in tracks)
            if (entry != null)
                EndFading(entry);
        Call();
    }

    /// <summary>Poses the skeleton; bones still need `UpdateWorld`.</summary>
    public void Apply(Skeleton skeleton)
    {
        skeleton.SetToSetupPose();
        foreach (var entry in tracks)
            if (entry != null)
                Apply(skeleton, entry, entry.Alpha);
    }

    private static void Apply(Skeleton skeleton, TrackEntry entry, float alpha)
    {
        var mix = entry.From == null || entry.MixDuration <= 0 ? 1 : Math.Min(1, entry.MixTime / entry.MixDuration);
        // What both clips move stays fully in place below the new one; the rest of the old one fades out.
        if (entry.From != null)
            Apply(skeleton, entry.From, entry.From.Alpha, 1 - mix, entry.Clip);
        // A picture can't fade in: what the new clip shows is seen at once.
        Apply(skeleton, entry.Clip, entry.ClipTime, alpha * mix, true, 0, null);
    }

    private static void Apply(Skeleton skeleton, TrackEntry entry, float alpha, float fading, SkeletonClip cover)
    {
        if (entry.From != null)
            Apply(skeleton, entry.From, entry.From.Alpha, 1 - Math.Min(1, entry.MixTime / Math.Max(entry.MixDuration, 1e-6f)), entry.Clip);
        Apply(skeleton, entry.Clip, entry.ClipTime, alpha * Math.Min(1, entry.MixedIn), fading > 0.5f, fading, cover);
    }

    private static void Apply(Skeleton skeleton, SkeletonClip clip, float time, float alpha, bool showsAttachments, float fading,
        SkeletonClip? cover)
    {
        foreach (var track in clip.Bones)
        {
            ref var bone = ref skeleton.Bones[track.Bone];
            var setup = skeleton.Data.Bones[track.Bone];
            var above = cover == null ? null : Find(cover, track.Bone);
            if (track.X != null)
                bone.Position.X = Mix(bone.Position.X, setup.Position.X + track.X.At(time), Share(above?.X));
            if (track.Y != null)
                bone.Position.Y = Mix(bone.Position.Y, setup.Position.Y + track.Y.At(time), Share(above?.Y));
            if (track.Rotation != null)
                bone.Rotation = Mix(bone.Rotation, setup.Rotation + track.Rotation.At(time), Share(above?.Rotation));
            if (track.ScaleX != null)
                bone.Scale.X = Mix(bone.Scale.X, setup.Scale.X * track.ScaleX.At(time), Share(above?.ScaleX));
            if (track.ScaleY != null)
                bone.Scale.Y = Mix(bone.Scale.Y, setup.Scale.Y * track.ScaleY.At(time), Share(above?.ScaleY));
        }
        foreach (var track in clip.Slots)
        {
            ref var slot = ref skeleton.Slots[track.Slot];
            if (track.Alpha != null)
                slot.Color = slot.Color.WithAlpha(Mix(slot.Color.A, skeleton.Data.Slots[track.Slot].Color.A * track.Alpha.At(time),
                    cover == null ? alpha : alpha * fading));
            if (!showsAttachments || track.Attachments is not { Count: > 0 } keys || time < keys[0].Time)
                continue;
            var last = 0;
            while (last + 1 < keys.Count && keys[last + 1].Time <= time)
                last++;
            slot.Attachment = skeleton.Find(track.Slot, keys[last].Name);
        }

        float Share(Curve? above) => cover == null || above != null ? alpha : alpha * fading;

        static float Mix(float from, float to, float share) => from + (to - from) * share;
    }

    private static BoneTrack? Find(SkeletonClip clip, int bone)
    {
        foreach (var track in clip.Bones)
            if (track.Bone == bone)
                return track;
        return null;
    }

    private TrackEntry Make(int track, SkeletonClip clip, bool loop, float? mix)
    {
        Reserve(track);
        return new TrackEntry(track, clip, loop, mix ?? DefaultMix, clip == Empty);
    }

    private void Reserve(int track)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(track);
        while (tracks.Count <= track)
            tracks.Add(null);
    }

    private TrackEntry MakeAgain(int track, SkeletonClip clip, float? mix)
    {
        if (!spare.TryPop(out var entry))
            return Make(track, clip, false, mix).ForAgain();
        Reserve(track);
        entry.Reset(track, clip, mix ?? DefaultMix);
        return entry;
    }

    private void Begin(TrackEntry entry)
    {
        var old = tracks[entry.Track];
        tracks[entry.Track] = entry;
        if (old != null)
        {
            old.MixedIn = old.From == null || old.MixDuration <= 0 ? 1 : old.MixTime / old.MixDuration;
            if (entry.MixDuration > 0)
                entry.From = old;
            calls.Add((static e => e.TellInterrupted(), old));
            if (entry.MixDuration <= 0)
                for (var gone = old; gone != null; gone = gone.From)
                    End(gone);
        }
        calls.Add((static e => e.TellStarted(), entry));
    }

    private void DropQueue(TrackEntry? entry)
    {
        if (entry == null)
            return;
        for (var next = entry.Next; next != null; next = next.Next)
            Dispose(next);
        entry.Next = null;
    }

    private void End(TrackEntry entry)
    {
        calls.Add((static e => e.TellEnded(), entry));
        Dispose(entry);
    }

    private void Dispose(TrackEntry entry)
    {
        calls.Add((static e => e.TellDisposed(), entry));
        if (entry.IsUsedAgain)
            over.Add(entry);
    }

    private void Notice(TrackEntry entry, bool hasEvents = true)
    {
        var (from, to) = (entry.SeenTime, entry.TrackTime);
        entry.SeenTime = to;
        var length = entry.Clip.Duration;
        if (to <= from && !(from < 0))
            return;
        if (length > 0 ? entry.Loop ? Math.Floor(to / length) > Math.Floor(Math.Max(0, from) / length) : from < length && to >= length
            : from < 0)
            calls.Add((static e => e.TellCompleted(), entry));
        if (!hasEvents)
            return;
        foreach (var item in entry.Clip.Events)
            if (entry.Loop && length > 0 ? Math.Floor((to - item.Time) / length) > Math.Floor((from - item.Time) / length)
                : from < item.Time && item.Time <= to)
                events.Add((entry, item));
    }

    /// <summary>Callbacks come last, because they may change the tracks.</summary>
    private void Call()
    {
        if (isCalling)
            return;
        isCalling = true;
        for (var i = 0; i < events.Count; i++)
        {
            try
            {
                Event?.Invoke(events[i].Entry, events[i].Event);
            }
            catch (Exception error)
            {
                Log.Error($"A listener of the skeleton event '{events[i].Event.Name}'", error);
            }
        }
        events.Clear();
        for (var i = 0; i < calls.Count; i++)
        {
            try
            {
                calls[i].Call(calls[i].Entry);
            }
            catch (Exception error)
            {
                Log.Error($"A callback of the skeleton clip '{calls[i].Entry.Clip.Name}'", error);
            }
        }
        calls.Clear();
        foreach (var entry in over)
            spare.Push(entry);
        over.Clear();
        isCalling = false;
    }
}

/// <summary>A clip on a track: playing, fading out below its follower, or waiting for its turn.</summary>
public sealed class TrackEntry
{
    private const float NotSeen = -1e-6f;

    internal TrackEntry? From, Next;
    internal float MixTime, MixedIn = 1, SeenTime = NotSeen;

    internal TrackEntry(int track, SkeletonClip clip, bool loop, float mix, bool isEmpty)
    {
        Track = track;
        Clip = clip;
        Loop = loop;
        MixDuration = mix;
        IsEmpty = isEmpty;
    }

    public int Track { get; private set; }
    public SkeletonClip Clip { get; private set; }
    public bool Loop { get; set; }

    /// <summary>Belongs to the tracks alone.</summary>
    internal bool IsUsedAgain { get; private set; }

    /// <summary>True for the pause between clips that fading out leaves.</summary>
    public bool IsEmpty { get; }

    public float MixDuration { get; set; }

    /// <summary>While it is queued: seconds from the start of the entry before it.</summary>
    public float Delay { get; set; }

    public float Alpha { get; set; } = 1;
    public float Speed { get; set; } = 1;

    /// <summary>Seconds since it started.</summary>
    public float TrackTime { get; set; }

    /// <summary>Seconds within the clip.</summary>
    public float ClipTime => Clips.Wrap(TrackTime, Clip.Duration, Loop ? WrapMode.Loop : WrapMode.Once);

    public bool IsComplete => TrackTime >= Clip.Duration;

    public event Action<TrackEntry>? Started;

    /// <summary>Another entry has taken its place.</summary>
    public event Action<TrackEntry>? Interrupted;

    /// <summary>The clip, or one of its rounds, has played through.</summary>
    public event Action<TrackEntry>? Completed;

    /// <summary>The entry will never be applied again.</summary>
    public event Action<TrackEntry>? Ended;

    /// <summary>Last of all, also for an entry that never started.</summary>
    public event Action<TrackEntry>? Disposed;

    internal TrackEntry ForAgain()
    {
        IsUsedAgain = true;
        return this;
    }

    /// <summary>As new, without listeners.</summary>
    internal void Reset(int track, SkeletonClip clip, float mix)
    {
        Track = track;
        Clip = clip;
        Loop = false;
        MixDuration = mix;
        Delay = 0;
        Alpha = 1;
        Speed = 1;
        TrackTime = 0;
        From = null;
        Next = null;
        MixTime = 0;
        MixedIn = 1;
        SeenTime = NotSeen;
        Started = null;
        Interrupted = null;
        Completed = null;
        Ended = null;
        Disposed = null;
    }

    internal void Advance(float delta)
    {
        TrackTime += delta * Speed;
        MixTime += delta;
    }

    internal void TellStarted() => Started?.Invoke(this);
    internal void TellInterrupted() => Interrupted?.Invoke(this);
    internal void TellCompleted() => Completed?.Invoke(this);
    internal void TellEnded() => Ended?.Invoke(this);
    internal void TellDisposed() => Disposed?.Invoke(this);
}
