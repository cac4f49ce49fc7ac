/*
 * Adds the change back from a second form to what a figure shows. ReactTo answers the release with
 * a timeline instead of the base reaction, and when a battle finishes during a change, StandAs
 * puts the figure straight into the animator controller of the form it should end in: index 0 for
 * the first form, 1 for the other.
 */
namespace Zorv.Presentation;

/// <summary>Has a scene for the way back from her other form.</summary>
public sealed class FormConversionReleaseCharacterVisual : CharacterVisual
{
    public Timeline? FormConversionReleasePlayableAsset;

    /// <summary>Brings the other form.</summary>
    public SkillSlot FormConversionSkill;

    private protected override bool ReactTo(Character fighter, ActionChangedEventArgs snapshot)
    {
        switch (snapshot.Behavior)
        {
            case BehaviorType.ReleaseFormConversion:
                // Idle is set before the timeline is started on top of it.
                AnimationController?.PlayAnimation(BehaviorType.Idle, ActionState.Default, 0, false);
                SkillTimelinePlayer?.PlayPublicSkill(FormConversionReleasePlayableAsset);
                return true;
            case BehaviorType.MoveToFormationBeacon:
                SayAllMoveOn();
                // The base reaction is not asked here, although false is returned.
                return false;
            default:
                return base.ReactTo(fighter, snapshot);
        }
    }

    /// <summary>The battle may end in the middle of a change.</summary>
    protected override void SetFormConversionIdleMotionInBattleFinished()
    {
        if (Character is not Character fighter)
            return;
        // A release under way ends in form 0; a conversion skill under way, or a form already
        // converted, ends in form 1.
        if (fighter.CurrentBehavior == BehaviorType.ReleaseFormConversion)
            StandAs(0);
        else if (fighter.CurrentAction is TimelineSkillAction action
            && (action.SkillSlot == FormConversionSkill || fighter.FormToConvert is { IsFormConversed: true }))
            StandAs(1);
    }

    private void StandAs(int form)
    {
        // A missing form leaves the figure as it is, and one that already has the right controller
        // does not start its idle again.
        if (Animator == null || AnimationControlOfFormList is not List<AnimatorController> forms || form >= forms.Count
            || Animator.Controller == forms[form])
            return;
        Animator.Controller = forms[form];
        AnimationController?.PlayAnimation(BehaviorType.Idle, ActionState.Default, 0, false);
    }
}
