using System.Globalization;

namespace Zorv.App;

/// <summary>Turns a publisher's login into a session: the server's queue, the check of the account, and the account itself.</summary>
public sealed class LoginTask : ITask
{
    public enum LoginState
    {
        Ready = 0,
        Progress = 1,
        Finished = 2,
        Failed = 3,
    }

    private LoginState loginState;

    /// <summary>Given while the player waits in the queue; empty otherwise.</summary>
    public string WaitingTicket { get; set; } = "";

    public bool IsLoginStarted() => loginState == LoginState.Progress;

    public bool IsLoginFinished() => loginState == LoginState.Finished;

    /// <summary>From the start of the game until the player is in it.</summary>
    public static bool IsLoginNow => TaskManager.IsAlive && TaskManager.Instance.GetTask<LoginTask>() is { } login && !login.IsLoginFinished();

    private static UITitle? Title => UIManager.Instance.Get<UITitle>();

    private static AccountInfo Account => ZorvAccount.Instance.AccountInfo;

    public void Initialize() => MessagingSystem.Instance.AttachListener<SessionStateChangedMessage>(HandleSessionFinishedMessage);

    public void Release()
    {
        if (MessagingSystem.IsAlive)
            MessagingSystem.Instance.DetachListener<SessionStateChangedMessage>(HandleSessionFinishedMessage);
    }

    public void StartLoginWithAccountCheckPellam(string uid, string accessToken)
    {
        if (!long.TryParse(uid, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var id) || IsLoginStarted())
        {
            // Whoever asked holds the input lock.
            UITitle.EndWait();
            Title?.ActivateScreenEvent(true);
            UITitle.ShowFailure();
            return;
        }
        UITitle.BeginWait();
        // Nothing of the account before may show up in this one.
        ZorvAccount.Instance.Initialize();
        (loginState, GameMain.UseEncryptPacket) = (LoginState.Progress, false);
        RequestTicket(id, accessToken);
    }

    /// <summary>The server knows the player by the place in the queue.</summary>
    public void RetryLoginWithAccountCheckPellam()
    {
        loginState = LoginState.Progress;
        RequestTicket();
    }

