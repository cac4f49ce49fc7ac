/*
 * Shows a shared boss's health on the balloon, and the tags beside it. SetHp writes the number and
 * the bar at once and works out where the ring should end; Glide then moves the ring there over
 * time, and Show draws each step. PlayHpEnterAni relies on an earlier SetHp for its start and
 * target. The tag controller just switches objects as the balloon tells it.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>What is left of a shared boss: a number, a bar, and a ring on whose edge a handle rides.</summary>
public sealed class UIWorldRaidZoneBalloon_HpController : Behaviour
{
    private const float GaugeHandleMaxRotation = -360, HiddenAlpha = 0.02f;

    [Bind] public SceneObject HpSet = null!, GaugeObject = null!, GaugeHandle = null!;
    [Bind] public Label HPRateLabel = null!;
    [Bind] public Slider SliderGauge = null!;
    [Bind] public ShaderGaugeController GaugeController = null!;

    /// <summary>Straight without one.</summary>
    public Curve? LerpAnimationCurve;
    public float LerpAnimationDuration_EnterLobby = 1, LerpAnimationDuration_HpDecrease = 1;

    /// <summary>What stays blank at both ends of the ring.</summary>
    public float GaugeHandleDisableBorderAngle_Left, GaugeHandleDisableBorderAngle_Right;

    /// <summary>
    /// The start of a glide, and also the place where the ring's fill is kept while the object is
    /// disabled.
    /// </summary>
    private float fromFillAmount, toFillAmount;
    private Routine? glide;

    protected override void OnEnable() => GaugeController.FillAmount = fromFillAmount;

    protected override void OnDisable() => fromFillAmount = GaugeController.FillAmount;

    public void SetHpEnable(bool hpEnable, bool gaugeEnable)
    {
        HpSet.SetActive(hpEnable);
        if (HpSet.GetComponent<Widget>() is Widget widget)
            widget.Alpha = hpEnable ? 1 : HiddenAlpha;
        GaugeObject.SetActive(gaugeEnable);
    }

    /// <summary>Never reads 0 %.</summary>
    public void SetHp(long bossHp, long maxHp, bool fromZero, bool andPlay)
    {
        // Int128 keeps a large health from overflowing when multiplied by 100. For 1 of 1000 the
        // division gives 0, which is raised to 1; a maximum of 0 or less reads 1% too.
        HPRateLabel.Text = $"{Math.Max(1, maxHp <= 0 ? 0 : (long)((Int128)Math.Max(0, bossHp) * 100 / maxHp))}%";
        var share = WorldRaidTexts.Share(bossHp, maxHp);
        SliderGauge.Value = share;
        var (left, right) = (GaugeHandleDisableBorderAngle_Left, GaugeHandleDisableBorderAngle_Right);
        // Fits the share between the blank ends: with 0.1 on both sides, half health gives 0.1 +
        // 0.8 * 0.5 = 0.5, and full health 0.9.
        toFillAmount = left + (1 - left - right) * share;
        // Without fromZero the ring starts from what it shows now, so a new loss during a glide
        // makes no jump.
        fromFillAmount = fromZero ? left : GaugeController.FillAmount;
        if (fromZero)
            Show(left);
        if (andPlay)
            Glide(LerpAnimationDuration_HpDecrease);
    }

    public void PlayHpEnterAni()
    {
        SetHpEnable(true, true);
        Glide(LerpAnimationDuration_EnterLobby);
    }

    private void Glide(float seconds)
    {
        // Two glides at once would both write the ring.
        StopRoutine(glide);
        glide = StartRoutine(CoLerpIncrementGauge(seconds));
    }

    /// <summary>Ends with its time, wherever its curve does.</summary>
    private IEnumerator CoLerpIncrementGauge(float seconds)
    {
        // Unscaled time, so the glide doesn't depend on the game's speed. A duration of 0 skips
        // the loop and shows the target at once.
        for (var time = 0f; time < seconds; time += Time.UnscaledDelta)
        {
            var share = Math.Clamp(LerpAnimationCurve?.At(time / seconds) ?? time / seconds, 0, 1);
            Show(fromFillAmount + (toFillAmount - fromFillAmount) * share);
            yield return null;
        }
        Show(toFillAmount);
    }

    private void Show(float fill)
    {
        GaugeController.FillAmount = fill;
        // A quarter fill turns the handle by -90 degrees.
        GaugeHandle.Transform.LocalEuler = new Vector3(0, 0, fill * GaugeHandleMaxRotation);
        var border = GaugeHandleDisableBorderAngle_Right;
        GaugeHandle.SetActive(fill >= border && fill <= 1 - border);
    }
}

/// <summary>A time, a last boss, or a victory.</summary>
public sealed class UIWorldRaidZoneBalloon_TagController : Behaviour
{
    [Bind] public SceneObject AllTagObject = null!, TimeTag = null!, LastBossTag = null!, ClearCoverObject = null!, ClearCover = null!;
    [Bind] public Label RemainTime = null!;

    public void SetAllTagObjectEnable(bool tagEnable) => AllTagObject.SetActive(tagEnable);

    public void SetUIOnOff(bool timeTag, bool lastBossTag, bool clearCover)
    {
        SetTimeTagEnable(timeTag);
        LastBossTag.SetActive(lastBossTag);
        ClearCoverObject.SetActive(clearCover);
        ClearCover.SetActive(clearCover);
    }

    /// <summary>
    /// Apart from SetUIOnOff, since the balloon also puts out this tag alone when the season isn't
    /// open.
    /// </summary>
    public void SetTimeTagEnable(bool enable) => TimeTag.SetActive(enable);
}
