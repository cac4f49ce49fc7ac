/*
 * Holds the cafe's tables: which characters visit and how they react, the furniture with its
 * groups, tags, trophies and templates, and the cafe ranks. LoadAllTablesFromAsset loads the
 * tables, and LoadDataFromTables builds the dictionaries, some of them derived from others, so the
 * order of its steps matters. The public methods only read these dictionaries and report an
 * unknown key by false, null, zero or a default value. CafeVisitIgnoreInfo is made once per
 * visitor during loading and later answers whether an unowned character may come at a given time.
 */
namespace Zorv.Data;

/// <summary>Keeps a character from visiting during a period, as long as the player doesn't own it.</summary>
public class CafeVisitIgnoreInfo
{
    private readonly bool _ignoreIfUnobtained;
    private readonly DateTime _startTime, _endTime;

    public CafeVisitIgnoreInfo(CafeInteractionExcel row)
    {
        CharacterUniqueId = row.CharacterId;
        _ignoreIfUnobtained = row.IgnoreIfUnobtained;
        // The dates are parsed only when the rule applies, so rows without the rule may leave
        // their date texts unfilled. The two fields then keep their default and aren't read, as
        // CanVisitWhenUnobtained stops at the flag.
        if (_ignoreIfUnobtained)
        {
            _startTime = TimeService.Parse(row.IgnoreIfUnobtainedStartDate);
            _endTime = TimeService.Parse(row.IgnoreIfUnobtainedEndDate);
        }
    }

    public long CharacterUniqueId { get; }

    /// <summary>
    /// Without the rule the answer is true at any time. With it, the character may come only when
    /// TimeService finds `serverTime` out of the period.
    /// </summary>
    public bool CanVisitWhenUnobtained(DateTime serverTime) =>
        !_ignoreIfUnobtained || TimeService.OutOfDate(serverTime, _startTime, _endTime);
}

/// <summary>
/// Records compare by value, but a List compares by reference: two infos with equal elements in
/// separate lists aren't equal.
/// </summary>
public sealed record CafeFurnitureTemplateInfo
{
    public long TemplateId { get; init; }
    public string? ThumbnailImagePath { get; init; }
    public string? ImagePath { get; init; }
    public FurnitureTemplateExcel TemplateExcel { get; init; }
    public List<FurnitureTemplateElementExcel>? Elements { get; init; }
}

/// <summary>The cafe: its visitors, what stands there, and what a better cafe gives.</summary>
public partial class CafeData : DataBase
{
    private Dictionary<long, CafeInteractionExcel> interactionTable = [];
    private Dictionary<long, ParcelInfo> interactionRewardTable = [];
    /// <summary>
    /// From a state's name to the characters that have it, the reverse of how the rows store it.
    /// </summary>
    private Dictionary<string, List<long>> furnitureInteractionStateTable = [];
    private Dictionary<long, CafeVisitIgnoreInfo> _visitIgnoreTable = [];
    private Dictionary<long, CafeRankExcel> cafeRanks = [];
    private Dictionary<long, FurnitureExcel> furnitureTable = [];
    private Dictionary<long, List<long>> furnitureIdsByGroup = [];
    private Dictionary<long, FurnitureGroupExcel> groupTable = [];
    /// <summary>
    /// Filled at load with a list per piece of furniture, so that searches by tag don't have to
    /// build the tag array again from the row.
    /// </summary>
    private Dictionary<long, List<Tag>> furnitureTags = [];
    private Dictionary<long, TrophyCollectionExcel> trophyCollectionTable = [];
    private Dictionary<long, FurnitureTemplateExcel> furnitureTemplateTable = [];
    private Dictionary<long, List<FurnitureTemplateElementExcel>> furnitureTemplateElementTable = [];

    public IEnumerable<long> InteractableCharacters => interactionTable.Keys;
    public IEnumerable<long> FurnitureKeys => furnitureTable.Keys;
    public IEnumerable<FurnitureExcel> FurnitureExcels => furnitureTable.Values;
    public IEnumerable<long> TrophyCollectionGroupIds => trophyCollectionTable.Keys;
    public IEnumerable<TrophyCollectionExcel> TrophyCollectionExcels => trophyCollectionTable.Values;
    public IEnumerable<FurnitureTemplateExcel> TemplateExcels => furnitureTemplateTable.Values;
    /// <summary>
    /// DefaultIfEmpty supplies a 0 when there are no ranks; Max would throw on an empty sequence.
    /// </summary>
    public long MaxCafeRank => cafeRanks.Keys.DefaultIfEmpty().Max();

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<CafeInteractionExcelTable>();
        LoadTableFromAsset<FurnitureExcelTable>();
        LoadTableFromAsset<CafeRankExcelTable>();
        LoadTableFromAsset<FurnitureGroupExcelTable>();
        LoadTableFromAsset<TrophyCollectionExcelTable>();
        LoadTableFromAsset<FurnitureTemplateExcelTable>();
        LoadTableFromAsset<FurnitureTemplateElementExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        // Kept as a list because the rows are gone through twice, once for the table by character
        // and once for the states.
        var interactions = DataManager.GetTable<CafeInteractionExcelTable>().Rows().ToList();
        interactionTable = interactions.LastBy(row => row.CharacterId);
        // Rewards and visit rules are both derived from interactionTable, which must be filled
        // first. The three dictionaries therefore share the same keys.
        interactionRewardTable = interactionTable.ToDictionary(pair => pair.Key,
            pair => new ParcelInfo(pair.Value.FavorEmoticonRewardParcelType, pair.Value.FavorEmoticonRewardId,
                pair.Value.FavorEmoticonRewardAmount));
        _visitIgnoreTable = interactionTable.ToDictionary(pair => pair.Key, pair => new CafeVisitIgnoreInfo(pair.Value));
        // A state written as " Sit " is stored as "sit", so a lookup must pass the name in that
        // form. Distinct comes after this clean-up: a character listing both "Sit" and "sit "
        // appears once under "sit". The source is the full list of rows, so states from several
        // rows of one character come together. The invariant culture keeps the keys the same
        // whatever the device's language.
        furnitureInteractionStateTable = interactions.SelectMany(row => row.GetCafeCharacterStateArray()
            .Select(state => (State: state.Trim().ToLowerInvariant(), row.CharacterId)))
            .Distinct().ListsBy(pair => pair.State, pair => pair.CharacterId);

