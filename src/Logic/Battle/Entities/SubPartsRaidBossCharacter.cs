/*
 * Splits a raid boss into parts with hit points of their own, beside those of the body.
 * ApplyDamage charges each hit to the active part and to the body, and moves on to the next living
 * part when one breaks. ExSkillsPartsTable ties skills to parts, and the overrides that choose or
 * allow a skill ask IsSkillLost first. PartsHPs and CurrentActivePartIndex are shared by all of
 * this and must change together.
 */
namespace Zorv.Battles;

/// <summary>A boss of several parts, of which one at a time takes the hits, while the body always takes them too.</summary>
public sealed class SubPartsRaidBossCharacter : RaidBossCharacter
{
    private const int None = -1;

    /// <summary>
    /// Once true, SetSubPartsHP ignores every further call.
    /// </summary>
    private bool setSubPartsHPsFromServer;

    public SubPartsRaidBossCharacter(Battle battle, EntityId id, CharacterExcel characterExcel, BattleEntityStat characterStat,
        CharacterAIExcel aiPattern, long initialPhase)
        : base(battle, id, characterExcel, characterStat, aiPattern, initialPhase)
    {
        // Whole division drops the remainder: 1000 over 3 parts gives 333 each.
        for (var i = 0; i < characterExcel.SubPartsCount; i++)
            PartsHPs.Add(characterStat[StatType.MaxHP] / characterExcel.SubPartsCount);
        CurrentActivePartIndex = PartsHPs.Count > 0 ? 0 : None;
    }

    /// <summary>-1 when no part lives.</summary>
    public int CurrentActivePartIndex { get; private set; }

    public List<long> PartsHPs { get; private set; } = [];

    public OrderedDictionary<int, List<SkillSlot>> ExSkillsPartsTable { get; } = [];

    /// <summary>What the server keeps of an earlier fight stays; the boss's own orders can't change it any more.</summary>
    public void InitHitPoints(long damage, List<long> subPartsHPs)
    {
        // The flag comes second, or SetSubPartsHP would refuse these values too. The base
        // ApplyDamage is called so that the old damage lowers only the body, as the parts already
        // have their values.
        SetSubPartsHP(subPartsHPs);
        setSubPartsHPsFromServer = true;
        base.ApplyDamage(damage, null, FontType.Damage);
    }

    public void SetSubPartsHP(List<long> partsHPs)
    {
        if (setSubPartsHPsFromServer)
            return;
        // Copied, since ApplyDamage writes to the list and the caller's must not change. With 0,
        // 50 and 80 the active part becomes 1.
        PartsHPs = [.. partsHPs];
        if (PartsHPs.FindIndex(hp => hp > 0) is var alive and >= 0)
            CurrentActivePartIndex = alive;
    }

    public override long ApplyDamage(long damageGiven, BattleEntity? attacker, FontType hitResultType)
    {
        // The condition itself takes the damage from the part. What exceeds the part's hit points
        // isn't carried over: a hit of 500 on a part with 300 leaves it at -200, the next part
        // untouched, and the body loses the full 500.
        if (CurrentActivePartIndex == None || (PartsHPs[CurrentActivePartIndex] -= damageGiven) >= 1)
            return base.ApplyDamage(damageGiven, attacker, hitResultType);
        CurrentActivePartIndex = FindAlivePart(CurrentActivePartIndex + 1, PartsHPs.Count - 1);
        var result = base.ApplyDamage(damageGiven, attacker, hitResultType);
        // A hit that also kills the boss raises no trigger.
        if (!HasStatus(HeroStatus.Dead) && !HasStatus(HeroStatus.Dying))
            TriggerEventReceived(ExternalBTTrigger.DestroyParts, null);
        return result;
    }

    /// <summary>
    /// Looks at count parts from the given one, wrapping round at the end. With hit points 0, 50
    /// and 80, from 3 and count 2 it tests part 0, then returns 1.
    /// </summary>
    private int FindAlivePart(int from, int count)
    {
        for (var i = 0; i < count; i++)
            if (PartsHPs[(from + i) % PartsHPs.Count] >= 1)
                return (from + i) % PartsHPs.Count;
        return None;
    }

    protected override bool ProcessActivatePart()
    {
        if (PartsHPs.Count == 0)
            return false;
        // With all of them destroyed it moves two on.
        CurrentActivePartIndex = FindAlivePart(CurrentActivePartIndex + 1, PartsHPs.Count) is var part and not None ? part
            : (CurrentActivePartIndex + 2) % PartsHPs.Count;
        return true;
    }

    protected override bool ProcessConnectExSkillToParts(int partIndex, List<SkillSlot> skillSlots)
    {
        ExSkillsPartsTable[partIndex] = skillSlots;
        return true;
    }

    /// <summary>
    /// If the wanted part is destroyed, the next living one takes its place. The slot is turned
    /// into an index because the called method adds ExSkill01 back.
    /// </summary>
    protected override bool ProcessAlivePartsUseExSkill(int partIndex)
    {
        if (CurrentActivePartIndex == None || FindAlivePart(partIndex, PartsHPs.Count) is var part && part == None
            || !ExSkillsPartsTable.TryGetValue(part, out var slots) || slots.Count == 0)
            return false;
        return ProcessExternalBehaviorUseSelectSkill(slots[BattleCache.PseudoRandom.Next(0, slots.Count)] - SkillSlot.ExSkill01);
    }

    // A skill that belongs to destroyed parts only is never used.

    private bool IsSkillLost(SkillSlot slot)
    {
        // A slot that no part lists is never lost.
        var isLost = false;
        foreach (var (part, slots) in ExSkillsPartsTable)
        {
            if (!slots.Contains(slot))
                continue;
            if (PartsHPs[part] >= 0)
                return false;
            isLost = true;
        }
        return isLost;
    }

    protected override bool CheckAndSetSkillCommandToCurTargetInfo() =>
        !(CurrentSkillCommandInfo is SkillCommandInfo command && IsSkillLost(command.SkillToUse))
        && base.CheckAndSetSkillCommandToCurTargetInfo();

    public override bool ProcessExternalBehaviorUseSelectSkill(int skillIndex) =>
        !IsSkillLost(SkillSlot.ExSkill01 + skillIndex) && base.ProcessExternalBehaviorUseSelectSkill(skillIndex);

    public override bool CanUseAutoTargetingSkill(SkillSlot slot) => !IsSkillLost(slot) && base.CanUseAutoTargetingSkill(slot);

    public override bool CanUseAutoSkill(SkillCard skillCard) => !IsSkillLost(skillCard.SkillSlot) && base.CanUseAutoSkill(skillCard);
}
