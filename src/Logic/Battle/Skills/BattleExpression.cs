/*
 * Evaluates boolean formulas from skill data with NCalc, reading names as parameters, as
 * enumeration numbers or, failing both, as their own text. The base class owns the expression and
 * its name lookup; the derived class answers function calls from one battle and one entity. Names
 * and functions are resolved during evaluation, so enumerations and parameters have to be
 * registered before Evaluate is called. A false answer may also mean a failure, and Error tells
 * the two apart.
 */
using System.Collections.Concurrent;
using System.Collections.Frozen;
using System.Globalization;
using NCalc;

namespace Zorv.Battles;

/// <summary>A formula from the skill data. Whatever goes wrong inside it makes it false.</summary>
public abstract class ExpressionContainer
{
    /// <summary>Every formula knows the same enumerations, so their names are made once.</summary>
    private static readonly ConcurrentDictionary<Type, FrozenDictionary<string, object>> EnumValues = [];

    private readonly Expression expression;
    private readonly List<FrozenDictionary<string, object>> enums = [];

    protected ExpressionContainer(string text)
    {
        expression = new Expression(text, CultureInfo.InvariantCulture);
        // A name that is neither a parameter nor a registered enumeration member raises no error
        // here; it becomes a string.
        expression.EvaluateParameter += (name, args) =>
        {
            // The hook fires for registered names too.
            if (!expression.Parameters.ContainsKey(name))
                args.Result = FindEnumValue(name) ?? name;
        };
        // This runs before the derived constructor's body, while its fields are still null. An
        // override may therefore attach handlers that read those fields later, but must not read
        // them at once.
        RegisterFunctions();
    }

    private object? FindEnumValue(string name)
    {
        foreach (var names in enums)
            if (names.TryGetValue(name, out var value))
                return value;
        return null;
    }

    protected Expression Expression => expression;

    public Exception? Error { get; private set; }

    protected abstract void RegisterFunctions();

    /// <summary>"LogicEffectCategory.CrowdControl" and its kin, as numbers.</summary>
    public void RegisterEnumParams(Type enumType) => enums.Add(EnumValues.GetOrAdd(enumType, static type =>
        Enum.GetNames(type).ToFrozenDictionary(name => $"{type.Name}.{name}",
            name => (object)Convert.ToInt32(Enum.Parse(type, name), CultureInfo.InvariantCulture))));

    /// <summary>
    /// Setting the same name again replaces the value. A parameter also wins over an enumeration
    /// member of that name.
    /// </summary>
    public void SetParameter(string name, object value) => expression.Parameters[name] = value;

    public bool Evaluate()
    {
        try
        {
            // Cleared first, so Error speaks only of the latest call.
            Error = null;
            // Non-zero numbers become true and null becomes false. Text other than "True" or
            // "False" throws, so a formula that is just an unknown name ends as false with Error
            // set.
            return Convert.ToBoolean(expression.Evaluate(), CultureInfo.InvariantCulture);
        }
        catch (Exception error)
        {
            Error = error;
            return false;
        }
    }

    public override string ToString() => expression.ExpressionString ?? "";

    /// <summary>The evaluator knows its word operators in lower case only.</summary>
    protected static string OperatorToLower(string expr) =>
        string.Join(' ', expr.Split(' ')
            .Select(word => word.ToLowerInvariant() is "and" or "or" or "not" ? word.ToLowerInvariant() : word));
}

/// <summary>Asks about the battle and about the entity whose events a passive watches.</summary>
public sealed class BattleExpression : ExpressionContainer
{
    private readonly Battle? battle;
    private readonly BattleEntity? entity;
    private readonly Character? entityAsCharacter;

    /// <summary>
    /// Only whole words between spaces are lowered: "A AND B" becomes "A and B", but "NOT(A)" is
    /// one word and stays as written.
    /// </summary>
    public BattleExpression(Battle? battle, BattleEntity? triggerSource, string expr) : base(OperatorToLower(expr))
    {
        this.battle = battle;
        entity = triggerSource;
        entityAsCharacter = triggerSource as Character;
    }

    /// <summary>
    /// The constructor does not call this, so a formula that uses these names needs it before
    /// Evaluate.
    /// </summary>
    public void RegisterEnums()
    {
        RegisterEnumParams(typeof(TargetSideId));
        RegisterEnumParams(typeof(BehaviorType));
        RegisterEnumParams(typeof(School));
        RegisterEnumParams(typeof(LogicEffectCategory));
    }

    protected override void RegisterFunctions() => Expression.EvaluateFunction += (name, args) =>
    {
        // A missing or non-text argument to HasLogicEffectTemplate falls through to null, as an
        // unknown function name does.
        object? result = name switch
        {
            nameof(GetCurrentFrame) => GetCurrentFrame(),
            nameof(GetHPRate) => GetHPRate(),
            nameof(GetBossAIPhase) => GetBossAIPhase(),
            nameof(GetHPInteger) => GetHPInteger(),
            nameof(GetCurrentBehavior) => GetCurrentBehavior(),
            nameof(IsReloading) => IsReloading(),
            nameof(HasCrowdControl) => HasCrowdControl(),
            nameof(GetActiveParts) => GetActiveParts(),
            nameof(HasLogicEffectTemplate) when args.Parameters.Count > 0 && args.Parameters.Evaluate(0) is string templateId =>
                HasLogicEffectTemplate(templateId),
            _ => null,
        };
        // A result left unassigned lets NCalc go on to its built-in functions.
        if (result != null)
            args.Result = result;
    };

    public int GetCurrentFrame() => battle?.CurrentGameTimeFrame ?? 0;

    /// <summary>
    /// A raw number where 5000 means 50%, so formulas must compare against that scale.
    /// </summary>
    public long GetHPRate() => entity?.HitPointRate.RawValue ?? 0;

    /// <summary>
    /// -1 marks an entity that is no raid boss, which keeps it apart from phase 0.
    /// </summary>
    public long GetBossAIPhase() => entity is RaidBossCharacter boss ? boss.AIPhase : -1;

    public long GetHPInteger() => entity?.HitPoint ?? 0;

    public int GetCurrentBehavior() => (int)(entity?.CurrentBehavior ?? BehaviorType.None);

    public bool IsReloading() => entityAsCharacter?.IsReloading ?? false;

    public bool HasCrowdControl() => entity?.HasLogicEffect(LogicEffectCategory.CrowdControl) ?? false;

    public int GetActiveParts() => entity is SubPartsRaidBossCharacter boss ? boss.CurrentActivePartIndex : -1;

    public bool HasLogicEffectTemplate(string templateId) => entity?.HasLogicEffectTemplateId(templateId) ?? false;
}
