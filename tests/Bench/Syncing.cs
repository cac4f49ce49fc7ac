/*
 * Compares applying server answers to the account with parsing them from JSON. Run prepares one
 * account and serializes made-up lists once; Apply then parses and applies them in turns, timing
 * both halves apart. Mission does the like for a small answer, but parses outside the clock and
 * measures only the applying. All of it works on the one shared account, so later turns meet the
 * records that earlier ones have put there.
 */
using System.Diagnostics;
using Zorv.Accounts;
using Zorv.ContentBuilder;
using Zorv.Core;
using Zorv.Data;
using Zorv.Network;

namespace Zorv.Bench;

/// <summary>What the client does with a login's lists and with a small answer, beside reading them.</summary>
internal static class Syncing
{
    /// <summary>
    /// Turns is odd, so Middle finds one true middle value.
    /// </summary>
    private const int Students = 200, Stacks = 2000, Histories = 1000, Turns = 9;

    private static readonly ZorvAccount Account = ZorvAccount.Instance;

    public static IEnumerable<string> Run()
    {
        // Tables are loaded before the account is entered and initialized, and the currency record
        // is set before the first sync.
        SampleBattle.LoadTables();
        Account.Enter(1);
        Account.Initialize();
        Account.CurrencyInfo.DBCache = new AccountCurrencyDB { AccountLevel = 1 };
        var (login, items) = (JsonService.SerializePlainObject(Login()), JsonService.SerializePlainObject(Items()));
        // The list makes the turns run here, once. Left lazy, the two passes below would each
        // apply everything anew.
        var turns = Enumerable.Range(0, Turns).Select(_ => Apply(login, items)).ToList();
        // The two middles are taken separately, so they may come from different turns.
        var (read, applied) = (Middle(turns.Select(static turn => turn.Read)), Middle(turns.Select(static turn => turn.Applied)));
        yield return $"the login's lists with {Students} students, {Stacks} stacks and {Histories} histories: "
            + $"applied in {applied:0.0} ms, read in {read:0.0} ms (goal: no longer than reading)";

        // Taken from the loaded tables, so the record names a mission that the client knows.
        var mission = DataManager.Need<MissionData>().AllGeneralMission[0].Id;
        var answer = JsonService.SerializePlainObject(
            new ToastListResponse { MissionProgressDBs = [new() { MissionUniqueId = mission, ProgressParameters = new() { [0] = 1 } }] });
        // The result is dropped: this call only warms up the code, so that first-time costs stay
        // out of the next.
        Mission(answer);
        var (milliseconds, bytes) = Mission(answer);
        yield return $"an answer with one mission record: {milliseconds:0.000} ms and {bytes / 1024.0:0.0} KB beside reading it (goal: 0.2 ms, 20 KB)";
    }

    /// <summary>
    /// Students have server ids 1 to 200 but share ten unique ids, 10001 to 10010, twenty students
    /// each. The histories likewise spread over six stages, 1011101 to 1011106, and differ in their
    /// turn record.
    /// </summary>
    private static AccountLoginSyncResponse Login() => new()
    {
        CharacterListResponse = new()
        {
            CharacterDBs = [.. Enumerable.Range(1, Students)
                .Select(static id => CharacterDBFactory.Create(id, 10001 + (id % 10), 3, 1, 0, 1, 0, 1, 1, 1, 1, 1, false, false, false,
                    [0, 0, 0]))],
        },
        CampaignListResponse = new()
        {
            StageHistoryDBs = [.. Enumerable.Range(0, Histories)
                .Select(static id => new CampaignStageHistoryDB { AccountServerId = 1, StageUniqueId = 1011101 + (id % 6),
                    ClearTurnRecord = id })],
        },
    };

    /// <summary>
    /// Server ids 1001 to 3000 for one and the same item, so each stack is a record of its own.
    /// </summary>
    private static ItemListResponse Items() => new()
    {
        ItemDBs = [.. Enumerable.Range(1, Stacks)
            .Select(static id => new ItemDB { ServerId = 1000 + id, UniqueId = 3001, StackCount = 1 })],
    };

    private static (double Read, double Applied) Apply(string login, string items)
    {
        var start = Stopwatch.GetTimestamp();
        var answer = JsonService.DeserializePlainObject<AccountLoginSyncResponse>(login)!;
        var stock = JsonService.DeserializePlainObject<ItemListResponse>(items)!;
        var read = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        // The clock starts again here, so that parsing and applying don't overlap.
        start = Stopwatch.GetTimestamp();
        Account.SyncLogin(answer);
        Account.ItemInventory.Sync(stock.ItemDBs!, true);
        return (read, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
    }

    private static (double Milliseconds, long Bytes) Mission(string text)
    {
        const int Rounds = 300;
        // Each round gets an object of its own, and the list forces all 300 to be parsed before
        // the clock and the byte count start.
        var answers = Enumerable.Range(0, Rounds).Select(_ => JsonService.DeserializePlainObject<ToastListResponse>(text)!).ToList();
        var (start, allocated) = (Stopwatch.GetTimestamp(), GC.GetAllocatedBytesForCurrentThread());
        foreach (var answer in answers)
            Account.SyncProgressMissions(answer.MissionProgressDBs, null, true);
        // Averages over the 300 rounds. Bytes are those of this thread alone, divided as whole
        // numbers.
        return (Stopwatch.GetElapsedTime(start).TotalMilliseconds / Rounds, (GC.GetAllocatedBytesForCurrentThread() - allocated) / Rounds);
    }

    /// <summary>
    /// Expects exactly as many values as there are turns: index 4 is the fifth of nine.
    /// </summary>
    private static double Middle(IEnumerable<double> values) => values.Order().ElementAt(Turns / 2);
}
