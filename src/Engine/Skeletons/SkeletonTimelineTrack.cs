/*
 * Lets a timeline drive a clip on a 2D skeleton. `Create` finds the skeleton and clip, and the
 * `Player` it returns puts an entry on the skeleton's tracks when play starts. Until the stop, the
 * timeline sets that entry's time; afterwards the entry runs at its own speed.
 */
namespace Zorv.Engine;

/// <summary>Its clips play on one track of the bound object's 2D skeleton.</summary>
public sealed class SkeletonTimelineTrack : TimelineTrack
{
    public int TrackIndex { get; set; }
}

/// <summary>
/// Plays a skeleton's clip. It follows the timeline's time, and goes on by itself where the timeline ends.
/// </summary>
public sealed class SkeletonTimelineClip : TimelineClip
{
    public string ClipName { get; set; } = "";

    public bool Loop { get; set; }

    /// <summary>`MixDuration` instead of the skeleton's own fading time.</summary>
    public bool UseCustomMix { get; set; }

    public float MixDuration { get; set; }

    protected internal override TimelineBehaviour? Create(TimelineDirector director, TimelineTrack track)
    {
        if (director.BoundObject(track)?.GetComponentInChildren<SkeletonPlayer>(includeInactive: true) is not SkeletonPlayer player)
            return null;
        // The clip is looked up once, here. Under any other kind of track it plays on skeleton
        // track 0.
        if (player.Data?.FindClip(ClipName) is SkeletonClip clip)
            return new Player(this, player, clip, (track as SkeletonTimelineTrack)?.TrackIndex ?? 0);
        Log.Warning($"The timeline of '{director.Name}' has no clip '{ClipName}' for '{player.Name}'.");
        return null;
    }

    private sealed class Player(SkeletonTimelineClip part, SkeletonPlayer player, SkeletonClip clip, int track) : TimelineBehaviour
    {
        private TrackEntry? entry;

        protected internal override void OnPlay(TimelineDirector director)
        {
            if (player == null || !player.Initialize())
                return;
            // A null mix makes `SkeletonTracks` use its `DefaultMix`.
            entry = player.Tracks!.Set(track, clip, part.Loop, part.UseCustomMix ? part.MixDuration : null);
            // At speed 0 the player's own updates leave `TrackTime` alone, while `MixTime` still
            // grows, so fading goes on.
            entry.Speed = 0;
            entry.TrackTime = director.Time - part.Start;
            // Poses the skeleton at once, without moving time on.
            player.Step(0);
        }

        protected internal override void OnFrame(TimelineDirector director, float time, float weight)
        {
            if (entry != null)
                entry.TrackTime = time;
        }

        protected internal override void OnStop(TimelineDirector director) => LetGo();

        protected internal override void OnGraphStop(TimelineDirector director) => LetGo();

        /// <summary>
        /// Both stops may call this; the second finds no entry and does nothing.
        /// </summary>
        private void LetGo()
        {
            if (entry != null)
                entry.Speed = 1;
            entry = null;
        }
    }
}
