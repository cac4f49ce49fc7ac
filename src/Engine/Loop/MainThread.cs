using System.Collections.Concurrent;

namespace Zorv.Engine;

/// <summary>Results of other threads come in here, at the start of the next frame.</summary>
public static class MainThread
{
    private static readonly ConcurrentQueue<Action> Waiting = new();

    public static void Post(Action action) => Waiting.Enqueue(action);

    internal static void Run()
    {
        for (var count = Waiting.Count; count > 0 && Waiting.TryDequeue(out var action); count--)
        {
            try
            {
                action();
            }
            catch (Exception error)
            {
                Log.Error("A posted result", error);
            }
        }
    }

    internal static void Reset() => Waiting.Clear();
}
