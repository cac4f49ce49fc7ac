/*
 * Draws from a banner, either paid or with a free recruit, and keeps the local history of free
 * recruits current. The history in the answer also decides how the draw is reported.
 */
namespace Zorv.Network;

/// <summary>A draw, paid for or free.</summary>
public sealed class ShopBuyGacha3NetworkTask : DrawTask<ShopBuyGacha3Request, ShopBuyGacha3Response>
{
    public long FreeRecruitId { get; set; }

    protected override ShopBuyGacha3Request BuildRequest() =>
        new() { GoodsId = MerchandiseUniqueId, ShopUniqueId = ShopUniqueId, FreeRecruitId = FreeRecruitId, Cost = Cost };

    protected override void Apply(ShopBuyGacha3Response answer)
    {
        GrantDraw(answer, answer);
        if (answer.FreeRecruitHistoryDB is ShopFreeRecruitHistoryDB free)
        {
            // The list is created at the first free draw. An entry with the same UniqueId is
            // replaced, so each banner's record is not added twice.
            var histories = GachaService.ShopFreeRecruitHistoryDBs ??= [];
            var at = histories.FindIndex(known => known.UniqueId == free.UniqueId);
            if (at < 0)
                histories.Add(free);
            else
                histories[at] = free;
        }
        // No free history in the answer means that gems were used.
        Report(answer.FreeRecruitHistoryDB == null);
    }

    /// <summary>A ticket that has expired since the screen was opened: the lobby knows better.</summary>
    protected override Func<ErrorPacket, bool> OnlyClaim => static error =>
    {
        // Other errors are left unclaimed.
        if (error.ErrorCode != WebAPIErrorCode.ItemOverExpirationDateTime)
            return false;
        NetworkHost.ShowNotice(new Notice(TextOf(error)) { Ok = NetworkHost.ToLobby });
        return true;
    };
}
