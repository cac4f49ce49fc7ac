/*
 * Swaps the crowd between standing and jumping whenever fever starts or ends, and plays a figure's
 * effects by index. The crowd listens from OnStart until the unsubscribe request or its own
 * destruction, whichever comes first.
 */
namespace Zorv.Minigames;

/// <summary>Those that listen: they stand, and jump in fever.</summary>
public sealed class MinigameRhythmCrowdController : Behaviour
{
    [Bind] public SceneObject CHR_Idle = null!;
    [Bind] public SceneObject CHR_Fever = null!;

    protected override void OnStart()
    {
        MinigameRhythmLogicManager.BroadcastActivateFever += Show;
        MinigameRhythmLogicManager.RequestUnsubscribeEvents += Leave;
    }

    private void Show(bool isFever)
    {
        CHR_Fever.SetActive(isFever);
        CHR_Idle.SetActive(!isFever);
    }

    /// <summary>
    /// May run twice, by request and from OnDestroy; removing a handler that is already gone does
    /// nothing.
    /// </summary>
    private void Leave()
    {
        MinigameRhythmLogicManager.BroadcastActivateFever -= Show;
        MinigameRhythmLogicManager.RequestUnsubscribeEvents -= Leave;
    }

    protected override void OnDestroy() => Leave();
}

/// <summary>A figure's movements call for effects by their numbers.</summary>
public sealed class MinigameRhythmCharacterAnimationEventReceiver : Behaviour
{
    public ParticleEffect[] AnimationFXs = [];

    /// <summary>
    /// Replaces the templates by copies under this figure, in the same order, so the indexes still
    /// fit.
    /// </summary>
    protected override void OnCreate() => AnimationFXs = [.. AnimationFXs.Select(effect => SceneObject.Instantiate(effect, Transform))];

    public void PlayAnimationFx(int index)
    {
        if (index >= 0 && index < AnimationFXs.Length)
            AnimationFXs[index].Play();
    }
}
