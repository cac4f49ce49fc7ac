/*
 * Owns the game calls from creation to their return to the pool. SendRequest queues a call and
 * only the head is ever on its way; SendQuietly sends at once, beside the queue. Sessions report
 * through SessionStateChangedMessage, and React or ReactQuietly decides what follows: lock or free
 * the screens, ask the player, or remove the call and send the next. Initialize must run before
 * anything is sent, and SetServerUrl before the calls that use the stored addresses.
 */
namespace Zorv.Network;

/// <summary>Sends game calls one at a time, in their order, and meets the player when the server can't be reached.</summary>
public sealed partial class GameSessionManager : MonoSingleton<GameSessionManager>
{
    /// <summary>
    /// Seconds, used while ConstData is not loaded. Patience multiplies it: at 3 a call may take 30
    /// seconds.
    /// </summary>
    private const float UsualTimeOut = 10;

    /// <summary>The head is under way or waits for the player; the others wait behind it.</summary>
    private readonly Queue<HttpGameSession> sessionQueue = [];
    /// <summary>Beside the queue: nothing waits for them.</summary>
    private readonly List<HttpGameSession> quietSessions = [];
    /// <summary>
    /// Inactive and never sent itself; the pool copies it for each call that finds no resting
    /// session.
    /// </summary>
    private SceneObject? sessionTemplate;

    /// <summary>What becomes of the first call; null until it can be asked.</summary>
    private Notice? question;

    public string apiUrl { get; private set; } = "";
    public string gatewayUrl { get; private set; } = "";
    public string prohibitedWordBlackListUri { get; private set; } = "";
    public string prohibitedWordWhiteListUri { get; private set; } = "";
    public string bundleVersion { get; private set; } = "";

    /// <summary>How often the usual time a server may take. One in the same process can't be out of reach, only busy.</summary>
    public static float Patience { get; set; } = 1;

    /// <summary>Seconds.</summary>
    public static float TIMEOUT =>
        Patience * (DataManager.Get<ConstData>() != null ? ConstData.CommonData.RequestTimeOut : UsualTimeOut);

    public int SessionQueueCount => sessionQueue.Count;

    /// <summary>False before the game has begun; pictures of single screens never get there.</summary>
    public bool IsInitialized => sessionTemplate != null;

    public void Initialize()
    {
        if (UIManager.IsAlive)
            NetworkScreens.Attach();
        ClientTimeWatch.SendTimeSync = static () => NetworkTaskManager.Send<NetworkTimeSyncTask>();
        MessagingSystem.Instance.AttachListener<SessionStateChangedMessage>(HandleSessionStateChanged);
        if (sessionTemplate == null)
        {
            sessionTemplate = new SceneObject("HttpGameSession", Transform);
            sessionTemplate.SetActive(false);
            sessionTemplate.AddComponent<HttpGameSession>();
        }
        CreateChat();
    }

    public bool SetServerUrl(string connectionGroup)
    {
        // An unknown group returns false and leaves the former addresses in place.
        if (NetworkHost.FindConnectionGroup(connectionGroup) is not ServerInfoConnectionGroupData group)
            return false;
        apiUrl = group.ApiUrl ?? "";
        gatewayUrl = group.GatewayUrl ?? "";
        bundleVersion = group.BundleVersion ?? "";
        prohibitedWordBlackListUri = group.ProhibitedWordBlackListUri ?? "";
        prohibitedWordWhiteListUri = group.ProhibitedWordWhiteListUri ?? "";
        return true;
    }

    public void DownloadProhibitedWord() =>
        ProhibitedWordDownLoadService.DownloadProhibitedWord(prohibitedWordBlackListUri, prohibitedWordWhiteListUri);

    public int SendRequestApi(RequestPacket request, Func<Protocol, string, byte[]?, bool> responseHandler, Func<bool>? errorHandler,
        Action? requestHandler) =>
        SendRequest(request, responseHandler, errorHandler, apiUrl, bundleVersion, requestHandler);

    public int SendRequestGateway(RequestPacket request, Func<Protocol, string, byte[]?, bool> responseHandler, Func<bool>? errorHandler,
        Action? requestHandler) =>
        SendRequest(request, responseHandler, errorHandler, gatewayUrl, bundleVersion, requestHandler);

