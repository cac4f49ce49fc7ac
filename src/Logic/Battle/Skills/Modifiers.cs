/*
 * Turns the condition data of skill abilities into runnable checks and damage multipliers. A data
 * class holds the settings and builds its modifier in ToAbilityModifier. Conditional modifiers
 * answer IsSuccess for a list of entities that the caller supplies, while damage modifiers say
 * whether they match and, separately, by how much they multiply. Many conditions hand a small
 * predicate to a shared modifier class; those classes differ mainly in what they answer for an
 * empty list and for IncludeType.None, so choose between them with care.
 */
namespace Zorv.Battles;

/// <summary>Whose state or events a condition looks at.</summary>
public enum ModifierCheckTarget
{
    Caster,
    Target,
    CasterAlly,
    CasterEnemy,
    All,
    CasterAllyExceptCaster,
}

[WireNamespace("Zorv.Logic.Data")]
public abstract class AbilityModifierData
{
    public enum ComparisonOperator
    {
        Equal,
        NotEqual,
        Less,
        LessOrEqual,
        Greater,
        GreaterOrEqual,
    }

    public ModifierCheckTarget CheckTarget;

    /// <summary>
    /// The implementations here build a new modifier on each call and bind it to this data object,
    /// so the data must outlive the modifier and is best left unchanged.
    /// </summary>
    public abstract AbilityModifier ToAbilityModifier();

    /// <summary>
    /// Left is the entity's value and right the limit from the data: Less with 3000 and 5000 holds.
    /// An undefined operator gives false.
    /// </summary>
    internal static bool Compare(ComparisonOperator comparison, long left, long right) => comparison switch
    {
        ComparisonOperator.Equal => left == right,
        ComparisonOperator.NotEqual => left != right,
        ComparisonOperator.Less => left < right,
        ComparisonOperator.LessOrEqual => left <= right,
        ComparisonOperator.Greater => left > right,
        ComparisonOperator.GreaterOrEqual => left >= right,
        _ => false,
    };
}

/// <summary>
/// Conditions and damage multipliers share no behaviour; this base only lets ToAbilityModifier
/// return either, so users have to test for the kind they need.
/// </summary>
public abstract class AbilityModifier;

/// <summary>Decides whether an ability applies at all, by the entities that `CheckTarget` selects.</summary>
public abstract class ConditionalModifier(AbilityModifierData data) : AbilityModifier
{
    public ModifierCheckTarget CheckTarget { get; } = data.CheckTarget;

    /// <summary>
    /// A null entityList means there is nobody to look at; the implementations here answer it like
    /// an empty list instead of throwing.
    /// </summary>
    public abstract bool IsSuccess(Battle battle, BattleEntity executer, BattleEntity? target, List<BattleEntity>? entityList);
}

/// <summary>Some entity must match, or none may. `IncludeType.None` answers as the modifier says.</summary>
public abstract class MembershipModifier(AbilityModifierData data, IncludeType includeType, bool noneGives) : ConditionalModifier(data)
{
    public IncludeType IncludeType { get; } = includeType;

    protected abstract bool Matches(BattleEntity entity);

    public override bool IsSuccess(Battle battle, BattleEntity executer, BattleEntity? target, List<BattleEntity>? entityList)
    {
        // With nobody present, "none may match" holds and "some must match" fails. This test comes
        // before the one for None, so None fails on an empty list even where noneGives is true.
        if (entityList is not { Count: > 0 })
            return IncludeType == IncludeType.Exclude;
        if (IncludeType == IncludeType.None)
            return noneGives;
        var any = false;
        // `|=` does not stop at the first match, so Matches runs for each entity in the list.
        foreach (var entity in entityList)
            any |= Matches(entity);
        return IncludeType.Allows(any);
    }
}

/// <summary>One membership modifier is one line: what it reads from its data, and what it asks of an entity.</summary>
public sealed class EntityModifier(AbilityModifierData data, IncludeType includeType, bool noneGives, Func<BattleEntity, bool> matches)
    : MembershipModifier(data, includeType, noneGives)
{
    protected override bool Matches(BattleEntity entity) => matches(entity);
}

public sealed class ArmorConditionModifierData : AbilityModifierData
{
    public ArmorType ArmorType;
    public IncludeType IncludeType;

    /// <summary>
    /// The predicate reads ArmorType from this data at each check, whereas IncludeType is copied
    /// when the modifier is built. The false makes IncludeType.None fail.
    /// </summary>
    public override AbilityModifier ToAbilityModifier() =>
        new EntityModifier(this, IncludeType, false, entity => entity.ArmorType == ArmorType);
}

