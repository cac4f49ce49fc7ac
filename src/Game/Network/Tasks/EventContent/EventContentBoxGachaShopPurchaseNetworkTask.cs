/*
 * Draws PurchaseCount times from an event's box, then updates the stored box, the account's
 * parcels and the box screen, in that order.
 */
namespace Zorv.Network;

/// <summary>Draws from an event's box.</summary>
public sealed class EventContentBoxGachaShopPurchaseNetworkTask
    : SessionTask<EventContentBoxGachaShopPurchaseRequest, EventContentBoxGachaShopPurchaseResponse>
{
    public long EventContentId { get; set; }

    public long PurchaseCount { get; set; }

    protected override EventContentBoxGachaShopPurchaseRequest BuildRequest() =>
        new() { EventContentId = EventContentId, PurchaseCount = PurchaseCount };

    protected override void Apply(EventContentBoxGachaShopPurchaseResponse answer)
    {
        Account.EventContentInfo.SyncBoxGachaDB(EventContentId, answer.BoxGachaDB, answer.BoxGachaGroupIdByCount);
        SyncParcels(answer, answer.ParcelResultDB);
        // Comes last so that the screen finds the new box and parcels in the account; without the
        // screen the drawn elements are skipped.
        UIManager.Instance.Get<UIEventBoxGacha>()?.OnReceiveResult(answer.BoxGachaElements);
    }

    /// <summary>The box tells by itself that it is empty or must be refilled.</summary>
    protected override Func<ErrorPacket, bool> OnlyClaim => static error =>
    {
        // EventContentBoxGachaCannotRefresh, for one, reaches the screen and returns true; a code
        // outside these two returns false and leaves the screen alone.
        if (error.ErrorCode is not (WebAPIErrorCode.EventContentBoxGachaPurchaseFailed
            or WebAPIErrorCode.EventContentBoxGachaCannotRefresh))
            return false;
        UIManager.Instance.Get<UIEventBoxGacha>()?.OnClickClaimError();
        return true;
    };
}
