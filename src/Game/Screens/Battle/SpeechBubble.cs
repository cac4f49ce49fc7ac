/*
 * Shows a skill's name floating at a target, fades it after a set time and hands the bubble back
 * to the UIHPBar that lent it. Initialize must come before the object is enabled, since OnEnable
 * starts the fade routine, which uses the tween found there. Both the routine's end and OnDisable
 * go through Unload.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>Names a skill over its user, for a moment.</summary>
public sealed class SpeechBubble : Behaviour
{
    [Bind] public Label label = null!;

    private WidgetFloater floater = null!;
    private TweenAlpha tweenAlpha = null!;
    private DepthGroup? depths;
    private UIHPBar? parent;

    public float ViewZ => floater != null ? floater.ViewZ : float.MaxValue;

    public void Initialize(Transform target, Vector3 worldOffset, UIHPBar owner)
    {
        // A bubble is lent before it is seen for the first time.
        parent = owner;
        floater = GetComponent<WidgetFloater>()!;
        tweenAlpha = GetComponent<TweenAlpha>()!;
        var row = ConstData.CombatData;
        floater.Initialize(target, worldOffset,
            new(row.PublicSpeechBubbleOffsetX, row.PublicSpeechBubbleOffsetY, row.PublicSpeechBubbleOffsetZ));
    }

    public void SetData(SkillExcel excel) => label.Text = DataManager.Need<LocalizeEtcData>().GetSkillName(excel.LocalizeSkillId);

    public void UpdateDepth(int bias) => (depths ??= new DepthGroup(SceneObject)).Move(bias);

    protected override void OnEnable() => StartRoutine(CoShow());

    private IEnumerator CoShow()
    {
        // A lent bubble may still carry the faded state of its last use, so the tween is rewound
        // and sampled at 0 first.
        tweenAlpha.Stop();
        tweenAlpha.ResetToBeginning();
        tweenAlpha.Sample(0);
        yield return new WaitSeconds(ConstData.CombatData.PublicSpeechDuration);
        tweenAlpha.PlayForward();
        yield return new WaitSeconds(tweenAlpha.Duration);
        Unload();
    }

    protected override void OnDisable()
    {
        StopAllRoutines();
        Unload();
    }

    /// <summary>Once for each time that it was lent.</summary>
    public void Unload()
    {
        var lender = parent;
        // Cleared before the call, so that a disable caused by UnloadWidget comes back here, finds
        // null and returns nothing twice.
        parent = null;
        if (lender != null)
            lender.UnloadWidget(this);
    }
}
