using System.Collections;

namespace Zorv.Screens;

/// <summary>
/// Stands before the lobby until a touch anywhere has brought the day's reward. The lobby closes it when it is `Complete`.
/// </summary>
public abstract class AttendanceBoard : UIBase
{
    [Bind] public ZorvButton tapArea = null!;

    private bool isTapped;

    public bool Complete { get; protected set; }

    protected override void OnCreate()
    {
        base.OnCreate();
        tapArea.onClick.Add(() => isTapped = true);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // The lobby loads behind the cover.
        if (UIManager.Instance.FadeInOutTween.SceneObject.ActiveSelf)
            UIManager.Instance.FadeInOrOut(true);
        StartRoutine(CoPlay());
    }

    protected abstract IEnumerator CoPlay();

    protected IEnumerator CoAwaitTap()
    {
        for (isTapped = false; !isTapped;)
            yield return null;
    }

    /// <summary>A sample has neither server nor lobby: its touch ends it.</summary>
    protected bool CloseSample()
    {
        if (ZorvAccount.Instance.AccountInfo.SessionKey != null)
            return false;
        UIManager.Instance.Close(this);
        return true;
    }

    /// <summary>There is nothing to decide here: a player that wants to go on gets her reward as well.</summary>
    public override void OnBack()
    {
        if (Complete)
            base.OnBack();
        isTapped = true;
    }
}
