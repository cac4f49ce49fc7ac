/*
 * Sends the teams placed on the map and syncs the map from the answer's save data.
 */
namespace Zorv.Network;

public sealed class CampaignDeployEchelonResponseMessage(List<HexaUnit>? deployedEchelons, bool positionChange)
    : DeployEchelonMessage(deployedEchelons, positionChange);

public sealed class CampaignDeployEchelonNetworkTask : DeployEchelonTask<CampaignDeployEchelonRequest, CampaignDeployEchelonResponse>
{
    protected override IStrategyMapState MapState => Account.CampaignInfo;

    protected override CampaignDeployEchelonRequest BuildRequest() =>
        new() { StageUniqueId = StageUniqueId, DeployedEchelons = DeployedEchelons };

    protected override void Apply(CampaignDeployEchelonResponse answer) => SyncMap(answer, answer.SaveDataDB);

    /// <summary>
    /// The teams and the position flag come from the task as the caller set them, not from the
    /// answer; the synced map holds the server's state.
    /// </summary>
    protected override BaseMessage Done(CampaignDeployEchelonResponse answer) =>
        new CampaignDeployEchelonResponseMessage(DeployedEchelons, PositionChange);
}
