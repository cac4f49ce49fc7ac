namespace Zorv.Network;

public enum TaskState
{
    None = 0,
    Started = 1,
    Running = 2,
    Error = 3,
    Stopped = 4,
    Failed = 5,
    Success = 6,
}

/// <summary>A routine that yields it goes on when the call has ended and its callback has run.</summary>
public abstract class AbstractNetworkTask : Behaviour, IWaitable
{
    private TaskState state;

    /// <summary>What the manager does for it once it is sent.</summary>
    internal Routine? Sending { get; set; }

    /// <summary>One that was never sent has nothing to wait for.</summary>
    public bool IsDone => Sending is null or { IsDone: true };

    public TaskState State
    {
        get => state;
        protected set
        {
            state = value;
            if (value is TaskState.Failed or TaskState.Success)
                Outcome = value;
        }
    }

    /// <summary>How it ended; null before. It stays when the task is stopped.</summary>
    internal TaskState? Outcome { get; private set; }

    public abstract void Execute();

    public void Stop()
    {
        StopAllRoutines();
        state = TaskState.Stopped;
        SceneObject.SetActive(false);
    }

    public void Finish() => MessagingSystem.Instance.QueueMessage(new NetworkTaskFinishedMessage(this));
}

public sealed class NetworkTaskFinishedMessage(AbstractNetworkTask task) : BaseMessage
{
    public AbstractNetworkTask Task { get; } = task;
}

/// <summary>The base of every result message.</summary>
public abstract class NetworkResponseMessage : BaseMessage
{
    protected NetworkResponseMessage(WebAPIErrorCode error = WebAPIErrorCode.None) => Error = error;

    public WebAPIErrorCode Error { get; set; }
}

/// <summary>Badges look again whether they are due.</summary>
public sealed class RedDotChangedMessage : BaseMessage;
