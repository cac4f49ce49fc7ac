/*
 * Builds effects that change a stat of their target, pass such changes on to allies, or report a
 * change to an equipment option. Data becomes a value through ToLogicEffectValue, and CreateEffect
 * turns the value into an effect. A StatChangeEffect works out its amounts once, in its
 * constructor, from cost rates or favour rank and from the invoker's current stat.
 * ForceApplyStatChangeToAllyEffect listens to LogicEffectHit between Begin and End, rebuilds a
 * matching StatChangeEffect for allies in range and sends it. IsForceApplied marks those copies,
 * so that they do not set off further copies.
 */
using System.Globalization;

namespace Zorv.Battles;

public class StatChangeEffectData : LogicEffectData
{
    public StatType StatType;
    public EndCondition EndCondition;
    public string EndConditionArgumentFirst = "";
    public string EndConditionArgumentSecond = "";
    /// <summary>
    /// A second condition beside EndCondition, with two arguments of its own that are handled in
    /// the same way.
    /// </summary>
    public EndCondition RemoveCondition;
    public string RemoveConditionArgumentFirst = "";
    public string RemoveConditionArgumentSecond = "";
    public long BaseAmount;
    public long CasterCoefficientAmount;
    public StatType CasterStatType;
    public long TargetCoefficientAmount;
    public bool Dispellable;
    public bool StackSameEffectApplied;
    public int StackSameEffectCount;
    public bool ExpireOldIfStackCountOver;
    /// <summary>
    /// Parsed by ParseBasisPointString into a list of rates, where 10000 basis points are 100%. May
    /// be null.
    /// </summary>
    public string? ChangeRateByCost;

    public override LogicEffectValue ToLogicEffectValue() => new StatChangeEffectValue(this);
}

public sealed class StatChangeByFavorRankEffectData : StatChangeEffectData
{
    public long RatePerFavorRank;

    public override LogicEffectValue ToLogicEffectValue() => new StatChangeByFavorRankEffectValue(this);
}

public class StatChangeEffectValue : LogicEffectValue
{
    /// <summary>
    /// Shared base for effects that come from no data: texts empty, amounts 0, not dispellable, no
    /// stacking. It has no setters, so many effects can use the one object.
    /// </summary>
    public static readonly StatChangeEffectValue Empty = new();

    public StatChangeEffectValue(StatChangeEffectData data) : base(data)
    {
        StatType = data.StatType;
        EndCondition = data.EndCondition;
        // The first argument may be a time and is converted with its condition; the second is
        // copied as it is. The remove condition below follows the same rule.
        EndConditionArgumentFirst = LogicFrames.EndArgument(data.EndCondition, data.EndConditionArgumentFirst);
        EndConditionArgumentSecond = data.EndConditionArgumentSecond;
        RemoveCondition = data.RemoveCondition;
        RemoveConditionArgumentFirst = LogicFrames.EndArgument(data.RemoveCondition, data.RemoveConditionArgumentFirst);
        RemoveConditionArgumentSecond = data.RemoveConditionArgumentSecond;
        BaseAmount = data.BaseAmount;
        CasterCoefficientAmount = data.CasterCoefficientAmount;
        CasterStatType = data.CasterStatType;
        TargetCoefficientAmount = data.TargetCoefficientAmount;
        Dispellable = data.Dispellable;
        // StackSameEffectApplied is folded into the count. The class has no flag of its own, so 0
        // has to mean that stacking is off, even if the data names a count.
        StackSameEffectCount = data.StackSameEffectApplied ? data.StackSameEffectCount : 0;
        ExpireOldIfStackCountOver = data.ExpireOldIfStackCountOver;
        ChangeRateByCostList = ParseBasisPointString(data.ChangeRateByCost);
    }

