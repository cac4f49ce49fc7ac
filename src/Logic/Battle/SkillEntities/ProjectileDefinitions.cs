/*
 * Defines projectiles in two families, one driven by a speed and one by a fixed number of frames,
 * and the values both convert into. The families meet in Drive, which gives ProjectileEntityValue
 * a speed and a frame count, so each kind of projectile (targeted, bouncing, straight,
 * destructible) needs just one value type for both. What the families can't share through a base
 * class travels in small structs, ExtraHits and StraightFlight. Splashes and spawners are
 * converted along with the projectile, while bounce entities stay as data for a later conversion.
 */
namespace Zorv.Battles;

/// <summary>
/// The numbers follow the order of the members, so a new type belongs just before Max, which keeps
/// Max the highest.
/// </summary>
public enum ProjectileTypes
{
    None,
    TargetCharacter,
    TargetPosition,
    Nontarget,
    Max,
}

/// <summary>What every projectile has, whether a speed or a number of frames drives it.</summary>
public abstract class ProjectileEntityData : LevelSkillEntityData
{
    public SpawnPositionTypes DestinationType;
    public Vec2 DestinationWorldPosition;
    public Vec2 DestinationPositionOffset;
    public int DestinationPositionRandomOffsetRange;
    public SpawnDirectionTypes DestinationOffsetDirectionType;
    /// <summary>
    /// Reaches the value only where a Convert or constructor passes it on: the extra-hit and
    /// straight projectiles do, plain targeted ones don't.
    /// </summary>
    public long ReduceDamageRatePerHit;
    public long MaxReducedDamageRate;
    public ProjectileTypes ProjectileType;
    public ShapeType ShapeType;
    public long Width;
    /// <summary>Only of an `OBB`.</summary>
    public long Height;
    public int FireDelayFrame;
    public bool IsStickToTargetAfterHit;
    [OmitEmpty] public List<LevelSkillAbilityData>? Abilities;
    public int SplashDelayFrame;
    public LevelAreaEntityData? SplashAreaEntityData;
    public AreaSpawnerData? AreaSpawnerData;
    public SkillEntitySpawnerData? SkillEntitySpawnerData;

    /// <summary>
    /// One of the two is 0, and that tells what moves the projectile: a speed in metres a second,
    /// or the frames until it hits.
    /// </summary>
    internal abstract (float Speed, long FrameToHit) Drive { get; }
}

public abstract class LevelProjectileEntityData : ProjectileEntityData
{
    /// <summary>Centimetres a second.</summary>
    public long Speed;

    /// <summary>
    /// A Speed of 1500 gives 15 metres a second and no frame count.
    /// </summary>
    internal override (float, long) Drive => (MathHelper.ToMeter(Speed), 0);
}

public abstract class LevelFixedFrameProjectileEntityData : ProjectileEntityData
{
    public long FrameToHit;

    /// <summary>
    /// A FrameToHit of 30 gives (0, 30), so distance has no part in when it hits.
    /// </summary>
    internal override (float, long) Drive => (0, FrameToHit);
}

public abstract class ProjectileEntityValue : SkillEntityValue
{
    /// <summary>
    /// Used by both families. It reads what they have in common and asks Drive for the rest, so it
    /// never needs to know which family the data is from.
    /// </summary>
    protected ProjectileEntityValue(ProjectileEntityData data, in EntityConversion conversion) : base(data, conversion)
    {
        DestinationType = data.DestinationType;
        DestinationWorldPosition = data.DestinationWorldPosition;
        DestinationPositionOffset = data.DestinationPositionOffset;
        DestinationPositionRandomOffsetRange = data.DestinationPositionRandomOffsetRange;
        DestinationOffsetDirectionType = data.DestinationOffsetDirectionType;
        ProjectileType = data.ProjectileType;
        ShapeType = data.ShapeType;
        Width = MathHelper.ToMeter(data.Width);
        // Only an OBB has a height of its own. Other shapes repeat the width: a circle with Width
        // 50 is 0.5 by 0.5, whatever its Height field says.
        Height = MathHelper.ToMeter(data.ShapeType == ShapeType.OBB ? data.Height : data.Width);
        FireDelayFrame = data.FireDelayFrame;
        (Speed, FrameToHit) = data.Drive;
        IsStickToTargetAfterHit = data.IsStickToTargetAfterHit;
        Abilities = SkillAbilityValue.ListOf(data.Abilities, conversion.Level);
        SplashDelay = data.SplashDelayFrame;
        // Converted for the same level as the projectile. These three are optional, so each result
        // can be null.
        SplashEntityData = Nested<AreaEntityValue>(data.SplashAreaEntityData, conversion);
        SplashSpawner = Nested<AreaSpawnerValue>(data.AreaSpawnerData, conversion);
        SkillEntitySpawner = Nested<SkillEntitySpawnerValue>(data.SkillEntitySpawnerData, conversion);
    }

