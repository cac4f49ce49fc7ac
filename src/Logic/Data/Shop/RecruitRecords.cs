/*
 * Holds recruit banners, free recruit periods, bonuses for duplicates and the weighted elements of
 * a draw, filled from table rows. ShopFreeRecruitExcelData ties them together: its constructor
 * links a free period to the goods of its banners, and its two counts tell how many free recruits
 * are granted and used at a given time. Ask both counts with the same time, since an interval that
 * begins in between can change either.
 */
namespace Zorv.Data;

/// <summary>A banner of the recruit screen, with the goods for one and for ten.</summary>
public class ShopRecruitExcelData(ShopRecruitExcel row)
{
    public long Id { get; set; } = row.Id;
    public ShopCategoryType CategoryType { get; set; } = row.CategoryType;
    public bool IsLegacy { get; set; } = row.IsLegacy;
    public long OneGachaGoodsId { get; set; } = row.OneGachaGoodsId;
    public long TenGachaGoodsId { get; set; } = row.TenGachaGoodsId;
    /// <summary>
    /// No fallback is passed, so both ends of the sale period can be null and callers must allow
    /// for that.
    /// </summary>
    public DateTime? SalePeriodFrom { get; set; } = RowValues.Date(row.SalePeriodFrom);
    public DateTime? SalePeriodTo { get; set; } = RowValues.Date(row.SalePeriodTo);
    public bool IsNewbie { get; set; } = row.IsNewbie;
}

/// <summary>From its date on it gives some free recruits.</summary>
public class ShopFreeRecruitPeriodExcelData
{
    public ShopFreeRecruitPeriodExcelData()
    {
    }

    public ShopFreeRecruitPeriodExcelData(ShopFreeRecruitPeriodExcel row)
    {
        ShopFreeRecruitId = row.ShopFreeRecruitId;
        ShopFreeRecruitIntervalId = row.ShopFreeRecruitIntervalId;
        IntervalDate = TimeService.Parse(row.IntervalDate);
        FreeRecruitCount = row.FreeRecruitCount;
    }

    public long ShopFreeRecruitId { get; set; }
    public long ShopFreeRecruitIntervalId { get; set; }
    public DateTime IntervalDate { get; set; }
    public int FreeRecruitCount { get; set; }
}

/// <summary>Recruits for free during a period. What its intervals give adds up, or each interval begins anew.</summary>
public class ShopFreeRecruitExcelData
{
    public ShopFreeRecruitExcelData()
    {
    }

    public ShopFreeRecruitExcelData(ShopFreeRecruitExcel row, IReadOnlyDictionary<long, ShopRecruitExcelData> recruits,
        List<ShopFreeRecruitPeriodExcelData>? periods)
    {
        Id = row.Id;
        FreeRecruitType = row.FreeRecruitType;
        FreeRecruitDecorationImagePath = row.FreeRecruitDecorationImagePath;
        PeriodDataList = periods;
        FreePeriodFrom = RowValues.Date(row.FreeRecruitPeriodFrom);
        FreePeriodTo = RowValues.Date(row.FreeRecruitPeriodTo);
        // Each known banner adds up to two pairs, and ids without a banner are skipped. A goods id
        // of 0 is left out: with 11 for one and 0 for ten, only the pair with 11 is added.
        foreach (var id in row.GetShopRecruitIdArray())
            if (recruits.TryGetValue(id, out var recruit))
                TargetShopRecruitGoodsIds.AddRange(new[] { recruit.OneGachaGoodsId, recruit.TenGachaGoodsId }.Where(goods => goods != 0)
                    .Select(goods => (id, goods)));
    }

    public long Id { get; set; }
    public DateTime? FreePeriodFrom { get; set; }
    public DateTime? FreePeriodTo { get; set; }
    public ShopFreeRecruitType FreeRecruitType { get; set; }
    public string? FreeRecruitDecorationImagePath { get; set; }
    public List<(long ShopRecruitId, long GoodsId)> TargetShopRecruitGoodsIds { get; set; } = [];
    public List<ShopFreeRecruitPeriodExcelData>? PeriodDataList { get; set; }

    /// <summary>
    /// Both ends must be set. If either is missing the period never counts as active, and both
    /// counts below are 0.
    /// </summary>
    public bool IsActive(DateTime now) =>
        FreePeriodFrom is DateTime from && FreePeriodTo is DateTime to && TimeService.Between(now, from, to);

    public int CalcFreeRecruitTotalCount(DateTime now)
    {
        // Keeps the intervals begun by now, including one that starts at this very moment. Outside
        // the period, or without a list, nothing has begun.
        var begun = IsActive(now) ? PeriodDataList?.FindAll(period => period.IntervalDate <= now) ?? [] : [];
        // Say intervals give 10, 5 and 20, and the first two have begun: Accumulation gives 15 and
        // Reset gives 5. Reset takes the last one in list order, so PeriodDataList must be sorted
        // by IntervalDate.
        return FreeRecruitType switch
        {
            ShopFreeRecruitType.Accumulation => begun.Sum(period => period.FreeRecruitCount),
            ShopFreeRecruitType.Reset => begun.LastOrDefault()?.FreeRecruitCount ?? 0,
            _ => 0,
        };
    }

