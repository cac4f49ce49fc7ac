/*
 * Defines the skill entities that cover a region: areas (circle, fan, donut, box), auras and
 * beams. Each comes as a pair, a data type with raw fields and a value type that its Convert
 * builds for one EntityConversion. Conversion is where units and special cases are settled: area
 * sizes and beam width become metres, an aura's radius stays in centimetres, and its negative
 * duration becomes the largest int. Beams also convert their splashes and chained beams at once,
 * so a beam value is a whole tree, and SetDamageDistributeRate walks that tree to reach the nested
 * values.
 */
namespace Zorv.Battles;

/// <summary>
/// Fields common to the area shapes. A new shape adds its own fields, overrides Convert, and pairs
/// with a subclass of AreaEntityValue.
/// </summary>
public abstract class LevelAreaEntityData : LevelSkillEntityData
{
    public bool AttachTarget;
    public bool AllowDuplicateHit;
    public bool RemoveEntityIfSkillCancel;
    public bool ApplyOnStay;
    public int Duration;
    public bool RotateEntityDirectionEveryFrame;
    public bool ApplyOffsetRotateEntityDirection;
    [OmitEmpty] public List<int> HitFrames = [];
    public AreaCollisionProperty CollisionProperty;
    /// <summary>A target saved by cover counts as hit.</summary>
    public bool CheckBlockHit;
    [OmitEmpty] public List<LevelSkillAbilityData> AreaAbilities = [];
    /// <summary>Areas of one key hit each entity once between them.</summary>
    [OmitEmpty] public string? HitCheckCouplingKey;

    /// <summary>
    /// Puts the frames in ascending order and drops repeats: 5, 3, 5 becomes 3, 5. Run it before
    /// Convert where order matters, since AreaEntityValue copies the list as it finds it. It
    /// assigns a new list, so references to the old one don't see the change.
    /// </summary>
    public void SortAndRemoveDuplicatedHitFrames() => HitFrames = [.. HitFrames.Distinct().Order()];
}

/// <summary>
/// Takes its values from the data once, at construction, so later changes to the data's plain
/// fields don't reach an entity already converted.
/// </summary>
public abstract class AreaEntityValue(LevelAreaEntityData data, in EntityConversion conversion) : SkillEntityValue(data, conversion)
{
    public bool AttachEntity { get; } = data.AttachTarget;
    public bool AllowDuplicateHit { get; } = data.AllowDuplicateHit;
    public bool ApplyOnStay { get; } = data.ApplyOnStay;
    public int Duration { get; } = data.Duration;
    public bool RotateEntityDirectionEveryFrame { get; } = data.RotateEntityDirectionEveryFrame;
    public bool ApplyOffsetRotateEntityDirection { get; } = data.ApplyOffsetRotateEntityDirection;
    /// <summary>
    /// A copy, so sorting or editing the data's list later leaves this one alone.
    /// </summary>
    public List<int> HitFrames { get; } = [.. data.HitFrames];
    public bool RemoveEntityIfSkillCancel { get; } = data.RemoveEntityIfSkillCancel;
    /// <summary>
    /// A property that fails IsValid becomes null here, so users of the value test for null and
    /// needn't repeat the validity check.
    /// </summary>
    public AreaCollisionProperty? CollisionProperty { get; } = AreaCollisionProperty.IsValid(data.CollisionProperty)
        ? data.CollisionProperty : null;
    public bool CheckBlockHit { get; } = data.CheckBlockHit;
    /// <summary>
    /// Built for the level in the conversion. A value therefore belongs to one skill level, and
    /// another level needs a new Convert.
    /// </summary>
    public List<SkillAbilityValue> AreaAbilities { get; } = SkillAbilityValue.ListOf(data.AreaAbilities, conversion.Level);
    public string? HitCheckCouplingKey { get; } = data.HitCheckCouplingKey;
}

public sealed class LevelCircleAreaEntityData : LevelAreaEntityData
{
    public long Radius;

    /// <summary>
    /// Convert is what ties a data type to its value type. A shape that inherits from another must
    /// override it again, or it would be built as its parent's value.
    /// </summary>
    internal override SkillEntityValue Convert(in EntityConversion conversion) => new CircleAreaEntityValue(this, conversion);
}

public sealed class CircleAreaEntityValue(LevelCircleAreaEntityData data, in EntityConversion conversion)
    : AreaEntityValue(data, conversion)
{
    /// <summary>
    /// The data counts centimetres and the value metres, so a Radius of 250 becomes 2.5.
    /// </summary>
    public float Radius { get; } = MathHelper.ToMeter(data.Radius);
}

