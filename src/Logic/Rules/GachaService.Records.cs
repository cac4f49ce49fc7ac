using System.Diagnostics.CodeAnalysis;

namespace Zorv.Rules;

/// <summary>Which recruitments are open, and what each of them takes.</summary>
public static partial class GachaService
{
    /// <summary>When the server lets each recruitment begin and end; null before it has told.</summary>
    public static List<ShopRecruitDB>? ShopRecruits { get; set; }

    /// <summary>The free draws that were already taken; null before the server has told.</summary>
    public static List<ShopFreeRecruitHistoryDB>? ShopFreeRecruitHistoryDBs { get; set; }

    public static bool FindShopRecruitDB(long shopRecruitId, [NotNullWhen(true)] out ShopRecruitDB? db) =>
        (db = ShopRecruits?.Find(record => record.Id == shopRecruitId)) != null;

    public static int CalcFreeRecruitRemainCount(long freeRecruitId, DateTime currentTime) =>
        CalcFreeRecruitRemainCount(freeRecruitId, currentTime, ShopFreeRecruitHistoryDBs?.Find(record => record.UniqueId == freeRecruitId));

    public static int CalcFreeRecruitRemainCount(long freeRecruitId, DateTime currentTime, ShopFreeRecruitHistoryDB? history) =>
        DataManager.Need<ShopData>().GetFreeRecruitData(freeRecruitId) is ShopFreeRecruitExcelData row
            ? Math.Max(0, row.CalcFreeRecruitTotalCount(currentTime) - row.CalcFreeRecruitUsedCount(currentTime, history)) : 0;

    /// <summary>The part of a price that is paid in things of that type.</summary>
    public static ParcelInfo? GetGachaConsumeParcel(ParcelType type, long goodsId) =>
        DataManager.Need<ShopData>().TryGetValue(goodsId, out var goods)
        ? ShopData.GetGoodsConsumeParcelInfos(goods).Find(parcel => parcel.Key.Type == type) : null;

    /// <summary>The first to expire first.</summary>
    public static bool TryGetAvailableGachaTicketIds(DateTime currentTime, long goodsId, [NotNullWhen(true)] out List<long>? ticketIds)
    {
        ticketIds = null;
        return DataManager.Need<ShopData>().TryGetGachaTicketType(goodsId, out var type)
            && DataManager.Need<ItemData>().TryGetAvailableGachaTickets(currentTime, type, out ticketIds);
    }

    /// <summary>Of these the account can pay with the first; null when this price takes no tickets.</summary>
    public static bool TryGetAvailableGachaTicketsOnMyOwn(long goodsId, IEnumerable<ItemDB> itemDBs, out List<ItemDB>? ownedTickets)
    {
        ownedTickets = null;
        if (!TryGetAvailableGachaTicketIds(Player.Current.Time, goodsId, out var ticketIds))
            return false;
        var owned = itemDBs.Where(static item => item.StackCount >= 1).FirstBy(static item => item.UniqueId);
        ownedTickets = [.. ticketIds.Where(owned.ContainsKey).Select(id => owned[id])];
        return ownedTickets.Count > 0;
    }

    /// <summary>A character's own pieces have her id.</summary>
    public static bool HasFragmentItemByDuplicationReward(long characterId) =>
        DataManager.Need<CharacterData>().TryGetCharacterDuplicatedRewardData(characterId, out var duplicate)
        && duplicate!.DuplicateRewards.Any(reward => reward.Key.Id == characterId && reward.Amount != 0);
}
