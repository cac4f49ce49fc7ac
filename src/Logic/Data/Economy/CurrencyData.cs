/*
 * Looks up currencies by type or numeric id, formats an amount for display, and keeps the
 * reductions of entry costs by group. Loading fills both dictionaries from their tables. The
 * display text also draws on the current player and on AcademyData, so it needs more than this
 * class's own tables.
 */
namespace Zorv.Data;

/// <summary>What entering a stage costs less, thanks to a monthly product.</summary>
public class ContentEnterCostReduceInfo(ContentEnterCostReduceExcel row)
{
    public long GroupId { get; set; } = row.EnterCostReduceGroupId;
    public long StageId { get; set; } = row.StageId;
    public ContentType ContentType { get; set; } = row.ContentType;
    public ParcelInfo ReduceCost { get; set; } = new(row.ReduceEnterCostType, row.ReduceEnterCostId, row.ReduceAmount);

    /// <summary>Set by the account when it owns the product.</summary>
    public DateTime? RewardEndDate { get; set; }
}

public class CurrencyData : DataBase
{
    private Dictionary<CurrencyTypes, CurrencyExcel> dictionaryByType = [];
    private Dictionary<long, List<ContentEnterCostReduceInfo>> enterCostReduceInfoDic = [];

    public IEnumerable<long> Ids => dictionaryByType.Keys.Select(type => (long)type);

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<CurrencyExcelTable>();
        LoadTableFromAsset<ContentEnterCostReduceExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        dictionaryByType = DataManager.GetTable<CurrencyExcelTable>().Rows().ToDictionary(row => row.CurrencyType);
        enterCostReduceInfoDic = DataManager.GetTable<ContentEnterCostReduceExcelTable>().Rows()
            .ListsBy(row => row.EnterCostReduceGroupId, row => new ContentEnterCostReduceInfo(row));
    }

    public bool TryGetValue(CurrencyTypes type, out CurrencyExcel excel) => dictionaryByType.TryGetValue(type, out excel);

    /// <summary>
    /// The cast to int and back rejects ids outside its range, which could otherwise wrap onto a
    /// real currency: 4294967297 would turn into 1. An undefined id throws, while a defined type
    /// that has no row returns false.
    /// </summary>
    public bool TryGetValue(long uniqueId, out CurrencyExcel excel) => uniqueId == (int)uniqueId && Enum.IsDefined((CurrencyTypes)uniqueId)
        ? TryGetValue((CurrencyTypes)uniqueId, out excel)
        : throw new ArgumentException($"{uniqueId} is not defiend in currencyType", nameof(uniqueId));

    public string GetCurrencySpriteName(CurrencyTypes type) => TryGetValue(type, out var row) ? row.SpriteName : "";

    public string GetCurrencyTextureName(CurrencyTypes type) => TryGetValue(type, out var row) ? row.Icon : "";

    /// <summary>"current/daily refill", for display.</summary>
    public string GetCurrencyCurrencyOverDayMax(CurrencyTypes type)
    {
        var player = Player.Current;
        var amount = CurrencyService.CurrentCurrencySnapshot(player.Currencies, player.Time)?.GetValue(type) ?? 0;
        // The limit for academy tickets depends on the sum of the player's location ranks, not on
        // the row's daily refill. A missing sum or limit counts as 0.
        if (type == CurrencyTypes.AcademyTicket)
            return $"{amount}/{DataManager.Need<AcademyData>().GetAcademyTicketMax(player.Currencies?.AcademyLocationRankSum ?? 0) ?? 0}";
        // A type without a row shows a question mark as its limit, such as "30/?".
        return $"{amount}/{(TryGetValue(type, out var row) ? row.DailyRefillAmount : "?")}";
    }

    /// <summary>
    /// Hands out the stored list itself, so a RewardEndDate set on one of its entries is seen by
    /// later lookups until the tables are loaded again.
    /// </summary>
    public bool TryGetContentEnterCostReduceInfos(long groupId, out List<ContentEnterCostReduceInfo>? infos) =>
        enterCostReduceInfoDic.TryGetValue(groupId, out infos);

    public override bool ValidateExcel()
    {
        foreach (var id in Ids)
            DataValidator.Validate_AddUniqueId(this, id);
        return true;
    }
}
