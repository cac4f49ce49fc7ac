/*
 * Checks the raid seasons and stages against each other and against the reward, character and
 * ground tables. Findings go to the log through DataValidator and the check carries on, so one run
 * can report several; the result is true whatever was found. The other tables must be loaded
 * before it runs.
 */
namespace Zorv.Data;

public partial class RaidData
{
    /// <summary>Only the seasonal raid's tables are checked.</summary>
    public override bool ValidateExcel()
    {
        // The dates tested are those the seasons hold now, which are the server's if
        // GetCurrentSeasonInfo has taken them over.
        var seasons = SeasonsOf(ContentType.Raid).ToList();
        foreach (var season in seasons)
        {
            foreach (var reward in season.SeasonRewardDamageTable.Keys.Where(reward =>
                GetSeasonRewardInfo(ContentType.Raid, reward) == null))
                DataValidator.WriteErrorLog($"RaidSeasonManageExcel. SeasonRewardId = {reward} is not exist at RaidStageSeasonRewardExcel");
            // Equal dates are reported too, since a season must last some time.
            if (season.SeasonStart >= season.SeasonEnd)
                DataValidator.WriteErrorLog($"RaidSeasonManageExcel. The season {season.Id} ends before it starts.");
            if (season.SeasonEnd >= season.SettlementEndDate)
                DataValidator.WriteErrorLog($"RaidSeasonManageExcel. The season {season.Id} is settled before it ends.");
            if (season.OpenRaidBossGroup.Contains(""))
                DataValidator.WriteErrorLog($"RaidSeasonManageExcel. The season {season.Id} has a boss group without a name.");
        }
        // Compares neighbours in table order only. A season may start at the very moment the one
        // before it ends.
        foreach (var (one, next) in seasons.Zip(seasons.Skip(1)).Where(pair => pair.Second.SeasonStart < pair.First.SeasonEnd))
            DataValidator.WriteErrorLog($"RaidSeasonManageExcel. The season {next.Id} starts before {one.Id} ends.");
        foreach (var stage in GetAllStageInfos(ContentType.Raid))
        {
            foreach (var boss in stage.BossCharacterIds.Where(boss => !DataManager.Need<CharacterData>().HasCharacterData(boss)))
                DataValidator.WriteErrorLog($"RaidStageExcel Id : {stage.Id}. There is no character {boss}.");
            if (!DataManager.Need<GroundData>().TryGetValue(stage.GroundId, out _))
                DataValidator.WriteErrorLog($"RaidStageExcel Id : {stage.Id}. There is no ground {stage.GroundId}.");
            // Only gacha groups and items are looked up; rewards of other types are passed over.
            foreach (var parcel in stage.ClearStageReward.Where(parcel => parcel.Key.Type is ParcelType.GachaGroup or ParcelType.Item))
                DataValidator.ValidateParcel(parcel.Key.Type, parcel.Key.Id, $"RaidStageRewardExcel GroupId : {stage.RaidRewardGroupId}");
        }
        return true;
    }
}
