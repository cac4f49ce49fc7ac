namespace Zorv.Accounts;

public sealed partial class AcademyInfoComponent
{
    /// <summary>"tickets left/tickets a day".</summary>
    public string GetCurrencyCurrencyOverDayMax()
    {
        var currency = ZorvAccount.Instance.CurrencyInfo.DBCache;
        return $"{ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.AcademyTicket)}/{DataManager.Need<AcademyData>().GetAcademyTicketMax(currency?.AcademyLocationRankSum ?? 0) ?? 0}";
    }
}
