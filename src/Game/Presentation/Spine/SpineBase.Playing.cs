/*
 * Places clips on the skeleton's tracks, together with the clips that go along with them, their
 * followers, random repeats and sounds. PlaySpineClip replaces what is on a track and
 * EnqueueSpineClip waits behind it; both ask CanPlay first and reach each other through
 * PlaySyncClips and QueueFollowers, with `chained` counting the depth. Clips with random timing
 * and entries with sounds each have a routine, held in a table for as long as it may need
 * stopping. SpineBase calls Interrupt when she is hidden, which turns these tables into actions,
 * and GoOn when she is shown again without being built anew.
 */
using System.Collections;

namespace Zorv.Presentation;

/// <summary>How clips come onto their tracks, follow each other and leave.</summary>
public partial class SpineBase
{
    /// <summary>What repeats at random moments, and how it is begun again.</summary>
    private readonly Dictionary<SpineClip, (Routine Running, Func<IEnumerator> Body)> spineClipRoutineTable = [];

    /// <summary>
    /// One routine for each track entry, so the same clip queued three times has three. The clip is
    /// kept to find its sound keys again after she was hidden.
    /// </summary>
    private readonly Dictionary<TrackEntry, (Routine Running, SpineClip Clip)> soundRoutineTable = [];

    /// <summary>Clips bring others along and name their followers; a circle of them must not hang the game.</summary>
    private const int LongestChain = 32;

    /// <summary>
    /// How deep the present calls are nested, not how many clips play. Two clips that don't loop
    /// and name each other as next are placed 32 times in all; the 33rd is refused with a warning.
    /// </summary>
    private int chained;

    /// <summary>What hiding her has stopped, to go on when she is shown again.</summary>
    private readonly List<Action> interrupted = [];

    /// <summary>Nothing while she is hidden.</summary>
    public void PlaySpineClip(SpineClip? clip)
    {
        // Quietly does nothing for a null clip, one the skeleton lacks, or a skeleton with more
        // than maxTrackEntryCount tracks.
        if (!CanPlay(clip, out var state, out var tracks))
            return;
        chained++;
        switch (state.Settings.PlayMode)
        {
            // Followers aren't queued here, because the moment at which the clip plays isn't known
            // yet; its routine queues them.
            case SpineClip.BehaviorType.MaskedRandomTiming:
                BeginRandomTiming(state);
                break;
            case SpineClip.BehaviorType.Masked:
                SetAnimation(state);
                QueueFollowers(state, state.ClipDuration);
                break;
            default:
                EnqueueSoundKeys(tracks.Set(state.Settings.Track, state.Clip, state.Settings.Loop, state.IntroMix), state.Settings);
                QueueFollowers(state, state.ClipDuration);
                break;
        }
        PlaySyncClips(state.Settings);
        chained--;
    }

    /// <summary>After what plays on its track now; `delay` counts from the start of that.</summary>
    protected void EnqueueSpineClip(SpineClip? clip, float delay)
    {
        if (!CanPlay(clip, out var state, out var tracks))
            return;
        // A random clip has no entry to queue until its moment comes, so it waits for the current
        // entry to complete, and `delay` isn't used.
        if (state.Settings.PlayMode == SpineClip.BehaviorType.MaskedRandomTiming)
        {
            EnqueueRandomTiming(state);
            return;
        }
        chained++;
        var entry = tracks.Queue(state.Settings.Track, state.Clip, state.Settings.Loop, delay, state.IntroMix);
        EnqueueSoundKeys(entry, state.Settings);
        QueueFollowers(state, state.ClipDuration);
        // What goes along must start with this clip, not with the one before it. If the track was
        // free the new entry is already the current one, and a pause needn't be waited for; then
        // they start at once.
        if (tracks[state.Settings.Track] is TrackEntry current && current != entry && !IsPause(current))
            entry.Started += _ => PlaySyncClips(state.Settings);
        else
            PlaySyncClips(state.Settings);
        chained--;
    }

