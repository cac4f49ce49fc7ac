/*
 * Turns the stage and reward tables of the school dungeons into dictionaries and answers all
 * queries about stages, rewards and costs from them. The base class first calls
 * LoadAllTablesFromAsset, then LoadDataFromTables, which replaces each lookup as a whole. Costs
 * are found by stage id, but rewards by group id, which a caller takes from StageRewardId of the
 * stage row. Whether a school is open is not stored here: IsOpen asks FarmingDungeonData on each
 * call.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Data;

/// <summary>The dungeons of the three schools, entered with one kind of ticket.</summary>
public class SchoolDungeonData : DataBase
{
    private Dictionary<long, SchoolDungeonStageExcel> schoolDungeonStage = [];
    /// <summary>
    /// Keyed by GroupId of the reward rows, not by stage, so stages with the same StageRewardId
    /// share one list.
    /// </summary>
    private Dictionary<long, List<(ParcelInfo Parcel, RewardTag Tag)>> schoolDungeonReward = [];
    private Dictionary<long, List<(ParcelInfo Parcel, RewardTag Tag)>> displayedSchoolDungeonReward = [];
    private Dictionary<long, List<ParcelInfo>> schoolDungeonCost = [];
    private Dictionary<long, List<ParcelInfo>> schoolDungeonMinimumCost = [];

    public SchoolDungeonStageExcel[] SchoolDungeonStageList { get; private set; } = [];

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<SchoolDungeonStageExcelTable>();
        LoadTableFromAsset<SchoolDungeonRewardExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        // A StageId that occurs twice makes ToDictionary throw, which ends the load; ids are thus
        // unique in everything built below.
        schoolDungeonStage = DataManager.GetTable<SchoolDungeonStageExcelTable>().Rows().ToDictionary(row => row.StageId);
        SchoolDungeonStageList = [.. schoolDungeonStage.Values];
        // Made a list because both reward lookups walk it; left lazy, the rows would be read and
        // their parcels built twice.
        var rewards = DataManager.GetTable<SchoolDungeonRewardExcelTable>().Rows().Select(row => (row.GroupId, row.IsDisplayed,
            Reward: (new ParcelInfo(row.RewardParcelType, row.RewardParcelId, row.RewardParcelAmount, row.RewardParcelProbability),
                row.RewardTag))).ToList();
        schoolDungeonReward = rewards.ListsBy(row => row.GroupId, row => row.Reward);
        // A group whose rows are all hidden has no entry here, so TryGetDisplayedRewardParcels
        // returns false for it although TryGetRewardParcels finds it.
        displayedSchoolDungeonReward = rewards.Where(row => row.IsDisplayed).ListsBy(row => row.GroupId, row => row.Reward);
        schoolDungeonCost = schoolDungeonStage.ToDictionary(pair => pair.Key,
            pair => RowValues.Parcels(pair.Value.StageEnterCostTypeLength, pair.Value.StageEnterCostType, pair.Value.StageEnterCostId,
                pair.Value.StageEnterCostAmount));
        // Same types and ids as the cost above, paired with the minimum amounts instead.
        schoolDungeonMinimumCost = schoolDungeonStage.ToDictionary(pair => pair.Key,
            pair => RowValues.Parcels(pair.Value.StageEnterCostTypeLength, pair.Value.StageEnterCostType, pair.Value.StageEnterCostId,
                pair.Value.StageEnterCostMinimumAmount));
        // A single stage without a cost fails the whole load, so after a successful one
        // TryGetEnterCost never hands out an empty list.
        foreach (var (id, cost) in schoolDungeonCost)
            if (cost.Count == 0)
                throw new DataException($"SchoolDungeonStageExcelTable : the cost of stage {id} is empty");
    }

    public bool TryGetDungeonExcel(long stageUniqueId, out SchoolDungeonStageExcel excel) =>
        schoolDungeonStage.TryGetValue(stageUniqueId, out excel);

    /// <summary>
    /// Hands out the stored list itself, not a copy: a caller that changes it changes the rewards
    /// for all later callers.
    /// </summary>
    public bool TryGetRewardParcels(long groupId, [NotNullWhen(true)] out List<(ParcelInfo Parcel, RewardTag Tag)>? rewardInfos) =>
        schoolDungeonReward.TryGetValue(groupId, out rewardInfos);

    public bool TryGetDisplayedRewardParcels(long groupId, [NotNullWhen(true)] out List<(ParcelInfo Parcel, RewardTag Tag)>? parcels) =>
        displayedSchoolDungeonReward.TryGetValue(groupId, out parcels);

    public bool TryGetEnterCost(long stageId, [NotNullWhen(true)] out List<ParcelInfo>? costs) =>
        schoolDungeonCost.TryGetValue(stageId, out costs);

    public bool TryGetEnterMinimumCosts(long stageId, [NotNullWhen(true)] out List<ParcelInfo>? costs) =>
        schoolDungeonMinimumCost.TryGetValue(stageId, out costs);

    public IEnumerable<SchoolDungeonStageExcel> FindDungeons(SchoolDungeonType type) =>
        SchoolDungeonStageList.Where(row => row.DungeonType == type);

    /// <summary>
    /// Throws for a type outside the three schools, whereas GetCurrencyType answers Invalid for it.
    /// A new school needs a case in both.
    /// </summary>
    public static EchelonType GetEchelonTypeForSchoolDungeonStage(SchoolDungeonStageExcel excel) => excel.DungeonType switch
    {
        SchoolDungeonType.SchoolA => EchelonType.SchoolDungeonA,
        SchoolDungeonType.SchoolB => EchelonType.SchoolDungeonB,
        SchoolDungeonType.SchoolC => EchelonType.SchoolDungeonC,
        var type => throw new NotSupportedException($"Unable to find proper EchelonType for {type}"),
    };

    public static CurrencyTypes GetCurrencyType(SchoolDungeonType dungeonType) =>
        dungeonType is SchoolDungeonType.SchoolA or SchoolDungeonType.SchoolB or SchoolDungeonType.SchoolC
        ? CurrencyTypes.SchoolDungeonTotalTicket : CurrencyTypes.Invalid;

    /// <summary>
    /// Answers false, without an exception, when FarmingDungeonData is not loaded or has no entry
    /// for the school.
    /// </summary>
    public bool IsOpen(DateTime serverTime, SchoolDungeonType dungeonType) =>
        DataManager.Get<FarmingDungeonData>() is FarmingDungeonData locations && locations.TryGetValue(dungeonType, out var location)
        && location!.IsOpen(serverTime);

    /// <summary>
    /// Findings go to DataValidator, and the walk continues after each, so one run reports them
    /// all; the result is true in either case.
    /// </summary>
    public override bool ValidateExcel()
    {
        foreach (var row in SchoolDungeonStageList)
        {
            foreach (var amount in row.GetStageEnterCostAmountArray())
                DataValidator.Validate_RangeValue(amount, 1, int.MaxValue,
                    $"SchoolDungeonStageExcel UniqueId={row.StageId} EnterCostAmount is out of range = {amount}");
            if (!schoolDungeonReward.ContainsKey(row.StageRewardId))
                DataValidator.WriteErrorLog($"순회 던전 보상 테이블에 보상이 등록되지 않았습니다. StageId: {row.StageId}, StageRewardId: {row.StageRewardId}");
        }
        foreach (var (group, rewards) in schoolDungeonReward)
            foreach (var (parcel, tag) in rewards)
            {
                DataValidator.ValidateParcel(parcel.Key.Type, parcel.Key.Id,
                    $"SchoolDungeonReward. Type: {parcel.Key.Type}, Id: {parcel.Key.Id}");
                // The pattern covers both tags before && applies, so a first-clear and a
                // three-star reward must each be certain; other tags may have any probability.
                if (tag is RewardTag.FirstClear or RewardTag.ThreeStar && parcel.Probability != BasisPoint.One)
                    DataValidator.WriteErrorLog($"첫 클리어 또는 3성 클리어 보상의 확률이 1이 아닙니다. StageRewardId: {group}");
            }
        return true;
    }
}
