namespace Zorv.ContentBuilder;

/// <summary>How far the building of a world has come, for a player that waits for the first start.</summary>
public static class BuildProgress
{
    /// <summary>Of all the work, what follows the drawings takes such a part.</summary>
    private const double Rest = 0.18;

    private static int drawings = 1, drawn;
    private static double rest;

    /// <summary>From 0 to 1; null while nothing has to be built.</summary>
    public static double? Share { get; private set; }

    internal static void Begin(int groups)
    {
        drawings = Math.Max(1, groups);
        drawn = 0;
        rest = 0;
        Share = 0;
    }

    internal static void Drew()
    {
        Interlocked.Increment(ref drawn);
        Count();
    }

    /// <summary>A part of what follows the drawings, itself from 0 to 1.</summary>
    internal static void Reach(double part)
    {
        rest = part;
        Count();
    }

    internal static void End() => Share = null;

    private static void Count() => Share = (double)drawn / drawings * (1 - Rest) + rest * Rest;
}
