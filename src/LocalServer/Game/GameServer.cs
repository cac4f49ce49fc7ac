using System.Collections.Concurrent;
using System.Globalization;
using System.Security.Cryptography;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;
using Microsoft.AspNetCore.Routing;
using Microsoft.Data.Sqlite;
using Newtonsoft.Json;

namespace Zorv.LocalServer;

/// <summary>A refusal that the client understands.</summary>
public class GameError(WebAPIErrorCode code, string reason) : Exception(reason)
{
    public WebAPIErrorCode Code => code;

    /// <summary>What the client reads.</summary>
    internal virtual ResponsePacket ToPacket() => new ErrorPacket { ErrorCode = code, Reason = Message };
}

/// <summary>What a call asks of its caller.</summary>
public enum CallerNeeds
{
    Account,

    /// <summary>On the way from a login to an account.</summary>
    Session,
    Nothing,
}

/// <summary>There is no room for these.</summary>
internal sealed class InventoryFullError(List<ParcelInfo> parcels) : GameError(WebAPIErrorCode.InventoryAlreadyFull, "The bag is full.")
{
    internal override ResponsePacket ToPacket() => new InventoryFullErrorPacket { ParcelInfos = parcels };
}

/// <summary>The game server: knows the calls that were registered with `On`, and runs them one after another.</summary>
public sealed class GameServer : IDisposable
{
    /// <summary>Anybody may send reports, without a login.</summary>
    private const int LargestReport = 64 << 10;

    /// <summary>SQLite's number for a full disk.</summary>
    private const int NoRoom = 13;

    private readonly Dictionary<Protocol, CallHandler> handlers = [];

    /// <summary>Sessions that know of the newest notice.</summary>
    private readonly HashSet<string> told = [];

    internal sealed record CallHandler(Type Request, Type Response, CallerNeeds Needs, Func<ServerCall, RequestPacket, ResponsePacket> Run);

    /// <summary>`tableFolder` holds the archives of design tables that clients download.</summary>
    public GameServer(string storePath, string? tableFolder = null) : this(storePath, new ServerTables(tableFolder))
    {
    }

    public GameServer(string storePath, ServerTables tables)
    {
        Store = new AccountStore(storePath);
        Tables = tables;
        Chat = new ChatServer(storePath + ".chat", () => Clock());
        Talk = new ClubTalk(Chat, () => Clock());
        CallFamilies.Register(this);
    }

    public ServerTables Tables { get; }

    public AccountStore Store { get; }

    public ChatServer Chat { get; }

    internal ClubTalk Talk { get; }

    internal PlayTime PlayTime { get; } = new();

    /// <summary>Days and events follow it.</summary>
    public Func<DateTime> Clock { get; set; } = static () => DateTime.Now;

    /// <summary>For whatever is left to luck.</summary>
    public IPseudoRandomService Random { get; set; } = new PseudoRandom(RandomNumberGenerator.GetInt32(int.MaxValue));

    /// <summary>Where the voices lie that say players' names; null without any.</summary>
    public string? CallNames { get; set; }

    /// <summary>Whether clients are told to use the gateway's form after their login.</summary>
    public bool UseEncryptPacket { get; set; } = true;

    /// <summary>Shown to everybody over whatever they do.</summary>
    internal List<ToastDB> NoticesAt(DateTime now)
    {
        LookForLastEvenings(now);
        return [.. announced, .. evening];
    }

    private readonly List<ToastDB> announced = [];

    /// <summary>What ends tonight, and the hour in which that was looked up.</summary>
    private List<ToastDB> evening = [];
    private DateTime eveningOf;

    /// <summary>Each session learns of it with its next answer.</summary>
    public void Announce(ToastDB notice)
    {
        lock (Store.Turn)
        {
            announced.Add(notice);
            told.Clear();
        }
    }

    private void LookForLastEvenings(DateTime now)
    {
        var hour = now.Date.AddHours(now.Hour);
        if (hour == eveningOf)
            return;
        eveningOf = hour;
        var ending = LastEvenings.At(now).ToList();
        if (ending.Exists(notice => !evening.Exists(known => known.UniqueId == notice.UniqueId)))
            told.Clear();
        evening = ending;
    }

    /// <summary>Spoils answers, for tests.</summary>
    public Func<Protocol, WireFault?> Spoil { get; set; } = static _ => null;

    /// <summary>Hears of each call that was granted, for tests.</summary>
    public Action<Protocol, string> Granted { get; set; } = static (_, _) => { };

