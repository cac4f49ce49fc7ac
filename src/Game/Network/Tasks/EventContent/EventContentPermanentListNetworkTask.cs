/*
 * Fetches the list of permanent events and stores the whole answer in the account. The request
 * needs no parameters, and listeners of the message read the account.
 */
namespace Zorv.Network;

public sealed class EventContentPermanentListResponseMessage : NetworkResponseMessage;

/// <summary>Past events that stay.</summary>
public sealed class EventContentPermanentListNetworkTask : SessionTask<EventContentPermanentListRequest, EventContentPermanentListResponse>
{
    protected override EventContentPermanentListRequest BuildRequest() => new();

    protected override void Apply(EventContentPermanentListResponse answer) => Account.EventContentInfo.SyncPermanent(answer);

    protected override BaseMessage Done(EventContentPermanentListResponse answer) => new EventContentPermanentListResponseMessage();
}