    /// <summary>
    /// Under Reset the stored count holds only while no interval has begun since the last update.
    /// With an update on day 3 and an interval from day 5, day 4 still gives RecruitCount and day 6
    /// gives 0. Nothing is written to the history here. No history, or an inactive period, gives 0.
    /// </summary>
    public int CalcFreeRecruitUsedCount(DateTime now, ShopFreeRecruitHistoryDB? historyDB) =>
        historyDB == null || !IsActive(now) ? 0 : FreeRecruitType switch
        {
            ShopFreeRecruitType.Accumulation => historyDB.RecruitCount,
            ShopFreeRecruitType.Reset
                when PeriodDataList?.Exists(period => historyDB.LastUpdateDate < period.IntervalDate && period.IntervalDate <= now) != true =>
                historyDB.RecruitCount,
            _ => 0,
        };
}

/// <summary>
/// A key of category and character, so the same character in two categories makes two keys.
/// Equality and hash code must cover the same fields: a new one has to enter both.
/// </summary>
public readonly struct PickUpCharacterBonusKeyPair(ShopCategoryType type, long characterId) : IEquatable<PickUpCharacterBonusKeyPair>
{
    public ShopCategoryType CategoryType { get; } = type;
    public long CharacterUniqueId { get; } = characterId;

    public static bool operator ==(PickUpCharacterBonusKeyPair a, PickUpCharacterBonusKeyPair b) =>
        a.CategoryType == b.CategoryType && a.CharacterUniqueId == b.CharacterUniqueId;

    public static bool operator !=(PickUpCharacterBonusKeyPair a, PickUpCharacterBonusKeyPair b) => !(a == b);

    public bool Equals(PickUpCharacterBonusKeyPair other) => this == other;

    public override bool Equals(object? other) => other is PickUpCharacterBonusKeyPair key && this == key;

    /// <summary>
    /// The product may exceed int, and unchecked lets it wrap instead of throwing.
    /// </summary>
    public override int GetHashCode() => unchecked((int)CategoryType * 397) ^ CharacterUniqueId.GetHashCode();

    public override string ToString() => $"CharacterUniqueId[{CharacterUniqueId}] CategoryType[{CategoryType}]";
}

/// <summary>What a featured character gives when it comes once more.</summary>
public class PickupDuplicateBounsExcelData(PickupDuplicateBonusExcel row)
{
    public long Id { get; set; } = row.Id;
    public long ShopId { get; set; } = row.ShopId;
    public PickUpCharacterBonusKeyPair Key { get; set; } = new(row.ShopCategoryType, row.PickupCharacterId);
    public ParcelInfo RewardParcelInfo { get; set; } = new(row.RewardParcelType, row.RewardParcelId, row.RewardParcelAmount);
    public long PickupCharacterId => Key.CharacterUniqueId;
    public ShopCategoryType CategoryType => Key.CategoryType;
}

/// <summary>One possible result of a draw, with its weight; a recursive one is a draw from another group.</summary>
public class GachaElement
{
    public GachaElement()
    {
    }

    /// <summary>
    /// The cast picks the constructor for the interface, which fills the common fields. Rarity is
    /// set only here, so an element made through the interface keeps the default.
    /// </summary>
    public GachaElement(GachaElementExcel row) : this((IGachaElementExcel)row) => Rarity = row.Rarity;

    public GachaElement(IGachaElementExcel row)
    {
        Id = row.ID;
        GachaGroupId = row.GachaGroupID;
        ParcelKey = new ParcelKeyPair(row.ParcelType, row.ParcelID);
        // ParcelType reads ParcelKey, so the key must be assigned first. The flag is stored and
        // does not follow a later change of the key.
        IsRecursive = ParcelType == ParcelType.GachaGroup;
        AmountMin = row.ParcelAmountMin;
        AmountMax = row.ParcelAmountMax;
        Probability = row.Prob;
        State = row.State;
    }

    public long Id { get; set; }
    public long GachaGroupId { get; set; }
    public bool IsRecursive { get; set; }
    public ParcelKeyPair ParcelKey { get; set; }
    public Rarity Rarity { get; set; }
    public int AmountMin { get; set; }
    public int AmountMax { get; set; }
    public int Probability { get; set; }
    public int State { get; set; }
    public ParcelType ParcelType => ParcelKey.Type;
    public long ParcelId => ParcelKey.Id;
}

public class GachaPopulation(long gachaGroupUniqueId, List<GachaElement> gachaElements)
{
    public long GachaGroupUniqueId { get; set; } = gachaGroupUniqueId;
    /// <summary>
    /// Summed once, so later changes to the list or its weights do not reach it. Weights are
    /// relative: 30 in a sum of 120 is a quarter. Sum throws if the total exceeds int.
    /// </summary>
    public int ProbabilitySum { get; set; } = gachaElements.Sum(element => element.Probability);
    public List<GachaElement> GachaElements { get; set; } = gachaElements;
}
