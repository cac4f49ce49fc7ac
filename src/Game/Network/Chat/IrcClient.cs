/*
 * Holds the connection to an IRC server and passes on what the server says. Connect opens the
 * socket and starts the thread on which Listen reads line by line; Register then introduces the
 * user. Take gives each decoded reply first to HandleReply, for what concerns the connection
 * itself, and then to ReplyReceived, where the joined rooms listen. Close ends the thread and
 * empties the rooms, and isClosing tells both threads that the end is wanted.
 */
using System.Net.Sockets;

namespace Zorv.Network;

/// <summary>A chat connection. It reads on a thread of its own, on which its events come.</summary>
public sealed class IrcClient : TcpConnection
{
    private const int VisibleMode = 8;
    /// <summary>
    /// The longest that Close waits for the listener.
    /// </summary>
    private static readonly TimeSpan EndTime = TimeSpan.FromSeconds(2);

    private Thread? _listenerThread;
    /// <summary>
    /// Volatile because one thread sets it and the listener reads it. It is never set back, so a
    /// closed client can't connect again.
    /// </summary>
    private volatile bool isClosing;
    private string _nickname;

    /// <summary>
    /// Account 42 becomes nick "clan_42" and user "user_42"; the player's own nickname is sent only
    /// as the real name. A null password becomes empty, and Register then sends none.
    /// </summary>
    public IrcClient(string server, int port, long accountId, string accountNickname, string? serverPass) : base(server, port)
    {
        AccountId = accountId;
        ServerPass = serverPass ?? "";
        RealName = accountNickname;
        _nickname = $"clan_{accountId}";
        UserName = $"user_{accountId}";
    }

    public event EventHandler<Reply>? ReplyReceived;
    public event EventHandler? Welcomed;
    public event EventHandler? ConnectionRefused;
    public event EventHandler<KickEventArgs>? KickReceived;

    public long AccountId { get; }

    public string ServerPass { get; }

    public string LeaveMessage { get; set; } = "GoodBye";

    public string UserName { get; }

    public string RealName { get; }

    /// <summary>By the name without "#".</summary>
    public Dictionary<string, Channel> Channels { get; } = [];

    public string Nickname
    {
        get => _nickname;
        set
        {
            _nickname = value;
            // Without a connection the name is only kept, and Register sends it later.
            if (IsConnected)
                this.Nick(value);
        }
    }

    public void OnReplyReceived(Reply reply) => ReplyReceived?.Invoke(this, reply);

    public void OnWelcomed() => Welcomed?.Invoke(this, EventArgs.Empty);

    public void OnConnectionRefused() => ConnectionRefused?.Invoke(this, EventArgs.Empty);

    public void OnKickReceived(KickEventArgs kick) => KickReceived?.Invoke(this, kick);

    public override bool Connect()
    {
        if (!base.Connect())
            return false;
        // The player left meanwhile.
        if (isClosing)
        {
            Disconnect();
            return false;
        }
        // A background thread, so that a read still waiting doesn't keep the process alive.
        var listener = new Thread(Listen) { IsBackground = true, Name = "Chat" };
        listener.Start();
        // A close waits for it, and can only wait for what has begun.
        _listenerThread = listener;
        return true;
    }

    /// <summary>
    /// Comes after a successful Connect. The server's answer to it, if it accepts, raises Welcomed.
    /// </summary>
    public void Register()
    {
        if (ServerPass.Length > 0)
            this.Pass(ServerPass);
        this.Nick(_nickname);
        this.User(UserName, VisibleMode, RealName);
    }

    public void Close()
    {
        // Set before anything is ended, or the listener would report the broken read as a refused
        // connection.
        isClosing = true;
        try
        {
            if (IsConnected)
                this.Quit(LeaveMessage);
        }
        catch (IOException)
        {
            // The server was gone first.
        }
        // The open read ends with its socket, and the thread with it.
        Disconnect();
        // A handler of an event may call Close on the listener's own thread, which would then wait
        // for itself until EndTime ran out.
        if (_listenerThread != Thread.CurrentThread)
            _listenerThread?.Join(EndTime);
        // Comes after the wait, so that a listener which ended in time raises nothing more in
        // rooms that are being cleared.
        foreach (var channel in Channels.Values)
            channel.Clear();
        Channels.Clear();
    }

    public bool TryGetChannel(string name, [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out Channel? channel) =>
        Channels.TryGetValue(name, out channel);

    /// <summary>Null for a name that is taken.</summary>
    public Channel? CreateChannel(string name, string key)
    {
        // Nothing is sent yet; the room's own Join does that.
        var channel = new Channel(this, name, key);
        return Channels.TryAdd(name, channel) ? channel : null;
    }

    /// <summary>
    /// Without keys each room gets an empty one. Unlike CreateChannel, it throws for a name that is
    /// taken.
    /// </summary>
    public IReadOnlyList<Channel> CreateChannels(IReadOnlyList<string> names, IReadOnlyList<string>? keys)
    {
        if (keys != null && keys.Count != names.Count)
            throw new ArgumentException("Must have a key for each channel name.");
        // The list fixes the rooms: a lazy query would make new ones each time it was read, other
        // than those in Channels.
        var channels = names.Select((name, i) => new Channel(this, name, keys?[i] ?? "")).ToList();
        for (var i = 0; i < channels.Count; i++)
            Channels.Add(names[i], channels[i]);
        return channels;
    }

    private void Listen()
    {
        try
        {
            using var reader = new LineReader(NetworkStream!);
            while (reader.Read() is string line)
                if (!string.IsNullOrWhiteSpace(line) && Reply.Decode(line) is Reply reply)
                    Take(reply);
            // The server may end it without a word. That this side gave the connection up is told, however the read ended.
            if (TcpClient == null && !isClosing)
                OnConnectionRefused();
            // Nothing more can be sent, or it would vanish.
            Disconnect();
        }
        catch (Exception error) when (error is IOException or SocketException or ObjectDisposedException)
        {
            // After Close a failing read is the expected end and isn't reported.
            if (!isClosing)
                OnConnectionRefused();
        }
        catch (Exception error)
        {
            if (!isClosing)
                Log.Error("The chat's listener", error);
        }
    }

    /// <summary>A listener that fails costs its line, not the chat.</summary>
    private void Take(Reply reply)
    {
        // Errors of the connection pass through to Listen, which ends; others are logged and the
        // next line is read.
        try
        {
            // Goes first, so that a listener of ReplyReceived that throws can't keep a PING from
            // being answered.
            HandleReply(reply);
            OnReplyReceived(reply);
        }
        catch (Exception error) when (error is not (IOException or SocketException))
        {
            Log.Error($"The chat's {reply.Command}", error);
        }
    }

    private void HandleReply(Reply reply)
    {
        switch (reply.Command)
        {
            case "PING":
                this.Pong(reply.Trailing, "");
                break;
            case "ERROR":
                OnConnectionRefused();
                break;
            case "KICK":
                OnKickReceived(new KickEventArgs(reply));
                break;
            // The welcome is known by its number, not its command, so this case takes any command
            // and tests the number.
            case var _ when reply.Number == (int)ReplyCode.RPL_WELCOME:
                OnWelcomed();
                break;
        }
    }
}
