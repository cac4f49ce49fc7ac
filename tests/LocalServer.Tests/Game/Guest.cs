using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Reflection;
using System.Text;
using Microsoft.Data.Sqlite;
using Newtonsoft.Json.Linq;

namespace Zorv.LocalServer.Tests;

/// <summary>A player without a client: calls reach the server's rules as packets, and nothing else stands between.</summary>
internal sealed class Guest : IDisposable
{
    private static readonly string[] lists = ["Get", "List", "Lobby", "Sync", "Check"];

    private readonly string folder = Directory.CreateTempSubdirectory("zorv-guest-").FullName;
    private long number;

    /// <summary>A Wednesday, noon.</summary>
    public Guest(ServerTables? tables = null)
    {
        Server = new GameServer(Path.Combine(folder, "accounts.db"), tables ?? SampleWorld.Tables)
        {
            Clock = () => Now,
            Random = new PseudoRandom(7),
            Granted = (protocol, packet) => Heard(Server!, protocol, packet)
        };
        // A test's own way to whatever it needs.
        Server.On<CommonCheatRequest, CommonCheatResponse>((call, _) =>
        {
            cheat(call);
            return new();
        });
        LogIn(isNew: true);
    }

    /// <summary>Gets each call that any guest was granted.</summary>
    public static Action<GameServer, Protocol, string> Heard { get; set; } = static (_, _, _) => { };

    private Action<ServerCall> cheat = static _ => { };

    public void Give(ParcelType type, long id, long amount) => Do(call => call.Ledger.Give([new ParcelInfo(type, id, amount)]));

    /// <summary>Runs in a call of its own.</summary>
    public void Do(Action<ServerCall> action)
    {
        cheat = action;
        Send(new CommonCheatRequest());
    }

    public DateTime Now { get; set; } = new(2026, 3, 4, 12, 0, 0);

    public GameServer Server { get; }

    public SessionKey Key { get; private set; } = null!;

    public AccountAuthResponse Greeting { get; private set; } = null!;

    [MemberNotNull(nameof(Key))]
    public void LogIn(bool isNew = false, long publisherAccount = 1)
    {
        Come(publisherAccount);
        if (isNew)
            Key = Ask<AccountCreateResponse>(new AccountCreateRequest()).SessionKey!;
        Greeting = Ask<AccountAuthResponse>(new AccountAuthRequest());
    }

    /// <summary>With a session, and so far without an account.</summary>
    [MemberNotNull(nameof(Key))]
    public void Come(long publisherAccount)
    {
        Key = null!;
        var ticket = Ask<QueuingGetTicketResponse>(new QueuingGetTicketRequest { PellamUID = publisherAccount, PellamToken = "guest" });
        Key = Ask<AccountCheckPellamResponse>(new AccountCheckPellamRequest { EnterTicket = ticket.EnterTicket }).SessionKey!;
    }

    public T Ask<T>(RequestPacket request) where T : ResponsePacket => Read<T>(Send(request));

    public string Send(RequestPacket request)
    {
        request.SessionKey = Key;
        if (request.Hash == 0)
            request.Hash = ++number;
        return Server.Run(request.Protocol, JsonService.SerializePlainObject(request));
    }

    public static T Read<T>(string answer) => JsonService.DeserializePlainObject<T>((string)JObject.Parse(answer)["packet"]!)!;

    /// <summary>The code with which the call is refused; `None` when it isn't.</summary>
    public WebAPIErrorCode Refusal(RequestPacket request)
    {
        try
        {
            Send(request);
            return WebAPIErrorCode.None;
        }
        catch (Exception error) when (GameServer.CodeOf(error) is var code and not WebAPIErrorCode.InternalServerError)
        {
            return code;
        }
    }

    public AccountCurrencyDB Purse => Ask<AccountCurrencySyncResponse>(new AccountCurrencySyncRequest()).AccountCurrencyDB!;

    public List<CharacterDB> Students => Ask<CharacterListResponse>(new CharacterListRequest()).CharacterDBs!;

    /// <summary>All that is stored, of whomever.</summary>
    public string Accounts
    {
        get
        {
            using var file = new SqliteConnection(new SqliteConnectionStringBuilder
            {
                DataSource = Path.Combine(folder, "accounts.db"),
                Mode = SqliteOpenMode.ReadOnly,
                Pooling = false
            }.ToString());
            file.Open();
            using var command = file.CreateCommand();
            command.CommandText = "SELECT account, name, body FROM document ORDER BY account, name";
            using var rows = command.ExecuteReader();
            var text = new StringBuilder();
            while (rows.Read())
                text.AppendLine(CultureInfo.InvariantCulture, $"{rows.GetInt64(0)} {rows.GetString(1)}: {rows.GetString(2)}");
            return text.ToString();
        }
    }

    public CharacterDB Student(long id) => Students.Single(student => student.UniqueId == id);

    public List<EquipmentDB> Equipment => Ask<EquipmentItemListResponse>(new EquipmentItemListRequest()).EquipmentDBs!;

    public long Gold => Purse.CurrencyDict[CurrencyTypes.Gold];

    public List<ItemDB> Items => Ask<ItemListResponse>(new ItemListRequest()).ItemDBs!;

    /// <summary>
    /// Whatever a test has done, the lists that can be asked for without a word are answered or refused: what one mode leaves in the books
    /// may not keep another's lobby from opening.
    /// </summary>
    private void AskForLists()
    {
        foreach (var (_, request, words) in ListsOf(Server))
            if (words.Length == 0)
                Refusal((RequestPacket)Activator.CreateInstance(request)!);
    }

    /// <summary>The calls that only read, with the words that they need.</summary>
    public static (Protocol Protocol, Type Request, PropertyInfo[] Words)[] ListsOf(GameServer server) =>
        [.. server.Calls.Where(static call => Array.Exists(lists, $"{call.Protocol}".EndsWith)).Select(static call =>
            (call.Protocol, call.Request, call.Request.GetProperties(BindingFlags.DeclaredOnly | BindingFlags.Public | BindingFlags.Instance)
                .Where(static part => part.CanWrite).ToArray()))];

    public void Dispose()
    {
        try
        {
            AskForLists();
        }
        finally
        {
            Server.Dispose();
            Directory.Delete(folder, recursive: true);
        }
    }
}
