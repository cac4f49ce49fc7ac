/*
 * Checks the loaded world raid tables against the event, character, open condition and fixed
 * echelon data. A mismatch goes to DataValidator as a log line and the walk goes on, so one run
 * can report several of them. The seasons must already have their times from
 * SetTimeTableFromEvent, because boss times are compared with the close time of the season.
 */
namespace Zorv.Data;

public partial class WorldRaidData
{
    public override bool ValidateExcel()
    {
        var events = DataManager.Need<EventContentData>();
        foreach (var season in seasonInfoDic.Values)
        {
            if (!events.ContainType(season.EventContentId, EventContentType.WorldRaid))
                DataValidator.WriteErrorLog(
                    $"SeasonId: {season.SeasonId} 해당 월드레이드가 EventContentId: {season.EventContentId} 이벤트에 포함되어있지 않습니다.");
            foreach (var boss in season.RaidBossGroup)
            {
                if (!TryGetGroupInfo(boss.GroupId, out _))
                    DataValidator.WriteErrorLog($"RaidBoss GroupId {boss.GroupId} 해당 보스가 BossGroup 데이터에 존재하지 않습니다.");
                if (boss.EliminateTime > season.EventContentCloseTime)
                    DataValidator.WriteErrorLog($"RaidBoss GroupId {boss.GroupId} 해당 보스의 퇴장 시간이 이벤트 시즌 플레이 종료 시간보다 크게 설정 되어있습니다.");
            }
            // An id of 0 means that no open condition is set, so the season skips the checks
            // below. Other values are bound to id.
            if (season.WorldRaidSeasonOpenConditionId is not (not 0 and var id))
                continue;
            if (!DataManager.Need<OpenConditionData>().TryGetWorldRaidConditionInfo(id, out var condition))
                DataValidator.WriteErrorLog($"SeasonId: {season.SeasonId} 해당 월드레이드의 오픈 컨디션 데이터가 존재하지 않습니다. {id}");
            else if (condition!.RaidBossIds.Count > 0 && !season.RaidBossGroup.Exists(boss => condition.RaidBossIds.Contains(boss.GroupId)))
                DataValidator.WriteErrorLog($"SeasonId: {season.SeasonId} 보스 처치 컨디션에 설정된 값을 사용하고 있지 않습니다.");
        }
        foreach (var stage in stageInfoDic.Values)
        {
            // One known character among the boss ids is enough. An empty list is logged, since
            // Exists finds nothing in it.
            if (!stage.BossCharacterIds.Exists(DataManager.Need<CharacterData>().HasCharacterData))
                DataValidator.WriteErrorLog(
                    $"Stage: {stage.Id} 해당 스테이지의 로컬 보스가 캐릭터 데이터에 존재하지 않습니다. {string.Join('|', stage.BossCharacterIds)}");
            if (stage.UseFixedEchelon
                && !DataManager.Need<FixedEchelonSettingData>().GetFixedEchelonSettingTable().ContainsKey(stage.FixedEchelonId))
                DataValidator.WriteErrorLog($"Stage: {stage.Id} 해당 스테이지의 고정 부대 {stage.FixedEchelonId} 데이터가 설정되어있지 않습니다.");
        }
        foreach (var (group, rewards) in rewardInfoDic)
            foreach (var parcel in rewards.SelectMany(reward => reward.Rewards))
                DataValidator.ValidateParcel(parcel.Key.Type, parcel.Key.Id,
                    $"Id={group} validate parcel ParcelType={parcel.Key.Type} ParcelId={parcel.Key.Id}");
        DataValidator.ValidateUniqueIds(bossGroupExcel.Values.Select(row => row.Id), _ => "BossGroupUniqueIds");
        // Mismatches show only in the log, and the result is true either way.
        return true;
    }
}
