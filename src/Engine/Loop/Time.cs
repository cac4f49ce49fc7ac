namespace Zorv.Engine;

/// <summary>The clocks of the running frame, in seconds.</summary>
public static class Time
{
    public static float Delta { get; private set; }

    public static float UnscaledDelta { get; private set; }

    /// <summary>
    /// Seconds that run on within a frame, on a clock that can't be set. The window brings it; without one the frames themselves count.
    /// </summary>
    public static double Steady => SteadyClock?.Invoke() ?? unscaledNow;

    /// <summary>Asked by several threads.</summary>
    public static Func<double>? SteadyClock { get; set; }

    public static float Now => (float)now;

    public static float UnscaledNow => (float)unscaledNow;

    /// <summary>0 stands still: scaled clocks, waits and animations with it.</summary>
    public static float Scale { get; set; } = 1;

    public static float FixedDelta { get; set; } = 0.02f;

    public static int FrameCount { get; private set; }

    public static int TargetFrameRate { get; set; } = 60;

    private static double now, unscaledNow;

    internal static void Advance(float delta)
    {
        UnscaledDelta = delta;
        Delta = delta * Scale;
        now += Delta;
        unscaledNow += delta;
        FrameCount++;
    }

    internal static void Reset()
    {
        now = 0;
        unscaledNow = 0;
        Delta = 0;
        UnscaledDelta = 0;
        FrameCount = 0;
        Scale = 1;
    }
}
