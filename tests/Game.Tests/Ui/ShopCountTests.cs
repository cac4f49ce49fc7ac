/*
 * Checks that what the shop shows agrees with what a purchase costs and allows. The first test
 * taps the count popup at random and compares its total with PriceOf, which adds up the price of
 * each purchase separately. The others cover buying several ticked products together, the rising
 * price of action points, the texts of products, and the cover over sold-out ones. Several of them
 * change shared account or shop data, so they depend on the sample being filled or set anew.
 */
using Zorv.Engine.Testing;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests;

/// <summary>What a purchase shows is what the server takes, however the player taps.</summary>
[Collection(World.Collection)]
public sealed class ShopCountTests(SampleWorld sample) : SampleScreenTest(sample)
{
    private static readonly ShopCategoryType[] Categories = [ShopCategoryType.General, ShopCategoryType.SecretStone, ShopCategoryType.Gold,
        ShopCategoryType.MasterCoin, ShopCategoryType.Chaser];

    /// <summary>
    /// Evaluated anew at each use, so a caller gets fresh products whose counts it may change. A
    /// category without rows adds nothing.
    /// </summary>
    private static IEnumerable<ShopProductDB> Products =>
        Categories.SelectMany(static category => DataManager.Need<ShopData>().GetShopExcelByShopCategory(0, category) ?? [])
        .Select(static row => new ShopProductDB(row));

    /// <summary>By the rule of the server: each purchase at its own step.</summary>
    private static long PriceOf(ShopProductDB product, long goodsId, long count)
    {
        var goods = DataManager.Need<ShopData>().FindGoods(goodsId);
        // Without steps each purchase costs the same. With them, purchase i is priced at the count
        // already bought plus i: after 2 purchases, 3 more are the prices at 2, 3 and 4.
        return Enumerable.Range(0, (int)count)
            .Sum(i => goods.ConsumeExtraStepLength == 0 ? goods.ConsumeParcelAmount(0)
                : ShopData.GetCurrentStepConsumeExtraAmount(goods, product.PurchaseCount + i));
    }

    [Fact]
    public void No_tap_leads_beyond_what_is_left_or_to_another_price()
    {
        // A fixed seed repeats the same amounts and taps in each run, so a failure can be
        // reproduced.
        var random = new PseudoRandom(7);
        SampleAccount.Fill();
        var popup = Open<UIShop_Popup_Input_Count>(static popup => popup.Sample());
        var count = popup.maxMinbuttonController;
        Action[] taps = [count.OnClickMax, count.OnClickMin, count.OnClickItem, count.OnClickTakeOutItem];
        foreach (var product in Products)
            for (var round = 0; round < 6; round++)
            {
                // Goes one past the limit, to cover products that are sold out or even overbought.
                // A limit of zero or less still gives counts from 0 to 2.
                product.PurchaseCount = random.NextIncludeMax(0, (int)Math.Max(1, product.PurchaseCountLimit) + 1);
                // Starts at nothing, so that in some rounds money and not the limit decides how
                // many can be bought.
                ZorvAccount.Instance.CurrencyInfo.DBCache!.CurrencyDict[CurrencyTypes.Gold] = random.NextIncludeMax(0, 60_000);
                ZorvAccount.Instance.CurrencyInfo.DBCache!.CurrencyDict[CurrencyTypes.MasterCoin] = random.NextIncludeMax(0, 300);
                var data = new ShopListElementData(product, false);
                Assert.True(data.CanBuyCount >= 0);
                // The popup is only given products that can be bought, which is why its count may
                // be held to at least 1 below.
                if (!data.CheckPurchasable())
                    continue;
                popup.SetData(product, false, data.GoodsId, data.CanBuyCount);
                for (var tap = 0; tap < 12; tap++)
                {
                    taps[random.NextIncludeMax(0, taps.Length - 1)]();
                    Assert.InRange(popup.Count, 1, product.PurchasesLeft);
                    // While InputCount is 0 the label is not compared, though popup.Count must be
                    // in range even then.
                    if (count.InputCount > 0)
                        Assert.Equal($"{PriceOf(product, data.GoodsId, popup.Count):N0}", popup.totalPriceLabel.Text);
                }
            }
    }

