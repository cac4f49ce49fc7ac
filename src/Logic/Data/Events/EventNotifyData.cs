/*
 * Keeps the notices of running bonuses by their id and hands them out whole or one at a time. The
 * table gives the texts, icon and targets; Multiplier and EndDate start at their defaults and are
 * set later on the shared objects, so a new load, which builds new ones, loses them.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Data;

/// <summary>A running bonus, for the list of notices. The screen with the list fills in the multiplier and the end.</summary>
public class EventNotifyInfo(EventContentNotifyExcel row)
{
    public int uniqueId { get; set; } = row.Id;
    public uint LocalizeEtcId { get; set; } = row.LocalizeEtcId;
    public string IconPath { get; set; } = row.IconPath;
    public EventNotifyType EventNotifyType { get; set; } = row.EventNotifyType;
    public EventTargetType EventTargetType { get; set; } = row.EventTargetType;
    public EventTargetType ShortcutEventTargetType { get; set; } = row.ShortcutEventTargetType;
    public bool IsShortcutEnable { get; set; } = row.IsShortcutEnable;
    public long Multiplier { get; set; }
    public DateTime EndDate { get; set; }

    /// <summary>
    /// Read from the text data on each call, so the name isn't tied to when the notice was built.
    /// </summary>
    public string GetEventName() => DataManager.Need<LocalizeEtcData>().GetName(LocalizeEtcId);

    public string GetEventDescription() => DataManager.Need<LocalizeEtcData>().GetDescription(LocalizeEtcId);
}

public class EventNotifyData : DataBase
{
    private Dictionary<int, EventNotifyInfo> eventNotifyInfos = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<EventContentNotifyExcelTable>();

    protected override void LoadDataFromTables() =>
        eventNotifyInfos = DataManager.GetTable<EventContentNotifyExcelTable>().Rows()
        .FirstBy(row => row.Id, row => new EventNotifyInfo(row));

    /// <summary>
    /// The list is new, but the notices in it are those of the index: sorting the list is harmless,
    /// while setting a value on a notice shows everywhere.
    /// </summary>
    public List<EventNotifyInfo> GetEventNotifyInfos() => [.. eventNotifyInfos.Values];

    public bool TryGetNotifyInfo(int uniqueId, [NotNullWhen(true)] out EventNotifyInfo? info) =>
        eventNotifyInfos.TryGetValue(uniqueId, out info);
}
