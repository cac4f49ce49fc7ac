/*
 * Brings stored currency amounts forward to a given time and works out what rewards, costs and
 * refunds do to them. GetMaxChargeAndRefill finds the limits for an account,
 * GetCurrentCurrencyValues applies charging and then daily refills up to them, and MakeLocalUpdate
 * joins the result with matching update times. Amounts and times belong together: a new amount
 * stored with an old time would be credited twice for the same period. The reward and cost methods
 * change the dictionary that they are given, and no state is kept here between calls.
 */
namespace Zorv.Rules;

/// <summary>Currencies that grow by themselves: what was stored, brought forward to the server's time.</summary>
public static class CurrencyService
{
    public static Dictionary<CurrencyTypes, long> GetCurrentCurrencyValues(AccountCurrencyDB currencyDB, DateTime serverTime)
    {
        ArgumentNullException.ThrowIfNull(currencyDB);
        var (charge, refill) = GetMaxChargeAndRefill(currencyDB.AccountLevel, currencyDB.AcademyLocationRankSum);
        var rows = DataManager.Need<CurrencyData>();
        var values = new Dictionary<CurrencyTypes, long>();
        foreach (var (type, stored) in currencyDB.CurrencyDict)
        {
            // The sum of gems gets no entry in the result; paid and bonus gems are carried under
            // their own types.
            if (type is CurrencyTypes.Invalid or CurrencyTypes.Gem or CurrencyTypes.Max)
                continue;
            values[type] = stored;
            // Raid tickets stay at their stored amount while no season for them is open, and also
            // when the raid data is absent.
            if (CurrencyValue.WorldRaidTickets.Contains(type) && DataManager.Get<WorldRaidData>()?.AnySeasonOpen(type, serverTime) != true)
                continue;
            if (!rows.TryGetValue(type, out var row) || !currencyDB.UpdateTimeDict.TryGetValue(type, out var updated))
                continue;
            if (charge.TryGetValue(type, out var chargeLimit))
                values[type] = CurrentValueWithAutoCharge(values[type], updated, serverTime, row.AutoChargeMsc, row.AutoChargeAmount,
                    chargeLimit, row.OverChargeLimit);
            // The refill starts from the charged amount, but both steps measure from the same
            // update time.
            if (refill.TryGetValue(type, out var refillLimit) && row.DailyRefillType == DailyRefillType.Default)
                values[type] = CurrentValueWithDailyRefill(values[type], updated, serverTime, RefillTimes(row), row.DailyRefillAmount,
                    refillLimit, row.OverChargeLimit);
        }
        return values;
    }

    /// <summary>
    /// Offsets from midnight, because CalcRefillCount adds them to a date.
    /// </summary>
    private static List<TimeSpan> RefillTimes(CurrencyExcel row)
    {
        var times = new List<TimeSpan>(row.DailyRefillTimeLength);
        for (var i = 0; i < row.DailyRefillTimeLength; i++)
            times.Add(TimeService.ParseTimeSpan(row.DailyRefillTime(i)));
        return times;
    }

    /// <summary>
    /// The keys matter as much as the limits: a currency missing from both dictionaries neither
    /// charges nor refills, and MakeLocalUpdate picks its update time by them too.
    /// </summary>
    public static (Dictionary<CurrencyTypes, long> Charge, Dictionary<CurrencyTypes, long> Refill) GetMaxChargeAndRefill(long accountLevel,
        long academyLocationRankSum)
    {
        if (DataManager.Get<AccountExpInfoData>() is not AccountExpInfoData levels || !levels.TryGetValue((int)accountLevel, out var level))
            throw new DataException($"accountLevelExcel not found : currencyDB.AccountLevel {accountLevel}");
        var ticketMax = DataManager.Get<AcademyData>()?.GetAcademyTicketMax(academyLocationRankSum)
            ?? throw new DataException($"academyTicketExcels not found : Academy Rank Sum {academyLocationRankSum}");
        var rows = DataManager.Get<CurrencyData>() ?? throw new ArgumentNullException("currencyData");
        // These two limits depend on the account and are set first, so that TryAdd below can't
        // replace them with the ChargeLimit of the currency's row.
        var charge = new Dictionary<CurrencyTypes, long> { [CurrencyTypes.ActionPoint] = level.APAutoChargeMax };
        var refill = new Dictionary<CurrencyTypes, long> { [CurrencyTypes.AcademyTicket] = ticketMax };
        foreach (var type in CurrencyValue.DBCurrencyTypes)
        {
            if (!rows.TryGetValue(type, out var row))
                continue;
            if (row.AutoChargeMsc != 0)
                charge.TryAdd(type, row.ChargeLimit);
            if (row.DailyRefillTimeLength > 0)
                refill.TryAdd(type, row.ChargeLimit);
        }
        return (charge, refill);
    }

