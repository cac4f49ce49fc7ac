/*
 * Holds the facts of battle occurrences for listeners: states, sections and waves, cards, spawns,
 * hits, items and characters. Values are fixed in the constructor and have no setters, so an id or
 * number stays as it was at that moment, while a referenced entity lives on and can change after
 * the record is made. The effect area record is the exception and reads its ids through the area.
 * A missing entity is given as EntityId.Invalid, as a default id or as null, and a missing skill
 * as -1. Four records are readonly structs and not EventArgs, so they can't be passed where an
 * EventArgs is expected without being wrapped.
 */
namespace Zorv.Battles;

// One record is made for every occurrence and never reused: frame snapshots and the presentation hold on to them.

public sealed class GameStateEventArgs(BattleLogicState state) : EventArgs
{
    public BattleLogicState GameState { get; } = state;
}

public sealed class BattleSectionChangedEventArgs(int sectionId, bool setConditionCommandOnly) : EventArgs
{
    public int SectionId { get; } = sectionId;
    public bool SetConditionCommandOnly { get; } = setConditionCommandOnly;
}

public sealed class StartSectionEventArgs(int sectionId) : EventArgs
{
    public int SectionId { get; } = sectionId;
}

public sealed class RandomNumberArgs(string entityConditionId, int randomNumber) : EventArgs
{
    public string EntityConditionId { get; } = entityConditionId;
    public int RandomNumber { get; } = randomNumber;
}

public sealed class StartWaveArgs(string uniqueName, int step) : EventArgs
{
    /// <summary>
    /// A field, where Step is a property: code that goes over properties only, as System.Text.Json
    /// does by default, sees the step and misses the name. The other wave and gift records are
    /// built the same way.
    /// </summary>
    public readonly string UniqueName = uniqueName;
    public int Step { get; } = step;
}

public sealed class EndWaveArgs(string uniqueName, int step) : EventArgs
{
    public readonly string UniqueName = uniqueName;
    public int Step { get; } = step;
}

public sealed class AllClearWaveArgs(string uniqueName, int step) : EventArgs
{
    public readonly string UniqueName = uniqueName;
    public int Step { get; } = step;
}

public sealed class ClearGreadeFindGiftArgs(string uniqueName, int clearCount) : EventArgs
{
    public readonly string UniqueName = uniqueName;
    public int ClearCount { get; } = clearCount;
}

public sealed class EndFindGiftArgs(string uniqueName, int clearCount) : EventArgs
{
    public readonly string UniqueName = uniqueName;
    public int ClearCount { get; } = clearCount;
}

/// <summary>`Cost` is the amount asked for, before the pool's limits cut it.</summary>
public sealed class PlayerSkillCardCostAddedEventArgs(GroupTag groupTag, float cost) : EventArgs
{
    public GroupTag GroupTag { get; } = groupTag;
    /// <summary>
    /// Adding these up can give more than the pool holds: with room for 0.5 left, an add of 2 is
    /// still reported as 2.
    /// </summary>
    public float Cost { get; } = cost;
}

/// <summary>`CostRegen` is per logic frame.</summary>
public sealed class PlayerSkillCardCostRegenChangedEventArgs(GroupTag groupTag, float costRegen) : EventArgs
{
    public GroupTag GroupTag { get; } = groupTag;
    /// <summary>
    /// A rate per second needs the frame rate: 0.02 at 30 logic frames per second is 0.6.
    /// </summary>
    public float CostRegen { get; } = costRegen;
}

/// <summary>
/// Takes plain values and not the card, so the cost and level of this use can still be read after
/// the card has changed or left the hand.
/// </summary>
public sealed class PlayerSkillCardUsedEventArgs(GroupTag groupTag, long characterId, float cost, string groupId, int level) : EventArgs
{
    public GroupTag GroupTag { get; } = groupTag;
    public long CharacterId { get; } = characterId;
    public float Cost { get; } = cost;
    public string GroupId { get; } = groupId;
    public int Level { get; } = level;
}

public sealed class DamageUpdatedEventArgs(int raidBossIndex, RaidMemberCollection raidMembers) : EventArgs
{
    public int RaidBossIndex { get; } = raidBossIndex;
    /// <summary>
    /// Taken over without a copy being made here, so a listener that needs the members as they are
    /// now has to copy them itself.
    /// </summary>
    public RaidMemberCollection RaidMembers { get; } = raidMembers;
}

