/*
 * Sends the echelons placed on a story map and syncs the saved map from the answer into the
 * scenario history. The message returns the echelons that were sent, not a list from the answer,
 * with the position change flag the caller set.
 */
namespace Zorv.Network;

public sealed class ScenarioDeployEchelonResponseMessage(List<HexaUnit>? deployedEchelons, bool positionChange)
    : DeployEchelonMessage(deployedEchelons, positionChange);

public sealed class ScenarioDeployEchelonNetworkTask : DeployEchelonTask<ScenarioDeployEchelonRequest, ScenarioDeployEchelonResponse>
{
    protected override IStrategyMapState MapState => Account.ScenarioHistory;

    protected override ScenarioDeployEchelonRequest BuildRequest() =>
        new() { StageUniqueId = StageUniqueId, DeployedEchelons = DeployedEchelons };

    protected override void Apply(ScenarioDeployEchelonResponse answer) => SyncMap(answer, answer.SaveDataDB);

    protected override BaseMessage Done(ScenarioDeployEchelonResponse answer) =>
        new ScenarioDeployEchelonResponseMessage(DeployedEchelons, PositionChange);
}
