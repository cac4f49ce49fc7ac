/*
 * Shows the new level with a continue button that can be left out. Initialize must run before the
 * opening animation ends, because CoOpenAnimation then reads the flag it stored. The button and
 * the Android back button both lead to OnClickContinue, unless another back action is set.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>Tells of a new account level.</summary>
public sealed class UILevelUpPopup : UIBase
{
    [Bind] public Label levelLabel = null!;
    [Bind] public SceneObject continueObject = null!;
    [Bind] public UIOpenedContents opened = null!;

    private Action? callBack;
    private bool isContinueEnable;

    /// <summary>Among other results it is left by their buttons, and has none of its own.</summary>
    public void Initialize(long level, bool isContinueEnable, Action? cb)
    {
        levelLabel.Text = $"{level}";
        this.isContinueEnable = isContinueEnable;
        callBack = cb;
        // Stays hidden during the animation; CoOpenAnimation shows it afterwards if it is wanted.
        continueObject.SetActive(false);
        // Clears the lines of an earlier use, so TellOpenedSince has to be called after
        // Initialize.
        opened.Show([]);
    }

    /// <summary>Where no victory tells what the new level has opened.</summary>
    public void TellOpenedSince(int oldLevel) => opened.ShowOpenedBy(0, oldLevel, ZorvAccount.Instance.AccountInfo.Level);

    protected override void OnCreate()
    {
        base.OnCreate();
        if (continueObject.GetComponentInChildren<ZorvButton>(includeInactive: true) is ZorvButton button)
            button.onClick.Set(OnClickContinue);
    }

    public override IEnumerator CoOpenAnimation(bool close, Action? endAction, bool isBack)
    {
        yield return base.CoOpenAnimation(close, endAction, isBack);
        continueObject.SetActive(isContinueEnable);
    }

    private void OnClickContinue()
    {
        // The popup is left first, so the callback runs after OnBack has been called.
        OnBack();
        callBack?.Invoke();
    }

    public override void OnAndroidBackButton()
    {
        if (!IsAnimationEnd)
            return;
        (androidBackButtonAction ?? OnClickContinue)();
    }

    public override void Sample() => Initialize(12, true, null);

    public override void SampleOpened() =>
        opened.Show([ScreenLooks.Localize("UI_Popup_OpenCondition_Arena"), ScreenLooks.Localize("UI_Popup_OpenCondition_Craft")]);
}
