/*
 * Four separate lookups, each over one table of its own: obstacle stats by name, operator lines by
 * id, group or condition, formation places by group, and the fixed teams that a stage lends. They
 * share no state, and each is filled by its LoadDataFromTables. They differ on a miss: obstacle
 * stats log an error and return null, operator lookups return null or an empty sequence, and
 * formations and GetData throw.
 */
namespace Zorv.Data;

public class ObstacleData : DataBase
{
    /// <summary>
    /// StringID is matched against the hash of the stat's name, so names are never stored here. Two
    /// rows with the same StringID stop the load.
    /// </summary>
    private Dictionary<uint, ObstacleStatExcel> statDic = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<ObstacleStatExcelTable>();

    protected override void LoadDataFromTables() =>
        statDic = DataManager.GetTable<ObstacleStatExcelTable>().Rows().ToDictionary(row => row.StringID);

    public ObstacleStatExcel? GetStatExcel(string statID)
    {
        // The caller passes the readable name, which is hashed to find the row. A miss is logged
        // with that name, since the hash alone would tell a reader nothing.
        if (statDic.Optional(XXHashService.CalculateHash(statID)) is ObstacleStatExcel row)
            return row;
        Log.Error("Not Have ObstacleStatExcel UniqueName = " + statID);
        return null;
    }
}

/// <summary>What the operator says over the radio.</summary>
public class OperatorData : DataBase
{
    private Dictionary<long, OperatorExcel> operatorDic = [];
    private Dictionary<string, List<OperatorExcel>> operatorGroups = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<OperatorExcelTable>();

    protected override void LoadDataFromTables()
    {
        operatorDic = DataManager.GetTable<OperatorExcelTable>().Rows().ToDictionary(row => row.UniqueId);
        // Built from operatorDic, so it must be filled second.
        operatorGroups = operatorDic.Values.ListsBy(row => row.GroupId);
    }

    public string? GetCombatEventTextLocalizeKey(long tableId) =>
        operatorDic.TryGetValue(tableId, out var row) ? row.TextLocalizeKey : null;

    public List<OperatorExcel>? GetOperatorExcelGroup(string groupId) => operatorGroups.GetValueOrDefault(groupId);

    /// <summary>
    /// Lines come in the order of OutputSequence, and equal values keep the order in which they
    /// were met. The query is deferred, so each pass filters and sorts again.
    /// </summary>
    public IEnumerable<OperatorExcel> GetOperatorExcelsFromCondition(OperatorCondition condition) =>
        operatorDic.Values.Where(row => row.OperatorCondition == condition).OrderBy(row => row.OutputSequence);

    public override bool ValidateExcel()
    {
        foreach (var id in operatorDic.Keys)
            DataValidator.ValidateCheckRelation(operatorDic, id, "not found unique id when check OperatorExcel.UniqueId");
        return true;
    }
}

/// <summary>Where combatants stand beside each other.</summary>
public class FormationData : DataBase
{
    /// <summary>
    /// As a record struct it compares by value: a newly made key with the same GroupId finds the
    /// row.
    /// </summary>
    public readonly record struct FormationLocationKey(long GroupId)
    {
        /// <summary>
        /// Gives the bare number in messages, as in "There is no formation 5.", in place of the
        /// record's default text.
        /// </summary>
        public override string ToString() => $"{GroupId}";
    }

    private Dictionary<FormationLocationKey, FormationLocationExcel> locationDic = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<FormationLocationExcelTable>();

    protected override void LoadDataFromTables() =>
        locationDic = DataManager.GetTable<FormationLocationExcelTable>().Rows().ToDictionary(row => new FormationLocationKey(row.GroupID));

    public FormationLocationExcel GetLocationExcel(FormationLocationKey key) =>
        locationDic.TryGetValue(key, out var row) ? row : throw new KeyNotFoundException($"There is no formation {key}.");

    public Dictionary<FormationLocationKey, FormationLocationExcel>.Enumerator GetLocationEnumerator() => locationDic.GetEnumerator();
}

/// <summary>Teams that a stage lends instead of the player's own.</summary>
public class FixedEchelonSettingData : DataBase
{
    /// <summary>
    /// Rows with the id 0 are left out, so several of them can't collide as duplicate keys.
    /// </summary>
    private Dictionary<long, FixedEchelonSettingExcel> fixedEchelonSettingTable = [];
    private Dictionary<long, HashSet<long>> fixedEchelonCharacterIds = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<FixedEchelonSettingExcelTable>();

    protected override void LoadDataFromTables()
    {
        fixedEchelonSettingTable = DataManager.GetTable<FixedEchelonSettingExcelTable>().Rows().Where(row => row.FixedEchelonID != 0)
            .ToDictionary(row => row.FixedEchelonID);
        // Joins main and support characters into one set without zeros or repeats: main 5, 0, 7
        // and support 7, 9 give 5, 7 and 9. It derives from the table above, so that has to be
        // filled first.
        fixedEchelonCharacterIds = fixedEchelonSettingTable.ToDictionary(entry => entry.Key,
            entry => entry.Value.GetMainCharacterIDArray().Concat(entry.Value.GetSupportCharacterIDArray()).Where(id => id != 0)
            .ToHashSet());
    }

    /// <summary>
    /// Returns the live dictionary, not a copy. Changing it would also change GetData, but not the
    /// character sets, which are computed once at load.
    /// </summary>
    public Dictionary<long, FixedEchelonSettingExcel> GetFixedEchelonSettingTable() => fixedEchelonSettingTable;

    /// <summary>
    /// Throws KeyNotFoundException for an unknown id, and for 0, which is never loaded.
    /// </summary>
    public FixedEchelonSettingExcel GetData(long fixedEchelonID) => fixedEchelonSettingTable[fixedEchelonID];

    public bool TryGetFixedEchelonCharacterIds(long fixedEchelonId, out HashSet<long>? characterIds) =>
        fixedEchelonCharacterIds.TryGetValue(fixedEchelonId, out characterIds);

    public override bool ValidateExcel()
    {
        foreach (var row in fixedEchelonSettingTable.Values)
        {
            DataValidator.Validate_AddUniqueId(this, row.FixedEchelonID);
            // Zeros are skipped, as they name no character and would be checked as a parcel with
            // the id 0.
            foreach (var id in row.GetMainCharacterIDArray().Where(id => id != 0))
                DataValidator.ValidateParcel(ParcelType.Character, id, "FixedEchelonSettingExcel");
        }
        return true;
    }
}
