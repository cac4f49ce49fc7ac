/*
 * Keeps the value of selected stats at the start and the end of a battle, one entry per stat.
 * HeroSummary filters with ShouldWriteStatType and then calls WriteAtInit and WriteAtFinalize,
 * which share an entry through the stat as key.
 */
using System.Collections.ObjectModel;
using Newtonsoft.Json;

namespace Zorv.Battles;

public class StatSnapshot
{
    public StatType Stat;
    public long Start;
    public long End;

    /// <summary>
    /// Negative when the stat fell: 100 to 80 gives -20.
    /// </summary>
    [JsonIgnore] public long Diff => End - Start;
}

public class StatSnapshotCollection : KeyedCollection<StatType, StatSnapshot>
{
    protected override StatType GetKeyForItem(StatSnapshot item) => item.Stat;

    public static bool ShouldWriteStatType(StatType stat) => stat is StatType.MaxHP or StatType.AttackPower or StatType.DefensePower
        or StatType.HealPower or StatType.AccuracyPoint or StatType.AccuracyRate or StatType.DodgePoint or StatType.DodgeRate
        or StatType.CriticalPoint or StatType.CriticalChanceRate or StatType.CriticalResistChanceRate or StatType.CriticalDamageRate
        or StatType.HealEffectivenessRate or StatType.NormalAttackSpeed or StatType.RegenCost or StatType.DefensePenetration;

    public void WriteAtInit(StatType stat, long value) => Entry(stat).Start = value;

    public void WriteAtFinalize(StatType stat, long value) => Entry(stat).End = value;

    /// <summary>
    /// Creates the entry on first use, so either write may come first; the side not written stays
    /// 0.
    /// </summary>
    private StatSnapshot Entry(StatType stat)
    {
        if (!TryGetValue(stat, out var entry))
            Add(entry = new StatSnapshot { Stat = stat });
        return entry;
    }
}
