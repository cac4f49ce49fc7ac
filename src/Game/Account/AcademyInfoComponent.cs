/*
 * Names the steps of an attendance and builds the ticket count as text from the account's
 * currencies and the academy table.
 */
namespace Zorv.Accounts;

public sealed partial class AcademyInfoComponent
{
    /// <summary>What an attendance shows, one after the other.</summary>
    public enum AttendResultProcess
    {
        Progress = 0,
        LocationRank = 1,
        FavorGrowth = 2,
        Rewards = 3,
    }

    /// <summary>"tickets left/tickets a day".</summary>
    public string GetCurrencyCurrencyOverDayMax()
    {
        // Before the first currency record the rank sum counts as 0.
        var currency = ZorvAccount.Instance.CurrencyInfo.DBCache;
        return $"{ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.AcademyTicket)}/{DataManager.Need<AcademyData>().GetAcademyTicketMax(currency?.AcademyLocationRankSum ?? 0) ?? 0}";
    }
}
