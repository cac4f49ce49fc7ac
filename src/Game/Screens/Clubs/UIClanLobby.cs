/*
 * Shows a club's name, notice, members and chat, and offers the buttons that fit the player's own
 * grade. Initialize fills the screen from a club and its member list, and RefreshClanInfo does the
 * club's part again whenever a newer record comes. The grade is read from the shared
 * ClanInfoObject and not from the club shown, so that object has to be up to date first. Chat
 * messages pass through the history to the populator, and a failed chat connection takes the chat
 * away until the screen is closed.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>
/// One club: its people, and for its members the chat. It may be any club; what can be done here follows from the player's own
/// membership.
/// </summary>
public sealed class UIClanLobby : UIBase
{
    /// <summary>
    /// These are the indices that clanLobbyTab uses in SetTab and OnChanged, so they must follow
    /// the order of its tabs.
    /// </summary>
    private const int ChatTab = 0, MembersTab = 1;

    [Bind]
    public Label clanNameLabel = null!, clanIdLabel = null!, clanJoinOptionLabel = null!, clanMemberLabel = null!,
        clanNoticeLabel = null!;
    [Bind] public ZorvButton clanManagementButton = null!, clanLeaderSupportSettingButton = null!, clanMemberSupportSettingButton = null!;
    [Bind] public ZorvButton clanJoinButton = null!, clanJoinCancelButton = null!, clanJoinManagementButton = null!;
    [Bind] public SceneObject clanJoinManagementRadDot = null!;
    [Bind] public ClanManagementPopup clanManagementPopup = null!;
    [Bind] public ClanJoinManagementPopup clanJoinManagementPopup = null!;
    [Bind] public ClanMemberManagementPopup clanMemberManagementPopup = null!;
    [Bind] public IntTabController clanLobbyTab = null!;
    [Bind] public SceneObject clanLobbyTabJoin = null!;
    [Bind] public ClanMember clanMember = null!;
    [Bind] public SceneObject presidentBtnObject = null!, memberBtnObject = null!, bottomBtnSectionObject = null!;
    [Bind] public UIClanScriptChatPopulator clanScriptChatPopulator = null!;

    private readonly ClanChatHistory history = new();
    /// <summary>
    /// Sorted by grade. A position in this list is also the row number given to clanMember, so the
    /// two must keep the same order.
    /// </summary>
    private List<ClanMemberObject> clanMemberList = [];
    /// <summary>
    /// Starts as an empty club instead of null, so ClanDBId and the button handlers can read it
    /// before Initialize has run.
    /// </summary>
    private ClanDB lobbyClanDB = new();
    /// <summary>
    /// Set by the first failed connection and cleared in OnClosed. Meanwhile even a member sees the
    /// people only.
    /// </summary>
    private bool chatServerFailed;

    public long ClanDBId => lobbyClanDB.ClanDBId;

    private static ClanInfoObject Clan => ClanPopups.Clan;

    /// <summary>Applicants stand at the door.</summary>
    private static bool IsMember =>
        Clan.GetMyClanState() && Clan.GetMyClanSocialGrade() is not (ClanSocialGrade.Applicant or ClanSocialGrade.Refused);

    protected override void OnCreate()
    {
        base.OnCreate();
        // The field is read at the click, so the popup gets the club of the latest refresh and not
        // the empty one that stands here during OnCreate.
        clanManagementButton.onClick.Add(() => clanManagementPopup.ClanManagementPopupOpen(lobbyClanDB, RefreshClanInfo));
        clanLeaderSupportSettingButton.onClick.Add(OpenLending);
        clanMemberSupportSettingButton.onClick.Add(OpenLending);
        clanJoinButton.onClick.Add(OnClickJoin);
        clanJoinCancelButton.onClick.Add(static () => ClanPopups.Ask("CancelJoin", Clan.RequestClanCancelApply,
            "UI_CLAN_POPUP_WAITCANCEL_BUTTON_OK", "UI_CLAN_POPUP_CLOSE_BUTTON_CANCEL"));
        clanJoinManagementButton.onClick.Add(() =>
            clanJoinManagementPopup.ClanJoinManagementPopupOpen(lobbyClanDB, SetJoinManagementRadDot));
        clanLobbyTab.OnChanged += OnTabChanged;
        // The populator needs the history to ask for older lines, and the history answers through
        // its events: Live adds at the end, Old inserts at the start.
        clanScriptChatPopulator.History = history;
        history.Live += clanScriptChatPopulator.AddItemData;
        history.Old += clanScriptChatPopulator.InsertItemDatas;
        this.Hear<ClanMemberResponseMessage>(HandleClanMember);
        this.Hear<IrcReceivedMessage>(message => history.Take(message.Message));
        this.Hear<IrcStateChangedMessage>(HandleChatState);
    }

    private static void OpenLending() => UIManager.Instance.OpenAsync<UIPopup_AssistManagement>();

    /// <summary>The chat was left when another screen came over this one.</summary>
    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        RefreshClanLobbyTab();
        Clan.JoinChat();
    }

    protected override void Update() => history.Update();

    // Filling.

    public void Initialize(ClanDB? clan, List<ClanMemberDB>? members)
    {
        // The order matters: RefreshClanInfo puts the new club into lobbyClanDB, and
        // SetClanMemberList then writes the member count into it. The other way round, the count
        // would land in the club shown before.
        RefreshClanInfo(clan);
        SetClanMemberList(members);
        ClanAttendanceRewardPopupOpenCheck();
    }

    public void RefreshClanInfo(ClanDB? clan)
    {
        // Without a club, what is on the screen stays as it was.
        if (clan == null)
            return;
        lobbyClanDB = clan;
        ClanPopups.ShowWritten(clanNameLabel, clan.ClanName);
        clanIdLabel.Text = clan.ClanDBId.ToString(CultureInfo.InvariantCulture);
        ClanPopups.ShowWritten(clanNoticeLabel, clan.ClanNotice);
        SetMemberInfo(clan);
        ClanPopups.ShowJoinOption(clanJoinOptionLabel, clan.ClanJoinOption);
        // Outside a club the grade is None, which hides both the president's and the members'
        // buttons. Applicants and refused players get neither as well.
        var grade = Clan.GetMyClanState() ? Clan.GetMyClanSocialGrade() : ClanSocialGrade.None;
        presidentBtnObject.SetActive(grade == ClanSocialGrade.President);
        memberBtnObject.SetActive(grade is ClanSocialGrade.Manager or ClanSocialGrade.Member);
        SetJoinBts(grade);
    }

    private void SetJoinBts(ClanSocialGrade grade)
    {
        clanJoinButton.SceneObject.SetActive(!Clan.GetMyClanState());
        clanJoinManagementButton.SceneObject.SetActive(grade is ClanSocialGrade.President or ClanSocialGrade.Manager);
        clanJoinCancelButton.SceneObject.SetActive(grade is ClanSocialGrade.Applicant or ClanSocialGrade.Refused);
        // A plain member has no use for the bottom section: joining, cancelling and managing
        // applicants are all hidden for her. Any other grade has one of these buttons, and None
        // has the join button.
        bottomBtnSectionObject.SetActive(grade != ClanSocialGrade.Member);
        SetJoinManagementRadDot();
    }

    public void SetMemberInfo(ClanDB? clan)
    {
        if (clan != null)
            clanMemberLabel.Text = ClanPopups.MemberCount(clan.ClanMemberCount);
    }

    public void SetJoinManagementRadDot() => clanJoinManagementRadDot.SetActive(Clan.MyClanApplicantRedDot);

    public void SetClanMemberList(List<ClanMemberDB>? members)
    {
        // The count is kept in the shared ClanInfoObject and goes back to 0 in OnClosed. A missing
        // list counts as no managers.
        Clan.MyClanManagerCount = members?.Count(static member => member.ClanSocialGrade == ClanSocialGrade.Manager) ?? 0;
        // Grades are sorted by their enum value. OrderBy is stable, so people of the same grade
        // stay in the order in which they came.
        clanMemberList = [.. (members ?? []).OrderBy(static member => member.ClanSocialGrade)
            .Select(static member => new ClanMemberObject(member))];
        // lobbyClanDB is the very object that was passed to RefreshClanInfo, so its giver sees
        // this count too.
        lobbyClanDB.ClanMemberCount = clanMemberList.Count;
        clanMember.Initialize(clanMemberList);
        // The rows are drawn again only while the list is visible; the data is handed over in
        // either case.
        if (clanMember.ActiveAndEnabled)
            clanMember.RefreshClanScrollItems();
    }

    public void RefreshJoinManagement(ClanDB? clan)
    {
        // If the clan is null this changes nothing, and the popup below is refreshed with the club
        // already known.
        RefreshClanInfo(clan);
        clanJoinManagementPopup.RefreshClanApplicatInfo(lobbyClanDB);
    }

    // Chat or people.

    public void RefreshClanLobbyTab()
    {
        // A visitor, an applicant or a member whose chat failed gets the people without tabs. A
        // member with a working chat starts on the chat, also when she comes back from another
        // screen.
        var hasChat = IsMember && !chatServerFailed;
        clanLobbyTab.SceneObject.SetActive(hasChat);
        clanLobbyTabJoin.SetActive(!hasChat);
        if (hasChat)
            clanLobbyTab.SetTab(ChatTab);
        // Called directly because the tab control is left alone when there is no chat, so no
        // OnChanged would bring up the members.
        Show(hasChat ? ChatTab : MembersTab);
    }

    private void OnTabChanged(bool on, int tab)
    {
        // The report of a tab being switched off is ignored; the one switched on decides what is
        // visible.
        if (on)
            Show(tab);
    }

    private void Show(int tab)
    {
        clanScriptChatPopulator.SceneObject.SetActive(tab == ChatTab);
        clanMember.SceneObject.SetActive(tab == MembersTab);
    }

    private void HandleChatState(IrcStateChangedMessage message)
    {
        // After a kick the screen stays until the message has been read; only then is it closed
        // and the lobby requested anew. Other states need nothing here.
        if (message.IrcState == IrcState.ConnectFailed)
            ClanChattingNetworkException();
        else if (message.IrcState == IrcState.Kicked)
            ClanPopups.Tell("Popup_Clan_Dialogue_AleadyExpelled", () =>
            {
                UIManager.Instance.Close(this);
                ClanInfoObject.RequestClanLobby();
            });
    }

    public void ClanChattingNetworkException()
    {
        if (chatServerFailed)
            return;
        // Must be set before RefreshClanLobbyTab, which reads it to hide the chat. It also keeps
        // further failures from opening the same message again.
        chatServerFailed = true;
        ClanPopups.Tell("ClanChattingNetworkException");
        RefreshClanLobbyTab();
    }

    // What the player does here.

    private void OnClickJoin()
    {
        // The id is taken at the click, so the agreement applies to the club that was asked about,
        // even if the screen has been refreshed in the meantime.
        var club = ClanDBId;
        if (!ClanPopups.IsCoolingOff())
            ClanPopups.Ask("ApplyToJoin", () => Clan.RequestClanJoin(club));
    }

    /// <summary>
    /// The member is named by account id, though the field is called ClanMemberDBId.
    /// </summary>
    public static void OnClanMemberInfo(long clanDBId, long clanAccountId) =>
        NetworkTaskManager.Send(new ClanMemberNetworkTask { ClanDBId = clanDBId, ClanMemberDBId = clanAccountId });

    public void ClanAttendanceRewardPopupOpenCheck()
    {
        if (!Clan.MyClanAttendanceReward)
            return;
        // Both marks are cleared before the reward is looked up, so a later Initialize doesn't
        // open the popup a second time. They are cleared even when no reward row is found.
        Clan.MyClanAttendanceReward = false;
        Clan.MyClanAttendanceRewardRedDot = false;
        if (DataManager.Need<ClanData>().TryGetReward(ClanRewardType.Attendance, EchelonType.None, out var rewards))
            UIManager.Instance.OpenAsync<UIPopup_AttendanceReward>(popup => popup.SetRewards(rewards!, true));
    }

    /// <summary>The row may tell something old by now.</summary>
    private void HandleClanMember(ClanMemberResponseMessage message)
    {
        if (message.ClanMemberDB is not ClanMemberDB member)
            return;
        // Somebody who isn't in the list gives -1; no row is touched then, but the popup still
        // opens with her data.
        var index = clanMemberList.FindIndex(known => known.AccountId == member.AccountId);
        if (index >= 0 && clanMemberList[index] is var row)
        {
            // A change of the player's own grade affects buttons and chat, so the whole lobby is
            // loaded again instead of one row. For others a single differing field is enough:
            // level 46 in the row and 47 in the message replaces that row, while equal values
            // leave it undrawn. A missing nickname is compared as an empty one, so it doesn't
            // count as a change by itself.
            if (row.AccountId == Clan.MyClanMemberInfoDB?.AccountId && row.ClanSocialGrade != member.ClanSocialGrade)
                StartRoutine(CoRefreshOwnGrade(message.ClanDB, member));
            else if ((row.RepresentCharacterUniqueId, row.AccountLevel, row.ClanSocialGrade, row.AccountNickName)
                != (member.RepresentCharacterUniqueId, member.AccountLevel, member.ClanSocialGrade, member.AccountNickName ?? ""))
                clanMember.RefreshClanMemberObject(index, new ClanMemberObject(member));
        }
        clanMemberManagementPopup.ClanMemberManagementPopupOpen(lobbyClanDB, member);
    }

    private static IEnumerator CoRefreshOwnGrade(ClanDB? clan, ClanMemberDB self)
    {
        // The new grade is stored first, then the check has to finish, and only then is the lobby
        // refreshed, so that it starts from the synced membership.
        Clan.ClanInfoSync(clan, self);
        yield return NetworkTaskManager.Send<ClanCheckNetworkTask>();
        Clan.RefreshClanLobby();
    }

    /// <summary>
    /// One press closes one thing: the first open popup in this order, then the stickers. The
    /// screen's own handling of the button is reached only when CloseStickers says that nothing was
    /// open.
    /// </summary>
    public override void OnAndroidBackButton()
    {
        if (clanManagementPopup.ActiveAndEnabled)
            clanManagementPopup.OnClickCancel();
        else if (clanJoinManagementPopup.ActiveAndEnabled)
            clanJoinManagementPopup.OnClickCancel();
        else if (clanMemberManagementPopup.ActiveAndEnabled)
            clanMemberManagementPopup.OnClickCancel();
        else if (!clanScriptChatPopulator.CloseStickers())
            base.OnAndroidBackButton();
    }

    public override void OnClosed()
    {
        Clan.MyClanManagerCount = 0;
        Clan.LeaveChat();
        // The history and the populator's lines are emptied together, because older lines are
        // asked for by the number of lines already held.
        history.Clear();
        clanScriptChatPopulator.ChatClose();
        chatServerFailed = false;
        UIManager.Instance.Close<UIPopup_AssistManagement>();
        UIManager.Instance.Close<UIPopup_AssistSetSlot>();
        base.OnClosed();
    }

    public override void Sample()
    {
        var account = SampleAccount.Fill();
        var isJp = GameSetting.Language == Language.Jp;
        var names = isJp ? new[] { "灯台もり", "まどべの席", "しおさい", "みなと猫", "夕なぎ", "あめふり", "波の数", "そらまめ" }
            : ["등대지기", "종이배", "모래시계", "물수제비", "갈매기상회", "돛대위", "별세는밤", "마지막조각"];
        var students = account.CharacterInventory.All.ToList();
        // Index 0 is the president, 1 and 2 are managers and the rest members; index 1 carries the
        // player's own account id. Levels fall by five, from 46 to 46 - 7 * 5 = 11. The day
        // offsets are whole-number divisions, so index 3 last logged in -3 / 2 = -1 day from now.
        List<ClanMemberDB> members = [.. names.Select((name, i) => new ClanMemberDB
        {
            AccountId = i == 1 ? account.AccountInfo.AccountServerId : 900 + i,
            AccountNickName = name,
            AccountLevel = 46 - i * 5,
            ClanDBId = 7,
            ClanSocialGrade = i switch { 0 => ClanSocialGrade.President, < 3 => ClanSocialGrade.Manager, _ => ClanSocialGrade.Member },
            RepresentCharacterUniqueId = students[i % students.Count].UniqueId,
            LastLoginDate = ServerClock.Now.AddDays(-i / 2),
            GameLoginDate = ServerClock.Now.AddDays(-i / 3),
            JoinDate = ServerClock.Now.AddDays(-60),
        })];
        var clan = new ClanDB
        {
            ClanDBId = 7,
            ClanName = isJp ? "灯台の下" : "물결 산책",
            ClanNotice = isJp ? "夜の九時に大波へ行きます。あいさつを忘れずに。" : "저녁 아홉 시에 대물결에 갑니다. 누구나 환영이에요!",
            ClanMemberCount = members.Count,
            ClanJoinOption = ClanJoinOption.Permission,
        };
        // The player's membership and the red dot must be in place before Initialize, which reads
        // both to choose the buttons. As members[1] she is a manager and sees the applicants'
        // button.
        Clan.ClanInfoSync(clan, members[1]);
        Clan.MyClanApplicantRedDot = true;
        Initialize(clan, members);
    }

    public override void SampleOpened()
    {
        var isJp = GameSetting.Language == Language.Jp;
        var lines = isJp ? new[] { "こんばんは！", "今日の大波、手ごわかったです。だれか最後まで行けましたか？", "あと少しで負けました [笑]", "次は助っ人を貸しますね。" }
            : ["안녕하세요!", "오늘 대물결 꽤 어렵던데, 끝까지 가신 분 계세요?", "한 끗 차이로 졌어요 [눈물]", "다음엔 제 학생을 빌려 드릴게요."];
        // Needs the eight people from Sample, since who[7] is named in the notice. The four lines
        // are sent 40, 31, 22 and 13 minutes ago, the notice 4 and the sticker 2, so they run from
        // old to new like a real chat.
        var who = clanMemberList;
        for (var i = 0; i < lines.Length; i++)
            clanScriptChatPopulator.AddItemData(Line(who[i], new IrcJsonMessage(lines[i], ServerClock.Now.AddMinutes(-40 + i * 9).Ticks)));
        clanScriptChatPopulator.AddItemData(Line(who[0],
            IrcJsonMessage.CreateNoticeMessage(IrcNoticeType.Join, who[7].AccountNickName, ServerClock.Now.AddMinutes(-4).Ticks)));
        clanScriptChatPopulator.AddItemData(Line(who[2], new IrcJsonMessage("", ServerClock.Now.AddMinutes(-2).Ticks)
        {
            MessageType = IrcMessageType.Sticker,
            StickerId = 2
        }));

        static IrcMessage Line(ClanMemberObject from, IrcJsonMessage body) =>
            new(new IrcUser($"clan_{from.AccountId}", from.RepresentCharacterUniqueId, from.AccountNickName), body);
    }
}
