/*
 * Measures small calculations of the game against a comparable one from the framework and yields
 * one line for each pair. Run draws the inputs from a fixed seed, so that they repeat from run to
 * run, and hands two loops to Compare, which times them by turns through Nanoseconds. The loops
 * return a sum or a number of hits that nobody compares; what is reported is the time of both and
 * the allocations of the first.
 */
using System.Diagnostics;
using System.Numerics;
using Zorv.Core;

namespace Zorv.Bench;

/// <summary>What a battle does thousands of times a frame, each beside the nearest thing that the framework offers.</summary>
internal static class Arithmetic
{
    private const int Count = 1024, Passes = 500, Turns = 9;

    public static IEnumerable<string> Run()
    {
        var source = new Random(1);
        var ratios = Enumerable.Range(0, Count).Select(_ => new BasisPoint(source.Next(1, 30000))).ToArray();
        // The same ratios as plain numbers: a raw 15000 is 1.5. Multiplying a product by 10000 and
        // truncating it brings it back to raw units, so 1.5 times 0.5 gives 7500.
        var decimals = ratios.Select(ratio => ratio.RawValue / 10000m).ToArray();
        yield return Compare("ratio product", () =>
        {
            var sum = 0L;
            // Starts at 1 because each ratio is multiplied by the one before it.
            for (var i = 1; i < Count; i++)
                sum += (ratios[i] * ratios[i - 1]).RawValue;
            return sum;
        }, "decimal, cut", () =>
        {
            var sum = 0m;
            for (var i = 1; i < Count; i++)
                sum += decimal.Truncate(decimals[i] * decimals[i - 1] * 10000);
            return (long)sum;
        });

        // Made outside the loops, so both generators go on from pass to pass instead of repeating
        // their first draws.
        var (random, framework) = (new PseudoRandom(1), new Random(1));
        yield return Compare("random draw", () =>
        {
            var sum = 0L;
            for (var i = 0; i < Count; i++)
                sum += random.Next(0, 10000);
            return sum;
        }, "seeded System.Random", () =>
        {
            var sum = 0L;
            for (var i = 0; i < Count; i++)
                sum += framework.Next(0, 10000);
            return sum;
        });

        var places = Enumerable.Range(0, Count).Select(_ => new Vec2(source.NextSingle() * 20 - 10, source.NextSingle() * 20 - 10))
            .ToArray();
        var vectors = places.Select(place => new Vector2(place.X, place.Y)).ToArray();
        var circles = places.Select(place => new Circle(place, 1)).ToArray();
        Shape[] shapes =
        [
            new Circle(Vec2.Zero, 4), new OBB(Vec2.Zero, new Vec2(1, 2), 8, 4), new Fan(Vec2.Zero, new Vec2(1, 0), 8f, 1.5f),
            new Donut(Vec2.Zero, new Vec2(1, 0), 8f, 3f, 4f), new LineSegment(new(-8, -8), new(8, 8)),
        ];
        foreach (var shape in shapes)
            yield return Compare($"{shape.ShapeType} against circles", () =>
            {
                var hits = 0L;
                foreach (var circle in circles)
                    hits += shape.Collide(circle) ? 1 : 0;
                return hits;
            }, "Vector2 distance", () =>
            {
                var hits = 0L;
                // One bare distance test, the same beside each shape: it is a yardstick for cost
                // and needn't count the same hits.
                foreach (var place in vectors)
                    hits += Vector2.DistanceSquared(place, Vector2.Zero) <= 25 ? 1 : 0;
                return hits;
            });
    }

    /// <summary>The two in turn, so that both meet the same machine; the quickest turn counts.</summary>
    private static string Compare(string name, Func<long> ours, string yardstick, Func<long> theirs)
    {
        var (best, other, allocated) = (double.MaxValue, double.MaxValue, 0L);
        for (var turn = 0; turn < Turns; turn++)
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            best = Math.Min(best, Nanoseconds(ours));
            // Overwritten in each turn, so the last one is reported and what is allocated only at
            // the start doesn't show.
            allocated = GC.GetAllocatedBytesForCurrentThread() - before;
            other = Math.Min(other, Nanoseconds(theirs));
        }
        return $"{name}: {best:0.0} ns, {allocated} bytes allocated by {Count * Passes:N0} (goal: 0); {yardstick}: {other:0.0} ns";
    }

    private static double Nanoseconds(Func<long> work)
    {
        var start = Stopwatch.GetTimestamp();
        for (var pass = 0; pass < Passes; pass++)
            work();
        // 500 passes of 1024 are 512,000 operations, so 1.024 ms gives 2 ns for one. The loops
        // must keep to Count for this to hold.
        return Stopwatch.GetElapsedTime(start).TotalNanoseconds / Passes / Count;
    }
}