/// <summary>`MessageKey` names the text that tells why.</summary>
public sealed class SkillCancelledEventArgs(EntityId entityId, string messageKey) : EventArgs
{
    public EntityId EntityId { get; } = entityId;
    public string MessageKey { get; } = messageKey;
}

// Entities.

public sealed class BattleEntitySpawnedEventArgs : EventArgs
{
    /// <summary>
    /// The declared type of the argument settles at compile time which constructor runs.
    /// Characters, supporters, TSS and skill actors come without invoker or skill and pass Invalid
    /// and -1. This constructor alone sets CharacterGroup, after the private one has filled the
    /// rest.
    /// </summary>
    public BattleEntitySpawnedEventArgs(CharacterGroup group, Character character) : this(character, EntityId.Invalid, -1) =>
        CharacterGroup = group;

    public BattleEntitySpawnedEventArgs(SupportActor supporter) : this(supporter, EntityId.Invalid, -1)
    {
    }

    public BattleEntitySpawnedEventArgs(TSSCharacter tss) : this(tss, EntityId.Invalid, -1)
    {
    }

    public BattleEntitySpawnedEventArgs(SkillActor actor) : this(actor, EntityId.Invalid, -1)
    {
    }

    /// <summary>
    /// The invoker may be null. InvokerId is then Invalid, but the skill id is kept as given, so
    /// the one says nothing about the other.
    /// </summary>
    public BattleEntitySpawnedEventArgs(GroundObstacle obstacle, BattleEntity? invoker, int skillId)
        : this(obstacle, invoker?.EntityId ?? EntityId.Invalid, skillId)
    {
    }

    /// <summary>
    /// Creator and skill are read from the item at this moment; an item without a creator gets
    /// Invalid as its invoker.
    /// </summary>
    public BattleEntitySpawnedEventArgs(BattleItem item) : this(item, item.Creator?.EntityId ?? EntityId.Invalid, item.SkillId)
    {
    }

    /// <summary>
    /// All public constructors end here, so the id always belongs to the entity. The entity must
    /// not be null, as its id is read at once.
    /// </summary>
    private BattleEntitySpawnedEventArgs(BattleEntity entity, EntityId invokerId, int skillId)
    {
        Entity = entity;
        EntityId = entity.EntityId;
        InvokerId = invokerId;
        SkillId = skillId;
    }

    /// <summary>The side a character joins; other entities have none.</summary>
    public CharacterGroup? CharacterGroup { get; }
    public EntityId EntityId { get; }
    public EntityId InvokerId { get; }
    /// <summary>
    /// Test for -1 and not for 0 to find entities that came without a skill.
    /// </summary>
    public int SkillId { get; }
    public BattleEntity Entity { get; }
}

/// <summary>
/// The removed entity stays readable through this record, and whoever keeps the record also keeps
/// the entity in memory.
/// </summary>
public sealed class BattleEntityRemovedEventArgs(BattleEntity entity) : EventArgs
{
    public EntityId EntityId { get; } = entity.EntityId;
    public BattleEntity Entity { get; } = entity;
}

public sealed class ObstacleEventArgs(GroundObstacle obstacle) : EventArgs
{
    /// <summary>
    /// The live obstacle: its own IsDestroyed can turn true later while that of this record stays
    /// false.
    /// </summary>
    public GroundObstacle Obstacle { get; } = obstacle;
    public EntityId EntityId { get; } = obstacle.EntityId;

    /// <summary>As it was when the record was made.</summary>
    public bool IsDestroyed { get; } = obstacle.IsDestroyed;
}

public sealed class SummonedEntityClearRequestEventArgs(
    GroupTag summonerGroupTag, EntityId summonerEntityId, int skillId, int index, long idToClear, bool isTSS) : EventArgs
{
    public GroupTag SummonerGroupTag { get; } = summonerGroupTag;
    public EntityId SummonerEntityId { get; } = summonerEntityId;
    public int SkillId { get; } = skillId;
    public int Index { get; } = index;
    public long IdToClear { get; } = idToClear;
    public bool IsTSS { get; } = isTSS;
}

// Skill entities.

