namespace Zorv.Engine;

/// Something that ends on its own and that a step routine can wait for: a load, a request, a clip.
public interface IWaitable
{
    bool IsDone { get; }
}

/// What a step routine may yield besides null (the next frame), another routine, a nested iterator, a load or a request.
public static class Wait
{
    /// After drawing.
    public static object EndOfFrame { get; } = new();

    /// Seconds of game time, which follow Time.Scale.
    public static object Seconds(float seconds) => new Delay(seconds, false);

    public static object RealSeconds(float seconds) => new Delay(seconds, true);

    public static object Until(Func<bool> condition) => condition;

    public static object While(Func<bool> condition) => new Func<bool>(() => !condition());
}

/// Counted from the moment it is yielded, so one object can serve many waits.
internal sealed record Delay(float Seconds, bool IsReal);
