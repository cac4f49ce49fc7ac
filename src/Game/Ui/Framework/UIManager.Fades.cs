/*
 * Fades a cover in front of the screens and away again, so that loading and swapping happen out of
 * sight. CoFadeInOrOut plays one direction and then runs the caller's action;
 * CoOpenLoadingUIWithFadeOut fades out, opens UILoading behind the cover and removes the cover
 * once that is open. Both hold the back key through isAndroidBackable meanwhile.
 */
using System.Collections;

namespace Zorv.Ui;

/// <summary>The cover between two screens.</summary>
public sealed partial class UIManager
{
    /// <summary>
    /// Numbers the fades. If fade in 4 is still waiting when fade out 5 begins, 4 no longer matches
    /// at its end and leaves the cover alone.
    /// </summary>
    private int fades;
    private UIWaiting? waiting;

    public void FadeInOrOut(bool isFadeIn, Action? actionAfter = null) => StartRoutine(CoFadeInOrOut(isFadeIn, actionAfter));

    /// <summary>After a fade out the cover stays. One that has begun since then has the cover for itself.</summary>
    public IEnumerator CoFadeInOrOut(bool isFadeIn, Action? inEnd)
    {
        var own = ++fades;
        isAndroidBackable = false;
        if (!isFadeIn)
            PrepareWaiting();
        FadeInOutTween.SceneObject.SetActive(true);
        FadeInOutTween.Play(isFadeIn);
        FadeInOutTween.ResetToBeginning();
        yield return new WaitRealSeconds(FadeInOutTween.Duration);
        if (isFadeIn && own == fades)
            FadeInOutTween.SceneObject.SetActive(false);
        try
        {
            inEnd?.Invoke();
        }
        catch
        {
            // What should have come behind the cover does not.
            FadeInOutTween.SceneObject.SetActive(false);
            throw;
        }
        finally
        {
            // Gives the back key back even when the action throws. A routine that goes on after
            // the fade, such as Co_LoadingOnBack, has to take it away again.
            isAndroidBackable = true;
        }
    }

    /// <summary>By the fade between two screens or by the loading screen.</summary>
    public bool IsCovered => FadeInOutTween.SceneObject.ActiveSelf || IsOpened(nameof(UILoading));

    /// <summary>None before the first loading picture has come.</summary>
    private UIWaiting? PrepareWaiting()
    {
        // Created once and under the cover's own transform, so that it comes and goes with the
        // cover.
        if (waiting == null && UILoading.Image != null && ResourceService.Load<Template>(UIWaiting.Address) is Template template)
            waiting = template.Create(FadeInOutTween.Transform).GetComponent<UIWaiting>();
        return waiting;
    }

    public void FadeInImmediately()
    {
        FadeInOutTween.SceneObject.SetActive(false);
        if (IsOpened(nameof(UIPause)))
            Get(nameof(UIPause))!.OnBack();
    }

    public void FadeOutImmediately()
    {
        FadeInOutTween.SceneObject.SetActive(true);
        Cover();
    }

    private void Cover()
    {
        // Stopped first, or a tween still running would move the factor away from 0, the covered
        // end.
        FadeInOutTween.Stop();
        FadeInOutTween.Factor = 0;
        FadeInOutTween.Sample(0);
    }

    public IEnumerator CoOpenLoadingUIWithFadeOut(Action? afterUIOpenedAction, Action? afterFadeOutAction)
    {
        isAndroidBackable = false;
        var isOpen = false;
        try
        {
            PrepareWaiting()?.ShowNow();
            FadeInOutTween.SceneObject.SetActive(true);
            FadeInOutTween.PlayReverse();
            FadeInOutTween.ResetToBeginning();
            yield return new WaitRealSeconds(FadeInOutTween.Duration);
            // The wait counts real seconds and not the tween's steps, so the cover is set to its
            // end here.
            Cover();
            afterFadeOutAction?.Invoke();
            CanInputLayer[InputLayer.UIOpen] = false;
            opening = null;
            yield return CoOpen(nameof(UILoading), null, _ =>
            {
                isOpen = true;
                FadeInOutTween.SceneObject.SetActive(false);
                afterUIOpenedAction?.Invoke();
            }, null);
        }
        finally
        {
            isAndroidBackable = true;
            // Nothing took its place.
            if (!isOpen && this != null)
                FadeInOutTween.SceneObject.SetActive(false);
        }
    }
}
