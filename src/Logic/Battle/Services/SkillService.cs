/*
 * Maps skill slots and behaviours to kinds, tells which skills a character has, and turns a
 * skill's abilities into effects. The mappings compare enum values by range, so they depend on the
 * numbering of SkillSlot and BehaviorType, and the one-line tests such as IsExSkill all go through
 * GetSkillType. Skill lists and star rows are read from the CharacterData table through
 * DataManager. CheckConditionalModifiers gathers the entities that each condition looks at through
 * GetConditionalModifierTarget, which shares AddAll with GetAllCharactersAndSupporters.
 * ApplyAbility ends the path: it pushes effects to the battle or attaches a lasting ability to the
 * target.
 */
using System.Globalization;

namespace Zorv.Battles;

/// <summary>What skill slots mean, which skills a character has, and how a skill's abilities reach their targets.</summary>
public static partial class SkillService
{
    /// <summary>
    /// Matches the 01 to 10 ranges of the Ex and Public behaviours that From lists. The range
    /// patterns name their bounds themselves, so a change here must go along with them.
    /// </summary>
    private const int SlotsPerKind = 10;
    /// <summary>
    /// IsOpen treats this group id like a null or empty one: the skill is closed whatever the stars
    /// say.
    /// </summary>
    internal const string NoSkill = "Empty";

    /// <summary>Fills a place in a character's skill lists.</summary>
    public const string EmptySlot = "EmptySkill";

    // Slots, their kinds, and the behaviours that use them.

    public static SkillType GetSkillType(SkillSlot skillSlot) => skillSlot switch
    {
        >= SkillSlot.NormalAttack01 and <= SkillSlot.NormalAttack10 => SkillType.Normal,
        >= SkillSlot.ExSkill01 and <= SkillSlot.ExSkill10 => SkillType.Ex,
        >= SkillSlot.Passive01 and <= SkillSlot.Passive10 => SkillType.Passive,
        >= SkillSlot.ExtraPassive01 and <= SkillSlot.ExtraPassive10 => SkillType.ExtraPassive,
        >= SkillSlot.LeaderSkill01 and <= SkillSlot.LeaderSkill10 => SkillType.Leader,
        >= SkillSlot.PublicSkill01 and <= SkillSlot.PublicSkill10 => SkillType.Public,
        SkillSlot.GroupBuff01 => SkillType.GroupBuff,
        SkillSlot.HexaBuff01 => SkillType.HexaBuff,
        >= SkillSlot.EventBuff01 and <= SkillSlot.EventBuff03 => SkillType.EventBuff,
        >= SkillSlot.GroundPassive01 and <= SkillSlot.GroundPassive10 => SkillType.TimeAttackGeasPassive,
        _ => SkillType.None,
    };

    /// <summary>
    /// Goes by way of the slot, so a behaviour that uses no skill becomes SkillSlot.None and then
    /// SkillType.None.
    /// </summary>
    public static SkillType GetSkillType(BehaviorType behavior) => GetSkillType(FindSkillSlot(behavior));

    /// <summary>
    /// From NormalAttack01 to UseExSkill10 both enums must carry the same numbers, as the value is
    /// simply cast. Public skills are numbered apart and move by their distance from the first:
    /// UsePublicSkill03 is 2 past UsePublicSkill01 and so gives PublicSkill03.
    /// </summary>
    public static SkillSlot FindSkillSlot(BehaviorType behaviorType) => behaviorType switch
    {
        >= BehaviorType.NormalAttack01 and <= BehaviorType.UseExSkill10 => (SkillSlot)behaviorType,
        >= BehaviorType.UsePublicSkill01 and <= BehaviorType.UsePublicSkill10 =>
            SkillSlot.PublicSkill01 + (behaviorType - BehaviorType.UsePublicSkill01),
        _ => SkillSlot.None,
    };

