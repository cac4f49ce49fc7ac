/*
 * Enters a campaign sub stage with a chosen echelon. The answer's parcels go into the account and
 * its save data into CampaignInfo. The message hands the task's own inputs back to its listeners
 * and takes nothing from the answer.
 */
namespace Zorv.Network;

public sealed class CampaignEnterSubStageResponseMessage(CampaignStageInfo? stageInfo, CampaignStageHistoryDB? stageHistory,
    long echelonNumber) : NetworkResponseMessage
{
    public CampaignStageInfo? StageInfo { get; } = stageInfo;

    public CampaignStageHistoryDB? StageHistory { get; } = stageHistory;

    public long EchelonNumber { get; } = echelonNumber;
}

/// <summary>Into a stage that is a single battle.</summary>
public sealed class CampaignEnterSubStageNetworkTask : SessionTask<CampaignEnterSubStageRequest, CampaignEnterSubStageResponse>
{
    /// <summary>
    /// Must be set before the request is built, since BuildRequest reads its UniqueId without a
    /// null check.
    /// </summary>
    public CampaignStageInfo? StageInfo { get; set; }

    /// <summary>For listeners of the message.</summary>
    public CampaignStageHistoryDB? StageHistory { get; set; }

    /// <summary>
    /// Sent as LastEnterStageEchelonNumber and repeated unchanged in the message.
    /// </summary>
    public long EchelonNumber { get; set; }

    protected override CampaignEnterSubStageRequest BuildRequest() =>
        new() { StageUniqueId = StageInfo!.UniqueId, LastEnterStageEchelonNumber = EchelonNumber };

    protected override void Apply(CampaignEnterSubStageResponse answer)
    {
        SyncParcels(answer, answer.ParcelResultDB);
        Account.CampaignInfo.SyncSubStageSaveData(answer.SaveDataDB);
    }

    protected override BaseMessage Done(CampaignEnterSubStageResponse answer) =>
        new CampaignEnterSubStageResponseMessage(StageInfo, StageHistory, EchelonNumber);
}
