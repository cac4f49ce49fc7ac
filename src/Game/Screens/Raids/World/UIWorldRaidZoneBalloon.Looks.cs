/*
 * Draws a balloon from its CurrentAppearState and takes it there by clip. SetUI sets covers, tags
 * and health for a state at rest, while PlayAni runs the clip that Announce noted in AniInfo. In
 * the middle of that clip ParcelAniEvent_SetCurrentTag changes the tag and lets the health grow.
 * SetAniCurrentAppearStateLastFrame skips all this and goes straight to the end.
 */
using BossAppearState = Zorv.Accounts.WorldRaidObject.BossAppearState;

namespace Zorv.Screens;

// What a balloon looks like in each state, and its way there.
public sealed partial class UIWorldRaidZoneBalloon
{
    /// <summary>
    /// Needs SetBossInfo first, which finds groupInfo. Both pictures get the same texture, so
    /// SetPhaseChangeMode can swap them without loading anything.
    /// </summary>
    public void SetPortrait()
    {
        UIService.SetUITexture(BossPortrait, groupInfo?.WorldBossParcelPortrait, "");
        UIService.SetUITexture(DisableBossPortrait, groupInfo?.WorldBossParcelPortrait, "");
    }

    public void StartFloatingTween() => FloatingTween.PlayForward();

    public void StopFloatingTween()
    {
        FloatingTween.Stop();
        FloatingTween.ResetToBeginning();
    }

    public void SetUI()
    {
        SetLockCoverOnOff(CurrentAppearState == BossAppearState.Ready);
        SetHpControllerOnOff(CurrentAppearState == BossAppearState.World, true);
        SetTagCollection(CurrentAppearState);
        SetClearCoverDim(CurrentAppearState == BossAppearState.Clear);
        // Without an entry for the boss the comparison with null is false, and the effect stays
        // off.
        Utility.SetActive(FX_MaxParticipant, CurrentAppearState == BossAppearState.World
            && Raid.GetWorldBossDB(bossGroupId)?.Participants > ConstData.CombatData.WORLDBOSSBATTLEVERYHIGH);
    }

    public void SetLockCoverOnOff(bool lockCover) => LockCover.SetActive(lockCover);

    /// <summary>Nothing can be done there any more.</summary>
    public void SetClearCoverDim(bool isClearTagEnable) =>
        ClearCoverDim.SetActive(isClearTagEnable && !Raids.ContainScenarioBoss(bossGroupId));

    public void SetLightCover(bool isEnable, float startAlphaValue)
    {
        LightCover.SceneObject.SetActive(isEnable);
        LightCover.Alpha = startAlphaValue;
    }

    public void SetHpControllerOnOff(bool hpSetEnable, bool hpGaugeEnable) => HpController.SetHpEnable(hpSetEnable, hpGaugeEnable);

    public void SetTagCollectionOnOff(bool timeTag, bool lastBossTag, bool clearTag, bool tagEnable)
    {
        TagCollection.SetAllTagObjectEnable(tagEnable);
        TagCollection.SetUIOnOff(timeTag, lastBossTag, clearTag);
    }

    public void SetTagCollection(BossAppearState state)
    {
        SetTagCollectionOnOff(state == BossAppearState.World, state == BossAppearState.Scenario, state == BossAppearState.Clear, true);
        // Stopped for every state, so that a repeated call doesn't leave two countdowns writing to
        // one label.
        StopRoutine(countdown);
        if (state == BossAppearState.World)
            SetRemainTime();
    }

    // Health.

    /// <summary>Grows from nothing, at once or in the middle of the clip that brings him.</summary>
    public void SetHpOnEnter(long bossHp)
    {
        // This only sets the ring to its start. When a clip is due, the growth waits for
        // ParcelAniEvent_SetCurrentTag, so NeedPlay must be settled before this call.
        HpController.SetHp(bossHp, groupInfo?.WorldBossHP ?? 0, fromZero: true, andPlay: false);
        if (!AniInfo.NeedPlay)
            HpController.PlayHpEnterAni();
    }

    public void SetHpOnSync(long bossHp, bool fromZero, bool andPlay) =>
        HpController.SetHp(bossHp, groupInfo?.WorldBossHP ?? 0, fromZero, andPlay);

    // Clips.

    public void PlayAni() => Utility.PlayAnimation(UIAni, AniInfo.AniName, false);

    /// <summary>Called in the middle of a clip.</summary>
    public void ParcelAniEvent_SetCurrentTag()
    {
        SetTagCollection(CurrentAppearState);
        if (AniInfo.AniType == BossAppearState.World)
            HpController.PlayHpEnterAni();
    }

    /// <summary>As if all had been watched to the end.</summary>
    public void SetAniCurrentAppearStateLastFrame()
    {
        if (!IsPlayable)
            return;
        // Stopped first, or the running clip would write over the sampled pose.
        UIAni.Stop();
        if (ClipOf(CurrentAppearState) is AnimationClip clip)
            Utility.SampleAnimation(UIAni, clip.Name, 1);
        // Last, so that the covers and tags follow the state and not what the clip has left.
        SetUI();
    }

    public void SetPhaseChangeMode()
    {
        PhaseChangeMode = true;
        BossPortrait.SceneObject.SetActive(false);
        DisableBossPortrait.SceneObject.SetActive(true);
    }
}
