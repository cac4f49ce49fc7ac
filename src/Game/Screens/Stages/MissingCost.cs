namespace Zorv.Screens;

/// <summary>Tells what an entry lacks, and where it can be had.</summary>
internal static class MissingCost
{
    public static void OfferActionPoints() => UIShop_Popup_Ap.OpenApPopup();

    public static void Explain(ParcelInfo cost)
    {
        if (cost.Key.Type != ParcelType.Currency)
        {
            Tell("AccountCurrencyCannotAffordCost");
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
                Tell("AccountCurrencyCannotAffordCost");
                break;
        }
    }

    public static void Tell(string key) => UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeWithKey(key, null));
}
