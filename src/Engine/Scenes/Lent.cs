namespace Zorv.Engine;

/// <summary>Lists lent for the length of a call on the main thread, so that what happens often allocates nothing.</summary>
internal static class Lent<T>
{
    private static readonly Stack<List<T>> Idle = new();

    public static List<T> Take() => Idle.TryPop(out var list) ? list : [];

    public static void Return(List<T> list)
    {
        list.Clear();
        Idle.Push(list);
    }
}
