namespace Zorv.Accounts;

/// The player's account, as far as the game's tables ask for it.
public partial class ZorvAccount
{
    public static ZorvAccount Instance { get; } = new();

    public AccountInfo AccountInfo { get; } = new();

    public AccountCurrencyInfo CurrencyInfo { get; } = new();

    public AcademyInfoComponent AcademyInfo { get; } = new();

    public ScenarioHistoryObject ScenarioHistory { get; } = new();

    public long GetCurrentCurrency(CurrencyTypes type) => CurrencyInfo.DBCache?.CurrencyDict?.GetValueOrDefault(type) ?? 0;
}

public partial class AccountInfo
{
    public DateTime BirthDay { get; set; }

    /// Null before the login.
    public SessionKey? SessionKey { get; set; }

    public string Nickname { get; set; } = "";

    public int Level { get; set; } = 1;

    public List<long> TutorialCompletionIds { get; set; } = [];

    /// What the player tells the support.
    public string EncryptedUID { get; set; } = "";
}

public partial class AccountCurrencyInfo
{
    public AccountCurrencyDB? DBCache { get; set; }
}

public partial class AcademyInfoComponent
{
    /// "tickets left/tickets a day".
    public string GetCurrencyCurrencyOverDayMax()
    {
        var currency = ZorvAccount.Instance.CurrencyInfo.DBCache;
        return $"{ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.AcademyTicket)}/{DataManager.Need<AcademyData>().GetAcademyTicketMax(currency?.AcademyLocationRankSum ?? 0) ?? 0}";
    }
}

public partial class ScenarioHistoryObject
{
    public List<ScenarioHistoryDB> Histories { get; } = [];

    /// True when a story begins that the player has not seen yet. None can be played so far.
    public bool TryShowContentsScenario(string scenarioKey, Action afterScenario) => false;

    public bool Cleared(long scenarioModeId) => Histories.Exists(history => history.ScenarioUniqueId == scenarioModeId);
}
