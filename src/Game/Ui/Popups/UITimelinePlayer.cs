/*
 * Plays scripted scenes one at a time through TimeLinePlayer and tells each caller when its scene
 * is over. Initialize begins a scene or queues it; SetUp hides the other screens, freezes the game
 * if asked and starts the director. OnStopped brings the screens back, begins the next scene or
 * closes, and runs the finished scene's action last. The director field holds the state: it is set
 * while a scene counts as playing, and ShowScreens clears it. A skip pauses the scene, asks the
 * player, and then stops or resumes it.
 */
namespace Zorv.Ui;

/// <summary>The player has skipped a scene.</summary>
public sealed class TimelineSkipMessage : BaseMessage;

/// <summary>
/// Stands over scripted scenes while they play, one after another: hides the screens, may stop the game, and lets the player skip.
/// </summary>
public sealed class UITimelinePlayer : UIBase
{
    private sealed record TimelinePlayInfo(TimelineDirector Director, Timeline Playable, bool CanSkip, bool DestroyAfterPlaying,
        bool PauseGame, bool ApplyTimeScale, Action? LastFrameAction)
    {
        /// <summary>
        /// Settable because a second request for a waiting scene adds its own action here.
        /// </summary>
        public Action? StoppedAction { get; set; }
    }

    [Bind] public ZorvButton skipButton = null!;

    private readonly Queue<TimelinePlayInfo> timelines = [];
    /// <summary>
    /// Tested in two ways: "is not null" looks at the bare reference and stays true for a destroyed
    /// director, while "!= null" is false for it. Update tells a lost scene from no scene by that
    /// difference.
    /// </summary>
    private TimelineDirector? director;
    /// <summary>
    /// pauseGame is the scene's own wish, isFrozen says whether this screen holds a pause now, and
    /// isAsking that the skip question awaits its answer.
    /// </summary>
    private bool canSkip, pauseGame, isFrozen, isAsking;
    private Action? stoppedAction;

    /// <summary>Its director may be gone before its end.</summary>
    private bool IsBusy => director is not null;

    private bool IsBeforeEnd => director != null && director.Time < director.Duration;

    protected override void OnCreate()
    {
        base.OnCreate();
        skipButton.onClick.Add(OnSkipButtonClicked);
    }

    /// <summary>
    /// Plays a scene, or lets it wait for the one that plays. `stoppedAction` comes however it ends, also when there is nothing to play.
    /// </summary>
    public void Initialize(TimelineDirector? playing, Timeline? asset, bool canSkip, bool destroyDirectorAfterPlaying, bool pauseGame,
        bool applyTimeScale, Action? stoppedAction, Action? lastFrameAction)
    {
        if (playing == null || asset == null)
        {
            Log.Warning("A scene has no director or no timeline; it counts as played.");
            lastFrameAction?.Invoke();
            stoppedAction?.Invoke();
            return;
        }
        var info = new TimelinePlayInfo(playing, asset, canSkip, destroyDirectorAfterPlaying, pauseGame, applyTimeScale,
            lastFrameAction)
        { StoppedAction = stoppedAction };
        // For a scene that already plays or waits, only the new stoppedAction is taken over; the
        // flags and lastFrameAction of the first request stay in force.
        if (!IsBusy)
            Begin(info);
        // Asked for twice, a scene plays once, and its end is that of both.
        else if (director == playing && playing.Timeline == asset)
            this.stoppedAction += stoppedAction;
        else if (timelines.FirstOrDefault(other => other.Director == playing && other.Playable == asset) is TimelinePlayInfo waiting)
            waiting.StoppedAction += stoppedAction;
        else
            timelines.Enqueue(info);
    }

    /// <summary>A scene that can't be set up counts as seen: the screens that it has hidden come back, and its end is told.</summary>
    private void Begin(TimelinePlayInfo info)
    {
        // SetUp stores the director and stoppedAction before its other steps, so after a failure
        // in those OnStopped finds a busy screen and can undo and report the scene like one that
        // has ended.
        try
        {
            SetUp(info);
        }
        catch (Exception error)
        {
            Log.Error($"The scene '{info.Director.Name}'", error);
            info.LastFrameAction?.Invoke();
            // Normally the finish type set in SetUp leads to this; a scene that failed may never
            // get that far.
            if (info.DestroyAfterPlaying && info.Director != null)
                Destroy(info.Director.SceneObject);
            OnStopped();
        }
    }

    private void SetUp(TimelinePlayInfo info)
    {
        director = info.Director;
        pauseGame = info.PauseGame;
        stoppedAction = info.StoppedAction;
        var timeScale = info.ApplyTimeScale ? TimeScaleService.CachedTimeScale : 1;
        // Also called with false: it ends the pause left by a previous scene, since OnStopped
        // doesn't resume between two scenes.
        Freeze(pauseGame, timeScale);
        var environment = director.SceneObject.GetOrAddComponent<TimelineEnvironment>();
        if (info.DestroyAfterPlaying)
            environment.TimelineFinishType = TimelineEnvironment.FinishType.ReturnAndDestroy;
        UIManager.Instance.ShowUIs(environment.TimelineCamera);
        canSkip = info.CanSkip && environment.TimelineCamera != null;
        skipButton.SceneObject.SetActive(canSkip);
        UIManager.Instance.SetOpenedUIsVisibility(false, this);
        ScreenService.ChangeMostNarrowAspectRatio(true);
        // Comes last, because OnStopped may follow from here on and undoes the steps above.
        TimeLinePlayer.Instance.Play(director, info.Playable, timeScale, true, OnStopped, info.LastFrameAction);
    }

