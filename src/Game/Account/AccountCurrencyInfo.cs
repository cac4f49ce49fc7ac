namespace Zorv.Accounts;

/// <summary>The last record of the player's currencies. What charges by itself is worked out from it at the moment of asking.</summary>
public sealed class AccountCurrencyInfo
{
    /// <summary>Null before the first record of a login.</summary>
    public AccountCurrencyDB? DBCache { get; set; }

    public void Initialize() => DBCache = null;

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
        currencyDB != null && ZorvAccount.Instance.CurrentCurrencySnapshot is { } now ? CurrencyService.CalcDeltaCurrency(now, currencyDB) : null;
}
