/*
 * Works out what a piece of equipment gains when others are fed to it, and what it sells for.
 * TryGetConsumeExpSumAndOtherInfo turns a request into a sum of exp,
 * TryGetCalcLevelAndExpAfterFeedExp turns exp into a level and a rest, and IsValidConsumeRequest
 * judges the rest that the highest level leaves over. Equipment rows are asked of DataManager anew
 * on each call, and without them the Try methods return false. Of the methods here only
 * ApplyExpFeed writes to a piece.
 */
namespace Zorv.Rules;

/// <summary>How equipment grows: levels from other pieces and gold, tiers by recipe.</summary>
public static partial class EquipmentDBService
{
    private const long GoldPerLevel = 1000;

    /// <summary>
    /// Only the level counts, not tier or exp: a piece of level 12 brings 12000 gold.
    /// </summary>
    public static ParcelInfo? SellReward(EquipmentDB? equipment) =>
        equipment is null ? null : new ParcelInfo(CurrencyTypes.Gold, equipment.Level * GoldPerLevel);

    public static long LevelUpCurrencyRequired(long totalExp) => totalExp * ConstData.CommonData.EquipmentLvUpCoefficient;

    public static List<EquipmentCategory> GetAvailableCategories(EquipmentCategory category) => [category];

    /// <summary>A piece at its highest level keeps nothing: all of it is left over.</summary>
    public static bool TryGetCalcLevelAndExpAfterFeedExp(EquipmentDB? equipment, long plusExp, out int finalLevel, out long finalExp,
        out long maxLevelOverExp)
    {
        // Set before the checks, so that a caller who gets false still sees the present level, or
        // 0 without a piece.
        finalLevel = equipment?.Level ?? 0;
        finalExp = 0;
        maxLevelOverExp = 0;
        if (equipment is null || DataManager.Get<EquipmentItemData>() is not EquipmentItemData rows
            || !rows.TryGetMaxLevel(equipment.UniqueId, out var maxLevel))
            return false;
        // Exp that the piece already holds counts too. With needs of 100 and 150 at levels 1 and
        // 2, a piece of level 1 with 30 exp that is fed 120 starts with 150, pays 100 and ends at
        // level 2 with 50 exp.
        for (var rest = plusExp + equipment.Exp; rest > 0; finalLevel++)
        {
            var need = rows.GetRequiredExpToLevelUp(finalLevel, equipment.Tier);
            // Tested before anything is paid, as a need of 0 would otherwise raise the level for
            // free. Were level 2 the highest in the example above, its 50 would be left over.
            if (need == 0 || finalLevel >= maxLevel)
            {
                maxLevelOverExp = rest;
                return true;
            }
            if (rest < need)
            {
                finalExp = rest;
                return true;
            }
            rest -= need;
        }
        return true;
    }

    /// <summary>What the server writes; its preview is <see cref="TryGetCalcLevelAndExpAfterFeedExp"/>.</summary>
    public static void ApplyExpFeed(EquipmentDB equipment, long plusExp)
    {
        // Exp beyond the highest level is dropped here without a word to the caller. On failure
        // the piece stays as it was.
        if (!TryGetCalcLevelAndExpAfterFeedExp(equipment, plusExp, out var level, out var exp, out _))
            return;
        equipment.Level = level;
        equipment.Exp = exp;
    }

    public static bool TryGetRequierdExpCurToMaxLevel(EquipmentDB? equipmentDB, out long requierExp)
    {
        requierExp = 0;
        if (equipmentDB is null || DataManager.Get<EquipmentItemData>() is not EquipmentItemData rows
            || !rows.TryGetMaxLevel(equipmentDB.UniqueId, out var maxLevel))
            return false;
        // Exp in the piece is taken off first: at level 1 with 30 exp, needs of 100 and 150 and a
        // highest level of 3, the result is 220.
        requierExp = -equipmentDB.Exp;
        for (var level = equipmentDB.Level; level < maxLevel; level++)
            requierExp += rows.GetRequiredExpToLevelUp(level, equipmentDB.Tier);
        return true;
    }

