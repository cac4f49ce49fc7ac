/*
 * Guides the player from a chosen opponent to the start of an arena fight, with a side step for
 * buying tickets. The lobby's record goes in through Initialize, loading asks for the team list,
 * and the enter button runs its checks before asking the server for set-up time. That reply, not
 * the click, opens UIFormation, whose callback later sends the battle request. The ticket popup
 * opens from the same button when none are left. Both popups hear the shop's reply, so a purchase
 * updates the ticket display here while the other popup refreshes the lobby and closes.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>Both teams side by side, before the player decides to fight.</summary>
public sealed class UIPopup_ArenaEntry : UIBase
{
    [Bind] public UIArenaUserInfo playerInfo = null!, opponentInfo = null!;
    [Bind] public ZorvButton enterButton = null!;
    [Bind] public UIAdmissionDisplay admissionDisplay = null!;

    /// <summary>Without the server's list nothing can be said about the player's defence.</summary>
    private bool hasTeams;

    private static ZorvAccount Account => ZorvAccount.Instance;

    private static ArenaObject Arena => Account.ArenaObject;

    private static ArenaOpponentRefresher Refresher => Arena.OpponentRefresher;

    private static ParcelInfo Cost => ArenaData.ArenaConstEnterParcelInfo;

    protected override void OnCreate()
    {
        base.OnCreate();
        enterButton.onClick.Add(OnClickEnter);
        this.Hear<ShopBuyMerchandiseResponseMessage>(_ => ShowTickets());
        // This is the second half of OnClickEnter: its last request is answered here. A reply
        // without a response, or a popup without an opponent, leaves the player where she is.
        this.Hear<ArenaSyncEchelonSettingTimeResponseMessage>(told =>
        {
            if (told.Response != null && opponentInfo.ArenaUserDB is ArenaUserDB opponent)
                EnterFormationSetting(opponent);
        });
    }

    /// <summary>The very record of the lobby's card, by which the opponent is found again.</summary>
    public void Initialize(ArenaUserDB opponent) => opponentInfo.SetData(opponent);

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        yield return CoAskForTeams();
    }

    private IEnumerator CoAskForTeams()
    {
        // Each call overwrites hasTeams, so a failed first try during loading can be made good by
        // a later one from the button.
        var call = NetworkTaskManager.Send<EchelonListNetworkTask>();
        yield return call;
        hasTeams = call.IsAnswered;
    }

    private IEnumerator CoAskAgain()
    {
        // The click is repeated only after an answer. With hasTeams true OnClickEnter can't come
        // back here, so a failing connection ends the attempt instead of asking in a circle.
        yield return CoAskForTeams();
        if (hasTeams)
            OnClickEnter();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        playerInfo.SetData(Arena.OffenseUserDB);
        ShowTickets();
    }

    private void ShowTickets() => admissionDisplay.SetTicket(1, Cost, 1);

    /// <summary>
    /// The checks run in order and the first that fails ends the click: defence, tickets,
    /// inventory, then the age of the opponent list. Only when all four pass is a request for
    /// set-up time sent.
    /// </summary>
    private void OnClickEnter()
    {
        if (!Arena.IsDefensible())
        {
            // A missing defence is believed only once the team list was answered. Until then the
            // list is asked for again, and the player isn't told to set up a team that she may
            // already have.
            if (!hasTeams)
            {
                StartRoutine(CoAskAgain());
                return;
            }
            UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup.InitializeWithKey("ArenaNeedFormationSetting", null));
            return;
        }
        // The pattern tests the count and keeps it for the purchase popup: with 0 tickets it opens
        // and shows 0 as the old amount, with 1 the click goes on.
        if (Account.GetCurrentAssetCount(Cost) is < 1 and var tickets)
        {
            UIManager.Instance.OpenAsync<UIPopup_ArenaTicketPurchase>(popup => popup.Initialize(tickets));
            return;
        }
        if (!Account.CheckInventoryToEnterAndShowMessage(OnBack))
            return;
        // A list that is due for renewal sends the player back to the lobby, where OnBack turns
        // the automatic refresh on, rather than into a fight with an outdated opponent.
        if (Refresher.NeedRefresh)
            OnBack();
        else
            NetworkTaskManager.Send<ArenaSyncEchelonSettingTimeNetworkTask>();
    }

    /// <summary>The opponent is reserved for a while, in which the player sets up her team.</summary>
    private static void EnterFormationSetting(ArenaUserDB opponent)
    {
        var map = DataManager.Need<ArenaData>().GetArenaMapExcel(opponent.TeamSettingDB.MapId);
        var ground = DataManager.Need<GroundData>().Get(map.GroundId);
        // The popup is closed and the refresh timer stopped in the callback, once the formation
        // screen is there to take over. The opponent is captured by the lambda, so the later
        // battle request doesn't need this popup any more.
        UIManager.Instance.OpenAsync<UIFormation>(formation =>
        {
            formation.InitArenaOffense(opponent, (_, _) => RequestEnterBattle(opponent), ground.StageTopography);
            UIManager.Instance.Close<UIPopup_ArenaEntry>();
            Refresher.StopAutoRefreshTimer();
        });
    }

    /// <summary>The answer gives input and toasts back, whatever it says.</summary>
    private static void RequestEnterBattle(ArenaUserDB opponent)
    {
        // This is asked when the player starts the fight, not when the formation opens, because
        // setting up a team takes time. If entering is no longer possible, the formation is left
        // and nothing is sent.
        if (!Refresher.CanEnterBattle)
        {
            UIManager.Instance.GetOpened<UIFormation>()?.OnBack();
            return;
        }
        // Input is shut before the request goes out, so a second tap can't send another one while
        // the first is under way.
        UIManager.CanInputLayer[InputLayer.ArenaSimulation] = false;
        // The opponent is named by account, rank and position in the lobby's list. The position
        // falls back to -1 when there is no lobby to look it up in.
        NetworkTaskManager.Send(new ArenaEnterBattlePart1NetworkTask
        {
            Req = new()
            {
                OpponentAccountServerId = opponent.AccountServerId,
                OpponentRank = opponent.Rank,
                OpponentIndex = UIManager.Instance.Get<UIArena>()?.FindOpponentIndex(opponent) ?? -1,
            },
        });
        if (TaskManager.Instance.GetTask<ToastTask>() is ToastTask toasts)
            toasts.CanShowMissionToast = false;
    }

    public override void OnBack()
    {
        base.OnBack();
        if (UIManager.Instance.GetOpened<UIArena>() is UIArena lobby)
            lobby.AutoRefresh = true;
    }

    public override void Sample() => Initialize(ArenaSamples.Fill().OpponentUserDBs![0]);
}

/// <summary>All tickets at once, for gems.</summary>
public sealed class UIPopup_ArenaTicketPurchase : UIBase
{
    public const long PRODUCT_ARENATICKET_ID = 40;

    [Bind] public Label messageLabel = null!, beforeNumTicketLabel = null!, afterNumTicketLabel = null!, costLabel = null!;
    [Bind] public ZorvButton cancelButton = null!, confirmButton = null!;

    /// <summary>
    /// Both are set by Initialize and read on confirm. A null row means that the shop has no ticket
    /// entry, and the price is then 0.
    /// </summary>
    private long price;
    private ShopExcelData? row;

    protected override void OnCreate()
    {
        base.OnCreate();
        cancelButton.onClick.Add(OnBack);
        confirmButton.onClick.Add(OnClickConfirm);
        this.Hear<ShopBuyMerchandiseResponseMessage>(told =>
        {
            // A refused purchase leaves the popup open, with its amounts unchanged, so the player
            // can try again or cancel.
            if (told.Error != WebAPIErrorCode.None)
                return;
            UIManager.Instance.GetOpened<UIArena>()?.Refresh();
            UIManager.Instance.Close<UIPopup_ArenaTicketPurchase>();
        });
    }

    public void Initialize(long currentTicketAmount)
    {
        var shop = DataManager.Need<ShopData>();
        row = shop.GetShopExcelByShopCategory(0, ShopCategoryType.ArenaTicket)?.FirstOrDefault();
        price = row == null ? 0 : shop.FindGoodsCostAndReward(row.GoodsId[0]).Cost?.Currency.GetValue(CurrencyTypes.Gem) ?? 0;
        messageLabel.Text = ScreenLooks.Localize("Arena_NotEnoughTicket", price);
        costLabel.Text = ArenaTexts.Number(price);
        beforeNumTicketLabel.Text = ArenaTexts.Number(currentTicketAmount);
        // The amount afterwards is the currency's charge limit, not a sum: with 0 tickets and a
        // limit of 5 the labels read 0 and 5.
        if (DataManager.Need<CurrencyData>().TryGetValue((long)CurrencyTypes.ArenaTicket, out var ticket))
            afterNumTicketLabel.Text = ArenaTexts.Number(ticket.ChargeLimit);
        // Nothing is asked of a shop that doesn't sell them.
        confirmButton.isColliderEnabled = row != null;
    }

    private void OnClickConfirm()
    {
        // Gems are compared before anything is sent, and exactly enough will do: 30 gems pay a
        // price of 30, 29 open the message instead. A price of 0 passes this test, so the row is
        // checked on its own below.
        if (ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.Gem) < price)
            UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup.InitializeWithKey("UI_Popup_NotEnoughGem", null));
        else if (row != null)
            NetworkTaskManager.Send(new ShopBuyMerchandiseNetworkTask
            {
                IsRefreshGoods = DataManager.Need<ShopData>().GetShopInfoExcelDataByShopType(0, ShopCategoryType.ArenaTicket) is { IsRefresh: true },
                ShopUniqueId = row.UniqueId,
                GoodsUniqueId = PRODUCT_ARENATICKET_ID,
                PurchaseCount = 1,
                ShowRewardUI = false,
            });
    }

    public override void Sample()
    {
        ArenaSamples.Fill();
        Initialize(0);
    }
}
