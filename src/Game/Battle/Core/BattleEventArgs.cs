/*
 * Describes the battle's events as small immutable records, from game state and waves to spawned
 * entities, skill entities and characters. Most either carry plain values or hold the entity
 * concerned and offer its ids as shortcuts. A property written with `=>` asks the live entity each
 * time it is read, while one written with `{ get; } =` is fixed when the record is made. The
 * difference matters to a listener that reads the record later, for instance from a stored
 * snapshot. Where nobody invoked or was targeted, the id is usually EntityId.Invalid.
 */
namespace Zorv.Battles;

// What happened, for whoever listens. Records are made anew each time and live as long as a listener or a frame's snapshot holds them.

// The course of the battle and its stage.

public sealed record GameStateEventArgs(BattleLogicState GameState);

public sealed record BattleSectionChangedEventArgs(int SectionId, bool SetConditionCommandOnly);

public sealed record RandomNumberArgs(string EntityConditionId, int RandomNumber);

public sealed record StartWaveArgs(string UniqueName, int Step);

public sealed record EndWaveArgs(string UniqueName, int Step);

public sealed record AllClearWaveArgs(string UniqueName, int Step);

public sealed record ClearGreadeFindGiftArgs(string UniqueName, int ClearCount);

public sealed record EndFindGiftArgs(string UniqueName, int ClearCount);

/// The amount asked for, before it is cut to the limits.
public sealed record PlayerSkillCardCostAddedEventArgs(GroupTag GroupTag, float Cost);

public sealed record PlayerSkillCardCostRegenChangedEventArgs(GroupTag GroupTag, float CostRegen);

/// <summary>
/// CharacterId is a plain long and not an EntityId, so it can't be matched directly against the ids
/// in the entity records.
/// </summary>
public sealed record PlayerSkillCardUsedEventArgs(GroupTag GroupTag, long CharacterId, float Cost, string GroupId, int Level);

/// <summary>
/// The record keeps the collection it is handed and makes no copy of its own.
/// </summary>
public sealed record DamageUpdatedEventArgs(int RaidBossIndex, RaidMemberCollection RaidMembers);

/// Below 0 milliseconds the speed stays.
public sealed record TimeScaleRequestedEventArgs(float TimeScale, int DurationInMilliseconds);

public sealed record SkillRefusedEventArgs(EntityId EntityId, GroupTag GroupTag, SkillSlot SkillSlot, string ReasonKey);

// Entities.

public sealed record BattleEntitySpawnedEventArgs(CharacterGroup? CharacterGroup, BattleEntity Entity, EntityId InvokerId, int SkillId)
{
    /// <summary>
    /// A group member spawns without an invoker: the id is Invalid and the skill id -1, which here
    /// means "no skill".
    /// </summary>
    public BattleEntitySpawnedEventArgs(CharacterGroup group, Character character) : this(group, character, EntityId.Invalid, -1)
    {
    }

    public BattleEntitySpawnedEventArgs(BattleEntity entity) : this(null, entity, EntityId.Invalid, -1)
    {
    }

    /// <summary>
    /// The invoker may be null and then becomes EntityId.Invalid. The group stays null, since an
    /// obstacle is announced without one.
    /// </summary>
    public BattleEntitySpawnedEventArgs(GroundObstacle obstacle, BattleEntity? invoker, int skillId) : this(null, obstacle, invoker?.EntityId ?? EntityId.Invalid, skillId)
    {
    }

    /// <summary>
    /// Reads the item's Creator at once, so the creator must be set before the spawn is announced.
    /// </summary>
    public BattleEntitySpawnedEventArgs(BattleItem item) : this(null, item, item.Creator.EntityId, item.SkillId)
    {
    }

    public EntityId EntityId => Entity.EntityId;
}

/// <summary>
/// Keeps the entity itself, so a listener can still reach it after the removal; BattleEventBroker
/// needs that to detach its handlers.
/// </summary>
public sealed record BattleEntityRemovedEventArgs(BattleEntity Entity)
{
    public EntityId EntityId => Entity.EntityId;
}

public sealed record ObstacleEventArgs(GroundObstacle Obstacle)
{
    /// <summary>
    /// Both values are copied now. A record made while the obstacle stands keeps IsDestroyed false,
    /// even if the obstacle falls before anyone reads it.
    /// </summary>
    public EntityId EntityId { get; } = Obstacle.EntityId;
    public bool IsDestroyed { get; } = Obstacle.IsDestroyed;
}

/// Earlier summons of the same kind by the same summoner make room.
public sealed record SummonedEntityClearRequestEventArgs(GroupTag SummonerGroupTag, EntityId SummonerEntityId, int SkillId, int Index, long IdToClear, bool IsTSS);

public sealed record BattleItemActivatedEventArgs(BattleEntity Entity)
{
    public EntityId EntityId => Entity.EntityId;
}

