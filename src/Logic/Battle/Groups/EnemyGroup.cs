/*
 * Moves supporters between Supporters and removedSupporters as their AI group loses or regains its
 * fighters. Each death or spawn leads to ReCheckSupporterOfAIGroup, which looks the entity up and
 * then handles the supporters that share its AI group. A supporter sits in one of the two lists at
 * a time, so a repeated check changes nothing.
 */
namespace Zorv.Battles;

/// <summary>The stage's side. Its supporters stay in play only while their AI group has a fighter left.</summary>
public sealed class EnemyGroup : CharacterGroup
{
    private readonly List<SupportActor> removedSupporters = [];

    public EnemyGroup(Battle battle, TeamSetting teamSetting, int groundNodeLength) : base(battle, teamSetting, groundNodeLength)
    {
        battle.CharacterDied += (_, e) => ReCheckSupporterOfAIGroup(e.TargetId);
        battle.BattleEntitySpawned += (_, e) => ReCheckSupporterOfAIGroup(e.EntityId);
    }

    public override bool CanUseAutoSkill() => true;

    protected override SkillCardManager CreateSkillCardManager(Character character) => new EnemySkillCardManager(BattleCache, this);

    protected override SkillCardManager CreateSkillCardManager(SupportActor supporter) => new EnemySkillCardManager(BattleCache, this);

    private void ReCheckSupporterOfAIGroup(EntityId entityId)
    {
        // Without supporters in either list there is nothing to move. Entities that aren't
        // characters, or carry another side's tag, are ignored.
        if (Supporters.Count + removedSupporters.Count == 0 || FindCharacter(entityId) is not Character character
            || character.GroupTag != GroupTag)
            return;
        if (HasFighter(character.AIGroupId))
            BringBackSupporters(character.AIGroupId);
        else
            TakeOutSupporters(character.AIGroupId);
    }

    private bool HasFighter(int aiGroupId)
    {
        // Vehicles and summoned characters don't count, so a group left with just those loses its
        // supporters.
        foreach (var character in AliveCharacters)
            if (character.AIGroupId == aiGroupId
                && character.TacticEntityType is not (TacticEntityType.Vehicle or TacticEntityType.Summoned))
                return true;
        return false;
    }

    private void BringBackSupporters(int aiGroupId)
    {
        for (var i = 0; i < removedSupporters.Count; i++)
        {
            var supporter = removedSupporters[i];
            if (supporter.AIGroupId != aiGroupId)
                continue;
            // The next entry slides into the freed place; stepping i back lets the loop's i++ land
            // on it.
            removedSupporters.RemoveAt(i--);
            AddSupporter(BattleCache, supporter);
        }
    }

    private void TakeOutSupporters(int aiGroupId)
    {
        // Running backwards keeps the indices still to be visited valid after RemoveAt.
        for (var i = Supporters.Count - 1; i >= 0; i--)
        {
            var supporter = Supporters[i];
            if (supporter.AIGroupId != aiGroupId)
                continue;
            GetSkillCardManager(supporter.AIGroupId, supporter.TacticEntityType)?.RemoveSkillCard(supporter);
            Supporters.RemoveAt(i);
            removedSupporters.Add(supporter);
            // The supporter's passives are set up anew when she comes back.
            supporter.ClearPassiveOnDead(BattleCache);
        }
    }
}
