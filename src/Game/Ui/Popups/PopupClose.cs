using System.Collections;

namespace Zorv.Ui;

/// <summary>
/// On the ground behind a popup: a touch beside the popup does what its close button does, once the popup has come to rest.
/// The popup's own frame takes the touches on it.
/// </summary>
public sealed class PopupClose : Behaviour, ITouchHandler
{
    public ZorvButton? buttonX;

    /// <summary>What a touch does while that button isn't there. Without it, the player is told that there is no way back.</summary>
    public Action? Meanwhile { get; set; }

    private bool isClick;

    protected override void OnEnable()
    {
        // The screen's own opening animation.
        if (GetComponentInParent<UIBase>() is { ChangeUIAni: { Clip: AnimationClip clip } popupAni } && popupAni != null)
            StartRoutine(CoWait(clip.Length));
        else
            isClick = true;
    }

    protected override void OnDisable() => isClick = false;

    private IEnumerator CoWait(float seconds)
    {
        yield return new WaitSeconds(seconds);
        isClick = true;
    }

    void ITouchHandler.OnClick()
    {
        if (!isClick || !UIManager.CanInputLayer.CanInput)
            return;
        if (buttonX != null && buttonX.ActiveAndEnabled)
            buttonX.onClick.Execute();
        else if (Meanwhile is Action hurry)
            hurry();
        else
            UIManager.Instance.CanNotUseBackButtonToast();
    }
}
