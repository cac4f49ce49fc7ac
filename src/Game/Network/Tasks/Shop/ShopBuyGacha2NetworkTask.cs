/*
 * Draws for gems: DrawTask does the granting and showing, and every draw is reported as paid.
 */
namespace Zorv.Network;

public sealed class ShopBuyGacha2NetworkTask : DrawTask<ShopBuyGacha2Request, ShopBuyGacha2Response>
{
    protected override ShopBuyGacha2Request BuildRequest() => new() { GoodsId = MerchandiseUniqueId, ShopUniqueId = ShopUniqueId };

    protected override void Apply(ShopBuyGacha2Response answer)
    {
        GrantDraw(answer, answer);
        Report(true);
    }
}
