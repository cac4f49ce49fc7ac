/*
 * Holds three kinds of buffs for a battle and casts them through SkillService with Executer as the
 * source. The Init methods look a skill up by group name and level and store it; the Apply methods
 * go through the stored buffs and cast each of their abilities. Group and hexa buffs go to the
 * target that is passed in, while event buffs find their own targets by a rule. Casting does not
 * use a buff up, so each call applies the whole list again.
 */
namespace Zorv.Battles;

/// <summary>Buffs that the rules of a battle give to a whole side, cast in the name of its skill actor.</summary>
public sealed class ManualSkillProcessor(BattleEntity executer)
{
    private readonly List<ManualSkill> groupBuffs = [];
    private readonly List<ManualSkill> hexaBuffs = [];
    private readonly List<EventSkill> eventBuffs = [];

    public BattleEntity Executer { get; } = executer;

    public IReadOnlyList<ManualSkill> HexaBuffs => hexaBuffs;

    public void InitGroupBuff(string groupName, int level)
    {
        // A name and level without a definition add nothing, and no error is raised. The same name
        // given twice is stored twice and cast twice.
        if (Find(groupName, level) is ManualSkill buff)
            groupBuffs.Add(buff);
    }

    public void InitHexaBuff(string groupName, int level)
    {
        if (Find(groupName, level) is ManualSkill buff)
            hexaBuffs.Add(buff);
    }

    public void InitEventBuff(string groupName, TargetFindRule rule)
    {
        // Event buffs have no level of their own to pass, so level 1 is looked up.
        if (Find(groupName, 1) is ManualSkill buff)
            eventBuffs.Add(new EventSkill(buff, rule));
    }

    private static ManualSkill? Find(string groupName, int level) =>
        NewSkillDataRepository.Instance.FindManual(groupName, level) is ManualSkillData definition ? new ManualSkill(definition) : null;

    public void ApplyGroupBuff(Battle battle, BattleEntity target)
    {
        foreach (var buff in groupBuffs)
            Apply(battle, target, buff.SkillId, buff.GroupName, SkillSlot.GroupBuff01, buff.Abilities);
    }

    public void ApplyHexaBuff(Battle battle, BattleEntity target)
    {
        foreach (var buff in hexaBuffs)
            Apply(battle, target, buff.SkillId, buff.GroupName, SkillSlot.HexaBuff01, buff.Abilities);
    }

    public void ApplyEventBuff(Battle battle, BattleEntity finder)
    {
        // The rule is evaluated at the time of the call, from the finder's point of view. A null
        // result counts as no targets.
        foreach (var buff in eventBuffs)
            foreach (var target in finder.EntityTargetFinder.FindBuffTargets(battle, buff.CandidateRule, SkillSlot.None) ?? [])
                ApplyEventSkill(battle, target, buff);
    }

    /// <summary>
    /// Does nothing when any of the three is missing, so callers need not check first.
    /// </summary>
    public void ApplyEventSkill(Battle? battle, BattleEntity? target, EventSkill? eventSkill)
    {
        if (battle is not null && target is not null && eventSkill is not null)
            Apply(battle, target, eventSkill.SkillId, eventSkill.GroupName, SkillSlot.EventBuff01, eventSkill.Abilities);
    }

    private void Apply(Battle battle, BattleEntity target, int skillId, string groupName, SkillSlot slot,
        List<SkillAbilityValue>? abilities)
    {
        // A skill without abilities has a null list and casts nothing. The target is also passed
        // twice.
        foreach (var ability in abilities ?? [])
            SkillService.ApplyAbility(battle, Executer, target, target, skillId, slot, 0, groupName, ability, Vec2.Zero, Vec2.Zero,
                Vec2.Zero, null, 0);
    }
}
