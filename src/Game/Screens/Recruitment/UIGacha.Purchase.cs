/*
 * Takes a draw from the price on its button to the request that is sent. SetPurchaseData shows the
 * buttons of the selected tab and notes which free offers apply. A click stores the goods and the
 * free offer in GoodsId and FreeRecruitId, IsCanBuyGacha checks them, AskBuyGacha asks the player
 * and RequestBuyGacha sends the request. These steps share the two properties instead of passing
 * them on, so both must be set before any later step runs. Until the tutorial is complete, the
 * checks for shop and price are skipped, and the request names the tutorial's own shop and goods.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>What a draw costs, whether the player can pay it, and the request for it.</summary>
public sealed partial class UIGacha
{
    /// <summary>Where the last draw's button ends, and how far before it the other one does.</summary>
    private const float DrawsRight = 70, DrawStep = 656;

    [Bind] public UIGachaCost oneGacha = null!, tenGacha = null!, ticketGacha = null!;
    [Bind] public SceneObject freeRemainRoot = null!;
    [Bind] public Label freeRemainLabel = null!;

    /// <summary>
    /// The free offer behind each button, null when the draw has to be paid. SetFreeGachaData sets
    /// them anew whenever the prices of an ordinary tab are shown.
    /// </summary>
    private long? freeRecruitIdUsedOneGacha, freeRecruitIdUsedTenGacha;

    /// <summary>What the player drew last. The results ask for the same again.</summary>
    public long GoodsId { get; private set; }

    public long ShopUniqueId { get; private set; }

    /// <summary>
    /// Null for a draw that isn't free; the request then carries 0.
    /// </summary>
    public long? FreeRecruitId { get; private set; }

    private void ConnectPurchaseButtons()
    {
        oneGacha.button.onClick.Add(OnClickOneGachaButton);
        tenGacha.button.onClick.Add(OnClickTenGachaButton);
        ticketGacha.button.onClick.Add(OnClickTicketGachaButton);
        ConnectTokenButtons();
    }

    private void SetPurchaseData(ShopRecruitExcel row)
    {
        var isTicket = row.CategoryType == ShopCategoryType.TicketGacha;
        var isToken = row.CategoryType == ShopCategoryType.DirectPayGacha;
        // Hidden first, because ticket and token tabs return early and would keep the badge of the
        // tab before.
        freeRemainRoot.SetActive(false);
        Utility.SetActive(oneGacha, !isTicket && !isToken && row.OneGachaGoodsId != 0);
        Utility.SetActive(tenGacha, !isTicket && !isToken);
        Utility.SetActive(ticketGacha, isTicket);
        Utility.SetActive(newGacha, IsForNewcomers(row));
        Utility.SetActive(threeStarSelect, IsChoice(row));
        // Only after the buttons are shown or hidden, so that the row is laid out for those that
        // remain.
        oneGacha.GetComponentInParent<Flow>()?.Arrange();
        if (isTicket)
        {
            // A ticket tab has one button, and its goods stand in the row's field for ten draws.
            ticketGacha.ShowTickets(row.TenGachaGoodsId);
            return;
        }
        if (isToken)
        {
            if (row.IsNewbie)
                SetNewGachaButton(row);
            else
                SetThreeStartSelectButtons(row);
            return;
        }
        // Must come before the buttons are filled: it sets the two offer ids from which EndOf
        // takes the end of the free period.
        var (isOneFree, isTenFree) = SetFreeGachaData(row);
        PlaceFreeRemain(isOneFree && !isTenFree ? oneGacha : tenGacha);
        oneGacha.Show(row.OneGachaGoodsId, isOneFree ? GachaOffer.Free : GachaOffer.Paid, EndOf(freeRecruitIdUsedOneGacha));
        // The tutorial goes before a free offer, and a free offer before the price.
        tenGacha.Show(row.TenGachaGoodsId, !isCompleteTutorial ? GachaOffer.Tutorial : isTenFree ? GachaOffer.Free : GachaOffer.Paid,
            EndOf(freeRecruitIdUsedTenGacha));
    }

    /// <summary>Above the draw that it pays for.</summary>
    private void PlaceFreeRemain(UIGachaCost draw)
    {
        var badge = freeRemainRoot.GetComponent<Widget>()!;
        // The right edge is 70 for the ten-draw and 726 for the single draw, which lies one step
        // further left.
        badge.Edges = badge.Edges with { Right = DrawsRight + (draw == tenGacha ? 0 : DrawStep) };
    }

    /// <summary>
    /// Null when there is no offer: a null id equals none of the ids, so nothing is found.
    /// </summary>
    private static DateTime? EndOf(long? freeRecruitId) =>
        Shop.GetFreeRecruitDatas().FirstOrDefault(free => free.Id == freeRecruitId)?.FreePeriodTo;

    /// <summary>Which of the two draws is free today, and of which offer.</summary>
    private (bool One, bool Ten) SetFreeGachaData(ShopRecruitExcel row)
    {
        freeRecruitIdUsedOneGacha = null;
        freeRecruitIdUsedTenGacha = null;
        // No free offers during the tutorial: both ids stay null, and the default says that
        // neither draw is free.
        if (!isCompleteTutorial)
            return default;
        foreach (var free in Shop.GetFreeRecruitDatas().Where(static free => free.IsActive(Now)))
            foreach (var (_, goods) in free.TargetShopRecruitGoodsIds.Where(target => target.ShopRecruitId == row.Id))
            {
                var left = GachaService.CalcFreeRecruitRemainCount(free.Id, Now);
                freeRemainRoot.SetActive(left > 0);
                if (left < 1)
                    continue;
                freeRemainLabel.Text = left.ToString(CultureInfo.InvariantCulture);
                // A single draw needs one free draw left, the ten-draw needs all ten. With 5 left
                // an offer for the ten-draw shows its count, but the draw stays a paid one.
                if (goods == row.OneGachaGoodsId)
                    freeRecruitIdUsedOneGacha = free.Id;
                else if (goods == row.TenGachaGoodsId && left >= 10)
                    freeRecruitIdUsedTenGacha = free.Id;
            }
        return (freeRecruitIdUsedOneGacha != null, freeRecruitIdUsedTenGacha != null);
    }

    public void OnClickOneGachaButton()
    {
        // Before the next line reads the offer's id, which this call may change.
        LookAgain();
        TryBuyGacha(SelectedGachaTab.OneGachaGoodsId, freeRecruitIdUsedOneGacha);
    }

    public void OnClickTenGachaButton()
    {
        LookAgain();
        TryBuyGacha(SelectedGachaTab.TenGachaGoodsId, freeRecruitIdUsedTenGacha);
    }

    /// <summary>A new day may have brought free draws since the prices were shown, or the last one has ended with its offer.</summary>
    private void LookAgain() => SetPurchaseData(SelectedGachaTab);

    public void OnClickTicketGachaButton() => TryBuyGacha(SelectedGachaTab.TenGachaGoodsId, null);

    private void TryBuyGacha(long goodsId, long? freeRecruitId)
    {
        // Both are stored before the check, because IsCanBuyGacha and AskBuyGacha read them from
        // here.
        GoodsId = goodsId;
        FreeRecruitId = isCompleteTutorial ? freeRecruitId : null;
        if (!isCompleteTutorial || IsCanBuyGacha())
            AskBuyGacha();
    }

    /// <summary>Tells what is missing. The results ask it again before they draw once more.</summary>
    public bool IsCanBuyGacha()
    {
        var row = SelectedGachaTab;
        // Comes first, so a closed shop refuses free draws too.
        if (!Shop.IsShopRecruitOpen(row.Id, Now))
        {
            UIManager.Instance.OpenMessagePopup("ShopNotOpened");
            return false;
        }
        // The rest of the offer must cover the whole draw. When it doesn't, the answer is no
        // without a message.
        if (FreeRecruitId is long free)
            return GachaService.CalcFreeRecruitRemainCount(free, Now) >= DrawCount;
        if (Shop.FindGoods(GoodsId) is { IsEmpty: true })
            return false;
        var isTicket = row.CategoryType == ShopCategoryType.TicketGacha;
        // Tickets lists only those the player has enough of, so one entry settles it in any kind
        // of shop. Gems count only outside ticket shops, and there the amount held is still to be
        // checked.
        if (GachaPayment.Tickets(GoodsId).Count > 0 || !isTicket && GachaPayment.Prices(GoodsId) is [var price, ..]
            && ZorvAccount.Instance.HasEnoughObject([price]))
            return true;
        TellWhatIsShort(isTicket);
        return false;
    }

    private void TellWhatIsShort(bool isTicket)
    {
        var type = Shop.FindGoods(GoodsId).ConsumeGachaTicketType;
        // Ordinary tickets have a message of their own. For the rest a text key is put together,
        // such as UI_Popup_NotEnoughGem when it isn't one of the package tickets.
        if (isTicket && !ShopData.IsPackageGachaTicketType(type))
            UIManager.Instance.OpenMessagePopup("GachaShop_Not_Enough_Ticket");
        else
            UIManager.Instance.OpenMessagePopup("UI_Popup_NotEnough" + type switch
            {
                GachaTicketType.PackageThreeStar => "ThreeGachaTicket",
                GachaTicketType.PackagePropertyThreeStar => "PropertyThreeGachaTicket",
                _ => "Gem",
            });
    }

    /// <summary>How many students the last asked draw brings: of the ten-draw ten, of a ticket only one.</summary>
    public int DrawCount => Shop.FindGoods(GoodsId) is { IsEmpty: false } goods
        ? (int)ShopData.GetMerchandiseRewards(goods)
            .Where(static parcel => parcel.Key.Type is ParcelType.GachaGroup or ParcelType.Character).Sum(static parcel => parcel.Amount)
        : 0;

    private void AskBuyGacha()
    {
        // The tutorial may go on with empty goods, because its request names other ones.
        if (Shop.FindGoods(GoodsId).IsEmpty && isCompleteTutorial)
            return;
        IsRecruit = false;
        if (!isCompleteTutorial)
        {
            UIManager.Instance.OpenMessagePopup("UIGachaShop_First_Free", [], RequestBuyGacha);
            return;
        }
        if (FreeRecruitId is long free)
        {
            // The draws to use are counted when the popup is filled, from the GoodsId of that
            // moment.
            UIManager.Instance.OpenAsync<UIPopup_1stFreeGacha>(popup => popup.SetData(free, DrawCount, RequestBuyGacha, null));
            return;
        }
        var prices = GachaPayment.Prices(GoodsId);
        if (prices is not [var price, ..])
            return;
        // Since tickets come before gems in the list, the first price tells which popup fits. The
        // ticket popup gets all prices, the gem message only the amount.
        if (price.Key.Type == ParcelType.Item)
            UIManager.Instance.OpenAsync<UIPopup_TicketUse>(popup => popup.InitType01(
                Shop.FindGoods(GoodsId).ConsumeGachaTicketType == GachaTicketType.PackagePropertyThreeStar
                    ? "UIGachaShop_RequiredAmount_PropertyThreeGacha"
                    : "UIGachaShop_RequiredAmount_NormalTicket", prices, RequestBuyGacha));
        else
            UIManager.Instance.OpenMessagePopup("UIGachaShop_RequiredAmount_Gem", [price.Amount], RequestBuyGacha, static () => { });
    }

    /// <summary>The answer opens the presentation; a refusal leaves the screen as it is.</summary>
    public void RequestBuyGacha()
    {
        // Checked here, after the player has agreed, so that whoever calls this directly is held
        // to it as well.
        if (!ZorvAccount.Instance.CheckInventoryForGacha())
            return;
        ShopUniqueId = isCompleteTutorial ? SelectedGachaTab.Id : ConstData.CommonData.TutorialGachaShopId;
        NetworkTaskManager.Send(new ShopBuyGacha3NetworkTask
        {
            MerchandiseUniqueId = isCompleteTutorial ? GoodsId : ConstData.CommonData.TutorialGachaGoodsId,
            ShopUniqueId = ShopUniqueId,
            FreeRecruitId = FreeRecruitId ?? 0,
            Cost = CostOfRequest(),
        });
    }

    /// <summary>
    /// The cost that the request names: 0 gems in the tutorial, one token in a token shop, else the
    /// first price of the goods. It is null for a free draw, and when nothing the player holds or
    /// the goods ask for gives a price.
    /// </summary>
    private ParcelCost? CostOfRequest()
    {
        if (!isCompleteTutorial)
            return new ParcelCost(new ParcelInfo(CurrencyTypes.Gem, 0));
        if (FreeRecruitId == null && SelectedGachaTab is { CategoryType: ShopCategoryType.DirectPayGacha } row)
            return new ParcelCost(new ParcelInfo(ParcelType.Item, row.DirectPayInvisibleTokenId, 1));
        return FreeRecruitId == null && GachaPayment.Prices(GoodsId) is [var price, ..] ? new ParcelCost(price) : null;
    }
}
