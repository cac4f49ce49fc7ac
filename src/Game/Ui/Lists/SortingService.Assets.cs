/*
 * Orders assets by rarity, level, star grade and tier, starting with the chosen target. GetSorted
 * copies the list, builds the queue of targets and sorts with Compare, which returns the first
 * result that isn't 0. One direction holds for the whole queue, unlike the rule chains, where each
 * key has its own default.
 */
namespace Zorv.Ui;

public static partial class SortingService
{
    /// <summary>
    /// The order here is the order of the tie-breaks: priority Level gives Level, Rarity,
    /// StarGrade, Tier.
    /// </summary>
    private static readonly SortingTarget[] Targets = [SortingTarget.Rarity, SortingTarget.Level, SortingTarget.StarGrade,
        SortingTarget.Tier];

    public static int CompareRarity(AssetObjectBase a, AssetObjectBase b, bool bAscending) =>
        Sign(bAscending) * a.Rarity.CompareTo(b.Rarity);

    public static int CompareTier(AssetObjectBase a, AssetObjectBase b, bool bAscending) => Sign(bAscending) * a.Tier.CompareTo(b.Tier);

    public static int CompareStarGrade(AssetObjectBase a, AssetObjectBase b, bool bAscending) =>
        Sign(bAscending) * a.StarGrade.CompareTo(b.StarGrade);

    /// <summary>0 when one of them has no level at all.</summary>
    public static int CompareLevel(AssetObjectBase a, AssetObjectBase b, bool bAscending) =>
        a.HasLevel && b.HasLevel ? Sign(bAscending) * a.Level.CompareTo(b.Level) : 0;

    /// <summary>The chosen one first.</summary>
    public static Queue<SortingTarget> GetSortingQueue(SortingTarget priority) =>
        new([priority, .. Targets.Where(target => target != priority)]);

    /// <summary>A new list.</summary>
    public static List<AssetObjectBase> GetSorted(List<AssetObjectBase> candidateList, SortingTarget priority, bool bAscending)
    {
        var queue = GetSortingQueue(priority).ToArray();
        // SortInPlace clears and refills what it is given, so it gets a copy and the caller's list
        // stays as it was.
        var sorted = candidateList.ToList();
        SortInPlace(sorted, (x, y) => Compare(x, y, queue, bAscending));
        return sorted;
    }

    /// <summary>What is missing comes first in both directions.</summary>
    internal static int Compare(AssetObjectBase? x, AssetObjectBase? y, IEnumerable<SortingTarget> queue, bool bAscending)
    {
        // False sorts before true: a null x against a present y gives -1, two nulls give 0. The
        // direction is left out on purpose.
        if (x == null || y == null)
            return (x != null).CompareTo(y != null);
        foreach (var target in queue)
        {
            var result = target switch
            {
                SortingTarget.Rarity => CompareRarity(x, y, bAscending),
                SortingTarget.Level => CompareLevel(x, y, bAscending),
                SortingTarget.StarGrade => CompareStarGrade(x, y, bAscending),
                SortingTarget.Tier => CompareTier(x, y, bAscending),
                _ => 0,
            };
            if (result != 0)
                return result;
        }
        return 0;
    }
}
