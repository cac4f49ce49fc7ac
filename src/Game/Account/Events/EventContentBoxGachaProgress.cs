/*
 * Works out what a player can still draw from an event's box, what a draw costs and whether the
 * next round may be opened. Sync is the only way in, from the constructor and on later answers: it
 * stores the server's record and group counts, then derives the round's table data from them. The
 * other members read that state and change nothing, so they are only as fresh as the last Sync.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Accounts;

/// <summary>How far the player has emptied an event's box: some of its prizes must be drawn before the next round opens.</summary>
public sealed class EventContentBoxGachaProgress
{
    public EventContentBoxGachaProgress(EventContentBoxGachaDB? db, Dictionary<long, long>? groupIdCount) => Sync(db, groupIdCount);

    public EventContentBoxGachaDB? BoxGachaDB { get; private set; }

    public long LastRound { get; private set; }

    /// <summary>What is left in the box, by group.</summary>
    public Dictionary<long, long>? BoxGachaGroupIdCount { get; private set; }

    public EventContentBoxGachaManageData? ManageData { get; private set; }

    /// <summary>Rounds after the last one in the tables are like it.</summary>
    public long RoundForShop { get; private set; }

    /// <summary>In a full box of this round.</summary>
    public long TotalGachaCount { get; private set; }

    public long CurrentRound => BoxGachaDB?.Round ?? 0;

    public long EventContentId => BoxGachaDB?.EventContentId ?? 0;

    /// <summary>
    /// Looks at how many groups are listed, not at their counts: { 7: 0 } is not empty here, though
    /// GachableCount gives 0.
    /// </summary>
    public bool IsBoxGachaNullOrEmpty => BoxGachaGroupIdCount is not { Count: > 0 };

    public bool IsGachable => !IsBoxGachaNullOrEmpty;

    public long GachableCount => BoxGachaGroupIdCount?.Values.Sum() ?? 0;

    public bool IsLoop => ManageData?.IsLoop == true;

    public long CurrentPoolGroupCount(long groupId) => BoxGachaGroupIdCount?.GetValueOrDefault(groupId) ?? 0;

    public void Sync(EventContentBoxGachaDB? db, Dictionary<long, long>? groupIdCount)
    {
        BoxGachaDB = db;
        BoxGachaGroupIdCount = groupIdCount;
        // Reset before the lookups, so that an early return leaves no total or cost of the former
        // box behind.
        TotalGachaCount = 0;
        ManageData = null;
        var events = DataManager.Get<EventContentData>();
        if (db == null || events == null || !EventContentService.TryGetBoxGachaLastRound(events, db, out var lastRound))
            return;
        // The tables end at lastRound, so later rounds borrow its rows: with a last round of 5,
        // round 8 reads round 5 and round 3 reads its own.
        RoundForShop = Math.Min(lastRound, db.Round);
        if (events.TryGetBoxGachaManageDataByRound(db.EventContentId, RoundForShop, out var managed))
            ManageData = managed;
        if (events.TryGetBoxGachaShopData(db.EventContentId, out var shop))
            TotalGachaCount = shop.Where(row => row.Round == RoundForShop).Sum(static row => row.GroupElementAmount);
    }

    public bool TryGetRoundCost([NotNullWhen(true)] out ParcelInfo? cost)
    {
        cost = BoxGachaDB == null ? null : ManageData?.Cost;
        return cost != null;
    }

    public bool TryGetRoundCostAndCurrentAmount([NotNullWhen(true)] out ParcelInfo? cost, out long currentAmount)
    {
        currentAmount = 0;
        if (!TryGetRoundCost(out cost))
            return false;
        // Other parcel types count as 0, yet the method still returns true, because the cost
        // itself is known.
        currentAmount = cost.Key.Type switch
        {
            ParcelType.Currency => ZorvAccount.Instance.GetCurrentCurrency((CurrencyTypes)cost.Key.Id switch
            {
                // A player that pays with gems pays with all kinds of them.
                CurrencyTypes.GemPaid or CurrencyTypes.GemBonus => CurrencyTypes.Gem,
                var type => type,
            }),
            ParcelType.Item => ZorvAccount.Instance.ItemInventory.GetCountSum(cost.Key.Id),
            _ => 0,
        };
        return true;
    }

    public bool CanRefresh
    {
        get
        {
            if (BoxGachaDB == null || ManageData == null
                || DataManager.Get<EventContentData>()?.TryGetBoxGachaShopData(EventContentId, out var shop) != true || shop == null)
                return false;
            // A looping round has to be drawn empty; for other rounds it is enough that the prize
            // groups are used up.
            if (ManageData.IsLoop)
                return IsBoxGachaNullOrEmpty;
            if (CurrentRound == LastRound)
                return false;
            // The rows are not filtered by round. A group that is absent from the present box
            // counts as 0 and so does not hold the refresh back, while an event without prize rows
            // can't be refreshed this way.
            var prizes = shop.FindAll(static row => row.IsPrize);
            return prizes.Count > 0 && !prizes.Exists(prize => CurrentPoolGroupCount(prize.GroupId) > 0);
        }
    }
}
