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

/// <summary>What a chat line carries as JSON.</summary>
public sealed record IrcJsonMessage : IComparable<IrcJsonMessage>
{
    public const string HistoryCount = "HISTORYCOUNT";

    public IrcJsonMessage()
    {
    }

    public IrcJsonMessage(string text)
    {
        MessageType = text.StartsWith(HistoryCount, StringComparison.Ordinal) ? IrcMessageType.HistoryCount : IrcMessageType.Chat;
        Text = text;
    }

    public IrcJsonMessage(string text, long ticks)
    {
        MessageType = IrcMessageType.Chat;
        Text = text;
        SendTicks = ticks;
    }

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

    public static IrcJsonMessage CreateNoticeMessage(IrcNoticeType notice, string accountNickname, long ticks) =>
        Notice($"{notice},{accountNickname}", ticks);

    public static IrcJsonMessage CreateNoticeMessage(IrcNoticeType notice, string accountNickname, ClanSocialGrade socialGrade,
        long ticks) =>
        Notice($"{notice},{accountNickname},{socialGrade}", ticks);

    private static IrcJsonMessage Notice(string text, long ticks) =>
        new() { MessageType = IrcMessageType.Notice, AccountNickname = "Notice", Text = text, SendTicks = ticks };

    /// <summary>A nickname may hold commas, too.</summary>
    public static (IrcNoticeType Notice, string Nick, ClanSocialGrade SocialGrade) ParseNotice(string text)
    {
        if (text.IndexOf(',') is not (>= 0 and var start) || !Enum.TryParse<IrcNoticeType>(text[..start], out var notice))
            return (IrcNoticeType.None, "", ClanSocialGrade.None);
        var nick = text[(start + 1)..];
        return notice == IrcNoticeType.Confer && nick.LastIndexOf(',') is >= 0 and var end
            && Enum.TryParse<ClanSocialGrade>(nick[(end + 1)..], out var grade) ? (notice, nick[..end].Trim(), grade)
                : (notice, nick.Trim(), ClanSocialGrade.None);
    }

    public override string ToString() => $"{MessageType}:{AccountNickname}:{Text}";

    public int CompareTo(IrcJsonMessage? other) => other is null ? 1
        : (MessageType, SendTicks, StickerId).CompareTo((other.MessageType, other.SendTicks, other.StickerId)) is not 0 and var order
            ? order
        : string.CompareOrdinal(AccountNickname, other.AccountNickname) is not 0 and var name ? name
            : string.CompareOrdinal(Text, other.Text);
}
