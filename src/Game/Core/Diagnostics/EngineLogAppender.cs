using log4net.Appender;
using log4net.Core;

namespace Zorv.Core;

/// Takes debug and error events of the logging framework to the engine's log.
public sealed class EngineLogAppender : AppenderSkeleton
{
    protected override void Append(LoggingEvent loggingEvent)
    {
        var text = RenderLoggingEvent(loggingEvent);
        if (loggingEvent.Level?.Name == "DEBUG")
            Log.Message(text);
        else if (loggingEvent.Level?.Name == "ERROR")
            Log.Error(text);
    }
}
