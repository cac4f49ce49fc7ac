/*
 * Switches an inventory screen between a one-row strip and a grid, which show the same kind of
 * object and share curSelected. The close button of either list leads to the other one: its Close
 * calls back into this class, which loads the other list's row template, fills it, opens it and
 * then folds. That order matters, because a list can't create rows before its template is there.
 * Going back from an open grid folds it first and leaves the screen once the clip's length has
 * passed.
 */
using System.Collections;

namespace Zorv.Ui;

/// <summary>An inventory that is a strip of one row until it is unfolded into a grid.</summary>
public abstract class UIAssetObjectInventory<T> : UIBase where T : AssetObjectBase
{
    [Bind(Optional = true)] public ZorvButton? LevelUpButton, LimitBreakButton, TranscendenceButton, SkillButton, EnchantButton;
    [Bind(Optional = true)] public ClipPlayer? GridControlAni;
    [Bind(Optional = true)] public SceneObject? ItemEmptyIndicator, ItemNotEmptyIndicator;
    public bool NeedGridAnimation = true;

    /// <summary>
    /// Server id handed to both lists whenever they are filled. 0 means no choice: the strip then
    /// selects its first entry, the grid nothing.
    /// </summary>
    protected long curSelected;

    private UIAssetObjectList_1D<T>? gridClosed;
    private UIAssetObjectList_2D<T>? gridOpen;

    public UIAssetObjectList_1D<T>? GridClosed => UIService.GetComponentInChildren(this, ref gridClosed);

    public UIAssetObjectList_2D<T>? GridOpen => UIService.GetComponentInChildren(this, ref gridOpen);

    /// <summary>
    /// Null without a clip player or a clip; callers test for that before they animate.
    /// </summary>
    private AnimationClip? GridClip => GridControlAni == null ? null : GridControlAni.Clip;

    protected override void OnCreate()
    {
        base.OnCreate();
        // Fold starts the clip only while the player is disabled, so a player left enabled here
        // would block the first fold.
        if (GridControlAni != null)
            GridControlAni.Enabled = false;
        OnClick(LevelUpButton, OnClickLevelUpButton);
        OnClick(LimitBreakButton, OnClickLimitBreakButton);
        OnClick(TranscendenceButton, OnClickTranscendenceButton);
        OnClick(SkillButton, OnClickSkillButton);
        OnClick(EnchantButton, OnClickEnchantButton);
        // The strip's close button is wired to the unfolding handler and the grid's to the folding
        // one.
        if (GridClosed is UIAssetObjectList_1D<T> strip)
            strip.SetCallbackListener(OnClickCloseButtonOfItemGridClosed, OnClickFilterCallback, OnClickSortCallback);
        if (GridOpen is UIAssetObjectList_2D<T> grid)
            grid.SetCallbackListener(OnClickCloseButtonOfItemGridOpen, OnClickFilterCallback, OnClickSortCallback);
    }

    /// <summary>
    /// The buttons are optional bindings, so a screen that lacks one simply doesn't get its
    /// handler.
    /// </summary>
    private static void OnClick(ZorvButton? button, Action action)
    {
        if (button != null)
            button.onClick.Add(action);
    }