/// <summary>
/// Not sealed, because the donut is a fan with an inner radius on top.
/// </summary>
public class LevelFanAreaEntityData : LevelAreaEntityData
{
    public long Radius;
    public int Degree;
    public float AngleOffset;

    internal override SkillEntityValue Convert(in EntityConversion conversion) => new FanAreaEntityValue(this, conversion);
}

public class FanAreaEntityValue(LevelFanAreaEntityData data, in EntityConversion conversion) : AreaEntityValue(data, conversion)
{
    public float Radius { get; } = MathHelper.ToMeter(data.Radius);
    /// <summary>
    /// Angles pass through unchanged; only lengths are converted.
    /// </summary>
    public int Degree { get; } = data.Degree;
    public float AngleOffset { get; } = data.AngleOffset;
}

public sealed class LevelDonutAreaEntityData : LevelFanAreaEntityData
{
    public long ExcludeRadius;

    /// <summary>
    /// Replaces the fan's Convert. Without this override a donut would become a plain fan and lose
    /// its ExcludeRadius.
    /// </summary>
    internal override SkillEntityValue Convert(in EntityConversion conversion) => new DonutAreaEntityValue(this, conversion);
}

/// <summary>
/// Also counts as a FanAreaEntityValue, so code that tells shapes apart by type has to test for the
/// donut before the fan.
/// </summary>
public sealed class DonutAreaEntityValue(LevelDonutAreaEntityData data, in EntityConversion conversion)
    : FanAreaEntityValue(data, conversion)
{
    /// <summary>
    /// Converted to metres like the outer Radius, so the two can be compared directly: 100 and 300
    /// in the data become 1 and 3.
    /// </summary>
    public float ExcludeRadius { get; } = MathHelper.ToMeter(data.ExcludeRadius);
}

public sealed class LevelObbAreaEntityData : LevelAreaEntityData
{
    public long Width;
    public long Height;
    public float AngleOffset;

    internal override SkillEntityValue Convert(in EntityConversion conversion) => new ObbAreaEntityValue(this, conversion);
}

/// <summary>
/// Both sides become metres, so a box of 400 by 150 in the data is 4 by 1.5 here, while AngleOffset
/// keeps the data's number.
/// </summary>
public sealed class ObbAreaEntityValue(LevelObbAreaEntityData data, in EntityConversion conversion) : AreaEntityValue(data, conversion)
{
    public float Width { get; } = MathHelper.ToMeter(data.Width);
    public float Height { get; } = MathHelper.ToMeter(data.Height);
    public float AngleOffset { get; } = data.AngleOffset;
}

// Auras.

public sealed class LevelAuraEntityData : LevelSkillEntityData
{
    /// <summary>A new aura removes old ones that share these with it.</summary>
    [Flags]
    public enum SameAuraCheckCondition
    {
        /// <summary>
        /// Each condition has its own bit, so they can be combined: SameInvokerTeam with
        /// SameSkillId is 2 + 4 = 6. A new condition needs the next free bit, 16, and All must then
        /// grow to include it.
        /// </summary>
        None = 0,
        SameInvokerEntityId = 1,
        SameInvokerTeam = 2,
        SameSkillId = 4,
        SameSkillEntityName = 8,
        All = 15,
    }

    public bool AttachSpawnTarget;
    public bool RotateEntityDirectionEveryFrame;
    public bool ApplyOffsetRotateEntityDirection;
    public int Duration;
    public int Interval;
    public long Radius;
    public SameAuraCheckCondition RemoveEntityIfSameEntitySpawn;
    public bool RemoveEntityIfAttachSpawnTargetDie;
    public bool RemoveEntityIfSkillCancel;
    /// <summary>
    /// May be null, unlike the list of the area types, which starts out empty.
    /// </summary>
    [OmitEmpty] public List<LevelSkillAbilityData>? AreaAbilities;

    internal override SkillEntityValue Convert(in EntityConversion conversion) => new AuraEntityValue(this, conversion);
}

public sealed class AuraEntityValue(LevelAuraEntityData data, in EntityConversion conversion) : SkillEntityValue(data, conversion)
{
    public bool AttachSpawnTarget { get; } = data.AttachSpawnTarget;
    public bool RotateEntityDirectionEveryFrame { get; } = data.RotateEntityDirectionEveryFrame;
    public bool ApplyOffsetRotateEntityDirection { get; } = data.ApplyOffsetRotateEntityDirection;
    /// <summary>
    /// A negative duration stands for an aura without an end, and the largest int lets plain frame
    /// comparisons work for it. Adding to that number would overflow, so compare elapsed time with
    /// it instead. A duration of 0 stays 0.
    /// </summary>
    public int Duration { get; } = data.Duration < 0 ? int.MaxValue : data.Duration;
    /// <summary>
    /// At least 1, so data with 0 or a negative number still gives an interval that can be counted
    /// or divided by.
    /// </summary>
    public int Interval { get; } = Math.Max(1, data.Interval);
    /// <summary>In centimetres.</summary>
    public long Radius { get; } = data.Radius;
    public LevelAuraEntityData.SameAuraCheckCondition RemoveEntityIfSameEntitySpawn { get; } = data.RemoveEntityIfSameEntitySpawn;
    public bool RemoveEntityIfAttachSpawnTargetDie { get; } = data.RemoveEntityIfAttachSpawnTargetDie;
    public bool RemoveEntityIfSkillCancel { get; } = data.RemoveEntityIfSkillCancel;
    public List<SkillAbilityValue> AreaAbilities { get; } = SkillAbilityValue.ListOf(data.AreaAbilities, conversion.Level);
}