    /// <summary>The amounts are those at work, so they must not be scaled a second time.</summary>
    public StatChangeEffectValue(StatChangeEffect effect) : base(effect)
    {
        StatType = effect.StatType;
        EndCondition = effect.EndCondition;
        // Comes from an effect, whose argument is converted already, so LogicFrames must not be
        // applied again.
        EndConditionArgumentFirst = effect.EndConditionArgumentFirst;
        EndConditionArgumentSecond = effect.EndConditionArgumentSecond;
        RemoveCondition = effect.RemoveCondition;
        RemoveConditionArgumentFirst = effect.RemoveConditionArgumentFirst;
        RemoveConditionArgumentSecond = effect.RemoveConditionArgumentSecond;
        BaseAmount = effect.BaseAmount;
        CasterCoefficientAmount = effect.CasterCoefficientAmount;
        CasterStatType = effect.CasterStatType;
        TargetCoefficientAmount = effect.TargetCoefficientAmount;
        Dispellable = effect.Dispellable;
        StackSameEffectCount = effect.StackSameEffectCount;
        ExpireOldIfStackCountOver = effect.ExpireOldIfStackCountOver;
        // The cost rates already went into the effect's amounts. With the rates listed here, the
        // StatChangeEffect constructor would apply them again: at a rate of 50%, an amount of 400
        // is 200 by now and would drop to 100.
        ChangeRateByCostList = [];
    }

    protected StatChangeEffectValue()
    {
    }

    public StatType StatType { get; }
    public EndCondition EndCondition { get; }
    public string EndConditionArgumentFirst { get; } = "";
    public string EndConditionArgumentSecond { get; } = "";
    public EndCondition RemoveCondition { get; }
    public string RemoveConditionArgumentFirst { get; } = "";
    public string RemoveConditionArgumentSecond { get; } = "";
    public long BaseAmount { get; }
    public long CasterCoefficientAmount { get; }
    public StatType CasterStatType { get; }
    public long TargetCoefficientAmount { get; }
    public bool Dispellable { get; }
    /// <summary>0 when equal changes replace each other.</summary>
    public int StackSameEffectCount { get; }
    public bool ExpireOldIfStackCountOver { get; }
    public int[]? ChangeRateByCostList { get; }

    public override LogicEffect CreateEffect(in EffectSource source) => new StatChangeEffect(this, source);
}

/// <summary>Grows with the target's favour rank.</summary>
public sealed class StatChangeByFavorRankEffectValue(StatChangeByFavorRankEffectData data) : StatChangeEffectValue(data)
{
    public long RatePerFavorRank { get; } = data.RatePerFavorRank;

    /// <summary>
    /// Reads like the base method but binds to another constructor: here "this" is a
    /// StatChangeByFavorRankEffectValue, so the overload that applies the favour rank is chosen.
    /// Without this override the base method would pick the plain overload and the rank would have
    /// no influence.
    /// </summary>
    public override LogicEffect CreateEffect(in EffectSource source) => new StatChangeEffect(this, source);
}

/// <summary>Changes one stat of its target until a condition ends it.</summary>
public sealed class StatChangeEffect : LogicEffect, IEquatable<StatChangeEffect>
{
    /// <summary>
    /// Sets what needs no arithmetic and leaves the amounts to the constructor that calls it. It
    /// has to run first, because CasterStat reads CasterStatType, which is set here. The stat is a
    /// separate argument since Empty cannot name the stat of a change from equipment.
    /// </summary>
    private StatChangeEffect(StatChangeEffectValue value, in EffectSource source, StatType statType) : base(value, source)
    {
        StatType = statType;
        EndCondition = value.EndCondition;
        EndConditionArgumentFirst = value.EndConditionArgumentFirst;
        EndConditionArgumentSecond = value.EndConditionArgumentSecond;
        RemoveCondition = value.RemoveCondition;
        RemoveConditionArgumentFirst = value.RemoveConditionArgumentFirst;
        RemoveConditionArgumentSecond = value.RemoveConditionArgumentSecond;
        CasterStatType = value.CasterStatType;
        Dispellable = value.Dispellable;
        StackSameEffectCount = value.StackSameEffectCount;
        ExpireOldIfStackCountOver = value.ExpireOldIfStackCountOver;
    }

    public StatChangeEffect() : this(StatChangeEffectValue.Empty, new EffectSource { SkillId = -1 }, StatType.None)
    {
    }

    /// <summary>A change from equipment or rules: no sender, not dispellable.</summary>
    public StatChangeEffect(StatType statType, long baseAmount, long coefficientAmount, int duration)
        : this(StatChangeEffectValue.Empty, new EffectSource { SkillId = -1 }, statType)
    {
        BaseAmount = baseAmount;
        TargetCoefficientAmount = coefficientAmount;
        EndCondition = EndCondition.Duration;
        // Kept as passed, without LogicFrames, so the caller has to give frames. The invariant
        // culture keeps the text the same whatever the language settings of the machine.
        EndConditionArgumentFirst = duration.ToString(CultureInfo.InvariantCulture);
        RemoveCondition = EndCondition.None;
    }

