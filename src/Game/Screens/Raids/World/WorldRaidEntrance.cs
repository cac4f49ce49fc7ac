/*
 * Leads from a boss's popup into battle. Enter compares the ticket price with what the player
 * holds, and goes on to the team, to an entry for gems, or to a notice. AskForGems asks the server
 * how many such entries are used, and UIPopup_WorldRaid_Refresh lets the player go on while some
 * are left. ChooseTeam then closes the lists and picks a team, and Confirm puts the last question
 * before EnterBattle. The isTicket flag is carried through to the end and tells the two ways of
 * paying apart.
 */
namespace Zorv.Screens;

/// <summary>From a boss's popup into the battle: the price, the team, and a last question.</summary>
internal sealed class WorldRaidEntrance(WorldRaidSeasonInfo season, WorldRaidStageInfo stage, bool isPractice)
{
    private static ZorvAccount Account => ZorvAccount.Instance;

    private static WorldRaidObject Raid => Account.WorldRaidObject;

    public static void CloseLists()
    {
        UIManager.Instance.Close<UIPopup_WorldRaidEnter>();
        UIManager.Instance.Close<UIPopup_WorldRaidScenarioEnter>();
        UIManager.Instance.Close<UIPopup_WorldRaidBosslist>();
    }

    /// <summary>Practice and a story's boss cost nothing. Without a ticket some seasons take gems.</summary>
    public void Enter()
    {
        // The number of tickets still lacking: a price of 1 with none held gives 1, and 0 or less
        // means that the player can pay.
        var missing = isPractice || stage.IsScenarioBoss ? 0 : Raid.GetEnterTicketAmount(stage.Id) - Account.GetCurrentCurrency(season.EnterTicket);
        if (missing <= 0)
            ChooseTeam(true);
        else if (season.CanWorldRaidGemEnter)
            AskForGems();
        else
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.Initialize(ScreenLooks.Localize("POPUP_MESSAGE_NOT_ENOUGH_CURRENCY_VALUE",
                DataManager.Need<LocalizeEtcData>().GetName(new ParcelInfo(season.EnterTicket, 1)), missing), null));
    }

    private void AskForGems()
    {
        var ask = new ResetableContentNetworkTask();
        NetworkTaskManager.Request(ask, _ =>
        {
            // Without an answer the number of used entries is unknown, so nothing opens.
            if (ask.Response == null)
                return;
            if (Account.GetCurrentCurrency(CurrencyTypes.Gem) < ConstData.CommonData.WorldRaidGemEnterCost)
            {
                UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup.InitializeWithKey("AccountCurrencyCannotAffordCost", null));
                return;
            }
            // No counter of this type in the answer means that no entry was used.
            var used = ask.Response.ResetableContentValueDBs?.Find(static counter =>
                counter.ResetableContentId.Type == ResetContentType.WorldRaidGemEnterCount)?.ContentValue ?? 0;
            UIManager.Instance.OpenAsync<UIPopup_WorldRaid_Refresh>(popup => popup.SetData(used, () => ChooseTeam(false)));
        });
    }

    private void ChooseTeam(bool isTicket)
    {
        // Closed only here, so a player who turns back at the gem popup or the notice still has
        // the boss's popup open.
        CloseLists();
        // A stage with a fixed team skips the formation and goes on as team 1, with nobody lent.
        if (UIFormation.IsSkipFormationUIByFixedEchelon(UIFormation.From.WorldRaid, stage.Id))
        {
            Confirm(isTicket, 1, []);
            return;
        }
        var ground = DataManager.Need<GroundData>().Get(stage.GroundId);
        UIManager.Instance.OpenAsync<UIFormation>(formation =>
        {
            formation.SubStageCostAmount = "";
            // The lent characters are gathered when the team is confirmed, not when the screen
            // opens. OfType drops those without clan assist info.
            formation.InitWorldRaid(season.UseFavorRankBuff, stage.Id, (_, team) => Confirm(isTicket, team, [.. formation.AssistCharacterObject
                .Select(who => Account.GetClanAssistUseInfo(who, EchelonType.WorldRaid, team)).OfType<ClanAssistUseInfo>()]),
                ground.StageTopography, isPractice);
        });
    }

    private void Confirm(bool isTicket, int team, List<ClanAssistUseInfo> lent)
    {
        // No price, so no question. Enter sends these two on with isTicket true, so they don't
        // reach the gem popup.
        if (isPractice || stage.IsScenarioBoss)
            Fight();
        else if (isTicket)
            UIManager.Instance.OpenAsync<UIPopup_RaidEnterCheck>(popup => popup.Initialize(stage, Fight));
        else
            UIManager.Instance.OpenAsync<UIPopup_WorldRaidEnterCheck>(popup => popup.Initialize(stage, Fight));

        // Boss is looked up here, after the last question, and not when the popup opens.
        void Fight() => Raid.EnterBattle(Boss, team, isPractice, isTicket, lent, false);
    }

    /// <summary>
    /// The player's own entry for this stage comes first, then one that is being played. Without
    /// either, a new one is made that holds just the ids and the scenario flag.
    /// </summary>
    private WorldRaidLocalBossDB Boss => Raid.GetLocalBossDB(stage.GroupId, stage.Id) ?? Raid.GetPlayingLocalBossDB(stage.GroupId, stage.Id)
        ?? new WorldRaidLocalBossDB
        {
            SeasonId = season.SeasonId,
            GroupId = stage.GroupId,
            UniqueId = stage.Id,
            IsScenario = stage.IsScenarioBoss,
        };
}

