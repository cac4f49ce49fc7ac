/*
 * Keeps running totals, extremes and counts of damage or healing under one key: the other party's
 * entity kind, the category and the skill source. Reset puts the counters in their starting state,
 * Add folds in one hit or heal at a time, and Is tells whether a log belongs to a wanted key.
 * HeroSummary holds lists of these logs, finds them through Is and creates one when a key first
 * turns up.
 */
namespace Zorv.Battles;

public enum BattleLogActionType
{
    None,
    Given,
    Taken,
}

public enum BattleLogCategory
{
    None,
    Damage,
    Heal,
}

public enum BattleLogSourceType
{
    None,
    Normal,
    Ex,
    Public,
    Passive,
    ExtraPassive,
    Etc,
}

/// Everything exchanged with one kind of party, by one category and source. "Calculated" is the amount before the target's
/// reductions, "applied" the amount that took effect.
public class BattleNumericLog : IEquatable<BattleNumericLog>
{
    public BattleEntityType EntityType;
    public BattleLogCategory Category;
    public BattleLogSourceType Source;
    public long CalculatedSum;
    public long AppliedSum;
    public long Count;
    public long CriticalMultiplierMax;
    public long CriticalCount;
    public long CalculatedMin;
    public long CalculatedMax;
    public long AppliedMin;
    public long AppliedMax;

    /// <summary>
    /// Leaves the fields at their defaults, with the minimums at 0, so Reset has to run before Add
    /// can find a true minimum.
    /// </summary>
    public BattleNumericLog()
    {
    }

    public BattleNumericLog(BattleEntityType entityType, BattleLogCategory category, BattleLogSourceType source)
    {
        (EntityType, Category, Source) = (entityType, category, source);
        Reset();
    }

    public void Reset()
    {
        CalculatedSum = AppliedSum = Count = CriticalMultiplierMax = CriticalCount = CalculatedMax = AppliedMax = 0;
        // Minimums start high so that a smaller first amount replaces them; starting from 0, no
        // positive amount ever could.
        CalculatedMin = AppliedMin = int.MaxValue;
    }

    public void Add(long calculated, long applied, bool isCritical, long criticalMultiplier)
    {
        CalculatedMax = Math.Max(CalculatedMax, calculated);
        CalculatedMin = Math.Min(CalculatedMin, calculated);
        AppliedMax = Math.Max(AppliedMax, applied);
        AppliedMin = Math.Min(AppliedMin, applied);
        CriticalMultiplierMax = Math.Max(CriticalMultiplierMax, criticalMultiplier);
        CalculatedSum += calculated;
        AppliedSum += applied;
        Count++;
        if (isCritical)
            CriticalCount++;
    }

    public bool Is(BattleEntityType entityType, BattleLogCategory category, BattleLogSourceType source) =>
        EntityType == entityType && Category == category && Source == source;

    public virtual bool Equals(BattleNumericLog? other) => ReferenceEquals(this, other) || (other is not null
        && Is(other.EntityType, other.Category, other.Source)
        && CalculatedMax == other.CalculatedMax && CalculatedMin == other.CalculatedMin
        && AppliedMax == other.AppliedMax && AppliedMin == other.AppliedMin
        && CalculatedSum == other.CalculatedSum && AppliedSum == other.AppliedSum
        && Count == other.Count && CriticalCount == other.CriticalCount);

    public override bool Equals(object? other) => Equals(other as BattleNumericLog);

    /// <summary>
    /// Hashes only the key, which Equals also compares: equal logs hash alike, and the hash holds
    /// while amounts pile up.
    /// </summary>
    public override int GetHashCode() => HashCode.Combine(EntityType, Category, Source);
}
