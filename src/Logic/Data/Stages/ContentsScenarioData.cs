/*
 * Indexes one table three ways: by hashed name, by scenario id and by content type, all rebuilt
 * together on load.
 */
namespace Zorv.Data;

/// <summary>The stories that a mode plays at a fixed moment, by the hash of the moment's name.</summary>
public class ContentsScenarioData : DataBase
{
    private Dictionary<uint, ContentsScenarioExcel> table = [];
    private Dictionary<long, ContentsScenarioExcel> byScenario = [];

    public Dictionary<ScenarioContentType, List<long>> ContentScenarioGroups { get; private set; } = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<ContentsScenarioExcelTable>();

    protected override void LoadDataFromTables()
    {
        table = DataManager.GetTable<ContentsScenarioExcelTable>().Rows().FirstBy(row => row.Id);
        // Flattens each row into one pair per scenario id: a row with groups 11 and 12 gives two
        // pairs that share the row. Both indexes below are built from these pairs.
        var groups = table.Values.SelectMany(row => row.GetScenarioGroupIdArray().Select(id => (id, row))).ToList();
        byScenario = groups.FirstBy(entry => entry.id, entry => entry.row);
        ContentScenarioGroups = groups.ListsBy(entry => entry.row.ScenarioContentType, entry => entry.id);
    }

    public bool TryGetValue(uint hash, out ContentsScenarioExcel excel) => table.TryGetValue(hash, out excel);

    /// <summary>
    /// Hashes the name, then uses the lookup by hash.
    /// </summary>
    public bool TryGetValue(string key, out ContentsScenarioExcel excel) => TryGetValue(XXHashService.CalculateHash(key), out excel);

    /// <summary>
    /// Returns 0 for a scenario that no row lists.
    /// </summary>
    public uint GetLocalizeIdByScenarioId(long scenarioId) => byScenario.TryGetValue(scenarioId, out var row) ? row.LocalizeId : 0;

    public bool TryGetByScenarioId(long scenarioId, out ContentsScenarioExcel? excel)
    {
        excel = byScenario.Optional(scenarioId);
        return excel != null;
    }
}
