/*
 * Turns consumed items into experience or favour and carries the gain over from level to level.
 * For levels, TryGetConsumeExpSumAndOtherInfo checks the items and sums their worth,
 * TryGetLevelAndExpAfterFeed works out the result and the excess, IsValidConsumeRequest judges
 * such an excess, and ApplyExpFeed writes the result. Favour is split in the same way between
 * calculating and applying. Only the two Apply methods change a character, and nothing here takes
 * items out of the stock. The remaining methods gather favour ranks by person or by character.
 */
namespace Zorv.Rules;

/// <summary>
/// How characters grow: levels from books and gold, favour from gifts. The screens preview with the very rules that the server applies.
/// </summary>
public static partial class CharacterDBService
{
    /// <summary>
    /// The cost is linear in the experience, so feeding 300 at once costs as much as feeding 100
    /// and then 200.
    /// </summary>
    public static long LevelUpCurrencyRequired(long totalExp) => totalExp * ConstData.CommonData.CharacterLvUpCoefficient;

    /// <summary>
    /// Stops at the first entry that fails. The out values may then hold the sum and parcels of the
    /// entries before it, so use them only with WebAPIErrorCode.None.
    /// </summary>
    public static (WebAPIErrorCode, string) TryGetConsumeExpSumAndOtherInfo(Dictionary<long, long>? consumeServerIdAndCounts,
        out long gainExpSum, out List<ParcelInfo>? consumeParcelInfos, IEnumerable<ItemDB> itemDBs)
    {
        gainExpSum = 0;
        consumeParcelInfos = null;
        // The loop below takes the request as not null, so this check has to come first.
        if (!StockRules.IsValidRequest(consumeServerIdAndCounts))
            return (WebAPIErrorCode.ItemInvalidConsumeRequest, "ExpGrowth consume reqeust is empty.");
        consumeParcelInfos = [];
        var owned = itemDBs.FirstBy(item => item.ServerId);
        var items = DataManager.Need<ItemData>();
        foreach (var (serverId, count) in consumeServerIdAndCounts!)
        {
            if (!owned.TryGetValue(serverId, out var item))
                return (WebAPIErrorCode.ItemNotFound, $"ExpGrowth consume item {serverId} not found");
            if (!items.HasData(item.UniqueId))
                return (WebAPIErrorCode.ItemNotFound, $"ExpGrowth consume item {serverId} ItemExcel data not found");
            var row = items.GetData(item.UniqueId);
            if (row.ItemCategory != ItemCategory.CharacterExpGrowth)
                return (WebAPIErrorCode.ItemNotUsingType,
                    $"ExpGrowth consume item category is not matched to ExpGrowth : {row.ItemCategory}");
            // Keys in the request are unique, so no stack is asked for twice and each count can be
            // compared with its stack alone.
            if (item.StackCount < count)
                return (WebAPIErrorCode.ItemInsufficientStackCount,
                    $"ExpGrowth stack count {item.StackCount} is smaller than requested consume count {count}");
            // Three items worth 50 each add 150.
            gainExpSum += count * row.StackableFunction;
            consumeParcelInfos.Add(new ParcelInfo(ParcelType.Item, item.UniqueId, count));
        }
        return (WebAPIErrorCode.None, "");
    }

