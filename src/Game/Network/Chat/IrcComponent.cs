/*
 * Carries a chat connection from start to end and brings what happens on other threads to the
 * game's own loop. Initialize makes the client and has to come before Connect, whose routine opens
 * the connection with retries, registers and waits for the welcome; Join then picks a channel and
 * listens to it. State changes and messages gather in two collections under one lock. Update
 * empties both on each frame, states before messages, while Initialize and Disconnect publish
 * their states at once.
 */
using System.Collections;
using System.Net.Sockets;

namespace Zorv.Network;

public enum IrcState
{
    None = 0,
    Initialized = 1,
    /// <summary>
    /// The connection is open but the server has not welcomed the user yet; that comes with
    /// Registered.
    /// </summary>
    Connected = 2,
    ConnectFailed = 3,
    Disconnected = 4,
    Registered = 5,
    Kicked = 6,
}

/// <summary>
/// Takes the state when it is made, so a message that waits in the queue still tells of its own
/// change after the component has moved on.
/// </summary>
public sealed class IrcStateChangedMessage(IrcComponent? component) : BaseMessage
{
    public IrcState IrcState { get; } = component == null ? IrcState.None : component.State;
}

public sealed class IrcReceivedMessage(IrcMessage message) : BaseMessage
{
    public IrcMessage Message => message;

    public IrcMessageType MessageType => message.MessageType;
}

/// <summary>The club's chat: hands over to the main thread what the connection's own thread hears.</summary>
public sealed class IrcComponent : Behaviour
{
    /// <summary>
    /// Attempts in all, the first included.
    /// </summary>
    private const int retryCount = 3;

    /// <summary>A server that takes the connection and then says nothing.</summary>
    private const float WelcomeSeconds = 10;

    /// <summary>Guards what both threads touch.</summary>
    private readonly Lock gate = new();
    private readonly Queue<IrcStateChangedMessage> stateChanges = [];
    /// <summary>
    /// Replaced by a new list rather than cleared, so a reader that took the old one has it to
    /// itself.
    /// </summary>
    private List<IrcMessage> receivedMessages = [];
    private IrcUser? me;
    private IrcClient? client;
    private Channel? activeChannel;
    private IrcState state;

    /// <summary>
    /// Set from the main thread and from the client's events. A repeated value is dropped, so
    /// listeners hear of changes only, and None is stored without being announced.
    /// </summary>
    public IrcState State
    {
        get => state;
        private set
        {
            lock (gate)
            {
                if (state == value)
                    return;
                // Has to be stored first: the message below reads it back through the component.
                state = value;
                if (value != IrcState.None)
                    stateChanges.Enqueue(new IrcStateChangedMessage(this));
            }
        }
    }

    public bool IsInitialized => client != null;

    /// <summary>
    /// Asks the client itself, so it can turn false while State still says Registered; Update looks
    /// for just that.
    /// </summary>
    public bool IsConnected => client is { IsConnected: true };

    public long CharacterId => me?.CharacterId ?? IrcUser.UnknownCharacter;

    public IrcUserList? Users => activeChannel?.Users;

    public string EndPointDebugText => client == null ? "" : $"{client.Server}:{client.Port}";

    /// <summary>
    /// The own user is made last because its nick comes from the client.
    /// </summary>
    public void Initialize(IrcServerConfig config, long accountId, string accountNickname, long characterId)
    {
        client = new IrcClient(config.HostAddress ?? "", config.Port, accountId, accountNickname, config.Password);
        State = IrcState.Initialized;
        PublishStates();
        me = new IrcUser(client.Nickname, characterId, accountNickname);
    }

    public void Connect()
    {
        if (!IsConnected)
            StartRoutine(Co_Connect());
    }

    /// <summary>
    /// The routine keeps the client it began with. When Initialize has put another in its place,
    /// the comparison after each wait ends the old routine before it can touch the new one's state.
    /// </summary>
    private IEnumerator Co_Connect()
    {
        if (client is not IrcClient own)
            yield break;
        for (var attempt = 1; ; attempt++)
        {
            // Connecting blocks its thread, so it runs on the pool while the routine waits.
            var connecting = Task.Run(own.Connect);
            yield return connecting;
            // The room was left meanwhile, and perhaps another one is being entered.
            if (client != own || State == IrcState.Disconnected)
                yield break;
            // A false result and an exception inside the task both count as a failed attempt.
            if (connecting is { IsCompletedSuccessfully: true, Result: true })
                break;
            // The pause grows with each failure: 2, 4 and 6 seconds. The last comes before
            // ConnectFailed too, so three failures cost 12 seconds of waiting besides the attempts
            // themselves.
            yield return new WaitRealSeconds(2 * attempt);
            if (client != own || State == IrcState.Disconnected)
                yield break;
            if (attempt < retryCount)
                continue;
            State = IrcState.ConnectFailed;
            yield break;
        }
        // Set before the handlers are hooked and the registration is sent. Set later, it could
        // overwrite the Registered of a quick welcome, and the loop below would wait until it
        // reported a failure.
        State = IrcState.Connected;
        own.Welcomed += HandleWelcomed;
        own.ConnectionRefused += HandleRefused;
        try
        {
            own.Register();
        }
        catch (Exception error) when (error is IOException or SocketException)
        {
            // Also keeps the loop below from starting, as it runs only while the state is
            // Connected.
            State = IrcState.ConnectFailed;
        }
        // Ends as soon as a handler changes the state; silence ends it after ten seconds as
        // ConnectFailed.
        for (var end = Time.UnscaledNow + WelcomeSeconds; State == IrcState.Connected;)
        {
            yield return null;
            if (client != own)
                yield break;
            if (Time.UnscaledNow > end && State == IrcState.Connected)
                State = IrcState.ConnectFailed;
        }
    }

