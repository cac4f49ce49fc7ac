/*
 * Replays the rules' tests through RandomCallTests.ListenToTests and, behind calls that changed
 * the store, asks for the lists to see whether one that was answered now fails. Look decides which
 * changes are worth it and sets the clock; Ask runs the lists inside a server change that it
 * always breaks off with an exception, so that nothing they write stays. Refusals are remembered
 * between looks, and faults are gathered per test until the next one begins.
 */
using Newtonsoft.Json.Linq;
using Zorv.Roads.Tests;

namespace Zorv.LocalServer.Tests;

/// <summary>
/// `./test --trouble Pairs [TEST]`: after the calls that change something, in whatever the rules' tests do, all lists and lobbies are asked
/// for: on the same day, a day and a month on. None may fail, or be refused, that was answered before the change.
/// </summary>
[Collection(Zorv.Engine.Testing.World.Collection)]
public sealed class Pairs
{
    /// <summary>Of each call, so many changes are looked behind.</summary>
    private const int Changes = 12;

    private static readonly int[] Absences = [0, 1, 31];

    /// <summary>
    /// Counted per protocol over the whole run, not per test.
    /// </summary>
    private readonly Dictionary<Protocol, int> looks = [];
    private readonly HashSet<string> refused = [], faults = [];
    private readonly List<Protocol> since = [];
    private (Protocol Protocol, RequestPacket Request, string Words)[] readers = [];
    /// <summary>
    /// The server is null at first, so the first look never counts as the same moment as an earlier
    /// one.
    /// </summary>
    private (GameServer? Server, long Account, DateTime Now) last;
    private bool isAsking;

    /// <summary>Takes back what the login has written.</summary>
    private sealed class Answered : Exception;

    [Fact(Explicit = true)]
    public void What_was_answered_is_answered_after_any_change()
    {
        if (TroubleShare.Named is not ("" or "Pairs"))
            return;
        var share = new TroubleShare();
        var (number, test) = (0, "");
        void Tell()
        {
            if (test != "")
                share.Tell($"Pairs {test}", faults.Count == 0 ? null : string.Join('\n', faults));
            faults.Clear();
        }
        RandomCallTests.ListenToTests(Look, next =>
        {
            // The number rises with each test offered, whether held or not, so a test's number
            // depends only on its place in the order.
            if (TroubleShare.Only == "" ? !share.Holds(number++) : next != TroubleShare.Only)
                return false;
            // ListenToTests asks this just before it runs a test, so the faults gathered up to now
            // belong to the previous one; the last test is told of after the loop.
            Tell();
            test = next;
            return true;
        });
        Tell();
        // Readers are filled by the first look that gets past its guards; if they are empty,
        // nothing was examined and the silence would prove nothing.
        Assert.NotEmpty(readers);
        share.End();
    }

    /// <summary>Those that need the number of an event are asked for each.</summary>
    private static IEnumerable<(Protocol, RequestPacket, string)> ReadersOf(GameServer server)
    {
        var events = DataManager.GetTable<EventContentSeasonExcelTable>().Rows().Select(static row => row.EventContentId).Distinct()
            .ToArray();
        foreach (var (protocol, type, words) in Guest.ListsOf(server))
            if (words.Length == 0)
                yield return (protocol, (RequestPacket)Activator.CreateInstance(type)!, "");
            else if (words is [{ Name: "EventContentId" or "SeasonId" } word])
                foreach (var id in events)
                {
                    var request = (RequestPacket)Activator.CreateInstance(type)!;
                    word.SetValue(request, id);
                    yield return (protocol, request, $" of {id}");
                }
    }

    private void Look(GameServer server, Protocol protocol, string packet)
    {
        if (isAsking || !server.Store.HasChanged)
            return;
        // Noted before the guards below, so a change that isn't looked behind is still named in
        // the next fault.
        since.Add(protocol);
        var account = JObject.Parse(packet)[nameof(RequestPacket.SessionKey)]?[nameof(SessionKey.AccountServerId)]?.Value<long>() ?? 0;
        var times = looks[protocol] = looks.GetValueOrDefault(protocol) + 1;
        if (account == 0 || times > Changes)
            return;
        // What the clock has changed is no call's doing.
        var isSame = last == (server, account, server.Clock());
        if (last.Server != server)
            refused.Clear();
        last = (server, account, server.Clock());
        var clock = server.Clock;
        var random = server.Random;
        isAsking = true;
        if (readers.Length == 0)
            readers = [.. ReadersOf(server)];
        try
        {
            foreach (var days in Absences)
            {
                // Built on the stored moment, so the clock stands still while the lists are asked
                // for.
                server.Clock = () => last.Now.AddDays(days);
                Ask(server, account, days, (call, error) =>
                {
                    // Add is true only for a call not yet refused, so a lasting refusal is told
                    // once; an answer removes it, and the next refusal is new again. The name
                    // holds the days, so each absence is judged apart. Errors other than GameError
                    // count even when the moment differs.
                    var isNew = error == null ? refused.Remove(call) : refused.Add(call);
                    if (error != null && isNew && (isSame || error is not GameError))
                        faults.Add($"  {call}: {error.GetType().Name}: {error.Message}\n    after {string.Join(", ", since.TakeLast(8))}");
                });
            }
        }
        finally
        {
            server.Clock = clock;
            server.Random = random;
            isAsking = false;
            since.Clear();
        }
    }

    /// <summary>Tells of each why it was refused, or null. Whatever the answers would write is left out.</summary>
    private void Ask(GameServer server, long account, int days, Action<string, Exception?> tell)
    {
        try
        {
            server.Change(account, login =>
            {
                // Someone who comes back on a later day logs in first, and the lists are asked for
                // in the state that leaves.
                if (days > 0)
                    Answer(login, Protocol.Account_Auth, new AccountAuthRequest());
                login.SavePages();
                foreach (var (protocol, request, words) in readers)
                {
                    // The same seed for each list, so that its draws don't depend on how many were
                    // asked before it.
                    server.Random = new PseudoRandom(1);
                    var call = new ServerCall(server, login.Session, login.Now);
                    using var player = Player.Use(new Caller(call));
                    Exception? refusal = null;
                    try
                    {
                        Answer(call, protocol, request);
                    }
                    catch (Exception error)
                    {
                        // Caught for each list, so that one refusal doesn't keep the rest from
                        // being asked.
                        refusal = error;
                    }
                    tell($"{protocol}{words}, {days} days on", refusal);
                }
                throw new Answered();
            });
        }
        catch (Answered)
        {
            // The login is taken back.
        }
        catch (Exception error)
        {
            // Only what fails outside the lists gets here, such as the login itself; the lists are
            // then not asked for that day.
            tell($"{Protocol.Account_Auth}, {days} days on", error);
        }
    }

    private static void Answer(ServerCall call, Protocol protocol, RequestPacket request)
    {
        // Goes on through settling, filling and writing, so that an answer which can't be written
        // counts as failed too.
        var answer = call.Server.Find(protocol)!.Run(call, request);
        call.Deeds.Settle();
        AnswerFields.Fill(answer, call);
        GameServer.Write(protocol, answer);
    }
}
