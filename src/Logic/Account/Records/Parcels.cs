/*
 * Models game rewards and costs as a key of type and id plus an amount, a multiplier and a
 * probability. `ParcelKeyPair` decides identity and `ParcelInfo` adds the numbers. `ParcelDetail`
 * sets a copy of an original entry beside its converted entries and a mail entry. The classes
 * derived from `ParcelBase` hold an amount, and where needed a target, and build a fresh one-entry
 * list of `ParcelInfo` whenever `ParcelInfos` is read, so changes to a returned list are lost.
 */
using Newtonsoft.Json;

namespace Zorv.Accounts;

public enum ParcelChangeType
{
    NoChange = 0,
    Terminated = 1,
    MailSend = 2,
    Converted = 3,
}

/// <summary>What a parcel is: its kind, and the id of the thing within that kind.</summary>
[WireNamespace("Zorv.GameLogic.DBModel")]
public struct ParcelKeyPair(ParcelType type, long uniqueId) : IEquatable<ParcelKeyPair>
{
    public static readonly ParcelKeyPair Empty = default;

    public ParcelType Type { get; set; } = type;
    public long Id { get; set; } = uniqueId;

    public static bool operator ==(ParcelKeyPair a, ParcelKeyPair b) => a.Type == b.Type && a.Id == b.Id;

    public static bool operator !=(ParcelKeyPair a, ParcelKeyPair b) => !(a == b);

    public readonly bool Equals(ParcelKeyPair other) => this == other;

    public override readonly bool Equals(object? other) => other is ParcelKeyPair key && this == key;

    /// <summary>
    /// Uses the same two fields as `==`, so equal keys share a hash. A type of value 2 with id 5
    /// gives 2 * 397 = 794, then 794 ^ 5 = 799.
    /// </summary>
    public override readonly int GetHashCode() => unchecked((int)Type * 397) ^ Id.GetHashCode();

    public override readonly string ToString() => $"Type[{Type}] ID[{Id}]";
}

/// <summary>One reward or cost entry.</summary>
[WireNamespace("Zorv.GameLogic.DBModel")]
public class ParcelInfo : IEquatable<ParcelInfo>
{
    /// <summary>
    /// Leaves the probability at its default, not at `BasisPoint.One` as the form with key and
    /// amount does; the multiplier still starts at One through its initializer.
    /// </summary>
    public ParcelInfo()
    {
    }

    public ParcelInfo(ParcelKeyPair key, long amount) : this(key, amount, BasisPoint.One)
    {
    }

    public ParcelInfo(ParcelKeyPair key, long amount, long probability) : this(key, amount, new BasisPoint(probability))
    {
    }

    public ParcelInfo(ParcelKeyPair key, long amount, BasisPoint probability)
    {
        Key = key;
        Amount = amount;
        Probability = probability;
    }

    public ParcelInfo(ParcelType parcelType, long uniqueId, long amount) : this(new ParcelKeyPair(parcelType, uniqueId), amount)
    {
    }

    public ParcelInfo(ParcelType parcelType, long uniqueId, long amount, long probability)
        : this(new ParcelKeyPair(parcelType, uniqueId), amount, probability)
    {
    }

    public ParcelInfo(ParcelType parcelType, long uniqueId, long amount, BasisPoint probability)
        : this(new ParcelKeyPair(parcelType, uniqueId), amount, probability)
    {
    }

    public ParcelInfo(CurrencyTypes currencyTypes, long amount) : this(ParcelType.Currency, (long)currencyTypes, amount)
    {
    }

    /// <summary>Of nothing, a parcel in which even the multiplier is 0.</summary>
    public ParcelInfo(ParcelInfo? info) =>
        (Key, Amount, Multiplier, Probability) = info == null ? default : (info.Key, info.Amount, info.Multiplier, info.Probability);

    /// <summary>
    /// A struct behind a property, so `info.Key.Id = 5` does not compile; to change one half,
    /// assign a whole new pair.
    /// </summary>
    public ParcelKeyPair Key { get; set; }
    public long Amount { get; set; }
    public BasisPoint Multiplier { get; set; } = BasisPoint.One;
    public BasisPoint Probability { get; set; }

    /// <summary>The effective amount, cut toward zero.</summary>
    [JsonIgnore] public long MultipliedAmount => Amount * Multiplier;

    public void SetParcelKeyPair(ParcelKeyPair parcelKeyPair) => Key = parcelKeyPair;

    /// <summary>
    /// Goes through the copy constructor so that the multiplier travels along; rebuilding from key,
    /// amount and probability would reset it to One.
    /// </summary>
    public ParcelInfo Clone() => new(this);

    /// <summary>
    /// The multiplier counts too: an amount of 10 doubled differs from a plain 20, though both have
    /// a `MultipliedAmount` of 20.
    /// </summary>
    public bool Equals(ParcelInfo? other) =>
        other is not null && Key == other.Key && Amount == other.Amount && Multiplier == other.Multiplier
        && Probability == other.Probability;

    public override bool Equals(object? other) => Equals(other as ParcelInfo);

    /// <summary>
    /// Mixes in the same values that `Equals` compares. They can be set later, so an entry must not
    /// change while it sits in a hash set or serves as a dictionary key, or lookups will miss it.
    /// </summary>
    public override int GetHashCode() =>
        unchecked(((((int)Key.Type * 397 ^ Key.Id.GetHashCode()) * 397 ^ Amount.GetHashCode()) * 397 ^ Multiplier.GetHashCode()) * 397
            ^ Probability.GetHashCode());

