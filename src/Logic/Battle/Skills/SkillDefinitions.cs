/*
 * Defines the records that skill data is read into, and builds skill cards from the skills an
 * actor holds. SkillLogicData gives each skill its identity and order by group and level band;
 * active, passive and manual skills add their own settings to it. Timeline entries tie a frame to
 * the entity that appears then, and the phase lists steer a normal attack from one phase to the
 * next. The records are plain mutable fields with hardly any checks, so readers such as
 * PassiveSkill interpret missing or out-of-range values themselves.
 */
using System.ComponentModel;

namespace Zorv.Battles;

// How the data files define skills. Frames are logic frames; ratios count 10000 as one; a member left out keeps what the constructor gives.

/// <summary>One level band of a skill group: it serves every level up to `MaxLevel`.</summary>
[WireNamespace("Zorv.Logic.Data")]
public abstract class SkillLogicData : IComparable<SkillLogicData>, IEquatable<SkillLogicData>
{
    public int SkillId;
    public string GroupName = "";
    public int MaxLevel;

    /// <summary>
    /// Sorts by group name, then by rising MaxLevel, so a group's bands end up side by side: A with
    /// 10, A with 20, B with 1. Names compare ordinally, which keeps the order independent of
    /// culture. Null comes first.
    /// </summary>
    public virtual int CompareTo(SkillLogicData? other) => other is null ? 1
        : string.CompareOrdinal(GroupName, other.GroupName) is not 0 and var byName ? byName : MaxLevel.CompareTo(other.MaxLevel);

    /// <summary>
    /// Uses the same two values as CompareTo, so both agree on what is equal. SkillId and the
    /// concrete type don't count.
    /// </summary>
    public virtual bool Equals(SkillLogicData? other) =>
        ReferenceEquals(this, other) || (other is not null && GroupName == other.GroupName && MaxLevel == other.MaxLevel);

    public override bool Equals(object? other) => Equals(other as SkillLogicData);

    /// <summary>
    /// Built from mutable fields: changing GroupName or MaxLevel while the object is a key in a
    /// hash table makes it impossible to find.
    /// </summary>
    public override int GetHashCode() => HashFold.Of(HashFold.Text(GroupName), MaxLevel);

    /// <summary>
    /// The operators accept null on either side: two nulls are equal, and null is less than any
    /// object. They go through Equals and CompareTo, so an override changes them too.
    /// </summary>
    public static bool operator ==(SkillLogicData? a, SkillLogicData? b) => a is null ? b is null : a.Equals(b);
    public static bool operator !=(SkillLogicData? a, SkillLogicData? b) => !(a == b);
    public static bool operator <(SkillLogicData? a, SkillLogicData? b) => a is null ? b is not null : a.CompareTo(b) < 0;
    public static bool operator <=(SkillLogicData? a, SkillLogicData? b) => a is null || a.CompareTo(b) <= 0;
    public static bool operator >(SkillLogicData? a, SkillLogicData? b) => a is not null && a.CompareTo(b) > 0;
    public static bool operator >=(SkillLogicData? a, SkillLogicData? b) => a is null ? b is null : a.CompareTo(b) >= 0;

    public override string ToString() => $"{GetType().Name}:{GroupName}:{MaxLevel}:{SkillId}";

    public virtual bool Validate(out string message)
    {
        // Reports one problem at a time, the missing group name before the missing id. An empty
        // message means that the data passed.
        message = string.IsNullOrEmpty(GroupName) ? "SkillLogic의 GroupName을 작성해야 합니다."
            : SkillId == 0 ? "SkillId 값이 GroupName을 사용해 작성되지 않았습니다." : "";
        return message.Length == 0;
    }
}

public enum SpawnDirectionTypes
{
    None,
    Invoker,
    Input,
    ToTarget,
    AllyToEnemy,
    EnemyToAlly,
    AliveAllyCenter,
    AliveEnemyCenter,
    WorldPosition,
    CasterToTarget,
    TargetToCaster,
}

public enum SkillToTargetDistributeType
{
    None,
    EachToEachTarget,
    AllToOneTarget,
    OneToAllTarget,
}

