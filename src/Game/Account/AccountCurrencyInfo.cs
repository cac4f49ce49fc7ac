namespace Zorv.Accounts;

/// <summary>The last record of the player's currencies. What charges by itself is worked out from it at the moment of asking.</summary>
public sealed class AccountCurrencyInfo : IAccountPart
{
    /// <summary>Null before the first record of a login.</summary>
    public AccountCurrencyDB? DBCache { get; set; }

    /// <summary>What monthly products take off the entry to stages, while they run.</summary>
    public List<ContentEnterCostReduceInfo> EnterCostReductions { get; } = [];

    public void Initialize()
    {
        DBCache = null;
        EnterCostReductions.Clear();
    }

    public void Forget() => Initialize();

    public long GetMonthlyProductReduceAmount(ContentType contentType, long stageId, ParcelInfo cost) => EnterCostReductions
        .Where(reduction => reduction.ContentType == contentType && reduction.StageId == stageId && reduction.ReduceCost.Key == cost.Key
            && reduction.RewardEndDate > ServerClock.Now)
        .Sum(static reduction => reduction.ReduceCost.Amount);

    public void SyncCurrency(AccountCurrencyDB? accountCurrencyDB, bool triggerUpdateMessage)
    {
        if (accountCurrencyDB == null)
            return;
        DBCache = accountCurrencyDB;
        if (triggerUpdateMessage)
            MessagingSystem.Instance.TriggerMessage(new CurrencyUpdateMessage());
    }

    /// <summary>What another record has more or less than there is now; null without one.</summary>
    public Dictionary<CurrencyTypes, long>? CalcDeltaCurrency(AccountCurrencyDB? currencyDB) =>
        currencyDB != null && ZorvAccount.Instance.CurrentCurrencySnapshot is CurrencySnapshot now
        ? CurrencyService.CalcDeltaCurrency(now, currencyDB) : null;
}
