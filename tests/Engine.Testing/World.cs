namespace Zorv.Engine.Testing;

/// An empty world on a manual clock, without a window. Tests that use one share a collection: there is one world a process.
public sealed class World : IDisposable
{
    public const string Collection = "World";

    private readonly Action<LogKind, string, Exception?> listener;

    public World()
    {
        GameLoop.Reset();
        listener = (kind, text, error) =>
        {
            lock (Lines)
                Lines.Add($"{kind}: {text}{(error == null ? "" : ": " + error.Message)}");
        };
        Log.Written += listener;
    }

    /// What was logged since the world began.
    public List<string> Lines { get; } = [];

    public void Frames(int count, float seconds = 1 / 60f)
    {
        for (var i = 0; i < count; i++)
            GameLoop.Frame(seconds);
    }

    /// Goes on until `condition` holds; false after `seconds` of the world's time.
    public bool Until(Func<bool> condition, float seconds = 10)
    {
        for (var end = Time.UnscaledNow + seconds; Time.UnscaledNow < end; GameLoop.Frame(1 / 60f))
        {
            if (condition())
                return true;
            Thread.Sleep(0);
        }
        return condition();
    }

    public void Dispose()
    {
        GameLoop.Reset();
        Log.Written -= listener;
    }
}
