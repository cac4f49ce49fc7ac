/*
 * Enters a battle on a story map, naming the stage, the echelon and the enemy by index. The shared
 * task does the rest and takes its message from Entered.
 */
namespace Zorv.Network;

public sealed class ScenarioEnterTacticResponseMessage : NetworkResponseMessage;

public sealed class ScenarioEnterTacticNetworkTask : EnterTacticTask<ScenarioEnterTacticRequest, ScenarioEnterTacticResponse>
{
    protected override IStrategyMapState MapState => Account.ScenarioHistory;

    protected override BaseMessage Entered => new ScenarioEnterTacticResponseMessage();

    protected override ScenarioEnterTacticRequest BuildRequest() =>
        new() { StageUniqueId = StageUniqueId, EchelonIndex = EchelonIndex, EnemyIndex = EnemyIndex };
}
