/*
 * Decides by at most one draw whether a chance in basis points comes true.
 */
namespace Zorv.Rules;

public static class ProbabilityService
{
    /// <summary>
    /// Without a random service the answer is false, even for a certain chance.
    /// </summary>
    public static bool IsSuccess(IRandomService? random, BasisPoint probability) => IsSuccess(random, probability.RawValue);

    /// <summary>What is certain or impossible draws nothing.</summary>
    public static bool IsSuccess(IRandomService? random, long basisPointRawValue) =>
        random != null && basisPointRawValue > 0
        && (basisPointRawValue >= BasisPoint.Multiplier || random.Next(0, (int)BasisPoint.Multiplier) < basisPointRawValue);
}