public sealed class EffectAreaSpawnedEventArgs(EffectArea effectArea) : EventArgs
{
    public EffectArea Area { get; } = effectArea;
    /// <summary>
    /// This id and the two below are asked of the area at each read and not stored, so the record
    /// follows the area should they change.
    /// </summary>
    public EntityId InvokerId => Area.InvokerId;
    /// <summary>
    /// The area's skill id, the same kind of number that the projectile and beam records call
    /// SkillId.
    /// </summary>
    public int SourceId => Area.SkillId;
    public EntityId AreaId => Area.EntityId;
}

public sealed class ProjectileSpawnedEventArgs(Projectile projectile, int framePerSecond) : EventArgs
{
    public Projectile Projectile { get; } = projectile;
    /// <summary>
    /// Turns frame counts into seconds for the listener: 45 frames at 30 per second are 1.5
    /// seconds.
    /// </summary>
    public int FramePerSecond { get; } = framePerSecond;
    public EntityId InvokerId { get; } = projectile.InvokerId;
    public int SkillId { get; } = projectile.SkillId;
    public EntityId ProjectileId { get; } = projectile.EntityId;
    /// <summary>
    /// Only a TargetCharacterProjectile has a target to ask for. Other projectiles, and one whose
    /// target is null, give Invalid. The id is taken once, so a later change of target doesn't show
    /// here.
    /// </summary>
    public EntityId TargetId { get; } = (projectile as TargetCharacterProjectile)?.Target?.EntityId ?? EntityId.Invalid;
}

/// <summary>
/// Ids left out are default(EntityId), where other records write EntityId.Invalid. Look at how
/// EntityId compares the two before testing for one of them.
/// </summary>
public sealed class ProjectileEventArgs(EntityId projectileId, Vec2 collidedPosition, EntityId targetId = default,
    EntityId obstacleId = default) : EventArgs
{
    /// <summary>
    /// Takes only the id, so the record holds no reference to the projectile.
    /// </summary>
    public ProjectileEventArgs(Projectile projectile, Vec2 collidedPosition, EntityId targetId = default, EntityId obstacleId = default)
        : this(projectile.EntityId, collidedPosition, targetId, obstacleId)
    {
    }

    public EntityId ProjectileId { get; } = projectileId;
    public Vec2 CollidedPosition { get; } = collidedPosition;
    public EntityId TargetId { get; } = targetId;
    public EntityId ObstacleId { get; } = obstacleId;
}

/// <summary>
/// Names the invoker and the skill but no position, the reverse of ProjectileEventArgs. Target and
/// obstacle have no defaults here, so the caller must say which one wasn't hit.
/// </summary>
public sealed class ProjectileCollidedEventArgs(Projectile projectile, EntityId targetId, EntityId obstacleId) : EventArgs
{
    public EntityId InvokerId { get; } = projectile.InvokerId;
    public EntityId TargetId { get; } = targetId;
    public EntityId ObstacleId { get; } = obstacleId;
    public int SkillId { get; } = projectile.SkillId;
    public EntityId ProjectileId { get; } = projectile.EntityId;
}

/// <summary>
/// Copies everything out of the deliverer and keeps no reference to it. Invoker and Target are read
/// without a null check, so both must be set before the record is made.
/// </summary>
public readonly struct NormalAttackSpawnedEventArgs(NormalAttackDeliverer attack)
{
    public EntityId InvokerId { get; } = attack.Invoker.EntityId;
    public int SkillId { get; } = attack.SkillId;
    public EntityId ProjectileId { get; } = attack.EntityId;
    public EntityId TargetId { get; } = attack.Target.EntityId;
    /// <summary>
    /// The delay at the moment of spawning; later changes to the deliverer's DelayToHitTarget don't
    /// reach it.
    /// </summary>
    public int TargetDelay { get; } = attack.DelayToHitTarget;
    public string SkillEntityName { get; } = attack.SkillEntityName;
}

/// <summary>
/// ProjectileId comes from the same attack.EntityId as in the spawn record, so a listener can pair
/// the two. It needs that pairing to learn the target, which isn't repeated here.
/// </summary>
public readonly struct NormalAttackHitEventArgs(NormalAttackDeliverer attack, Vec2 position)
{
    public EntityId ProjectileId { get; } = attack.EntityId;
    public Vec2 HitPosition { get; } = position;
    public EntityId AttackerId { get; } = attack.Invoker.EntityId;
}

