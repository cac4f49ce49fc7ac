/*
 * Captures attacks, dealt damage, heals, deaths and the fate of effects at the moment they occur.
 * Most constructors copy what they need from the LogicEffect or DotAbility, because the invoker
 * may act on before a listener reads the event. AttackEventArgs describes a blow before it is
 * applied, and DamageResultEventArgs what came of it. Events about immune, hit and expired effects
 * define their own equality, each over a different set of fields, so that repeats can be
 * recognised in hashed collections.
 */
namespace Zorv.Battles;

public enum LifeGainType
{
    None,
    Heal,
    Recover,
}

internal static class HitResults
{
    /// <summary>
    /// Backs IsCritical in both the attack and the result events, so a new critical font type has
    /// to be added here to count.
    /// </summary>
    public static bool IsCritical(this FontType result) =>
        result is FontType.Critical or FontType.CriticalResist or FontType.CriticalWeak or FontType.CriticalEffective;
}

/// An attack about to be applied; its damage is the calculated one, before shields and limits.
public sealed class AttackEventArgs
{
    /// <summary>
    /// The shared part of the public constructors, which differ in where damage and font type come
    /// from. HitPosition is left at its default here.
    /// </summary>
    private AttackEventArgs(LogicEffect effect, LogicEffectCategory category, long damage, FontType hitResultType)
    {
        ArgumentNullException.ThrowIfNull(effect);
        Attacker = effect.Invoker;
        // Behaviour and action state are read now, as the attacker may have moved on by the time a
        // listener looks. Without an attacker both are None.
        AttackerBehavior = effect.Invoker?.CurrentBehavior ?? BehaviorType.None;
        AttackerActionState = effect.Invoker?.CurrentActionState ?? ActionState.None;
        Target = effect.Target;
        OriginalTargetWhenHitObstacle = effect.OriginalTargetWhenHitObstacle;
        SkillEntityName = effect.SkillEntityName;
        SkillId = effect.SkillId;
        SkillSlot = effect.SkillSlot;
        Category = category;
        BulletEntity = effect.BulletEntity;
        BulletPosition = effect.BulletPosition;
        BulletDirection = effect.BulletDirection;
        (Damage, HitResultType) = (damage, hitResultType);
    }

    /// <summary>
    /// The one constructor that fills HitPosition; for the other two kinds of attack it stays the
    /// default vector.
    /// </summary>
    public AttackEventArgs(DamageEffect effect, long damage, FontType hitResultType) : this(effect, effect.Category, damage, hitResultType) => HitPosition = effect.HitPosition;

    /// <summary>
    /// The effect's fixed Amount is the damage, and the plain Damage font type means that
    /// IsCritical is false.
    /// </summary>
    public AttackEventArgs(DeadlyAttackEffect effect) : this(effect, effect.Category, effect.Amount, FontType.Damage)
    {
    }

    /// <summary>
    /// Damage passed on from elsewhere, marked by IsDamageTransfer so that a listener can tell it
    /// from a direct blow.
    /// </summary>
    public AttackEventArgs(TransferredDamageEffect effect) : this(effect, effect.Category, effect.TransferredDamage, FontType.Damage)
    {
        IsDamageTransfer = true;
        // Overwrites what the shared constructor has just set: for transferred damage, the one who
        // receives it counts as the original target too.
        OriginalTargetWhenHitObstacle = effect.Target;
    }

    public BattleEntity? Attacker { get; }
    public BehaviorType AttackerBehavior { get; }
    public ActionState AttackerActionState { get; }
    public BattleEntity? Target { get; }
    public BattleEntity? OriginalTargetWhenHitObstacle { get; }
    public string SkillEntityName { get; }
    public int SkillId { get; }
    public Vec2 HitPosition { get; }
    public long Damage { get; }
    public FontType HitResultType { get; }
    public SkillSlot SkillSlot { get; }
    public LogicEffectCategory Category { get; }
    public bool IsDamageTransfer { get; }
    public Entity? BulletEntity { get; }
    public Vec2 BulletPosition { get; }
    public Vec2 BulletDirection { get; }

    /// <summary>
    /// Looked up through the entity at each read, with Invalid standing in for a missing one.
    /// DamageResultEventArgs copies its ids instead.
    /// </summary>
    public EntityId AttackerId => Attacker?.EntityId ?? EntityId.Invalid;
    public EntityId TargetId => Target?.EntityId ?? EntityId.Invalid;
    public FontType FontType => HitResultType;
    public bool IsCritical => HitResultType.IsCritical();
}

