namespace Zorv.Presentation;

/// <summary>Stands in the battle's scene and plays what messages of its kind ask for.</summary>
public abstract class TimelineHandlerBase<T> : Behaviour where T : TimelineHandleMessage
{
    /// <summary>What is being played.</summary>
    protected T? Message { get; private set; }

    protected TimelineDirector? Director { get; private set; }

    protected override void OnCreate()
    {
        this.Hear<T>(PlayTimeline);
        this.Hear<TimelineSkipMessage>(_ =>
        {
            if (Message != null && Director is { ActiveAndEnabled: true })
                OnTimelineSkipped();
        });
    }

    private void PlayTimeline(T message)
    {
        Message = message;
        Director = null;
        ResourceService.LoadAsync<TimelineDirector>(message.Path, template =>
        {
            // Another one was asked for meanwhile, or the battle has been left.
            if (Message != message || this == null)
                return;
            if (template == null)
            {
                Message = null;
                PlayNothing(message);
                return;
            }
            Director = SceneObject.Instantiate(template, Transform);
            Director.Played += director => message.OnPlayed?.Invoke(director);
            Play(message, Director);
        });
    }

    protected abstract void PlayNothing(T message);

    protected abstract void Play(T message, TimelineDirector director);

    protected abstract void OnTimelineSkipped();

    /// <summary>The play is over; the message's sender is told once.</summary>
    protected virtual void OnStopped()
    {
        var message = Message;
        Message = null;
        message?.OnStopped?.Invoke(Director);
    }

    protected void Forget() => Message = null;
}

/// <summary>Plays the scene before a fight, on the screen that can skip it, and begins the fight.</summary>
public sealed class EngageTimelineHandler : TimelineHandlerBase<EngageTimelineMessage>
{
    private EngageTimelineMessage? started;

    protected override void PlayNothing(EngageTimelineMessage message)
    {
        message.OnPlayed?.Invoke(null);
        StartBattle(message);
        message.OnLastFrameReached?.Invoke(null);
    }

    protected override void Play(EngageTimelineMessage message, TimelineDirector director) =>
        UIManager.Instance.GetOrOpenAsync<UITimelinePlayer>(
        screen => screen.Initialize(director, director.Timeline, message.CanSkip, message.DestroyAfterPlaying, false, false, OnStopped,
            () => EndOf(message)), () => PlayNothing(message));

    private void EndOf(EngageTimelineMessage message)
    {
        StartBattle(message);
        message.OnLastFrameReached?.Invoke(Director);
    }

    private void StartBattle(EngageTimelineMessage message)
    {
        if (started == message)
            return;
        started = message;
        message.BattleStartAction?.Invoke(Director != null ? Director : null);
    }

    protected override void OnTimelineSkipped()
    {
        if (TimeLinePlayer.Instance.IsPlayingOn(Director!))
            EndOf(Message!);
        else if (Director!.State != DirectorState.Stopped)
            // Its scene was cleared: the battle is being left.
            Forget();
    }

    /// <summary>A scene that had to wait for another one, or whose director is gone, never reaches its last moment.</summary>
    protected override void OnStopped()
    {
        if (this == null)
            return;
        if (Message is EngageTimelineMessage message)
            StartBattle(message);
        base.OnStopped();
        if (UIManager.IsAlive && UIManager.Instance.GameCamera is Camera camera && camera != null)
            camera.GetComponent<GroundCamera>()?.ResetLocation();
    }
}

/// <summary>Plays the scene after a victory; its last picture stays.</summary>
public sealed class VictoryTimelineHandler : TimelineHandlerBase<VictoryTimelineMessage>
{
    protected override void PlayNothing(VictoryTimelineMessage message)
    {
        message.OnPlayed?.Invoke(null);
        message.OnStopped?.Invoke(null);
    }

    protected override void Play(VictoryTimelineMessage message, TimelineDirector director)
    {
        director.Stopped += _ => OnStopped();
        director.Play();
    }

    protected override void OnTimelineSkipped() => Director!.SceneObject.SetActive(false);
}