    /// <summary>
    /// The inverse of FindSkillSlot, with the same cast and the same shift. A range changed in one
    /// must be changed in the other, or a slot will not survive the round trip. Passive and leader
    /// slots have no behaviour and give None.
    /// </summary>
    public static BehaviorType FindBehaviorType(SkillSlot skillSlot) => skillSlot switch
    {
        >= SkillSlot.NormalAttack01 and <= SkillSlot.ExSkill10 => (BehaviorType)skillSlot,
        >= SkillSlot.PublicSkill01 and <= SkillSlot.PublicSkill10 => BehaviorType.UsePublicSkill01 + (skillSlot - SkillSlot.PublicSkill01),
        _ => BehaviorType.None,
    };

    /// <summary>Only of the kinds that are used on order.</summary>
    public static IList<BehaviorType>? GetBehaviors(SkillType type) => type switch
    {
        SkillType.Ex => From(BehaviorType.UseExSkill01),
        SkillType.Public => From(BehaviorType.UsePublicSkill01),
        _ => null,
    };

    /// <summary>
    /// Counts up from the first behaviour, so the ten must be numbered without gaps. Each call
    /// builds a new list, which the caller may change without touching anyone else's.
    /// </summary>
    private static List<BehaviorType> From(BehaviorType first)
    {
        var behaviors = new List<BehaviorType>(SlotsPerKind);
        for (var i = 0; i < SlotsPerKind; i++)
            behaviors.Add(first + i);
        return behaviors;
    }

    /// <summary>
    /// Normal attacks and the group, hexa, event and ground buffs stay at their level.
    /// </summary>
    public static bool CanLevelUp(SkillType skillTypes) =>
        skillTypes is SkillType.Ex or SkillType.Passive or SkillType.Leader or SkillType.ExtraPassive or SkillType.Public;

    public static bool IsNormalAttackSkill(SkillSlot slot) => GetSkillType(slot) == SkillType.Normal;

    public static bool IsExSkill(SkillSlot slot) => GetSkillType(slot) == SkillType.Ex;

    public static bool IsPassiveSkill(SkillSlot slot) => GetSkillType(slot) == SkillType.Passive;

    public static bool IsExtraPassiveSkill(SkillSlot slot) => GetSkillType(slot) == SkillType.ExtraPassive;

    public static bool IsLeaderSkill(SkillSlot slot) => GetSkillType(slot) == SkillType.Leader;

    public static bool IsPublicSkill(SkillSlot slot) => GetSkillType(slot) == SkillType.Public;

    /// <summary>Only three of the ten are in use.</summary>
    public static bool IsSupportSkill(SkillSlot slot) => slot is SkillSlot.Support01 or SkillSlot.Support02 or SkillSlot.Support03;

    /// <summary>
    /// Relies on the group, hexa and event buff slots standing next to each other in the enum; a
    /// slot numbered between them would count as manual too.
    /// </summary>
    public static bool IsManualSkill(SkillSlot slot) => slot is >= SkillSlot.GroupBuff01 and <= SkillSlot.EventBuff03;

    /// <summary>
    /// Both None tests are needed: two missing slots share SkillType.None and would otherwise pass
    /// as the same kind. The numbers within a kind don't matter, so ExSkill01 equals ExSkill04
    /// here.
    /// </summary>
    public static bool IsSkillTypeEquals(SkillSlot lhs, SkillSlot rhs) =>
        lhs != SkillSlot.None && rhs != SkillSlot.None && GetSkillType(lhs) == GetSkillType(rhs);

    public static bool IsChannelAndTypeEquals(LogicEffect lhs, LogicEffect rhs) =>
        lhs.Channel == rhs.Channel && IsSkillTypeEquals(lhs.SkillSlot, rhs.SkillSlot);

    /// <summary>
    /// These three events come from time or from the start itself, so there is no entity that set
    /// them off; every other event needs one.
    /// </summary>
    public static bool RequireTriggerSource(PassiveTriggerEvent triggerEvent) =>
        triggerEvent is not (PassiveTriggerEvent.Immediate or PassiveTriggerEvent.Battle_Polling or PassiveTriggerEvent.Battle_Periodic);

