using System.Collections;

namespace Zorv.Battles;

/// <summary>
/// Runs the battle's small processes that span several logic frames. All waits are counted in passes,
/// so a routine goes on in the same logic frame on every device and at every speed.
/// </summary>
public sealed class CoroutineManager
{
    [ThreadStatic]
    private static CoroutineManager? current;

    private readonly List<CoroutineInfo> coroutineList = [];
    private readonly List<CoroutineInfo> removeList = [];

    public CoroutineManager(TimeSpan secondPerFrame) => SecondPerFrame = secondPerFrame;

    /// <summary>That of the battle which this thread works on: several battles can run side by side.</summary>
    public static CoroutineManager Instance => current ?? throw new InvalidOperationException("No battle runs on this thread.");

    public TimeSpan SecondPerFrame { get; }

    public void MakeCurrent() => current = this;

    /// <summary>Runs the first step at once. A routine that is already running is left alone.</summary>
    public void StartCoroutine(IEnumerator coroutine)
    {
        if (Find(coroutine) is { IsStopCalled: false })
            return;
        var info = new CoroutineInfo(coroutine, 0, false);
        coroutineList.Add(info);
        if (coroutine.MoveNext() && coroutine.Current is not WaitForCoroutine)
            info.WaitCount = CountOf(coroutine.Current) ?? 0;
    }

    /// <summary>Takes effect at the start of the next pre-update pass.</summary>
    public void StopCoroutine(IEnumerator? coroutine)
    {
        if (coroutine != null && Find(coroutine) is CoroutineInfo info)
            info.IsStopCalled = true;
    }

    /// <summary>Newest first. Routines started meanwhile have had their step and wait for the next pass.</summary>
    public void Update()
    {
        for (var i = coroutineList.Count - 1; i >= 0; i--)
            if (coroutineList[i].IsStopCalled)
                coroutineList.RemoveAt(i);
        for (var i = coroutineList.Count - 1; i >= 0; i--)
        {
            var info = coroutineList[i];
            var current = info.Enumerator.Current;
            if (current is WaitForLateUpdate || current is WaitForCoroutine wait && Find(wait.Coroutine) != null)
                continue;
            Advance(info);
        }
        RemoveEnded();
    }

    public void LateUpdate()
    {
        for (var i = coroutineList.Count - 1; i >= 0; i--)
            if (coroutineList[i].Enumerator.Current is WaitForLateUpdate)
                Advance(coroutineList[i]);
        RemoveEnded();
    }

    /// <summary>
    /// Calls back with every routine of the simulation itself and its passes still to wait, oldest first.
    /// Those that the presentation runs here are left out: they must not tell two equal battles apart.
    /// </summary>
    internal void Inspect<T>(ref T reader) where T : IRoutineReader
    {
        foreach (var info in coroutineList)
            if (info.Enumerator.GetType().Namespace == typeof(CoroutineManager).Namespace)
                reader.Read(info.Enumerator, info.WaitCount);
    }

    private void Advance(CoroutineInfo info)
    {
        if (info.WaitCount >= 1)
        {
            info.WaitCount--;
            return;
        }
        if (!info.Enumerator.MoveNext())
        {
            removeList.Add(info);
            return;
        }
        var current = info.Enumerator.Current;
        if (current is WaitForCoroutine wait && Find(wait.Coroutine) != null)
            return;
        info.WaitCount = CountOf(current) ?? info.WaitCount;
    }

    private void RemoveEnded()
    {
        foreach (var info in removeList)
            coroutineList.Remove(info);
        removeList.Clear();
    }

    private static int? CountOf(object? wait) => wait switch
    {
        WaitForPreUpdate update => update.WaitCount - 1,
        WaitForLateUpdate update => update.WaitCount - 1,
        _ => null,
    };

    private CoroutineInfo? Find(IEnumerator coroutine)
    {
        foreach (var info in coroutineList)
            if (ReferenceEquals(info.Enumerator, coroutine))
                return info;
        return null;
    }

    private sealed class CoroutineInfo(IEnumerator enumerator, int waitCount, bool isStopCalled)
    {
        public readonly IEnumerator Enumerator = enumerator;
        public int WaitCount = waitCount;
        public bool IsStopCalled = isStopCalled;
    }
}

internal interface IRoutineReader
{
    public void Read(IEnumerator routine, int waitCount);
}