    /// <summary>All that it knows, with the class of the request.</summary>
    public IEnumerable<(Protocol Protocol, Type Request)> Calls => handlers.Select(static known => (known.Key, known.Value.Request));

    /// <summary>The clients' own reports, the newest last.</summary>
    public ConcurrentQueue<string> Reports { get; } = [];

    public void On<TRequest, TResponse>(Func<ServerCall, TRequest, TResponse> run, CallerNeeds needs = CallerNeeds.Account)
        where TRequest : RequestPacket, new() where TResponse : ResponsePacket =>
        On(new TRequest().Protocol, typeof(TRequest), typeof(TResponse), (call, request) => run(call, (TRequest)request), needs);

    public void On(Protocol protocol, Type request, Type response, Func<ServerCall, RequestPacket, ResponsePacket> run,
        CallerNeeds needs = CallerNeeds.Account) =>
        handlers[protocol] = new CallHandler(request, response, needs, run);

    internal CallHandler? Find(Protocol protocol) => handlers.GetValueOrDefault(protocol);

    public void Map(WebApplication app) => Map(app, Task.FromResult(this));

    /// <summary>
    /// Calls wait for a server that is still on its way. Each takes the whole exchange: code that fills in single values is first compiled
    /// at every start.
    /// </summary>
    public static void Map(WebApplication app, Task<GameServer> server)
    {
        app.MapPost("/api/{**path}", async context => await (await server).Answer(context, isQueue: false));
        app.MapPost("/gateway/{**path}", async context => await (await server).Answer(context, isQueue: true));
        app.MapPost("/log", async context => await (await server).TakeReport(context));
        app.MapGet("/rates/{banner:long}.html", async context =>
            await (RatesPage.Write((await server).Tables, long.Parse((string)context.GetRouteValue("banner")!, CultureInfo.InvariantCulture))
                is string page ? Results.Text(page, "text/html") : Results.NotFound()).ExecuteAsync(context));
    }

    private async Task Answer(HttpContext context, bool isQueue)
    {
        var path = context.GetRouteValue("path") as string ?? "";
        var (protocol, fault) = (Protocol.None, WireFault.None);
        string answer;
        try
        {
            (protocol, var packet) = await RequestReader.Read(context.Request, path);
            if (isQueue != (protocol == Protocol.Queuing_GetTicket))
                throw new GameError(WebAPIErrorCode.InvalidProtocol, $"{protocol} has another address.");
            fault = Spoil(protocol) ?? WireFault.None;
            answer = fault is WireFault.Refusal ? "" : Run(protocol, packet);
        }
        catch (BadHttpRequestException error) when (error.StatusCode == StatusCodes.Status400BadRequest)
        {
            // The client hung up in the middle of its request.
            context.Abort();
            return;
        }
        catch (Exception error) when (error is not OperationCanceledException)
        {
            answer = Refuse(protocol, error);
        }
        await fault.Write(context, answer);
    }

    /// <summary>One call, as either form of the wire brings it. A refusal is an exception here.</summary>
    public string Run(Protocol protocol, string packet)
    {
        var handler = Find(protocol)
            ?? throw new GameError(WebAPIErrorCode.DataClassNotFound, $"The local server does not know {protocol} yet.");
        // What is false stays out of the packet, and a new request may be sent again.
        var request = (RequestPacket)Activator.CreateInstance(handler.Request)!;
        request.Resendable = false;
        JsonConvert.PopulateObject(packet, request, JsonService.PlainObjectSerializeSetting);
        RefuseHoles(packet);
        lock (Store.Turn)
        {
            Store.Begin();
            try
            {
                var session = Store.FindSession(request.SessionKey?.ZorvToken);
                // Calls without a number of their own can't be told apart.
                var isKnown = session != null && request is { Resendable: true, Hash: not 0 };
                if (isKnown && Store.FindAnswer(session!, request.Hash) is string told)
                {
                    Store.Commit();
                    return told;
                }
                if (handler.Needs != CallerNeeds.Nothing && (session == null || session.Account != request.AccountId))
                    throw new GameError(WebAPIErrorCode.SessionNotFound, "There is no such session.");
                // Whatever it wrote would belong to all callers without one.
                if (handler.Needs == CallerNeeds.Account && session!.Account == 0)
                    throw new GameError(WebAPIErrorCode.AccountAuthNotCreated, "There is no account yet.");
                var answer = Settle(protocol, handler, new ServerCall(this, session, Clock()), request);
                // A call that changed nothing may run again.
                if (isKnown && Store.HasChanged)
                    Store.KeepAnswer(session!, request.Hash, answer);
                Store.Commit();
                Granted(protocol, packet);
                return answer;
            }
            catch
            {
                Store.Rollback();
                throw;
            }
        }
    }

