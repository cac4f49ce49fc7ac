/*
 * Asks for the campaign state with an empty request and hands the whole answer to CampaignInfo.
 */
namespace Zorv.Network;

public sealed class CampaignListNetworkTask : SessionTask<CampaignListRequest, CampaignListResponse>
{
    protected override CampaignListRequest BuildRequest() => new();

    protected override void Apply(CampaignListResponse answer) => Account.CampaignInfo.Sync(answer);
}
