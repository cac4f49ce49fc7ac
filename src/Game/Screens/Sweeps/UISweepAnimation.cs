/*
 * Carries the answer of a sweep over to its result screen. Each public Initialize wraps its answer
 * in a closure; the private one keeps that closure and holds back the mission toasts. When the
 * opening animation ends, or on the back button, ShowResult opens UISweepResult, runs the closure
 * on it and closes this screen, which lets the toasts through again.
 */
namespace Zorv.Screens;

/// <summary>Between the answer to a sweep and its results. Toasts of missions wait until it is over.</summary>
public sealed class UISweepAnimation : UIBase
{
    private Action<UISweepResult>? fill;
    private (ParcelKeyPair Parcel, long Current, long Wanted) target;

    public void Initialize(ContentType contentType, long stageId, ContentSweepResponseMessage message) =>
        Initialize(result => result.SetData(contentType, stageId, message));

    public void Initialize(TimeAttackDungeonSweepResponseMessage message) => Initialize(result => result.SetData(message));

    /// <summary>Of a raid or a minigame.</summary>
    public void Initialize(ParcelResultDB? result, List<List<ParcelInfo>> rewards) => Initialize(screen => screen.SetData(result, rewards));

    private void Initialize(Action<UISweepResult> fillResult)
    {
        fill = fillResult;
        // Copied now, so the result screen gets the counts as they stand at this call, whatever
        // the tooltip's target becomes meanwhile.
        target = (TooltipTargetParcel.Parcel, TooltipTargetParcel.CurrentCount, TooltipTargetParcel.TargetCount);
        ShowMissionToasts(false);
    }

    private static void ShowMissionToasts(bool on) => TaskManager.Instance.GetOrAddTask<ToastTask>().CanShowMissionToast = on;

    public override void OnEndOpenAnimation()
    {
        base.OnEndOpenAnimation();
        if (fill != null)
            ShowResult();
    }

    /// <summary>Skips to what was won.</summary>
    public override void OnAndroidBackButton() => ShowResult();

    public void ShowResult()
    {
        if (fill is not Action<UISweepResult> fillResult)
        {
            UIManager.Instance.Close(this);
            return;
        }
        // Emptied before the screen opens: after an early back press the end of the animation does
        // nothing, and another ShowResult only closes this screen.
        fill = null;
        UIManager.Instance.OpenAsync<UISweepResult>(result =>
        {
            // The target goes first, because fillResult counts each run's pieces of it.
            result.SetTarget(target.Parcel, target.Current, target.Wanted);
            fillResult(result);
        }, _ => UIManager.Instance.Close(this), refused: () => UIManager.Instance.Close(this));
    }

    public override void OnClosed()
    {
        base.OnClosed();
        ShowMissionToasts(true);
    }
}
