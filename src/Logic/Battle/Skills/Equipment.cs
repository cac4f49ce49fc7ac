/*
 * Models worn equipment as an identity, a level and a list of typed options, and turns options
 * into lasting stat changes. An Equipment built from its setting works out each option's value for
 * its level through BattleEntityStatFactory and keeps it in an option collection, where repeats of
 * one kind can be summed. EquipmentService finds the stat by cutting the suffix off the option's
 * enumeration name, so the names in EquipmentOptionType and StatType have to agree.
 */
using System.Collections.ObjectModel;

namespace Zorv.Battles;

/// <summary>A flat amount, or a rate for the `_Coefficient` kinds.</summary>
public readonly record struct EquipmentOption(EquipmentOptionType OptionType, long Value) : IComparable<EquipmentOption>, IComparable
{
    public bool IsValid => OptionType != EquipmentOptionType.None && Value != 0;

    /// <summary>
    /// Orders by kind first and compares values only within one kind, so a small value of a later
    /// kind still sorts after a large value of an earlier one.
    /// </summary>
    public int CompareTo(EquipmentOption other) =>
        OptionType != other.OptionType ? OptionType.CompareTo(other.OptionType) : Value.CompareTo(other.Value);

    /// <summary>
    /// Null and foreign types sort before every option.
    /// </summary>
    public int CompareTo(object? other) => other is EquipmentOption option ? CompareTo(option) : 1;

    public override int GetHashCode() => HashFold.Of((int)OptionType, Value.GetHashCode());

    public static bool operator <(EquipmentOption a, EquipmentOption b) => a.CompareTo(b) < 0;
    public static bool operator <=(EquipmentOption a, EquipmentOption b) => a.CompareTo(b) <= 0;
    public static bool operator >(EquipmentOption a, EquipmentOption b) => a.CompareTo(b) > 0;
    public static bool operator >=(EquipmentOption a, EquipmentOption b) => a.CompareTo(b) >= 0;

    public override string ToString() => FormattableString.Invariant($"{OptionType}:{Value}");
}

/// <summary>Keeps repeats, in order.</summary>
public class EquipmentOptionCollection : Collection<EquipmentOption>
{
    public EquipmentOptionCollection()
    {
    }

    /// <summary>
    /// Collection wraps the given list instead of copying it, so changes on either side show on the
    /// other, and an array or read-only list makes Add throw.
    /// </summary>
    public EquipmentOptionCollection(IList<EquipmentOption> options) : base(options)
    {
    }

    public IEnumerable<EquipmentOptionType> AllTypes => this.Select(option => option.OptionType).Distinct();

    public void Add(EquipmentOptionType stat, long value) => Add(new EquipmentOption(stat, value));

    public void AddRange(IEnumerable<EquipmentOption>? additionalOptions)
    {
        // Adding the collection to itself would change it while it is being enumerated, which
        // throws.
        if (additionalOptions == null || ReferenceEquals(additionalOptions, this))
            return;
        foreach (var option in additionalOptions)
            Add(option);
    }

    public IEnumerable<long> AllValues(EquipmentOptionType type) =>
        this.Where(option => option.OptionType == type).Select(option => option.Value);

    public void RemoveAll(EquipmentOptionType type)
    {
        // Runs backwards because RemoveAt shifts later items down: going forwards, removing index
        // 1 would move item 2 into its place and skip it.
        for (var i = Count - 1; i >= 0; i--)
            if (this[i].OptionType == type)
                RemoveAt(i);
    }

    public bool Contains(EquipmentOptionType type) => this.Any(option => option.OptionType == type);

    /// <summary>
    /// Gives 0 when the kind is absent; LINQ's Sum throws on overflow instead of wrapping.
    /// </summary>
    public long GetOptionSum(EquipmentOptionType type) => AllValues(type).Sum();
}

