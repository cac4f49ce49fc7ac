namespace Zorv.Battles;

/// <summary>
/// The hash of a record: each member's own folded in with the multiplier 397. Texts count by their xxHash, the same in every run.
/// </summary>
internal readonly struct Hash397(int value)
{
    private readonly int sum = value;

    public static Hash397 Of(int first) => new(first);

    public static Hash397 Of(long first) => new(Fold(first));

    public Hash397 And(int next) => new(unchecked(sum * 397) ^ next);

    public Hash397 And(long next) => And(Fold(next));

    public Hash397 And(string? next) => And(unchecked((int)XXHashService.CalculateHash(next)));

    public static implicit operator int(Hash397 hash) => hash.sum;

    private static int Fold(long number) => unchecked((int)number ^ (int)(number >> 32));
}
