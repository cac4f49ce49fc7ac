/*
 * Puts a fighter on a vehicle and takes her off again. Getting off happens at once in
 * ApplyInteractionWithTSS, while getting on runs in CoGetOn, which hides her, waits, checks that
 * the ride still holds, then seats and shows her. PlayTSSInteractAnimation picks the rider's
 * motion from the vehicle's behaviour, first when she is seated and then whenever it is called.
 */
using System.Collections;

namespace Zorv.Presentation;

/// <summary>How she gets on a vehicle, and what she does there.</summary>
public partial class CharacterVisual
{
    public virtual void ApplyInteractionWithTSS(CharacterInteractWithTSSEventArgs snapshot)
    {
        if (All.FindActor(snapshot.TSSEntityId) is not TSSVisual vehicle)
            return;
        if (!snapshot.IsInteract)
        {
            ShowBar(true);
            Transform.SetParent(null);
            ForceSyncTransform();
            return;
        }
        // This also turns away a second call while CoGetOn still waits, since she is inactive
        // then.
        if (!SceneObject.ActiveInHierarchy)
            return;
        // The rider is hidden meanwhile, and what she does then stands still.
        (GameMain.IsAlive ? (Behaviour)GameMain.Instance : TaskManager.Instance).StartRoutine(CoGetOn(vehicle));
        AudioController?.OnTSS();
    }

    private void ShowBar(bool isShown)
    {
        if (HPBar != null)
            HPBar.SceneObject.SetActive(isShown);
    }

    private IEnumerator CoGetOn(TSSVisual vehicle)
    {
        SceneObject.SetActive(false);
        // The bar stays hidden for the whole ride, until she gets off or the ride falls through.
        ShowBar(false);
        var row = DataManager.Need<CharacterData>().GetTacticSupportSystem(vehicle.Character!.CharacterId);
        if (!row.IsEmpty)
        {
            if (!string.IsNullOrEmpty(row.GetOnStartEffectPath))
                ParticleManager.Instance.PlayEffect(row.GetOnStartEffectPath, Transform, false, new ParticleManager.ParticleInterrupt(),
                    addChild: false);
            // The delay is in frames: 15 at 30 per second wait half a second. An empty row skips
            // the wait.
            yield return new WaitSeconds(row.CharacterInteractionStartDelay / (float)Battle!.GameTime.FramePerSecond);
        }
        // The routine runs on another object, so it goes on even if she is destroyed during the
        // wait.
        if (this == null)
            yield break;
        if (vehicle == null || Character is not { IsInteractWithTSS: true })
        {
            // The rider is off again, or there is nothing to ride on.
            SceneObject.SetActive(true);
            ShowBar(true);
            yield break;
        }
        // Seated before she is shown, so she doesn't appear at her old place.
        vehicle.Seat(Transform);
        SceneObject.SetActive(true);
        if (!row.IsEmpty && !string.IsNullOrEmpty(row.GetOnEndEffectPath))
            ParticleManager.Instance.PlayEffect(row.GetOnEndEffectPath, Transform, false, new ParticleManager.ParticleInterrupt(),
                addChild: true);
        // Must follow the activation above, as the method returns at once for an inactive rider.
        PlayTSSInteractAnimation(vehicle.Character.CurrentBehavior, vehicle.Character.CurrentActionState);
    }

    /// <summary>The rider shoots while the vehicle fights.</summary>
    public void PlayTSSInteractAnimation(BehaviorType tssBehavior, ActionState actionState)
    {
        if (!SceneObject.ActiveSelf || AnimationController is not CharacterAnimationController motions)
            return;
        var isFighting = TSSVisual.IsFighting(tssBehavior, actionState);
        // The right motion already runs, and playing it again would restart it.
        if (motions.LastAnimatorState == (isFighting ? AnimatorStateName.TSSInteractAttack : AnimatorStateName.TSSInteractIdle))
            return;
        Animator?.SetBool("ApplyIK", false);
        motions.PlayAnimation(BehaviorType.TSSInteract, isFighting ? ActionState.Phase01 : ActionState.Default, 0, false);
        CharacterEffectPlayer?.ClearInterruptEffectByActionChangeListener();
    }
}
