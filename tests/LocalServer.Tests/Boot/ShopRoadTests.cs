/*
 * Buys in the shops as a player would, and compares currencies, items and remaining purchases
 * before and after. EnterShop opens the shop for an account that meets its conditions, Product
 * finds an offer in the list, and CloseReward clears the reward away so that the next step has
 * free input. Several tests then move the clock or leave and return, to see that limits and offers
 * are renewed without a second payment. Both the game's clock and the client's have to be moved
 * for that.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>From the lobby into the shops: something is bought, paid and there, and nothing is paid twice.</summary>
[Collection(World.Collection)]
public sealed class ShopRoadTests : PlayerAtHome
{
    private const long Records = 10;

    private static ZorvAccount Account => ZorvAccount.Instance;

    private static long Gold => Account.GetCurrentCurrency(CurrencyTypes.Gold);

    /// <summary>
    /// Looked up again at each use, so it shows the present state of the list; the shop must be
    /// open.
    /// </summary>
    private static UIShopListElement Product(long id) => The<UIShop>().shopContent.scrollViewController.GetShopListElement(id)!;

    /// <summary>A player that came this far in the campaign.</summary>
    private void EnterShop()
    {
        GoHome();
        // The cleared stage is added on the client alone, and Refresh has to follow so that the
        // opening conditions are judged with it.
        Account.CampaignInfo.StageHistoryDBs.Add(new CampaignStageHistoryDB
        {
            StageUniqueId = 1011103,
            Star1Flag = true,
            ClearTurnRecord = 1,
            FirstClearRewardReceive = ServerClock.Now
        });
        Account.OpenCondition.Refresh();
        UIManager.Instance.OpenAsync<UIShop>();
        // Waiting for either outcome lets a refused entry fail at once with the popup's own text,
        // instead of running out the wait.
        Await(static () => Stands<UIShop>() || Stands<UIPopup_System>());
        Assert.False(UIManager.Instance.IsOpened<UIPopup_System>(), UIManager.Instance.Get<UIPopup_System>()?.Read("MessageLabels[0]"));
    }

    private void CloseReward()
    {
        // The key is held back until the reward has finished playing, and the helper returns when
        // input is free again.
        Await(static () => Stands<UIRewardPopup>() && !UIManager.Instance.Get<UIRewardPopup>()!.IsPlaying);
        Input.ReportKey(Key.Back);
        Await(static () => !UIManager.Instance.IsOpened<UIRewardPopup>() && UIManager.CanInputLayer.CanInput);
    }

    [Fact]
    public void What_is_bought_is_paid_once_and_lies_in_the_bag_and_what_is_sold_out_stays_covered()
    {
        EnterShop();
        var (gold, before) = (Gold, Account.ItemInventory.GetCountSum(Records));
        Product(1).OnClickButton();
        Await(Stands<UIShop_Popup_Input_Count>);
        var popup = The<UIShop_Popup_Input_Count>();
        popup.maxMinbuttonController.OnClickMax();
        var count = popup.maxMinbuttonController.InputCount;
        // The maximum is bounded by the limit of ten and by the purse, at 2000 apiece: 50000 gold
        // gives 10 and 20,000; 7000 gold gives 3 and 6,000.
        Assert.True(count == Math.Min(10, gold / 2000) && popup.totalPriceLabel.Text == $"{count * 2000:N0}",
            $"{count} {popup.totalPriceLabel.Text}");
        popup.Tap("okButtonType01");
        CloseReward();
        // Each purchase brings five pieces, so 3 purchases cost 6000 and add 15.
        Assert.Equal((gold - count * 2000, before + count * 5), (Gold, Account.ItemInventory.GetCountSum(Records)));
        Assert.False(UIManager.Instance.IsOpened<UIShop_Popup_Input_Count>());
        // The cover belongs to a sold-out product, so it is expected only if all ten could be paid
        // for.
        Assert.Equal(count == 10, Product(1).Cover!.ActiveSelf);

        // A new visit asks the server, and opens nothing by itself.
        Input.ReportKey(Key.Back);
        Await(IsHome);
        // Today's stamps come a moment after her.
        world.Frames(60);
        Await(IsHome);
        UIManager.Instance.OpenAsync<UIShop>();
        Await(Stands<UIShop>);
        // The remaining number has to survive the new visit: after 3 purchases 7 are left.
        Assert.Equal(10 - count, Product(1).Data!.CanBuyCount);
        Assert.False(UIManager.Instance.IsOpened<UIShop_Popup_Ap>());

        // Tomorrow there is as much again, in a shop that stayed open, too.
        var tomorrow = ServerClock.Now.AddDays(1);
        // The moment was taken once beforehand, so the clock now stands still there and both sides
        // get the same time.
        game.Clock = () => tomorrow;
        ClientTimeWatch.TakeServerTime(tomorrow.Ticks);
        Await(static () => Product(1).Data!.CanBuyCount == 10);
    }

    [Fact]
    public void New_products_come_by_themselves_once_and_by_hand_for_gems()
    {
        EnterShop();
        var shop = The<UIShop>();
        shop.shopTabController.SetTab(ShopCategoryType.Raid);
        List<long> Offered() => [.. shop.shopContent.scrollViewController.Products.Select(static product => product.ShopId)];
        Assert.Equal(6, Offered().Count);
        // Its time has come: the shop asks once, and goes on with the server's new date.
        var answers = 0;
        // Counts the answers as they arrive, to show later that the shop didn't go on asking.
        MessagingSystem.Instance.AttachListener<ShopListResponseMessage>(_ => ++answers > 0);
        // An empty list whose refresh time passed a second ago leaves the shop nothing to show
        // until it has asked the server.
        shop.shopContent.SetData(new ShopInfoDB
        {
            Category = ShopCategoryType.Raid,
            IsRefresh = true,
            NextAutoRefreshDate = ServerClock.Now.AddSeconds(-1),
            ShopProductList = []
        });
        shop.shopContent.RefreshList();
        Assert.Empty(Offered());
        Await(() => Offered().Count == 6 && UIManager.CanInputLayer.CanInput);
        // Many frames pass after the list is full, so a shop that kept asking would be caught by
        // the count of one.
        world.Frames(600);
        Assert.Equal(1, answers);

        var gems = Account.GetCurrentCurrency(CurrencyTypes.Gem);
        shop.shopContent.refreshBar!.Tap("refreshButton");
        Await(Stands<UIShop_Popup_Refresh>);
        Assert.Equal("4/4", The<UIShop_Popup_Refresh>().Count.Text);
        The<UIShop_Popup_Refresh>().Tap("ButtonOk");
        // The refresh by hand costs 10 gems; waiting for the exact sum makes sure that the payment
        // has arrived and the popup is gone.
        Await(() => Account.GetCurrentCurrency(CurrencyTypes.Gem) == gems - 10 && Stands<UIShop>()
            && !UIManager.Instance.IsOpened<UIShop_Popup_Refresh>());
        Assert.Equal(6, Offered().Count);
    }

    [Fact]
    public void Action_points_come_from_the_bar_above_and_every_step_costs_what_it_says()
    {
        EnterShop();
        var (gems, points) = (Account.GetCurrentCurrency(CurrencyTypes.Gem), Account.GetCurrentCurrency(CurrencyTypes.ActionPoint));
        UIShop_Popup_Ap.OpenApPopup();
        Await(Stands<UIShop_Popup_Ap>);
        var popup = The<UIShop_Popup_Ap>();
        popup.maxMinButtonController.OnClickMax();
        // Three steps at 30 gems make 90, and they bring 360 points, or 120 each.
        Assert.Equal((3L, "90"), (popup.maxMinButtonController.InputCount, popup.priceTotalLabel.Text));
        popup.Tap("ButtonOk");
        Await(Stands<UIShop_Popup_Ap_Confirm>);
        The<UIShop_Popup_Ap_Confirm>().Tap("confirmButton");
        CloseReward();
        Assert.Equal((gems - 90, points + 360),
            (Account.GetCurrentCurrency(CurrencyTypes.Gem), Account.GetCurrentCurrency(CurrencyTypes.ActionPoint)));
        Assert.False(UIManager.Instance.IsOpened<UIShop_Popup_Ap_Confirm>() || UIManager.Instance.IsOpened<UIShop_Popup_Ap>());

        UIShop_Popup_Ap.OpenApPopup();
        Await(Stands<UIShop_Popup_Ap>);
        // After those three the price of the next step has risen from 30 to 60.
        Assert.Equal("60", popup.pricePerLabel.Text);
    }

    [Fact]
    public void A_thing_s_tooltip_leads_to_the_shop_that_offers_it_at_once()
    {
        EnterShop();
        Input.ReportKey(Key.Back);
        Await(IsHome);
        world.Frames(60);
        Await(IsHome);
        // The tooltip needs a widget to stand beside; any button of the lobby will do.
        var near = The<UILobby>().GetComponentsInChildren<ZorvButton>()[0].GetComponent<Widget>()!;
        UIManager.Instance.OpenAsync<UIPopup_Tooltip>(beforeLoading: popup =>
            popup.SetData(new ParcelKeyPair(ParcelType.Item, Records), near, true, 0));
        Await(Stands<UIPopup_Tooltip>);
        world.Frames(30);
        // Ways that aren't active are passed over, and of the others the last one is taken.
        The<UIPopup_Tooltip>().parcelTooltip.scrollController.GetComponentsInChildren<TooltipShortcutScrollElement>()
            .Last(static way => way.shortcutButton.IsActive).Tap("shortcutButton");
        Await(Stands<UIShop_Popup_Input_Count>);
        Assert.True(UIManager.Instance.IsOpened<UIShop>());
    }

    [Fact]
    public void What_chases_bring_is_spent_beside_them()
    {
        const long mark = 9103;
        GoHome(static call =>
        {
            // Twenty is the price of exactly one purchase, so the test ends with none left and 9
            // of 10 still on offer.
            call.Ledger.Give([new ParcelInfo(ParcelType.Item, mark, 20)]);
            WinAll(call);
        });
        UIManager.Instance.OpenAsync<UIWeekDungeonStageSelect>(static screen => screen.SetData([WeekDungeonType.ChaserA]));
        Await(Stands<UIWeekDungeonStageSelect>);
        The<UIWeekDungeonStageSelect>().supplyShopButton!.shopButton!.Tap();
        Await(Stands<UICategoryShopPopup>);
        // The controller is kept, but its Products are read again at each check, so the renewed
        // offer is seen.
        var products = The<UICategoryShopPopup>().shopContent.scrollViewController;
        products.GetShopListElement(products.Products.First().ShopId)!.OnClickButton();
        Await(Stands<UIShop_Popup_Input_Count>);
        The<UIShop_Popup_Input_Count>().Tap("okButtonType01");
        CloseReward();
        Assert.Equal(0, Account.ItemInventory.GetCountSum(mark));
        Assert.Equal(9, products.Products.First().CanBuyCount);

        // In a new week there is as much again, while the shop stays open, too.
        var later = ServerClock.Now.AddDays(7);
        game.Clock = () => later;
        ClientTimeWatch.TakeServerTime(later.Ticks);
        Await(() => products.Products.First().CanBuyCount == 10);
    }
}
