/*
 * Plays one background track at a time on a pair of sources cloned from a template. Play starts
 * co_Change, which fades out and stops what sounds, then starts co_Play; that loads the clip and,
 * for a loop with a cross-fade, stays alive to swap the two sources. Initialize has to make the
 * sources first, or these routines end without a sound. The stored routines let a later request or
 * Stop cancel what is under way. EX skill music is handed on to a separate controller.
 */
using System.Collections;

namespace Zorv.Assets;

/// <summary>
/// The background music: one track at a time. A track with a loop of its own is played by two sources in turn, the next fading in over the
/// last.
/// </summary>
public sealed class BGMPlayer : MonoSingleton<BGMPlayer>
{
    private const float FadeSeconds = 0.5f, FrameSeconds = 0.016666668f;

    /// <summary>This track is played once.</summary>
    private const long UnloopedId = 10000;

    private Routine? playBGMRoutine, changeBGMRoutine, ChangeDeviceRoutine;
    private Routine? fadingLoop, risingLoop;
    private EXSKillBGMController? eXSkillBGMController;
    /// <summary>
    /// Index, 0 or 1, of the source that leads. It flips at each cross-fade and is not reset for a
    /// new track, so fades and Pause must go through it.
    /// </summary>
    private int curIndex;
    private float resumeStartTime;

    public SoundSource[]? AudioSources { get; private set; }

    /// <summary>Asked for last, whether it plays or not.</summary>
    public BGMExcel? CurBGMExcel { get; private set; }

    /// <summary>While a film is open, its own sound is all there is.</summary>
    public static Func<bool> IsVideoOpen { get; set; } = static () => false;

    /// <summary>
    /// The event holds on to the handler, so OnDestroy has to take it off again or a destroyed
    /// player would still be called.
    /// </summary>
    protected override void OnCreate() => SoundOutput.DeviceChanged += OnDeviceChanged;

    protected override void OnDestroy()
    {
        base.OnDestroy();
        SoundOutput.DeviceChanged -= OnDeviceChanged;
    }

    public void Initialize()
    {
        // A complete pair is left alone, so a repeated call does not cut off the music; without a
        // template nothing is made, and a later call can try again.
        if (AudioSources is [SoundSource first, SoundSource second] && first != null && second != null
            || SoundManager.Instance.DefaultBGMSource is not SoundSource template || template == null)
            return;
        AudioSources = [SceneObject.Instantiate(template, Transform), SceneObject.Instantiate(template, Transform)];
    }

    public void Play(BGMExcel? bgmExcel, float startTime = 0, bool restart = false)
    {
        if (IsVideoOpen())
        {
            StopAllAudioSources();
            return;
        }
        // The same row asked for again is ignored even while the track before it fades out or its
        // clip loads, so repeated requests do not begin it anew.
        if (bgmExcel is not BGMExcel row || !restart && CurBGMExcel?.Id == row.Id && IsUnderWay)
            return;
        CurBGMExcel = row;
        // Cancels a change still waiting on its fade-out, so that of several quick requests only
        // the last goes on to co_Play.
        StopRoutine(changeBGMRoutine);
        changeBGMRoutine = StartRoutine(co_Change(row, startTime));
    }

    /// <summary>A track that loops by itself goes on after its routine has ended.</summary>
    private bool IsUnderWay => playBGMRoutine is { IsDone: false } || AudioSources?.Any(static source => source.IsPlaying) == true;

    public void Play(long bgmId)
    {
        if (CanPlay())
            Play(DataManager.Get<BGMData>()?.GetBGMExcel(bgmId));
    }

    private static bool CanPlay() => GameConfig.Instance.FindNumber(GameConfig.MusicMixerVolume) >= SoundManager.CalcDecibel(0);

    /// <summary>Keeps the place in the track.</summary>
    public void Pause(bool pause)
    {
        if (!pause)
        {
            Play(CurBGMExcel, resumeStartTime, true);
            return;
        }
        resumeStartTime = AudioSources?[curIndex].Time ?? 0;
        Stop();
    }