    /// <summary>
    /// The account level is the cap. False means that the character already stands there or above;
    /// finalExp is then 0 and not the character's own experience, so a caller must not write it
    /// back.
    /// </summary>
    public static bool TryGetLevelAndExpAfterFeed(CharacterDB character, long plusExp, long accountLevel, out int finalLevel,
        out long finalExp, out long maxLevelOverExp)
    {
        finalLevel = character.Level;
        finalExp = 0;
        maxLevelOverExp = 0;
        if (character.Level >= accountLevel)
            return false;
        var rest = plusExp + character.Exp;
        var levels = DataManager.Need<CharacterData>();
        // Each pass either returns or rises one level, so the loop ends at the account level at
        // the latest. With level 10, 220 to spend and needs of 100 and 150, the first pass leaves
        // 120 at level 11, and the second keeps them as finalExp.
        while (rest > 0)
        {
            var need = levels.GetLevelExpData(finalLevel).Exp;
            // Has to come before the level is raised, or a large gain would lift the character
            // above the account.
            if (finalLevel >= accountLevel)
            {
                // At the cap the bar stops one point short of full: with a need of 100 and 250
                // left, finalExp is 99 and the excess 151. Math.Max keeps a need of 0 from giving
                // -1.
                finalExp = rest < need ? rest : Math.Max(need - 1, 0);
                maxLevelOverExp = rest > need ? rest - finalExp : 0;
                return true;
            }
            if (rest < need)
            {
                finalExp = rest;
                return true;
            }
            finalLevel++;
            rest -= need;
        }
        // Reached when the experience is used up exactly or there was none to spend; finalExp is
        // still 0.
        return true;
    }

    /// <summary>Valid as long as no whole unit is wasted on a level that can't rise.</summary>
    public static bool IsValidConsumeRequest(long overExp, Dictionary<long, long>? consumeServerIdAndCounts, IEnumerable<ItemDB>? itemDBs)
    {
        // Without excess the items aren't looked at, so even a null request passes.
        if (overExp == 0)
            return true;
        if (!StockRules.IsValidRequest(consumeServerIdAndCounts) || itemDBs is null)
            return false;
        var owned = itemDBs.FirstBy(item => item.ServerId);
        var items = DataManager.Need<ItemData>();
        var best = 0L;
        foreach (var serverId in consumeServerIdAndCounts!.Keys)
        {
            // The last test belongs to the row just read: a known item of another category refuses
            // the whole request, just as an unknown one does.
            if (!owned.TryGetValue(serverId, out var item) || !items.HasData(item.UniqueId) || items.GetData(item.UniqueId) is var row
                && row.ItemCategory != ItemCategory.CharacterExpGrowth)
                return false;
            best = Math.Max(best, items.GetData(item.UniqueId).StackableFunction);
        }
        // The excess is measured against the largest unit in the request, not the smallest: with
        // items worth 50 and 500, an excess of 120 passes and one of 500 doesn't. The counts play
        // no part.
        return overExp < best;
    }

    /// <summary>
    /// Level and experience are written together, and a character at the cap stays untouched. The
    /// excess is dropped here, so whoever wants to refuse it must do so beforehand.
    /// </summary>
    public static void ApplyExpFeed(CharacterDB characterDB, long plusExp, int accountLevel)
    {
        if (TryGetLevelAndExpAfterFeed(characterDB, plusExp, accountLevel, out var level, out var exp, out _))
        {
            characterDB.Level = level;
            characterDB.Exp = exp;
        }
    }

    /// <summary>Favour beyond the rank that the star grade allows is lost.</summary>
    public static bool TryGetFavorRankAndExpAfterFeed(CharacterDB character, long plusExp, out int finalRank, out long finalExp)
    {
        finalRank = character.FavorRank;
        finalExp = 0;
        if (DataManager.Get<CharacterData>() is not CharacterData characters
            || !characters.TryGetCharacterData(character.UniqueId, out var row)
            || DataManager.Get<FavorData>() is not FavorData favor
            || !FavorData.TryGetMaxFavorLevel(character.UniqueId, character.StarGrade, out var cap))
            return false;
        var rest = plusExp + character.FavorExp;
        // At the cap the loop ends with finalExp still 0: rank 9 with a cap of 10, a need of 100
        // and 130 to spend ends at rank 10 with 0. A character already at the cap gets true and 0
        // as well.
        while (rest > 0 && finalRank < cap)
        {
            var need = favor.GetRequiredExpToLevelup(finalRank, row.FavorLevelupType);
            // By now finalRank may have risen, so the out values count only when the method
            // returns true.
            if (need == -1)
                return false;
            if (rest < need)
            {
                finalExp = rest;
                return true;
            }
            finalRank++;
            rest -= need;
        }
        return true;
    }