/// <summary>A skill that a combatant uses.</summary>
public abstract class NewSkillActionData : SkillLogicData
{
    public int Range;
    public int Angle;
    public static int MinRange => 0;
    public bool CheckCanUseSkillPoint;
    public bool IsWeaponMountAfterSkill;
    public SpawnDirectionTypes InvokerDirection;
    public Vec2 InvokerDirectionWorldPosition;
    public LevelRootMotionMoveData? RootMotionMoveData;
    public bool SkipAttackEnterAfterRootMotion;
    public LevelSkillEntityData? MainEntityData;
    public TargetSortRule TargetSortRule;
    public EssentialCandidateRule EssentialCandidateRule;
    /// <summary>
    /// Starts from Default rather than the type's bare default value, so data that omits the member
    /// still gets that rule.
    /// </summary>
    public OptionalCandidateRule OptionalCandidateRule = OptionalCandidateRule.Default;
    public AutoUseRule AutoUseRule;

    /// <summary>In frames.</summary>
    public abstract int Duration { get; }
}

public sealed class NormalAttackSkillActionData : NewSkillActionData
{
    public SkillToTargetDistributeType DistributeType;
    [OmitEmpty] public List<ExtraFrameData>? AnimationFrames;
    [OmitEmpty] public List<SkillEntityTimelineData>? ShotFrames;
    public NormalAttackPhaseData? PhaseData;

    /// <summary>
    /// A normal attack has no end frame of its own; the largest int stands for that.
    /// </summary>
    public override int Duration => int.MaxValue;
}

/// <summary>An EX or public skill, played along a timeline.</summary>
public sealed class TimelineSkillActionData : NewSkillActionData
{
    public SkillToTargetDistributeType DistributeType;
    public bool RotateTurretOnly;
    public bool RotateInvokerDirectionEveryFrame;
    [OmitEmpty] public List<ExSkillEntityTimelineData>? EntityTimeline;

    public override int Duration
    {
        get
        {
            // No timeline means 0, but a timeline without an end mark means no limit. With marks
            // ActionStart at 0, ActionRelease at 12 and ActionEnd at 40, the result is 40.
            if (EntityTimeline == null)
                return 0;
            // List order decides, not frame order: the first end mark is taken, whereas
            // PassiveSkill keeps the last.
            foreach (var entry in EntityTimeline)
                if (entry.Tag == AbilityActivateTag.ActionEnd)
                    return entry.Frame;
            return int.MaxValue;
        }
    }
}

/// <summary>
/// PassiveSkill turns None into UseSkillEntityTargetingRule, so leaving the member out selects that
/// rule.
/// </summary>
public enum PassiveSkillTargetType
{
    None,
    UseTriggerSource,
    UseTriggerTarget,
    UseSkillEntityTargetingRule,
    UseTriggerTargetExceptSelf,
}

public sealed class PassiveSkillData : SkillLogicData
{
    /// <summary>Frames since enabling; negative for no limit.</summary>
    public int Duration;
    /// <summary>
    /// PassiveSkill reads zero or less as no limit, so 0 doesn't switch the skill off.
    /// </summary>
    public int MaxTriggerCount;
    /// <summary>
    /// PassiveSkill loads this into a counter that loses one per Update, so it counts updates.
    /// </summary>
    public long CoolTimeNotTrigger;
    public int TryCount;
    public bool ResetTryCountUseSkill;
    /// <summary>
    /// May be null; PassiveSkill then uses a new PassiveTriggerData with its defaults.
    /// </summary>
    public PassiveTriggerData? TriggerCondition;
    /// <summary>
    /// PassiveSkill reads this rule without a null check, so it starts as Empty and must not be set
    /// to null.
    /// </summary>
    public TargetFindRule TriggerSourceFindRule = TargetFindRule.Empty;
    public PassiveSkillTargetType SkillTargetType;
    public List<ExSkillEntityTimelineData>? EntityTimeline;
}

