/*
 * Carries the facts of combat events to whoever listens: attacks, applied damage, healing, kills,
 * revivals, and effects that were blocked, processed or ended. The attack and damage structs have
 * one public constructor per kind of effect, which chain to a private one that checks for null and
 * copies the common values. `LogicEffectHitEventArgs` and `LogicEffectExpiredEventArgs` keep the
 * effect itself and read much of it on demand. The types that define equality compare chosen
 * fields only, so two separate events can count as the same one.
 */
namespace Zorv.Battles;

/// <summary>An attack about to be applied, before shields and hit points limit its damage.</summary>
public readonly struct AttackEventArgs
{
    /// <summary>
    /// The cast picks the private constructor; without it the call would resolve to this very
    /// constructor. The damage is passed in on its own and not read from the effect.
    /// </summary>
    public AttackEventArgs(DamageEffect effect, long damage, FontType hitResult) : this((LogicEffect)effect, damage, hitResult)
    {
        // The chained constructor has already thrown for a null effect, so it can be read here
        // without a check.
        OriginalTargetWhenHitObstacle = effect.OriginalTargetWhenHitObstacle;
        HitPosition = effect.HitPosition;
    }

    /// <summary>
    /// The arguments are evaluated before the private constructor checks for null. The `?.` lets a
    /// null effect get that far, so the caller sees an ArgumentNullException and not a
    /// NullReferenceException. `HitPosition` is not set on this path and keeps its default.
    /// </summary>
    public AttackEventArgs(DeadlyAttackEffect effect) : this(effect, effect?.Amount ?? 0, FontType.Damage) =>
        OriginalTargetWhenHitObstacle = effect!.OriginalTargetWhenHitObstacle;

    public AttackEventArgs(TransferredDamageEffect effect) : this(effect, effect?.TransferredDamage ?? 0, FontType.Damage)
    {
        // The effect's own target is used, so here `Target` and `OriginalTargetWhenHitObstacle`
        // name the same entity.
        OriginalTargetWhenHitObstacle = effect!.Target;
        Category = effect.Category;
        // Set on this path only; for the other kinds of attack it stays false.
        IsDamageTransfer = true;
    }

    private AttackEventArgs(LogicEffect effect, long damage, FontType hitResult)
    {
        ArgumentNullException.ThrowIfNull(effect);
        Attacker = effect.Invoker;
        // Behavior and action state are read now, because the attacker may have moved on by the
        // time a listener looks. An effect without an invoker gives None for both.
        AttackerBehavior = effect.Invoker?.CurrentBehavior ?? BehaviorType.None;
        AttackerActionState = effect.Invoker?.CurrentActionState ?? ActionState.None;
        Target = effect.Target!;
        SkillEntityName = effect.SkillEntityName;
        SkillId = effect.SkillId;
        Damage = damage;
        HitResultType = hitResult;
        SkillSlot = effect.SkillSlot;
        Category = effect.Category;
        BulletEntity = effect.BulletEntity;
        BulletPosition = effect.BulletPosition;
        BulletDirection = effect.BulletDirection;
    }

    public BattleEntity? Attacker { get; }
    public BehaviorType AttackerBehavior { get; }
    public ActionState AttackerActionState { get; }
    public BattleEntity Target { get; }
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
}

