namespace Zorv.ContentBuilder;

/// <summary>How far the building of a world has come, for a player that waits for the first start.</summary>
public static class BuildProgress
{
    /// <summary>The parts of the whole at which its stations end; what is published comes last.</summary>
    internal const double Drawings = 0.86, Tables = 0.91, Checks = 0.96;

    private static readonly Lock counting = new();

    /// <summary>The part of the whole at which the work at hand begins, and the one at which it ends.</summary>
    private static double from, until;

    private static double size = 1, done;

    /// <summary>From 0 to 1; null while nothing has to be built.</summary>
    public static double? Share { get; private set; }

    internal static void Begin()
    {
        lock (counting)
        {
            until = 0;
            Share = 0;
        }
    }

    /// <summary>What comes next takes the time up to that part of the whole, in steps that together have such a size.</summary>
    internal static void Enter(double part, double steps)
    {
        lock (counting)
        {
            from = until;
            until = part;
            size = Math.Max(1, steps);
            done = 0;
            Count();
        }
    }

    /// <summary>Several threads may finish steps at once.</summary>
    internal static void Step(double large = 1)
    {
        lock (counting)
        {
            done += large;
            Count();
        }
    }

    internal static void End()
    {
        lock (counting)
            Share = null;
    }

    /// <summary>Tables are packed for a single battle, too, where nobody waits.</summary>
    private static void Count()
    {
        if (Share != null)
            Share = from + (until - from) * Math.Min(1, done / size);
    }
}