    public StatChangeEffect(StatChangeEffectValue value, in EffectSource source) : this(value, source, value.StatType)
    {
        BaseAmount = ByExtraCost(value.BaseAmount, value.ChangeRateByCostList);
        CasterCoefficientAmount = ByExtraCost(value.CasterCoefficientAmount, value.ChangeRateByCostList);
        TargetCoefficientAmount = ByExtraCost(value.TargetCoefficientAmount, value.ChangeRateByCostList);
        // The caster's share is worked out here and then stays: a stat of 2000 with a coefficient
        // of 1500 basis points gives 300, even if the caster's stat changes later.
        CasterStatAmount = CasterStat(source) * new BasisPoint(value.CasterCoefficientAmount);
    }

    public StatChangeEffect(StatChangeByFavorRankEffectValue value, in EffectSource source) : this(value, source, value.StatType)
    {
        // Rank times rate, in basis points: 500 at rank 10 gives 5000, so a BaseAmount of 400
        // becomes 200. A target that is null or not an ICombatant counts as rank 0, which makes
        // the amounts 0.
        var rate = new BasisPoint(value.RatePerFavorRank * ((source.Target as ICombatant)?.FavorRank ?? 0));
        BaseAmount = value.BaseAmount * rate;
        CasterCoefficientAmount = value.CasterCoefficientAmount * rate;
        TargetCoefficientAmount = value.TargetCoefficientAmount * rate;
        // Starts from the value's coefficient, since the property set above already contains the
        // rate and would bring it in twice. A stat of 2000 with a coefficient of 1000 gives 200,
        // and a rate of 5000 halves that to 100.
        CasterStatAmount = CasterStat(source) * new BasisPoint(value.CasterCoefficientAmount) * rate;
    }

    /// <summary>
    /// Copies the finished amounts, CasterStatAmount included, so neither the rates nor the
    /// caster's stat are applied again. IsForceApplied is not taken over and starts as false.
    /// </summary>
    private StatChangeEffect(StatChangeEffect source, StatType statType) : base(source, source.Invoker, source.Target)
    {
        StatType = statType;
        EndCondition = source.EndCondition;
        EndConditionArgumentFirst = source.EndConditionArgumentFirst;
        EndConditionArgumentSecond = source.EndConditionArgumentSecond;
        RemoveCondition = source.RemoveCondition;
        RemoveConditionArgumentFirst = source.RemoveConditionArgumentFirst;
        RemoveConditionArgumentSecond = source.RemoveConditionArgumentSecond;
        BaseAmount = source.BaseAmount;
        CasterCoefficientAmount = source.CasterCoefficientAmount;
        CasterStatType = source.CasterStatType;
        CasterStatAmount = source.CasterStatAmount;
        TargetCoefficientAmount = source.TargetCoefficientAmount;
        Dispellable = source.Dispellable;
        StackSameEffectCount = source.StackSameEffectCount;
        ExpireOldIfStackCountOver = source.ExpireOldIfStackCountOver;
    }

    /// <summary>
    /// Gives 0 when no stat is named or there is no invoker, so the caster's share vanishes instead
    /// of failing on a null. It reads the property CasterStatType and so depends on the private
    /// constructor having run.
    /// </summary>
    private long CasterStat(in EffectSource source) =>
        CasterStatType == StatType.None || source.Invoker == null ? 0 : source.Invoker.CurrentStat[CasterStatType];

    public EndCondition EndCondition { get; }
    public string EndConditionArgumentFirst { get; }
    public string EndConditionArgumentSecond { get; }
    public EndCondition RemoveCondition { get; }
    public string RemoveConditionArgumentFirst { get; }
    public string RemoveConditionArgumentSecond { get; }
    public StatType StatType { get; }
    public long BaseAmount { get; }
    public long TargetCoefficientAmount { get; }
    public bool Dispellable { get; }
    public StatType CasterStatType { get; }
    public long CasterCoefficientAmount { get; }
    /// <summary>Fixed when the effect is made.</summary>
    public long CasterStatAmount { get; }
    public int StackSameEffectCount { get; }
    public bool ExpireOldIfStackCountOver { get; }
    /// <summary>A copy given to an ally, which is not copied again.</summary>
    public bool IsForceApplied { get; set; }

