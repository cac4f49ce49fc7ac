/*
 * Looks up character gear by its id or by its owner and tier, and reads the experience its levels
 * need. LoadDataFromTables fills gearDic first and derives the lists per character and the stat
 * options from it; the level table stands apart and is addressed by position. Options flattens a
 * gear row into one GearOptionDataInfo per stat, so those who show or add up stats needn't walk
 * the row's columns.
 */
namespace Zorv.Data;

/// <summary>One stat that a piece of gear adds, or the gear alone when it adds none.</summary>
public class GearOptionDataInfo
{
    public GearOptionDataInfo()
    {
    }

    public GearOptionDataInfo(CharacterGearExcel row)
    {
        Id = row.Id;
        CharacterId = row.CharacterId;
        Tier = row.Tier;
        StatLevelUpType = row.StatLevelUpType;
        MaxLevel = row.MaxLevel;
        PreviousSkillGroupId = row.PreviousSkillGroupId;
        AfterSkillGroupId = row.AfterSkillGroupId;
    }

    /// <summary>
    /// Chains to the constructor above for the columns of the gear itself, so each option of a gear
    /// repeats them and differs only in the stat.
    /// </summary>
    public GearOptionDataInfo(CharacterGearExcel row, EquipmentOptionType statType, long minStatValue, long maxStatValue) : this(row)
    {
        StatType = statType;
        MinStatValue = minStatValue;
        MaxStatValue = maxStatValue;
    }

    public long Id { get; set; }
    public long CharacterId { get; set; }
    public StatLevelUpType StatLevelUpType { get; set; }
    public long Tier { get; set; }
    public long MaxLevel { get; set; }
    public string? PreviousSkillGroupId { get; set; }
    public string? AfterSkillGroupId { get; set; }
    public EquipmentOptionType StatType { get; set; }
    public long MinStatValue { get; set; }
    public long MaxStatValue { get; set; }
}

/// <summary>The gear that belongs to one character each.</summary>
public class GearData : DataBase
{
    private const int MaxLevel = 100;

    private Dictionary<long, CharacterGearExcel> gearDic = [];
    private Dictionary<long, List<CharacterGearExcel>> gearsByCharacter = [];
    /// <summary>
    /// The row of level L stands at position L - 1, so the order of the table matters.
    /// </summary>
    private List<CharacterGearLevelExcel> gearLevelTable = [];
    private Dictionary<long, List<GearOptionDataInfo>> gearOptionDataInfoDic = [];

