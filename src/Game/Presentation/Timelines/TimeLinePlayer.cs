using System.Collections;

namespace Zorv.Presentation;

/// <summary>
/// Runs the game's scripted scenes: it moves a director's time itself, so that a scene can be held, and always tells when one has ended.
/// </summary>
public sealed class TimeLinePlayer : MonoSingleton<TimeLinePlayer>
{
    /// <summary>Of the picture's usual width and height, and how many late pictures make it smaller.</summary>
    private const float CoarsestShare = 0.6f;
    private const int PatienceWithPictures = 2;

    private readonly Dictionary<TimelineDirector, TimeLineProcess> timelineProcessTable = [];
    private int latePictures;

    public bool IsPlaying => timelineProcessTable.Count > 0;

    public bool IsPlayingOn(TimelineDirector director) => timelineProcessTable.ContainsKey(director);

    public void Play(TimelineDirector director, Timeline asset, bool changeCamera, Action? stoppedAction, Action? lastFrameAction) =>
        Play(director, asset, 0, changeCamera, stoppedAction, lastFrameAction);

    /// <summary>A `timeScale` of 0 follows the game's time; any other one counts real time.</summary>
    public void Play(TimelineDirector director, Timeline asset, float timeScale, bool changeCamera, Action? stoppedAction,
        Action? lastFrameAction) =>
        CreateProcess(director, asset, timeScale, false, changeCamera, stoppedAction, lastFrameAction, null);

    /// <summary>Ends only when it is stopped.</summary>
    public void PlayLoop(TimelineDirector director, Timeline asset, float timeScale, bool changeCamera, Action? stoppedAction,
        Action? lastFrameAction, Action? loopedAction) =>
        CreateProcess(director, asset, timeScale, true, changeCamera, stoppedAction, lastFrameAction, loopedAction);

    private void CreateProcess(TimelineDirector director, Timeline asset, float timeScale, bool loop, bool changeCamera,
        Action? stoppedAction, Action? lastFrameAction, Action? loopedAction)
    {
        Stop(director);
        var process = timelineProcessTable[director] = new TimeLineProcess(this, director, asset, timeScale, loop, changeCamera);
        process.stoppedAction += stoppedAction;
        process.lastFrameAction += lastFrameAction;
        process.loopedAction += loopedAction;
        process.Start();
    }

    public void Stop(TimelineDirector director) => timelineProcessTable.GetValueOrDefault(director)?.Stop();

    public void Pause(TimelineDirector director) => timelineProcessTable.GetValueOrDefault(director)?.Pause();

    public void Resume(TimelineDirector director) => timelineProcessTable.GetValueOrDefault(director)?.Resume();

    public float GetTimeScale(TimelineDirector director) => timelineProcessTable.GetValueOrDefault(director)?.TimeScale ?? 1;

    /// <summary>
    /// For the end of a battle, whose scene goes with everything in it: the screen gets its picture back, no listener is told.
    /// </summary>
    public void Clear()
    {
        foreach (var process in timelineProcessTable.Values.ToArray())
            process.Clear();
        timelineProcessTable.Clear();
        RestoreSharpness();
    }

    /// <summary>A machine that can't keep up shows a scene that somebody waits for in a coarser picture, instead of for a longer time.</summary>
    private void KeepUp(bool isLate)
    {
        latePictures = isLate ? latePictures + 1 : 0;
        if (latePictures < PatienceWithPictures)
            return;
        latePictures = 0;
        RenderPipeline.Share = Math.Max(CoarsestShare, RenderPipeline.Share * 0.8f);
    }

    private void RestoreSharpness()
    {
        if (!IsPlaying)
            RenderPipeline.Share = 1;
    }

    /// <summary>One scene at work.</summary>
    public sealed class TimeLineProcess
    {
        /// <summary>A slow frame must not swallow the moments just before the end, when somebody waits for it.</summary>
        private const float LongestStep = 1 / 30f;

        private readonly TimeLinePlayer player;
        private readonly TimelineDirector playableDirector;
        private readonly TimelineEnvironment environment;
        private readonly bool loop;
        private readonly float duration;
        private float elapsedTime;
        private Routine? playRoutine;

