/*
 * Describes what a skill can put on the battlefield as pairs: a data class, and a value class made
 * from it for one conversion. Control enters through Convert of the data object, which picks the
 * value type that belongs to it. The value's constructor then copies the plain fields, turns
 * abilities, effects and nested spawners into values of their own, and hands data and conversion
 * up to its base. The copied properties have no setters, so a later change to a plain data field
 * doesn't reach a value that already exists.
 */
namespace Zorv.Battles;

public abstract class LevelSummonEntityData : LevelSkillEntityData
{
    /// <summary>The template that is summoned.</summary>
    public string UniqueName = "";
    public float AngleOffset;
    /// <summary>0 for no end.</summary>
    public int Duration;
    public bool DestroyAlreadyExist;
    public AreaSpawnerData? InitialAreaSpawnerEntity;
    public bool SummonAsEnemy;
}

/// <summary>
/// An `in` parameter of a primary constructor can be read by initialisers but not by methods, so
/// whatever depends on the conversion has to be worked out here, at construction.
/// </summary>
public abstract class SummonEntityValue(LevelSummonEntityData data, in EntityConversion conversion) : SkillEntityValue(data, conversion)
{
    public readonly AreaSpawnerValue? InitialAreaSpawnerEntity = Nested<AreaSpawnerValue>(data.InitialAreaSpawnerEntity, conversion);

    public string SpawnTemplateId { get; } = data.UniqueName;
    public float AngleOffset { get; } = data.AngleOffset;
    /// <summary>
    /// A data value of 0 becomes int.MaxValue, so that "no end" compares as later than any real
    /// duration: 0 gives 2147483647, 90 stays 90. Adding a frame number to it needs long
    /// arithmetic, as an int would overflow.
    /// </summary>
    public int Duration { get; } = data.Duration == 0 ? int.MaxValue : data.Duration;
    public bool DestroyAlreadyExist { get; } = data.DestroyAlreadyExist;
    public bool SummonAsEnemy { get; } = data.SummonAsEnemy;

    /// <summary>
    /// The nested spawner is a value of its own, so the rate must be handed on to it; without the
    /// second call it would keep the rate it had. An override further down has to call this one to
    /// keep both steps.
    /// </summary>
    public override void SetDamageDistributeRate(long rate)
    {
        base.SetDamageDistributeRate(rate);
        InitialAreaSpawnerEntity?.SetDamageDistributeRate(rate);
    }
}

/// <summary>A summon that fights: it can inherit what its caster wears.</summary>
public abstract class FighterEntityData : LevelSummonEntityData
{
    [OmitEmpty] public List<LevelSkillAbilityData>? InitialAbilities;
    public bool SuccessionFromCasterEquip;
    public bool SuccessionFromCasterCharacterWeapon;
    public bool SuccessionFromCasterCharacterGear;
}

public abstract class FighterEntityValue(FighterEntityData data, in EntityConversion conversion) : SummonEntityValue(data, conversion)
{
    /// <summary>
    /// Raised to at least 1: a conversion level of 0 gives 1, and 5 stays 5. The abilities on the
    /// next line are built from the level as it came in, without this floor.
    /// </summary>
    public int SkillLevel { get; } = Math.Max(1, conversion.Level);
    public List<SkillAbilityValue> InitialAbilities { get; } = SkillAbilityValue.ListOf(data.InitialAbilities, conversion.Level);
    /// <summary>
    /// The three flags only carry the wish to inherit from the caster; nothing is copied from the
    /// caster here.
    /// </summary>
    public bool SetEquipments { get; } = data.SuccessionFromCasterEquip;
    public bool SetCharacterWeapon { get; } = data.SuccessionFromCasterCharacterWeapon;
    public bool SetCharacterGear { get; } = data.SuccessionFromCasterCharacterGear;
}

public sealed class LevelCharacterEntityData : FighterEntityData
{
    internal override SkillEntityValue Convert(in EntityConversion conversion) => new CharacterEntityValue(this, conversion);
}

public sealed class CharacterEntityValue(LevelCharacterEntityData data, in EntityConversion conversion)
    : FighterEntityValue(data, conversion)
{
    /// <summary>
    /// Fixed at 1, whatever the data or the level of the conversion.
    /// </summary>
    public int Grade { get; } = 1;
}

public sealed class LevelSupporterEntityData : FighterEntityData
{
    internal override SkillEntityValue Convert(in EntityConversion conversion) => new SupporterEntityValue(this, conversion);
}

public sealed class SupporterEntityValue(LevelSupporterEntityData data, in EntityConversion conversion)
    : FighterEntityValue(data, conversion);

/// <summary>
/// An obstacle isn't a fighter: it declares its own list of abilities and has no flags to inherit
/// from the caster.
/// </summary>
public sealed class LevelObstacleEntityData : LevelSummonEntityData
{
    public List<LevelSkillAbilityData>? InitialAbilities;

