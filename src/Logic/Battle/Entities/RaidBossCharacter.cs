namespace Zorv.Battles;

public class RaidBossCharacter : Character
{
    public RaidBossCharacter(Battle battle, EntityId id, CharacterExcel characterExcel, BattleEntityStat characterStat,
        CharacterAIExcel aiPattern, long initialPhase)
        : base(id, characterExcel, characterStat, aiPattern, default, default)
    {
        BattleCache = battle;
        AIPhase = AIPhaseToChange = initialPhase;
    }

    public override HeroSummaryDetailFlag SummaryDetail => HeroSummaryDetailFlag.All;

    /// <summary>A fallen boss goes on deciding: its last phase may need it.</summary>
    protected override BehaviorNode BuildDefaultBehaviorTree() => new Selector(
        new Conditional(CheckAndSetAppearOn),
        new Conditional(CheckAndSetForceIdle),
        new Conditional(IsRunningExSkillAction),
        new Conditional(IsRunningPublicSkillAction),
        new Conditional(CheckAndChangePhase),
        new Conditional(CheckAndMoveToWorldPosition),
        new Conditional(() => IsRunningAction(BehaviorType.MoveToFormationBeacon)),
        CombatBranch(),
        IdleBranch());
}

/// <summary>A boss of several parts, of which one at a time takes the hits, while the body always takes them too.</summary>
public sealed class SubPartsRaidBossCharacter : RaidBossCharacter
{
    private const int None = -1;

    private bool setSubPartsHPsFromServer;

    public SubPartsRaidBossCharacter(Battle battle, EntityId id, CharacterExcel characterExcel, BattleEntityStat characterStat,
        CharacterAIExcel aiPattern, long initialPhase)
        : base(battle, id, characterExcel, characterStat, aiPattern, initialPhase)
    {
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
        SetSubPartsHP(subPartsHPs);
        setSubPartsHPsFromServer = true;
        base.ApplyDamage(damage, null, FontType.Damage);
    }

    public void SetSubPartsHP(List<long> partsHPs)
    {
        if (setSubPartsHPsFromServer)
            return;
        PartsHPs = [.. partsHPs];
        if (PartsHPs.FindIndex(hp => hp > 0) is var alive and >= 0)
            CurrentActivePartIndex = alive;
    }

    public override long ApplyDamage(long damageGiven, BattleEntity? attacker, FontType hitResultType)
    {
        if (CurrentActivePartIndex == None || (PartsHPs[CurrentActivePartIndex] -= damageGiven) >= 1)
            return base.ApplyDamage(damageGiven, attacker, hitResultType);
        CurrentActivePartIndex = FindAlivePart(CurrentActivePartIndex + 1, PartsHPs.Count - 1);
        var result = base.ApplyDamage(damageGiven, attacker, hitResultType);
        if (!HasStatus(HeroStatus.Dead) && !HasStatus(HeroStatus.Dying))
            TriggerEventReceived(ExternalBTTrigger.DestroyParts, null);
        return result;
    }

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

/// <summary>Stands for several others that fight as one boss: what hits them hits it.</summary>
public sealed class DummyRaidBossCharacter(Battle battle, EntityId id, CharacterExcel characterExcel, BattleEntityStat characterStat,
    CharacterAIExcel aiPattern, long initialPhase)
    : RaidBossCharacter(battle, id, characterExcel, characterStat, aiPattern, initialPhase)
{
    /// <summary>In the order in which they were connected.</summary>
    public List<Character> ConnectedCharacters { get; } = [];

    protected override bool HearsOthers => true;

    protected override bool ProcessExternalBehaviorConnectCharacterToDummy(long characterId)
    {
        foreach (var character in BattleCache.AllActiveCharacters)
            if (character.CharacterId == characterId)
            {
                ConnectedCharacters.Add(character);
                return true;
            }
        return false;
    }

    protected override void HandleDamageProcessedEvent(object? sender, DamageResultEventArgs e)
    {
        if (HitPoint < 1 || e.Damage <= 0 || !ConnectedCharacters.Exists(character => character.EntityId == e.TargetId))
            return;
        TriggerEventReceived(ExternalBTTrigger.HPUnder, null);
        ApplyDamage(e.Damage, e.Attacker, e.HitResult);
    }

    /// <summary>Each of them uses the first skill that it can, beginning at a random one.</summary>
    protected override bool ProcessExternalBehaviorAllUseSelectExSkill()
    {
        foreach (var character in ConnectedCharacters)
        {
            var cards = character.CharacterGroup.GetSkillCardManager(character.AIGroupId, character.TacticEntityType)?.Deck
                .FindAll(card => card.OwnerEntityId == character.EntityId);
            if (cards is not { Count: > 0 })
                continue;
            var start = BattleCache.PseudoRandom.Next(0, cards.Count);
            for (var i = 0; i < cards.Count; i++)
                if (TryUse(character, cards[(start + i) % cards.Count]))
                    break;
        }
        return true;
    }

    private bool TryUse(Character character, SkillCard card)
    {
        if (!character.CanUseAutoSkill(card)
            || character.SkillProcessor.FindSkillAction(card.SkillSlot, character.IsFormConversed) is not NewSkillAction action
            || SyncUseSkillGroup.FindTargets(character, BattleCache, action, character.FindPrimaryTargetingRule(card.SkillSlot),
                card.SkillSlot, Direction)
                is not { Count: > 0 } targets)
            return false;
        character.SetSkillCommand(targets[0], default, default, card.SkillSlot, true, 0);
        return true;
    }
}
