/*
 * Loads the profile emblems and the battle emoticons and finds them by key. EmblemData keeps two
 * views of one table: the raw rows in their order, for listing, and an EmblemInfo per id, for
 * lookups and for collecting the conditions of several emblems. EmoticonData is a plain dictionary
 * from event to row.
 */
namespace Zorv.Data;

/// <summary>A title for the player's profile.</summary>
public class EmblemInfo(EmblemExcel row)
{
    public long UniqueId { get; set; } = row.Id;
    public EmblemCategory Category { get; set; } = row.Category;
    public Rarity Rarity { get; set; } = row.Rarity;
    public EmblemDisplayType DisplayType { get; set; } = row.DisplayType;
    public EmblemCheckPassType CheckPassType { get; set; } = row.CheckPassType;
    public long CheckPassParameter { get; set; } = row.CheckPassParameter;
    public long CheckPassCount { get; set; } = row.CheckPassCount;
    /// <summary>
    /// The extreme dates passed here and below are the limits to fall back on: with them, the
    /// display period is open at that end.
    /// </summary>
    public DateTime DisplayStartDate { get; set; } = RowValues.Date(row.DisplayStartDate, DateTime.MinValue);
    public DateTime DisplayEndDate { get; set; } = RowValues.Date(row.DisplayEndDate, DateTime.MaxValue);
}

public class EmblemData : DataBase
{
    private List<EmblemExcel> emblemExcels = [];
    private Dictionary<long, EmblemInfo> emblemDict = [];

    public IReadOnlyList<EmblemExcel> EmblemExcels => emblemExcels;

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<EmblemExcelTable>();

    protected override void LoadDataFromTables()
    {
        emblemExcels = [.. DataManager.GetTable<EmblemExcelTable>().Rows()];
        // Built from the list just filled, so both views cover the same emblems. A repeated Id
        // throws.
        emblemDict = emblemExcels.ToDictionary(row => row.Id, row => new EmblemInfo(row));
    }

    public bool TryGetValue(long uniqueId, out EmblemInfo? emblemInfo) => emblemDict.TryGetValue(uniqueId, out emblemInfo);

    /// <summary>The kinds of condition by which these emblems are earned.</summary>
    public bool TryGetCheckPassTypes(IEnumerable<long>? uniqueIds, out HashSet<EmblemCheckPassType> types)
    {
        // A null list counts as empty, and unknown ids are dropped first because the indexer would
        // throw on them. For ids 1, 2 and 99, where 1 and 2 share a type and 99 is unknown, the
        // set has one entry.
        types = [.. (uniqueIds ?? []).Where(emblemDict.ContainsKey).Select(id => emblemDict[id].CheckPassType)];
        // False for a null list, an empty one, or one with only unknown ids; `types` is then an
        // empty set, not null.
        return types.Count > 0;
    }
}

/// <summary>The emoticons that characters show in battle.</summary>
public class EmoticonData : DataBase
{
    private Dictionary<EmojiEvent, CombatEmojiExcel> combatEmojiDic = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<CombatEmojiExcelTable>();

    /// <summary>
    /// One row per event: a second row for the same EmojiEvent makes ToDictionary throw.
    /// </summary>
    protected override void LoadDataFromTables() =>
        combatEmojiDic = DataManager.GetTable<CombatEmojiExcelTable>().Rows().ToDictionary(row => row.EmojiEvent);

    public bool TryGetValue(EmojiEvent emojiEvent, out CombatEmojiExcel excel) => combatEmojiDic.TryGetValue(emojiEvent, out excel);
}
