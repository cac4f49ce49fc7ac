/*
 * Shows the skill cost of a battle as a bar, a number and effects, and marks fever time. Init
 * takes over the battle's card manager; without one, Refresh does nothing. Refresh passes the
 * manager's cost to UpdateProgressVar and then lets UpdateFeverTime weigh the manager's fever flag
 * against the one set by ShowFeverTimeByGroundCommand. Both steps work by difference: fields keep
 * what was last shown, so that tweens and effects start only on a change.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>What the player may spend on skills: a bar of whole units, and their number.</summary>
public sealed class UISkillCostGauge : Behaviour
{
    [Bind(Optional = true)] public SceneObject? FeverUIObject, FeverFXObject, RegenBanObject;
    [Bind] public Slider ProgressBar = null!;
    [Bind(Optional = true)] public SceneObject[] FullFXObjects = [];
    [Bind] public Label CostLabel = null!;

    private readonly List<Tween> uITweeners = [];
    /// <summary>
    /// prevCost is the whole cost of the last update and tells which units are new; shownCost is
    /// what the label says. It starts at -1, so that a first cost of 0 is written too.
    /// </summary>
    private int prevCost, shownCost = -1;
    private bool prevFever, feverTimeByGroundCommand, feverTimeBySkillManager, isActiveFullFx;

    public PlayerSkillCardManager? skillCardManager { get; set; }

    public void Init(UIBattle uiBattle)
    {
        prevCost = 0;
        prevFever = false;
        feverTimeByGroundCommand = false;
        feverTimeBySkillManager = false;
        skillCardManager = uiBattle.SkillCardManager;
        uITweeners.Clear();
        CostLabel.SceneObject.GetComponents(uITweeners);
        UpdateProgressVar(0, ConstData.CombatData.EchelonMaxCommonCost, true);
        ShowFeverObjects(false);
    }

    /// <summary>A story or a lesson covers the bar, but not the thumb's glow.</summary>
    public bool ShowThumb(bool isShown)
    {
        if (ProgressBar.Thumb is Transform thumb && thumb != null)
            thumb.SceneObject.SetActive(isShown);
        return true;
    }

    /// <summary>A share that is seen to grow: in each picture it does so by less than a pixel, and would be drawn anew for that.</summary>
    public static float Whole(float share)
    {
        // Steps of 1/500: a share of 1/3 gives 166.67 steps, is cut to 166 and returned as 0.332.
        const float pixels = 500;
        return MathF.Floor(share * pixels) / pixels;
    }

    public void Refresh()
    {
        if (skillCardManager is not PlayerSkillCardManager manager)
            return;
        UpdateProgressVar(manager.CurCost, manager.MaxCost, !manager.IsRegenBan);
        UpdateFeverTime();
    }

    public void SetActiveFullFx(bool isActive)
    {
        // Either way the effects go dark here; with the flag set, UpdateProgressVar lights them as
        // units fill.
        isActiveFullFx = isActive;
        foreach (var full in FullFXObjects)
            full.SetActive(false);
    }

    public void UpdateProgressVar(float curCost, float maxCost, bool canRegen)
    {
        if (RegenBanObject != null)
            RegenBanObject.SetActive(!canRegen);
        ProgressBar.Value = maxCost > 0 ? Whole(curCost / maxCost) : 0;
        var whole = (int)curCost;
        if (whole != shownCost)
            CostLabel.Text = (shownCost = whole).ToString(CultureInfo.InvariantCulture);
        if (whole > prevCost)
        {
            foreach (var tween in uITweeners)
            {
                tween.ResetToBeginning();
                tween.PlayForward();
            }
        }
        if (isActiveFullFx)
        {
            // Index i stands for unit i + 1. With prevCost 2 and curCost 4.3 the objects 2 and 3
            // are lit, the units gained since the last call. prevCost must therefore move on only
            // after this loop.
            for (var i = 0; i < FullFXObjects.Length; i++)
                FullFXObjects[i].SetActive(i + 1 <= curCost && i >= prevCost);
        }
        prevCost = whole;
    }

    // Times in which cost comes faster.

    private void UpdateFeverTime()
    {
        var isFever = skillCardManager!.IsFeverTime;
        // Only Init clears feverTimeBySkillManager, so the manager's fever restarts the tweens
        // once per Init; later ones take the branch below and just show the objects.
        if (isFever && !feverTimeBySkillManager)
        {
            feverTimeBySkillManager = prevFever = true;
            PresentFever();
        }
        else if (!prevFever && (isFever || feverTimeByGroundCommand))
        {
            ShowFeverObjects(true);
            prevFever = true;
        }
        // Two sources can hold the fever, and the objects go dark only when neither does.
        if (prevFever && !isFever && !feverTimeByGroundCommand)
        {
            ShowFeverObjects(false);
            prevFever = false;
        }
    }

    public void ShowFeverTimeByGroundCommand(bool show)
    {
        feverTimeByGroundCommand = show;
        if (show)
            PresentFever();
    }

    private void PresentFever()
    {
        ShowFeverObjects(true);
        foreach (var tween in FeverUIObject?.GetComponentsInChildren<Tween>(includeInactive: true) ?? [])
        {
            tween.ResetToBeginning();
            tween.PlayForward();
        }
    }

    private void ShowFeverObjects(bool isShown)
    {
        if (FeverUIObject != null)
            FeverUIObject.SetActive(isShown);
        if (FeverFXObject != null)
            FeverFXObject.SetActive(isShown);
    }
}
