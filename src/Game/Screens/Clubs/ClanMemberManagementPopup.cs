/*
 * Shows one member and offers what the player's grade allows: handing over the presidency,
 * appointing or dismissing a manager, expelling, leaving or dissolving the club. SetMemberInfo
 * stores the member and works out the buttons, and each action asks before it sends. New grades
 * come back as a ClanConferResponseMessage to HandleConfer, while the other actions close the
 * popup and fetch fresh data through Send. ClanMemberAccountInfoPopup lies on top with the
 * member's profile and is closed first.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>
/// What the management button does for the member shown. SetMemberButtonInfo chooses it, and
/// OnClickManagement acts on it.
/// </summary>
public enum ManagementButtonType
{
    Dissolution = 0,
    Expulsion = 1,
    Secession = 2,
}

/// <summary>One member, and what the player may do about her, or about herself.</summary>
public sealed class ClanMemberManagementPopup : Behaviour
{
    private const int MostManagers = 2;

    [Bind] public Picture clanMemberCharacterCard = null!;
    [Bind]
    public Label clanMemberNameLabel = null!, clanMemberLvLabel = null!, clanMembeCharcterNumLabel = null!,
        clanMemberJoinedLabel = null!, clanMemberAttendanceLabel = null!;
    [Bind] public SceneObject[] clanMemberTagObjects = [];
    [Bind]
    public ZorvButton confirmButton = null!, clanClanChiefButton = null!, clanManagerButton = null!, clanMemberManagementButton = null!,
        clanMemberProfileButton = null!;
    [Bind] public Label clanManagerButtonLabel = null!, clanMemberManagementLabel = null!;
    [Bind] public ClanMemberAccountInfoPopup clanMemberAccountInfoPopup = null!;

    private ClanDB clanDB = new();
    private ClanMemberDB memberDB = new();
    private ManagementButtonType managementButtonType;

    private static ClanInfoObject Clan => ClanPopups.Clan;

    protected override void OnCreate()
    {
        confirmButton.onClick.Add(OnClickCancel);
        clanClanChiefButton.onClick.Add(() => AskToConfer("AppointLeader", ClanSocialGrade.President));
        clanManagerButton.onClick.Add(OnClickManager);
        clanMemberManagementButton.onClick.Add(OnClickManagement);
        clanMemberProfileButton.onClick.Add(() => clanMemberAccountInfoPopup.ClanMemberManagementPopupOpen(memberDB));
        this.Hear<ClanConferResponseMessage>(message => HandleConfer(message.Response));
    }

    public void ClanMemberManagementPopupOpen(ClanDB clanInfo, ClanMemberDB memberInfo)
    {
        SceneObject.SetActive(true);
        clanDB = clanInfo;
        SetMemberInfo(memberInfo);
        // A member who has already left is still drawn beneath the notice. Dismissing the notice
        // closes the popup and asks for the member list again.
        if (memberInfo.ClanSocialGrade == ClanSocialGrade.Quit)
            ClanPopups.Tell("Popup_Clan_Dialogue_AleadyWithdrawn", () => CloseAnd(() => ClanInfoObject.RequestClanMemberList(clanDB.ClanDBId)));
    }

    private void SetMemberInfo(ClanMemberDB member)
    {
        // Stored first, because SetMemberButtonInfo and IsSelf read the member from this field and
        // not from the parameter.
        memberDB = member;
        ClanPopups.ShowPortrait(clanMemberCharacterCard, member.RepresentCharacterUniqueId);
        ClanPopups.ShowWritten(clanMemberNameLabel, member.AccountNickName);
        clanMemberLvLabel.Text = member.AccountLevel.ToString(CultureInfo.InvariantCulture);
        clanMemberJoinedLabel.Text = UIService.DateTimeStringLongDate(member.JoinDate);
        clanMembeCharcterNumLabel.Text = $"{member.ClanMemberDescriptionDB?.CollectedCharactersCount ?? 0}";
        clanMemberAttendanceLabel.Text = ScreenLooks.Localize("UI_CUMULATIVETIME_CONTENT_DAY", member.AttendanceCount);
        ClanPopups.ShowGrade(clanMemberTagObjects, member.ClanSocialGrade);
        SetMemberButtonInfo();
    }

    private void SetMemberButtonInfo()
    {
        var leads = Clan.GetMyClanSocialGrade() == ClanSocialGrade.President;
        var grade = memberDB.ClanSocialGrade;
        // The pattern binds tighter than the conditions around it, so this reads: the player
        // leads, the grade is Manager or Member, and the member isn't the player.
        var isOther = leads && grade is ClanSocialGrade.Manager or ClanSocialGrade.Member && !IsSelf;
        clanClanChiefButton.SceneObject.SetActive(isOther);
        // Managers answer applications, and a free club gets none.
        clanManagerButton.SceneObject.SetActive(isOther && clanDB.ClanJoinOption != ClanJoinOption.Free
            && (grade == ClanSocialGrade.Manager || Clan.MyClanManagerCount < MostManagers));
        clanManagerButtonLabel.Text = Text(grade == ClanSocialGrade.Manager ? "DismissManager" : "AppointManager");
        // Somebody that has left already can't be sent away.
        clanMemberManagementButton.SceneObject.SetActive(isOther || IsSelf);
        // The president gets Expulsion for somebody else and Dissolution for herself, and anyone
        // else gets Secession for herself. A value is also set where the button is hidden, which
        // does no harm because it can't be clicked.
        managementButtonType = isOther ? ManagementButtonType.Expulsion
            : grade == ClanSocialGrade.President ? ManagementButtonType.Dissolution : ManagementButtonType.Secession;
        clanMemberManagementLabel.Text = Text(managementButtonType switch
        {
            ManagementButtonType.Expulsion => "Expulsion",
            ManagementButtonType.Dissolution => "Breakup",
            _ => "Withdrawal",
        });

        static string Text(string key) => ScreenLooks.Localize("UI_ClanLobby_Popup_MemberInfo_Button_" + key);
    }

    private bool IsSelf => memberDB.AccountId == Clan.MyClanMemberInfoDB?.AccountId;

    private void AskToConfer(string question, ClanSocialGrade grade)
    {
        // The id is copied before the question, since memberDB may hold another member by the time
        // it is answered.
        var account = memberDB.AccountId;
        ClanPopups.Ask(question, () => Clan.RequestClanConfer(grade, account));
    }

    private void OnClickManager()
    {
        if (memberDB.ClanSocialGrade == ClanSocialGrade.Manager)
            AskToConfer("DismissManager", ClanSocialGrade.Member);
        else
            AskToConfer("AppointManager", ClanSocialGrade.Manager);
    }

    /// <summary>Whatever becomes of the call, the screens show the server's state afterwards.</summary>
    private void OnClickManagement()
    {
        // Both ids are taken now, so the request and the refresh concern the club and member that
        // were shown at the click.
        var (club, account) = (clanDB.ClanDBId, memberDB.AccountId);
        if (managementButtonType == ManagementButtonType.Expulsion)
            ClanPopups.Ask("Expulsion", () => Send(new ClanKickNetworkTask { ClanKickMemberAccountId = account },
                () => ClanInfoObject.RequestClanMemberList(club)));
        else if (managementButtonType == ManagementButtonType.Secession)
            ClanPopups.Ask("Withdrawal", () => Send(new ClanQuitNetworkTask(), ClanInfoObject.RequestClanLobby));
        else if (clanDB.ClanMemberCount > 1)
            ClanPopups.Tell("ClanCanNotDessolve");
        else
            ClanPopups.Ask("BreakUp", () => Send(new ClanDismissNetworkTask(), ClanInfoObject.RequestClanLobby));
    }

    private void Send(SessionTask task, Action refresh)
    {
        task.CustomWebAPIErrorAction.Add(static error => ClanInfoObject.ShowErrorCodePopupCheck(error.ErrorCode));
        // The assist list is emptied before the refresh, so that what the refresh brings up
        // doesn't find helpers from before the change.
        NetworkTaskManager.Send(task, _ => CloseAnd(() =>
        {
            ZorvAccount.Instance.ClanAssistInventory.AssistInfoListClear();
            refresh();
        }));
    }

    private void CloseAnd(Action refresh)
    {
        // The answer can come after this popup has gone. Only hiding depends on that, and the
        // refresh runs either way.
        if (this != null)
            SceneObject.SetActive(false);
        refresh();
    }

    private void HandleConfer(ClanConferResponse? answer)
    {
        if (answer?.ClanMemberDB is not ClanMemberDB member)
            return;
        // The answer carries the description apart from the member. It is joined on here because
        // the character count and the profile popup read it from the member.
        member.ClanMemberDescriptionDB = answer.ClanMemberDescriptionDB;
        if (member.ClanSocialGrade == ClanSocialGrade.President)
        {
            // Handing over the presidency changes the player's own grade too, so the popup closes
            // instead of working out its buttons again.
            SceneObject.SetActive(false);
        }
        else
        {
            // The list that counts them comes a moment later.
            Clan.MyClanManagerCount += member.ClanSocialGrade == ClanSocialGrade.Manager ? 1 : -1;
            // Comes after the count, which decides on the manager button: when a second manager is
            // appointed the count goes from 1 to 2, and the next plain member shown has no button
            // to appoint her.
            SetMemberInfo(member);
        }
        Clan.RefreshClanLobby();
    }

    public void OnClickCancel()
    {
        // One press closes one layer: the profile if it is open, otherwise this popup.
        if (clanMemberAccountInfoPopup.ActiveAndEnabled)
            clanMemberAccountInfoPopup.OnClickCancel();
        else
            SceneObject.SetActive(false);
    }

    /// <summary>The popup doesn't come back with the lobby.</summary>
    protected override void OnDisable()
    {
        // Hidden together with its parent, the profile would still be marked active and would
        // appear at the next opening, so it is closed as well.
        clanMemberAccountInfoPopup.OnClickCancel();
        SceneObject.SetActive(false);
    }
}

/// <summary>What a member tells of herself.</summary>
public sealed class ClanMemberAccountInfoPopup : Behaviour
{
    [Bind] public Picture thumbnail = null!, arenaRankIcon = null!;
    [Bind]
    public Label nickname = null!, lv = null!, exp = null!, charcterNum = null!, comment = null!, arenaSeasonBestRanking = null!,
        arenaCurrentRanking = null!;
    [Bind] public SceneObject levelExpMax = null!;
    [Bind] public ZorvButton profileCloseButton = null!;

    protected override void OnCreate() => profileCloseButton.onClick.Add(OnClickCancel);

    public void ClanMemberManagementPopupOpen(ClanMemberDB member)
    {
        SceneObject.SetActive(true);
        // A member without a description gets a new one, so the profile opens all the same and the
        // lines below need no null checks.
        var about = member.ClanMemberDescriptionDB ?? new();
        ClanPopups.ShowPortrait(thumbnail, member.RepresentCharacterUniqueId);
        ClanPopups.ShowWritten(nickname, member.AccountNickName);
        ClanPopups.ShowWritten(comment, string.IsNullOrWhiteSpace(about.Comment)
            ? ScreenLooks.Localize("UI_AccountInfo_Message_Default") : about.Comment);
        charcterNum.Text = $"{about.CollectedCharactersCount}";
        arenaSeasonBestRanking.Text = Rank(about.ArenaSeasonBestRanking);
        arenaCurrentRanking.Text = Rank(about.ArenaSeasonCurrentRanking);
        // The icon lookup takes a rank, so a player without one is passed as the lowest possible,
        // long.MaxValue.
        UIService.SetArenaRankTexture(arenaRankIcon, DataManager.Get<ArenaData>()?.GetArenaRankIconPath(
            about.ArenaSeasonCurrentRanking > 0 ? about.ArenaSeasonCurrentRanking : long.MaxValue));
        var levels = DataManager.Need<AccountExpInfoData>();
        var isMost = levels.IsMaxLevelExp((int)member.AccountLevel, about.Exp);
        levelExpMax.SetActive(isMost);
        // 120 points at a level that needs 500 read as 120/500. At the highest level, or if the
        // table has no row for the level, the text stays empty.
        exp.Text = !isMost && levels.TryGetValue((int)member.AccountLevel, out var row) ? $"{about.Exp}/{row.Exp}" : "";
        lv.Text = member.AccountLevel.ToString(CultureInfo.InvariantCulture);

        // Ranks start at 1: 37 is shown as 37, and 0 or less as a dash.
        static string Rank(long rank) => rank > 0 ? rank.ToString(CultureInfo.InvariantCulture) : "-";
    }

    public void OnClickCancel() => SceneObject.SetActive(false);
}
