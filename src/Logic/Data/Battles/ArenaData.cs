namespace Zorv.Data;

/// <summary>What a bracket of ranks earns.</summary>
public class ArenaRewardInfo
{
    public ArenaRewardInfo()
    {
    }

    public ArenaRewardInfo(ArenaRewardExcel row)
        : this(row.RankStart, row.RankEnd, row.GetRewardParcelTypeArray(), row.GetRewardParcelUniqueIdArray(),
            row.GetRewardParcelAmountArray())
    {
    }

    public ArenaRewardInfo(ArenaSeasonCloseRewardExcel row)
        : this(row.RankStart, row.RankEnd, row.GetRewardParcelTypeArray(), row.GetRewardParcelUniqueIdArray(),
            row.GetRewardParcelAmountArray())
    {
    }

    /// <summary>
    /// The three arrays run in parallel: entry i of each makes one parcel. The count follows types,
    /// so a shorter ids or amounts array throws, and surplus entries in them are ignored.
    /// </summary>
    private ArenaRewardInfo(long top, long bottom, ParcelType[] types, long[] ids, long[] amounts)
    {
        // A rank too large for an int throws OverflowException here instead of wrapping round into
        // a wrong bracket.
        TopRank = checked((int)top);
        BottomRank = checked((int)bottom);
        Rewards = [.. types.Select((type, i) => new ParcelInfo(type, ids[i], amounts[i]))];
    }

    public int TopRank { get; set; }
    public int BottomRank { get; set; }
    public List<ParcelInfo> Rewards { get; set; } = [];

    /// <summary>
    /// Both ends belong to the bracket: 11 to 20 holds 11 and 20, but not 21.
    /// </summary>
    public bool Contains(long rank) => TopRank <= rank && rank <= BottomRank;
}

/// <summary>From which characters opponents without a player are made.</summary>
public class ArenaNPCInfo(ArenaNPCExcel row)
{
    public long UniqueId { get; set; } = row.UniqueId;
    public long Rank { get; set; } = row.Rank;
    public long AccountLevel { get; set; } = row.NPCAccountLevel;
    public long NPCLevel { get; set; } = row.NPCLevel;
    public long NPCLevelDeviation { get; set; } = row.NPCLevelDeviation;
    public long NPCStarGrade { get; set; } = row.NPCStarGrade;
    public bool UseTSS { get; set; } = row.UseTSS;
    public List<Rarity>? ExceptionRarities { get; set; } = [.. row.GetExceptionCharacterRaritiesArray()];
    public List<long>? ExceptionMainCharacterIds { get; set; } = [.. row.GetExceptionMainCharacterIdsArray()];
    public List<long>? ExceptionSupportCharacterIds { get; set; } = [.. row.GetExceptionSupportCharacterIdsArray()];
    public List<long>? ExceptionTSSIds { get; set; } = [.. row.GetExceptionTSSIdsArray()];
}

public class ArenaData : DataBase
{
    private Dictionary<long, ArenaMapExcel> arenaMapDic = [];
    private Dictionary<long, ArenaRewardExcel> arenaRewardDic = [];
    private Dictionary<long, ArenaSeasonExcel> arenaSeasonDic = [];
    private List<ArenaLevelSectionExcel> arenaLevelSections = [];
    /// <summary>
    /// Has a list for each defined type except None, and the list is empty when the table has no
    /// rows of that type. After loading, a null from a lookup therefore means None or an undefined
    /// value, not a lack of rows.
    /// </summary>
    private Dictionary<ArenaRewardType, List<ArenaRewardInfo>> arenaRewardInfoDic = [];
    /// <summary>
    /// Keyed by the seasons of the season table; closing rewards that name another season are not
    /// kept here.
    /// </summary>
    private Dictionary<long, List<ArenaRewardInfo>> arenaSeasonCloseRewardInfos = [];
    private Dictionary<long, ArenaNPCInfo> arenaNPCInfoDic = [];

    public static ConstArenaExcel ArenaConst => ConstData.ArenaData;

