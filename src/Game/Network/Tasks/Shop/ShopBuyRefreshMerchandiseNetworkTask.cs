namespace Zorv.Network;

public sealed class ShopBuyRefreshMerchandiseResponseMessage(ShopBuyRefreshMerchandiseResponse response)
    : AnswerMessage<ShopBuyRefreshMerchandiseResponse>(WebAPIErrorCode.None, response);

/// <summary>One of each.</summary>
public sealed class ShopBuyRefreshMerchandiseNetworkTask : SessionTask<ShopBuyRefreshMerchandiseRequest, ShopBuyRefreshMerchandiseResponse>
{
    public List<long>? ShopUniqueIdList { get; set; }

    public bool ShowRewardUI { get; set; } = true;

    protected override ShopBuyRefreshMerchandiseRequest BuildRequest() => new() { ShopUniqueIds = ShopUniqueIdList };

    protected override void Apply(ShopBuyRefreshMerchandiseResponse answer)
    {
        SyncParcels(answer, answer.ParcelResultDB, ShowRewardUI, answer.MailDB);
        Account.ItemInventory.Sync(answer.ConsumeResultDB);
        PurchaseReport.OfRefreshedShops(ShopUniqueIdList);
    }

    protected override BaseMessage Done(ShopBuyRefreshMerchandiseResponse answer) => new ShopBuyRefreshMerchandiseResponseMessage(answer);
}
