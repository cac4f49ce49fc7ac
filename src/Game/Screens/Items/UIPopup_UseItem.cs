/*
 * Shows the prices of a shop's whole display and sends the purchase when the player agrees. One of
 * the two SetData overloads must come first; which one it was decides whether OK sends the event
 * shop's request or the ordinary one. The popup doesn't close on OK: it listens for both kinds of
 * response and goes away when one arrives without an error.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>Confirms buying everything that a shop shows at once.</summary>
public sealed class UIPopup_UseItem : UIBase
{
    [Bind] public Grid requiredConsumParcelGrid = null!;
    [Bind] public RequiredConsumParcel[] requiredConsumParcels = [];
    [Bind] public ZorvButton cancelButton = null!;
    [Bind] public ZorvButton okButton = null!;
    [Bind(Optional = true)] public Transform? popupSizeAnchor;

    private long? eventContentId;
    private List<long> shopUniqueIdList = [];

    protected override void OnCreate()
    {
        base.OnCreate();
        cancelButton.onClick.Add(() => UIManager.Instance.Close(this));
        okButton.onClick.Add(OnClickOkButton);
        this.Hear<ShopBuyRefreshMerchandiseResponseMessage>(CloseWhenBought);
        this.Hear<EventContentShopBuyRefreshMerchandiseResponseMessage>(CloseWhenBought);
    }

    /// <summary>
    /// After an error the popup stays, so the player can try again or cancel.
    /// </summary>
    private void CloseWhenBought(NetworkResponseMessage message)
    {
        if (message.Error == WebAPIErrorCode.None)
            UIManager.Instance.Close(this);
    }

    public void SetData(long eventContentId, List<long> shopUniqueIdList, List<ParcelInfo> consumeParcelInfoList)
    {
        // Has to come before the id is stored, because the shared overload resets it to null. The
        // other way round, an event purchase would go out as an ordinary one.
        SetData(shopUniqueIdList, consumeParcelInfoList);
        this.eventContentId = eventContentId;
    }

    public void SetData(List<long> shopUniqueIdList, List<ParcelInfo> consumeParcelInfoList)
    {
        // The caller's list is kept, not copied: changes made to it before OK is tapped are sent
        // as well.
        this.shopUniqueIdList = shopUniqueIdList;
        eventContentId = null;
        for (var i = 0; i < requiredConsumParcels.Length; i++)
        {
            // Rows beyond the number of prices are switched off. With 2 prices, rows 0 and 1 are
            // filled and the rest hidden.
            requiredConsumParcels[i].SceneObject.SetActive(i < consumeParcelInfoList.Count);
            if (i < consumeParcelInfoList.Count)
                requiredConsumParcels[i].SetData(consumeParcelInfoList[i]);
        }
        // Comes after the loop, when it is settled which rows are active.
        requiredConsumParcelGrid.Reposition();
        // Two or more prices double the anchor's height scale; one or none sets it back to 1, so a
        // reused popup shrinks again.
        if (popupSizeAnchor != null)
            popupSizeAnchor.LocalScale = popupSizeAnchor.LocalScale with { Y = consumeParcelInfoList.Count > 1 ? 2 : 1 };
    }

    private void OnClickOkButton()
    {
        if (eventContentId is long id)
        {
            NetworkTaskManager.Send(new EventContentShopBuyRefreshMerchandiseNetworkTask
            {
                EventContentId = id,
                ShowRewardUI = true,
                ShopUniqueIdList = shopUniqueIdList,
            });
        }
        else
        {
            NetworkTaskManager.Send(new ShopBuyRefreshMerchandiseNetworkTask { ShopUniqueIdList = shopUniqueIdList });
        }
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        SetData([], [new(CurrencyTypes.Gold, 48000), new(CurrencyTypes.Gem, 120)]);
    }
}

/// <summary>One price: what the player has of it, and what it takes.</summary>
public sealed class RequiredConsumParcel : Behaviour
{
    [Bind] public Label hasValueLabel = null!;
    [Bind] public Sprite iconSprite = null!;
    [Bind] public Label consumeValueLabel = null!;

    public void SetData(ParcelInfo parcelInfo)
    {
        // Only these two types get a sprite in ShowAndCount. For others the icon is hidden, or it
        // would keep the picture of an earlier price.
        iconSprite.SceneObject.SetActive(parcelInfo.Key.Type is ParcelType.Item or ParcelType.Currency);
        hasValueLabel.Text = ScreenLooks.Localize("UI_Shop_Item_Amount",
            ShowAndCount(parcelInfo.Key).ToString("N0", CultureInfo.InvariantCulture));
        consumeValueLabel.Text = parcelInfo.Amount.ToString("N0", CultureInfo.InvariantCulture);
    }

    /// <summary>
    /// Sets the icon and returns the owned amount in one pass, since both depend on the type. An
    /// item that isn't found, or a currency without a snapshot, counts as 0.
    /// </summary>
    private long ShowAndCount(ParcelKeyPair key)
    {
        switch (key.Type)
        {
            case ParcelType.Item:
                UIService.SetItemSprite(iconSprite, key.Id);
                return ZorvAccount.Instance.ItemInventory.FindItem(key.Id)?.StackCount ?? 0;
            case ParcelType.Currency:
                // Paid and bonus gems are both shown as Gem, with its icon and its amount, so the
                // player sees one number for them.
                var type = (CurrencyTypes)key.Id is CurrencyTypes.GemPaid or CurrencyTypes.GemBonus ? CurrencyTypes.Gem
                    : (CurrencyTypes)key.Id;
                UIService.SetCurrencySprite(iconSprite, type);
                return ZorvAccount.Instance.CurrentCurrencySnapshot?.GetValue(type) ?? 0;
            default:
                return -1;
        }
    }
}