/// <summary>
/// Keeps ids and values but not the beam. The invoker is the beam's executer, which must not be
/// null.
/// </summary>
public sealed class BeamEventArgs(Beam beam, EntityId hitEntityId, EntityId targetId, Vec2 targetPosition) : EventArgs
{
    public EntityId InvokerId { get; } = beam.Executer.EntityId;
    public EntityId BeamId { get; } = beam.EntityId;
    public EntityId HitEntityId { get; } = hitEntityId;
    public EntityId TargetId { get; } = targetId;
    public Vec2 TargetPosition { get; } = targetPosition;
    public int SkillId { get; } = beam.SkillId;
    public string SkillEntityName { get; } = beam.SkillEntityName;
}

public sealed class AuraEventArgs(Aura aura, EntityId hitEntityId, EntityId targetId, Vec2 targetPosition) : EventArgs
{
    public EntityId InvokerId { get; } = aura.InvokerId;
    public EntityId AuraId { get; } = aura.EntityId;
    public EntityId HitEntityId { get; } = hitEntityId;
    public EntityId TargetId { get; } = targetId;
    public Vec2 TargetPosition { get; } = targetPosition;
    public int SkillId { get; } = aura.SkillId;
    public string SkillEntityName { get; } = aura.SkillEntityName;
    /// <summary>
    /// Unlike the beam record, this one also keeps the object, and what is read through it is the
    /// aura's present state, not that of the event.
    /// </summary>
    public Aura Aura { get; } = aura;
}

/// <summary>
/// With nothing but an id to go by, a listener must have noted at spawning what it made for AreaId,
/// ProjectileId, BeamId or AuraId.
/// </summary>
public readonly struct SkillEntityRemovedEventArgs(EntityId id)
{
    public EntityId EntityId { get; } = id;
}

// Battle items. The battle passes them on as ids only.

public sealed class BattleItemActivatedEventArgs : EventArgs
{
    public BattleItemActivatedEventArgs(EntityId entityId) => EntityId = entityId;

    public BattleItemActivatedEventArgs(BattleEntity entity) : this(entity.EntityId) => Entity = entity;

    public EntityId EntityId { get; }
    /// <summary>
    /// Null on a record made from an id alone, so go by EntityId, which both constructors set.
    /// </summary>
    public BattleEntity? Entity { get; }
}

public sealed class BattleItemEffectEventArgs(EntityId entityId, EntityId effectedEntityId) : EventArgs
{
    public EntityId EntityId { get; } = entityId;
    /// <summary>
    /// Always null, like EffectedEntity: the constructor takes ids only, and a listener has to look
    /// the entities up.
    /// </summary>
    public BattleEntity? Entity => null;
    public EntityId EffectedEntityId { get; } = effectedEntityId;
    public BattleEntity? EffectedEntity => null;
}

public sealed class BattleItemRecognitionEventArgs : EventArgs
{
    public BattleItemRecognitionEventArgs(EntityId entityId, EntityId recognizedEntityId)
    {
        EntityId = entityId;
        RecognizedEntityId = recognizedEntityId;
    }

    /// <summary>
    /// Sets both entities, where the constructor above leaves both null, so testing one of them is
    /// enough.
    /// </summary>
    public BattleItemRecognitionEventArgs(BattleEntity entity, BattleEntity recognizedEntity)
        : this(entity.EntityId, recognizedEntity.EntityId)
    {
        Entity = entity;
        RecognizedEntity = recognizedEntity;
    }

    public EntityId EntityId { get; }
    public BattleEntity? Entity { get; }
    public EntityId RecognizedEntityId { get; }
    public BattleEntity? RecognizedEntity { get; }
}

// Characters and groups.

/// <summary>Both previous coordinates are the smallest number when the character had no node before.</summary>
public readonly struct CharacterGroundNodeChangedEventArgs(EntityId entityId, Character character, int previousX, int previousY)
{
    public EntityId EntityId { get; } = entityId;
    /// <summary>
    /// The new node isn't stored. It has to be read from the character, whose NearestGroundNode may
    /// be null or may have moved on by the time a kept record is read.
    /// </summary>
    public Character Character { get; } = character;
    /// <summary>
    /// Test for int.MinValue before taking a difference, as the subtraction overflows: 5 -
    /// int.MinValue wraps round to -2147483643.
    /// </summary>
    public int PreviousX { get; } = previousX;
    public int PreviousY { get; } = previousY;
}

