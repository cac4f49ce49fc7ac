/*
 * Stores signed amounts by currency and does the arithmetic for snapshots and transactions. The
 * static lists group the currencies; some are derived from earlier ones, so their order in the
 * class matters. Reading goes through Stored, which turns a missing entry into 0, while Gem is
 * summed at each read. Add and Subtract change the value in place through Combine, and the
 * operators do the same on a copy. Equality and the hash code share one list of currencies and
 * have to stay in step.
 */
namespace Zorv.Accounts;

/// <summary>Amounts by currency; a missing one is 0. `Gem` gives the total of stored, bonus and paid gems.</summary>
public class CurrencyValue : IEquatable<CurrencyValue>
{
    /// <summary>Every currency of the account's record: all but `Gem`, which is a sum.</summary>
    public static readonly IReadOnlyList<CurrencyTypes> DBCurrencyTypes =
    [
        CurrencyTypes.ActionPoint, CurrencyTypes.GemBonus, CurrencyTypes.GemPaid, CurrencyTypes.Gold,
        CurrencyTypes.AcademyTicket, CurrencyTypes.ArenaTicket, CurrencyTypes.RaidTicket, CurrencyTypes.WeekDungeonBloodTicket,
        CurrencyTypes.WeekDungeonChaserATicket, CurrencyTypes.WeekDungeonChaserBTicket, CurrencyTypes.WeekDungeonChaserCTicket,
        CurrencyTypes.WeekDungeonFindGiftTicket,
        CurrencyTypes.SchoolDungeonATicket, CurrencyTypes.SchoolDungeonBTicket, CurrencyTypes.SchoolDungeonCTicket,
        CurrencyTypes.TimeAttackDungeonTicket,
        CurrencyTypes.MasterCoin, CurrencyTypes.WorldRaidTicketA, CurrencyTypes.WorldRaidTicketB, CurrencyTypes.WorldRaidTicketC,
        CurrencyTypes.ChaserTotalTicket, CurrencyTypes.SchoolDungeonTotalTicket, CurrencyTypes.EliminateTicketA,
        CurrencyTypes.EliminateTicketB,
        CurrencyTypes.EliminateTicketC,
    ];

    /// <summary>
    /// Must stand before the ticket list, which subtracts it: static fields are initialized from
    /// top to bottom.
    /// </summary>
    public static readonly IReadOnlyList<CurrencyTypes> DBPropertyCurrencyTypes =
        [CurrencyTypes.ActionPoint, CurrencyTypes.GemBonus, CurrencyTypes.GemPaid, CurrencyTypes.Gold];

    /// <summary>Two tickets of the weekly dungeons are not among them.</summary>
    public static readonly IReadOnlyList<CurrencyTypes> DBTicketCurrencyTypes = [.. DBCurrencyTypes.Except(DBPropertyCurrencyTypes)
        .Except([CurrencyTypes.WeekDungeonFindGiftTicket, CurrencyTypes.WeekDungeonBloodTicket])];

    /// <summary>
    /// Puts Gem second and then appends the rest. Skip(1) drops ActionPoint, which is already
    /// there, and so relies on it being first in DBCurrencyTypes.
    /// </summary>
    public static readonly IReadOnlyList<CurrencyTypes> ValidCurrencyTypes =
        [CurrencyTypes.ActionPoint, CurrencyTypes.Gem, .. DBCurrencyTypes.Skip(1)];

    public static readonly IReadOnlyList<CurrencyTypes> WorldRaidTickets =
        [CurrencyTypes.WorldRaidTicketA, CurrencyTypes.WorldRaidTicketB, CurrencyTypes.WorldRaidTicketC];

    /// <summary>The three tickets of the eliminate raid take no part in equality.</summary>
    private static readonly CurrencyTypes[] Compared =
    [
        CurrencyTypes.Gold, CurrencyTypes.GemBonus, CurrencyTypes.GemPaid, CurrencyTypes.Gem, CurrencyTypes.ActionPoint,
        CurrencyTypes.ArenaTicket,
        CurrencyTypes.RaidTicket, CurrencyTypes.WeekDungeonChaserATicket, CurrencyTypes.WeekDungeonChaserBTicket,
        CurrencyTypes.WeekDungeonChaserCTicket,
        CurrencyTypes.WeekDungeonFindGiftTicket, CurrencyTypes.WeekDungeonBloodTicket, CurrencyTypes.AcademyTicket,
        CurrencyTypes.SchoolDungeonATicket,
        CurrencyTypes.SchoolDungeonBTicket, CurrencyTypes.SchoolDungeonCTicket, CurrencyTypes.TimeAttackDungeonTicket,
        CurrencyTypes.MasterCoin,
        CurrencyTypes.WorldRaidTicketA, CurrencyTypes.WorldRaidTicketB, CurrencyTypes.WorldRaidTicketC, CurrencyTypes.ChaserTotalTicket,
        CurrencyTypes.SchoolDungeonTotalTicket,
    ];