    private void RequestTicket(long pellamUid = 0, string? accessToken = null)
    {
        var task = NetworkTaskManager.CreateTask<QueuingGetTicketNetworkTask>();
        (task.PellamUid, task.PellamToken, task.WaitingTicket) = (pellamUid, accessToken, WaitingTicket);
        task.CustomWebAPIErrorAction.Add(ErrorQueuingGetTicket);
        NetworkTaskManager.Request(task, _ =>
        {
            ReleaseUnless(task.IsAnswered);
            if (task.Response is { } ticket)
                HandleTicket(ticket);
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
        var check = NetworkTaskManager.CreateTask<AccountCheckPellamNetworkTask>();
        check.EnterTicket = ticket.EnterTicket!;
        Run(check, () =>
        {
            if (Account.SessionKey != null)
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
                ShowQueueTimeOut();
                return true;
            case WebAPIErrorCode.ClientUpdateRequire:
                Title?.ShowClientUpdateRequireAlert();
                return true;
            default:
                return false;
        }
    }

    private static void ShowQueueTimeOut() => UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup.InitializeWithKey("GatewayWaitingTicketTimeOut", null));

    private void RequestAccountAuth()
    {
        if (Account.SessionKey is { AccountServerId: 0 })
            AskToCreate();
        else
            Run(NetworkTaskManager.CreateTask<AccountAuthNetworkTask>(), OnAuthenticated, error =>
            {
                // Some servers know only now whether there is an account.
                if (error.ErrorCode is not (WebAPIErrorCode.AccountAuthEmptyDevId or WebAPIErrorCode.AccountAuthNotCreated))
                    return false;
                AskToCreate();
                return true;
            });
    }

    private void AskToCreate()
    {
        UITitle.EndWait();
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeWithKey("ERROR_ACCOUNT_FIND_FAIL", RequestAccountCreate));
    }

    private void RequestAccountCreate()
    {
        UITitle.BeginWait();
        Run(NetworkTaskManager.CreateTask<AccountCreateNetworkTask>(), () =>
        {
            PlatformServiceManager.Instance.CurrentPlatformService?.ReportUserEvent("account_create", null);
            RequestAccountAuth();
        });
    }

    private void OnAuthenticated()
    {
        Title?.SetTitleUID(AssetHost.AccountServerId());
        RememberAccount($"{AssetHost.AccountServerId()}");
        DeviceSaveDataRepository.Instance.Get<LastConnectSaveData>().Update();
        UITitle.EndWait();
        if (Account.Nickname == "" && Title is { } title)
            title.ShowNicknamePopup(true);
        else
            OnNamed();
    }

    /// <summary>Another account than the last one begins with the usual settings, on the same server.</summary>
    private static void RememberAccount(string account)
    {
        var config = GameConfig.Instance;
        if (config.FindLastLoginName() == account)
            return;
        var server = config.FindLastServer();
        config.LoadDefault();
        config.SetLastServer(server);
        config.SetLastLoginName(account);
        config.SaveLocal();
    }

    public void SetAccountNickname(string nickname)
    {
        UITitle.BeginWait();
        var task = NetworkTaskManager.CreateTask<AccountNicknameNetworkTask>();
        task.Nickname = nickname;
        task.CustomWebAPIErrorAction.Add(static _ =>
        {
            UIManager.Instance.OpenMessagePopup("AccountNicknameWrongForm");
            return true;
        });
        NetworkTaskManager.Request(task, _ =>
        {
            if (!task.IsAnswered)
            {
                // The panel stays for another try.
                UITitle.EndWait();
                return;
            }
            Title?.ShowNicknamePopup(false);
            OnNamed();
        });
    }

    private void OnNamed()
    {
        ClientSaveDataRepository.Instance.Initialize();
        loginState = LoginState.Progress;
        UITitle.BeginWait();
        // The next one that ends is sent with all that the client knows of, so it must know them.
        if (TaskManager.Instance.GetTask<TutorialTask>() is { } tutorials)
            tutorials.SyncTutorialCompletionIds(RequestAccount);
        else
            RequestAccount();
    }

    /// <summary>Everything that the player has.</summary>
    private void RequestAccount()
    {
        if (IsLoginStarted())
            Run(NetworkTaskManager.CreateTask<AccountLoginSyncNoPartNetworkTask>(), OnLoginFinish);
    }

    /// <summary>Into the lobby; a client that has none yet stays at its title.</summary>
    private void OnLoginFinish()
    {
        // Meanwhile the session may have failed, and the player was told.
        if (!IsLoginStarted())
            return;
        UITitle.EndWait();
        ZorvAccount.Instance.OpenCondition.Initialize();
        loginState = LoginState.Finished;
        TaskManager.Instance.GetTask<ToastTask>()?.RequestNoticeToast(isDelayed: false);
        if (AssetLoader.Source.Find("ui/uilobby") != null)
        {
            GameMain.EndPatchDownload = true;
            UIManager.Instance.OpenAsync(nameof(UILobby), null, static _ => TaskManager.Instance.GetTask<LoginTask>()?.Close());
            return;
        }
        // Another notice may take the greeting's place, so nothing may depend on its button.
        Title?.ActivateScreenEvent(true);
        UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup.Initialize(string.Format(ScreenLooks.Localize("UI_Title_Welcome"), Label.Unmarked(Account.Nickname)), null));
    }

    public void Close()
    {
        TaskManager.Instance.RemoveTask<LoginTask>();
        UIManager.Instance.Close<UITitle>();
        UIManager.Instance.Close<UIPatchDownload>();
        UIManager.Instance.Close<UITitleVideoPlay>();
    }

    /// <summary>`refused` tells whether the login goes on another way.</summary>
    private void Run<TRequest, TResponse>(SessionTask<TRequest, TResponse> task, Action next, Func<ErrorPacket, bool>? refused = null)
        where TRequest : RequestPacket where TResponse : ResponsePacket, new()
    {
        var goesOn = false;
        task.CustomWebAPIErrorAction.Add(error => goesOn = refused?.Invoke(error) == true);
        NetworkTaskManager.Request(task, _ =>
        {
            if (task.IsAnswered)
                next();
            else
                ReleaseUnless(goesOn);
        });
    }

    /// <summary>Whatever came in place of an answer, and whoever told the player.</summary>
    private void ReleaseUnless(bool goesOn)
    {
        if (!goesOn && IsLoginStarted())
            Release(LoginState.Failed);
    }

    /// <summary>The title waits for a tap again.</summary>
    private void Release(LoginState state)
    {
        loginState = state;
        UITitle.EndWait();
        Title?.HideServerWaitingConnectionPopup();
        Title?.ActivateScreenEvent(true);
    }

    private bool HandleSessionFinishedMessage(BaseMessage message)
    {
        if (message is not SessionStateChangedMessage { SessionState: SessionState.FAILED } || !IsLoginStarted())
            return false;
        Release(LoginState.Failed);
        return true;
    }
}
