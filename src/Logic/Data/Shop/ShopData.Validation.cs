/*
 * Checks the loaded shop data for missing references, repeated ids and amounts out of range.
 * ValidateExcel runs the checks one after another over the dictionaries that loading filled, so it
 * must come after loading, and after DataPreprocessing if the events' shops are to be covered.
 * Findings are written to the log and the checks go on, except that a goods amount out of range
 * ends the run with false. A true result therefore does not mean that nothing was logged.
 */
namespace Zorv.Data;

public partial class ShopData
{
    /// <summary>These two are given with amounts of nothing.</summary>
    private static readonly long[] goodsWithoutCost = [1, 4];

    public override bool ValidateExcel()
    {
        ValidateProducts();
        ValidateRecruitCoins();
        // One bad amount ends the validation here, and the draws and free recruits then go
        // unchecked.
        if (!ValidateGoods())
            return false;
        ValidateGachas();
        ValidateFreeRecruits();
        return true;
    }

    private void ValidateProducts()
    {
        // Searches the lists by event, because the dictionary by id holds one entry per id and
        // could not show a repeat. Common and event products are checked together: id 7 in both is
        // reported.
        DataValidator.ValidateUniqueIds(shopExcelDataByEventContentId.Values.SelectMany(list => list).Select(data => data.UniqueId),
            id => $"EventShopExcel.Id And ShopExcel.Id = {id}");
        // An EventContentId of 0 marks a common product, which decides the table named in the
        // message.
        foreach (var data in shopExcelDataDic.Values)
            foreach (var goods in data.GoodsId.Where(goods => !HasGoodsId(goods)))
                DataValidator.WriteErrorLog(
                    $"{(data.EventContentId != 0 ? "EventContentShopExcel" : "ShopExcel")} - ShopId : {data.UniqueId}, GoodsId : {goods} goods  not found");
        DataValidator.ValidateUniqueIds(shopRefreshExcelDataByEventContentId.Values.SelectMany(list => list).Select(data => data.UniqueId),
            id => $"EventShopRefreshExcel.Id And ShopRefreshExcel.Id = {id}");
        foreach (var data in shopRefreshExcelDataDic.Values.Where(data => !HasGoodsId(data.GoodsId)))
            DataValidator.WriteErrorLog(
                $"{(data.EventContentId != 0 ? "EventContentShopRefreshExcel" : "ShopRefreshExcel")} - ShopId : {data.UniqueId}, GoodsId : {data.GoodsId} goods not found");
    }

    /// <summary>One recruit gives one coin and ten give ten, and the coins outlive the recruit.</summary>
    private void ValidateRecruitCoins()
    {
        foreach (var row in shopRecruitTable.Values)
        {
            // Recruits without a coin, and those of these two categories, owe nothing.
            if (row.RecruitCoinId == 0 || row.CategoryType is ShopCategoryType.TutoGacha or ShopCategoryType.BeforehandGacha)
                continue;
            foreach (var (goods, count) in new[] { (row.OneGachaGoodsId, 1), (row.TenGachaGoodsId, 10) })
            {
                // Passes over a draw that is not offered, goods that are unknown, and goods whose
                // sole reward is draw group 20. With any second reward beside that group, the coin
                // is expected again.
                if (goods == 0 || !TryGetGoodsParcelInfos(goods, out var rewards)
                    || rewards is [{ Key: { Type: ParcelType.GachaGroup, Id: 20 } }])
                    continue;
                // The steps of this chain exclude one another, so goods get one message at most: a
                // missing coin, else a wrong count, else an early expiry. Ten draws that give 9
                // coins are reported as expected to give 10. Expiry is compared only when both
                // dates can be read, and a coin that expires at the very end of the sale passes.
                if (rewards.Find(parcel => parcel.Key == new ParcelKeyPair(ParcelType.Item, row.RecruitCoinId)) is not ParcelInfo coin)
                    DataValidator.WriteErrorLog($"Goods {goods} does not contains Coin {row.RecruitCoinId}");
                else if (coin.Amount != count)
                    DataValidator.WriteErrorLog($"Goods {goods} is expected to give {count} coins (actual: {coin.Amount}");
                else if (DataManager.Need<ItemData>().TryGetData(row.RecruitCoinId, out var item)
                    && TimeService.TryParse(item.ExpirationDateTime, out var expiry)
                    && TimeService.TryParse(row.SalePeriodTo, out var end) && expiry < end)
                    DataValidator.WriteErrorLog($"Coin {item.Id} expires at {expiry}, but Shop expires at {end}");
            }
        }
    }

