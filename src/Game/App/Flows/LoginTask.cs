using System.Globalization;

namespace Zorv.App;

/// <summary>Turns a publisher's login into a session: the server's queue, the check of the account, and a named account.</summary>
public sealed partial class LoginTask : ITask
{
    public enum LoginState
    {
        Ready = 0,
        Progress = 1,
        Finished = 2,
        Failed = 3,
    }

    private LoginState loginState;

    /// <summary>A new start, a cancel and a failure end the run before. What still comes for it is dropped.</summary>
    private int run;

    /// <summary>Given while the player waits in the queue; empty otherwise.</summary>
    public string WaitingTicket { get; set; } = "";

    public bool IsLoginStarted() => loginState == LoginState.Progress;

    public bool IsLoginFinished() => loginState == LoginState.Finished;

    /// <summary>From the start of the game until the player is in it.</summary>
    public static bool IsLoginNow =>
        TaskManager.IsAlive && TaskManager.Instance.GetTask<LoginTask>() is LoginTask login && !login.IsLoginFinished();

    private static UITitle? Title => UIManager.Instance.Get<UITitle>();

    private static AccountInfo Account => ZorvAccount.Instance.AccountInfo;

    public void Initialize() => MessagingSystem.Instance.AttachListener<SessionStateChangedMessage>(HandleSessionFinishedMessage);

    public void Release()
    {
        run++;
        if (MessagingSystem.IsAlive)
            MessagingSystem.Instance.DetachListener<SessionStateChangedMessage>(HandleSessionFinishedMessage);
        // Notices that were announced during the login are asked for now.
        var flags = SessionTask.NotificationFlag;
        SessionTask.NotificationFlag = ServerNotificationFlag.None;
        SessionTask.NotificationFlag = flags;
    }

    public void StartLoginWithAccountCheckPellam(string uid, string accessToken)
    {
        if (!long.TryParse(uid, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var id) || IsLoginStarted())
        {
            // The caller holds the input lock.
            UITitle.EndWait();
            Title?.ActivateScreenEvent(true);
            UITitle.ShowFailure();
            return;
        }
        Begin();
        RequestTicket(id, accessToken);
    }

    /// <summary>Without a publisher's account: the device's own id opens the account, and there is no queue before it.</summary>
    public void StartLoginWithAccountPassCheck(string devId)
    {
        if (IsLoginStarted())
            return;
        GameConfig.Instance.Set("LastLoginDevId", devId);
        Begin();
        run++;
        Ask(new AccountPassCheckNetworkTask { DevId = devId }, RequestAccountAuth);
    }

    private void Begin()
    {
        UITitle.BeginWait();
        // Nothing of the account before may show up in this one.
        ZorvAccount.Instance.Initialize();
        loginState = LoginState.Progress;
        GameMain.UseEncryptPacket = false;
    }

    /// <summary>The server knows the player by the place in the queue.</summary>
    public void RetryLoginWithAccountCheckPellam()
    {
        loginState = LoginState.Progress;
        RequestTicket();
    }

    /// <summary>The player leaves the queue's popup. An answer under way brings only the new place.</summary>
    public void CancelWaiting()
    {
        run++;
        loginState = LoginState.Ready;
    }

    private void RequestTicket(long pellamUid = 0, string? accessToken = null)
    {
        var asked = ++run;
        NetworkTaskManager.Send(new QueuingGetTicketNetworkTask
        {
            PellamUid = pellamUid,
            PellamToken = accessToken,
            WaitingTicket = WaitingTicket,
            CustomWebAPIErrorAction = { error => asked != run || ErrorQueuingGetTicket(error) },
        }, task =>
        {
            if (asked == run && task.Response is QueuingGetTicketResponse ticket)
                HandleTicket(ticket);
            else if (asked == run)
                ReleaseUnless(false);
            else if (task.Response is QueuingGetTicketResponse late && !IsLoginStarted())
                WaitingTicket = late.WaitingTicket ?? "";
        });
    }

    private void HandleTicket(QueuingGetTicketResponse ticket)
    {
        var mustWait = string.IsNullOrEmpty(ticket.EnterTicket);
        WaitingTicket = mustWait ? ticket.WaitingTicket ?? "" : "";
        if (mustWait)
        {
            // Another login may begin meanwhile.
            loginState = LoginState.Ready;
            UITitle.EndWait();
            Title?.ShowServerWaitingConnectionPopup(Math.Max(ticket.TicketSequence - ticket.AllowedSequence, 1));
            return;
        }
        Title?.HideServerWaitingConnectionPopup();
        UITitle.BeginWait();
        var check = new AccountCheckPellamNetworkTask { EnterTicket = ticket.EnterTicket! };
        Ask(check, () =>
        {
            if (check.IsAccepted)
                RequestAccountAuth();
            else
                ReleaseUnless(false);
        });
    }

