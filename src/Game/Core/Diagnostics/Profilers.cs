/*
 * Measures a stretch of code with a stopwatch that starts at construction; a message built before
 * Dispose shows the time so far.
 */
using System.Diagnostics;

namespace Zorv.Core;

/// Times what happens until it is disposed.
public sealed class SectionProfiler(string sectionName) : IDisposable
{
    private readonly Stopwatch _watch = Stopwatch.StartNew();

    /// <summary>
    /// Ticks count in units of Stopwatch.Frequency, unlike those of TimeSpan.
    /// </summary>
    public string BuildResultMessage(string sectionName) => $$"""{"Section":"{{sectionName}}","Ticks":{{_watch.ElapsedTicks}},"Milliseconds":{{_watch.ElapsedMilliseconds}}}""";

    public string ShowDebugMessage() => BuildResultMessage(sectionName);

    public void Dispose() => _watch.Stop();
}