/// <summary>Damage that has been applied.</summary>
public readonly struct DamageResultEventArgs
{
    /// <summary>
    /// Attack power and hit result come from the calculated result, but the damage is the
    /// separately passed amount that was applied. `CriticalMultiplier` is filled on this path only
    /// and is 0 on all others.
    /// </summary>
    public DamageResultEventArgs(DamageEffect effect, DamageResult result, long appliedDamage)
        : this(effect, result.AttackPower, appliedDamage, result.HitResultType)
    {
        CriticalMultiplier = result.CriticalMultiplier;
    }

    /// <summary>
    /// The cast again selects the private constructor instead of this one. `TriggerOtherEffect` and
    /// `BulletEntity` are added here because the shared constructor does not copy them.
    /// </summary>
    public DamageResultEventArgs(DamageEffect effect, long attackPower, long damage, FontType hitResult)
        : this((LogicEffect)effect, attackPower, damage, hitResult)
    {
        TriggerOtherEffect = effect.TriggerOtherEffect;
        BulletEntity = effect.BulletEntity;
    }

    /// <summary>
    /// As with the attack arguments, `?.` leaves the null check to the shared constructor, and the
    /// body runs only after that check has passed.
    /// </summary>
    public DamageResultEventArgs(DeadlyAttackEffect effect, long appliedDamage)
        : this(effect, effect?.Amount ?? 0, appliedDamage, FontType.Damage) => BulletEntity = effect!.BulletEntity;

    /// <summary>
    /// Leaves `BulletEntity` null and `TriggerOtherEffect` false, even though the bullet's position
    /// and direction are copied.
    /// </summary>
    public DamageResultEventArgs(TransferredDamageEffect effect, long appliedDamage)
        : this(effect, effect?.TransferredDamage ?? 0, appliedDamage, FontType.Damage)
    {
    }

    /// <summary>
    /// Needs no effect: attacker and target get the fixed character ids 1 and 2. `Attacker` stays
    /// null, and the summoner, skill id and positions keep their defaults, so listeners must cope
    /// with that.
    /// </summary>
    public DamageResultEventArgs(long attackPower, long appliedDamage, SkillSlot skillSlot, FontType hitResult)
    {
        AttackerId = new EntityId(BattleEntityType.Character, 1);
        TargetId = new EntityId(BattleEntityType.Character, 2);
        AttackPower = attackPower;
        Damage = appliedDamage;
        SkillSlot = skillSlot;
        HitResult = hitResult;
    }

    private DamageResultEventArgs(LogicEffect effect, long attackPower, long damage, FontType hitResult)
    {
        ArgumentNullException.ThrowIfNull(effect);
        Attacker = effect.Invoker;
        AttackerId = effect.InvokerEntityId;
        // The attacker and target ids come from the effect, whereas the summoner is looked up from
        // the invoker.
        SummonerId = BattleService.GetSummonerEntityId(effect.Invoker!);
        TargetId = effect.TargetEntityId;
        SkillId = effect.SkillId;
        AttackPower = attackPower;
        Damage = damage;
        SkillSlot = effect.SkillSlot;
        HitResult = hitResult;
        HitPosition = effect.HitPosition;
        BulletPosition = effect.BulletPosition;
        BulletDirection = effect.BulletDirection;
    }

    public BattleEntity? Attacker { get; }
    public EntityId AttackerId { get; }
    public EntityId SummonerId { get; }
    public EntityId TargetId { get; }
    public int SkillId { get; }
    /// <summary>
    /// The strength of the attack as passed in, to be told apart from `Damage`, which is the amount
    /// that was applied.
    /// </summary>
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
    /// Worked out from the slot at each access, not stored.
    /// </summary>
    public bool IsNormalAttack => SkillService.GetSkillType(SkillSlot) == SkillType.Normal;

    /// <summary>
    /// A critical hit can also be resisted, weak or effective, each with its own font type, so
    /// comparing with `Critical` alone would miss three of the four.
    /// </summary>
    public bool IsCritical =>
        HitResult is FontType.Critical or FontType.CriticalResist or FontType.CriticalWeak or FontType.CriticalEffective;
}

/// <summary>
/// Holds ids and numbers only, so a listener that needs the entities has to look them up.
/// </summary>
public readonly struct BattleEntityDamagedEventArgs(EntityId attackerId, EntityId targetId, long damageTaken, FontType hitResultType)
{
    public EntityId AttackerId { get; } = attackerId;
    public EntityId TargetId { get; } = targetId;
    public long DamageTaken { get; } = damageTaken;
    public FontType HitResultType { get; } = hitResultType;
}

public sealed class LifeGainEventArgs : EventArgs
{
    /// <summary>
    /// Passes the ids of both entities to the other constructor, then adds the values which that
    /// one cannot know. The order of the arguments differs between the two: `lifeGainType` follows
    /// the positions here but precedes them there.
    /// </summary>
    public LifeGainEventArgs(BattleEntity invoker, BattleEntity target, Entity? bulletEntity, int sourceSkill, int dotIndex, long amount,
        long rawAmount, Vec2 hitPosition, Vec2 bulletPosition, Vec2 bulletDirection, LifeGainType lifeGainType, SkillSlot skillSlot,
        string templateId, bool triggerOtherEffect)
        : this(invoker.EntityId, target.EntityId, bulletEntity, sourceSkill, dotIndex, amount, lifeGainType, hitPosition, bulletPosition,
            bulletDirection, skillSlot)
    {
        SummonerId = BattleService.GetSummonerEntityId(invoker);
        RawAmount = rawAmount;
        TemplateId = templateId;
        TriggerOtherEffect = triggerOtherEffect;
    }