    /// <summary>No client sends a list with a hole in it, and no rule looks for one. A value that is null isn't sent at all.</summary>
    private static void RefuseHoles(string packet)
    {
        if (!packet.Contains("null", StringComparison.Ordinal))
            return;
        using var reader = new JsonTextReader(new StringReader(packet));
        while (reader.Read())
            if (reader.TokenType == JsonToken.Null && reader.Path.EndsWith(']'))
                throw new InvalidDataException($"{reader.Path} is empty.");
    }

    /// <summary>By any of the accounts.</summary>
    public bool IsWon(long stage)
    {
        lock (Store.Turn)
            return Store.Accounts.Any(account =>
                Store.Read<StageBook>(account, Books.Stages.Name)?.Histories.Exists(history => history.StageUniqueId == stage) == true);
    }

    /// <summary>Between two calls of its player. She hears of it at her next login.</summary>
    public void Change(long account, Action<ServerCall> deed)
    {
        lock (Store.Turn)
        {
            Store.Begin();
            try
            {
                var call = new ServerCall(this, new ServerSession("", "", account), Clock());
                using var tables = Tables.Use();
                using var player = Player.Use(new Caller(call));
                deed(call);
                call.SavePages();
                Store.Commit();
            }
            catch
            {
                Store.Rollback();
                throw;
            }
        }
    }

    /// <summary>The tables, the rules and the records work for one player: the caller, until the answer is written.</summary>
    private string Settle(Protocol protocol, CallHandler handler, ServerCall call, RequestPacket request)
    {
        using var tables = Tables.Use();
        using var player = Player.Use(new Caller(call));
        var answer = handler.Run(call, request);
        call.Deeds.Settle();
        AnswerFields.Fill(answer, call);
        PlayTime.Count(call);
        call.SavePages();
        return Write(protocol, Stamp(call, answer));
    }

    private ResponsePacket Stamp(ServerCall call, ResponsePacket answer)
    {
        answer.ServerNotification |= call.News;
        call.Deeds.Tell(answer);
        answer.ServerTimeTicks = call.Now.Ticks;
        answer.SessionKey ??= call.Key;
        if (NoticesAt(call.Now).Count > 0 && call.Session != null && told.Add(call.Session.Token))
            answer.ServerNotification |= ServerNotificationFlag.NewToastDetected;
        return answer;
    }

    /// <summary>What the client hears of it. Whatever no rule has foreseen is a fault of the server.</summary>
    public static WebAPIErrorCode CodeOf(Exception error) => error switch
    {
        GameError refusal => refusal.Code,
        InvalidDataException or FormatException or JsonException or BadHttpRequestException => WebAPIErrorCode.InvalidPacket,
        _ => WebAPIErrorCode.InternalServerError,
    };

    private static bool IsDiskFull(Exception error) => error is SqliteException { SqliteErrorCode: NoRoom } || Machine.IsDiskFull(error);

    private string Refuse(Protocol protocol, Exception error)
    {
        var code = CodeOf(error);
        if (code == WebAPIErrorCode.InternalServerError)
            Log.Error($"The call {protocol}", error);
        // So the client finds out that its player is new.
        else if (code == WebAPIErrorCode.AccountAuthNotCreated)
            Log.Message($"{protocol}: {error.Message}");
        else
            Log.Warning($"{protocol} was refused: {code}: {error.Message}");
        var packet = error is GameError told ? told.ToPacket()
            : new ErrorPacket { ErrorCode = code, Reason = IsDiskFull(error) ? ErrorPacket.StorageFull : error.Message };
        packet.ServerTimeTicks = Clock().Ticks;
        return Write(Protocol.Error, packet);
    }

    internal static string Write(Protocol protocol, ResponsePacket packet) =>
        JsonService.SerializePlainObject(new { protocol = $"{protocol}", packet = JsonService.SerializePlainObject(packet) });

    private async Task TakeReport(HttpContext context)
    {
        if (context.Features.Get<IHttpMaxRequestBodySizeFeature>() is { IsReadOnly: false } limit)
            limit.MaxRequestBodySize = LargestReport;
        using var reader = new StreamReader(context.Request.Body);
        Reports.Enqueue(await reader.ReadToEndAsync(context.RequestAborted));
        while (Reports.Count > 1000)
            Reports.TryDequeue(out _);
    }

    public void Dispose()
    {
        Talk.Dispose();
        Chat.Dispose();
        lock (Store.Turn)
            Store.Dispose();
    }
}
