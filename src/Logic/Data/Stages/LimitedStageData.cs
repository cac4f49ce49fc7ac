/*
 * Builds the limited stages and answers which of them are open at a given time. Loading fills
 * dictionaries of raw stage rows, reward groups and seasons; DataPreprocessing then joins the
 * three into LimitedStageInfo objects, so it has to run after the load. Queries read either the
 * raw rows or the joined stages, and these two sets can differ.
 */
namespace Zorv.Data;

/// <summary>A season of limited stages. Without readable dates it is never open.</summary>
public class LimitedStageSeasonInfo(LimitedStageSeasonExcel row)
{
    public long SeasonId { get; set; } = row.Id;
    /// <summary>
    /// One unreadable date is enough to keep a season shut: a missing start becomes the latest
    /// possible time, a missing end the earliest, and GetOpenStages tests both.
    /// </summary>
    public DateTime StartDate { get; set; } = RowValues.Date(row.StartDate, DateTime.MaxValue);
    /// <summary>
    /// The end is exclusive and the start inclusive: a season that ends at 04:00 is already closed
    /// at exactly 04:00.
    /// </summary>
    public DateTime EndDate { get; set; } = RowValues.Date(row.EndDate, DateTime.MinValue);
    public long TypeACount { get; set; } = row.TypeACount;
    public long TypeBCount { get; set; } = row.TypeBCount;
    public long TypeCCount { get; set; } = row.TypeCCount;
}

public class LimitedStageInfo : CampaignStageInfo
{
    public LimitedStageInfo(LimitedStageSeasonInfo season, LimitedStageExcel row, IEnumerable<LimitedStageRewardExcel>? rewards)
    {
        SeasonId = season.SeasonId;
        UniqueId = row.Id;
        DevName = row.Name;
        StageNumber = row.StageNumber;
        StageEnterCostAmount = row.StageEnterCostAmount;
        MaxTurn = row.MaxTurn;
        MaxEchelonCount = row.StageEnterEchelonCount;
        BackgroundBG = row.StrategyMapBG;
        RecommandLevel = row.RecommandLevel;
        StageTopography = row.StageTopography;
        ContentType = row.ContentType;
        GroundId = row.GroundID;
        // Must stand before SetCommonLimits, which derives EnterCost from it.
        EnterParcelInfo = new ParcelInfo(row.StageEnterCostType, row.StageEnterCostId, row.StageEnterCostAmount);
        SetCommonLimits();
        StarConditionTurnCount = row.StarConditionTurnCount;
        StarConditionSTacticRackCount = row.StarConditionTacticRankSCount;
        RewardUniqueId = row.StageRewardId;
        BattleDuration = row.BattleDuration;
        BGMId = row.BGMId;
        SetRewards((rewards ?? []).Select(reward =>
            (reward.RewardParcelType, reward.RewardId, (long)reward.RewardAmount, (long)reward.RewardProb, reward.RewardTag,
                reward.IsDisplayed)));
    }

    /// <summary>
    /// GetOpenStages uses it as a key into the seasons without checking, so it must stay the id of
    /// a loaded season.
    /// </summary>
    public long SeasonId { get; set; }
}

public class LimitedStageData : DataBase, IRawDataReader
{
    private Dictionary<long, LimitedStageExcel> stageDic = [];
    private Dictionary<long, List<LimitedStageRewardExcel>> rewardDic = [];
    private Dictionary<long, LimitedStageSeasonInfo> seasonInfoDic = [];
    private Dictionary<long, LimitedStageInfo> stageInfoDic = [];

    public string RawDataPath { get; set; } = "";

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<LimitedStageExcelTable>();
        LoadTableFromAsset<LimitedStageRewardExcelTable>();
        LoadTableFromAsset<LimitedStageSeasonExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        // A repeated stage id makes ToDictionary throw, and so does a repeated season id below;
        // rewards share a GroupId by design and are gathered in lists.
        stageDic = DataManager.GetTable<LimitedStageExcelTable>().Rows().ToDictionary(row => row.Id);
        rewardDic = DataManager.GetTable<LimitedStageRewardExcelTable>().Rows().ListsBy(row => row.GroupId);
        seasonInfoDic = DataManager.GetTable<LimitedStageSeasonExcelTable>().Rows()
            .ToDictionary(row => row.Id, row => new LimitedStageSeasonInfo(row));
    }

    /// <summary>
    /// A stage whose season is unknown is left out here, which lets GetOpenStages index the seasons
    /// directly. Its row stays in stageDic, so TryGetLimitedStageExcel still finds it.
    /// </summary>
    public override void DataPreprocessing() => stageInfoDic = stageDic.Where(pair => seasonInfoDic.ContainsKey(pair.Value.SeasonId))
        .ToDictionary(pair => pair.Key,
            pair => new LimitedStageInfo(seasonInfoDic[pair.Value.SeasonId], pair.Value, GetStageReward(pair.Value.StageRewardId)));

    /// <summary>
    /// Takes the StageRewardId of a stage, not the stage's own id. Null when the group has no rows,
    /// which the LimitedStageInfo constructor treats as no rewards.
    /// </summary>
    public List<LimitedStageRewardExcel>? GetStageReward(long uniqueId) => rewardDic.GetValueOrDefault(uniqueId);

    public bool TryGetSeasonInfo(long id, out LimitedStageSeasonInfo? seasonInfo) => seasonInfoDic.TryGetValue(id, out seasonInfo);

    /// <summary>Of the seasons that run now, in the order of their ids.</summary>
    public List<LimitedStageInfo> GetOpenStages(DateTime now) =>
        [.. stageInfoDic.Values.Where(stage => seasonInfoDic[stage.SeasonId] is var season && season.StartDate <= now
            && now < season.EndDate).OrderBy(static stage => stage.UniqueId)];

    public bool TryGetLimitedStageExcel(long id, out LimitedStageExcel excel) => stageDic.TryGetValue(id, out excel);

    /// <summary>
    /// Checks that each stage's reward group exists and that each reward names a valid parcel.
    /// Findings go to DataValidator; the result is true either way.
    /// </summary>
    public override bool ValidateExcel()
    {
        foreach (var row in stageDic.Values)
            DataValidator.ValidateCheckRelation(rewardDic, row.StageRewardId, $"not found StageRewardId:{row.StageRewardId}, in rewardDic");
        foreach (var row in rewardDic.Values.SelectMany(group => group))
            DataValidator.ValidateParcel(row.RewardParcelType, row.RewardId, $"{row.RewardParcelType}, {row.RewardId}");
        return true;
    }
}