    public static ParcelInfo ArenaConstEnterParcelInfo => new(ArenaConst.EnterCostType, ArenaConst.EnterCostId, ArenaConst.TicketCost);

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<ArenaMapExcelTable>();
        LoadTableFromAsset<ArenaNPCExcelTable>();
        LoadTableFromAsset<ArenaRewardExcelTable>();
        LoadTableFromAsset<ArenaSeasonExcelTable>();
        LoadTableFromAsset<ArenaSeasonCloseRewardExcelTable>();
        LoadTableFromAsset<ArenaLevelSectionExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        // ToDictionary throws on a repeated key, so two rows with one UniqueId stop the load. The
        // same goes for the three dictionaries below.
        arenaMapDic = DataManager.GetTable<ArenaMapExcelTable>().Rows().ToDictionary(row => row.UniqueId);
        arenaNPCInfoDic = DataManager.GetTable<ArenaNPCExcelTable>().Rows().ToDictionary(row => row.UniqueId, row => new ArenaNPCInfo(row));
        arenaRewardDic = DataManager.GetTable<ArenaRewardExcelTable>().Rows().ToDictionary(row => row.UniqueId);
        arenaSeasonDic = DataManager.GetTable<ArenaSeasonExcelTable>().Rows().ToDictionary(row => row.UniqueId);
        // Reads arenaRewardDic, so it has to come after that is filled. Sorting by RankStart puts
        // the best bracket first, which the victory rewards take, and ValidateExcel needs that
        // order to find overlaps.
        arenaRewardInfoDic = Enum.GetValues<ArenaRewardType>().Where(type => type != ArenaRewardType.None).ToDictionary(type => type,
            type => arenaRewardDic.Values.Where(row => row.ArenaRewardType == type).OrderBy(row => row.RankStart)
            .Select(row => new ArenaRewardInfo(row)).ToList());
        // Made into a list once, because the rows are filtered again for each season below.
        var closeRewards = DataManager.GetTable<ArenaSeasonCloseRewardExcelTable>().Rows().ToList();
        arenaSeasonCloseRewardInfos = arenaSeasonDic.Keys.ToDictionary(season => season,
            season => closeRewards.Where(row => row.SeasonId == season).OrderBy(row => row.RankStart)
            .Select(row => new ArenaRewardInfo(row)).ToList());
        arenaLevelSections = [.. DataManager.GetTable<ArenaLevelSectionExcelTable>().Rows()];
    }

    // Maps.

    public bool TryGetArenaMapExcel(long mapId, out ArenaMapExcel row) => arenaMapDic.TryGetValue(mapId, out row);

    /// <summary>
    /// An unknown id gives an empty row rather than an exception, so check IsEmpty before using it.
    /// </summary>
    public ArenaMapExcel GetArenaMapExcel(long mapId) => arenaMapDic.GetValueOrDefault(mapId);

    public List<ArenaMapExcel> GetArenaMapTable() => [.. arenaMapDic.Values];

    public bool TryGetArenaMapExcel(long terrainType, long groundGroupId, long rank, out ArenaMapExcel row)
    {
        // Rows are structs, so without a match FirstOrDefault yields a default row, and IsEmpty
        // tells it from a real one.
        row = arenaMapDic.Values.FirstOrDefault(map => map.TerrainType == terrainType && map.GroundGroupId == groundGroupId
            && map.StartRank <= rank && rank <= map.EndRank);
        return !row.IsEmpty;
    }

    /// <summary>
    /// 0 stands for "no map covers this rank".
    /// </summary>
    public long GetArenaOpenMapUniqueIdByRank(long rank) => TryGetAvailableArenaMap(rank, out var row) ? row.UniqueId : 0;

    public bool TryGetAvailableArenaMap(long rank, out ArenaMapExcel row)
    {
        // Terrain and ground group play no part here: if several maps cover the rank, the first
        // one met is taken.
        row = arenaMapDic.Values.FirstOrDefault(map => map.StartRank <= rank && rank <= map.EndRank);
        return !row.IsEmpty;
    }

    // Opponents.

    /// <summary>Ids at or above the number of profiles are never asked for.</summary>
    public ArenaNPCInfo? GetArenaNPCInfoByRank(long maxRank)
    {
        // Walks the ids downwards and stops at the first profile whose Rank is not above maxRank,
        // so the highest id wins, not the closest rank. With ids 0, 1 and 2 at ranks 1, 100 and
        // 500, a maxRank of 200 passes over id 2 and returns id 1. Gaps in the ids are skipped.
        for (var id = arenaNPCInfoDic.Count - 1; id >= 0; id--)
            if (arenaNPCInfoDic.TryGetValue(id, out var info) && info.Rank <= maxRank)
                return info;
        return null;
    }

    /// <summary>
    /// Equal arguments give an equal seed: season 3, group 12 and rank 500 hash the text
    /// "3_12_500". The underscores keep 1, 23 apart from 12, 3. Changing the format changes the
    /// seeds.
    /// </summary>
    public static uint GetArenaTeamSeed(long seasonId, long groupId, long maxRank) =>
        XXHashService.CalculateHash($"{seasonId}_{groupId}_{maxRank}");

    // Rewards.

    public ArenaRewardExcel GetRewardExcel(long rank, ArenaRewardType type) =>
        arenaRewardDic.Values.FirstOrDefault(row => row.ArenaRewardType == type && row.RankStart <= rank && rank <= row.RankEnd);

    /// <summary>
    /// Min throws InvalidOperationException when the type has no rows, so make sure there are some
    /// first, as GetArenaRankIconPath does. GetBottomRewardRank behaves the same way.
    /// </summary>
    public long GetTopRewardRank(ArenaRewardType rewardType) =>
        arenaRewardDic.Values.Where(row => row.ArenaRewardType == rewardType).Min(row => row.RankStart);

    public long GetBottomRewardRank(ArenaRewardType rewardType) =>
        arenaRewardDic.Values.Where(row => row.ArenaRewardType == rewardType).Max(row => row.RankEnd);

    /// <summary>A rank outside the brackets shows the icon of the worst one.</summary>
    public string GetArenaRankIconPath(long rank)
    {
        // Guards the Min and Max below, which throw on a type without rows.
        if (GetRewardInfosByType(ArenaRewardType.RankIcon).IsNullOrEmpty())
            return "";
        var bottom = GetBottomRewardRank(ArenaRewardType.RankIcon);
        // Ranks on either side are sent to the bottom bracket: if the brackets run from 1 to
        // 10000, both 12000 and 0 are looked up as 10000.
        var row = GetRewardExcel(rank > bottom || rank < GetTopRewardRank(ArenaRewardType.RankIcon) ? bottom : rank,
            ArenaRewardType.RankIcon);
        // The row can still be empty when the rank falls in a gap between two brackets.
        return row.IsEmpty ? "" : row.RankIconPath;
    }

    /// <summary>
    /// Hands out the stored list itself, so a caller that changes it changes what later lookups
    /// see.
    /// </summary>
    public List<ArenaRewardInfo>? GetRewardInfosByType(ArenaRewardType type) => arenaRewardInfoDic.GetValueOrDefault(type);

    /// <summary>
    /// Null when no bracket holds the rank; the list is the bracket's own, not a copy.
    /// </summary>
    public List<ParcelInfo>? GetTimeRewardParcelInfoList(long rank) =>
        GetRewardInfosByType(ArenaRewardType.Time)?.Find(info => info.Contains(rank))?.Rewards;

    public List<ParcelInfo>? GetDailyRewardParcelInfoList(long rank) =>
        GetRewardInfosByType(ArenaRewardType.Daily)?.Find(info => info.Contains(rank))?.Rewards;

    /// <summary>
    /// Rank doesn't matter for victories: the bracket with the smallest RankStart pays, and null
    /// means there is none.
    /// </summary>
    public List<ParcelInfo>? GetAttackVictoryRewards() => GetRewardInfosByType(ArenaRewardType.AttackVictory)?.FirstOrDefault()?.Rewards;

    public List<ParcelInfo>? GetDefenseVictoryRewards() => GetRewardInfosByType(ArenaRewardType.DefenseVictory)?.FirstOrDefault()?.Rewards;

    public List<ParcelInfo> GetSeasonRecordRewardParcelInfoList(long newRank, long oldRank) =>
        GetArenaNewRecordReward(newRank, oldRank, ArenaRewardType.SeasonRecord);

    public List<ParcelInfo> GetOverallRecordRewardParcelInfoList(long newRank, long oldRank) =>
        GetArenaNewRecordReward(newRank, oldRank, ArenaRewardType.OverallRecord);

    /// <summary>Every rank climbed pays at the rate of its bracket.</summary>
    public List<ParcelInfo> GetArenaNewRecordReward(long newRank, long oldRank, ArenaRewardType type)
    {
        var result = new List<ParcelInfo>();
        // Picks the brackets that overlap the ranks gained, newRank up to oldRank - 1; oldRank was
        // held already and pays nothing. The counting below holds for a climb, with newRank
        // smaller than oldRank. The indexer throws for None, which has no list.
        foreach (var bracket in arenaRewardInfoDic[type].Where(info => info.BottomRank >= newRank && info.TopRank < oldRank))
        {
            // Starts from the whole bracket and trims both ends. Climbing from 25 to 8 over
            // brackets 1-10, 11-20 and 21-30 counts 10 - 7 = 3, then 10, then 10 - 6 = 4, which
            // adds up to 17, the number of ranks climbed.
            long count = bracket.BottomRank - bracket.TopRank + 1;
            // Takes off the ranks better than newRank, which were not reached.
            if (bracket.TopRank < newRank)
                count -= newRank - bracket.TopRank;
            // Takes off oldRank and the worse ranks after it.
            if (bracket.BottomRank >= oldRank)
                count -= bracket.BottomRank - oldRank + 1;
            result.AddRange(bracket.Rewards.Select(reward => new ParcelInfo(reward.Key, reward.Amount * count)));
        }
        return ParcelService.Summarize(result, true) ?? [];
    }

    public List<ArenaRewardInfo>? GetSeasonCloseRewardInfos(long seasonId) => arenaSeasonCloseRewardInfos.GetValueOrDefault(seasonId);

    /// <summary>
    /// Null either for an unknown season or for a rank outside its brackets; the result doesn't
    /// tell which.
    /// </summary>
    public List<ParcelInfo>? GetArenaSeasonCloseReward(long seasonId, long closeRank) =>
        GetSeasonCloseRewardInfos(seasonId)?.Find(info => info.Contains(closeRank))?.Rewards;

    // Seasons.

    private static bool IsCurrent(ArenaSeasonExcel row, DateTime now) =>
        TimeService.Between(now, TimeService.Parse(row.SeasonStartDate), TimeService.Parse(row.SeasonEndDate));

    public bool IsSeasonOpen(DateTime now) => TryGetSeasonExcel(now, out _);

    public bool TryGetSeasonExcel(DateTime now, out ArenaSeasonExcel row)
    {
        // Date texts are parsed again on each call, season by season until one matches. Should two
        // seasons overlap, the first one met wins.
        row = arenaSeasonDic.Values.FirstOrDefault(season => IsCurrent(season, now));
        return !row.IsEmpty;
    }

    public bool TryGetSeasonExcel(long uniqueId, out ArenaSeasonExcel row) => arenaSeasonDic.TryGetValue(uniqueId, out row);

    public bool TryGetNextSeasonExcel(DateTime now, out ArenaSeasonExcel row)
    {
        // Next means the first season met with a greater UniqueId than the current one, so row
        // order counts and dates don't. When no season is running the result is false, even if one
        // is still to come.
        row = arenaSeasonDic.Values.Where(season => IsCurrent(season, now))
            .Select(current => arenaSeasonDic.Values.FirstOrDefault(season => season.UniqueId > current.UniqueId))
            .FirstOrDefault(next => !next.IsEmpty);
        return !row.IsEmpty;
    }

    public bool TryFindArenaLevelSection(long arenaSeasonId, long accountLevel, out ArenaLevelSectionExcel row)
    {
        // LastLevel is exclusive, unlike the rank brackets: a section from 1 to 10 holds levels 1
        // to 9, and level 10 falls to the section that starts there.
        row = arenaLevelSections.Find(section => section.ArenaSeasonId == arenaSeasonId && section.StartLevel <= accountLevel
            && accountLevel < section.LastLevel);
        return !row.IsEmpty;
    }

    public bool TryGetArenaLevelSectionEnumerable(long arenaSeasonId, out IEnumerable<ArenaLevelSectionExcel> sections)
    {
        // A deferred query: Any runs it until the first match, and the caller's own loop filters
        // the list afresh.
        sections = arenaLevelSections.Where(section => section.ArenaSeasonId == arenaSeasonId);
        return sections.Any();
    }

    /// <summary>
    /// Gives the sections of whichever season the first row belongs to, and null when there are no
    /// rows.
    /// </summary>
    public IEnumerable<ArenaLevelSectionExcel>? GetArenaLevelSectionEnumerable() => arenaLevelSections.Count == 0 ? null
        : arenaLevelSections.Where(section => section.ArenaSeasonId == arenaLevelSections[0].ArenaSeasonId);

    /// <summary>
    /// Problems only go to the error log; the result is true whatever was found.
    /// </summary>
    public override bool ValidateExcel()
    {
        foreach (var row in arenaRewardDic.Values)
        {
            for (var i = 0; i < row.RewardParcelTypeLength; i++)
                DataValidator.ValidateParcel(row.RewardParcelType(i), row.RewardParcelUniqueId(i), "ArenaRewardExcel");
            if (row.ArenaRewardType == ArenaRewardType.SeasonClose)
                DataValidator.WriteErrorLog("SeasonClose data should be in ArenaSeasonCloseReward.xlsx");
        }
        var seen = new HashSet<(long, long)>();
        // Goes over the raw table because arenaSeasonCloseRewardInfos has already lost the rows
        // with unknown seasons, which are reported here.
        foreach (var row in DataManager.GetTable<ArenaSeasonCloseRewardExcelTable>().Rows())
        {
            for (var i = 0; i < row.RewardParcelTypeLength; i++)
                DataValidator.ValidateParcel(row.RewardParcelType(i), row.RewardParcelUniqueId(i), "ArenaRewardExcel");
            if (!arenaSeasonDic.ContainsKey(row.SeasonId))
                DataValidator.WriteErrorLog($"ArenaSeasonCloseRewardExcel.SeasonId {row.SeasonId} not in ArenaSeason.xlsx");
            if (!seen.Add((row.SeasonId, row.RankStart)))
                DataValidator.WriteErrorLog($"ArenaSeasonCloseRewardExcel.Rank {row.RankStart}is duplicated on same season {row.SeasonId}");
        }
        foreach (var (type, brackets) in arenaRewardInfoDic)
        {
            // The worst rank covered so far. Brackets come sorted by start, so each must begin
            // after it: 1-10 followed by 10-20 is reported, while 1-10 followed by 15-20 passes,
            // as gaps are allowed. Starting at 0 also reports a first bracket that begins below 1.
            var last = 0;
            foreach (var bracket in brackets)
            {
                if (bracket.BottomRank < bracket.TopRank)
                    DataValidator.WriteErrorLog($"ArenaRewardType : {type}, BottomRank Rank can not be under TopRank");
                else if (bracket.TopRank <= last)
                    DataValidator.WriteErrorLog($"ArenaRewardType : {type} has rank duplication!");
                // Max keeps a nested bracket from lowering the mark: after 1-100 and 20-30 it
                // stays at 100, so 50-60 is reported too.
                last = Math.Max(last, bracket.BottomRank);
            }
        }
        return true;
    }
}
