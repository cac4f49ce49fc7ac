namespace Zorv.Network;

public sealed class ShopRefreshResponseMessage(ShopRefreshResponse response)
    : AnswerMessage<ShopRefreshResponse>(WebAPIErrorCode.None, response);

public sealed class ShopRefreshNetworkTask : SessionTask<ShopRefreshRequest, ShopRefreshResponse>
{
    public ShopCategoryType Type { get; set; }

    /// <summary>As the player saw it.</summary>
    public ParcelCost? RefreshCost { get; set; }

    protected override ShopRefreshRequest BuildRequest() => new() { ShopCategoryType = Type };

    protected override void Apply(ShopRefreshResponse answer)
    {
        SyncParcels(answer, answer.ParcelResultDB);
        GemReport.Send("gem_shop_reset", RefreshCost);
    }

    protected override BaseMessage Done(ShopRefreshResponse answer) => new ShopRefreshResponseMessage(answer);
}
