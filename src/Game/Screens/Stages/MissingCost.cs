namespace Zorv.Screens;

/// <summary>Tells what an entry lacks, and where it can be had.</summary>
internal static class MissingCost
{
    public static void OfferActionPoints() => Offer(ShopCategoryType.Ap);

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
                Offer(ShopCategoryType.Ap);
                break;
            case CurrencyTypes.ChaserTotalTicket:
                Offer(ShopCategoryType.ChaserTicket);
                break;
            case CurrencyTypes.SchoolDungeonTotalTicket:
                Offer(ShopCategoryType.SchoolDungeonTicket);
                break;
            case CurrencyTypes.TimeAttackDungeonTicket:
                Tell("POPUP_TEXT_NOT_ENOUGH_CURRENCY_TimeAttackDungeon");
                break;
            default:
                Tell("AccountCurrencyCannotAffordCost");
                break;
        }
    }

    private static void Offer(ShopCategoryType category) => Tell("AccountCurrencyCannotAffordCost");

    public static void Tell(string key) => UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeWithKey(key, null));
}
