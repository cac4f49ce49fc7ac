/*
 * Holds the definition and value classes of skill entities, the base pair first and then target,
 * bullet, forced-move and root-motion kinds. A caller starts at `ToSkillEntityValue`, which packs
 * level, list index and the skill's targeting rules into one `EntityConversion`; the overridden
 * `Convert` then picks the value class. The base value constructor settles which targeting rules
 * apply, and the derived classes add their own data. Converting only reads the definition, so one
 * definition can serve several levels and uses. The damage rate is set on the value afterwards,
 * once it is complete.
 */
using System.ComponentModel;
using Newtonsoft.Json;

namespace Zorv.Battles;

// What skills put on the ground: projectiles, areas, beams, summons. A definition comes from the skill file; its value is made per
// skill and level. Lengths in definitions are centimetres, in values metres; frames are logic frames; rates count 10000 as one.

public enum SkillApplyType
{
    /// <summary>
    /// The numbers are explicit because 1 is skipped: without `= 2`, `Direct` would become 1 and
    /// any number already stored for it would no longer match.
    /// </summary>
    None = 0,
    Direct = 2,
    Curved = 3,
    Hitscan = 4,
    AlwaysBlocked = 5,
}

/// <summary>When targets, position and direction are decided.</summary>
public enum TransformDecideTiming
{
    /// <summary>
    /// Targets, position and direction stored before the spawn are used, apart from a few direction
    /// types that the spawner works out afresh.
    /// </summary>
    SkillStart,
    /// <summary>
    /// The spawner searches again when the entity is due and works out its placement from where the
    /// executer aims at that moment.
    /// </summary>
    EntitySpawn,
}

public enum SpawnPositionTypes
{
    None,
    Invoker,
    InputPosition,
    InputBattleEntity,
    AliveAllyCenter,
    AliveEnemyCenter,
    GroundCenter,
    BattleEntity,
    WorldPosition,
    SkillCommandSelectedTarget,
    SkillCommandSelectedPosition,
}

public enum HighlightOption
{
    None,
    Highlight,
    HighlightAndFactor,
}

/// <summary>For which level an entity is made, its place in its list, and the targeting rules around it.</summary>
public readonly record struct EntityConversion(int Level, int Index, TargetCandidateRule PrimaryCandidate, TargetSortRule PrimarySort);

[WireNamespace("Zorv.Logic.Data")]
public abstract class LevelSkillEntityData
{
    public string EntityName = "";
    /// <summary>
    /// Attribute and initializer must agree: a serializer that leaves out default values relies on
    /// a missing rate reading back as the initializer's 10000.
    /// </summary>
    [DefaultValue(10000L)] public long SpawnRate = 10000;
    public long SpawnDelay;
    public SkillApplyType ApplyType;
    public TransformDecideTiming DecideTiming;
    /// <summary>
    /// Matters only for an entity that decides at spawn under the skill's own targeting rule and
    /// already has a target; it then tells the new search whether that target may stay although out
    /// of range.
    /// </summary>
    public bool EntitySpawnIncludeOutOfRangeInputTarget;
    public SpawnPositionTypes SpawnPositionType;
    /// <summary>
    /// Serves the direction as well as the position: the spawner passes it to the direction
    /// calculation too, so moving the point can also turn the entity.
    /// </summary>
    public Vec2 SpawnWorldPosition;
    /// <summary>In metres, in the frame that `OffsetDirectionType` gives.</summary>
    public Vec2 PositionOffset;
    public int PositionRandomOffsetRange;
    public SpawnDirectionTypes OffsetDirectionType;
    public SpawnDirectionTypes SpawnDirectionType;
    /// <summary>
    /// While this is false, the sort and candidate rules below are ignored and those of the skill
    /// action are used instead.
    /// </summary>
    public bool OverrideTargetingRule;
    public TargetSortRule TargetSortRule;
    public EssentialCandidateRule EssentialCandidateRule;
    public OptionalCandidateRule OptionalCandidateRule = OptionalCandidateRule.Default;
    public HighlightOption HighlightOption;
    /// <summary>Root motion starts with true, so false must be written too.</summary>
    [JsonProperty(DefaultValueHandling = DefaultValueHandling.Include)] public bool CheckSpawnPositionMovable;

