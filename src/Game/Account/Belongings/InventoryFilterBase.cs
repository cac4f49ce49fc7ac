/*
 * Decides which items a list shows, by rarity, tier and star grade; subclasses add their own lists
 * to both IsFilterEmpty and IsShowAfterFiltering.
 */
namespace Zorv.Accounts;

/// <summary>What a list shows. An empty or missing list restricts nothing.</summary>
public abstract class InventoryFilterBase
{
    protected InventoryFilterBase()
    {
    }

    protected InventoryFilterBase(List<Rarity>? rarityList, List<long>? tierList, List<int>? gradeList) =>
        SetBaseFilter(rarityList, tierList, gradeList);

    public List<Rarity>? RarityList { get; private set; }

    public List<long>? TierList { get; private set; }

    public List<int>? GradeList { get; private set; }

    public virtual bool IsFilterEmpty => RarityList.IsNullOrEmpty() && TierList.IsNullOrEmpty() && GradeList.IsNullOrEmpty();

    public void SetBaseFilter(List<Rarity>? rarityList, List<long>? tierList, List<int>? gradeList)
    {
        // The lists are kept by reference, so a later change by the caller changes the filter.
        RarityList = rarityList;
        TierList = tierList;
        GradeList = gradeList;
    }

    /// <summary>
    /// One match within a list is enough, but each list must agree: tiers 1 and 2 with grade 3 show
    /// a tier 2 item only at grade 3.
    /// </summary>
    public virtual bool IsShowAfterFiltering(AssetObjectBase item) =>
        Allows(RarityList, item.Rarity) && Allows(TierList, item.Tier) && Allows(GradeList, item.StarGrade);

    protected static bool Allows<T>(List<T>? list, T value) => list.IsNullOrEmpty() || list.Contains(value);
}