    /// <summary>An invisible carrier that sticks to its target.</summary>
    protected ProjectileEntityValue(LevelTargetAttachedEntityData data, in EntityConversion conversion) : base(data, conversion)
    {
        // Attached data has no destination fields, so its spawn settings serve as the destination
        // as well.
        DestinationType = data.SpawnPositionType;
        DestinationWorldPosition = data.SpawnWorldPosition;
        DestinationPositionOffset = data.PositionOffset;
        DestinationPositionRandomOffsetRange = data.PositionRandomOffsetRange;
        DestinationOffsetDirectionType = data.OffsetDirectionType;
        ProjectileType = ProjectileTypes.TargetCharacter;
        ShapeType = ShapeType.Circle;
        // Already in metres, so it doesn't go through ToMeter. The same holds for the speed below.
        Width = Height = 1000f;
        // FrameToHit stays 0, so this speed is what drives the carrier.
        Speed = 1f;
        IsStickToTargetAfterHit = true;
        // The abilities are all that it delivers: splash, spawners and delays stay null or 0.
        Abilities = SkillAbilityValue.ListOf(data.Abilities, conversion.Level);
    }

    public SpawnPositionTypes DestinationType { get; }
    public Vec2 DestinationWorldPosition { get; }
    public Vec2 DestinationPositionOffset { get; }
    public int DestinationPositionRandomOffsetRange { get; }
    public SpawnDirectionTypes DestinationOffsetDirectionType { get; }
    public ProjectileTypes ProjectileType { get; }
    public ShapeType ShapeType { get; }
    public float Width { get; }
    public float Height { get; }
    public int FireDelayFrame { get; }
    /// <summary>Metres a second; 0 when `FrameToHit` drives it.</summary>
    public float Speed { get; }
    public long FrameToHit { get; }
    public bool IsStickToTargetAfterHit { get; }
    public List<SkillAbilityValue> Abilities { get; }
    public int SplashDelay { get; }
    public AreaEntityValue? SplashEntityData { get; }
    public AreaSpawnerValue? SplashSpawner { get; }
    public SkillEntitySpawnerValue? SkillEntitySpawner { get; }

    /// <summary>
    /// Hands the rate to what the hit sets off, which holds a rate of its own. Any of the three can
    /// be null, as they are for an attached entity.
    /// </summary>
    public override void SetDamageDistributeRate(long rate)
    {
        base.SetDamageDistributeRate(rate);
        SplashEntityData?.SetDamageDistributeRate(rate);
        SplashSpawner?.SetDamageDistributeRate(rate);
        SkillEntitySpawner?.SetDamageDistributeRate(rate);
    }
}

// Projectiles with a target, and what they hit on the way.

internal readonly record struct ExtraHits(TargetSideId Side, TargetEntityType EntityType, bool Piercing, int MaxCount,
    long ReduceRatePerHit, long MaxReducedRate);

public class LevelTargetProjectileEntityData : LevelProjectileEntityData
{
    public TransitionType TransitionType;

    /// <summary>
    /// Passes an empty ExtraHits, which means a count of 0 and no piercing. It is not the negative
    /// count that stands for no limit.
    /// </summary>
    internal override SkillEntityValue Convert(in EntityConversion conversion) =>
        new TargetProjectileEntityValue(this, TransitionType, default, conversion);
}

public sealed class LevelExtraHitTargetProjectileEntityData : LevelTargetProjectileEntityData
{
    public TargetSideId ExtraHitCheckTargetSide;
    public TargetEntityType ExtraHitCheckTargetEntityType;
    public bool Piercing;
    public int MaxExtraHitCount;

