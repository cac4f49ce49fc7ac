/*
 * Loads the academy's tables and turns them into linked objects and lookups for locations, zones,
 * schedules, favor tags and messages. LoadAllTablesFromAsset, LoadDataFromTables and
 * DataPreprocessing have to run in that order, as each reads what the one before it left.
 * Preprocessing builds from the bottom up: schedules are grouped, zones pick their groups, and
 * locations pick their zones. It also needs CafeData and CharacterData, to work out who can be
 * met. The query methods then read the finished dictionaries, while ValidateExcel checks rows
 * against other data.
 */
namespace Zorv.Data;

/// <summary>The school grounds: what can be done where, which students may be met, and the messages that characters send.</summary>
public class AcademyData : DataBase
{
    /// <summary>
    /// The dictionaries of rows are filled by LoadDataFromTables and are the source for the objects
    /// below. All of these fields start empty, so a query made before loading finds nothing instead
    /// of failing on null.
    /// </summary>
    private Dictionary<long, CharacterAcademyTagsExcel> characterAcademyTagExcels = [];
    private Dictionary<long, AcademyLocationExcel> locationExcels = [];
    private Dictionary<long, AcademyZoneExcel> zoneExcels = [];
    private Dictionary<long, AcademyRewardExcel> rewardExcels = [];
    private Dictionary<long, AcademyFavorScheduleExcel> favorScheduleExcels = [];
    /// <summary>
    /// Kept as a list in table order, which GetPrevAcademyTicketExcel relies on.
    /// </summary>
    private List<AcademyTicketExcel> academyTicketExcels = [];
    /// <summary>
    /// Maps a rank to the experience needed to go from it to the next, not to a running total.
    /// </summary>
    private Dictionary<long, long> locationRankExps = [];
    private Dictionary<long, List<Tag>> characterFavorTags = [];
    private Dictionary<long, List<Tag>> characterFavorItemTags = [];
    private Dictionary<long, List<Tag>> characterForbiddenTags = [];
    private Dictionary<long, AcademyLocationData> academyLocations = [];
    private Dictionary<long, AcademyZoneData> academyZones = [];
    private Dictionary<long, AcademyScheduleData> schedulesById = [];
    private Dictionary<long, List<AcademyScheduleData>> schedulesByGroupId = [];
    private Dictionary<long, AcademyFavorScheduleData> favorSchedulesById = [];
    private Dictionary<long, List<AcademyFavorScheduleData>> favorSchedulesByGroupId = [];
    private Dictionary<long, AcademyMessageData> academyMessangers = [];
    private Dictionary<long, List<AcademyMessageData>> academyMessangersByCharacterId = [];
    private Dictionary<long, List<AcademyMessageData>> academyMessangersByGroupId = [];
    /// <summary>
    /// The messages of each character, split by message group and sorted by group id, so that
    /// callers needn't group them again.
    /// </summary>
    private Dictionary<long, List<IGrouping<long, AcademyMessageData>>> academyMessangerGroupsByCharacterId = [];
    /// <summary>
    /// Characters that are both far enough in production and interactable in the cafe.
    /// DataPreprocessing works this out once.
    /// </summary>
    private HashSet<long> visitableCharacters = [];

    public IEnumerable<AcademyLocationData> LocationData => academyLocations.Values;
    public IEnumerable<AcademyLocationExcel> LocationExcels => locationExcels.Values;
    public IEnumerable<AcademyZoneData> ZoneData => academyZones.Values;
    public IEnumerable<AcademyZoneExcel> ZoneExcels => zoneExcels.Values;
    public IEnumerable<AcademyFavorScheduleData> FavorSchedules => favorSchedulesById.Values;
    public IEnumerable<long> FavorScheduleDataGroups => favorSchedulesByGroupId.Keys;
    /// <summary>
    /// The lists are the ones held here and not copies, so callers should only read them.
    /// </summary>
    public IReadOnlyDictionary<long, List<AcademyFavorScheduleData>> FavorSchedulesByGroupId => favorSchedulesByGroupId;
    public IReadOnlyDictionary<long, AcademyMessageData> AcademyMessangerData => academyMessangers;
    public IReadOnlyDictionary<long, List<AcademyMessageData>> AcademyMessangerDataByCharacterId => academyMessangersByCharacterId;
    public IReadOnlySet<long> VisitableCharacters => visitableCharacters;