    /// <summary>Fills both lists.</summary>
    public abstract void SetData(long selected);

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        SetData(curSelected);
        if (GridClosed is UIAssetObjectList_1D<T> strip)
            strip.Open();
    }

    public override void OnBack()
    {
        // Cleared before the grid closes, because the folding handler fills the strip with this
        // value.
        curSelected = 0;
        // Without an open grid or a clip player there is nothing to fold, and the screen is left
        // at once.
        if (GridOpen is not { IsOpen: true } grid || GridControlAni == null)
        {
            base.OnBack();
            return;
        }
        // Close clears the grid's IsOpen and calls OnClickCloseButtonOfItemGridOpen, which starts
        // the fold. A second OnBack during the wait therefore takes the direct way out above.
        grid.Close();
        if (GridClip is AnimationClip clip)
            StartRoutine(CoBack(clip.Length));
    }

    private IEnumerator CoBack(float seconds)
    {
        yield return new WaitSeconds(seconds);
        base.OnBack();
    }

    protected virtual void OnClickLevelUpButton() => UIManager.Instance.OpenPopupForUnderConstruction();

    protected virtual void OnClickLimitBreakButton() => UIManager.Instance.OpenPopupForUnderConstruction();

    protected virtual void OnClickTranscendenceButton() => UIManager.Instance.OpenPopupForUnderConstruction();

    protected virtual void OnClickSkillButton() => UIManager.Instance.OpenPopupForUnderConstruction();

    protected virtual void OnClickEnchantButton() => UIManager.Instance.OpenPopupForUnderConstruction();

    /// <summary>Folds the grid into the strip.</summary>
    protected virtual void OnClickCloseButtonOfItemGridOpen()
    {
        if (GridClosed is not UIAssetObjectList_1D<T> strip)
            return;
        strip.LoadUnit(() =>
        {
            // Filled before it is opened, so that Open resets the scroll position over the new
            // content.
            strip.SetData(curSelected);
            strip.Open();
            ShowGrowthButtons(ZorvAccount.Instance.EquipmentInventory.Count > 0);
            Fold(strip.MyRootObject, GridOpen is UIAssetObjectList_2D<T> grid ? grid.MyRootObject : null, true);
        });
    }

    /// <summary>Unfolds the strip into the grid.</summary>
    protected virtual void OnClickCloseButtonOfItemGridClosed()
    {
        if (GridOpen is not UIAssetObjectList_2D<T> grid)
            return;
        grid.LoadUnit(() =>
        {
            grid.SetData(curSelected);
            grid.Open();
            ShowGrowthButtons(false);
            Fold(grid.MyRootObject, GridClosed is UIAssetObjectList_1D<T> strip ? strip.MyRootObject : null, false);
        });
    }

    /// <summary>
    /// The growth buttons go with the strip: unfolding hides them, and folding brings them back if
    /// there is equipment.
    /// </summary>
    private void ShowGrowthButtons(bool isShown)
    {
        foreach (var button in new[] { LevelUpButton, LimitBreakButton, TranscendenceButton, SkillButton, EnchantButton })
            Utility.SetActive(button, isShown);
    }

    private void Fold(SceneObject? shown, SceneObject? hidden, bool isReverse)
    {
        // With the animation on, shown and hidden go unused and only the direction counts. Without
        // it the two root objects are switched directly.
        if (NeedGridAnimation)
        {
            // An enabled player means that no further fold is started on top.
            if (GridClip is AnimationClip clip && !GridControlAni!.Enabled)
                StartRoutine(CoFold(clip.Name, isReverse));
            return;
        }
        if (shown != null)
            shown.SetActive(true);
        if (hidden != null)
            hidden.SetActive(false);
    }

    private IEnumerator CoFold(string clipName, bool isReverse)
    {
        // Playing starts at the end of the frame, after the handler has filled and opened the
        // list.
        yield return WaitEndOfFrame.Instance;
        yield return Utility.PlayAnimationYield(GridControlAni!, clipName, isReverse, null);
    }

    protected virtual void OnClickFilterCallback() => UIManager.Instance.OpenPopupForUnderConstruction();

    protected virtual void OnClickSortCallback() => UIManager.Instance.OpenPopupForUnderConstruction();

    protected virtual void OnClickSortingOrderCallback()
    {
        // Only a list whose object is active is filled again here. The other gets fresh data from
        // its folding handler when it is next shown.
        if (GridClosed is { SceneObject.ActiveSelf: true } strip)
            strip.LoadUnit(() => strip.SetData(curSelected));
        if (GridOpen is { SceneObject.ActiveSelf: true } grid)
            grid.LoadUnit(() => grid.SetData(curSelected));
    }
}
