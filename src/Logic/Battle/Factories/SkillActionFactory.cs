/*
 * Builds the actions and passives that EntityFactory registers on an entity, and decides whether a
 * hero's skill is open. The type of a definition selects the class of an active skill; a passive
 * needs both its definition and its table row, which supplies the cool times. Null is the usual
 * answer for a skill that is locked, unknown or of another kind, and callers then register
 * nothing.
 */
namespace Zorv.Battles;

/// <summary>Turns skill definitions into what an entity does, and what it does by itself.</summary>
public static class SkillActionFactory
{
    /// <summary>None for definitions that are neither normal attacks nor played along a timeline.</summary>
    public static NewSkillAction? CreateActive(BattleEntity entity, BehaviorType behavior, SkillSlot skillSlot, int level,
        NewSkillActionData actionData)
    {
        ArgumentNullException.ThrowIfNull(actionData);
        // The arm for IsWeaponMountAfterSkill has to stand before the general timeline arm, which
        // would match the same data. A normal attack for anything but a Character throws instead
        // of giving null.
        return actionData switch
        {
            NormalAttackSkillActionData attack => new NewNormalAttackAction(entity as Character
                ?? throw new ArgumentException($"Only a character can use the normal attack '{attack.GroupName}'.", nameof(entity)),
                behavior, skillSlot, level, attack),
            TimelineSkillActionData { IsWeaponMountAfterSkill: true } timeline =>
                new WeaponMountSkillAction(entity, behavior, skillSlot, level, timeline),
            TimelineSkillActionData timeline => new TimelineSkillAction(entity, behavior, skillSlot, level, timeline),
            _ => null,
        };
    }

    /// <summary>At the level that the hero has it; none while it is locked.</summary>
    public static PassiveSkill? CreatePassiveSkill(long characterId, BattleEntity entity, HeroSetting setting, string? passiveGroupId,
        SkillSlot skillSlot, bool isPlayerCoolTime, bool isNPC) => IsOpen(characterId, setting, passiveGroupId, skillSlot)
        ? CreatePassiveSKill(entity, passiveGroupId, setting.GetSkillLevel(skillSlot), skillSlot, isPlayerCoolTime, isNPC)
        : null;

    /// <summary>A skill that gear or the weapon has put in another's place is open when that one is.</summary>
    internal static bool IsOpen(long characterId, HeroSetting setting, string? groupId, SkillSlot skillSlot)
    {
        if (string.IsNullOrEmpty(groupId))
            return false;
        // Gear is asked first. If it returns the same id, it has replaced nothing, and the weapon
        // is asked. When gear has put "A2" in the place of "A", the original is "A" and the weapon
        // is not consulted.
        var original = setting.GearSetting.GetOriginalSkillGroupId(groupId);
        if (original == groupId)
            original = setting.WeaponSetting.GetOriginalSkillGroupId(groupId);
        return SkillService.IsOpen(characterId, setting.Grade, groupId, skillSlot, original);
    }

    /// <summary>
    /// Checks no lock; that is up to the caller. Of the three pairs of cool times, the NPC's takes
    /// precedence: isPlayerCoolTime matters only when isNPC is false, and the enemy's pair is used
    /// when both are false.
    /// </summary>
    public static PassiveSkill? CreatePassiveSKill(BattleEntity entity, string? passiveGroupId, int passiveSkillLevel, SkillSlot skillSlot,
        bool isPlayerCoolTime, bool isNPC)
    {
        if (string.IsNullOrEmpty(passiveGroupId)
            || NewSkillDataRepository.Instance.FindPassive(passiveGroupId, passiveSkillLevel) is not PassiveSkillData passive)
            return null;
        // The definition says what the passive does, this row how often. An empty row means no
        // passive, even though the definition was found.
        var row = DataManager.Need<SkillData>().GetData(passiveGroupId, passiveSkillLevel);
        if (row.IsEmpty)
            return null;
        (long, long) coolTimes = isNPC ? (row.NPCStartCoolTime, row.NPCCoolTime)
            : isPlayerCoolTime ? (row.StartCoolTime, row.CoolTime)
            : (row.EnemyStartCoolTime, row.EnemyCoolTime);
        return new PassiveSkill(entity, passiveSkillLevel, passive, coolTimes, skillSlot);
    }

    /// <summary>
    /// Like the creators above, it may return null, so callers must check the result.
    /// </summary>
    public static PassiveExecution? CreatePassiveExecution(BattleEntity owner, BattleEntity? triggerSource, PassiveSkill passiveSkill) =>
        PassiveExecutionFactory.Create(owner, triggerSource, passiveSkill);
}