public sealed class BulletTypeConditionModifierData : AbilityModifierData
{
    public BulletType BulletType;
    public IncludeType IncludeType;

    /// <summary>
    /// An entity that is no ICombatant counts as not matching, so a list of only such entities
    /// passes with Exclude.
    /// </summary>
    public override AbilityModifier ToAbilityModifier() =>
        new EntityModifier(this, IncludeType, false, entity => entity is ICombatant combatant && combatant.BulletType == BulletType);
}

public sealed class CharacterIdConditionalModifierData : AbilityModifierData
{
    public List<long>? CharacterIdList;
    public TargetSideId TargetSide;
    public IncludeType IncludeType;

    /// <summary>
    /// A null id list is settled here by a constant answer, true only for Exclude, whatever
    /// entities are later given. An empty but non-null list takes the other path and simply matches
    /// nobody.
    /// </summary>
    public override AbilityModifier ToAbilityModifier() =>
        CharacterIdList == null ? new ConstantModifier(this, IncludeType == IncludeType.Exclude)
        : new EntityModifier(this, IncludeType, false, entity => entity is ICombatant combatant
            && CharacterIdList.Contains(combatant.CharacterId));
}

public sealed class PersonalityIdConditionalModifierData : AbilityModifierData
{
    public List<long>? PersonalityIdList;
    public IncludeType IncludeType;

    /// <summary>
    /// The null check happens once, at build time; filling PersonalityIdList afterwards does not
    /// change a modifier that is already built.
    /// </summary>
    public override AbilityModifier ToAbilityModifier() =>
        PersonalityIdList == null ? new ConstantModifier(this, IncludeType == IncludeType.Exclude)
        : new EntityModifier(this, IncludeType, false, entity => entity is ICombatant combatant
            && PersonalityIdList.Contains(combatant.PersonalityId));
}

public sealed class FavorLevelStatModifierData : AbilityModifierData
{
    public long FavorCountMin;
    public long FavorCountMax;
    public IncludeType IncludeType;

    /// <summary>
    /// Rank 0 never matches, even when FavorCountMin is 0. Both bounds are inclusive, so 10 to 20
    /// takes in 10 and 20. The true makes IncludeType.None pass for any non-empty list.
    /// </summary>
    public override AbilityModifier ToAbilityModifier() => new EntityModifier(this, IncludeType, true,
        entity => entity is ICombatant { FavorRank: not 0 and var rank } && FavorCountMin <= rank && rank <= FavorCountMax);
}

public sealed class LogicEffectCategoryModifierData : AbilityModifierData
{
    public LogicEffectCategory LogicEffectCategory;
    public IncludeType IncludeType;

    /// <summary>
    /// IncludeType.None switches the condition off here: it passes as soon as the list holds
    /// anyone.
    /// </summary>
    public override AbilityModifier ToAbilityModifier() =>
        new EntityModifier(this, IncludeType, true, entity => entity.HasLogicEffect(LogicEffectCategory));
}

public sealed class LogicEffectTemplateModifierData : AbilityModifierData
{
    public string TemplateId = "";
    public IncludeType IncludeType;

    public override AbilityModifier ToAbilityModifier() =>
        new EntityModifier(this, IncludeType, true, entity => entity.HasLogicEffectTemplateId(TemplateId));
}

public sealed class StatusConditionalModifierData : AbilityModifierData
{
    public HeroStatus StatusToCheck;
    public IncludeType IncludeType;

    /// <summary>
    /// None is turned into Exclude, so an unset include type means that nobody in the list may have
    /// the status, and the noneGives argument is never consulted.
    /// </summary>
    public override AbilityModifier ToAbilityModifier() =>
        new EntityModifier(this, IncludeType == IncludeType.None ? IncludeType.Exclude : IncludeType, false,
        entity => entity.HasStatus(StatusToCheck));
}

public sealed class TacticEntityConditionalModifierData : AbilityModifierData
{
    public TacticEntityConstraint Constraint;

    /// <summary>
    /// IsMatch already takes the include type into account, so this needs ConstraintModifier;
    /// MembershipModifier would apply Exclude a second time.
    /// </summary>
    public override AbilityModifier ToAbilityModifier() =>
        new ConstraintModifier(this, Constraint.IncludeType, entity => Constraint.IsMatch(entity.TacticEntityType));
}

public sealed class TagConditionalModifierData : AbilityModifierData
{
    public IncludeType IncludeType;
    public List<string>? TagConstraints;

