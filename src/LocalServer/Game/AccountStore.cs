using System.IO.Hashing;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;
using Microsoft.Data.Sqlite;

namespace Zorv.LocalServer;

/// <summary>What a start found of the accounts.</summary>
public enum AccountsFound
{
    Whole,

    /// <summary>The file was damaged or gone: its last copy took its place.</summary>
    Older,

    /// <summary>There was no copy either.</summary>
    None,
}

/// <summary>All accounts, in one file. What a call changes is stored whole or not at all, and outlives a killed process.</summary>
public sealed class AccountStore : IDisposable
{
    private const int AnswersKept = 8, SessionsWithoutAccount = 100, Version = 1;

    /// <summary>What SQLite says of a file that isn't what it was.</summary>
    private const int Failed = 1, ReadOnly = 8, Corrupt = 11, NotADatabase = 26, ShortRead = 522;

    /// <summary>Stands in kept answers where the session's token was.</summary>
    private const string TokenPlace = "{token}";

    private static readonly TimeSpan CopyTime = TimeSpan.FromMinutes(10);

    /// <summary>
    /// An ordinary table for documents: long rows make the other kind slow. The sums find what the file's own checks can't see.
    /// </summary>
    private const string Schema = """
        CREATE TABLE IF NOT EXISTS owner (name TEXT PRIMARY KEY, secret BLOB NOT NULL, account INTEGER, sum INTEGER NOT NULL) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS account (id INTEGER PRIMARY KEY AUTOINCREMENT, owner TEXT NOT NULL);
        CREATE TABLE IF NOT EXISTS session (id INTEGER PRIMARY KEY, token BLOB NOT NULL UNIQUE, owner TEXT NOT NULL, account INTEGER NOT NULL);
        CREATE TABLE IF NOT EXISTS document (account INTEGER, name TEXT, body TEXT NOT NULL, sum INTEGER NOT NULL, PRIMARY KEY (account, name));
        CREATE TABLE IF NOT EXISTS answer (id INTEGER PRIMARY KEY, token BLOB NOT NULL, hash INTEGER NOT NULL, body TEXT NOT NULL);
        CREATE INDEX IF NOT EXISTS answers ON answer (token, hash);
        """;

    private readonly string path;
    private SqliteConnection connection;
    private long changesBefore, nextCopy;

    public AccountStore(string path)
    {
        this.path = Path.GetFullPath(path);
        var copy = this.path + ".copy";
        AccountFiles.Prepare(this.path);
        // An empty file would pass for new accounts.
        if (!File.Exists(copy) || new FileInfo(this.path).Length > 0)
            connection = TryOpen(this.path)!;
        if (connection == null)
        {
            AccountFiles.SetAside(this.path);
            Found = AccountsFound.None;
            if (File.Exists(copy))
            {
                File.Copy(copy, this.path, overwrite: true);
                Found = AccountsFound.Older;
            }
            AccountFiles.Prepare(this.path);
            connection = TryOpen(this.path)!;
        }
        if (connection == null)
        {
            // The copy is no better.
            AccountFiles.SetAside(this.path);
            AccountFiles.Prepare(this.path);
            Found = AccountsFound.None;
            connection = TryOpen(this.path) ?? throw new IOException($"{this.path} can't be used.");
        }
        nextCopy = Environment.TickCount64 + (long)CopyTime.TotalMilliseconds;
        if (Found != AccountsFound.Whole)
            Log.Error($"The accounts were damaged. {(Found == AccountsFound.None ? "They begin anew" : "Their last copy is used")}; the old ones are kept in {this.path}.damaged");
        else if (HasAccounts && File.GetLastWriteTimeUtc(copy) < DateTime.UtcNow - CopyTime)
            Copy();
    }

    /// <summary>For the start of the game, which tells the player.</summary>
    public AccountsFound Found { get; }

    internal IEnumerable<long> Accounts => Rows("SELECT id FROM account").Select(static row => (long)row[0]);

