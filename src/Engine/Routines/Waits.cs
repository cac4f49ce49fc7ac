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
