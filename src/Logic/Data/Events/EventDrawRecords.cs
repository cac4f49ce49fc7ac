/*
 * Holds what can be drawn or bought by chance in an event: boxes, cards and fortune draws. The
 * records are built from table rows and copy their values; they draw nothing and work out no
 * chances. The box records build on one another: a group takes the loop flag from its box, and a
 * prize takes its flag and lists from its group, so they have to be made in the order box, group,
 * prize. The card and fortune records need only their own row.
 */
namespace Zorv.Data;

/// <summary>The box of one round: its price, and whether it comes again.</summary>
public class EventContentBoxGachaManageData(EventContentBoxGachaManageExcel row, ParcelInfo cost)
{
    public long EventContentId { get; set; } = row.EventContentId;
    public long Round { get; set; } = row.Round;
    public bool IsLoop { get; set; } = row.IsLoop;
    public ParcelInfo Cost { get; set; } = cost;
}

/// <summary>A group of equal prizes in a box.</summary>
public class EventContentBoxGachaShopData(EventContentBoxGachaShopExcel row, EventContentBoxGachaManageData box, List<long> goodsId,
    List<ParcelInfo> rewards)
{
    public long EventContentId { get; set; } = row.EventContentId;
    public long GroupId { get; set; } = row.GroupId;
    public long GroupElementAmount { get; set; } = row.GroupElementAmount;
    public long Round { get; set; } = row.Round;
    /// <summary>
    /// Taken from the box, not from the group's row, so all groups built with one box agree on
    /// whether the round repeats.
    /// </summary>
    public bool IsLoop { get; set; } = box.IsLoop;
    public bool IsPrize { get; set; } = row.IsPrize;
    public long DisplayOrder { get; set; } = row.DisplayOrder;
    public List<long> GoodsId { get; set; } = goodsId;
    public List<ParcelInfo> Rewards { get; set; } = rewards;
}

/// <summary>One prize in a box. Its lists are its group's own.</summary>
public class EventContentBoxGachaElementData(EventContentBoxGachaElementExcel row, EventContentBoxGachaShopData group)
{
    public long EventContentId { get; set; } = row.EventContentId;
    public long UniqueId { get; set; } = row.Id;
    public long GroupId { get; set; } = row.GroupId;
    public long Round { get; set; } = row.Round;
    public bool IsPrize { get; set; } = group.IsPrize;
    /// <summary>
    /// The same list object as in the group, not a copy: adding to one changes the other, and with
    /// it the other prizes of the group.
    /// </summary>
    public List<long> GoodsId { get; set; } = group.GoodsId;
    public List<ParcelInfo> Rewards { get; set; } = group.Rewards;

    /// <summary>
    /// Makes a new object on each call, with the caller's variationId as the only value that isn't
    /// in this record. It passes on the group's Rewards list itself, so treat that list as
    /// read-only.
    /// </summary>
    public EventContentBoxGachaElement Instance(long variationId) => new()
    {
        EventContentId = EventContentId,
        VariationId = variationId,
        UniqueId = UniqueId,
        GroupId = GroupId,
        Round = Round,
        IsPrize = IsPrize,
        Rewards = Rewards,
    };
}

/// <summary>A card, with what it may hold but not how much.</summary>
public class EventContentCardInfo(EventContentCardExcel row)
{
    /// <summary>
    /// Takes the row's CardGroupId, so compare it with the CardGroupId of a shop entry, not with
    /// that entry's UniqueId.
    /// </summary>
    public long CardId { get; set; } = row.CardGroupId;
    /// <summary>
    /// Looked up on each read instead of being stored, so the card can be built before the texts
    /// are there. Without the text data or without a name it gives an empty string, not null.
    /// </summary>
    public string CardName => DataManager.Get<LocalizeEtcData>()?.GetName(row.LocalizeEtcId) ?? "";
    public string IconPath { get; set; } = row.IconPath;
    public string BackIconPath { get; set; } = row.BackIconPath;
    public long EventContentId { get; set; } = row.EventContentId;
    /// <summary>
    /// The amounts are all 0 here, since the card row only says which rewards are possible. For
    /// real amounts use RewardParcelInfos of the shop entry.
    /// </summary>
    public List<ParcelInfo> MainRewardParcelInfos { get; set; } = RowValues.AllParcels(row.GetRewardParcelTypeArray(), row.RewardParcelId,
        _ => 0);
}

public class EventContentCardShopInfo(EventContentCardShopExcel row)
{
    public long EventContentId { get; set; } = row.EventContentId;
    public long UniqueId { get; set; } = row.Id;
    public bool IsLegacy { get; set; } = row.IsLegacy;
    public long CostGoodsId { get; set; } = row.CostGoodsId;
    public long CardGroupId { get; set; } = row.CardGroupId;
    public Rarity Rarity { get; set; } = row.Rarity;
    public int RefreshGroup { get; set; } = row.RefreshGroup;
    /// <summary>
    /// Prob and ProbWeight_1 are copied as they stand. Whoever draws has to choose between them and
    /// relate them to the other entries.
    /// </summary>
    public int Prob { get; set; } = row.Prob;
    public int ProbWeight_1 { get; set; } = row.ProbWeight1;
    public List<ParcelInfo> RewardParcelInfos { get; set; } = RowValues.AllParcels(row.GetRewardParcelTypeArray(), row.RewardParcelId,
        row.RewardParcelAmount);
}

public class EventContentFortuneGachaInfo(EventContentFortuneGachaExcel row)
{
    public long FortuneGachaGroupId { get; } = row.FortuneGachaGroupId;
    public uint LocalizeEtcId { get; } = row.LocalizeEtcId;
    public string IconPath { get; } = row.IconPath;
}

/// <summary>A grade that becomes likelier the longer it doesn't come.</summary>
public class EventContentFortuneGachaModifyInfo(EventContentFortuneGachaModifyExcel row)
{
    /// <summary>
    /// Says for which grade and from which count the chance changes; by how much and up to what
    /// limit stands in the shop entries, in ProbModifyValue and ProbModifyLimit. A draw needs both
    /// records of the event.
    /// </summary>
    public long EventContentId { get; } = row.EventContentId;
    public int TargetGrade { get; } = row.TargetGrade;
    public int ProbModifyStartCount { get; } = row.ProbModifyStartCount;
    public string UsePrefabName { get; } = row.UsePrefabName;
    public string BucketImagePath { get; } = row.BucketImagePath;
    public string ShopBgImagePath { get; } = row.ShopBgImagePath;
}

public class EventContentFortuneGachaShopInfo(EventContentFortuneGachaShopExcel row)
{
    public long EventContentId { get; } = row.EventContentId;
    public long UniqueId { get; } = row.Id;
    public int Grade { get; } = row.Grade;
    public long CostGoodsId { get; } = row.CostGoodsId;
    public bool IsLegacy { get; } = row.IsLegacy;
    /// <summary>
    /// An int here but a long in EventContentFortuneGachaInfo; it is the key into the fortune
    /// infos.
    /// </summary>
    public int FortuneGachaGroupId { get; } = row.FortuneGachaGroupId;
    public int Prob { get; } = row.Prob;
    public int ProbModifyValue { get; } = row.ProbModifyValue;
    public int ProbModifyLimit { get; } = row.ProbModifyLimit;
    public List<ParcelInfo> RewardParcelInfos { get; } = RowValues.AllParcels(row.GetRewardParcelTypeArray(), row.RewardParcelId,
        row.RewardParcelAmount);
}