    /// <summary>The new session's id.</summary>
    public int SendRequest(RequestPacket request, Func<Protocol, string, byte[]?, bool> responseHandler, Func<bool>? errorHandler,
        string url, string bundleVersion, Action? requestHandler)
    {
        // The handlers can be set after creation because nothing goes out before Send.
        var session = CreateSession(request, responseHandler, url, bundleVersion);
        session.NetworkErrorHandler = errorHandler;
        session.RequestHandler = requestHandler;
        if (!sessionQueue.TryPeek(out var head) || !IsWaitingForPlayer(head.SessionId))
            NetworkHost.SetBusy(true);
        // Nothing moves before the player has answered, so the buttons stay free; another popup may have taken the question's place.
        else if (question != null)
            NetworkHost.ShowNotice(question);
        // A handler may send a new call while its own is still the head. The count is then two, so
        // the new one waits until RemoveSession sends it.
        sessionQueue.Enqueue(session);
        // Read before Send, because a session that ends is reused and gets a new id when it is
        // next handed out.
        var id = session.SessionId;
        if (sessionQueue.Count == 1)
            session.Send();
        return id;
    }

    /// <summary>Locks nothing, asks nothing, and leaves a line in the log when it fails.</summary>
    public int SendQuietly(RequestPacket request, Func<Protocol, string, byte[]?, bool> responseHandler)
    {
        var session = CreateSession(request, responseHandler, apiUrl, bundleVersion);
        session.IsQuiet = true;
        // Listed before Send, so that an early end finds the session here and returns it to the
        // pool.
        quietSessions.Add(session);
        var id = session.SessionId;
        session.Send();
        return id;
    }

    private HttpGameSession CreateSession(RequestPacket request, Func<Protocol, string, byte[]?, bool> responseHandler, string url,
        string bundleVersion)
    {
        if (sessionTemplate == null)
            throw new InvalidOperationException("The session manager was not initialised.");
        // Game life cycle, so a scene change does not destroy a call under way. Spawning also
        // clears what the last call left and gives a new id, so the fields must be filled
        // afterwards.
        var session = TemplatePoolingSingletonComponent.Instance.Spawn(sessionTemplate,
            SceneObjectLifecycle.Game)!.GetComponent<HttpGameSession>()!;
        session.Transform.SetParent(Transform);
        session.ResponseHandler = responseHandler;
        // The session cuts the limit to whole seconds, 12.5 becoming 12, and a limit of zero or
        // less leaves it without one.
        session.Init(url, request, TIMEOUT, bundleVersion);
        return session;
    }

    private bool HandleSessionStateChanged(BaseMessage message)
    {
        if (message is not SessionStateChangedMessage { Session: HttpGameSession session })
            return false;
        if (session.IsQuiet)
            ReactQuietly(session);
        else
            React(session);
        return true;
    }

    /// <summary>
    /// Abandon sets the state to FAILED, which comes back here as a new message and takes the
    /// second branch. Remove is true only once for a session, so it is not despawned twice.
    /// </summary>
    private void ReactQuietly(HttpGameSession session)
    {
        if (session.State is SessionState.SERVER_NOT_RESPONSE or SessionState.SERVER_RESPONSE_ERROR)
        {
            Log.Warning($"The server never heard of {session.Protocol}.");
            session.Abandon();
        }
        else if (session.State is SessionState.FAILED or SessionState.SUCCESS && quietSessions.Remove(session))
        {
            TemplatePoolingSingletonComponent.Instance.Despawn(session.SceneObject);
        }
    }

    /// <summary>
    /// Some cases change the state again, which brings another message: HandleServerError moves on
    /// to FAILED or to the question for the player.
    /// </summary>
    private void React(HttpGameSession session)
    {
        switch (session.State)
        {
            case SessionState.WAITING_SERVER_RESPONSE:
                NetworkHost.SetBusy(true);
                break;
            case SessionState.RECEIVED_SERVER_RESPONSE:
                ReleaseInput();
                break;
            case SessionState.FAILED or SessionState.SUCCESS:
                RemoveSession(session.SessionId);
                break;
            case SessionState.CLIENT_NETWORK_NOT_REACHABLE or SessionState.SERVER_NOT_RESPONSE:
                ReleaseInput();
                HandleClientNetworkNotReachable(session);
                break;
            case SessionState.SERVER_RESPONSE_ERROR:
                ReleaseInput();
                session.HandleServerError();
                break;
        }
    }

