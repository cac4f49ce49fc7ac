/*
 * Shows the ticket balance before and after a purchase and runs the caller's action on
 * confirmation. SetData must come first, as it stores that action and derives the numbers from the
 * first price entry of the goods.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>How many tickets there are, and how many are left after a purchase.</summary>
public sealed class UIPopup_GachaTicketCount : UIBase
{
    [Bind] public ZorvButton Confirm = null!, Cancel = null!;
    [Bind] public Picture image = null!;
    [Bind] public Label curHasCount = null!, afterHasCount = null!;

    private Action? okAction;

    protected override void OnCreate()
    {
        base.OnCreate();
        Confirm.onClick.Add(OnClickConfirm);
        Cancel.onClick.Add(OnBack);
    }

    public void SetData(long goodsId, Action? ok)
    {
        okAction = ok;
        var goods = DataManager.Need<ShopData>().FindGoods(goodsId);
        var isPriced = !goods.IsEmpty && goods.ConsumeParcelIdLength > 0;
        // Goods that are missing or have no price give id 0 and price 0.
        var (ticket, price) = isPriced ? (goods.ConsumeParcelId(0), goods.ConsumeParcelAmount(0)) : (0, 0);
        var held = ZorvAccount.Instance.ItemInventory.All.Where(item => item.UniqueId == ticket).Sum(static item => item.StackCount);
        curHasCount.Text = held.ToString(CultureInfo.InvariantCulture);
        // Never shows less than zero: 12 held at a price of 10 leaves 2, while 7 held shows 0.
        afterHasCount.Text = Math.Max(0, held - price).ToString(CultureInfo.InvariantCulture);
        if (DataManager.Need<ItemData>().TryGetData(ticket, out var item))
            UIService.SetItemParcelTexture(image, item.Icon);
    }

    public void OnClickConfirm()
    {
        // Closes before the action runs, so whatever the action opens comes after this popup has
        // gone.
        UIManager.Instance.Close(this);
        okAction?.Invoke();
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        var shop = DataManager.Need<ShopData>();
        SetData(shop.GetShopCategoryTypeList(ShopCategoryType.TicketGacha) is [var banner, ..] ? banner.TenGachaGoodsId : 0, null);
    }
}