    // Which skills a character has.

    /// <summary>Stars open skills. Where a weapon or gear has replaced one, the original decides.</summary>
    public static bool IsOpen(long characterId, int grade, string? groupId, SkillSlot slot, string? originalGroupId)
    {
        if (string.IsNullOrEmpty(groupId) || groupId == NoSkill)
            return false;
        // The first three normal attacks need no stars, and neither does any skill of a character
        // without a transcendence row. This test must come after the one for empty ids, or an
        // empty attack slot would count as open.
        if (slot is >= SkillSlot.NormalAttack01 and <= SkillSlot.NormalAttack03
            || !DataManager.Need<CharacterData>().TryGetTranscendence(characterId, out var row))
            return true;
        // The star rows are searched for the original id, because a replacement's own id need not
        // be listed there. Without a replacement the caller may pass null, and the current id is
        // used.
        var original = originalGroupId ?? groupId;
        // Each star opens the entry at its place: at grade 3 the entries 0, 1 and 2 are compared,
        // and a skill at place 3 stays closed. The smaller bound keeps a grade above the list's
        // length from reading past its end, and grade 0 opens nothing.
        for (var i = 0; i < Math.Min(grade, row.SkillGroupIdALength); i++)
            if (row.SkillGroupIdA(i) == original)
                return true;
        // The second column is read by the same rule; a match in either one is enough.
        for (var i = 0; i < Math.Min(grade, row.SkillGroupIdBLength); i++)
            if (row.SkillGroupIdB(i) == original)
                return true;
        return false;
    }

    public static string GetSkillStringId(SkillSlot skillSlot, long characterId)
    {
        // Asks for the list with zeros and false for the other keys, so the answer doesn't depend
        // on a character's present weapon, gear or form.
        var row = DataManager.Need<CharacterData>().GetCharacterSkillListData(characterId, 0, 0, false);
        if (row.IsEmpty)
            return "";
        // Pairs the group list of the slot's kind with the first slot of that kind, so that their
        // difference is an index. A kind without a list gets an empty one and its own slot as the
        // first, which makes the index 0 and the result an empty string.
        var (groups, first) = GetSkillType(skillSlot) switch
        {
            SkillType.Normal => (row.GetNormalSkillGroupIdArray(), SkillSlot.NormalAttack01),
            SkillType.Ex => (row.GetExSkillGroupIdArray(), SkillSlot.ExSkill01),
            SkillType.Passive => (row.GetPassiveSkillGroupIdArray(), SkillSlot.Passive01),
            SkillType.ExtraPassive => (row.GetExtraPassiveSkillGroupIdArray(), SkillSlot.ExtraPassive01),
            SkillType.Leader => (row.GetLeaderSkillGroupIdArray(), SkillSlot.LeaderSkill01),
            SkillType.Public => (row.GetPublicSkillGroupIdArray(), SkillSlot.PublicSkill01),
            _ => ([], skillSlot),
        };
        // Passive03 gives index 2: with three groups that is the last one, with two it is out of
        // range and the answer is an empty string rather than an exception.
        return skillSlot - first < groups.Length ? groups[skillSlot - first] : "";
    }

    /// <summary>
    /// Looks the other way, from group id to slot. The lists are searched in this order and the
    /// first match wins, so an id found in both the Ex and the passive list counts as Ex. Normal
    /// and leader skills aren't searched and give None.
    /// </summary>
    public static SkillSlot GetSkillSlot(CharacterSkillListExcel excel, string skillGroupId)
    {
        return Find(excel.GetExSkillGroupIdArray(), SkillSlot.ExSkill01)
            ?? Find(excel.GetPublicSkillGroupIdArray(), SkillSlot.PublicSkill01)
            ?? Find(excel.GetPassiveSkillGroupIdArray(), SkillSlot.Passive01)
            ?? Find(excel.GetExtraPassiveSkillGroupIdArray(), SkillSlot.ExtraPassive01) ?? SkillSlot.None;

        // IndexOf returns -1 for a missing id; that becomes null, which lets the chain of ?? go on
        // to the next list.
        SkillSlot? Find(string[] groups, SkillSlot first) => Array.IndexOf(groups, skillGroupId) is var i and >= 0 ? first + i : null;
    }

