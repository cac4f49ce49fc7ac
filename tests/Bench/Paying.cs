/*
 * Times three questions the game asks often: whether a price can be paid from many stacks, whether
 * a chance succeeds, and whether the lobby's badge is lit. The first is set against building a
 * dictionary of the same stacks, the last against ten price checks over the account's own items.
 * Badges fills the shared account for that, so it comes after the measurements that need none.
 */
using System.Diagnostics;
using Zorv.Accounts;
using Zorv.ContentBuilder;
using Zorv.Core;
using Zorv.Rules;
using Zorv.Ui;

namespace Zorv.Bench;

/// <summary>What badges ask constantly: whether a price can be paid, and the chances that every hit draws.</summary>
internal static class Paying
{
    private const int Stacks = 1000, Rounds = 500, Chances = 10_000_000;

    public static IEnumerable<string> Run()
    {
        var stocks = Enumerable.Range(1, Stacks).Select(id => new ItemDB { ServerId = id, UniqueId = id, StackCount = 50 }).ToList();
        // The ids lie near the start, in the middle and near the end of the stacks, and the second
        // needs its whole stack of 50. All can be paid, so no shortage can cut the check short.
        ItemDB[] price = [new() { UniqueId = 3, StackCount = 5 }, new() { UniqueId = 500, StackCount = 50 },
            new() { UniqueId = 998, StackCount = 1 }];
        // A yardstick that goes through all stacks once. It needs distinct ids, since ToDictionary
        // throws on a duplicate.
        Action index = () => stocks.ToDictionary(static stock => stock.UniqueId);
        Action check = () => ItemDBService.CanAffordCost(price, stocks);
        var (indexed, afforded) = (Timing.Microseconds(index, Rounds), Timing.Microseconds(check, Rounds));
        yield return $"a price against {Stacks} stacks: {afforded:0.0} us, {afforded / indexed:0.00} times putting them into a dictionary (goal: 2)";

        var random = new PseudoRandom(1);
        // Summed and printed, so the calls have a visible result and a wrong rate would be
        // noticed.
        var won = 0;
        var allocated = GC.GetAllocatedBytesForCurrentThread();
        var start = Stopwatch.GetTimestamp();
        for (var i = 0; i < Chances; i++)
            won += ProbabilityService.IsSuccess(random, 2500) ? 1 : 0;
        // Read before any text is formatted. 0.05 s for ten million chances would be 5 ns each.
        var seconds = Stopwatch.GetElapsedTime(start).TotalSeconds;
        yield return $"a chance: {seconds / Chances * 1e9:0.0} ns, "
            + $"{GC.GetAllocatedBytesForCurrentThread() - allocated} bytes allocated by {Chances:N0} of them (goal: 0), {(double)won / Chances:P1} won";

        // The second value already stands for ten checks, and both are in microseconds until
        // divided by 1000.
        var (badges, checks) = Badges(price);
        yield return $"the lobby's badge over 200 students and {2 * Stacks} stacks: {badges / 1000:0.00} ms (goal: below ten single prices, {checks / 1000:0.00} ms)";
    }

    /// <summary>The lobby asks whether any of 200 students can grow.</summary>
    private static (double Badges, double Checks) Badges(ItemDB[] price)
    {
        SampleBattle.LoadTables();
        var account = ZorvAccount.Instance;
        account.Initialize();
        account.CurrencyInfo.DBCache = new AccountCurrencyDB { AccountLevel = 1 };
        account.AccountInfo.Level = 1;
        for (var id = 0; id < 200; id++)
            account.CharacterInventory.Add(CharacterDBFactory.Create(id + 1, 10001 + (id % 10), 4, 1, 0, 1, 0, 1, 1, 1, 1, 1, false, false,
                false, [0, 0, 0]));
        // All 2,000 stacks share one id that isn't in the price, and differ by ServerId alone.
        for (var id = 0; id < 2 * Stacks; id++)
            account.ItemInventory.Add(new ItemDB { ServerId = id + 1, UniqueId = 3001, StackCount = 1 });
        Action ask = () => RedDotService.IsLobbyCharacterRedDotOn();
        // The selection is evaluated anew on every call, so walking the inventory is part of the
        // time.
        Action pay = () => ItemDBService.CanAffordCost(price, account.ItemInventory.All.Select(static item => item.DB));
        return (Timing.Microseconds(ask, Rounds), 10 * Timing.Microseconds(pay, Rounds));
    }
}
