/*
 * Describes an account through separate records: profile, currencies, achievements, emblem,
 * session and bans. They are mostly data, filled and read from elsewhere, and they refer to the
 * account by its number and not by reference. The little logic compares progress, copies records
 * and turns achievements into query text. The currency record is also the source from which a
 * snapshot for a given server time is made.
 */
namespace Zorv.Accounts;

public class AccountDB
{
    public long ServerId { get; set; }
    public string? Nickname { get; set; }
    public string? CallName { get; set; }
    public string? DevId { get; set; }
    public AccountState State { get; set; }
    public int Level { get; set; }
    public long Exp { get; set; }
    public string? Comment { get; set; }
    public int LobbyMode { get; set; }
    public int RepresentCharacterServerId { get; set; }
    public long MemoryLobbyUniqueId { get; set; }
    public DateTime LastConnectTime { get; set; }
    public DateTime BirthDay { get; set; }
    public DateTime CallNameUpdateTime { get; set; }
    public long PublisherAccountId { get; set; }
    public int? RetentionDays { get; set; }
    public int? VIPLevel { get; set; }
    public DateTime CreateDate { get; set; }
    public int? UnReadMailCount { get; set; }
    public DateTime? LinkRewardDate { get; set; }

    /// <summary>
    /// Carries the three members that a comparison of progress needs. The rest keep their defaults,
    /// so the result can't stand in for the whole account.
    /// </summary>
    public AccountDB ExpTransactionClone() => new() { ServerId = ServerId, Level = Level, Exp = Exp };

    /// <summary>
    /// Level decides, and experience counts between equal levels: level 5 with 0 beats level 4 with
    /// 900. Equal progress is not higher, and a missing record is beaten by whatever it is compared
    /// with.
    /// </summary>
    public bool IsLevelOrExpHigherThan(AccountDB? other) =>
        other == null || Level > other.Level || (Level == other.Level && Exp > other.Exp);
}

public class AccountCurrencyDB
{
    public long AccountLevel { get; set; }
    public long AcademyLocationRankSum { get; set; }
    [OmitEmpty] public Dictionary<CurrencyTypes, long> CurrencyDict { get; set; } = [];
    [OmitEmpty] public Dictionary<CurrencyTypes, DateTime> UpdateTimeDict { get; set; } = [];

    public AccountCurrencyDB()
    {
    }

    /// <summary>
    /// Copies the entries of both dictionaries, so later changes to the sources don't reach this
    /// record. A null source throws, and the two level members stay 0.
    /// </summary>
    public AccountCurrencyDB(IDictionary<CurrencyTypes, long> currencySource, IDictionary<CurrencyTypes, DateTime> updateTimeSource) =>
        (CurrencyDict, UpdateTimeDict) = (new(currencySource), new(updateTimeSource));

    public CurrencySnapshot CreateSnapshot(DateTime serverTime) => new(this, serverTime);
}

public class AccountAchievementDB
{
    public long AccountServerId { get; set; }
    public long AchievementUniqueId { get; set; }
    public long AchievementValue { get; set; }

    public AccountAchievementDB()
    {
    }

    public AccountAchievementDB(long accountId, AccountAchievementType type, long value) : this(accountId, (long)type, value)
    {
    }

    public AccountAchievementDB(long accountId, long uniqueId, long value)
    {
        AccountServerId = accountId;
        AchievementUniqueId = uniqueId;
        AchievementValue = value;
    }

    public AccountAchievementDB Clone() => new(AccountServerId, AchievementUniqueId, AchievementValue);
}

public static class AccountAchievementDBExtensions
{
    /// <summary>
    /// Records 1,2,3 and 1,4,5 become "(1,2,3),(1,4,5)". An empty sequence gives an empty string,
    /// which a caller has to expect before putting it into a statement.
    /// </summary>
    public static string ToQueryValues(this IEnumerable<AccountAchievementDB> characters) =>
        string.Join(',', characters.Select(record => $"({record.AccountServerId},{record.AchievementUniqueId},{record.AchievementValue})"));
}

public class AccountAttachmentDB
{
    public long AccountId { get; set; }
    public long EmblemUniqueId { get; set; }

    public AccountAttachmentDB Clone() => new() { AccountId = AccountId, EmblemUniqueId = EmblemUniqueId };
}

/// <summary>Stamped on every request of a logged-in session.</summary>
[WireNamespace("Zorv.GameLogic.DBModel")]
public class SessionKey
{
    public long AccountServerId { get; set; }
    public string? ZorvToken { get; set; }
}

public class SessionDB
{
    public SessionKey? SessionKey { get; set; }
    public DateTime LastConnect { get; set; }
    public int ConnectionTime { get; set; }
}

public class BanDB
{
    public long ServerId { get; set; }
    public long UniqueId { get; set; }
    public DateTime BanStartDate { get; set; }
    public DateTime BanEndDate { get; set; }
    public DateTime RegisterDate { get; set; }
    public byte CancelFlag { get; set; }
    public DateTime CancelDate { get; set; }
    public string? Reason { get; set; }
}

[WireNamespace("Zorv.GameLogic.DBModel")]
public abstract class ContentsValueChangeDB
{
    public abstract ContentsChangeType ContentsChangeType { get; }
}
