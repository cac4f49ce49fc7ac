/*
 * Keeps the rules for when contents of the game open, and the conditions that world raid stages
 * and screens ask. Loading turns the two tables into lookups by content, by condition id and by
 * screen name. `SyncCondition` puts the server's word into a lookup of its own, and `Condition`
 * and `Conditions` take an entry from there before they turn to the table. World raid conditions
 * are only handed out here; the caller gives `IsMet` the player's state to judge them.
 */
namespace Zorv.Data;

/// <summary>What the world raid asks before it opens a stage or a screen.</summary>
public class WorldRaidConditionInfo(WorldRaidConditionExcel row)
{
    public long Id { get; } = row.Id;
    public bool HideWhenLocked { get; } = row.HideWhenLocked;

    /// <summary>0 or less asks for none.</summary>
    public long AccountLevel { get; } = row.AccountLevel;
    /// <summary>
    /// `DateTime.MinValue` stands for no date, and `IsMet` then leaves the date out of its demands.
    /// </summary>
    public DateTime AfterWhenDate { get; } = RowValues.Date(row.AfterWhenDate, DateTime.MinValue);
    public List<long> ScenarioModeIds { get; } = [.. row.GetScenarioModeIdArray()];
    public List<long> CampaignStageIds { get; } = [.. row.GetCampaignStageIDArray()];
    public List<long> RaidBossIds { get; } = [.. row.GetWorldRaidBossKillArray()];
    public MultipleConditionCheckType MultipleConditionCheckType { get; } = row.MultipleConditionCheckType;

    /// <summary>Of its demands, those that the row makes.</summary>
    public bool IsMet(IReadOnlyCollection<bool> demands) => demands.Count == 0
        || (MultipleConditionCheckType == MultipleConditionCheckType.Or ? demands.Contains(true) : !demands.Contains(false));

    /// <summary>
    /// Strict as well: at the very moment of the date the answer is still false.
    /// </summary>
    public bool IsDateReached(DateTime now) => AfterWhenDate < now;

    /// <summary>An account exactly at the level doesn't meet it.</summary>
    public bool IsLevelReached(long level) => AccountLevel < level;

    /// <summary>
    /// Gathers one verdict for each kind of demand and lets the other overload join them. Even
    /// under `Or`, a list of stages or stories counts as one demand that needs all its ids. With
    /// level 10 and two stages, a level 10 player who won both has the verdicts false and true: met
    /// under `Or`, otherwise not.
    /// </summary>
    public bool IsMet(DateTime now, long level, Func<IEnumerable<long>, bool> areBossesBeaten, Func<long, bool> isStageWon,
        Func<long, bool> isStoryRead)
    {
        var demands = new List<bool>();
        // A demand that the row doesn't make must stay out of the list. Its verdict would come out
        // true, and under `Or` that alone would meet the whole condition.
        if (AfterWhenDate != DateTime.MinValue)
            demands.Add(IsDateReached(now));
        if (AccountLevel > 0)
            demands.Add(IsLevelReached(level));
        // `TrueForAll` is true for an empty list, hence the count is asked first.
        if (CampaignStageIds.Count > 0)
            demands.Add(CampaignStageIds.TrueForAll(id => isStageWon(id)));
        if (RaidBossIds.Count > 0)
            demands.Add(areBossesBeaten(RaidBossIds));
        if (ScenarioModeIds.Count > 0)
            demands.Add(ScenarioModeIds.TrueForAll(id => isStoryRead(id)));
        return IsMet(demands);
    }
}

