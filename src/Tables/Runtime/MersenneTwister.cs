/*
 * Produces a repeatable stream of pseudo-random numbers from a seed or an array of seeds, and can
 * XOR that stream over a block of words. Seeding fills mt and leaves mti at its end, so the first
 * draw goes through Regenerate, which renews the 624 words in place. After that genrand_int32
 * hands them out one by one in scrambled form, and the other number methods scale or cut its
 * result. They share mti, so a seed repeats its values only if the calls come in the same order.
 */
using System.Numerics;
using System.Runtime.InteropServices;

namespace Zorv.Core;

/// <summary>MT19937 as published. Table keys are drawn from it, so every output must match.</summary>
public class MersenneTwister
{
    private const int N = 624, M = 397;
    private const uint MATRIX_A = 0x9908B0DF, UPPER_MASK = 0x80000000, LOWER_MASK = 0x7FFFFFFF;
    private const double PerStep = 1.0 / 4294967296.0;
    /// <summary>
    /// Dividing by 2^32 - 1 turns the largest draw, 0xFFFFFFFF, into exactly 1, where PerStep
    /// leaves it just below.
    /// </summary>
    private const double PerStepIncludingOne = 1.0 / 4294967295.0;

    private readonly uint[] mt = new uint[N];
    /// <summary>
    /// Index of the next unused word: N means that the words are used up, N + 1 that they were not
    /// seeded.
    /// </summary>
    private int mti = N + 1;

    public MersenneTwister() => Initialize();

    public MersenneTwister(int seed)
    {
        init_genrand((uint)seed);
        Seed = seed;
    }

    public MersenneTwister(int[] init) => Initialize(init);

    public int Seed { get; }

    public static int MaxRandomInt => 0x7FFFFFFF;

    public void Initialize() => init_genrand((uint)DateTime.Now.Millisecond);

    public void Initialize(int seed) => init_genrand((uint)seed);

    public void Initialize(int[] init)
    {
        ArgumentNullException.ThrowIfNull(init);
        init_by_array(init);
    }

    public int Next() => (int)(genrand_int32() >> 1);

    public int genrand_int31() => Next();

    public int Next(int maxValue) => Next(0, maxValue);

    /// <summary>Half-open; swapped bounds are put right. Always one draw.</summary>
    public int Next(int minValue, int maxValue) => InRange(minValue, maxValue, 0);

    public int NextIncludeMax(int minValue, int maxValue) => InRange(minValue, maxValue, 1);

    private int InRange(int minValue, int maxValue, int extra)
    {
        // Bounds 2 and 5 give a width of 3 and results 2 to 4, or with extra = 1 a width of 4 and
        // results 2 to 5. Equal bounds without extra return low, yet still use up a draw.
        var (low, high) = minValue > maxValue ? (maxValue, minValue) : (minValue, maxValue);
        double width = unchecked(high - low + extra);
        // Floor is needed for negative bounds: with low = -3 a sum of -2.5 must become -3, while a
        // bare cast would give -2.
        return (int)Math.Floor(genrand_int32() * PerStep * width + low);
    }

    public byte[] NextBytes(int count)
    {
        var bytes = new byte[count];
        NextBytes(bytes);
        return bytes;
    }

    /// <summary>
    /// Four bytes share one draw, lowest byte first, and a shorter last group uses up a whole draw
    /// too. As Next gives 31 bits, the fourth byte of a group is at most 0x7F.
    /// </summary>
    public void NextBytes(Span<byte> bytes)
    {
        for (var i = 0; i < bytes.Length; i += 4)
        {
            var value = Next();
            for (var j = i; j < bytes.Length && j < i + 4; j++, value >>= 8)
                bytes[j] = (byte)value;
        }
    }

    public float NextFloat() => (float)(genrand_int32() * PerStep);

    public float NextFloat(bool includeOne) => (float)(genrand_int32() * (includeOne ? PerStepIncludingOne : PerStep));

    public float NextFloatPositive() => (float)((genrand_int32() + 0.5) * PerStep);

    public double NextDouble() => genrand_int32() * PerStep;

    public double NextDouble(bool includeOne) => genrand_int32() * (includeOne ? PerStepIncludingOne : PerStep);

    public double NextDoublePositive() => (genrand_int32() + 0.5) * PerStep;

    public double genrand_real1() => NextDouble(true);

    public double genrand_real2() => NextDouble();

    public double genrand_real3() => NextDoublePositive();

    public double Next53BitRes()
    {
        // The first draw gives the upper 27 bits and the second the lower 26; 2^26 moves them
        // apart and 2^53 scales the sum to below 1.
        var high = genrand_int32() >> 5;
        var low = genrand_int32() >> 6;
        return (high * 67108864.0 + low) * (1.0 / 9007199254740992.0);
    }

    public double genrand_res53() => Next53BitRes();

