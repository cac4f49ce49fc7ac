/*
 * Restarts a campaign map from the stage's unique id. Apply stores the fresh map save first and
 * then the parcels, and no message of its own is built here.
 */
namespace Zorv.Network;

/// <summary>The screen that restarts a map waits for the call itself.</summary>
public sealed class CampaignRestartMainStageNetworkTask
    : RestartMainStageTask<CampaignRestartMainStageRequest, CampaignRestartMainStageResponse>
{
    protected override IStrategyMapState MapState => Account.CampaignInfo;

    protected override CampaignRestartMainStageRequest BuildRequest() => new() { StageUniqueId = StageUniqueId };

    protected override void Apply(CampaignRestartMainStageResponse answer)
    {
        SyncMap(answer, answer.SaveDataDB);
        SyncParcels(answer, answer.ParcelResultDB);
    }
}
