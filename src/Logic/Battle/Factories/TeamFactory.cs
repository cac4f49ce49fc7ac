/*
 * Builds the player's group in full and the enemy's as a group still without members.
 * CreatePlayerGroup makes starters, skill actor and supporters through EntityFactory, hands them
 * to the group step by step and changes the stats last. The two public methods for stats share one
 * private helper, which feeds the effects to the StatProcessor of the group's active characters.
 */
using System.Globalization;

namespace Zorv.Battles;

/// <summary>Builds the two sides of a battle.</summary>
public static class TeamFactory
{
    public static PlayerGroup CreatePlayerGroup(Battle battle, TeamSetting teamSetting)
    {
        ArgumentNullException.ThrowIfNull(teamSetting);
        ArgumentNullException.ThrowIfNull(battle);
        var group = new PlayerGroup(battle, teamSetting, battle.GroundGridNodeLength);
        var starters = new List<Character>(teamSetting.Starters.Count);
        foreach (var hero in teamSetting.Starters)
        {
            var character = EntityFactory.CreateCharacter(battle, hero, teamSetting.GroundPassives,
                hero.ServerId == teamSetting.LeaderCharacterServerId, true, teamSetting.GroupTag == GroupTag.Group01, 0);
            starters.Add(character);
            character.EnableDying();
            // The number is read after the character was added, so it counts from 1: the first
            // starter gets "Player_condition_1" and "Player_command_1" besides the common names.
            var number = starters.Count.ToString(CultureInfo.InvariantCulture);
            character.InitConditionCommand(["Player_condition", "Player_condition_" + number],
                ["Player_command", "Player_command_" + number]);
        }
        group.InitCharacters(starters);
        // A team without a skill group still gets a skill actor, with level -1.
        var hasSkill = !string.IsNullOrEmpty(teamSetting.TSSSkillGroupId);
        group.RegisterSkillActor(EntityFactory.CreateSkillActor(battle, teamSetting.GroupTag, hasSkill ? teamSetting.TSSSkillGroupId : "",
            hasSkill ? teamSetting.TSSSkillLevel : -1));
        group.InitSupporters(teamSetting.Supporters.ConvertAll(hero =>
            EntityFactory.CreateSupporter(battle, group, hero, teamSetting.GroundPassives,
            hero.ServerId == teamSetting.LeaderCharacterServerId, true, 0)));
        group.SetLeaderUnit(teamSetting.LeaderCharacterServerId);
        if (teamSetting.SkillCardHand is SkillCardHand hand)
            group.InitSkillCard(hand);
        else
            group.InitSkillCard(teamSetting);
        // Stats come last: the effects go to the group's active characters, and the second call
        // reads group.Supporters, so both must be in place by now.
        ApplyArenaModifiedStat(battle, group);
        ApplySupporterTransStats(group);
        return group;
    }

    /// <summary>Its members come later, from the stage.</summary>
    public static EnemyGroup CreateEnemyGroup(Battle battle, TeamSetting teamSetting) =>
        new(battle, teamSetting, battle.GroundGridNodeLength);

    public static void ApplyArenaModifiedStat(Battle battle, PlayerGroup group)
    {
        if (battle is ArenaBattle)
            Apply(group, StatService.GetArenaModifiedEffects());
    }

    public static void ApplySupporterTransStats(PlayerGroup group) => Apply(group, StatService.BuildTransEffects(group.Supporters));

    /// <summary>
    /// Null effects leave the group as it is; outside an arena battle the arena effects are not
    /// even asked for.
    /// </summary>
    private static void Apply(PlayerGroup group, IList<StatChangeEffect>? effects)
    {
        if (effects is not null)
            foreach (var character in group.ActiveCharacters)
                character.StatProcessor.ApplyEffects(effects);
    }
}
