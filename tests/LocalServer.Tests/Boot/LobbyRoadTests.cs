/*
 * Claims rewards, makes friends and edits the account through the screens that open from the
 * lobby, then logs in again to see that the server kept it all. Each test prepares its state in
 * GoHome or by tapping, notes the values it will compare, acts, and waits for the list or label to
 * follow, because the server's answer comes later than the tap. After ComeAgain the screens are
 * looked up anew. The last test ends at the title, as its account is deleted there.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>What the lobby leads to: things to claim and people to know. All of it is still so when she comes again.</summary>
[Collection(World.Collection)]
public sealed class LobbyRoadTests : PlayerAtHome
{
    private static ZorvAccount Account => ZorvAccount.Instance;

    private static long Gold => Account.GetCurrentCurrency(CurrencyTypes.Gold);

    /// <summary>
    /// The popup stands before its button can be used, so both are waited for. Called once for each
    /// reward popup that a claim brings up.
    /// </summary>
    private void TakeReward()
    {
        Await(static () => Stands<UIRewardPopup>() && The<UIRewardPopup>().Shows("continueButton"));
        The<UIRewardPopup>().Tap("continueButton");
    }

    [Fact]
    public void A_stamp_a_mission_a_guides_and_a_letter_are_claimed_once()
    {
        GoHome(static call =>
        {
            // Writes a won stage and mission progress on the server's side before the player sees
            // the lobby, so there is something to claim without a battle.
            call.Change(Books.Stages).Histories.Add(new()
            {
                AccountServerId = call.Account,
                ChapterUniqueId = 101,
                StageUniqueId = 1011101,
                Star1Flag = true,
                ClearTurnRecord = 1,
                FirstClearRewardReceive = call.Now
            });
            call.Did(MissionCompleteConditionType.Achieve_ClearCampaignStageCount, 3);
            call.Did(MissionCompleteConditionType.Achieve_CharacterLevelUpCount);
        });
        // The stamps have been taken on the way to the lobby: none is left to claim, and each book
        // stands at its first day.
        Assert.Empty(Account.Attendance.AttendanceBookRewards);
        Assert.All(Account.Attendance.AttendanceHistoryDBs, static history => Assert.Equal(1, history.LastAttendedDay));

        var lobby = The<UILobby>();
        Assert.Equal("3/3", lobby.Read("missions.countLabel"));
        Open<UIMission>();
        // All three are noted before the first claim. done counts missions that are fulfilled but
        // not yet claimed, so a single claim must lower it by exactly one.
        var (missions, gold, done) = (The<UIMission>(), Gold,
            Account.Mission.CurrentMissionContent.Count(static mission => mission is { Complete: true, IsHistory: false }));
        missions.Tap("scrollController.UIElements[0].receiveButton.receiveButton");
        TakeReward();
        Await(() => Account.Mission.CurrentMissionContent.Count(static mission =>
            mission is { Complete: true, IsHistory: false }) == done - 1);
        // All of them, and then the one that stands beside the list.
        missions.Tap("receiveAllButton.button");
        TakeReward();
        TakeReward();
        Await(() => !missions.receiveAllButton.IsActive);
        // gold dates from before the first claim, so 10000 is the sum of the single claim and of
        // both rewards after it.
        Assert.Equal(gold + 10000, Gold);

        UIManager.Instance.OpenAsync<UIGuideMission>(static screen =>
            screen.Initialize(DataManager.Need<MissionData>().GetGuideSeason(1)!));
        Await(static () => Stands<UIGuideMission>() && The<UIGuideMission>().receiveAllButton.IsActive);
        The<UIGuideMission>().Tap("receiveAllButton.button");
        TakeReward();
        Await(static () => !The<UIGuideMission>().receiveAllButton.IsActive);

        Open<UIMailBox>();
        var box = The<UIMailBox>();
        Await(() => box.controller.Count == 5);
        box.Tap("controller.UIElements[0].uiUnreadMail.receiveButton");
        TakeReward();
        Await(() => box.controller.Count == 4);
        // Only the number of letters is checked, not the limit after the slash.
        Assert.StartsWith("4/", box.Read("amountLabel"), StringComparison.Ordinal);

        // Noted again, since guide missions and the letter may have paid something in the
        // meantime. After the new login the three values must be the same: nothing is lost and
        // nothing is paid twice.
        gold = Gold;
        var taken = Account.Mission.HistoryIds.Count;
        var gems = Account.GetCurrentCurrency(CurrencyTypes.Gem);
        ComeAgain();
        Assert.Equal((gold, taken, gems), (Gold, Account.Mission.HistoryIds.Count, Account.GetCurrentCurrency(CurrencyTypes.Gem)));
        Open<UIMailBox>();
        Await(static () => The<UIMailBox>().controller.Count == 4);
    }

    /// <summary>As the screen lists them.</summary>
    private static List<long> Rows(FriendTab tab)
    {
        // Copied into a list of its own, so the sorting below doesn't reorder the account's list.
        // A tab without a list gives no rows.
        List<FriendDB> rows = [.. Account.FriendInfoObject.GetFriendDBs(tab) ?? []];
        // The index found here is used to tap a row on the screen, so the order must follow the
        // rule the screen has at present. Search results stay in the order they came in.
        if (tab != FriendTab.Search)
            FriendSortingService.Sort(The<UIFriendsManagement>().FriendList.SortingRule, The<UIFriendsManagement>().FriendList.SortingOrder,
                ref rows);
        return rows.ConvertAll(static friend => friend.AccountId);
    }

    [Fact]
    public void Neighbours_become_friends_and_the_card_keeps_its_edit()
    {
        GoHome();
        Open<UIFriendsManagement>();
        var friends = The<UIFriendsManagement>();
        friends.FriendTabController.SetTab(FriendTab.Search);
        Await(() => friends.FriendList.Count > 0);
        var found = Rows(FriendTab.Search)[0];
        friends.Tap("FriendList.UIElements[0].sendRequestButton");
        // A neighbour may accept at once, in which case the request is already a friendship and no
        // longer listed as sent.
        Await(() => Account.FriendInfoObject.IsUserInTab(FriendTab.RequestSent, found)
            || Account.FriendInfoObject.IsUserInTab(FriendTab.MyFriend, found));

        friends.FriendTabController.SetTab(FriendTab.RequestReceived);
        Await(() => friends.FriendList.Count == 2);
        // Noted before the tap, because the accepted row leaves this tab and the count falls from
        // two to one.
        var asked = Rows(FriendTab.RequestReceived)[0];
        friends.Tap("FriendList.UIElements[0].acceptRequestButton");
        Await(() => friends.FriendList.Count == 1);

        friends.FriendTabController.SetTab(FriendTab.MyFriend);
        // Until the new friend is listed IndexOf gives -1, which would make a path to a row that
        // doesn't exist.
        Await(() => Rows(FriendTab.MyFriend).IndexOf(asked) >= 0);
        var row = Rows(FriendTab.MyFriend).IndexOf(asked);
        friends.Tap($"FriendList.UIElements[{row}].infoButton");
        Await(Stands<UIPopup_UserInfo>);
        UIManager.Instance.Close<UIPopup_UserInfo>();

        Open<UIIdCard>();
        The<UIIdCard>().Tap("editIdCardButton");
        Await(Stands<UIPopup_IdCard_Edit>);
        The<UIPopup_IdCard_Edit>().Write("comment", "Tea at four");
        The<UIPopup_IdCard_Edit>().Tap("confirmButton");
        Await(static () => The<UIIdCard>().Read("cardObject.comment") == "Tea at four");

        ComeAgain();
        Open<UIIdCard>();
        Await(static () => The<UIIdCard>().Read("cardObject.comment") == "Tea at four");
        Open<UIFriendsManagement>();
        // The reference from before the login belongs to the former screen, and the friend may
        // stand in another row by now, so both are fetched again.
        friends = The<UIFriendsManagement>();
        Await(() => Rows(FriendTab.MyFriend).IndexOf(asked) >= 0);
        row = Rows(FriendTab.MyFriend).IndexOf(asked);
        friends.Tap($"FriendList.UIElements[{row}].deleteButton");
        Await(Stands<UIPopup_System>);
        The<UIPopup_System>().Tap("OkButtonNormal");
        Await(() => Rows(FriendTab.MyFriend).IndexOf(asked) < 0);
    }

    [Fact]
    public void A_name_changes_a_birth_date_stays_and_a_deleted_account_leads_to_the_title()
    {
        GoHome();
        HearNews();
        Open<UIPopup_AccountSettings>();
        The<UIPopup_AccountSettings>().Tap("birthInputButton");
        Await(Stands<UIPopup_Birth>);
        // The first has seven digits, the second names a 32nd of May, and the third is a real
        // date. The two refusals come first because an accepted date closes the input for good.
        foreach (var (birth, answer) in new[] { ("2001051", "PellamRequestFail"), ("20010532", "PellamRequestFail"),
            ("20010512", "UI_POPUP_BIRTH_CONFIRM_TEXT") })
        {
            // Emptied so that the field holds this round's digits and nothing of the one before.
            The<UIPopup_Birth>().birthInput.Value = "";
            The<UIPopup_Birth>().Write("birthInput", birth);
            The<UIPopup_Birth>().Tap("okButton");
            The<UIPopup_Birth>().Tap("confirmOkButton");
            Await(Stands<UIPopup_System>);
            Assert.StartsWith(ScreenLooks.Localize(answer), The<UIPopup_System>().Read("MessageLabels[0]"), StringComparison.Ordinal);
            The<UIPopup_System>().Tap("ConfirmButton");
            // The popup has to be gone before the next round, or its wait for a popup would be met
            // by the old one and its old message.
            Await(static () => !UIManager.Instance.IsOpened<UIPopup_System>() && UIManager.CanInputLayer.CanInput);
        }
        // Once a date is accepted, the inactive form of the input takes its place, so it can't be
        // entered a second time.
        Assert.True(The<UIPopup_AccountSettings>().Shows("birthInputInactive"));
        The<UIPopup_AccountSettings>().OnBack();
        The<UILobby>().Tap("accountInfo.accountinfoButtons[0]");
        Await(Stands<UIAccountInfo>);
        The<UIAccountInfo>().Tap("nicknameButton");
        Await(Stands<UIPopup_Input>);
        The<UIPopup_Input>().nickname.input.Value = "";
        The<UIPopup_Input>().Write("nickname.input", "Tomo");
        The<UIPopup_Input>().Tap("nickname.confirmButton");
        Await(static () => The<UIAccountInfo>().Read("nicknameLabel") == "Tomo");
        ComeAgain();
        HearNews();
        Assert.Equal("Tomo", The<UILobby>().Read("accountInfo.nickname"));
        Open<UIPopup_AccountSettings>();
        Assert.Equal("20010512", The<UIPopup_AccountSettings>().Read("birthLabel"));

        The<UIPopup_AccountSettings>().Tap("accountDeleteButton");
        Await(Stands<UIPopup_AccountDelete>);
        var farewell = The<UIPopup_AccountDelete>();
        // Types back the very text the popup asks for, read from its label, so the test doesn't
        // depend on the wording or the language.
        farewell.Write("confirmTextInput", farewell.Read("confirmTextLabel"));
        farewell.Tap("okButton");
        Await(Stands<UIPopup_System>);
        Assert.Equal(ScreenLooks.Localize("UI_Option_Account_Delete_Popup_Success"), The<UIPopup_System>().Read("MessageLabels[0]"));
        The<UIPopup_System>().Tap("ConfirmButton");
        // Whether the manager is alive is asked first, because it may be torn down on the way to
        // the title and the checks after it use its instance. The title counts only when the
        // download screen is no longer open.
        Await(static () => UIManager.IsAlive && Stands<UITitle>() && !UIManager.Instance.IsOpened<UIPatchDownload>(), 120);
    }
}
