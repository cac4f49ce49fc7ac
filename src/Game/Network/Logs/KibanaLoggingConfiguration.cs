/*
 * Sets up log4net for the game and reports failures to a remote log. Initialize saves the previous
 * run's log, listens to Log.Written and configures the framework on a pool thread; lines that
 * arrive meanwhile wait in a list and are written first. Errors with an exception on the main
 * thread also go through HandleException, which posts each distinct one once by way of SendLog.
 * OnDestroy waits for the set-up before it takes everything down.
 */
using System.Collections;
using System.Text;
using log4net;
using log4net.Appender;
using log4net.Core;
using log4net.Layout;
using log4net.Repository.Hierarchy;

namespace Zorv.Network;

/// <summary>Writes the game's log to a file, and posts every distinct failure of a run to the remote log.</summary>
public sealed class KibanaLoggingConfiguration : MonoSingleton<KibanaLoggingConfiguration>
{
    private const string EngineLogger = "Engine";
    /// <summary>
    /// Four MiB, counted in bytes of the file.
    /// </summary>
    private const int LongestLogBody = 4 << 20;
    private const float PostSeconds = 10;

    /// <summary>
    /// Message and stack trace of each failure already reported. It also serves as the lock around
    /// the early lines.
    /// </summary>
    private readonly HashSet<string> exceptions = [];
    /// <summary>
    /// Null until Initialize, which thereby knows a second call.
    /// </summary>
    private Thread? mainThread;
    private Task configuring = Task.CompletedTask;
    /// <summary>
    /// Set at the end of Configure; Write uses it only once the early lines are gone.
    /// </summary>
    private ILog engineLog = null!;

    /// <summary>Lines that came before the framework stood. Null from then on.</summary>
    private List<(Level Level, string Text)>? early = [];

    public string LogPath { get; private set; } = "";

    /// <summary>The end of the previous run's log.</summary>
    public string LogBody { get; private set; } = "";

    public bool IsLogBodyEmpty => string.IsNullOrEmpty(LogBody);

    public void Initialize()
    {
        if (mainThread != null)
            return;
        mainThread = Thread.CurrentThread;
        LogPath = GameMain.PersistentDataPath + "/log.txt";
        // Has to come before Configure, which opens a file at the same path.
        TakeOldLog();
        Log.Written += HandleLine;
        // The set-up takes a tenth of a second, in which the title can be made.
        configuring = Task.Run(() =>
        {
            // Runs outside the lock, so other threads can go on adding early lines instead of
            // waiting for the set-up.
            Configure();
            lock (exceptions)
            {
                // Written and dropped under one lock: a new line either still joins the list or
                // comes after all of it.
                early!.ForEach(line => engineLog.Logger.Log(GetType(), line.Level, line.Text, null));
                early = null;
            }
        });
    }

    private void TakeOldLog()
    {
        try
        {
            if (!File.Exists(LogPath))
                return;
            using (var file = File.OpenRead(LogPath))
            {
                // Goes back from the end by the limit or the whole length, whichever is less. Of
                // 10 MiB the last 4 are read, of 1 MiB everything; a plain 4 MiB step would fail
                // on the shorter file.
                file.Seek(-Math.Min(file.Length, LongestLogBody), SeekOrigin.End);
                LogBody = new StreamReader(file, Encoding.UTF8).ReadToEnd();
            }
            // Stands after the using block because an open file can't be deleted everywhere.
            File.Delete(LogPath);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            // Also reached when the text was read but the file could not be deleted; the old log
            // then counts as empty.
            LogBody = "";
            Log.Warning($"The previous log: {error.Message}");
        }
    }

