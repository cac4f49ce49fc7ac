/*
 * Retreats from a story map. The answer's parcels go through SyncRetreat rather than SyncMap, as
 * no saved map is taken from it, and an empty message reports the end.
 */
namespace Zorv.Network;

public sealed class ScenarioRetreatResponseMessage : NetworkResponseMessage;

public sealed class ScenarioRetreatNetworkTask : StrategyMapTask<ScenarioRetreatRequest, ScenarioRetreatResponse>
{
    protected override IStrategyMapState MapState => Account.ScenarioHistory;

    protected override ScenarioRetreatRequest BuildRequest() => new() { StageUniqueId = StageUniqueId };

    protected override void Apply(ScenarioRetreatResponse answer) => SyncRetreat(answer, answer.ParcelResultDB);

    protected override BaseMessage Done(ScenarioRetreatResponse answer) => new ScenarioRetreatResponseMessage();
}
