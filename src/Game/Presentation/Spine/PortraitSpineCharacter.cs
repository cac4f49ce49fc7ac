/*
 * Puts a student's expressions over the base clips that SpineBase plays and brings her back to a
 * chosen resting expression. A request by name goes through PlayTalkAnimation to
 * PlayAnimationAsBasicPortrait, which picks the way by the clip's mode and track; expressions end
 * in ShowExpression, where face and blink are placed together. The resting expression can be
 * looked up only after base.OnEnable has built SpineClipTable, so a name set earlier is kept until
 * then. Callbacks given to WaitForAnimation are answered by their routine or, if she is hidden
 * first, by OnDisable.
 */
using System.Collections;

namespace Zorv.Presentation;

/// <summary>
/// A student as screens and stories show her. Her movement plays on track 0, her expression on track 1, its blinks on track 2;
/// speech comes above them.
/// </summary>
public sealed partial class PortraitSpineCharacter : SpineCharacter
{
    private const string UIDefaultClipName = "00";
    private const int FaceTrack = 1, EyesTrack = 2;
    private const float LongestWait = 3;

    /// <summary>
    /// An action stays here until it is answered. Whoever takes it out calls it, so the routine and
    /// AnswerAll can't both answer the same request.
    /// </summary>
    private readonly List<Action> waiting = [];
    private string? clipToPlayOnIdleName = "01";
    private SpineClip? scToPlayOnIdle;

    /// <summary>The expression to which she returns.</summary>
    public string? ClipToPlayOnIdle
    {
        get => clipToPlayOnIdleName;
        set
        {
            clipToPlayOnIdleName = value;
            RefreshClipToPlayOnIdle();
        }
    }

    protected override void OnEnable()
    {
        // Must come first: it builds SpineClipTable and sets IsInitialized, without which the
        // look-up below returns at once.
        base.OnEnable();
        RefreshClipToPlayOnIdle();
    }

    protected override void OnDisable()
    {
        // The fade's routine ends with the others in base.OnDisable and isn't resumed, so her set
        // colour is put back here; after a fade out she could otherwise return transparent.
        EndFade();
        base.OnDisable();
        // The base has just stopped the routines that would have answered.
        AnswerAll();
    }

    private void RefreshClipToPlayOnIdle()
    {
        if (!IsInitialized || clipToPlayOnIdleName == null)
            return;
        scToPlayOnIdle = SpineClipTable.GetValueOrDefault(clipToPlayOnIdleName.ToLowerInvariant());
        // An unknown name is forgotten, which leaves ReturnToIdle to the base's idle clips.
        if (scToPlayOnIdle == null)
            clipToPlayOnIdleName = null;
    }

    /// <summary>
    /// Only one action is held for a hidden portrait, so a later request replaces an earlier one.
    /// It runs after the base clips have begun and thus lies over them.
    /// </summary>
    public void PlayUIDefaultAnimation() => PlayWhenShown(UIDefaultClipName);

    /// <summary>Now, or as soon as she is shown.</summary>
    public void PlayWhenShown(string clipName) => RunOnEnableOnce(() => PlayTalkAnimation(clipName));

    /// <summary>Only what is in her pool: an expression without its blink would freeze her eyes.</summary>
    public override void PlayTalkAnimation(string clipName, bool fallback = true)
    {
        if (SceneObject.ActiveInHierarchy && !string.IsNullOrWhiteSpace(clipName)
            && SpineClipTable.TryGetValue(clipName.ToLowerInvariant(), out var clip))
            PlayAnimationAsBasicPortrait(clip);
    }

    public override void ReturnToIdle(float mixDuration = -1, bool keepIdleSyncClips = true)
    {
        if (scToPlayOnIdle != null)
            PlayAnimationAsBasicPortrait(scToPlayOnIdle);
        else
            base.ReturnToIdle(mixDuration, keepIdleSyncClips);
    }

    /// <summary>
    /// A clip that fits none of the three cases is ignored.
    /// </summary>
    private void PlayAnimationAsBasicPortrait(SpineClip clip)
    {
        if (!ActiveAndEnabled || StateOf(clip) is not SpineClipState state || Tracks is not SkeletonTracks tracks)
            return;
        if (clip.IsTrackMainIdle)
        {
            // Setting the same clip again would throw the idle back to its start.
            if (tracks[clip.Track]?.Clip != state.Clip)
                tracks.Set(clip.Track, state.Clip, clip.Loop, state.IntroMix);
        }
        else if (clip is { PlayMode: SpineClip.BehaviorType.BaseTrack, Track: 0 })
        {
            PlaySpineClip(clip);
        }
        else if (clip is { PlayMode: SpineClip.BehaviorType.Masked, Track: FaceTrack })
        {
            ShowExpression(state, tracks);
        }
    }

