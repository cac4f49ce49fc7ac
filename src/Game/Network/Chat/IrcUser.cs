/*
 * Describes the people in a chat and what concerns them: users, their list, a topic and a kick. A
 * user's account number is read from the nick once, at construction, and decides equality, while
 * sorting goes by the visible text.
 */
using System.Globalization;

namespace Zorv.Network;

public enum IrcUserMode
{
    Away = 0,
    Invisible = 1,
    Wallops = 2,
    Restricted = 3,
    Operator = 4,
    LocalOperator = 5,
    Notices = 6,
}

/// <summary>A member of a chat. The account's number stands in the nick.</summary>
public sealed class IrcUser : IComparable<IrcUser>, IEquatable<IrcUser>
{
    public const long UnknownCharacter = 10000;

    public IrcUser(string ircNick, long characterId = UnknownCharacter, string accountNickname = "")
    {
        IrcNick = ircNick;
        CharacterId = characterId;
        AccountNickname = accountNickname;
        // Exactly two parts with a number in the second give the account: "clan_42" becomes 42.
        // Without that shape, as in "clan_4_2" or "guest", a hash of the whole nick takes its
        // place, so the user still has a number to be compared by.
        AccountId = ircNick.Split('_') is [_, var number]
            && long.TryParse(number, NumberStyles.Integer, CultureInfo.InvariantCulture, out var id) ? id
            : XXHashService.CalculateHash(ircNick);
    }

    public string IrcNick { get; }

    public long AccountId { get; }

    public string AccountNickname { get; set; }

    /// <summary>Shown beside the user.</summary>
    public long CharacterId { get; set; }

    public string LeaveMessage { get; set; } = "";

    public IrcUserMode UserMode { get; set; }

    /// <summary>
    /// Rests on the account alone, which can't change, so a new nickname doesn't lose the user in a
    /// set or dictionary.
    /// </summary>
    public bool Equals(IrcUser? other) => other is not null && AccountId == other.AccountId;

    public override bool Equals(object? obj) => Equals(obj as IrcUser);

    public override int GetHashCode() => AccountId.GetHashCode();

    public override string ToString() => $"{AccountNickname}:{IrcNick}";

    /// <summary>
    /// Orders by nickname, then nick, in plain character order. Zero here is not the same question
    /// as Equals.
    /// </summary>
    public int CompareTo(IrcUser? other) => other is null ? 1 : string.CompareOrdinal(ToString(), other.ToString());

    /// <summary>
    /// The default comparer puts null before any user; the other three operators are derived from
    /// this one.
    /// </summary>
    public static bool operator <(IrcUser? a, IrcUser? b) => Comparer<IrcUser>.Default.Compare(a, b) < 0;

    public static bool operator >(IrcUser? a, IrcUser? b) => b < a;

    public static bool operator <=(IrcUser? a, IrcUser? b) => !(b < a);

    public static bool operator >=(IrcUser? a, IrcUser? b) => !(a < b);
}

public sealed class IrcUserList : List<IrcUser>
{
    public IrcUserList()
    {
    }

    public IrcUserList(IEnumerable<IrcUser> users) : base(users)
    {
    }
}

public sealed record Topic(string Text = "", IrcUser? User = null)
{
    public override string ToString() => Text;
}

public sealed class KickEventArgs(long accountId) : EventArgs
{
    public KickEventArgs(Reply reply) : this(AccountIn(reply))
    {
    }

    /// <summary>The account that was kicked; 0 when that can't be read.</summary>
    public long AccountId => accountId;

    /// <summary>
    /// Takes the first parameter that begins with the prefix: "clan_42" gives 42, and "clan_x"
    /// gives 0 without looking further.
    /// </summary>
    private static long AccountIn(Reply reply) =>
        reply.Params.FirstOrDefault(static part => part.StartsWith("clan_", StringComparison.Ordinal)) is string nick
            && long.TryParse(nick["clan_".Length..], NumberStyles.Integer, CultureInfo.InvariantCulture, out var id) ? id : 0;
}