    /// <summary>Also what is about to begin.</summary>
    public void Stop()
    {
        StopRoutine(changeBGMRoutine);
        StopRoutine(playBGMRoutine);
        playBGMRoutine = null;
        StopAllAudioSources();
    }

    private void StopAllAudioSources()
    {
        // The end of a loop's fade would stop whatever plays by then.
        StopRoutine(fadingLoop);
        StopRoutine(risingLoop);
        foreach (var source in AudioSources ?? [])
            source.Stop();
    }

    /// <summary>Not saved.</summary>
    public void SetVolume(float value)
    {
        if (SoundManager.Instance.Mixer is not SoundMixer mixer)
            return;
        var decibels = SoundManager.CalcDecibel(value);
        mixer.SetFloat(GameConfig.EXSkillMusicVolume, decibels);
        mixer.SetFloat(GameConfig.MusicMixerVolume, decibels);
    }

    private IEnumerator co_Change(BGMExcel row, float startTime)
    {
        yield return co_Stop();
        // The old co_Play may still be in its cross-fade loop; left running, it would go on
        // swapping the sources under the new track.
        StopRoutine(playBGMRoutine);
        playBGMRoutine = StartRoutine(co_Play(row, startTime));
    }

    private IEnumerator co_Stop()
    {
        if (CurBGMExcel != null)
            yield return co_FadeInOut(false, FadeSeconds);
        StopAllAudioSources();
    }

    private IEnumerator co_FadeInOut(bool isIn, float duration)
    {
        if (AudioSources is not SoundSource[] sources)
            yield break;
        var source = sources[curIndex];
        // A fade in takes the volume it finds as its goal, so the caller sets that beforehand; a
        // fade out begins wherever the volume stands, even in the middle of another fade.
        var (from, to) = isIn ? (0f, source.Volume) : (source.Volume, 0f);
        if (from == to || !isIn && !source.IsPlaying)
            yield break;
        for (var elapsed = 0f; elapsed < duration;)
        {
            elapsed += Time.UnscaledDelta;
            // A fade in to 0.8 over 0.5 seconds stands at 0.16 after 0.1 seconds; the clamp makes
            // a long last frame end on the goal and not beyond it.
            source.Volume = from + Math.Clamp(elapsed / duration, 0, 1) * (to - from);
            yield return null;
        }
    }

