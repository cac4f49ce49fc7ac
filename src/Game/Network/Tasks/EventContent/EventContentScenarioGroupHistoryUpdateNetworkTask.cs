/*
 * Reports a seen event story and books what it gave: first the histories, then the collection
 * pieces if wanted, then the parcels. The message carries the error and the whole answer, so a
 * caller can finish what was left out here.
 */
namespace Zorv.Network;

public sealed class EventContentScenarioGroupHistoryUpdateResponseMessage(WebAPIErrorCode error,
    EventContentScenarioGroupHistoryUpdateResponse? response)
    : AnswerMessage<EventContentScenarioGroupHistoryUpdateResponse>(error, response);

/// <summary>A story of an event was seen.</summary>
public sealed class EventContentScenarioGroupHistoryUpdateNetworkTask
    : SessionTask<EventContentScenarioGroupHistoryUpdateRequest, EventContentScenarioGroupHistoryUpdateResponse>
{
    public long ScenarioGroupUniqueId { get; set; }

    public ScenarioContentType ScenarioType { get; set; }

    public long EventContentId { get; set; }

    /// <summary>Otherwise the caller applies the pieces after the show.</summary>
    public bool ImmediateSyncEventContentCollection { get; set; } = true;

    public bool ShowRewardPopup { get; set; } = true;

    protected override EventContentScenarioGroupHistoryUpdateRequest BuildRequest() =>
        new() { ScenarioGroupUniqueId = ScenarioGroupUniqueId, ScenarioType = (long)ScenarioType, EventContentId = EventContentId };

    protected override void Apply(EventContentScenarioGroupHistoryUpdateResponse answer)
    {
        // Without a list of histories the rest is skipped too, so neither pieces nor parcels are
        // booked.
        if (answer.ScenarioGroupHistoryDBs is not List<ScenarioGroupHistoryDB> histories)
            return;
        Account.ScenarioHistory.Sync(histories);
        // When this is off, the histories and parcels are still booked here; only the pieces wait
        // for the caller, who finds them in the message's response.
        if (ImmediateSyncEventContentCollection)
            Account.EventContentCollection.Sync(answer.EventContentCollectionDBs, true, true);
        SyncParcels(answer, answer.ParcelResultDB, ShowRewardPopup);
    }

    /// <summary>
    /// The answer may be null here, so listeners check the error or the response before reading it.
    /// </summary>
    protected override BaseMessage Ended(WebAPIErrorCode error, EventContentScenarioGroupHistoryUpdateResponse? answer) =>
        new EventContentScenarioGroupHistoryUpdateResponseMessage(error, answer);
}