    /// <summary>
    /// The way in for a top-level entity. Nested definitions go through `Convert` with the same
    /// conversion, so they share the level, index and primary rules of the entity around them.
    /// </summary>
    public SkillEntityValue ToSkillEntityValue(int level, int index, TargetCandidateRule primaryCandidate, TargetSortRule primarySort) =>
        Convert(new EntityConversion(level, index, primaryCandidate, primarySort));

    /// <summary>
    /// Overrides here return a new value for each call. That matters because a value can still be
    /// changed after it is made, so two skill uses must not share one by accident.
    /// </summary>
    internal abstract SkillEntityValue Convert(in EntityConversion conversion);
}

/// <summary>
/// Nearly everything is fixed in the constructor. The damage rate and the movable check have
/// setters, so code holding the same value object sees later changes to them.
/// </summary>
public abstract class SkillEntityValue
{
    protected SkillEntityValue(LevelSkillEntityData data, in EntityConversion conversion)
    {
        EntityName = data.EntityName;
        SpawnRate = data.SpawnRate;
        SpawnDelay = data.SpawnDelay;
        // The index keeps two entities of the same name in one list apart: "Arrow" at index 2
        // becomes "Arrow2". The invariant culture gives the same text on each machine, which a
        // lookup key needs.
        LogicName = data.EntityName + conversion.Index.ToString(System.Globalization.CultureInfo.InvariantCulture);
        ApplyType = data.ApplyType;
        DecideTiming = data.DecideTiming;
        EntitySpawnIncludeOutOfRangeInputTarget = data.EntitySpawnIncludeOutOfRangeInputTarget;
        SpawnPositionType = data.SpawnPositionType;
        SpawnWorldPosition = data.SpawnWorldPosition;
        PositionOffset = data.PositionOffset;
        PositionRandomOffsetRange = data.PositionRandomOffsetRange;
        OffsetDirectionType = data.OffsetDirectionType;
        SpawnDirectionType = data.SpawnDirectionType;
        // The rules are settled here once, so a search can use the value's rules without asking
        // where they came from. The flag is still kept, because entities under the primary rule
        // may share the targets already found for the skill, while the others need a search of
        // their own.
        UsePrimaryTargetingRule = !data.OverrideTargetingRule;
        TargetSortRule = data.OverrideTargetingRule ? data.TargetSortRule : conversion.PrimarySort;
        TargetCandidateRule = data.OverrideTargetingRule
            ? new TargetCandidateRule(data.EssentialCandidateRule, data.OptionalCandidateRule) : conversion.PrimaryCandidate;
        CheckSpawnPositionMovable = data.CheckSpawnPositionMovable;
    }

    public string EntityName { get; }
    public long SpawnRate { get; }
    public long SpawnDelay { get; }
    /// <summary>Name and place in the list; what a spawner decides is kept under it.</summary>
    public string LogicName { get; }
    public SkillApplyType ApplyType { get; }
    public TransformDecideTiming DecideTiming { get; }
    public bool EntitySpawnIncludeOutOfRangeInputTarget { get; }
    public SpawnPositionTypes SpawnPositionType { get; }
    public Vec2 SpawnWorldPosition { get; }
    public Vec2 PositionOffset { get; }
    public int PositionRandomOffsetRange { get; }
    public SpawnDirectionTypes OffsetDirectionType { get; }
    public SpawnDirectionTypes SpawnDirectionType { get; }
    public TargetSortRule TargetSortRule { get; }
    public TargetCandidateRule TargetCandidateRule { get; }
    public bool UsePrimaryTargetingRule { get; }
    /// <summary>0 leaves the damage of the entity's hits alone.</summary>
    public long DamageDistributeRate { get; set; }
    public bool CheckSpawnPositionMovable { get; set; }

    /// <summary>Reaches nested values too.</summary>
    public virtual void SetDamageDistributeRate(long rate) => DamageDistributeRate = rate;

    /// <summary>Keeps a nested definition only when it gives what its slot expects.</summary>
    protected static T? Nested<T>(LevelSkillEntityData? data, in EntityConversion conversion) where T : SkillEntityValue =>
        data?.Convert(conversion) as T;
}

