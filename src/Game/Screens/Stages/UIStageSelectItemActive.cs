/*
 * Fills one stage row, whose ItemList holds the open face at index 0 and the locked face at index
 * 1. Initialize has to come first, because it stores the stage and the open flag that
 * CheckLockObjectActivation and the unlock and clear animations read. The animating methods start
 * their effect and return its length in seconds, so that a caller can wait that long; 0 means
 * there is nothing to wait for.
 */
using System.Numerics;

namespace Zorv.Screens;

/// <summary>A stage in a list. It has two faces: one for when it can be entered, and one for before.</summary>
public sealed class UIStageSelectItemActive : Behaviour
{
    [Bind] public StageOpenConditionController stageOpenConditionController = null!;
    [Bind] public StageSelectListItem[] ItemList = [];

    public CampaignStageInfo? StageInfo { get; private set; }

    public bool isOpen { get; private set; }

    public void Initialize(CampaignStageInfo stageData, CampaignStageHistoryDB? history, bool open)
    {
        StageInfo = stageData;
        isOpen = open;
        for (var i = 0; i < ItemList.Length; i++)
        {
            // The flag is true for face 0 of an open stage only; a locked stage passes false to
            // both faces.
            ItemList[i].Initialize(stageData, history, open && i == 0);
            ItemList[i].SceneObject.SetActive(i == (open ? 0 : 1));
        }
        stageOpenConditionController.SceneObject.SetActive(open);
        stageOpenConditionController.PrepareAnimation(isLocked: false);
    }

    public void CheckLockObjectActivation()
    {
        if (isOpen && StageInfo != null)
            stageOpenConditionController.CheckForCampaign(StageInfo);
    }

    public bool CheckNewStageUnlocked() => stageOpenConditionController.NeedDirecting;

    // Each gives the seconds that it takes.

    public float PlayUnlockAnimation() => isOpen ? stageOpenConditionController.PlayAnimation() : 0;

    public float PlayClearAnimation() => isOpen ? ItemList[0].PlayClearAnimation() : 0;

    public float Disappear()
    {
        if (GetComponent<ClipPlayer>() is not ClipPlayer player)
            return 0;
        player.Play("UIAni_StageListItemFadeout");
        return player.Clip?.Length ?? 0;
    }

    public float MoveUp(float delay, Vector3 from, Vector3 to)
    {
        if (GetComponent<TweenPosition>() is not TweenPosition tween)
            return 0;
        tween.Delay = delay;
        tween.From = from;
        tween.To = to;
        tween.ResetToBeginning();
        tween.PlayForward();
        // The wait covers the delay too: a delay of 0.2 and a tween of 0.3 seconds give 0.5.
        return delay + tween.Duration;
    }
}
