/*
 * Uses a portal on the campaign map: sends the stage and the unit's entity id, then stores the
 * returned map save and caches the scenario ids.
 */
namespace Zorv.Network;

public sealed class CampaignPortalResponseMessage : NetworkResponseMessage;

public sealed class CampaignPortalNetworkTask : PortalTask<CampaignPortalRequest, CampaignPortalResponse>
{
    protected override IStrategyMapState MapState => Account.CampaignInfo;

    protected override CampaignPortalRequest BuildRequest() => new() { StageUniqueId = StageUniqueId, EchelonEntityId = EchelonEntityId };

    protected override void Apply(CampaignPortalResponse answer)
    {
        // This answer names its save CampaignMainStageSaveDB, unlike the SaveDataDB of the move.
        SyncMap(answer, answer.CampaignMainStageSaveDB);
        MapState.CacheScenarioIds(answer.ScenarioIds);
    }

    protected override BaseMessage Done(CampaignPortalResponse answer) => new CampaignPortalResponseMessage();
}
