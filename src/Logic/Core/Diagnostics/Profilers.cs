using System.Diagnostics;

namespace Zorv.Core;

/// <summary>Times what happens until it is disposed.</summary>
public sealed class SectionProfiler(string sectionName) : IDisposable
{
    private readonly Stopwatch _watch = Stopwatch.StartNew();

    public string BuildResultMessage(string sectionName) =>
        $$"""{"Section":"{{sectionName}}","Ticks":{{_watch.Elapsed.Ticks}},"Milliseconds":{{_watch.ElapsedMilliseconds}}}""";

    public string ShowDebugMessage() => BuildResultMessage(sectionName);

    public void Dispose() => _watch.Stop();
}

/// <summary>Times work that is done several times over, from its construction to its disposal.</summary>
public sealed class ElapsedTimeProfiler(string name, Action? action, int numTests) : IDisposable
{
    private readonly int _numTests = Math.Max(1, numTests);
    private readonly Stopwatch _watch = Stopwatch.StartNew();

    public ElapsedTimeProfiler(string timerName, int numTests) : this(timerName, null, numTests)
    {
    }

    public double ElapsedMillisecondsPerTest => (double)_watch.ElapsedMilliseconds / _numTests;

    public long ElapsedTicksPerTest => _watch.Elapsed.Ticks / _numTests;

    public void Run()
    {
        for (var i = 0; action != null && i < _numTests; i++)
            action();
    }

    public string BuildResultMessage(string testName) => $"[{testName}] finished: {_watch.ElapsedMilliseconds:0.00} ms total,"
        + $"{ElapsedMillisecondsPerTest:0.000000} ms, {ElapsedTicksPerTest} ticks per-test for {_numTests} tests";

    public string ShowDebugMessage() => BuildResultMessage(name);

    public void Dispose() => _watch.Stop();
}

/// <summary>The size of the managed heap before and after a section, as it stands: nothing is collected for it.</summary>
public sealed class MemoryProfiler(string sectionName) : IDisposable
{
    public string SectionName { get; } = sectionName;

    public long StartMemory { get; } = GC.GetTotalMemory(false);

    /// <summary>0 until the section has ended.</summary>
    public long FinishMemory { get; private set; }

    public void Dispose()
    {
        if (FinishMemory == 0)
            FinishMemory = GC.GetTotalMemory(false);
    }
}

/// <summary>Tells the engine's log what a section did to the memory.</summary>
public sealed class EngineMemoryProfiler(string sectionName) : IDisposable
{
    private readonly Counters _start = Counters.Now;
    private Counters _end;
    private bool disposed;

    private readonly record struct Counters(long MonoUsed, long MonoHeap, long TotalAllocated)
    {
        public static Counters Now => new(GC.GetTotalMemory(false), GC.GetGCMemoryInfo().TotalCommittedBytes, GC.GetTotalAllocatedBytes());
    }

    public long MonoUsedDiff => _end.MonoUsed - _start.MonoUsed;

    public long MonoHeapDiff => _end.MonoHeap - _start.MonoHeap;

    public long TotalAllocatedDiff => _end.TotalAllocated - _start.TotalAllocated;

    public void TakeMemorySnapshot() => _end = Counters.Now;

    public void Dispose()
    {
        if (disposed)
            return;
        disposed = true;
        TakeMemorySnapshot();
        Log.Message($"SectionName:{sectionName}\nMono Used Size: {_end.MonoUsed}, {MonoUsedDiff} increased\n"
            + $"Mono Heap Size: {_end.MonoHeap}, {MonoHeapDiff} increased\nTotalAllocated: {_end.TotalAllocated}, {TotalAllocatedDiff} increased\n");
    }
}

/// <summary>Marks a section for the engine's own profiler, of which there is none: it measures nothing.</summary>
public sealed class EngineProfilingSampler : IDisposable
{
    public EngineProfilingSampler(string name)
    {
    }

    public void Dispose()
    {
    }
}
