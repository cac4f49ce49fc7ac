/*
 * Shows the challenge missions of one stage in a fixed set of rows, each with its text and a mark
 * once it is complete. MissionsOf picks the event or the campaign table by the type of the stage,
 * then filters by category, stage and condition type. HasValidMission and Initialize both go
 * through it, so the test and the rows follow the same rules.
 */
namespace Zorv.Screens;

/// <summary>Lists what else a stage asks of its best players.</summary>
public sealed class UIPopup_ChallengeMission : UIBase
{
    /// <summary>
    /// Alpha of the text while a mission is not complete; a complete one gets 1.
    /// </summary>
    private const float Open = 0.78f;

    [Bind] public ZorvButton confirmButton = null!;
    [Bind] public ChallengeMissionItem[] challangeMissionItems = [];

    protected override void OnCreate()
    {
        base.OnCreate();
        confirmButton.onClick.Add(() => UIManager.Instance.Close(this));
    }

    public static bool IsValidMIssion(MissionCompleteConditionType type) => DescriptionKey(type) != "";

    public static bool HasValidMission(CampaignStageInfo stageInfo) => MissionsOf(stageInfo).Any();

    /// <summary>
    /// Doubles as the list of supported conditions: an empty key makes IsValidMIssion reject the
    /// type, so a mission of a new type stays hidden until it has a key here.
    /// </summary>
    private static string DescriptionKey(MissionCompleteConditionType type) => type switch
    {
        MissionCompleteConditionType.Reset_CompleteCampaignStageMinimumTurn
            or MissionCompleteConditionType.Reset_EventCompleteCampaignStageMinimumTurn => "Event_Mission_Challnge_Minimum_Turn",
        MissionCompleteConditionType.Reset_ClearCampaignStageTimeLimitFromSecond
            or MissionCompleteConditionType.Reset_ClearEventStageTimeLimitFromSecond => "Event_Mission_Challnge_Time_Limit",
        _ => "",
    };

    /// <summary>
    /// Evaluated lazily, so HasValidMission stops at the first match instead of reading the whole
    /// table.
    /// </summary>
    private static IEnumerable<MissionInfo> MissionsOf(CampaignStageInfo stage) => (stage is EventContentStageInfo
            ? DataManager.Need<EventContentData>().EventContentMission.Where(static mission =>
                mission.Category == MissionCategory.EventAchievement)
            : DataManager.Need<MissionData>().AllMissions.Where(static mission => mission.Category == MissionCategory.Challenge))
        .Where(mission => mission.ChallengeStageId == stage.UniqueId && IsValidMIssion(mission.CompleteConditionType));

    public void Initialize(CampaignStageInfo stageInfo)
    {
        // The rows set the limit: with 3 rows and 5 missions the last two are left out, with 1
        // mission the other two rows are hidden.
        var missions = MissionsOf(stageInfo).Take(challangeMissionItems.Length).ToArray();
        for (var i = 0; i < challangeMissionItems.Length; i++)
        {
            challangeMissionItems[i].SceneObject.SetActive(i < missions.Length);
            if (i < missions.Length)
                challangeMissionItems[i].Refresh(IsComplete(missions[i]), Describe(missions[i]), Open);
        }
    }

    private static string Describe(MissionInfo mission) =>
        ScreenLooks.Localize(DescriptionKey(mission.CompleteConditionType), mission.CompleteConditionCount);

    /// <summary>
    /// Progress of event missions is kept per event, so the lookup needs the event's id as well as
    /// the mission's.
    /// </summary>
    private static bool IsComplete(MissionInfo mission) => mission is EventContentMissionInfo own
        ? ZorvAccount.Instance.EventContentMission.IsComplete(own.EventContentId, own.Id)
        : ZorvAccount.Instance.Mission.IsComplete(mission.Id);

    public override void Sample()
    {
        SampleAccount.Fill();
        var campaign = DataManager.Need<CampaignData>();
        // OfType also drops stages whose info is null, so HasValidMission gets only real ones.
        if (campaign.GetAllStage().Select(stage => campaign.GetStageInfo(stage.Id)).OfType<CampaignStageInfo>()
            .FirstOrDefault(HasValidMission) is CampaignStageInfo stage)
            Initialize(stage);
    }
}

public sealed class ChallengeMissionItem : Behaviour
{
    [Bind] public ObjectActivator clearIcon = null!;
    [Bind] public Label descriptionLabel = null!;

    public void Refresh(bool isComplete, string description, float openAlpha)
    {
        clearIcon.IsActive = isComplete;
        descriptionLabel.Alpha = isComplete ? 1 : openAlpha;
        descriptionLabel.Text = description;
    }
}
