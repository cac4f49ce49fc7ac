using System.Buffers;

namespace Zorv.Network;

/// <summary>What travels on the message bus. Its class is its address, so the simple name must be unique.</summary>
public abstract class BaseMessage
{
    protected BaseMessage() => name = GetType().Name;

    public string name { get; }
}

public delegate bool MessageHandlerDelegate(BaseMessage message);

/// <summary>
/// The application's message bus. A triggered message is delivered at once, a queued one in the next frame; the newest listener comes
/// first.
/// </summary>
public class MessagingSystem : MonoSingleton<MessagingSystem>
{
    private readonly Dictionary<uint, List<MessageHandlerDelegate>> _listenerDict = [];
    private readonly Queue<BaseMessage> _messageQueue = [];

    private static uint KeyOf(string name) => XXHashService.CalculateHash(name);

    public bool AttachListener<T>(MessageHandlerDelegate handler) => AttachListener(typeof(T), handler);

    /// <summary>False for one that listens already.</summary>
    public bool AttachListener(Type? type, MessageHandlerDelegate handler)
    {
        if (type == null)
            return false;
        if (!_listenerDict.TryGetValue(KeyOf(type.Name), out var listeners))
            _listenerDict[KeyOf(type.Name)] = listeners = [];
        if (listeners.Contains(handler))
            return false;
        listeners.Add(handler);
        return true;
    }

    public bool DetachListener<T>(MessageHandlerDelegate handler) => DetachListener(typeof(T), handler);

    public bool DetachListener(Type? type, MessageHandlerDelegate handler)
    {
        if (type == null || !_listenerDict.TryGetValue(KeyOf(type.Name), out var listeners) || !listeners.Remove(handler))
            return false;
        if (listeners.Count == 0)
            _listenerDict.Remove(KeyOf(type.Name));
        return true;
    }

    public bool DetachAllListener<T>() => DetachAllListener(typeof(T));

    /// <summary>The type stays known: a message queued after this is kept for the next listeners.</summary>
    public bool DetachAllListener(Type? type)
    {
        if (type == null || !_listenerDict.TryGetValue(KeyOf(type.Name), out var listeners))
            return false;
        listeners.Clear();
        return true;
    }

    public void Clear() => _listenerDict.Clear();

    public bool TriggerMessage(BaseMessage message)
    {
        if (!_listenerDict.TryGetValue(KeyOf(message.name), out var listeners))
            return false;
        // Listeners may detach themselves and each other meanwhile; one attached now hears the next message.
        var count = listeners.Count;
        var called = ArrayPool<MessageHandlerDelegate>.Shared.Rent(count);
        listeners.CopyTo(called);
        try
        {
            var answer = true;
            for (var i = count - 1; i >= 0; i--)
                if (listeners.Contains(called[i]))
                    answer &= Deliver(called[i], message);
            return answer;
        }
        finally
        {
            ArrayPool<MessageHandlerDelegate>.Shared.Return(called, clearArray: true);
        }
    }

    /// <summary>One listener's fault is its own: the others still hear, and what the message tells of stands.</summary>
    private static bool Deliver(MessageHandlerDelegate listener, BaseMessage message)
    {
        try
        {
            return listener(message);
        }
        catch (Exception error)
        {
            Log.Error($"A listener of {message.name}", error);
            return false;
        }
    }

    /// <summary>Refused while there is no listener.</summary>
    public bool QueueMessage(BaseMessage message)
    {
        if (!_listenerDict.ContainsKey(KeyOf(message.name)))
            return false;
        _messageQueue.Enqueue(message);
        return true;
    }

    protected override void Update()
    {
        while (_messageQueue.TryDequeue(out var message))
            TriggerMessage(message);
    }
}