    /// <summary>
    /// Overrides the plain version because that one would pass an empty ExtraHits and lose these
    /// fields. The damage reduction comes from the base data and matters only together with extra
    /// hits.
    /// </summary>
    internal override SkillEntityValue Convert(in EntityConversion conversion) => new TargetProjectileEntityValue(this, TransitionType,
        new(ExtraHitCheckTargetSide, ExtraHitCheckTargetEntityType, Piercing, MaxExtraHitCount, ReduceDamageRatePerHit,
            MaxReducedDamageRate), conversion);
}

/// <summary>
/// The frame-driven twin of LevelTargetProjectileEntityData. C# has no second base class to hold
/// the shared fields, so a field added to one twin has to be added to the other as well.
/// </summary>
public class LevelFixedFrameTargetProjectileEntityData : LevelFixedFrameProjectileEntityData
{
    public TransitionType TransitionType;

    internal override SkillEntityValue Convert(in EntityConversion conversion) =>
        new TargetProjectileEntityValue(this, TransitionType, default, conversion);
}

public sealed class LevelFixedFrameExtraHitTargetProjectileEntityData : LevelFixedFrameTargetProjectileEntityData
{
    public TargetSideId ExtraHitCheckTargetSide;
    public TargetEntityType ExtraHitCheckTargetEntityType;
    public bool Piercing;
    public int MaxExtraHitCount;

    /// <summary>
    /// Must list the arguments in the same order as the speed-driven twin, since the two enums, the
    /// flag and the numbers are matched by position.
    /// </summary>
    internal override SkillEntityValue Convert(in EntityConversion conversion) => new TargetProjectileEntityValue(this, TransitionType,
        new(ExtraHitCheckTargetSide, ExtraHitCheckTargetEntityType, Piercing, MaxExtraHitCount, ReduceDamageRatePerHit,
            MaxReducedDamageRate), conversion);
}

/// <summary>
/// Not a projectile in the data, but it becomes one: the conversion builds a carrier that sticks to
/// its target, so battle code can treat both alike.
/// </summary>
public sealed class LevelTargetAttachedEntityData : LevelSkillEntityData
{
    [OmitEmpty] public List<LevelSkillAbilityData>? Abilities;

    internal override SkillEntityValue Convert(in EntityConversion conversion) => new TargetProjectileEntityValue(this, conversion);
}

public class TargetProjectileEntityValue : ProjectileEntityValue
{
    /// <summary>
    /// Left at its default by projectiles without extra hits and by attached entities, so the
    /// properties that read it then give 0 or false.
    /// </summary>
    private readonly ExtraHits extraHits;

    /// <summary>
    /// TransitionType is passed separately because the common base data doesn't have it; each
    /// family declares its own field.
    /// </summary>
    internal TargetProjectileEntityValue(ProjectileEntityData data, TransitionType transitionType, ExtraHits extraHits,
        in EntityConversion conversion)
        : base(data, conversion) => (TransitionType, this.extraHits) = (transitionType, extraHits);

    /// <summary>
    /// Leaves TransitionType and the extra hits at their defaults, as the attached data has
    /// neither.
    /// </summary>
    internal TargetProjectileEntityValue(LevelTargetAttachedEntityData data, in EntityConversion conversion) : base(data, conversion)
    {
    }

    public TargetSideId ExtraHitCheckTargetSide => extraHits.Side;
    public TargetEntityType ExtraHitCheckTargetEntityType => extraHits.EntityType;
    public bool Piercing => extraHits.Piercing;
    /// <summary>Negative for no limit.</summary>
    public int MaxExtraHitCount => extraHits.MaxCount;
    /// <summary>
    /// The rate for extra hits only. It is 0 for a projectile converted without them, even if its
    /// data holds a number.
    /// </summary>
    public long ReduceDamageRatePerHit => extraHits.ReduceRatePerHit;
    /// <summary>
    /// Filled from the data's MaxReducedDamageRate.
    /// </summary>
    public long MaxReducedDamageRatePerHit => extraHits.MaxReducedRate;
    public TransitionType TransitionType { get; }
}

