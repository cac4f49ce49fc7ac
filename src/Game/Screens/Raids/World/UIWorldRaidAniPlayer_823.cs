/*
 * Runs a place with two bosses and the button that swaps them once both are beaten. Each arrival
 * resets the swap in CheckAllClear, gives balloons and background their starting look in Prepare,
 * and then plays the usual pass. PhaseChange later flips CurrentPhase, and from then on a refresh
 * only keeps the chosen balloon visible and starts no pass. CheckAllClear comes first on arrival
 * because it drops the marks that a swap during an earlier visit left on the balloons.
 */
using System.Collections;
using BossAppearState = Zorv.Accounts.WorldRaidObject.BossAppearState;

namespace Zorv.Screens;

/// <summary>A place with two bosses. When both are beaten, the player may look at one or the other.</summary>
public sealed class UIWorldRaidAniPlayer_823 : UIWorldRaidAniPlayer
{
    private const string ToFirst = "UIAni_WorldRaid_Location_823_PhaseChange_2to1", ToSecond = "UIAni_WorldRaid_Location_823_PhaseChange_1to2";
    private const string Finally = "UIAni_WorldRaid_Location_823_EN0002_Finally", Create = "UIAni_WorldRaid_Location_823_EN0002_Create",
        FirstCreate = "UIAni_WorldRaid_Location_823_EN0001_Create";
    private const float Veil = 0.02f;

    [Bind] public UIWorldRaidZoneBalloon balloon01 = null!, balloon02 = null!;
    [Bind] public Widget LineEffectWidget = null!;
    [Bind] public SceneObject Gear = null!, FX_Effect = null!;
    [Bind] public ClipPlayer ParcelAnimation = null!;
    [Bind] public ZorvButton PhaseChangeButton = null!;

    /// <summary>
    /// True only while Prepare runs on the first arrival. A refresh finds it false, so
    /// SetBalloonUIPrevState then treats the player as one who has been here before.
    /// </summary>
    private bool firstSeasonEnter;

    public enum ClearBossPhase { None, Phase01, Phase02 }

    /// <summary>None until the player has swapped them.</summary>
    public ClearBossPhase CurrentPhase { get; private set; }

    /// <summary>
    /// A new array at each read, in a fixed order: ParcelAniEvent_SetCurrentTag relies on balloon01
    /// being at 0 and balloon02 at 1.
    /// </summary>
    private UIWorldRaidZoneBalloon[] Both => [balloon01, balloon02];

    private bool AreCleared => Array.TrueForAll(Both, static balloon => balloon.CurrentAppearState == BossAppearState.Clear);

    protected override void OnCreate() => PhaseChangeButton.onClick.Add(PhaseChange);

    public override IEnumerator Co_PlayOnEnterLobby(Action? callback)
    {
        using (InputProtecter.Hold(InputLayer.Animation))
        {
            CheckAllClear();
            firstSeasonEnter = !Seen.GetPlayedLocationAnimation();
            // Stored before the pass, so a first visit that is cut short still counts as seen.
            // Prepare uses the answer read just above.
            if (firstSeasonEnter)
                Seen.SetPlayedLocationAnimation();
            Prepare();
            firstSeasonEnter = false;
            lobby?.SetWorldBossHpOnEnter();
            yield return CoPlayPass(false);
        }
        callback?.Invoke();
    }

    /// <summary>The balloon stands so already.</summary>
    protected override void ShowBefore(UIWorldRaidZoneBalloon balloon)
    {
    }

    public override void StartPlayOnRefresh(bool exceptCheck, Action? cb)
    {
        Prepare();
        // PhaseChangeMode_BossAppear holds the last choice made through SetBalloonAppear, so a
        // refresh doesn't bring the other boss back.
        if (CurrentPhase == ClearBossPhase.None)
            base.StartPlayOnRefresh(exceptCheck, cb);
        else
            foreach (var balloon in Both)
                balloon.SceneObject.SetActive(balloon.PhaseChangeMode_BossAppear);
    }

    private void Prepare()
    {
        foreach (var balloon in Both)
            SetBalloonUIPrevState(balloon);
        SetBackground();
    }

    // Two beaten ones.

    public void PhaseChange()
    {
        if (!AreCleared)
            return;
        // None counts as the second boss, because CheckAllClear shows balloon02. The first press
        // therefore leads to Phase01 with the 2to1 clip, the next to Phase02 with 1to2, and so on
        // in turn.
        var toFirst = CurrentPhase != ClearBossPhase.Phase01;
        // The marks and the phase change before the clip starts, so a refresh in the middle of it
        // already finds the new choice.
        SetBalloonAppear(toFirst, !toFirst);
        CurrentPhase = toFirst ? ClearBossPhase.Phase01 : ClearBossPhase.Phase02;
        StartRoutine(CoSwap(toFirst ? ToFirst : ToSecond));
    }

