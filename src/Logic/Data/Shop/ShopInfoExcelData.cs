/*
 * Turns a shop row, common or event, into one object and works out from the server time when its
 * products last changed, when they change next and which group of products is current. There are
 * two schedules: refreshes by cool time counted from the daily reset, used when IsRefresh is set,
 * and a monthly change on ShopUpdateDate. CalcRecentRefreshTime does the dating, and
 * CalcNextRefreshTime and GetCurrentGroupId build on its result. A shop with neither schedule
 * makes all three throw, so callers have to know the kind of shop first.
 */
namespace Zorv.Data;

/// <summary>A shop: what it takes, when it is open and when its products change.</summary>
public class ShopInfoExcelData
{
    public ShopInfoExcelData(ShopInfoExcel row)
    {
        CategoryType = row.CategoryType;
        AutoRefreshCoolTime = row.AutoRefreshCoolTime;
        RefreshServiceGoodsIds = row.GetGoodsIdArray();
        IsRefresh = row.IsRefresh;
        IsSoldOutDimmed = row.IsSoldOutDimmed;
        RefreshableCount = row.RefreshAbleCount;
        OpenPeriodFrom = RowValues.Date(row.OpenPeriodFrom, DateTime.MinValue);
        OpenPeriodTo = RowValues.Date(row.OpenPeriodTo, DateTime.MinValue);
        ShopProductUpdateTime = RowValues.Date(row.ShopProductUpdateTime, DateTime.MinValue);
        CostParcelId = row.GetCostParcelIdArray();
        CostParcelType = row.GetCostParcelTypeArray();
        DisplayParcelType = row.DisplayParcelType;
        DisplayParcelId = row.DisplayParcelId;
        IsShopVisible = row.IsShopVisible;
        DisplayOrder = row.DisplayOrder;
        // Day 0 means no monthly change: the constructor ends here and ShopUpdateGroupIds stays
        // null, which GetCurrentGroupId relies on to refuse such a shop.
        if (row.ShopUpdateDate is not (not 0 and var day))
            return;
        ShopUpdateDate = day;
        // One group for each month, January first, because GetCurrentGroupId reads the entry at
        // month - 1. The order of the columns must stay.
        ShopUpdateGroupIds =
        [
            row.ShopUpdateGroupId1, row.ShopUpdateGroupId2, row.ShopUpdateGroupId3, row.ShopUpdateGroupId4, row.ShopUpdateGroupId5,
            row.ShopUpdateGroupId6,
            row.ShopUpdateGroupId7, row.ShopUpdateGroupId8, row.ShopUpdateGroupId9, row.ShopUpdateGroupId10, row.ShopUpdateGroupId11,
            row.ShopUpdateGroupId12,
        ];
    }

    /// <summary>
    /// Event shops get no update day and no groups here, so only the cool time schedule can apply
    /// to them.
    /// </summary>
    public ShopInfoExcelData(EventContentShopInfoExcel row)
    {
        EventContentId = row.EventContentId;
        CategoryType = row.CategoryType;
        AutoRefreshCoolTime = row.AutoRefreshCoolTime;
        RefreshServiceGoodsIds = row.GetGoodsIdArray();
        IsRefresh = row.IsRefresh;
        IsSoldOutDimmed = row.IsSoldOutDimmed;
        RefreshableCount = row.RefreshAbleCount;
        OpenPeriodFrom = RowValues.Date(row.OpenPeriodFrom, DateTime.MinValue);
        OpenPeriodTo = RowValues.Date(row.OpenPeriodTo, DateTime.MinValue);
        ShopProductUpdateTime = RowValues.Date(row.ShopProductUpdateDate, DateTime.MinValue);
        CostParcelId = row.GetCostParcelIdArray();
        CostParcelType = row.GetCostParcelTypeArray();
        IsShopVisible = true;
        // The number of the category serves as the order, so event shops sort as the enum does.
        DisplayOrder = (int)row.CategoryType;
    }

    public long EventContentId { get; set; }
    public bool IsSoldOutDimmed { get; set; }
    public long[] CostParcelId { get; set; }
    public ParcelType[] CostParcelType { get; set; }
    public ShopCategoryType CategoryType { get; set; }
    public DateTime OpenPeriodFrom { get; set; }
    public DateTime OpenPeriodTo { get; set; }
    public DateTime ShopProductUpdateTime { get; set; }

    /// <summary>What the first, second and further refreshes by hand cost; the last one stays.</summary>
    public long[] RefreshServiceGoodsIds { get; set; }

    /// <summary>Every refresh shows the same, as nothing has an alternative.</summary>
    public bool IsProductListAlwaysSame { get; set; }
    public ParcelType DisplayParcelType { get; set; }
    public long DisplayParcelId { get; set; }
    public bool IsShopVisible { get; set; }
    public int DisplayOrder { get; set; }
    public bool IsRefresh { get; set; }

    /// <summary>Milliseconds.</summary>
    public long AutoRefreshCoolTime { get; set; }
    public long RefreshableCount { get; set; }

    /// <summary>The day of the month on which the products change; 0 for shops without such a day.</summary>
    public int ShopUpdateDate { get; set; }
    public int[]? ShopUpdateGroupIds { get; set; }

    /// <summary>Automatic refreshes fall at the daily reset and every cool time after it, anew each day.</summary>
    public DateTime CalcRecentRefreshTime(DateTime serverTime)
    {
        if (IsRefresh)
        {
            var last = TimeService.GetLastRefreshDate(serverTime);
            // Rounded to whole milliseconds, so that the division below is one of integers and
            // drops the part of a cool time not yet over.
            var passed = (long)Math.Round((serverTime - last).TotalMilliseconds);
            // With a reset at 04:00, a cool time of 21600000 (six hours) and a server time of
            // 17:30, 48600000 / 21600000 gives 2, so the last refresh was at 16:00. A cool time of
            // 0 leaves just the daily reset and avoids a division by zero.
            return AutoRefreshCoolTime == 0 ? last : last.AddMilliseconds(passed / AutoRefreshCoolTime * AutoRefreshCoolTime);
        }
        if (ShopUpdateDate == 0)
            throw NotRefreshed();
        // The day has to exist in the current month, or the DateTime constructor throws.
        var update = new DateTime(serverTime.Year, serverTime.Month, ShopUpdateDate, 4, 0, 0);
        // With day 10, 5 March gives 10 February at 04:00. At exactly 04:00 on 10 March the new
        // month already counts.
        return update > serverTime ? update.AddMonths(-1) : update;
    }

    public DateTime CalcNextRefreshTime(DateTime serverTime) =>
        IsRefresh ? CalcRecentRefreshTime(serverTime).AddMilliseconds(AutoRefreshCoolTime)
        : ShopUpdateDate != 0 ? CalcRecentRefreshTime(serverTime).AddMonths(1)
        : throw NotRefreshed();

    /// <summary>The group that came with the latest change: until the update day it is the month's before.</summary>
    public int GetCurrentGroupId(DateTime serverTime) =>
        ShopUpdateGroupIds?[CalcRecentRefreshTime(serverTime).Month - 1] ?? throw NotRefreshed();

    /// <summary>
    /// Returns the exception instead of throwing it, so that callers can use it in throw
    /// expressions.
    /// </summary>
    private InvalidOperationException NotRefreshed() => new($"ShopData: {CategoryType}/{EventContentId} is not auto refreshed shop");
}
