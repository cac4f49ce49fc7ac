using System.Globalization;

namespace Zorv.App;

/// Turns a publisher's login into a session: the server's queue, the check of the account, and the account itself.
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

    /// Given while the player waits in the queue; empty otherwise.
    public string WaitingTicket { get; set; } = "";

    public bool IsLoginStarted() => loginState == LoginState.Progress;

    public bool IsLoginFinished() => loginState == LoginState.Finished;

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
        (Account.SessionKey, loginState, GameMain.UseEncryptPacket) = (null, LoginState.Progress, false);
        RequestTicket(new QueuingGetTicketRequest { PellamUID = id, PellamToken = accessToken });
    }

    public void RetryLoginWithAccountCheckPellam() => RequestTicket(new QueuingGetTicketRequest());

    private void RequestTicket(QueuingGetTicketRequest request)
    {
        (request.ClientVersion, request.WaitingTicket) = (Entry.Version, WaitingTicket);
        NetworkSender.SendRequestGateway(request, HandleTicket, null, null);
    }

    private bool HandleTicket(Protocol protocol, string text, byte[]? bytes)
    {
        var (answered, packet) = NetworkService.ParseReceivedString(text);
        if (answered != Protocol.Queuing_GetTicket)
        {
            Fail(JsonService.DeserializePlainObject<ErrorPacket>(packet));
            return true;
        }
        var ticket = JsonService.DeserializePlainObject<QueuingGetTicketResponse>(packet)!;
        WaitingTicket = ticket.EnterTicket == "" ? ticket.WaitingTicket : "";
        if (ticket.EnterTicket == "")
        {
            UITitle.EndWait();
            loginState = LoginState.Ready;
            Title?.ActivateScreenEvent(true);
            UIManager.Instance.OpenMessagePopup("GatewayWaitingTicketTimeOut");
            return true;
        }
        Ask<AccountCheckPellamRequest, AccountCheckPellamResponse>(new() { EnterTicket = ticket.EnterTicket }, answer =>
        {
            (Account.SessionKey, GameMain.UseEncryptPacket) = (answer.SessionKey, answer.UseEncryptPacket);
            RequestAccountAuth();
        });
        return true;
    }

    private void RequestAccountAuth()
    {
        if (Account.SessionKey is { AccountServerId: 0 })
        {
            UITitle.EndWait();
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup!.InitializeWithKey("ERROR_ACCOUNT_FIND_FAIL", RequestAccountCreate));
            return;
        }
        Ask<AccountAuthRequest, AccountAuthResponse>(new(), OnAuthenticated);
    }

    private void RequestAccountCreate()
    {
        UITitle.BeginWait();
        Ask<AccountCreateRequest, AccountCreateResponse>(new(), answer =>
        {
            Account.SessionKey = answer.SessionKey;
            PlatformServiceManager.Instance.CurrentPlatformService?.ReportUserEvent("account_create", null);
            RequestAccountAuth();
        });
    }

    private void OnAuthenticated(AccountAuthResponse answer)
    {
        ClientTimeWatch.Instance.SyncServerTimeTicks(answer.ServerTimeTicks);
        (Account.Nickname, Account.Level, Account.EncryptedUID) = (answer.AccountDB?.Nickname ?? "", answer.AccountDB?.Level ?? 1, answer.EncryptedUID ?? "");
        Account.LinkRewardDate = answer.AccountDB?.LinkRewardDate;
        Title?.SetTitleUID(AssetHost.AccountServerId());
        GameConfig.Instance.SetLastLoginName($"{AssetHost.AccountServerId()}");
        GameConfig.Instance.SaveLocal();
        DeviceSaveDataRepository.Instance.Get<LastConnectSaveData>().Update();
        UITitle.EndWait();
        if (Account.Nickname == "" && Title is { } title)
            title.ShowNicknamePopup(true);
        else
            OnNamed();
    }

    public void SetAccountNickname(string nickname)
    {
        UITitle.BeginWait();
        var request = NetworkTaskManager.RequestCommon<AccountNicknameRequest, AccountNicknameResponse>(new() { Nickname = nickname }, answer =>
        {
            UITitle.EndWait();
            Account.Nickname = answer.AccountDB?.Nickname ?? nickname;
            Title?.ShowNicknamePopup(false);
            OnNamed();
        });
        // The panel stays for another try.
        request.CustomWebAPIErrorAction.Add(static _ =>
        {
            UITitle.EndWait();
            return false;
        });
    }

    private void OnNamed()
    {
        ClientSaveDataRepository.Instance.Initialize();
        loginState = LoginState.Finished;
        OnLoginFinish();
    }

    /// Into the lobby; a client that has none yet stays at its title.
    private static void OnLoginFinish()
    {
        if (AssetLoader.Source.Find("ui/uilobby") != null)
        {
            GameMain.EndPatchDownload = true;
            UIManager.Instance.OpenAsync("UILobby", null, static _ => TaskManager.Instance.GetTask<LoginTask>()?.Close());
            return;
        }
        Title?.loginGroup.SceneObject.SetActive(false);
        UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup!.Initialize(string.Format(ScreenLooks.Localize("UI_Title_Welcome"), Account.Nickname), static () => Title?.ActivateScreenEvent(true)));
    }

    public void Close()
    {
        TaskManager.Instance.RemoveTask<LoginTask>();
        UIManager.Instance.Close<UITitle>();
        UIManager.Instance.Close<UIPatchDownload>();
        UIManager.Instance.Close<UITitleVideoPlay>();
    }

    private void Ask<TRequest, TResponse>(TRequest request, Action<TResponse> next) where TRequest : RequestPacket where TResponse : ResponsePacket =>
        NetworkTaskManager.RequestCommon(request, next).CustomWebAPIErrorAction.Add(_ =>
        {
            Release(LoginState.Failed);
            return false;
        });

    /// The title waits for a tap again.
    private void Release(LoginState state)
    {
        loginState = state;
        UITitle.EndWait();
        Title?.ActivateScreenEvent(true);
    }

    private void Fail(ErrorPacket? error)
    {
        Release(LoginState.Failed);
        if (error?.ErrorCode == WebAPIErrorCode.ClientUpdateRequire)
            Title?.ShowClientUpdateRequireAlert();
        else
            UITitle.ShowFailure();
    }

    private bool HandleSessionFinishedMessage(BaseMessage message)
    {
        if (message is not SessionStateChangedMessage { SessionState: SessionState.FAILED } || !IsLoginStarted())
            return false;
        Release(LoginState.Failed);
        return true;
    }
}