    public static AutoUseCheck? CreateAutoUseCheck(Battle battle, BattleEntity owner, NewSkillActionData skillActionData, int skillLevel,
        bool isUsePlayerCoolTime, bool isNPC) =>
        AutoUseCheckFactory.Create(new AutoUseContext(battle, owner, skillActionData, skillLevel, isUsePlayerCoolTime, isNPC));

    // Conditions of abilities.

    /// <summary>Modifiers that only change damage don't count here.</summary>
    public static bool CheckConditionalModifiers(Battle battle, BattleEntity? executer, BattleEntity? target,
        IList<AbilityModifier>? modifiers)
    {
        // All conditions must hold, and the first that fails ends the check. A null or empty list
        // passes. Each condition gets its own list of entities, chosen by its CheckTarget.
        for (var i = 0; i < (modifiers?.Count ?? 0); i++)
            if (modifiers![i] is ConditionalModifier condition
                && !condition.IsSuccess(battle, executer!, target,
                    GetConditionalModifierTarget(battle, executer, target, condition.CheckTarget)))
                return false;
        return true;
    }

    /// <summary>
    /// Allocates a list for each call, so the result may be kept; the overload that takes a list
    /// overwrites it on the next use.
    /// </summary>
    public static List<BattleEntity>? GetConditionalModifierTarget(Battle battle, BattleEntity? executer, BattleEntity? target,
        ModifierCheckTarget checkTarget) =>
        GetConditionalModifierTarget(battle, executer, target, checkTarget, []);

    /// <summary>Fills the caller's list, for checks that ask frame after frame.</summary>
    public static List<BattleEntity>? GetConditionalModifierTarget(Battle battle, BattleEntity? executer, BattleEntity? target,
        ModifierCheckTarget checkTarget, List<BattleEntity> found)
    {
        // Cleared before anything can return, so the caller's list holds no entities of an earlier
        // check even when the result is null.
        found.Clear();
        // Everything but Target is centred on the executer, and "ally" and "enemy" are read from
        // the centre's group. A missing centre gives null, which differs from an empty list: there
        // was nobody to ask about.
        if ((checkTarget == ModifierCheckTarget.Target ? target : executer) is not BattleEntity center)
            return null;
        switch (checkTarget)
        {
            case ModifierCheckTarget.Caster or ModifierCheckTarget.Target:
                found.Add(center);
                return found;
            case ModifierCheckTarget.CasterAlly:
                AddAll(battle.FindGroup(center.GroupTag), found);
                return found;
            case ModifierCheckTarget.CasterEnemy:
                AddAll(battle.FindOppositeGroup(center.GroupTag), found);
                return found;
            case ModifierCheckTarget.All:
                AddAll(battle.FindGroup(center.GroupTag), found);
                AddAll(battle.FindOppositeGroup(center.GroupTag), found);
                return found;
            case ModifierCheckTarget.CasterAllyExceptCaster:
                // The group normally contains the caster, so it is added whole and the caster
                // taken out again. Remove does nothing if the caster wasn't in it, for example
                // because it is no longer among the living.
                AddAll(battle.FindGroup(center.GroupTag), found);
                found.Remove(center);
                return found;
            default:
                return null;
        }
    }

    /// <summary>
    /// Despite the name, characters come from AliveCharacters, so the fallen are missing. A null
    /// group gives an empty list, not null.
    /// </summary>
    public static List<BattleEntity> GetAllCharactersAndSupporters(Battle battle, CharacterGroup? characterGroup)
    {
        var all = new List<BattleEntity>();
        AddAll(characterGroup, all);
        return all;
    }

