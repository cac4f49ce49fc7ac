/*
 * Plays the script's commands that take over the picture for a while: fades, timelines,
 * transitions and scenarios. Visualize starts each one, and routines or load callbacks carry it on
 * over later frames. Timelines and transitions report their end with FinishCutScene, entered
 * through the handler's LogicComponent, so their early exits must report too. Whatever is taken
 * has to be given back, be it light, input or time, and much of the order here serves that.
 */
using System.Collections;

namespace Zorv.Presentation;

/// <summary>Black, and back again, each when its time has come and never before the other has ended.</summary>
public sealed class GroundCommandFadeOutInVisual : GroundCommandVisual<GroundCommandFadeOutIn>
{
    public override void Visualize(Battle battle) => StartRoutine(CoFadeInOut());

    private IEnumerator CoFadeInOut()
    {
        // The first flag notes that the script has asked for light, the second that darkness was
        // requested and must be undone.
        var (isInDue, isOutAsked) = (false, false);
        // Subscribed before the first delay, so an event raised during it or during the fade isn't
        // missed.
        Command.OnFadeInStart += OnDue;
        try
        {
            if (Command.DelayBeforeFadeOut > 0)
                yield return new WaitSeconds(Command.DelayBeforeFadeOut);
            // Set before the wait, so that finally brings the light back even if the routine ends
            // in the middle of the fade.
            isOutAsked = true;
            yield return new Answer(static done => UIManager.Instance.FadeInOrOut(false, done));
            ClosePause();
            while (!isInDue)
                yield return null;
            // A delay of 1 with frames of 0.25 waits four frames; zero or less waits none. When
            // time nearly stands still, unscaled time is counted, or the screen would stay black
            // as long as the pause lasts.
            for (var left = Command.VisualDelayFadeInStart; left > 0; left -= Time.Scale < 1e-4f ? Time.UnscaledDelta : Time.Delta)
                yield return null;
        }
        finally
        {
            Command.OnFadeInStart -= OnDue;
            // Whatever happens, the player doesn't stay in the dark.
            if (isOutAsked && UIManager.IsAlive)
                UIManager.Instance.FadeInOrOut(true);
        }

        // A named function, so that the same handler can be both added and removed.
        void OnDue(object? sender, EventArgs e) => isInDue = true;
    }

    /// <summary>
    /// Shared with the timeline, which calls it when its closing fade has ended. Does nothing if
    /// the pause screen isn't open.
    /// </summary>
    internal static void ClosePause()
    {
        if (UIManager.Instance.IsOpened<UIPause>())
            UIManager.Instance.Get<UIPause>()!.OnBack();
    }
}

/// <summary>A scene in the middle of a fight; the stage's script goes on after it.</summary>
public sealed class GroundCommandPlayTimelineVisual : GroundCommandVisual<GroundCommandPlayTimeline>
{
    public override void Visualize(Battle battle) => StartRoutine(CoVisualize(battle));

    /// <summary>However it ends, the script is told once.</summary>
    private void Finish(Battle battle)
    {
        // Only the handler of this same battle is told. If it is gone or runs another battle, the
        // command's Progress is cleared directly.
        if (Handler is BattleSceneHandler handler && handler.Battle == battle)
            handler.LogicComponent.Enter(input => input.FinishCutScene(Command));
        else
            Command.Progress = false;
    }

    private IEnumerator CoVisualize(Battle battle)
    {
        if (battle.CurrentFrame == 0)
            yield return null;
        AudioService.AllStopAudioSources();
        ResourceService.LoadAsync<TimelineDirector>(Command.TimelinePath, template =>
        {
            BGMPlayer.Instance.ForceStopExSkillBGM();
            // Each reason not to play still leads to Finish, or the script would go on waiting.
            // Finish needs only the command and the static Handler, so it works even when this
            // component has been destroyed.
            if (template == null || template.Timeline is null || battle.GameState == BattleLogicState.Finished || this == null)
                Finish(battle);
            else
                Play(battle, SceneObject.Instantiate(template));
        });
    }

    private void Play(Battle battle, TimelineDirector director)
    {
        Handler?.CancelBulletTime();
        UIManager.Instance.GetOrOpenAsync<UITimelinePlayer>(screen =>
        {
            // FadeInImmediately wins when both flags are set.
            if (Command.FadeInImmediately)
                UIManager.Instance.FadeInImmediately();
            else if (Command.FadeInWhenStart)
                UIManager.Instance.FadeInOrOut(true);
            // Taken before the timeline is initialized, so that the characters can return to the
            // poses they had in the fight.
            var poses = CharacterVisual.RememberPoses(Handler?.ActorComponent);
            screen.Initialize(director, director.Timeline, Command.CanSkip, true, true, Command.UseGameTime, () =>
            {
                CharacterVisual.ResumePoses(poses);
                Finish(battle);
            }, OnLastFrame);
        }, () =>
        {
            // The director was instantiated before the screen was asked for, so on this way out it
            // has to be removed here.
            Destroy(director.SceneObject);
            Finish(battle);
        });
    }

    private void OnLastFrame()
    {
        // Wins over FadeInWhenEnd: first dark, then light, and the pause screen is closed only
        // after the second fade.
        if (Command.FadeOutInWhenEnd)
            UIManager.Instance.FadeInOrOut(false,
                static () => UIManager.Instance.FadeInOrOut(true, GroundCommandFadeOutInVisual.ClosePause));
        else if (Command.FadeInWhenEnd)
            UIManager.Instance.FadeInOrOut(true, GroundCommandFadeOutInVisual.ClosePause);
    }
}

