namespace Zorv.Engine;

/// Where time comes from: seconds since some fixed moment.
public interface IClock
{
    double Seconds { get; }
}

public sealed class SystemClock : IClock
{
    private readonly System.Diagnostics.Stopwatch watch = System.Diagnostics.Stopwatch.StartNew();

    public double Seconds => watch.Elapsed.TotalSeconds;
}

/// The clocks of the running frame, in seconds.
public static class Time
{
    private static IClock clock = new SystemClock();
    private static double startedAt;

    internal static double Scaled, Unscaled, Real;

    public static IClock Clock
    {
        get => clock;
        set
        {
            clock = value;
            startedAt = value.Seconds - Real;
        }
    }

    public static float Delta { get; private set; }
    public static float UnscaledDelta { get; private set; }

    /// Since the start, as the frames counted it.
    public static float Now => (float)Scaled;
    public static float UnscaledNow => (float)Unscaled;

    /// Since the start by the clock itself; it moves on within a frame.
    public static float RealNow => (float)(clock.Seconds - startedAt);

    public static float Scale { get; set; } = 1;

    public static float FixedStep { get; set; } = 0.02f;

    /// A longer frame counts as this long. The window's loop sets a third of a second.
    public static float MaxDelta { get; set; } = float.PositiveInfinity;

    public static int Frame { get; private set; }

    /// Frames a second that the window aims at.
    public static int TargetRate { get; set; } = 60;

    internal static void Tick()
    {
        var now = clock.Seconds - startedAt;
        UnscaledDelta = (float)Math.Clamp(now - Real, 0, MaxDelta);
        Delta = UnscaledDelta * Math.Max(0, Scale);
        Real = now;
        Unscaled += UnscaledDelta;
        Scaled += Delta;
        Frame++;
    }

    internal static void Reset()
    {
        Scaled = Unscaled = Real = 0;
        Delta = UnscaledDelta = 0;
        (Scale, FixedStep, MaxDelta, TargetRate, Frame) = (1, 0.02f, float.PositiveInfinity, 60, 0);
        startedAt = clock.Seconds;
    }
}
