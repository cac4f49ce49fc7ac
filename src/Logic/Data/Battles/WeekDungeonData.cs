/*
 * Answers what a week dungeon stage costs, what it gives, which buffs it has and on which days it
 * opens. LoadAllTablesFromAsset has to run before LoadDataFromTables, which turns the table rows
 * into the dictionaries that the lookups read. A stage row is the hub: its StageRewardId leads to
 * the reward groups, its GroundId to the gifts placed on the ground, and its buff ids to
 * groupBuffTable. Gift stages take their rewards from ground modules through GroundData, and
 * ValidateExcel checks that the reward table respects this split.
 */
namespace Zorv.Data;

public class WeekDungeonData : DataBase
{
    private Dictionary<long, WeekDungeonExcel> dungeonTables = [];
    /// <summary>
    /// Keyed by reward group id, which a stage names in StageRewardId. Stored lists are not null;
    /// Rewards is nullable because a failed lookup returns the default tuple.
    /// </summary>
    private Dictionary<long, (WeekDungeonType Type, List<ParcelInfo>? Rewards)> rewardTables = [];
    /// <summary>
    /// Holds just the rows marked IsDisplayed, so a group with none of them has no entry here
    /// though it has one in rewardTables.
    /// </summary>
    private Dictionary<long, (WeekDungeonType Type, List<ParcelInfo>? Rewards)> displayedRewardTables = [];
    private Dictionary<WeekDay, WeekDungeonOpenScheduleExcel> openScheduleExcelTables = [];
    private Dictionary<long, WeekDungeonGroupBuffExcel> groupBuffTable = [];
    private Dictionary<long, List<ParcelInfo>> enterCostTables = [];

    public static int FindGiftRewardLimitCount => (int)ConstData.CommonData.WeekDungeonFindGiftRewardLimitCount;

    /// <summary>
    /// LoadDataFromTables fetches these same four tables, so a table it starts to use must be
    /// loaded here too.
    /// </summary>
    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<WeekDungeonExcelTable>();
        LoadTableFromAsset<WeekDungeonOpenScheduleExcelTable>();
        LoadTableFromAsset<WeekDungeonRewardExcelTable>();
        LoadTableFromAsset<WeekDungeonGroupBuffExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        var stages = DataManager.GetTable<WeekDungeonExcelTable>().Rows().ToList();
        dungeonTables = stages.LastBy(row => row.StageId);
        enterCostTables = [];
        for (var i = 0; i < stages.Count; i++)
        {
            var row = stages[i];
            // Type, id and amount are parallel arrays. The index is taken before the None slots
            // are dropped, so it still fits the other two: if slot 0 is None and slot 1 is not,
            // the parcel reads id 1 and amount 1.
            var cost = row.GetStageEnterCostTypeArray().Select((type, j) => (type, j)).Where(entry => entry.type != ParcelType.None)
                .Select(entry => new ParcelInfo(entry.type, row.StageEnterCostId(entry.j), row.StageEnterCostAmount(entry.j))).ToList();
            // A stage without any cost stops the load, so a cost list found later has at least one
            // parcel. The message gives the row's position, counted from 0.
            if (cost.Count == 0)
                throw new DataException($"WeekDungeonExcelTable : cost empty {i}");
            // Stage ids must be unique; this check also ensures that dungeonTables dropped no row
            // when the load completes.
            if (!enterCostTables.TryAdd(row.StageId, cost))
                throw new DataException($"WeekDungeonExcelTable : duplecated stage id {row.StageId}");
        }

