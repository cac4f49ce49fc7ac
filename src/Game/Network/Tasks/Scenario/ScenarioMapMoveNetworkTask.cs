/*
 * Moves an echelon on a story map and syncs both the saved map and the strategy object from the
 * answer. The message adds the unit and both positions from the task.
 */
namespace Zorv.Network;

public sealed class ScenarioMapMoveResponseMessage(ScenarioMapMoveResponse response, HexaUnit? unit, HexLocation destPosition,
    HexLocation inputPosition)
    : MapMoveMessage<ScenarioMapMoveResponse>(response, unit, destPosition, inputPosition);

public sealed class ScenarioMapMoveNetworkTask : MapMoveTask<ScenarioMapMoveRequest, ScenarioMapMoveResponse>
{
    protected override IStrategyMapState MapState => Account.ScenarioHistory;

    /// <summary>
    /// Unit must be set. Only DestPosition is sent; InputPosition just goes back in the message.
    /// </summary>
    protected override ScenarioMapMoveRequest BuildRequest() =>
        new() { StageUniqueId = StageUniqueId, EchelonEntityId = Unit!.EntityId, DestPosition = DestPosition };

    protected override void Apply(ScenarioMapMoveResponse answer) => SyncMap(answer, answer.SaveDataDB, answer.StrategyObject);

    protected override BaseMessage Done(ScenarioMapMoveResponse answer) =>
        new ScenarioMapMoveResponseMessage(answer, Unit, DestPosition, InputPosition);
}