// Beams.

public enum BeamPhase
{
    /// <summary>
    /// The order of the members sets their numbers, 0 to 2. Inserting a phase in the middle would
    /// change the meaning of phases stored as numbers.
    /// </summary>
    Expansion,
    Keeping,
    Extinction,
}

[WireNamespace("Zorv.Logic.Data")]
public class BeamAbilityFrameData
{
    public BeamPhase Phase;
    public int Frame;
    /// <summary>
    /// The owning beam converts these for its level; a frame entry may come without abilities.
    /// </summary>
    public List<LevelSkillAbilityData>? Abilities;
}

/// <summary>
/// Names what a beam sets off in a phase. The three kinds are independent: each may be null, and
/// one entry may hold several.
/// </summary>
[WireNamespace("Zorv.Logic.Data")]
public class BeamSplashData
{
    public BeamPhase Phase;
    public AreaSpawnerData? AreaSpawner;
    public SkillEntitySpawnerData? SkillEntitySpawner;
    public LevelTargetAttachedEntityData? TargetAttachedEntity;
}

[WireNamespace("Zorv.Logic.Data")]
public class ChainBeamData
{
    public BeamPhase Phase;
    public int CheckTargetRadiusToSpawn;
    public bool AllowParentTargetDupilication;
    public int MaxBranchCount;
    /// <summary>
    /// A full beam definition that can have chains of its own. The nesting has to end somewhere,
    /// because the parent converts it all the way down.
    /// </summary>
    public LevelBeamEntityData? BeamEntityData;
}

public sealed class LevelBeamEntityData : LevelSkillEntityData
{
    public SpawnPositionTypes DestinationType;
    public Vec2 DestinationWorldPosition;
    public Vec2 DestinationPositionOffset;
    public int DestinationPositionRandomOffsetRange;
    public SpawnDirectionTypes DestinationOffsetDirectionType;
    public long ObbWidth;
    public long ExpansionDuration;
    public long KeepingDuration;
    public long ExtinctionDuration;
    public long ExtinctionHeadRate;
    public long ExtinctionTailRate;
    public bool Piercing;
    public bool FollowSpawnEntity;
    public bool FollowTargetEntity;
    public bool ApplyAbilityOnlyTarget;
    public int ApplyAbilityToHitTargetMaxCount;
    public List<BeamAbilityFrameData>? IntervalAbilities;
    public List<BeamAbilityFrameData>? TimelineAbilities;
    public List<BeamSplashData>? Splashes;
    public List<ChainBeamData>? ChainBeams;
    public bool RemoveEntityIfSkillCancel;

    internal override SkillEntityValue Convert(in EntityConversion conversion) => new BeamEntityValue(this, conversion);
}

public sealed record BeamAbilityFrameValue(BeamPhase Phase, int Frame, List<SkillAbilityValue> Abilities);

/// <summary>
/// The attached entity has the type TargetProjectileEntityValue because
/// LevelTargetAttachedEntityData converts into a projectile that sticks to its target.
/// </summary>
public sealed record BeamSplashValue(BeamPhase Phase, AreaSpawnerValue? AreaSpawner, SkillEntitySpawnerValue? SkillEntitySpawner,
    TargetProjectileEntityValue? TargetAttachedEntity);

public sealed record ChainBeamValue(BeamPhase Phase, int CheckTargetRadiusToSpawn, bool AllowParentTargetDupilication, int MaxBranchCount,
    BeamEntityValue? BeamEntityValue);

public sealed class BeamEntityValue : SkillEntityValue
{
    public readonly bool RemoveEntityIfSkillCancel;

