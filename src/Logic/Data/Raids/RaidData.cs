/*
 * Serves the static records of the raid and the eliminate raid: seasons, stages, season rewards,
 * ranking rewards and boss health. LoadAllTablesFromAsset has to run before LoadDataFromTables,
 * which turns the rows of both modes into shared record types and fills the dictionaries that the
 * queries read. Stage lookups by id go through GetStage or TryGetStage, those by boss group
 * through StagesOf, and an unknown stage gives null, an empty collection or a default value, not
 * an exception. Boss health is not built at load: it is computed when a stage is first asked for
 * and kept until the next load.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Data;

/// <summary>The seasonal raid and the eliminate raid. They share their rules, so every record is known by its content and its id.</summary>
public partial class RaidData : DataBase
{
    /// <summary>
    /// Built anew by each load. Lookups hand out the stored record itself, so a change made to it
    /// is seen by every later reader.
    /// </summary>
    private Dictionary<(ContentType Content, long Id), RaidSeasonInfo> seasonInfoDic = [];
    private Dictionary<(ContentType Content, long Id), RaidStageInfo> raidStageInfoDic = [];
    private Dictionary<(ContentType Content, long Id), RaidSeasonRewardInfo> seasonRewardInfoDic = [];
    /// <summary>
    /// The order inside a list matters: GetRankingRewardInfo takes the first entry that fits, so
    /// the lists must keep the order of the table rows.
    /// </summary>
    private Dictionary<(ContentType Content, long Group), List<RaidRankingRewardInfo>> rankingRewardInfos = [];
    /// <summary>
    /// Holds the same stage objects as raidStageInfoDic, grouped so that searches by boss need not
    /// run through all stages.
    /// </summary>
    private Dictionary<(ContentType Content, string BossGroup), List<RaidStageInfo>> stagesByBossGroup = [];
    /// <summary>
    /// The key is the season object itself. RaidSeasonInfo defines no equality of its own, so an
    /// entry is found only with the very instance it was stored under.
    /// </summary>
    private Dictionary<RaidSeasonInfo, (DateTime Start, DateTime End, DateTime Settlement)> tableDates = [];
    /// <summary>
    /// Also keyed by instance. A null value is a stored result too, and means that the health was
    /// worked out and came to nothing.
    /// </summary>
    private readonly Dictionary<RaidStageInfo, Dictionary<int, long>?> bossHealth = [];

    public static long RankingListPageAmount => ConstData.CommonData.RaidOpponentListAmount;
    public static long MyRankingListAmount => ConstData.CommonData.ShowRaidMyListCount;

    /// <summary>
    /// LoadDataFromTables reads each of these tables, so a table added there has to be listed here
    /// as well.
    /// </summary>
    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<RaidStageExcelTable>();
        LoadTableFromAsset<RaidSeasonManageExcelTable>();
        LoadTableFromAsset<RaidStageRewardExcelTable>();
        LoadTableFromAsset<RaidStageSeasonRewardExcelTable>();
        LoadTableFromAsset<RaidRankingRewardExcelTable>();
        LoadTableFromAsset<EliminateRaidStageExcelTable>();
        LoadTableFromAsset<EliminateRaidSeasonManageExcelTable>();
        LoadTableFromAsset<EliminateRaidStageRewardExcelTable>();
        LoadTableFromAsset<EliminateRaidStageSeasonRewardExcelTable>();
        LoadTableFromAsset<EliminateRaidRankingRewardExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        // The key uses the virtual ContentType, which is how an eliminate season with the same id
        // as a raid season gets its own entry. Two seasons with the same id within one mode make
        // ToDictionary throw.
        seasonInfoDic = DataManager.GetTable<RaidSeasonManageExcelTable>().Rows().Select(row => new RaidSeasonInfo(row))
            .Concat(DataManager.GetTable<EliminateRaidSeasonManageExcelTable>().Rows().Select(row => new EliminateRaidSeasonInfo(row)))
            .ToDictionary(season => (season.ContentType, season.Id));
        // The reward rows are grouped once, so that each stage below finds its group by key and
        // need not search the whole table.
        var raidRewards = DataManager.GetTable<RaidStageRewardExcelTable>().Rows().ListsBy(row => row.GroupId);
        var eliminateRewards = DataManager.GetTable<EliminateRaidStageRewardExcelTable>().Rows().ListsBy(row => row.GroupId);
        // A stage whose reward group is missing stops the load with a DataException from
        // RewardsOf, while ToDictionary walks the rows.
        raidStageInfoDic = DataManager.GetTable<RaidStageExcelTable>().Rows()
            .Select(row => new RaidStageInfo(row, RewardsOf(raidRewards, row.Id, row.RaidRewardGroupId)))
            .Concat(DataManager.GetTable<EliminateRaidStageExcelTable>().Rows()
                .Select(row => new RaidStageInfo(row, RewardsOf(eliminateRewards, row.Id, row.RaidRewardGroupId))))
            .ToDictionary(stage => (stage.ContentType, stage.Id));
        // Has to follow the line that fills raidStageInfoDic, since it regroups those values.
        stagesByBossGroup = raidStageInfoDic.Values.ListsBy(stage => (stage.ContentType, stage.RaidBossGroup));
        seasonRewardInfoDic = DataManager.GetTable<RaidStageSeasonRewardExcelTable>().Rows()
            .Select(row => new RaidSeasonRewardInfo(ContentType.Raid, row))
            .Concat(DataManager.GetTable<EliminateRaidStageSeasonRewardExcelTable>().Rows()
                .Select(row => new RaidSeasonRewardInfo(ContentType.EliminateRaid, row)))
            .ToDictionary(reward => (reward.ContentType, reward.Id));
        // With ends at rank 100 and then 1000, rank 500 passes over the first and gets the second.
        // In the reverse order rank 50 would get the entry for 1000, so don't sort these lists.
        rankingRewardInfos = DataManager.GetTable<RaidRankingRewardExcelTable>().Rows()
            .Select(row => new RaidRankingRewardInfo(ContentType.Raid, row))
            .Concat(DataManager.GetTable<EliminateRaidRankingRewardExcelTable>().Rows()
                .Select(row => new RaidRankingRewardInfo(ContentType.EliminateRaid, row)))
            .ListsBy(reward => (reward.ContentType, reward.GroupId));
        // The seasons were just replaced by new objects, so entries under the old ones could never
        // be found again.
        tableDates = [];
        // Dropped for the same reason, and so that health is computed again from the newly loaded
        // stages.
        bossHealth.Clear();

        static List<T> RewardsOf<T>(Dictionary<long, List<T>> groups, long stage, long group) =>
            groups.GetValueOrDefault(group)
            ?? throw new DataException($"The raid stage {stage} gives the rewards {group}, which don't exist.");
    }

    // Stages.

    public RaidStageInfo? GetStage(ContentType contentType, long uniqueId) => raidStageInfoDic.GetValueOrDefault((contentType, uniqueId));

    /// <summary>The one that such a battle is fought for.</summary>
    public RaidStageInfo? GetStage(BattleTypes battleType, long uniqueId) =>
        GetStage(battleType == BattleTypes.EliminateRaid ? ContentType.EliminateRaid : ContentType.Raid, uniqueId);

    /// <summary>
    /// Unlike GetStage, it tells the compiler that the stage is not null when the result is true.
    /// </summary>
    public bool TryGetStage(ContentType contentType, long id, [NotNullWhen(true)] out RaidStageInfo? stageInfo) =>
        raidStageInfoDic.TryGetValue((contentType, id), out stageInfo);

    /// <summary>
    /// Takes the first match in the boss group, or null if the boss has no stage of that
    /// difficulty.
    /// </summary>
    public RaidStageInfo? GetStage(ContentType contentType, string bossGroup, Difficulty difficulty) =>
        StagesOf(contentType, bossGroup).Find(stage => stage.Difficulty == difficulty);

    /// <summary>
    /// Returns a copy, so a caller may sort or change the list without touching the index.
    /// </summary>
    public List<RaidStageInfo> GetStageList(ContentType contentType, string bossGroup) => [.. StagesOf(contentType, bossGroup)];

    /// <summary>
    /// Gives out the stored list itself, so callers in this class must only read it or copy it. An
    /// unknown group gives a new empty list.
    /// </summary>
    private List<RaidStageInfo> StagesOf(ContentType contentType, string bossGroup) =>
        stagesByBossGroup.GetValueOrDefault((contentType, bossGroup)) ?? [];

    /// <summary>
    /// Runs through the stages of both modes, as there is no index by ground. If several stages
    /// share the ground, the first one met is returned.
    /// </summary>
    public RaidStageInfo? GetRaidStageByGroundId(ContentType contentType, long groundId) =>
        raidStageInfoDic.Values.FirstOrDefault(stage => stage.ContentType == contentType && stage.GroundId == groundId);

    public RaidStageInfo[] GetAllStageInfos(ContentType contentType) =>
        [.. raidStageInfoDic.Values.Where(stage => stage.ContentType == contentType)];

    /// <summary>
    /// Eliminate raid stages are built with the flag set, so for that mode this is the whole boss
    /// group. For the raid, the table row decides.
    /// </summary>
    public RaidStageInfo[] GetDifficultyOpenConditions(ContentType contentType, string bossGroup) =>
        [.. StagesOf(contentType, bossGroup).Where(stage => stage.DifficultyOpenCondition)];

    /// <summary>
    /// Difficulties are compared by their enum values. With no stage the result is false and the
    /// difficulty Normal, because DefaultIfEmpty keeps Max from throwing on an empty sequence.
    /// </summary>
    public bool TryGetMaxDifficulty(ContentType contentType, string bossGroup, out Difficulty difficulty)
    {
        var stages = StagesOf(contentType, bossGroup);
        difficulty = stages.Select(stage => stage.Difficulty).DefaultIfEmpty(Difficulty.Normal).Max();
        return stages.Count > 0;
    }

    public string? GetRaidBossGroup(ContentType contentType, long uniqueId) => GetStage(contentType, uniqueId)?.RaidBossGroup;

    public bool UseRaidBossIndex(ContentType contentType, long uniqueId) => GetStage(contentType, uniqueId)?.UseBossIndex == true;

    public bool UseRaidBossAIPhaseSync(ContentType contentType, long uniqueId) =>
        GetStage(contentType, uniqueId)?.UseBossAIPhaseSync == true;

    /// <summary>
    /// An unknown stage also reads as Normal. Use TryGetDifficulty where the two must be told
    /// apart.
    /// </summary>
    public Difficulty GetDifficulty(ContentType contentType, long uniqueId) =>
        GetStage(contentType, uniqueId)?.Difficulty ?? Difficulty.Normal;

    /// <summary>
    /// The difficulty is set even when the result is false; it is then Normal.
    /// </summary>
    public bool TryGetDifficulty(ContentType contentType, long uniqueId, out Difficulty difficulty)
    {
        difficulty = GetDifficulty(contentType, uniqueId);
        return GetStage(contentType, uniqueId) != null;
    }

    /// <summary>
    /// Lists the ids of all stages with the same mode and boss group, whatever their difficulty. A
    /// null stage gives a null list, an unknown group an empty one, and both return false.
    /// </summary>
    public bool TryGetBossGroupIds(RaidStageInfo? info, out List<long>? uniqueIds)
    {
        uniqueIds = info == null ? null : [.. StagesOf(info.ContentType, info.RaidBossGroup).Select(stage => stage.Id)];
        return uniqueIds is { Count: > 0 };
    }

    /// <summary>
    /// Only the first parcel of the cost is given, and null for an unknown stage.
    /// </summary>
    public ParcelInfo? GetRaidEnterParcelInfo(ContentType contentType, long stageId) =>
        GetStage(contentType, stageId)?.GetEnterCost().ParcelInfos.FirstOrDefault();

    // Bosses.

    public int BossCharacterCount(ContentType contentType, long uniqueId) => GetStage(contentType, uniqueId)?.BossCharacterIds.Length ?? 0;

    /// <summary>
    /// Three bosses give 2. Without bosses, or for an unknown stage, the result is held at 0 and
    /// not -1, so it cannot prove that a boss exists.
    /// </summary>
    public int LastBossIndex(ContentType contentType, long uniqueId) => Math.Max(0, BossCharacterCount(contentType, uniqueId) - 1);

    /// <summary>-1 when the boss is unknown.</summary>
    public long GetRaidBossMaxHP(ContentType contentType, long raidStageUniqueId, int bossIndex) =>
        GetAllBossIndexHPDic(contentType, raidStageUniqueId) is IReadOnlyDictionary<int, long> health
        && health.TryGetValue(bossIndex, out var hp) ? hp : -1;

    /// <summary>
    /// The result is the cached dictionary, not a copy. It is null for an unknown stage or when
    /// BossHealth has none to give.
    /// </summary>
    public IReadOnlyDictionary<int, long>? GetAllBossIndexHPDic(ContentType contentType, long raidStageUniqueId)
    {
        if (!TryGetStage(contentType, raidStageUniqueId, out var stage))
            return null;
        // TryGetValue decides, not a null check, so a stage whose health came out as null isn't
        // computed again at each call.
        if (!bossHealth.TryGetValue(stage, out var health))
            bossHealth[stage] = health = BossHealth.OfAll(stage.GroundId, stage.BossCharacterIds);
        return health;
    }

    /// <summary>
    /// Adds up all bosses: 100 and 250 give 350. Missing health counts as 0, whereas
    /// GetRaidBossMaxHP answers -1.
    /// </summary>
    public long GetRaidStageMaxHitPoint(ContentType contentType, long raidStageUniqueId) =>
        GetAllBossIndexHPDic(contentType, raidStageUniqueId)?.Values.Sum() ?? 0;

    public static string GetBossName(string bossGroup) => DataManager.Need<LocalizeData>().GetText("RaidBossGroupName_" + bossGroup);

    public static string GetBossNickName(string bossGroup) =>
        DataManager.Need<LocalizeData>().GetText("RaidBossGroupNickName_" + bossGroup);

    /// <summary>The eliminate raid keeps an echelon for each of the season's three bosses.</summary>
    public EchelonType GetEchelonType(ContentType contentType, long seasonId, string bossGroup) =>
        contentType != ContentType.EliminateRaid ? EchelonType.Raid
        : Array.IndexOf(GetRaidSeasonInfo(contentType, seasonId)?.OpenRaidBossGroup ?? [], bossGroup) switch
        {
            0 => EchelonType.EliminateRaid01,
            1 => EchelonType.EliminateRaid02,
            _ => EchelonType.EliminateRaid03,
        };

    // Rewards.

    public RaidSeasonRewardInfo? GetSeasonRewardInfo(ContentType contentType, long uniqueId) =>
        seasonRewardInfoDic.GetValueOrDefault((contentType, uniqueId));

    public List<RaidRankingRewardInfo> GetRankingRewardInfoList(ContentType contentType, long rewardGroupId) =>
        [.. rankingRewardInfos.GetValueOrDefault((contentType, rewardGroupId)) ?? []];

    /// <summary>The first whose end the rank has reached: rewards stand in the table from the best rank down.</summary>
    public RaidRankingRewardInfo? GetRankingRewardInfo(ContentType contentType, long rank, long percentRank, long rewardGroupId) =>
        rankingRewardInfos.GetValueOrDefault((contentType, rewardGroupId))?
        .Find(reward => (reward.RankEnd != 0 && reward.RankEnd >= rank)
            || (reward.PercentRankEnd != 0 && reward.PercentRankEnd >= percentRank));

    /// <summary>
    /// Takes the entry with the largest percent end: of 10, 50 and 100 it picks 100. Null when the
    /// group is unknown.
    /// </summary>
    public RaidRankingRewardInfo? GetDefaultRankingRewardInfo(ContentType contentType, long rewardGroupId) =>
        rankingRewardInfos.GetValueOrDefault((contentType, rewardGroupId))?.MaxBy(reward => reward.PercentRankEnd);

    /// <summary>The past seasons in which the player's tier earned the trophy.</summary>
    public IEnumerable<RaidSeasonRankingHistoryDB> FilterSeasonRankingHistoryDBByTrophyFurnitureId(ContentType contentType,
        long furnitureId, IEnumerable<RaidSeasonRankingHistoryDB> raidSeasonRankingHistoryDBs) =>
        raidSeasonRankingHistoryDBs.Where(history =>
            GetRaidSeasonInfo(contentType, history.SeasonId) is RaidSeasonInfo season
            && rankingRewardInfos.GetValueOrDefault((contentType, season.RankingRewardGroupId))?.Find(reward =>
                reward.Tier == history.Tier) is RaidRankingRewardInfo earned
            && earned.Rewards.Exists(parcel => parcel.Key == new ParcelKeyPair(ParcelType.Furniture, furnitureId)));
}