    /// <summary>
    /// Resumes only a pause of its own, so Freeze(false) may be called repeatedly, as the ways of
    /// ending do.
    /// </summary>
    private void Freeze(bool freeze, float pitch = 1)
    {
        if (freeze)
            TimeScaleService.Pause(this, 0, pitch);
        else if (isFrozen)
            TimeScaleService.Resume(this);
        isFrozen = freeze;
    }

    public void OnStopped()
    {
        // ShowScreens clears the director, so a second report of the same end does nothing,
        // including one caused by Stop in OnClosed.
        if (!IsBusy)
            return;
        // Fetched before the next scene begins, as SetUp overwrites stoppedAction.
        var action = ShowScreens();
        TimelinePlayInfo? next;
        // Waiting scenes whose director is gone are passed over, but their callers are still told.
        // With A destroyed and B alive, A's action joins the others and B begins. Once the queue
        // is empty, TryDequeue leaves next null and the screen closes.
        while (timelines.TryDequeue(out next) && next.Director == null)
            action += next.StoppedAction;
        if (next != null)
        {
            Begin(next);
        }
        else
        {
            Freeze(false);
            UIManager.Instance.Close(this);
        }
        action?.Invoke();
    }

    /// <summary>
    /// Ends the busy state too, and hands the action back uncalled, so that the caller can first
    /// finish its own changes.
    /// </summary>
    private Action? ShowScreens()
    {
        ScreenService.ChangeMostNarrowAspectRatio(false);
        UIManager.Instance.SetOpenedUIsVisibility(true);
        var action = stoppedAction;
        director = null;
        stoppedAction = null;
        return action;
    }

    protected override void Update()
    {
        // Reached when the screen is open without a scene, as after an Initialize that had nothing
        // to play.
        if (!IsBusy)
            UIManager.Instance.Close(this);
        else if (director == null)
            // Destroyed, it can't tell.
            OnStopped();
    }

    /// <summary>Closed from outside, it ends what plays, and the callers that wait for the others learn that too.</summary>
    public override void OnClosed()
    {
        base.OnClosed();
        if (isAsking)
            Answer();
        // Answer leaves the pause alone when the scene itself asked for it, so it is ended here.
        Freeze(false);
        if (!IsBusy)
            return;
        // Kept aside because ShowScreens clears the field. The actions run only after the queue is
        // empty and the director stopped, so one that calls Initialize meets no remains of the old
        // scenes.
        var playing = director!;
        List<Action?> actions = [ShowScreens(), .. timelines.Select(static info => info.StoppedAction)];
        timelines.Clear();
        TimeLinePlayer.Instance.Stop(playing);
        foreach (var action in actions)
            action?.Invoke();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // Without this, a screen destroyed before it was closed would leave the game paused.
        Freeze(false);
    }

    // Skipping.

    public void OnSkipButtonClicked()
    {
        if (!canSkip || !IsBeforeEnd)
            return;
        isAsking = true;
        TimeLinePlayer.Instance.Pause(director!);
        // A scene with pauseGame is frozen already. Otherwise the freeze lasts only for the
        // question, and Answer lifts it under the same condition.
        if (!pauseGame)
            Freeze(true);
        AudioService.AllPauseAudioSources(true, false);
        UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
            popup.InitializeOkCancelWithKey("CheckSkip", OnClickSkipOk, OnClickSkipCancel));
    }

    public void OnClickSkipOk()
    {
        // Comes before Stop, which can lead to the next scene, whose SetUp replaces the pauseGame
        // that Answer reads.
        Answer();
        MessagingSystem.Instance.TriggerMessage(new TimelineSkipMessage());
        // The director may have been destroyed while the question stood; Update then ends the
        // scene.
        if (director != null)
            TimeLinePlayer.Instance.Stop(director);
    }

    public void OnClickSkipCancel()
    {
        Answer();
        if (director != null)
            TimeLinePlayer.Instance.Resume(director);
    }

    private void Answer()
    {
        isAsking = false;
        AudioService.AllPauseAudioSources(false, false);
        if (!pauseGame)
            Freeze(false);
    }

    public override void OnAndroidBackButton()
    {
        if (canSkip)
            OnSkipButtonClicked();
        else
            OnCanNotSkip();
    }

    public void OnCanNotSkip()
    {
        if (IsBeforeEnd)
            UIManager.Instance.CanNotUseBackButtonToast();
    }

    protected override void OnPause(bool paused)
    {
        if (director == null)
            return;
        // When the app is paused, a skippable scene puts up the skip question, and coming back
        // does nothing here, since the player's answer decides. Other scenes pause and resume
        // directly with the app.
        if (canSkip)
        {
            if (paused)
                OnSkipButtonClicked();
            return;
        }
        AudioService.AllPauseAudioSources(paused, false);
        if (paused)
            TimeLinePlayer.Instance.Pause(director);
        else
            TimeLinePlayer.Instance.Resume(director);
    }
}
