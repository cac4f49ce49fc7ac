/*
 * Sends the echelons placed on an event's strategy map and takes over the map that the server
 * saved. The message repeats the echelons given to the task, not ones read from the answer.
 */
namespace Zorv.Network;

public sealed class EventContentDeployEchelonResponseMessage(List<HexaUnit>? deployedEchelons, bool positionChange)
    : DeployEchelonMessage(deployedEchelons, positionChange);

public sealed class EventContentDeployEchelonNetworkTask
    : DeployEchelonTask<EventContentDeployEchelonRequest, EventContentDeployEchelonResponse>
{
    public long EventContentId { get; set; }

    /// <summary>
    /// Points the shared map code at this event's state; it may be null.
    /// </summary>
    protected override IStrategyMapState? MapState => Account.EventContentInfo[EventContentId];

    protected override EventContentDeployEchelonRequest BuildRequest() =>
        new() { EventContentId = EventContentId, StageUniqueId = StageUniqueId, DeployedEchelons = DeployedEchelons };

    protected override void Apply(EventContentDeployEchelonResponse answer) => SyncMap(answer, answer.SaveDataDB);

    protected override BaseMessage Done(EventContentDeployEchelonResponse answer) =>
        new EventContentDeployEchelonResponseMessage(DeployedEchelons, PositionChange);
}
