/*
 * Keeps the account's level rows by level and works out experience from them. The load step
 * replaces the dictionary as a whole, and the queries then read it. A level without a row counts
 * as needing 0 experience.
 */
namespace Zorv.Data;

/// <summary>The account's levels. Experience counts from the start of a level; the last level is never quite filled.</summary>
public class AccountExpInfoData : DataBase
{
    private Dictionary<long, AccountLevelExcel> accountLevelExpTable = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<AccountLevelExcelTable>();

    protected override void LoadDataFromTables() =>
        accountLevelExpTable = DataManager.GetTable<AccountLevelExcelTable>().Rows().ToDictionary(row => row.Level);

    /// <summary>0 without any level.</summary>
    public long GetMaxLevel() => accountLevelExpTable.Keys.DefaultIfEmpty().Max();

    public bool TryGetValue(int level, out AccountLevelExcel excel) => accountLevelExpTable.TryGetValue(level, out excel);

    public bool HasLevelExpData(int level) => accountLevelExpTable.ContainsKey(level);

    public bool HasNextLevel(int currentLevel) => currentLevel < ConstData.CommonData.AccountMaxLevel && HasLevelExpData(currentLevel + 1);

    /// <summary>
    /// The last level counts as full one point early: with a row.Exp of 100, 99 is already the
    /// maximum. A level without a row is not full.
    /// </summary>
    public bool IsMaxLevelExp(int currentLevel, long exp) =>
        !HasNextLevel(currentLevel) && TryGetValue(currentLevel, out var row) && exp >= row.Exp - 1;

    public long GetRequiredExpToLevelUp(int level) => TryGetValue(level, out var row) ? row.Exp : 0;

    /// <summary>
    /// Adds the cost of the levels passed to the difference within them. From level 3 with 50 to
    /// level 5 with 20, where levels 3 and 4 need 100 and 120, it gives 20 - 50 + 100 + 120 = 190.
    /// </summary>
    public long GetExpDiff(int fromLevel, long fromExp, int toLevel, long toExp)
    {
        var gained = toExp - fromExp;
        for (var level = fromLevel; level < toLevel; level++)
            gained += GetRequiredExpToLevelUp(level);
        return gained;
    }

    public override bool ValidateExcel()
    {
        foreach (var row in accountLevelExpTable.Values)
        {
            DataValidator.Validate_AddUniqueId(this, row.Id);
            if (row.Exp < 0 || row.Level is < 0 or >= 1000)
                DataValidator.SetValidateResult(false);
        }
        return true;
    }
}
