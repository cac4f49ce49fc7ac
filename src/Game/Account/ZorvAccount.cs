namespace Zorv.Accounts;

/// <summary>The player's account, as far as the game's tables ask for it.</summary>
public partial class ZorvAccount
{
    public static ZorvAccount Instance { get; private set; } = new();

    /// <summary>Another account begins: all that is known of the last one is gone.</summary>
    public void Initialize() => Instance = new();

    public AccountInfo AccountInfo { get; } = new();

    public AccountCurrencyInfo CurrencyInfo { get; } = new();

    public AcademyInfoComponent AcademyInfo { get; } = new();

    public ScenarioHistoryObject ScenarioHistory { get; } = new();

    /// <summary>What charges by itself is brought forward to the server's time. Null before the first record.</summary>
    public CurrencySnapshot? CurrentCurrencySnapshot => CurrencyService.CurrentCurrencySnapshot(CurrencyInfo.DBCache, AssetHost.ServerTime());

    public long GetCurrentCurrency(CurrencyTypes type) => CurrentCurrencySnapshot?.GetValue(type) ?? 0;

    /// <summary>Whether what the recipe takes can be paid now. Locked things, and pieces that somebody wears, are no material.</summary>
    public bool CanConsumeItem(long ingredientUniqueId)
    {
        if (!DataManager.Need<RecipeData>().TryGetIngredientData(ingredientUniqueId, out var ingredient) || CurrentCurrencySnapshot is not { } currencies)
            return false;
        if (ingredient.ParcelCost is not { } cost)
            return true;
        var stocks = EquipmentInventory.All.Select(static piece => piece.DB).Where(static piece => !piece.IsLocked).Concat<ConsumableItemBaseDB>(ItemInventory.All.Select(static item => item.DB).Where(static item => !item.IsLocked));
        return (!cost.HasCurrency || currencies.CanAffordCost(cost.Currency)) && ParcelService.CanAffordCost(cost, stocks);
    }
}

public partial class AccountInfo
{
    public DateTime BirthDay { get; set; }

    /// <summary>Null before the login.</summary>
    public SessionKey? SessionKey { get; set; }

    public string Nickname { get; set; } = "";

    public int Level { get; set; } = 1;

    public List<long> TutorialCompletionIds { get; set; } = [];

    /// <summary>Null until the player was rewarded for linking the publisher's account.</summary>
    public DateTime? LinkRewardDate { get; set; }

    /// <summary>What the player tells the support.</summary>
    public string EncryptedUID { get; set; } = "";
}

public partial class AccountCurrencyInfo
{
    public AccountCurrencyDB? DBCache { get; set; }
}

public partial class AcademyInfoComponent
{
    /// <summary>"tickets left/tickets a day".</summary>
    public string GetCurrencyCurrencyOverDayMax()
    {
        var currency = ZorvAccount.Instance.CurrencyInfo.DBCache;
        return $"{ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.AcademyTicket)}/{DataManager.Need<AcademyData>().GetAcademyTicketMax(currency?.AcademyLocationRankSum ?? 0) ?? 0}";
    }
}

public partial class ScenarioHistoryObject
{
    public List<ScenarioHistoryDB> Histories { get; } = [];

    /// <summary>True when a story begins that the player has not seen yet. None can be played so far.</summary>
    public bool TryShowContentsScenario(string scenarioKey, Action afterScenario) => false;

    public bool Cleared(long scenarioModeId) => Histories.Exists(history => history.ScenarioUniqueId == scenarioModeId);
}
