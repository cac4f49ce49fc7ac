/*
 * Enters a sub stage of an event, a single battle. It works like the ground stage task, but the
 * answer also brings save data, which is kept under the event id.
 */
namespace Zorv.Network;

public sealed class EventContentEnterSubStageResponseMessage(CampaignStageInfo? stageInfo, CampaignStageHistoryDB? stageHistory,
    long echelonNumber) : EventContentEnterBattleMessage(stageInfo, stageHistory, echelonNumber);

public sealed class EventContentEnterSubStageNetworkTask
    : EventContentEnterBattleTask<EventContentEnterSubStageRequest, EventContentEnterSubStageResponse>
{
    protected override EventContentEnterSubStageRequest BuildRequest() =>
        new() { EventContentId = EventContentId, StageUniqueId = StageInfo!.UniqueId, LastEnterStageEchelonNumber = EchelonNumber };

    protected override void Apply(EventContentEnterSubStageResponse answer)
    {
        SyncParcels(answer, answer.ParcelResultDB);
        // The one step the ground stage lacks; without it the account would miss the save data of
        // this battle.
        Account.EventContentInfo.SyncSubStageSaveData(EventContentId, answer.SaveDataDB);
    }

    protected override BaseMessage Done(EventContentEnterSubStageResponse answer) =>
        new EventContentEnterSubStageResponseMessage(StageInfo, StageHistory, EchelonNumber);
}
