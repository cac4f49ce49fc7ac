namespace Zorv.Core;

/// <summary>Holds lines for a log window inside the game.</summary>
public sealed class LogCacher : Behaviour
{
    public static readonly List<Log> Logs = [];

    public record struct Log(long logID, string message, LogKind logType, Color color, bool isStack, bool charReturn);
}
