using System.Collections;

namespace Zorv.Network;

public enum SessionState
{
    NONE = 0,
    WAITING_SERVER_RESPONSE = 1,
    RECEIVED_SERVER_RESPONSE = 2,
    FILE_NOT_FOUND = 3,
    FAILED = 4,
    SUCCESS = 5,

    /// <summary>The player chooses: again, or log out.</summary>
    CLIENT_NETWORK_NOT_REACHABLE = 6,
    SERVER_RESPONSE_ERROR = 7,

    /// <summary>The player chooses: again, or log out.</summary>
    SERVER_NOT_RESPONSE = 8,
}

/// <summary>One game call, from its place in the queue to its end. The object is reused for a later call.</summary>
public sealed class HttpGameSession : PoolableComponent
{
    private static int id;

    private HttpGameMessage? httpMessage;
    private SessionState state;
    private RequestPacket? requestPacket;
    private string url = "", bundleVersion = "";
    private float timeOut;

    public int SessionId { get; private set; }

    /// <summary>Gets the protocol, the answer's text and its bytes; tells whether the call succeeded.</summary>
    public Func<Protocol, string, byte[]?, bool>? ResponseHandler { get; set; }

    /// <summary>Whether the player may be offered another attempt.</summary>
    public Func<bool>? NetworkErrorHandler { get; set; }

    /// <summary>The player is never asked what becomes of it.</summary>
    public bool IsQuiet { get; set; }

    public Protocol Protocol => httpMessage?.Protocol ?? Protocol.None;

    /// <summary>Called each time that the call goes out.</summary>
    public Action? RequestHandler { get; set; }

    /// <summary>Of the current attempt, on the game's clock.</summary>
    public TimeSpan Elapsed { get; private set; }

    public TimeSpan TimeOut { get; private set; }

    public SessionState State
    {
        get => state;
        private set
        {
            if (state == value)
                return;
            state = value;
            if (value != SessionState.NONE)
                MessagingSystem.Instance.TriggerMessage(new SessionStateChangedMessage(this));
        }
    }

    public void Init(string url, RequestPacket request, float timeOut, string bundleVersion)
    {
        this.url = url;
        requestPacket = request;
        this.timeOut = timeOut;
        this.bundleVersion = bundleVersion;
        state = SessionState.NONE;
        httpMessage = new HttpGameMessage(url, request.Protocol, JsonService.SerializePlainObject(request), bundleVersion);
        if (timeOut > 0)
            TimeOut = TimeSpan.FromSeconds((int)timeOut);
    }

    public void Send()
    {
        if (httpMessage == null)
            return;
        Elapsed = TimeSpan.Zero;
        RequestHandler?.Invoke();
        StartRoutine(Exchange(httpMessage));
    }

    /// <summary>A state change can end this session and give its object to the next one: nothing may follow the last of them.</summary>
    private IEnumerator Exchange(HttpGameMessage message)
    {
        State = SessionState.WAITING_SERVER_RESPONSE;
        yield return message.Send();
        State = SessionState.RECEIVED_SERVER_RESPONSE;
        State = message.Error.Length > 0 ? SessionState.SERVER_RESPONSE_ERROR
            : Handle(message) ? SessionState.SUCCESS : SessionState.FAILED;
    }

    private bool Handle(HttpGameMessage message)
    {
        try
        {
            return ResponseHandler?.Invoke(message.Protocol, message.DownloadText, message.DownloadData) == true;
        }
        catch (Exception error)
        {
            Log.Error($"The answer to {message.Protocol}", error);
            // A hotel's web page, half a text: the player hears of it as of any other fault of the server.
            if (!IsQuiet && error is Newtonsoft.Json.JsonException or FormatException or ArgumentException)
                ShowServerFault();
            return false;
        }
    }

    protected override void Update()
    {
        if (state != SessionState.WAITING_SERVER_RESPONSE)
            return;
        Elapsed += new TimeSpan((long)(Time.Delta * TimeService.TicksInASecond));
        if (Elapsed <= TimeOut)
            return;
        StopAllRoutines();
        State = SessionState.SERVER_NOT_RESPONSE;
    }

    public void Resend()
    {
        httpMessage?.Stop();
        httpMessage = null;
        if (requestPacket == null)
            return;
        if (!requestPacket.Resendable)
            requestPacket.Hash = RequestPacket.CreateHash((int)requestPacket.Protocol);
        Init(url, requestPacket, timeOut, bundleVersion);
        Send();
    }

    public void HandleServerError()
    {
        var timedOut = httpMessage?.RequestState is WebCallState.ConnectionTimedOut or WebCallState.TimedOut;
        var mayRetry = NetworkErrorHandler?.Invoke() != false;
        if (timedOut)
        {
            State = mayRetry ? SessionState.CLIENT_NETWORK_NOT_REACHABLE : SessionState.FAILED;
            return;
        }
        Log.Warning($"{httpMessage?.Protocol} failed: {httpMessage?.Error}");
        State = SessionState.FAILED;
        ShowServerFault();
    }

    private static void ShowServerFault()
    {
        AssetHost.ForceTouchOn();
        NetworkHost.ShowNotice(new Notice(Notice.Localized("InternalServerError")) { Ok = AssetHost.Logout });
    }

    /// <summary>Ends a call that will never be answered, so that its caller stops waiting.</summary>
    internal void Abandon()
    {
        StopAllRoutines();
        State = SessionState.FAILED;
    }

    public override void Spawned()
    {
        Clear();
        Elapsed = TimeSpan.Zero;
        TimeOut = TimeSpan.MaxValue;
        SessionId = ++id;
    }

    public override void Despawned() => Clear();

    protected override void OnDestroy() => Clear();

    private void Clear()
    {
        httpMessage?.Dispose();
        httpMessage = null;
        requestPacket = null;
        ResponseHandler = null;
        NetworkErrorHandler = null;
        RequestHandler = null;
        IsQuiet = false;
        state = SessionState.NONE;
    }
}

/// <summary>Read it at once: the session is reused.</summary>
public sealed class SessionStateChangedMessage(HttpGameSession? session) : BaseMessage
{
    public HttpGameSession? Session { get; } = session;

    public int SessionId => Session?.SessionId ?? -1;

    public SessionState SessionState => Session?.State ?? SessionState.NONE;

    public bool IsFinished => SessionState is SessionState.FAILED or SessionState.SUCCESS;
}