    public override AbilityModifier ToAbilityModifier()
    {
        // One constraint serves all checks of this modifier, with the include type it has now.
        var constraint = new TagConstraint { TagNames = TagConstraints, IncludeType = IncludeType };
        // The value is discarded; the getter is read only for what it does, once, before the
        // lambda starts using the constraint.
        _ = constraint.TagNameList;
        // An entity that is no ICombatant is not skipped: the constraint is asked with a null tag
        // list and decides.
        return new ConstraintModifier(this, IncludeType, entity => constraint.IsMatch((entity as ICombatant)?.TagList));
    }
}

public sealed class WeaponConditionalModifierData : AbilityModifierData
{
    public WeaponConstraint WeaponConstraint;

    /// <summary>
    /// An entity without a weapon type cannot be of an excluded one, so it passes with Exclude and
    /// fails otherwise.
    /// </summary>
    public override AbilityModifier ToAbilityModifier() => new ConstraintModifier(this, WeaponConstraint.IncludeType,
        entity => entity is ICombatant combatant ? WeaponConstraint.IsMatch(combatant.WeaponType)
        : WeaponConstraint.IncludeType == IncludeType.Exclude);
}

/// <summary>The constraint itself already lets entities of the excluded side pass: with `Exclude` each one must.</summary>
public sealed class ConstraintModifier(AbilityModifierData data, IncludeType includeType, Func<BattleEntity, bool> passes)
    : ConditionalModifier(data)
{
    /// <summary>
    /// Take Exclude with one allowed and one excluded entity: `passes` gives true and false, so
    /// TrueForAll fails as it should, where Exists would succeed. Include needs just one that
    /// passes, and None fails.
    /// </summary>
    public override bool IsSuccess(Battle battle, BattleEntity executer, BattleEntity? target, List<BattleEntity>? entityList) =>
        entityList is not { Count: > 0 }
        ? includeType == IncludeType.Exclude : includeType switch
        {
            IncludeType.Include => entityList.Exists(entity => passes(entity)),
            IncludeType.Exclude => entityList.TrueForAll(entity => passes(entity)),
            _ => false,
        };
}

public sealed class ConstantModifier(AbilityModifierData data, bool answer) : ConditionalModifier(data)
{
    /// <summary>
    /// The answer was settled when the modifier was built, so even a null list changes nothing.
    /// </summary>
    public override bool IsSuccess(Battle battle, BattleEntity executer, BattleEntity? target, List<BattleEntity>? entityList) => answer;
}

public sealed class CoverStateConditionalModifierData : AbilityModifierData
{
    public CoverState CoverState;

    /// <summary>
    /// Only a Character has a cover state to compare, so other entities never match, and a null or
    /// empty list fails.
    /// </summary>
    public override AbilityModifier ToAbilityModifier() => new PredicateModifier(this,
        list => list?.Exists(entity => entity is Character character && character.CoverState == CoverState) ?? false);
}

/// <summary>Anything that one look at the whole list decides.</summary>
public sealed class PredicateModifier(AbilityModifierData data, Func<List<BattleEntity>?, bool> isSuccess) : ConditionalModifier(data)
{
    /// <summary>
    /// The list goes on unchecked, so the predicate itself must cope with null.
    /// </summary>
    public override bool IsSuccess(Battle battle, BattleEntity executer, BattleEntity? target, List<BattleEntity>? entityList) =>
        isSuccess(entityList);
}

public sealed class HpRateModifierData : AbilityModifierData
{
    public ComparisonOperator Operator;
    public long HpRate;
    public IncludeType IncludeType;

    /// <summary>
    /// HpRate is on the raw scale of HitPointRate, where 5000 is 50%.
    /// </summary>
    public override AbilityModifier ToAbilityModifier() =>
        new ComparisonModifier(this, IncludeType, entity => Compare(Operator, entity.HitPointRate.RawValue, HpRate));
}

public sealed class SkillLevelModifierData : AbilityModifierData
{
    public SkillSlot SkillSlot;
    public ComparisonOperator Operator;
    public int SkillLevel;
    public IncludeType IncludeType;

    public override AbilityModifier ToAbilityModifier() => new ComparisonModifier(this, IncludeType, entity =>
    {
        // -1 stands for "no level", the answer for entities that are neither Character nor
        // SkillActor.
        var level = entity switch
        {
            Character character => character.GetSkillLevel(SkillSlot),
            SkillActor actor => actor.GetSkillLevel(SkillSlot, false),
            _ => -1,
        };
        // Without the first test, -1 would satisfy a comparison such as Less than 5. An entity
        // without a level therefore holds for no operator, not even NotEqual.
        return level != -1 && Compare(Operator, level, SkillLevel);
    });
}

