namespace Zorv.Presentation;

/// <summary>For clips that do one thing, when the timeline reaches them.</summary>
internal sealed class StartAction(Action onStart, Action? onGraphStop = null) : TimelineBehaviour
{
    protected override void OnPlay(TimelineDirector director) => onStart();

    protected override void OnGraphStop(TimelineDirector director) => onGraphStop?.Invoke();
}
