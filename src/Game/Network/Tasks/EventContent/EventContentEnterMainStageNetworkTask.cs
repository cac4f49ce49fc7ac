/*
 * Enters a strategy map stage of an event and loads its saved map into the event's state. No
 * parcels are handled on this step.
 */
namespace Zorv.Network;

public sealed class EventContentEnterMainStageResponseMessage(CampaignStageInfo? stageInfo, CampaignStageHistoryDB? stageHistory,
    bool isPlaying) : EnterMainStageMessage(stageInfo, stageHistory, isPlaying);

public sealed class EventContentEnterMainStageNetworkTask
    : EnterMainStageTask<EventContentEnterMainStageRequest, EventContentEnterMainStageResponse>
{
    public long EventContentId { get; set; }

    protected override IStrategyMapState? MapState => Account.EventContentInfo[EventContentId];

    protected override EventContentEnterMainStageRequest BuildRequest() =>
        new() { EventContentId = EventContentId, StageUniqueId = StageInfo!.UniqueId };

    protected override void Apply(EventContentEnterMainStageResponse answer) => SyncMap(answer, answer.SaveDataDB);

    /// <summary>
    /// The message takes its values from the task; the map itself is to be read from the event's
    /// state.
    /// </summary>
    protected override BaseMessage Done(EventContentEnterMainStageResponse answer) =>
        new EventContentEnterMainStageResponseMessage(StageInfo, StageHistory, IsPlaying);
}
