/*
 * Loads the item and auto-synthesis tables and answers questions about items by id, tag, category,
 * ticket type or parcel key. LoadDataFromTables builds the lookups that need only these two
 * tables. DataPreprocessing then adds those that draw on recipes, shops, equipment and furniture,
 * so the data of those classes must be ready by then. The queries afterwards only read these
 * lookups, and most Try methods report an unknown id as false instead of throwing.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Data;

/// <summary>What becomes of items when too many come together.</summary>
public class AutoSynthInfo(ParcelAutoSynthExcel row)
{
    public ParcelInfo RequireParcel { get; set; } = new(row.RequireParcelType, row.RequireParcelId, row.RequireParcelAmount);
    public ParcelInfo ResultParcel { get; set; } = new(row.ResultParcelType, row.ResultParcelId, row.ResultParcelAmount);
    public long SynthStartAmount { get; set; } = row.SynthStartAmount;
    public long SynthEndAmount { get; set; } = row.SynthEndAmount;
    public bool SynthLast { get; set; } = row.SynthMaxItem;
    public bool SynthMaxItem { get; set; } = row.SynthMaxItem;
}

/// <summary>What an item can give that opens a box or a choice.</summary>
public class CanUseItemDataInfo
{
    /// <summary>
    /// Looks up recipes and gacha groups while constructing, so RecipeData and ShopData must
    /// already be filled.
    /// </summary>
    public CanUseItemDataInfo(ItemExcel row)
    {
        Id = row.Id;
        UsingResultType = row.UsingResultParcelType;
        var amount = row.UsingResultAmount;
        // Every possible result gets the amount of the item row, not one from the recipe or group:
        // a recipe with three results and an amount of 5 gives three entries of 5. They are
        // alternatives to search through, not a total. An unknown gacha group gives an empty list.
        ObtainableResultList = UsingResultType switch
        {
            ParcelType.Recipe => [.. DataManager.Need<RecipeData>()
                .GetCraftData(row.UsingResultId).ResultInfos.Select(result => new ParcelInfo(result.Key, amount))],
            ParcelType.GachaGroup => [.. DataManager.Need<ShopData>()
                .GetGachaElementsByGroup(row.UsingResultId)?.Select(element => new ParcelInfo(element.ParcelKey, amount)) ?? []],
            _ => [],
        };
    }

    public long Id { get; set; }
    public ParcelType UsingResultType { get; set; }
    public List<ParcelInfo> ObtainableResultList { get; set; }

    /// <summary>
    /// Compares type and id only; the amount plays no part.
    /// </summary>
    public bool IsCanGet(ParcelType type, long uniqueId) =>
        ObtainableResultList.Exists(parcel => parcel.Key.Type == type && parcel.Key.Id == uniqueId);
}

/// <summary>The stackable items, and what using or keeping them leads to.</summary>
public class ItemData : DataBase
{
    private Dictionary<long, ItemExcel> dic = [];
    private Dictionary<long, ParcelInfo> usingResultTable = [];
    private Dictionary<long, ParcelInfo> expiryChangeTable = [];
    private Dictionary<long, List<Tag>> tagTables = [];
    private Dictionary<GachaTicketType, List<(long Id, string Expiration)>> gachaTickets = [];
    private List<AutoSynthInfo> autoSynthInfos = [];
    private Dictionary<long, CanUseItemDataInfo> canUseItemDataInfoDic = [];
    /// <summary>
    /// Items, equipment and furniture together, which is why the key needs the parcel type as well
    /// as the id.
    /// </summary>
    private Dictionary<ParcelKeyPair, IConsumableItemBaseExcel> consumableItemBaseExcelDic = [];

    public IEnumerable<long> Ids => dic.Keys;
    /// <summary>
    /// Hands out the list itself, so a caller that changes it changes what TryGetAutoSynthInfo
    /// finds.
    /// </summary>
    public List<AutoSynthInfo> AutoSynthInfos => autoSynthInfos;

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<ItemExcelTable>();
        LoadTableFromAsset<ParcelAutoSynthExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        // The other item lookups are derived from this dictionary, so it has to be filled first.
        // ToDictionary throws if two rows share an id.
        dic = DataManager.GetTable<ItemExcelTable>().Rows().ToDictionary(row => row.Id);
        // Only items that turn into something get an entry, so a missing key here means "no
        // result" and not "no such item".
        usingResultTable = dic.Where(pair => pair.Value.UsingResultParcelType != ParcelType.None)
            .ToDictionary(pair => pair.Key,
                pair => new ParcelInfo(pair.Value.UsingResultParcelType, pair.Value.UsingResultId, pair.Value.UsingResultAmount));
        expiryChangeTable = dic.Where(pair => pair.Value.ExpiryChangeParcelType != ParcelType.None)
            .ToDictionary(pair => pair.Key,
                pair => new ParcelInfo(pair.Value.ExpiryChangeParcelType, pair.Value.ExpiryChangeId, pair.Value.ExpiryChangeAmount));
        // Every item gets an entry, even one without tags. GetCategotyList indexes this table
        // directly and would throw if untagged items were left out.
        tagTables = dic.ToDictionary(pair => pair.Key, pair => pair.Value.GetTagsArray().ToList());
        // The expiration stays as text here and is only read as a date when available tickets are
        // asked for.
        gachaTickets = dic.Values.ListsBy(row => row.GachaTicket, row => (row.Id, row.ExpirationDateTime));
        autoSynthInfos = [.. DataManager.GetTable<ParcelAutoSynthExcelTable>().Rows().Select(row => new AutoSynthInfo(row))];
    }

    public override void DataPreprocessing()
    {
        // Limited to the two result types that CanUseItemDataInfo can expand; any other type would
        // only yield an empty list.
        canUseItemDataInfoDic = dic.Values.Where(row => row.UsingResultParcelType is ParcelType.GachaGroup or ParcelType.Recipe)
            .ToDictionary(row => row.Id, row => new CanUseItemDataInfo(row));
        // The three kinds of row are wrapped in one interface so that callers can treat them
        // alike. EquipmentItemData and CafeData must have loaded their rows before this runs.
        consumableItemBaseExcelDic = dic.Values.Select(row => (IConsumableItemBaseExcel)new ItemExcelData(row))
            .Concat(DataManager.Need<EquipmentItemData>().EquipmentExcels.Select(row => new EquipmentExcelData(row)))
            .Concat(DataManager.Need<CafeData>().FurnitureExcels.Select(row => new FurnitureExcelData(row)))
            .FirstBy(data => new ParcelKeyPair(data.Type, data.UniqueId));
    }

    /// <summary>
    /// Throws KeyNotFoundException for an unknown id; use TryGetData where the id may be missing.
    /// </summary>
    public ItemExcel GetData(long itemId) => dic[itemId];

    public bool TryGetData(long itemUniqueId, out ItemExcel excel) => dic.TryGetValue(itemUniqueId, out excel);

    public bool TryGetValue(long itemID, out ItemExcel excel) => dic.TryGetValue(itemID, out excel);

    public bool HasData(long itemID) => dic.ContainsKey(itemID);

    public bool TryGetUsingResult(long itemId, [NotNullWhen(true)] out ParcelInfo? parcel) =>
        usingResultTable.TryGetValue(itemId, out parcel);

    public bool TryGetExpiryChangeParcelInfo(long itemId, [NotNullWhen(true)] out ParcelInfo? parcel) =>
        expiryChangeTable.TryGetValue(itemId, out parcel);

    public bool TryGetTags(long itemId, [NotNullWhen(true)] out List<Tag>? tags) => tagTables.TryGetValue(itemId, out tags);

    /// <summary>
    /// An unknown item gives false, the same answer as a known item without the tag.
    /// </summary>
    public bool HasTag(long itemId, Tag tag) => tagTables.TryGetValue(itemId, out var tags) && tags.Contains(tag);

    public bool IsImmediateUse(long uniqueId) => dic.TryGetValue(uniqueId, out var row) && row.ImmediateUse;

    public bool IsItemCategory(long uniqueId, ItemCategory itemCategory) =>
        dic.TryGetValue(uniqueId, out var row) && row.ItemCategory == itemCategory;

    /// <summary>Items without any tag are left out.</summary>
    public List<long> GetCategotyList(ItemCategory category) =>
        [.. dic.Where(pair => tagTables[pair.Key].Count > 0 && pair.Value.ItemCategory == category).Select(pair => pair.Key)];

    /// <summary>An item that carries the tag twice stands there twice.</summary>
    public List<long> GetItemIdListFromTag(Tag tag) =>
        [.. tagTables.SelectMany(pair => pair.Value.Where(own => own == tag).Select(_ => pair.Key))];

    public bool TryGetConsumableItemBaseExcel(ParcelType type, long uniqueId, [NotNullWhen(true)] out IConsumableItemBaseExcel? excel) =>
        TryGetConsumableItemBaseExcel(new ParcelKeyPair(type, uniqueId), out excel);

    public bool TryGetConsumableItemBaseExcel(ParcelKeyPair key, [NotNullWhen(true)] out IConsumableItemBaseExcel? excel) =>
        consumableItemBaseExcelDic.TryGetValue(key, out excel);

    /// <summary>
    /// Finds the items that could yield the given parcel. Types other than GachaGroup and Recipe
    /// have no entries, so they give an empty list.
    /// </summary>
    public List<CanUseItemDataInfo> GetCanUseItemDataInfos(ParcelType usingResultParcelType, ParcelType type, long uniqueId) =>
        [.. canUseItemDataInfoDic.Values.Where(info => info.UsingResultType == usingResultParcelType && info.IsCanGet(type, uniqueId))];

    /// <summary>
    /// Ignores expiry, so expired tickets are included. The list is empty, not null, when the type
    /// has no items.
    /// </summary>
    public bool TryGetTicketGachaItemIds(GachaTicketType type, out List<long> ids)
    {
        ids = [.. gachaTickets.GetValueOrDefault(type)?.Select(ticket => ticket.Id) ?? []];
        return ids.Count > 0;
    }

    /// <summary>The tickets that still hold, the first to expire first.</summary>
    public bool TryGetAvailableGachaTickets(DateTime currentTime, GachaTicketType gachaTicketType, out List<long>? availableTicketIds)
    {
        // None gives null, while a type without valid tickets gives an empty list; both return
        // false. A ticket is already invalid at the exact moment it ends. Tickets without an end
        // sort last, and those with equal ends keep their table order.
        availableTicketIds = gachaTicketType == GachaTicketType.None ? null
            : [.. (gachaTickets.GetValueOrDefault(gachaTicketType) ?? []).Select(ticket => (ticket.Id, End: Expiry(ticket.Expiration)))
                .Where(ticket => currentTime < ticket.End)
                .OrderBy(ticket => ticket.End).Select(ticket => ticket.Id)];
        return availableTicketIds is { Count: > 0 };

        // Blank means never; a text that is no date can't be trusted.
        static DateTime Expiry(string text) => text.Length == 0 ? DateTime.MaxValue : RowValues.Date(text, DateTime.MinValue);
    }

    /// <summary>The shops in which each item is sold.</summary>
    public Dictionary<(ParcelType, long), List<ShopCategoryType>> GetParcelTooltipData() =>
        dic.Where(pair => pair.Value.ShopCategoryLength > 0)
        .ToDictionary(pair => (ParcelType.Item, pair.Key), pair => pair.Value.GetShopCategoryArray().ToList());

    /// <summary>
    /// Matches type and id but not the required amount, which the caller has to compare. If several
    /// rows require the same parcel, the first in table order is returned.
    /// </summary>
    public bool TryGetAutoSynthInfo(ParcelKeyPair parcelKeyPair, [NotNullWhen(true)] out AutoSynthInfo? info)
    {
        info = autoSynthInfos.Find(synth => synth.RequireParcel.Key == parcelKeyPair);
        return info != null;
    }

    /// <summary>
    /// Returns true whatever the checks find, so the result does not tell whether a row failed.
    /// </summary>
    public override bool ValidateExcel()
    {
        foreach (var row in dic.Values)
        {
            DataValidator.Validate_AddUniqueId(this, row.Id);
            DataValidator.ValidateParcel(row.UsingResultParcelType, row.UsingResultId,
                $"StackableItemExcel StackableItemExcel={row.Id} UsingParcelType={row.UsingResultParcelType} UsingResultId={row.UsingResultId}");
        }
        return true;
    }
}
