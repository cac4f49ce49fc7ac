namespace Zorv.Battles;

/// <summary>The default order of effects that resolve together.</summary>
public enum ResolvePriority
{
    Dispel,
    StatChange,
    LifeGain,
    StatusRemove,
    Normal,
    CrowdControlStatusAdd,
    StatusAdd,
    Damage,
}

public enum StatEvalType
{
    None,
    Base,
    Coefficient,
}

/// <summary>Sender and target of an effect, and what carries it.</summary>
public readonly record struct EffectSource(BattleEntity? Invoker, BattleEntity? Target, BattleEntity? OriginalTarget,
    string? SkillEntityName, int SkillId, SkillSlot SkillSlot, int ExtraCostUsed, Vec2 HitPosition, Vec2 BulletPosition,
    Vec2 BulletDirection, Entity? BulletEntity)
{
    /// <summary>An effect that follows from another one: same sender, same skill.</summary>
    public static EffectSource From(LogicEffect effect, BattleEntity? target) =>
        new(effect.Invoker, target, target, effect.SkillEntityName, effect.SkillId,
        effect.SkillSlot, effect.ExtraCostUsed, effect.HitPosition, effect.BulletPosition, effect.BulletDirection, effect.BulletEntity);
}

/// <summary>
/// One thing that a skill does to one target. It waits in the battle's queue, takes effect, and is gone or lives on in the target.
/// </summary>
public abstract class LogicEffect : ICarriedEffect
{
    private readonly LogicEffectValue value;

    protected LogicEffect(LogicEffectValue value, in EffectSource source)
    {
        this.value = value ?? throw new ArgumentNullException(nameof(value));
        Invoker = source.Invoker;
        Target = source.Target;
        OriginalTargetWhenHitObstacle = source.Target;
        SkillId = source.SkillId;
        SkillEntityName = source.SkillEntityName ?? "";
        HitPosition = source.HitPosition;
        BulletPosition = source.BulletPosition;
        BulletDirection = source.BulletDirection;
        BulletEntity = source.BulletEntity;
        SkillSlot = source.SkillSlot;
        ExtraCostUsed = source.ExtraCostUsed;
        Priority = value.PriorityWhenSameFrame;
    }

    protected LogicEffect(LogicEffect source, BattleEntity? invoker, BattleEntity? target)
        : this(source.value, EffectSource.From(source, target) with { Invoker = invoker })
    {
        OriginalTargetWhenHitObstacle = source.OriginalTargetWhenHitObstacle;
        ExpirationCheck = source.ExpirationCheck;
        Priority = source.Priority;
    }

    public BattleEntity? Invoker { get; }
    public BattleEntity? Target { get; }
    /// <summary>The target of a shot that an obstacle took.</summary>
    public BattleEntity? OriginalTargetWhenHitObstacle { get; protected init; }
    /// <summary>Ends a lasting result as soon as it answers true.</summary>
    public Func<bool>? ExpirationCheck { get; set; }
    public Entity? ExpirationCheckOwner { get; set; }
    public int SkillId { get; }
    public string SkillEntityName { get; }
    public string GroupId => value.GroupId;
    public LogicEffectCategory Category => value.Category;
    public string TemplateId => value.TemplateId;
    public int Channel => value.Channel;
    public BasisPoint ApplyRate => value.ApplyRate;
    public string CommonVisualId => value.CommonVisualId;
    public Vec2 HitPosition { get; set; }
    public Vec2 BulletPosition { get; set; }
    public Vec2 BulletDirection { get; set; }
    public Entity? BulletEntity { get; set; }
    public SkillSlot SkillSlot { get; set; }
    public int Level => value.Level;
    public virtual ResolvePriority ResolvePriority => ResolvePriority.Normal;
    /// <summary>Lower first; the definition's.</summary>
    public int Priority { get; }
    public int ResolveIndex { get; set; }
    /// <summary>Which tick of a periodic effect, from 1.</summary>
    public int DotIndex { get; set; }
    /// <summary>The step of the change-rate lists.</summary>
    public int ExtraCostUsed { get; }

    public EntityId InvokerEntityId => Invoker?.EntityId ?? EntityId.Invalid;
    public EntityId TargetEntityId => Target?.EntityId ?? EntityId.Invalid;

    /// <summary>Whether the invoker's extension stat for the category stretches what lasts of the effect.</summary>
    public virtual bool IsDurationChangedByStat => true;

    public void SetExpirationCheck(Func<bool>? expirationCheck, Entity? expirationCheckOwner) =>
        (ExpirationCheck, ExpirationCheckOwner) = (expirationCheck, expirationCheckOwner);

    protected long ByExtraCost(long amount, int[]? changeRates) => GetValueChangedByExtraCost(amount, ExtraCostUsed, changeRates);

    protected BasisPoint ByExtraCost(BasisPoint amount, int[]? changeRates) =>
        GetValueChangedByExtraCost(amount, ExtraCostUsed, changeRates);

    public static long GetValueChangedByExtraCost(long amount, int extraCostUsed, int[]? changeRates) =>
        changeRates == null || extraCostUsed >= changeRates.Length
        ? amount : Truncate.ToInt64(unchecked(amount * (changeRates[extraCostUsed] + BasisPoint.Multiplier)) * BasisPoint.OneOver10_4);

    public static BasisPoint GetValueChangedByExtraCost(BasisPoint amount, int extraCostUsed, int[]? changeRates) =>
        new(GetValueChangedByExtraCost(amount.RawValue, extraCostUsed, changeRates));
}

/// <summary>Both hold the order of `Priority` or kind, then of arrival.</summary>
public sealed class DataLogicEffectComparer : IComparer<LogicEffect>
{
    public int Compare(LogicEffect? x, LogicEffect? y)
    {
        ArgumentNullException.ThrowIfNull(x);
        ArgumentNullException.ThrowIfNull(y);
        return x.Priority != y.Priority ? x.Priority.CompareTo(y.Priority) : x.ResolveIndex.CompareTo(y.ResolveIndex);
    }
}

public sealed class DefaultLogicEffectComparer : IComparer<LogicEffect>
{
    public int Compare(LogicEffect? x, LogicEffect? y)
    {
        ArgumentNullException.ThrowIfNull(x);
        ArgumentNullException.ThrowIfNull(y);
        return x.ResolvePriority != y.ResolvePriority ? x.ResolvePriority.CompareTo(y.ResolvePriority)
            : x.ResolveIndex.CompareTo(y.ResolveIndex);
    }
}
