namespace Zorv.Screens;

/// <summary>Tells what an entry lacks, and where it can be had.</summary>
internal static class MissingCost
{
    public static void OfferActionPoints() => UIShop_Popup_Ap.OpenApPopup();

    public static void Explain(ParcelInfo cost)
    {
        if (cost.Key.Type != ParcelType.Currency)
        {
            Tell("AccountCurrencyCannotAffordCost", cost);
            return;
        }
        switch ((CurrencyTypes)cost.Key.Id)
        {
            case CurrencyTypes.ActionPoint:
                UIShop_Popup_Ap.OpenApPopup();
                break;
            case CurrencyTypes.ChaserTotalTicket:
                UIShop_Popup_Ap.OpenPopup(ShopCategoryType.ChaserTicket);
                break;
            case CurrencyTypes.SchoolDungeonTotalTicket:
                UIShop_Popup_Ap.OpenPopup(ShopCategoryType.SchoolDungeonTicket);
                break;
            case CurrencyTypes.TimeAttackDungeonTicket:
                Tell("POPUP_TEXT_NOT_ENOUGH_CURRENCY_TimeAttackDungeon");
                break;
            default:
                Tell("AccountCurrencyCannotAffordCost", cost);
                break;
        }
    }

    /// <summary>Which thing is missing and how much of it; then, beside `near`, where it comes from.</summary>
    public static void Explain(ParcelInfo item, Widget near)
    {
        var text = $"{Sentence(item)}\n{ScreenLooks.Localize("UI_Missing_Ways")}";
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeOkCancel(text, () => ShowWays(item.Key, near), null));
    }

    /// <summary>A message that is the same for many things, and below it which one is missing and how much of it.</summary>
    public static void Tell(string key, ParcelInfo missing)
    {
        var text = $"{ScreenLooks.Localize(key)}\n{Sentence(missing)}";
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.Initialize(text, null));
    }

    private static string Sentence(ParcelInfo item) =>
        ScreenLooks.Localize("UI_Missing_Item",
            DataManager.Need<LocalizeEtcData>().GetName(item), item.Amount, ZorvAccount.Instance.GetCurrentAssetCount(item));

    private static void ShowWays(ParcelKeyPair item, Widget near)
    {
        if (near != null)
            UIManager.Instance.OpenAsync<UIPopup_Tooltip>(beforeLoading: popup => popup.SetData(item, near, true, 0));
    }

    public static void Tell(string key) => UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeWithKey(key, null));
}
