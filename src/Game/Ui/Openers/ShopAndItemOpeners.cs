/*
 * Opens the gacha, the shops, the item inventory and the craft list. ShopUIOpener has two ways: a
 * shop of an event needs a running season that deals in the target, while the ordinary shop opens
 * directly. ItemInventoryUIOpener moves to an item and may start its use, and CraftUIOpener syncs
 * the craft state from the server before it shows the list.
 */
namespace Zorv.Ui;

public sealed class SecretStoneUIOpener() : UIOpenerBase(0)
{
    public override void OpenUI() => UIManager.Instance.OpenAsync<UIGacha>(static screen => screen.Init(0));
}

public sealed class ShopUIOpener(ShopCategoryType shopCategory, ParcelKeyPair targetParcel, long targetCount)
    : UIOpenerBase(0, targetParcel, targetCount)
{
    public ShopCategoryType ShopCategory { get; } = shopCategory;

    public bool IsOfEvent => ShopData.IsEventContentShopCategory(ShopCategory);

    /// <summary>All events number their stalls alike: what is wanted tells whose is meant. None when it is closed.</summary>
    public EventContentSeasonInfo? FindEvent() => DataManager.Need<EventContentData>().SeasonInfos.FirstOrDefault(season =>
        season.EventContentType == EventContentType.Shop && EventContentData.IsEventRewardable(season, Now) && Deals(season.EventContentId));

    /// <summary>It sells the thing, or takes it as its coin.</summary>
    private bool Deals(long eventContentId)
    {
        // An event without a row for this category never matches, and with target type None the
        // row alone is enough. Otherwise cost types and ids are paired by position: types
        // Equipment, Item with ids 7, 5 match a target of Item 5, but not Item 7. Products are
        // searched only if the cost doesn't match.
        var shops = DataManager.Need<ShopData>();
        return shops.TryGetShopInfoExcelDataByKeyPair(eventContentId, ShopCategory, out var shop)
            && (targetParcel.Type == ParcelType.None
                || shop.CostParcelType.Zip(shop.CostParcelId).Contains((targetParcel.Type, targetParcel.Id))
                || shops.GetShopExcelByShopCategory(eventContentId, ShopCategory)?.Exists(product => product.GoodsId.Any(goods =>
                    shops.TryGetGoodsParcelInfos(goods, out var parcels) && parcels.Exists(parcel => parcel.Key == targetParcel))) == true);
    }

    /// <summary>
    /// A closed event and a target that no running event deals in both end in the same message, as
    /// FindEvent returns null for either.
    /// </summary>
    private void OpenStalls()
    {
        if (FindEvent() is EventContentSeasonInfo season)
            UIManager.Instance.OpenAsync<UIEventShop>(beforeLoading: screen => screen.SetData(season),
                opendCallback: screen => screen.SelectCategory(ShopCategory));
        else
            ShowMessage("EventContent_Not_Open");
    }

    public override void OpenUI()
    {
        // For an event's shop the target only serves to find the season; it isn't registered.
        if (IsOfEvent)
        {
            OpenStalls();
            return;
        }
        // The first visit tells a story, and nothing else should ask for attention.
        if (!ZorvAccount.Instance.ScenarioHistory.NeedToShowContentsScenario("Shop_Enter"))
            RegisterTargetParcel();
        UIManager.Instance.OpenAsync<UIShop>(screen => screen.SelectCategory(ShopCategory));
    }
}

public sealed class EventFortuneGachaShopUIOpener(long eventContentId) : UIOpenerBase(eventContentId)
{
    public override void OpenUI() => UIEventFortuneGachaShop.OpenEventFortuneGachaShop(UniqueId);
}

public sealed class ItemInventoryUIOpener(ParcelType usingResultParcelType, ItemObject useItemObj, ParcelKeyPair targetObj)
    : UIOpenerBase(0)
{
    public ParcelType UsingResultParcelType { get; } = usingResultParcelType;
    public ItemObject UseItemObj { get; } = useItemObj;
    public ParcelKeyPair TargetObj { get; } = targetObj;

    public override void OpenUI()
    {
        // An inventory that is already open goes straight to the item; the selection and the
        // usable-only view are set only on one opened here.
        if (UIManager.Instance.GetOpened<UINonEquipmentInventory>() is UINonEquipmentInventory inventory)
            Use(inventory);
        else
            UIManager.Instance.OpenAsync<UINonEquipmentInventory>(screen =>
            {
                screen.selectedItem = UseItemObj;
                screen.onlyShowCanUseItem = true;
            }, Use);
    }

    private void Use(UINonEquipmentInventory inventory) => inventory.MoveTo(UseItemObj, () =>
    {
        // Only a recipe goes on to be used; for other results the move to the item is all.
        if (UsingResultParcelType != ParcelType.Recipe)
            return;
        // The target has to be in place before the click, which starts the use.
        inventory.UIUse.TargetObj = TargetObj;
        inventory.UIUse.OnClickUse();
    });
}

public sealed class CraftUIOpener(CraftType openCraftType) : UIOpenerBase(0)
{
    public CraftType OpenCraftType { get; } = openCraftType;

    public override void OpenUI() => Ask<CraftInfoListRequest, CraftInfoListResponse>(new(), answer =>
    {
        // Without an answer the craft state stays untouched and no list opens.
        if (answer == null)
            return;
        // Both kinds are synced before the screen opens, so that it doesn't show old slots.
        ZorvAccount.Instance.CraftObject.SyncNormal(answer.CraftInfos);
        ZorvAccount.Instance.CraftObject.SyncShifting(answer.ShiftingCraftInfos);
        // The enum's number is used as the tab's, so the two numberings must stay in step.
        UIManager.Instance.OpenAsync<UICraftDurationList>(screen => screen.targetTab = (int)OpenCraftType);
    });
}
