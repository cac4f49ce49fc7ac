using System.Globalization;
using System.Numerics;

namespace Zorv.Network;

/// <summary>Finds the number behind the server's question. The hint is that number with its lowest bits cleared.</summary>
public static class ProofTokenHelper
{
    public static IProofHash Hash { get; } = new MD5ProofHash();

    public static string GetHash(long value) => Hash.Evaluate(value.ToString(CultureInfo.InvariantCulture));

    public static Task<long> SolveAsync(string question, long hint, CancellationToken token) =>
        Task.Run(() => Solve(question, hint, token), CancellationToken.None);

    /// <summary>0 when no number fits, or none was found before `token` was cancelled.</summary>
    public static long Solve(string question, long hint, CancellationToken token)
    {
        // Neither 0 nor the smallest number leaves a range that could be searched.
        if (hint is 0 or long.MinValue)
            return 0;
        var answer = 0L;
        Parallel.For(0L, 1L << BitOperations.TrailingZeroCount(hint), (offset, loop) =>
        {
            if (token.IsCancellationRequested)
            {
                loop.Stop();
                return;
            }
            if (GetHash(offset | hint) != question)
                return;
            Interlocked.Exchange(ref answer, offset | hint);
            loop.Stop();
        });
        return answer;
    }
}
