/*
 * Confirms a main stage: the map state is synced from the save data, the scenario ids are cached,
 * and parcels are booked.
 */
namespace Zorv.Network;

public sealed class CampaignConfirmMainStageResponseMessage(CampaignStageInfo? stageInfo, bool missionStart)
    : ConfirmMainStageMessage(stageInfo, missionStart);

public sealed class CampaignConfirmMainStageNetworkTask
    : ConfirmMainStageTask<CampaignConfirmMainStageRequest, CampaignConfirmMainStageResponse>
{
    protected override IStrategyMapState MapState => Account.CampaignInfo;

    /// <summary>
    /// StageInfo must be set before the call; a null throws here, and ProcessSession then calls
    /// Release and passes the exception on.
    /// </summary>
    protected override CampaignConfirmMainStageRequest BuildRequest() => new() { StageUniqueId = StageInfo!.UniqueId };

    protected override void Apply(CampaignConfirmMainStageResponse answer)
    {
        SyncMap(answer, answer.SaveDataDB);
        MapState.CacheScenarioIds(answer.ScenarioIds);
        SyncParcels(answer, answer.ParcelResultDB);
    }

    protected override BaseMessage Done(CampaignConfirmMainStageResponse answer) =>
        new CampaignConfirmMainStageResponseMessage(StageInfo, MissionStart);
}
