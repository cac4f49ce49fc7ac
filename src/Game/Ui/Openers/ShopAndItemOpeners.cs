namespace Zorv.Ui;

public sealed class SecretStoneUIOpener() : UIOpenerBase(0)
{
    public override void OpenUI() => Open<UIGacha>(static screen => screen.Init(0));
}

public sealed class ShopUIOpener(ShopCategoryType shopCategory, ParcelKeyPair targetParcel, long targetCount)
    : UIOpenerBase(0, targetParcel, targetCount)
{
    public ShopCategoryType ShopCategory { get; } = shopCategory;

    public override void OpenUI()
    {
        // The first visit tells a story, and nothing else should ask for attention.
        if (!ZorvAccount.Instance.ScenarioHistory.NeedToShowContentsScenario("Shop_Enter"))
            RegisterTargetParcel();
        Open<UIShop>(screen => screen.SelectCategory(ShopCategory));
    }
}

public sealed class EventFortuneGachaShopUIOpener(long eventContentId) : UIOpenerBase(eventContentId)
{
    /// <summary>Each event has a screen of its own.</summary>
    public override void OpenUI()
    {
        var events = DataManager.Need<EventContentData>();
        if (events.TryGetSeasonInfo(UniqueId, EventContentType.FortuneGachaShop, out var season)
            && events.TryGetFortuneGachaModifyInfo(UniqueId, out var shop))
            SetUpAndOpen<UIEventFortuneGachaShop>(shop.UsePrefabName, screen => screen.SetData(season, shop));
    }
}

public sealed class ItemInventoryUIOpener(ParcelType usingResultParcelType, ItemObject useItemObj, ParcelKeyPair targetObj)
    : UIOpenerBase(0)
{
    public ParcelType UsingResultParcelType { get; } = usingResultParcelType;
    public ItemObject UseItemObj { get; } = useItemObj;
    public ParcelKeyPair TargetObj { get; } = targetObj;

    public override void OpenUI()
    {
        if (UIManager.Instance.GetOpened<UINonEquipmentInventory>() is UINonEquipmentInventory inventory)
            Use(inventory);
        else
            Open<UINonEquipmentInventory>(screen =>
            {
                screen.selectedItem = UseItemObj;
                screen.onlyShowCanUseItem = true;
            }, Use);
    }

    private void Use(UINonEquipmentInventory inventory) => inventory.MoveTo(UseItemObj, () =>
    {
        if (UsingResultParcelType != ParcelType.Recipe)
            return;
        inventory.UIUse.TargetObj = TargetObj;
        inventory.UIUse.OnClickUse();
    });
}

public sealed class CraftUIOpener(CraftType openCraftType) : UIOpenerBase(0)
{
    public CraftType OpenCraftType { get; } = openCraftType;

    public override void OpenUI() => Ask<CraftInfoListRequest, CraftInfoListResponse>(new(), answer =>
    {
        if (answer == null)
            return;
        ZorvAccount.Instance.CraftObject.SyncNormal(answer.CraftInfos);
        ZorvAccount.Instance.CraftObject.SyncShifting(answer.ShiftingCraftInfos);
        Open<UICraftDurationList>(screen => screen.targetTab = (int)OpenCraftType);
    });
}
