/*
 * Sorts management notices in place by display order, then by start date, both in the requested
 * direction.
 */
namespace Zorv.Ui;

public static class NoticeSortingService
{
    public static int CompareDisplayOrder(ManagementNoticeData a, ManagementNoticeData b, bool bAscending) =>
        SortingService.Sign(bAscending) * a.DisplayOrder.CompareTo(b.DisplayOrder);

    public static int CompareDate(ManagementNoticeData a, ManagementNoticeData b, bool bAscending) =>
        SortingService.Sign(bAscending) * a.StartDate.CompareTo(b.StartDate);

    public static void Sort(SortingOrder sortingOrder, ref List<ManagementNoticeData> list)
    {
        var isAscending = sortingOrder == SortingOrder.Ascending;
        // Descending, display orders 2 and 1 give -1 * 1 = -1, so 2 goes first. The date is
        // compared only on a tie.
        SortingService.SortInPlace(list, (x, y) => CompareDisplayOrder(x, y, isAscending) is not 0 and var order ? order
            : CompareDate(x, y, isAscending));
    }
}