public sealed class CharacterInteractWithTSSEventArgs(EntityId entityId, EntityId tssEntityId, bool isInteract) : EventArgs
{
    public EntityId EntityId { get; } = entityId;
    public EntityId TSSEntityId { get; } = tssEntityId;
    public bool IsInteract { get; } = isInteract;
}

public sealed class CharacterPhaseChangedEventArgs(EntityId entityId, long phaseId) : EventArgs
{
    public EntityId EntityId { get; } = entityId;
    public long PhaseID { get; } = phaseId;
}

public sealed class CharacterFormConvertedEventArgs(EntityId entityId, bool isFormConversed) : EventArgs
{
    public EntityId EntityId { get; } = entityId;
    public bool IsFormConversed { get; } = isFormConversed;
}

/// <summary>
/// The sign of current minus previous tells the direction: 30 to 27 is three bullets fewer, 0 to 30
/// is a refill.
/// </summary>
public sealed class CharacterBulletCountChangedEventArgs(EntityId entityId, long previousCount, long currentCount) : EventArgs
{
    public EntityId EntityId { get; } = entityId;
    public long PreviousCount { get; } = previousCount;
    public long CurrentCount { get; } = currentCount;
}

public sealed class CoverStateChangedEventArgs(EntityId characterId, EntityId obstacleId, CoverState changedState) : EventArgs
{
    /// <summary>
    /// An entity's id in the battle, not the long number that PlayerSkillCardUsedEventArgs calls
    /// CharacterId.
    /// </summary>
    public EntityId CharacterId { get; } = characterId;
    public EntityId ObstacleId { get; } = obstacleId;
    public CoverState ChangedState { get; } = changedState;
}

public sealed class SightChangedEventArgs(GroupTag groupTag) : EventArgs
{
    /// <summary>
    /// Inside the initializer the name means the constructor's parameter, not the property. Code
    /// that reads the record depends on the lower-case spelling.
    /// </summary>
    public GroupTag groupTag { get; } = groupTag;
}

// Kinds that nothing in the battle raises.

public sealed class CardAvailableEventArgs(int cardId) : EventArgs
{
    public int CardId { get; } = cardId;
}

public sealed class TeamTargetSetEventArgs(GroupTag side, IDictionary<EntityId, EntityId> sourceTargetTable, int durationFrame) : EventArgs
{
    public GroupTag Side { get; } = side;
    /// <summary>
    /// A copy, so later changes to the caller's table don't reach the record. A null table throws
    /// here, and a comparer of the caller's own isn't taken over.
    /// </summary>
    public IDictionary<EntityId, EntityId> SourceTargetTable { get; } = new Dictionary<EntityId, EntityId>(sourceTargetTable);
    public int DurationFrame { get; } = durationFrame;
}

public sealed class CharacterShieldChangedEventArgs(EntityId entityId) : EventArgs
{
    public EntityId EntityId { get; } = entityId;
}

public sealed class BattleItemExpiredEventArgs(EntityId entityId) : EventArgs
{
    public BattleItemExpiredEventArgs(BattleEntity entity) : this(entity.EntityId)
    {
    }

    public EntityId EntityId { get; } = entityId;
}

public sealed class BattleItemSpawnedEventArgs : EventArgs
{
    /// <summary>
    /// Leaves Entity null. A null invoker becomes Invalid, while the skill id is stored as given.
    /// </summary>
    public BattleItemSpawnedEventArgs(EntityId entityId, Vec2 direction, Vec2 position, BattleEntity? invoker, int skillId)
    {
        EntityId = entityId;
        Direction = direction;
        Position = position;
        InvokerId = invoker?.EntityId ?? EntityId.Invalid;
        SourceId = skillId;
    }

    /// <summary>
    /// Direction and position are those of the entity at this moment. No invoker or skill is passed
    /// on, so InvokerId is Invalid and SourceId is -1.
    /// </summary>
    public BattleItemSpawnedEventArgs(BattleEntity entity) : this(entity.EntityId, entity.Direction, entity.Position2D, null, -1) =>
        Entity = entity;

    public Vec2 Direction { get; }
    public Vec2 Position { get; }
    public EntityId EntityId { get; }
    public BattleEntity? Entity { get; }
    public EntityId InvokerId { get; }
    public int SourceId { get; }
}
