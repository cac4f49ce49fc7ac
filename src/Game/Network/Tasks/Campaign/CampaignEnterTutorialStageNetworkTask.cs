/*
 * Enters a campaign tutorial stage. The request holds just the stage id; the answer brings parcels
 * and a tutorial save, which go into the account and CampaignInfo.
 */
namespace Zorv.Network;

public sealed class CampaignEnterTutorialStageResponseMessage(CampaignStageInfo? stageInfo) : NetworkResponseMessage
{
    public CampaignStageInfo? StageInfo { get; } = stageInfo;
}

public sealed class CampaignEnterTutorialStageNetworkTask
    : SessionTask<CampaignEnterTutorialStageRequest, CampaignEnterTutorialStageResponse>
{
    public CampaignStageInfo? StageInfo { get; set; }

    /// <summary>
    /// Throws when StageInfo is null, so the caller sets it first.
    /// </summary>
    protected override CampaignEnterTutorialStageRequest BuildRequest() => new() { StageUniqueId = StageInfo!.UniqueId };

    protected override void Apply(CampaignEnterTutorialStageResponse answer)
    {
        SyncParcels(answer, answer.ParcelResultDB);
        Account.CampaignInfo.SyncTutorialStageSaveData(answer.SaveDataDB);
    }

    /// <summary>
    /// Returns the StageInfo the caller set, not data from the answer.
    /// </summary>
    protected override BaseMessage Done(CampaignEnterTutorialStageResponse answer) =>
        new CampaignEnterTutorialStageResponseMessage(StageInfo);
}
