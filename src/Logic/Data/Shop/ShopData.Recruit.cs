/*
 * Keeps the recruit banners, their free draws and duplicate bonuses, and the weighted groups that
 * draws come from. LoadRecruits and LoadGachas build the dictionaries from the tables, each in an
 * order where later ones are made from earlier ones. After that, ShopRecruitChangeDataCheck is the
 * one method here that changes state: it writes the server's sale dates into the shared
 * ShopRecruitExcelData objects, which IsShopRecruitOpen reads. The ticket questions are answered
 * from the goods lookup of the same class, by the goods ids a banner names.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Data;

/// <summary>Recruits: their banners and free draws, and the groups from which results are drawn.</summary>
public partial class ShopData
{
    private Dictionary<long, ShopRecruitExcel> shopRecruitTable = [];
    private Dictionary<long, ShopRecruitExcelData> shopRecruitExcelDataDic = [];
    /// <summary>
    /// The tables' own dates of those recruits whose dates the server has replaced. Recruits that
    /// are not in here still carry what was loaded.
    /// </summary>
    private Dictionary<long, (DateTime? From, DateTime? To)> tableSalePeriods = [];
    private Dictionary<long, ShopFreeRecruitExcelData> shopFreeRecruitExcelDataDic = [];
    private Dictionary<long, List<ShopFreeRecruitPeriodExcelData>> shopFreeRecruitPeriodDic = [];
    private Dictionary<long, List<PickupDuplicateBounsExcelData>> pickupDuplicateBonusByShopId = [];
    private Dictionary<long, Dictionary<PickUpCharacterBonusKeyPair, PickupDuplicateBounsExcelData>> pickupDuplicateBonusExcelDataDicByShopId = [];
    private Dictionary<long, GachaGroupExcel> gachaGroupDic = [];
    private Dictionary<long, GachaElement> gachaElementDic = [];
    private Dictionary<long, GachaElement> gachaElementRecursiveDic = [];
    private Dictionary<long, List<GachaElement>> gachaElementListDic = [];
    private Dictionary<long, GachaPopulation> gachaPopulationDic = [];
    private Dictionary<long, LocalizeGachaShopExcel> localizeGachaShopDic = [];

    /// <summary>The server has moved the dates of recruits.</summary>
    public bool IsShopRecruitDataChanged { get; private set; }

    public static long TutorialGachaShopId => ConstData.CommonData.TutorialGachaShopId;
    public static long TutorialGachaGoodsId => ConstData.CommonData.TutorialGachaGoodsId;

    /// <summary>
    /// Gives one id per element, so a group with three elements comes three times. Groups that
    /// stand only in the recursive table are missing.
    /// </summary>
    public IEnumerable<long> GachaElementGroupIds => gachaElementDic.Values.Select(element => element.GachaGroupId);

    private void LoadRecruits()
    {
        // Going through a dictionary makes a repeated bonus id throw during loading; its keys are
        // not used further.
        var bonuses = DataManager.GetTable<PickupDuplicateBonusExcelTable>().Rows()
            .ToDictionary(row => row.Id, row => new PickupDuplicateBounsExcelData(row)).Values;
        pickupDuplicateBonusByShopId = bonuses.ListsBy(bonus => bonus.ShopId);
        pickupDuplicateBonusExcelDataDicByShopId = pickupDuplicateBonusByShopId.ToDictionary(pair => pair.Key,
            pair => pair.Value.FirstBy(bonus => bonus.Key));
        shopRecruitTable = DataManager.GetTable<ShopRecruitExcelTable>().Rows().ToDictionary(row => row.Id);
        shopRecruitExcelDataDic = shopRecruitTable.ToDictionary(pair => pair.Key, pair => new ShopRecruitExcelData(pair.Value));
        // The recruits above are new objects with the tables' dates, so saved periods and the flag
        // from before must go with the old ones.
        tableSalePeriods = [];
        IsShopRecruitDataChanged = false;
        shopFreeRecruitPeriodDic = DataManager.GetTable<ShopFreeRecruitPeriodExcelTable>().Rows()
            .Select(row => new ShopFreeRecruitPeriodExcelData(row)).ListsBy(period => period.ShopFreeRecruitId);
        // Comes after the banners and periods because each free recruit is built from both. One
        // without periods is handed null, which ValidateFreeRecruits reports.
        shopFreeRecruitExcelDataDic = DataManager.GetTable<ShopFreeRecruitExcelTable>().Rows()
            .ToDictionary(row => row.Id,
                row => new ShopFreeRecruitExcelData(row, shopRecruitExcelDataDic, shopFreeRecruitPeriodDic.GetValueOrDefault(row.Id)));
    }

    private void LoadGachas()
    {
        gachaGroupDic = DataManager.GetTable<GachaGroupExcelTable>().Rows().ToDictionary(row => row.ID);
        // Elements of weight 0 are dropped here, so they cannot be found by id or by group either.
        gachaElementDic = DataManager.GetTable<GachaElementExcelTable>().Rows().Where(row => row.Prob != 0)
            .ToDictionary(row => row.ID, row => new GachaElement(row));
        // Crafting weighs its groups itself, so theirs may be 0.
        var craftGroup = gachaGroupDic.LastOrDefault(pair =>
            pair.Value.GroupType == GachaGroupType.System_Craft) is { Value.IsEmpty: false } craft ? craft.Key : -1;
        // Rows of weight 0 survive for a single group, the one LastOrDefault picked. Without a
        // craft group the key is -1, and the weight decides.
        gachaElementRecursiveDic = DataManager.GetTable<GachaElementRecursiveExcelTable>().Rows()
            .Where(row => row.Prob != 0 || row.GachaGroupID == craftGroup)
            .ToDictionary(row => row.ID, row => new GachaElement(row));
        // Plain and recursive elements of a group share one list, and the populations below are
        // built from these lists. A group whose elements were all dropped has no entry, so its
        // lookups give null and not an empty list.
        gachaElementListDic = gachaElementDic.Values.Concat(gachaElementRecursiveDic.Values).ListsBy(element => element.GachaGroupId);
        gachaPopulationDic = gachaElementListDic.ToDictionary(pair => pair.Key, pair => new GachaPopulation(pair.Key, pair.Value));
        localizeGachaShopDic = DataManager.GetTable<LocalizeGachaShopExcelTable>().Rows().FirstBy(row => row.GachaShopId);
    }

    // Banners.

    public bool TryGetShopRecruitValue(long id, out ShopRecruitExcel excel) => shopRecruitTable.TryGetValue(id, out excel);

    public ShopRecruitExcel FindShopRecruitExcel(long id) => shopRecruitTable.GetValueOrDefault(id);

    public bool HasRecruitData(long id) => shopRecruitTable.ContainsKey(id);

    public List<ShopRecruitExcel> GetGachaCategoryTypeListAll() =>
        [.. shopRecruitTable.Values.Where(row => row.CategoryType is ShopCategoryType.PickupGacha or ShopCategoryType.NormalGacha
        or ShopCategoryType.LimitedGacha or ShopCategoryType.TicketGacha or ShopCategoryType.DirectPayGacha or ShopCategoryType.FesGacha)];

    public List<ShopRecruitExcel> GetShopCategoryTypeList(ShopCategoryType type) =>
        [.. shopRecruitTable.Values.Where(row => row.CategoryType == type)];

    /// <summary>
    /// Reads the data objects and not the raw rows, so dates from the server count. A period limits
    /// the recruit only when both ends are set: with a start but no end it is open at any time.
    /// Unknown and legacy recruits are closed.
    /// </summary>
    public bool IsShopRecruitOpen(long shopUniqueId, DateTime now) =>
        shopRecruitExcelDataDic.TryGetValue(shopUniqueId, out var recruit) && !recruit.IsLegacy
        && (recruit.SalePeriodFrom is not DateTime from || recruit.SalePeriodTo is not DateTime to || TimeService.Between(now, from, to));

    /// <summary>Takes over the server's dates; without any, the tables' own come back.</summary>
    public void ShopRecruitChangeDataCheck(IEnumerable<ShopRecruitDB>? shopRecruits)
    {
        // Only null brings the tables' dates back. An empty sequence passes through the loop below
        // and changes nothing.
        if (shopRecruits == null)
        {
            // The index cannot miss: an id is saved only after it was found in this dictionary,
            // and LoadRecruits renews both together.
            foreach (var (id, period) in tableSalePeriods)
                (shopRecruitExcelDataDic[id].SalePeriodFrom, shopRecruitExcelDataDic[id].SalePeriodTo) = period;
            tableSalePeriods = [];
            IsShopRecruitDataChanged = false;
            return;
        }
        foreach (var changed in shopRecruits)
        {
            if (!shopRecruitExcelDataDic.TryGetValue(changed.Id, out var recruit))
                continue;
            // Must come before the dates are overwritten. TryAdd keeps the first entry: when the
            // table says days 1 to 10 and the server sends 5 to 15, then 8 to 20, a later null
            // still restores 1 to 10. Recruits left out of a later call keep the dates they had.
            tableSalePeriods.TryAdd(changed.Id, (recruit.SalePeriodFrom, recruit.SalePeriodTo));
            recruit.SalePeriodFrom = changed.SalesStartDate;
            recruit.SalePeriodTo = changed.SalesEndDate;
            IsShopRecruitDataChanged = true;
        }
    }

    // Tickets.

    public bool TryGetGachaTicketType(long goodsId, out GachaTicketType gachaTicketType)
    {
        var found = TryGetValue(goodsId, out var goods);
        gachaTicketType = found ? goods.ConsumeGachaTicketType : GachaTicketType.None;
        return found;
    }

    public bool TryGetGachaTicketAmount(long goodsId, out long cost)
    {
        var found = TryGetValue(goodsId, out var goods);
        // Unknown goods cost long.MaxValue, so a caller that overlooks the result sees a price out
        // of reach and not a free draw.
        cost = found ? goods.ConsumeGachaTicketTypeAmount : long.MaxValue;
        return found;
    }

    public static bool IsPackageGachaTicketType(GachaTicketType type) =>
        type is GachaTicketType.PackageThreeStar or GachaTicketType.PackagePropertyThreeStar;

    /// <summary>
    /// The goods for ten draws decide for the banner; those for one draw are not looked at.
    /// </summary>
    public bool CanPurchaseByPackageThreeStarType(ShopRecruitExcel excel) =>
        TryGetGachaTicketType(excel.TenGachaGoodsId, out var type) && IsPackageGachaTicketType(type);

    /// <summary>
    /// Asking for None is true for known goods that take no ticket, but false for unknown goods,
    /// although their type also comes out as None.
    /// </summary>
    public bool CanPurchaseByGachaTicketType(ShopRecruitExcel excel, GachaTicketType type) =>
        TryGetGachaTicketType(excel.TenGachaGoodsId, out var own) && own == type;

    // Groups of draws.

    public bool HasGachaGroup(long index) => gachaGroupDic.ContainsKey(index);

    /// <summary>
    /// Throws on an unknown id, so ask HasGachaGroup first where the id is in doubt.
    /// </summary>
    public GachaGroupExcel GetGachaGroup(long index) => gachaGroupDic[index];

    public IReadOnlyDictionary<long, GachaGroupExcel> GetGachaGroupTable() => gachaGroupDic;

    public List<GachaGroupExcel>? GetGachaGroupByGroupType(GachaGroupType groupType) =>
        gachaGroupDic.Values.Where(row => row.GroupType == groupType).ToList() is { Count: > 0 } groups ? groups : null;

    public List<GachaElement>? GetGachaElementsByGroup(long groupUniqueId) => gachaElementListDic.GetValueOrDefault(groupUniqueId);

    public GachaPopulation? GetGachaElementsAndProbSumByGroupId(long groupUniqueId) => gachaPopulationDic.GetValueOrDefault(groupUniqueId);

    /// <summary>
    /// The plain element wins if an id stands in both tables; ValidateGachas reports such ids.
    /// </summary>
    public GachaElement? GetGachaElementByUniqueId(long uniqueId) =>
        gachaElementDic.GetValueOrDefault(uniqueId) ?? gachaElementRecursiveDic.GetValueOrDefault(uniqueId);

    /// <summary>
    /// Takes the type of the group's first element that came from the plain table. Comparing the
    /// element itself, and not just its id, keeps out a recursive one with the same id. A group of
    /// recursive elements alone gives None, like an unknown group.
    /// </summary>
    public ParcelType GetGachaGroupParcelType(long groupUniqueId) =>
        gachaElementListDic.GetValueOrDefault(groupUniqueId)?.Find(element =>
            gachaElementDic.GetValueOrDefault(element.Id) == element)?.ParcelType ?? ParcelType.None;

    // Texts.

    public LocalizeGachaShopExcel? CharacterProfile(long shopId) => localizeGachaShopDic.Optional(shopId);

    public string GetGachaTabString(long shopId) =>
        CharacterProfile(shopId) is LocalizeGachaShopExcel row ? Text(row.TabNameKr, row.TabNameJp) : "";

    public string GetGachaTitleNameString(long shopId) =>
        CharacterProfile(shopId) is LocalizeGachaShopExcel row ? Text(row.TitleNameKr, row.TitleNameJp) : "";

    public string GetGachaSubTitleString(long shopId) =>
        CharacterProfile(shopId) is LocalizeGachaShopExcel row ? Text(row.SubTitleKr, row.SubTitleJp) : "";

    public string GetGachaDescriptionString(long shopId) =>
        CharacterProfile(shopId) is LocalizeGachaShopExcel row ? Text(row.GachaDescriptionKr, row.GachaDescriptionJp) : "";

    /// <summary>
    /// The tables write a line break as a backslash and an n, which become a real one here.
    /// </summary>
    private static string Text(string kr, string jp) => RowValues.Localized(kr, jp).Replace("\\n", "\n");

    // What a featured character gives when it comes once more.

    public List<PickupDuplicateBounsExcelData>? GetPickupDuplicateBounsExcelDataList(long shopId) =>
        pickupDuplicateBonusByShopId.TryGetValue(shopId, out var bonuses) ? [.. bonuses] : null;

    public Dictionary<PickUpCharacterBonusKeyPair, PickupDuplicateBounsExcelData>? GetPickupDuplicateBounsExcelDataDictionary(long shopId) =>
        pickupDuplicateBonusExcelDataDicByShopId.GetValueOrDefault(shopId);

    public bool TryGetPickUpBonusReward(long shopId, ShopCategoryType categoryType, long characterId,
        [NotNullWhen(true)] out ParcelInfo? rewardParcelInfo)
    {
        // A missing shop or a missing pair of category and character ends in null. The caller gets
        // a clone, not the parcel that the bonus holds for later calls.
        rewardParcelInfo = GetPickupDuplicateBounsExcelDataDictionary(shopId)?.GetValueOrDefault(
            new PickUpCharacterBonusKeyPair(categoryType, characterId))?.RewardParcelInfo.Clone();
        return rewardParcelInfo != null;
    }

    // Free recruits.

    public IEnumerable<ShopFreeRecruitExcelData> GetFreeRecruitDatas() => shopFreeRecruitExcelDataDic.Values;

    public ShopFreeRecruitExcelData? GetFreeRecruitData(long freeRecruitId) => shopFreeRecruitExcelDataDic.GetValueOrDefault(freeRecruitId);

    /// <summary>
    /// The goods must be the banner's own for one or ten draws before any free recruit is searched.
    /// Otherwise the array is empty, never null.
    /// </summary>
    public ShopFreeRecruitExcelData[] GetFreeRecruitDataFromShopRecruitGoodsId(long shopRecruitId, long goodsId) =>
        shopRecruitExcelDataDic.TryGetValue(shopRecruitId, out var recruit)
        && (goodsId == recruit.OneGachaGoodsId || goodsId == recruit.TenGachaGoodsId)
            ? [.. shopFreeRecruitExcelDataDic.Values.Where(free => free.TargetShopRecruitGoodsIds.Contains((shopRecruitId, goodsId)))] : [];

    /// <summary>
    /// When several free recruits are active at once, the lowest id wins; when none is, MinBy gives
    /// null.
    /// </summary>
    public ShopFreeRecruitExcelData? GetFreeRecruitDataFromShopRecruitGoodId(DateTime now, long shopRecruitId, long goodsId) =>
        GetFreeRecruitDataFromShopRecruitGoodsId(shopRecruitId, goodsId).Where(free => free.IsActive(now)).MinBy(free => free.Id);

    public bool TryGetFreeRecruitDataFromShopRecruitGoodId(DateTime now, long shopRecruitId, long goodsId,
        [NotNullWhen(true)] out ShopFreeRecruitExcelData? data)
    {
        data = GetFreeRecruitDataFromShopRecruitGoodId(now, shopRecruitId, goodsId);
        return data != null;
    }
}