/// <summary>When each content of the game opens. What the server says about a content stands above the table.</summary>
public class OpenConditionData : DataBase
{
    private Dictionary<OpenConditionContent, OpenConditionExcel> excelDictionary = [];
    private Dictionary<OpenConditionContent, OpenConditionDB> fileDBDictionary = [];
    /// <summary>
    /// Empty until the first `SyncCondition`; loading the tables doesn't touch it.
    /// </summary>
    private Dictionary<OpenConditionContent, OpenConditionDB> syncedDBDictionary = [];
    private Dictionary<long, WorldRaidConditionInfo> conditionInfoDic = [];
    /// <summary>
    /// A condition that locks several screens stands under each of their names.
    /// </summary>
    private Dictionary<string, List<long>> LockUIConditionDic = [];

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<OpenConditionExcelTable>();
        LoadTableFromAsset<WorldRaidConditionExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        excelDictionary = DataManager.GetTable<OpenConditionExcelTable>().Rows().ToDictionary(row => row.OpenConditionContentType);
        fileDBDictionary = excelDictionary.ToDictionary(pair => pair.Key, pair => new OpenConditionDB(pair.Value));
        conditionInfoDic = [];
        var locks = new List<(string Screen, long Condition)>();
        foreach (var row in DataManager.GetTable<WorldRaidConditionExcelTable>().Rows())
        {
            // `TryAdd` lets a duplicate be reported with its id; the exception ends the load
            // before the lookup of screens is replaced.
            if (!conditionInfoDic.TryAdd(row.Id, new WorldRaidConditionInfo(row)))
                throw new DataException($"World Raid Condition Duplicate Id {row.Id}");
            locks.AddRange(row.GetLockUIArray().Select(screen => (screen, row.Id)));
        }
        LockUIConditionDic = locks.ListsBy(entry => entry.Screen, entry => entry.Condition);
    }

    /// <summary>
    /// Replaces the whole set, so a content missing from the new one falls back to its table row,
    /// and null clears it. Two entries for one content throw, and the old set then stays.
    /// </summary>
    public void SyncCondition(IEnumerable<OpenConditionDB>? source) =>
        syncedDBDictionary = (source ?? []).ToDictionary(condition => condition.ContentType);

    public OpenConditionDB? Condition(OpenConditionContent contentType) =>
        syncedDBDictionary.GetValueOrDefault(contentType) ?? fileDBDictionary.GetValueOrDefault(contentType);

    /// <summary>
    /// With A, B and C in the table and B and D synced, the result is the synced B and D and the
    /// table's A and C.
    /// </summary>
    public HashSet<OpenConditionDB> Conditions =>
        [.. syncedDBDictionary.Values, .. fileDBDictionary.Where(pair => !syncedDBDictionary.ContainsKey(pair.Key))
            .Select(pair => pair.Value)];

    public OpenConditionExcel? GetExcel(OpenConditionContent contentType) => excelDictionary.Optional(contentType);

    /// <summary>The contents that a campaign stage unlocks.</summary>
    public bool TryGetOpenConditionsFromCampaignStageId(long campaignStageId, bool dependsOnContentOpenShowColumn,
        out List<OpenConditionExcel>? excels)
    {
        // Stage 0 yields null, a stage that unlocks nothing an empty list. Both return false, so
        // go by the result and not by null.
        excels = campaignStageId == 0 ? null
            : [.. excelDictionary.Values.Where(row => row.CampaignStageId == campaignStageId
                && (!dependsOnContentOpenShowColumn || row.ContentsOpenShow))];
        return excels is { Count: > 0 };
    }

    public bool TryGetWorldRaidConditionInfo(long conditionId, out WorldRaidConditionInfo? info) =>
        conditionInfoDic.TryGetValue(conditionId, out info);

    /// <summary>
    /// Hands out the stored list itself, not a copy.
    /// </summary>
    public bool TryGetWorldRaidLockUIConditionList(string uiName, out List<long>? conditionIds) =>
        LockUIConditionDic.TryGetValue(uiName, out conditionIds);

    public override bool ValidateExcel()
    {
        foreach (var content in excelDictionary.Keys)
            DataValidator.Validate_AddUniqueId(this, (long)content);
        return true;
    }
}
