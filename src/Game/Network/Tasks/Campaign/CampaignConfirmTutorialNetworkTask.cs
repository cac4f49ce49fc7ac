/*
 * Confirms a tutorial stage by the same steps as a main stage, but without parcels to book. Its
 * message carries the whole answer along with the stage, so listeners can read both.
 */
namespace Zorv.Network;

public sealed class CampaignConfirmTutorialResponseMessage(CampaignConfirmTutorialStageResponse response, CampaignStageInfo? stageInfo)
    : AnswerMessage<CampaignConfirmTutorialStageResponse>(WebAPIErrorCode.None, response)
{
    public CampaignStageInfo? StageInfo { get; } = stageInfo;
}

/// <summary>Starts a tutorial that is played on a map.</summary>
public sealed class CampaignConfirmTutorialNetworkTask
    : ConfirmMainStageTask<CampaignConfirmTutorialStageRequest, CampaignConfirmTutorialStageResponse>
{
    protected override IStrategyMapState MapState => Account.CampaignInfo;

    /// <summary>
    /// Needs StageInfo to be set, or building the request throws before anything is sent.
    /// </summary>
    protected override CampaignConfirmTutorialStageRequest BuildRequest() => new() { StageUniqueId = StageInfo!.UniqueId };

    protected override void Apply(CampaignConfirmTutorialStageResponse answer)
    {
        SyncMap(answer, answer.SaveDataDB);
        MapState.CacheScenarioIds(answer.ScenarioIds);
    }

    protected override BaseMessage Done(CampaignConfirmTutorialStageResponse answer) =>
        new CampaignConfirmTutorialResponseMessage(answer, StageInfo);
}
