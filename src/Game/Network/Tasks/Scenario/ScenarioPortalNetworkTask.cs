/*
 * Takes an echelon through a portal on a story map. The answer's stage save is synced into the
 * scenario history, and the empty message only signals that this is done.
 */
namespace Zorv.Network;

public sealed class ScenarioPortalResponseMessage : NetworkResponseMessage;

public sealed class ScenarioPortalNetworkTask : PortalTask<ScenarioPortalRequest, ScenarioPortalResponse>
{
    protected override IStrategyMapState MapState => Account.ScenarioHistory;

    protected override ScenarioPortalRequest BuildRequest() => new() { StageUniqueId = StageUniqueId, EchelonEntityId = EchelonEntityId };

    protected override void Apply(ScenarioPortalResponse answer) => SyncMap(answer, answer.StoryStrategyStageSaveDB);

    protected override BaseMessage Done(ScenarioPortalResponse answer) => new ScenarioPortalResponseMessage();
}
