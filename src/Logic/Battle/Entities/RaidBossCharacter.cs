namespace Zorv.Battles;

public class RaidBossCharacter : Character
{
    public RaidBossCharacter(Battle battle, EntityId id, CharacterExcel characterExcel, BattleEntityStat characterStat,
        CharacterAIExcel aiPattern, long initialPhase)
        : base(id, characterExcel, characterStat, aiPattern, default, default)
    {
        BattleCache = battle;
        // Both start at the same value, so the boss begins in initialPhase instead of on the way
        // to it.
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

/// <summary>Stands for several others that fight as one boss: what hits them hits it.</summary>
public sealed class DummyRaidBossCharacter(Battle battle, EntityId id, CharacterExcel characterExcel, BattleEntityStat characterStat,
    CharacterAIExcel aiPattern, long initialPhase)
    : RaidBossCharacter(battle, id, characterExcel, characterStat, aiPattern, initialPhase)
{
    /// <summary>In the order in which they were connected.</summary>
    public List<Character> ConnectedCharacters { get; } = [];

    /// <summary>
    /// HandleDamageProcessedEvent looks for hits on other characters, so it depends on hearing of
    /// them.
    /// </summary>
    protected override bool HearsOthers => true;

    /// <summary>
    /// Connects just the first active character with this id, and returns false when none is active
    /// yet.
    /// </summary>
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
        // A hit of 500 on a connected character costs this one 500 too, with the same attacker and
        // hit result; nothing happens once its own hit points are below 1.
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
            // The deck is searched by owner, and a group without a card manager gives null, which
            // skips the character.
            var cards = character.CharacterGroup.GetSkillCardManager(character.AIGroupId, character.TacticEntityType)?.Deck
                .FindAll(card => card.OwnerEntityId == character.EntityId);
            if (cards is not { Count: > 0 })
                continue;
            // One number is drawn for each character with cards. With 3 cards and a start of 2
            // they are tried in the order 2, 0, 1.
            var start = BattleCache.PseudoRandom.Next(0, cards.Count);
            for (var i = 0; i < cards.Count; i++)
                if (TryUse(character, cards[(start + i) % cards.Count]))
                    break;
        }
        // True even if no character found a skill to use.
        return true;
    }

    /// <summary>
    /// The tests run from usable card to known action to targets found, and the first failure lets
    /// the caller try the next card. Targets are sought in the direction this boss faces, not the
    /// character.
    /// </summary>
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
