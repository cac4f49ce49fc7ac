/*
 * Files shops, their products and the candidates for refreshing by event and by event with
 * category, the latter two also by id, and sets the order in which the whole class is loaded.
 * LoadAllTablesFromAsset asks for the tables, LoadDataFromTables builds the lookups from them, and
 * DataPreprocessing builds the shop lookups again with the events' rows added. Both go through
 * IndexShops, which replaces all of these lookups at once. Event id 0 stands for the common shops.
 * IsShopProductOpen joins two lookups: a product is closed if no shop is filed under its event and
 * category.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Data;

/// <summary>
/// Everything that is bought with the game's own money: shops and their products here, goods and recruits in their own files.
/// An event's shops stand beside the common ones, under the event's id.
/// </summary>
public partial class ShopData : DataBase
{
    /// <summary>A shop is not refreshed by hand when it refreshes itself so soon.</summary>
    public const int BlockRefreshSecond = 60;

    /// <summary>
    /// Raw rows of the common table. IndexShops leaves it alone, so GetCategoryShopParcelCost,
    /// which reads it, does not see the events' shops.
    /// </summary>
    private Dictionary<long, ShopExcel> shopExcelTable = [];
    private Dictionary<long, ShopExcelData> shopExcelDataDic = [];
    private Dictionary<long, ShopRefreshExcelData> shopRefreshExcelDataDic = [];
    private Dictionary<long, List<ShopInfoExcelData>> shopInfoExcelDataByEventContentId = [];
    /// <summary>
    /// The entry under 0 is more than a lookup: DataPreprocessing takes the common products back
    /// from it.
    /// </summary>
    private Dictionary<long, List<ShopExcelData>> shopExcelDataByEventContentId = [];
    private Dictionary<long, List<ShopRefreshExcelData>> shopRefreshExcelDataByEventContentId = [];
    private Dictionary<EventContentShopKeyPair, ShopInfoExcelData> shopInfoExcelDataByKeyPair = [];
    private Dictionary<EventContentShopKeyPair, List<ShopExcelData>> shopExcelDataByKeyPair = [];
    private Dictionary<EventContentShopKeyPair, List<ShopRefreshExcelData>> shopRefreshExcelDataByKeyPair = [];

    /// <summary>
    /// Holds the common products' ids after loading and the events' as well after
    /// DataPreprocessing. IndexShops puts a new dictionary in place, so keys fetched earlier do not
    /// follow; fetch them again.
    /// </summary>
    public IEnumerable<long> ShopKeys => shopExcelDataDic.Keys;
    public IEnumerable<long> ShopRefreshKeys => shopRefreshExcelDataDic.Keys;

    /// <summary>
    /// Every table that LoadDataFromTables and its helpers read is named here. A new one needs its
    /// line here as well as its reading there.
    /// </summary>
    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<ShopExcelTable>();
        LoadTableFromAsset<ShopRefreshExcelTable>();
        LoadTableFromAsset<ShopInfoExcelTable>();
        LoadTableFromAsset<GoodsExcelTable>();
        LoadTableFromAsset<GachaGroupExcelTable>();
        LoadTableFromAsset<GachaElementExcelTable>();
        LoadTableFromAsset<GachaElementRecursiveExcelTable>();
        LoadTableFromAsset<ShopRecruitExcelTable>();
        LoadTableFromAsset<ShopFreeRecruitExcelTable>();
        LoadTableFromAsset<ShopFreeRecruitPeriodExcelTable>();
        LoadTableFromAsset<LocalizeGachaShopExcelTable>();
        LoadTableFromAsset<PickupDuplicateBonusExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        shopExcelTable = DataManager.GetTable<ShopExcelTable>().Rows().LastBy(row => row.Id);
        // Only common rows are known at this point; the events' rows follow in DataPreprocessing.
        IndexShops(DataManager.GetTable<ShopExcelTable>().Rows().Select(row => new ShopExcelData(row)),
            DataManager.GetTable<ShopRefreshExcelTable>().Rows().Select(row => new ShopRefreshExcelData(row)),
            DataManager.GetTable<ShopInfoExcelTable>().Rows().Select(row => new ShopInfoExcelData(row)));
        LoadRecruits();
        LoadGoods();
        LoadGachas();
    }

    /// <summary>The events' shops join the common ones.</summary>
    public override void DataPreprocessing()
    {
        // Needs the rows of EventContentData, and this class's own LoadDataFromTables to have run,
        // since the entries under 0 are the starting point.
        var events = DataManager.Need<EventContentData>();
        // Starts from the common entries and not from the full lists, so running it again does not
        // double the events: 3 common and 2 event products make 5 each time, given that event rows
        // carry an id other than 0.
        IndexShops(All(shopExcelDataByEventContentId).Concat(events.ShopExcels.Select(row => new ShopExcelData(row))),
            All(shopRefreshExcelDataByEventContentId).Concat(events.ShopRefreshExcels.Select(row => new ShopRefreshExcelData(row))),
            All(shopInfoExcelDataByEventContentId).Concat(events.ShopInfoExcels.Select(row => new ShopInfoExcelData(row))));
        // Must follow IndexShops, as it reads the lookups just built. When no two candidates share
        // a refresh group, there is nothing to choose between: groups 1, 2, 3 give true, groups 1,
        // 1, 2 give false. Shops that do not refresh, or have no candidates, keep the value they
        // were built with.
        foreach (var (key, info) in shopInfoExcelDataByKeyPair)
            if (info.IsRefresh && shopRefreshExcelDataByKeyPair.TryGetValue(key, out var candidates))
                info.IsProductListAlwaysSame = candidates.IsUniqueBy(candidate => candidate.RefreshGroup);

        // Events that were joined before come anew.
        static IEnumerable<T> All<T>(Dictionary<long, List<T>> byEvent) => byEvent.GetValueOrDefault(0) ?? [];
    }

    private void IndexShops(IEnumerable<ShopExcelData> products, IEnumerable<ShopRefreshExcelData> candidates,
        IEnumerable<ShopInfoExcelData> infos)
    {
        // The sequences create their objects while they are read, so each is read once into a
        // list. Read anew for every lookup, they would yield different objects, and
        // IsProductListAlwaysSame, set through the lookup by pair, would not show in the lookup by
        // event.
        var (productList, candidateList, infoList) = (products.ToList(), candidates.ToList(), infos.ToList());
        // One entry remains per id here, while the lists by event keep repeated ids side by side
        // for ValidateProducts to find.
        shopExcelDataDic = productList.LastBy(data => data.UniqueId);
        shopExcelDataByEventContentId = productList.ListsBy(data => data.EventContentId);
        // The category alone would not do as a key, because the same category can occur under
        // several events.
        shopExcelDataByKeyPair = productList.ListsBy(data => new EventContentShopKeyPair(data.EventContentId, data.CategoryType));
        shopRefreshExcelDataDic = candidateList.LastBy(data => data.UniqueId);
        shopRefreshExcelDataByEventContentId = candidateList.ListsBy(data => data.EventContentId);
        shopRefreshExcelDataByKeyPair = candidateList.ListsBy(data => new EventContentShopKeyPair(data.EventContentId, data.CategoryType));
        shopInfoExcelDataByEventContentId = infoList.ListsBy(data => data.EventContentId);
        shopInfoExcelDataByKeyPair = infoList.LastBy(data => new EventContentShopKeyPair(data.EventContentId, data.CategoryType));
    }

    // Shops.

    public static bool IsEventContentShopCategory(ShopCategoryType type) =>
        type is >= ShopCategoryType.EventContent_0 and <= ShopCategoryType.EventContent_4;

    /// <summary>
    /// Event categories are refused before the lookup, so they give false whatever is filed under
    /// event 0.
    /// </summary>
    public bool TryGetShopInfoExcelDataForCommonShop(ShopCategoryType shopType, [NotNullWhen(true)] out ShopInfoExcelData? data)
    {
        data = IsEventContentShopCategory(shopType) ? null : GetShopInfoExcelDataByShopType(0, shopType);
        return data != null;
    }

    public bool TryGetShopInfoExcelDataByKeyPair(long eventContentId, ShopCategoryType shopType,
        [NotNullWhen(true)] out ShopInfoExcelData? data) =>
        shopInfoExcelDataByKeyPair.TryGetValue(new EventContentShopKeyPair(eventContentId, shopType), out data);

    /// <summary>All common shops, whatever their category.</summary>
    public bool TryGetAllShopInfoExcelDataForCommonShop(ShopCategoryType shopType, [NotNullWhen(true)] out List<ShopInfoExcelData>? datas)
    {
        // The category only decides whether there is an answer; it does not filter the list. Null
        // also comes back when there are no common shops.
        datas = IsEventContentShopCategory(shopType) ? null : GetShopInfoExcelDataListByEventContentId(0);
        return datas != null;
    }

    /// <summary>
    /// Event id 0 gives the common shops, and an id without shops gives false, not an empty list.
    /// </summary>
    public bool TryGetShopInfoExcelDataByEventContentId(long eventContentId, [NotNullWhen(true)] out List<ShopInfoExcelData>? datas) =>
        shopInfoExcelDataByEventContentId.TryGetValue(eventContentId, out datas);

    public ShopInfoExcelData? GetShopInfoExcelDataByShopType(long eventContentId, ShopCategoryType shopType) =>
        shopInfoExcelDataByKeyPair.GetValueOrDefault(new EventContentShopKeyPair(eventContentId, shopType));

    public List<ShopInfoExcelData>? GetShopInfoExcelDataListByEventContentId(long eventContentId) =>
        shopInfoExcelDataByEventContentId.GetValueOrDefault(eventContentId);

    // Products.

    public bool TryGetShopExcelData(long uniqueId, [NotNullWhen(true)] out ShopExcelData? shopExcelData) =>
        shopExcelDataDic.TryGetValue(uniqueId, out shopExcelData);

    public ShopExcelData? FindShopExcelData(long id) => shopExcelDataDic.GetValueOrDefault(id);

    public bool HasData(long id) => shopExcelDataDic.ContainsKey(id);

    public bool TryGetShopExcelDatasByKeyPair(long eventContentId, ShopCategoryType shopType,
        [NotNullWhen(true)] out List<ShopExcelData>? datas) =>
        shopExcelDataByKeyPair.TryGetValue(new EventContentShopKeyPair(eventContentId, shopType), out datas);

    public bool TryGetShopExcelDatasByEventContentId(long eventContentId, [NotNullWhen(true)] out List<ShopExcelData>? datas) =>
        shopExcelDataByEventContentId.TryGetValue(eventContentId, out datas);

    /// <summary>
    /// Hands out the list that the lookup itself holds, or null for a shop without products. A
    /// caller that sorts or shortens it changes what later callers get.
    /// </summary>
    public List<ShopExcelData>? GetShopExcelByShopCategory(long eventContentId, ShopCategoryType category) =>
        shopExcelDataByKeyPair.GetValueOrDefault(new EventContentShopKeyPair(eventContentId, category));

    /// <summary>
    /// Stays free of the events' products even after DataPreprocessing, because those are filed
    /// under their own event ids.
    /// </summary>
    public List<ShopExcelData>? GetAllShopExcelDatasForCommonShop() => shopExcelDataByEventContentId.GetValueOrDefault(0);

    /// <summary>A sale needs both of its ends to be limited at all.</summary>
    public bool IsShopProductOpen(long shopUniqueId, DateTime serverTime) =>
        TryGetShopExcelData(shopUniqueId, out var product) && !product.IsLegacy
        && TryGetShopInfoExcelDataByKeyPair(product.EventContentId, product.CategoryType, out var shop)
        && (product.SalePeriodFrom is not DateTime from || product.SalePeriodTo is not DateTime to
            || TimeService.Between(serverTime, from, to))
        && (shop.ShopUpdateDate == 0 || product.ShopUpdateGroupId == shop.GetCurrentGroupId(serverTime));

    // What refreshable shops draw from.

    public bool TryGetShopRefreshExcelData(long uniqueId, [NotNullWhen(true)] out ShopRefreshExcelData? shopRefreshInfo) =>
        shopRefreshExcelDataDic.TryGetValue(uniqueId, out shopRefreshInfo);

    public ShopRefreshExcelData? FindShopRefreshExcel(long id) => shopRefreshExcelDataDic.GetValueOrDefault(id);

    public bool TryGetShopRefreshExcelDatasByKeyPair(long eventContentId, ShopCategoryType shopType,
        [NotNullWhen(true)] out List<ShopRefreshExcelData>? datas) =>
        shopRefreshExcelDataByKeyPair.TryGetValue(new EventContentShopKeyPair(eventContentId, shopType), out datas);

    public bool TryGetShopRefreshExcelDatasByEventContentId(long eventContentId,
        [NotNullWhen(true)] out List<ShopRefreshExcelData>? datas) =>
        shopRefreshExcelDataByEventContentId.TryGetValue(eventContentId, out datas);

    /// <summary>
    /// Gives null for a shop without candidates, where TryGetShopRefreshExcelDatasByKeyPair answers
    /// false from the same lookup.
    /// </summary>
    public List<ShopRefreshExcelData>? GetShopRefreshExcelListByCategory(long eventContentId, ShopCategoryType type) =>
        shopRefreshExcelDataByKeyPair.GetValueOrDefault(new EventContentShopKeyPair(eventContentId, type));

    public List<ShopRefreshExcelData>? FindShopRefreshExcelDatasByShopCategoryType(long eventContentId, ShopCategoryType shopType) =>
        GetShopRefreshExcelListByCategory(eventContentId, shopType);

    public List<ShopRefreshExcelData>? GetAllShopRefreshExcelDatasForCommonShop() =>
        shopRefreshExcelDataByEventContentId.GetValueOrDefault(0);

    /// <summary>
    /// Asks less than IsShopProductOpen: neither a sale period nor the shop counts, only that the
    /// candidate is known and not legacy.
    /// </summary>
    public bool IsRefreshShopOpen(long shopRefreshUniqueId) =>
        TryGetShopRefreshExcelData(shopRefreshUniqueId, out var candidate) && !candidate.IsLegacy;
}