[WireNamespace("Zorv.Logic.Data")]
public class PassiveTriggerData
{
    public PassiveTriggerEvent Event;
    public string Parameters = "";
    public string ConditionExpression = "";
    /// <summary>
    /// The attribute only declares the default, while the initializer sets it; keep the two equal.
    /// 10000 is certain and 2500 is one in four.
    /// </summary>
    [DefaultValue(10000)] public int TriggerRate = 10000;
    public EchelonConstraint EchelonConstraint;
}

public enum ManualSkillTypes
{
    None,
    GroupBuff,
    StrategyBuff,
    EventBuff,
}

/// <summary>A buff that the battle itself applies.</summary>
public sealed class ManualSkillData : SkillLogicData
{
    public ManualSkillTypes ManualSkillType;
    public List<LevelSkillAbilityData>? Abilities;
}

// Timelines.

[WireNamespace("Zorv.Logic.Data")]
public class SkillEntityTimelineData
{
    public int Frame;
    public long DamageDistributeRate;
    /// <summary>
    /// May be null: the entry then only marks a moment, and PassiveSkill adds nothing to its
    /// timeline for it.
    /// </summary>
    public LevelSkillEntityData? Entity;
}

public enum EntitySpawnCondition
{
    None,
    HPRateUnder,
    HPRateOver,
    IncludeLogicEffectTemplateId,
    ExcludeLogicEffectTemplateId,
    Rate,
    IncludeArmorType,
    ExcludeArmorType,
    SkillLevel,
}

public enum EntitySpawnConditionCheckTarget
{
    Caster,
    Target,
}

public sealed class SkillEntitySpawnerTimelineData : SkillEntityTimelineData
{
    public EntitySpawnCondition SpawnCondition;
    public string? SpawnConditionParameter;
    public EntitySpawnConditionCheckTarget SpawnConditionCheckTarget;
}

/// <summary>
/// The values are powers of two, but the code here compares for equality, so a combined value such
/// as 6 would not be found as ActionEnd.
/// </summary>
public enum AbilityActivateTag
{
    None = 0,
    ActionStart = 1,
    ActionRelease = 2,
    ActionEnd = 4,
}

/// <summary>
/// The tag lets an entry mark a stage of the action as well as bring an entity; the skill's
/// duration is read from the frame of the ActionEnd entry.
/// </summary>
public sealed class ExSkillEntityTimelineData : SkillEntityTimelineData
{
    public AbilityActivateTag Tag;
    public SpawnDirectionTypes InvokerDirectionOverride;
    public Vec2 InvokerDirectionOverrideWorldPosition;
}

[WireNamespace("Zorv.Logic.Data")]
public class AreaTimelineData
{
    public int Frame;
    /// <summary>The area comes only while the target carries this template.</summary>
    [OmitEmpty] public string? SpawnCheckLogicEffetTemplateId;
    public LevelAreaEntityData? AreaData;
}

[WireNamespace("Zorv.Logic.Data")]
public class ExtraFrameData
{
    public string Key = "";
    public int Frame;
}

// The phases of a normal attack.

public enum NormalAttackCondition
{
    None,
    IsWeaponMounted,
    MoveEndRequired,
    TargetNotAvailable,
    ForceMoveCommandExists,
    BulletEmpty,
    BurstRoundOver,
    PublicSkillEnabled,
    FormConversionRequired,
    IsOrderByRandom,
}

/// <summary>
/// Numbers are set by hand and skip 2, so a new name in between doesn't shift the others. The last
/// two sit at the top of the int range, far from the ordinary phases.
/// </summary>
public enum NormalAttackPhaseName
{
    AttackEnter = 0,
    Reload = 1,
    AttackStart = 3,
    AttackIng = 4,
    AttackBurstDelay = 5,
    AttackFinish = 6,
    MountWeapon = 7,
    UnmountWeapon = 8,
    SearchNewTarget = 2147483646,
    ExitNormalAttack = 2147483647,
}

/// <summary>When both conditions hold, the attack goes on with the phase.</summary>
[WireNamespace("Zorv.Logic.Data")]
public class NormalAttackPhaseControl
{
    public NormalAttackCondition Condition;
    public NormalAttackCondition ConditionSecond;
    /// <summary>
    /// Left out, this is AttackEnter, the phase numbered 0.
    /// </summary>
    public NormalAttackPhaseName NextPhase;
}

