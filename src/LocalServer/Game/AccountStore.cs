using System.Security.Cryptography;
using System.Text;
using Microsoft.Data.Sqlite;
using Zorv.Core;
using Zorv.Engine;

namespace Zorv.LocalServer;

/// <summary>All accounts, in one file. What a call changes is stored whole or not at all, and outlives a killed process.</summary>
public sealed class AccountStore : IDisposable
{
    private const int AnswersKept = 8, Corrupt = 11, NotADatabase = 26;

    private const string Schema = """
        PRAGMA journal_mode = WAL;
        PRAGMA synchronous = NORMAL;
        CREATE TABLE IF NOT EXISTS owner (name TEXT PRIMARY KEY, secret BLOB NOT NULL, account INTEGER) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS account (id INTEGER PRIMARY KEY AUTOINCREMENT, owner TEXT NOT NULL);
        CREATE TABLE IF NOT EXISTS session (token BLOB PRIMARY KEY, owner TEXT NOT NULL, account INTEGER) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS document (account INTEGER, name TEXT, body TEXT NOT NULL, PRIMARY KEY (account, name)) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS answer (id INTEGER PRIMARY KEY, token BLOB NOT NULL, hash INTEGER NOT NULL, body TEXT NOT NULL);
        CREATE INDEX IF NOT EXISTS answers ON answer (token, hash);
        """;

    private readonly SqliteConnection connection;
    private long changesBefore;

    public AccountStore(string path)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        connection = Open(path);
        try
        {
            Run(Schema);
        }
        catch (SqliteException error) when (error.SqliteErrorCode is Corrupt or NotADatabase)
        {
            connection.Dispose();
            SetAside(path, error);
            connection = Open(path);
            Run(Schema);
        }
    }

    private static SqliteConnection Open(string path)
    {
        var connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = path, Pooling = false }.ToString());
        connection.Open();
        return connection;
    }

    /// <summary>Whoever knows how may still save something from the damaged file.</summary>
    private static void SetAside(string path, SqliteException error)
    {
        Log.Error($"The accounts can't be read and begin anew. The old ones are kept in {path}.damaged", error);
        File.Move(path, path + ".damaged", overwrite: true);
        foreach (var part in new[] { "-wal", "-shm" })
            if (File.Exists(path + part))
                File.Move(path + part, $"{path}.damaged{part}", overwrite: true);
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

    internal void Commit() => Run("COMMIT");

    internal void Rollback() => Run("ROLLBACK");

    private long Changes => (long)Ask("SELECT total_changes()")!;

    // Who may log in. Secrets are kept as hashes.

    /// <summary>The first login with a name sets its secret; later ones must know it.</summary>
    public bool IsOwner(string name, string secret)
    {
        Run("INSERT OR IGNORE INTO owner (name, secret) VALUES ($0, $1)", name, HashOf(secret));
        return CryptographicOperations.FixedTimeEquals((byte[])Ask("SELECT secret FROM owner WHERE name = $0", name)!, HashOf(secret));
    }

    /// <summary>Ends the owner's other sessions.</summary>
    public ServerSession StartSession(string owner)
    {
        Run("DELETE FROM session WHERE owner = $0", owner);
        // Those of sessions that were ended before go with them.
        Run("DELETE FROM answer WHERE token NOT IN (SELECT token FROM session)");
        var token = Convert.ToHexString(RandomNumberGenerator.GetBytes(24));
        var account = (long?)Ask("SELECT account FROM owner WHERE name = $0", owner) ?? 0;
        Run("INSERT INTO session (token, owner, account) VALUES ($0, $1, $2)", HashOf(token), owner, account);
        return new ServerSession(token, owner, account);
    }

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
        Run("UPDATE owner SET account = $0 WHERE name = $1", account, session.Owner);
        Run("UPDATE session SET account = $0 WHERE token = $1", account, HashOf(session.Token));
        return session with { Account = account };
    }

    // What belongs to an account: one document for each matter.

    public T? Read<T>(long account, string name) where T : class =>
        Ask("SELECT body FROM document WHERE account = $0 AND name = $1", account, name) is string body ? JsonService.DeserializePlainObject<T>(body) : null;

    public void Write<T>(long account, string name, T value) where T : class =>
        Run("INSERT OR REPLACE INTO document (account, name, body) VALUES ($0, $1, $2)", account, name, JsonService.SerializePlainObject(value));

    // Answers to calls that changed something, for a client that asks again because it never heard them.

    internal string? FindAnswer(ServerSession session, long hash) =>
        (string?)Ask("SELECT body FROM answer WHERE token = $0 AND hash = $1", HashOf(session.Token), hash);

    internal void KeepAnswer(ServerSession session, long hash, string body)
    {
        var token = HashOf(session.Token);
        Run("INSERT INTO answer (token, hash, body) VALUES ($0, $1, $2)", token, hash, body);
        Run("DELETE FROM answer WHERE token = $0 AND id NOT IN (SELECT id FROM answer WHERE token = $0 ORDER BY id DESC LIMIT $1)", token, AnswersKept);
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
