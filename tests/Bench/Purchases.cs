/*
 * Compares a shop purchase by a player with a full bag to a call that asks for nothing, both run
 * by a server inside this process. Run starts it on a temporary folder, logs in, fills the bag
 * through a cheat handler of its own and then times both calls in turn. Send carries every request
 * as serialized text and reads the answer back, so that work is part of both times.
 */
using System.Diagnostics;
using Newtonsoft.Json.Linq;
using Zorv.Accounts;
using Zorv.ContentBuilder;
using Zorv.Core;
using Zorv.LocalServer;
using Zorv.Network;
using Zorv.Tables;

namespace Zorv.Bench;

/// <summary>What a purchase costs the local server when the player's bag is full, beside a call that asks nothing.</summary>
internal static class Purchases
{
    private const int Stacks = 800, Calls = 300, Turns = 5;

    public static IEnumerable<string> Run()
    {
        var home = Directory.CreateTempSubdirectory("purchases").FullName;
        try
        {
            // Declared inside the try, so the server is disposed before the folder with its
            // database is deleted.
            using var server = new GameServer(Path.Combine(home, "accounts.db"),
                new ServerTables(Path.Combine(WorldBuilder.Build().Served, "TableBundles")));
            // Worn pieces don't share a stack.
            server.On<CommonCheatRequest, CommonCheatResponse>(static (call, _) =>
            {
                // Must last for all purchases: 300 to warm up and 5 * 300 measured, 1,800 in all.
                call.Ledger.Give([new ParcelInfo(CurrencyTypes.Gold, 100_000_000)]);
                var pieces = call.Change(Books.Equipment);
                for (var i = 0; i < Stacks; i++)
                    pieces.Add(new EquipmentDB { ServerId = call.NextNumber(), UniqueId = 1000, Level = 2 });
                return new();
            });
            var key = LogIn(server);
            Send<CommonCheatResponse>(server, key, new CommonCheatRequest());
            // Both actions draw from this one counter, so no two of the timed requests carry the
            // same Hash.
            var number = 0L;
            Action buy = () => Send<ShopBuyMerchandiseResponse>(server, key,
                new ShopBuyMerchandiseRequest { Hash = ++number, ShopUniqueId = 9, GoodsId = 20009, PurchaseCount = 1 });
            Action nothing = () => Send<ToastListResponse>(server, key, new ToastListRequest { Hash = ++number });
            // These two rounds are thrown away: they let the code warm up before anything counts.
            Milliseconds(buy);
            Milliseconds(nothing);
            // Purchase and empty call alternate, so a slow spell of the machine meets both. The
            // middle of five turns then ignores up to two outliers on either side.
            var turns = Enumerable.Range(0, Turns).Select(_ => (Buy: Milliseconds(buy), Nothing: Milliseconds(nothing))).ToList();
            var (full, empty) = (turns.Select(static turn => turn.Buy).Order().ElementAt(Turns / 2),
                turns.Select(static turn => turn.Nothing).Order().ElementAt(Turns / 2));
            yield return $"a purchase with {Stacks} stacks in the bag: {full:0.00} ms, {full / empty:0} times an empty call of {empty:0.000} ms (goal: below 100)";
        }
        finally
        {
            Directory.Delete(home, true);
        }
    }

    /// <summary>
    /// The order is fixed: the ticket buys a first key, and that key creates the account. The key
    /// to go on with is the one in the last answer.
    /// </summary>
    internal static SessionKey LogIn(GameServer server)
    {
        var ticket = Send<QueuingGetTicketResponse>(server, null, new QueuingGetTicketRequest { PellamUID = 1, PellamToken = "bench" });
        var key = Send<AccountCheckPellamResponse>(server, null,
            new AccountCheckPellamRequest { EnterTicket = ticket.EnterTicket }).SessionKey;
        return Send<AccountCreateResponse>(server, key, new AccountCreateRequest()).SessionKey!;
    }

    internal static T Send<T>(GameServer server, SessionKey? key, RequestPacket request)
    {
        request.SessionKey = key;
        var answer = server.Run(request.Protocol, JsonService.SerializePlainObject(request));
        // The answer is JSON whose "packet" is itself a string of JSON, so it is parsed twice.
        return JsonService.DeserializePlainObject<T>((string)JObject.Parse(answer)["packet"]!)!;
    }

    /// <summary>
    /// The mean of 300 calls: 600 ms in all would give 2 ms.
    /// </summary>
    private static double Milliseconds(Action work)
    {
        var start = Stopwatch.GetTimestamp();
        for (var i = 0; i < Calls; i++)
            work();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds / Calls;
    }
}
