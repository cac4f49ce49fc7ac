namespace Zorv.Data;

public partial class CampaignData
{
    public override bool ValidateExcel()
    {
        foreach (var chapter in chapterDictionary.Values)
        {
            DataValidator.ValidateCheckRelation(chapterRewardDictionary, chapter.ChapterRewardId, "ChapterRewardUniqueId");
            DataValidator.ValidateCheckRelation(chapterRewardDictionary, chapter.ChapterHardRewardId, "ChapterHardRewardUniqueId");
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
            DataValidator.ValidateCheckRelation(stageRewardDictionary, stage.CampaignStageRewardId,
                $"not found CampaignStageRewardUniqueId:{stage.CampaignStageRewardId}, in stageRewardDictionary");
        }
        foreach (var reward in stageRewardDictionary.Values.SelectMany(group => group))
            DataValidator.ValidateParcel(reward.StageRewardParcelType, reward.StageRewardId,
                $"{reward.StageRewardParcelType}, {reward.StageRewardId}");
        return true;

        static void CheckScenarios(string when, long[] groups)
        {
            foreach (var group in groups.Where(group => !DataManager.Need<ScenarioData>().HasScenarios(group)))
                DataValidator.WriteErrorLog(
                    $"CampaignStageExcel.{when}ScenarioGroupUniqueId is not exists in ScenarioData. {when}ScenarioGroupUniqueId={group}");
        }
    }
}
