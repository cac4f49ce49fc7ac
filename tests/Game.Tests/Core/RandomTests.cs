/*
 * Pins the numbers that the random generators give, so that a seed keeps its meaning. The first
 * tests compare raw outputs and ranges with fixed values, the next rebuilds a stream from its seed
 * and draw count, and the last feeds scripted draws to the list helpers to show how many they take
 * and when.
 */
namespace Zorv.Game.Tests.Core;

public class RandomTests
{
    [Theory]
    [InlineData(5489, 3499211612)]
    [InlineData(1, 1791095845)]
    [InlineData(42, 1608637542)]
    [InlineData(-1, 419326371)]
    public void Outputs_match_the_published_generator(int seed, uint first) =>
        Assert.Equal(first, new MersenneTwister(seed).genrand_int32());

    [Fact]
    public void Seeding_by_an_array() => Assert.Equal(1067595299u, new MersenneTwister([0x123, 0x234, 0x345, 0x456]).genrand_int32());

    [Fact]
    public void Ranges_and_bytes()
    {
        MersenneTwister One() => new(1);
        // Seed 1 first gives 1791095845, about 0.417 of the 32-bit range: that is 4 out of ten
        // values, and 3 among 1 to 6.
        Assert.Equal([4, 9, 7, 9, 0], Draw(One(), r => r.Next(0, 10)));
        Assert.Equal([3, 6, 5, 6, 1], Draw(One(), r => r.NextIncludeMax(1, 6)));
        // Swapped bounds give the same numbers as ordered ones.
        Assert.Equal([4, 9, 7, 9, 0], Draw(One(), r => r.Next(10, 0)));
        Assert.Equal("12FA603575C0", Convert.ToHexString(One().NextBytes(6)));

        static int[] Draw(MersenneTwister random, Func<MersenneTwister, int> draw) => [.. Enumerable.Range(0, 5).Select(_ => draw(random))];
    }

    [Fact]
    public void A_stream_is_its_seed_and_count()
    {
        var fresh = new PseudoRandom(7);
        // An empty range must still use up a draw, or the fourth value would not match a stream
        // started at count 3.
        for (var i = 0; i < 3; i++)
            fresh.Next(1, 1);
        var fourth = fresh.Next();
        var rebuilt = new PseudoRandom(7, 3);
        Assert.Equal(fourth, rebuilt.Next());
        rebuilt.SetSequence(3);
        Assert.Equal((fourth, 4), (rebuilt.Next(), rebuilt.Sequence));
        // A refused call must leave the count at 4.
        Assert.ThrowsAny<Exception>(() => rebuilt.NextULong());
        Assert.Equal(4, rebuilt.Sequence);
    }

    [Fact]
    public void Shuffles_draw_as_they_are_walked()
    {
        // Randomize takes the first two values: places 2 and 0 change, then 1 and 0, which turns
        // a, b, c into b, c, a.
        var script = new Scripted(0, 0, 2, 1, 2, 9);
        List<string> list = ["a", "b", "c"];
        list.Randomize(script);
        Assert.Equal(["b", "c", "a"], list);
        var shuffled = new[] { "a", "b", "c" }.Shuffle(script);
        // Shuffle has drawn nothing yet; its three draws come only when ToList walks it.
        Assert.Equal(2, script.Draws);
        Assert.Equal(["c", "b", "a"], shuffled.ToList());
        Assert.Equal(5, script.Draws);
        int[] weights = [3, 0, 5, -2, 2];
        // Negative weights count as nothing: the running sums are 3, 3, 8, 8, 10, so a draw of 9
        // lands on the last element.
        Assert.Equal(2, weights.RandomElementByWeight(script, w => w));
        // A single candidate needs no draw, so the count stays at 6.
        Assert.Equal([4, 4], new[] { 4 }.RandomElementByWeight(script, 2, w => w).ToList());
        Assert.Equal(6, script.Draws);
    }

    /// <summary>
    /// Hands out the given values in order and ignores the ranges asked for; a draw past the last
    /// one throws.
    /// </summary>
    private sealed class Scripted(params int[] values) : IRandomService
    {
        public int Draws { get; private set; }
        public int Next() => values[Draws++];
        public int Next(int maxValue) => Next();
        public int Next(int minValue, int maxValue) => Next();
        public int NextIncludeMax(int minValue, int maxValue) => Next();
        public float NextFloat() => Next();
        public double NextDouble() => Next();
        public ulong NextULong() => (ulong)Next();
    }
}
