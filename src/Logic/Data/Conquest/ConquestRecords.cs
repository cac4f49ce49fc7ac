/*
 * Wraps single rows of the conquest tables in objects that are easier to ask: map steps, erosions,
 * group bonuses and unexpected enemies. The constructors do the work once, turning parallel arrays
 * and numbered columns into lists and dictionaries, and the methods then just look things up.
 * Steps and erosions both have their conditions parsed by ConquestCondition.Read and index them by
 * class. ConquestMassErosionContainer starts empty and is filled through AddErosionExcelData.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Data;

/// <summary>One step on a map of the conquest.</summary>
public class ConquestMapExcelData
{
    private readonly ConquestMapExcel excelData;
    /// <summary>
    /// The same condition objects are indexed twice: here by the Type value they report, and below
    /// by their C# class, which serves the generic lookup.
    /// </summary>
    private readonly Dictionary<ConquestConditionType, List<ConquestCondition>> _openConditionByType;
    private readonly Dictionary<Type, List<ConquestCondition>> _openConditionByRealType;

    /// <summary>
    /// Leaves ConquestTileMap null. The other two constructors run this one first and then set the
    /// map, so the name of the map is known by then.
    /// </summary>
    public ConquestMapExcelData(ConquestMapExcel row)
    {
        excelData = row;
        EventContentId = row.EventContentId;
        MapDifficulty = row.MapDifficulty;
        StepIndex = row.StepIndex;
        ConquestTileMapName = row.ConquestMap;
        ConquestTileMapHash = XXHashService.CalculateHash64(ConquestTileMapName);
        // The text names the table and the key of the row, such as ConquestMapExcel 10/Normal/3.
        // It is built from the properties, so these have to be assigned before this line.
        var conditions = ConquestCondition.Read($"ConquestMapExcel {EventContentId}/{MapDifficulty}/{StepIndex}", EventContentId,
            MapDifficulty, StepIndex, row.GetStepOpenConditionTypeArray(), row.GetStepOpenConditionParameterArray());
        OpenConditions = conditions;
        _openConditionByType = conditions.ListsBy(condition => condition.Type);
        _openConditionByRealType = conditions.ListsBy(condition => condition.GetType());
    }

    public ConquestMapExcelData(ConquestMapExcel row, ConquestTileMap? tileMap) : this(row) => ConquestTileMap = tileMap;

    /// <summary>
    /// With a null or empty root nothing is read and ConquestTileMap stays null. Otherwise the map
    /// is loaded during construction, which is why DataPreprocessing takes this path once per map
    /// name and hands the result to the other steps.
    /// </summary>
    public ConquestMapExcelData(ConquestMapExcel row, string rawDataRoot) : this(row)
    {
        if (!string.IsNullOrEmpty(rawDataRoot))
            ConquestTileMap = ConquestTileMap.LoadMapData(RawMaps.PathOf(rawDataRoot, "ConquestMap", ConquestTileMapName),
                ConquestTileMapName);
    }

    public long EventContentId { get; }
    public StageDifficulty MapDifficulty { get; }
    public long StepIndex { get; }
    public string ConquestTileMapName { get; }
    public ulong ConquestTileMapHash { get; }
    public IEnumerable<ConquestCondition> OpenConditions { get; }
    public ConquestTileMap? ConquestTileMap { get; }
    public string MapGoalLocalize => excelData.MapGoalLocalize;
    public string StepGoalLocalize => excelData.StepGoalLocalize;
    public string StepNameLocalize => excelData.StepNameLocalize;
    public string ConquestMapBG => excelData.ConquestMapBG;
    public long StepEnterScenarioGroupId => excelData.StepEnterScenarioGroupId;
    public long CameraSettingId => excelData.CameraSettingId;

    public bool TryGetStepOpenCondition(ConquestConditionType type, [NotNullWhen(true)] out List<ConquestCondition>? conditions) =>
        _openConditionByType.TryGetValue(type, out conditions);

    /// <summary>
    /// Looks for exactly the class T, because the index is keyed by GetType. Asking for a base
    /// class does not find conditions of classes derived from it. The cast cannot fail, as each
    /// entry under the key is a T.
    /// </summary>
    public bool TryGetStepOpenCondition<T>([NotNullWhen(true)] out IEnumerable<T>? conditions) where T : ConquestCondition
    {
        conditions = _openConditionByRealType.GetValueOrDefault(typeof(T))?.Cast<T>();
        return conditions != null;
    }
}

/// <summary>Enemies that advance: in one step, or over a whole event in phases.</summary>
public class ConquestErosionExcelData
{
    private readonly Dictionary<Type, List<ConquestCondition>> _openConditionByType;

    public ConquestErosionExcelData(ConquestErosionExcel row)
    {
        // Id, EventContentId and StepIndex must be set before the first call of Read below, since
        // that local function takes them from the properties and not from the row.
        Id = row.Id;
        EventContentId = row.EventContentId;
        ConquestRewardId = row.ConquestRewardId;
        ErosionType = row.ErosionType;
        PhaseIndex = row.Phase;
        StepIndex = row.StepIndex;
        UsePhaseAlarm = row.PhaseAlarm;
        BattleConditionParcel = new ParcelInfo(row.ErosionBattleConditionParcelType, row.ErosionBattleConditionParcelUniqueId,
            row.ErosionBattleConditionParcelAmount);
        // Two separate sets are parsed: those that start the phase and those for the time before
        // it is exposed. Just the first set is indexed, so TryGetPhaseOpenCondition never returns
        // an alarm condition.
        OpenConditions = Read(row.GetPhaseStartConditionTypeArray(), row.GetPhaseStartConditionParameterArray());
        AlarmConditions = Read(row.GetPhaseBeforeExposeConditionTypeArray(), row.GetPhaseBeforeExposeConditionParameterArray());
        _openConditionByType = OpenConditions.ListsBy(condition => condition.GetType());

        // This constructor takes no difficulty from the row, so the conditions are read with
        // Normal throughout.
        List<ConquestCondition> Read(ConquestConditionType[] types, string[] parameters) =>
            ConquestCondition.Read($"ConquestErosionExcel {Id}", EventContentId, StageDifficulty.Normal, StepIndex, types, parameters);
    }

    public long Id { get; }
    public long EventContentId { get; }
    public long ConquestRewardId { get; }
    public ConquestErosionType ErosionType { get; }
    public long PhaseIndex { get; }
    public long StepIndex { get; }
    public bool UsePhaseAlarm { get; }
    public ParcelInfo BattleConditionParcel { get; }
    public List<ConquestCondition> OpenConditions { get; }
    public List<ConquestCondition> AlarmConditions { get; }

    /// <summary>
    /// Matches the exact class T, like the generic lookup for map steps, and gives false when the
    /// phase has no condition of that class.
    /// </summary>
    public bool TryGetPhaseOpenCondition<T>([NotNullWhen(true)] out IEnumerable<T>? conditions) where T : ConquestCondition
    {
        conditions = _openConditionByType.GetValueOrDefault(typeof(T))?.Cast<T>();
        return conditions != null;
    }
}

/// <summary>The erosions of a whole event. The first of an id, and of a phase, stays.</summary>
public class ConquestMassErosionContainer
{
    public Dictionary<long, ConquestErosionExcelData> MassErosionDataById { get; } = [];
    public Dictionary<long, ConquestErosionExcelData> MassErosionDataByPhase { get; } = [];
    public IEnumerable<ConquestErosionExcelData> MassErosionDatas => MassErosionDataById.Values;

    /// <summary>
    /// The two dictionaries are filled independently. If ids 1 and 2 both have phase 1, both are
    /// found by id and listed in MassErosionDatas, but phase 1 leads to id 1, which was added
    /// first.
    /// </summary>
    public void AddErosionExcelData(ConquestErosionExcelData data)
    {
        MassErosionDataById.TryAdd(data.Id, data);
        MassErosionDataByPhase.TryAdd(data.PhaseIndex, data);
    }
}

/// <summary>What a tile gives on top for students of certain schools.</summary>
public class ConquestGroupBonusExcelData(ConquestGroupBonusExcel row)
{
    public long ConquestBonusId { get; } = row.ConquestBonusId;
    public uint RecommendLocalizeEtcId { get; } = row.RecommandLocalizeEtcId;
    public School[] Schools { get; } = row.GetSchoolArray();
    /// <summary>
    /// The columns run in parallel: index i of the parcel types belongs to index i of the ids and
    /// of the three pairs of count and percentage, so every type needs its entry in the other
    /// columns.
    /// </summary>
    public ConquestGroupBonusElement[] BonusElements { get; } = [.. row.GetBonusParcelTypeArray()
        .Select((type, i) => new ConquestGroupBonusElement(type, row.BonusId(i),
        (row.BonusCharacterCount1(i), row.BonusPercentage1(i)), (row.BonusCharacterCount2(i), row.BonusPercentage2(i)),
        (row.BonusCharacterCount3(i), row.BonusPercentage3(i))))];

    /// <summary>How many of a team count.</summary>
    public int CountHelpers(IEnumerable<School> team) => team.Count(Schools.Contains);

    /// <summary>
    /// One bonus with the levels at which it grows, given as pairs of a student count and a
    /// percentage.
    /// </summary>
    public class ConquestGroupBonusElement(ParcelType bonusParcelType, long bonusParcelId, params (int Count, long Percentage)[] bonuses)
    {
        public ParcelType BonusParcelType { get; } = bonusParcelType;
        public long BonusParcelId { get; } = bonusParcelId;

        /// <summary>
        /// Levels with a count of 0 are unused columns and are dropped. Left in, they would be
        /// reached by any team, even one with no matching student.
        /// </summary>
        public List<(int StudentCount, BasisPoint Bonus)> BonusCharacterCountAndPercentages { get; } =
            [.. bonuses.Where(bonus => bonus.Count != 0).Select(bonus => (bonus.Count, new BasisPoint(bonus.Percentage)))];

        /// <summary>The bonus for the highest number that the students reach; nothing below the lowest.</summary>
        public (int StudentCount, BasisPoint Bonus) GetMaxBonusWithStudentCount(int studentCount) =>
            BonusCharacterCountAndPercentages.Where(bonus => studentCount >= bonus.StudentCount).DefaultIfEmpty()
            .MaxBy(bonus => bonus.StudentCount);
    }
}

/// <summary>Enemies that may appear during a step.</summary>
public class ConquestUnexpectedEventExcelData
{
    /// <summary>
    /// Cuts the flat list of units into blocks of UnitCountPerStep. With 7 units and 3 per step
    /// there are 7 / 3 = 2 steps: step 0 takes indexes 0 to 2 and step 1 takes 3 to 5. A count of 0
    /// or less gives no steps and avoids a division by zero.
    /// </summary>
    public ConquestUnexpectedEventExcelData(ConquestUnexpectedEventExcel row)
    {
        ConditionType = row.UnexpectedEventConditionType;
        ConditionUniqueId = row.UnexpectedEventConditionUniqueId;
        ConditionAmount = row.UnexpectedEventConditionAmount;
        DailyLimitCount = row.UnexpectedEventOccurDailyLimitCount;
        UnitCountPerStep = row.UnitCountPerStep;
        // A last step that lacks units is left out.
        var steps = UnitCountPerStep > 0 ? row.UnexpectedEventUnitIdLength / UnitCountPerStep : 0;
        // Steps are numbered from 0 here. Prefab and unit id are read at the same index, so the
        // two columns have to be equally ordered.
        for (var step = 0; step < steps; step++)
            UnexpectedEventUnitInfoByStep.Add(step, [.. Enumerable.Range(step * UnitCountPerStep, UnitCountPerStep)
                .Select(i => new ConquestUnexpectedEventUnitData(row.UnexpectedEventPrefab(i), row.UnexpectedEventUnitId(i)))]);
        // Built from the steps and not from the row, so units outside a full step are missing here
        // as well.
        UnexpectedEventUnitInfos = [.. UnexpectedEventUnitInfoByStep.Values.SelectMany(units => units)];
    }

    public ParcelType ConditionType { get; }
    public long ConditionUniqueId { get; }
    public long ConditionAmount { get; }
    public long DailyLimitCount { get; }
    public int UnitCountPerStep { get; }
    public Dictionary<int, List<ConquestUnexpectedEventUnitData>> UnexpectedEventUnitInfoByStep { get; } = [];
    public List<ConquestUnexpectedEventUnitData> UnexpectedEventUnitInfos { get; }
}

public class ConquestUnexpectedEventUnitData(string unexpectedEventPrefab, long unexpectedEventUnitId)
{
    public string UnexpectedEventPrefab { get; } = unexpectedEventPrefab;
    public long UnexpectedEventUnitId { get; } = unexpectedEventUnitId;
}
