using System.Collections;

namespace Zorv.Engine;

/// A running step routine: an iterator that goes on each time what it yielded is over.
/// It ends by itself, by an exception (logged), or when it is stopped; whoever waits for it goes on in the same frame.
public sealed class Routine : IWaitable
{
    private static readonly List<Routine> running = [];

    private readonly Behaviour? owner;
    private readonly IEnumerator? outermost;
    private readonly Stack<IEnumerator> steps = new();
    private List<Routine>? waiters;
    private object? awaited;
    private double due;
    private int yieldedIn;
    private bool isStepping;

    private Routine() => IsDone = true;

    private Routine(Behaviour owner, IEnumerator first)
    {
        this.owner = owner;
        outermost = first;
        steps.Push(first);
    }

    public bool IsDone { get; private set; }

    internal static Routine Ended { get; } = new();

    internal static Routine Start(Behaviour owner, IEnumerator first)
    {
        var routine = new Routine(owner, first);
        owner.Routines.Add(routine);
        running.Add(routine);
        routine.Advance();
        return routine;
    }

    internal bool Runs(IEnumerator? iterator) => ReferenceEquals(outermost, iterator);

    public void Stop()
    {
        if (IsDone)
            return;
        IsDone = true;
        owner!.Routines.Remove(this);
        // An iterator can't be closed while it runs; Advance closes it when it comes back.
        if (!isStepping)
            Close();
        if (waiters == null)
            return;
        foreach (var waiter in waiters)
            if (!waiter.IsDone)
                waiter.Advance();
        waiters = null;
    }

    internal static void RunDue()
    {
        // Whoever starts during this pass has already taken its first step.
        for (int i = 0, end = running.Count; i < end; i++)
            if (!running[i].IsDone && running[i].IsDue())
                running[i].Advance();
        running.RemoveAll(static routine => routine.IsDone);
    }

    internal static void RunEndOfFrame()
    {
        for (int i = 0, end = running.Count; i < end; i++)
            if (!running[i].IsDone && ReferenceEquals(running[i].awaited, Wait.EndOfFrame))
                running[i].Advance();
    }

    internal static void Reset() => running.Clear();

    private bool IsDue() => awaited switch
    {
        null => yieldedIn < Time.Frame,
        Delay delay => yieldedIn < Time.Frame && due <= (delay.IsReal ? Time.Real : Time.Scaled),
        Routine other => other.IsDone,
        IWaitable waitable => waitable.IsDone,
        Func<bool> condition => IsMet(condition),
        _ => !ReferenceEquals(awaited, Wait.EndOfFrame) && yieldedIn < Time.Frame,
    };

    /// A condition that fails ends its routine.
    private bool IsMet(Func<bool> condition)
    {
        try
        {
            return condition();
        }
        catch (Exception error)
        {
            Fail(error);
            return false;
        }
    }

    private void Advance()
    {
        if (isStepping)
            return;
        isStepping = true;
        try
        {
            while (!IsDone && Step()) { }
        }
        catch (Exception error)
        {
            Fail(error);
        }
        isStepping = false;
        if (IsDone)
            Close();
    }

    /// Takes one step; true when the next can follow at once.
    private bool Step()
    {
        if (!steps.Peek().MoveNext())
        {
            (steps.Pop() as IDisposable)?.Dispose();
            if (steps.Count > 0)
                return true;
            Stop();
            return false;
        }
        awaited = steps.Peek().Current;
        yieldedIn = Time.Frame;
        switch (awaited)
        {
            case Delay delay:
                due = (delay.IsReal ? Time.Real : Time.Scaled) + delay.Seconds;
                return false;
            case Routine other:
                if (other.IsDone)
                    return true;
                (other.waiters ??= []).Add(this);
                return false;
            case IEnumerator nested:
                steps.Push(nested);
                return true;
            case IWaitable waitable:
                return waitable.IsDone;
            default:
                return false;
        }
    }

    private void Fail(Exception error)
    {
        Log.Error(error, $"A step routine of {owner}");
        Stop();
    }

    /// Runs the finally blocks, innermost first, so that whatever the routine held is released.
    private void Close()
    {
        while (steps.TryPop(out var iterator))
            Guard.Run(iterator, static i => (i as IDisposable)?.Dispose());
    }
}
