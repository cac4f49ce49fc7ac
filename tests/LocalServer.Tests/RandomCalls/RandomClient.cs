using System.Collections.Concurrent;
using System.Diagnostics;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Zorv.LocalServer.Tests;

/// <summary>
/// A changed client: it goes on with a player's account and sends calls that are nearly right, in no order, sometimes
/// several at once, while the game's clock jumps. It knows the calls that the server knows, and of each the ones that were granted to the
/// player. The server may refuse them or do as they say, but it must not fail, give something for nothing, or take something for nothing.
/// </summary>
internal sealed class RandomClient : IDisposable
{
    /// <summary>What is free has an end; whatever can be had so often can be had for ever.</summary>
    private const int Endless = 60;

    private const int CallsAtOnce = 4;

    /// <summary>Nothing in the world is worth so much of it at once.</summary>
    private const long Leap = 100_000_000;

    /// <summary>They are about the session alone, or end it.</summary>
    private static readonly HashSet<Protocol> left = [Protocol.Queuing_GetTicket, Protocol.Account_CheckPellam, Protocol.Account_PassCheck,
        Protocol.Account_InvalidateToken];

    /// <summary>As in ZORV_FAMILIES=Arena,Clan: only these are made up. What the player has done is still repeated whole.</summary>
    private static readonly string[] families =
        Environment.GetEnvironmentVariable("ZORV_FAMILIES")?.Split(',', StringSplitOptions.RemoveEmptyEntries) ?? [];

    private const int ExamplesRead = 10, MostFaults = 30;

    private readonly string folder = Directory.CreateTempSubdirectory("zorv-random-").FullName;
    private readonly Random luck;
    private readonly Guesses guesses;
    private readonly IReadOnlyList<(Protocol Protocol, string Packet)> played;
    private readonly ILookup<Protocol, string> examples;
    private readonly ConcurrentDictionary<string, string> faults = [];
    private readonly GameServer server;
    private readonly (Protocol Protocol, Type Request)[] calls, wanted;
    private readonly Estate estate;
    private readonly RaidWatch raids;
    private readonly MissionWatch missions;
    private SessionKey key = null!;
    private DateTime clock;
    private long number;
    private int sent, granted;

    /// <summary>`played` are the calls that its player has sent, in their order.</summary>
    public RandomClient(string accounts, DateTime now, IReadOnlyList<(Protocol Protocol, string Packet)> played, int seed)
    {
        this.played = played;
        examples = played.ToLookup(static call => call.Protocol, static call => call.Packet);
        luck = new Random(seed);
        guesses = new Guesses(luck);
        var file = Path.Combine(folder, "accounts.db");
        File.Copy(accounts, file);
        clock = now;
        server = new GameServer(file, SampleWorld.Tables) { Clock = () => clock, Random = new PseudoRandom(seed) };
        calls = [.. server.Calls.Where(static call => !left.Contains(call.Protocol)).OrderBy(static call => call.Protocol)];
        wanted = families.Length == 0 ? calls : [.. calls.Where(static call => families.Contains(FamilyOf(call.Protocol)))];
        LogIn();
        server.Change(key.AccountServerId, Enrich);
        estate = new Estate(server.Store, file, key.AccountServerId);
        estate.Look();
        raids = new RaidWatch(server.Store, SampleWorld.Tables, key.AccountServerId);
        missions = new MissionWatch(server.Store, SampleWorld.Tables, key.AccountServerId);
        Settle();
        guesses.Learn(SampleWorld.Rows, now);
        foreach (var kind in examples)
            foreach (var packet in kind.TakeLast(ExamplesRead))
                guesses.Learn(FamilyOf(kind.Key), JToken.Parse(packet));
        foreach (var (name, body) in Estate.Documents(file, key.AccountServerId))
            guesses.Learn(name, JToken.Parse(body));
    }

    public int Granted => granted;

    public int Sent => sent;

    /// <summary>Of each kind that was ever granted.</summary>
    public HashSet<Protocol> Kinds { get; } = [];

    public IEnumerable<string> Faults => faults.Values;

    /// <summary>So that no call is refused for want of something.</summary>
    private static void Enrich(ServerCall call)
    {
        var gifts = DataManager.GetTable<CurrencyExcelTable>().Rows().Select(static row => row.CurrencyType)
            .Where(static type => type != CurrencyTypes.Gem)
            .Select(static type => new ParcelInfo(type, type == CurrencyTypes.Gold ? 50_000_000 : 2000))
            .Concat(DataManager.GetTable<ItemExcelTable>().Rows().Select(static row => new ParcelInfo(ParcelType.Item, row.Id, 300)))
            .Concat(DataManager.GetTable<EquipmentExcelTable>().Rows()
                .Select(static row => new ParcelInfo(ParcelType.Equipment, row.Id, 20)));
        foreach (var gift in gifts)
            try
            {
                call.Ledger.Give([gift]);
            }
            catch (GameError)
            {
                // Not everything has a purse.
            }
    }