    public override ResolvePriority ResolvePriority => ResolvePriority.StatChange;

    /// <summary>
    /// The same change on another stat: invoker, target, conditions and amounts are those of the
    /// given effect.
    /// </summary>
    public static StatChangeEffect CloneEffect(StatChangeEffect effect, StatType type) => new(effect, type);

    public void SetAsForceApplied() => IsForceApplied = true;

    /// <summary>
    /// Both must hold: the effect may be dispelled at all, and the category asked about is its own.
    /// </summary>
    public bool IsDispellable(LogicEffectCategory buff) => Dispellable && buff == Category;

    /// <summary>
    /// Compares by content, so two separately built effects can be equal. The stack settings and
    /// IsForceApplied take no part: a copy that differs in those alone counts as equal.
    /// </summary>
    public bool Equals(StatChangeEffect? other) =>
        other is not null && InvokerEntityId == other.InvokerEntityId && TargetEntityId == other.TargetEntityId
        && SkillId == other.SkillId && StatType == other.StatType && BaseAmount == other.BaseAmount
        && EndConditionArgumentFirst == other.EndConditionArgumentFirst && EndConditionArgumentSecond == other.EndConditionArgumentSecond
        && RemoveConditionArgumentFirst == other.RemoveConditionArgumentFirst
        && RemoveConditionArgumentSecond == other.RemoveConditionArgumentSecond
        && CasterCoefficientAmount == other.CasterCoefficientAmount && CasterStatType == other.CasterStatType
        && TargetCoefficientAmount == other.TargetCoefficientAmount && Dispellable == other.Dispellable
        && CasterStatAmount == other.CasterStatAmount;

    public override bool Equals(object? other) => Equals(other as StatChangeEffect);

    /// <summary>
    /// Uses a part of the fields that Equals compares, so equal effects get equal hashes. Invoker
    /// and target are left out; the same change on several targets shares a hash and Equals tells
    /// them apart. A field that Equals ignores must not be added.
    /// </summary>
    public override int GetHashCode() =>
        HashFold.Of(SkillId, (int)StatType, BaseAmount.GetHashCode(), CasterCoefficientAmount.GetHashCode(), (int)CasterStatType,
        TargetCoefficientAmount.GetHashCode(), Dispellable ? 1 : 0, CasterStatAmount.GetHashCode());

    public override string ToString() => $"Stat Change Effect : BaseAmount = {BaseAmount}, CasterStatType = {CasterStatType}, "
        + $"CasterCoefficientAmount = {CasterCoefficientAmount}, CasterStatAmount = {CasterStatAmount} {StatType} end condition = {EndCondition}, "
        + $"end condition arg first = {EndConditionArgumentFirst}";
}

public sealed class ForceApplyStatChangeToAllyEffectData : LogicEffectData
{
    public long Range;
    /// <summary>
    /// The category a hit must have to be passed on. The conditions below belong to this effect; a
    /// copy keeps the conditions of the hit.
    /// </summary>
    public LogicEffectCategory CategoryCondition;
    public EndCondition EndCondition;
    public string EndConditionArgumentFirst = "";
    public string EndConditionArgumentSecond = "";
    public bool Dispellable;

    public override LogicEffectValue ToLogicEffectValue() => new ForceApplyStatChangeToAllyEffectValue(this);
}

public sealed class ForceApplyStatChangeToAllyEffectValue(ForceApplyStatChangeToAllyEffectData data) : LogicEffectValue(data)
{
    public long Range { get; } = data.Range;
    public LogicEffectCategory CategoryCondition { get; } = data.CategoryCondition;
    public EndCondition EndCondition { get; } = data.EndCondition;
    public string EndConditionArgumentFirst { get; } = LogicFrames.EndArgument(data.EndCondition, data.EndConditionArgumentFirst);
    public string EndConditionArgumentSecond { get; } = data.EndConditionArgumentSecond;
    public bool Dispellable { get; } = data.Dispellable;

    public override LogicEffect CreateEffect(in EffectSource source) => new ForceApplyStatChangeToAllyEffect(this, source);
}

