/*
 * Finds toasts and popups by a text id that is hashed to a `uint` and looked up among the ids of
 * the rows. A text is found only if the table's ids were made with the same hash.
 */
namespace Zorv.Data;

/// <summary>The short notices, by the hash of their text id.</summary>
public class ToastData : DataBase
{
    private Dictionary<uint, ToastExcel> dictionary = [];

    /// <summary>
    /// A view of the current dictionary; a reload puts a new one in its place, and a view taken
    /// earlier keeps showing the old rows.
    /// </summary>
    public IEnumerable<uint> Ids => dictionary.Keys;
    public IEnumerable<ToastExcel> Values => dictionary.Values;

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<ToastExcelTable>();

    protected override void LoadDataFromTables() => dictionary = DataManager.GetTable<ToastExcelTable>().Rows().LastBy(row => row.Id);

    public bool TryGetValue(string stringId, out ToastExcel excel) =>
        dictionary.TryGetValue(XXHashService.CalculateHash(stringId), out excel);

    public bool HasValue(string stringId) => dictionary.ContainsKey(XXHashService.CalculateHash(stringId));
}

/// <summary>Popups that the tables lay out, by the hash of their text id.</summary>
public class MessagePopupData : DataBase
{
    private Dictionary<uint, MessagePopupExcel> dic = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<MessagePopupExcelTable>();

    protected override void LoadDataFromTables() => dic = DataManager.GetTable<MessagePopupExcelTable>().Rows().LastBy(row => row.StringId);

    public MessagePopupExcel? GetData(string key) => GetData(XXHashService.CalculateHash(key));

    /// <summary>
    /// For callers that hold the hash already; the overload for text ends here too.
    /// </summary>
    public MessagePopupExcel? GetData(uint id) => dic.Optional(id);
}