/// <summary>An entry for gems: how many are left today, and what one costs.</summary>
public sealed class UIPopup_WorldRaid_Refresh : UIBase
{
    [Bind] public Label gemEnterCountLabel = null!, gemPriceLabel = null!;
    [Bind] public ZorvButton okButton = null!;

    private long remainGemEnterCount;
    private Action? enterFormation;

    protected override void OnCreate()
    {
        base.OnCreate();
        okButton.onClick.Add(OnClickOK);
    }

    public void SetData(long gemEnterCount, Action action)
    {
        var most = ConstData.CommonData.WorldRaidGemEnterAmout;
        // With 3 allowed and 1 used, 2 are left and the label reads 2/3.
        remainGemEnterCount = most - gemEnterCount;
        enterFormation = action;
        gemEnterCountLabel.Text = $"{remainGemEnterCount}/{most}";
        gemPriceLabel.Text = $"{ConstData.CommonData.WorldRaidGemEnterCost}";
    }

    public void OnClickOK()
    {
        UIManager.Instance.Close(this);
        // The limit is checked at the press, so the popup opens even with none left and OK then
        // leads to a notice.
        if (remainGemEnterCount < 1)
            UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup.InitializeWithKey("UIPOPUP_WORLDRAIDGEMENTERLIMITEND", null));
        else
            enterFormation?.Invoke();
    }

    public override void Sample() => SetData(0, static () => { });
}

/// <summary>The last question before gems are spent.</summary>
public sealed class UIPopup_WorldRaidEnterCheck : UIBase
{
    [Bind] public Label DifficultyLabel = null!, PriceLabel = null!, OkButtonLabel = null!;
    [Bind] public ZorvButton OkButton = null!;

    private Action? okAction;

    protected override void OnCreate()
    {
        base.OnCreate();
        OkButton.onClick.Add(OnClickOk);
    }

    public void Initialize(WorldRaidStageInfo stageInfo, Action ok)
    {
        okAction = ok;
        DifficultyLabel.Text = UIService.GetWorldRaidDifficulty(stageInfo.Difficulty);
        PriceLabel.Text = $"{ConstData.CommonData.WorldRaidGemEnterCost}";
        // The button reads differently when the player has entered this stage before.
        OkButtonLabel.Text = ScreenLooks.Localize(ZorvAccount.Instance.WorldRaidObject.IsStageFirstEnter(stageInfo) ? "UIPOPUP_OPTION_CONFIRM"
            : "UI_POPUP_WORLDBOSSLIST_ReEnter");
    }

    public void OnClickOk()
    {
        // The action runs before the popup closes, so it must not count on the popup being gone.
        okAction?.Invoke();
        UIManager.Instance.Close(this);
    }

    public override void Sample()
    {
        // Before Initialize, which asks the account's raid object about the stage for the button's
        // label.
        WorldRaidSamples.Fill();
        Initialize(WorldRaidSamples.Stage, static () => { });
    }
}