/// <summary>Passes the stat changes that hit its target on to allies nearby.</summary>
public sealed class ForceApplyStatChangeToAllyEffect(ForceApplyStatChangeToAllyEffectValue value, in EffectSource source)
    : LastingEffect(value, source)
{
    /// <summary>In centimetres.</summary>
    public long Range => value.Range;
    public LogicEffectCategory CategoryCondition => value.CategoryCondition;
    public EndCondition EndCondition => value.EndCondition;
    public string EndConditionArgumentFirst => value.EndConditionArgumentFirst;
    public string EndConditionArgumentSecond => value.EndConditionArgumentSecond;
    public bool Dispellable => value.Dispellable;

    /// <summary>
    /// Begin and End must stay a pair on the same handler; a subscription left over would keep this
    /// effect referenced and called after its end.
    /// </summary>
    protected override void Begin() => Processor.LogicEffectHit += OnHit;

    protected override void End() => Processor.LogicEffectHit -= OnHit;

    private void OnHit(object? sender, LogicEffectHitEventArgs args)
    {
        // Lets through stat changes of the chosen category that hit this effect's own target. The
        // test for IsForceApplied prevents a loop: two allies that both carry this effect would
        // otherwise send the same change back and forth. A target whose group is not a
        // CharacterGroup passes nothing on.
        if (Holder.IsExpired || args.TargetId != TargetEntityId || args.Category != CategoryCondition
            || args.Effect is not StatChangeEffect { IsForceApplied: false } hit
            || Battle.FindGroup(Target!.GroupTag) is not CharacterGroup group)
            return;
        // One value serves all the allies, since the amounts in it do not depend on who receives
        // them.
        var copied = new StatChangeEffectValue(hit);
        // Centred on the target as it stands when the hit arrives; a Range of 500 gives a radius
        // of 5 metres.
        var circle = new Circle(Target.Position2D, MathHelper.ToMeter(Range));
        for (int i = 0, count = group.AliveCharacters.Count; i < count; i++)
        {
            var ally = group.AliveCharacters[i];
            // The target has the change already and is skipped. Others are tested by their
            // collision body, not by their position alone.
            if (ally.EntityId == Target.EntityId || !ally.Body.Collision.Collide(circle))
                continue;
            // The constructor reads the invoker's stat anew, so the caster's share is that of this
            // moment and is not taken from hit.CasterStatAmount.
            var copy = new StatChangeEffect(copied, EffectSource.From(hit, ally));
            // Ties the copy to the same expiration check as the hit. This and the mark must be set
            // before Send, because a handler that met an unmarked copy could copy it again.
            copy.SetExpirationCheck(hit.ExpirationCheck, hit.ExpirationCheckOwner);
            copy.SetAsForceApplied();
            Send(copy);
        }
    }
}

public sealed class EquipmentOptionChangeEffectData : LogicEffectData
{
    public EquipmentOptionType StatType;
    public StatEvalType EvalType;
    public long Amount;
    public int Duration;
    public bool Dispellable;

    public override LogicEffectValue ToLogicEffectValue() => new EquipmentOptionChangeEffectValue(this);
}

/// <summary>
/// Duration becomes frames here; Amount and EvalType go through unchanged, so whoever applies the
/// option has to read the two together.
/// </summary>
public sealed class EquipmentOptionChangeEffectValue(EquipmentOptionChangeEffectData data) : LogicEffectValue(data)
{
    public EquipmentOptionType StatType { get; } = data.StatType;
    public StatEvalType EvalType { get; } = data.EvalType;
    public long Amount { get; } = data.Amount;
    public int DurationFrame { get; } = LogicFrames.Duration(data.Duration);
    public bool Dispellable { get; } = data.Dispellable;

    public override LogicEffect CreateEffect(in EffectSource source) => new EquipmentOptionChangeEffect(this, source);
}

/// <summary>Reported as a hit; it changes nothing by itself.</summary>
public sealed class EquipmentOptionChangeEffect(EquipmentOptionChangeEffectValue value, in EffectSource source) : LogicEffect(value, source)
{
    public EquipmentOptionType StatType => value.StatType;
    public StatEvalType EvalType => value.EvalType;
    public long Amount => value.Amount;
    public int DurationFrame => value.DurationFrame;
    public bool Dispellable => value.Dispellable;

    public override ResolvePriority ResolvePriority => ResolvePriority.StatChange;

    /// <summary>
    /// Reports that stats do not change the duration; StatChangeEffect leaves that answer to the
    /// base class.
    /// </summary>
    public override bool IsDurationChangedByStat => false;
}