    private IEnumerator CoSwap(string clip)
    {
        // The hold lasts until the clip has finished, as it is released when the routine ends.
        using var hold = InputProtecter.Hold(InputLayer.Animation);
        yield return Utility.PlayAnimationYield(ParcelAnimation, clip, false, null);
    }

    private void CheckAllClear()
    {
        CurrentPhase = ClearBossPhase.None;
        var areCleared = AreCleared;
        // The zones are told false as well as true, so the mode ends once the bosses are no longer
        // both beaten.
        foreach (var zone in lobby?.WorldRaidZones ?? [])
            zone.IsPhaseChangeMode = areCleared;
        foreach (var balloon in Both)
        {
            balloon.PhaseChangeMode = false;
            balloon.PhaseChangeMode_BossAppear = false;
            if (areCleared)
                balloon.SetPhaseChangeMode();
        }
        PhaseChangeButton.SceneObject.SetActive(areCleared);
        if (areCleared)
            SetBalloonAppear(false, true);
    }

    private void SetBalloonAppear(bool isBalloon01Appear, bool isBalloon02Appear)
    {
        foreach (var (balloon, isShown) in new[] { (balloon01, isBalloon01Appear), (balloon02, isBalloon02Appear) })
        {
            balloon.PhaseChangeMode_BossAppear = isShown;
            balloon.SetTagCollectionOnOff(false, false, true, isShown);
        }
    }

    /// <summary>Called by the place's clips.</summary>
    public void ParcelAniEvent_SetCurrentTag(int index)
    {
        // The clips count from 1: index 2 reaches Both[1], which is balloon02. Other numbers are
        // ignored.
        if (index is 1 or 2)
            Both[index - 1].ParcelAniEvent_SetCurrentTag();
    }

    // Looks.

    private void SetBalloonUIPrevState(UIWorldRaidZoneBalloon balloon)
    {
        // The cover goes on even when there is no clip to play; what follows is only for a balloon
        // whose clip is still to come.
        balloon.SetLightCover(true, Veil);
        if (!balloon.AniInfo.NeedPlay)
            return;
        balloon.SetLockCoverOnOff(false);
        switch (balloon.CurrentAppearState)
        {
            case BossAppearState.Ready:
                balloon.SetHpControllerOnOff(false, true);
                break;
            case BossAppearState.World:
                balloon.SetHpControllerOnOff(false, true);
                balloon.SetTagCollectionOnOff(true, false, false, false);
                break;
            case BossAppearState.Clear:
                balloon.SetHpControllerOnOff(false, true);
                balloon.SetTagCollectionOnOff(false, true, false, true);
                break;
            // On a later visit this clip starts from the World tag with the first switch on. On
            // the first visit the second switch is on instead, and the clip becomes Create, which
            // has to happen before CoPlayPass starts.
            case BossAppearState.Scenario when balloon.AniInfo.AniName == Finally:
                balloon.SetHpControllerOnOff(!firstSeasonEnter, false);
                balloon.SetTagCollection(BossAppearState.World);
                balloon.SetTagCollectionOnOff(!firstSeasonEnter, firstSeasonEnter, false, true);
                // The player never saw this boss whole.
                if (firstSeasonEnter)
                    balloon.AniInfo.AniName = Create;
                break;
            // A Scenario boss with any other clip matches no case and keeps its tags and health
            // display as they stand.
            case BossAppearState.Scenario when balloon.AniInfo.AniName == FirstCreate:
                balloon.SetHpControllerOnOff(false, true);
                balloon.SetTagCollectionOnOff(false, true, false, false);
                break;
        }
    }

    private void SetBackground()
    {
        // The background is left as it is as long as either balloon has a clip to play.
        if (Array.Exists(Both, static balloon => balloon.AniInfo.NeedPlay))
            return;
        var (first, second) = (balloon01.CurrentAppearState, balloon02.CurrentAppearState);
        // The first boss goes before the second. If it is in World or Scenario, the lines get
        // 0.56, with gear and effect on. Otherwise a second boss in Scenario gives 0.56 with the
        // gear off. Both beaten give 0.29 with gear and effect off. Anything else, such as first
        // Clear and second World, gives 0.02 with both on.
        var isFirstActive = first is BossAppearState.World or BossAppearState.Scenario;
        var isSecondActive = !isFirstActive && second == BossAppearState.Scenario;
        var isOver = !isFirstActive && !isSecondActive && AreCleared;
        LineEffectWidget.Alpha = isFirstActive || isSecondActive ? 0.56f : isOver ? 0.29f : 0.02f;
        Gear.SetActive(!isSecondActive && !isOver);
        FX_Effect.SetActive(!isOver);
    }
}