/// <summary>An empty list fails only with `Include`.</summary>
public sealed class ComparisonModifier(AbilityModifierData data, IncludeType includeType, Func<BattleEntity, bool> holds)
    : ConditionalModifier(data)
{
    /// <summary>
    /// An empty list succeeds with both None and Exclude, unlike in MembershipModifier, where only
    /// Exclude succeeds.
    /// </summary>
    public override bool IsSuccess(Battle battle, BattleEntity executer, BattleEntity? target, List<BattleEntity>? entityList) =>
        entityList is not { Count: > 0 }
        ? includeType != IncludeType.Include : includeType.Allows(entityList.Exists(entity => holds(entity)));
}

public sealed class SchoolConditionalModifierData : AbilityModifierData
{
    public SchoolConstraint SchoolConstraint;
    public CountConstraint CountConstraint;

    /// <summary>
    /// The school test picks which combatants are counted and the count test decides. A null list
    /// counts as 0, which can still succeed if the constraint accepts 0.
    /// </summary>
    public override AbilityModifier ToAbilityModifier() => new PredicateModifier(this,
        list => CountConstraint.IsMatch(list?.Count(entity => entity is ICombatant combatant && SchoolConstraint.IsMatch(combatant.School))
            ?? 0));
}

public sealed class CountTagConditionalModifierData : AbilityModifierData
{
    public IncludeType IncludeType;
    public List<string>? TagConstraints;
    public int Count;
    public DiffOperatorType DiffOperator;

    public override AbilityModifier ToAbilityModifier()
    {
        var constraint = new TagConstraint { TagNames = TagConstraints, IncludeType = IncludeType };
        _ = constraint.TagNameList;
        // IncludeType works inside the constraint, on each combatant, and so shapes the count; it
        // does not turn the final answer round. DiffOperator then compares that count, on the
        // left, with Count.
        return new PredicateModifier(this,
            list => DiffOperator.Holds(list?.Count(entity => entity is ICombatant combatant && constraint.IsMatch(combatant.TagList)) ?? 0,
                Count));
    }
}

// Counts within a range.

public abstract class CountListModifierData : AbilityModifierData
{
    public int CountMin;
    /// <summary>Negative for no upper bound.</summary>
    public int CountMax;
    public IncludeType IncludeType;

    /// <summary>
    /// Both bounds are inclusive and a negative CountMax becomes int.MaxValue: 2 and -1 take 2 and
    /// up, while 0 and 0 take exactly 0. IncludeType applies to the outcome of the range test, not
    /// to single entities.
    /// </summary>
    internal bool IsInRange(int count) => IncludeType.Allows(CountMin <= count && count <= (CountMax < 0 ? int.MaxValue : CountMax));
}

public class CountListModifier(CountListModifierData data, Func<Battle, BattleEntity, BattleEntity?, List<BattleEntity>?, int> count)
    : ConditionalModifier(data)
{
    /// <summary>
    /// For counts that need only the list: null becomes 0 here, so the given function never sees
    /// it. The primary constructor passes null on.
    /// </summary>
    public CountListModifier(CountListModifierData data, Func<List<BattleEntity>, int> count)
        : this(data, (_, _, _, list) => list == null ? 0 : count(list))
    {
    }

    public int GetCheckCount(Battle battle, BattleEntity executer, BattleEntity? target, List<BattleEntity>? entityList) =>
        count(battle, executer, target, entityList);

    /// <summary>
    /// An empty list has no rule of its own: it usually counts 0, and the range decides, so a
    /// CountMin of 0 can succeed with nobody there.
    /// </summary>
    public override bool IsSuccess(Battle battle, BattleEntity executer, BattleEntity? target, List<BattleEntity>? entityList) =>
        data.IsInRange(GetCheckCount(battle, executer, target, entityList));
}

public sealed class CountLogicEffectTemplateModifierData : CountListModifierData
{
    public string TemplateId = "";

    /// <summary>
    /// Adds up effects, not entities: one entity with three and another with one give 4.
    /// </summary>
    public override AbilityModifier ToAbilityModifier() =>
        new CountListModifier(this, list => list.Sum(entity => entity.GetLogicEffectTemplateIdCount(TemplateId)));
}

public enum ModifierBaseEntity
{
    Caster,
    Target,
}

