/*
 * Moves a unit on the campaign map and stores the map that results, with any scenarios the move
 * brings up.
 */
namespace Zorv.Network;

public sealed class CampaignMapMoveResponseMessage(CampaignMapMoveResponse response, HexaUnit? unit, HexLocation destPosition,
    HexLocation inputPosition)
    : MapMoveMessage<CampaignMapMoveResponse>(response, unit, destPosition, inputPosition);

public sealed class CampaignMapMoveNetworkTask : MapMoveTask<CampaignMapMoveRequest, CampaignMapMoveResponse>
{
    protected override IStrategyMapState MapState => Account.CampaignInfo;

    /// <summary>
    /// Unit must be set, or reading its EntityId throws. Only DestPosition is sent; InputPosition
    /// stays on the client and reaches listeners through the message.
    /// </summary>
    protected override CampaignMapMoveRequest BuildRequest() =>
        new() { StageUniqueId = StageUniqueId, EchelonEntityId = Unit!.EntityId, DestPosition = DestPosition };

    protected override void Apply(CampaignMapMoveResponse answer)
    {
        // A move can touch an object on the map, so the object and its parcels are synced together
        // with the save.
        SyncMap(answer, answer.SaveDataDB, answer.StrategyObject, answer.StrategyObjectParcelInfos);
        MapState.CacheScenarioIds(answer.ScenarioIds);
    }

    protected override BaseMessage Done(CampaignMapMoveResponse answer) =>
        new CampaignMapMoveResponseMessage(answer, Unit, DestPosition, InputPosition);
}
