/*
 * Enters a ground stage of an event, which is a single battle. The request names the stage and the
 * echelon used, Apply books the parcels in the answer, and Done builds its message from the values
 * the caller set on the task.
 */
namespace Zorv.Network;

public sealed class EventContentEnterMainGroundStageResponseMessage(CampaignStageInfo? stageInfo, CampaignStageHistoryDB? stageHistory,
    long echelonNumber)
    : EventContentEnterBattleMessage(stageInfo, stageHistory, echelonNumber);

public sealed class EventContentEnterMainGroundStageNetworkTask
    : EventContentEnterBattleTask<EventContentEnterMainGroundStageRequest, EventContentEnterMainGroundStageResponse>
{
    /// <summary>
    /// StageInfo must be set, as its UniqueId is read here.
    /// </summary>
    protected override EventContentEnterMainGroundStageRequest BuildRequest() =>
        new() { EventContentId = EventContentId, StageUniqueId = StageInfo!.UniqueId, LastEnterStageEchelonNumber = EchelonNumber };

    protected override void Apply(EventContentEnterMainGroundStageResponse answer) => SyncParcels(answer, answer.ParcelResultDB);

    protected override BaseMessage Done(EventContentEnterMainGroundStageResponse answer) =>
        new EventContentEnterMainGroundStageResponseMessage(StageInfo, StageHistory, EchelonNumber);
}
