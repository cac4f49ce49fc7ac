/*
 * Holds two small lookups: the growth of stats by level, and the settings of tags. Growth is the
 * weight of a level divided by that of level 100, while tags give their text id and whether they
 * are open. Both fill their index in LoadDataFromTables and only read it afterwards.
 */
namespace Zorv.Data;

/// <summary>How far a stat has grown between its first and its hundredth level.</summary>
public class StatLevelInterpolationData : DataBase
{
    private const int EndLevel = 100;

    private Dictionary<long, float[]> weights = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<StatLevelInterpolationExcelTable>();

    protected override void LoadDataFromTables() => weights = DataManager.GetTable<StatLevelInterpolationExcelTable>().Rows()
        .ToDictionary(row => row.Level, row => Array.ConvertAll(row.GetStatTypeIndexArray(), weight => (float)weight));

    public static int GetEndLevelOfStatLevelInterpolationExcel() => EndLevel;

    /// <summary>0 for a level without a row.</summary>
    public float GetStatRatio(StatLevelUpType type, long level)
    {
        // The row of level 100 must exist, or the indexer throws for whatever level is asked. A
        // weight of 2500 against 10000 at level 100 gives 0.25.
        var end = weights[EndLevel];
        return weights.TryGetValue(level, out var row) ? row[(int)type] / end[(int)type] : 0;
    }

    public float GetObstacleStatRatio(long level) => GetStatRatio(StatLevelUpType.Obstacle, level);
}

public class TagData : DataBase
{
    private Dictionary<Tag, TagSettingExcel> tagSettings = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<TagSettingExcelTable>();

    protected override void LoadDataFromTables() => tagSettings = DataManager.GetTable<TagSettingExcelTable>().Rows().LastBy(row => row.Id);

    public IEnumerable<Tag> OpenTags => tagSettings.Where(entry => entry.Value.IsOpen).Select(entry => entry.Key);

    /// <summary>
    /// 0 stands for a tag without settings.
    /// </summary>
    public uint LocalizeStringId(Tag tag) => tagSettings.TryGetValue(tag, out var row) ? row.LocalizeEtcId : 0;

    public override bool ValidateExcel() => false;

    public override bool ValidateData() => true;
}
