/*
 * Loads the lipsync table and wraps it in a `LipsyncDataRepository`; `Repository` stays null until
 * `LoadDataFromTables` has run.
 */
namespace Zorv.Data;

/// <summary>How mouths move to voice clips.</summary>
public class SpineLipsyncData : DataBase
{
    public LipsyncDataRepository? Repository { get; set; }

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<SpineLipsyncExcelTable>();

    protected override void LoadDataFromTables() => Repository = new LipsyncDataRepository(DataManager.GetTable<SpineLipsyncExcelTable>());
}
