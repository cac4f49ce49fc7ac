/*
 * Holds the conquest tables in memory and answers lookups on them by id, event, difficulty and
 * step. LoadAllTablesFromAsset loads the tables, LoadDataFromTables turns their rows into
 * dictionaries, and DataPreprocessing then builds the map steps from conquestMapDictionary, so the
 * three have to run in that order. The public methods read those dictionaries; the tile lookup by
 * type also asks EventContentData whether the event is a rerun. A lookup that finds nothing says
 * so with false, null or an empty result, so callers must check before they use the value.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Data;

/// <summary>The conquest: maps taken tile by tile and step by step, with the enemies that come back.</summary>
public class ConquestData : DataBase, IRawDataReader
{
    private readonly IRandomService random = new PseudoRandom();

    private Dictionary<long, ConquestTileExcel> conquestTileDictionary = [];
    /// <summary>
    /// A second view of the rows in conquestTileDictionary, built from its values, so the two have
    /// to be rebuilt together.
    /// </summary>
    private Dictionary<ConquestTileType, List<ConquestTileExcel>> conquestTileDictByTileType = [];
    private Dictionary<long, ConquestUnitExcel> conquestUnitDictionary = [];
    private Dictionary<long, ConquestObjectExcel> conquestObjectDictionary = [];
    /// <summary>
    /// Step is an int here because the object rows store it so, while the keys for erosions and map
    /// steps use long; an int from a caller widens to those by itself.
    /// </summary>
    private Dictionary<(long EventContentId, ConquestObjectType Type, int Step), ConquestObjectExcel> conquestObjectDictByMultiKey = [];
    /// <summary>
    /// The raw map rows by event. They are the input of DataPreprocessing; the step lookups read
    /// the two dictionaries of ConquestMapExcelData instead.
    /// </summary>
    private Dictionary<long, List<ConquestMapExcel>> conquestMapDictionary = [];
    private Dictionary<long, ConquestCameraSettingExcel> conquestCameraSettingDictionary = [];
    private Dictionary<long, ConquestEventExcel> conquestEventDictionary = [];
    /// <summary>
    /// Holds what the event rows name in MainStoryEventContentId, not the ids of those rows. A row
    /// with 0 there adds nothing, so 0 never counts as a main story event.
    /// </summary>
    private HashSet<long> mainStoryEventContentIds = [];
    private Dictionary<long, ConquestGroupBonusExcelData> conquestGroupBonusDictionary = [];
    private Dictionary<long, ConquestGroupBuffExcel> conquestGroupBuffDictionary = [];
    private Dictionary<(long EventContentId, ConquestProgressType Type), List<ConquestProgressResourceExcel>> conquestProgressResourceListDict = [];
    private Dictionary<long, List<EventContentPlayGuideInfo>> playGuideExcelDic = [];
    private Dictionary<long, ConquestCalculateExcel> calculateRewardDictionary = [];
    private Dictionary<long, ConquestErosionExcelData> erosionDictionary = [];
    private Dictionary<long, ConquestMassErosionContainer> massErosionContainerDictByEventContentId = [];
    /// <summary>
    /// Holds the erosions of any type but MassErosion, which are kept in the containers above.
    /// erosionDictionary covers both kinds by id.
    /// </summary>
    private Dictionary<(long EventContentId, long Step), ConquestErosionExcelData> individualErosionDictionary = [];
    private Dictionary<long, ConquestUnexpectedEventExcelData> unexpectedEnemyDictionary = [];
    /// <summary>
    /// The key is the row's TilePrefabId, which the lookups below take under the name tilePresetId.
    /// </summary>
    private Dictionary<long, ConquestErosionUnitExcel> erosionUnitExcelByTilePresetId = [];
    private Dictionary<long, List<ConquestRewardExcel>> conquestRewardExcelDict = [];
    /// <summary>
    /// Filled by DataPreprocessing, not by LoadDataFromTables, so the step lookups find nothing
    /// until that has run.
    /// </summary>
    private Dictionary<long, List<ConquestMapExcelData>> conquestMapExcelDataDictionary = [];
    /// <summary>
    /// Points to the same step objects as conquestMapExcelDataDictionary, under a key that picks
    /// out one step.
    /// </summary>
    private Dictionary<(long EventContentId, StageDifficulty Difficulty, long Step), ConquestMapExcelData> conquestMapExcelDataByMultiKey = [];

    /// <summary>Set by tools only: then maps are read together with their steps.</summary>
    public string RawDataPath { get; set; } = "";

    /// <summary>
    /// Has to name the tables that LoadDataFromTables asks DataManager for; a table newly read
    /// there needs its line here too.
    /// </summary>
    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<ConquestTileExcelTable>();
        LoadTableFromAsset<ConquestUnitExcelTable>();
        LoadTableFromAsset<ConquestObjectExcelTable>();
        LoadTableFromAsset<ConquestMapExcelTable>();
        LoadTableFromAsset<ConquestCameraSettingExcelTable>();
        LoadTableFromAsset<ConquestEventExcelTable>();
        LoadTableFromAsset<ConquestGroupBonusExcelTable>();
        LoadTableFromAsset<ConquestGroupBuffExcelTable>();
        LoadTableFromAsset<ConquestProgressResourceExcelTable>();
        LoadTableFromAsset<ConquestPlayGuideExcelTable>();
        LoadTableFromAsset<ConquestCalculateExcelTable>();
        LoadTableFromAsset<ConquestErosionExcelTable>();
        LoadTableFromAsset<ConquestUnexpectedEventExcelTable>();
        LoadTableFromAsset<ConquestErosionUnitExcelTable>();
        LoadTableFromAsset<ConquestRewardExcelTable>();
    }

    /// <summary>
    /// The choice of helper decides what a repeated key does. ToDictionary throws, so two tiles,
    /// units or objects with one Id stop the load, as do two ConquestCalculateExcel rows of one
    /// event. FirstBy and LastBy leave a single value for a key, and ListsBy gathers the rows of a
    /// key in a list.
    /// </summary>
    protected override void LoadDataFromTables()
    {
        conquestTileDictionary = DataManager.GetTable<ConquestTileExcelTable>().Rows().ToDictionary(row => row.Id);
        // Reads the dictionary filled just above, so it must stay after it; the object lookup by
        // several keys depends on conquestObjectDictionary in the same way.
        conquestTileDictByTileType = conquestTileDictionary.Values.ListsBy(row => row.TileType);
        conquestUnitDictionary = DataManager.GetTable<ConquestUnitExcelTable>().Rows().ToDictionary(row => row.Id);
        conquestObjectDictionary = DataManager.GetTable<ConquestObjectExcelTable>().Rows().ToDictionary(row => row.Id);
        conquestObjectDictByMultiKey = conquestObjectDictionary.Values.FirstBy(row =>
            (row.EventContentId, row.ConquestObjectType, row.StepIndex));
        conquestMapDictionary = DataManager.GetTable<ConquestMapExcelTable>().Rows().ListsBy(row => row.EventContentId);
        conquestCameraSettingDictionary = DataManager.GetTable<ConquestCameraSettingExcelTable>().Rows().LastBy(row => row.Id);
        // Kept as a list because the rows are gone through twice, for the dictionary and for the
        // set of main story ids.
        var events = DataManager.GetTable<ConquestEventExcelTable>().Rows().ToList();
        conquestEventDictionary = events.LastBy(row => row.EventContentId);
        mainStoryEventContentIds = [.. events.Select(row => row.MainStoryEventContentId).Where(id => id != 0)];
        conquestGroupBonusDictionary = DataManager.GetTable<ConquestGroupBonusExcelTable>().Rows()
            .LastBy(row => row.ConquestBonusId, row => new ConquestGroupBonusExcelData(row));
        conquestGroupBuffDictionary = DataManager.GetTable<ConquestGroupBuffExcelTable>().Rows().LastBy(row => row.ConquestBuffId);
        conquestProgressResourceListDict = DataManager.GetTable<ConquestProgressResourceExcelTable>().Rows()
            .ListsBy(row => (row.EventContentId, row.Group));
        // Sorted before it is grouped, so that the guides of an event come out in DisplayOrder;
        // sorting after the grouping would need a pass over every list.
        playGuideExcelDic = DataManager.GetTable<ConquestPlayGuideExcelTable>().Rows().Select(row => new EventContentPlayGuideInfo(row))
            .OrderBy(guide => guide.DisplayOrder)
            .ListsBy(guide => guide.EventContentId);
        calculateRewardDictionary = DataManager.GetTable<ConquestCalculateExcelTable>().Rows().ToDictionary(row => row.EventContentId);

        // The list makes each ConquestErosionExcelData once. Select is lazy, so without ToList the
        // three passes below would build separate objects for the same row and parse its
        // conditions again.
        var erosions = DataManager.GetTable<ConquestErosionExcelTable>().Rows().Select(row => new ConquestErosionExcelData(row)).ToList();
        erosionDictionary = erosions.FirstBy(erosion => erosion.Id);
        // An event may have one erosion of these types per step: two rows for event 10 and step 2
        // make ToDictionary throw. Mass erosions are filtered out first, so they may share a step.
        individualErosionDictionary = erosions.Where(erosion => erosion.ErosionType != ConquestErosionType.MassErosion)
            .ToDictionary(erosion => (erosion.EventContentId, erosion.StepIndex));
        // Starts from an empty dictionary, so a second load does not add to the containers of the
        // first. A container is made when the first mass erosion of its event turns up, so an
        // event without one has no entry.
        massErosionContainerDictByEventContentId = [];
        foreach (var erosion in erosions.Where(erosion => erosion.ErosionType == ConquestErosionType.MassErosion))
        {
            if (!massErosionContainerDictByEventContentId.TryGetValue(erosion.EventContentId, out var container))
                massErosionContainerDictByEventContentId[erosion.EventContentId] = container = new ConquestMassErosionContainer();
            container.AddErosionExcelData(erosion);
        }

        unexpectedEnemyDictionary = DataManager.GetTable<ConquestUnexpectedEventExcelTable>().Rows()
            .FirstBy(row => row.EventContentId, row => new ConquestUnexpectedEventExcelData(row));
        erosionUnitExcelByTilePresetId = DataManager.GetTable<ConquestErosionUnitExcelTable>().Rows().FirstBy(row => row.TilePrefabId);
        conquestRewardExcelDict = DataManager.GetTable<ConquestRewardExcelTable>().Rows().ListsBy(row => row.GroupId);
    }

    /// <summary>Each map is read once, however many steps it has.</summary>
    public override void DataPreprocessing()
    {
        // Maps already met, by name, for the length of this call. The value may be null: with an
        // empty RawDataPath no map is read, and the null is remembered like a map.
        var maps = new Dictionary<string, ConquestTileMap?>();
        // ConvertAll and ToDictionary both run at once, so the cache is filled in row order and
        // the list of an event keeps the order of its rows.
        conquestMapExcelDataDictionary = conquestMapDictionary.ToDictionary(pair => pair.Key, pair => pair.Value.ConvertAll(row =>
        {
            // Tests whether the name is known, not whether the map is non-null. If three rows name
            // the same map, the first reads it and the other two get that same ConquestTileMap
            // object, so a change made through one step shows in all three.
            if (maps.TryGetValue(row.ConquestMap, out var map))
                return new ConquestMapExcelData(row, map);
            var step = new ConquestMapExcelData(row, RawDataPath);
            maps.Add(step.ConquestTileMapName, step.ConquestTileMap);
            return step;
        }));
        // Flattens the lists just built, so it must come after them.
        conquestMapExcelDataByMultiKey = conquestMapExcelDataDictionary.Values.SelectMany(steps => steps)
            .FirstBy(step => (step.EventContentId, step.MapDifficulty, step.StepIndex));
    }

    // Events.

    public IEnumerable<ConquestEventExcel> GetAllConquestEventExcels() => conquestEventDictionary.Values;

    public IEnumerable<ConquestCalculateExcel> GetAllConquestCalculateExcels() => calculateRewardDictionary.Values;

    public bool TryGetConquestEventExcel(long eventContentId, out ConquestEventExcel excel) =>
        conquestEventDictionary.TryGetValue(eventContentId, out excel);

    public bool IsMainStoryEventContentId(long eventContentId) => mainStoryEventContentIds.Contains(eventContentId);

    /// <summary>
    /// Goes the opposite way to a lookup by key: it searches the events for the one that names the
    /// given id as its main story event, and returns that event's own id. If event 30 has
    /// MainStoryEventContentId 12, asking for 12 gives 30.
    /// </summary>
    public bool TryGetParentEventId(long eventContentId, out long parentEventContentId)
    {
        // FirstOrDefault gives a default row when nothing matches, and IsEmpty tells that apart
        // from a real one; the out value is then 0.
        var parent = conquestEventDictionary.Values.FirstOrDefault(row => row.MainStoryEventContentId == eventContentId);
        parentEventContentId = parent.IsEmpty ? 0 : parent.EventContentId;
        return !parent.IsEmpty;
    }

    /// <summary>
    /// Hands out the stored list itself, so a caller that sorts or changes it changes what later
    /// callers get.
    /// </summary>
    public bool TryGetPlayGuide(long eventContentId, [NotNullWhen(true)] out List<EventContentPlayGuideInfo>? list) =>
        playGuideExcelDic.TryGetValue(eventContentId, out list);

    public bool TryGetCalculateRewardExcel(long eventContentId, out ConquestCalculateExcel excel) =>
        calculateRewardDictionary.TryGetValue(eventContentId, out excel);

    /// <summary>One of the group's pictures and lines, by chance.</summary>
    public bool TryGetConquestProgressResource(long eventContentId, ConquestProgressType type, out ConquestProgressResourceExcel excel)
    {
        // The group of the row is the progress type. A key exists because at least one row had it,
        // so a list that is found has something to draw from, and rows is null just when found is
        // false.
        var found = conquestProgressResourceListDict.TryGetValue((eventContentId, type), out var rows);
        excel = found ? rows![random.Next(rows.Count)] : default;
        return found;
    }

    // Tiles, units and objects.

    public ConquestTileExcel? GetConquestTileExcel(long uniqueId) => conquestTileDictionary.Optional(uniqueId);

    public ConquestUnitExcel? GetUnit(long uniqueId) => conquestUnitDictionary.Optional(uniqueId);

    public ConquestObjectExcel? GetConquestObject(long uniqueId) => conquestObjectDictionary.Optional(uniqueId);

    /// <summary>
    /// Copies the values into a new list on each call, so callers may change the list without
    /// touching the dictionary.
    /// </summary>
    public List<ConquestTileExcel> GetAllConquestTile() => [.. conquestTileDictionary.Values];

    public List<ConquestObjectExcel> GetAllConquestObject() => [.. conquestObjectDictionary.Values];

    public bool TryGetUnitExcel(long uniqueId, out ConquestUnitExcel excel) => conquestUnitDictionary.TryGetValue(uniqueId, out excel);

    public bool TryGetConquestObjectExcel(long uniqueId, out ConquestObjectExcel excel) =>
        conquestObjectDictionary.TryGetValue(uniqueId, out excel);

    public bool TryGetConquestObjectExcelByMultiKey(long eventContentId, ConquestObjectType objectType, int step,
        out ConquestObjectExcel excel) =>
        conquestObjectDictByMultiKey.TryGetValue((eventContentId, objectType, step), out excel);

    /// <summary>A rerun uses the tiles of the event that it reruns.</summary>
    public IEnumerable<ConquestTileExcel>? GetConquestTileByTileType(long eventContentId, ConquestTileType tileType)
    {
        // Falls back to the given id when EventContentData is not there, when the event has no
        // conquest season, or when the season's OriginalEventContentId is 0. If event 25 is a
        // rerun of event 10, target is 10, and asking for 10 itself also gives 10.
        var target = DataManager.Get<EventContentData>() is EventContentData events
            && events.TryGetSeasonInfo(eventContentId, EventContentType.Conquest, out var season)
            && season.OriginalEventContentId != 0 ? season.OriginalEventContentId : eventContentId;
        // Null means that no tile at all has this type; an empty sequence means that such tiles
        // exist but belong to other events. The filter is lazy and runs again each time the result
        // is gone through.
        return conquestTileDictByTileType.GetValueOrDefault(tileType)?.Where(row => row.EventId == target);
    }

    public bool TryGetConquestCameraSettingData(long cameraSettingId, out ConquestCameraSettingExcel excel) =>
        conquestCameraSettingDictionary.TryGetValue(cameraSettingId, out excel);

    public bool TryGetConquestGroupBonus(long conquestBonusId, [NotNullWhen(true)] out ConquestGroupBonusExcelData? data) =>
        conquestGroupBonusDictionary.TryGetValue(conquestBonusId, out data);

    public bool TryGetConquestGroupBuff(long conquestBuffId, out ConquestGroupBuffExcel excel) =>
        conquestGroupBuffDictionary.TryGetValue(conquestBuffId, out excel);

    public bool TryGetConquestGroupBuffByConquestUnit(long unitId, out ConquestGroupBuffExcel excel)
    {
        // Set beforehand because an unknown unit ends the expression below before the buff lookup
        // could assign excel.
        excel = default;
        return TryGetUnitExcel(unitId, out var unit) && TryGetConquestGroupBuff(unit.GroupBuffId, out excel);
    }

    // Steps.

    public Dictionary<StageDifficulty, List<ConquestMapExcelData>>? GetDifficultyToMapExcelData(long eventContentId) =>
        conquestMapExcelDataDictionary.GetValueOrDefault(eventContentId)?.ListsBy(step => step.MapDifficulty);

    /// <summary>
    /// Gives the stored list of the event, with the steps of all its difficulties mixed in row
    /// order.
    /// </summary>
    public bool TryGetAllConquestMapExcelData(long eventContentId, [NotNullWhen(true)] out List<ConquestMapExcelData>? list) =>
        conquestMapExcelDataDictionary.TryGetValue(eventContentId, out list);

    public bool TryGetConquestMapExcelData(long eventContentId, StageDifficulty difficulty,
        [NotNullWhen(true)] out ConquestMapExcelData? data)
    {
        // Find stops at the first step of this difficulty in row order. Nothing sorts by StepIndex
        // here, so use TryGetConquestMapExcel when a certain step is wanted.
        data = conquestMapExcelDataDictionary.GetValueOrDefault(eventContentId)?.Find(step => step.MapDifficulty == difficulty);
        return data != null;
    }

    public bool TryGetConquestMapExcel(long eventContentId, StageDifficulty difficulty, int step,
        [NotNullWhen(true)] out ConquestMapExcelData? data) =>
        conquestMapExcelDataByMultiKey.TryGetValue((eventContentId, difficulty, step), out data);

    public bool TryGetFirstStepMapExcelOnSameMap(ConquestMapExcelData data, [NotNullWhen(true)] out ConquestMapExcelData? first)
    {
        // Matches on event and map name, then takes the lowest StepIndex. For steps 3, 4 and 5 on
        // one map it gives step 3, also when data is step 3 itself. MinBy returns null when
        // nothing matches, as for an unknown event.
        first = conquestMapExcelDataDictionary.GetValueOrDefault(data.EventContentId)?.Where(step =>
            step.ConquestTileMapName == data.ConquestTileMapName).MinBy(step => step.StepIndex);
        return first != null;
    }

    public bool TryGetNextStepMapExcelOnSameMap(long eventContentId, StageDifficulty difficulty, string mapName, int step,
        [NotNullWhen(true)] out ConquestMapExcelData? data)
    {
        // The next step has to exist and lie on the named map. If steps 1 and 2 use map A and step
        // 3 uses map B, asking from step 1 with A gives step 2, and asking from step 2 gives
        // false.
        data = TryGetConquestMapExcel(eventContentId, difficulty, step + 1, out var next) && next.ConquestTileMapName == mapName ? next
            : null;
        return data != null;
    }

    // Enemies that come back.

    public bool TryGetErosionExcel(long erosionId, [NotNullWhen(true)] out ConquestErosionExcelData? data) =>
        erosionDictionary.TryGetValue(erosionId, out data);

    public bool TryGetMassErosionExcelByEventContentId(long eventContentId,
        [NotNullWhen(true)] out ConquestMassErosionContainer? container) =>
        massErosionContainerDictByEventContentId.TryGetValue(eventContentId, out container);

    /// <summary>
    /// Finds nothing for a mass erosion, even if its row carries this step; those are reached
    /// through the container of the event.
    /// </summary>
    public bool TryGetIndividualErosionExcel(long eventContentId, int step, [NotNullWhen(true)] out ConquestErosionExcelData? data) =>
        individualErosionDictionary.TryGetValue((eventContentId, step), out data);

    public bool TryGetErosionUnitExcel(long tilePresetId, out ConquestErosionUnitExcel excel) =>
        erosionUnitExcelByTilePresetId.TryGetValue(tilePresetId, out excel);

    /// <summary>
    /// Succeeds when the erosion, the row for the tile and the unit itself are all found. The
    /// rotation lookup below does not check the unit table, so it can succeed where this one fails.
    /// </summary>
    public bool TryGetConquestUnitExcelByErosionId(long tilePresetId, long erosionId, out ConquestUnitExcel excel)
    {
        excel = default;
        return FindErosionUnit(tilePresetId, erosionId) is { } unit && TryGetUnitExcel(unit.Id, out excel);
    }

    public bool TryGetErosionUnitRotation(long tilePresetId, long erosionId, out float rotation)
    {
        var unit = FindErosionUnit(tilePresetId, erosionId);
        // A rotation of 0 is also a valid angle, so the return value, not the number, tells
        // whether a unit was found.
        rotation = unit?.Rotation ?? 0;
        return unit != null;
    }

    /// <summary>
    /// Joins the two tables: the erosion decides the kind, and the row for the tile has one unit
    /// and one rotation for each kind. With unit 501 at 90 for mass and 502 at 180 for individual,
    /// a mass erosion id gives (501, 90). An unknown erosion, a tile without a row or any other
    /// type gives null.
    /// </summary>
    private (long Id, float Rotation)? FindErosionUnit(long tilePresetId, long erosionId) =>
        !TryGetErosionExcel(erosionId, out var erosion) || !TryGetErosionUnitExcel(tilePresetId, out var row) ? null
        : erosion.ErosionType switch
        {
            ConquestErosionType.MassErosion => (row.MassErosionUnitId, row.MassErosionUnitRotationY),
            ConquestErosionType.IndividualErosion => (row.IndividualErosionUnitId, row.IndividualErosionUnitRotationY),
            _ => null,
        };

    public bool TryGetUnexpectedEnemyExcel(long eventContentId, [NotNullWhen(true)] out ConquestUnexpectedEventExcelData? data) =>
        unexpectedEnemyDictionary.TryGetValue(eventContentId, out data);

    // Rewards.

    public bool TryGetConquestRewardExcelList(long rewardGroupId, [NotNullWhen(true)] out List<ConquestRewardExcel>? list) =>
        conquestRewardExcelDict.TryGetValue(rewardGroupId, out list);

    /// <summary>
    /// The result tells whether the reward group exists, not whether anything is displayed. A group
    /// of three rows with one displayed gives true and one entry; with none displayed it gives true
    /// and an empty list.
    /// </summary>
    public bool TryGetConquestDisplayedStageRewardParcelInfo(long rewardGroupId, out List<(ParcelInfo Parcel, RewardTag Tag)> list)
    {
        var found = TryGetConquestRewardExcelList(rewardGroupId, out var rewards);
        // A missing group leaves rewards null, which is read as empty here, so list is never null.
        list = [.. (rewards ?? []).Where(row => row.IsDisplayed)
            .Select(row => (new ParcelInfo(row.RewardParcelType, row.RewardId, row.RewardAmount), row.RewardTag))];
        return found;
    }
}
