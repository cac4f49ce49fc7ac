namespace Zorv.Accounts;

/// <summary>Stages that are open for a time. They are stages of the campaign, and their histories lie there.</summary>
public sealed class LimitedStageObject
{
    public CampaignStageHistoryDB? GetHistory(long stageId) => ZorvAccount.Instance.CampaignInfo.GetHistory(stageId);
}