public sealed record BattleItemEffectEventArgs(BattleEntity Entity, BattleEntity EffectedEntity)
{
    public EntityId EntityId => Entity.EntityId;
    public EntityId EffectedEntityId => EffectedEntity.EntityId;
}

public sealed record BattleItemRecognitionEventArgs(BattleEntity Entity, BattleEntity RecognizedEntity)
{
    public EntityId EntityId => Entity.EntityId;
    public EntityId RecognizedEntityId => RecognizedEntity.EntityId;
}

// Skill entities.

public sealed record EffectAreaSpawnedEventArgs(EffectArea Area)
{
    public EntityId InvokerId => Area.InvokerId;
    public int SourceId => Area.SkillId;
    public EntityId AreaId => Area.EntityId;
}

public sealed record ProjectileSpawnedEventArgs(Projectile Projectile, int FramePerSecond)
{
    public EntityId InvokerId => Projectile.InvokerId;
    public int SkillId => Projectile.SkillId;
    public EntityId ProjectileId => Projectile.EntityId;
    /// <summary>
    /// Just a TargetCharacterProjectile has a target to report; another kind, or one whose target
    /// is null, gives Invalid. It is fixed here, so a later change of target doesn't alter the
    /// record.
    /// </summary>
    public EntityId TargetId { get; } = (Projectile as TargetCharacterProjectile)?.Target?.EntityId ?? EntityId.Invalid;
}

/// <summary>
/// An id that the caller leaves out is `default`, not a value taken from EntityId.Invalid.
/// </summary>
public sealed record ProjectileEventArgs(EntityId ProjectileId, Vec2 CollidedPosition, EntityId TargetId = default, EntityId ObstacleId = default);

public sealed record ProjectileCollidedEventArgs(Projectile Projectile, EntityId TargetId, EntityId ObstacleId)
{
    public EntityId InvokerId => Projectile.InvokerId;
    public int SkillId => Projectile.SkillId;
    public EntityId ProjectileId => Projectile.EntityId;
}

public sealed record NormalAttackSpawnedEventArgs(NormalAttackDeliverer Attack)
{
    public EntityId InvokerId => Attack.InvokerId;
    public int SkillId => Attack.SkillId;
    public EntityId ProjectileId => Attack.EntityId;
    /// <summary>
    /// Needs an attack that has a target. Target and delay are fixed at the spawn, while the ids
    /// above are read from the attack on demand.
    /// </summary>
    public EntityId TargetId { get; } = Attack.Target.EntityId;
    public int TargetDelay { get; } = Attack.TargetDelay;
    public string SkillEntityName => Attack.SkillEntityName;
}

public sealed record NormalAttackHitEventArgs(NormalAttackDeliverer Attack, Vec2 HitPosition)
{
    public EntityId ProjectileId => Attack.EntityId;
    public EntityId AttackerId => Attack.InvokerId;
}

/// <summary>
/// Doesn't tell whether the beam appeared or struck; a listener knows that from the event that
/// delivered it, so BattleEventBroker files the two through separate methods.
/// </summary>
public sealed record BeamEventArgs(Beam Beam, EntityId HitEntityId, EntityId TargetId, Vec2 TargetPosition)
{
    public EntityId InvokerId => Beam.InvokerId;
    public EntityId BeamId => Beam.EntityId;
    public int SkillId => Beam.SkillId;
    public string SkillEntityName => Beam.SkillEntityName;
}

public sealed record AuraEventArgs(Aura Aura, EntityId HitEntityId, EntityId TargetId, Vec2 TargetPosition)
{
    public EntityId InvokerId => Aura.InvokerId;
    public EntityId AuraId => Aura.EntityId;
    public int SkillId => Aura.SkillId;
    public string SkillEntityName => Aura.SkillEntityName;
}

public sealed record SkillEntityRemovedEventArgs(EntityId EntityId);

// Characters.

/// The lowest coordinates stand for "no node before".
public sealed record CharacterGroundNodeChangedEventArgs(Character Character, int PreviousX, int PreviousY)
{
    public EntityId EntityId => Character.EntityId;
}

public sealed record CharacterInteractWithTSSEventArgs(EntityId EntityId, EntityId TSSEntityId, bool IsInteract);

public sealed record CharacterPhaseChangedEventArgs(EntityId EntityId, long PhaseID);

public sealed record CharacterFormConvertedEventArgs(EntityId EntityId, bool IsFormConversed);

/// <summary>
/// Carries both counts, so a listener gets the change without remembering the last one: 30 before
/// and 29 now means one bullet spent.
/// </summary>
public sealed record CharacterBulletCountChangedEventArgs(EntityId EntityId, long PreviousCount, long CurrentCount);

public sealed record CoverStateChangedEventArgs(EntityId CharacterId, EntityId ObstacleId, CoverState ChangedState);

public sealed record SightChangedEventArgs(GroupTag GroupTag);
