namespace Zorv.Screens;

/// <summary>One product of a list: what its next purchase takes and gives, and how many more there can be.</summary>
public sealed class ShopListElementData
{
    public ShopListElementData(ShopProductDB shopProduct, bool isRefresh)
    {
        ShopProduct = shopProduct;
        IsRefresh = isRefresh;
        var shop = DataManager.Need<ShopData>();
        GoodsId = shopProduct.Category == ShopCategoryType.SecretStone
            ? shop.FindShopExcelData(shopProduct.ShopExcelId)?.GoodsId.FirstOrDefault() ?? -1 : shopProduct.GetGoodsId(isRefresh);
        if (shop.TryGetValue(GoodsId, out var goods) && shop.TryGetValue(GoodsId, out var cost, out var rewards))
        {
            ConsumeParcelList = PriceOf(goods, cost, shopProduct.PurchaseCount);
            RewardParcelList = rewards;
            IsSecretStone = goods.ParcelIdLength > 0 && goods.ParcelType(0) == ParcelType.Item
                && DataManager.Need<ItemData>().IsItemCategory(goods.ParcelId(0), ItemCategory.SecretStone);
        }
        if (IsSecretStone)
        {
            CanBuyCount = CountUsefulStones(goods.ParcelId(0));
            IsCanBuySecretStone = CanBuyCount > 0;
        }
        else
        {
            IsCanBuySecretStone = !isRefresh && shopProduct.PurchaseCountLimit > 0;
            CanBuyCount = isRefresh || shopProduct.PurchaseCountLimit > 0 ? shopProduct.PurchasesLeft
                : ZorvAccount.Instance.CalcConsumeCount(ConsumeParcelList);
        }
    }

    public ShopProductDB ShopProduct { get; }

    /// <summary>One of those that the shop draws anew from time to time.</summary>
    public bool IsRefresh { get; }

    public long GoodsId { get; }

    public List<ParcelInfo>? ConsumeParcelList { get; }

    public List<ParcelInfo>? RewardParcelList { get; }

    /// <summary>Pieces of a student.</summary>
    public bool IsSecretStone { get; }

    public long CanBuyCount { get; }

    /// <summary>The student still has a use for them.</summary>
    public bool IsCanBuySecretStone { get; }

    /// <summary>Ticked, to be bought with others at once.</summary>
    public bool IsSelectBoxChecked { get; set; }

    public long ShopId => ShopProduct.ShopExcelId;

    public bool CheckPurchasable() => !ShopProduct.SoldOut && (!IsSecretStone || IsCanBuySecretStone);

    public bool TryGetFirstRewardParcelKey(out ParcelKeyPair key)
    {
        var isFound = RewardParcelList is { Count: > 0 } && CheckPurchasable();
        key = isFound ? RewardParcelList![0].Key : ParcelKeyPair.Empty;
        return isFound;
    }

    /// <summary>Where a price rises by steps, the step is the whole price.</summary>
    public static List<ParcelInfo> PriceOf(GoodsExcel goods, ParcelCost cost, long purchaseCount)
    {
        if (goods.ConsumeExtraStepLength == 0)
            return cost.ParcelInfos;
        var amount = ShopData.GetCurrentStepConsumeExtraAmount(goods, purchaseCount);
        return cost.ParcelInfos.ConvertAll(parcel => new ParcelInfo(parcel.Key, amount));
    }

    /// <summary>In purchases: as many as her stars and her weapon can take, and not more than are left.</summary>
    private long CountUsefulStones(long characterId)
    {
        if (RewardParcelList is not [{ Amount: > 0 and var stones }, ..])
            return 0;
        if (ShopProduct is { EventContentId: > 0, PurchaseCountLimit: > 0 })
            return ShopProduct.PurchasesLeft;
        var account = ZorvAccount.Instance;
        var student = account.CharacterInventory.FindObjectsSameUniqueId(characterId)?.FirstOrDefault();
        var grade = student?.DB.StarGrade
            ?? (DataManager.Need<CharacterData>().HasCharacterData(characterId)
                ? DataManager.Need<CharacterData>().GetCharacterData(characterId).DefaultStarGrade : 0);
        var weaponGrade = (student == null ? null : account.WeaponListInfo.Find(student.ServerId))?.StarGrade ?? 1;
        var need = CharacterDBService.CalcRemainDoviruCountForMaxGrade(student != null, characterId, grade,
            weaponGrade) - account.ItemInventory.GetCountSum(characterId);
        return Math.Min(Math.Max(0, (need + stones - 1) / stones), ShopProduct.PurchasesLeft);
    }
}
