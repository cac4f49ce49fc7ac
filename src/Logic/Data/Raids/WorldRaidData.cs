/*
 * Keeps the world raid tables in memory and answers lookups on seasons, stages, costs, rewards and
 * bosses. LoadDataFromTables turns the rows into dictionaries, and DataPreprocessing then derives
 * the ticket costs and gives the seasons their times, so it has to run after loading. The lookups
 * read what these two steps left behind. Boss health is the exception: it is worked out at the
 * first request for a stage and kept until the next load.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Data;

/// <summary>The raid of all players together, as part of an event.</summary>
public partial class WorldRaidData : DataBase
{
    private Dictionary<long, WorldRaidSeasonInfo> seasonInfoDic = [];
    private Dictionary<long, WorldRaidStageExcel> stageExcel = [];
    private Dictionary<long, WorldRaidStageInfo> stageInfoDic = [];
    /// <summary>
    /// Holds the same stage objects as stageInfoDic, so a change to a stage shows through both.
    /// </summary>
    private Dictionary<long, List<WorldRaidStageInfo>> stagesByGroupId = [];
    private Dictionary<long, List<WorldRaidStageRewardInfo>> rewardInfoDic = [];
    /// <summary>
    /// Keyed by WorldRaidBossGroupId and not by the Id of the row, whose uniqueness ValidateExcel
    /// checks separately.
    /// </summary>
    private Dictionary<long, WorldRaidBossGroupExcel> bossGroupExcel = [];
    private Dictionary<long, WorldRaidBossGroupInfo> bossGroupInfoDic = [];
    private Dictionary<long, WorldRaidFavorBuffExcel> favorBuffExcel = [];
    /// <summary>
    /// The season is part of the key because it supplies the ticket while the stage supplies the
    /// amount. A boss group used in two seasons can thus cost a different ticket in each.
    /// </summary>
    private Dictionary<(long Season, long Stage), ParcelCost> stageEnterCostDic = [];
    private Dictionary<(long Season, long Stage), ParcelCost> stageContinueCostDic = [];
    /// <summary>
    /// Filled by GetAllBossIndexHPDic. A null result is stored too, so it is not worked out again
    /// for that stage.
    /// </summary>
    private readonly Dictionary<long, Dictionary<int, long>?> bossHealth = [];

    public IEnumerable<WorldRaidSeasonInfo> WorldRaidSeasonInfos => seasonInfoDic.Values;
    public IEnumerable<WorldRaidStageInfo> WorldRaidStageInfos => stageInfoDic.Values;

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<WorldRaidStageExcelTable>();
        LoadTableFromAsset<WorldRaidSeasonManageExcelTable>();
        LoadTableFromAsset<WorldRaidStageRewardExcelTable>();
        LoadTableFromAsset<WorldRaidBossGroupExcelTable>();
        LoadTableFromAsset<WorldRaidFavorBuffExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        // ToDictionary throws on a repeated key, so a duplicate SeasonId stops the load.
        seasonInfoDic = DataManager.GetTable<WorldRaidSeasonManageExcelTable>().Rows()
            .ToDictionary(row => row.SeasonId, row => new WorldRaidSeasonInfo(row));
        // Has to be filled before the stages and boss groups, which read it through Rewards while
        // they are built.
        rewardInfoDic = DataManager.GetTable<WorldRaidStageRewardExcelTable>().Rows()
            .ListsBy(row => row.GroupId, row => new WorldRaidStageRewardInfo(row));
        stageExcel = DataManager.GetTable<WorldRaidStageExcelTable>().Rows().ToDictionary(row => row.Id);
        // The four lists have the same type, so only their order tells them apart: battle end
        // shown, battle end hidden, clear shown, clear hidden.
        stageInfoDic = stageExcel.ToDictionary(pair => pair.Key,
            pair => new WorldRaidStageInfo(pair.Value, Rewards(pair.Value.RaidBattleEndRewardGroupId, false),
            Rewards(pair.Value.RaidBattleEndRewardGroupId, true), Rewards(pair.Value.RaidRewardGroupId, false),
            Rewards(pair.Value.RaidRewardGroupId, true)));
        stagesByGroupId = stageInfoDic.Values.ListsBy(stage => stage.GroupId);
        bossGroupExcel = DataManager.GetTable<WorldRaidBossGroupExcelTable>().Rows().ToDictionary(row => row.WorldRaidBossGroupId);
        bossGroupInfoDic = bossGroupExcel.ToDictionary(pair => pair.Key,
            pair => new WorldRaidBossGroupInfo(pair.Value, Rewards(pair.Value.WorldBossClearRewardGroupId, false),
                Rewards(pair.Value.WorldBossClearRewardGroupId, true)));
        favorBuffExcel = DataManager.GetTable<WorldRaidFavorBuffExcelTable>().Rows().ToDictionary(row => row.WorldRaidFavorRank);
        // Cached health comes from the former stage rows, so a reload must drop it.
        bossHealth.Clear();

        // Collects the shown or the hidden half of a reward group. A group without rows gives an
        // empty list, not an error.
        List<ParcelInfo> Rewards(long group, bool hidden) =>
            [.. (rewardInfoDic.GetValueOrDefault(group) ?? []).Where(reward => reward.HideInUI == hidden)
                .SelectMany(reward => reward.Rewards)];
    }

    public override void DataPreprocessing()
    {
        // The two steps do not depend on each other, but both need seasonInfoDic filled.
        ExtractDataFromRawExcels();
        SetTimeTableFromEvent();
    }

    /// <summary>A stage costs the season's own ticket.</summary>
    public void ExtractDataFromRawExcels()
    {
        // Starting from new dictionaries lets this run again without meeting its own keys as
        // duplicates.
        stageEnterCostDic = [];
        stageContinueCostDic = [];
        foreach (var season in seasonInfoDic.Values)
            foreach (var stage in season.RaidBossGroup.SelectMany(boss => stagesByGroupId.GetValueOrDefault(boss.GroupId) ?? []))
            {
                // A key repeats when a season lists the same boss group twice, and that throws.
                // The continue cost can use a plain Add, since both dictionaries receive the same
                // keys in step.
                var key = (season.SeasonId, stage.Id);
                if (!stageEnterCostDic.TryAdd(key, new ParcelCost(new ParcelInfo(season.EnterTicket, stage.EnterAmount))))
                    throw new DataException($"WorldRaid EnterCost : duplicated {key}");
                stageContinueCostDic.Add(key, new ParcelCost(new ParcelInfo(season.EnterTicket, stage.ContinueAmount)));
            }
    }

    public void SetTimeTableFromEvent()
    {
        // Rows of other content types are left out, so a season can only take its times from a
        // world raid row. Without such a row for its event it throws, rather than keep unset
        // times.
        var events = DataManager.Need<EventContentData>().SeasonExcels.Where(row => row.EventContentType == EventContentType.WorldRaid)
            .FirstBy(row => row.EventContentId);
        foreach (var season in seasonInfoDic.Values)
            season.SetTimeValue(events.Optional(season.EventContentId)
                ?? throw new DataException($"Worldraid event is not exist (EventContentId : {season.EventContentId})"));
    }

    // Seasons.

    public List<WorldRaidSeasonInfo> GetWorldRaidSeasonInfo() => [.. seasonInfoDic.Values];

    public bool TryGetSeasonInfo(long seasonId, [NotNullWhen(true)] out WorldRaidSeasonInfo? info) =>
        seasonInfoDic.TryGetValue(seasonId, out info);

    public bool TryGetSeasonInfoByEventContentId(long eventContentId, [NotNullWhen(true)] out WorldRaidSeasonInfo? info)
    {
        // If several seasons share an event, the first one in the dictionary is taken.
        info = seasonInfoDic.Values.FirstOrDefault(season => season.EventContentId == eventContentId);
        return info != null;
    }

    /// <summary>
    /// Seasons with an event id of 0 are passed over, even if their ticket matches.
    /// </summary>
    public bool AnySeasonOpen(CurrencyTypes ticketType, DateTime serverTime) =>
        seasonInfoDic.Values.Any(season => season.EventContentId != 0 && season.EnterTicket == ticketType
            && season.IsSeasonOpen(serverTime));

    // Stages.

    public bool TryGetStageInfo(long uniqueId, [NotNullWhen(true)] out WorldRaidStageInfo? info) =>
        stageInfoDic.TryGetValue(uniqueId, out info);

    public bool TryGetStage(long id, out WorldRaidStageExcel row) => stageExcel.TryGetValue(id, out row);

    /// <summary>
    /// For callers that cannot go on without the row: an unknown id throws, where TryGetStage
    /// returns false.
    /// </summary>
    public WorldRaidStageExcel GetStage(long id) =>
        stageExcel.TryGetValue(id, out var row) ? row : throw new DataException($"WorldRaidStageExcel is null!! index = {id}");

    public List<WorldRaidStageExcel> GetStageList() => [.. stageExcel.Values];

    /// <summary>
    /// FirstOrDefault may come back with an empty row when no ground matches. The IsEmpty test
    /// turns that into null.
    /// </summary>
    public WorldRaidStageExcel? GetStageByGroundId(long groundId) =>
        stageExcel.Values.FirstOrDefault(row => row.GroundId == groundId) is { IsEmpty: false } row ? row : null;

    public bool TryGetStageInfosByGroupId(long groupId, out List<WorldRaidStageInfo> infos)
    {
        // Copies the list, so a caller may sort or trim it without harming the index. The stages
        // inside are still shared. An unknown group gives an empty list and false.
        infos = [.. stagesByGroupId.GetValueOrDefault(groupId) ?? []];
        return infos.Count > 0;
    }

    /// <summary>The stage of the same boss that is one difficulty easier.</summary>
    public bool TryGetPreviousStageInfo(long currentStageId, [NotNullWhen(true)] out WorldRaidStageInfo? previousInfo)
    {
        // Difficulty A is the lowest and has no previous stage. Only the difficulty exactly one
        // below counts: a stage two above A looks for one above A, and fails if the group lacks it
        // even though A exists. The group lookup needs no check, because the current stage is
        // itself in that list.
        previousInfo = TryGetStageInfo(currentStageId, out var current) && current.Difficulty > WorldRaidDifficulty.A
            ? stagesByGroupId[current.GroupId].Find(stage => stage.Difficulty == current.Difficulty - 1) : null;
        return previousInfo != null;
    }

    public bool TryGetScenarioBossInfoByGroupId(long groupId, [NotNullWhen(true)] out WorldRaidStageInfo? info)
    {
        info = stagesByGroupId.GetValueOrDefault(groupId)?.Find(stage => stage.IsScenarioBoss);
        return info != null;
    }

    public List<long>? GetScenarioBossIds(IEnumerable<long>? bossGroupIds)
    {
        // Null or empty input gives null, while groups without a scenario boss give an empty list.
        // The set also keeps repeated group ids from mattering.
        var groups = bossGroupIds?.ToHashSet();
        return groups is { Count: > 0 }
            ? [.. stageInfoDic.Values.Where(stage => stage.IsScenarioBoss && groups.Contains(stage.GroupId)).Select(stage => stage.Id)]
            : null;
    }

    public List<long> GetScenarioBossIds(long bossGroupId) => GetScenarioBossIds([bossGroupId]) ?? [];

    public bool ContainScenarioBoss(long bossGroupId) => TryGetScenarioBossInfoByGroupId(bossGroupId, out _);

    public bool TryGetStageEnterCost(long seasonId, long uniqueId, [NotNullWhen(true)] out ParcelCost? cost) =>
        stageEnterCostDic.TryGetValue((seasonId, uniqueId), out cost);

    public bool TryGetStageContinueCost(long seasonId, long uniqueId, [NotNullWhen(true)] out ParcelCost? cost) =>
        stageContinueCostDic.TryGetValue((seasonId, uniqueId), out cost);

    public bool TryGetStageCost(long seasonId, long uniqueId, bool isContinue, [NotNullWhen(true)] out ParcelCost? cost) =>
        isContinue ? TryGetStageContinueCost(seasonId, uniqueId, out cost) : TryGetStageEnterCost(seasonId, uniqueId, out cost);

    public bool TryGetRewardInfos(long groupId, [NotNullWhen(true)] out List<WorldRaidStageRewardInfo>? infos) =>
        rewardInfoDic.TryGetValue(groupId, out infos);

    // Bosses.

    public bool TryGetLocalBossMaxHP(long uniqueId, int bossIndex, out long maxHP)
    {
        // Set beforehand because the lookup is skipped when there is no health table. The
        // comparison with true turns that case into false.
        maxHP = 0;
        return GetAllBossIndexHPDic(uniqueId)?.TryGetValue(bossIndex, out maxHP) == true;
    }

    public IReadOnlyDictionary<int, long>? GetAllBossIndexHPDic(long raidStageUniqueId)
    {
        if (!TryGetStageInfo(raidStageUniqueId, out var stage))
            return null;
        // Tests for the key and not for a value, so a stored null counts as an answer. Unknown
        // stages return earlier and leave no entry.
        if (!bossHealth.TryGetValue(raidStageUniqueId, out var health))
            bossHealth[raidStageUniqueId] = health = BossHealth.OfAll(stage.GroundId, stage.BossCharacterIds);
        return health;
    }

    /// <summary>
    /// Adds up the health of the bosses at all indexes. An unknown stage gives 0, so 0 does not
    /// prove that the stage exists.
    /// </summary>
    public long GetRaidStageMaxHitPoint(long raidStageUniqueId) => GetAllBossIndexHPDic(raidStageUniqueId)?.Values.Sum() ?? 0;

    public bool TryGetLastBossIndex(long uniqueId, out int index)
    {
        var found = TryGetStageInfo(uniqueId, out var stage);
        // With four boss characters the last index is 3. Max keeps an empty list at 0 instead of
        // -1, and a stage that does not use the index gives 0 as well.
        index = found && stage!.UseBossIndex ? Math.Max(0, stage.BossCharacterIds.Count - 1) : 0;
        return found;
    }

    public bool TryGetBossCharacterCount(long uniqueId, out int count)
    {
        var found = TryGetStageInfo(uniqueId, out var stage);
        count = found ? stage!.BossCharacterIds.Count : 0;
        return found;
    }

    public bool UseRaidBossAIPhaseSync(long uniqueId) => TryGetStageInfo(uniqueId, out var stage) && stage.UseBossAIPhaseSync;

    public bool TryGetGroupInfo(long groupId, [NotNullWhen(true)] out WorldRaidBossGroupInfo? info) =>
        bossGroupInfoDic.TryGetValue(groupId, out info);

    public bool TryGetGroupExcel(long groupId, out WorldRaidBossGroupExcel excel) => bossGroupExcel.TryGetValue(groupId, out excel);

    public List<WorldRaidBossGroupExcel> GetWorldRaidBossGroup() => [.. bossGroupExcel.Values.Where(row => row.Id > 0)];

    /// <summary>By how much more a victory takes from the shared boss, for the bonds of the team: hundredths of a percent.</summary>
    public long GetFavorBonus(IEnumerable<int> favorRanks) =>
        favorRanks.Sum(rank => TryGetFavorBuffExcelByRank(rank, out var row) ? row.WorldRaidFavorRankBonus : 0);

    /// <summary>
    /// GetFavorBonus calls this for each rank: a rank without a row adds 0, and a rank held by two
    /// characters counts twice.
    /// </summary>
    public bool TryGetFavorBuffExcelByRank(long rank, out WorldRaidFavorBuffExcel excel) => favorBuffExcel.TryGetValue(rank, out excel);
}
