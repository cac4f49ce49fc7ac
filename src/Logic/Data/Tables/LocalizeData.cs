/*
 * Fills the text dictionary inherited from LocalizeTexts from six tables, and keeps beside it the
 * error level of each server error under the same key hash.
 */
namespace Zorv.Data;

/// <summary>The general texts: labels, popups, server errors, scenarios.</summary>
public class LocalizeData : LocalizeTexts
{
    private readonly Dictionary<uint, WebAPIErrorLevel> errorLevelDic = [];

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<LocalizeCodeExcelTable>();
        LoadTableFromAsset<LocalizeErrorExcelTable>();
        LoadTableFromAsset<LocalizeInformationExcelTable>();
        LoadTableFromAsset<LocalizeOperatorExcelTable>();
        LoadTableFromAsset<LocalizePrefabExcelTable>();
        LoadTableFromAsset<LocalizeScenarioExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        Clear();
        errorLevelDic.Clear();
        // Kept in a variable because the table is read twice, once for its texts and once for its
        // levels.
        var errors = DataManager.GetTable<LocalizeErrorExcelTable>();
        // The order of these calls decides which text wins when tables share a key: scenarios come
        // last and override the others.
        Add(DataManager.GetTable<LocalizeCodeExcelTable>());
        Add(DataManager.GetTable<LocalizeOperatorExcelTable>());
        Add(DataManager.GetTable<LocalizePrefabExcelTable>());
        Add(errors);
        Add(DataManager.GetTable<LocalizeInformationExcelTable>());
        Add(DataManager.GetTable<LocalizeScenarioExcelTable>());
        foreach (var row in errors.Rows())
            if (!errorLevelDic.TryAdd(row.Key, row.ErrorLevel))
                throw new DataException($"LocalizeErrorExcel : the key {row.Key} stands twice");
    }

    /// <summary>
    /// Hashes the key just as the text lookup does, so one key string finds both message and level.
    /// </summary>
    public bool TryGetErrorLevel(string key, out WebAPIErrorLevel errorLevel) =>
        errorLevelDic.TryGetValue(XXHashService.CalculateHash(key), out errorLevel);
}
