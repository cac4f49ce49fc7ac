namespace Zorv.Engine;

/// Lists lent for the length of a call on the main thread, so that repeated passes allocate nothing.
internal static class Lists<T>
{
    private static readonly Stack<List<T>> idle = new();

    public static List<T> Rent() => idle.TryPop(out var list) ? list : [];

    public static void Return(List<T> list)
    {
        list.Clear();
        idle.Push(list);
    }
}
