/*
 * Gives up a campaign map. The request needs just the stage id; SyncRetreat of the base task takes
 * the answer with its parcels, and an empty message tells listeners.
 */
namespace Zorv.Network;

public sealed class CampaignRetreatResponseMessage : NetworkResponseMessage;

public sealed class CampaignRetreatNetworkTask : StrategyMapTask<CampaignRetreatRequest, CampaignRetreatResponse>
{
    protected override IStrategyMapState MapState => Account.CampaignInfo;

    protected override CampaignRetreatRequest BuildRequest() => new() { StageUniqueId = StageUniqueId };

    protected override void Apply(CampaignRetreatResponse answer) => SyncRetreat(answer, answer.ParcelResultDB);

    protected override BaseMessage Done(CampaignRetreatResponse answer) => new CampaignRetreatResponseMessage();
}
