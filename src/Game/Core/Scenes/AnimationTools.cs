namespace Zorv.Core;

/// Plays all clips of its object together.
public sealed class AnimationPlaySameTime : Behaviour
{
    private ClipPlayer? ani;

    protected override void OnCreate() => ani = GetComponent<ClipPlayer>();

    protected override void OnStart()
    {
        if (ani == null)
            return;
        // Clips of one layer would stop each other.
        for (var i = 0; i < ani.Clips.Count; i++)
        {
            ani[ani.Clips[i].Name]!.Layer = i;
            ani.Play(ani.Clips[i].Name);
        }
    }
}

/// Plays the default clip once on real time, whatever the game's time does.
public sealed class AnimationPlayUnscaled : Behaviour
{
    private ClipPlayer? ani;
    private float elapsedTime;

    public ClipPlayer? Ani
    {
        get
        {
            if (ani == null && (ani = GetComponentInChildren<ClipPlayer>(includeInactive: true)) != null)
                ani.Enabled = false;
            return ani;
        }
    }

    public void Play()
    {
        if (Ani != null)
            elapsedTime = 0;
    }

    protected override void OnEnable()
    {
        if (Ani is { PlayOnCreate: true })
            Play();
    }

    protected override void Update()
    {
        if (Ani is not { Clip: { } clip } player || player[clip.Name] is not { } state || elapsedTime >= state.Length)
            return;
        elapsedTime += Time.UnscaledDelta;
        (state.Enabled, state.Weight, state.NormalizedTime) = (true, 1, elapsedTime / state.Length);
        player.Sample();
    }
}

public static class AnimatorService
{
    /// The event comes from the state that is being left.
    public static bool IsPrevBlendAnimationEvent(Animator? animator, AnimationClip from) => animator != null && animator.Next.Clip is { } next && next != from;

    public static bool IsCurrentState(Animator animator, int fullPathHash) => animator.Current.PathHash == fullPathHash;

    public static bool IsCurrentState(Animator animator, string stateName) => animator.Current.IsName(stateName);
}
