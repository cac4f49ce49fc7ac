using System.Collections;

namespace Zorv.Network;

/// <summary>Creates request tasks, runs them and clears them away.</summary>
public sealed class NetworkTaskManager : MonoSingleton<NetworkTaskManager>
{
    protected override void OnCreate() => MessagingSystem.Instance.AttachListener<NetworkTaskFinishedMessage>(HandleFinished);

    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (MessagingSystem.IsAlive)
            MessagingSystem.Instance.DetachListener<NetworkTaskFinishedMessage>(HandleFinished);
    }

    private bool HandleFinished(BaseMessage message)
    {
        if (message is not NetworkTaskFinishedMessage { Task: var task })
            return false;
        if (task != null)
        {
            task.Stop();
            Destroy(task.SceneObject);
        }
        return true;
    }

    /// <summary>The task waits until it is handed to `Request`.</summary>
    public static T CreateTask<T>() where T : AbstractNetworkTask, new() =>
        new SceneObject(typeof(T).FullName!, Scenes.Kept).AddComponent<T>();

    /// <summary>The callback learns whether the call was answered; an answer may be an error.</summary>
    public static Routine? Request(AbstractNetworkTask task, Action<TaskState>? callback = null)
    {
        if (task.SceneObject is null)
            new SceneObject(task.GetType().FullName!, Scenes.Kept).AddComponent(task);
        return task.Sending = Instance.StartRoutine(Run(task, callback));
    }

    /// <summary>
    /// Sends a call that brings its values: `Send(new RaidSweepNetworkTask { Count = 3 }, task => ...)`. `done` gets it back however
    /// it ended; its `IsAnswered` tells whether the server granted it. A routine yields the result instead and looks at it behind the wait.
    /// </summary>
    public static T Send<T>(T task, Action<T>? done = null) where T : AbstractNetworkTask
    {
        Request(task, done == null ? null : _ => done(task));
        return task;
    }

    /// <summary>The same for a call without values, or with some that need more than an assignment.</summary>
    public static T Send<T>(Action<T>? fill = null, Action<T>? done = null) where T : AbstractNetworkTask, new()
    {
        var task = new T();
        fill?.Invoke(task);
        return Send(task, done);
    }

    /// <summary>Ends with the answer, whatever it is. Without a session nothing is asked.</summary>
    public static IEnumerator CoAsk<T>() where T : AbstractNetworkTask, new()
    {
        if (ZorvAccount.Instance.AccountInfo.SessionKey != null)
            yield return Request(CreateTask<T>());
    }

    private static IEnumerator Run(AbstractNetworkTask task, Action<TaskState>? callback)
    {
        try
        {
            task.Execute();
        }
        catch (Exception error)
        {
            // Nothing was sent, and the caller waits for the end.
            if (GameSessionManager.Instance.IsInitialized)
                Log.Error($"The call of {task.Name}", error);
            else
                Log.Message($"{task.Name} has no server to ask.");
            task.Finish();
            callback?.Invoke(TaskState.Failed);
            yield break;
        }
        // The bus may stop the task first; how it ended stays known.
        if (task.Outcome == null)
            yield return new WaitUntil(() => task.Outcome != null || task == null);
        callback?.Invoke(task!.Outcome ?? TaskState.Failed);
    }

    public static CommonNetworkTask RequestCommon<T, W>(T request, Action<W>? onResponse,
        Action<TaskState>? callback = null) where T : RequestPacket where W : ResponsePacket
    {
        var task = new SceneObject(typeof(T).FullName!, Scenes.Kept).AddComponent<CommonNetworkTask>();
        task.InitCommon(request, onResponse);
        Request(task, callback);
        return task;
    }

    public static void WaitOneFrameRequest<T>(Action<T>? onComplete) where T : AbstractNetworkTask, new() =>
        Instance.StartRoutine(CreateLater(onComplete));

    private static IEnumerator CreateLater<T>(Action<T>? onComplete) where T : AbstractNetworkTask, new()
    {
        yield return null;
        onComplete?.Invoke(CreateTask<T>());
    }
}
