/*
 * Decides by the clock when visitors change, when a character can be invited again and when a
 * visitor can be touched again, and works out the favour that touches and gifts bring. The time
 * checks only compare the times they are given and store nothing, so callers have to record a
 * summon or a touch themselves. Giving gifts is the exception: it writes the new favour into the
 * character and leaves it to the caller to take the items.
 */
namespace Zorv.Rules;

/// <summary>Visitors of the cafe. They change with the game's day at 04:00, and once more at 16:00.</summary>
public static partial class CafeService
{
    private static readonly TimeSpan afternoonReset = TimeSpan.FromHours(16);

    /// <summary>
    /// Two times share their visitors only if they fall in the same day by both boundaries. 15:00
    /// and 17:00 are one game day but lie on either side of 16:00, so this is true; 17:00 and 03:00
    /// the next morning give false.
    /// </summary>
    public static bool IsCafeResetTime(DateTime serverTime, DateTime dateTime) =>
        !TimeService.IsSameDay(serverTime, dateTime) || !TimeService.IsSameDay(serverTime, dateTime, afternoonReset);

    /// <summary>
    /// The nearer of the two boundaries: at 10:00 it is 16:00 today, at 17:00 it is 04:00 tomorrow.
    /// </summary>
    public static DateTime GetNextRefreshTime(DateTime serverTime) =>
        TimeService.Min(TimeService.GetNextRefreshDate(serverTime), TimeService.GetNextRefreshDate(serverTime, afternoonReset));

    // Invitations.

    public static DateTime GetNextSummonTime(DateTime lastSummonDate) =>
        lastSummonDate.AddHours(ConstData.CommonData.CafeSummonCoolTimeFromHour);

    /// <summary>
    /// Without a date the time is MinValue, which is long past and so holds nobody back. A missing
    /// cafe gives the same, which is why the check by cafe tests for null itself.
    /// </summary>
    public static DateTime GetNextSummonTime(CafeDB? cafeDB) =>
        cafeDB?.LastSummonDate is DateTime last ? GetNextSummonTime(last) : DateTime.MinValue;

    public static bool CanSummonCharacterByCoolTime(DateTime lastSummonTime, DateTime serverTime) =>
        GetNextSummonTime(lastSummonTime) <= serverTime;

    public static bool CanSummonCharacterByCoolTime(CafeDB? cafeDB, DateTime serverTime) =>
        cafeDB != null && GetNextSummonTime(cafeDB) <= serverTime;

    // A touch, which raises favour.

    public static TimeSpan InteractCooltime() => TimeSpan.FromHours(3);

    /// <summary>
    /// Exactly three hours are not enough: after a touch at 10:00, 13:00 is still refused. The wait
    /// for a summon, in contrast, is over at the very moment it ends.
    /// </summary>
    public static bool CanInteract(DateTime serverTime, DateTime lastInteractTime) => serverTime - lastInteractTime > InteractCooltime();

    public static CafeDB.CafeCharacterDB? GetInteractableCafeCharacter(CafeDB? cafeDB, long characterId, DateTime serverTime) =>
        GetInteractableCafeCharacter(cafeDB?.CafeVisitCharacterDBs, characterId, serverTime);

    /// <summary>Null for a visitor that isn't there, or was touched not long ago.</summary>
    public static CafeDB.CafeCharacterDB? GetInteractableCafeCharacter(
        IReadOnlyDictionary<long, CafeDB.CafeCharacterDB>? cafeVisitCharacterDBs, long characterId, DateTime serverTime) =>
        cafeVisitCharacterDBs?.GetValueOrDefault(characterId) is CafeDB.CafeCharacterDB visitor
        && CanInteract(serverTime, visitor.LastInteractTime) ? visitor : null;

    /// <summary>
    /// A character without an interaction row earns 0, while a row with another kind of reward is
    /// an error in the data and throws.
    /// </summary>
    public static long GetInteractionFavorExp(long characterId)
    {
        if (!DataManager.Need<CafeData>().TryGetInteraction(characterId, out var row))
            return 0;
        return row.FavorEmoticonRewardParcelType == ParcelType.FavorExp ? row.FavorEmoticonRewardAmount
            : throw new InvalidOperationException($"interaction reward must be favorExp at characterId {characterId}");
    }

    // Gifts: the more of its tags a character likes, the more one is worth.

    public static long CalcGiveGiftTagCoefficient(IEnumerable<Tag>? itemTags, IEnumerable<Tag>? characterTags, int maxGiftTags) =>
        Math.Min((characterTags ?? []).Intersect(itemTags ?? []).Count(), maxGiftTags) + 1;

    public static bool CanGiveGiftToCharacter(CafeDB? cafeDB, CharacterDB? characterDB, ConsumeRequestDB? consumeRequestDB,
        IReadOnlyCollection<ItemDB>? itemDBs, out List<ParcelInfo>? parcelRewards, out ParcelCost? parcelCost) =>
        CanGiveGiftToCharacter(characterDB, consumeRequestDB, itemDBs, out parcelRewards, out parcelCost);

    /// <summary>
    /// Raises the character's favour when all of the gifts can be given. The rewards carry running totals, one for each kind of gift:
    /// the last is what the character gains; they are not to be summed.
    /// </summary>
    public static bool CanGiveGiftToCharacter(CharacterDB? characterDB, ConsumeRequestDB? consumeRequestDB,
        IReadOnlyCollection<ItemDB>? itemDBs, out List<ParcelInfo>? parcelRewards, out ParcelCost? parcelCost)
    {
        parcelRewards = null;
        parcelCost = null;
        if (characterDB == null || consumeRequestDB?.ConsumeServerIdAndCounts == null || itemDBs.IsNullOrEmpty()
            || DataManager.Get<ItemData>() is not ItemData items
            || DataManager.Get<AcademyData>()?.TryGetCharacterFavorItemTags(characterDB.UniqueId, out var liked) != true)
            return false;
        // From here on a refusal can leave both lists partly filled, so they count only when the
        // result is true.
        parcelCost = new ParcelCost();
        parcelRewards = [];
        var total = 0L;
        foreach (var (serverId, count) in consumeRequestDB.ConsumeServerIdAndCounts)
        {
            // The request may name any count.
            if (itemDBs.FirstOrDefault(item => item.ServerId == serverId) is not ItemDB gift || count < 1 || count > gift.StackCount
                || !items.TryGetData(gift.UniqueId, out var row) || !items.TryGetTags(gift.UniqueId, out var tags))
                return false;
            // With two liked tags and a limit of 3 the coefficient is 3; at a StackableFunction of
            // 20, five such gifts add 300. A second kind without a liked tag still has coefficient
            // 1, so two of it add 40, and the rewards read 300, then 340.
            total += CalcGiveGiftTagCoefficient(tags, liked, row.MaxGiftTags) * row.StackableFunction * count;
            // The stacks themselves stay as they are; the cost tells the caller what to take.
            parcelCost.Add(new ParcelInfo(ParcelType.Item, gift.UniqueId, count));
            parcelRewards.Add(new ParcelInfo(ParcelType.FavorExp, characterDB.UniqueId, total));
        }
        // The character is written only after every gift and the new rank have been accepted, so a
        // refusal leaves its favour unchanged.
        if (!CharacterDBService.TryGetFavorRankAndExpAfterFeed(characterDB, total, out var rank, out var exp))
            return false;
        characterDB.FavorRank = rank;
        characterDB.FavorExp = exp;
        return true;
    }
}