    /// <summary>
    /// Made anew from the shared constants on each read, so a caller that changes the result
    /// affects nobody else.
    /// </summary>
    public ParcelInfo AcademyEnterParcelInfo
    {
        get
        {
            var common = ConstData.CommonData;
            return new ParcelInfo(common.AcademyEnterCostType, common.AcademyEnterCostId, common.AcademyTicketCost);
        }
    }

    /// <summary>
    /// Tables named here are fetched again by type through DataManager in the later steps. A new
    /// table has to be added both here and where its rows are read.
    /// </summary>
    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<CharacterAcademyTagsExcelTable>();
        LoadTableFromAsset<AcademyLocationExcelTable>();
        LoadTableFromAsset<AcademyZoneExcelTable>();
        LoadTableFromAsset<AcademyRewardExcelTable>();
        LoadTableFromAsset<AcademyFavorScheduleExcelTable>();
        LoadTableFromAsset<AcademyMessangerExcelTable>();
        LoadTableFromAsset<AcademyMessanger1ExcelTable>();
        LoadTableFromAsset<AcademyMessanger2ExcelTable>();
        LoadTableFromAsset<AcademyMessanger3ExcelTable>();
        LoadTableFromAsset<AcademyTicketExcelTable>();
        LoadTableFromAsset<AcademyLocationRankExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        // One row is kept per id, so duplicates can't be seen in these dictionaries. ValidateExcel
        // goes back to the tables to find them.
        characterAcademyTagExcels = DataManager.GetTable<CharacterAcademyTagsExcelTable>().Rows().FirstBy(row => row.Id);
        locationExcels = DataManager.GetTable<AcademyLocationExcelTable>().Rows().FirstBy(row => row.Id);
        zoneExcels = DataManager.GetTable<AcademyZoneExcelTable>().Rows().FirstBy(row => row.Id);
        rewardExcels = DataManager.GetTable<AcademyRewardExcelTable>().Rows().FirstBy(row => row.Id);
        favorScheduleExcels = DataManager.GetTable<AcademyFavorScheduleExcelTable>().Rows().FirstBy(row => row.Id);
        academyTicketExcels = [.. DataManager.GetTable<AcademyTicketExcelTable>().Rows()];
        locationRankExps = DataManager.GetTable<AcademyLocationRankExcelTable>().Rows().FirstBy(row => row.Rank, row => row.RankExp);
    }

    public override void DataPreprocessing()
    {
        // Read once here and appended to the item tags of every character that has a tag row.
        var commonTags = ConstData.CommonData.GetCommonFavorItemTagsArray();
        characterFavorTags = characterAcademyTagExcels.ToDictionary(pair => pair.Key, pair => pair.Value.GetFavorTagsArray().ToList());
        // A character's own tags come first, then the unique ones, then the common ones. A tag
        // found in more than one source is repeated. A character without a tag row gets no entry,
        // not even the common tags.
        characterFavorItemTags = characterAcademyTagExcels.ToDictionary(pair => pair.Key,
            pair => new List<Tag>([.. pair.Value.GetFavorItemTagsArray(), .. pair.Value.GetFavorItemUniqueTagsArray(), .. commonTags]));
        characterForbiddenTags = characterAcademyTagExcels.ToDictionary(pair => pair.Key, pair => pair.Value.GetForbiddenTagsArray()
            .ToList());

        // Schedules must exist before the zones, which look them up by group, and zones before the
        // locations. Swapping these steps would leave the zones or locations with empty lists and
        // no error.
        schedulesById = rewardExcels.ToDictionary(pair => pair.Key, pair => new AcademyScheduleData(pair.Value));
        schedulesByGroupId = schedulesById.Values.ListsBy(schedule => schedule.ScheduleGroupId);
        favorSchedulesById = favorScheduleExcels.ToDictionary(pair => pair.Key, pair => new AcademyFavorScheduleData(pair.Value));
        favorSchedulesByGroupId = favorSchedulesById.Values.ListsBy(schedule => schedule.ScheduleGroupId);
        // Zones and dictionaries share the same schedule objects, so a change to a schedule shows
        // in both.
        academyZones = zoneExcels.ToDictionary(pair => pair.Key,
            pair => new AcademyZoneData(pair.Value, schedulesByGroupId, favorSchedulesByGroupId));
        academyLocations = locationExcels.ToDictionary(pair => pair.Key, pair => new AcademyLocationData(pair.Value, academyZones));

        // A message that a later table replaces stays in the lists of its character and group.
        List<AcademyMessageData> messages =
        [
            .. DataManager.GetTable<AcademyMessangerExcelTable>().Rows().Select(row => new AcademyMessageData(row)),
            .. DataManager.GetTable<AcademyMessanger1ExcelTable>().Rows().Select(row => new AcademyMessageData(row)),
            .. DataManager.GetTable<AcademyMessanger2ExcelTable>().Rows().Select(row => new AcademyMessageData(row)),
            .. DataManager.GetTable<AcademyMessanger3ExcelTable>().Rows().Select(row => new AcademyMessageData(row)),
        ];
        academyMessangers = messages.LastBy(message => message.MessageId);
        // Both groupings use the full list and not academyMessangers, so their lists can hold more
        // messages than that dictionary does.
        academyMessangersByCharacterId = messages.ListsBy(message => message.CharacterId);
        academyMessangersByGroupId = messages.ListsBy(message => message.MessageGroupId);
        // Groups are sorted by id, while messages inside a group keep their loading order.
        // Messages of groups 20, 10, 20 give group 10 with one message, then group 20 with two.
        academyMessangerGroupsByCharacterId = academyMessangersByCharacterId.ToDictionary(pair => pair.Key,
            pair => pair.Value.GroupBy(message => message.MessageGroupId).OrderBy(group => group.Key).ToList());

        // Both must be registered before this runs. Stopping here is clearer than going on with an
        // empty set of visitors.
        var cafeData = DataManager.Get<CafeData>() ?? throw new DataException("cafeData not loaded");
        var characterData = DataManager.Get<CharacterData>() ?? throw new DataException("characterData not loaded");
        var known = new HashSet<long>();
        // Characters at the Complete step count only when the configuration isn't limited to
        // released ones. A step with no characters adds nothing.
        if (!SharedConfiguration.Holder.IsReleaseCharacterOnly)
            known.UnionWith(characterData.CharacterExcelsByProductionStep.GetValueOrDefault(ProductionStep.Complete)?.Select(row => row.Id)
                ?? []);
        known.UnionWith(characterData.CharacterExcelsByProductionStep.GetValueOrDefault(ProductionStep.Release)?.Select(row => row.Id)
            ?? []);
        // With 1 and 2 released, 3 complete and 2, 3 and 4 interactable, the result is 2 and 3, or
        // just 2 if only released characters are allowed.
        known.IntersectWith(cafeData.InteractableCharacters);
        visitableCharacters = known;
    }

    /// <summary>
    /// Null for an unknown id, as with the other Find methods that return a single object.
    /// </summary>
    public AcademyLocationData? FindLocationData(long id) => academyLocations.GetValueOrDefault(id);

    public bool TryGetLocationExcel(long id, out AcademyLocationExcel excel) => locationExcels.TryGetValue(id, out excel);

    public AcademyZoneData? FindZoneData(long id) => academyZones.GetValueOrDefault(id);

    public bool TryGetZoneExcel(long id, out AcademyZoneExcel excel) => zoneExcels.TryGetValue(id, out excel);

    /// <summary>
    /// Scans all zones each time the result is enumerated. An unknown location gives an empty
    /// sequence.
    /// </summary>
    public IEnumerable<AcademyZoneData> FindZoneDataByLocationId(long id) => academyZones.Values.Where(zone => zone.LocationId == id);

    public bool TryGetScheduleData(long id, out AcademyScheduleData? data) => schedulesById.TryGetValue(id, out data);

    public AcademyScheduleData? FindScheduleData(long id) => schedulesById.GetValueOrDefault(id);

    /// <summary>
    /// Hands out a new list, so the caller may sort or trim it without touching the group held
    /// here. The schedules in it are still the shared ones.
    /// </summary>
    public bool TryGetScheduleDataByGroupId(long scheduleGroupId, out List<AcademyScheduleData>? list)
    {
        list = schedulesByGroupId.TryGetValue(scheduleGroupId, out var group) ? [.. group] : null;
        return list != null;
    }

    public bool TryGetFavorScheduleData(long id, out AcademyFavorScheduleData? data) => favorSchedulesById.TryGetValue(id, out data);

    public AcademyFavorScheduleData? FindFavorScheduleData(long id) => favorSchedulesById.GetValueOrDefault(id);

    public bool TryGetCharacterFavorTags(long id, out List<Tag>? tags) => characterFavorTags.TryGetValue(id, out tags);

    public bool TryGetCharacterFavorItemTags(long id, out List<Tag>? tags) => characterFavorItemTags.TryGetValue(id, out tags);

    public bool TryGetcharacterForbiddenTags(long id, out List<Tag>? tags) => characterForbiddenTags.TryGetValue(id, out tags);

    public bool TryGetMessangerData(long id, out AcademyMessageData? data) => academyMessangers.TryGetValue(id, out data);

    public bool TryGetMessageGroupByCharacterId(long id, out List<IGrouping<long, AcademyMessageData>>? groups) =>
        academyMessangerGroupsByCharacterId.TryGetValue(id, out groups);

    /// <summary>
    /// Gives the stored list itself, unlike TryGetScheduleDataByGroupId, so it must not be changed
    /// by the caller.
    /// </summary>
    public bool TryGetMessageByMessageGroupId(long id, out List<AcademyMessageData>? list) =>
        academyMessangersByGroupId.TryGetValue(id, out list);

    public List<AcademyMessageData>? FindMessageGroups(long groupId) => academyMessangersByGroupId.GetValueOrDefault(groupId);

    public bool TryGetMessageByCharacterId(long id, out List<AcademyMessageData>? list) =>
        academyMessangersByCharacterId.TryGetValue(id, out list);

    /// <summary>
    /// Evaluated lazily and without removing repeats, so a scenario shared by two of the
    /// character's schedules appears twice.
    /// </summary>
    public IEnumerable<long> FindScenarioGroupIdsByCharacterId(long characterId) =>
        favorSchedulesById.Values.Where(schedule => schedule.CharacterId == characterId).Select(schedule => schedule.ScenarioSriptGroupId);

    /// <summary>
    /// Searches all favor schedules and takes the first match, or null if there is none.
    /// </summary>
    public AcademyFavorScheduleData? FindFavorScheduleByScenarioId(long scenarioId) =>
        favorSchedulesById.Values.FirstOrDefault(schedule => schedule.ScenarioSriptGroupId == scenarioId);

    // Tickets grow with the sum of all locations' ranks.

    /// <summary>None when no row begins at or below the rank.</summary>
    public long? GetAcademyTicketMax(long totalRank) =>
        academyTicketExcels.Where(row => row.LocationRankSum <= totalRank).Max(row => (long?)row.ScheduleTicktetMax);

    /// <summary>
    /// The next threshold strictly above the rank sum. With rows at 3, 10 and 20, a sum of 10 gives
    /// 20, and a sum of 20 gives null because the nullable Min doesn't throw on an empty sequence.
    /// </summary>
    public long? GetNextLocationRankSum(long totalRank) =>
        academyTicketExcels.Select(row => row.LocationRankSum).Where(sum => sum > totalRank).Min(sum => (long?)sum);

    public IEnumerable<long> GetAcademyTicketRankSums() => academyTicketExcels.Select(row => row.LocationRankSum).Order();

    /// <summary>
    /// Needs an exact threshold, such as one from GetAcademyTicketRankSums. For any other sum, Find
    /// returns the type's default value and not a nearby row.
    /// </summary>
    public AcademyTicketExcel GetAcademyTicketExcel(long rankSum) => academyTicketExcels.Find(row => row.LocationRankSum == rankSum);

    /// <summary>
    /// Takes the last match in table order, so it is the nearest lower threshold only while the
    /// rows ascend. With rows at 3, 10 and 20, asking for 20 gives the row at 10, and asking for 3
    /// gives the default value.
    /// </summary>
    public AcademyTicketExcel GetPrevAcademyTicketExcel(long rankSum) => academyTicketExcels.FindLast(row => row.LocationRankSum < rankSum);

    /// <summary>None for a rank without a row.</summary>
    public long? GetRequiredExpToLevelUp(long rank) => locationRankExps.TryGetValue(rank, out var exp) ? exp : null;

    /// <summary>
    /// Total experience to reach a rank from rank 1, leaving out the rank's own row. If ranks 1, 2
    /// and 3 need 10, 20 and 30, rank 3 takes 30 in total and rank 1 takes 0. Ranks missing from
    /// the table add nothing.
    /// </summary>
    public long GetRequiredExpForLocationRank(long rank) =>
        locationRankExps.Where(level => level.Key >= 1 && level.Key < rank).Sum(level => level.Value);

    /// <summary>
    /// The highest rank with a row, or null when the table is empty, since the nullable Max doesn't
    /// throw.
    /// </summary>
    public long? GetLocationMaxLevel() => locationRankExps.Keys.Max(rank => (long?)rank);

    /// <summary>
    /// Findings are reported through DataValidator and not through the return value. Needs
    /// ScenarioData to be available, and the dictionaries of rows to be filled.
    /// </summary>
    public override bool ValidateExcel()
    {
        // Reads the table itself, because a dictionary keyed by id could never show a duplicate.
        DataValidator.ValidateUniqueIds(DataManager.GetTable<AcademyLocationExcelTable>().Rows().Select(row => row.Id),
            id => $"AcademyLocation Id = {id} duplicated!");
        DataValidator.ValidateUniqueIds(DataManager.GetTable<AcademyZoneExcelTable>().Rows().Select(row => row.Id),
            id => $"AcademyZoneExcel Id = {id} duplicated!!");
        var checkedCharacters = new HashSet<long>();
        foreach (var row in favorScheduleExcels.Values)
        {
            // A favor schedule plays a story, so its scenario group has to exist. A missing one is
            // logged and the loop goes on, so one run can report several.
            if (!DataManager.Need<ScenarioData>().HasScenarios(row.ScenarioSriptGroupId))
                DataValidator.WriteErrorLog(
                    $"AcademyFavorScheduleExcel에서 {row.ScenarioSriptGroupId} 값을 가진 ScenarioGroupId가 ScenarioData에 없습니다.");
            if (!checkedCharacters.Add(row.CharacterId))
                continue;
            DataValidator.ValidateParcel(ParcelType.Character, row.CharacterId, "AcademyFavorSchedule");
            for (var i = 0; i < row.RewardParcelTypeLength; i++)
                DataValidator.ValidateParcel(row.RewardParcelType(i), row.RewardParcelId(i), "AcademyFavorSchedule");
        }
        // Type and id are parallel columns, so the length of the id column bounds both.
        foreach (var row in rewardExcels.Values)
            for (var i = 0; i < row.RewardParcelIdLength; i++)
                DataValidator.ValidateParcel(row.RewardParcelType(i), row.RewardParcelId(i), "AcademySchedule");
        return true;
    }
}