        internal TimeLineProcess(TimeLinePlayer player, TimelineDirector director, Timeline asset, float timeScale, bool loop,
            bool changeCamera)
        {
            this.player = player;
            playableDirector = director;
            TimeScale = timeScale;
            this.loop = loop;
            duration = asset.Duration;
            director.PlayOnCreate = false;
            director.Clock = DirectorClock.Manual;
            director.Timeline = asset;
            director.Time = 0;
            environment = director.SceneObject.GetOrAddComponent<TimelineEnvironment>();
            environment.SkipEnvironmentSetting = !changeCamera;
            if (changeCamera && environment.TimelineCamera == null)
                environment.TimelineCamera = environment.GetComponentInChildren<Camera>();
            director.RebuildGraph();
            director.Evaluate();
        }

        /// <summary>Each time that a loop begins anew.</summary>
        public event Action? loopedAction;

        /// <summary>Once, however it ends.</summary>
        public event Action? stoppedAction;

        /// <summary>At its own end, not when it is stopped.</summary>
        public event Action? lastFrameAction;

        public float TimeScale { get; set; }

        public bool Paused { get; set; }

        /// <summary>Setting it ends the scene at the next frame, as if it had played to its end.</summary>
        public bool Stopped { get; set; }

        private bool IsCurrent => player.timelineProcessTable.GetValueOrDefault(playableDirector) == this;

        public void Pause() => Paused = true;

        public void Resume() => Paused = false;

        internal void Start() => playRoutine = player.StartRoutine(CoPlay());

        private IEnumerator CoPlay()
        {
            playableDirector.Play();
            // A director that played by itself before has nothing more to tell.
            environment.OnPlayed(playableDirector);
            yield return null;
            while (!Stopped && playableDirector != null)
            {
                if (!Paused)
                    Advance();
                // The overshooting last moment is shown as well.
                playableDirector.Time = elapsedTime;
                if (!Stopped)
                    yield return null;
            }
            Finish();
        }

        private void Advance()
        {
            if (playableDirector is { State: not DirectorState.Playing, ActiveAndEnabled: true })
            {
                playableDirector.RebuildGraph();
                playableDirector.Resume();
                playableDirector.Play();
            }
            var delta = lastFrameAction == null ? Time.UnscaledDelta : Math.Min(Time.UnscaledDelta, LongestStep);
            if (lastFrameAction != null)
                player.KeepUp(Time.UnscaledDelta > LongestStep * 1.1f);
            elapsedTime += delta * (TimeScale == 0 ? Time.Scale : TimeScale);
            if (!loop)
            {
                Stopped = elapsedTime > duration;
            }
            else if (elapsedTime >= duration)
            {
                elapsedTime -= duration;
                Tell(loopedAction);
            }
        }

        private void Finish()
        {
            Tell(lastFrameAction);
            // A listener may have stopped it, or begun another scene on the director.
            if (!IsCurrent)
                return;
            if (playableDirector != null)
            {
                playableDirector.Time = Math.Max(elapsedTime, duration);
                Return();
            }
            End();
        }

        public void Stop()
        {
            if (!IsCurrent)
                return;
            Stopped = true;
            if (playableDirector != null)
            {
                playableDirector.Time = playableDirector.Duration;
                Return();
            }
            var routine = playRoutine;
            End();
            player.StopRoutine(routine);
        }

        /// <summary>Shows the last moment, then gives the scene back.</summary>
        private void Return()
        {
            playableDirector.Evaluate();
            environment.ReturnToScene(false);
            playableDirector.Stop(keepsPicture: environment.TimelineFinishType == TimelineEnvironment.FinishType.Hold);
        }

        private void End()
        {
            player.timelineProcessTable.Remove(playableDirector);
            player.RestoreSharpness();
            playRoutine = null;
            Tell(stoppedAction);
        }

        internal void Clear()
        {
            loopedAction = null;
            stoppedAction = null;
            lastFrameAction = null;
            player.StopRoutine(playRoutine);
            if (playableDirector == null)
                return;
            if (!environment.SkipEnvironmentSetting)
                environment.ReturnToScene(true);
            Destroy(playableDirector);
        }

        /// <summary>One listener's fault must not keep the scene, or the others, from their end.</summary>
        private void Tell(Action? actions)
        {
            foreach (var action in Delegate.EnumerateInvocationList(actions))
            {
                try
                {
                    action();
                }
                catch (Exception error)
                {
                    Log.Error($"What follows the scene of '{playableDirector.Name}'", error);
                }
            }
        }
    }
}
