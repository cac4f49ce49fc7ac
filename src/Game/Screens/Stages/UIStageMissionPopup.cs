/*
 * Fills the mission displays with the star goals of one stage, whatever mode the stage belongs to.
 * SetStageStar uses the content type to choose where the history is kept and which UIService call
 * draws it. Campaign stages and event main stages share SetStars, which Sample also calls directly
 * with a made-up history.
 */
namespace Zorv.Screens;

/// <summary>The star goals of a stage, and which of them were ever met.</summary>
public sealed class UIStageMissionPopup : UIBase
{
    /// <summary>
    /// SetStars reads the first three entries by index, so the layout must bind at least three.
    /// </summary>
    [Bind] public List<CampaignMissionDisplay> missionDisplays = [];

    private static ZorvAccount Account => ZorvAccount.Instance;

    public void SetStageStar(ContentType contentType, long stageId)
    {
        // The lookups sit in the case guards. If one fails, no case applies and the displays keep
        // what they showed.
        switch (contentType)
        {
            // A campaign stage without a history is still drawn, with null passed on. The event
            // cases below need a history to match.
            case ContentType.CampaignMainStage or ContentType.CampaignSubStage or ContentType.CampaignExtraStage:
                SetStars(contentType, stageId, Account.CampaignInfo.GetHistory(stageId));
                break;
            case ContentType.WeekDungeon when DataManager.Need<WeekDungeonData>().TryGetDungeonExcel(stageId, out var daily):
                UIService.SetWeekDungeonMissions(missionDisplays, daily, TaskManager.Instance.GetOrAddTask<WeekDungeonTask>()
                    .FindHistory(stageId));
                break;
            case ContentType.SchoolDungeon when DataManager.Need<SchoolDungeonData>().TryGetDungeonExcel(stageId, out var school):
                UIService.SetSchoolDungeonMissions(missionDisplays, school, TaskManager.Instance.GetOrAddTask<SchoolDungeonTask>()
                    .FindHistory(stageId));
                break;
            case ContentType.EventContentMainStage when HistoryOfEvent(stageId) is CampaignStageHistoryDB map:
                SetStars(contentType, stageId, map);
                break;
            case ContentType.EventContentSubStage or ContentType.EventContentMainGroundStage
                when HistoryOfEvent(stageId) is CampaignStageHistoryDB ground
                    && DataManager.Need<EventContentData>().TryGetStageExcel(stageId, out var ofEvent):
                UIService.SetEventContentStageMissions(missionDisplays, ofEvent, ground);
                break;
            // Both the player's tile and the table row of the unit must be found, since the
            // drawing takes the two together.
            case ContentType.Conquest when Account.ConquestContentObject.TryGetTileDBByUnitId(stageId, out var tile)
                && DataManager.Need<ConquestData>().TryGetUnitExcel(stageId, out var unit):
                UIService.SetConquestUnitMissions(missionDisplays, unit, tile);
                break;
        }
    }

    /// <summary>
    /// Callers know only the stage id, so the stage table gives the event first, and the event then
    /// gives the history. An unknown stage gives null.
    /// </summary>
    private static CampaignStageHistoryDB? HistoryOfEvent(long stageId) =>
        DataManager.Need<EventContentData>().TryGetStageInfo(stageId, out var stage)
            ? Account.EventContentInfo[stage.EventContentId]?.GetHistory(stageId) : null;

    private void SetStars(ContentType contentType, long stageId, CampaignStageHistoryDB? history) =>
        UIService.SetStageStarAll(contentType, stageId, missionDisplays[0], missionDisplays[1], missionDisplays[2], history);

    public override void OnAndroidBackButton()
    {
        // The back key is ignored while the popup is still animating. After that a set
        // androidBackButtonAction takes the place of OnBack.
        if (IsAnimationEnd)
            (androidBackButtonAction ?? OnBack)();
    }

    public override void Sample()
    {
        // Two of the three stars are set, so the sample shows met and unmet goals side by side.
        SetStars(ContentType.CampaignExtraStage, 1011101,
            new CampaignStageHistoryDB { StageUniqueId = 1011101, Star1Flag = true, Star2Flag = true });
    }
}
