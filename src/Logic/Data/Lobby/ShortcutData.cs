/*
 * Answers two questions about shortcuts: in which order to list the places where an item is found,
 * and which timed links lead from one content to others. For the order, a parcel is first resolved
 * to its shortcut type id through the item or equipment data, and the id then leads to a row;
 * where either step fails, a default order is used. The links are kept as a plain list that each
 * lookup filters from start to end.
 */
namespace Zorv.Data;

/// <summary>In which order the places are listed where an item can be had.</summary>
public class ShortcutData : DataBase
{
    /// <summary>
    /// `GetShortcutOrder` returns this very list when it falls back, so a change made to it would
    /// show in later answers too.
    /// </summary>
    private static readonly List<ShortcutContentType> defaultShortcutOrder =
    [
        ShortcutContentType.ItemInventory, ShortcutContentType.CampaignStage, ShortcutContentType.EventStage, ShortcutContentType.Blood,
        ShortcutContentType.WeekDungeon,
        ShortcutContentType.Arena, ShortcutContentType.Raid, ShortcutContentType.Shop, ShortcutContentType.Academy,
        ShortcutContentType.Craft, ShortcutContentType.SchoolDungeon,
    ];

    private Dictionary<long, ShortcutTypeExcel> dic = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<ShortcutTypeExcelTable>();

    protected override void LoadDataFromTables() => dic = DataManager.GetTable<ShortcutTypeExcelTable>().Rows().ToDictionary(row => row.Id);

    public bool TryGetValue(long id, out ShortcutTypeExcel excel) => dic.TryGetValue(id, out excel);

    public bool IsAscending(long id) => dic.TryGetValue(id, out var row) && row.IsAscending;

    /// <summary>
    /// False also for a parcel without a shortcut type, since null doesn't match `long id`.
    /// </summary>
    public bool IsAscending(ParcelType parcelType, long parcelId) => ShortcutTypeOf(parcelType, parcelId) is long id && IsAscending(id);

    /// <summary>
    /// Only an unknown id gets the default order. A known row that names no places gives an empty
    /// list.
    /// </summary>
    public List<ShortcutContentType> GetShortcutOrder(long id) =>
        dic.TryGetValue(id, out var row) ? [.. row.GetContentTypeArray()] : defaultShortcutOrder;

    /// <summary>
    /// The default order can come from two places: here when the parcel has no shortcut type, or in
    /// the other overload when its type has no row.
    /// </summary>
    public List<ShortcutContentType> GetShortcutOrder(ParcelType parcelType, long parcelId) =>
        ShortcutTypeOf(parcelType, parcelId) is long id ? GetShortcutOrder(id) : defaultShortcutOrder;

    /// <summary>
    /// Only items and equipment have a shortcut type. When the lookup in a `when` guard fails, the
    /// switch goes on to the last arm, so an unknown item gives null just as a currency would.
    /// </summary>
    private static long? ShortcutTypeOf(ParcelType parcelType, long parcelId) => parcelType switch
    {
        ParcelType.Item when DataManager.Need<ItemData>().TryGetData(parcelId, out var item) => item.ShortcutTypeId,
        ParcelType.Equipment when DataManager.Need<EquipmentItemData>().TryGetEquipmentData(parcelId, out var equipment) =>
            equipment.ShortcutTypeId,
        _ => null,
    };

    public override bool ValidateExcel()
    {
        foreach (var id in dic.Keys)
            DataValidator.Validate_AddUniqueId(this, id);
        return true;
    }
}

/// <summary>A way from one content to another, for a time.</summary>
public class ContentsShortcutInfo(ContentsShortcutExcel row)
{
    public long UniqueId { get; set; } = row.UniqueId;
    public ContentType ContentType { get; set; } = row.ContentType;
    public long EventContentId { get; set; } = row.EventContentId;
    public long ScenarioModeVolume { get; set; } = row.ScenarioModeVolume;
    public long ScenarioModeChapter { get; set; } = row.ScenarioModeChapter;
    public DateTime ShortcutOpenDate { get; set; } = RowValues.Date(row.ShortcutOpenTime, DateTime.MinValue);

    /// <summary>A blank closing time is the earliest date too, not the far future.</summary>
    public DateTime ShortcutCloseData { get; set; } = RowValues.Date(row.ShortcutCloseTime, DateTime.MinValue);
    public long ConditionContentId { get; set; } = row.ConditionContentId;
    public long ShortcutContentId { get; set; } = row.ShortcutContentId;

    /// <summary>The screens that it opens, one after another.</summary>
    public List<string> ShortcutUINames { get; set; } = [.. row.GetShortcutUINameArray()];
    public string Localize { get; set; } = row.Localize;
    public StageDifficulty ConquestMapDifficulty { get; set; } = row.ConquestMapDifficulty;
    public int ConquestStepIndex { get; set; } = row.ConquestStepIndex;
}

public class ContentsShortcutData : DataBase
{
    /// <summary>
    /// Rows stay in table order, and several may share a content, which is why this isn't a
    /// dictionary.
    /// </summary>
    private List<ContentsShortcutInfo> contentShortcutInfos = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<ContentsShortcutExcelTable>();

    protected override void LoadDataFromTables() =>
        contentShortcutInfos = [.. DataManager.GetTable<ContentsShortcutExcelTable>().Rows().Select(row => new ContentsShortcutInfo(row))];

    /// <summary>
    /// `Id` is compared with the event content id, not with `UniqueId`.
    /// </summary>
    public List<ContentsShortcutInfo> GetContentShortcutList(ContentType type, long Id) =>
        contentShortcutInfos.FindAll(info => info.ContentType == type && info.EventContentId == Id);

    /// <summary>
    /// Volume and chapter must both match; a row for volume 2, chapter 1 isn't found by the volume
    /// alone.
    /// </summary>
    public List<ContentsShortcutInfo> GetScenarioModeShortcutList(ContentType type, long volumeId, long chapterId) =>
        contentShortcutInfos.FindAll(info => info.ContentType == type && info.ScenarioModeVolume == volumeId
            && info.ScenarioModeChapter == chapterId);

    /// <summary>
    /// Like the two lookups above, this ignores the opening and closing dates, so the result can
    /// hold links outside their time. The list is new, but its entries are the stored ones.
    /// </summary>
    public List<ContentsShortcutInfo> GetContentTypeShortcutList(ContentType type) =>
        contentShortcutInfos.FindAll(info => info.ContentType == type);
}
