/*
 * Turns protocol rows into settings that are looked up by Protocol. The table must already be in
 * DataManager when LoadDataFromTables runs, because loading from assets throws and loading from
 * files does nothing.
 */
namespace Zorv.Data;

public class ProtocolSetting
{
    public ProtocolSetting()
    {
    }

    public ProtocolSetting(ProtocolSettingExcel row)
    {
        // A name that does not parse leaves the whole setting at its defaults, and the filter on
        // Protocol.None in LoadDataFromTables relies on that.
        if (!Enum.TryParse<Protocol>(row.Protocol, out var protocol))
            return;
        Protocol = protocol;
        ContentLockType = row.ContentLockType;
        OpenConditionContent = row.OpenConditionContent;
        Currency = row.Currency;
        Inventory = row.Inventory;
        Mail = row.Mail;
    }

    public Protocol Protocol { get; set; }
    public ContentLockType ContentLockType { get; set; }
    public OpenConditionContent OpenConditionContent { get; set; } = OpenConditionContent.None;
    public bool Currency { get; set; }
    public bool Inventory { get; set; }
    public bool Mail { get; set; }
}

/// <summary>
/// Settings of single calls. The client never downloads their table: they stand here once a tool has put it into the registry.
/// </summary>
public class ProtocolSettingData : DataBase
{
    private Dictionary<Protocol, ProtocolSetting> dictionary = [];

    protected override void LoadAllTablesFromAsset() =>
        throw new NotSupportedException("The protocol settings are no part of the client's tables.");

    protected override void LoadAllTablesFromFile(string rootPath)
    {
    }

    /// <summary>
    /// Filtering comes before ToDictionary, which throws on a repeated key; otherwise two rows with
    /// unknown names would collide. Two rows for the same known protocol still throw.
    /// </summary>
    protected override void LoadDataFromTables() => dictionary = DataManager.GetTable<ProtocolSettingExcelTable>().Rows()
        .Select(row => new ProtocolSetting(row)).Where(setting => setting.Protocol != Protocol.None)
        .ToDictionary(setting => setting.Protocol);

    public bool TryGet(Protocol protocol, out ProtocolSetting? protocolSetting) => dictionary.TryGetValue(protocol, out protocolSetting);
}
