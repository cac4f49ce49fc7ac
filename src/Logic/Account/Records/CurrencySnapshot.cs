/*
 * Holds an account's currency amounts at one moment, so that costs can be tried out without
 * touching the account's record. The constructor has CurrencyService work out the amounts for the
 * given time and keeps them in a CurrencyValue of its own. There are two ways to check a cost:
 * CanAffordCost before it is taken, or CheckNegativeAsset after the caller has lowered the amounts
 * through SetValue. The named properties read the same amounts.
 */
using Newtonsoft.Json;

namespace Zorv.Accounts;

/// <summary>The account's currencies brought forward to a server time.</summary>
public class CurrencySnapshot
{
    /// <summary>Of these, one that is rewarded by the same operation may be negative for the moment.</summary>
    private static readonly CurrencyTypes[] Checked =
    [
        CurrencyTypes.ActionPoint, CurrencyTypes.Gold, CurrencyTypes.AcademyTicket, CurrencyTypes.ArenaTicket, CurrencyTypes.RaidTicket,
        CurrencyTypes.WeekDungeonChaserATicket, CurrencyTypes.WeekDungeonChaserBTicket, CurrencyTypes.WeekDungeonChaserCTicket,
        CurrencyTypes.WeekDungeonFindGiftTicket, CurrencyTypes.WeekDungeonBloodTicket, CurrencyTypes.SchoolDungeonATicket,
        CurrencyTypes.SchoolDungeonBTicket, CurrencyTypes.SchoolDungeonCTicket, CurrencyTypes.TimeAttackDungeonTicket,
        CurrencyTypes.MasterCoin,
        CurrencyTypes.WorldRaidTicketA, CurrencyTypes.WorldRaidTicketB, CurrencyTypes.WorldRaidTicketC, CurrencyTypes.ChaserTotalTicket,
        CurrencyTypes.SchoolDungeonTotalTicket,
    ];

    public CurrencySnapshot(AccountCurrencyDB currencyDB, DateTime serverTime)
    {
        LastAccountCurrencyDB = currencyDB;
        ServerTimeSnapshot = serverTime;
        // The amounts are copied into a new CurrencyValue, so SetValue changes neither the
        // service's result nor the record.
        currencyValue = new CurrencyValue(CurrencyService.GetCurrentCurrencyValues(currencyDB, serverTime));
    }

    public CurrencySnapshot(CurrencySnapshot other)
    {
        ArgumentNullException.ThrowIfNull(other);
        LastAccountCurrencyDB = other.LastAccountCurrencyDB;
        // The copy gets its own dictionary and can be changed freely, while both snapshots share
        // the account record.
        currencyValue = new CurrencyValue(other.currencyValue.Values);
    }

    public AccountCurrencyDB LastAccountCurrencyDB { get; }

    /// <summary>
    /// Private, so it needs the attribute to be serialized.
    /// </summary>
    [JsonProperty] private CurrencyValue currencyValue { get; }

    /// <summary>
    /// The live dictionary, not a copy: writing to it changes the snapshot.
    /// </summary>
    [JsonIgnore] public Dictionary<CurrencyTypes, long> CurrencyValues => currencyValue.Values;

    [JsonIgnore] public DateTime ServerTimeSnapshot { get; }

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
    /// Adds bonus and paid gems: 50 and 100 give 150.
    /// </summary>
    public long Gem => GemBonus + GemPaid;

    public CurrencySnapshot Clone() => new(this);

    public long GetValue(CurrencyTypes type) => currencyValue.GetValue(type);

    /// <summary>
    /// Takes negative amounts too, which is what CheckNegativeAsset looks for.
    /// </summary>
    public void SetValue(CurrencyTypes type, long value) => currencyValue.SetValue(type, value);

    /// <summary>Gems count as one total, whether paid or given.</summary>
    public bool CanAffordCost(CurrencyTransaction? cost)
    {
        // No cost is affordable by definition.
        if (cost is null)
            return true;
        // The cost's total also includes an amount given under Gem itself. With 50 bonus and 100
        // paid gems, a cost of 120 passes and one of 151 fails.
        if (Gem - cost.Gem < 0)
            return false;
        // Paid and bonus gems are skipped since the total covers them; checked singly, a cost of
        // 120 paid gems would fail here although 150 gems are there. A currency the cost does not
        // name counts as 0.
        foreach (var type in CurrencyValue.DBCurrencyTypes)
            if (type is not (CurrencyTypes.GemPaid or CurrencyTypes.GemBonus) && currencyValue.GetValue(type) - cost.GetValue(type) < 0)
                return false;
        return true;
    }

    /// <summary>For a snapshot from which a cost was already taken.</summary>
    public WebAPIErrorCode CheckNegativeAsset(IEnumerable<ParcelInfo>? rewards)
    {
        // Here the two kinds of gems are checked apart, each with its own error code, and paid
        // gems are reported first if both are negative.
        if (GemPaid < 0)
            return WebAPIErrorCode.AccountGemPaidCannotAffordCost;
        if (GemBonus < 0)
            return WebAPIErrorCode.AccountGemBonusCannotAffordCost;
        // Stops at the first currency below zero that no reward covers.
        foreach (var type in Checked)
            if (GetValue(type) < 0 && !HasTargetCurrencyReward(type, rewards))
                return WebAPIErrorCode.AccountCurrencyCannotAffordCost;
        return WebAPIErrorCode.None;
    }

    /// <summary>
    /// Compares the kind of parcel and the currency's id, not the amount. Null rewards cover
    /// nothing.
    /// </summary>
    private static bool HasTargetCurrencyReward(CurrencyTypes currencyTypes, IEnumerable<ParcelInfo>? rewards) =>
        rewards != null && rewards.Any(reward => reward.Key == new ParcelKeyPair(ParcelType.Currency, (long)currencyTypes));
}
