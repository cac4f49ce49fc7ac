/*
 * Loads two separate sets of data: coupon items by id, and rewards for time played within a
 * period. For the latter, each row is kept as it is and also turned into a
 * CumulativeTimeRewardInfo with parsed dates and rewards by seconds played. Both dictionaries of
 * time rewards share the same ids, since the second is built from the first.
 */
namespace Zorv.Data;

public class CouponStuffData : DataBase
{
    public Dictionary<long, CouponStuffExcel?> Dictionary { get; set; } = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<CouponStuffExcelTable>();

    protected override void LoadDataFromTables() =>
        Dictionary = DataManager.GetTable<CouponStuffExcelTable>().Rows().ToDictionary(row => row.StuffId, row => (CouponStuffExcel?)row);

    public override bool ValidateExcel()
    {
        // The values are nullable, so OfType both skips nulls and unwraps the rest for the check.
        foreach (var row in Dictionary.Values.OfType<CouponStuffExcel>())
            DataValidator.ValidateParcel(row.ParcelType, row.ParcelId, $"CouponStuff, StuffId: {row.StuffId}");
        return true;
    }
}

/// <summary>Rewards for time played within a period.</summary>
public class CumulativeTimeRewardData : DataBase
{
    private Dictionary<long, CumulativeTimeRewardInfo> infoDictionary = [];
    private Dictionary<long, CumulativeTimeRewardExcel> excelDictionary = [];

    public IEnumerable<CumulativeTimeRewardInfo> AllInfo => infoDictionary.Values;

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<CumulativeTimeRewardExcelTable>();

    protected override void LoadDataFromTables()
    {
        // A repeated id throws here and stops the load, before any info is built.
        excelDictionary = DataManager.GetTable<CumulativeTimeRewardExcelTable>().Rows().ToDictionary(row => row.Id);
        infoDictionary = excelDictionary.ToDictionary(pair => pair.Key, pair => new CumulativeTimeRewardInfo(pair.Value));
    }

    public CumulativeTimeRewardInfo? Get(long uniqueId) => infoDictionary.GetValueOrDefault(uniqueId);

    public CumulativeTimeRewardExcel? GetExcel(long uniqueId) => excelDictionary.Optional(uniqueId);

    public override bool ValidateExcel()
    {
        foreach (var row in excelDictionary.Values)
        {
            DataValidator.Validate_AddUniqueId(this, row.Id);
            for (var i = 0; i < row.RewardIdLength; i++)
                DataValidator.ValidateParcel(row.RewardParcelType(i), row.RewardId(i), "CumulativeTimeReward");
        }
        return true;
    }
}

public class CumulativeTimeRewardInfo
{
    public long UniqueId { get; set; }
    public DateTime StartDate { get; set; }
    public DateTime EndDate { get; set; }

    /// <summary>Seconds played to what they give, in the table's order.</summary>
    public Dictionary<long, ParcelInfo> RewardsByTimeCondition { get; set; } = [];

    public CumulativeTimeRewardInfo()
    {
    }

    public CumulativeTimeRewardInfo(CumulativeTimeRewardExcel excel)
    {
        UniqueId = excel.Id;
        // An unreadable start puts no lower bound on the period, and an unreadable end no upper
        // one.
        StartDate = TimeService.TryParse(excel.StartDate, out var start) ? start : DateTime.MinValue;
        EndDate = TimeService.TryParse(excel.EndDate, out var end) ? end : DateTime.MaxValue;
        // The columns run in parallel, and index i picks one reward. With conditions 600 and 1200
        // and types Currency and None, just the key 600 is stored. Two rewards under the same
        // number of seconds make Add throw, so a time can give one parcel only.
        for (var i = 0; i < excel.RewardParcelTypeLength; i++)
            if (excel.RewardParcelType(i) is var type and not ParcelType.None)
                RewardsByTimeCondition.Add(excel.TimeCondition(i), new ParcelInfo(type, excel.RewardId(i), excel.RewardAmount(i)));
    }
}
