namespace Zorv.Screens;

/// <summary>What a draw can be paid with now: the stacks that cover it, those that expire first before others.</summary>
public static class GachaPayment
{
    /// <summary>Of all stacks together.</summary>
    public static long CountOf(long itemId) =>
        ZorvAccount.Instance.ItemInventory.All.Where(item => item.UniqueId == itemId).Sum(static item => item.StackCount);

    /// <summary>One price for each ticket of which the player holds enough; the first is used.</summary>
    public static List<ParcelInfo> Tickets(long goodsId)
    {
        var shop = DataManager.Need<ShopData>();
        if (!shop.TryGetGachaTicketAmount(goodsId, out var amount)
            || !GachaService.TryGetAvailableGachaTicketIds(ClientTimeWatch.Instance.CurrentTime, goodsId, out var tickets))
            return [];
        amount = Math.Max(1, amount);
        return [.. tickets.Where(ticket => CountOf(ticket) >= amount).Select(ticket => new ParcelInfo(ParcelType.Item, ticket, amount))];
    }

    /// <summary>Tickets before gems; empty for goods that cost neither.</summary>
    public static List<ParcelInfo> Prices(long goodsId)
    {
        var tickets = Tickets(goodsId);
        return tickets.Count > 0 ? tickets
            : GachaService.GetGachaConsumeParcel(ParcelType.Currency, goodsId) is ParcelInfo price ? [price] : [];
    }

    public static long Held(IEnumerable<ParcelInfo> prices) =>
        prices.Sum(static price => price.Key.Type == ParcelType.Item ? CountOf(price.Key.Id)
            : ZorvAccount.Instance.GetCurrentCurrency((CurrencyTypes)price.Key.Id));
}
