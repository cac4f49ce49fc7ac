/*
 * Enters a battle from the campaign map. Only the request, the map state and the message are
 * chosen here; the stage, echelon and enemy values come from the base task.
 */
namespace Zorv.Network;

public sealed class CampaignEnterTacticResponseMessage : NetworkResponseMessage;

public sealed class CampaignEnterTacticNetworkTask : EnterTacticTask<CampaignEnterTacticRequest, CampaignEnterTacticResponse>
{
    protected override IStrategyMapState MapState => Account.CampaignInfo;

    protected override BaseMessage Entered => new CampaignEnterTacticResponseMessage();

    protected override CampaignEnterTacticRequest BuildRequest() =>
        new() { StageUniqueId = StageUniqueId, EchelonIndex = EchelonIndex, EnemyIndex = EnemyIndex };
}