    /// <summary>
    /// Converts the nested definitions with the same conversion, so splashes and chained beams get
    /// the level of the beam that owns them.
    /// </summary>
    public BeamEntityValue(LevelBeamEntityData data, in EntityConversion conversion) : base(data, conversion)
    {
        // A lambda or local function can't capture an `in` parameter, so the ones below use this
        // local copy.
        var rules = conversion;
        DestinationType = data.DestinationType;
        DestinationWorldPosition = data.DestinationWorldPosition;
        DestinationPositionOffset = data.DestinationPositionOffset;
        DestinationPositionRandomOffsetRange = data.DestinationPositionRandomOffsetRange;
        DestinationOffsetDirectionType = data.DestinationOffsetDirectionType;
        // The only length that is turned into metres here; the destination offsets and durations
        // keep the data's numbers.
        ObbWidth = MathHelper.ToMeter(data.ObbWidth);
        ExpansionDuration = data.ExpansionDuration;
        KeepingDuration = data.KeepingDuration;
        ExtinctionDuration = data.ExtinctionDuration;
        ExtinctionHeadRate = data.ExtinctionHeadRate;
        ExtinctionTailRate = data.ExtinctionTailRate;
        Piercing = data.Piercing;
        FollowSpawnEntity = data.FollowSpawnEntity;
        FollowTargetEntity = data.FollowTargetEntity;
        ApplyAbilityOnlyTarget = data.ApplyAbilityOnlyTarget;
        ApplyAbilityToHitTargetMaxCount = data.ApplyAbilityToHitTargetMaxCount;
        IntervalAbilities = Frames(data.IntervalAbilities);
        TimelineAbilities = Frames(data.TimelineAbilities);
        // A missing list becomes an empty one, here and for the chains and frames, so the loops
        // over them need no null check. The parts inside an entry can still be null.
        Splashes = [.. (data.Splashes ?? [])
            .Select(splash => new BeamSplashValue(splash.Phase, Nested<AreaSpawnerValue>(splash.AreaSpawner, rules),
            Nested<SkillEntitySpawnerValue>(splash.SkillEntitySpawner, rules),
            Nested<TargetProjectileEntityValue>(splash.TargetAttachedEntity, rules)))];
        // Recursive: each chained beam runs this same constructor, so the whole chain exists
        // before the first beam is used.
        ChainBeams = [.. (data.ChainBeams ?? [])
            .Select(chain => new ChainBeamValue(chain.Phase, chain.CheckTargetRadiusToSpawn, chain.AllowParentTargetDupilication,
            chain.MaxBranchCount, Nested<BeamEntityValue>(chain.BeamEntityData, rules)))];
        RemoveEntityIfSkillCancel = data.RemoveEntityIfSkillCancel;

        // Serves both the interval and the timeline lists. Phase and frame are copied, and the
        // abilities are built for the beam's level.
        List<BeamAbilityFrameValue> Frames(List<BeamAbilityFrameData>? frames) =>
            [.. (frames ?? []).Select(frame =>
                new BeamAbilityFrameValue(frame.Phase, frame.Frame, SkillAbilityValue.ListOf(frame.Abilities, rules.Level)))];
    }

    public SpawnPositionTypes DestinationType { get; }
    public Vec2 DestinationWorldPosition { get; }
    public Vec2 DestinationPositionOffset { get; }
    public int DestinationPositionRandomOffsetRange { get; }
    public SpawnDirectionTypes DestinationOffsetDirectionType { get; }
    public float ObbWidth { get; }
    public long ExpansionDuration { get; }
    public long KeepingDuration { get; }
    public long ExtinctionDuration { get; }
    public long ExtinctionHeadRate { get; }
    public long ExtinctionTailRate { get; }
    public bool Piercing { get; }
    public bool FollowSpawnEntity { get; }
    public bool FollowTargetEntity { get; }
    public bool ApplyAbilityOnlyTarget { get; }
    public int ApplyAbilityToHitTargetMaxCount { get; }
    public List<BeamAbilityFrameValue> IntervalAbilities { get; }
    public List<BeamAbilityFrameValue> TimelineAbilities { get; }
    public List<BeamSplashValue> Splashes { get; }
    public List<ChainBeamValue> ChainBeams { get; }

    /// <summary>
    /// The rate is kept per entity, so setting it on the beam alone would leave its splashes and
    /// chains with their old rate. A new nested entity must be added here too.
    /// </summary>
    public override void SetDamageDistributeRate(long rate)
    {
        base.SetDamageDistributeRate(rate);
        foreach (var splash in Splashes)
        {
            splash.AreaSpawner?.SetDamageDistributeRate(rate);
            splash.SkillEntitySpawner?.SetDamageDistributeRate(rate);
            splash.TargetAttachedEntity?.SetDamageDistributeRate(rate);
        }
        // Calls this same override on each chained beam, which passes the rate on to its own
        // splashes and chains.
        foreach (var chain in ChainBeams)
            chain.BeamEntityValue?.SetDamageDistributeRate(rate);
    }
}