/// Damage that has been dealt.
public sealed class DamageResultEventArgs
{
    /// <summary>
    /// Holds what the public constructors have in common. They pass attack power and dealt damage
    /// separately, since the two can differ.
    /// </summary>
    private DamageResultEventArgs(LogicEffect effect, long attackPower, long damage, FontType hitResult)
    {
        ArgumentNullException.ThrowIfNull(effect);
        Attacker = effect.Invoker;
        AttackerId = effect.InvokerEntityId;
        // Worked out once from the invoker, so that damage by a summoned unit can be credited to
        // its summoner.
        SummonerId = BattleService.GetSummonerId(effect.Invoker);
        TargetId = effect.TargetEntityId;
        SkillId = effect.SkillId;
        SkillSlot = effect.SkillSlot;
        HitPosition = effect.HitPosition;
        BulletPosition = effect.BulletPosition;
        BulletDirection = effect.BulletDirection;
        BulletEntity = effect.BulletEntity;
        (AttackPower, Damage, HitResult) = (attackPower, damage, hitResult);
    }

    /// <summary>
    /// Just this kind takes its power and hit result from a calculation. The other two leave
    /// CriticalMultiplier at 0 and TriggerOtherEffect false.
    /// </summary>
    public DamageResultEventArgs(DamageEffect effect, DamageCalculation calculation, long damage) : this(effect, calculation.AttackPower, damage, calculation.HitResult) =>
        (CriticalMultiplier, TriggerOtherEffect) = (calculation.CriticalMultiplier, effect.TriggerOtherEffect);

    /// <summary>
    /// AttackPower is what the effect asked for and Damage what was dealt: an Amount of 1000 that
    /// took 400 is reported as 1000 and 400.
    /// </summary>
    public DamageResultEventArgs(DeadlyAttackEffect effect, long damage) : this(effect, effect.Amount, damage, FontType.Damage)
    {
    }

    /// <summary>
    /// Clears the bullet that the shared constructor copied, so transferred damage names no
    /// projectile; the bullet's position and direction remain.
    /// </summary>
    public DamageResultEventArgs(TransferredDamageEffect effect, long damage) : this(effect, effect.TransferredDamage, damage, FontType.Damage) => BulletEntity = null;

    public BattleEntity? Attacker { get; }
    public EntityId AttackerId { get; }
    public EntityId SummonerId { get; }
    public EntityId TargetId { get; }
    public int SkillId { get; }
    public long AttackPower { get; }
    public long Damage { get; }
    public long CriticalMultiplier { get; }
    public SkillSlot SkillSlot { get; }
    public FontType HitResult { get; }
    public bool TriggerOtherEffect { get; }
    public Vec2 HitPosition { get; }
    public Vec2 BulletPosition { get; }
    public Vec2 BulletDirection { get; }
    public Entity? BulletEntity { get; }

    /// <summary>
    /// Derived from the slot by SkillService and not stored, so it follows whatever that service
    /// counts as a normal attack.
    /// </summary>
    public bool IsNormalAttack => SkillService.GetSkillType(SkillSlot) == SkillType.Normal;
    public bool IsCritical => HitResult.IsCritical();
}

/// The hit points that a character lost.
public sealed record BattleEntityDamagedEventArgs(EntityId AttackerId, EntityId TargetId, long DamageTaken, FontType HitResultType);

/// `RawAmount` is the heal before the target's missing hit points bound it.
public sealed record LifeGainEventArgs(BattleEntity? Invoker, BattleEntity Target, Entity? BulletEntity, int SkillId, int DotIndex, long Amount, long RawAmount, Vec2 HitPosition,
    Vec2 BulletPosition, Vec2 BulletDirection, LifeGainType LifeGainType, SkillSlot SkillSlot, string TemplateId, bool TriggerOtherEffect)
{
    /// <summary>
    /// Fixed when the record is made, whereas InvokerId and TargetId are read from the entities on
    /// demand.
    /// </summary>
    public EntityId SummonerId { get; } = BattleService.GetSummonerId(Invoker);
    public EntityId InvokerId => Invoker?.EntityId ?? EntityId.Invalid;
    public EntityId TargetId => Target.EntityId;
}

/// Frame -1 for a character without a battle.
public sealed record KillEventArgs(int LogicFrame, EntityId KillerId, EntityId TargetId);

