namespace Zorv.Network;

/// <summary>A student of the player's choice, for recruitment points.</summary>
public sealed class ShopRecruitBuyStudentNetworkTask : RecruitTask<ShopBuyGacha3Request, ShopBuyGacha3Response>
{
    protected override ShopBuyGacha3Request BuildRequest() =>
        new() { GoodsId = MerchandiseUniqueId, ShopUniqueId = ShopUniqueId, Cost = Cost };

    protected override void Apply(ShopBuyGacha3Response answer)
    {
        SyncPayment(answer);
        var result = BuildParcelResult(answer);
        result.DisplaySequence = [.. (answer.GachaResults ?? [])
            .Select(static drawn => new ParcelInfo(ParcelType.Character, drawn.CharacterId, 1))];
        Grant(answer, result);
    }
}
