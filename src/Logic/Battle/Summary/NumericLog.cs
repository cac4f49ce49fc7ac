/*
 * Adds up damage and healing figures and keeps the start and end values of selected stats. A
 * BattleNumericLog is identified by entity type, category and source; Add folds each hit into its
 * sums, counts and extremes. HeroSummary keeps such logs in separate lists, and writes stats into
 * a StatSnapshotCollection when the battle begins and again when the unit is finalized.
 */
using System.Collections.ObjectModel;
using Newtonsoft.Json;

namespace Zorv.Battles;

public enum BattleLogCategory
{
    None = 0,
    Damage = 1,
    Heal = 2,
}

public enum BattleLogSourceType
{
    None = 0,
    Normal = 1,
    Ex = 2,
    Public = 3,
    Passive = 4,
    ExtraPassive = 5,
    Etc = 6,
}

/// <summary>The list a log stands in.</summary>
public enum BattleLogActionType
{
    None = 0,
    Given = 1,
    Taken = 2,
}

/// <summary>
/// The figures of one kind of other party, category and source. Calculated amounts are those before the target's reductions.
/// </summary>
public sealed class BattleNumericLog : IEquatable<BattleNumericLog>
{
    /// <summary>
    /// Starting value of both minimums, so the first ordinary amount replaces it; a log still
    /// showing it has no such amount yet.
    /// </summary>
    private const long NoMinimum = int.MaxValue;

    /// <summary>
    /// Does not call Reset, so the minimums start at 0. That suits a log whose properties are
    /// filled afterwards; one meant for Add needs Reset first.
    /// </summary>
    public BattleNumericLog()
    {
    }

    public BattleNumericLog(BattleEntityType entityType, BattleLogCategory category, BattleLogSourceType source)
    {
        EntityType = entityType;
        Category = category;
        Source = source;
        Reset();
    }

    public BattleEntityType EntityType { get; set; }
    public BattleLogCategory Category { get; set; }
    public BattleLogSourceType Source { get; set; }
    public long CalculatedSum { get; set; }
    public long AppliedSum { get; set; }
    public long Count { get; set; }
    public long CriticalMultiplierMax { get; set; }
    public long CriticalCount { get; set; }
    public long CalculatedMin { get; set; }
    public long CalculatedMax { get; set; }
    public long AppliedMin { get; set; }
    public long AppliedMax { get; set; }

    /// <summary>
    /// Hits of 100 calculated and 80 applied, then 50 and 50, give sums 150 and 130, minimums 50
    /// and 50, maximums 100 and 80, and Count 2. The multiplier's maximum is updated for hits that
    /// are not critical too.
    /// </summary>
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

    /// <summary>
    /// Clears the figures but keeps entity type, category and source, so the log can be filled
    /// again under the same identity.
    /// </summary>
    public void Reset()
    {
        CalculatedSum = AppliedSum = Count = CriticalMultiplierMax = CriticalCount = CalculatedMax = AppliedMax = 0;
        CalculatedMin = AppliedMin = NoMinimum;
    }

    /// <summary>
    /// CriticalMultiplierMax is not compared, so logs that differ only there are equal.
    /// </summary>
    public bool Equals(BattleNumericLog? other) => ReferenceEquals(this, other) || other is not null
        && EntityType == other.EntityType && Category == other.Category && Source == other.Source
        && CalculatedMax == other.CalculatedMax && CalculatedMin == other.CalculatedMin
        && AppliedMax == other.AppliedMax && AppliedMin == other.AppliedMin
        && CalculatedSum == other.CalculatedSum && AppliedSum == other.AppliedSum
        && Count == other.Count && CriticalCount == other.CriticalCount;

    public override bool Equals(object? obj) => Equals(obj as BattleNumericLog);

    /// <summary>
    /// Only the identifying fields are hashed, so the hash stays the same while Add changes the
    /// figures.
    /// </summary>
    public override int GetHashCode() => Hash397.Of((int)EntityType).And((int)Category).And((int)Source);
}

/// <summary>A stat at the start and at the end of the battle.</summary>
public sealed class StatSnapshot
{
    public StatType Stat { get; set; }
    public long Start { get; set; }
    public long End { get; set; }

    /// <summary>
    /// Negative when the stat fell: 1000 at the start and 850 at the end give -150.
    /// </summary>
    [JsonIgnore]
    public long Diff => End - Start;
}

public sealed class StatSnapshotCollection : KeyedCollection<StatType, StatSnapshot>
{
    /// <summary>
    /// HeroSummary asks this before each write, so a stat missing from the list never enters its
    /// snapshots through that path.
    /// </summary>
    public static bool ShouldWriteStatType(StatType stat) =>
        stat is StatType.MaxHP or StatType.AttackPower or StatType.DefensePower or StatType.HealPower
        or StatType.AccuracyPoint or StatType.AccuracyRate or StatType.DodgePoint or StatType.DodgeRate or StatType.CriticalPoint
        or StatType.CriticalChanceRate or StatType.CriticalResistChanceRate or StatType.CriticalDamageRate or StatType.HealEffectivenessRate
        or StatType.NormalAttackSpeed or StatType.RegenCost or StatType.DefensePenetration;

    public void WriteAtInit(StatType stat, long value) => Of(stat).Start = value;

    public void WriteAtFinalize(StatType stat, long value) => Of(stat).End = value;

    /// <summary>
    /// Finds or creates the entry, so start and end meet in one snapshot whichever is written
    /// first. Stat is set before Add because the collection reads its key from the item at that
    /// point.
    /// </summary>
    private StatSnapshot Of(StatType stat)
    {
        if (!TryGetValue(stat, out var snapshot))
            Add(snapshot = new StatSnapshot { Stat = stat });
        return snapshot;
    }

    protected override StatType GetKeyForItem(StatSnapshot item) => item.Stat;
}
