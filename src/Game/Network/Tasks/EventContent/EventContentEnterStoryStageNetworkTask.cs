/*
 * Enters a story stage of an event, books the parcels in the answer and tells listeners which
 * stage was entered.
 */
namespace Zorv.Network;

public sealed class EventContentEnterStoryStageResponseMessage(long stageUniqueId) : NetworkResponseMessage
{
    /// <summary>
    /// The id that was requested, copied from the task, because the message does not carry the
    /// answer.
    /// </summary>
    public long StageUniqueId { get; } = stageUniqueId;
}

public sealed class EventContentEnterStoryStageNetworkTask
    : SessionTask<EventContentEnterStoryStageRequest, EventContentEnterStoryStageResponse>
{
    public long EventContentId { get; set; }

    public long StageUniqueId { get; set; }

    protected override EventContentEnterStoryStageRequest BuildRequest() =>
        new() { StageUniqueId = StageUniqueId, EventContentId = EventContentId };

    protected override void Apply(EventContentEnterStoryStageResponse answer) => SyncParcels(answer, answer.ParcelResultDB);

    protected override BaseMessage Done(EventContentEnterStoryStageResponse answer) =>
        new EventContentEnterStoryStageResponseMessage(StageUniqueId);
}
