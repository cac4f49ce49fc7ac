namespace Zorv.Engine;

/// <summary>Anything that a step routine can wait for: a load, a request, a film.</summary>
public interface IWaitable
{
    public bool IsDone { get; }
}

/// <summary>Scaled seconds: they stand still while time does.</summary>
public sealed record WaitSeconds(float Seconds);

public sealed record WaitRealSeconds(float Seconds)
{
    /// <summary>For what looks at the clock again and again.</summary>
    public static readonly WaitRealSeconds One = new(1);
}

public sealed class WaitEndOfFrame
{
    public static readonly WaitEndOfFrame Instance = new();
}

public sealed record WaitUntil(Func<bool> Condition);

public sealed record WaitWhile(Func<bool> Condition);

/// <summary>
/// Waits for what calls back once with a value; a second call changes nothing. Whatever is done with the answer belongs behind the wait:
/// there a fault ends the routine and frees what it holds. Within the callback it would leave the routine waiting.
/// </summary>
public sealed class Answer<T> : IWaitable
{
    public Answer(Action<Action<T>> ask) => ask(Take);

    /// <summary>Null as long as nothing has come.</summary>
    public T? Value { get; private set; }

    public bool IsDone { get; private set; }

    private void Take(T value)
    {
        if (IsDone)
            return;
        Value = value;
        IsDone = true;
    }
}

/// <summary>The same for calls that bring nothing.</summary>
public sealed class Answer : IWaitable
{
    public Answer(Action<Action> ask) => ask(() => IsDone = true);

    public bool IsDone { get; private set; }
}
