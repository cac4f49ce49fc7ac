namespace Zorv.Data;

// Accessors that so far only find rows. Each moves to a file of its own when it learns more.

public class CharacterData : DataBase
{
    private Dictionary<long, CharacterExcel> characterDic = [];
    private HashSet<long> tacticalSupportIds = [];

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<CharacterExcelTable>();
        LoadTableFromAsset<TacticalSupportSystemExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        characterDic = DataManager.GetTable<CharacterExcelTable>().Rows().ToDictionary(row => row.Id);
        tacticalSupportIds = DataManager.GetTable<TacticalSupportSystemExcelTable>().Rows().Select(row => row.Id).ToHashSet();
    }

    public bool TryGetCharacterData(long characterId, out CharacterExcel excel) => characterDic.TryGetValue(characterId, out excel);

    public bool HasTSSExcel(long uniqueId) => tacticalSupportIds.Contains(uniqueId);
}

public class CurrencyData : DataBase
{
    private Dictionary<CurrencyTypes, CurrencyExcel> currencyDic = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<CurrencyExcelTable>();

    protected override void LoadDataFromTables() => currencyDic = DataManager.GetTable<CurrencyExcelTable>().Rows().ToDictionary(row => row.CurrencyType);

    public bool TryGetValue(long uniqueId, out CurrencyExcel excel) => uniqueId == (int)uniqueId && Enum.IsDefined((CurrencyTypes)uniqueId)
        ? currencyDic.TryGetValue((CurrencyTypes)uniqueId, out excel)
        : throw new ArgumentException($"{uniqueId} is not defiend in currencyType", nameof(uniqueId));
}

public class EquipmentItemData : DataBase
{
    private Dictionary<long, EquipmentExcel> equipmentDic = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<EquipmentExcelTable>();

    protected override void LoadDataFromTables() => equipmentDic = DataManager.GetTable<EquipmentExcelTable>().Rows().ToDictionary(row => row.Id);

    public bool HasEquipmentData(long itemID) => equipmentDic.ContainsKey(itemID);

    public bool TryGetEquipmentData(long itemId, out EquipmentExcel equipmentExcel) => equipmentDic.TryGetValue(itemId, out equipmentExcel);
}

public class GearData : DataBase
{
    private Dictionary<long, CharacterGearExcel> gearDic = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<CharacterGearExcelTable>();

    protected override void LoadDataFromTables() => gearDic = DataManager.GetTable<CharacterGearExcelTable>().Rows().ToDictionary(row => row.Id);

    public bool TryGetGearExcel(long id, out CharacterGearExcel excel) => gearDic.TryGetValue(id, out excel);
}

public class ItemData : DataBase
{
    private Dictionary<long, ItemExcel> itemDic = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<ItemExcelTable>();

    protected override void LoadDataFromTables() => itemDic = DataManager.GetTable<ItemExcelTable>().Rows().ToDictionary(row => row.Id);

    public bool HasData(long itemID) => itemDic.ContainsKey(itemID);

    public ItemExcel GetData(long itemId) => itemDic[itemId];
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
