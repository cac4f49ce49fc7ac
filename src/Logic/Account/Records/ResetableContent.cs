/*
 * Counts how much of a limited reward has been taken in the current period, with each counter told
 * apart by its kind and a mapped number. Update adds an amount under the cap that MaximumAmount
 * picks for the kind, and ResetValue zeroes the count once NeedToResetTime finds that the period
 * of LastUpdateTime is over. Update leaves the old count in place, so ResetValue has to run before
 * it whenever a new period may have begun.
 */
using Newtonsoft.Json;

namespace Zorv.Accounts;

/// <summary>Which resettable counter: for event tokens the id of the event content, otherwise the number of the kind.</summary>
public readonly struct ResetableContentId : IEquatable<ResetableContentId>
{
    /// <summary>
    /// Takes Mapped as it was stored, without generating it again. The unused third parameter keeps
    /// this signature apart from the public (type, idToCombine) constructor, which has the same
    /// first two types.
    /// </summary>
    [JsonConstructor]
    private ResetableContentId(ResetContentType type, long mapped, object? _ = null) => (Type, Mapped) = (type, mapped);

    /// <summary>
    /// The kind is worked out from the mapped number alone, so Restore has to stay the reverse of
    /// Generate.
    /// </summary>
    public ResetableContentId(long mapped) => (Type, Mapped) = (ResetableContentIdGenerator.Restore(mapped), mapped);

    public ResetableContentId(ResetContentType type, long idToCombine) =>
        (Type, Mapped) = (type, ResetableContentIdGenerator.Generate(type, idToCombine));

    public ResetContentType Type { get; }
    public long Mapped { get; }

    public static bool operator ==(ResetableContentId a, ResetableContentId b) => a.Equals(b);

    public static bool operator !=(ResetableContentId a, ResetableContentId b) => !a.Equals(b);

    public bool Equals(ResetableContentId other) => Type == other.Type && Mapped == other.Mapped;

    public override bool Equals(object? other) => other is ResetableContentId id && Equals(id);

    public override int GetHashCode() => unchecked((int)Type * 397) ^ Mapped.GetHashCode();
}

public class ResetableContentValueDB
{
    public ResetableContentId ResetableContentId { get; set; }
    public long ContentValue { get; set; }
    public DateTime LastUpdateTime { get; set; }

    public ResetableContentValueDB()
    {
    }

    /// <summary>
    /// A null source is accepted and leaves the default values, that is a count of 0 and the
    /// earliest date.
    /// </summary>
    public ResetableContentValueDB(ResetableContentValueDB? resetableDB)
    {
        if (resetableDB is not null)
        {
            ResetableContentId = resetableDB.ResetableContentId;
            ContentValue = resetableDB.ContentValue;
            LastUpdateTime = resetableDB.LastUpdateTime;
        }
    }

    public ResetableContentValueDB Clone() => new(this);

    /// <summary>In a new period the amount is not capped; `rewardAmount` is what counted.</summary>
    public bool Update(DateTime serverTime, long rawAmount, out long rewardAmount, long? eventContentId = null)
    {
        rewardAmount = 0;
        if (ResetableContentId.Type is not (ResetContentType.WeeklyMasterCoin or ResetContentType.WorldRaidGemEnterCount
            or ResetContentType.MiniEventToken))
            throw new ArgumentException("Type");
        rewardAmount = rawAmount;
        var maximum = MaximumAmount(eventContentId);
        if (ContentValue >= maximum)
            return false;
        // With a cap of 100, a count of 80 and a raw amount of 50, only 20 are counted within the
        // same period.
        if (!NeedToResetTime(serverTime) && ContentValue + rawAmount > maximum)
            rewardAmount = maximum - ContentValue;
        ContentValue += rewardAmount;
        // Marks the period that the count now belongs to; later calls in it are capped.
        LastUpdateTime = serverTime;
        return true;
    }

    /// <summary>
    /// LastUpdateTime stays as it is, so the next Update still sees a new period.
    /// </summary>
    public void ResetValue(DateTime serverTime)
    {
        if (NeedToResetTime(serverTime))
            ContentValue = 0;
    }

    /// <summary>
    /// An event without a row has a cap of 0, which makes Update return false. A missing event id
    /// throws instead.
    /// </summary>
    private long MaximumAmount(long? eventContentId) => ResetableContentId.Type switch
    {
        ResetContentType.MiniEventToken => eventContentId is long id
            ? (DataManager.Get<EventContentData>()?.TryGetMiniEventTokenExcel(id, out var token) == true ? token.MaximumAmount : 0)
            : throw new InvalidOperationException("A small event's counter needs the event."),
        ResetContentType.WorldRaidGemEnterCount => ConstData.CommonData.WorldRaidGemEnterAmout,
        ResetContentType.WeeklyMasterCoin => ConstData.CommonData.MaxApMasterCoinPerWeek,
        _ => throw new ArgumentException("Type"),
    };

    /// <summary>
    /// Kinds that give false keep their count through ResetValue; kinds not listed here throw.
    /// </summary>
    private bool NeedToResetTime(DateTime serverTime) => ResetableContentId.Type switch
    {
        ResetContentType.ConquestDailyErosionCheck or ResetContentType.MiniEventToken => false,
        ResetContentType.WorldRaidGemEnterCount => !TimeService.IsSameDay(serverTime, LastUpdateTime),
        ResetContentType.WeeklyMasterCoin => !TimeService.DatesAreInTheSameWeek(serverTime, LastUpdateTime),
        _ => throw new ArgumentException("Type"),
    };

    public override bool Equals(object? obj) => obj is ResetableContentValueDB other && ResetableContentId == other.ResetableContentId
        && ContentValue == other.ContentValue && LastUpdateTime == other.LastUpdateTime;

    /// <summary>
    /// Built from settable properties, so an instance must not change while it is a key in a hash
    /// table.
    /// </summary>
    public override int GetHashCode() =>
        unchecked((ResetableContentId.GetHashCode() * 397 ^ ContentValue.GetHashCode()) * 397) ^ LastUpdateTime.Ticks.GetHashCode();
}