    private void ShowExpression(SpineClipState face, SkeletonTracks tracks)
    {
        // Only the first clip that goes along counts as the blink; it is null, too, if the
        // skeleton lacks that clip.
        var blink = face.Settings.SyncPlayClipObjects.Select(StateOf).FirstOrDefault();
        if (blink == null)
        {
            // A blink still running would soon replace the face, which here lies on the eyes'
            // track.
            StopAllRandomTimings();
            tracks.SetEmpty(FaceTrack, face.IntroMix);
            tracks.Set(EyesTrack, face.Clip, face.Settings.Loop, face.IntroMix);
        }
        else
        {
            SetAnimation(face);
            if (blink.Settings.PlayMode == SpineClip.BehaviorType.MaskedRandomTiming)
            {
                // Timings are kept by clip, so RunRandomTiming alone would stop only this same
                // blink and leave another face's running.
                StopAllRandomTimings();
                RunRandomTiming(blink.Settings, () => CoPlayRandomBlink(face, blink));
            }
            else
            {
                PlaySpineClip(blink.Settings);
            }
        }
        for (var i = EyesTrack + 1; i < tracks.Count; i++)
            tracks.Clear(i);
        // A new face must not come a frame late.
        SkeletonAnimation!.Step(1f / Math.Max(1, Time.TargetFrameRate));
    }

    /// <summary>Until the first blink the expression's own eyes lie on the blinks' track.</summary>
    private IEnumerator CoPlayRandomBlink(SpineClipState face, SpineClipState blink)
    {
        if (blink.BeginFirstWait())
            Tracks!.Set(EyesTrack, face.Clip, face.Settings.Loop, face.IntroMix);
        while (true)
        {
            if (blink.IsWaitOver)
            {
                // The first showing plus its repeats: a blink of 0.2 s repeated twice gives 3, and
                // 0.6 s goes to BeginWait.
                var count = Blink(blink) + 1;
                if (!blink.Settings.Loop)
                    break;
                blink.BeginWait(blink.ClipDuration * count);
            }
            yield return null;
        }
        StopRandomTiming(blink.Settings);
    }

    /// <summary>Tells how often it is repeated.</summary>
    private int Blink(SpineClipState blink)
    {
        var (track, sounds) = (blink.Settings.Track, blink.Settings.SoundKeys);
        // With sounds, each repeat is queued as an entry of its own, to which AddRandomCountLoop
        // ties the sound keys; without them one repeating entry is enough.
        if (sounds.Length > 0)
        {
            Tracks!.Set(track, blink.Clip, false, blink.IntroMix);
            return AddRandomCountLoop(blink);
        }
        var again = RandomCount(blink.Settings);
        Tracks!.Repeat(track, blink.Clip, again, blink.IntroMix);
        return again;
    }

    public override bool IsIdle(bool idleSyncClipIsConsideredIdle) => IsIdle(idleSyncClipIsConsideredIdle, true);

    public bool IsIdle(bool idleSyncClipIsConsideredIdle, bool finishedTrackIsConsideredIdle)
    {
        // Without tracks, or with anything but the idle clip on track 0, she isn't idle.
        if (Tracks is not { Count: > 0 } tracks || StateOf(GetIdleClipOfBaseTrack(0)) is not SpineClipState idle
            || tracks[0]?.Clip != idle.Clip)
            return false;
        // The resting face is accepted on whichever upper track it lies, since ShowExpression puts
        // a face without a blink on the eyes' track.
        var face = StateOf(scToPlayOnIdle)?.Clip;
        var blink = idleSyncClipIsConsideredIdle ? StateOf(scToPlayOnIdle?.SyncPlayClipObjects.FirstOrDefault())?.Clip : null;
        for (var i = 1; i < tracks.Count; i++)
            if (!IsTrackEntryNullOrEmpty(tracks[i], finishedTrackIsConsideredIdle) && tracks[i]!.Clip is var clip && clip != face
                && clip != blink)
                return false;
        return true;
    }

    /// <summary>
    /// Answers a moment after the clip has begun, when her face is to be seen: an expression never ends. Always answers.
    /// </summary>
    public void WaitForAnimation(string clipName, Action? onFinish)
    {
        if (onFinish == null)
            return;
        if (!ActiveAndEnabled)
        {
            onFinish();
            return;
        }
        waiting.Add(onFinish);
        StartRoutine(CoWaitForAnimation(clipName, onFinish));
    }

    private IEnumerator CoWaitForAnimation(string clipName, Action onFinish)
    {
        // Looks once a frame and gives up after LongestWait, so a clip that never begins delays
        // the answer but doesn't prevent it.
        for (var timer = 0f; timer < LongestWait && !IsPlaying(clipName); timer += Time.Delta)
            yield return null;
        yield return null;
        if (waiting.Remove(onFinish))
            onFinish();
    }

    private bool IsPlaying(string clipName)
    {
        for (var i = 0; i < (Tracks?.Count ?? 0); i++)
            if (Tracks![i]?.Clip.Name == clipName)
                return true;
        return false;
    }

    private void AnswerAll()
    {
        // Copied and cleared before the calls, as an answer may itself ask for another wait and
        // change the list.
        var answers = waiting.ToArray();
        waiting.Clear();
        foreach (var answer in answers)
            answer();
    }
}
