namespace Zorv.Presentation;

/// <summary>
/// Asks the handler that has a stage for it to play the scripted scene at `Path`. The callbacks get its director, or null when there is
/// nothing to play.
/// </summary>
public abstract class TimelineHandleMessage(
    string path, bool canSkip, bool destroyAfterPlaying, Action<TimelineDirector?>? onPlayed, Action<TimelineDirector?>? onStopped,
    Action<TimelineDirector?>? onLastFrameReached)
    : BaseMessage
{
    public string Path { get; } = path;
    public bool CanSkip { get; } = canSkip;
    public bool DestroyAfterPlaying { get; } = destroyAfterPlaying;

    /// <summary>Also when there is nothing to play: loading screens wait for it.</summary>
    public Action<TimelineDirector?>? OnPlayed { get; } = onPlayed;
    public Action<TimelineDirector?>? OnStopped { get; } = onStopped;
    public Action<TimelineDirector?>? OnLastFrameReached { get; } = onLastFrameReached;
}

/// <summary>Before a fight. `battleStartAction` begins it, once, however the scene ends.</summary>
public sealed class EngageTimelineMessage(
    string path, bool canSkip, bool destroyAfterPlaying, Action<TimelineDirector?>? onPlayed, Action<TimelineDirector?>? onStopped,
    Action<TimelineDirector?>? onLastFrameReached, Action<TimelineDirector?>? battleStartAction)
    : TimelineHandleMessage(path, canSkip, destroyAfterPlaying, onPlayed, onStopped, onLastFrameReached)
{
    public Action<TimelineDirector?>? BattleStartAction { get; } = battleStartAction;
}

/// <summary>After a victory.</summary>
public sealed class VictoryTimelineMessage(string path, bool canSkip, bool destroyAfterPlaying, Action<TimelineDirector?>? onPlayed,
    Action<TimelineDirector?>? onStopped)
    : TimelineHandleMessage(path, canSkip, destroyAfterPlaying, onPlayed, onStopped, null);