    private void LogIn()
    {
        key = null!;
        var ticket = Read<QueuingGetTicketResponse>(Run(new QueuingGetTicketRequest { PellamUID = Play.Uid, PellamToken = Play.Token }));
        key = Read<AccountCheckPellamResponse>(Run(new AccountCheckPellamRequest { EnterTicket = ticket.EnterTicket })).SessionKey!;
    }

    private static T Read<T>(string answer) => Guest.Read<T>(answer);

    private string Run(RequestPacket request)
    {
        request.SessionKey = key;
        return server.Run(request.Protocol, JsonService.SerializePlainObject(request));
    }

    /// <summary>What stands so now is no later call's doing.</summary>
    private void Settle()
    {
        estate.Look();
        raids.Faults(null);
        missions.Faults();
    }

    /// <summary>
    /// On by hours or days, or to the seconds around a new day, a new week, or what else begins or ends next; now and then back, as a clock
    /// is set right. The player logs in again, or goes on as if nothing had happened.
    /// </summary>
    private void MoveClock()
    {
        var before = clock;
        clock = luck.Next(10) switch
        {
            < 3 => clock.AddMinutes(luck.Next(1, 300)),
            < 5 => Around(TimeService.GetNextRefreshDate(clock)),
            5 => Around(TimeService.GetNextWeeklyRefreshDate(clock, 1)),
            < 8 => Around(guesses.Borders.GetViewBetween(clock.AddMinutes(1), DateTime.MaxValue).ElementAt(luck.Next(6))),
            8 => clock.AddDays(luck.Next(1, 30)),
            _ => clock.AddHours(-luck.Next(1, 100)),
        };
        if (clock < before || luck.Next(2) == 0)
        {
            LogIn();
            Run(new AccountAuthRequest());
        }
        if (estate.Look() is { Gained.Count: 0, Lost.Count: > 0 } change)
            Fault(Protocol.Account_Auth, "{}", $"took {Tell(change.Lost)} since {before:s}");
        Settle();
    }

    private DateTime Around(DateTime border) => border.AddSeconds(luck.Next(-20, 20));

    public void Go(int count)
    {
        while (Sent < count && faults.Count < MostFaults)
        {
            if (luck.Next(100) == 0)
                MoveClock();
            var (protocol, request) = wanted[luck.Next(wanted.Length)];
            if (luck.Next(40) == 0)
                SendAtOnce(protocol, request);
            else if (luck.Next(6) == 0)
                PlayAgain(luck.Next(played.Count), 2 + luck.Next(20));
            else
                Send(protocol, Invent(protocol, request));
        }
    }

    /// <summary>Some calls lead on from others: a battle's result from its beginning. A few are changed on the way.</summary>
    private void PlayAgain(int from, int count)
    {
        foreach (var (protocol, packet) in played.Skip(from).Take(count))
            if (Array.Find(calls, call => call.Protocol == protocol) is { Request: Type type })
            {
                guesses.Family = FamilyOf(protocol);
                Send(protocol, Repeat(type, packet, luck.Next(5) == 0 ? 1 : 0));
            }
    }

    private static string FamilyOf(Protocol protocol) => $"{protocol}".Split('_')[0];

    private RequestPacket Repeat(Type type, string packet, int changes)
    {
        var request = (RequestPacket)Activator.CreateInstance(type)!;
        JsonConvert.PopulateObject(packet, request, JsonService.PlainObjectSerializeSetting);
        for (; changes > 0; changes--)
            guesses.Spoil(request);
        request.Hash = ++number;
        return request;
    }

    private RequestPacket Invent(Protocol protocol, Type type)
    {
        guesses.Family = FamilyOf(protocol);
        var known = examples[protocol] as IList<string> ?? [.. examples[protocol]];
        if (known.Count > 0 && luck.Next(8) > 0)
            return Repeat(type, known[luck.Next(known.Count)], luck.Next(4));
        var request = (RequestPacket)Activator.CreateInstance(type)!;
        for (var changes = Guesses.Members(type).Count() * 2; changes > 0; changes--)
            guesses.Spoil(request);
        request.Hash = ++number;
        return request;
    }

    /// <summary>Null when it was refused.</summary>
    private string? Send(Protocol protocol, RequestPacket request)
    {
        var packet = Write(request);
        var answer = Try(protocol, packet);
        if (estate.Look() is not Estate.Change change)
            return answer;
        if (answer == null)
            Fault(protocol, packet, "was refused, but changed the account");
        Judge(protocol, request, packet, change);
        return answer;
    }

