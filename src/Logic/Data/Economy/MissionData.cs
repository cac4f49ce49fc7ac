/*
 * Builds every mission from its table and keeps them in two dictionaries: one for general and
 * guide missions, and a wider one that adds event and minigame missions. LoadDataFromTables keeps
 * the raw rows and the enabled seasons, and DataPreprocessing then creates the mission objects,
 * links them to each other and fills the public arrays. Until that second step has run, the
 * mission lookups are empty. The later part decides whether a guide mission tab is open for a
 * player, using the season, login and history records passed in.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Data;

/// <summary>
/// All missions. General and guide missions have lists of their own; those of events and minigames are found by id alone.
/// </summary>
public class MissionData : DataBase
{
    /// <summary>
    /// General and guide missions only. Both dictionaries hold the same MissionInfo objects, so a
    /// change made through one shows in the other.
    /// </summary>
    private Dictionary<long, MissionInfo> missionInfoDictionary = [];
    private Dictionary<long, MissionInfo> allMissionInfoDictionary = [];
    private Dictionary<long, MissionExcel> missionExcelDictionary = [];
    private Dictionary<long, GuideMissionExcel> guideMissionExcelDictionary = [];
    private Dictionary<long, GuideMissionSeasonInfo> guideMissionSeasonInfoDictionary = [];
    private Dictionary<long, GuideMissionSeasonExcel> guideMissionSeasonExcelDictionary = [];
    /// <summary>
    /// The key's second part is the OrderNumber of the row, which is looked up with a tab number.
    /// </summary>
    private Dictionary<(long Season, long Tab), GuideMissionOpenStageConditionInfo> guideMissionOpenStageConditionInfoDictionary = [];

    public IEnumerable<MissionInfo> TotalMissionInfos => allMissionInfoDictionary.Values;
    public IEnumerable<MissionInfo> AllMissions => missionInfoDictionary.Values;
    public MissionInfo[] AllGeneralMission { get; private set; } = [];
    public MissionInfo[] AllDailySuddenMission { get; private set; } = [];
    public GuideMissionInfo[] AllGuideMission { get; private set; } = [];
    public IEnumerable<GuideMissionSeasonInfo> GuideMissionSeasonInfos => guideMissionSeasonInfoDictionary.Values;

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<MissionExcelTable>();
        LoadTableFromAsset<GuideMissionExcelTable>();
        LoadTableFromAsset<GuideMissionSeasonExcelTable>();
        LoadTableFromAsset<GuideMissionOpenStageConditionExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        missionExcelDictionary = DataManager.GetTable<MissionExcelTable>().Rows().ToDictionary(row => row.Id);
        guideMissionExcelDictionary = DataManager.GetTable<GuideMissionExcelTable>().Rows().ToDictionary(row => row.Id);
        guideMissionSeasonExcelDictionary = DataManager.GetTable<GuideMissionSeasonExcelTable>().Rows().ToDictionary(row => row.Id);
        // Disabled seasons get no info object, so their missions are never created and their tabs
        // never open. The raw rows keep them, and TryGetGuideSeasonExcel still finds them.
        guideMissionSeasonInfoDictionary = guideMissionSeasonExcelDictionary.Where(pair => pair.Value.Enabled)
            .ToDictionary(pair => pair.Key, pair => new GuideMissionSeasonInfo(pair.Value));
        guideMissionOpenStageConditionInfoDictionary = DataManager.GetTable<GuideMissionOpenStageConditionExcelTable>().Rows()
            .ToDictionary(row => (row.SeasonId, row.OrderNumber), row => new GuideMissionOpenStageConditionInfo(row));
    }

    /// <summary>
    /// The order of the steps matters: general missions, then guide missions, then the links
    /// between them, then the wider dictionary, and the arrays last. EventContentData and
    /// MiniGameData must be ready beforehand.
    /// </summary>
    public override void DataPreprocessing()
    {
        // Rows with ViewFlag off are left out altogether, so Get returns null for them.
        missionInfoDictionary = missionExcelDictionary.Values.Where(row => row.ViewFlag)
            .ToDictionary(row => row.Id, row => new MissionInfo(row));
        // Runs before the guide missions are added, so only general missions get this flag here.
        // Predecessors that were not built are skipped.
        foreach (var before in missionInfoDictionary.Values.SelectMany(mission => mission.PreMissionIds))
            if (missionInfoDictionary.TryGetValue(before, out var mission))
                mission.HasFollowingMission = true;
        // Legacy missions and those of a missing or disabled season are passed over. Add throws if
        // a guide mission shares its id with a general one.
        foreach (var row in guideMissionExcelDictionary.Values)
            if (!row.IsLegacy && guideMissionSeasonInfoDictionary.TryGetValue(row.SeasonId, out var season))
                missionInfoDictionary.Add(row.Id, new GuideMissionInfo(row, season));
        // Runs after the guide missions are in, so they are linked as well. There is room for one
        // successor only: if missions 11 and 12 both name 10 as predecessor, 10 ends up pointing
        // to whichever is visited last.
        foreach (var mission in missionInfoDictionary.Values)
            foreach (var before in mission.PreMissionIds)
                if (missionInfoDictionary.TryGetValue(before, out var previous))
                    previous.NextMissionId = mission.Id;

        var events = DataManager.Need<EventContentData>();
        // Copies the dictionary so that the additions below stay out of missionInfoDictionary and
        // AllMissions.
        allMissionInfoDictionary = new(missionInfoDictionary);
        foreach (var mission in events.EventContentMission)
            if (!allMissionInfoDictionary.TryAdd(mission.Id, mission))
                throw new DataException($"DataPreprocessing MissionData, [EventContentMissionId:{mission.Id}]의 Id가 이미 존재합니다.");
        // A minigame mission without a matching event season is skipped quietly, because the &&
        // stops before TryAdd. Only an id that is already taken throws.
        foreach (var row in DataManager.Need<MiniGameData>().MiniGameMissionExcels)
            if (events.TryGetSeasonInfo(row.EventContentId, EventContentType.Mission, out var season)
                && !allMissionInfoDictionary.TryAdd(row.Id, new MiniGameMissionInfo(row, season)))
                throw new DataException($"DataPreprocessing MissionData, [MiniGameMissionId:{row.Id}]의 Id가 이미 존재합니다.");

        AllGeneralMission = [.. AllMissions.Where(mission => mission is not GuideMissionInfo
            && mission.Category != MissionCategory.DailySudden)];
        // Chosen by category alone, without the type check used for general missions.
        AllDailySuddenMission = [.. AllMissions.Where(mission => mission.Category == MissionCategory.DailySudden)];
        AllGuideMission = [.. AllMissions.OfType<GuideMissionInfo>()];
    }

    /// <summary>
    /// Does not find event or minigame missions; TryGetMissionInfoFromEntireMission does.
    /// </summary>
    public MissionInfo? Get(long uniqueId) => missionInfoDictionary.GetValueOrDefault(uniqueId);

    public bool TryGetMissionInfoFromEntireMission(long missionUniqueId, [NotNullWhen(true)] out MissionInfo? missionInfo) =>
        allMissionInfoDictionary.TryGetValue(missionUniqueId, out missionInfo);

    public IEnumerable<MissionInfo> GetMissionInfosByConditionType(MissionCompleteConditionType type) =>
        AllMissions.Where(mission => mission.CompleteConditionType == type);

    // Guide missions.

    public bool TryGetGuideSeasonExcel(long seasonId, out GuideMissionSeasonExcel excel) =>
        guideMissionSeasonExcelDictionary.TryGetValue(seasonId, out excel);

    public bool TryGetGuideSeason(long seasonId, [NotNullWhen(true)] out GuideMissionSeasonInfo? seasonInfo) =>
        guideMissionSeasonInfoDictionary.TryGetValue(seasonId, out seasonInfo);

    public GuideMissionSeasonInfo? GetGuideSeason(long seasonId) => guideMissionSeasonInfoDictionary.GetValueOrDefault(seasonId);

    /// <summary>
    /// Lazy, and scans all guide missions each time it is enumerated.
    /// </summary>
    public IEnumerable<GuideMissionInfo> GetGuideMissionsBySeason(long seasonId) =>
        AllGuideMission.Where(mission => mission.SeasonId == seasonId);

    /// <summary>0 for a season without missions.</summary>
    public long GetGuideMissionDays(long seasonId) =>
        GetGuideMissionsBySeason(seasonId).Select(mission => mission.TabNumber).DefaultIfEmpty().Max();

    /// <summary>
    /// Takes the rewards of the first mission on tab 0, and null if the season has none there. The
    /// list belongs to the mission and is not a copy.
    /// </summary>
    public List<ParcelInfo>? GetGuideSeasonRewards(long seasonId) =>
        GetGuideMissionsBySeason(seasonId).FirstOrDefault(mission => mission.TabNumber == 0)?.Rewards;

    public bool TryGetGuideMissionOpenStageConditionInfo(long seasonId, int tabNumber,
        [NotNullWhen(true)] out GuideMissionOpenStageConditionInfo? info) =>
        guideMissionOpenStageConditionInfoDictionary.TryGetValue((seasonId, tabNumber), out info);

    public bool CheckGuideMissionTabAccessible(GuideMissionInfo mission, IEnumerable<GuideMissionSeasonDB>? seasons,
        IEnumerable<CampaignStageHistoryDB>? stageHistories, IEnumerable<ScenarioHistoryDB>? scenarioHistories) =>
        CheckGuideMissionTabAccessible(mission.SeasonId, (int)mission.TabNumber, seasons, stageHistories, scenarioHistories);

    /// <summary>
    /// Needs an enabled season and at least one season record, even for tabs that depend on stages.
    /// A list that lacks this season still goes on, with a null record.
    /// </summary>
    public bool CheckGuideMissionTabAccessible(long seasonId, int tabNumber, IEnumerable<GuideMissionSeasonDB>? seasons,
        IEnumerable<CampaignStageHistoryDB>? stageHistories, IEnumerable<ScenarioHistoryDB>? scenarioHistories) =>
        TryGetGuideSeason(seasonId, out var season) && seasons.IsNotNullAndNotEmpty()
        && CheckGuideMissionTabAccessible(tabNumber, season, seasons.FirstOrDefault(record => record.SeasonId == seasonId), stageHistories,
            scenarioHistories);

    public bool CheckGuideMissionTabAccessible(int tabNumber, GuideMissionSeasonInfo season, GuideMissionSeasonDB? seasonDB,
        IEnumerable<CampaignStageHistoryDB>? stageHistories, IEnumerable<ScenarioHistoryDB>? scenarioHistories)
    {
        // Daily tabs open by login count: a count of 3 opens tabs up to 3. Without a season record
        // the comparison with null is false, so the tab stays shut. Types other than Daily and
        // StageClear are never open.
        if (season.TabType != GuideMissionTabType.StageClear)
            return season.TabType == GuideMissionTabType.Daily && seasonDB?.LoginCount >= tabNumber;
        // A tab without a condition row has nothing to wait for.
        if (!TryGetGuideMissionOpenStageConditionInfo(season.Id, tabNumber, out var condition))
            return true;
        // Both requirements must hold, and an id of zero or less counts as met. A scenario needs
        // only a history entry, while a stage entry must also have IsClearedEver set. A missing
        // history list fails a requirement that is set.
        return (condition.ClearScenarioModeId <= 0
            || scenarioHistories?.Any(history => history.ScenarioUniqueId == condition.ClearScenarioModeId) == true)
            && (condition.ClearStageId <= 0
                || stageHistories?.Any(history => history.StageUniqueId == condition.ClearStageId && history.IsClearedEver) == true);
    }

    /// <summary>
    /// Findings are only reported; the method returns true either way.
    /// </summary>
    public override bool ValidateExcel()
    {
        foreach (var row in missionExcelDictionary.Values)
            Check(row.Id, row.GetMissionRewardParcelTypeArray(), row.GetMissionRewardParcelIdArray());
        foreach (var row in guideMissionExcelDictionary.Values)
            Check(row.Id, row.GetMissionRewardParcelTypeArray(), row.GetMissionRewardParcelIdArray());
        foreach (var row in guideMissionSeasonExcelDictionary.Values)
        {
            // A permanent season may show its banner at another time than its start, so only the
            // others are compared. The dates are compared as the table holds them, without
            // parsing.
            if (!row.IsPermanent && row.BannerOpenDate != row.StartDate)
                DataValidator.WriteErrorLog(
                    $"일반 가이드미션 {row.Id}의 배너 활성화 기간과 미션 시작 기간이 상이합니다. BannerOpenDate : {row.BannerOpenDate}, StartDate : {row.StartDate}");
            if (row is { IsPermanent: true, CloseBannerAfterCompletion: true })
                DataValidator.WriteErrorLog($"상설화 가이드미션 {row.Id}의 배너가 닫힙니다. CloseBannerAfterCompletion가 활성화 되어있습니다. ");
        }
        // Uses Get and an empty fallback, so validation still works when no minigame data is
        // loaded. These ids are registered with the same owner as the general and guide ids.
        foreach (var row in DataManager.Get<MiniGameData>()?.MiniGameMissionExcels ?? [])
            DataValidator.Validate_AddUniqueId(this, row.Id);
        return true;

        void Check(long id, ParcelType[] types, long[] ids)
        {
            DataValidator.Validate_AddUniqueId(this, id);
            // Zip stops at the shorter array, so a type without an id is not checked.
            foreach (var (type, parcel) in types.Zip(ids))
                DataValidator.ValidateParcel(type, parcel,
                    $"ParcelLocalizeExcel Id={id} validate parcel ParcelType={type} ParcelId={parcel}");
        }
    }
}