public sealed record HeroReviveEventArgs(int LogicFrame, Character Character)
{
    public EntityId TargetId => Character.EntityId;
}

/// What events about one effect have in common.
public abstract class LogicEffectEventArgs
{
    /// <summary>
    /// Copies the values instead of keeping the effect, so a derived event that needs the effect
    /// itself must hold it, as LogicEffectHitEventArgs does.
    /// </summary>
    protected LogicEffectEventArgs(LogicEffect effect)
    {
        ArgumentNullException.ThrowIfNull(effect);
        AttackerId = effect.InvokerEntityId;
        TargetId = effect.TargetEntityId;
        TemplateId = effect.TemplateId;
        Category = effect.Category;
        // Computed by SkillService when the event is made, and compared by the equality of hit
        // events.
        DurationFrame = SkillService.GetLogicEffectDuration(effect);
        HitPosition = effect.HitPosition;
        BulletPosition = effect.BulletPosition;
        BulletDirection = effect.BulletDirection;
        BulletEntity = effect.BulletEntity;
    }

    public EntityId AttackerId { get; }
    public EntityId TargetId { get; }
    public string TemplateId { get; }
    public LogicEffectCategory Category { get; }
    public int DurationFrame { get; }
    public Vec2 HitPosition { get; }
    public Vec2 BulletPosition { get; }
    public Vec2 BulletDirection { get; }
    public Entity? BulletEntity { get; }
}

/// An effect that an immunity stopped.
public sealed class LogicEffectImmuneEventArgs(LogicEffect effect, ImmuneEffect? immune) : LogicEffectEventArgs(effect), IEquatable<LogicEffectImmuneEventArgs>
{
    /// <summary>
    /// One kind of immunity brings its own floating text type; for another kind, or for null, the
    /// usual Immune is shown.
    /// </summary>
    public FontType OverrideFontType { get; } = immune is ImmuneInvokerLogicEffectIdCondtionEffect condition ? condition.EffectValue.FloaterType : FontType.Immune;

    /// <summary>
    /// Attacker, target and template decide. Font type, category and positions don't count, so
    /// three blocked hits of one template between the same two entities are equal.
    /// </summary>
    public bool Equals(LogicEffectImmuneEventArgs? other) =>
        other is not null && AttackerId == other.AttackerId && TargetId == other.TargetId && TemplateId == other.TemplateId;

    public override bool Equals(object? other) => Equals(other as LogicEffectImmuneEventArgs);

    /// <summary>
    /// Folds exactly the three fields that Equals compares; change both together.
    /// </summary>
    public override int GetHashCode() => HashFold.Of(AttackerId.GetHashCode(), TargetId.GetHashCode(), HashFold.Text(TemplateId));
}

/// An effect that was applied; `IsHit` tells whether it took hold.
public sealed class LogicEffectHitEventArgs(LogicEffect effect, bool isHit, SkillType skillType) : LogicEffectEventArgs(effect), IEquatable<LogicEffectHitEventArgs>
{
    /// <summary>
    /// A squared distance, which spares the square root; its root is about 0.00001. Points 0.000005
    /// apart give 2.5e-11 and are the same place, while 0.00002 apart gives 4e-10 and is not.
    /// </summary>
    private const float SamePlaceSquared = 9.9999994e-11f;

    /// <summary>
    /// The effect itself is kept, and the `=&gt;` properties read it when asked. The attacker's
    /// behaviour and state, DotIndex and the base class's values are fixed at creation.
    /// </summary>
    public LogicEffect Effect { get; } = effect;
    public Type TypeOfLogicEffect => Effect.GetType();
    public BehaviorType AttackerBehavior { get; } = effect.Invoker?.CurrentBehavior ?? BehaviorType.None;
    public ActionState AttackerActionState { get; } = effect.Invoker?.CurrentActionState ?? ActionState.None;
    public int SkillId => Effect.SkillId;
    public string SkillEntityName => Effect.SkillEntityName;
    public string GroupId => Effect.GroupId;
    public string CommonVisualId => Effect.CommonVisualId;
    public int DotIndex { get; } = effect.DotIndex;
    public bool IsHit { get; } = isHit;
    public SkillType SkillType { get; } = skillType;