    /// <summary>
    /// When the calculation fails, rank and favour stay as they were.
    /// </summary>
    public static void ApplyFaverRankExpFeed(CharacterDB characterDB, long plusExp)
    {
        if (TryGetFavorRankAndExpAfterFeed(characterDB, plusExp, out var rank, out var exp))
        {
            characterDB.FavorRank = rank;
            characterDB.FavorExp = exp;
        }
    }

    /// <summary>Things that are no gifts are passed over.</summary>
    public static bool TryGetConsumeItemFavorExpParcelInfos(IEnumerable<ItemDB> itemDBs, long targetCharacterUniqueId,
        Dictionary<long, int>? consumeServerIdAndCounts, out List<ParcelInfo>? parcelInfos, out ParcelCost? parcelCost)
    {
        parcelInfos = null;
        parcelCost = null;
        // One count below 1 refuses the whole request, while the loop merely passes over entries
        // that it can't use.
        if (DataManager.Get<ItemData>() is not ItemData items || consumeServerIdAndCounts.IsNullOrEmpty()
            || consumeServerIdAndCounts.Values.Any(static count => count < 1))
            return false;
        parcelCost = new ParcelCost();
        var owned = itemDBs.FirstBy(item => item.ServerId);
        var total = 0L;
        foreach (var (serverId, count) in consumeServerIdAndCounts)
        {
            // An item that isn't owned, or not in that number, adds neither favour nor cost, so
            // the two stay in step.
            if (!owned.TryGetValue(serverId, out var item) || item.StackCount < count)
                continue;
            var row = items.GetData(item.UniqueId);
            if (row.UsingResultParcelType != ParcelType.FavorExp)
                continue;
            total += row.UsingResultAmount * count;
            parcelCost.Add([new ParcelInfo(ParcelType.Item, item.UniqueId, count)]);
        }
        // A request in which nothing counted fails here with parcelInfos null but parcelCost
        // already created, so go by the return value.
        if (total < 1)
            return false;
        // All gifts become one parcel: two worth 20 and one worth 60 give 100. The target's id
        // only labels it and has no influence on the amount.
        parcelInfos = [new ParcelInfo(ParcelType.FavorExp, targetCharacterUniqueId, total)];
        return true;
    }

    public static Dictionary<long, long> GetCharacterFavorRankDictGroupByPersonalityId(IEnumerable<CharacterDB>? characterDBs)
    {
        var ranks = new Dictionary<long, long>();
        var characters = DataManager.Need<CharacterData>();
        // Keeps the highest rank for each person: forms at 12 and 20 give 20. Characters without a
        // personality are left out, and a null list gives an empty dictionary.
        foreach (var character in characterDBs ?? [])
            if (characters.TryGetPersonalityId(character.UniqueId, out var personality))
                ranks[personality] = Math.Max(ranks.GetValueOrDefault(personality, character.FavorRank), character.FavorRank);
        return ranks;
    }

    /// <summary>Favour of all owned forms of one person: each strengthens the others.</summary>
    public static Dictionary<long, long>? BuildFavorRankInfo(IEnumerable<CharacterDB>? characterDBs, CharacterDB? characterDB)
    {
        // The list is walked here and again for each id below, so pass a collection rather than a
        // query that is costly to repeat.
        if (characterDB is null || characterDBs is null || !characterDBs.Any())
            return null;
        var ranks = new Dictionary<long, long>();
        // The character's own rank is included if its id is among those returned and it is in the
        // list. When no form is owned the result is empty, not null.
        foreach (var id in DataManager.Need<CharacterData>().CharacterIdsWithSamePersonalityId(characterDB.UniqueId) ?? [])
            if (characterDBs.FirstOrDefault(character => character.UniqueId == id) is CharacterDB owned)
                ranks.Add(id, owned.FavorRank);
        return ranks;
    }

    /// <summary>
    /// ToDictionary throws when two characters share a UniqueId, so the list may hold each only
    /// once.
    /// </summary>
    public static Dictionary<long, long> GetFavorRanksByUniqueId(IEnumerable<CharacterDB> characterDBs) =>
        characterDBs.ToDictionary(character => character.UniqueId, character => (long)character.FavorRank);
}