/// <summary>A worn piece with its options at its level.</summary>
public class Equipment : IEquatable<Equipment>
{
    /// <summary>
    /// One shared instance with UniqueId 0. Its Options list can be changed, and a change would
    /// show for every holder, so leave it empty.
    /// </summary>
    public static readonly Equipment Invalid = new();

    public Equipment()
    {
    }

    public Equipment(EquipmentSetting setting, EquipmentStatExcel stats, EquipmentExcel row)
    {
        ServerId = setting.ServerId;
        UniqueId = setting.UniqueId;
        Level = setting.Level;
        Tier = setting.Tier;
        DamageFactorGroupId = stats.DamageFactorGroupId;
        // StatType, MinStat and MaxStat are parallel columns read by the same index. Values are
        // fixed here for this level, and options of value 0 are kept too.
        for (var i = 0; i < stats.StatTypeLength; i++)
            Options.Add(stats.StatType(i),
                BattleEntityStatFactory.CalcEquipmentLevelStat(stats.StatLevelUpType, stats.MinStat(i), stats.MaxStat(i), Level,
                    (int)row.MaxLevel));
    }

    public long ServerId { get; }
    public long UniqueId { get; }
    public int Level { get; }
    public long StackCount { get; }
    public int Tier { get; }
    public EquipmentOptionCollection Options { get; } = [];
    public string? DamageFactorGroupId { get; }

    public bool IsValid => UniqueId != 0;

    public bool HasOption(EquipmentOptionType optionType) => Options.Contains(optionType);

    /// <summary>
    /// Options are left out because the constructor works them out again from the setting and its
    /// table rows.
    /// </summary>
    public EquipmentSetting ToEquipmentSetting() => new(ServerId, UniqueId, Level, Tier);

    /// <summary>
    /// Tier and options do not take part, and GetHashCode uses the same three values as this
    /// comparison.
    /// </summary>
    public bool Equals(Equipment? other) => ReferenceEquals(this, other)
        || (other is not null && ServerId == other.ServerId && UniqueId == other.UniqueId && Level == other.Level);

    public override bool Equals(object? other) => Equals(other as Equipment);

    public override int GetHashCode() => HashFold.Of(UniqueId.GetHashCode(), ServerId.GetHashCode(), Level);

    public static bool operator ==(Equipment? a, Equipment? b) => a is not null && a.Equals(b);

    public static bool operator !=(Equipment? a, Equipment? b) => !(a == b);
}

public static class EquipmentService
{
    private const string Base = "_Base", Coefficient = "_Coefficient";

    public static StatChangeEffect? ToStatChangeEffect(EquipmentOption itemOption) =>
        ToStatChangeEffect(itemOption.OptionType, itemOption.Value);

    /// <summary>The stat of the same name, for good. None for options that change no stat.</summary>
    public static StatChangeEffect? ToStatChangeEffect(EquipmentOptionType optionType, long value)
    {
        var name = optionType.ToString();
        // These names carry the suffixes too, so they must be turned away before the checks below
        // try to parse a stat from them.
        if (optionType is EquipmentOptionType.HPRecoverOnKill_Base or EquipmentOptionType.HPRecoverOnKill_Coefficient)
            return null;
        // "X_Base" gives stat X with the value as flat amount and a rate of 0; "X_Coefficient"
        // below does the reverse. Enum.Parse throws if StatType has no member X.
        if (name.EndsWith(Base, StringComparison.Ordinal))
            return new StatChangeEffect(Enum.Parse<StatType>(name[..^Base.Length]), value, 0, int.MaxValue);
        return name.EndsWith(Coefficient, StringComparison.Ordinal)
            ? new StatChangeEffect(Enum.Parse<StatType>(name[..^Coefficient.Length]), 0, value, int.MaxValue) : null;
    }

    public static bool IsExpCategory(EquipmentCategory category) => category is EquipmentCategory.Exp or EquipmentCategory.WeaponExpGrowthA
        or EquipmentCategory.WeaponExpGrowthB or EquipmentCategory.WeaponExpGrowthC or EquipmentCategory.WeaponExpGrowthZ;
}
