namespace Zorv.LocalServer;

/// <summary>Currencies. Some grow by themselves: what is stored is brought forward to now before it is counted or changed.</summary>
public sealed partial class Ledger
{
    /// <summary>So much is spent for one coin of the monthly shop.</summary>
    private const long PointsPerCoin = 4;

    private CurrencySnapshot? snapshot;

    /// <summary>What the caller has now.</summary>
    public CurrencySnapshot Snapshot => snapshot ??= call.Read(Books.Purse).CreateSnapshot(call.Now);

    private void PayCurrency(CurrencyTransaction cost)
    {
        if (cost.IsEmpty)
            return;
        if (!Snapshot.CanAffordCost(cost))
            throw new GameError(WebAPIErrorCode.AccountCurrencyCannotAffordCost, $"{cost} can't be paid.");
        var after = new Dictionary<CurrencyTypes, long>(Snapshot.CurrencyValues);
        CurrencyService.GetCurrencyValuesAfterPayCost(after, cost);
        Post(after);
        foreach (var (type, amount) in cost.CurrencyValues)
            if (amount > 0)
                CountPayment(type, amount);
    }

    private void CountPayment(CurrencyTypes type, long amount)
    {
        switch (type)
        {
            case CurrencyTypes.Gold:
                call.Did(MissionCompleteConditionType.Achieve_UseGold, amount);
                break;
            case CurrencyTypes.Gem:
                call.Did(MissionCompleteConditionType.Reset_UseGem, amount);
                break;
            case CurrencyTypes.ActionPoint:
                call.Did(MissionCompleteConditionType.Reset_UseActionPoint, amount);
                EarnCoins(amount);
                break;
            default:
                call.Did(MissionCompleteConditionType.Reset_UseTiket, amount, (long)type);
                break;
        }
    }

    /// <summary>The points of a lost battle come back, and count no more: entering and leaving earns nothing.</summary>
    public void Refund(IEnumerable<ParcelInfo>? parcels)
    {
        if (parcels?.Where(static parcel => parcel.Amount > 0).ToList() is not { Count: > 0 } returned)
            return;
        Give(returned);
        foreach (var parcel in returned.Where(static parcel => parcel.Key.Type == ParcelType.Currency))
            CountPayment((CurrencyTypes)parcel.Key.Id, -parcel.Amount);
    }

    private void EarnCoins(long points)
    {
        if (points == 0)
            return;
        var shops = call.Change(Books.Shops);
        shops.PointsTowardsCoin += points;
        if (shops.PointsTowardsCoin < PointsPerCoin)
            return;
        GiveCurrency(CurrencyTypes.MasterCoin, shops.PointsTowardsCoin / PointsPerCoin);
        shops.PointsTowardsCoin %= PointsPerCoin;
    }

    /// <summary>Tells how much of it was over the limit and is lost, unless the caller sees to it.</summary>
    private long GiveCurrency(CurrencyTypes type, long amount)
    {
        // A sum of gems can't be given; what is given without payment is a bonus.
        if (type == CurrencyTypes.Gem)
            type = CurrencyTypes.GemBonus;
        if (type == CurrencyTypes.MasterCoin)
            amount = Counter(ResetContentType.WeeklyMasterCoin).Update(call.Now, amount, out var counted) ? counted : 0;
        var before = Snapshot.GetValue(type);
        var after = before + Math.Min(amount, Room(type));
        Post(new Dictionary<CurrencyTypes, long>(Snapshot.CurrencyValues) { [type] = after });
        switch (type)
        {
            case CurrencyTypes.Gold:
                call.Did(MissionCompleteConditionType.Achieve_GetGold, after - before);
                break;
            case CurrencyTypes.GemPaid or CurrencyTypes.GemBonus:
                call.Did(MissionCompleteConditionType.Reset_GetGem, after - before);
                if (type == CurrencyTypes.GemPaid)
                    call.Did(MissionCompleteConditionType.Reset_GetGemPaid, after - before);
                break;
        }
        return before + amount - after;
    }

    /// <summary>How much more of it the purse takes.</summary>
    internal long Room(CurrencyTypes type) =>
        DataManager.Need<CurrencyData>().TryGetValue(type, out var row) && row.OverChargeLimit > 0
        && row.CurrencyOverChargeType != CurrencyOverChargeType.ChargeOverLimit
            ? Math.Max(0, row.OverChargeLimit - Snapshot.GetValue(type)) : long.MaxValue;

    /// <summary>What is limited by day or week, as it stands now.</summary>
    internal ResetableContentValueDB Counter(ResetContentType type)
    {
        var counters = call.Change(Books.Counters);
        var counter = counters.Find(known => known.ResetableContentId.Type == type);
        if (counter == null)
            counters.Add(counter = new() { ResetableContentId = new(type, 0) });
        counter.ResetValue(call.Now);
        return counter;
    }

    /// <summary>Some payment before this call had an answer without a place for it.</summary>
    public void TellPurse() => Note.AccountCurrencyDB = call.Change(Books.Purse);

    private void Post(Dictionary<CurrencyTypes, long> after)
    {
        var purse = call.Change(Books.Purse);
        foreach (var (type, amount) in after)
        {
            if (Snapshot.GetValue(type) == amount)
                continue;
            purse.UpdateTimeDict[type] = CountedUntil(purse, type);
            purse.CurrencyDict[type] = amount;
            Snapshot.SetValue(type, amount);
        }
        Note.AccountCurrencyDB = purse;
    }

    /// <summary>The minutes that already count towards the next point aren't lost when one is spent.</summary>
    private DateTime CountedUntil(AccountCurrencyDB purse, CurrencyTypes type)
    {
        if (!DataManager.Need<CurrencyData>().TryGetValue(type, out var row) || row.AutoChargeMsc <= 0
            || !purse.UpdateTimeDict.TryGetValue(type, out var since) || since > call.Now)
            return call.Now;
        var limits = CurrencyService.GetMaxChargeAndRefill(purse.AccountLevel, purse.AcademyLocationRankSum).Charge;
        if (Snapshot.GetValue(type) >= limits.GetValueOrDefault(type))
            return call.Now;
        return call.Now.AddMilliseconds(-((call.Now - since).TotalMilliseconds % row.AutoChargeMsc));
    }

    /// <summary>Level and schools set limits to what grows: until now by the old ones, from now on by the new.</summary>
    private void ChangeLimits(Action<AccountCurrencyDB> change)
    {
        var purse = call.Change(Books.Purse);
        foreach (var (type, amount) in Snapshot.CurrencyValues)
            if (purse.CurrencyDict.GetValueOrDefault(type) != amount)
            {
                purse.UpdateTimeDict[type] = CountedUntil(purse, type);
                purse.CurrencyDict[type] = amount;
            }
        change(purse);
        snapshot = null;
        Note.AccountCurrencyDB = purse;
    }
}
