/*
 * Checks the campaign tables against each other and against the map files on disk. ValidateExcel
 * walks the row dictionaries filled by LoadDataFromTables, so it needs that step but not
 * DataPreprocessing. References and parcels go to DataValidator, while the local functions check
 * maps and scenarios and write to the error log themselves. The result is true even when they log
 * something, so problems have to be read from the log.
 */
namespace Zorv.Data;

public partial class CampaignData
{
    public override bool ValidateExcel()
    {
        foreach (var chapter in chapterDictionary.Values)
        {
            DataValidator.ValidateCheckRelation(chapterRewardDictionary, chapter.ChapterRewardId, "ChapterRewardUniqueId");
            DataValidator.ValidateCheckRelation(chapterRewardDictionary, chapter.ChapterHardRewardId, "ChapterHardRewardUniqueId");
            // The index in the message counts from 0, as the column's entries do.
            for (var i = 0; i < chapter.NormalCampaignStageIdLength; i++)
                DataValidator.ValidateCheckRelation(stageDictionary, chapter.NormalCampaignStageId(i), $"NormalCampaignStageUniqueId{i}");
            for (var i = 0; i < chapter.HardCampaignStageIdLength; i++)
                DataValidator.ValidateCheckRelation(stageDictionary, chapter.HardCampaignStageId(i), $"HardCampaignStageUniqueId{i}");
        }
        foreach (var reward in chapterRewardDictionary.Values)
            for (var i = 0; i < reward.ChapterRewardParcelTypeLength; i++)
                DataValidator.ValidateParcel(reward.ChapterRewardParcelType(i), reward.ChapterRewardId(i),
                    $"CampaignChapterRewardExcel ChapterRewardParcelType{i}, ChapterRewardParcelUniqueId{i} data is invalid");
        foreach (var stage in stageDictionary.Values)
        {
            CheckScenarios("Clear", stage.GetClearScenarioGroupIdArray());
            CheckScenarios("Enter", stage.GetEnterScenarioGroupIdArray());
            // The stage's id names a group of reward rows, matching the GroupId by which the
            // dictionary is keyed.
            DataValidator.ValidateCheckRelation(stageRewardDictionary, stage.CampaignStageRewardId,
                $"not found CampaignStageRewardUniqueId:{stage.CampaignStageRewardId}, in stageRewardDictionary");
            // Stages of other content types pass without a look at their map.
            if (stage.ContentType == ContentType.CampaignMainStage)
                CheckMap("CampaignStageExcel", stage.Id, stage.StrategyMap);
        }
        foreach (var reward in stageRewardDictionary.Values.SelectMany(group => group))
            DataValidator.ValidateParcel(reward.StageRewardParcelType, reward.StageRewardId,
                $"{reward.StageRewardParcelType}, {reward.StageRewardId}");
        // CampaignData keeps no copy of this table, so its rows come straight from DataManager.
        foreach (var stage in DataManager.GetTable<StoryStrategyExcelTable>().Rows())
            CheckMap("StoryStrategyExcel", stage.Id, stage.StrategyMap);
        return true;

        // Without its map a stage could never be entered.
        static void CheckMap(string table, long stage, string? map)
        {
            // A null or empty name is reported without building a path. The folder comes from
            // DataValidator, not from this class's own RawDataPath.
            if (map is not { Length: > 0 } || !File.Exists(RawMaps.PlaceOf(DataValidator.RawDataPath, "HexaMap", map)))
                DataValidator.WriteErrorLog($"{table}.StrategyMap is not exists in HexaMap. Id={stage}, StrategyMap={map}");
        }

        static void CheckScenarios(string when, long[] groups)
        {
            // An empty list of groups logs nothing. ScenarioData is needed as soon as there is a
            // group to check.
            foreach (var group in groups.Where(group => !DataManager.Need<ScenarioData>().HasScenarios(group)))
                DataValidator.WriteErrorLog(
                    $"CampaignStageExcel.{when}ScenarioGroupUniqueId is not exists in ScenarioData. {when}ScenarioGroupUniqueId={group}");
        }
    }
}
