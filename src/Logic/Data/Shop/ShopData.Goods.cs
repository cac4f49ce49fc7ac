/*
 * Turns the goods table into lookups by goods id: the row, its cost and its rewards. LoadGoods
 * fills the three dictionaries from the same rows, so an id found in one is found in the others.
 * The instance lookups read these dictionaries, while the static helpers compute from what they
 * are handed. Two of those helpers spread the step and amount columns of a row into an extra price
 * per purchase, counted from 0.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Data;

/// <summary>Goods are what one purchase takes and gives. Costs and rewards are shared by all callers, which must not change them.</summary>
public partial class ShopData
{
    private Dictionary<long, GoodsExcel> dataGoodsTable = [];
    private Dictionary<long, ParcelCost> goodsCostTable = [];
    private Dictionary<long, List<ParcelInfo>> goodsRewardTable = [];

    private void LoadGoods()
    {
        dataGoodsTable = DataManager.GetTable<GoodsExcelTable>().Rows().ToDictionary(row => row.Id);
        goodsCostTable = dataGoodsTable.ToDictionary(pair => pair.Key, pair => CostOf(pair.Value));
        goodsRewardTable = dataGoodsTable.ToDictionary(pair => pair.Key, pair => AllRewards(pair.Value).ToList());
    }

    /// <summary>
    /// One ParcelCost takes one condition for its whole list, so conditions A and B in the same row
    /// throw and stop the loading. A and A count as 1 and pass; a row without conditions counts as
    /// 0 and gets the enum's default.
    /// </summary>
    private static ParcelCost CostOf(GoodsExcel row)
    {
        var conditions = row.GetConsumeConditionArray();
        return conditions.Distinct().Count() <= 1
            ? new ParcelCost(GetGoodsConsumeParcelInfos(row), conditions.FirstOrDefault())
            : throw new DataException($"GoodsExcel {row.Id}가 ConsumeCondition을 섞어서 사용하고 있습니다.");
    }

    /// <summary>
    /// Keeps entries of type None, which GetMerchandiseRewards leaves out. The sequence is lazy, so
    /// LoadGoods makes a list of it to read the rows just once.
    /// </summary>
    private static IEnumerable<ParcelInfo> AllRewards(GoodsExcel row)
    {
        for (var i = 0; i < row.ParcelTypeLength; i++)
            yield return new ParcelInfo(row.ParcelType(i), row.ParcelId(i), row.ParcelAmount(i));
    }

    public bool TryGetValue(long id, out GoodsExcel excel) => dataGoodsTable.TryGetValue(id, out excel);

    public GoodsExcel FindGoods(long id) => dataGoodsTable.GetValueOrDefault(id);

    public bool HasGoodsId(long uniqueId) => dataGoodsTable.ContainsKey(uniqueId);

    public IDictionary<long, GoodsExcel> GetGoodsTable() => dataGoodsTable;

    public bool TryGetValue(long id, [NotNullWhen(true)] out ParcelCost? parcelCost,
        [NotNullWhen(true)] out List<ParcelInfo>? rewardParcels)
    {
        (parcelCost, rewardParcels) = FindGoodsCostAndReward(id);
        return parcelCost is not null && rewardParcels != null;
    }

    public bool TryGetValueGoodsCost(long id, [NotNullWhen(true)] out ParcelCost? parcelCost) =>
        goodsCostTable.TryGetValue(id, out parcelCost);

    public bool TryGetGoodsParcelInfos(long goodsUniqueId, [NotNullWhen(true)] out List<ParcelInfo>? parcelInfos) =>
        goodsRewardTable.TryGetValue(goodsUniqueId, out parcelInfos);

    public (ParcelCost? Cost, List<ParcelInfo>? Rewards) FindGoodsCostAndReward(long id) =>
        (goodsCostTable.GetValueOrDefault(id), goodsRewardTable.GetValueOrDefault(id));

    /// <summary>
    /// FirstOrDefault gives a default row when no type matches; the IsEmpty check turns that into
    /// null.
    /// </summary>
    public GoodsExcel? TryGetValueByType(int type) =>
        dataGoodsTable.Values.FirstOrDefault(row => row.Type == type) is { IsEmpty: false } row ? row : null;

    /// <summary>
    /// The sum of the steps is a number of purchases, not a price: steps 2 and 3 give 5. Unknown
    /// goods give 0 with false, goods without steps 0 with true.
    /// </summary>
    public bool TryGetGoodsConsumeExtraMaxAmount(long goodsUniqueId, out long maxAmount)
    {
        var found = dataGoodsTable.TryGetValue(goodsUniqueId, out var row);
        maxAmount = found ? row.GetConsumeExtraStepArray().Sum() : 0;
        return found;
    }

    /// <summary>
    /// Pairs three parallel columns by position. The type column sets the count, so ids and amounts
    /// must reach as far.
    /// </summary>
    public static List<ParcelInfo> GetGoodsConsumeParcelInfos(GoodsExcel goodsExcel) =>
        [.. goodsExcel.GetConsumeParcelTypeArray()
            .Select((type, i) => new ParcelInfo(type, goodsExcel.ConsumeParcelId(i), goodsExcel.ConsumeParcelAmount(i)))];

    public static List<ParcelInfo> GetMerchandiseRewards(GoodsExcel excel) =>
        [.. AllRewards(excel).Where(parcel => parcel.Key.Type != ParcelType.None)];

    /// <summary>
    /// What the purchase after `curStep` others costs more. Blocks of purchases follow one another, and the last one goes on forever.
    /// </summary>
    public static long GetCurrentStepConsumeExtraAmount(GoodsExcel excel, long curStep)
    {
        // Counts the purchases that lie before block i. With steps 2, 3 and amounts 10, 20,
        // curStep 0 and 1 cost 10, 2 to 4 cost 20, and 5 leaves the loop for the last amount,
        // again 20.
        var first = 0L;
        for (var i = 0; i < excel.ConsumeExtraStepLength; i++)
        {
            if (first <= curStep && curStep < first + excel.ConsumeExtraStep(i))
                return excel.ConsumeExtraAmount(i);
            first += excel.ConsumeExtraStep(i);
        }
        return excel.ConsumeExtraAmountLength > 0 ? excel.ConsumeExtraAmount(excel.ConsumeExtraAmountLength - 1) : 0;
    }

    /// <summary>
    /// Writes the blocks out as one amount per purchase, so that entry n is the extra cost after n
    /// purchases. The limit only lengthens the list: steps 2, 3 and amounts 10, 20 with a limit of
    /// 7 give 10 twice and 20 five times, while a limit of 4 still gives five entries.
    /// </summary>
    public static List<long> GetConsumeExtraAmountList(GoodsExcel excel, long purchaseCountLimit)
    {
        var amounts = new List<long>();
        for (var i = 0; i < excel.ConsumeExtraStepLength; i++)
            amounts.AddRange(Enumerable.Repeat(excel.ConsumeExtraAmount(i), (int)excel.ConsumeExtraStep(i)));
        // long.MaxValue lies beyond the blocks, so this is the amount that goes on forever.
        var last = GetCurrentStepConsumeExtraAmount(excel, long.MaxValue);
        while (amounts.Count < purchaseCountLimit)
            amounts.Add(last);
        return amounts;
    }

    /// <summary>0 for a product without goods.</summary>
    public static long GetGoodsId(long[] goods, long purchaseCount, long purchaseCountLimit) =>
        goods.Length == 0 ? 0 : goods[Math.Clamp(purchaseCount, 0, goods.Length - 1)];

    public bool IsActionPointParcelGoods(long goodsId) =>
        TryGetGoodsParcelInfos(goodsId, out var rewards) && rewards.Exists(parcel => parcel.Key.Id == (long)CurrencyTypes.ActionPoint);

    /// <summary>
    /// The first row of the category and its first goods stand for the whole category. No such row,
    /// a row without goods, or unknown goods give null.
    /// </summary>
    public ParcelCost? GetCategoryShopParcelCost(ShopCategoryType categoryType) =>
        shopExcelTable.Values.FirstOrDefault(row => row.CategoryType == categoryType) is { IsEmpty: false, GoodsIdLength: > 0 } row
        ? goodsCostTable.GetValueOrDefault(row.GoodsId(0)) : null;

    /// <summary>The most of a parcel that one goods may take or give.</summary>
    public static long GetParcelAmountMax(ParcelType parcelType, long uniqueId) => parcelType switch
    {
        ParcelType.Character or ParcelType.MemoryLobby or ParcelType.TSS or ParcelType.CharacterWeapon => 1,
        ParcelType.Currency => DataManager.Need<CurrencyData>().TryGetValue(uniqueId, out var currency) ? currency.OverChargeLimit
            : throw new DataException($"There is no currency {uniqueId}."),
        ParcelType.Equipment => DataManager.Need<EquipmentItemData>().TryGetEquipmentData(uniqueId, out var equipment)
            ? equipment.StackableMax
            : throw new KeyNotFoundException($"There is no equipment {uniqueId}."),
        ParcelType.Item => DataManager.Need<ItemData>().GetData(uniqueId).StackableMax,
        ParcelType.Furniture => DataManager.Need<CafeData>().TryGetFurniture(uniqueId, out var furniture) ? furniture.StackableMax
            : throw new DataException($"There is no furniture {uniqueId}."),
        ParcelType.GachaGroup or ParcelType.AccountExp or ParcelType.CharacterExp or ParcelType.FavorExp or ParcelType.LocationExp =>
            int.MaxValue,
        _ => throw new NotSupportedException($"{parcelType} is never sold."),
    };
}