    /// <summary>False when the request names anything but free pieces that can be fed, or the very piece that grows.</summary>
    public static bool TryGetConsumeExpSumAndOtherInfo(EquipmentDB? equipmentDB, IEnumerable<EquipmentDB> currentEquipmentDBs,
        Dictionary<long, long>? consumeServerIdAndCounts, out long gainExpSum, out Dictionary<long, long>? consumeUniqueIdAndCounts,
        out List<ParcelInfo>? consumeParcelInfos)
    {
        gainExpSum = 0;
        consumeUniqueIdAndCounts = null;
        consumeParcelInfos = null;
        // Without a request the lookup gives null, which isn't false either, so it is refused just
        // like one that names the growing piece.
        if (equipmentDB is null || consumeServerIdAndCounts?.ContainsKey(equipmentDB.ServerId) != false
            || DataManager.Get<EquipmentItemData>() is not EquipmentItemData rows
            || !rows.TryGetEquipmentStatExcel(equipmentDB.UniqueId, out var target)
            || !TryFindFeeds(consumeServerIdAndCounts, currentEquipmentDBs, out var feeds))
            return false;
        consumeUniqueIdAndCounts = [];
        consumeParcelInfos = [];
        foreach (var (piece, row, count) in feeds)
        {
            // The bonus is for pieces of the target's own category: three pieces of 90 exp with a
            // bonus of 10 give 300, or 270 to another category.
            var bonus = row.EquipmentCategory == target.EquipmentCategory ? row.LevelUpFeedAddExp : 0;
            gainExpSum += count * (row.LevelUpFeedExp + bonus);
            // Pieces that share a UniqueId are summed under one key, while the parcels keep an
            // entry for each piece.
            consumeUniqueIdAndCounts[piece.UniqueId] = consumeUniqueIdAndCounts.GetValueOrDefault(piece.UniqueId) + count;
            consumeParcelInfos.Add(new ParcelInfo(ParcelType.Equipment, piece.UniqueId, count));
        }
        return true;
    }

    /// <summary>Valid as long as no whole piece is wasted on a level that can't rise.</summary>
    public static bool IsValidConsumeRequest(long overExp, Dictionary<long, long>? consumeServerIdAndCounts,
        IEnumerable<EquipmentDB>? currentEquipmentDBs) =>
        overExp == 0 || (TryFindFeeds(consumeServerIdAndCounts, currentEquipmentDBs, out var feeds)
            && overExp < feeds.Max(static feed => feed.Row.LevelUpFeedExp + feed.Row.LevelUpFeedAddExp));

    /// <summary>
    /// One piece without a row, or whose feeding isn't paid in gold, fails the whole request. The
    /// list may then be partly filled, and both callers ignore it.
    /// </summary>
    private static bool TryFindFeeds(Dictionary<long, long>? consumeServerIdAndCounts, IEnumerable<EquipmentDB>? currentEquipmentDBs,
        out List<(EquipmentDB Piece, EquipmentStatExcel Row, long Count)> feeds)
    {
        feeds = [];
        if (DataManager.Get<EquipmentItemData>() is not EquipmentItemData rows
            || !StockRules.TryFindRequested(consumeServerIdAndCounts, currentEquipmentDBs, out var requested))
            return false;
        foreach (var (piece, count) in requested)
        {
            if (!rows.TryGetEquipmentStatExcel(piece.UniqueId, out var row) || row.LevelUpFeedCostCurrency != CurrencyTypes.Gold)
                return false;
            feeds.Add((piece, row, count));
        }
        return true;
    }

    /// <summary>Locked and worn pieces are no stock.</summary>
    public static bool CanAffordCost(IEnumerable<EquipmentDB>? requirements, IEnumerable<EquipmentDB>? stocks) =>
        StockRules.Covers(requirements, stocks, static piece => piece.UniqueId, StockRules.IsFree);
}
