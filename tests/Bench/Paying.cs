using System.Diagnostics;
using Zorv.Accounts;
using Zorv.Core;
using Zorv.Rules;

namespace Zorv.Bench;

/// <summary>What badges ask constantly: whether a price can be paid, and the chances that every hit draws.</summary>
internal static class Paying
{
    private const int Stacks = 1000, Rounds = 5000, Chances = 10_000_000;

    public static IEnumerable<string> Run()
    {
        var stocks = Enumerable.Range(1, Stacks).Select(id => new ItemDB { ServerId = id, UniqueId = id, StackCount = 50 }).ToList();
        ItemDB[] price = [new() { UniqueId = 3, StackCount = 5 }, new() { UniqueId = 500, StackCount = 50 }, new() { UniqueId = 998, StackCount = 1 }];
        Action index = () => stocks.ToDictionary(static stock => stock.UniqueId);
        Action check = () => ItemDBService.CanAffordCost(price, stocks);
        Microseconds(index);
        Microseconds(check);
        var (indexed, afforded) = (Microseconds(index), Microseconds(check));
        yield return $"a price against {Stacks} stacks: {afforded:0.0} us, {afforded / indexed:0.00} times putting them into a dictionary (goal: 2)";

        var random = new PseudoRandom(1);
        var won = 0;
        var allocated = GC.GetAllocatedBytesForCurrentThread();
        var start = Stopwatch.GetTimestamp();
        for (var i = 0; i < Chances; i++)
            won += ProbabilityService.IsSuccess(random, 2500) ? 1 : 0;
        var seconds = Stopwatch.GetElapsedTime(start).TotalSeconds;
        yield return $"a chance: {seconds / Chances * 1e9:0.0} ns, {GC.GetAllocatedBytesForCurrentThread() - allocated} bytes allocated by {Chances:N0} of them (goal: 0), {(double)won / Chances:P1} won";
    }

    private static double Microseconds(Action work)
    {
        var start = Stopwatch.GetTimestamp();
        for (var i = 0; i < Rounds; i++)
            work();
        return Stopwatch.GetElapsedTime(start).TotalMicroseconds / Rounds;
    }
}
