namespace Zorv.Engine;

public enum LogLevel { Info, Warning, Error }

/// What the engine has to say. The program decides where it goes.
public static class Log
{
    /// Called on the thread that writes.
    public static Action<LogLevel, string> Write { get; set; } = (level, text) =>
        (level == LogLevel.Info ? Console.Out : Console.Error).WriteLine(text);

    public static void Info(string text) => Write(LogLevel.Info, text);
    public static void Warning(string text) => Write(LogLevel.Warning, text);
    public static void Error(string text) => Write(LogLevel.Error, text);
    public static void Error(Exception error, string where) => Write(LogLevel.Error, $"{where}: {error}");
}