    /// <summary>While others wait, the screens stay locked.</summary>
    private void ReleaseInput()
    {
        // The head is still queued when its answer arrives, so a count of one means that nothing
        // waits behind it. With two, the lock stays on for the next call.
        if (sessionQueue.Count <= 1)
            NetworkHost.SetBusy(false);
    }

    public void RemoveSession(int sessionId)
    {
        // Only the head can be removed. Any other id is ignored, which also keeps sessions
        // abandoned by Abandon from setting off the next call.
        if (!sessionQueue.TryPeek(out var head) || head.SessionId != sessionId)
            return;
        sessionQueue.Dequeue();
        TemplatePoolingSingletonComponent.Instance.Despawn(head.SceneObject);
        // The next call's time starts in Send, so waiting in the queue does not use up its limit.
        if (sessionQueue.TryPeek(out var next))
            next.Send();
    }

    private void HandleClientNetworkNotReachable(HttpGameSession session)
    {
        var id = session.SessionId;
        // Until the status has been fetched there is no question, so SendRequest has none to show
        // again, and the screens stay locked meanwhile.
        question = null;
        NetworkHost.SetBusy(true);
        NetworkHost.DownloadManagementData(data =>
        {
            // A logout has given the screens back already, and the next login may hold them.
            if (!IsWaitingForPlayer(id))
                return;
            NetworkHost.SetBusy(false);
            AssetHost.ForceTouchOn();
            question = data is { ServerStatus: not ServerStatus.Open }
                ? new Notice(MaintenanceText.Of(data.Maintenance)) { Ok = AssetHost.Logout }
                : new Notice(Notice.Localized("Popup_ReconnectOrLogout_Message"))
                {
                    OkLabel = Notice.Localized("Popup_ReconnectOrLogout_Reconnect"),
                    Ok = () =>
                    {
                        // Checked again at the press: the popup may outlive its call, and another
                        // session may be the head by then. Resend keeps the id, so the call keeps
                        // its place in the queue.
                        if (IsWaitingForPlayer(id))
                            sessionQueue.Peek().Resend();
                    },
                    CancelLabel = Notice.Localized("Popup_ReconnectOrLogout_Logout"),
                    Cancel = AssetHost.Logout,
                };
            NetworkHost.ShowNotice(question);
        });
    }

    /// <summary>
    /// True only for the head, and only in the two states in which the player chooses between
    /// another attempt and logout.
    /// </summary>
    private bool IsWaitingForPlayer(int sessionId) => sessionQueue.TryPeek(out var head) && head.SessionId == sessionId
        && head.State is SessionState.CLIENT_NETWORK_NOT_REACHABLE or SessionState.SERVER_NOT_RESPONSE;

    /// <summary>For the logout, which also takes away a notice that is still open.</summary>
    public void ClearAllSession()
    {
        Abandon(0);
        ManagementDataRepository.Instance.IsAlreadyOpenMaintenanacePopup = false;
        NetworkHost.SetBusy(false);
    }

    /// <summary>
    /// For three queued calls, the first goes on and the other two fail.
    /// </summary>
    public void ClearAllSessionWithoutCurrent() => Abandon(1);

    /// <summary>Callers that wait for such a call learn that it failed.</summary>
    private void Abandon(int kept)
    {
        // A copy is walked because each Abandon takes its session out of quietSessions through
        // ReactQuietly.
        foreach (var session in quietSessions.ToArray())
            session.Abandon();
        var sessions = sessionQueue.ToList();
        // The queue is rebuilt before any session is abandoned. Were they still queued, the first
        // FAILED message would make RemoveSession send the next call.
        sessionQueue.Clear();
        foreach (var session in sessions.Take(kept))
            sessionQueue.Enqueue(session);
        foreach (var session in sessions.Skip(kept))
        {
            session.Abandon();
            // RemoveSession did not find these sessions, so they were not returned to the pool and
            // are destroyed instead.
            Destroy(session.SceneObject);
        }
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (MessagingSystem.IsAlive)
            MessagingSystem.Instance.DetachListener<SessionStateChangedMessage>(HandleSessionStateChanged);
    }
}