    [Fact]
    public void What_is_ticked_is_bought_together()
    {
        var shop = Open<UIShop>(static screen => screen.Sample());
        shop.shopTabController.SetTab(ShopCategoryType.Raid);
        var elements = shop.shopContent.scrollViewController.GetComponentsInChildren<UIShopListElement>();
        World.Frames(2);
        elements[0].SelectBoxButton!.Tap();
        elements[1].SelectBoxButton!.Tap();
        // The sample's second product is sold out.
        Assert.Equal((true, false), (elements[0].Data!.IsSelectBoxChecked, elements[1].Data!.IsSelectBoxChecked));
        shop.shopContent.buyAllBar!.Tap("buyAllButton");
        Assert.True(World.Until(() => Manager.IsOpened<UIPopup_UseItem>(), 5), string.Join("\n", World.Lines));
        Manager.Close<UIPopup_UseItem>();
        // Lets the closed popup go before the bar is tapped again; cancelling must then clear the
        // tick.
        World.Frames(10);
        shop.shopContent.buyAllBar!.Tap("cancelButton");
        Assert.False(elements[0].Data!.IsSelectBoxChecked);
    }

    /// <summary>
    /// Purchases 0 to 2 cost 30 each and 3 to 5 cost 60. The count offered is what remains at the
    /// current price, cut by the limit: with 1 bought, two are left at 30, but a limit of 2 allows
    /// only one.
    /// </summary>
    [Theory]
    [InlineData(0, 10, 30, 3, "three cost the least")]
    [InlineData(2, 10, 30, 1, "the last at that price")]
    [InlineData(3, 10, 60, 3, "the next step")]
    [InlineData(8, 10, 100, 1, "beyond the ladder its last price stays, one at a time")]
    [InlineData(6, 6, 100, 0, "the limit is reached")]
    [InlineData(1, 2, 30, 1, "the limit ends before the step does")]
    public void Action_points_grow_dearer_step_by_step(int bought, int limit, long price, int most, string why)
    {
        var steps = new PurchasableApCalculator();
        steps.Initialize(201, bought, limit);
        // Price and count are compared as one pair, so that a failure names the case and shows
        // both values.
        Assert.True((steps.CurrentCost, steps.GetPurchasableCount()) == (price, most),
            $"{why}: {steps.CurrentCost}, {steps.GetPurchasableCount()}");
        // Each purchase brings 120 points, so three give 360 and a reached limit gives 0.
        Assert.Equal(120 * most, steps.GetRewards(most));
    }

    /// <summary>An exchange after draws, too, tells its player what it is.</summary>
    [Theory]
    [InlineData(Language.Kr)]
    [InlineData(Language.Jp)]
    public void Every_product_has_a_name_and_a_description(Language language)
    {
        GameSetting.Language = language;
        var texts = DataManager.Need<LocalizeEtcData>();
        // Type and id are not checked themselves, but they tell which product it is when the
        // assertion prints the list.
        var products = DataManager.GetTable<ShopExcelTable>().Rows().Select(static row => (ParcelType.Shop, row.Id, row.LocalizeEtcId))
            .Concat(DataManager.GetTable<ShopRefreshExcelTable>().Rows()
                .Select(static row => (ParcelType.ShopRefresh, row.Id, row.LocalizeEtcId))).ToArray();
        // An empty list would pass the next assertion without checking anything.
        Assert.NotEmpty(products);
        Assert.DoesNotContain(products,
            product => texts.GetName(product.LocalizeEtcId) == "" || texts.GetDescription(product.LocalizeEtcId) == "");
    }

    /// <summary>Whether sold-out products are dimmed is the shop's to say, but what a refresh has brought can be ticked.</summary>
    [Fact]
    public void What_a_refreshed_shop_has_sold_is_covered()
    {
        var element = Open<UIShop>(static screen => screen.Sample()).GetComponentInChildren<UIShopListElement>()!;
        var shop = DataManager.Need<ShopData>().GetShopInfoExcelDataByShopType(0, ShopCategoryType.Raid)!;
        // With dimming off, the shop's own setting cannot be what covers the element, so the cover
        // below must come from the product being sold out.
        shop.IsSoldOutDimmed = false;
        var product = new ShopProductDB { ShopExcelId = 1, Category = ShopCategoryType.Raid, PurchaseCountLimit = 1 };
        element.SetData(product, true);
        Assert.False(element.Cover!.ActiveSelf);
        // The limit is 1, so this one purchase sells the product out.
        product.PurchaseCount = 1;
        element.SetData(product, true);
        Assert.True(element.Cover.ActiveSelf);
        // The row belongs to shop data that other tests read too, so dimming is switched on again.
        shop.IsSoldOutDimmed = true;
    }
}
