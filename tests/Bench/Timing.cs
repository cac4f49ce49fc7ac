using System.Diagnostics;

namespace Zorv.Bench;

internal static class Timing
{
    private const int Turns = 6, PauseMilliseconds = 250;

    /// <summary>At its best: between the turns the runtime makes faster what has run often.</summary>
    public static double Microseconds(Action work, int rounds)
    {
        var best = double.MaxValue;
        for (var turn = 0; turn < Turns; turn++)
        {
            Thread.Sleep(PauseMilliseconds);
            var start = Stopwatch.GetTimestamp();
            for (var i = 0; i < rounds; i++)
                work();
            best = Math.Min(best, Stopwatch.GetElapsedTime(start).TotalMicroseconds / rounds);
        }
        return best;
    }
}