    /// <summary>
    /// Leaves `RawAmount` at 0, `TemplateId` null and `SummonerId` at its default, so `RawAmount`
    /// may be smaller than `Amount` for events made this way.
    /// </summary>
    public LifeGainEventArgs(EntityId invokerId, EntityId targetId, Entity? bulletEntity, int sourceSkill, int dotIndex, long amount,
        LifeGainType lifeGainType, Vec2 hitPosition, Vec2 bulletPosition, Vec2 bulletDirection, SkillSlot skillSlot)
    {
        InvokerId = invokerId;
        TargetId = targetId;
        BulletEntity = bulletEntity;
        SkillId = sourceSkill;
        DotIndex = dotIndex;
        Amount = amount;
        LifeGainType = lifeGainType;
        HitPosition = hitPosition;
        BulletPosition = bulletPosition;
        BulletDirection = bulletDirection;
        SkillSlot = skillSlot;
    }

    public EntityId SummonerId { get; }
    public EntityId InvokerId { get; }
    public EntityId TargetId { get; }
    public int SkillId { get; }
    public int DotIndex { get; }

    /// <summary>The hit points really gained; `RawAmount` is the heal before the missing hit points bound it.</summary>
    public long Amount { get; }
    /// <summary>
    /// A heal of 500 on a target that lacks 200 hit points gives a `RawAmount` of 500 and an
    /// `Amount` of 200.
    /// </summary>
    public long RawAmount { get; }
    public LifeGainType LifeGainType { get; }
    public bool TriggerOtherEffect { get; }
    public Vec2 HitPosition { get; }
    public Vec2 BulletPosition { get; }
    public Vec2 BulletDirection { get; }
    public Entity? BulletEntity { get; }
    public SkillSlot SkillSlot { get; }
    public string? TemplateId { get; }
}

/// <summary>`LogicFrame` is -1 for a character without a battle.</summary>
public sealed class KillEventArgs(int logicFrame, EntityId killerId, EntityId targetId) : EventArgs
{
    public int LogicFrame { get; } = logicFrame;
    public EntityId KillerId { get; } = killerId;
    public EntityId TargetId { get; } = targetId;
}

/// <summary>
/// The id and the character are passed separately and are not checked against each other, so the
/// caller has to keep them matching.
/// </summary>
public sealed class HeroReviveEventArgs(int logicFrame, EntityId targetId, Character character) : EventArgs
{
    public int LogicFrame { get; } = logicFrame;
    public EntityId TargetId { get; } = targetId;
    public Character Character { get; } = character;
}

/// <summary>A logic effect that an immunity blocked.</summary>
public sealed class LogicEffectImmuneEventArgs(LogicEffect effect, ImmuneEffect immune) : EventArgs, IEquatable<LogicEffectImmuneEventArgs>
{
    public EntityId AttackerId { get; } = effect.InvokerEntityId;
    public EntityId TargetId { get; } = effect.TargetEntityId;
    public string TemplateId { get; } = effect.TemplateId;
    public LogicEffectCategory Category { get; } = effect.Category;
    /// <summary>
    /// Computed once at construction, unlike in `LogicEffectHitEventArgs`, where each access
    /// computes it anew.
    /// </summary>
    public int DurationFrame { get; } = SkillService.GetDurationFrame(effect);
    public Vec2 HitPosition { get; } = effect.HitPosition;
    public Vec2 BulletPosition { get; } = effect.BulletPosition;
    public Vec2 BulletDirection { get; } = effect.BulletDirection;
    public Entity? BulletEntity { get; } = effect.BulletEntity;
    /// <summary>
    /// An immunity tied to a condition on the invoker's effect brings its own floater type; any
    /// other kind shows the general `Immune`.
    /// </summary>
    public FontType OverrideFontType { get; } =
        immune is ImmuneInvokerLogicEffectIdCondtionEffect conditional ? conditional.EffectValue.FloaterType : FontType.Immune;