public sealed class CountListEntityInCircleModifierData : CountListModifierData
{
    public ModifierBaseEntity BaseEntity;
    public int RangeMin;
    public int RangeMax;
    public TargetEntityType ApplyEntityType;

    /// <summary>
    /// Both possible centres come from the call and not from the list; if the target is chosen but
    /// missing, the count is 0.
    /// </summary>
    public override AbilityModifier ToAbilityModifier() =>
        new CountListModifier(this,
            (_, executer, target, list) =>
            CountInCircle(BaseEntity == ModifierBaseEntity.Caster ? executer : target, list, RangeMin, RangeMax, ApplyEntityType));

    /// <summary>
    /// Shared with CountEntityListCombinedModifier, so a change here alters both conditions.
    /// </summary>
    internal static int CountInCircle(BattleEntity? center, List<BattleEntity>? list, int rangeMin, int rangeMax, TargetEntityType kinds)
    {
        if (center == null || list is not { Count: > 0 })
            return 0;
        // FindAll makes a new list, which protects the caller's list from the removals below. The
        // first fitting arm decides, so TSSCharacter is tested ahead of Character, and entities
        // that fit no arm stay in whatever the flags say.
        var candidates = list.FindAll(entity => entity switch
        {
            TSSCharacter => kinds.HasFlag(TargetEntityType.TSS),
            Character => kinds.HasFlag(TargetEntityType.Character),
            SupportActor => kinds.HasFlag(TargetEntityType.Supporter),
            GroundObstacle => kinds.HasFlag(TargetEntityType.Obstacle),
            _ => true,
        });
        // An angle of 360 leaves only the distance to decide, between rangeMin and rangeMax. The
        // outer range is passed before the inner one.
        EntityTargetFinder.ExcludeTargets(candidates, rangeMax, 360, rangeMin, center.Position2D, center.Direction);
        return candidates.Count;
    }
}

public sealed class CountListLogicEffectCategoryModifierData : CountListModifierData
{
    public List<LogicEffectCategory>? LogicEffectCategoryList;

    /// <summary>
    /// Sums over entities and, for each, over the listed categories, so a category listed twice
    /// counts twice. A null category list gives 0.
    /// </summary>
    public override AbilityModifier ToAbilityModifier() =>
        new CountListModifier(this, list => list.Sum(entity => LogicEffectCategoryList?.Sum(entity.GetLogicEffectCount) ?? 0));
}

public sealed class CountListLogicEffectGroupIdModifierData : CountListModifierData
{
    public List<string>? LogicEffectGroupIdList;

    /// <summary>
    /// Without ids the count is 0, which still goes through the range test and may succeed.
    /// </summary>
    public override AbilityModifier ToAbilityModifier() =>
        new CountListModifier(this, list => LogicEffectGroupIdList is { Count: > 0 } ids
            ? list.Sum(entity => entity.GetLogicEffectGroupIdCount(ids)) : 0);
}

public sealed class CountListLogicEffectTemplateModifierData : CountListModifierData
{
    public List<string>? TemplateIdList;
    /// <summary>Counts entities that have one of them; otherwise those that have none.</summary>
    public bool CountTrueCondition;

    /// <summary>
    /// Of five entities, two with a listed template, this counts 2 when CountTrueCondition is set
    /// and 3 when it is not. With a null list nobody has one, so the count is 0 or 5.
    /// </summary>
    public override AbilityModifier ToAbilityModifier() =>
        new CountListModifier(this,
            list => list.Count(entity => (TemplateIdList?.Exists(entity.HasLogicEffectTemplateId) ?? false) == CountTrueCondition));
}

public sealed class CountListTacticRoleModifierData : CountListModifierData
{
    public List<TacticRole>? TacticRoleList;
    public List<TacticEntityType>? TacticEntityTypeList;

    /// <summary>
    /// An entity has to appear in both lists by type and by role. A null list matches nobody; it
    /// does not mean "no restriction".
    /// </summary>
    public override AbilityModifier ToAbilityModifier() => new CountListModifier(this, list => list.Count(entity =>
        TacticEntityTypeList?.Contains(entity.TacticEntityType) == true && entity is ICombatant combatant
        && TacticRoleList?.Contains(combatant.TacticRole) == true));
}

/// <summary>
/// Each Check flag switches on the condition that follows it, and the settings of a condition left
/// off are ignored. The conditions share the single range inherited from the base.
/// </summary>
public sealed class CountEntityListCombinedModifierData : CountListModifierData
{
    public enum CheckConditionOperator
    {
        And,
        Or,
    }

