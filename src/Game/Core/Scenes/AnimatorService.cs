namespace Zorv.Core;

public static class AnimatorService
{
    /// <summary>During a blend: whether an event comes from the state that is being left.</summary>
    public static bool IsPrevBlendAnimationEvent(Animator? animator, ClipEvent ev) =>
        animator != null && animator.Next.Clip is AnimationClip next && ev.Clip != next;

    public static bool IsCurrentState(Animator animator, int fullPathHash) => animator.Current.PathHash == fullPathHash;

    public static bool IsCurrentState(Animator animator, string stateName) => animator.Current.IsName(stateName);
}