    /// <summary>
    /// Attacker, target and template decide; duration, category, positions and bullet are ignored.
    /// Two blocks of the same template between the same pair are therefore equal, even at different
    /// places.
    /// </summary>
    public bool Equals(LogicEffectImmuneEventArgs? other) => ReferenceEquals(this, other)
        || other is not null && AttackerId == other.AttackerId && TargetId == other.TargetId && TemplateId == other.TemplateId;

    public override bool Equals(object? obj) => Equals(obj as LogicEffectImmuneEventArgs);

    /// <summary>
    /// Built from the same three facts as `Equals`. A field may be added here only if `Equals`
    /// compares it too, or equal instances would get different hashes.
    /// </summary>
    public override int GetHashCode() => Hash397.Of(AttackerId.UniqueId).And(TargetId.UniqueId).And(TemplateId);

    /// <summary>
    /// Handles null on the left itself, so two nulls are equal; null on the right is left to
    /// `Equals`.
    /// </summary>
    public static bool operator ==(LogicEffectImmuneEventArgs? a, LogicEffectImmuneEventArgs? b) => a is null ? b is null : a.Equals(b);

    public static bool operator !=(LogicEffectImmuneEventArgs? a, LogicEffectImmuneEventArgs? b) => !(a == b);
}

/// <summary>A logic effect processed against its target; `IsHit` tells whether it took hold.</summary>
public readonly struct LogicEffectHitEventArgs(LogicEffect effect, bool isHit, SkillType skillType) : IEquatable<LogicEffectHitEventArgs>
{
    /// <summary>
    /// Measured against a squared length, so it stands for a distance of about 0.00001 and spares a
    /// square root.
    /// </summary>
    private const float SamePlaceSquared = 9.9999994e-11f;

    /// <summary>
    /// Members that go through this reference show the effect as it is when they are read; those
    /// with an initializer are fixed at construction. A default instance has no effect, and reading
    /// the former on it throws.
    /// </summary>
    public LogicEffect Effect { get; } = effect;
    public Type TypeOfLogicEffect => Effect.GetType();
    public LogicEffectCategory Category => Effect.Category;
    public EntityId AttackerId => Effect.InvokerEntityId;
    /// <summary>
    /// Captured now because the invoker's state changes as the battle goes on; None if there is no
    /// invoker.
    /// </summary>
    public BehaviorType AttackerBehavior { get; } = effect.Invoker?.CurrentBehavior ?? BehaviorType.None;
    public ActionState AttackerActionState { get; } = effect.Invoker?.CurrentActionState ?? ActionState.None;
    public EntityId TargetId => Effect.TargetEntityId;
    public int SkillId => Effect.SkillId;
    public string SkillEntityName => Effect.SkillEntityName;
    public string GroupId => Effect.GroupId;
    public string CommonVisualId => Effect.CommonVisualId;
    public int DurationFrame => SkillService.GetDurationFrame(Effect);
    public Vec2 HitPosition { get; } = effect.HitPosition;
    public Vec2 BulletPosition { get; } = effect.BulletPosition;
    public Vec2 BulletDirection { get; } = effect.BulletDirection;
    public Entity? BulletEntity { get; } = effect.BulletEntity;
    public int DotIndex { get; } = effect.DotIndex;
    public string TemplateId => Effect.TemplateId;
    public bool IsHit { get; } = isHit;
    public SkillType SkillType { get; } = skillType;

    /// <summary>
    /// `IsHit`, `SkillType`, the bullet entity and the skill's entity name do not take part, so a
    /// hit and a miss with otherwise equal values are equal. Ids and numbers must match exactly,
    /// positions and direction only within the tolerance of `SamePlace`.
    /// </summary>
    public bool Equals(LogicEffectHitEventArgs other) =>
        AttackerId == other.AttackerId && TargetId == other.TargetId && SkillId == other.SkillId
        && AttackerBehavior == other.AttackerBehavior && AttackerActionState == other.AttackerActionState
        && DurationFrame == other.DurationFrame
        && SamePlace(HitPosition, other.HitPosition) && SamePlace(BulletPosition, other.BulletPosition)
        && SamePlace(BulletDirection, other.BulletDirection)
        && GroupId == other.GroupId && DotIndex == other.DotIndex && TemplateId == other.TemplateId && Category == other.Category;

    public override bool Equals(object? obj) => obj is LogicEffectHitEventArgs other && Equals(other);

    /// <summary>Covers the exact hit position: in a set, hits of one frame at different places stay apart.</summary>
    public override int GetHashCode() => Hash397.Of(AttackerId.UniqueId).And(TargetId.UniqueId).And(SkillId).And((int)AttackerBehavior)
        .And((int)AttackerActionState).And(DurationFrame).And(HitPosition.GetHashCode()).And(GroupId).And(DotIndex).And(TemplateId)
        .And((int)Category);

    public static bool operator ==(in LogicEffectHitEventArgs a, in LogicEffectHitEventArgs b) => a.Equals(b);

    public static bool operator !=(in LogicEffectHitEventArgs a, in LogicEffectHitEventArgs b) => !a.Equals(b);

    /// <summary>
    /// Points 0.000005 apart give a square of 2.5e-11, which is below the limit, so they count as
    /// one place; points 0.00002 apart give 4e-10 and do not.
    /// </summary>
    private static bool SamePlace(Vec2 a, Vec2 b) => (a - b).SqrMagnitude < SamePlaceSquared;
}