    public uint genrand_int32()
    {
        if (mti >= N)
            Regenerate();
        // Only a copy is scrambled, because Regenerate needs the raw word. XOR repeats these
        // steps, so both must change together.
        var y = mt[mti++];
        y ^= y >> 11;
        y ^= (y << 7) & 0x9D2C5680;
        y ^= (y << 15) & 0xEFC60000;
        return y ^ (y >> 18);
    }

    /// <summary>XORs each word with what `Next` would give, many at a time: table files hold tens of millions of words.</summary>
    public void XOR(Span<int> words)
    {
        while (words.Length > 0)
        {
            if (mti >= N)
                Regenerate();
            // A pass stops at the end of the state: 1000 words right after seeding go as 624 and
            // then 376.
            var count = Math.Min(words.Length, N - mti);
            var source = mt.AsSpan(mti, count);
            var target = MemoryMarshal.Cast<int, uint>(words[..count]);
            var i = 0;
            for (; i <= count - Vector<uint>.Count; i += Vector<uint>.Count)
            {
                var y = new Vector<uint>(source[i..]);
                y ^= y >>> 11;
                y ^= (y << 7) & new Vector<uint>(0x9D2C5680);
                y ^= (y << 15) & new Vector<uint>(0xEFC60000);
                y ^= y >>> 18;
                (new Vector<uint>(target[i..]) ^ (y >>> 1)).CopyTo(target[i..]);
            }
            // Next reads at mti, so the words done as vectors must be counted before the tail
            // loop, which then moves mti itself.
            mti += i;
            for (; i < count; i++)
                words[i] ^= Next();
            words = words[count..];
        }
    }

    private void Regenerate()
    {
        if (mti == N + 1)
            init_genrand(5489);
        // The order matters: the first 227 words mix in old words 397 places ahead, the following
        // ones mix in words just renewed 227 places back, and the last one wraps round to the new
        // mt[0].
        Twist(0, N - M, M);
        Twist(N - M, N - 1, M - N);
        mt[N - 1] = Twisted(mt[N - 1], mt[0], mt[M - 1]);
        mti = 0;
    }

    /// <summary>Renews mt[from..to]; `ahead` is more than a vector's width away on either side, so many can go at once.</summary>
    private void Twist(int from, int to, int ahead)
    {
        var k = from;
        for (; k <= to - Vector<uint>.Count; k += Vector<uint>.Count)
        {
            var y = (new Vector<uint>(mt, k) & new Vector<uint>(UPPER_MASK)) | (new Vector<uint>(mt, k + 1) & new Vector<uint>(LOWER_MASK));
            // Zero minus the lowest bit gives all ones for odd words and zero for even ones, which
            // selects MATRIX_A without a branch.
            var odd = Vector<uint>.Zero - (y & Vector<uint>.One);
            (new Vector<uint>(mt, k + ahead) ^ (y >>> 1) ^ (odd & new Vector<uint>(MATRIX_A))).CopyTo(mt, k);
        }
        for (; k < to; k++)
            mt[k] = Twisted(mt[k], mt[k + 1], mt[k + ahead]);
    }

    private static uint Twisted(uint high, uint low, uint other)
    {
        var y = (high & UPPER_MASK) | (low & LOWER_MASK);
        return other ^ (y >> 1) ^ ((y & 1) == 0 ? 0 : MATRIX_A);
    }

    private void init_genrand(uint seed)
    {
        mt[0] = seed;
        for (var i = 1; i < N; i++)
            mt[i] = 1812433253 * (mt[i - 1] ^ (mt[i - 1] >> 30)) + (uint)i;
        mti = N;
    }

    private void init_by_array(int[] key)
    {
        init_genrand(19650218);
        int i = 1, j = 0;
        // Runs long enough to touch the whole state and take in the whole key, whichever is
        // longer. The key needs at least one element, as key[0] is read at once.
        for (var k = Math.Max(N, key.Length); k > 0; k--)
        {
            mt[i] = (mt[i] ^ ((mt[i - 1] ^ (mt[i - 1] >> 30)) * 1664525)) + (uint)key[j] + (uint)j;
            Advance(ref i);
            j = j + 1 < key.Length ? j + 1 : 0;
        }
        for (var k = N - 1; k > 0; k--)
        {
            mt[i] = (mt[i] ^ ((mt[i - 1] ^ (mt[i - 1] >> 30)) * 1566083941)) - (uint)i;
            Advance(ref i);
        }
        // One set bit rules out an all-zero state, which would yield nothing but zeros.
        mt[0] = UPPER_MASK;
    }

    private void Advance(ref int i)
    {
        if (++i < N)
            return;
        // Each step mixes in the word before it, so mt[0] takes over the last word before i starts
        // again at 1.
        mt[0] = mt[N - 1];
        i = 1;
    }
}