    public CurrencyValue()
    {
    }

    /// <summary>
    /// Copies the pairs; a currency given twice throws.
    /// </summary>
    public CurrencyValue(IEnumerable<KeyValuePair<CurrencyTypes, long>> keyValuePairs) => Values = new(keyValuePairs);

    public Dictionary<CurrencyTypes, long> Values { get; } = [];

    /// <summary>
    /// A new dictionary at each access, so changing it does not change this value.
    /// </summary>
    public Dictionary<CurrencyTypes, long> Tickets => Only(DBTicketCurrencyTypes);

    public Dictionary<CurrencyTypes, long> Property => Only(DBPropertyCurrencyTypes);

    public long Gold => Stored(CurrencyTypes.Gold);
    public long GemPaid => Stored(CurrencyTypes.GemPaid);
    public long GemBonus => Stored(CurrencyTypes.GemBonus);
    public long ActionPoint => Stored(CurrencyTypes.ActionPoint);
    public long AcademyTicket => Stored(CurrencyTypes.AcademyTicket);
    public long ArenaTicket => Stored(CurrencyTypes.ArenaTicket);
    public long RaidTicket => Stored(CurrencyTypes.RaidTicket);
    public long WeekDungeonChaserATicket => Stored(CurrencyTypes.WeekDungeonChaserATicket);
    public long WeekDungeonFindGiftTicket => Stored(CurrencyTypes.WeekDungeonFindGiftTicket);
    public long WeekDungeonBloodTicket => Stored(CurrencyTypes.WeekDungeonBloodTicket);
    public long WeekDungeonChaserBTicket => Stored(CurrencyTypes.WeekDungeonChaserBTicket);
    public long WeekDungeonChaserCTicket => Stored(CurrencyTypes.WeekDungeonChaserCTicket);
    public long SchoolDungeonATicket => Stored(CurrencyTypes.SchoolDungeonATicket);
    public long SchoolDungeonBTicket => Stored(CurrencyTypes.SchoolDungeonBTicket);
    public long SchoolDungeonCTicket => Stored(CurrencyTypes.SchoolDungeonCTicket);
    public long TimeAttackDungeonTicket => Stored(CurrencyTypes.TimeAttackDungeonTicket);
    public long MasterCoin => Stored(CurrencyTypes.MasterCoin);
    public long WorldRaidTicketA => Stored(CurrencyTypes.WorldRaidTicketA);
    public long WorldRaidTicketB => Stored(CurrencyTypes.WorldRaidTicketB);
    public long WorldRaidTicketC => Stored(CurrencyTypes.WorldRaidTicketC);
    public long ChaserTotalTicket => Stored(CurrencyTypes.ChaserTotalTicket);
    public long SchoolDungeonTotalTicket => Stored(CurrencyTypes.SchoolDungeonTotalTicket);
    public long EliminateTicketA => Stored(CurrencyTypes.EliminateTicketA);
    public long EliminateTicketB => Stored(CurrencyTypes.EliminateTicketB);
    public long EliminateTicketC => Stored(CurrencyTypes.EliminateTicketC);
    /// <summary>
    /// With 10 stored under Gem, 20 bonus and 30 paid gems this gives 60.
    /// </summary>
    public long Gem => Stored(CurrencyTypes.Gem) + GemBonus + GemPaid;

    /// <summary>
    /// True without entries, and when all the amounts are 0. A gain and a loss do not cancel out:
    /// Gold 5 and ActionPoint -5 are not empty.
    /// </summary>
    public bool IsEmpty => Values.Values.All(amount => amount == 0);

    /// <summary>
    /// Reads the raw entry. For Gem that is the stored part alone, without bonus and paid gems.
    /// </summary>
    private long Stored(CurrencyTypes type) => Values.GetValueOrDefault(type);