    /// <summary>Charging stops at its limit and never lowers an amount above it; only the over-charge limit does.</summary>
    public static long CurrentValueWithAutoCharge(long lastValue, DateTime lastUpdateTime, DateTime serverTime, int autoChargeMsec,
        int autoChargeAmount, long autoChargeLimit, long maxLimit)
    {
        if (lastValue < autoChargeLimit)
        {
            // An interval below 1 means no charging, and would otherwise be a divisor of zero or
            // less.
            if (autoChargeMsec < 1)
                return lastValue;
            // A clock that was set back takes nothing.
            var elapsed = Math.Max(0, (serverTime - lastUpdateTime).TotalMilliseconds);
            var full = autoChargeAmount == 0 ? 0 : autoChargeLimit / autoChargeAmount;
            // Caps the time at the whole steps that fit in the limit plus one day, which keeps the
            // product below small after a very old update. With a limit of 240 and 1 per 360000
            // ms, the cap is 86400000 + 86400000 ms, or 480 steps, and the limit then cuts the
            // amount to 240.
            elapsed = Math.Min(elapsed, (double)full * autoChargeMsec + TimeSpan.FromDays(1).TotalMilliseconds);
            // The cast drops the unfinished step: 15 minutes at 6 minutes a step give 2 steps.
            // LastChargeTime keeps the other 3 minutes for later.
            lastValue += (long)(elapsed / autoChargeMsec) * autoChargeAmount;
            if (autoChargeLimit != 0)
                lastValue = Math.Min(lastValue, autoChargeLimit);
        }
        // An over-charge limit of 0 means that there is none.
        return maxLimit == 0 ? lastValue : Math.Min(lastValue, maxLimit);
    }

    private static long CurrentValueWithDailyRefill(long lastValue, DateTime lastUpdateTime, DateTime serverTime,
        List<TimeSpan> refillTimes, long refillAmount, long refillLimit, long maxLimit)
    {
        // An amount at or above the refill limit is left alone. Below it, 5 with two refills of 3
        // and a limit of 10 becomes 10, not 11.
        if (lastValue < refillLimit)
            lastValue = Math.Min(lastValue + refillAmount * CalcRefillCount(lastUpdateTime, serverTime, refillTimes), refillLimit);
        return maxLimit == 0 ? lastValue : Math.Min(lastValue, maxLimit);
    }

    /// <summary>Refill moments after the last update, up to and including now.</summary>
    public static int CalcRefillCount(DateTime lastUpdateTime, DateTime serverTime, List<TimeSpan> refillTimes)
    {
        // A time of zero ticks counts as never updated; without this test the loop would walk
        // through every day since year 1.
        if (lastUpdateTime.Ticks == 0 || serverTime <= lastUpdateTime)
            return 0;
        var count = 0;
        // TotalDays is cut to whole days, so one more is needed: from 23:00 to 05:00 is 0.25 days,
        // yet a refill at 04:00 falls on day 1.
        for (var day = 0; day <= (int)(serverTime - lastUpdateTime).TotalDays + 1; day++)
            foreach (var time in refillTimes)
            {
                var moment = lastUpdateTime.Date.AddDays(day) + time;
                // The start is excluded and the end included, so a refill at the very moment of an
                // update is counted before it and not again after it.
                if (moment > lastUpdateTime && moment <= serverTime)
                    count++;
            }
        return count;
    }

