namespace Zorv.Data;

/// <summary>
/// What the title screen and the lobby play, unlocked by episodes of the story. Rows that ask for none are there from the start.
/// </summary>
public class ScenarioResourceData : DataBase
{
    private SortedDictionary<long, ScenarioResourceInfoExcel> excelDictionary = [];

    public IEnumerable<ScenarioResourceInfoExcel> OrderedValues => excelDictionary.Values;

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<ScenarioResourceInfoExcelTable>();

    protected override void LoadDataFromTables() =>
        excelDictionary = new(DataManager.GetTable<ScenarioResourceInfoExcelTable>().Rows().LastBy(row => row.Id));

    public override bool ValidateData() => true;

    /// <summary>The newest that the player has unlocked, else the first of the others.</summary>
    public ScenarioResourceInfoExcel? GetTargetExcel() => OrderedValues.LastOrDefault(IsUnlocked) is { IsEmpty: false } unlocked ? unlocked
        : OrderedValues.FirstOrDefault(IsDefault) is { IsEmpty: false } first ? first : null;

    public IEnumerable<ScenarioResourceInfoExcel> GetAvailableExcels() => OrderedValues.Where(row => IsDefault(row) || IsUnlocked(row));

    public bool IsTargetDefault(ScenarioResourceInfoExcel target) =>
        excelDictionary.Count == 0
        || (OrderedValues.FirstOrDefault(IsDefault) is { IsEmpty: false } first && !target.IsEmpty && first.Id == target.Id);

    private static bool IsDefault(ScenarioResourceInfoExcel row) => row.ScenarioModeId == 0;

    private static bool IsUnlocked(ScenarioResourceInfoExcel row) =>
        row.ScenarioModeId >= 1 && Player.Current.HasCleared(row.ScenarioModeId);

    public override bool ValidateExcel()
    {
        foreach (var id in excelDictionary.Keys)
            DataValidator.Validate_AddUniqueId(this, id);
        return true;
    }
}
