namespace Zorv.Engine.Testing;

/// An empty world without a window, on a clock that only the test moves. One at a time: the engine's world is shared,
/// so a second one waits until the first is disposed.
public sealed class TestGame : IDisposable
{
    private static readonly SemaphoreSlim turn = new(1, 1);

    private readonly ManualClock clock = new();
    private readonly Action<LogLevel, string> oldLog = Log.Write;
    private readonly (string, string, string) oldFolders = (Folders.Persistent, Folders.BuiltIn, Folders.Cache);

    public TestGame()
    {
        if (!turn.Wait(TimeSpan.FromMinutes(2)))
            throw new TimeoutException("Another test game was never disposed");
        Log.Write = (level, text) =>
        {
            lock (Logs)
                Logs.Add((level, text));
        };
        Folder = Directory.CreateTempSubdirectory("zorv-test-").FullName;
        Folders.Persistent = Path.Combine(Folder, "persistent");
        Folders.Cache = Path.Combine(Folder, "cache");
        Settings.Reload();
        Time.Clock = clock;
        GameLoop.Reset();
    }

    /// A folder of this test alone.
    public string Folder { get; }

    public List<(LogLevel Level, string Text)> Logs { get; } = [];

    public IEnumerable<string> Errors => Logs.Where(entry => entry.Level == LogLevel.Error).Select(entry => entry.Text);

    /// Runs one frame that lasts so long.
    public void Step(double seconds = 1 / 60d)
    {
        clock.Seconds += seconds;
        GameLoop.Step();
    }

    /// Runs frames for a length of game time.
    public void Run(double seconds, double frame = 1 / 60d)
    {
        for (var end = clock.Seconds + seconds - 1e-9; clock.Seconds < end;)
            Step(Math.Min(frame, end - clock.Seconds + 1e-9));
    }

    /// Runs frames until something is true; lets other threads work meanwhile.
    public void Until(Func<bool> condition, string what = "the condition", double frames = 3000)
    {
        for (var i = 0; !condition(); i++)
        {
            if (i >= frames)
                throw new TimeoutException($"After {frames} frames still waiting for {what}");
            Step();
            Thread.Sleep(1);
        }
    }

    public void Dispose()
    {
        try
        {
            GameLoop.Reset();
            Time.Clock = new SystemClock();
            Log.Write = oldLog;
            (Folders.Persistent, Folders.BuiltIn, Folders.Cache) = oldFolders;
            Settings.Reload();
            Directory.Delete(Folder, true);
        }
        finally
        {
            turn.Release();
        }
    }
}

public sealed class ManualClock : IClock
{
    public double Seconds { get; set; }
}
