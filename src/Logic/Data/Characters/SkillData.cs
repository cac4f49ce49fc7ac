/*
 * Finds skill rows by group and level and decides how skill effects are shown. LoadDataFromTables
 * builds the indexes; some are keyed by text and others by the hash that XXHashService makes of a
 * text, so a caller must bring the right kind of key. Lookups are lenient: a missing row mostly
 * leads to a fallback, such as level 1, a normal bullet or a visible effect. ValidateExcel goes
 * back to the raw table instead of the indexes.
 */
namespace Zorv.Data;

/// <summary>The skill rows per group and level, and how their effects show.</summary>
public class SkillData : DataBase
{
    private Dictionary<(string Group, int Level), SkillExcel> skillData = [];
    private Dictionary<uint, LogicEffectCommonVisualExcel> commonVisualTable = [];
    private Dictionary<string, TacticEntityEffectFilterExcel> tacticEntityEffectFilterTable = [];
    private Dictionary<FeverBattleType, ContentsFeverExcel> contentsFeverTable = [];
    /// <summary>
    /// Keyed by the hash of the group id, not by the id itself.
    /// </summary>
    private Dictionary<uint, BulletType> skillBulletTypeTable = [];

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<TacticEntityEffectFilterExcelTable>();
        LoadTableFromAsset<SkillExcelTable>();
        LoadTableFromAsset<LogicEffectCommonVisualExcelTable>();
        LoadTableFromAsset<ContentsFeverExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        // Rows without a group id are dropped before either skill index is built, as no lookup
        // could name them.
        var skills = DataManager.GetTable<SkillExcelTable>().Rows().Where(row => row.GroupId.Length > 0).ToList();
        skillData = skills.LastBy(row => (row.GroupId, row.Level));
        // All levels of a group share one hash, so the bullet type is kept once per group and
        // can't differ between levels.
        skillBulletTypeTable = skills.FirstBy(row => XXHashService.CalculateHash(row.GroupId), row => row.BulletType);
        commonVisualTable = DataManager.GetTable<LogicEffectCommonVisualExcelTable>().Rows().LastBy(row => row.StringID);
        tacticEntityEffectFilterTable = DataManager.GetTable<TacticEntityEffectFilterExcelTable>().Rows()
            .LastBy(row => row.TargetEffectName);
        contentsFeverTable = DataManager.GetTable<ContentsFeverExcelTable>().Rows().LastBy(row => row.ConditionContent);
    }

    /// <summary>The row of level 1 stands in for a missing level; empty when that is missing too.</summary>
    public SkillExcel GetData(string? action, int level) => action == null ? default
        : skillData.TryGetValue((action, level), out var row) ? row : skillData.GetValueOrDefault((action, 1));

    public bool HasSkillData(string action, int level) => skillData.ContainsKey((action, level));

    /// <summary>
    /// Climbs from level 1 for as long as the next level has a row, so a gap ends the count: levels
    /// 1, 2 and 4 give 2.
    /// </summary>
    public int GetMaxSkillLevel(string action)
    {
        var level = 1;
        while (HasSkillData(action, level + 1))
            level++;
        // Without a row for level 1 the answer is 1, even if the loop climbed higher.
        return HasSkillData(action, 1) ? level : 1;
    }

    /// <summary>
    /// A level without a row counts as the maximum, so nothing beyond the table can be levelled up.
    /// Otherwise the last level is the one that asks for no material.
    /// </summary>
    public bool IsMaxLevel(string action, int level) =>
        !skillData.TryGetValue((action, level), out var row) || row.RequireLevelUpMaterial == 0;

    public BulletType GetSkillBulletType(uint skillGroupKey) => skillBulletTypeTable.GetValueOrDefault(skillGroupKey, BulletType.Normal);

    /// <summary>
    /// An unknown name gives a default row here, while the Find methods below return a nullable
    /// one.
    /// </summary>
    public LogicEffectCommonVisualExcel GetLogicEffectVisualExcel(string name) =>
        commonVisualTable.GetValueOrDefault(XXHashService.CalculateHash(name));

    public LogicEffectCommonVisualExcel? FindLogicEffectCommonVisualExcel(uint id) => commonVisualTable.Optional(id);

    public LogicEffectCommonVisualExcel? FindLogicEffectCommonVisualExcel(string key) =>
        FindLogicEffectCommonVisualExcel(XXHashService.CalculateHash(key));

    public List<LogicEffectCommonVisualExcel> GetLogicEffectCommonVisualExcels() => [.. commonVisualTable.Values];

    /// <summary>
    /// Effects are shown unless a row forbids it. An effect without a row is visible to all, and a
    /// row has a say only over bosses and vehicles.
    /// </summary>
    public bool IsShowEffectByTacticEntityEffectFilter(string effectName, TacticEntityType tacticEntityType) =>
        !tacticEntityEffectFilterTable.TryGetValue(effectName, out var row) || tacticEntityType switch
        {
            TacticEntityType.Boss => row.ShowEffectToBoss,
            TacticEntityType.Vehicle => row.ShowEffectToVehicle,
            _ => true,
        };

    public ContentsFeverExcel? GetFeverExcel(FeverBattleType content) => contentsFeverTable.Optional(content);

    public override bool ValidateExcel()
    {
        // Reads the table itself, because skillData holds one row per group and level and could no
        // longer reveal a duplicate.
        var table = DataManager.GetTable<SkillExcelTable>();
        if (table.IsEmpty)
        {
            DataValidator.WriteErrorLog("SkillDefineExcelTable Not Loaded");
            return false;
        }
        var seen = new HashSet<(string, int)>();
        // Add returns false for a pair that was seen before. The first such pair is logged and
        // ends the check, so later duplicates aren't reported.
        foreach (var row in table.Rows())
            if (!seen.Add((row.GroupId, row.Level)))
            {
                DataValidator.WriteErrorLog($"skill id = {row.GroupId}, level = {row.Level} : same (group id, level) already exists");
                return false;
            }
        return true;
    }
}
