/*
 * Represents a cost or a gain of several currencies as one parcel. It wraps a CurrencyValue and
 * leaves amounts, sums and equality to it. The operators and Inverse build new transactions and
 * leave their operands alone, while SetValue changes the transaction in place. CurrencySnapshot
 * takes one as a cost, in which a positive amount means currency to be paid.
 */
using Newtonsoft.Json;

namespace Zorv.Accounts;

/// <summary>A signed change of currency amounts.</summary>
public class CurrencyTransaction : ParcelBase, IEquatable<CurrencyTransaction>
{
    public CurrencyTransaction() => currencyValue = new CurrencyValue();

    /// <summary>
    /// For the Invalid or Max type SetValue stores nothing, and the transaction stays empty.
    /// </summary>
    public CurrencyTransaction(CurrencyTypes type, long value) : this() => SetValue(type, value);

    /// <summary>
    /// Copies the entries, so the source dictionary and the transaction can change independently.
    /// </summary>
    public CurrencyTransaction(Dictionary<CurrencyTypes, long> source) => currencyValue = new CurrencyValue(source);

    public CurrencyTransaction(CurrencyTransaction other) : this(other.CurrencyValues)
    {
    }

    /// <summary>
    /// Takes the value over without copying it, so pass one that nobody else holds, as the
    /// operators and Inverse do.
    /// </summary>
    private CurrencyTransaction(CurrencyValue currencyValue) => this.currencyValue = currencyValue;

    [JsonProperty] private CurrencyValue currencyValue { get; }

    [JsonIgnore] public override ParcelType Type => ParcelType.Currency;

    /// <summary>
    /// One parcel for each stored entry, with zero and negative amounts included. The list is built
    /// anew at each access.
    /// </summary>
    [JsonIgnore]
    public override List<ParcelInfo> ParcelInfos =>
        [.. currencyValue.Values.Select(pair => new ParcelInfo(pair.Key, pair.Value))];

    /// <summary>
    /// Gives the live dictionary: changes to it change the transaction.
    /// </summary>
    [JsonIgnore] public Dictionary<CurrencyTypes, long> CurrencyValues => currencyValue.Values;

    /// <summary>
    /// Flips each sign: Gold 100 and ActionPoint -5 become Gold -100 and ActionPoint 5.
    /// </summary>
    [JsonIgnore] public CurrencyTransaction Inverse => new(currencyValue.CreateInverse());

    /// <summary>
    /// Also true when entries exist but all of them are 0.
    /// </summary>
    [JsonIgnore] public bool IsEmpty => currencyValue.IsEmpty;

    public long Gold => currencyValue.Gold;
    public long GemPaid => currencyValue.GemPaid;
    public long GemBonus => currencyValue.GemBonus;
    public long ActionPoint => currencyValue.ActionPoint;
    public long AcademyTicket => currencyValue.AcademyTicket;
    public long ArenaTicket => currencyValue.ArenaTicket;
    public long RaidTicket => currencyValue.RaidTicket;
    public long WeekDungeonChaserATicket => currencyValue.WeekDungeonChaserATicket;
    public long WeekDungeonFindGiftTicket => currencyValue.WeekDungeonFindGiftTicket;
    public long WeekDungeonBloodTicket => currencyValue.WeekDungeonBloodTicket;
    public long WeekDungeonChaserBTicket => currencyValue.WeekDungeonChaserBTicket;
    public long WeekDungeonChaserCTicket => currencyValue.WeekDungeonChaserCTicket;
    public long SchoolDungeonATicket => currencyValue.SchoolDungeonATicket;
    public long SchoolDungeonBTicket => currencyValue.SchoolDungeonBTicket;
    public long SchoolDungeonCTicket => currencyValue.SchoolDungeonCTicket;
    public long TimeAttackDungeonTicket => currencyValue.TimeAttackDungeonTicket;
    public long MasterCoin => currencyValue.MasterCoin;
    public long WorldRaidTicketA => currencyValue.WorldRaidTicketA;
    public long WorldRaidTicketB => currencyValue.WorldRaidTicketB;
    public long WorldRaidTicketC => currencyValue.WorldRaidTicketC;
    public long ChaserTotalTicket => currencyValue.ChaserTotalTicket;
    public long SchoolDungeonTotalTicket => currencyValue.SchoolDungeonTotalTicket;
    public long EliminateTicketA => currencyValue.EliminateTicketA;
    public long EliminateTicketB => currencyValue.EliminateTicketB;
    public long EliminateTicketC => currencyValue.EliminateTicketC;
    /// <summary>
    /// Includes what is stored under Gem itself besides bonus and paid gems.
    /// </summary>
    public long Gem => currencyValue.Gem;

    public long GetValue(CurrencyTypes type) => currencyValue.GetValue(type);

    public void SetValue(CurrencyTypes type, long value) => currencyValue.SetValue(type, value);

    /// <summary>
    /// A currency found in one operand alone is kept: Gold 10 plus ActionPoint 3 holds both.
    /// Neither operand may be null.
    /// </summary>
    public static CurrencyTransaction operator +(CurrencyTransaction a, CurrencyTransaction b) => new(a.currencyValue + b.currencyValue);

    public static CurrencyTransaction operator -(CurrencyTransaction a, CurrencyTransaction b) => new(a.currencyValue - b.currencyValue);

    /// <summary>
    /// Two nulls are equal, and a null on one side is unequal without throwing.
    /// </summary>
    public static bool operator ==(CurrencyTransaction? a, CurrencyTransaction? b) =>
        ReferenceEquals(a, b) || (a is not null && a.Equals(b));

    public static bool operator !=(CurrencyTransaction? a, CurrencyTransaction? b) => !(a == b);

    /// <summary>
    /// Follows CurrencyValue, so two transactions that differ just in eliminate tickets are equal.
    /// </summary>
    public bool Equals(CurrencyTransaction? other) => other is not null && currencyValue == other.currencyValue;

    public override bool Equals(object? other) => Equals(other as CurrencyTransaction);

    /// <summary>
    /// Depends on amounts that can change; do not alter a transaction while it is a key in a
    /// hash-based collection.
    /// </summary>
    public override int GetHashCode() => currencyValue.GetHashCode();

    public override string ToString() => currencyValue.ToString();
}
