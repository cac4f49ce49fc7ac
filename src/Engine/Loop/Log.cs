namespace Zorv.Engine;

public enum LogKind
{
    Message,
    Warning,
    Error,
}

/// <summary>The engine's console. Listeners see every line; without one it goes to standard error.</summary>
public static class Log
{
    /// <summary>Standard error tells nothing lighter: a player's terminal has no use for messages.</summary>
    public static LogKind Least { get; set; }

    public static event Action<LogKind, string, Exception?>? Written;

    public static void Message(string text) => Write(LogKind.Message, text, null);

    public static void Warning(string text) => Write(LogKind.Warning, text, null);

    public static void Error(string text) => Write(LogKind.Error, text, null);

    public static void Error(string where, Exception error) => Write(LogKind.Error, where, error);

    private static void Write(LogKind kind, string text, Exception? error)
    {
        if (Written is Action<LogKind, string, Exception?> listeners)
            listeners(kind, text, error);
        else if (kind >= Least)
            Console.Error.WriteLine(error == null ? $"{kind}: {text}" : $"{kind}: {text}: {error}");
    }
}
