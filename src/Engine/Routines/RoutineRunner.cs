using System.Collections;

namespace Zorv.Engine;

/// <summary>Advances step routines. A routine that waits for another goes on in the frame in which that ends, however it ends.</summary>
public sealed class RoutineRunner
{
    private static readonly object Parked = new();

    private readonly List<Routine> routines = [];
    private readonly List<Routine> dropped = [];
    private bool ended;

    public int Count => routines.Count;

    /// <summary>By owner and operation, to tell what still waits.</summary>
    public IEnumerable<string> Names =>
        routines.Where(static routine => !routine.IsDone)
        .Select(static routine => $"{routine.Owner.GetType().Name}.{routine.Body.GetType().Name.Split('<', '>').ElementAtOrDefault(1)}");

    internal Routine Start(Behaviour owner, IEnumerator body)
    {
        var routine = new Routine(owner, body);
        routines.Add(routine);
        owner.LiveRoutines++;
        Advance(routine);
        return routine;
    }

    internal void Run()
    {
        Sweep();
        var count = routines.Count;
        var hasMoved = false;
        for (var i = 0; i < count; i++)
        {
            if (routines[i] is not { IsDone: false } routine || !IsDue(routine))
                continue;
            Advance(routine);
            hasMoved = true;
        }
        while (hasMoved)
            hasMoved = GoOn(count);
    }

    /// <summary>
    /// For those that wait for what another one has just ended: a chain of them takes one frame, not one each. A step that was taken in this
    /// frame is followed by none.
    /// </summary>
    private bool GoOn(int count)
    {
        var hasMoved = false;
        for (var i = 0; i < count; i++)
        {
            if (routines[i] is not { IsDone: false, Waiting: IWaitable or WaitUntil or WaitWhile } routine
                || routine.YieldedIn >= Time.FrameCount || !IsDue(routine))
                continue;
            Advance(routine);
            hasMoved = true;
        }
        return hasMoved;
    }

    internal void EndFrame()
    {
        var count = routines.Count;
        for (var i = 0; i < count; i++)
            if (routines[i] is { IsDone: false, Waiting: WaitEndOfFrame } routine)
                Advance(routine);
    }

    private static bool IsDue(Routine routine)
    {
        switch (routine.Waiting)
        {
            case null:
                return routine.YieldedIn < Time.FrameCount;
            case WaitSeconds:
                return routine.YieldedIn < Time.FrameCount && Time.Now >= routine.Until;
            case WaitRealSeconds:
                return routine.YieldedIn < Time.FrameCount && Time.UnscaledNow >= routine.Until;
            case IWaitable other:
                return IsOver(other);
            case Task work:
                return work.IsCompleted;
            case WaitUntil wait:
                return Ask(wait.Condition, true);
            case WaitWhile wait:
                return !Ask(wait.Condition, false);
            default:
                return false;
        }
    }

    /// <summary>What can't tell counts as over, for the same reason as below.</summary>
    private static bool IsOver(IWaitable other)
    {
        try
        {
            return other.IsDone;
        }
        catch (Exception error)
        {
            Log.Error($"{other.GetType().Name}, for which a routine waits", error);
            return true;
        }
    }

    /// <summary>A condition that fails counts as met: the routine goes on and meets the fault itself.</summary>
    private static bool Ask(Func<bool> condition, bool otherwise)
    {
        try
        {
            return condition();
        }
        catch (Exception error)
        {
            Log.Error("The condition of a waiting routine", error);
            return otherwise;
        }
    }

    private void Advance(Routine routine)
    {
        while (!routine.IsDone)
        {
            bool more;
            routine.IsStepping = true;
            try
            {
                more = routine.Body.MoveNext();
            }
            catch (Exception error)
            {
                Log.Error($"A routine of {routine.Owner.GetType().Name} on '{routine.Owner.Name}'", error);
                more = false;
            }
            routine.IsStepping = false;
            // A routine may have stopped itself; only now can it be closed.
            if (routine.IsDone)
            {
                Close(routine);
                return;
            }
            if (!more)
            {
                End(routine);
                return;
            }
            if (!MustWait(routine, routine.Body.Current))
                continue;
            return;
        }
    }

    private bool MustWait(Routine routine, object? value)
    {
        routine.YieldedIn = Time.FrameCount;
        switch (value)
        {
            case WaitSeconds wait:
                routine.Until = Time.Now + wait.Seconds;
                routine.Waiting = wait;
                return true;
            case WaitRealSeconds wait:
                routine.Until = Time.UnscaledNow + wait.Seconds;
                routine.Waiting = wait;
                return true;
            case WaitEndOfFrame or WaitUntil or WaitWhile:
                routine.Waiting = value;
                return true;
            case Routine other:
                return WaitFor(routine, other);
            case IWaitable other:
                routine.Waiting = other;
                return !IsOver(other);
            // Faults of a worker come out where its result is read.
            case Task work:
                routine.Waiting = work;
                return !work.IsCompleted;
            case IEnumerator nested:
                routine.Inner = Start(routine.Owner, nested);
                // Its first step may have stopped this one, which didn't know it yet.
                if (routine.IsDone)
                    Stop(routine.Inner);
                return WaitFor(routine, routine.Inner);
            default:
                routine.Waiting = null;
                return true;
        }
    }

    private static bool WaitFor(Routine routine, Routine other)
    {
        if (other.IsDone)
            return false;
        (other.Waiters ??= []).Add(routine);
        routine.Waiting = Parked;
        return true;
    }

    private void End(Routine routine)
    {
        if (routine.IsDone)
            return;
        routine.IsDone = true;
        routine.Owner.LiveRoutines--;
        ended = true;
        Close(routine);
        if (routine.Waiters is List<Routine> waiters)
            foreach (var waiter in waiters)
                if (!waiter.IsDone)
                    Advance(waiter);
    }

    /// <summary>Runs the finally blocks, so that whatever the routine held is released. Within a step that would be too early.</summary>
    private static void Close(Routine routine)
    {
        if (routine.IsStepping)
            return;
        try
        {
            (routine.Body as IDisposable)?.Dispose();
        }
        catch (Exception error)
        {
            Log.Error($"The end of a routine of {routine.Owner.GetType().Name}", error);
        }
    }

    internal void Stop(Routine routine)
    {
        if (routine.IsDone)
            return;
        Drop(routine);
        Release();
    }

    internal void StopAll(Behaviour owner)
    {
        if (owner.LiveRoutines == 0)
            return;
        for (var i = 0; i < routines.Count; i++)
            if (!routines[i].IsDone && ReferenceEquals(routines[i].Owner, owner))
                Drop(routines[i]);
        Release();
    }

    private void Drop(Routine routine)
    {
        routine.IsDone = true;
        routine.Owner.LiveRoutines--;
        ended = true;
        dropped.Add(routine);
        if (routine.Inner is { IsDone: false } inner)
            Drop(inner);
    }

    /// <summary>Only after all of an object's routines have stopped may those of others go on.</summary>
    private void Release()
    {
        if (dropped.Count == 0)
            return;
        var all = dropped.ToArray();
        dropped.Clear();
        foreach (var routine in all)
            Close(routine);
        foreach (var routine in all)
            if (routine.Waiters is List<Routine> waiters)
                foreach (var waiter in waiters)
                    if (!waiter.IsDone)
                        waiter.Waiting = null;
    }

    private void Sweep()
    {
        if (!ended)
            return;
        routines.RemoveAll(static routine => routine.IsDone);
        ended = false;
    }

    internal void Reset() => routines.Clear();
}