    private void Judge(Protocol protocol, RequestPacket request, string packet, Estate.Change change)
    {
        foreach (var fault in estate.Faults().Concat(raids.Faults(change)).Concat(missions.Faults()))
            Fault(protocol, packet, $"led to an impossible account: {fault}");
        // A new club lies among those of all accounts, not among the founder's things.
        if (request is not ClanCreateRequest && change is { Gained.Count: 0, Lost.Count: > 0, IsAnythingElse: false })
            Fault(protocol, packet, $"took {Tell(change.Lost)} for nothing");
        if (change.Gained.FirstOrDefault(static gain => gain.Value > Leap && !gain.Key.EndsWith("experience", StringComparison.Ordinal)
            && !gain.Key.EndsWith("bonds", StringComparison.Ordinal)) is { Key: not null } leap)
            Fault(protocol, packet, $"brings {leap.Value} {leap.Key}");
        var (first, times) = (change, 1);
        while (change is { Gained.Count: > 0, Lost.Count: 0 })
        {
            if (++times > Endless)
            {
                Fault(protocol, packet, $"gives {Tell(first.Gained)} for nothing, again and again");
                return;
            }
            request.Hash = ++number;
            if (Try(protocol, Write(request)) == null || estate.Look() is not Estate.Change again)
                return;
            change = again;
        }
    }

    private static string Tell(Dictionary<string, long> things) =>
        string.Join(", ", things.Take(5).Select(static thing => $"{thing.Value} {thing.Key}"));

    private string Write(RequestPacket request)
    {
        request.SessionKey = key;
        return JsonService.SerializePlainObject(request);
    }

    private string? Try(Protocol protocol, string packet)
    {
        var turn = Interlocked.Increment(ref sent);
        var (watch, before) = (Stopwatch.StartNew(), Environment.CpuUsage.TotalTime);
        try
        {
            var answer = server.Run(protocol, packet);
            Interlocked.Increment(ref granted);
            // What it is told leads further: neighbours, letters, what a shop has today.
            lock (Kinds)
                if (Kinds.Add(protocol) || turn % 16 == 0)
                    guesses.Learn(FamilyOf(protocol), JToken.Parse((string)JObject.Parse(answer)["packet"]!));
            return answer;
        }
        catch (GameError refusal) when (refusal.Code == WebAPIErrorCode.SessionNotFound)
        {
            LogIn();
            return null;
        }
        catch (Exception error)
        {
            if (GameServer.CodeOf(error) == WebAPIErrorCode.InternalServerError)
                Fault(protocol, packet, $"fails: {error.GetType().Name}: {error.Message}{Where(error)}");
            return null;
        }
        finally
        {
            // On a busy machine a call may wait for others before it gets to work.
            if (watch.Elapsed.TotalSeconds > 2 && (Environment.CpuUsage.TotalTime - before).TotalSeconds > 2)
                Fault(protocol, packet, $"takes {watch.Elapsed.TotalSeconds:0.0} seconds");
        }
    }

    /// <summary>Some are the same call, sent again before its answer has come: it is settled once.</summary>
    private void SendAtOnce(Protocol protocol, Type type)
    {
        var request = Invent(protocol, type);
        request.Resendable = true;
        var same = Write(request);
        var others = Enumerable.Range(0, luck.Next(2) * CallsAtOnce).Select(_ => calls[luck.Next(calls.Length)])
            .Select(call => (call.Protocol, Packet: Write(Invent(call.Protocol, call.Request)))).ToArray();
        var answers = new ConcurrentBag<string?>();
        Parallel.For(0, CallsAtOnce + others.Length, i =>
        {
            if (i < CallsAtOnce)
                answers.Add(Try(protocol, same));
            else
                Try(others[i - CallsAtOnce].Protocol, others[i - CallsAtOnce].Packet);
        });
        if (estate.Look() is null)
            return;
        foreach (var fault in estate.Faults().Concat(raids.Faults(null)).Concat(missions.Faults()))
            Fault(protocol, same, $"and others at once led to an impossible account: {fault}");
        if (others.Length == 0 && answers.OfType<string>().Distinct().Count() > 1)
            Fault(protocol, same, "is settled more than once when it is sent again");
    }

    private static string Where(Exception error) => string.Join("", new StackTrace(error, true).GetFrames()
        .Where(static frame => frame.GetFileName()?.Contains("/src/", StringComparison.Ordinal) == true).Take(3)
        .Select(static frame => $"\n    {Path.GetFileName(frame.GetFileName())}:{frame.GetFileLineNumber()}"));

    /// <summary>One of a kind is enough.</summary>
    private void Fault(Protocol protocol, string packet, string what)
    {
        var kind = what.Contains('\n') ? what[what.IndexOf('\n')..]
            : string.Join(' ', what.Split(' ').Where(static word => !char.IsDigit(word[0])).Take(6));
        var shown = JObject.Parse(packet);
        shown.Remove(nameof(RequestPacket.SessionKey));
        var text = shown.ToString(Formatting.None);
        faults.TryAdd(protocol + kind, $"{protocol} at {clock:s} {what}\n    {(text.Length > 600 ? text[..600] + "..." : text)}");
    }

    public void Dispose()
    {
        estate.Dispose();
        server.Dispose();
        Directory.Delete(folder, recursive: true);
    }
}
