/*
 * Looks up weapons by their owner, and converts between experience and weapon levels. The level
 * table is shared by all weapons and addressed by position, level L at L - 1, whereas the maximum
 * level and the recipe depend on the weapon and its star grade. LoadDataFromTables also works out
 * MaxStarGrade, the highest grade that any weapon unlocks.
 */
namespace Zorv.Data;

/// <summary>The characters' own weapons; a weapon's id is its owner's.</summary>
public class WeaponData : DataBase
{
    private const int MaxLevel = 100;

    private Dictionary<long, CharacterWeaponExcel> weaponDic = [];
    private List<CharacterWeaponLevelExcel> weaponLevelTable = [];
    private Dictionary<WeaponType, CharacterWeaponExpBonusExcel> weaponExpBonusDic = [];

    public long MaxStarGrade { get; private set; }

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<CharacterWeaponExcelTable>();
        LoadTableFromAsset<CharacterWeaponLevelExcelTable>();
        LoadTableFromAsset<CharacterWeaponExpBonusExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        weaponDic = DataManager.GetTable<CharacterWeaponExcelTable>().Rows().ToDictionary(row => row.Id);
        // Only the unbroken run of open grades at the start counts: open, open, closed, open gives
        // 2. The highest count over all weapons remains.
        foreach (var row in weaponDic.Values)
            MaxStarGrade = Math.Max(MaxStarGrade, row.GetUnlockArray().TakeWhile(open => open).Count());
        weaponLevelTable = [.. DataManager.GetTable<CharacterWeaponLevelExcelTable>().Rows()];
        weaponExpBonusDic = DataManager.GetTable<CharacterWeaponExpBonusExcelTable>().Rows().ToDictionary(row => row.WeaponType);
    }

    public CharacterWeaponExcel GetWeaponData(long id) => weaponDic.Row(id);

    public bool TryGetWeaponExcel(long characterId, out CharacterWeaponExcel row) => weaponDic.TryGetValue(characterId, out row);

    /// <summary>
    /// 0 for a level outside the table, the same answer as for a level that needs nothing.
    /// </summary>
    public long GetRequiredExpToLevelUp(long level) =>
        level >= 1 && level <= weaponLevelTable.Count ? weaponLevelTable[(int)level - 1].Exp : 0;

    public bool HasLevelData(long level) => level <= weaponLevelTable.Count;

    public static int GetMaxLevel() => MaxLevel;

    public long GetMaxLevelByStarGrade(long uniqueId, int starGrade) =>
        weaponDic.TryGetValue(uniqueId, out var row) ? RowIndexes.At(i => row.MaxLevel(i), row.MaxLevelLength, starGrade) : 0;

    /// <summary>
    /// Level 0 is outside the table and gives 0, on which GetLevelAndExpFromTotalExp relies for
    /// level 1.
    /// </summary>
    public long GetTotalExpBaseLevelToTargetLevel(long level) =>
        level >= 1 && level <= weaponLevelTable.Count ? weaponLevelTable[(int)level - 1].TotalExp : 0;

    /// <summary>More than the last level needs gives the last level.</summary>
    public void GetLevelAndExpFromTotalExp(long totalExp, out int level, out long exp)
    {
        // These are the levels that the experience doesn't complete yet; the lowest is the current
        // one. With totals of 100, 300 and 600, an experience of 350 leaves only level 3 open, and
        // exactly 100 already gives level 2.
        var open = weaponLevelTable.Where(row => row.TotalExp > totalExp).Select(row => (int)row.Level).ToList();
        level = open.Count > 0 ? open.Min() : weaponLevelTable.Count;
        // Takes off what the levels below have used: 350 - 300 leaves 50 at level 3. Past the end
        // the surplus stays in exp, so 700 gives level 3 with 400.
        exp = totalExp - GetTotalExpBaseLevelToTargetLevel(level - 1);
    }

    /// <summary>
    /// Star grade 1 reads the first recipe. An unknown weapon, or a grade outside its recipes,
    /// gives false with 0.
    /// </summary>
    public bool TryGetTranscendenceRecipeId(long uniqueId, int starGrade, out long recipeId)
    {
        recipeId = 0;
        if (starGrade < 1 || !weaponDic.TryGetValue(uniqueId, out var row) || row.RecipeIdLength < starGrade)
            return false;
        recipeId = row.RecipeId(starGrade - 1);
        return true;
    }

    /// <summary>
    /// Picks the category with the highest bonus: 10, 30 and 20 for A, B and C give B. On a tie the
    /// earlier one wins, as MaxBy keeps the first maximum. Unable marks a weapon type without a
    /// row.
    /// </summary>
    public EquipmentCategory GetBonusCategoryWeaponType(WeaponType weaponType) =>
        !weaponExpBonusDic.TryGetValue(weaponType, out var row) ? EquipmentCategory.Unable
        : new[]
        {
            (Category: EquipmentCategory.WeaponExpGrowthA, Exp: row.WeaponExpGrowthA),
            (Category: EquipmentCategory.WeaponExpGrowthB, Exp: row.WeaponExpGrowthB),
            (Category: EquipmentCategory.WeaponExpGrowthC, Exp: row.WeaponExpGrowthC),
        }.MaxBy(growth => growth.Exp).Category;

    public bool TryGetWeaponExpBonus(WeaponType weaponType, out CharacterWeaponExpBonusExcel row) =>
        weaponExpBonusDic.TryGetValue(weaponType, out row);
}
