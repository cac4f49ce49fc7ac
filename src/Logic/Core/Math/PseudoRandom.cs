/*
 * Wraps a Mersenne Twister with a draw counter, so that seed and count together name a place in
 * the stream. The draw methods raise `Sequence` and then delegate to the generator. `Reset` makes
 * a new generator and `Skip` discards outputs up to the wanted count, which is also how
 * `SetSequence` moves about. The count matches the stream only while a draw uses up one 32-bit
 * output.
 */
namespace Zorv.Core;

public interface IRandomService
{
    public int Next();
    public int Next(int maxValue);
    public int Next(int minValue, int maxValue);
    public int NextIncludeMax(int minValue, int maxValue);
    public float NextFloat();
    public double NextDouble();
    public ulong NextULong();
}

public interface IPseudoRandomService : IRandomService
{
    public int Sequence { get; }
    public ulong Seed { get; }
    public void SetSequence(int sequence);
    public void Reset(int seed, int sequence);
    public void Reset(ulong seed, int sequence);
}

/// <summary>Counts its draws, so that a stream can be rebuilt from seed and count. Every draw adds exactly one.</summary>
public class PseudoRandom : IPseudoRandomService
{
    /// <summary>
    /// Set by `Reset`, which the constructors call. `Reset` is virtual, so an override runs before
    /// the derived constructor's body.
    /// </summary>
    private MersenneTwister random = null!;

    public PseudoRandom() : this(CreateTimeBasedSeed())
    {
    }

    public PseudoRandom(int seed) => Reset(seed, 0);

    public PseudoRandom(int seed, int count) => Reset(seed, count);

    public virtual int Sequence { get; private set; }

    /// <summary>
    /// The checked cast throws OverflowException for a negative seed, and `ToString` reads this
    /// property too.
    /// </summary>
    public virtual ulong Seed => checked((ulong)random.Seed);

    /// <summary>
    /// The mask clears the sign bit, so the seed is never negative: a tick count of -1 gives
    /// 2147483647. Calls within the same tick get equal seeds.
    /// </summary>
    public static int CreateTimeBasedSeed() => Environment.TickCount & 0x7FFFFFFF;

    public virtual void SetSequence(int sequence)
    {
        // The generator cannot run backward. From 5, going to 8 discards three outputs, but going
        // to 2 seeds anew and discards two.
        if (Sequence >= sequence)
            Reset(random.Seed, sequence);
        else
            Skip(sequence);
    }

    public virtual void Reset(int seed, int sequence)
    {
        random = new MersenneTwister(seed);
        Sequence = 0;
        Skip(sequence);
    }

    /// <summary>
    /// Seeds above int.MaxValue throw OverflowException rather than wrap into another stream.
    /// </summary>
    public virtual void Reset(ulong seed, int sequence) => Reset(checked((int)seed), sequence);

    private void Skip(int sequence)
    {
        for (var i = Sequence; i < sequence; i++)
            random.genrand_int32();
        Sequence = sequence;
    }

    public virtual int Next()
    {
        Sequence++;
        return random.Next();
    }

    public virtual int Next(int maxValue)
    {
        Sequence++;
        return random.Next(0, maxValue);
    }

    public virtual int Next(int minValue, int maxValue)
    {
        Sequence++;
        return random.Next(minValue, maxValue);
    }

    public virtual int NextIncludeMax(int minValue, int maxValue)
    {
        Sequence++;
        return random.NextIncludeMax(minValue, maxValue);
    }

    public virtual float NextFloat()
    {
        Sequence++;
        return random.NextFloat();
    }

    public float NextFloat(bool includeOne)
    {
        Sequence++;
        return random.NextFloat(includeOne);
    }

    public float NextFloatPositive()
    {
        Sequence++;
        return random.NextFloatPositive();
    }

    public virtual double NextDouble()
    {
        Sequence++;
        return random.NextDouble();
    }

    public virtual ulong NextULong() => throw new NotImplementedException("The stream counts 32-bit draws only.");

    public override string ToString() => $"[{GetType().FullName}]:Seed:{Seed}/Sequence:{Sequence}";
}
