namespace Zorv.LocalServer;

/// <summary>
/// Work beside all calls. No call waits for it, and what a thread or a timer throws would end the game, so it goes into the log.
/// </summary>
internal static class Beside
{
    public static void Run(string name, Action work) =>
        new Thread(() => Try(name, work)) { IsBackground = true, Name = name }.Start();

    /// <summary>Until the answer is disposed. After a turn that has failed the next one comes all the same.</summary>
    public static IDisposable Repeat(string name, TimeSpan pause, Action work) => new Timer(_ => Try(name, work), null, pause, pause);

    public static void Try(string name, Action work)
    {
        try
        {
            work();
        }
        catch (Exception error)
        {
            Log.Error($"{name} has failed", error);
        }
    }
}
