namespace Zorv.Screens;

/// <summary>
/// Action points and tickets grow dearer with each purchase of a period: the first costs what the cheapest goods cost, the next the second
/// cheapest.
/// Beyond the last of them its price stays.
/// </summary>
public sealed class PurchasableApCalculator
{
    private List<(long Cost, long Reward)> costRewardPairs = [];
    private int purchaseHistoryCount, purchaseCountLimit;

    public void Initialize(long shopExcelId, int historyCount, long countLimit)
    {
        purchaseHistoryCount = historyCount;
        purchaseCountLimit = (int)countLimit;
        costRewardPairs = [];
        var shop = DataManager.Need<ShopData>();
        if (!shop.TryGetShopExcelData(shopExcelId, out var product))
            return;
        foreach (var id in product.GoodsId)
            if (shop.TryGetValue(id, out var cost, out var rewards) && cost.HasCurrency && rewards.Count > 0)
                costRewardPairs.Add((cost.Currency.GetValue(CurrencyTypes.Gem) + cost.Currency.GetValue(CurrencyTypes.GemBonus)
                    + cost.Currency.GetValue(CurrencyTypes.GemPaid), rewards[0].Amount));
        costRewardPairs.Sort();
    }

    private (long Cost, long Reward) Step(long purchase) => costRewardPairs[(int)Math.Min(purchase, costRewardPairs.Count - 1)];

    public long CurrentCost => costRewardPairs.Count == 0 ? 0 : Step(purchaseHistoryCount).Cost;

    private int Left => purchaseCountLimit == 0 ? int.MaxValue : Math.Max(0, purchaseCountLimit - purchaseHistoryCount);

    /// <summary>At one price, so that what is shown is what is paid.</summary>
    public int GetPurchasableCount()
    {
        if (costRewardPairs.Count == 0)
            return 0;
        if (costRewardPairs.Count == 1)
            return Left;
        var current = Step(purchaseHistoryCount);
        return Math.Min(Left, Math.Max(1, costRewardPairs.Skip(purchaseHistoryCount).TakeWhile(pair => pair == current).Count()));
    }

    public long GetRewards(long count)
    {
        var sum = 0L;
        for (var i = 0; i < count && costRewardPairs.Count > 0; i++)
            sum += Step(purchaseHistoryCount + i).Reward;
        return sum;
    }
}
