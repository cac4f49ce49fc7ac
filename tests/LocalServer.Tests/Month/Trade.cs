/*
 * Turns the game's tables into a list of trades, each a named balance of average amounts in which
 * costs are negative and gains positive. All joins the sources Goods, Boxes, Recipes, Workshop and
 * Stages, which build their trades by chaining Take and Give. Both end in Add, which replaces
 * random groups and duplicate students by what they bring and sums the result in Change. FindGain
 * in the tests then looks for a mix of these trades that leaves more than it took.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>
/// One way to turn things into others, by what it brings on average. What can be had only so many times in a life is none.
/// </summary>
internal sealed class Trade(string name)
{
    /// <summary>
    /// If random groups led back to each other, Add would never end without this limit. Beyond it a
    /// group is booked as a thing of its own.
    /// </summary>
    private const int MostGroupsInARow = 20;
    /// <summary>
    /// A stage reward with a probability of 10,000 is certain. An amount of 2 with a probability of
    /// 2,500 counts as 2 * 2,500 / 10,000 = 0.5.
    /// </summary>
    private const double BasisPoints = 10_000;

    public string Name => name;

    /// <summary>
    /// The net amount of each thing after one round of the trade: what is both taken and given
    /// cancels out.
    /// </summary>
    public Dictionary<ParcelKeyPair, double> Change { get; } = [];

    /// <summary>What materials are worth in the workshop: nothing that anybody could own.</summary>
    private static ParcelKeyPair Worth(long craft) => new(ParcelType.None, craft);

    /// <summary>
    /// Books an amount on what the thing finally becomes. Groups and duplicate students call it
    /// again for each of their parts, and a negative amount passes through in the same way, so
    /// costs are taken apart just like gains.
    /// </summary>
    private void Add(ParcelKeyPair key, double amount, int depth = 0)
    {
        switch (key.Type)
        {
            case ParcelType.GachaGroup when depth < MostGroupsInARow:
                // The expected amount is the element's share of the probability times the middle
                // of its range. One draw with a probability of 25 out of 100 and 1 to 3 pieces
                // gives 1 * 25 / 100 * 4 / 2 = 0.5. When no population is found, nothing is
                // booked.
                var population = DataManager.Need<ShopData>().GetGachaElementsAndProbSumByGroupId(key.Id);
                foreach (var element in population?.GachaElements ?? [])
                    Add(element.ParcelKey, amount * element.Probability / population!.ProbabilitySum
                        * (element.AmountMin + element.AmountMax) / 2, depth + 1);
                break;
            // The student is here already.
            case ParcelType.Character when DataManager.Need<CharacterData>().TryGetCharacterDuplicatedRewardData(key.Id, out var instead):
                foreach (var piece in instead!.DuplicateRewards)
                    Add(piece.Key, amount * piece.Amount, depth + 1);
                break;
            default:
                // Paid and bonus gems are booked as plain gems, so that gems won in one trade can
                // pay for another. With separate keys FindGain would miss a round trip that pays
                // in one kind and wins in the other.
                var kept = key is { Type: ParcelType.Currency, Id: (long)CurrencyTypes.GemPaid or (long)CurrencyTypes.GemBonus }
                    ? new ParcelKeyPair(ParcelType.Currency, (long)CurrencyTypes.Gem) : key;
                Change[kept] = Change.GetValueOrDefault(kept) + amount;
                break;
        }
    }

    private Trade Take(ParcelKeyPair key, double amount)
    {
        Add(key, -amount);
        return this;
    }

    /// <summary>
    /// A null price costs nothing, and parts that name the same thing add up.
    /// </summary>
    internal Trade Take(IEnumerable<ParcelInfo>? price)
    {
        foreach (var part in price ?? [])
            Take(part.Key, part.Amount);
        return this;
    }

    private Trade Give(ParcelKeyPair key, double amount)
    {
        Add(key, amount);
        return this;
    }

    internal Trade Give(IEnumerable<ParcelInfo>? things)
    {
        foreach (var thing in things ?? [])
            Give(thing.Key, thing.Amount);
        return this;
    }

    /// <summary>
    /// Trades without any cost are dropped. One that only gives would by itself be an endless gain
    /// for FindGain, and one with an empty Change would make its Max throw.
    /// </summary>
    public static List<Trade> All() =>
        [.. Goods().Concat(Boxes()).Concat(Recipes()).Concat(Workshop()).Concat(Stages())
            .Where(static trade => trade.Change.Values.Any(static amount => amount < 0))];

    private static IEnumerable<Trade> Goods()
    {
        var shop = DataManager.Need<ShopData>();
        // Goods with a purchase limit that isn't reset can't be bought again and again, so they
        // are no trade here. Goods of event boxes are left out of the single trades too, since
        // they come below as parts of a whole box; alone, the best prize could be repeated without
        // the poor ones.
        var once = DataManager.GetTable<ShopExcelTable>().Rows()
            .Where(static row => row is { PurchaseCountLimit: > 0, PurchaseCountResetType: PurchaseCountResetType.None })
            .SelectMany(static row => row.GetGoodsIdArray())
            .Concat(DataManager.GetTable<EventContentShopExcelTable>().Rows()
                .Where(static row => row is { PurchaseCountLimit: > 0, PurchaseCountResetType: PurchaseCountResetType.None })
                .SelectMany(static row => row.GetGoodsIdArray()))
            .Concat(DataManager.GetTable<EventContentBoxGachaShopExcelTable>().Rows().SelectMany(static row => row.GetGoodsIdArray()))
            .ToHashSet();
        foreach (var row in shop.GetGoodsTable().Values)
            if (!once.Contains(row.Id))
                yield return new Trade($"goods {row.Id}").Take(ShopData.GetGoodsConsumeParcelInfos(row))
                    .Give(ShopData.GetMerchandiseRewards(row));
        // A box of an event is emptied before the next one comes.
        foreach (var box in DataManager.GetTable<EventContentBoxGachaShopExcelTable>().Rows()
            .GroupBy(static row => (row.EventContentId, row.Round)))
        {
            // One trade for the entire box of an event and round. Each prize counts
            // GroupElementAmount times, with price and reward: three pieces at 10 coins each take
            // 30.
            var whole = new Trade($"box {box.Key}");
            foreach (var prize in box)
                for (var i = 0; i < prize.GroupElementAmount; i++)
                    if (prize.GoodsIdLength > 0 && shop.TryGetValue(prize.GoodsId(0), out var goods))
                        whole.Take(ShopData.GetGoodsConsumeParcelInfos(goods)).Give(ShopData.GetMerchandiseRewards(goods));
            yield return whole;
        }
    }

    /// <summary>What is opened, what is over, and what turns into something better by itself.</summary>
    private static IEnumerable<Trade> Boxes()
    {
        var items = DataManager.Need<ItemData>();
        foreach (var id in items.Ids)
        {
            var item = new ParcelKeyPair(ParcelType.Item, id);
            // Items that lead to a recipe are left for the step further down. An amount of 0
            // counts as 1.
            if (items.TryGetUsingResult(id, out var result) && result.Key.Type is not (ParcelType.Recipe or ParcelType.None))
                yield return new Trade($"opened item {id}").Take(item, 1).Give(result.Key, Math.Max(1, result.Amount));
            if (items.TryGetExpiryChangeParcelInfo(id, out var rest))
                yield return new Trade($"item {id} after its end").Take(item, 1).Give([rest]);
            // Each choice is a trade of its own, since one item pays for one of them. A single
            // trade would bring all the choices for one item.
            if (result?.Key.Type == ParcelType.Recipe && DataManager.Need<RecipeData>().TryGetCraftData(result.Key.Id, out var choices))
                foreach (var choice in choices.ResultInfos)
                    yield return new Trade($"item {id} for {choice.Key}").Take(item, 1)
                        .Give(choice.Key, Math.Max(1, choice.ResultAmountMin));
        }
        foreach (var rule in items.AutoSynthInfos)
            yield return new Trade($"plenty of {rule.RequireParcel.Key}").Take([rule.RequireParcel]).Give([rule.ResultParcel]);
    }

    private static IEnumerable<Trade> Recipes()
    {
        var recipes = DataManager.Need<RecipeData>();
        foreach (var row in DataManager.GetTable<RecipeExcelTable>().Rows())
        {
            // A recipe needs both its results and its ingredients; one that lacks either is
            // skipped.
            if (row.RecipeType != RecipeType.Craft || !recipes.TryGetCraftData(row.Id, out var recipe)
                || !recipes.TryGetIngredientData(recipe.RecipeIngredientId, out var price))
                continue;
            var made = new Trade($"recipe {row.Id}").Take(price.IngredientParcelInfos);
            // The middle of the range, divided by 2d to keep the half: 1 to 2 pieces count as 1.5,
            // not 1.
            foreach (var result in recipe.ResultInfos)
                made.Give(result.Key, (result.ResultAmountMin + result.ResultAmountMax) / 2d);
            yield return made;
        }
    }

    /// <summary>With the luck that the node one wants is always there.</summary>
    private static IEnumerable<Trade> Workshop()
    {
        var crafts = DataManager.Need<CraftData>();
        // Quality is booked as a thing of type None. Id 0 is for nodes and each exchange uses its
        // recipe's id, so those ids must not be 0. FindGain keeps a row for each, so quality must
        // be earned before it is spent, but it doesn't count as gain.
        var nodeCraft = Worth(0);
        foreach (var (key, row) in Materials())
        {
            if (row.CraftQuality > 0)
                yield return new Trade($"{key} as material").Take(key, 1).Give(nodeCraft, row.CraftQuality);
            // A material fits an exchange when they share at least one tag. One that is itself the
            // reward is left out.
            foreach (var recipe in crafts.GetShiftingCraftRecipeExcelInfoList())
                if (row.ShiftingCraftQuality > 0 && key != recipe.CraftReward.Key && row.Tags.Any(recipe.Tags.Contains))
                    yield return new Trade($"{key} for exchange {recipe.Id}").Take(key, 1).Give(Worth(recipe.Id), row.ShiftingCraftQuality);
        }
        foreach (var recipe in crafts.GetShiftingCraftRecipeExcelInfoList())
            yield return new Trade($"exchange {recipe.Id}").Take(Worth(recipe.Id), recipe.RequiredExpForEach)
                .Take([recipe.KeyStoneInfoForCraft, recipe.GoldCostWithCraftingCount(1)]).Give([recipe.CraftReward]);
        var group = DataManager.Need<ShopData>().GetGachaGroupByGroupType(GachaGroupType.System_Craft)![0];
        var usual = DataManager.Need<ShopData>().GetGachaElementsByGroup(group.ID)!;
        foreach (var node in crafts.GachaCraftNodeExcelInfos.Where(static node => node.Tier > 0))
        {
            // Quality and gold for a node are looked up under the tier before it. Nodes of tier 0
            // have none, which is why they are filtered out above.
            var before = (CraftNodeTier)(node.Tier - 1);
            var made = new Trade($"node {node.Id}").Take(nodeCraft, CraftData.RequiredExp(before))
                .Take([CraftService.GetGoldCostParcelInfoByNodeTier(before)]);
            // The node adds to the weights of the usual elements, and those it doesn't name keep
            // their own. Weights of 10 and 30, with 40 more for the first, give shares of 50 / 80
            // = 0.625 and 30 / 80 = 0.375.
            var weights = usual.ToDictionary(static element => element.ParcelKey,
                element => (double)element.Probability + node.CraftGachaGroupProbWeightTable.GetValueOrDefault(element.ParcelId));
            foreach (var (key, weight) in weights)
                made.Give(key, weight / weights.Values.Sum());
            yield return made;
        }
    }

    private static IEnumerable<(ParcelKeyPair Key, IConsumableItemBaseExcel Row)> Materials()
    {
        var items = DataManager.Need<ItemData>();
        var furniture = DataManager.GetTable<FurnitureExcelTable>().Rows();
        foreach (var key in items.Ids.Select(static id => new ParcelKeyPair(ParcelType.Item, id))
            .Concat(DataManager.Need<EquipmentItemData>().Ids.Select(static id => new ParcelKeyPair(ParcelType.Equipment, id)))
            .Concat(furniture.Select(static row => new ParcelKeyPair(ParcelType.Furniture, row.Id))))
            if (items.TryGetConsumableItemBaseExcel(key, out var row))
                yield return (key, row);
    }

    /// <summary>Won again and again. Points that are spent bring coins.</summary>
    private static IEnumerable<Trade> Stages()
    {
        // Many rewards can share a group, and a stage whose group has no rows gets an empty
        // sequence from a lookup, where a dictionary would throw.
        var rewards = DataManager.GetTable<CampaignStageRewardExcelTable>().Rows().ToLookup(static row => row.GroupId);
        foreach (var stage in DataManager.GetTable<CampaignStageExcelTable>().Rows())
        {
            var won = Entered($"stage {stage.Id}", stage.StageEnterCostType, stage.StageEnterCostId, stage.StageEnterCostAmount);
            foreach (var reward in rewards[stage.CampaignStageRewardId].Where(static reward => reward.RewardTag == RewardTag.Default))
                won.Give(new(reward.StageRewardParcelType, reward.StageRewardId),
                    reward.StageRewardAmount * reward.StageRewardProb / BasisPoints);
            yield return won;
        }
        var prizes = DataManager.GetTable<EventContentStageRewardExcelTable>().Rows().ToLookup(static row => row.GroupId);
        foreach (var stage in DataManager.GetTable<EventContentStageExcelTable>().Rows())
        {
            var won = Entered($"event stage {stage.Id}", stage.StageEnterCostType, stage.StageEnterCostId, stage.StageEnterCostAmount);
            foreach (var reward in prizes[stage.EventContentStageRewardId].Where(static reward => reward.RewardTag == RewardTag.Default))
                won.Give(new(reward.RewardParcelType, reward.RewardId), reward.RewardAmount * reward.RewardProb / BasisPoints);
            yield return won;
        }
    }

    private static Trade Entered(string name, ParcelType type, long id, long points)
    {
        // Action points spent return a quarter of their number as MasterCoin, so 10 points bring
        // 2.5. Booked on the stage's own trade, the coins can't be won without the points.
        var trade = new Trade(name).Take(new(type, id), points);
        return id == (long)CurrencyTypes.ActionPoint
            ? trade.Give(new ParcelKeyPair(ParcelType.Currency, (long)CurrencyTypes.MasterCoin), points / 4d) : trade;
    }
}