public sealed class LevelTargetBounceProjectileEntityData : LevelTargetProjectileEntityData
{
    public long BounceRadius;
    public bool AllowBounceTargetDuplication;
    /// <summary>
    /// The next leg, which can have a next leg itself; null ends the chain.
    /// </summary>
    public LevelTargetBounceProjectileEntityData? BounceProjectileEntity;

    internal override SkillEntityValue Convert(in EntityConversion conversion) =>
        new TargetBounceProjectileEntityValue(this, TransitionType, BounceRadius, AllowBounceTargetDuplication, BounceProjectileEntity,
            conversion);
}

/// <summary>
/// Only the first leg counts frames. Its BounceProjectileEntity is of the speed-driven type, so the
/// legs after a bounce fly by speed.
/// </summary>
public sealed class LevelFixedFrameTargetBounceProjectileEntityData : LevelFixedFrameTargetProjectileEntityData
{
    public long BounceRadius;
    public bool AllowBounceTargetDuplication;
    public LevelTargetBounceProjectileEntityData? BounceProjectileEntity;

    internal override SkillEntityValue Convert(in EntityConversion conversion) =>
        new TargetBounceProjectileEntityValue(this, TransitionType, BounceRadius, AllowBounceTargetDuplication, BounceProjectileEntity,
            conversion);
}

/// <summary>
/// Takes the bounce fields one by one because its two data types have no common base that declares
/// them. It never has extra hits: the base gets an empty ExtraHits.
/// </summary>
public sealed class TargetBounceProjectileEntityValue(ProjectileEntityData data, TransitionType transitionType, long bounceRadius,
    bool allowBounceTargetDuplication, LevelTargetBounceProjectileEntityData? bounceProjectileEntity, in EntityConversion conversion)
    : TargetProjectileEntityValue(data, transitionType, default, conversion)
{
    /// <summary>In centimetres.</summary>
    public long BounceRadius { get; } = bounceRadius;
    public bool AllowBounceTargetDuplication { get; } = allowBounceTargetDuplication;
    /// <summary>Converted at each bounce.</summary>
    public LevelTargetBounceProjectileEntityData? BounceProjectileEntity { get; } = bounceProjectileEntity;
}

// Projectiles that fly straight on.

public enum NontargetBounceCondition
{
    /// <summary>
    /// The zero value, so data that leaves the condition out gets no bounce.
    /// </summary>
    None,
    Obstacle,
    Boss,
}

public class LevelNontargetProjectileEntityData : LevelProjectileEntityData
{
    public float AngleOffset;
    public long ExpireDistance;
    public bool Piercing;
    public NontargetBounceCondition BounceCondition;
    public LevelSkillEntityData? BounceEntity;

    /// <summary>
    /// Packs the flight fields into a StraightFlight, which lets one constructor serve both
    /// families.
    /// </summary>
    internal override SkillEntityValue Convert(in EntityConversion conversion) =>
        new NontargetProjectileEntityValue(this, new(AngleOffset, ExpireDistance, Piercing, BounceCondition, BounceEntity), conversion);
}

public class LevelFixedFrameNontargetProjectileEntityData : LevelFixedFrameProjectileEntityData
{
    /// <summary>
    /// A whole number here but a float in the speed-driven twin; it widens to float in
    /// StraightFlight, so the value type sees no difference.
    /// </summary>
    public int AngleOffset;
    public long ExpireDistance;
    public bool Piercing;
    public NontargetBounceCondition BounceCondition;
    public LevelSkillEntityData? BounceEntity;

    internal override SkillEntityValue Convert(in EntityConversion conversion) =>
        new NontargetProjectileEntityValue(this, new(AngleOffset, ExpireDistance, Piercing, BounceCondition, BounceEntity), conversion);
}

/// <summary>
/// The fields that both straight families declare separately. Destructible projectiles pass it on
/// to the same base constructor, so a new flight setting goes here and into the four Convert
/// methods that fill it.
/// </summary>
internal readonly record struct StraightFlight(float AngleOffset, long ExpireDistance, bool Piercing,
    NontargetBounceCondition BounceCondition, LevelSkillEntityData? BounceEntity);

public class NontargetProjectileEntityValue : ProjectileEntityValue
{
    /// <summary>
    /// In metres, as it is returned without conversion.
    /// </summary>
    private const float DefaultExpireDistance = 200f;

    private readonly StraightFlight flight;

