namespace Zorv.Engine;

/// The batches of the interface. They are kept between frames and drawn by `Queue` over what the cameras see.
public static class InterfaceRenderer
{
    public const int DefaultLayer = 5;

    private static readonly List<QuadBatch> Kept = [];
    private static bool isSorted = true;

    public static IReadOnlyList<QuadBatch> Batches => Kept;

    public static void Add(QuadBatch batch)
    {
        if (batch.IsKept)
            return;
        batch.IsKept = true;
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

    /// Call after changing the `Queue` of a batch that is in.
    public static void Sort() => isSorted = false;

    internal static List<QuadBatch> Sorted()
    {
        if (isSorted)
            return Kept;
        // Equal queues keep the order in which they came.
        var ordered = Kept.OrderBy(static batch => batch.Queue).ToArray();
        Kept.Clear();
        Kept.AddRange(ordered);
        isSorted = true;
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