    public static CurrencySnapshot? CurrentCurrencySnapshot(AccountCurrencyDB? currencyDB, DateTime serverTime) =>
        currencyDB is null ? null : new CurrencySnapshot(currencyDB, serverTime);

    /// <summary>
    /// The current amounts, ready to be changed and stored. A currency that is still charging keeps the time of its last whole step:
    /// stamped with now, every purchase would cost the player the charging since then.
    /// </summary>
    public static AccountCurrencyDB MakeLocalUpdate(AccountCurrencyDB currencyDB, DateTime serverTime)
    {
        var values = GetCurrentCurrencyValues(currencyDB, serverTime);
        var (charge, refill) = GetMaxChargeAndRefill(currencyDB.AccountLevel, currencyDB.AcademyLocationRankSum);
        var rows = DataManager.Need<CurrencyData>();
        // The given record stays unchanged. Update times follow the keys of its old dictionary, so
        // a currency without a time gets none here.
        return new AccountCurrencyDB
        {
            AccountLevel = currencyDB.AccountLevel,
            AcademyLocationRankSum = currencyDB.AcademyLocationRankSum,
            CurrencyDict = values,
            UpdateTimeDict = currencyDB.UpdateTimeDict.ToDictionary(static pair => pair.Key, pair => StoreTime(pair.Key, pair.Value)),
        };

        DateTime StoreTime(CurrencyTypes type, DateTime updated)
        {
            // A currency at its limit is stamped with now, or the time it spent full would count
            // as charging once some is spent. One with daily refills is stamped with now as well,
            // because the refills so far are already in its amount.
            var isCharging = charge.TryGetValue(type, out var limit) && values.GetValueOrDefault(type) < limit && !refill.ContainsKey(type);
            return isCharging && rows.TryGetValue(type, out var row) ? LastChargeTime(updated, serverTime, row.AutoChargeMsc) : serverTime;
        }
    }

    /// <summary>When the last whole step of charging was complete; never before the last update.</summary>
    public static DateTime LastChargeTime(DateTime lastUpdateTime, DateTime serverTime, long autoChargeMsec)
    {
        if (autoChargeMsec < 1 || serverTime <= lastUpdateTime)
            return lastUpdateTime;
        var step = autoChargeMsec * TimeSpan.TicksPerMillisecond;
        // Takes the unfinished step off the current time: updated at 12:00, read at 12:15 with
        // steps of 6 minutes, the remainder is 3 minutes and the result 12:12.
        return serverTime.AddTicks(-((serverTime - lastUpdateTime).Ticks % step));
    }

    /// <summary>
    /// Walks the target's currencies, so one that only the source holds is not reported, and
    /// unchanged ones are left out.
    /// </summary>
    public static Dictionary<CurrencyTypes, long> CalcDeltaCurrency(CurrencySnapshot source, AccountCurrencyDB target)
    {
        var delta = new Dictionary<CurrencyTypes, long>();
        foreach (var (type, amount) in target.CurrencyDict)
            if (amount - source.GetValue(type) is var difference and not 0)
                delta.Add(type, difference);
        return delta;
    }

    /// <summary>
    /// Measures against the stored amount and not the current one, so growth since the last update
    /// is included: stored 100, now 120 and a transaction of 10 give 30. A currency with no stored
    /// entry gives 0.
    /// </summary>
    public static long CalcDeltaValue(CurrencySnapshot currencySnapshot, CurrencyTransaction transaction, CurrencyTypes currencyType) =>
        currencySnapshot.LastAccountCurrencyDB.CurrencyDict.TryGetValue(currencyType, out var stored)
            ? currencySnapshot.GetValue(currencyType) + transaction.GetValue(currencyType) - stored : 0;

