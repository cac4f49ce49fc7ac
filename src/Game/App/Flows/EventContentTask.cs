namespace Zorv.App;

/// <summary>The way through an event's stages: the campaign's, with calls and records of the event's own.</summary>
public sealed class EventContentTask : CampaignTask
{
    /// <summary>0 away from events.</summary>
    public long EventContentId => (StageInfo as EventContentStageInfo)?.EventContentId ?? 0;

    /// <summary>The campaign's flow is the one that screens ask until a stage of an event is entered.</summary>
    public override void Initialize()
    {
    }

    public override void RequestEnterSubStage(CampaignStageInfo stageInfo, long echelonNumber)
    {
        SetStageInfo(stageInfo);
        Enter(new EventContentEnterSubStageNetworkTask
        {
            EventContentId = EventContentId,
            StageInfo = stageInfo,
            EchelonNumber = echelonNumber,
        }, () => SetUpBattle(stageInfo, echelonNumber));
    }

    public void RequestEnterMainGroundStage(CampaignStageInfo stageInfo, long echelonNumber)
    {
        SetStageInfo(stageInfo);
        Enter(new EventContentEnterMainGroundStageNetworkTask
        {
            EventContentId = EventContentId,
            StageInfo = stageInfo,
            EchelonNumber = echelonNumber,
        }, () => SetUpBattle(stageInfo, echelonNumber));
    }

    public override void RequestEnterTutorialStage(CampaignStageInfo stageInfo) =>
        throw new NotSupportedException("Events have no tutorials.");
}