    private void Configure()
    {
        var layout = new PatternLayout("%message%newline");
        layout.ActivateOptions();
        var file = new FileAppender { File = LogPath, AppendToFile = true, Encoding = Encoding.UTF8, Layout = layout };
        var engine = new EngineLogAppender { Layout = layout };
        var console = new ConsoleAppender { Target = ConsoleAppender.ConsoleError, Layout = layout, Threshold = LevelOf(Log.Least) };
        // log4net's appenders take up their settings only on this call, so it follows the
        // initializers.
        foreach (var appender in new AppenderSkeleton[] { file, engine, console })
            appender.ActivateOptions();
        var repository = (Hierarchy)LogManager.GetRepository(GetType().Assembly);
        // Lines logged through the framework go to the engine and the file; those of the engine's
        // logger below go to the console and the file.
        repository.Root.AddAppender(engine);
        repository.Root.AddAppender(file);
        repository.Root.Level = Level.Trace;
        // The engine's own lines must not come back to the engine.
        var own = (Logger)repository.GetLogger(EngineLogger);
        own.Additivity = false;
        own.AddAppender(console);
        own.AddAppender(file);
        repository.Configured = true;
        engineLog = LogManager.GetLogger(GetType().Assembly, EngineLogger);
    }

    private static Level LevelOf(LogKind kind) =>
        kind switch { LogKind.Error => Level.Error, LogKind.Warning => Level.Warn, _ => Level.Info };

    private void HandleLine(LogKind kind, string text, Exception? error)
    {
        // Lines of the logging framework stand in the file already.
        if (!EngineLogAppender.IsForwarding)
            Write(LevelOf(kind), error == null ? $"{kind}: {text}" : $"{kind}: {text}: {error}");
        // Failures on other threads are written to the log but not posted.
        if (error != null && Thread.CurrentThread == mainThread)
            HandleException($"{error.GetType().Name}: {error.Message}", error.StackTrace ?? "", kind);
    }

    /// <summary>
    /// Once the early list is gone, the lock is held only for the check and not while writing.
    /// </summary>
    private void Write(Level level, string text)
    {
        lock (exceptions)
        {
            if (early != null)
            {
                early.Add((level, text));
                return;
            }
        }
        engineLog.Logger.Log(GetType(), level, text, null);
    }

    /// <summary>
    /// Only errors count. The same message with another stack trace is a new failure; an exact
    /// repeat is dropped. The set is changed here without the lock, so calls belong on the main
    /// thread.
    /// </summary>
    public void HandleException(string message, string stackTrace, LogKind type)
    {
        if (type == LogKind.Error && exceptions.Add(message + stackTrace))
            new KibanaLogModel { Type = "Exception", Message = CrashReportService.CreateMessage(message, stackTrace) }.SendLog();
    }

    /// <summary>Goes to the servers that were last connected to; nowhere before the first login.</summary>
    public void SendLog(string log, Action? onComplete)
    {
        // When one of these conditions fails nothing is started, and onComplete is not called
        // either.
        if (log.Length > 0 && DeviceSaveDataRepository.IsAlive && DeviceSaveDataRepository.Instance.Contains<LastConnectSaveData>()
            && DeviceSaveDataRepository.Instance.Get<LastConnectSaveData>().KibanaURL is { Length: > 0 } url)
            StartRoutine(co_SendLog(url, log, onComplete));
    }

    public IEnumerator co_SendLog(string url, string log, Action? onComplete)
    {
        using var call = new WebCall(url)
        {
            IsPost = true,
            Body = Encoding.UTF8.GetBytes(log),
            BodyType = "text/plain",
            Seconds = PostSeconds
        };
        yield return call.Send();
        Log.Message(call.IsSuccess ? "Upload complete!" : call.Error);
        // Called after a failed upload as well as a good one, so it tells that the attempt is
        // over, not that it worked.
        onComplete?.Invoke();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // No new lines come in from here on. The wait below then keeps the set-up from adding
        // appenders after they have been removed.
        Log.Written -= HandleLine;
        configuring.Wait();
        LogManager.GetRepository(GetType().Assembly).ResetConfiguration();
        ((Hierarchy)LogManager.GetRepository(GetType().Assembly)).Root.RemoveAllAppenders();
        ((Logger)((Hierarchy)LogManager.GetRepository(GetType().Assembly)).GetLogger(EngineLogger)).RemoveAllAppenders();
    }
}
