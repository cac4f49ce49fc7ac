/*
 * Gathers the rows of six text tables into one dictionary by key hash, so that a text is found
 * without knowing its table. Of the two overrides, one loads the tables and the other fills the
 * dictionaries from them. A lookup by string hashes the key first, then takes the text in
 * GameSetting's language, breaks its lines and hands it to LocalizeService. Error levels stand in
 * a second dictionary, filled from the error table alone.
 */
namespace Zorv.Data;

/// One text in both languages, by the hash of its key.
public readonly record struct LocalizeInfo(uint Key, string? Kr, string? Jp)
{
    public string GetText(Language language) => (language switch
    {
        Language.Jp => Jp,
        Language.Kr => Kr,
        _ => null,
    }) ?? "";
}

/// The general texts. A later table wins over an earlier one with the same key.
public class LocalizeData : DataBase
{
    private Dictionary<uint, LocalizeInfo> dic = [];
    private Dictionary<uint, WebAPIErrorLevel> errorLevelDic = [];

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
        // Fresh dictionaries let this run again: with the old errorLevelDic, error keys from the
        // earlier run would count as duplicates and throw.
        dic = [];
        errorLevelDic = [];
        foreach (var row in DataManager.GetTable<LocalizeCodeExcelTable>().Rows())
            Add(row.Key, row.Kr, row.Jp);
        foreach (var row in DataManager.GetTable<LocalizeOperatorExcelTable>().Rows())
            Add(row.Key, row.Kr, row.Jp);
        foreach (var row in DataManager.GetTable<LocalizePrefabExcelTable>().Rows())
            Add(row.Key, row.Kr, row.Jp);
        foreach (var row in DataManager.GetTable<LocalizeErrorExcelTable>().Rows())
        {
            var key = row.Key;
            Add(key, row.Kr, row.Jp);
            // Only a key repeated within the error table fails here; one shared with another table
            // merely has its text replaced in dic.
            if (!errorLevelDic.TryAdd(key, row.ErrorLevel))
                throw new DataException($"LocalizeErrorExcel : the key {key} stands twice");
        }
        foreach (var row in DataManager.GetTable<LocalizeInformationExcelTable>().Rows())
            Add(row.Key, row.Kr, row.Jp);
        foreach (var row in DataManager.GetTable<LocalizeScenarioExcelTable>().Rows())
            Add(row.Key, row.Kr, row.Jp);

        void Add(uint key, string kr, string jp) => dic[key] = new LocalizeInfo(key, kr, jp);
    }

    public bool HasData(string key) => HasData(XXHashService.CalculateHash(key));

    public bool HasData(uint xxHash) => dic.ContainsKey(xxHash);

    /// The key itself when there is no such text.
    public string GetText(string? key) => dic.TryGetValue(XXHashService.CalculateHash(key), out var info) ? GetText(info, GameSetting.Language) : key ?? "";

    /// <summary>
    /// An unknown hash comes back as its decimal digits. A known entry whose text is null in the
    /// current language doesn't fall back: it counts as empty.
    /// </summary>
    public string GetText(uint xxHash) => dic.TryGetValue(xxHash, out var info) ? GetText(info, GameSetting.Language) : $"{xxHash}";

    public bool TryGetErrorLevel(string key, out WebAPIErrorLevel errorLevel) => errorLevelDic.TryGetValue(XXHashService.CalculateHash(key), out errorLevel);

    /// <summary>
    /// Lines are broken before Replace runs, so a backslash that Replace brings in is not turned
    /// into a line break.
    /// </summary>
    internal static string GetText(LocalizeInfo local, Language language) => LocalizeService.Replace(BreakLines(local.GetText(language)));

    /// Tables write a line break as "\n", or as a lone backslash.
    internal static string BreakLines(string text) => text.Contains('\\') ? text.Replace("\\n", "\n").Replace('\\', '\n') : text;
}