    private bool CanPlay(SpineClip? clip, [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out SpineClipState? state,
        [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out SkeletonTracks? tracks)
    {
        state = null;
        tracks = null;
        if (!ActiveAndEnabled || (state = StateOf(clip)) == null)
            return false;
        tracks = Tracks;
        // Checked before `chained` is raised, so a refused call leaves the count as it was.
        if (chained < LongestChain)
            return tracks is { Count: <= maxTrackEntryCount };
        Log.Warning($"The clips that follow '{clip!.ClipName}' of '{Name}' never end.");
        return false;
    }

    private void PlaySyncClips(SpineClip clip)
    {
        foreach (var sync in clip.SyncPlayClipObjects)
            PlaySpineClip(sync);
    }

    /// <summary>
    /// Over the base tracks. On a free track an empty clip comes first, so that the clip fades in instead of appearing at once.
    /// </summary>
    protected TrackEntry SetAnimation(SpineClipState state)
    {
        // Tracks must have been found by the caller. The entry returned is that of the clip, not
        // of the empty clip before it, so the sounds follow the right one.
        var (tracks, track) = (Tracks!, state.Settings.Track);
        TrackEntry entry;
        if (state.IntroMix > 0 && dummyClip != null && tracks[track] == null)
        {
            tracks.Set(track, dummyClip, true);
            entry = tracks.Queue(track, state.Clip, state.Settings.Loop, 0, state.IntroMix);
        }
        else
        {
            entry = tracks.Set(track, state.Clip, state.Settings.Loop, state.IntroMix);
        }
        EnqueueSoundKeys(entry, state.Settings);
        return entry;
    }

    /// <summary>What comes after a clip that doesn't loop.</summary>
    private void QueueFollowers(SpineClipState state, float duration)
    {
        var clip = state.Settings;
        if (clip.Loop)
            return;
        // PlayIdle works only on a base track that has an idle, FinishMask only on the other
        // tracks; in any other pairing nothing is queued. The idle is queued directly, so the
        // clips that go along with it aren't started, and it fades in over the OutroMix of the
        // clip that ends.
        var isBase = clip.PlayMode == SpineClip.BehaviorType.BaseTrack;
        if (clip.FinishMode == SpineClip.FinishType.PlayNext)
            EnqueueSpineClip(clip.NextClipObject, state.FollowDelay(duration));
        else if (clip.FinishMode == SpineClip.FinishType.PlayIdle && isBase
            && StateOf(GetIdleClipOfBaseTrack(clip.Track)) is SpineClipState idle)
            EnqueueSoundKeys(Tracks!.Queue(clip.Track, idle.Clip, true, state.FollowDelay(state.ClipDuration), state.OutroMix),
                idle.Settings);
        else if (clip.FinishMode == SpineClip.FinishType.FinishMask && !isBase)
            Tracks!.QueueEmpty(clip.Track, state.OutroMix, state.FollowDelay(state.ClipDuration));
    }

    /// <summary>The time between clips, which nothing has to wait for.</summary>
    private bool IsPause(TrackEntry entry) => entry.Clip.Duration == 0 && entry.Clip != dummyClip;

    // Random timing.

    protected bool IsRandomTimingRunning(SpineClip clip) => spineClipRoutineTable.ContainsKey(clip);

    /// <summary>
    /// A live view of the table: copy it before starting or stopping timings while walking through
    /// it.
    /// </summary>
    protected IEnumerable<SpineClip> ClipsWithRandomTiming => spineClipRoutineTable.Keys;

    /// <summary>
    /// Ends only the timing. What already lies on the track stays there until somebody empties or
    /// replaces it.
    /// </summary>
    protected void StopRandomTiming(SpineClip clip)
    {
        if (spineClipRoutineTable.Remove(clip, out var found))
            StopRoutine(found.Running);
    }

    protected void StopAllRandomTimings()
    {
        foreach (var clip in spineClipRoutineTable.Keys.ToArray())
            StopRandomTiming(clip);
    }

    /// <summary>A body that has ended leaves the table: its track is free again.</summary>
    protected void RunRandomTiming(SpineClip clip, Func<IEnumerator> body)
    {
        StopRandomTiming(clip);
        // A body that ended before StartRoutine returned has already tried to leave the table;
        // entering it now would make it look as if it still ran.
        if (StartRoutine(body()) is { IsDone: false } routine)
            spineClipRoutineTable[clip] = (routine, body);
    }

    private void BeginRandomTiming(SpineClipState state) => RunRandomTiming(state.Settings, () => CoPlayMaskedRandomTiming(state));

    private void EnqueueRandomTiming(SpineClipState state)
    {
        var (tracks, track) = (Tracks!, state.Settings.Track);
        // On a free track, or during a pause, the empty clip is set to give an entry whose
        // completion can be awaited. Without an empty clip the timing begins at once.
        var current = tracks[track];
        if (current == null || IsPause(current))
            current = dummyClip == null ? null : tracks.Set(track, dummyClip, false);
        // What has no length and was seen already doesn't complete a second time.
        if (current == null || current.Clip.Duration == 0 && current.TrackTime > 0)
            Begin(null);
        else
            current.Completed += Begin;

        void Begin(TrackEntry? entry)
        {
            // A looping entry completes in every round; without this the timing would be started
            // over each time.
            if (entry != null)
                entry.Completed -= Begin;
            // The track may complete after she was hidden, when no routine should start.
            if (!ActiveAndEnabled)
                return;
            BeginRandomTiming(state);
            PlaySyncClips(state.Settings);
        }
    }

    private IEnumerator CoPlayMaskedRandomTiming(SpineClipState state)
    {
        // Nothing is put on the track for this wait, so what lies there stays until the first
        // showing.
        state.BeginFirstWait();
        while (true)
        {
            if (state.IsWaitOver)
            {
                EnqueueSoundKeys(Tracks!.Set(state.Settings.Track, state.Clip, false, state.IntroMix), state.Settings);
                // A clip of 0.5 s with 2 repeats lasts 1.5 s. A looping one hands that to
                // BeginWait, so the next wait reckons with the repeats.
                var duration = state.ClipDuration * (AddRandomCountLoop(state) + 1);
                if (!state.Settings.Loop)
                {
                    QueueFollowers(state, duration);
                    break;
                }
                state.BeginWait(duration);
            }
            yield return null;
        }
        // Only the entry is removed; the routine is at its end and needs no stopping.
        spineClipRoutineTable.Remove(state.Settings);
    }

    /// <summary>Repeats the clip at once, as often as chance wants; tells how often.</summary>
    protected int AddRandomCountLoop(SpineClipState state)
    {
        var count = RandomCount(state.Settings);
        // The delay is one clip length, so each repeat follows the one before: with 0.4 s they
        // begin at 0.4, 0.8 and so on. Separate entries let each have its own sounds.
        for (var i = 0; i < count; i++)
            EnqueueSoundKeys(Tracks!.Queue(state.Settings.Track, state.Clip, false, state.ClipDuration), state.Settings);
        return count;
    }

    /// <summary>
    /// Both bounds can come up, as Next leaves out its upper one: 1 and 3 give 1, 2 or 3. A minimum
    /// above the maximum is lowered to it, since Next would throw: 5 and 2 give 2. A maximum below
    /// 1 means no repeats.
    /// </summary>
    protected static int RandomCount(SpineClip clip) =>
        clip.AddRandomLoopMax < 1 ? 0
        : Random.Shared.Next(Math.Min(clip.AddRandomLoopMin, clip.AddRandomLoopMax), clip.AddRandomLoopMax + 1);

    // Stopping.

    /// <summary>A negative time takes the skeleton's own.</summary>
    public void StopAllTracks(float mixDuration)
    {
        // Timings go first, or they would soon put clips on the emptied tracks. The idles are
        // emptied as well; SkipToIdleImmediately queues them again afterwards.
        StopAllRandomTimings();
        if (Tracks is SkeletonTracks tracks)
            tracks.SetAllEmpty(mixDuration < 0 ? tracks.DefaultMix : mixDuration);
    }

    /// <summary>Everything over the idles goes at once; what goes along with them only on request.</summary>
    public void StopAllMasks(bool stopIdleSyncClips)
    {
        // Timings are judged by clip, tracks by number: a track that belongs to a kept clip isn't
        // emptied, whatever lies on it.
        var kept = stopIdleSyncClips ? IdleClipTable : IdleClipIncludingSyncsTable;
        foreach (var clip in spineClipRoutineTable.Keys.Where(clip => !kept.ContainsValue(clip)).ToArray())
            StopRandomTiming(clip);
        for (var i = 0; i < (Tracks?.Count ?? 0); i++)
            if (!kept.ContainsKey(i) && Tracks![i] != null)
                Tracks.SetEmpty(i, 0);
    }

    /// <summary>Fades one clip out, with what goes along with it.</summary>
    public void StopSpineClipMask(SpineClip? clip)
    {
        // Does nothing on a base track or if another clip has taken the track meanwhile, so a late
        // call can't fade out the successor.
        if (StateOf(clip) is not SpineClipState state || Tracks is not SkeletonTracks tracks || IsBaseTrack(state.Settings.Track)
            || tracks[state.Settings.Track]?.Clip != state.Clip)
            return;
        StopRandomTiming(state.Settings);
        tracks.SetEmpty(state.Settings.Track, state.OutroMix);
        // The track is emptied before this, so clips that name each other don't go round forever:
        // the second visit no longer finds the clip there.
        foreach (var sync in state.Settings.SyncPlayClipObjects)
            StopSpineClipMask(sync);
    }

    // Sounds.

    private void EnqueueSoundKeys(TrackEntry entry, SpineClip clip)
    {
        // A looping clip without length never gets past time 0, and its routine would wait
        // forever.
        if (clip.SoundKeys.Length == 0 || soundRoutineTable.ContainsKey(entry) || entry.Loop && entry.Clip.Duration <= 0)
            return;
        // Whichever comes first stops the sounds; the later events find nothing in the table.
        entry.Interrupted += StopSoundRoutine;
        entry.Ended += StopSoundRoutine;
        entry.Disposed += StopSoundRoutine;
        BeginSounds(entry, clip);
    }

    /// <summary>
    /// Apart from EnqueueSoundKeys so that GoOn can restart the sounds without adding the three
    /// handlers a second time.
    /// </summary>
    private void BeginSounds(TrackEntry entry, SpineClip clip)
    {
        if (StartRoutine(CoPlaySoundKeys(entry, clip.SoundKeys)) is { IsDone: false } routine)
            soundRoutineTable[entry] = (routine, clip);
    }

    private void StopSoundRoutine(TrackEntry entry)
    {
        if (soundRoutineTable.Remove(entry, out var found))
            StopRoutine(found.Running);
    }

    private IEnumerator CoPlaySoundKeys(TrackEntry entry, SpineClip.SoundKey[] keys)
    {
        // After she was hidden, what was heard isn't heard again.
        var next = Array.FindIndex(keys, key => key.Time >= entry.ClipTime);
        // A queued entry stands at 0 until its turn comes, so keys at time 0 don't sound early.
        while (entry.ClipTime <= 0)
            yield return null;
        while (true)
        {
            // Keys are awaited one after another and must be in order of time. If all had passed
            // when the routine began, `next` is -1 and this round is silent.
            for (; next >= 0 && next < keys.Length; next++)
            {
                while (entry.ClipTime < keys[next].Time)
                    yield return null;
                PlaySoundKeyEvent(keys[next].Event);
            }
            // The table keeps the entry until one of its events removes it.
            if (!entry.Loop)
                yield break;
            // A new round shows in the time falling back, as from 0.98 to 0.01; until then each
            // frame's time becomes the next one's measure.
            for (var seen = entry.ClipTime; entry.ClipTime >= seen; seen = entry.ClipTime)
                yield return null;
            next = 0;
        }
    }

    /// <summary>
    /// Ordinary sounds come from the player on her own object, ambient ones from the shared player.
    /// Null and other kinds of event are silent.
    /// </summary>
    private void PlaySoundKeyEvent(DataAsset? item)
    {
        if (item is AnimationAudioEvent { AudioData: AudioSourceData data })
            AudioPlayer.PlayByAudioData(data);
        else if (item is AmbientAudioEvent ambient)
            AmbientAudioPlayer.Instance.Play(ambient);
    }

    // Hiding her ends all routines.

    private void Interrupt()
    {
        // Copied, since stopping changes the table. The body is kept rather than the routine, so
        // on her return the timing starts from its first wait again.
        foreach (var (clip, (_, body)) in spineClipRoutineTable.ToArray())
        {
            StopRandomTiming(clip);
            interrupted.Add(() => RunRandomTiming(clip, body));
        }
        foreach (var (entry, (_, clip)) in soundRoutineTable.ToArray())
        {
            StopSoundRoutine(entry);
            // A clip that doesn't loop loses the rest of its sounds. The handlers on the entry
            // remain, so BeginSounds is enough later.
            if (entry.Loop)
                interrupted.Add(() => BeginSounds(entry, clip));
        }
        // Ends the remaining routines, too, which aren't remembered; a subclass has to settle its
        // own in OnDisable.
        StopAllRoutines();
    }

    private void GoOn()
    {
        // Emptied before the actions run, so that if one of them hides her again, what Interrupt
        // adds is kept for the next time.
        var actions = interrupted.ToArray();
        interrupted.Clear();
        foreach (var action in actions)
            action();
    }
}