    /// <summary>Supporters first.</summary>
    private static void AddAll(CharacterGroup? group, List<BattleEntity> found)
    {
        if (group is null)
            return;
        foreach (var supporter in group.Supporters)
            found.Add(supporter);
        foreach (var character in group.AliveCharacters)
            found.Add(character);
    }

    // What an ability does.

    public static void ApplyAbility(Battle battle, BattleEntity executer, BattleEntity? target, BattleEntity? originalTarget, int skillId,
        SkillSlot skillSlot, int extraCostUsed, string skillEntityName, SkillAbilityValue? ability, Vec2 hitPosition, Vec2 bulletPosition,
        Vec2 bulletDirection, Entity? bulletEntity, long damageDistributeRate)
    {
        // A null ability, or a lasting one without a target, matches no case and does nothing.
        // One-time effects are still created without a target.
        switch (ability)
        {
            case OneTimeAbilityValue once:
                // One source describes the hit for all effects of this ability, so it is built
                // once before the loop.
                var source = new EffectSource(executer, target, originalTarget, skillEntityName, skillId, skillSlot, extraCostUsed,
                    hitPosition, bulletPosition, bulletDirection, bulletEntity);
                foreach (var value in once.LogicEffectValues)
                {
                    if (LogicEffectFactory.CreateFromValue(value, source) is not LogicEffect effect)
                        continue;
                    // Must run before Push: it works the share of damage and the modifiers into
                    // the effect, which the battle then receives with its delay.
                    LogicEffectFactory.PostProcess(battle, effect, new BasisPoint(damageDistributeRate), once.Modifiers, BasisPoint.One);
                    battle.Push(effect, once.StartDelay, once.Modifiers);
                }
                break;
            case DotAbilityValue overTime when target is not null:
                target.Attach(battle, new DotAbility(overTime, executer, target, originalTarget, skillEntityName, skillId,
                    damageDistributeRate, hitPosition, bulletPosition, bulletDirection, bulletEntity, skillSlot, extraCostUsed),
                    overTime.Modifiers);
                break;
        }
    }

    /// <summary>How long the effect lasts, for the listeners of its hit. 0 for what has no end in frames.</summary>
    public static int GetDurationFrame(LogicEffect? effect) => effect switch
    {
        StatChangeEffect { EndCondition: EndCondition.Duration } change =>
            int.Parse(change.EndConditionArgumentFirst, NumberStyles.Integer, CultureInfo.InvariantCulture) is var frames and not -1
            ? Math.Max(1, frames) : int.MaxValue,
        DummyEffect { EndCondition: EndCondition.Duration } marker => marker.EndConditionArgument,
        FormConversionEffect { FormConversionEndCondition: LogicEffectEndCondition.Duration } conversion => conversion.EndConditionArgument,
        StatusAddEffect status => status.DurationFrame,
        _ => 0,
    };

    /// <summary>
    /// Debuffs that run for a set time. The property pattern also answers false for null.
    /// </summary>
    public static bool IsSyncDebuffTarget(StatChangeEffect? effect) =>
        effect is { EndCondition: EndCondition.Duration, Category: LogicEffectCategory.Debuff };

    // For the guides that show a skill's reach.

    public static long GetLevelEntityRange(NewSkillActionData actionData, LevelSkillEntityData? entityData) =>
        entityData is LevelAreaEntityData ? long.MaxValue : actionData.Range;

    /// <summary>
    /// The angle comes from the action whatever the entity is, unlike the range, which has no limit
    /// for level areas.
    /// </summary>
    public static long GetLevelEntityAngle(NewSkillActionData actionData, LevelSkillEntityData? entityData) => actionData.Angle;

    public static long GetLevelEntityMinRange(NewSkillActionData actionData, LevelSkillEntityData? entityData) => 0;

    /// <summary>Levels count from 1; the last entry serves all above it.</summary>
    public static T? GetValueByLevel<T>(IList<T>? list, int level) =>
        list is not { Count: > 0 } ? default : list[Math.Min(level, list.Count) - 1];
}
