namespace Zorv.Engine.Testing;

/// <summary>
/// An empty world on a manual clock, without a window. Tests that use one share a collection: there is one world a process.
/// </summary>
public sealed class World : IDisposable
{
    public const string Collection = "World";

    private readonly Action<LogKind, string, Exception?> listener;

    static World() => PictureMemory.Begin();

    public World()
    {
        GameLoop.Reset();
        Folders.Use(Folder);
        Settings.Reload();
        listener = (kind, text, error) =>
        {
            lock (Lines)
                Lines.Add($"{kind}: {text}{(error == null ? "" : ": " + error.Message)}");
        };
        Log.Written += listener;
    }

    /// <summary>Everything that this world writes goes below it.</summary>
    public string Folder { get; } = Directory.CreateTempSubdirectory("zorv-world-").FullName;

    /// <summary>What was logged since the world began.</summary>
    public List<string> Lines { get; } = [];

    /// <summary>
    /// Seconds that pass in each frame of `Until`, which takes about a thousandth of a real one. Where time-outs of the game itself
    /// apply, a busy machine needs a clock that doesn't run ahead of it.
    /// </summary>
    public float Pace { get; set; } = 1 / 60f;

    /// <summary>
    /// Tells when this thread alone has something to do, as in the middle of a fight. The others need no time then, and `Until` rests
    /// once in ten frames.
    /// </summary>
    public Func<bool> WorksAlone { get; set; } = static () => false;

    public void Frames(int count, float seconds = 1 / 60f)
    {
        for (var i = 0; i < count; i++)
            GameLoop.Frame(seconds);
    }

    /// <summary>
    /// Goes on until `condition` holds; false after `seconds` of the world's time. Other threads keep to no clock of ours, so a
    /// busy machine gets some real seconds as well.
    /// </summary>
    public bool Until(Func<bool> condition, float seconds = 10)
    {
        var real = new OwnTime();
        var frame = 0;
        for (var end = Time.UnscaledNow + seconds; Time.UnscaledNow < end || real.Seconds < 20; GameLoop.Frame(Pace))
        {
            real.Step();
            if (condition())
                return true;
            if (++frame % 10 == 0 || AssetLoader.IsBusy || !WorksAlone())
                Thread.Sleep(1);
        }
        return condition();
    }

    /// <summary>
    /// As `Until`, for what may well never come: the world's own seconds count, once everything that it asked for is loaded.
    /// </summary>
    public bool Within(float seconds, Func<bool> condition)
    {
        for (var end = Time.UnscaledNow + seconds; Time.UnscaledNow < end; GameLoop.Frame(Pace))
        {
            if (condition())
                return true;
            if (AssetLoader.IsBusy)
                end = Time.UnscaledNow + seconds;
            Thread.Sleep(1);
        }
        return condition();
    }

    /// <summary>A finger that touches a place and leaves it, in pixels from the lower left corner.</summary>
    public void Tap(System.Numerics.Vector2 place)
    {
        Input.Report(0, TouchPhase.Began, place);
        Input.Report(0, TouchPhase.Ended, place);
        Frames(3);
    }

    public void Dispose()
    {
        GameLoop.Reset();
        Log.Written -= listener;
        Settings.Reload();
        DeleteFolder();
    }

    /// <summary>Work that isn't waited for may still write into it.</summary>
    private void DeleteFolder()
    {
        for (var tries = 20; ; tries--)
            try
            {
                Directory.Delete(Folder, recursive: true);
                return;
            }
            catch (IOException) when (tries > 0)
            {
                Thread.Sleep(100);
            }
    }
}
