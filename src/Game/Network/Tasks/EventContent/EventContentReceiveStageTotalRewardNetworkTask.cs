/*
 * Asks for the total stage reward of one event. The answer's claimed ids are recorded under the
 * same event id that was sent, then its parcels are booked with the reward display switched on.
 * The message carries no data, so listeners look to the account.
 */
namespace Zorv.Network;

public sealed class EventContentReceiveStageTotalRewardResponseMessage : NetworkResponseMessage;

public sealed class EventContentReceiveStageTotalRewardNetworkTask
    : SessionTask<EventContentReceiveStageTotalRewardRequest, EventContentReceiveStageTotalRewardResponse>
{
    public long EventContentId { get; set; }

    protected override EventContentReceiveStageTotalRewardRequest BuildRequest() => new() { EventContentId = EventContentId };

    protected override void Apply(EventContentReceiveStageTotalRewardResponse answer)
    {
        Account.EventContentInfo.SyncAlreadyReceiveRewardIdList(EventContentId, answer.AlreadyReceiveRewardId);
        SyncParcels(answer, answer.ParcelResultDB, showRewards: true);
    }

    protected override BaseMessage Done(EventContentReceiveStageTotalRewardResponse answer) =>
        new EventContentReceiveStageTotalRewardResponseMessage();
}
