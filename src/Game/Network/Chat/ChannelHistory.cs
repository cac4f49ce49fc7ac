/*
 * Reads a chat history from text into a list sorted by time and without duplicates. The
 * ChannelHistory constructor halves doubled quotes, cuts the text into rows, filters each and lets
 * ClanChatLog.Parse read it, leaving out rows that give null.
 */
using System.Globalization;

namespace Zorv.Network;

/// <summary>One line of a history that was kept as comma-separated text: time, nick, message.</summary>
[Obsolete("The server tells the history in the chat itself.")]
public sealed record ClanChatLog(DateTime Timestamp, string Nick, IrcJsonMessage Message) : IComparable<ClanChatLog>
{
    /// <summary>Null for a row that is none.</summary>
    public static ClanChatLog? Parse(string row)
    {
        // At most three parts, so that commas in the message stay there: `5,ann,{"a":1,"b":2}`
        // keeps its braces whole.
        var fields = row.Split(',', 3);
        if (fields.Length < 3)
            return null;
        // A time that is no number doesn't cost the row: it gets the earliest date and sorts to
        // the front.
        var time = long.TryParse(fields[0], NumberStyles.Integer, CultureInfo.InvariantCulture, out var seconds)
            ? DateTimeOffset.FromUnixTimeSeconds(seconds).LocalDateTime : default;
        // A comma in the message is the sign that it is JSON; without one it is taken as plain
        // text.
        var message = fields[2].Contains(',') ? JsonService.Deserialize<IrcJsonMessage>(fields[2].Trim('"'))
            : new IrcJsonMessage(fields[2].Trim());
        return message == null ? null : new ClanChatLog(time, fields[1], message);
    }

    /// <summary>
    /// Equal times are ordered by message; the nick doesn't count.
    /// </summary>
    public int CompareTo(ClanChatLog? other) => other is null ? 1 : (Timestamp, Message).CompareTo((other.Timestamp, other.Message));

    public override string ToString() => $"{Timestamp}:{Nick}:{Message}";
}

[Obsolete("The server tells the history in the chat itself.")]
public sealed class ChannelHistory
{
    public static readonly TimeSpan UpdateInterval = TimeSpan.FromMinutes(10);

    private readonly List<ClanChatLog> chatLogs = [];

    public ChannelHistory()
    {
    }

    /// <summary>`filter` masks what must not be said.</summary>
    public ChannelHistory(string text, Func<string, string>? filter = null)
    {
        foreach (var row in text.Replace("\"\"", "\"").Split('\n'))
            if (ClanChatLog.Parse(filter?.Invoke(row) ?? row) is ClanChatLog log && !chatLogs.Contains(log))
                chatLogs.Add(log);
        // RecentMessageTimestamp relies on this order, as it takes the last entry for the newest.
        chatLogs.Sort();
    }

    public IReadOnlyList<ClanChatLog> Logs => chatLogs;

    public DateTime RecentMessageTimestamp => chatLogs is [.., var last] ? last.Timestamp : DateTime.MinValue;

    public override string ToString() => string.Join('\n', chatLogs);
}
