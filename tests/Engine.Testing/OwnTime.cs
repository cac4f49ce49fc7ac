using System.Diagnostics;

namespace Zorv.Engine.Testing;

/// <summary>
/// Real seconds that this process had for itself. A machine that stops it for a while takes nothing off its waits: each step between two
/// looks counts as a short one at most.
/// </summary>
public sealed class OwnTime
{
    private const double LongestStep = 0.05;

    private long last = Stopwatch.GetTimestamp();

    public double Seconds { get; private set; }

    /// <summary>To be called in each frame.</summary>
    public void Step()
    {
        Seconds += Math.Min(LongestStep, Stopwatch.GetElapsedTime(last).TotalSeconds);
        last = Stopwatch.GetTimestamp();
    }

    public void Restart()
    {
        Seconds = 0;
        last = Stopwatch.GetTimestamp();
    }
}