    private bool ErrorQueuingGetTicket(ErrorPacket error)
    {
        switch (error.ErrorCode)
        {
            case WebAPIErrorCode.GatewayWaitingTicketTimeOut:
                // The next attempt asks for a new place.
                WaitingTicket = "";
                UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup.InitializeWithKey("GatewayWaitingTicketTimeOut", null));
                return true;
            case WebAPIErrorCode.ClientUpdateRequire:
                Title?.ShowClientUpdateRequireAlert();
                return true;
            default:
                return false;
        }
    }

    private void RequestAccountAuth() => Ask(new AccountAuthNetworkTask(), OnAuthenticated, error =>
    {
        if (error.ErrorCode is not (WebAPIErrorCode.AccountAuthEmptyDevId or WebAPIErrorCode.AccountAuthNotCreated))
            return false;
        UITitle.EndWait();
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeWithKey("ERROR_ACCOUNT_FIND_FAIL", RequestAccountCreate));
        return true;
    });

    private void RequestAccountCreate()
    {
        UITitle.BeginWait();
        Ask(new AccountCreateNetworkTask(), () =>
        {
            PlatformServiceManager.Instance.CurrentPlatformService?.ReportUserEvent("account_create", null);
            UITitle.EndWait();
            Title?.ShowNicknamePopup(true);
        });
    }

    private void OnAuthenticated()
    {
        Title?.SetTitleUID(AssetHost.AccountServerId());
        DeviceSaveDataRepository.Instance.Get<LastConnectSaveData>().Update();
        if (Account.Nickname == "")
        {
            UITitle.EndWait();
            Title?.ShowNicknamePopup(true);
            return;
        }
        ClientSaveDataRepository.Instance.Initialize();
        if (Account.Callname == "")
            StartRequestRelayPackets();
        else
            CheckVoicePack();
    }

    /// <summary>Students say the player's name with voices of its own, one pack a name.</summary>
    private void CheckVoicePack()
    {
        var asked = run;
        TTSService.DownloadHash(hash =>
        {
            if (asked != run)
                return;
            if (!TTSService.NeedDownload(hash))
            {
                StartRequestRelayPackets();
                return;
            }
            TTSService.DownloadSize(size =>
            {
                if (asked != run)
                    return;
                if (size <= 0)
                {
                    StartRequestRelayPackets();
                    return;
                }
                UITitle.EndWait();
                UIManager.Instance.OpenAsync<UIPopup_CallNameDownConfirm>(popup => popup.EndAction = StartRequestRelayPackets,
                    refused: StartRequestRelayPackets);
            });
        });
    }

    // Names.

    public void SetAccountNickname(string nickname)
    {
        Name(new AccountNicknameNetworkTask { Nickname = nickname }, () =>
        {
            Title?.ShowNicknamePopup(false);
            UITitle.EndWait();
            Title?.ShowCallNamePopup(true);
        });
    }

    public void SetAccountCallname(string callname)
    {
        Name(new AccountCallnameNetworkTask { Callname = callname }, AuthenticateAgain);
    }

    public void SkipAccountCallname() =>
        UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
            popup.InitializeWithKey("UI_Login_Popup_CallName_Guide_Edit", AuthenticateAgain));

    /// <summary>Only a named account can go on, and the server tells it now with its names.</summary>
    private void AuthenticateAgain()
    {
        loginState = LoginState.Progress;
        Title?.ShowCallNamePopup(false);
        UITitle.BeginWait();
        RequestAccountAuth();
    }

    /// <summary>After a refusal the panel stays for another try.</summary>
    private void Name(SessionTask task, Action next)
    {
        UITitle.BeginWait();
        var asked = run;
        task.CustomWebAPIErrorAction.Add(static error =>
        {
            if (error.ErrorCode is not (WebAPIErrorCode.AccountNicknameEmptyString or WebAPIErrorCode.AccountNicknameWithInvalidString
                or WebAPIErrorCode.AccountNicknameWithInvalidLength))
                return false;
            UIManager.Instance.OpenMessagePopup("AccountNicknameWrongForm");
            return true;
        });
        NetworkTaskManager.Request(task, _ =>
        {
            if (task.IsAnswered && asked == run)
                next();
            else
                UITitle.EndWait();
        });
    }

    // Ends.

    public void Close()
    {
        TaskManager.Instance.RemoveTask<LoginTask>();
        UIManager.Instance.Close<UITitle>();
        UIManager.Instance.Close<UIPatchDownload>();
        UIManager.Instance.Close<UITitleVideoPlay>();
    }

    /// <summary>`refused` tells whether the login goes on another way.</summary>
    private void Ask(SessionTask task, Action next, Func<ErrorPacket, bool>? refused = null)
    {
        var (asked, goesOn) = (run, false);
        task.CustomWebAPIErrorAction.Add(error => goesOn = asked == run && refused?.Invoke(error) == true);
        NetworkTaskManager.Request(task, _ =>
        {
            if (asked != run)
                return;
            if (task.IsAnswered)
                next();
            else
                ReleaseUnless(goesOn);
        });
    }

    /// <summary>Whatever came in place of an answer: the player has been told.</summary>
    private void ReleaseUnless(bool goesOn)
    {
        if (!goesOn && IsLoginStarted())
            Fail();
    }

    /// <summary>The title waits for a tap again.</summary>
    private void Fail()
    {
        run++;
        loginState = LoginState.Failed;
        UITitle.EndWait();
        Title?.HideServerWaitingConnectionPopup();
        Title?.ActivateScreenEvent(true);
    }

    private bool HandleSessionFinishedMessage(BaseMessage message)
    {
        if (message is not SessionStateChangedMessage { SessionState: SessionState.FAILED } || !IsLoginStarted())
            return false;
        Fail();
        return true;
    }
}