    private bool HasAccounts => Ask("SELECT 1 FROM account LIMIT 1") != null;

    /// <summary>Null when what lies there is damaged. Other faults, such as a full disk, are not the file's.</summary>
    private SqliteConnection? TryOpen(string file)
    {
        connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = file, Pooling = false }.ToString());
        try
        {
            connection.Open();
            Run("PRAGMA journal_mode = WAL");
            Run("PRAGMA synchronous = NORMAL");
            if (Ask("PRAGMA quick_check") is "ok")
            {
                if (Ask("PRAGMA user_version") is 0L)
                    Renew();
                Run(Schema);
                if (HasWholeRows() && HasWholeIndexes())
                {
                    TryLogin();
                    EndLostSessions();
                    return connection;
                }
            }
        }
        // The path was found to be writable: whatever else is wrong lies in the file.
        catch (SqliteException error)
        when (error.SqliteErrorCode is Failed or ReadOnly or Corrupt or NotADatabase || error.SqliteExtendedErrorCode == ShortRead)
        {
            Log.Warning($"{file}: {error.Message}");
        }
        catch (InvalidCastException error)
        {
            Log.Warning($"{file}: {error.Message}");
        }
        catch
        {
            connection.Dispose();
            throw;
        }
        connection.Dispose();
        return null;
    }

    /// <summary>Accounts of the first versions had no sums. Their players log in once more.</summary>
    private void Renew()
    {
        Run("BEGIN IMMEDIATE");
        if (Ask("SELECT 1 FROM sqlite_master WHERE name = 'document'") != null)
        {
            Run("DROP TABLE session; DROP TABLE answer; ALTER TABLE owner RENAME TO old_owner; ALTER TABLE document RENAME TO old_document");
            Run(Schema);
            foreach (var row in Rows("SELECT name, secret, account FROM old_owner"))
                WriteOwner((string)row[0], (byte[])row[1], row[2] as long?);
            foreach (var row in Rows("SELECT account, name, body FROM old_document"))
                WriteText((long)row[0], (string)row[1], (string)row[2]);
            Run("DROP TABLE old_owner; DROP TABLE old_document");
        }
        Run($"PRAGMA user_version = {Version}");
        Run("COMMIT");
    }

    private bool HasWholeRows() =>
        Rows("SELECT name, secret, account, sum FROM owner")
        .All(static row => (long)row[3] == SumOf(row[2] as long? ?? 0, (string)row[0], Convert.ToHexString((byte[])row[1])))
        && Rows("SELECT account, name, body, sum FROM document")
        .All(static row => (long)row[3] == SumOf((long)row[0], (string)row[1], (string)row[2]));

    /// <summary>
    /// An index that disagrees with its rows hides documents, and fails each login that touches it. The rows are known to be whole by now:
    /// it is made anew from them, and nothing is lost.
    /// </summary>
    private bool HasWholeIndexes()
    {
        if (Ask("PRAGMA integrity_check") is "ok")
            return true;
        Log.Warning($"{path}: an index was damaged, and is made anew.");
        Run("REINDEX");
        return Ask("PRAGMA integrity_check") is "ok";
    }

    /// <summary>A column whose name was damaged is missed by the first call that needs it: a new player comes and is taken back.</summary>
    private void TryLogin()
    {
        Run("BEGIN IMMEDIATE");
        IsOwner("", "");
        var session = CreateAccount(StartSession(""));
        KeepAnswer(session, 0, "");
        FindAnswer(session, 0);
        Run("ROLLBACK");
    }

    /// <summary>A session that doesn't fit its owner any more could play for somebody else. Its player logs in once more.</summary>
    private void EndLostSessions() =>
        Run("DELETE FROM session WHERE account IS NOT (SELECT ifnull(owner.account, 0) FROM owner WHERE owner.name = session.owner)");

    private static long SumOf(long account, string name, string text) =>
        (long)XxHash3.HashToUInt64(MemoryMarshal.AsBytes(text.AsSpan()),
            account ^ (long)XxHash3.HashToUInt64(MemoryMarshal.AsBytes(name.AsSpan())));

    /// <summary>What a start falls back on. It costs a few milliseconds.</summary>
    private void Copy()
    {
        nextCopy = Environment.TickCount64 + (long)CopyTime.TotalMilliseconds;
        var unfinished = path + ".copying";
        try
        {
            File.Delete(unfinished);
            AccountFiles.Prepare(unfinished);
            Run("VACUUM INTO $0", unfinished);
            File.Move(unfinished, path + ".copy", overwrite: true);
        }
        catch (Exception error) when (error is SqliteException or IOException or UnauthorizedAccessException)
        {
            // The accounts themselves are in order; the next turn tries again.
            Log.Warning($"The accounts can't be copied: {error.Message}");
        }
    }

    /// <summary>Runs before every access; what it throws ends the call, for tests.</summary>
    public Action Accessed { get; set; } = static () => { };

    /// <summary>Held while a call runs: calls take turns.</summary>
    public Lock Turn { get; } = new();

    // One call, one transaction.

    internal void Begin()
    {
        // Last: whatever fails before it leaves no transaction open.
        changesBefore = Changes;
        Run("BEGIN IMMEDIATE");
    }

    internal bool HasChanged => Changes != changesBefore;

    internal void Commit()
    {
        Run("COMMIT");
        if (Environment.TickCount64 > nextCopy && HasAccounts)
            Copy();
    }

    /// <summary>A full disk has done so already; the call tells of that, not of this.</summary>
    internal void Rollback()
    {
        if (SQLitePCL.raw.sqlite3_get_autocommit(connection.Handle) == 0)
            Run("ROLLBACK");
    }

    private long Changes => (long)Ask("SELECT total_changes()")!;

    // Logins. Secrets are kept as hashes.

    /// <summary>
    /// The file holds an account that was played elsewhere, by a test or on another machine: it belongs to each new owner from now on.
    /// </summary>
    public bool IsHandedOver { get; set; }

    /// <summary>The first login with a name sets its secret; later ones must know it.</summary>
    public bool IsOwner(string name, string secret)
    {
        if (Ask("SELECT secret FROM owner WHERE name = $0", name) is byte[] known)
            return CryptographicOperations.FixedTimeEquals(known, HashOf(secret));
        WriteOwner(name, HashOf(secret), IsHandedOver ? (long?)Ask("SELECT min(id) FROM account") : null);
        return true;
    }

    private void WriteOwner(string name, byte[] secret, long? account) =>
        Run("INSERT OR REPLACE INTO owner (name, secret, account, sum) VALUES ($0, $1, $2, $3)",
            name, secret, (object?)account ?? DBNull.Value, SumOf(account ?? 0, name, Convert.ToHexString(secret)));

    /// <summary>Ends the owner's other sessions.</summary>
    public ServerSession StartSession(string owner)
    {
        Run("DELETE FROM session WHERE owner = $0", owner);
        var token = Convert.ToHexString(RandomNumberGenerator.GetBytes(24));
        var account = (long?)Ask("SELECT account FROM owner WHERE name = $0", owner) ?? 0;
        Run("INSERT INTO session (token, owner, account) VALUES ($0, $1, $2)", HashOf(token), owner, account);
        // A visitor that never made an account is forgotten in time, and so are the answers to sessions that have ended.
        Run("DELETE FROM session WHERE account = 0 AND id <= (SELECT max(id) FROM session) - $0", SessionsWithoutAccount);
        Run("DELETE FROM owner WHERE account IS NULL AND name NOT IN (SELECT owner FROM session)");
        Run("DELETE FROM answer WHERE token NOT IN (SELECT token FROM session)");
        return new ServerSession(token, owner, account);
    }

    /// <summary>0 when there is none yet.</summary>
    public long FindAccount(string owner) => (long?)Ask("SELECT account FROM owner WHERE name = $0 AND account IS NOT NULL", owner) ?? 0;

    public ServerSession? FindSession(string? token)
    {
        if (string.IsNullOrEmpty(token))
            return null;
        using var command = Command("SELECT owner, account FROM session WHERE token = $0", HashOf(token));
        using var rows = command.ExecuteReader();
        return rows.Read() ? new ServerSession(token, rows.GetString(0), rows.GetInt64(1)) : null;
    }

    public void EndSession(ServerSession session) => Run("DELETE FROM session WHERE token = $0", HashOf(session.Token));

    public ServerSession CreateAccount(ServerSession session)
    {
        var account = (long)Ask("INSERT INTO account (owner) VALUES ($0) RETURNING id", session.Owner)!;
        WriteOwner(session.Owner, (byte[])Ask("SELECT secret FROM owner WHERE name = $0", session.Owner)!, account);
        Run("UPDATE session SET account = $0 WHERE token = $1", account, HashOf(session.Token));
        return session with { Account = account };
    }

    // What belongs to an account: one document for each matter.

    public T? Read<T>(long account, string name) where T : class =>
        Ask("SELECT body FROM document WHERE account = $0 AND name = $1", account, name) is string body
        ? JsonService.DeserializePlainObject<T>(body) : null;

    public void Write<T>(long account, string name, T value) where T : class =>
        WriteText(account, name, JsonService.SerializePlainObject(value));

    private void WriteText(long account, string name, string body) =>
        Run("INSERT OR REPLACE INTO document (account, name, body, sum) VALUES ($0, $1, $2, $3)", account, name, body,
            SumOf(account, name, body));

    // Answers to calls that changed something, for a client that asks again because it never heard them. The token stays out of the file.

    internal string? FindAnswer(ServerSession session, long hash) =>
        ((string?)Ask("SELECT body FROM answer WHERE token = $0 AND hash = $1", HashOf(session.Token), hash))?.Replace(TokenPlace,
            session.Token, StringComparison.Ordinal);

    internal void KeepAnswer(ServerSession session, long hash, string body)
    {
        var token = HashOf(session.Token);
        Run("INSERT INTO answer (token, hash, body) VALUES ($0, $1, $2)", token, hash,
            body.Replace(session.Token, TokenPlace, StringComparison.Ordinal));
        Run("DELETE FROM answer WHERE token = $0 AND id NOT IN (SELECT id FROM answer WHERE token = $0 ORDER BY id DESC LIMIT $1)", token,
            AnswersKept);
    }

    private static byte[] HashOf(string text) => SHA256.HashData(Encoding.UTF8.GetBytes(text));

    private void Run(string sql, params object[] values)
    {
        using var command = Command(sql, values);
        command.ExecuteNonQuery();
    }

    private object? Ask(string sql, params object[] values)
    {
        using var command = Command(sql, values);
        return command.ExecuteScalar() is var value && value is DBNull ? null : value;
    }

    private List<object[]> Rows(string sql)
    {
        using var command = Command(sql);
        using var reader = command.ExecuteReader();
        var rows = new List<object[]>();
        while (reader.Read())
        {
            var row = new object[reader.FieldCount];
            reader.GetValues(row);
            rows.Add(row);
        }
        return rows;
    }

    private SqliteCommand Command(string sql, params object[] values)
    {
        Accessed();
        var command = connection.CreateCommand();
        command.CommandText = sql;
        for (var i = 0; i < values.Length; i++)
            command.Parameters.AddWithValue($"${i}", values[i]);
        return command;
    }

    public void Dispose() => connection.Dispose();
}

/// <summary>A login. `Account` is 0 until its owner has created one.</summary>
public sealed record ServerSession(string Token, string Owner, long Account);
