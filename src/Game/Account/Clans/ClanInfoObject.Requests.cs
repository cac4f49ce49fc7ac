namespace Zorv.Accounts;

// What the club screens ask of the server. It checks what the player may do there.
public sealed partial class ClanInfoObject
{
    public static void RequestClanLobby() => NetworkTaskManager.Request(NetworkTaskManager.CreateTask<ClanLobbyNetworkTask>());

    public static void RequestClanMemberList(long clanDBId)
    {
        var task = NetworkTaskManager.CreateTask<ClanMemberListNetworkTask>();
        task.ClanMemberDBId = clanDBId;
        NetworkTaskManager.Request(task);
    }

    public void RequestClanAutoJoin() => Ask(NetworkTaskManager.CreateTask<ClanAutoJoinNetworkTask>());

    public void RequestClanJoin(long clanDBId)
    {
        var task = NetworkTaskManager.CreateTask<ClanJoinNetworkTask>();
        task.ClanJoinDBId = clanDBId;
        Ask(task);
    }

    public void RequestClanCancelApply() => Ask(NetworkTaskManager.CreateTask<ClanCancelApplyNetworkTask>());

    public void RequestClanConfer(ClanSocialGrade clanSocialGrade, long memberAccountID)
    {
        var task = NetworkTaskManager.CreateTask<ClanConferNetworkTask>();
        task.ClanConferConferingGrade = clanSocialGrade;
        task.ClanConferMemberAccountId = memberAccountID;
        Ask(task);
    }

    public void RequestClanPermit(long applicantAccountId, bool isClanPermitPerMit)
    {
        var task = NetworkTaskManager.CreateTask<ClanPermitNetworkTask>();
        task.ClanPermitApplicantAccountId = applicantAccountId;
        task.IsClanPermitPerMit = isClanPermitPerMit;
        Ask(task);
    }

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