    /// <summary>
    /// Stops at the first amount out of range, so further bad goods show up only in the next run.
    /// Mismatched extra costs are logged without stopping.
    /// </summary>
    private bool ValidateGoods()
    {
        foreach (var (id, row) in dataGoodsTable)
        {
            foreach (var reward in goodsRewardTable[id])
            {
                DataValidator.ValidateParcel(reward.Key.Type, reward.Key.Id,
                    $"MerchandiseExcel UniqueId={id}, ParcelType={reward.Key.Type}, ParcelUniqueId={reward.Key.Id}");
                // The lower bound is tested first, so 0 is refused before GetParcelAmountMax is
                // asked. That method throws for types and ids it does not know, which ends the
                // validation with an exception instead of false. A character with amount 2 fails,
                // as its maximum is 1.
                if (reward.Amount >= 1 && reward.Amount <= GetParcelAmountMax(reward.Key.Type, reward.Key.Id))
                    continue;
                DataValidator.WriteErrorLog($"MerchandiseExcel UniqueId={id} has Invalid ParcelAmount");
                return false;
            }
            foreach (var cost in GetGoodsConsumeParcelInfos(row))
            {
                DataValidator.ValidateParcel(cost.Key.Type, cost.Key.Id,
                    $"MerchandiseExcel UniqueId={id}, ConsumeParcelType={cost.Key.Type}, ConsumeParcelUniqueId={cost.Key.Id}");
                // The listed goods are spared the check of the amount, but their parcels have been
                // checked above like all others.
                if (goodsWithoutCost.Contains(id) || (cost.Amount >= 1 && cost.Amount <= GetParcelAmountMax(cost.Key.Type, cost.Key.Id)))
                    continue;
                DataValidator.WriteErrorLog(
                    $"MerchandiseExcel UniqueId={id} has Invalid {(cost.Amount < 1 ? "ConsumeParcelAmount" : "ParcelAmount")}");
                return false;
            }
            // The extra cost is read by using the position of a step in the amounts, so both
            // columns need the same length.
            if (row.ConsumeExtraStepLength != row.ConsumeExtraAmountLength)
                DataValidator.WriteErrorLog(
                    $"GoodsExcel. ConsumeExtra Data is Diff. step {row.ConsumeExtraStepLength} : amount {row.ConsumeExtraAmountLength}");
        }
        return true;
    }

    private void ValidateGachas()
    {
        // Without craft data there are no groups to compare, and the loop is skipped.
        foreach (var group in DataManager.Get<CraftData>()?.GetBaseNodeInfo()?.CraftGachaGroupProbWeightTable.Keys
            ?? Enumerable.Empty<long>())
            DataValidator.ValidateCheckRelation(gachaGroupDic, group, $"GachaCraftNodeExcel GP_{group} is not found in GachaGroupExcel");
        var elements = gachaElementDic.Values.Concat(gachaElementRecursiveDic.Values).ToList();
        // Ids must differ across both tables, since GetGachaElementByUniqueId searches them as if
        // they were one.
        DataValidator.ValidateUniqueIds(elements.Select(element => element.Id), id => $"GachaElementExcel.UniqueId = {id}");
        var groupsWithGroups = gachaElementDic.Values.Where(element => element.IsRecursive).Select(element => element.GachaGroupId)
            .ToHashSet();
        foreach (var element in elements)
        {
            var table = element.IsRecursive ? "GachaElementRecursiveExcel" : "GachaElementExcel";
            if (!HasGachaGroup(element.GachaGroupId))
                DataValidator.WriteErrorLog(
                    $"{table}.UniqueId = {element.Id} has GachaGroupId {element.GachaGroupId}. It was not defined in GachaGroupExcel");
            var key = element.IsRecursive ? "GachaRecursiveElementUniqueId" : "GachaElementUniqueId";
            var what = $"{key} = {element.Id} ParcelType={element.ParcelType}, ParcelUniqueId={element.ParcelId}";
            DataValidator.ValidateParcel(element.ParcelType, element.ParcelId, what);
            // From here on, ParcelId is the id of another group, from which the draw goes on.
            if (!element.IsRecursive)
                continue;
            // A weight above 0 can lead a draw into that group, so it must have elements. Rows of
            // weight 0, kept for crafting, may point to a group without any.
            if (element.Probability != 0 && !gachaElementListDic.ContainsKey(element.ParcelId))
                DataValidator.WriteErrorLog($"{what} is not exist at GachaElement.xlsx, but Probability is not 0");
            if (groupsWithGroups.Contains(element.ParcelId))
                DataValidator.WriteErrorLog(
                    $"GachaElementRecursiveExcel.UniqueId = {element.Id} generate other gachaElementRecursive. may occur infinity creation error");
        }
    }

    private void ValidateFreeRecruits()
    {
        foreach (var free in shopFreeRecruitExcelDataDic.Values.Where(free => free.PeriodDataList.IsNullOrEmpty()))
            DataValidator.WriteErrorLog($"ShopFreeRecruit {free.Id}의 ShopFreeRecruitPeriod 데이터가 없습니다");
        foreach (var (id, periods) in shopFreeRecruitPeriodDic)
        {
            // The opposite of the check above: periods whose free recruit does not exist.
            DataValidator.ValidateCheckRelation(shopFreeRecruitExcelDataDic, id, $"ShopFreeRecruit ID {id} is not found");
            // Pairs each period with the one after it: three periods give (1, 2) and (2, 3), a
            // single one gives no pair. Ids and dates must both rise strictly in the order of the
            // list, so equal neighbours are reported too.
            foreach (var (one, next) in periods.Zip(periods.Skip(1)))
            {
                if (next.ShopFreeRecruitIntervalId <= one.ShopFreeRecruitIntervalId)
                    DataValidator.WriteErrorLog("IntervalId가 증가하지 않는 부분이 있습니다.");
                if (next.IntervalDate <= one.IntervalDate)
                    DataValidator.WriteErrorLog(
                        $"IntervalDate가 증가하지 않는 부분이 있습니다: {id}, {one.ShopFreeRecruitIntervalId} -> {next.ShopFreeRecruitIntervalId}");
            }
        }
    }
}