    public override string ToString() =>
        Probability == BasisPoint.One ? $"{Key} Amount[{Amount}]" : $"{Key} Amount[{Amount}] Prob[{Probability}]";
}

public class ParcelDetail
{
    public ParcelDetail() : this(new ParcelInfo(), null)
    {
    }

    /// <summary>
    /// Copies the entry, so later changes to the caller's object do not reach `OriginParcel`; null
    /// gives an empty parcel. The mail and converted parts stay null here.
    /// </summary>
    public ParcelDetail(ParcelInfo? info) => OriginParcel = new ParcelInfo(info);

    /// <summary>
    /// `info` must not be null here, as its key is read after the chained constructor.
    /// `ParcelChangeType` is not derived from the arguments; it stays `NoChange` until set.
    /// </summary>
    public ParcelDetail(ParcelInfo info, List<ParcelInfo>? convertedParcelInfos, long sendMailAmount = 0) : this(info)
    {
        // An empty list is stored as null, which leaves one case for nothing converted. The list
        // is new, but its entries are still the caller's objects.
        ConvertedParcelInfos = convertedParcelInfos is { Count: > 0 } ? [.. convertedParcelInfos] : null;
        // Made even for an amount of 0, so a non-null `MailSendParcel` does not mean that
        // something was mailed; look at its amount.
        MailSendParcel = new ParcelInfo(info.Key, sendMailAmount);
    }

    public ParcelInfo OriginParcel { get; set; }
    public ParcelInfo? MailSendParcel { get; set; }
    public List<ParcelInfo>? ConvertedParcelInfos { get; set; }
    public ParcelChangeType ParcelChangeType { get; set; }
}

public readonly struct FavorParcelValue : IEquatable<FavorParcelValue>
{
    public static readonly FavorParcelValue Empty = default;

    public FavorParcelValue(int rank, int exp, IEnumerable<FavorLevelReward>? rewards)
    {
        FavorRank = rank;
        FavorExp = exp;
        Rewards = rewards == null ? null : [.. rewards];
    }

    public int FavorRank { get; }
    public int FavorExp { get; }
    public List<FavorLevelReward>? Rewards { get; }

    public bool IsEmpty => Equals(Empty);

    public bool Equals(FavorParcelValue other) =>
        FavorRank == other.FavorRank && FavorExp == other.FavorExp && EnumerableService.AreEqual(Rewards, other.Rewards);

    public override bool Equals(object? other) => other is FavorParcelValue value && Equals(value);

    public override int GetHashCode() => Rewards == null ? 0 : unchecked((FavorRank * 397 ^ FavorExp) * 397) ^ Rewards.GetHashCode();
}

/// <summary>Whatever can be expressed as a list of parcel infos.</summary>
public abstract class ParcelBase
{
    public abstract ParcelType Type { get; }

    [JsonIgnore] public abstract List<ParcelInfo> ParcelInfos { get; }

    public override string ToString() => ParcelService.ToString(ParcelInfos);
}

public class AccountExpTransaction : ParcelBase
{
    public AccountExpTransaction(long amount) => Amount = amount;

    public override ParcelType Type => ParcelType.AccountExp;
    public long Amount { get; }
    /// <summary>
    /// There is no target to name, so the id is the constant 1.
    /// </summary>
    public override List<ParcelInfo> ParcelInfos => [new(Type, 1, Amount)];

    public override string ToString() => $"Parcel {Type}. [Amount:{Amount}]";
}

public class CharacterExpTransaction : ParcelBase
{
    public CharacterExpTransaction(long targetCharacterUniqueId, long amount) =>
        (TargetCharacterUniqueId, Amount) = (targetCharacterUniqueId, amount);

    public override ParcelType Type => ParcelType.CharacterExp;
    /// <summary>
    /// May be changed after construction, and the next read of `ParcelInfos` then carries the new
    /// id; the amount is fixed.
    /// </summary>
    public long TargetCharacterUniqueId { get; set; }
    public long Amount { get; }
    public override List<ParcelInfo> ParcelInfos => [new(Type, TargetCharacterUniqueId, Amount)];
}

public class FavorExpTransaction : ParcelBase
{
    public FavorExpTransaction(long targetCharacterUniqueId, long amount) =>
        (TargetCharacterUniqueId, Amount) = (targetCharacterUniqueId, amount);

    public override ParcelType Type => ParcelType.FavorExp;
    public long TargetCharacterUniqueId { get; set; }
    public long Amount { get; }
    public long Prob { get; set; }
    public override List<ParcelInfo> ParcelInfos => [new(Type, TargetCharacterUniqueId, Amount)];
}

public class LocationExpTransaction : ParcelBase
{
    public LocationExpTransaction(long targetLocationUniqueId, long amount) =>
        (TargetLocationUniqueId, Amount) = (targetLocationUniqueId, amount);

    public override ParcelType Type => ParcelType.LocationExp;
    public long TargetLocationUniqueId { get; set; }
    public long Amount { get; }
    public override List<ParcelInfo> ParcelInfos => [new(Type, TargetLocationUniqueId, Amount)];
}
