using System.Diagnostics;
using Zorv.Engine;
using Zorv.Engine.Desktop;

namespace Zorv.Play;

/// <summary>
/// `./play --timed`: how long a player waits, counted from the process's own start, for a window in which something moves and for
/// the title's first tap.
/// </summary>
internal static class StartTimes
{
    private const double LongestWait = 120;

    /// <summary>Asked once: the system takes its time to tell.</summary>
    private static readonly DateTime begun = Process.GetCurrentProcess().StartTime;

    public static double Now => (DateTime.Now - begun).TotalSeconds;

    public static bool Tell(Window window, double shown)
    {
        Console.WriteLine(FormattableString.Invariant($"window after {shown:0.00} s"));
        // The title counts once it has been drawn.
        var isDrawn = false;
        GameLoop.Draw += () => isDrawn |= Road.IsTitleWaiting;
        while (!isDrawn)
        {
            if (!window.Step() || Now > LongestWait)
            {
                Console.Error.WriteLine("The title did not come.");
                return false;
            }
        }
        Console.WriteLine(FormattableString.Invariant(
            $"title after {Now:0.00} s, with {Environment.CpuUsage.TotalTime.TotalSeconds:0.00} s of processor time"));
        return true;
    }
}
