namespace Zorv.Core;

/// <summary>The game's clock: the server's time, as far as the client knows it.</summary>
public static class ServerClock
{
    /// <summary>Where the time comes from. The start-up names the synchronised clock; tests name their own.</summary>
    public static Func<DateTime> Source { get; set; } = static () => DateTime.Now;

    public static DateTime Now => Source();
}
