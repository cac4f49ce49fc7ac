namespace Zorv.Ui;

/// <summary>The list of friends. Those that stayed away longest lead the falling order: a full list can do without them.</summary>
public static class FriendSortingService
{
    public static SortingOrder GetDefaultFriendSortingOrder(FriendSortingRule sortingRule) =>
        sortingRule == FriendSortingRule.LastConnectTime ? SortingOrder.Descending : SortingOrder.Ascending;

    public static void Sort(FriendSortingRule sortingRule, SortingOrder sortingOrder, ref List<FriendDB> list)
    {
        var sign = SortingService.Sign(sortingOrder == GetDefaultFriendSortingOrder(sortingRule));
        SortingService.SortInPlace(list, (x, y) => sign * (sortingRule switch
        {
            FriendSortingRule.AccountLevel => x.Level.CompareTo(y.Level),
            FriendSortingRule.LastConnectTime => x.LastConnectTime.CompareTo(y.LastConnectTime),
            _ => 0,
        }));
    }
}