    /// <summary>
    /// Currencies without an entry are left out, not listed as 0.
    /// </summary>
    private Dictionary<CurrencyTypes, long> Only(IReadOnlyList<CurrencyTypes> types) => new(Values.Where(pair => types.Contains(pair.Key)));

    /// <summary>
    /// Gem must be matched first to give the sum. The range test then relies on the real currencies
    /// lying between Invalid and Max in the enum.
    /// </summary>
    public long GetValue(CurrencyTypes type) => type switch
    {
        CurrencyTypes.Gem => Gem,
        <= CurrencyTypes.Invalid or >= CurrencyTypes.Max => 0,
        _ => Stored(type),
    };

    /// <summary>
    /// Replaces the amount, and a negative one is allowed. Setting Gem changes just its stored
    /// part: after setting it to 10 beside 50 bonus gems, GetValue gives 60.
    /// </summary>
    public void SetValue(CurrencyTypes type, long value)
    {
        if (type is not (CurrencyTypes.Invalid or CurrencyTypes.Max))
            Values[type] = value;
    }

    /// <summary>
    /// Negates raw entries, so the Gem total is negated too, as each of its parts is.
    /// </summary>
    public CurrencyValue CreateInverse() => new(Values.Select(pair => KeyValuePair.Create(pair.Key, -pair.Value)));

    public void Add(CurrencyValue? other) => Combine(other, 1);

    public void Subtract(CurrencyValue? other) => Combine(other, -1);

    /// <summary>
    /// Both directions share this step, with sign 1 to add and -1 to subtract; null changes
    /// nothing.
    /// </summary>
    private void Combine(CurrencyValue? other, int sign)
    {
        if (other is null)
            return;
        // Iterates over a copy because other may be this very value, whose dictionary is written
        // here. Stored is used instead of GetValue so that the Gem sum is not saved as an entry
        // and counted twice. Nothing stops at zero: Gold 100 minus 130 leaves -30.
        foreach (var (type, amount) in other.Values.ToArray())
            Values[type] = Stored(type) + sign * amount;
    }

    public static CurrencyValue operator +(CurrencyValue a, CurrencyValue? b)
    {
        // Works on a copy to keep a unchanged. A null b gives a plain copy, but a must not be
        // null.
        var sum = new CurrencyValue(a.Values);
        sum.Add(b);
        return sum;
    }

    public static CurrencyValue operator -(CurrencyValue a, CurrencyValue? b)
    {
        var difference = new CurrencyValue(a.Values);
        difference.Subtract(b);
        return difference;
    }

    /// <summary>
    /// The reference test also makes two nulls equal.
    /// </summary>
    public static bool operator ==(CurrencyValue? a, CurrencyValue? b) => ReferenceEquals(a, b) || (a is not null && a.Equals(b));

    public static bool operator !=(CurrencyValue? a, CurrencyValue? b) => !(a == b);

    /// <summary>
    /// Compares through GetValue, so a missing entry equals an entry of 0.
    /// </summary>
    public bool Equals(CurrencyValue? other) => ReferenceEquals(this, other)
        || (other is not null && Array.TrueForAll(Compared, type => GetValue(type) == other.GetValue(type)));

    public override bool Equals(object? other) => Equals(other as CurrencyValue);

    public override int GetHashCode()
    {
        var hash = 0;
        // Goes through the same list as Equals, in a fixed order, so equal values get equal hashes
        // however their dictionaries are filled. The result changes with the amounts.
        foreach (var type in Compared)
            hash = unchecked(hash * 397) ^ GetValue(type).GetHashCode();
        return hash;
    }

    /// <summary>
    /// Lists stored entries alone, so the Gem total does not appear.
    /// </summary>
    public override string ToString() =>
        $"Parcel {ParcelType.Currency}. [CurrencyValues:({string.Join('/', Values.Select(pair => $"(CurrencyType:{pair.Key},Value:{pair.Value})"))})]";

    /// <summary>
    /// The type is tested first because the id stands for a currency just in a currency parcel. The
    /// three single tickets and the total ticket all count.
    /// </summary>
    public static bool IsSchoolDungeonTicketReward(ParcelInfo parcelInfo) => parcelInfo.Key.Type == ParcelType.Currency
        && (CurrencyTypes)parcelInfo.Key.Id is CurrencyTypes.SchoolDungeonATicket or CurrencyTypes.SchoolDungeonBTicket
            or CurrencyTypes.SchoolDungeonCTicket or CurrencyTypes.SchoolDungeonTotalTicket;
}
