namespace Zorv.Engine;

/// <summary>The batches of the interface. They are kept between frames and drawn by `Queue` over what the cameras see.</summary>
public static class InterfaceRenderer
{
    public const int DefaultLayer = 5;

    private static readonly List<QuadBatch> Kept = [];
    private static bool isSorted = true;
    private static int arrivals;

    public static IReadOnlyList<QuadBatch> Batches => Kept;

    public static void Add(QuadBatch batch)
    {
        if (batch.IsKept)
            return;
        batch.IsKept = true;
        batch.Arrival = arrivals++;
        Kept.Add(batch);
        isSorted = false;
    }

    public static void Remove(QuadBatch batch)
    {
        if (!batch.IsKept)
            return;
        batch.IsKept = false;
        Kept.Remove(batch);
    }

    /// <summary>Call after changing the `Queue` of a batch that is in.</summary>
    public static void Sort() => isSorted = false;

    internal static List<QuadBatch> Sorted()
    {
        if (isSorted)
            return Kept;
        isSorted = true;
        // Equal queues keep the order in which they came.
        Kept.Sort(static (a, b) => a.Queue != b.Queue ? a.Queue.CompareTo(b.Queue) : a.Arrival - b.Arrival);
        return Kept;
    }

    internal static void Reset()
    {
        foreach (var batch in Kept)
            batch.IsKept = false;
        Kept.Clear();
        isSorted = true;
    }
}