    internal override SkillEntityValue Convert(in EntityConversion conversion) => new ObstacleEntityValue(this, conversion);
}

public sealed class ObstacleEntityValue(LevelObstacleEntityData data, in EntityConversion conversion) : SummonEntityValue(data, conversion)
{
    public int SkillLevel { get; } = Math.Max(1, conversion.Level);
    public List<SkillAbilityValue> InitialAbilities { get; } = SkillAbilityValue.ListOf(data.InitialAbilities, conversion.Level);
}

/// <summary>
/// Left open for the two kinds below, which reuse its fields and differ only in the value type they
/// convert to.
/// </summary>
public class LevelBattleItemEntityData : LevelSummonEntityData
{
    public long RecognitionRadius;
    public long EffectRadius;
    public int TargetCount;
    public int ActiveDelayInFrame;
    public List<string>? LogicEffectGroupIds;
    public List<LevelSkillAbilityData>? Abilities;
    public AreaSpawnerData? InEffectRadiusAreaSpawnerEntity;
    public SkillEntitySpawnerData? InEffectRadiusSkillEntitySpawnerEntity;

    internal override SkillEntityValue Convert(in EntityConversion conversion) => new BattleItemEntityValue(this, conversion);
}

/// <summary>Something on the ground that works on characters that come near.</summary>
public class BattleItemEntityValue(LevelBattleItemEntityData data, in EntityConversion conversion) : SummonEntityValue(data, conversion)
{
    /// <summary>
    /// The data holds both radii as whole numbers; ToMeter turns them into floats once, here, so
    /// users of the value must not convert again.
    /// </summary>
    public float RecognitionRadius { get; } = MathHelper.ToMeter(data.RecognitionRadius);
    public float EffectRadius { get; } = MathHelper.ToMeter(data.EffectRadius);
    public int TargetCount { get; } = data.TargetCount;
    public int ActiveDelayInFrame { get; } = data.ActiveDelayInFrame;
    public List<LogicEffectValue> LogicEffectValues { get; } = Effects(data.LogicEffectGroupIds, conversion.Level);
    public List<SkillAbilityValue> Abilities { get; } = SkillAbilityValue.ListOf(data.Abilities, conversion.Level);
    public AreaSpawnerValue? InEffectRadusAreaSpawnerEntityValue { get; } = Nested<AreaSpawnerValue>(data.InEffectRadiusAreaSpawnerEntity,
        conversion);
    public SkillEntitySpawnerValue? InEffectRadiusSkillEntitySpawnerEntityValue { get; } =
        Nested<SkillEntitySpawnerValue>(data.InEffectRadiusSkillEntitySpawnerEntity, conversion);

    /// <summary>
    /// A missing list counts as empty, and OfType drops the ids for which the factory gives null,
    /// so the result can be shorter than the list of ids. Order is kept, and an id listed twice
    /// gives two entries.
    /// </summary>
    private static List<LogicEffectValue> Effects(List<string>? groupIds, int level) =>
        [.. (groupIds ?? []).Select(id => LogicEffectFactory.CreateLogicEffectValue(id, level)).OfType<LogicEffectValue>()];
}

public sealed class LevelAttachedBattleItemEntityData : LevelBattleItemEntityData
{
    /// <summary>
    /// Without this override the inherited Convert would make a plain BattleItemEntityValue, and
    /// the kind of item would be lost.
    /// </summary>
    internal override SkillEntityValue Convert(in EntityConversion conversion) => new AttachedBattleItemEntityValue(this, conversion);
}

public sealed class AttachedBattleItemEntityValue(LevelAttachedBattleItemEntityData data, in EntityConversion conversion)
    : BattleItemEntityValue(data, conversion);

public sealed class LevelBlockedAreaBattleItemEntityData : LevelBattleItemEntityData
{
    internal override SkillEntityValue Convert(in EntityConversion conversion) => new BlockedAreaBattleItemEntityValue(this, conversion);
}

/// <summary>
/// Adds no state: the type is the only thing that tells it from other battle items.
/// </summary>
public sealed class BlockedAreaBattleItemEntityValue(LevelBlockedAreaBattleItemEntityData data, in EntityConversion conversion)
    : BattleItemEntityValue(data, conversion);

/// <summary>Calls the team's tactical support unit.</summary>
public sealed class LevelSummonTSSEntityData : LevelSkillEntityData
{
    internal override SkillEntityValue Convert(in EntityConversion conversion) => new SummonTSSEntityValue(this, conversion);
}

/// <summary>
/// Derives straight from SkillEntityValue, so it has no template id, angle or duration as the
/// summons above do.
/// </summary>
public sealed class SummonTSSEntityValue(LevelSummonTSSEntityData data, in EntityConversion conversion)
    : SkillEntityValue(data, conversion);
