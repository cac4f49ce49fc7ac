/*
 * Answers name and description lookups from two dictionaries, one for things and one for skills,
 * both keyed by hash. A caller with a parcel type and id goes through GetEtcHash first, which
 * fetches the hash from the row in the accessor for that type, or computes it from a string for
 * kinds without such a row. That happens at the time of the question and not while loading, so the
 * accessors asked, such as GearData or ShopData, must be loaded by then. The text is finally
 * picked by the player's current language, and a language other than Japanese or Korean gives an
 * empty text.
 */
namespace Zorv.Data;

/// <summary>
/// Names and descriptions of things and skills, by the name hash that their own rows carry. A text that is missing is empty.
/// </summary>
public class LocalizeEtcData : DataBase
{
    private Dictionary<uint, LocalizeEtcExcel> etcDic = [];
    private Dictionary<uint, LocalizeSkillExcel> skillDic = [];

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<LocalizeEtcExcelTable>();
        LoadTableFromAsset<LocalizeSkillExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        // Repeated keys are tolerated here and the last row wins. Each load builds new
        // dictionaries, so nothing from an earlier load remains.
        etcDic = DataManager.GetTable<LocalizeEtcExcelTable>().Rows().LastBy(row => row.Key);
        skillDic = DataManager.GetTable<LocalizeSkillExcelTable>().Rows().LastBy(row => row.Key);
    }

    public string GetName(ParcelInfo info) => GetName(info.Key.Type, info.Key.Id);

    /// <summary>
    /// The hash depends on the kind. Equipment is looked up among the gears first and then among
    /// the equipment items. LocationExp pads the id to two digits, so 7 hashes "LocationExp_07" and
    /// 123 hashes "LocationExp_123". A card background without a row hashes its type and id, as in
    /// "IdCardBackground_5".
    /// </summary>
    public string GetName(ParcelType type, long parcelID) => GetName(GetEtcHash(type, parcelID));

    public string GetName(uint xxHash) =>
        etcDic.TryGetValue(xxHash, out var row) ? InLanguage(row, row => row.NameKr, row => row.NameJp) : "";

    /// <summary>
    /// Ignores the player's language and reads the Korean column in each case.
    /// </summary>
    public string GetCharacterNameKr(uint localizeEtcId) => etcDic.TryGetValue(localizeEtcId, out var row) ? row.NameKr : "";

    public string GetDescription(ParcelType type, long parcelID) => GetDescription(GetEtcHash(type, parcelID));

    public string GetDescription(uint xxHash) =>
        etcDic.TryGetValue(xxHash, out var row) ? InLanguage(row, row => row.DescriptionKr, row => row.DescriptionJp) : "";

    public bool HasData(ParcelInfo info) => HasData(info.Key.Type, info.Key.Id);

    public bool HasData(ParcelType type, long parcelID) => HasData(GetEtcHash(type, parcelID));

    /// <summary>
    /// Tells only that a row exists; its name or description may still come out empty.
    /// </summary>
    public bool HasData(uint hash) => etcDic.ContainsKey(hash);

    public bool HasSkillData(uint hash) => skillDic.ContainsKey(hash);

    public string GetSkillName(uint xxHash) =>
        skillDic.TryGetValue(xxHash, out var row) ? InLanguage(row, row => row.NameKr, row => row.NameJp) : "";

    public string GetSkillDescription(uint xxHash) =>
        skillDic.TryGetValue(xxHash, out var row) ? InLanguage(row, row => row.DescriptionKr, row => row.DescriptionJp) : "";

    public string GetSkillInvokeLocalize(uint xxHash) =>
        skillDic.TryGetValue(xxHash, out var row) ? InLanguage(row, row => row.SkillInvokeLocalizeKr, row => row.SkillInvokeLocalizeJp)
        : "";

    /// <summary>Reads only the column asked for: every read deciphers.</summary>
    private static string InLanguage<TRow>(TRow row, Func<TRow, string> kr, Func<TRow, string> jp) => Player.Current.Language switch
    {
        Language.Jp => jp(row),
        Language.Kr => kr(row),
        _ => "",
    };

    /// <summary>The name hash of a thing; 0, which names nothing, when it has no row. Kinds without rows are named as a whole.</summary>
    private static uint GetEtcHash(ParcelType type, long parcelId) => type switch
    {
        ParcelType.Character or ParcelType.TSS => DataManager.Need<CharacterData>().TryGetCharacterData(parcelId, out var character)
            ? character.LocalizeEtcId : 0,
        ParcelType.Currency => DataManager.Need<CurrencyData>().TryGetValue(parcelId, out var currency) ? currency.LocalizeEtcId : 0,
        ParcelType.Equipment when DataManager.Need<GearData>().TryGetGearExcel(parcelId, out var gear) => gear.LocalizeEtcId,
        ParcelType.Equipment => DataManager.Need<EquipmentItemData>().TryGetEquipmentData(parcelId, out var equipment)
            ? equipment.LocalizeEtcId : 0,
        ParcelType.Item => DataManager.Need<ItemData>() is var items && items.HasData(parcelId) ? items.GetData(parcelId).LocalizeEtcId : 0,
        ParcelType.Shop => DataManager.Need<ShopData>().FindShopExcelData(parcelId)?.LocalizeEtcId ?? 0,
        ParcelType.ShopRefresh => DataManager.Need<ShopData>().FindShopRefreshExcel(parcelId)?.LocalizeEtcId ?? 0,
        ParcelType.MemoryLobby => DataManager.Need<MemoryLobbyData>().Get(parcelId).LocalizeEtcId,
        ParcelType.Furniture => DataManager.Need<CafeData>().TryGetFurniture(parcelId, out var furniture) ? furniture.LocalizeEtcId : 0,
        ParcelType.LocationExp => XXHashService.CalculateHash($"LocationExp_{parcelId:D2}"),
        ParcelType.IdCardBackground => DataManager.Need<FriendData>().TryGetBgExcel(parcelId, out var background) ? background.LocalizeEtcId
            : XXHashService.CalculateHash($"{type}_{parcelId}"),
        _ => XXHashService.CalculateHash(type.ToString()),
    };
}
