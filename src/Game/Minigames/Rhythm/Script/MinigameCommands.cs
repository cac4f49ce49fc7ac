/*
 * Carries out a stage's effects during a song: fever, guest figures, note speed, prop animations
 * and timelines. MinigameEventHandler calls ExecuteCommand on its commands in the order it
 * collected them. Loads and speed changes go on after the call has returned, so a later command
 * may begin before an earlier one is done; only MinigameCommandWaitSeconds holds up what follows.
 * Routines run on the command itself, where the handler stops them when a song starts.
 */
using System.Collections;

namespace Zorv.Minigames;

/// <summary>Something that a stage does while a song is played.</summary>
public abstract class MinigameCommandElement : Behaviour
{
    protected static MinigameRhythmLogicManager Game => MinigameRhythmLogicManager.Instance;

    public abstract void ExecuteCommand();
}

public sealed class MinigameCommandActivateFever : MinigameCommandElement
{
    /// <summary>The gauge must be fuller than this. 0 asks for nothing.</summary>
    public float FeverValueThreshold;

    public override void ExecuteCommand()
    {
        // The comparison is strict: with a threshold of 50 a gauge at 50 does nothing, one at 51
        // starts the fever. 0 is tested apart so that an empty gauge passes too.
        if (FeverValueThreshold == 0 || FeverValueThreshold < Game.Score.FeverValue)
            Game.ActivateFever(true);
    }
}

/// <summary>Another figure walks in place of the next note's.</summary>
public sealed class MinigameCommandChangeEnemy : MinigameCommandElement
{
    public float Probability;
    public string CharacterAddressablePath = "";

    public override void ExecuteCommand()
    {
        Log.Message($"{DateTime.Now}");
        // NextSingle gives 0 up to but not including 1, so a Probability of 1 always goes on and 0
        // never does.
        if (Probability <= Random.Shared.NextSingle())
            return;
        ResourceService.LoadAsync<MinigameNoteObject>(CharacterAddressablePath, figure =>
        {
            // The song may be over by now.
            if (figure == null || this == null)
                return;
            var guest = SceneObject.Instantiate(figure);
            guest.IsAdditionalEnemy = true;
            if (guest.UIResource == null)
                guest.UIResource = Game.Stage.NoteMark;
            Game.Stage.AdditionalNoteQueue.Enqueue(guest);
        });
    }
}

/// <summary>Notes come faster or more slowly; when they are due stays.</summary>
public sealed class MinigameCommandChangeGlobalSpeed : MinigameCommandElement
{
    public float SpeedMultiplier = 1;

    /// <summary>Seconds.</summary>
    public float TransitionTime;

    public override void ExecuteCommand() => StartRoutine(LerpGlobalSpeed(TransitionTime));

    private IEnumerator LerpGlobalSpeed(float duration)
    {
        var start = Game.GlobalSpeed;
        // Multiplies the speed found at the start, so runs add up: 1.5 takes 2 to 3, and a second
        // run takes 3 to 4.5.
        var target = SpeedMultiplier * start;
        for (var elapsed = 0f; elapsed <= duration; elapsed += Time.Delta)
        {
            // A duration of 0 takes the target at once, which avoids dividing 0 by 0.
            Game.GlobalSpeed = start + (target - start) * (duration == 0 ? 1 : Math.Clamp(elapsed / duration, 0, 1));
            yield return null;
        }
        // The loop can end on a frame that oversteps the duration, still short of the target; this
        // sets it exactly.
        Game.GlobalSpeed = target;
    }
}

public sealed class MinigameCommandPlayPropAni : MinigameCommandElement
{
    public int propKey;
    public string animationName = "";

    public override void ExecuteCommand()
    {
        Log.Message($"PlayPropAni: {DateTime.Now}");
        PropAnimationVisualManager.Instance.GetPoropAnimationVisual(propKey)?.PlayAnimation(animationName);
    }
}

public sealed class MinigameCommandPlayTimeline : MinigameCommandElement
{
    public string TimelinePath = "Timelines/Opening";

    public override void ExecuteCommand() => StartRoutine(CoVisualize());

    private IEnumerator CoVisualize()
    {
        var load = new Answer<TimelineDirector?>(done => ResourceService.LoadAsync(TimelinePath, done));
        yield return load;
        if (load.Value == null)
            yield break;
        var director = SceneObject.Instantiate(load.Value);
        UIManager.Instance.GetOrOpenAsync<UITimelinePlayer>(screen =>
            screen.Initialize(director, director.Timeline, canSkip: false, destroyDirectorAfterPlaying: true, pauseGame: false,
                applyTimeScale: false, stoppedAction: null, lastFrameAction: null));
    }
}

/// <summary>What follows it waits, also while the song rests.</summary>
public sealed class MinigameCommandWaitSeconds : MinigameCommandElement
{
    public float WaitTimeInSeconds;

    /// <summary>
    /// Delays nothing by itself. The handler recognises the type after this call and waits
    /// WaitTimeInSeconds of real time.
    /// </summary>
    public override void ExecuteCommand() => Log.Message($"WaitSeconds: {DateTime.Now}");
}