    internal NontargetProjectileEntityValue(ProjectileEntityData data, StraightFlight flight, in EntityConversion conversion)
        : base(data, conversion)
    {
        this.flight = flight;
        // Read from the data directly, because both families inherit it from the common base and
        // it needs no place in StraightFlight.
        ReduceDamageRatePerHit = data.ReduceDamageRatePerHit;
        MaxReducedDamageRate = data.MaxReducedDamageRate;
    }

    /// <summary>In degrees.</summary>
    public float AngleOffset => flight.AngleOffset;
    /// <summary>
    /// A distance of 0 means that none was set and gives 200 metres; 1500 in the data gives 15. The
    /// sum is done on each read, from the raw centimetres in flight.
    /// </summary>
    public float ExpireDistance => flight.ExpireDistance == 0 ? DefaultExpireDistance : MathHelper.ToMeter(flight.ExpireDistance);
    public bool Piercing => flight.Piercing;
    public long ReduceDamageRatePerHit { get; }
    public long MaxReducedDamageRate { get; }
    public NontargetBounceCondition BounceCondition => flight.BounceCondition;
    /// <summary>
    /// Still data: whoever handles the bounce has to convert it. Null when there is nothing to
    /// spawn.
    /// </summary>
    public LevelSkillEntityData? BounceEntity => flight.BounceEntity;
}

/// <summary>A projectile that can be shot down: a character is bound to it that carries its hit points.</summary>
public sealed class LevelNontargetDestructibleProjectileEntityData : LevelNontargetProjectileEntityData
{
    public LevelCharacterEntityData? CharacterEntityForStat;
    public SkillEntitySpawnerData? DestroyedSpawnEntity;

    /// <summary>
    /// Overrides the parent's Convert so that the character and the spawn on destruction aren't
    /// dropped. The flight part is packed just as there.
    /// </summary>
    internal override SkillEntityValue Convert(in EntityConversion conversion) => new NontargetDestructibleProjectileEntityValue(this,
        new(AngleOffset, ExpireDistance, Piercing, BounceCondition, BounceEntity), CharacterEntityForStat, DestroyedSpawnEntity,
        conversion);
}

public sealed class LevelFixedFrameNontargetDestructibleProjectileEntityData : LevelFixedFrameNontargetProjectileEntityData
{
    public LevelCharacterEntityData? CharacterEntityForStat;
    public SkillEntitySpawnerData? DestroyedSpawnEntity;

    /// <summary>
    /// Gives the same value type as the speed-driven twin; only Drive tells them apart afterwards.
    /// </summary>
    internal override SkillEntityValue Convert(in EntityConversion conversion) => new NontargetDestructibleProjectileEntityValue(this,
        new(AngleOffset, ExpireDistance, Piercing, BounceCondition, BounceEntity), CharacterEntityForStat, DestroyedSpawnEntity,
        conversion);
}

public sealed class NontargetDestructibleProjectileEntityValue : NontargetProjectileEntityValue
{
    /// <summary>
    /// The base constructor runs first and sets up flight and damage, then the two parts that make
    /// the projectile destructible are converted for the same level.
    /// </summary>
    internal NontargetDestructibleProjectileEntityValue(ProjectileEntityData data, StraightFlight flight,
        LevelCharacterEntityData? characterEntityForStat, SkillEntitySpawnerData? destroyedSpawnEntity, in EntityConversion conversion)
        : base(data, flight, conversion)
    {
        // Optional: null means that nothing appears when the projectile is shot down.
        DestroyedSpawnEntityValue = Nested<SkillEntitySpawnerValue>(destroyedSpawnEntity, conversion);
        // The character is required, because without one the projectile would have no hit points
        // to lose. Missing data stops the conversion with the entity's name in the message, and
        // not later in the middle of a battle.
        CharacterEntityForStat = Nested<CharacterEntityValue>(characterEntityForStat, conversion)
            ?? throw new DataException($"The destructible projectile '{data.EntityName}' names no character for its stats.");
    }

    /// <summary>
    /// Never null once the constructor has finished, so users needn't check it.
    /// </summary>
    public CharacterEntityValue CharacterEntityForStat { get; }
    public SkillEntitySpawnerValue? DestroyedSpawnEntityValue { get; }
}
