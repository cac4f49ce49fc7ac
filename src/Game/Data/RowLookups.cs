using System.Diagnostics.CodeAnalysis;

namespace Zorv.Data;

// Accessors that so far only find rows. Each moves to a file of its own when it learns more.

public class CurrencyData : DataBase
{
    private Dictionary<CurrencyTypes, CurrencyExcel> currencyDic = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<CurrencyExcelTable>();

    protected override void LoadDataFromTables() => currencyDic = DataManager.GetTable<CurrencyExcelTable>().Rows().ToDictionary(row => row.CurrencyType);

    public bool TryGetValue(CurrencyTypes type, out CurrencyExcel excel) => currencyDic.TryGetValue(type, out excel);

    public bool TryGetValue(long uniqueId, out CurrencyExcel excel) => uniqueId == (int)uniqueId && Enum.IsDefined((CurrencyTypes)uniqueId)
        ? currencyDic.TryGetValue((CurrencyTypes)uniqueId, out excel)
        : throw new ArgumentException($"{uniqueId} is not defiend in currencyType", nameof(uniqueId));
}

public class ItemData : DataBase
{
    private Dictionary<long, ItemExcel> itemDic = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<ItemExcelTable>();

    protected override void LoadDataFromTables() => itemDic = DataManager.GetTable<ItemExcelTable>().Rows().ToDictionary(row => row.Id);

    public bool HasData(long itemID) => itemDic.ContainsKey(itemID);

    public ItemExcel GetData(long itemId) => itemDic[itemId];

    public bool IsImmediateUse(long uniqueId) => itemDic.TryGetValue(uniqueId, out var row) && row.ImmediateUse;

    public bool TryGetUsingResult(long itemId, [NotNullWhen(true)] out ParcelInfo? parcel)
    {
        parcel = itemDic.TryGetValue(itemId, out var row) && row.UsingResultParcelType != ParcelType.None
            ? new ParcelInfo(row.UsingResultParcelType, row.UsingResultId, row.UsingResultAmount) : null;
        return parcel != null;
    }
}

public class ShopData : DataBase
{
    private Dictionary<long, ShopExcel> shopDic = [];
    private Dictionary<long, ShopRefreshExcel> shopRefreshDic = [];
    private HashSet<long> recruitIds = [], goodsIds = [], gachaGroupIds = [];

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<ShopExcelTable>();
        LoadTableFromAsset<ShopRefreshExcelTable>();
        LoadTableFromAsset<ShopRecruitExcelTable>();
        LoadTableFromAsset<GoodsExcelTable>();
        LoadTableFromAsset<GachaGroupExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        shopDic = DataManager.GetTable<ShopExcelTable>().Rows().ToDictionary(row => row.Id);
        shopRefreshDic = DataManager.GetTable<ShopRefreshExcelTable>().Rows().ToDictionary(row => row.Id);
        recruitIds = DataManager.GetTable<ShopRecruitExcelTable>().Rows().Select(row => row.Id).ToHashSet();
        goodsIds = DataManager.GetTable<GoodsExcelTable>().Rows().Select(row => row.Id).ToHashSet();
        gachaGroupIds = DataManager.GetTable<GachaGroupExcelTable>().Rows().Select(row => row.ID).ToHashSet();
    }

    public ShopExcel? FindShopExcelData(long id) => shopDic.Optional(id);

    public ShopRefreshExcel? FindShopRefreshExcel(long id) => shopRefreshDic.Optional(id);

    public bool HasRecruitData(long id) => recruitIds.Contains(id);

    public bool HasGoodsId(long uniqueId) => goodsIds.Contains(uniqueId);

    public bool HasGachaGroup(long index) => gachaGroupIds.Contains(index);
}

public class MemoryLobbyData : DataBase
{
    private Dictionary<long, MemoryLobbyExcel> lobbyDic = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<MemoryLobbyExcelTable>();

    protected override void LoadDataFromTables() => lobbyDic = DataManager.GetTable<MemoryLobbyExcelTable>().Rows().ToDictionary(row => row.Id);

    public MemoryLobbyExcel Get(long uniqueId) => lobbyDic[uniqueId];