/// <summary>A logic effect that ended on its target.</summary>
public readonly struct LogicEffectExpiredEventArgs(LogicEffect effect) : IEquatable<LogicEffectExpiredEventArgs>
{
    /// <summary>
    /// Each property but `SkillType` reads this reference at access, so later changes to the effect
    /// show through, in equality and hash code too.
    /// </summary>
    private readonly LogicEffect effect = effect;

    public Type TypeOfLogicEffect => effect.GetType();
    public EntityId AttackerId => effect.InvokerEntityId;
    public EntityId TargetId => effect.TargetEntityId;
    public int SkillId => effect.SkillId;
    public int Channel => effect.Channel;
    public string GroupId => effect.GroupId;
    public string SkillEntityName => effect.SkillEntityName;
    public string TemplateId => effect.TemplateId;
    /// <summary>
    /// None for every instance, whatever skill the effect came from, so it cannot be used to filter
    /// these events.
    /// </summary>
    public SkillType SkillType => SkillType.None;
    public LogicEffectCategory Category => effect.Category;

    /// <summary>
    /// `Channel`, `GroupId` and `Category` are left out: two endings of one template from the same
    /// skill, attacker and target are equal even on different channels.
    /// </summary>
    public bool Equals(LogicEffectExpiredEventArgs other) =>
        AttackerId == other.AttackerId && TargetId == other.TargetId && SkillId == other.SkillId && TemplateId == other.TemplateId;

    public override bool Equals(object? obj) => obj is LogicEffectExpiredEventArgs other && Equals(other);

    /// <summary>
    /// Covers exactly the four values that `Equals` compares, so equal instances share a hash code.
    /// </summary>
    public override int GetHashCode() => Hash397.Of(AttackerId.UniqueId).And(TargetId.UniqueId).And(SkillId).And(TemplateId);

    public static bool operator ==(LogicEffectExpiredEventArgs a, LogicEffectExpiredEventArgs b) => a.Equals(b);

    public static bool operator !=(LogicEffectExpiredEventArgs a, LogicEffectExpiredEventArgs b) => !a.Equals(b);
}

public sealed class DotEventArgs(DotAbility ability) : EventArgs
{
    /// <summary>
    /// A missing executer or target becomes the invalid id, so listeners can compare ids without a
    /// null check.
    /// </summary>
    public EntityId AttackerId { get; } = ability.Executer?.EntityId ?? EntityId.Invalid;
    public EntityId TargetId { get; } = ability.Target?.EntityId ?? EntityId.Invalid;
    public int SkillId { get; } = ability.SkillId;
    public string SkillEntityName { get; } = ability.SkillEntityName;
    /// <summary>
    /// Without an effect to dispel the channel is -1 and `TemplateId` is null.
    /// </summary>
    public int Channel { get; } = ability.LogicEffectToDispel?.Channel ?? -1;
    public string? TemplateId { get; } = ability.LogicEffectToDispel?.TemplateId;
    public SkillSlot SkillSlot { get; } = ability.SkillSlot;
}
