namespace Zorv.Battles;

/// <summary>
/// What one damage effect comes to: the power before defence, the damage after everything, and the critical multiplier in basis points.
/// </summary>
public readonly record struct DamageResult(long AttackPower, long Damage, long CriticalMultiplier, FontType HitResultType)
{
    public static readonly DamageResult Missed = new(0, 0, 0, FontType.Miss);

    public override int GetHashCode() => Hash397.Of(AttackPower).And(Damage).And(CriticalMultiplier).And((int)HitResultType);
}
