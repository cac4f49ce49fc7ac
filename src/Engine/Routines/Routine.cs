using System.Collections;

namespace Zorv.Engine;

/// <summary>A running step routine. Others may wait for it.</summary>
public sealed class Routine : IWaitable
{
    internal readonly Behaviour Owner;
    internal readonly IEnumerator Body;
    internal List<Routine>? Waiters;
    internal Routine? Inner;

    /// <summary>What it waits for; null is the next frame.</summary>
    internal object? Waiting;
    internal float Until;
    internal int YieldedIn;
    internal bool IsStepping;

    internal Routine(Behaviour owner, IEnumerator body) => (Owner, Body) = (owner, body);

    public bool IsDone { get; internal set; }
}