    public IEnumerable<CharacterGearExcel> CharacterGearExcels => gearDic.Values;

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<CharacterGearExcelTable>();
        LoadTableFromAsset<CharacterGearLevelExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        // A repeated gear id throws here. The next two indexes read gearDic and have to be built
        // after it.
        gearDic = DataManager.GetTable<CharacterGearExcelTable>().Rows().ToDictionary(row => row.Id);
        gearsByCharacter = gearDic.Values.ListsBy(row => row.CharacterId);
        gearOptionDataInfoDic = gearDic.Values.SelectMany(Options).ListsBy(option => option.CharacterId);
        gearLevelTable = [.. DataManager.GetTable<CharacterGearLevelExcelTable>().Rows()];
    }

    /// <summary>
    /// A row with three stats gives three options and a row with none gives one bare option, so a
    /// character with gear is always found in the option index.
    /// </summary>
    private static IEnumerable<GearOptionDataInfo> Options(CharacterGearExcel row)
    {
        if (row.StatTypeLength == 0)
            yield return new GearOptionDataInfo(row);
        for (var i = 0; i < row.StatTypeLength; i++)
            yield return new GearOptionDataInfo(row, row.StatType(i), row.MinStatValue(i), row.MaxStatValue(i));
    }

    public Dictionary<long, CharacterGearExcel>.Enumerator GetEquipmentExcelEnumerator() => gearDic.GetEnumerator();

    public CharacterGearExcel GetGearData(long id) => gearDic.Row(id);

    public bool TryGetGearExcel(long id, out CharacterGearExcel row) => gearDic.TryGetValue(id, out row);

    public bool HasGearData(long gearId) => gearDic.ContainsKey(gearId);

    /// <summary>
    /// Find gives a default row when no gear of the character has this tier. Such a row is empty,
    /// just as for an unknown character, and both lead to false.
    /// </summary>
    public bool TryGetGearDataByCharacterId(long characterId, long tier, out CharacterGearExcel row)
    {
        row = gearsByCharacter.TryGetValue(characterId, out var gears) ? gears.Find(gear => gear.Tier == tier) : default;
        return !row.IsEmpty;
    }

    /// <summary>
    /// The list is never null; it is empty when the result is false.
    /// </summary>
    public bool TryGetGearDataByCharacterId(long characterId, out List<CharacterGearExcel> rows)
    {
        rows = GetGearExcelsByCharacterId(characterId);
        return rows.Count > 0;
    }

    /// <summary>
    /// Returns a new list, so a caller may sort or trim it without touching the index.
    /// </summary>
    public List<CharacterGearExcel> GetGearExcelsByCharacterId(long characterId) =>
        gearsByCharacter.TryGetValue(characterId, out var gears) ? [.. gears] : [];

    /// <summary>
    /// Hands out the stored list itself, unlike GetGearExcelsByCharacterId, so callers should only
    /// read it. It is null when the result is false.
    /// </summary>
    public bool TryGetGearOptionDatasByCharacterId(long characterId, out List<GearOptionDataInfo>? options) =>
        gearOptionDataInfoDic.TryGetValue(characterId, out options);

    /// <summary>
    /// Gives an empty row for a level outside the table, which the methods below turn into 0.
    /// Checking the range first also keeps the cast to int within bounds.
    /// </summary>
    private CharacterGearLevelExcel Level(long level) =>
        level >= 1 && level <= gearLevelTable.Count ? gearLevelTable[(int)level - 1] : default;

    public long GetRequiredExpToLevelUp(long tier, long level) =>
        Level(level) is { IsEmpty: false } row ? RowIndexes.At(row.TierLevelExp, row.TierLevelExpLength, tier) : 0;

    /// <summary>
    /// A level counts as present only if it needs experience. The last level, whose need is 0,
    /// therefore gives false although it has a row.
    /// </summary>
    public bool HasLevelData(long tier, long level) => GetRequiredExpToLevelUp(tier, level) > 0;

    public static int GetMaxLevel() => MaxLevel;

    /// <summary>The first level that needs no more experience.</summary>
    public long GetMaxLevelByStarGrade(long starGrade)
    {
        // Position i holds level i + 1. If the column of the grade reads 10, 20, 0, the loop stops
        // at i = 2 and gives level 3.
        for (var i = 0; i < gearLevelTable.Count; i++)
        {
            // Grade 1 reads the first column. A grade below 1, or one for which a row has no
            // column, gives 0 as the sign that there is no maximum.
            if (starGrade < 1 || gearLevelTable[i].TierLevelExpLength < starGrade)
                return 0;
            if (gearLevelTable[i].TierLevelExp((int)starGrade - 1) == 0)
                return i + 1;
        }
        // Each row still asks for experience, so the top is the level reached after the last one:
        // 50 rows give 51.
        return gearLevelTable.Count + 1;
    }

    public long GetTotalExpBaseLevelToTargetLevel(long level, long starGrade) =>
        Level(level) is { IsEmpty: false } row ? RowIndexes.At(row.TotalExp, row.TotalExpLength, starGrade) : 0;

    /// <summary>
    /// recipeId is 0 for unknown gear, but a found row may hold 0 as well, so the return value
    /// decides.
    /// </summary>
    public bool TryGetTranscendenceRecipeId(long uniqueId, out long recipeId)
    {
        var found = gearDic.TryGetValue(uniqueId, out var row);
        recipeId = found ? row.RecipeId : 0;
        return found;
    }

    /// <summary>
    /// Works like the recipe lookup: false with 0 for unknown gear, otherwise the value of the row,
    /// whatever it is.
    /// </summary>
    public bool TryGetOpenFavorLevel(long uniqueId, out long openFavorLevel)
    {
        var found = gearDic.TryGetValue(uniqueId, out var row);
        openFavorLevel = found ? row.OpenFavorLevel : 0;
        return found;
    }
}