        // Rows of type None go before the grouping, so a group made up of them alone does not
        // exist. The list is built once because it is read twice below.
        var rewards = DataManager.GetTable<WeekDungeonRewardExcelTable>().Rows().Where(row => row.RewardParcelType != ParcelType.None)
            .Select(row => (row.GroupId, row.DungeonType, row.IsDisplayed,
                Parcel: new ParcelInfo(row.RewardParcelType, row.RewardParcelId, row.RewardParcelAmount, row.RewardParcelProbability)))
                .ToList();
        rewardTables = Groups(rewards);
        displayedRewardTables = Groups(rewards.Where(row => row.IsDisplayed));
        openScheduleExcelTables = DataManager.GetTable<WeekDungeonOpenScheduleExcelTable>().Rows().LastBy(row => row.WeekDay);
        groupBuffTable = DataManager.GetTable<WeekDungeonGroupBuffExcelTable>().Rows().LastBy(row => row.WeekDungeonBuffId);

        // The first row's dungeon type stands for the whole group.
        static Dictionary<long, (WeekDungeonType, List<ParcelInfo>?)> Groups(IEnumerable<(long GroupId, WeekDungeonType DungeonType, bool IsDisplayed, ParcelInfo Parcel)> rows) =>
            rows.ListsBy(row => row.GroupId).ToDictionary(group => group.Key,
                group => (group.Value[0].DungeonType, (List<ParcelInfo>?)group.Value.ConvertAll(row => row.Parcel)));
    }

    /// <summary>
    /// The three Chaser dungeons share one ticket. A type without a ticket gives Invalid, while
    /// GetEchelonTypeForWeekDungeonType throws for a type it does not know.
    /// </summary>
    public static CurrencyTypes GetCurrencyTypeForWeekDungeonType(WeekDungeonType weekDungeonType) => weekDungeonType switch
    {
        WeekDungeonType.ChaserA or WeekDungeonType.ChaserB or WeekDungeonType.ChaserC => CurrencyTypes.ChaserTotalTicket,
        WeekDungeonType.FindGift => CurrencyTypes.WeekDungeonFindGiftTicket,
        WeekDungeonType.Blood => CurrencyTypes.WeekDungeonBloodTicket,
        _ => CurrencyTypes.Invalid,
    };

    public static EchelonType GetEchelonTypeForWeekDungeonType(WeekDungeonType weekDungeonType) => weekDungeonType switch
    {
        WeekDungeonType.ChaserA => EchelonType.WeekDungeonChaserA,
        WeekDungeonType.ChaserB => EchelonType.WeekDungeonChaserB,
        WeekDungeonType.ChaserC => EchelonType.WeekDungeonChaserC,
        WeekDungeonType.FindGift => EchelonType.WeekDungeonFindGift,
        WeekDungeonType.Blood => EchelonType.WeekDungeonBlood,
        _ => throw new ArgumentOutOfRangeException(nameof(weekDungeonType), $"No Echelon For {weekDungeonType}"),
    };

    public bool TryGetDungeonExcel(long stageId, out WeekDungeonExcel row) => dungeonTables.TryGetValue(stageId, out row);

    /// <summary>
    /// Scans all stages and takes the first with this ground. A miss leaves the default row, whose
    /// IsEmpty tells the two cases apart.
    /// </summary>
    public bool GetDungeonExcelByGroundId(long groundId, out WeekDungeonExcel row)
    {
        row = dungeonTables.Values.FirstOrDefault(stage => stage.GroundId == groundId);
        return !row.IsEmpty;
    }

    public IEnumerable<WeekDungeonExcel> FindDungeons(WeekDungeonType type) =>
        dungeonTables.Values.Where(row => row.WeekDungeonType == type);

    public bool TryGetEnterCost(long stageId, out List<ParcelInfo>? costs) => enterCostTables.TryGetValue(stageId, out costs);

    /// <summary>
    /// Rewards is null both for an unknown stage and for a stage whose group is not in the chosen
    /// table, as is expected of gift stages.
    /// </summary>
    public (WeekDungeonType Type, List<ParcelInfo>? Rewards) FindDungeonRewards(long stageId, bool displayedOnly) =>
        TryGetDungeonExcel(stageId, out var row)
        ? (displayedOnly ? displayedRewardTables : rewardTables).GetValueOrDefault(row.StageRewardId) : default;

    /// <summary>
    /// Goes from the stage to its ground, reads the modules of the ground's first stage file and
    /// keeps the gifts. Null means that the repository had no module data.
    /// </summary>
    private static IEnumerable<FindGiftModuleData>? FindGifts(WeekDungeonExcel row) =>
        GroundModuleRepository.Instance.GetModuleData(DataManager.Get<GroundData>()!.Get(row.GroundId)
            .StageFileName(0))?.OfType<FindGiftModuleData>();

    /// <summary>
    /// Null means an unknown stage or no module data; an empty dictionary means that the ground was
    /// read but no gift on it has a matching reward.
    /// </summary>
    public Dictionary<string, List<ParcelInfo>>? FindGroundModuleRewards(long stageId, bool displayedOnly)
    {
        if (!TryGetDungeonExcel(stageId, out var row) || FindGifts(row) is not IEnumerable<FindGiftModuleData> gifts)
            return null;
        var result = new Dictionary<string, List<ParcelInfo>>();
        foreach (var gift in gifts)
            if (DataManager.Get<GroundData>()!.TryGetModuleReward(gift.UniqueId, out var rewards, displayedOnly))
                result[gift.UniqueId] = rewards!.ConvertAll(reward => reward.Parcel);
        return result;
    }

    /// <summary>
    /// Returns the path of the first gift reward with the same parcel key and exactly the same
    /// amount. Any miss, or a stage of another type, gives an empty text.
    /// </summary>
    public string GetFindGiftEffectPath(long stageId, ParcelKeyPair pair, long amount)
    {
        if (TryGetDungeonExcel(stageId, out var row) && row.WeekDungeonType == WeekDungeonType.FindGift)
            foreach (var gift in FindGifts(row) ?? [])
                if (DataManager.Get<GroundData>()!.TryGetModuleReward(gift.UniqueId, out var rewards, false))
                    foreach (var (parcel, path) in rewards!)
                        if (parcel.Key == pair && parcel.Amount == amount)
                            return path;
        return "";
    }

    public IEnumerable<WeekDungeonType> GetOpenWeekDungeonTypes(WeekDay weekDay) =>
        openScheduleExcelTables.TryGetValue(weekDay, out var row) ? row.GetOpenArray() : [];

    public IEnumerable<WeekDungeonType> GetOpenWeekDungeonTypes(DateTime serverTime) =>
        GetOpenWeekDungeonTypes(TimeService.GetWeekDay(serverTime));

    public bool IsOpen(WeekDay weekDay, WeekDungeonType dungeonType) => GetOpenWeekDungeonTypes(weekDay).Contains(dungeonType);

    /// <summary>
    /// Both conditions must hold: the weekday schedule lists the type, and its farming location, if
    /// there is one, is open. A type without a location depends on the schedule alone, while a
    /// closed location shuts it even on a listed day.
    /// </summary>
    public bool IsOpen(DateTime serverTime, WeekDungeonType dungeonType) =>
        (DataManager.Get<FarmingDungeonData>() is not FarmingDungeonData locations || !locations.TryGetValue(dungeonType, out var location)
            || location!.IsOpen(serverTime))
        && IsOpen(TimeService.GetWeekDay(serverTime), dungeonType);

    public List<WeekDay> GetOpenWeekDays(WeekDungeonType type) =>
        [.. openScheduleExcelTables.Values.SelectMany(row => row.GetOpenArray().Where(open => open == type).Select(_ => row.WeekDay))];

    public bool TryGetGroupBuffExcel(long groupBuffId, out WeekDungeonGroupBuffExcel row) =>
        groupBuffTable.TryGetValue(groupBuffId, out row);

    public IEnumerable<WeekDungeonGroupBuffExcel>? FindGroupBuffs(long stageId) =>
        TryGetDungeonExcel(stageId, out var row) ? BuffsOf(row) : null;

    /// <summary>
    /// Takes the buffs of the first stage of the type as those of the type. There must be such a
    /// stage, since First throws on an empty sequence.
    /// </summary>
    public IEnumerable<WeekDungeonGroupBuffExcel> FindGroupBuffs(WeekDungeonType weekDungeonType) =>
        BuffsOf(FindDungeons(weekDungeonType).First());

    /// <summary>
    /// Filters the buff table by the stage's ids, so the result follows the table's order, and an
    /// id without a row is left out.
    /// </summary>
    private IEnumerable<WeekDungeonGroupBuffExcel> BuffsOf(WeekDungeonExcel stage)
    {
        var ids = stage.GetGroupBuffIDArray();
        return groupBuffTable.Where(entry => ids.Contains(entry.Key)).Select(entry => entry.Value);
    }

    /// <summary>By parcel, the stages that show it; the blood dungeons apart from the others.</summary>
    public Dictionary<(ParcelType, long), List<long>> GetParcelTooltipData(bool isBlood)
    {
        var result = new Dictionary<(ParcelType, long), List<long>>();
        foreach (var (group, (_, rewards)) in displayedRewardTables)
            foreach (var parcel in rewards!)
            {
                var key = (parcel.Key.Type, parcel.Key.Id);
                if (!result.TryGetValue(key, out var stages))
                    result[key] = stages = [];
                // The comparison reads as (type == Blood) == isBlood. With isBlood false, a
                // FindGift stage gives false == false and is kept, while a Blood stage gives true
                // == false and is not. The key already exists by now, so its list can stay empty.
                stages.AddRange(dungeonTables.Values.Where(row => row.StageRewardId == group
                    && row.WeekDungeonType == WeekDungeonType.Blood == isBlood).Select(row => row.StageId));
            }
        return result;
    }

    /// <summary>
    /// Findings go to DataValidator; the return value is true whatever is found.
    /// </summary>
    public override bool ValidateExcel()
    {
        foreach (var (_, rewards) in rewardTables.Values)
            foreach (var parcel in rewards!)
                DataValidator.ValidateParcel(parcel.Key.Type, parcel.Key.Id,
                    $"WeekDungeonReward. Type : {parcel.Key.Type}, Id : {parcel.Key.Id}");
        foreach (var row in dungeonTables.Values)
        {
            var hasRewards = rewardTables.TryGetValue(row.StageRewardId, out var group);
            // Gift stages must have no group in the reward table; every other stage must have one,
            // and of its own dungeon type.
            if (row.WeekDungeonType == WeekDungeonType.FindGift)
            {
                if (hasRewards)
                    DataValidator.WriteErrorLog($"요일던전 보상 테이블에 선물찾기 보상이 등록되어 있습니다 StageId {row.StageId}");
            }
            else if (!hasRewards)
            {
                DataValidator.WriteErrorLog($"요일던전 보상 테이블에 보상이 등록되지 않았습니다 StageId {row.StageId}");
            }
            else if (group.Type != row.WeekDungeonType)
            {
                DataValidator.WriteErrorLog(
                    $"요일던전 보상 테이블의 요일던전 타입이 다릅니다. StageId {row.StageId}, StageRewardId {row.StageRewardId}, DungoneType (보상엑셀) {group.Type}");
            }
        }
        // The skill group name has to contain the school's enum name, in the same letter case.
        foreach (var row in groupBuffTable.Values)
            if (!row.SkillGroupId.Contains(row.School.ToString(), StringComparison.Ordinal))
                DataValidator.WriteErrorLog(
                    $"요일던전 그룹 버프의 스킬 그룹 이름을 확인해주세요 버프 Id ({row.WeekDungeonBuffId}) 소속 학원({row.School}) 스킬 그룹 ({row.SkillGroupId})");
        return true;
    }
}
