using log4net.Appender;
using log4net.Core;

namespace Zorv.Core;

/// <summary>Takes debug and error events of the logging framework to the engine's log.</summary>
public sealed class EngineLogAppender : AppenderSkeleton
{
    /// <summary>The engine's line being written came from here.</summary>
    [field: ThreadStatic] public static bool IsForwarding { get; private set; }

    protected override void Append(LoggingEvent loggingEvent)
    {
        var text = RenderLoggingEvent(loggingEvent);
        IsForwarding = true;
        try
        {
            if (loggingEvent.Level?.Name == "DEBUG")
                Log.Message(text);
            else if (loggingEvent.Level?.Name == "ERROR")
                Log.Error(text);
        }
        finally
        {
            IsForwarding = false;
        }
    }
}
