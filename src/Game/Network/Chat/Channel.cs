/*
 * Ties one chat room to its connection: calls to join, leave or speak become commands of the
 * client, and the client's replies come back as the room's own events. Join must come first, for
 * it hooks the room to the client's replies and kicks. From then on HandleReply sorts each reply
 * by its command and then by its number, keeps Topic and Users up to date and raises the matching
 * event.
 */
namespace Zorv.Network;

/// <summary>A chat room. Its events come on the client's listening thread.</summary>
public sealed class Channel
{
    private readonly IrcClient? _client;
    private bool isSubscribed;

    /// <summary>
    /// The name is given without "#": "ann" becomes "#ann", the form that is sent and compared
    /// here, while the client's dictionary keeps the bare one.
    /// </summary>
    public Channel(IrcClient? client, string name, string key)
    {
        _client = client;
        Name = "#" + name;
        Key = key;
        // Hooked before anyone else can be, so IsConnected has already changed when other
        // listeners hear of it.
        Joined += HandleJoined;
        Left += HandleLeft;
    }

    public string Name { get; }

    public string Key { get; }

    /// <summary>
    /// Follows the Joined and Left events; sending a command in Join or Leave doesn't change it.
    /// </summary>
    public bool IsConnected { get; private set; }

    /// <summary>Null until the first names came.</summary>
    public IrcUserList? Users { get; private set; }

    public Topic Topic { get; private set; } = new();

    public event EventHandler<IrcUser>? Parted;
    public event EventHandler? Left;
    public event EventHandler<IrcUser>? Joined;
    public event EventHandler<IrcUserList>? AllNamesReceived;
    public event EventHandler<Topic>? TopicChanged;
    public event EventHandler<IrcMessage>? MessageReceived;
    public event EventHandler<KickEventArgs>? Kicked;

    public void OnParted(IrcUser user) => Parted?.Invoke(this, user);

    public void OnLeft() => Left?.Invoke(this, EventArgs.Empty);

    public void OnJoined(IrcUser user) => Joined?.Invoke(this, user);

    public void OnAllNamesReceived(IrcUserList users) => AllNamesReceived?.Invoke(this, users);

    public void OnTopicChanged() => TopicChanged?.Invoke(this, Topic);

    public void OnMessageReceived(IrcMessage message) => MessageReceived?.Invoke(this, message);

    public void OnKicked(KickEventArgs kick) => Kicked?.Invoke(this, kick);

    private void HandleJoined(object? sender, IrcUser user) => IsConnected = true;

    private void HandleLeft(object? sender, EventArgs nothing) => IsConnected = false;

    /// <summary>
    /// Throws without a client. While the client isn't connected it does nothing, so it has to be
    /// called again later.
    /// </summary>
    public void Join()
    {
        if (_client == null)
            throw new NullReferenceException("_client");
        if (!_client.IsConnected)
            return;
        // A second Join sends the command again but must not hook the handlers twice, or each
        // message would be raised twice.
        if (!isSubscribed)
        {
            isSubscribed = true;
            _client.ReplyReceived += HandleReply;
            _client.KickReceived += HandleKick;
        }
        // Sent last, because the answers come on another thread and could arrive before the
        // handlers are hooked.
        _client.Join(Name, Key);
    }

    public void Leave(string message) => _client?.Part(Name, message);

    public void Invite(IrcUser user) => _client?.Invite(user.IrcNick, Name);

    public void Say(string message) => _client?.PrivMsg(Name, message);

    /// <summary>
    /// Also drops the two handlers from the constructor, so IsConnected keeps its last value from
    /// here on.
    /// </summary>
    public void Clear()
    {
        Parted = null;
        Left = null;
        Joined = null;
        AllNamesReceived = null;
        TopicChanged = null;
        MessageReceived = null;
        Kicked = null;
        Users = null;
    }

    private void HandleKick(object? sender, KickEventArgs kick) => OnKicked(kick);

    private void HandleReply(object? sender, Reply reply)
    {
        // Null for a reply without parameters. Null differs from Name, so JOIN and QUIT pass their
        // tests then and PRIVMSG doesn't.
        var target = reply.Params.Count > 0 ? reply.Params[0] : null;
        switch (reply.Command)
        {
            case "JOIN" when target != Name:
                OnJoined(new IrcUser(reply.Nick));
                break;
            case "PRIVMSG" when target == Name:
                var message = new IrcMessage(new IrcUser(reply.Nick), reply.Trailing);
                if (message is { MessageType: IrcMessageType.Chat, Text.Length: > 0 })
                    message.SetText(ProhibitedWordDownLoadService.Filter(message.Text));
                // Raised after the filter, since listeners get this same object.
                OnMessageReceived(message);
                break;
            case "QUIT" when target != Name:
                OnParted(new IrcUser(reply.Nick) { LeaveMessage = reply.Trailing });
                break;
        }
        switch ((ReplyCode)reply.Number)
        {
            case ReplyCode.RPL_NOTOPIC:
                Topic = new Topic();
                break;
            // Here the room is the second parameter; the first names the receiver of the reply.
            case ReplyCode.RPL_TOPIC when reply.Params.Count > 1 && reply.Params[1] == Name:
                Topic = new Topic(reply.Trailing);
                OnTopicChanged();
                break;
            case ReplyCode.RPL_NAMEREPLY:
                // Replaced whole: others read it meanwhile.
                Users = [.. Users ?? [], .. reply.Trailing.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries)
                    .Select(static nick => new IrcUser(nick))];
                break;
            // The names may be spread over several replies, "a b" and then "c", and are complete
            // only now.
            case ReplyCode.RPL_ENDOFNAMES:
                OnAllNamesReceived(new IrcUserList(Users ?? []));
                break;
        }
    }
}
