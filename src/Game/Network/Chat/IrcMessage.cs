namespace Zorv.Network;

/// <summary>One chat message, sent or received.</summary>
public sealed class IrcMessage : IComparable<IrcMessage>
{
    public IrcMessage(IrcUser user, IrcJsonMessage? jsonMessage) => (User, JsonMessage) = (user, jsonMessage);

    /// <summary>A text that is no body of ours is taken as it stands.</summary>
    public IrcMessage(IrcUser user, string text)
    {
        User = user;
        JsonMessage = IrcJsonMessage.Read(text);
        if (JsonMessage != null)
        {
            user.CharacterId = JsonMessage.CharacterId;
            user.AccountNickname = JsonMessage.AccountNickname ?? "";
        }
        JsonMessage ??= new IrcJsonMessage(text);
    }

    public DateTime ReceivedTime { get; } = DateTime.Now;

    public IrcUser User { get; }

    /// <summary>The player said it on this connection, and sees it before the server does.</summary>
    public bool IsSaidHere { get; init; }

    public IrcJsonMessage? JsonMessage { get; }

    public IrcMessageType MessageType => JsonMessage?.MessageType ?? IrcMessageType.None;

    public string Text => JsonMessage?.Text ?? "";

    public long StickerId => JsonMessage?.StickerId ?? -1;

    /// <summary>By the sender's clock; a time that can't be is not taken over.</summary>
    public DateTime ClientSendTime =>
        JsonMessage is { SendTicks: > 0 and var ticks } && ticks <= DateTime.MaxValue.Ticks ? new DateTime(ticks) : ReceivedTime;

    public void SetText(string text) => JsonMessage?.Text = text;

    public override string ToString() => $"{ClientSendTime}:{User}:{MessageType}:{StickerId}:{Text}";

    public int CompareTo(IrcMessage? other) => other is null ? 1 : ClientSendTime.CompareTo(other.ClientSendTime);

    public static bool operator <(IrcMessage? a, IrcMessage? b) => Comparer<IrcMessage>.Default.Compare(a, b) < 0;

    public static bool operator >(IrcMessage? a, IrcMessage? b) => b < a;

    public static bool operator <=(IrcMessage? a, IrcMessage? b) => !(b < a);

    public static bool operator >=(IrcMessage? a, IrcMessage? b) => !(a < b);

    /// <summary>A history's count comes first and notices come last; the others by their time.</summary>
    public static int CompareByMessageTypeNoticeLater(IrcMessage left, IrcMessage right)
    {
        foreach (var special in new[] { IrcMessageType.HistoryCount, IrcMessageType.Notice })
            if ((left.MessageType == special || right.MessageType == special) && left.MessageType != right.MessageType)
                return right.MessageType.CompareTo(left.MessageType);
        return left.ClientSendTime.CompareTo(right.ClientSendTime);
    }
}