/// <summary>Abilities applied to the targets at once.</summary>
public class LevelTargetSkillEntityData : LevelSkillEntityData
{
    [OmitEmpty] public List<LevelSkillAbilityData>? Abilities;

    /// <summary>
    /// Derived definitions must override this again; otherwise they would convert to the plain
    /// target value and lose their extra fields.
    /// </summary>
    internal override SkillEntityValue Convert(in EntityConversion conversion) => new TargetSkillEntityValue(this, conversion);
}

public class TargetSkillEntityValue(LevelTargetSkillEntityData data, in EntityConversion conversion) : SkillEntityValue(data, conversion)
{
    /// <summary>
    /// Depends on the level alone; the index and targeting rules of the conversion are used up by
    /// the base constructor.
    /// </summary>
    public List<SkillAbilityValue> Abilities { get; } = SkillAbilityValue.ListOf(data.Abilities, conversion.Level);
}

public sealed class LevelNormalAttackBulletEntityData : LevelTargetSkillEntityData
{
    public long Speed;

    internal override SkillEntityValue Convert(in EntityConversion conversion) => new NormalAttackBulletEntityValue(this, conversion);
}

public sealed class NormalAttackBulletEntityValue(LevelNormalAttackBulletEntityData data, in EntityConversion conversion)
    : TargetSkillEntityValue(data, conversion)
{
    /// <summary>Centimetres a second.</summary>
    public long Speed { get; } = data.Speed;
}

/// <summary>
/// Does not derive from the target entity although it also carries abilities, so code that tests
/// for `TargetSkillEntityValue` will not match its value.
/// </summary>
public sealed class LevelForceMoveTargetEntityData : LevelSkillEntityData
{
    public Vec2 WorldPositionToMove;
    public int MoveDelay;
    [OmitEmpty] public List<LevelSkillAbilityData>? Abilities;

    internal override SkillEntityValue Convert(in EntityConversion conversion) => new ForceMoveTargetEntityValue(this, conversion);
}

public sealed class ForceMoveTargetEntityValue(LevelForceMoveTargetEntityData data, in EntityConversion conversion)
    : SkillEntityValue(data, conversion)
{
    public Vec2 WorldPositionToMove { get; } = data.WorldPositionToMove;
    public int MoveDelay { get; } = data.MoveDelay;
    public List<SkillAbilityValue> Abilities { get; } = SkillAbilityValue.ListOf(data.Abilities, conversion.Level);
}

// Root motion.

public class LevelRootMotionMoveData : LevelSkillEntityData
{
    public TargetEntityType CheckCollisionType;
    /// <summary>The steps of the move are not tested against the walkable ground.</summary>
    public bool IgnoreMovableCheckInMove;

    /// <summary>
    /// Runs before a deserializer fills the fields, so a file that leaves the field out gives true
    /// for root motion and false for other entities. A false in the file still wins.
    /// </summary>
    public LevelRootMotionMoveData() => CheckSpawnPositionMovable = true;

    internal override SkillEntityValue Convert(in EntityConversion conversion) => new LevelRootMotionMoveValue(this, 0, conversion);
}

/// <summary>
/// Inherits the constructor above, so the movable check starts as true here as well.
/// </summary>
public sealed class LevelRootMotionMoveWithSpeedData : LevelRootMotionMoveData
{
    public long MoveSpeed;

    internal override SkillEntityValue Convert(in EntityConversion conversion) => new LevelRootMotionMoveValue(this, MoveSpeed, conversion);
}

/// <summary>
/// The speed is a separate parameter because the plain move has no such field and passes 0. Both
/// definitions can thus share one value class.
/// </summary>
public sealed class LevelRootMotionMoveValue(LevelRootMotionMoveData data, long moveSpeed, in EntityConversion conversion)
    : SkillEntityValue(data, conversion)
{
    public readonly TargetEntityType CheckCollisionType = data.CheckCollisionType;
    public readonly long MoveSpeed = moveSpeed;
    /// <summary>
    /// Worked out once beside the raw speed: 250 centimetres become 2.5 metres. Code that reads
    /// either field must keep to its unit.
    /// </summary>
    public readonly float MoveSpeedInMeter = MathHelper.ToMeter(moveSpeed);
    public readonly bool IgnoreMovableCheckInMove = data.IgnoreMovableCheckInMove;
}
