using System.Globalization;

namespace Zorv.Screens;

public enum CategoryShopParcelDisplayType
{
    None = 0,

    /// <summary>What the shop takes.</summary>
    ByCost = 1,

    /// <summary>What the shop gives.</summary>
    ByCategoryToCurrency = 2,
}

/// <summary>Beside the entry to a content: how much there is of what it takes or gives, and the way to its shop.</summary>
public sealed class UICategoryShopButton : Behaviour
{
    /// <summary>Sells tickets and action points instead of opening a shop.</summary>
    public bool useShopApPopup;
    public CategoryShopParcelDisplayType displayType;
    public ShopCategoryType categoryType;
    [Bind(Optional = true)] public Sprite? parcelIcon;
    [Bind(Optional = true)] public Label? currentParcelAmount;
    [Bind(Optional = true)] public ZorvButton? shopButton;

    protected override void OnCreate()
    {
        shopButton?.onClick.Add(OnClickShop);
        this.Hear<CurrencyUpdateMessage>(_ => SetShopInfos());
    }

    protected override void OnEnable() => SetShopInfos();

    public void SetShopInfos()
    {
        var parcel = displayType switch
        {
            CategoryShopParcelDisplayType.ByCost => ShopParcel.CostOf(categoryType),
            CategoryShopParcelDisplayType.ByCategoryToCurrency when UIService.GetCurrencyTypesByShopCategory(categoryType) is var currency
                and not CurrencyTypes.Invalid => new ParcelInfo(ParcelType.Currency, (long)currency, 1),
            _ => null,
        };
        if (parcelIcon != null)
            ShopParcel.ShowIcon(parcelIcon, parcel);
        if (currentParcelAmount != null)
            currentParcelAmount.Text = parcel == null ? "" : AmountOf(parcel);
    }

    private string AmountOf(ParcelInfo parcel)
    {
        var currencies = DataManager.Need<CurrencyData>();
        return displayType == CategoryShopParcelDisplayType.ByCategoryToCurrency && currencies.TryGetValue(parcel.Key.Id, out var row)
            && row.DailyRefillAmount > 0
            ? currencies.GetCurrencyCurrencyOverDayMax(row.CurrencyType)
            : ZorvAccount.Instance.GetCurrentAssetCount(parcel).ToString("N0", CultureInfo.InvariantCulture);
    }

    /// <summary>The shop behind the button takes the coins of one content, whatever the button shows.</summary>
    public void OnClickShop()
    {
        if (useShopApPopup)
            UIShop_Popup_Ap.OpenPopup(categoryType);
        else
            UIManager.Instance.OpenAsync<UICategoryShopPopup>(beforeLoading: popup => popup.SetData(ShopCategoryType.Chaser, SetShopInfos));
    }
}

/// <summary>What a shop takes first.</summary>
internal static class ShopParcel
{
    public static ParcelInfo? CostOf(ShopCategoryType category) =>
        DataManager.Need<ShopData>()
        .GetShopInfoExcelDataByShopType(0, category) is { CostParcelId: [var id, ..], CostParcelType: [var type, ..] }
        ? new ParcelInfo(type, id, 1) : null;

    public static void ShowIcon(Sprite icon, ParcelInfo? parcel)
    {
        icon.SpriteName = "";
        if (parcel != null)
            UIService.SetParcelInfoCostSprite(icon, parcel);
    }
}
