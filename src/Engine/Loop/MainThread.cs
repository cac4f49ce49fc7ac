using System.Collections.Concurrent;

namespace Zorv.Engine;

/// <summary>Results of other threads come in here, at the start of the next frame.</summary>
public static class MainThread
{
    private static readonly ConcurrentQueue<Action> Waiting = new();
    private static volatile bool isAwaited;

    /// <summary>Something came for which somebody stands still: the next frame should not wait for its time.</summary>
    public static bool IsAwaited => isAwaited;

    /// <summary>
    /// While a window opens, the game already runs beside it, without anything that it could draw on: what is loaded becomes pictures
    /// later.
    /// </summary>
    public static bool IsHeld { get; set; }

    public static void Post(Action action) => Waiting.Enqueue(action);

    public static void PostAwaited(Action action)
    {
        Post(action);
        isAwaited = true;
    }

    internal static void Run()
    {
        if (IsHeld)
            return;
        isAwaited = false;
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

    internal static void Reset()
    {
        Waiting.Clear();
        isAwaited = false;
        IsHeld = false;
    }
}