/// <summary>A short passage during which the player can do nothing.</summary>
public sealed class GroundCommandPlayTransitionVisual : GroundCommandVisual<GroundCommandPlayTransition>
{
    /// <summary>
    /// Doubles as the mark of a running passage: End does nothing once it is null, and a late load
    /// gives up on seeing that.
    /// </summary>
    private IDisposable? inputLock;
    private SceneObject? instance;
    private Battle? battle;

    public override void Visualize(Battle battle)
    {
        // Ends a passage that still runs while the battle field holds its own battle, which End
        // compares with the handler's.
        End();
        this.battle = battle;
        Handler?.CancelBulletTime();
        // Held from before the load, so the player is locked out during loading as well.
        inputLock = InputProtecter.Hold(InputLayer.Transition);
        Handler?.LogicComponent.Enter(static input => input.SetAutoUse(false));
        ResourceService.LoadAsync<SceneObject>("Timeline/" + Command.resourceName, template =>
        {
            if (this == null || inputLock == null)
                return;
            // A missing template leaves instance null, which leads to End below and so releases
            // the lock.
            instance = template == null ? null
                : SceneObject.Instantiate(template, Command.IsUI ? UIManager.Instance.screenRoot.Transform : null);
            if (instance?.GetComponent<TimelineDirector>() is TimelineDirector director)
                StartRoutine(CoPlay(director));
            else
                End();
        });
    }

    private IEnumerator CoPlay(TimelineDirector director)
    {
        // A director that plays on creation is already running and isn't started a second time.
        if (!director.PlayOnCreate)
            director.Play();
        yield return new WaitSeconds(director.Duration);
        End();
    }

    protected override void OnDestroy() => End();

    private void End()
    {
        // Lets End be called from the routine, from a new Visualize and from OnDestroy, with only
        // the first call taking effect.
        if (inputLock == null)
            return;
        inputLock.Dispose();
        inputLock = null;
        Destroy(instance);
        instance = null;
        if (Handler is not BattleSceneHandler handler || handler.Battle != battle || battle is null)
            return;
        // Visualize turned auto-use off; what comes back is the saved choice for this type of
        // battle.
        var isAuto = UIBattle.SavedAutoUse(battle.BattleType);
        handler.LogicComponent.Enter(input =>
        {
            input.FinishCutScene(Command);
            input.SetAutoUse(isAuto);
        });
    }
}

/// <summary>Somebody tells a story while the fight stands still.</summary>
public sealed class GroundCommandPlayScenarioVisual : GroundCommandVisual<GroundCommandPlayScenario>
{
    private Dictionary<int, int>? panelDepths;
    /// <summary>
    /// True exactly while this visual has time paused, so that each Pause gets one Resume.
    /// </summary>
    private bool isPlaying;

    public override void Visualize(Battle battle)
    {
        // Null or empty groups stop here, which is why the end of the scenario can read the first
        // one without a check.
        if (Command.ScenarioGroupIds is not { Length: > 0 } groups)
            return;
        Handler?.CancelBulletTime();
        AudioListenerManager.Instance.SetListenerAsUIMode(0);
        if (UIManager.Instance.IsOpened<UIBattle>())
            Screen!.SetSkillCardsOnScenarioStart(out panelDepths);
        StartRoutine(CoStartScenario(groups));
    }

    /// <summary>
    /// Waits until the UI layer's bit is set in the camera's culling mask; the shift binds tighter
    /// than the &amp;, so just that one bit is tested.
    /// </summary>
    private IEnumerator CoStartScenario(long[] groups)
    {
        // During a cut-in no screen is seen.
        while ((UIManager.Instance.DummyCamera.CullingMask & 1 << Layer.UI) == 0)
            yield return null;
        isPlaying = true;
        // Uses this as the key, and Resume must be given the same one.
        TimeScaleService.Pause(this, 0, 1);
        TaskManager.Instance.GetOrAddTask<ScenarioTask>().StartScenarioGroupContinuous(groups, OnPlayScenarioFinish, 0, true);
    }

    /// <summary>
    /// Destroyed in mid-story, the visual would otherwise leave the fight standing still.
    /// </summary>
    protected override void OnDestroy()
    {
        if (isPlaying)
            TimeScaleService.Resume(this);
    }

    private void OnPlayScenarioFinish()
    {
        if (!isPlaying)
            return;
        isPlaying = false;
        // The cards are put back only if they were changed at the start and the screen is still
        // open.
        if (panelDepths is Dictionary<int, int> depths && UIManager.Instance.IsOpened<UIBattle>())
            Screen!.SetSkillCardsOnScenarioEnd(depths);
        // Cleared so that a later scenario which starts without the battle screen doesn't reuse
        // these depths.
        panelDepths = null;
        TimeScaleService.Resume(this);
        UIManager.Instance.Close(nameof(UIScenarioNew));
        AudioListenerManager.Instance.SetListenerAsBattleMode(AudioListenerManager.DefaultAnimateDuration);
        // The world raid's event remembers what it has told.
        if (Task?.Battle is WorldRaidBattle raid && DataManager.Need<WorldRaidData>().TryGetSeasonInfo(raid.SeasonId, out var season)
            && season.EventContentId != 0)
            ZorvAccount.Instance.ScenarioHistory.SyncEventGroupHistoryDB(season.EventContentId, Command.ScenarioGroupIds![0]);
    }
}
