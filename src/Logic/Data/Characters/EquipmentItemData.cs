/*
 * Answers questions about equipment by id, category, tier and level from indexes held in memory.
 * LoadAllTablesFromAsset brings in the tables and LoadDataFromTables then builds the indexes, so a
 * lookup made before that finds nothing. Tiers form a chain, in which each row names its successor
 * in NextTierEquipment and 0 ends the chain; the tier methods walk it forwards or search it
 * backwards. Experience comes from one level table shared by all equipment, with a column per
 * tier.
 */
namespace Zorv.Data;

public class EquipmentItemData : DataBase
{
    private Dictionary<long, EquipmentExcel> equipmentTable = [];
    private Dictionary<long, EquipmentStatExcel> equipmentStatTable = [];
    /// <summary>The row of level L stands at position L - 1, whatever its own level says.</summary>
    private List<EquipmentLevelExcel> equipmentLevelTable = [];
    private Dictionary<long, List<Tag>> tagTables = [];
    /// <summary>
    /// Ids that some row names as its next tier, so each id here has a predecessor. The 0 that ends
    /// a chain is left out.
    /// </summary>
    private List<long> tierUpEquipemntIds = [];

    public IEnumerable<long> Ids => equipmentTable.Keys;
    public IEnumerable<EquipmentExcel> EquipmentExcels => equipmentTable.Values;
    public IReadOnlyList<long> TierUpEquipemntIds => tierUpEquipemntIds;

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<CharacterWeaponExcelTable>();
        LoadTableFromAsset<EquipmentExcelTable>();
        LoadTableFromAsset<EquipmentLevelExcelTable>();
        LoadTableFromAsset<EquipmentStatExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        // ToDictionary throws on a repeated id, so a duplicate row stops the load here. The tags
        // and the tier ids below are derived from this dictionary and must come after it.
        equipmentTable = DataManager.GetTable<EquipmentExcelTable>().Rows().ToDictionary(row => row.Id);
        tagTables = equipmentTable.ToDictionary(entry => entry.Key, entry => entry.Value.GetTagsArray().ToList());
        tierUpEquipemntIds = [.. equipmentTable.Values.Select(row => row.NextTierEquipment).Where(id => id != 0)];
        // The rows keep the order of the table, because Level finds them by position and not by a
        // key.
        equipmentLevelTable = [.. DataManager.GetTable<EquipmentLevelExcelTable>().Rows()];
        equipmentStatTable = DataManager.GetTable<EquipmentStatExcelTable>().Rows().ToDictionary(row => row.EquipmentId);
    }

    public EquipmentExcel GetEquipmentData(long id) => equipmentTable.Row(id);

    public EquipmentExcel GetData(long id) => equipmentTable.Row(id);

    public bool TryGetEquipmentData(long id, out EquipmentExcel row) => equipmentTable.TryGetValue(id, out row);

    public bool HasEquipmentData(long id) => equipmentTable.ContainsKey(id);

    public Dictionary<long, EquipmentExcel>.Enumerator GetEquipmentExcelEnumerator() => equipmentTable.GetEnumerator();

    /// <summary>
    /// The id list is asked first, so an id without a predecessor never starts the search through
    /// the rows. If several rows lead to the same id, the first one met is returned.
    /// </summary>
    public bool TryGetPreviousTierEquipmentData(long id, out EquipmentExcel row)
    {
        row = tierUpEquipemntIds.Contains(id) ? equipmentTable.Values.FirstOrDefault(candidate => candidate.NextTierEquipment == id)
            : default;
        // A search without a match leaves the default row, which counts as empty; the result rests
        // on that instead of a separate flag.
        return !row.IsEmpty;
    }

    public List<EquipmentExcel> GetEquipmentFromCategory(EquipmentCategory category) =>
        [.. equipmentTable.Values.Where(row => row.EquipmentCategory == category)];

    /// <summary>
    /// The base tier is a row of the category that starts at tier 1 and can be worn; rows that fail
    /// either test are passed over.
    /// </summary>
    public bool TryGetBaseTierEquipmentFromCategory(EquipmentCategory category, out EquipmentExcel row)
    {
        row = equipmentTable.Values.FirstOrDefault(candidate => candidate.EquipmentCategory == category && candidate.TierInit == 1
            && candidate.Wear);
        return !row.IsEmpty;
    }

    /// <summary>
    /// Collects the rows from the given id up to the end of its chain, in tier order. With 1
    /// leading to 2, 2 to 3 and 3 to 0, id 1 gives three rows and id 2 gives two; an unknown id
    /// gives an empty list.
    /// </summary>
    public List<EquipmentExcel> GetBaseTierToEndTierExcels(long baseTierId)
    {
        var tiers = new List<EquipmentExcel>();
        var seen = new HashSet<long>();
        // An id that was already visited makes seen.Add return false, so a chain that leads back
        // into itself ends instead of running forever. The closing 0 ends it as an id without a
        // row.
        for (var id = baseTierId; seen.Add(id) && equipmentTable.TryGetValue(id, out var row); id = row.NextTierEquipment)
            tiers.Add(row);
        return tiers;
    }

    public EquipmentStatExcel GetEquipmentStatExcel(long equipmentId) => equipmentStatTable.Row(equipmentId);

    public bool TryGetEquipmentStatExcel(long equipmentId, out EquipmentStatExcel row) =>
        equipmentStatTable.TryGetValue(equipmentId, out row);

    /// <summary>
    /// A found row may itself hold 0, so the return value, not exp, tells whether the equipment has
    /// stats.
    /// </summary>
    public bool TryGetLevelUpFeedAddExp(long equipmentId, out long exp)
    {
        var found = equipmentStatTable.TryGetValue(equipmentId, out var row);
        exp = found ? row.LevelUpFeedAddExp : 0;
        return found;
    }

    public bool TryGetMaxLevel(long id, out long maxLevel)
    {
        var found = equipmentTable.TryGetValue(id, out var row);
        maxLevel = found ? row.MaxLevel : 0;
        return found;
    }

    public bool TryGetTags(long id, out List<Tag>? tags) => tagTables.TryGetValue(id, out tags);

    public static bool HasLevelExpData(long level) => true;

    /// <summary>
    /// Level 1 is at position 0. The range is checked before the cast to int, and a level outside
    /// it gives an empty row, which the experience methods turn into 0.
    /// </summary>
    private EquipmentLevelExcel Level(long level) =>
        level >= 1 && level <= equipmentLevelTable.Count ? equipmentLevelTable[(int)level - 1] : default;

    public long GetRequiredExpToLevelUp(long level, int tier) =>
        Level(level) is { IsEmpty: false } row ? RowIndexes.At(row.TierLevelExp, row.TierLevelExpLength, tier) : 0;

    public long GetTotalExp(long level, int tier) =>
        Level(level) is { IsEmpty: false } row ? RowIndexes.At(row.TotalExp, row.TotalExpLength, tier) : 0;

    public long GetMaxToTotalExp(long maxLevel, int tier) => GetTotalExp(maxLevel, tier);

    /// <summary>
    /// Equipment without a shop category gets no entry. The parcel type is part of the key, so the
    /// result is addressed by the same pair as a parcel.
    /// </summary>
    public Dictionary<(ParcelType, long), List<ShopCategoryType>> GetParcelTooltipData() =>
        equipmentTable.Values.Where(row => row.ShopCategoryLength > 0)
        .ToDictionary(row => (ParcelType.Equipment, row.Id), row => row.GetShopCategoryArray().ToList());

    public Dictionary<(ParcelType, long), List<EquipmentCategory>> GetStatParcelTooltipData() =>
        equipmentTable.Values.ToDictionary(row => (ParcelType.Equipment, row.Id),
            row => new List<EquipmentCategory> { row.EquipmentCategory });

    /// <summary>
    /// Problems are reported through DataValidator row by row, and the result stays true, so one
    /// bad row doesn't keep the later ones from being checked.
    /// </summary>
    public override bool ValidateExcel()
    {
        foreach (var row in equipmentTable.Values)
        {
            DataValidator.Validate_AddUniqueId(this, row.Id);
            DataValidator.Validate_RangeValue(row.StackableMax, 1, int.MaxValue,
                $"EquipmentExcel UniqueId={row.Id} StackableMax is out of range = {row.StackableMax}");
        }
        foreach (var row in equipmentStatTable.Values)
        {
            DataValidator.ValidateCheckRelation(equipmentTable, row.EquipmentId,
                $"EquipmentItemStatExcel UniqueId={row.EquipmentId} is not found in EquipmentItemExcel");
            // Category and feed experience must be both set or both zero. A category of 0 with 50
            // experience is logged, and so is a real category with 0 experience.
            if ((row.EquipmentCategory == 0) != (row.LevelUpFeedAddExp == 0))
                DataValidator.WriteErrorLog(
                    $"EquipmentStatExcel EquipmentCategory {row.EquipmentId}: {row.EquipmentCategory}, LevelUpFeedAddExp {row.LevelUpFeedAddExp} 값이 비어 있습니다.");
        }
        return true;
    }
}
