/*
 * Serves the section shooter's characters, geas, stages, rewards and animation sounds from its
 * tables. Load is the way in: it returns the instance that DataManager already holds, or has the
 * tables read and then runs DataPreprocessing itself. That step joins each stage row with its
 * reward group and with its price from ShopData, which therefore has to be loaded before. The bare
 * rows stay available beside the joined stages.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Data;

/// <summary>What a run gives that ends in a section. Section 0 stands for the whole stage.</summary>
public class MiniGameShootingStageRewardInfo(MiniGameShootingStageRewardExcel row)
{
    public long RewardId = row.RewardId;
    public long ClearSection = row.ClearSection;
    public List<ParcelInfo> Rewards = RowValues.Parcels(row.RewardParcelTypeLength, row.RewardParcelType, row.RewardParcelId,
        i => row.RewardParcelAmount(i));
}

/// <summary>
/// Joins a stage row with its single cost and the rewards of its group. A group may name a section
/// only once, as ToDictionary throws on a repeat.
/// </summary>
public class MiniGameShootingStageInfo(MiniGameShootingStageExcel row, ParcelInfo cost, List<MiniGameShootingStageRewardInfo> rewards)
{
    public long UniqueId { get; set; } = row.UniqueId;
    public Difficulty Difficulty { get; set; } = row.Difficulty;
    public long RewardId { get; set; } = row.EventContentStageRewardId;
    public ParcelCost Cost { get; set; } = new(cost);
    /// <summary>
    /// Null when the group has no entry for section 0; a win then yields null as well.
    /// </summary>
    public List<ParcelInfo>? StageClearRewards { get; set; } = rewards.Find(reward => reward.ClearSection == 0)?.Rewards;
    /// <summary>
    /// Section 0 is in here too, with the very list that StageClearRewards holds, so a change to
    /// one shows in the other.
    /// </summary>
    public Dictionary<long, List<ParcelInfo>> RewardsBySection { get; set; } = rewards.ToDictionary(reward => reward.ClearSection,
        reward => reward.Rewards);

    /// <summary>
    /// A win ignores the section. With rewards for sections 0, 1 and 2, a win in section 2 gives
    /// those of section 0, a loss there gives those of section 2, and a loss in section 5 gives
    /// null.
    /// </summary>
    public List<ParcelInfo>? GetRewards(long arriveSection, bool isWin) =>
        isWin ? StageClearRewards : RewardsBySection.GetValueOrDefault(arriveSection);
}

/// <summary>The section shooter. It is loaded by the screens that need it.</summary>
public class MiniGameShootingData : DataBase
{
    private Dictionary<long, MiniGameShootingCharacterExcel> characterDic = [];
    private Dictionary<long, MiniGameShootingGeasExcel> geasDic = [];
    private Dictionary<long, MiniGameShootingStageExcel> stageDic = [];
    /// <summary>
    /// Filled by DataPreprocessing, and holds only stages whose reward group exists.
    /// </summary>
    private Dictionary<long, MiniGameShootingStageInfo> shootingStageInfoDic = [];
    /// <summary>
    /// Keyed by the reward group, which a stage row names in EventContentStageRewardId.
    /// </summary>
    private Dictionary<long, List<MiniGameShootingStageRewardInfo>> rewardDic = [];
    /// <summary>
    /// The outer key is the hash of the controller's name, the inner one that of the state's name.
    /// </summary>
    private Dictionary<uint, Dictionary<uint, MiniGameAudioAnimatorExcel>> audioAnimatorTable = [];

    /// <summary>From the tables the first time.</summary>
    public static MiniGameShootingData Load()
    {
        // Later calls end here, so the tables are not read or joined again.
        if (DataManager.Get<MiniGameShootingData>() is MiniGameShootingData loaded)
            return loaded;
        DataManager.LoadDataFromAsset<MiniGameShootingData>();
        var made = DataManager.Need<MiniGameShootingData>();
        // Without this step the instance would have its rows but no joined stages, and
        // TryGetShootingStageInfo would find nothing.
        made.DataPreprocessing();
        return made;
    }

    public IEnumerable<MiniGameShootingStageExcel> StageExcels => stageDic.Values;

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<MiniGameShootingCharacterExcelTable>();
        LoadTableFromAsset<MiniGameShootingGeasExcelTable>();
        LoadTableFromAsset<MiniGameShootingStageExcelTable>();
        LoadTableFromAsset<MiniGameShootingStageRewardExcelTable>();
        LoadTableFromAsset<MiniGameAudioAnimatorExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        characterDic = DataManager.GetTable<MiniGameShootingCharacterExcelTable>().Rows().ToDictionary(row => row.UniqueId);
        geasDic = DataManager.GetTable<MiniGameShootingGeasExcelTable>().Rows().ToDictionary(row => row.UniqueId);
        stageDic = DataManager.GetTable<MiniGameShootingStageExcelTable>().Rows().ToDictionary(row => row.UniqueId);
        rewardDic = DataManager.GetTable<MiniGameShootingStageRewardExcelTable>().Rows()
            .ListsBy(row => row.GroupId, row => new MiniGameShootingStageRewardInfo(row));
        // Grouped by controller first and then by state within each group, so the same state name
        // can occur under several controllers.
        audioAnimatorTable = DataManager.GetTable<MiniGameAudioAnimatorExcelTable>().Rows().ListsBy(row => row.ControllerNameHash)
            .ToDictionary(group => group.Key, group => group.Value.LastBy(row => row.StateNameHash));
    }

    /// <summary>A stage costs exactly one parcel.</summary>
    public override void DataPreprocessing()
    {
        var shop = DataManager.Get<ShopData>() ?? throw new DataException("DataPreprocessing MiniGame Shooting, ShopData Data Empty.");
        // Begun anew, because Add would throw on the ids of an earlier run.
        shootingStageInfoDic = [];
        foreach (var (id, row) in stageDic)
        {
            // A stage without a reward group is passed over and not treated as an error:
            // GetStageExcel still returns its row, while TryGetShootingStageInfo answers false.
            if (!rewardDic.TryGetValue(row.EventContentStageRewardId, out var rewards))
                continue;
            if (!shop.TryGetValue(row.CostGoodsId, out GoodsExcel goods))
                throw new DataException($"DataPreprocessing EventContent, MiniGame Shooting Id : {row.CostGoodsId} Empty.");
            // The pattern matches a list of exactly one parcel; goods that cost nothing, or two
            // parcels, end in the exception.
            shootingStageInfoDic.Add(id,
                ShopData.GetGoodsConsumeParcelInfos(goods) is [var cost] ? new MiniGameShootingStageInfo(row, cost, rewards)
                : throw new DataException($"DataPreprocessing EventContent, MiniGame Shooting Id : {row.CostGoodsId} Valid."));
        }
    }

    /// <summary>
    /// Throws on an unknown id, as do the other getters that index directly; use the Try variant
    /// where an id may be missing.
    /// </summary>
    public MiniGameShootingCharacterExcel GetCharacterExcel(long id) => characterDic[id];

    public bool TryGetCharacterExcel(long uniqueId, out MiniGameShootingCharacterExcel excel) =>
        characterDic.TryGetValue(uniqueId, out excel);

    public MiniGameShootingGeasExcel GetGeasExcel(long id) => geasDic[id];

    public bool TryGetGeasExcel(long id, out MiniGameShootingGeasExcel excel) => geasDic.TryGetValue(id, out excel);

    public IEnumerable<MiniGameShootingGeasExcel> GetGeasExcelEnumerable() => geasDic.Values;

    public MiniGameShootingStageExcel GetStageExcel(long id) => stageDic[id];

    public List<MiniGameShootingStageRewardInfo> GetRewardInfos(long groupId) => rewardDic[groupId];

    /// <summary>
    /// False also for a stage that is in the table but has no reward group.
    /// </summary>
    public bool TryGetShootingStageInfo(long uniqueId, [NotNullWhen(true)] out MiniGameShootingStageInfo? stageInfo) =>
        shootingStageInfoDic.TryGetValue(uniqueId, out stageInfo);

    /// <summary>
    /// The table knows controllers only by hash, so the name is hashed first; this has to be the
    /// same hash that filled ControllerNameHash.
    /// </summary>
    public Dictionary<uint, MiniGameAudioAnimatorExcel>? GetAniStateAudioTable(string controllerName) =>
        GetAniStateAudioTable(XXHashService.CalculateHash(controllerName));

    public Dictionary<uint, MiniGameAudioAnimatorExcel>? GetAniStateAudioTable(uint controllerNameHash) =>
        audioAnimatorTable.GetValueOrDefault(controllerNameHash);

    public override bool ValidateData()
    {
        // Reports each group that lacks section 0, since winning a stage of that group would give
        // null for its rewards. The check goes on to the next group.
        foreach (var (group, rewards) in rewardDic)
            if (!rewards.Exists(reward => reward.ClearSection == 0))
                DataValidator.WriteErrorLog($"미니게임 슈팅 GroupId : {group}의 최종 구역 보상이 설정되어있지 않습니다. ");
        return false;
    }
}