        furnitureTable = DataManager.GetTable<FurnitureExcelTable>().Rows().LastBy(row => row.Id);
        furnitureTags = furnitureTable.ToDictionary(pair => pair.Key, pair => pair.Value.GetTagsArray().ToList());
        // Furniture without a set isn't filtered out, so it is gathered under its own SetGroudpId,
        // such as 0.
        furnitureIdsByGroup = furnitureTable.ListsBy(pair => pair.Value.SetGroudpId, pair => pair.Key);
        // From here on the tables loaded with ToDictionary need unique keys, as a repeated rank,
        // group or template id throws.
        cafeRanks = DataManager.GetTable<CafeRankExcelTable>().Rows().ToDictionary(row => row.Rank);
        groupTable = DataManager.GetTable<FurnitureGroupExcelTable>().Rows().ToDictionary(row => row.Id);
        trophyCollectionTable = DataManager.GetTable<TrophyCollectionExcelTable>().Rows().ToDictionary(row => row.GroupId);
        furnitureTemplateTable = DataManager.GetTable<FurnitureTemplateExcelTable>().Rows().ToDictionary(row => row.FurnitureTemplateId);
        furnitureTemplateElementTable = DataManager.GetTable<FurnitureTemplateElementExcelTable>().Rows()
            .ListsBy(row => row.FurnitureTemplateId);
    }

    public bool TryGetInteraction(long characterId, out CafeInteractionExcel excel) => interactionTable.TryGetValue(characterId, out excel);

    public bool TryGetInteractionReward(long characterId, out ParcelInfo? parcel) =>
        interactionRewardTable.TryGetValue(characterId, out parcel);

    /// <summary>State names are kept trimmed and in lower case.</summary>
    public List<long>? GetFurnitureInteractionCharacters(string stateName) => furnitureInteractionStateTable.GetValueOrDefault(stateName);

    public bool TryGetCafeVisitIgnoreInfo(long characterId, out CafeVisitIgnoreInfo? info) =>
        _visitIgnoreTable.TryGetValue(characterId, out info);

    public bool TryGetFurniture(long id, out FurnitureExcel excel) => furnitureTable.TryGetValue(id, out excel);

    /// <summary>
    /// An unknown id gives the default value of FurnitureExcel; use TryGetFurniture where a miss
    /// has to be told from a hit.
    /// </summary>
    public FurnitureExcel GetFurniture(long id) => furnitureTable.GetValueOrDefault(id);

    /// <summary>
    /// Unknown furniture adds 0, so a sum over placed furniture needs no check of its own.
    /// </summary>
    public long GetFurnitureComfort(long id) => furnitureTable.TryGetValue(id, out var row) ? row.ComfortBonus : 0;

    /// <summary>
    /// Searches through the tags of the whole furniture table on each call. The list is new each
    /// time, so the caller may change it.
    /// </summary>
    public List<long> GetFurnitureIdListFromTag(Tag tag) =>
        [.. furnitureTags.Where(pair => pair.Value.Contains(tag)).Select(pair => pair.Key)];

    public bool TryGetFurnitureTags(long id, out List<Tag>? tags) => furnitureTags.TryGetValue(id, out tags);

    /// <summary>
    /// Returns the stored list, not a copy, or null for an unknown id. Changing it would also
    /// change what GetFurnitureIdListFromTag finds.
    /// </summary>
    public List<Tag>? GetFurnitureTags(long id) => furnitureTags.GetValueOrDefault(id);

    public bool TryGetCafeRank(long level, out CafeRankExcel excel) => cafeRanks.TryGetValue(level, out excel);

    public bool TryGetFurnitureGroup(long groupId, out FurnitureGroupExcel excel) => groupTable.TryGetValue(groupId, out excel);

    public IEnumerable<long>? GetFurnitureIdsToGroupId(long groupId) => furnitureIdsByGroup.GetValueOrDefault(groupId);

    public bool TryGetTrophyCollectionExcel(long groupId, out TrophyCollectionExcel excel) =>
        trophyCollectionTable.TryGetValue(groupId, out excel);

    /// <summary>
    /// Three outcomes: an unknown template gives false and null elements; a known one without
    /// elements gives true and an empty sequence; otherwise true and its elements. After true, the
    /// elements can be walked through without a null check.
    /// </summary>
    public bool TryGetFurnitureTemplateExcel(long templateId, out FurnitureTemplateExcel template,
        out IEnumerable<FurnitureTemplateElementExcel>? elements)
    {
        var found = furnitureTemplateTable.TryGetValue(templateId, out template);
        elements = found ? furnitureTemplateElementTable.GetValueOrDefault(templateId) ?? [] : null;
        return found;
    }
}