/// <summary>Per phase that ends, what may follow; the first match decides.</summary>
[WireNamespace("Zorv.Logic.Data")]
public class NormalAttackPhaseData
{
    public string? Description;
    public int PhaseDataId;
    /// <summary>
    /// The order within each list matters, and a list left out stays null. SearchNewTarget has a
    /// list of its own, but ExitNormalAttack has none, as nothing follows it.
    /// </summary>
    public List<NormalAttackPhaseControl>? OnEnterNormalAttack;
    public List<NormalAttackPhaseControl>? AfterAttackEnter;
    public List<NormalAttackPhaseControl>? AfterReload;
    public List<NormalAttackPhaseControl>? AfterAttackStart;
    public List<NormalAttackPhaseControl>? AfterAttackIng;
    public List<NormalAttackPhaseControl>? AfterAttackBurstDelay;
    public List<NormalAttackPhaseControl>? AfterAttackFinish;
    public List<NormalAttackPhaseControl>? AfterMountWeapon;
    public List<NormalAttackPhaseControl>? AfterUnmountWeapon;
    public List<NormalAttackPhaseControl>? AfterSearchNewTarget;
}

public readonly struct Placement(Vec2 direction, Vec2 position) : IEquatable<Placement>
{
    /// <summary>
    /// The same as an unset Placement, so a default value compares equal to it.
    /// </summary>
    public static readonly Placement Invalid = default;

    public Vec2 Direction { get; } = direction;
    public Vec2 Position { get; } = position;

    /// <summary>
    /// Compares within a tolerance, so equality doesn't carry over: a can equal b and b equal c
    /// while a and c differ.
    /// </summary>
    public bool Equals(Placement other) =>
        MathHelper.AlmostEqual(Direction, other.Direction) && MathHelper.AlmostEqual(Position, other.Position);

    public override bool Equals(object? other) => other is Placement placement && Equals(placement);

    /// <summary>Almost equal placements hash differently: they are no keys.</summary>
    public override int GetHashCode() => HashFold.Of(Direction.GetHashCode(), Position.GetHashCode());

    public static bool operator ==(Placement a, Placement b) => a.Equals(b);

    public static bool operator !=(Placement a, Placement b) => !a.Equals(b);
}

/// <summary>One usable skill of a combatant.</summary>
public sealed record SkillDataPack(NewSkillAction Action, AutoUseCheck? AutoUseCheck, bool CheckCanUseSkillPoint, SkillExcel Excel,
    int Level);

/// <summary>
/// Builds cards from the keys of an actor's skill table, keeping only EX slots where it filters;
/// each call makes new card objects.
/// </summary>
public static class SkillFactory
{
    /// <summary>The EX skills of the character's present form.</summary>
    public static List<CharacterSkillCard> CreateSkillCard(Character character) =>
        [.. character.SkillProcessor.SkillTable.Keys.Where(key => IsExSkill(key.Key)
            && key.IsFormConversed == character.CurrentForm.IsFormConversed)
            .Select(key => new CharacterSkillCard(character, key.Key, key.IsFormConversed))];

    /// <summary>
    /// A support actor's converted-form skills are left out, which is why the card is given a fixed
    /// false.
    /// </summary>
    public static List<SupportSkillCard> CreateSkillCard(SupportActor actor) =>
        [.. actor.SkillProcessor.SkillTable.Keys.Where(key => IsExSkill(key.Key) && !key.IsFormConversed)
            .Select(key => new SupportSkillCard(actor, key.Key, false))];

    /// <summary>
    /// Takes no slot and does no filtering; the caller names the character and the start cool time.
    /// </summary>
    public static TSSSkillCard CreateTSSSkillCard(SkillActor actor, long characterId, long overrideStartCoolTime) =>
        new(actor, characterId, overrideStartCoolTime);

    /// <summary>
    /// Both ends are included. The test relies on the numeric order of SkillSlot, so a slot
    /// numbered between these two would count as an EX skill.
    /// </summary>
    public static bool IsExSkill(SkillSlot slot) => slot is >= SkillSlot.ExSkill01 and <= SkillSlot.ExSkill10;
}