    [WireNamespace("Zorv.Logic.Data")]
    public class EntityInCircleCondition
    {
        public int RangeMin;
        public int RangeMax;
        public ModifierBaseEntity BaseEntity;
        public TargetEntityType ApplyEntityType;
    }

    [WireNamespace("Zorv.Logic.Data")]
    public class LogicEffectCategoryCondition
    {
        public List<LogicEffectCategory> List = [];
    }

    public abstract class LogicEffectIdCondition
    {
        public List<string> List = [];
        /// <summary>Counts entities that have none of them.</summary>
        public bool CountFalseCondition;
    }

    [WireNamespace("Zorv.Logic.Data")]
    public sealed class LogicEffectGroupIdCondition : LogicEffectIdCondition;

    [WireNamespace("Zorv.Logic.Data")]
    public sealed class TemplateIdCondition : LogicEffectIdCondition;

    [WireNamespace("Zorv.Logic.Data")]
    public class TacticRoleCondition
    {
        public List<TacticRole> TacticRoleList = [];
    }

    [WireNamespace("Zorv.Logic.Data")]
    public class TacticEntityTypeCondition
    {
        public List<TacticEntityType> TacticEntityTypeList = [];
    }

    [WireNamespace("Zorv.Logic.Data")]
    public class SquadTypeCondition
    {
        public List<SquadType> SquadTypeList = [];
    }

    public bool CheckEntityInCircle;
    public EntityInCircleCondition EntityInCircle = new();
    public bool CheckLogicEffectCategory;
    public LogicEffectCategoryCondition LogicEffectCategory = new();
    public bool CheckLogicEffectGroupId;
    public LogicEffectGroupIdCondition LogicEffectGroupId = new();
    public bool CheckTemplateId;
    public TemplateIdCondition TemplateId = new();
    public bool CheckTacticRole;
    public TacticRoleCondition TacticRole = new();
    public bool CheckTacticEntityType;
    public TacticEntityTypeCondition TacticEntityType = new();
    public bool CheckSquadType;
    public SquadTypeCondition SquadType = new();
    public CheckConditionOperator Operator;

    public override AbilityModifier ToAbilityModifier() => new CountEntityListCombinedModifier(this);
}

/// <summary>Several counts on one list; every kept one must lie in the range, or any.</summary>
public sealed class CountEntityListCombinedModifier : ConditionalModifier
{
    private readonly CountEntityListCombinedModifierData data;
    /// <summary>
    /// One counter for each condition that was switched on, filled in the constructor and only read
    /// afterwards.
    /// </summary>
    private readonly List<Func<BattleEntity, BattleEntity?, List<BattleEntity>, int>> counts = [];

    public CountEntityListCombinedModifier(CountEntityListCombinedModifierData data) : base(data)
    {
        this.data = data;
        // This one depends on the executer or the target as well as the list, so it cannot go
        // through Keep, which takes a test of one entity alone.
        if (data.CheckEntityInCircle)
            counts.Add((executer, target, list) => CountListEntityInCircleModifierData.CountInCircle(
                data.EntityInCircle.BaseEntity == ModifierBaseEntity.Caster ? executer : target, list, data.EntityInCircle.RangeMin,
                data.EntityInCircle.RangeMax, data.EntityInCircle.ApplyEntityType));
        Keep(data.CheckLogicEffectCategory, entity => data.LogicEffectCategory.List.Exists(entity.HasLogicEffect));
        // Reads as (count > 0) != CountFalseCondition: with the flag set, an entity without any of
        // the groups gives false != true and is counted.
        Keep(data.CheckLogicEffectGroupId,
            entity => entity.GetLogicEffectGroupIdCount(data.LogicEffectGroupId.List) > 0 != data.LogicEffectGroupId.CountFalseCondition);
        Keep(data.CheckTemplateId,
            entity => data.TemplateId.List.Exists(entity.HasLogicEffectTemplateId) != data.TemplateId.CountFalseCondition);
        Keep(data.CheckTacticRole, entity => entity is ICombatant combatant
            && data.TacticRole.TacticRoleList.Contains(combatant.TacticRole));
        Keep(data.CheckTacticEntityType, entity => data.TacticEntityType.TacticEntityTypeList.Contains(entity.TacticEntityType));
        Keep(data.CheckSquadType, entity => data.SquadType.SquadTypeList.Contains(entity.SquadType));
    }

    /// <summary>
    /// A condition that is off adds no counter at all, so it can neither fail an And nor satisfy an
    /// Or. The flag is read once, during construction.
    /// </summary>
    private void Keep(bool isChecked, Func<BattleEntity, bool> matches)
    {
        if (isChecked)
            counts.Add((_, _, list) => list.Count(matches));
    }