    /// <summary>
    /// IsHit, SkillType, SkillEntityName and CommonVisualId are left out, so two events that differ
    /// just in those are equal. Positions count as equal within SamePlaceSquared, the other fields
    /// exactly.
    /// </summary>
    public bool Equals(LogicEffectHitEventArgs? other) => ReferenceEquals(this, other) || (other is not null && AttackerId == other.AttackerId && TargetId == other.TargetId
        && SkillId == other.SkillId && AttackerBehavior == other.AttackerBehavior && AttackerActionState == other.AttackerActionState && DurationFrame == other.DurationFrame
        && IsSamePlace(HitPosition, other.HitPosition) && IsSamePlace(BulletPosition, other.BulletPosition) && IsSamePlace(BulletDirection, other.BulletDirection)
        && GroupId == other.GroupId && DotIndex == other.DotIndex && TemplateId == other.TemplateId && Category == other.Category);

    private static bool IsSamePlace(Vec2 a, Vec2 b) => (a - b).SqrMagnitude < SamePlaceSquared;

    public override bool Equals(object? other) => Equals(other as LogicEffectHitEventArgs);

    /// Covers the exact place, so that a frame keeps hits in different places apart.
    public override int GetHashCode() => HashFold.Of(AttackerId.GetHashCode(), TargetId.GetHashCode(), SkillId, DurationFrame, HitPosition.GetHashCode(), DotIndex, (int)Category);
}

/// <summary>
/// Stands apart from LogicEffectEventArgs, without duration or positions. It keeps the effect's
/// type and copied values but not the effect, so holding the event doesn't keep the expired effect
/// in memory.
/// </summary>
public sealed class LogicEffectExpiredEventArgs(LogicEffect effect) : IEquatable<LogicEffectExpiredEventArgs>
{
    /// <summary>
    /// Must stay the first property: initializers run in textual order, so this null check comes
    /// before the lines below read the effect.
    /// </summary>
    public Type TypeOfLogicEffect { get; } = (effect ?? throw new ArgumentNullException(nameof(effect))).GetType();
    public EntityId AttackerId { get; } = effect.InvokerEntityId;
    public EntityId TargetId { get; } = effect.TargetEntityId;
    public int SkillId { get; } = effect.SkillId;
    public int Channel { get; } = effect.Channel;
    public string GroupId { get; } = effect.GroupId;
    public string SkillEntityName { get; } = effect.SkillEntityName;
    public string TemplateId { get; } = effect.TemplateId;
    /// <summary>
    /// Not taken from the effect. Whoever creates the event sets it in an object initializer, or it
    /// stays at the enum's default.
    /// </summary>
    public SkillType SkillType { get; init; }
    public LogicEffectCategory Category { get; } = effect.Category;

    /// <summary>
    /// Channel, GroupId, SkillType and Category don't count, so one template that expires in two
    /// channels gives equal events if attacker, target and skill match.
    /// </summary>
    public bool Equals(LogicEffectExpiredEventArgs? other) => other is not null && AttackerId == other.AttackerId && TargetId == other.TargetId && SkillId == other.SkillId
        && TemplateId == other.TemplateId;

    public override bool Equals(object? other) => Equals(other as LogicEffectExpiredEventArgs);

    /// <summary>
    /// Uses the same four fields as Equals, so equal events get equal hashes.
    /// </summary>
    public override int GetHashCode() => HashFold.Of(AttackerId.GetHashCode(), TargetId.GetHashCode(), SkillId, HashFold.Text(TemplateId));
}

/// A damage-over-time ability or a marker that came or went. Channel -1 when it has no effect to dispel.
public sealed class DotEventArgs(DotAbility ability)
{
    /// <summary>
    /// An ability without an executer gives Invalid, but the target must exist. The ids are copied,
    /// so the event doesn't hold on to the ability.
    /// </summary>
    public EntityId AttackerId { get; } = ability.Executer?.EntityId ?? EntityId.Invalid;
    public EntityId TargetId { get; } = ability.Target.EntityId;
    public int SkillId { get; } = ability.SkillId;
    public string SkillEntityName { get; } = ability.SkillEntityName;
    public int Channel { get; } = ability.LogicEffectToDispel?.Channel ?? -1;
    /// <summary>
    /// Comes from the same effect as Channel, so without one to dispel the template is null and the
    /// channel -1.
    /// </summary>
    public string? TemplateId { get; } = ability.LogicEffectToDispel?.TemplateId;
    public SkillSlot SkillSlot { get; } = ability.SkillSlot;
}