    private IEnumerator co_Play(BGMExcel row, float startTime)
    {
        if (AudioSources is not SoundSource[] sources)
            yield break;
        // A whole track takes many megabytes, so the last one leaves before the next comes.
        foreach (var source in sources)
        {
            if (source.Clip is SoundClip last)
                MediaService.RemoveBGM(last.Name);
            source.Clip = null;
        }
        var (loopStart, loopEnd, transition) = (row.LoopStartTime, row.LoopEndTime, row.LoopTranstionTime);
        var hasLoop = loopStart != 0 || loopEnd != 0;
        // A loop without a cross-fade is the source's own, exact to the sample.
        var isExact = hasLoop && transition <= 0 && row.LoopOffsetTime <= 0;
        // Holds the routine until the load calls back; a null clip ends it with both sources
        // empty.
        var load = new Answer<SoundClip?>(done => MediaService.LoadBGMAsync(row.Path, !hasLoop, done));
        yield return load;
        if (load.Value is not SoundClip clip)
            yield break;
        for (var i = 0; i < sources.Length; i++)
        {
            var source = sources[i];
            // Only a cross-faded loop needs the second source; otherwise it stays without a clip.
            if (i != curIndex && (!hasLoop || isExact))
                continue;
            source.Volume = 0;
            source.Clip = clip;
            source.Loop = row.Id != UnloopedId;
            (source.LoopStart, source.LoopEnd) = isExact ? (loopStart, loopEnd) : (0, 0);
            source.Time = startTime;
        }
        sources[curIndex].Volume = row.Volume;
        if (!hasLoop)
        {
            // Silent from the first block on, or the fade would begin with a click.
            sources[curIndex].Volume = 0;
            sources[curIndex].Play();
            // Has to be restored before the fade, which reads it as its goal; with 0 left here the
            // fade would end at once in silence.
            sources[curIndex].Volume = row.Volume;
            yield return co_FadeInOut(true, FadeSeconds);
            yield break;
        }
        sources[curIndex].Play();
        if (isExact)
            yield break;
        var end = loopEnd > 0 ? loopEnd : clip.Length;
        while (true)
        {
            // With a loop from 10 to 70 and a transition of 2, the swap begins at 68, and the next
            // source is set to 10 - 2 plus one frame, about 8.02, so that it nears 10 as the old
            // one nears 70.
            if (sources[curIndex].Time >= end - transition)
            {
                var current = CurBGMExcel ?? row;
                fadingLoop = StartRoutine(SoundManager.CoChangeVolume(sources[curIndex], current.Volume, 0, current.LoopTranstionTime));
                // An offset delays the next source: with a transition of 2 and an offset of 1 it
                // is set up 3 seconds after the fade began. Without an offset the two fades
                // overlap.
                if (row.LoopOffsetTime > 0)
                    yield return new WaitRealSeconds(transition + row.LoopOffsetTime);
                // After the flip the test above reads the other source, whose time lies near the
                // loop's start, so the swap does not fire again in the next frame.
                curIndex = 1 - curIndex;
                var next = sources[curIndex];
                next.Stop();
                next.Time = Math.Max(0, loopStart - transition + FrameSeconds);
                risingLoop = StartRoutine(SoundManager.CoChangeVolume(next, 0, current.Volume, current.LoopTranstionTime));
            }
            yield return null;
        }
    }

    private void OnDeviceChanged()
    {
        if (CurBGMExcel == null)
            return;
        // Device changes in quick succession lead to a single restart, as each cancels the wait of
        // the one before.
        StopRoutine(ChangeDeviceRoutine);
        ChangeDeviceRoutine = StartRoutine(Restart());
    }

    private IEnumerator Restart()
    {
        Pause(true);
        MediaService.RemoveBGM(CurBGMExcel!.Value.Path);
        yield return new WaitSeconds(1);
        Play(CurBGMExcel, resumeStartTime, true);
        ChangeDeviceRoutine = null;
    }

    // Music that EX skills bring along; there is a controller while a battle runs.

    public void InitEXSkillController()
    {
        ClearEXSkillBGMController();
        eXSkillBGMController = new SceneObject("ExSkillBGMController").AddComponent<EXSKillBGMController>();
        eXSkillBGMController.Initialize();
    }

    public void ClearEXSkillBGMController()
    {
        if (eXSkillBGMController == null)
            return;
        eXSkillBGMController.ForceDettachAll();
        Destroy(eXSkillBGMController.SceneObject);
        eXSkillBGMController = null;
    }

    /// <summary>
    /// Gives null when there is no controller. The caller keeps the returned piece, since
    /// StopExSkillBGM needs that same object.
    /// </summary>
    public EXSkillBGMData? PlayEXSkillBGM(SoundClip clip, int priority, bool IgnoreTimeScale) =>
        eXSkillBGMController == null ? null : eXSkillBGMController.Attach(clip, priority, IgnoreTimeScale);

    public void StopExSkillBGM(EXSkillBGMData data)
    {
        if (eXSkillBGMController != null)
            eXSkillBGMController.Dettach(data);
    }

    public void PauseExSkillBGM(bool pause)
    {
        if (eXSkillBGMController != null)
            eXSkillBGMController.OnPause(pause);
    }

    public void ForceStopExSkillBGM()
    {
        if (eXSkillBGMController != null)
            eXSkillBGMController.ForceDettachAll();
    }
}
