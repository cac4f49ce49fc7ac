using System.Globalization;

namespace Zorv.Battles;

/// <summary>
/// An effect as the data file defines it for one level of its group. The store writes group, template, level and rate from the record
/// around it.
/// </summary>
[WireNamespace("Zorv.Logic.Data")]
public abstract class LogicEffectData
{
    public const long Disabled = -1;

    public int Level { get; set; }
    public string GroupId = "";
    public LogicEffectCategory Category;
    public string TemplateId = "";
    public int Channel;
    /// <summary>10000 applies always, -1 disables the effect.</summary>
    public long ApplyRate;
    public string CommonVisualId = "";
    public int PriorityWhenSameFrame;

    public abstract LogicEffectValue ToLogicEffectValue();
}

/// <summary>A definition turned into what the simulation works with: frames, ratios, parsed lists.</summary>
public abstract class LogicEffectValue
{
    protected LogicEffectValue(LogicEffectData data)
    {
        Level = data.Level;
        GroupId = data.GroupId;
        TemplateId = data.TemplateId;
        Category = data.Category;
        Channel = data.Channel;
        ApplyRate = new BasisPoint(data.ApplyRate);
        CommonVisualId = data.CommonVisualId;
        PriorityWhenSameFrame = data.PriorityWhenSameFrame;
    }

    /// <summary>Of an effect that is already at work, to copy it onto others.</summary>
    protected LogicEffectValue(LogicEffect effect)
        : this(effect.Level, effect.GroupId, effect.TemplateId, effect.Category, effect.Channel, effect.CommonVisualId)
    {
        ApplyRate = effect.ApplyRate;
        PriorityWhenSameFrame = effect.Priority;
    }

    protected LogicEffectValue(int level, string groupId, string templateId, LogicEffectCategory category, int channel,
        string commonVisualId)
    {
        Level = level;
        GroupId = groupId;
        TemplateId = templateId;
        Category = category;
        Channel = channel;
        CommonVisualId = commonVisualId;
        ApplyRate = BasisPoint.One;
    }

    protected LogicEffectValue() : this(-1, "", "", LogicEffectCategory.None, -1, "")
    {
    }

    public int Level { get; protected init; }
    public string GroupId { get; }
    public string TemplateId { get; }
    public LogicEffectCategory Category { get; }
    public int Channel { get; }
    public BasisPoint ApplyRate { get; }
    public string CommonVisualId { get; }
    public int PriorityWhenSameFrame { get; }

    public bool IsDisabled => ApplyRate.RawValue == LogicEffectData.Disabled;

    /// <summary>Null for values that only carry data.</summary>
    public virtual LogicEffect? CreateEffect(in EffectSource source) => null;

    /// <summary>"0,1000,2000": the change in basis points per step of extra cost. Empty means none at step 0.</summary>
    public static int[] ParseBasisPointString(string? toParse) => string.IsNullOrEmpty(toParse) ? [0]
        : Array.ConvertAll(toParse.Split(','), piece => int.Parse(piece, NumberStyles.Integer, CultureInfo.InvariantCulture));

    protected static List<string> ParseIds(string? list) => list == null ? [] : [.. list.Split(',').Select(id => id.Trim())];

    /// <summary>Null lets every skill type trigger.</summary>
    protected static HashSet<SkillType>? ParseSkillTypes(string? list)
    {
        if (string.IsNullOrEmpty(list))
            return null;
        var pieces = list.Split(',');
        var types = pieces.Select(piece => piece.Trim()).Where(EnumNames<SkillType>.Contains).Select(EnumNames<SkillType>.Parse)
            .ToHashSet();
        return pieces.Length == 1 && types.Contains(SkillType.None) ? null : types;
    }
}

/// <summary>Exact names of an enumeration; `Enum.TryParse` would also take numbers and lists.</summary>
internal static class EnumNames<T> where T : struct, Enum
{
    private static readonly Dictionary<string, T> byName = Enum.GetNames<T>().ToDictionary(name => name, Enum.Parse<T>);

    public static bool Contains(string name) => byName.ContainsKey(name);

    public static T Parse(string name) => byName[name];

    public static bool TryParse(string name, out T value) => byName.TryGetValue(name, out value);
}

/// <summary>The four rules by which milliseconds in the data become logic frames.</summary>
internal static class LogicFrames
{
    /// <summary>-1 lasts until something else ends it.</summary>
    public static int Duration(long milliseconds) => milliseconds == -1 ? int.MaxValue : Period(milliseconds);

    public static int Duration(int milliseconds) => milliseconds == -1 ? int.MaxValue : Period(milliseconds);

    /// <summary>Any negative value is open, in 64 bits.</summary>
    public static long OpenDuration(long milliseconds) => milliseconds < 0 ? long.MaxValue : Period(milliseconds);

    public static int Period(long milliseconds) => Math.Max(1, BattleService.MilliSecondToLogicFrame(milliseconds));

    /// <summary>The greatest number of either size has no end; read as a long, that of an int would.</summary>
    public static int Period(int milliseconds) => milliseconds == int.MaxValue ? int.MaxValue : Period((long)milliseconds);

    /// <summary>Only durations are converted; counts stay.</summary>
    public static string EndArgument(EndCondition condition, string argument) => condition != EndCondition.Duration ? argument
        : Duration(int.Parse(argument, NumberStyles.Integer, CultureInfo.InvariantCulture)).ToString(CultureInfo.InvariantCulture);

    public static int EndArgument(EndCondition condition, int argument) =>
        condition == EndCondition.Duration ? Duration(argument) : argument;

    public static int EndArgument(LogicEffectEndCondition condition, int argument) =>
        condition == LogicEffectEndCondition.Duration ? Duration(argument) : argument;

    public static StatType OrAttackPower(this StatType stat) => stat == StatType.None ? StatType.AttackPower : stat;
}

/// <summary>Numbers `Duration` differently from `EndCondition`.</summary>
public enum LogicEffectEndCondition
{
    None,
    Duration,
    ReloadCount,
    AmmoCount,
    AmmoHit,
    UseExSkillCount,
}
