/*
 * Asks the server to refill an event's box and stores the box that comes back.
 */
namespace Zorv.Network;

/// <summary>Fills an event's box for its next round.</summary>
public sealed class EventContentBoxGachaShopRefreshNetworkTask
    : SessionTask<EventContentBoxGachaShopRefreshRequest, EventContentBoxGachaShopRefreshResponse>
{
    public long EventContentId { get; set; }

    protected override EventContentBoxGachaShopRefreshRequest BuildRequest() => new() { EventContentId = EventContentId };

    protected override void Apply(EventContentBoxGachaShopRefreshResponse answer)
    {
        Account.EventContentInfo.SyncBoxGachaDB(EventContentId, answer.BoxGachaDB, answer.BoxGachaGroupIdByCount);
        // Follows the sync so that the screen redraws from the refilled box; nothing happens when
        // the screen is absent.
        UIManager.Instance.Get<UIEventBoxGacha>()?.Refresh(true);
    }
}
