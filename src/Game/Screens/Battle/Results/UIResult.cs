/*
 * Plays one of two banners. ShowStart resets both and runs a routine that waits, plays the clip,
 * calls back and closes the screen, while ShowVictory only switches to the other banner and plays
 * its clip.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>A banner over the field: "start", after which it closes itself, or "victory", which stays.</summary>
public sealed class UIResult : UIBase
{
    [Bind] public SceneObject Start = null!, Victory = null!;

    public ClipPlayer startAnimation = null!, victoryAnimation = null!;

    /// <summary>Seconds before "start" appears.</summary>
    public float StartShowDelay = 0.5f;

    private Action? onUIShowEnd;
    private Routine? startRoutine;

    /// <summary>Called again, it begins anew.</summary>
    public void ShowStart(Action? onUIShowEnd)
    {
        this.onUIShowEnd = onUIShowEnd;
        startAnimation.Stop();
        victoryAnimation.Stop();
        Start.SetActive(false);
        Victory.SetActive(false);
        // Without this a second call would leave two routines running, and the callback and the
        // closing would come twice.
        StopRoutine(startRoutine);
        startRoutine = StartRoutine(CoShowStart());
    }

    private IEnumerator CoShowStart()
    {
        yield return new WaitSeconds(StartShowDelay);
        Start.SetActive(true);
        startAnimation.Play();
        yield return startAnimation.Wait();
        startRoutine = null;
        // The callback runs before the closing, so the banner is still open while it does its
        // work.
        onUIShowEnd?.Invoke();
        UIManager.Instance.Close(this);
    }

    public void ShowVictory()
    {
        Start.SetActive(false);
        Victory.SetActive(true);
        victoryAnimation.Play();
    }

    public override void SampleOpened() => ShowStart(null);
}
