namespace Zorv.Battles;

/// What a logic routine yields: the pass in which it goes on.
public abstract class LogicWait(int waitCount)
{
    /// The next early pass, and the next late one.
    public static readonly LogicWait Frame = new WaitForPreUpdate(1);
    public static readonly LogicWait LateFrame = new WaitForLateUpdate(1);

    public int WaitCount { get; } = waitCount;
}

/// In the n-th early pass that begins after the yield.
public class WaitForPreUpdate(int waitForUpdateCount) : LogicWait(waitForUpdateCount);

public sealed class WaitForLateUpdate(int waitForUpdateCount) : LogicWait(waitForUpdateCount);

/// Counts 33 milliseconds to a frame: five seconds are 151 frames.
public sealed class WaitForSeconds(float seconds) : WaitForPreUpdate(FramesOf(seconds))
{
    private static readonly float millisecondsPerFrame = new TimeSpan(LogicGameTime.TicksPerFrame).Milliseconds;

    private static int FramesOf(float seconds)
    {
        var milliseconds = seconds * 1000f;
        return Truncate.ToInt32(Math.Round((double)(milliseconds / millisecondsPerFrame), 4, MidpointRounding.ToEven));
    }

    public static WaitForSeconds OfMilliseconds(long milliseconds) => new(milliseconds * 0.001f);
}

/// Until the other routine, which starts at once, is gone.
public sealed class WaitForCoroutine : WaitForPreUpdate
{
    public WaitForCoroutine(CoroutineManager manager, IEnumerator<LogicWait?> coroutine) : base(0)
    {
        Coroutine = coroutine;
        manager.StartCoroutine(coroutine);
    }

    public IEnumerator<LogicWait?> Coroutine { get; }
}

/// Runs one battle's routines: in an early and a late pass of every frame, newest first.
public sealed class CoroutineManager
{
    private sealed class CoroutineInfo(IEnumerator<LogicWait?> enumerator)
    {
        public readonly IEnumerator<LogicWait?> Enumerator = enumerator;
        public int WaitCount;
        public bool IsStopCalled;
        public bool HasEnded;
    }

    private readonly List<CoroutineInfo> coroutineList = [];

    public void Clear() => coroutineList.Clear();

    /// The first step runs inside the call. A routine that runs already isn't started again.
    public void StartCoroutine(IEnumerator<LogicWait?> routine)
    {
        if (Find(routine) is { IsStopCalled: false })
            return;
        var info = new CoroutineInfo(routine);
        coroutineList.Add(info);
        if (routine.MoveNext() && routine.Current is { } wait and not WaitForCoroutine)
            info.WaitCount = wait.WaitCount - 1;
    }

    public IEnumerator<LogicWait?> Start(IEnumerable<LogicWait?> steps)
    {
        var routine = steps.GetEnumerator();
        StartCoroutine(routine);
        return routine;
    }

    /// Takes effect at the start of the next early pass.
    public void StopCoroutine(IEnumerator<LogicWait?>? routine)
    {
        if (routine != null && Find(routine) is { } info)
            info.IsStopCalled = true;
    }

    private CoroutineInfo? Find(IEnumerator<LogicWait?> routine)
    {
        foreach (var info in coroutineList)
            if (ReferenceEquals(info.Enumerator, routine))
                return info;
        return null;
    }

    public void Update()
    {
        RemoveWhere(isStopped: true);
        for (var i = coroutineList.Count - 1; i >= 0; i--)
        {
            var info = coroutineList[i];
            if (info.Enumerator.Current is WaitForLateUpdate || IsWaitingForOther(info))
                continue;
            Advance(info);
        }
        RemoveWhere(isStopped: false);
    }

    public void LateUpdate()
    {
        for (var i = coroutineList.Count - 1; i >= 0; i--)
            if (coroutineList[i].Enumerator.Current is WaitForLateUpdate)
                Advance(coroutineList[i]);
        RemoveWhere(isStopped: false);
    }

    private bool IsWaitingForOther(CoroutineInfo info) => info.Enumerator.Current is WaitForCoroutine wait && Find(wait.Coroutine) != null;

    private void Advance(CoroutineInfo info)
    {
        if (info.WaitCount >= 1)
            info.WaitCount--;
        else if (!info.Enumerator.MoveNext())
            info.HasEnded = true;
        else if (info.Enumerator.Current is { } wait && !IsWaitingForOther(info))
            info.WaitCount = wait.WaitCount - 1;
    }

    private void RemoveWhere(bool isStopped)
    {
        for (var i = coroutineList.Count - 1; i >= 0; i--)
            if (isStopped ? coroutineList[i].IsStopCalled : coroutineList[i].HasEnded)
                coroutineList.RemoveAt(i);
    }
}
