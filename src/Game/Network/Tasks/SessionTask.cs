using System.Collections;

namespace Zorv.Network;

/// <summary>
/// The base of every request: builds a packet, waits for its session, applies the answer. A server's error also ends it as a success.
/// </summary>
public abstract partial class SessionTask : AbstractNetworkTask
{
    private static ServerNotificationFlag notificationFlag;

    /// <summary>What the server announced and no screen handled yet.</summary>
    public static ServerNotificationFlag NotificationFlag
    {
        get => notificationFlag;
        set
        {
            var isNew = value.HasFlag(ServerNotificationFlag.NewToastDetected)
                && !notificationFlag.HasFlag(ServerNotificationFlag.NewToastDetected);
            notificationFlag = value;
            if (isNew && !LoginTask.IsLoginNow)
                NetworkHost.RequestNoticeToast();
        }
    }

    /// <summary>Asked in turn about an error; one that returns true has handled it. The task's own comes first.</summary>
    public List<Func<ErrorPacket, bool>> CustomWebAPIErrorAction { get; } = [];

    public bool SessionFinished { get; private set; }

    public SessionState SessionState { get; private set; }

    public int SessionId { get; protected set; }

    /// <summary>
    /// The server has granted the call, and its answer was applied. A task that ended as a success may still have been refused.
    /// </summary>
    public virtual bool IsAnswered => false;

    protected override void OnCreate()
    {
        CustomWebAPIErrorAction.Insert(0, WebAPIErrorAction);
        MessagingSystem.Instance.AttachListener<SessionStateChangedMessage>(HandleSessionStateChanged);
    }

    protected override void OnDestroy()
    {
        if (MessagingSystem.IsAlive)
            MessagingSystem.Instance.DetachListener<SessionStateChangedMessage>(HandleSessionStateChanged);
    }

    private bool HandleSessionStateChanged(BaseMessage message)
    {
        if (message is not SessionStateChangedMessage changed)
            return false;
        if (changed.SessionId == SessionId && changed.IsFinished)
        {
            SessionFinished = true;
            SessionState = changed.SessionState;
        }
        return true;
    }

    public override void Execute() => StartRoutine(ProcessSession());

    protected abstract IEnumerator ProcessSession();

    protected virtual bool WebAPIErrorAction(ErrorPacket errorPacket) => false;

    /// <summary>The run that nearly every task has: send, wait, tell how it ended.</summary>
    protected IEnumerator Run(RequestPacket request, Action? requestHandler = null)
    {
        State = TaskState.Started;
        SessionId = IsQuiet ? NetworkSender.SendQuietly(request, HandleMessage)
            : NetworkSender.SendRequest(request, HandleMessage, ErrorHandler, requestHandler);
        return WaitForEnd();
    }

    protected IEnumerator WaitForEnd()
    {
        if (!SessionFinished)
            yield return new WaitUntil(() => SessionFinished);
        BeforeEnd();
        State = SessionState == SessionState.SUCCESS && !FailsWithoutAnswer ? TaskState.Success : TaskState.Failed;
        Finish();
    }

    /// <summary>Told in passing: no lock, no popup, and nothing lost when the server doesn't hear it.</summary>
    protected virtual bool IsQuiet => false;

    /// <summary>A refusal is a success to most: the server has decided, and the player knows.</summary>
    protected virtual bool FailsWithoutAnswer => false;

    /// <summary>Routines that wait for the task go on after it.</summary>
    protected virtual void BeforeEnd()
    {
    }

    protected abstract bool HandleMessage(Protocol protocol, string strMessage, byte[]? bytes);

    /// <summary>True lets the player try again when the server can't be reached.</summary>
    protected virtual bool ErrorHandler() => true;

    /// <summary>Reads an answer and applies what every answer carries.</summary>
    protected T Deserialize<T>(string packet, ServerNotificationFlag flagsToExclude = ServerNotificationFlag.None,
        bool showMissionToast = true) where T : ResponsePacket
    {
        var answer = JsonService.DeserializePlainObject<T>(packet) ?? throw new FormatException($"The answer holds no {typeof(T).Name}.");
        NotificationFlag |= answer.ServerNotification & ~flagsToExclude;
        MessagingSystem.Instance.TriggerMessage(new RedDotChangedMessage());
        // An answer without a time must not set the clock back to the beginning.
        if (answer.Protocol != Protocol.NetworkTime_Sync && answer.ServerTimeTicks > 0)
            ClientTimeWatch.TakeServerTime(answer.ServerTimeTicks);
        NetworkHost.SyncProgressMissions(answer.MissionProgressDBs, answer.EventMissionProgressDBDict, showMissionToast);
        if (answer.StaticOpenConditions is { Count: > 0 } conditions)
            NetworkHost.SyncOpenConditions(conditions);
        return answer;
    }
}
