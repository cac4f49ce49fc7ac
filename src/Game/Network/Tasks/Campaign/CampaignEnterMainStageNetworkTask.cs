/*
 * Enters a campaign map stage: the request names the stage, and SyncMap stores the returned save
 * data in the campaign's map state. The message is built from the task's stage, history and
 * playing flag, not from the answer.
 */
namespace Zorv.Network;

public sealed class CampaignEnterMainStageResponseMessage(CampaignStageInfo? stageInfo, CampaignStageHistoryDB? stageHistory,
    bool isPlaying) : EnterMainStageMessage(stageInfo, stageHistory, isPlaying);

public sealed class CampaignEnterMainStageNetworkTask : EnterMainStageTask<CampaignEnterMainStageRequest, CampaignEnterMainStageResponse>
{
    protected override IStrategyMapState MapState => Account.CampaignInfo;

    /// <summary>
    /// StageInfo has to be set before this runs; a null one throws here.
    /// </summary>
    protected override CampaignEnterMainStageRequest BuildRequest() => new() { StageUniqueId = StageInfo!.UniqueId };

    protected override void Apply(CampaignEnterMainStageResponse answer) => SyncMap(answer, answer.SaveDataDB);

    protected override BaseMessage Done(CampaignEnterMainStageResponse answer) =>
        new CampaignEnterMainStageResponseMessage(StageInfo, StageHistory, IsPlaying);
}
