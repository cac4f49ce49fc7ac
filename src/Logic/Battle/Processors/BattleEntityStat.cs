/*
 * Holds an entity's stat values in an array indexed by StatType, beside flags and a list that
 * record which were written and in what order. Writes go through SetValue, which clamps to the
 * limits in force at that moment. Clone gives a sheet whose values change on their own. Equality
 * and hash leave out level, grade and limits.
 */
using System.Text;

namespace Zorv.Battles;

/// <summary>The stats of one entity. What was never written reads as 0.</summary>
public sealed class BattleEntityStat : IEquatable<BattleEntityStat>
{
    /// <summary>
    /// Must stay above Empty: static fields are initialised in textual order, and building Empty
    /// sizes its arrays by this. The highest enum value plus 1 leaves room for gaps between the
    /// values.
    /// </summary>
    private static readonly int TypeCount = (int)Enum.GetValues<StatType>().Max() + 1;
    private static readonly StatLimit NoLimit = new(long.MinValue, long.MaxValue, long.MinValue, long.MaxValue);

    /// <summary>Shared by all that have no stats: never write to it.</summary>
    public static readonly BattleEntityStat Empty = new();

    private readonly long[] values = new long[TypeCount];
    private readonly bool[] isWritten = new bool[TypeCount];
    private readonly List<StatType> written = [];
    private readonly CharacterLevelStatFactorExcel levelFactor;
    private IReadOnlyDictionary<StatType, StatLimit>? limits;

    /// <summary>Needs no tables.</summary>
    public BattleEntityStat() => (Level, Grade) = (1, 1);

    public BattleEntityStat(int level, int grade)
    {
        Level = level;
        Grade = grade;
        levelFactor = FactorOf(level);
    }

    public BattleEntityStat(IEnumerable<KeyValuePair<StatType, long>> values, int level, int grade,
        IReadOnlyDictionary<StatType, StatLimit>? limits) : this(level, grade)
    {
        foreach (var (type, value) in values)
            SetValue(type, value);
        // Set after the values, which are therefore stored unclamped; only later writes are held
        // to the limits. The copy shields them from changes to the caller's dictionary.
        this.limits = limits is null ? null : new Dictionary<StatType, StatLimit>(limits);
    }

    private BattleEntityStat(BattleEntityStat source)
    {
        Level = source.Level;
        Grade = source.Grade;
        limits = source.limits;
        source.values.CopyTo(values, 0);
        source.isWritten.CopyTo(isWritten, 0);
        written.AddRange(source.written);
        // A sheet made without tables stays free of them when copied.
        if (!source.levelFactor.IsEmpty)
            levelFactor = FactorOf(Level);
    }

    public int Level { get; set; }

    /// <summary>The star grade.</summary>
    public int Grade { get; }

    /// <summary>That of the level at which the sheet was made.</summary>
    public CharacterLevelStatFactorExcel LevelFactor => levelFactor.IsEmpty ? FactorOf(1) : levelFactor;

    private static CharacterLevelStatFactorExcel FactorOf(int level) => DataManager.Need<CharacterData>().GetLevelStatFactorData(level);

    /// <summary>In the order in which they were first written.</summary>
    public IReadOnlyList<StatType> StatTypes => written;

    public long this[StatType statType] => values[(int)statType];

    /// <summary>
    /// Tells a written 0 from a stat never written, which the indexer can't.
    /// </summary>
    public bool TryGetValue(StatType statType, out long value)
    {
        value = values[(int)statType];
        return isWritten[(int)statType];
    }

    /// <summary>Keeps to the stat's limits.</summary>
    public void SetValue(StatType statType, long value)
    {
        // With limits of 0 to 100, 150 is stored as 100 and -5 as 0.
        if (limits?.TryGetValue(statType, out var limit) == true)
            value = Math.Min(limit.StatMaxValue, Math.Max(limit.StatMinValue, value));
        values[(int)statType] = value;
        if (isWritten[(int)statType])
            return;
        isWritten[(int)statType] = true;
        written.Add(statType);
    }

    public StatLimit GetMinMaxValue(StatType statType) => limits?.TryGetValue(statType, out var limit) == true ? limit : NoLimit;

    /// <summary>
    /// Keeps the caller's dictionary itself and leaves stored values as they are: set the limits
    /// before writing values that must obey them.
    /// </summary>
    public void SetMinMaxValue(IReadOnlyDictionary<StatType, StatLimit>? limits) => this.limits = limits;

    public BattleEntityStat Clone() => new(this);

    /// <summary>Only the values count.</summary>
    public bool Equals(BattleEntityStat? other) => ReferenceEquals(this, other)
        || (other is not null && values.AsSpan().SequenceEqual(other.values) && isWritten.AsSpan().SequenceEqual(other.isWritten));

    public override bool Equals(object? obj) => Equals(obj as BattleEntityStat);

    /// <summary>The order of writing doesn't count.</summary>
    public override int GetHashCode()
    {
        var hash = 0;
        // The result changes as values are written, so a sheet that serves as a dictionary key
        // must not be written to.
        foreach (var type in written)
            hash ^= HashFold.Of((int)type, values[(int)type].GetHashCode());
        return hash;
    }

    public override string ToString()
    {
        var text = new StringBuilder();
        foreach (var type in written)
            text.Append(type).Append(" = ").Append(values[(int)type]).Append("\r\n");
        return text.ToString();
    }
}
