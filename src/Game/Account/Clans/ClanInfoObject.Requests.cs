namespace Zorv.Accounts;

// What the club screens ask of the server. It checks what the player may do there.
public sealed partial class ClanInfoObject
{
    public static void RequestClanLobby() => NetworkTaskManager.Send<ClanLobbyNetworkTask>();

    public static void RequestClanMemberList(long clanDBId) =>
        NetworkTaskManager.Send(new ClanMemberListNetworkTask { ClanMemberDBId = clanDBId });

    public void RequestClanAutoJoin() => Ask(new ClanAutoJoinNetworkTask());

    public void RequestClanJoin(long clanDBId) => Ask(new ClanJoinNetworkTask { ClanJoinDBId = clanDBId });

    public void RequestClanCancelApply() => Ask(new ClanCancelApplyNetworkTask());

    public void RequestClanConfer(ClanSocialGrade clanSocialGrade, long memberAccountID) =>
        Ask(new ClanConferNetworkTask { ClanConferConferingGrade = clanSocialGrade, ClanConferMemberAccountId = memberAccountID });

    public void RequestClanPermit(long applicantAccountId, bool isClanPermitPerMit) =>
        Ask(new ClanPermitNetworkTask { ClanPermitApplicantAccountId = applicantAccountId, IsClanPermitPerMit = isClanPermitPerMit });

    private static void Ask(SessionTask task)
    {
        task.CustomWebAPIErrorAction.Add(static error => ShowErrorCodePopupCheck(error.ErrorCode));
        NetworkTaskManager.Request(task);
    }

    /// <summary>True for what has a message of its own. The first code's name tells nothing: it says that the club is full.</summary>
    public static bool ShowErrorCodePopupCheck(WebAPIErrorCode errorCode)
    {
        var key = errorCode switch
        {
            WebAPIErrorCode.CouchbaseRollBackFailed => "ClanMemberExceedCapacity",
            WebAPIErrorCode.ClanBusy => "ClanBusy",
            _ => "",
        };
        if (key.Length > 0)
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeWithKey(key, null));
        return key.Length > 0;
    }
}
