/*
 * Checks how a player reaches a fair from the lobby and other screens, and what she is told about
 * it on different dates. Begin hands the game a clock that reads the field now, prepares the
 * account and goes home; tests that need another first day set the field before it. After a later
 * change, ComeAgain or TakeServerTime lets the client notice. Some steps go past the screens:
 * AtServer changes the server's books, and Ask sends a request with the player's session.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>The ways to a month's fair beside its banner.</summary>
[Collection(World.Collection)]
public sealed class EventWayRoadTests : PlayerAtHome
{
    private const long Fair = 81803, Coins = 8180;
    private const string Banner = "smallBanners.uiElements[#Event_818_].bannerButton";

    private DateTime now = new(2026, 3, 8, 12, 0, 0);

    /// <summary>
    /// The level is written to the account and to the purse, which each hold one; they must agree.
    /// </summary>
    private void Begin(int level = 20)
    {
        game.Clock = () => now;
        GoHome(call =>
        {
            call.Ledger.Change(call.Ledger.Account).Level = level;
            call.Change(Books.Purse).AccountLevel = level;
            WinAll(call);
        });
        HearNews();
    }

    /// <summary>
    /// The same banner leads to two places: on 8 March to a preview, and on 10 March, five seconds
    /// past 04:00, into the event's lobby.
    /// </summary>
    [Fact]
    public void Before_it_opens_the_banner_tells_when_and_afterwards_leads_in()
    {
        Begin();
        Await(static () => The<UILobby>().Shows(Banner));
        The<UILobby>().Tap(Banner);
        Await(Stands<UIEventPreviewPopup>);
        Assert.Contains("3", The<UIEventPreviewPopup>().Read("openLabel"), StringComparison.Ordinal);
        The<UIEventPreviewPopup>().OnBack();
        now = new(2026, 3, 10, 4, 0, 5);
        ComeAgain();
        HearNews();
        Await(static () => The<UILobby>().Shows(Banner));
        The<UILobby>().Tap(Banner);
        AwaitScreen<UIEventLobby>();
    }

    [Fact]
    public void Its_coins_tell_where_they_are_won()
    {
        now = new(2026, 3, 14, 12, 0, 0);
        Begin();
        AskAbout(Coins);
        // The last stage comes first, and is still closed: she leafs to one that is open.
        Await(static () => Ways.Any());
        var list = The<UIPopup_Tooltip>().parcelTooltip.scrollController;
        // Ways leaves out the closed entries, so the place of the first open one is looked up
        // among all of them. The list is moved to one place before it, which brings it into view
        // for the tap.
        list.MoveToIndex(list.GetComponentsInChildren<TooltipShortcutScrollElement>().ToList().IndexOf(Ways.First()) - 1, false, 0);
        world.Frames(30);
        Ways.First().Tap("shortcutButton.button");
        // The first entry into the event puts stories and popups before the stage. A popup is sent
        // away only when its animation has ended and input is free; the wait is over when the
        // stage's own popup stands.
        Await(static () =>
        {
            if (UIManager.Instance.Get<UIScenarioNew>() is { IsStanding: true } story)
                story.OnTouch();
            else if (UIManager.CanInputLayer.CanInput && UIManager.Instance.OpenUIList.FirstOrDefault(static screen =>
                screen is UIRewardPopup or UIEventPlayGuide or UIEventCGObjectPopup) is { IsAnimationEnd: true } told)
                told.OnAndroidBackButton();
            return Stands<UIPopup_StageInfo_New>();
        }, 120);
        Assert.True(UIManager.Instance.IsOpened<UIEventLobby>(), Story);
    }

    /// <summary>As its picture does anywhere: told first, because the server is asked while it opens.</summary>
    private void AskAbout(long item)
    {
        UIManager.Instance.GetAsync<UIPopup_Tooltip>(popup =>
        {
            popup!.SetData(new(ParcelType.Item, item), The<UILobby>().NoticeButton!.GetComponentInChildren<Widget>()!, true, 1);
            UIManager.Instance.OpenAsync<UIPopup_Tooltip>();
        });
        Await(Stands<UIPopup_Tooltip>);
    }

    /// <summary>On that day the fair's stalls are open, too, and have the same numbers.</summary>
    [Theory]
    [InlineData(8220, ShopCategoryType.EventContent_0)]
    [InlineData(8221, ShopCategoryType.EventContent_1)]
    public void What_an_event_sells_or_takes_leads_to_its_own_stall(long item, ShopCategoryType stall)
    {
        now = new(2026, 3, 22, 12, 0, 0);
        Begin();
        AskAbout(item);
        world.Frames(30);
        Ways.Last().Tap("shortcutButton.button");
        Await(() => Stands<UIEventShop>() && The<UIEventShop>().eventShopTab.Current == stall);
        // The category alone cannot tell the events apart, since two of them use the same ones.
        // The text on the tab is therefore compared with the name that event 82203 gives this
        // stall.
        Assert.Contains(DataManager.Need<EventContentData>().ShopInfoExcels, row => row.EventContentId == 82203 && row.CategoryType == stall
            && The<UIEventShop>().eventShopTab[stall].GetComponentInChildren<Label>()!.Text
                == DataManager.Need<LocalizeData>().GetText(row.LocalizeCode));
    }

    [Fact]
    public void A_keeper_whose_stall_was_bought_out_praises_no_plenty()
    {
        now = new(2026, 3, 14, 12, 0, 0);
        Begin();
        Assert.Contains("많아요", Greeting(), StringComparison.Ordinal);
        // The coins have to cover each purchase below, or a refusal would end the test before the
        // stall is empty.
        AtServer(static call => call.Ledger.Give([new ParcelInfo(ParcelType.Item, Coins, 10000)]));
        // Buys each limited product of the first stall up to its limit with one request. Products
        // without a limit above 0 are passed over, because no count would use them up.
        foreach (var row in DataManager.Need<EventContentData>().ShopExcels.Where(static row => row is
        {
            EventContentId: Fair,
            CategoryType: ShopCategoryType.EventContent_0,
            PurchaseCountLimit: > 0,
        }))
            Ask<EventContentShopBuyMerchandiseResponse>(new EventContentShopBuyMerchandiseRequest
            {
                EventContentId = Fair,
                ShopUniqueId = row.Id,
                GoodsUniqueId = row.GoodsId(0),
                PurchaseCount = row.PurchaseCountLimit,
            }, ZorvAccount.Instance.AccountInfo.SessionKey);
        Assert.Contains("다 사 가셨어요", Greeting(), StringComparison.Ordinal);
    }

    /// <summary>The one that she looks at has a clock of its own.</summary>
    [Fact]
    public void A_stall_beside_the_one_that_is_seen_sells_the_new_weeks_share_too()
    {
        const long Weekly = 8181103;
        // A Sunday evening. Six hours later, on Monday at 04:00, the new week's share is due.
        now = new(2026, 3, 15, 22, 0, 0);
        Begin();
        AtServer(static call => call.Ledger.Give([new ParcelInfo(ParcelType.Item, Coins, 10000)]));
        // Bought by request before the shop opens, so the stall starts with nothing left of this
        // product.
        Ask<EventContentShopBuyMerchandiseResponse>(new EventContentShopBuyMerchandiseRequest
        {
            EventContentId = Fair,
            ShopUniqueId = Weekly,
            GoodsUniqueId = 818011,
            PurchaseCount = 1,
        }, ZorvAccount.Instance.AccountInfo.SessionKey);
        new EventShopUIOpener(Fair).OpenUI();
        Await(Stands<UIEventShop>);
        Assert.Equal(0, LeftOf(Weekly));
        now = new(2026, 3, 16, 4, 0, 5);
        ClientTimeWatch.TakeServerTime(now.Ticks);
        // Each check switches to the weekly stall and back, so between the checks the first stall
        // is the one that is seen.
        Await(static () => LeftOf(Weekly) == 1);
    }

    /// <summary>A look at its stall, and back to the first.</summary>
    private static long LeftOf(long product)
    {
        var shop = The<UIEventShop>();
        // The look changes the selected stall. The count is taken while this one is shown, and
        // then the first is selected again, which the test above relies on.
        shop.SelectCategory(ShopCategoryType.EventContent_1);
        var left = shop.refreshableShopProductList.GetComponentsInChildren<UIShopListElement>()
            .First(element => element.ShopId == product).Data!.CanBuyCount;
        shop.SelectCategory(ShopCategoryType.EventContent_0);
        return left;
    }

    /// <summary>
    /// Opens the shop anew at each call, so the keeper greets again and can take account of what
    /// was bought since. The words are kept before Return, as the balloon belongs to the screen
    /// that is left.
    /// </summary>
    private string Greeting()
    {
        new EventShopUIOpener(Fair).OpenUI();
        Await(Stands<UIEventShop>);
        var balloon = The<UIEventShop>().spineChatContainerEvent.chatDialogEvent!.DialogBoxes[0];
        Await(() => balloon.SceneObject.ActiveInHierarchy);
        var words = balloon.Text.Text;
        Return();
        return words;
    }

    /// <summary>
    /// Evaluated afresh at each use, so it follows the tooltip as it fills and scrolls. Ways whose
    /// button is inactive are closed and left out.
    /// </summary>
    private static IEnumerable<TooltipShortcutScrollElement> Ways => The<UIPopup_Tooltip>()
        .GetComponentsInChildren<TooltipShortcutScrollElement>().Where(static way => way.shortcutButton.IsActive);

    [Fact]
    public void A_new_picture_waits_until_the_rewards_beside_it_were_seen()
    {
        now = new(2026, 3, 14, 12, 0, 0);
        Begin();
        // Reward and picture are set off back to back, without a frame between them, so both want
        // to be shown at once.
        UIService.ShowRewardUI([new(CurrencyTypes.Gem, 20)], null, null);
        ZorvAccount.Instance.EventContentCollection.Sync([new() { EventContentId = 81803, UniqueId = 81803 }], true, true);
        // By the time the reward can be closed, the picture has had its chance to push in front;
        // only then does its absence mean something.
        Await(static () => Stands<UIRewardPopup>() && The<UIRewardPopup>().continueButtonParent.ActiveInHierarchy);
        Assert.False(UIManager.Instance.IsOpened<UIEventCGObjectPopup>());
        The<UIRewardPopup>().Tap("continueButton");
        Await(Stands<UIEventCGObjectPopup>);
    }

    [Fact]
    public void A_missions_piece_that_was_refused_is_asked_for_with_the_next_progress()
    {
        now = new(2026, 3, 14, 12, 0, 0);
        Begin();
        var (asked, pieces) = (0, ZorvAccount.Instance.EventContentCollection);
        // The count rises only for this protocol, because the && stops before ++asked for others.
        // The first such request makes asked 1 and gets the error; the second makes it 2, gets
        // null and goes through.
        game.Spoil = protocol => protocol == Protocol.EventContent_CollectionForMission && ++asked == 1
            ? WireFault.Error(WebAPIErrorCode.InternalServerError) : null;
        pieces.CheckCollectionFoMission(81803, [81803]);
        Await(() => asked == 1 && Stands<UIPopup_System>());
        pieces.CheckCollectionFoMission(81803, [81803]);
        Await(() => asked == 2);
        // The server has decided. Nothing is gained by asking it with each answer.
        world.Frames(30);
        // The third call must send nothing: the count stays at 2 after thirty more frames.
        pieces.CheckCollectionFoMission(81803, [81803]);
        world.Frames(30);
        Assert.Equal(2, asked);
    }

    [Fact]
    public void Only_players_that_could_see_the_fair_before_are_told_that_it_is_back()
    {
        const string Mark = "smallBanners.uiElements[#Event_818_].ComebackLabelTextureEnabled";
        now = new(2026, 3, 11, 12, 0, 0);
        Begin();
        // The banner has to be there first, or the missing mark would prove nothing. The same
        // account then comes back a month later and must find it.
        Await(static () => The<UILobby>().Shows(Banner));
        Assert.False(The<UILobby>().Shows(Mark));
        now = new(2026, 4, 11, 12, 0, 0);
        ComeAgain();
        Await(static () => The<UILobby>().Shows(Banner));
        Assert.True(The<UILobby>().Shows(Mark));
    }

    [Fact]
    public void After_its_last_day_the_breakwater_calls_for_no_help_and_tells_when_it_begins_again()
    {
        now = new(2026, 3, 21, 12, 0, 0);
        Begin();
        // The raid's lobby is opened directly. On 21 March it has to stand all the same, with the
        // sign that the season is over and the date of the next one.
        ZorvAccount.Instance.WorldRaidObject.OpenWorldRaidLobby(81403, null);
        Await(Stands<UIWorldRaidLobby>);
        Assert.True(The<UIWorldRaidLobby>().Shows("CurrentSeasonInfoPrefab.OverSign"));
        Assert.Contains("04/10", The<UIWorldRaidLobby>().Read("CurrentSeasonInfoPrefab.NextSeasonLabel"), StringComparison.Ordinal);
    }

    [Fact]
    public void What_was_done_in_the_streets_is_fetched_behind_their_close_by_either_way()
    {
        const long Quay = 82203;
        now = new(2026, 4, 2, 12, 0, 0);
        Begin();
        DataManager.Need<EventContentData>().TryGetSeasonInfo(Quay, EventContentType.MiniGameShooting, out var streets);
        // Each way gets a mission of its own, 12 by the banner and 13 by the event's lobby, so the
        // first cannot collect what the second is meant to find.
        Fetch(12, () => new EventContentSmallBanner(streets!).OnClickBanner());
        Fetch(13, () =>
        {
            OpenEvent(Quay);
            The<UIEventLobby>().Tap("quickButton.collectionButton");
        });

        void Fetch(long mission, Action enter)
        {
            // The mission's number is made from the event's: 82203 * 100 + 12 is 8220312. It is
            // completed at the server only now, so the client must ask again on its way in to see
            // a reward at all.
            AtServer(call => call.Change(Books.Missions).Progress.Add(new(call.Account, Quay * 100 + mission, call.Now) { Complete = true }));
            enter();
            Await(Stands<UIMinigameShootingMission>);
            var gems = ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.Gem);
            The<UIMinigameShootingMission>().receiveAllButtonActivator.Tap();
            // Only a rise is asked for, not an amount.
            Await(() => ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.Gem) > gems);
            Return();
        }
    }

    [Fact]
    public void On_a_day_without_double_pay_the_same_list_tells_of_the_seasons()
    {
        // A Wednesday.
        now = new(2026, 3, 11, 12, 0, 0);
        Begin();
        Await(static () => The<UILobby>().Shows("EventNoticeButton"));
        The<UILobby>().Tap("EventNoticeButton");
        Await(Stands<UIPopup_EventNotice>);
        // A row counts when its season tag is active and it has a name, so waiting for both avoids
        // reading a list that is still being filled.
        Await(static () => The<UIPopup_EventNotice>().GetComponentsInChildren<UIEventNoticeList>()
            .Exists(static row => row.RaidEventTag.ActiveInHierarchy && row.EventNameLabel.Text != ""));
        // One that ends while the player is in has no end that could be told: no millions of days are left of it.
        var season = The<UIPopup_EventNotice>().GetComponentsInChildren<UIEventNoticeList>()
            .First(static row => row.RaidEventTag.ActiveInHierarchy);
        Assert.NotEqual("", season.RemainTimeLabel.Text);
        // The same row is filled a second time with a season whose end is DateTime.MaxValue, so
        // its label must go from a text to none.
        var ended = DataManager.Need<EventNotifyData>().GetEventNotifyInfos().First(static row => !UIEventNoticeList.IsIncrease(row));
        ended.EndDate = DateTime.MaxValue;
        season.SetData(ended);
        Assert.Equal("", season.RemainTimeLabel.Text);
    }

    /// <summary>Chases open at level 10.</summary>
    [Theory]
    [InlineData(9, false)]
    [InlineData(10, true)]
    public void Only_what_can_be_entered_is_said_to_pay_more(int level, bool isSaid)
    {
        now = new(2026, 3, 13, 12, 0, 0);
        Begin(level);
        // One line serves both levels: Within tells whether the sign came in time, and at level 9
        // it has to stay away for the whole wait.
        Assert.Equal(isSaid, world.Within(3, static () => The<UILobby>().Shows("workEventRewardIncreaseIndicatorList[0]")));
    }

    [Fact]
    public void A_dungeon_that_pays_double_is_two_touches_away()
    {
        now = new(2026, 3, 14, 12, 0, 0);
        Begin();
        Await(static () => The<UILobby>().Shows("EventNoticeButton"));
        The<UILobby>().Tap("EventNoticeButton");
        Await(Stands<UIPopup_EventNotice>);
        world.Frames(30);
        // Not each row has a shortcut; the first with an active button is taken.
        The<UIPopup_EventNotice>().GetComponentsInChildren<UIEventNoticeList>().First(static row => row.EnableShortcutButton.SceneObject.ActiveInHierarchy)
            .Tap("EnableShortcutButton");
        // Which dungeon pays double is left to the tables, so either lobby will do, and the check
        // below follows the one that came.
        Await(static () => Stands<UIWeekDungeonLobby>() || Stands<UISchoolDungeonLobby>());
        // It knows the stars that were earned there.
        Assert.False(Stands<UIWeekDungeonLobby>() ? TaskManager.Instance.GetOrAddTask<WeekDungeonTask>().NeedToSync
            : TaskManager.Instance.GetOrAddTask<SchoolDungeonTask>().NeedToSync);
    }
}
