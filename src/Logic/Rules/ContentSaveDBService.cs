namespace Zorv.Rules;

/// <summary>The rules around the records of stages in progress.</summary>
public static partial class ContentSaveDBService
{
    /// <summary>The stage with its time limit and the fee for entering it; its id is -1 when no table has the stage.</summary>
    public static (long StageId, TimeSpan PlayTimeLimit, List<ParcelInfo>? EntranceFee) GetContentStageDataInfo(ContentType contentType,
        long stageUniqueId)
    {
        switch (contentType)
        {
            case ContentType.EventContentMainStage or ContentType.EventContentSubStage or ContentType.EventContentMainGroundStage
                or ContentType.EventContentStoryStage
                when DataManager.Need<EventContentData>().TryGetStageInfo(stageUniqueId, out var stage):
                return (stage.UniqueId, stage.PlayTimeLimit, Copy(stage.EnterCost?.ParcelInfos));
            case ContentType.CampaignMainStage or ContentType.CampaignSubStage or ContentType.CampaignTutorialStage
                or ContentType.CampaignExtraStage
                when DataManager.Need<CampaignData>().GetStageInfo(stageUniqueId) is CampaignStageInfo stage:
                return (stage.UniqueId, stage.PlayTimeLimit, Copy(stage.EnterCost?.ParcelInfos));
            case ContentType.WeekDungeon or ContentType.Chaser
                when DataManager.Need<WeekDungeonData>() is var dungeons && dungeons.TryGetDungeonExcel(stageUniqueId, out var row)
                && dungeons.TryGetEnterCost(stageUniqueId, out var cost):
                return (row.StageId, TimeSpan.FromSeconds(ConstData.CommonData.WeekDungoenTacticPlayTimeLimitInSeconds), Copy(cost));
            case ContentType.SchoolDungeon
                when DataManager.Need<SchoolDungeonData>() is var dungeons && dungeons.TryGetDungeonExcel(stageUniqueId, out var row)
                && dungeons.TryGetEnterCost(stageUniqueId, out var cost):
                return (stageUniqueId, TimeSpan.FromSeconds(row.PlayTimeLimitInSeconds), Copy(cost));
            case ContentType.Conquest when DataManager.Need<ConquestData>().TryGetUnitExcel(stageUniqueId, out var unit):
                return (stageUniqueId, TimeSpan.FromSeconds(ConstData.CommonData.AdventureStrategyPlayTimeLimitInSeconds),
                    [new ParcelInfo(unit.StageEnterCostType, unit.StageEnterCostId, unit.StageEnterCostAmount)]);
            case ContentType.StoryStrategyStage when DataManager.Need<ScenarioData>().TryGetStoryStrategyStageInfo(stageUniqueId, out _):
                return (stageUniqueId, TimeSpan.FromSeconds(ConstData.StrategyData.PlayTimeLimitInSeconds), []);
            default:
                return contentType == ContentType.Chaser || ContentSaveConverter.RecordOf(contentType) != null ? (-1, TimeSpan.Zero, null)
                    : throw new NotSupportedException($"Stages of {contentType} are not saved.");
        }

        static List<ParcelInfo> Copy(List<ParcelInfo>? cost) => [.. (cost ?? []).Select(parcel => parcel.Clone())];
    }
}