    public override bool IsSuccess(Battle battle, BattleEntity executer, BattleEntity? target, List<BattleEntity>? entityList)
    {
        // An empty list, or no condition switched on, fails outright, even when the range would
        // accept 0 or IncludeType is Exclude.
        if (entityList is not { Count: > 0 } || counts.Count == 0)
            return false;
        var needsAll = data.Operator == CountEntityListCombinedModifierData.CheckConditionOperator.And;
        // Each count is tested against the range by itself; they are never added up. The loop
        // stops at the first result that settles the matter: with in range and then out of range,
        // And returns false at the second, while Or returns true at the first. If nothing settles
        // it, And has seen only successes and Or only failures, which is what needsAll says.
        foreach (var count in counts)
            if (data.IsInRange(count(executer, target, entityList)) != needsAll)
                return !needsAll;
        return needsAll;
    }
}

// Multipliers of damage.

public abstract class DamageModifier(BasisPoint multiplier) : AbilityModifier
{
    protected BasisPoint Multiplier { get; } = multiplier;

    /// <summary>
    /// Does not check IsMatch, so callers should ask that first; the fixed multiplier comes back
    /// for any target.
    /// </summary>
    public virtual BasisPoint GetMultiplier(Battle battle, BattleEntity? invoker, BattleEntity? target) => Multiplier;

    public abstract bool IsMatch(Battle battle, BattleEntity? invoker, BattleEntity? target);
}

public sealed class CoverStateDamageModifierData : AbilityModifierData
{
    public long Multiplier;
    public CoverState CoverState;

    public override AbilityModifier ToAbilityModifier() => new CoverStateDamageModifier(this);
}

public sealed class CoverStateDamageModifier(CoverStateDamageModifierData data) : DamageModifier(new BasisPoint(data.Multiplier))
{
    /// <summary>
    /// Looks at the target directly and ignores CheckTarget. A target that is null or no Character
    /// does not match.
    /// </summary>
    public override bool IsMatch(Battle battle, BattleEntity? invoker, BattleEntity? target) =>
        target is Character character && character.CoverState == data.CoverState;
}

public sealed class TacticEntityDamageModifierData : AbilityModifierData
{
    public long Multiplier;
    public TacticEntityType TacticEntity;

    public override AbilityModifier ToAbilityModifier() => new TacticEntityDamageModifier(this);
}

public sealed class TacticEntityDamageModifier(TacticEntityDamageModifierData data) : DamageModifier(new BasisPoint(data.Multiplier))
{
    /// <summary>
    /// Each flag of the target must be among those in the data: type A matches data A|B, but type
    /// A|B does not match data A.
    /// </summary>
    public override bool IsMatch(Battle battle, BattleEntity? invoker, BattleEntity? target) =>
        target != null && (target.TacticEntityType & ~data.TacticEntity) == 0;

    public override string ToString() => $"[DamageModifier] {data.TacticEntity},{Multiplier}";
}

public sealed class HpRateDamageModifierData : AbilityModifierData
{
    public long MinHpRate;
    public long MaxHpRate;
    public long MinDamageMultiplier;
    public long MaxDamageMultiplier;

    public override AbilityModifier ToAbilityModifier() => new HpRateDamageModifier(this);
}

/// <summary>From the lower to the upper multiplier, as the hit-point rate of those it looks at goes up.</summary>
public sealed class HpRateDamageModifier(HpRateDamageModifierData data) : DamageModifier(new BasisPoint(data.MinDamageMultiplier))
{
    /// <summary>
    /// Having anyone to look at is enough; the hit-point rate affects only the size of the
    /// multiplier, never the match.
    /// </summary>
    public override bool IsMatch(Battle battle, BattleEntity? invoker, BattleEntity? target) =>
        SkillService.GetConditionalModifierTarget(battle, invoker, target, data.CheckTarget) is { Count: > 0 };

