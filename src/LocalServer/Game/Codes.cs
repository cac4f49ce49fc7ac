namespace Zorv.LocalServer;

/// <summary>Numbers as players type them: of friends and of coupons.</summary>
internal static class Codes
{
    /// <summary>None that can be mistaken for another, or for a digit.</summary>
    private const string Letters = "ABCDEFGHJKLMNPQRSTUVWXYZ";

    private const int Length = 8;

    /// <summary>Letters^Length; the factor shares no divisor with it, so that no two numbers have one code.</summary>
    private const ulong Range = 110_075_314_176, Factor = 100_000_007;

    public static string Of(long number)
    {
        var rest = (ulong)number % Range * Factor % Range;
        var code = new char[Length];
        for (var i = 0; i < Length; i++, rest /= (ulong)Letters.Length)
            code[i] = Letters[(int)(rest % (ulong)Letters.Length)];
        return new string(code);
    }
}