    public bool TryGet(long uniqueId, out MemoryLobbyExcel excel) => lobbyDic.TryGetValue(uniqueId, out excel);
}

public class CafeData : DataBase
{
    private Dictionary<long, FurnitureExcel> furnitureDic = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<FurnitureExcelTable>();

    protected override void LoadDataFromTables() => furnitureDic = DataManager.GetTable<FurnitureExcelTable>().Rows().ToDictionary(row => row.Id);

    public bool TryGetFurniture(long id, out FurnitureExcel excel) => furnitureDic.TryGetValue(id, out excel);

    public FurnitureExcel GetFurniture(long id) => furnitureDic.GetValueOrDefault(id);
}

public class FriendData : DataBase
{
    private Dictionary<long, IdCardBackgroundExcel> backgroundDic = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<IdCardBackgroundExcelTable>();

    protected override void LoadDataFromTables() => backgroundDic = DataManager.GetTable<IdCardBackgroundExcelTable>().Rows().ToDictionary(row => row.Id);

    public bool TryGetBgExcel(long id, out IdCardBackgroundExcel excel) => backgroundDic.TryGetValue(id, out excel);
}

/// One message of the academy's messenger.
public class AcademyMessageData
{
    public string? MessageKr { get; set; }
    public string? MessageJp { get; set; }
}

public class AccountExpInfoData : DataBase
{
    private Dictionary<int, AccountLevelExcel> levelDic = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<AccountLevelExcelTable>();

    protected override void LoadDataFromTables() => levelDic = DataManager.GetTable<AccountLevelExcelTable>().Rows().ToDictionary(row => (int)row.Level);

    public bool TryGetValue(int level, out AccountLevelExcel excel) => levelDic.TryGetValue(level, out excel);
}

public class AcademyData : DataBase
{
    private List<(long RankSum, long Tickets)> ticketMax = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<AcademyTicketExcelTable>();

    protected override void LoadDataFromTables() =>
        ticketMax = [.. DataManager.GetTable<AcademyTicketExcelTable>().Rows().Select(row => (row.LocationRankSum, row.ScheduleTicktetMax))];

    /// None when no row begins at or below the rank.
    public long? GetAcademyTicketMax(long totalRank) => ticketMax.Where(row => row.RankSum <= totalRank).Max(row => (long?)row.Tickets);
}

public class EventContentData : DataBase
{
    private Dictionary<(long, EventContentType), EventContentSeasonExcel> seasonDic = [];
    private Dictionary<long, long> miniEventTokenMax = [];

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<EventContentSeasonExcelTable>();
        LoadTableFromAsset<EventContentMiniEventTokenExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        seasonDic = DataManager.GetTable<EventContentSeasonExcelTable>().Rows().ToDictionary(row => (row.EventContentId, row.EventContentType));
        miniEventTokenMax = DataManager.GetTable<EventContentMiniEventTokenExcelTable>().Rows().LastBy(row => row.EventContentId, row => row.MaximumAmount);
    }

    public long GetMiniEventTokenMax(long eventContentId) => miniEventTokenMax.GetValueOrDefault(eventContentId);

    public bool HasSeason(long eventContentId, EventContentType type) => seasonDic.ContainsKey((eventContentId, type));

    /// Open from its opening until it closes; a season without readable times is closed.
    public bool IsSeasonOpen(long eventContentId, EventContentType type, DateTime serverTime) => seasonDic.TryGetValue((eventContentId, type), out var row)
        && TimeService.TryParse(row.EventContentOpenTime, out var open) && TimeService.TryParse(row.EventContentCloseTime, out var close)
        && open <= serverTime && serverTime < close;
}

public class WorldRaidData : DataBase
{
    private List<WorldRaidSeasonManageExcel> seasons = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<WorldRaidSeasonManageExcelTable>();

    protected override void LoadDataFromTables() => seasons = [.. DataManager.GetTable<WorldRaidSeasonManageExcelTable>().Rows()];

    public bool AnySeasonOpen(CurrencyTypes ticketType, DateTime serverTime) => seasons.Exists(row => row.EventContentId != 0 && row.EnterTicket == ticketType
        && DataManager.Get<EventContentData>()?.IsSeasonOpen(row.EventContentId, EventContentType.WorldRaid, serverTime) == true);
}
