namespace Zorv.Core;

/// <summary>
/// Plays the usual clip of the animation below it once in real time, whatever the game's time does, and holds its last pose.
/// </summary>
public sealed class AnimationPlayUnscaled : Behaviour
{
    private ClipPlayer? ani;
    private float elapsedTime;

    public ClipPlayer? Ani
    {
        get
        {
            if (ani == null && (ani = GetComponentInChildren<ClipPlayer>(true)) != null)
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
        if (Ani == null || (ani!.Clip ?? ani.Clips.FirstOrDefault()) is not AnimationClip clip || ani[clip.Name] is not ClipState state
            || elapsedTime >= state.Length)
            return;
        elapsedTime += Time.UnscaledDelta;
        state.Enabled = true;
        state.NormalizedTime = elapsedTime / state.Length;
        ani.Sample();
    }
}
