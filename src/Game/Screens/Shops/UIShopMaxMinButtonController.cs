using System.Globalization;

namespace Zorv.Screens;

/// <summary>How often to buy. One confirmation never reaches beyond the next step of a rising price.</summary>
public sealed class UIShopMaxMinButtonController : UIMaxMinButtonController
{
    public void Init(long canBuyCount)
    {
        canBuyCount = Math.Max(0, canBuyCount);
        InputCount = Math.Min(canBuyCount, 1);
        minCount = Math.Min(canBuyCount, 1);
        CanInputCount = canBuyCount;
        if (CanInputCountLabel != null)
            CanInputCountLabel.Text = canBuyCount.ToString(CultureInfo.InvariantCulture);
        SetCountButtons();
    }

    /// <summary>Beyond the end of the prices the last one goes on.</summary>
    public void Init(List<long> consumeAmountList, int purchaseCount, long canBuyCount)
    {
        var rest = consumeAmountList.Skip(purchaseCount).ToList();
        var tier = rest.TakeWhile(price => price == rest[0]).Count();
        Init(tier == rest.Count ? canBuyCount : Math.Min(canBuyCount, tier));
    }
}
