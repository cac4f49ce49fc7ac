namespace Zorv.Battles;

/// <summary>How much weaker each further hit of one projectile is, down to a floor. Without rates every hit is full.</summary>
internal readonly struct HitFalloff(long reduceRatePerHit, long maxReducedRate)
{
    private const float OneRate = 0.0001f;

    private readonly float reducePerHit = reduceRatePerHit * OneRate;
    private readonly float floor = maxReducedRate * OneRate;

    public long Apply(long damageDistributeRate, int hitsBefore) =>
        Truncate.ToInt64(MathF.Max(1f - reducePerHit * hitsBefore, floor) * damageDistributeRate);
}
