/*
 * Shows who has applied to the club and lets each applicant be accepted or refused. Opening clears
 * the list and sends a request, and the answer arrives as a ClanApplicatListResponseMessage that
 * Show draws. The buttons of a ClanApplicantScrollElement pass the decision to ClanPopups.Clan. On
 * closing, the popup reports to its opener and asks for the member list again if the club has
 * grown meanwhile.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>Players that want to join, for the leaders to answer.</summary>
public sealed class ClanJoinManagementPopup : Behaviour
{
    [Bind] public Label clanMemberCountLabel = null!;
    [Bind] public ZorvButton cancelButton = null!;
    [Bind] public ClanMemberScrollController controller = null!;
    [Bind] public SceneObject nobodyLabel = null!;

    private long clanDBId, originalClanMemberMax, addClanMemberMax;
    private Action? onRefreshJoinManagementRadDot;

    protected override void OnCreate()
    {
        cancelButton.onClick.Add(OnClickCancel);
        this.Hear<ClanApplicatListResponseMessage>(message => Show(message.ClanApplicatDBs ?? []));
    }

    public void ClanJoinManagementPopupOpen(ClanDB clanDB, Action onSetJoinManagementRadDot)
    {
        // Activation has to come before RefreshClanApplicatInfo, which returns without asking
        // while the popup is inactive.
        SceneObject.SetActive(true);
        onRefreshJoinManagementRadDot = onSetJoinManagementRadDot;
        clanDBId = clanDB.ClanDBId;
        // The member count at opening, kept to compare with the count of the latest refresh when
        // the popup closes.
        originalClanMemberMax = clanDB.ClanMemberCount;
        // Whether any student waits is known with the answer, and the badge stays until then.
        controller.ClearItems();
        nobodyLabel.SetActive(false);
        RefreshClanApplicatInfo(clanDB);
    }

    public void RefreshClanApplicatInfo(ClanDB clanDB)
    {
        if (!ActiveAndEnabled)
            return;
        addClanMemberMax = clanDB.ClanMemberCount;
        clanMemberCountLabel.Text = ScreenLooks.Localize("UI_ClanLobby_Popup_JoinManagement_MemberCount_Value", clanDB.ClanMemberCount);
        var task = new ClanApplicatListNetworkTask();
        task.CustomWebAPIErrorAction.Add(static error => ClanInfoObject.ShowErrorCodePopupCheck(error.ErrorCode));
        NetworkTaskManager.Request(task);
    }

    private void Show(List<ClanMemberDB> applicants)
    {
        controller.ClearItems();
        controller.AddItems(applicants.Select(static who => new ClanMemberObject(who)));
        controller.ResetScroll();
        nobodyLabel.SetActive(applicants.Count == 0);
        // Set with each answer, so that it is up to date when the opener's callback runs on
        // closing.
        ClanPopups.Clan.MyClanApplicantRedDot = applicants.Count > 0;
    }

    public void OnClickCancel() => SceneObject.SetActive(false);

    /// <summary>The lobby's list doesn't know yet that was taken.</summary>
    protected override void OnDisable()
    {
        SceneObject.SetActive(false);
        onRefreshJoinManagementRadDot?.Invoke();
        // Opened at 20 members and last refreshed at 22, the popup asks for the list; at 20 and 20
        // it doesn't. IsAlive keeps the request from being made after the UI manager has gone.
        if (originalClanMemberMax < addClanMemberMax && UIManager.IsAlive)
            ClanInfoObject.RequestClanMemberList(clanDBId);
        // With 0 here the comparison above fails, so being disabled again without a refresh
        // between asks for nothing.
        addClanMemberMax = 0;
    }
}

public sealed class ClanApplicantScrollElement : ScrollViewElement<ClanMemberObject>
{
    [Bind] public Picture clanApplicantCharacterCard = null!;
    [Bind] public Label clanApplicantName = null!, clanApplicantAccountLV = null!, clanApplicantAccessPeriod = null!, clanMemberGameLoginPeriod = null!;
    [Bind] public ZorvButton clanApplicatApprovalButton = null!, clanApplicztRejectButton = null!;

    private long applicantAccountId;

    protected override void OnCreate()
    {
        base.OnCreate();
        // Both buttons read applicantAccountId at the click, so they follow whichever applicant
        // SetData put on this element last.
        clanApplicatApprovalButton.onClick.Add(() => ClanPopups.Clan.RequestClanPermit(applicantAccountId, true));
        clanApplicztRejectButton.onClick.Add(() => ClanPopups.Clan.RequestClanPermit(applicantAccountId, false));
    }

    public override void SetData(ClanMemberObject item)
    {
        applicantAccountId = item.AccountId;
        ClanPopups.ShowPortrait(clanApplicantCharacterCard, item.RepresentCharacterUniqueId);
        ClanPopups.ShowWritten(clanApplicantName, item.AccountNickName);
        clanApplicantAccountLV.Text = item.AccountLevel.ToString(CultureInfo.InvariantCulture);
        clanApplicantAccessPeriod.Text = ClanPopups.AccessRecord(item.GetClanMemberClanConnectionPeriod());
        clanMemberGameLoginPeriod.Text = ClanPopups.AccessRecord(item.GetClanMemberGameLoginPeriod());
    }
}
