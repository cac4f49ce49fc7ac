/*
 * Loads the seasons, dungeons, difficulties and rewards of the time attack dungeon, finds the
 * season for a given time and works out the rewards for a sum of points. TimeAttackDungeonData
 * keeps everything in dictionaries that LoadDataFromTables fills once LoadAllTablesFromAsset has
 * run. A season points to its difficulties and its reward record by id; those links are not
 * resolved at load, but ValidateExcel checks them. For rewards, the path goes from the season to
 * its TimeAttackDungeonRewardInfo, and from there each entry computes its own parcel.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Data;

public class TimeAttackDungeonSeasonInfo(TimeAttackDungeonSeasonManageExcel row)
{
    public long Id { get; } = row.Id;
    /// <summary>
    /// Ids of TimeAttackDungeonGeasInfo records. ValidateExcel reports those that don't exist.
    /// </summary>
    public List<long> DifficultyGeasIds { get; } = [.. row.GetDifficultyGeasArray()];
    public long DungeonId { get; } = row.DungeonId;
    public DateTime StartDate { get; } = RowValues.Date(row.StartDate, DateTime.MinValue);
    public DateTime EndDate { get; } = RowValues.Date(row.EndDate, DateTime.MinValue);
    /// <summary>
    /// Key into the reward records, not the id of a single parcel; one record holds all rewards of
    /// the season.
    /// </summary>
    public long RewardId { get; } = row.TimeAttackDungeonRewardId;
    public long RoomLifeTimeInSeconds { get; } = row.RoomLifeTimeInSeconds;
}

/// <summary>
/// One passive skill with its level, joined from two parallel columns of the row.
/// </summary>
public class TimeAttackDungeonGeasSkillEffectInfo(string skillGroupId, int skillLevel)
{
    public string PassiveSkillGroupId { get; } = skillGroupId;
    public int PassiveSkillLevel { get; } = skillLevel;
}

/// <summary>
/// The index must lie within both the icon and the text column; the caller sees to that by taking
/// the shorter length.
/// </summary>
public class TimeAttackDungeonGeasUIInfo(TimeAttackDungeonGeasExcel row, int i)
{
    public string IconPath { get; } = row.GeasIconPath(i);
    public uint LocalizeEtcKey { get; } = row.GeasLocalizeEtcKey(i);
}

/// <summary>A difficulty: a ground with conditions for both sides.</summary>
public class TimeAttackDungeonGeasInfo(TimeAttackDungeonGeasExcel row)
{
    public long Id { get; } = row.Id;
    public TimeAttackDungeonType DungeonType { get; } = row.TimeAttackDungeonType;
    public int Difficulty { get; } = row.Difficulty;
    public uint LocalizeEtcKey { get; } = row.LocalizeEtcKey;
    public long BattleDuration { get; } = row.BattleDuration;
    public long ClearDefaultPoint { get; } = row.ClearDefaultPoint;
    public long ClearTimeWeightPoint { get; } = row.ClearTimeWeightPoint;
    public long TimeWeightConst { get; } = row.TimeWeightConst;
    public long GroundId { get; } = row.GroundId;
    public int RecommandLevel { get; } = row.RecommandLevel;

    /// <summary>
    /// Zip stops at the shorter list, so three skills with two levels give two entries and no
    /// error. ValidateExcel reports such rows.
    /// </summary>
    public List<TimeAttackDungeonGeasSkillEffectInfo> AllySkillEffectInfos { get; } =
        [.. row.GetAllyPassiveSkillIdArray()
            .Zip(row.GetAllyPassiveSkillLevelArray(), (skill, level) => new TimeAttackDungeonGeasSkillEffectInfo(skill, level))];

    public List<TimeAttackDungeonGeasSkillEffectInfo> EnemySkillEffectInfos { get; } =
        [.. row.GetEnemyPassiveSkillIdArray()
            .Zip(row.GetEnemyPassiveSkillLevelArray(), (skill, level) => new TimeAttackDungeonGeasSkillEffectInfo(skill, level))];

    /// <summary>
    /// The columns are read by index here, so the smaller length keeps the index in range: four
    /// icons and three texts give three entries.
    /// </summary>
    public List<TimeAttackDungeonGeasUIInfo> UIInfos { get; } =
        [.. Enumerable.Range(0, Math.Min(row.GeasIconPathLength, row.GeasLocalizeEtcKeyLength))
            .Select(i => new TimeAttackDungeonGeasUIInfo(row, i))];
}

/// <summary>One reward of a season, from a number of points on. Some grow with the points beyond it.</summary>
public class TimeAttackDungeonRewardParcelInfo
{
    public TimeAttackDungeonRewardType RewardType { get; set; }
    /// <summary>
    /// Below this sum the reward isn't given. The check is made by GetRewardsFromTotalPointSum, not
    /// by the calculation here.
    /// </summary>
    public long RewardMinPoint { get; set; }
    /// <summary>
    /// A template with the default amount, shared by all calculations.
    /// </summary>
    public ParcelInfo RewardParcel { get; set; } = new();

    /// <summary>What comes on top at the season's highest points. More points give still more.</summary>
    public long ParcelMaxAmount { get; set; }

    /// <summary>
    /// Fixed rewards come back unchanged, TimeWeight ones grow with the points, and other types
    /// give null. The caller must have checked RewardMinPoint already.
    /// </summary>
    public ParcelInfo? CalcRewardParcelFromTotalPointSum(long rewardMaxTotalPoint, long totalPointSum)
    {
        // Works on a clone, since adding to the stored parcel would raise the reward for every
        // later call.
        var parcel = RewardParcel.Clone();
        if (RewardType == TimeAttackDungeonRewardType.Fixed)
            return parcel;
        if (RewardType != TimeAttackDungeonRewardType.TimeWeight)
            return null;
        // The cast makes this a fractional division; with whole numbers, any sum below the maximum
        // would give 0. With a minimum of 1000 and a maximum of 5000, 3000 points give 0.5 and
        // 7000 give 1.5, as nothing caps the share. The maximum must lie above the minimum.
        var share = (float)(totalPointSum - RewardMinPoint) / (rewardMaxTotalPoint - RewardMinPoint);
        // At a share of 0.5 and a ParcelMaxAmount of 40, a default of 10 becomes 30. At least 1 is
        // added, so exactly the minimum points already give 11.
        parcel.Amount += Math.Max(1, Truncate.ToInt64(share * ParcelMaxAmount));
        // As 1 or more was added, null can only come from a negative default amount.
        return parcel.Amount >= 1 ? parcel : null;
    }
}

public class TimeAttackDungeonRewardInfo(TimeAttackDungeonRewardExcel row)
{
    public long Id { get; } = row.Id;
    /// <summary>
    /// The sum at which a TimeWeight reward has gained its full ParcelMaxAmount.
    /// </summary>
    public long RewardMaxPoint { get; } = row.RewardMaxPoint;

    /// <summary>
    /// The type column sets the number of rewards, and the other columns are read at the same
    /// index, so they must be at least as long.
    /// </summary>
    public List<TimeAttackDungeonRewardParcelInfo> Rewards { get; } = [.. row.GetRewardParcelTypeArray()
        .Select((type, i) => new TimeAttackDungeonRewardParcelInfo
    {
        RewardType = row.RewardType(i),
        RewardMinPoint = row.RewardMinPoint(i),
        RewardParcel = new ParcelInfo(type, row.RewardParcelId(i), row.RewardParcelDefaultAmount(i)),
        ParcelMaxAmount = row.RewardParcelMaxAmount(i),
    })];

    /// <summary>What the season may give at all, for display.</summary>
    public List<ParcelInfo> DistinctRewardParcels { get; } = [.. row.GetRewardParcelTypeArray()
        .Select((type, i) => new ParcelKeyPair(type, row.RewardParcelId(i))).Distinct()
        .Select(key => new ParcelInfo(key, 1) { Multiplier = new BasisPoint(0) })];
}

public class TimeAttackDungeonData : DataBase
{
    private Dictionary<long, TimeAttackDungeonExcel> dungeonExcels = [];
    /// <summary>
    /// The raw rows are kept beside the records built from them, for callers that want the row and
    /// for ValidateExcel, which compares column lengths that the records no longer show.
    /// </summary>
    private Dictionary<long, TimeAttackDungeonGeasExcel> geasExcels = [];
    private Dictionary<long, TimeAttackDungeonGeasInfo> geasInfos = [];
    private Dictionary<long, TimeAttackDungeonRewardInfo> rewardInfos = [];
    /// <summary>
    /// Sorted, because the season searches and the overlap check rely on walking the seasons by
    /// ascending id.
    /// </summary>
    private SortedDictionary<long, TimeAttackDungeonSeasonInfo> seasonInfos = [];

    /// <summary>What opening a room costs.</summary>
    public static ParcelInfo EnterParcelInfo
    {
        // Makes a new parcel at each call, so a caller may change what it gets.
        get
        {
            var common = ConstData.CommonData;
            return new ParcelInfo(common.TimeAttackDungeonEnterCostType, common.TimeAttackDungeonEnterCostId,
                common.TimeAttackDungeonEnterCost);
        }
    }

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<TimeAttackDungeonExcelTable>();
        LoadTableFromAsset<TimeAttackDungeonGeasExcelTable>();
        LoadTableFromAsset<TimeAttackDungeonRewardExcelTable>();
        LoadTableFromAsset<TimeAttackDungeonSeasonManageExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        // An id that occurs twice in a table makes ToDictionary throw and ends the load; this
        // holds for the tables below too.
        dungeonExcels = DataManager.GetTable<TimeAttackDungeonExcelTable>().Rows().ToDictionary(row => row.Id);
        geasExcels = DataManager.GetTable<TimeAttackDungeonGeasExcelTable>().Rows().ToDictionary(row => row.Id);
        // Built from geasExcels, so that one must be filled first.
        geasInfos = geasExcels.ToDictionary(pair => pair.Key, pair => new TimeAttackDungeonGeasInfo(pair.Value));
        rewardInfos = DataManager.GetTable<TimeAttackDungeonRewardExcelTable>().Rows()
            .ToDictionary(row => row.Id, row => new TimeAttackDungeonRewardInfo(row));
        seasonInfos = new(DataManager.GetTable<TimeAttackDungeonSeasonManageExcelTable>().Rows()
            .ToDictionary(row => row.Id, row => new TimeAttackDungeonSeasonInfo(row)));
    }

    /// <summary>
    /// An unknown id gives the type's default value without any warning. Where a missing row
    /// matters, use the Try method.
    /// </summary>
    public TimeAttackDungeonExcel GetTimeAttackDungeonExcel(long id) => dungeonExcels.GetValueOrDefault(id);

    public bool TryGetTimeAttackDungeonExcel(long id, out TimeAttackDungeonExcel excel) => dungeonExcels.TryGetValue(id, out excel);

    /// <summary>Where races of that kind are held; empty when there is no such place.</summary>
    public TimeAttackDungeonExcel FindDungeon(TimeAttackDungeonType type) =>
        dungeonExcels.Values.FirstOrDefault(row => row.TimeAttackDungeonType == type);

    public TimeAttackDungeonGeasExcel GetTimeAttackDungeonGeasExcel(long id) => geasExcels.GetValueOrDefault(id);

    public bool TryGetGeasExcel(long geasId, out TimeAttackDungeonGeasExcel excel) => geasExcels.TryGetValue(geasId, out excel);

    public TimeAttackDungeonGeasInfo? GetTimeAttackDungeonGeasInfo(long geasId) => geasInfos.GetValueOrDefault(geasId);

    public bool TryGetTimeAttackDungeonGeasInfo(long geasId, [NotNullWhen(true)] out TimeAttackDungeonGeasInfo? info) =>
        geasInfos.TryGetValue(geasId, out info);

    /// <summary>
    /// Evaluated lazily: the records are filtered again each time the result is enumerated.
    /// </summary>
    public IEnumerable<TimeAttackDungeonGeasInfo> GetTimeAttackDungeonGeasInfosByType(TimeAttackDungeonType dungeonType) =>
        geasInfos.Values.Where(geas => geas.DungeonType == dungeonType);

    // Seasons, always by ascending id.

    public TimeAttackDungeonSeasonInfo? GetTimeAttackDungeonSeasonInfo(long seasonId) => seasonInfos.GetValueOrDefault(seasonId);

    /// <summary>
    /// If two seasons cover the moment, the one with the lower id is taken. Null between seasons.
    /// </summary>
    public TimeAttackDungeonSeasonInfo? GetCurrentSeasonInfo(DateTime now) =>
        seasonInfos.Values.FirstOrDefault(season => TimeService.Between(now, season.StartDate, season.EndDate));

    /// <summary>
    /// Between seasons, it takes the highest id among those that have ended, which is the latest
    /// one as long as ids follow the dates. Null before the first season has ended, unless one is
    /// running.
    /// </summary>
    public TimeAttackDungeonSeasonInfo? GetCurrentOrLastSeasonInfo(DateTime now) =>
        GetCurrentSeasonInfo(now) ?? seasonInfos.Values.LastOrDefault(season => season.EndDate <= now);

    /// <summary>
    /// Counts from the end of the given season, or from now without one. A season that starts
    /// exactly when the current one ends qualifies: with an end on day 10, a start on day 10 is
    /// next.
    /// </summary>
    public TimeAttackDungeonSeasonInfo? GetNextSeasonInfo(TimeAttackDungeonSeasonInfo? current, DateTime now)
    {
        var from = current?.EndDate ?? now;
        return seasonInfos.Values.FirstOrDefault(season => season.StartDate >= from);
    }

    /// <summary>
    /// During a season this skips ahead to the one after it; between seasons it finds the next to
    /// start.
    /// </summary>
    public TimeAttackDungeonSeasonInfo? GetNextSeasonInfo(DateTime now) => GetNextSeasonInfo(GetCurrentSeasonInfo(now), now);

    // Rewards.

    public bool TryGetSeasonRewardInfo(long rewardId, [NotNullWhen(true)] out TimeAttackDungeonRewardInfo? info) =>
        rewardInfos.TryGetValue(rewardId, out info);

    /// <summary>
    /// Keeps the entries of one type whose minimum is reached, then drops those that calculate to
    /// null. An unknown season or reward record gives an empty sequence.
    /// </summary>
    public IEnumerable<ParcelInfo> GetRewardsFromTotalPointSum(long seasonId, long totalPointSum, TimeAttackDungeonRewardType rewardType) =>
        GetTimeAttackDungeonSeasonInfo(seasonId) is TimeAttackDungeonSeasonInfo season
        && TryGetSeasonRewardInfo(season.RewardId, out var rewards)
            ? rewards.Rewards.Where(reward => reward.RewardType == rewardType && totalPointSum >= reward.RewardMinPoint)
                .Select(reward => reward.CalcRewardParcelFromTotalPointSum(rewards.RewardMaxPoint, totalPointSum)).OfType<ParcelInfo>()
            : [];

    /// <summary>
    /// Fixed rewards come first, then the weighted ones. Parcels of the same kind are not merged,
    /// so one item may appear twice with separate amounts.
    /// </summary>
    public List<ParcelInfo> GetRewardsFromTotalPointSum(long seasonId, long totalPointSum) =>
    [
        .. GetRewardsFromTotalPointSum(seasonId, totalPointSum, TimeAttackDungeonRewardType.Fixed),
        .. GetRewardsFromTotalPointSum(seasonId, totalPointSum, TimeAttackDungeonRewardType.TimeWeight),
    ];

    /// <summary>
    /// Reports problems through DataValidator and goes on, so one run can show several. The result
    /// is true whatever was found.
    /// </summary>
    public override bool ValidateExcel()
    {
        foreach (var season in seasonInfos.Values)
        {
            foreach (var geas in season.DifficultyGeasIds)
                DataValidator.ValidateCheckRelation(geasExcels, geas,
                    $"TimeAttackDungeonSeasonManageExcel.DifficultyGeas = {geas} is not exist at TimeAttackDungeonGeasExcel");
            DataValidator.ValidateCheckRelation(rewardInfos, season.RewardId,
                $"TimeAttackDungeonSeasonManageExcel.TimeAttackDungeonRewardId = {season.RewardId} is not exist at TimeAttackDungeonRewardExcel");
            // A season that starts and ends at the same moment is reported as well.
            if (season.StartDate >= season.EndDate)
                DataValidator.WriteErrorLog($"TimeAttackDungeonSeasonManageExcel. The season {season.Id} ends before it starts.");
        }
        // Pairs each season with the next by id: 1, 2 and 3 give (1, 2) and (2, 3). A start equal
        // to the previous end is no overlap.
        foreach (var (one, next) in seasonInfos.Values.Zip(seasonInfos.Values.Skip(1))
            .Where(pair => pair.Second.StartDate < pair.First.EndDate))
            DataValidator.WriteErrorLog($"TimeAttackDungeonSeasonManageExcel. The seasons {one.Id} and {next.Id} overlap.");
        foreach (var row in geasExcels.Values)
        {
            // Needs GroundData to be loaded by the time the check runs.
            if (!DataManager.Need<GroundData>().TryGetValue(row.GroundId, out _))
                DataValidator.WriteErrorLog($"TimeAttackDungeonGeasExcel. There is no ground {row.GroundId} for {row.Id}.");
            // TimeAttackDungeonGeasInfo cuts unequal lists to the shorter one without a word, so
            // this is where lost skills or icons come to light.
            if (row.AllyPassiveSkillIdLength != row.AllyPassiveSkillLevelLength
                || row.EnemyPassiveSkillIdLength != row.EnemyPassiveSkillLevelLength
                || row.GeasIconPathLength != row.GeasLocalizeEtcKeyLength)
                DataValidator.WriteErrorLog($"TimeAttackDungeonGeasExcel. The lists of {row.Id} differ in length.");
        }
        return true;
    }
}