    /// <summary>Gems are rewarded as paid or bonus gems, so a sum of gems counts for nothing here.</summary>
    public static void CalcCurrencyValuesAfterReward(Dictionary<CurrencyTypes, long>? currencyValues, CurrencyTransaction? transaction)
    {
        if (currencyValues.IsNullOrEmpty() || transaction is null || transaction.IsEmpty)
            return;
        // Works on a copy, so that a negative amount or an overflow found halfway leaves the
        // caller's dictionary untouched.
        var after = new Dictionary<CurrencyTypes, long>(currencyValues);
        foreach (var type in Enum.GetValues<CurrencyTypes>())
            if (type is not (CurrencyTypes.Invalid or CurrencyTypes.Gem or CurrencyTypes.Max)
                && PositiveValue(transaction, type) is var value and not 0)
                after[type] = checked(after.GetValueOrDefault(type) + value);
        Write(after, currencyValues);
    }

    /// <summary>Paid gems go first, bonus gems cover the rest. An error takes nothing.</summary>
    public static void GetCurrencyValuesAfterPayCost(Dictionary<CurrencyTypes, long>? currencyValues, CurrencyTransaction? transaction)
    {
        if (currencyValues.IsNullOrEmpty() || transaction is null || transaction.IsEmpty)
            return;
        var after = new Dictionary<CurrencyTypes, long>(currencyValues);
        // Unlike a reward, a cost may name the sum of gems, which Pay splits between the two
        // kinds.
        foreach (var type in Enum.GetValues<CurrencyTypes>())
            if (type is not (CurrencyTypes.Invalid or CurrencyTypes.Max) && PositiveValue(transaction, type) is var cost and not 0)
                Pay(after, type, cost);
        Write(after, currencyValues);
    }

    private static void Pay(Dictionary<CurrencyTypes, long> values, CurrencyTypes type, long cost)
    {
        if (type is CurrencyTypes.GemPaid or CurrencyTypes.GemBonus)
            throw new DataException("A cost names gems only as their sum.");
        if (type != CurrencyTypes.Gem)
        {
            // This may go below zero without an error; IsCurrencyValuesAmountNegative detects that
            // afterwards. Only gems are refused here when they run short.
            values[type] = values.GetValueOrDefault(type) - cost;
            return;
        }
        var paid = values.GetValueOrDefault(CurrencyTypes.GemPaid);
        // The part that paid gems can't cover. With 30 paid, 50 bonus and a cost of 45, the rest
        // is 15, which leaves 0 paid and 35 bonus.
        var rest = cost - Math.Min(cost, paid);
        var bonus = values.GetValueOrDefault(CurrencyTypes.GemBonus) - rest;
        if (bonus < 0)
            throw new InvalidOperationException("There are not enough gems.");
        values[CurrencyTypes.GemPaid] = paid - (cost - rest);
        values[CurrencyTypes.GemBonus] = bonus;
    }

    private static void Write(Dictionary<CurrencyTypes, long> after, Dictionary<CurrencyTypes, long> values)
    {
        foreach (var (type, amount) in after)
            values[type] = amount;
    }

    /// <summary>
    /// Throws on a negative amount, which would otherwise turn a reward into a cost or a cost into
    /// a gift.
    /// </summary>
    private static long PositiveValue(CurrencyTransaction transaction, CurrencyTypes type) =>
        transaction.GetValue(type) is var value and >= 0 ? value : throw new InvalidOperationException($"{type} is negative.");

    /// <summary>
    /// Missing or empty values also count as negative, so false means that there are amounts and
    /// none is below zero.
    /// </summary>
    public static bool IsCurrencyValuesAmountNegative(Dictionary<CurrencyTypes, long>? currencyValues) =>
        currencyValues.IsNullOrEmpty()
        || currencyValues.Any(pair => pair.Key is not (CurrencyTypes.Invalid or CurrencyTypes.Max) && pair.Value < 0);

    /// <summary>
    /// The rate is a percentage and fractions are dropped: 15 at a rate of 90 is 13.5 and gives
    /// back 13.
    /// </summary>
    public static long CalcRefundAmount(long totalAmount) =>
        (long)Math.Floor(totalAmount * ConstData.CommonData.StageFailedCurrencyRefundRate / 100.0);

    /// <summary>
    /// A single unit is returned whole, because rounding down would make it 0 at any rate below
    /// 100.
    /// </summary>
    public static long CalcRefundAmountBySubEvent(long totalAmount) => totalAmount > 1 ? CalcRefundAmount(totalAmount) : totalAmount;
}
