/*
 * Checks what the two profilers report: the timer through its formatted message, the memory
 * section through the single text it writes to the log. The class joins the world collection,
 * whose tests xunit does not run side by side, because the log event it listens to is shared by
 * the whole process.
 */
using System.Globalization;

namespace Zorv.Game.Tests.Core;

[Collection(Zorv.Engine.Testing.World.Collection)]
public class ProfilerTests
{
    /// <summary>
    /// Asking for zero repetitions still runs the work once, and the message counts that one.
    /// </summary>
    [Theory]
    [InlineData(4, 4)]
    [InlineData(0, 1)]
    public void Work_is_timed_over_its_repetitions(int asked, int done)
    {
        // The pattern expects a dot before the decimals, so the culture is pinned before anything
        // is formatted.
        CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
        var runs = 0;
        using var profiler = new ElapsedTimeProfiler("Sort", () => runs++, asked);
        profiler.Run();
        profiler.Dispose();
        Assert.Equal(done, runs);
        Assert.Matches($@"^\[Sort\] finished: \d+\.00 ms total,\d+\.\d{{6}} ms, {profiler.ElapsedTicksPerTest} ticks per-test for {done} tests$", profiler.ShowDebugMessage());
    }

    [Fact]
    public void A_section_reports_once_what_it_did_to_the_memory()
    {
        var lines = new List<string>();
        void Listen(LogKind kind, string text, Exception? error) => lines.Add(text);
        Log.Written += Listen;
        var profiler = new EngineMemoryProfiler("Loading");
        GC.KeepAlive(new byte[1 << 20]);
        profiler.Dispose();
        // A second disposal must write nothing, or Assert.Single below finds two texts.
        profiler.Dispose();
        Log.Written -= Listen;
        Assert.True(profiler.TotalAllocatedDiff >= 1 << 20);
        Assert.Equal(["SectionName:Loading", "Mono Used Size", "Mono Heap Size", "TotalAllocated", ""], Assert.Single(lines).Split('\n')
            .Select((line, i) => i == 0 ? line : line.Split(':')[0]));
        Assert.EndsWith($", {profiler.TotalAllocatedDiff} increased\n", lines[0]);
    }
}