    public override BasisPoint GetMultiplier(Battle battle, BattleEntity? invoker, BattleEntity? target)
    {
        // With nobody to measure, BasisPoint.One leaves the damage as it is.
        if (SkillService.GetConditionalModifierTarget(battle, invoker, target, data.CheckTarget) is not { Count: > 0 } entities)
            return BasisPoint.One;
        // A single caster or target gives its own rate; any group choice uses the mean over its
        // characters.
        var rate = data.CheckTarget switch
        {
            ModifierCheckTarget.Caster => invoker?.HitPointRate.RawValue ?? 0,
            ModifierCheckTarget.Target => target?.HitPointRate.RawValue ?? 0,
            _ => MeanRate(entities),
        };
        // Clamping first keeps progress between 0 and 1, so the result stays between the two
        // multipliers.
        rate = MathHelper.Clamp(rate, data.MinHpRate, data.MaxHpRate);
        var span = data.MaxHpRate - data.MinHpRate;
        // For rates 2000 to 10000 and multipliers 10000 to 20000, a rate of 6000 gives (6000 -
        // 2000) / 8000 = 0.5 and so 15000. A span of zero or less would break the division and
        // counts as full progress, giving the upper multiplier.
        var progress = span <= 0 ? 1f : (rate - data.MinHpRate) / (float)span;
        return new BasisPoint((long)MathF.Round(progress * (data.MaxDamageMultiplier - data.MinDamageMultiplier)
            + data.MinDamageMultiplier));
    }

    private static long MeanRate(List<BattleEntity> entities)
    {
        var (sum, count) = (0f, 0);
        // Entities that are no Character affect neither sum nor count, so obstacles in the group
        // do not pull the mean down.
        foreach (var entity in entities)
            if (entity is Character)
            {
                sum += entity.HitPointRate.RawValue;
                count++;
            }
        // With no characters the mean is 0, which the caller then clamps up to MinHpRate, giving
        // the lower multiplier.
        return count == 0 ? 0 : (long)MathF.Round(sum / count);
    }

    /// <summary>
    /// Dividing by 100 turns raw values into percent: 15000 prints as 150%.
    /// </summary>
    public override string ToString() => FormattableString.Invariant(
        $"[DamageModifier] {data.MinDamageMultiplier / 100m}%({data.MinHpRate / 100m}%)~{data.MaxDamageMultiplier / 100m}%({data.MaxHpRate / 100m}%)");
}

public sealed class TargetDistanceDamageModifierData : AbilityModifierData
{
    public int MinDistance;
    public int MaxDistance;
    public long MinMultiplier;
    public long MaxMultiplier;

    public override AbilityModifier ToAbilityModifier() => new TargetDistanceDamageModifier(this);
}

/// <summary>By how far the target stands from the middle of those it looks at.</summary>
public sealed class TargetDistanceDamageModifier(TargetDistanceDamageModifierData data) : DamageModifier(new BasisPoint(data.MinMultiplier))
{
    /// <summary>
    /// Converted once, because the distance in GetMultiplier is compared in metres.
    /// </summary>
    private readonly float minDistance = MathHelper.ToMeter(data.MinDistance);
    private readonly float maxDistance = MathHelper.ToMeter(data.MaxDistance);

    /// <summary>
    /// This can hold with a null target if CheckTarget selects others; GetMultiplier then answers
    /// BasisPoint.One.
    /// </summary>
    public override bool IsMatch(Battle battle, BattleEntity? invoker, BattleEntity? target) =>
        SkillService.GetConditionalModifierTarget(battle, invoker, target, data.CheckTarget) is { Count: > 0 };

    public override BasisPoint GetMultiplier(Battle battle, BattleEntity? invoker, BattleEntity? target)
    {
        if (target == null || SkillService.GetConditionalModifierTarget(battle, invoker, target,
            data.CheckTarget) is not { Count: > 0 } entities)
            return BasisPoint.One;
        var center = Vec2.Zero;
        foreach (var entity in entities)
            center += entity.Position2D;
        // The list is known to be non-empty here, so the division is sound. Entities at (0, 0) and
        // (4, 0) have their middle at (2, 0), and a target at (2, 3) is 3 away.
        var distance = Vec2.Distance(center / entities.Count, target.Position2D);
        var span = maxDistance - minDistance;
        // With 2 m to 10 m and multipliers 10000 to 20000, a distance of 4 gives 2 / 8 = 0.25 and
        // so 12500. Distances outside the bounds are clamped to them, and an empty span counts as
        // full progress, giving MaxMultiplier.
        var progress = span > 0 ? (Math.Clamp(distance, minDistance, maxDistance) - minDistance) / span : 1f;
        return new BasisPoint(Truncate.ToInt64(progress * (data.MaxMultiplier - data.MinMultiplier) + data.MinMultiplier));
    }

    public override string ToString() => FormattableString.Invariant(
        $"[DamageModifier] TargetDistanceDamageModifier, dist = {minDistance}~{maxDistance}m, modifier = {data.MinMultiplier}~{data.MaxMultiplier}");
}