    private void HandleWelcomed(object? sender, EventArgs nothing) => State = IrcState.Registered;

    private void HandleRefused(object? sender, EventArgs nothing) => State = IrcState.ConnectFailed;

    /// <summary>
    /// The client object stays, so IsInitialized remains true. After the reason Disconnected, a new
    /// Initialize must come before the next Connect, since the routine gives up after one attempt
    /// when it finds that state.
    /// </summary>
    public void Disconnect(IrcState reason)
    {
        if (client != null)
        {
            client.Close();
            client.Welcomed -= HandleWelcomed;
            client.ConnectionRefused -= HandleRefused;
        }
        activeChannel = null;
        // What was not shown by now belongs to the room that was left.
        lock (gate)
            receivedMessages = [];
        State = reason;
        PublishStates();
    }

    /// <summary>
    /// Takes a channel the client already knows, or creates it. Without a client there is none, and
    /// it throws.
    /// </summary>
    public void Join(string channelName)
    {
        activeChannel = client != null && client.TryGetChannel(channelName, out var known) ? known : client?.CreateChannel(channelName, "");
        if (activeChannel == null)
            throw new ArgumentException("There is no such channel.", nameof(channelName));
        // Removing before adding keeps a second Join of the same channel from delivering each
        // message twice. Both handlers are in place before the join is sent, so nothing that
        // answers it is missed.
        activeChannel.MessageReceived -= HandleMessage;
        activeChannel.MessageReceived += HandleMessage;
        activeChannel.Kicked -= HandleKicked;
        activeChannel.Kicked += HandleKicked;
        activeChannel.Join();
    }

    private void HandleMessage(object? sender, IrcMessage message)
    {
        lock (gate)
            receivedMessages.Add(message);
    }

    private void HandleKicked(object? sender, KickEventArgs kick)
    {
        // Others may be kicked as well; only the own account's kick changes the state.
        if (kick.AccountId == client?.AccountId)
            State = IrcState.Kicked;
    }

    /// <summary>False without a room to say it in.</summary>
    public bool SendChat(string message) => Send(new IrcJsonMessage(message, ServerClock.Now.Ticks));

    public bool SendSticker(long stickerId) =>
        Send(new IrcJsonMessage("", ServerClock.Now.Ticks) { MessageType = IrcMessageType.Sticker, StickerId = stickerId });

    /// <summary>The server does not send it back, so the own line joins the others here, once it is on its way.</summary>
    private bool Send(IrcJsonMessage body)
    {
        if (activeChannel == null || me == null || !IsConnected)
            return false;
        // The receiving side copies these two from the body into its user, so they travel with
        // each message.
        body.CharacterId = CharacterId;
        body.AccountNickname = me.AccountNickname;
        activeChannel.Say(JsonService.Serialize(body));
        HandleMessage(this, new IrcMessage(me, body) { IsSaidHere = true });
        return true;
    }

    /// <summary>
    /// Sends the text without a JSON body and, unlike Send, does not add it to the messages shown
    /// here.
    /// </summary>
    public bool SendRawMessage(string message)
    {
        if (!IsConnected)
            return false;
        activeChannel?.Say(message);
        return activeChannel != null;
    }

    protected override void Update()
    {
        // The server may end it without a word.
        if (State == IrcState.Registered && !IsConnected)
            State = IrcState.ConnectFailed;
        PublishStates();
        List<IrcMessage> messages;
        lock (gate)
        {
            if (receivedMessages.Count == 0)
                return;
            // Swapped under the lock and worked through outside it, so the connection's thread
            // need not wait for the listeners.
            messages = receivedMessages;
            receivedMessages = [];
        }
        // What was said at one moment stays in its order.
        foreach (var message in messages.Order(Comparer<IrcMessage>.Create(IrcMessage.CompareByMessageTypeNoticeLater)))
            MessagingSystem.Instance.TriggerMessage(new IrcReceivedMessage(message));
    }

    /// <summary>
    /// Empties the queue in the order in which the changes happened.
    /// </summary>
    private void PublishStates()
    {
        lock (gate)
            while (stateChanges.TryDequeue(out var change))
                MessagingSystem.Instance.QueueMessage(change);
    }

    protected override void OnDestroy()
    {
        if (IsConnected)
            client!.Close();
    }
}
