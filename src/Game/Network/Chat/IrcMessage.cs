using Newtonsoft.Json;

namespace Zorv.Network;

public enum IrcMessageType
{
    None = 0,
    Notice = 1,
    Sticker = 2,
    Chat = 3,

    /// <summary>Earlier messages follow, so many.</summary>
    HistoryCount = 4,
}

public enum IrcNoticeType
{
    None = 0,
    Apply = 1,
    Join = 2,
    Confer = 3,
    Leave = 4,
    Dismiss = 5,
}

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
            (user.CharacterId, user.AccountNickname) = (JsonMessage.CharacterId, JsonMessage.AccountNickname ?? "");
        JsonMessage ??= new IrcJsonMessage(text);
    }

    public DateTime ReceivedTime { get; } = DateTime.Now;

    public IrcUser User { get; }

    public IrcJsonMessage? JsonMessage { get; }

    public IrcMessageType MessageType => JsonMessage?.MessageType ?? IrcMessageType.None;

    public string Text => JsonMessage?.Text ?? "";

    public long StickerId => JsonMessage?.StickerId ?? -1;

    /// <summary>By the sender's clock; a time that can't be is not taken over.</summary>
    public DateTime ClientSendTime => JsonMessage is { SendTicks: > 0 and var ticks } && ticks <= DateTime.MaxValue.Ticks ? new DateTime(ticks) : ReceivedTime;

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

/// <summary>What a chat line carries as JSON.</summary>
public sealed record IrcJsonMessage : IComparable<IrcJsonMessage>
{
    public const string HistoryCount = "HISTORYCOUNT";

    public IrcJsonMessage()
    {
    }

    public IrcJsonMessage(string text) => (MessageType, Text) = (text.StartsWith(HistoryCount, StringComparison.Ordinal) ? IrcMessageType.HistoryCount : IrcMessageType.Chat, text);

    public IrcJsonMessage(string text, long ticks) => (MessageType, Text, SendTicks) = (IrcMessageType.Chat, text, ticks);

    public IrcMessageType MessageType { get; set; }
    public long StickerId { get; set; }
    public long CharacterId { get; set; }
    public string? AccountNickname { get; set; }
    public string? Text { get; set; }

    /// <summary>By the server's clock; 0 when unknown.</summary>
    public long SendTicks { get; set; }

    /// <summary>Null for a text that is no such body.</summary>
    public static IrcJsonMessage? Read(string text)
    {
        try
        {
            return text.StartsWith('{') ? JsonService.DeserializePlainObject<IrcJsonMessage>(text) : null;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    public static IrcJsonMessage CreateNoticeMessage(IrcNoticeType notice, string accountNickname, long ticks) => Notice($"{notice},{accountNickname}", ticks);

    public static IrcJsonMessage CreateNoticeMessage(IrcNoticeType notice, string accountNickname, ClanSocialGrade socialGrade, long ticks) =>
        Notice($"{notice},{accountNickname},{socialGrade}", ticks);

    private static IrcJsonMessage Notice(string text, long ticks) => new() { MessageType = IrcMessageType.Notice, AccountNickname = "Notice", Text = text, SendTicks = ticks };

    public static (IrcNoticeType Notice, string Nick, ClanSocialGrade SocialGrade) ParseNotice(string text) => text.Split(',') switch
    {
        [var type, var nick, var grade] when Enum.TryParse<IrcNoticeType>(type, out var notice) && Enum.TryParse<ClanSocialGrade>(grade, out var social) => (notice, nick.Trim(), social),
        [var type, var nick] when Enum.TryParse<IrcNoticeType>(type, out var notice) => (notice, nick.Trim(), ClanSocialGrade.None),
        _ => (IrcNoticeType.None, "", ClanSocialGrade.None),
    };

    public override string ToString() => $"{MessageType}:{AccountNickname}:{Text}";

    public int CompareTo(IrcJsonMessage? other) => other is null ? 1
        : (MessageType, SendTicks, StickerId).CompareTo((other.MessageType, other.SendTicks, other.StickerId)) is not 0 and var order ? order
        : string.CompareOrdinal(AccountNickname, other.AccountNickname) is not 0 and var name ? name : string.CompareOrdinal(Text, other.Text);
}
