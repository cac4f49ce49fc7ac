/*
 * Turns a press that outlasts `TriggerDelay` into a drag, in which the bone eases toward the
 * finger and, once it lifts, back to rest. `OnPress` starts `CoTrigger`, which raises `isUpdating`
 * and starts `CoMoveBone`; `OnDrag` only moves the goal, `destLocalPos`. Lifting the finger just
 * lowers the two flags, so `CoMoveBone` goes on to its way back by itself. It blocks her
 * interaction from its start until `Release`, which comes at its end or from `OnDisable`.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>A part of her that follows a finger that holds it, and springs back.</summary>
public sealed class SpineDragIK : Behaviour, ITouchHandler
{
    /// <summary>Squared: a shorter way can't be seen.</summary>
    private const float Near = 5e-5f;

    public SpineCharacter? SpineController;

    /// <summary>Plays while she is held.</summary>
    public SpineClip? IngClip;
    public SpineClip? EndClip;
    public Transform? Bone;

    /// <summary>Its place at rest, as are the bounds, in the frame of `Bone`'s parent.</summary>
    public Vector3 OrigLocalPos;
    public Vector3 BoneCenterOffset;
    public Vector3 MinLocalPos;
    public Vector3 MaxLocalPos;

    /// <summary>Shares of the way that it goes each frame.</summary>
    public float FollowDragSpeed01;
    /// <summary>
    /// Must be above 0: otherwise the way back never ends and the block on her stays.
    /// </summary>
    public float FollowReleaseSpeed01;

    /// <summary>Seconds that a finger rests before it holds her: shorter touches are touches.</summary>
    public float TriggerDelay = 0.5f;

    private Vector3 destLocalPos;
    private Vector2 screenPos;
    private bool isPressing, isUpdating;
    private Routine? routine, triggerRoutine;

    protected override void OnCreate()
    {
        if (SpineController == null)
            SpineController = SceneObject.GetComponentInParent<SpineCharacter>();
        destLocalPos = OrigLocalPos;
    }

    void ITouchHandler.OnPress(bool isDown)
    {
        // The way back still blocks interaction, so a press during it is refused and doesn't cut
        // it short.
        isPressing = isDown && SpineController is SpineCharacter held && held.IsInteractive() && held.IsIdle(true);
        isUpdating = false;
        if (!isPressing)
            return;
        StopMoving();
        FindFinger();
        StopRoutine(triggerRoutine);
        triggerRoutine = StartRoutine(CoTrigger());
    }

    void ITouchHandler.OnDrag(Vector2 way)
    {
        FindFinger();
        UpdateDestLocalPos();
    }

    private void FindFinger()
    {
        if (Input.Touches is [var touch, ..])
            screenPos = touch.Position;
    }

    private void StopMoving()
    {
        StopRoutine(routine);
        // Only a movement that was started can have left the bone elsewhere; clearing `routine`
        // makes a second call harmless.
        if (routine != null && Bone != null)
            Bone.LocalPosition = OrigLocalPos;
        routine = null;
    }

    private IEnumerator CoTrigger()
    {
        for (var pressedAt = Time.Now; isPressing && !isUpdating;)
        {
            if (Time.Now - pressedAt >= TriggerDelay)
            {
                // The flag comes first: while it is false `UpdateDestLocalPos` does nothing, and
                // `CoMoveBone` would go straight to the way back. The goal is set before the
                // movement starts, so that it doesn't head for an old one.
                isUpdating = true;
                StopMoving();
                UpdateDestLocalPos();
                routine = StartRoutine(CoMoveBone());
                yield break;
            }
            yield return null;
        }
    }

    private void UpdateDestLocalPos()
    {
        if (!isUpdating || Bone is not { Parent: Transform parent })
            return;
        // The finger's point takes the bone's depth before it goes into the parent's frame. Only X
        // and Y are bounded: with bounds of -1 and 1, an X of 1.4 becomes 1.
        var local = parent.ToLocal(InterfaceRoot.ScreenToWorld(screenPos) with { Z = Bone.Position.Z }) + BoneCenterOffset;
        destLocalPos = new Vector3(Math.Clamp(local.X, MinLocalPos.X, MaxLocalPos.X), Math.Clamp(local.Y, MinLocalPos.Y, MaxLocalPos.Y),
            local.Z);
    }

    private IEnumerator CoMoveBone()
    {
        if (SpineController is not SpineCharacter held || Bone is not Transform bone)
            yield break;
        held.BlockInteraction(this, true);
        held.StopAllMasks(false);
        held.PlaySpineClip(IngClip);
        while (isUpdating)
        {
            Approach(bone, destLocalPos, FollowDragSpeed01);
            yield return null;
        }
        held.StopSpineClipMask(IngClip);
        held.PlaySpineClip(EndClip);
        while (Approach(bone, OrigLocalPos, FollowReleaseSpeed01))
            yield return null;
        Release();
    }

    /// <summary>False once it is there.</summary>
    private static bool Approach(Transform bone, Vector3 goal, float share)
    {
        // `Near` means a distance of about 0.007. A share alone would never quite arrive, so the
        // last step sets the goal itself.
        var isFar = Vector3.DistanceSquared(bone.LocalPosition, goal) >= Near;
        bone.LocalPosition = isFar ? Vector3.Lerp(bone.LocalPosition, goal, Math.Clamp(share, 0, 1)) : goal;
        return isFar;
    }

    private void Release()
    {
        if (SpineController is not SpineCharacter held || held == null)
            return;
        held.BlockInteraction(this, false);
        // While she is inactive the return waits for her next enabling, unless another action
        // already waits there.
        if (held.ActiveAndEnabled)
            held.ReturnToIdle();
        else
            held.OnetimeActionOnEnable ??= () => held.ReturnToIdle();
    }

    /// <summary>A player that leaves in the middle finds her idle again.</summary>
    protected override void OnDisable()
    {
        // Read before `StopMoving`, which clears `routine`. True on the way back too, when the
        // block still has to be lifted.
        var wasHeld = routine is { IsDone: false };
        isPressing = false;
        isUpdating = false;
        StopMoving();
        destLocalPos = OrigLocalPos;
        if (!wasHeld || SpineController == null)
            return;
        SpineController.StopSpineClipMask(IngClip);
        Release();
    }
}
