namespace Zorv.LocalServer;

/// <summary>What a team has learned and wears when players' teams are at its level.</summary>
public static class UsualGrowth
{
    /// <summary>The levels at which a player comes to a skill's next level, to the first piece, to the next student's, and to the next tier.</summary>
    private const int LevelsForSkill = 7, FirstPieceLevel = 11, LevelsForNext = 3, LevelsForTier = 12, HighestSkill = 5;

    /// <summary>Members of teams that no account owns have numbers from here on: a battle tells them apart by it.</summary>
    private const long FirstMember = 8_000_000_000;

    /// <summary>
    /// From a certain level on they have learned and wear what players have by then: one of the player's own level is a fair opponent.
    /// </summary>
    public static ArenaUserDB Of(ArenaUserDB team)
    {
        var number = FirstMember;
        foreach (var (place, member) in team.TeamSettingDB.MainCharacters.Concat(team.TeamSettingDB.SupportCharacters).Index())
        {
            member.ServerId = ++number;
            var skill = Math.Clamp(member.Level / LevelsForSkill, 1, HighestSkill);
            member.ExSkillLevel = skill;
            member.PublicSkillLevel = skill;
            member.PassiveSkillLevel = skill;
            member.ExtraPassiveSkillLevel = skill;
            // The first in a team is cared for first.
            var care = member.Level - FirstPieceLevel - LevelsForNext * place;
            if (care >= 0)
                member.EquipmentDBs = [.. PiecesFor(member, care / LevelsForTier)];
        }
        team.TeamSettingDB.TSSCharacterDB?.ServerId = ++number;
        return team;
    }

    /// <summary>One for each slot that is open at her level.</summary>
    private static IEnumerable<EquipmentDB> PiecesFor(ArenaCharacterDB member, int tier)
    {
        var pieces = DataManager.Need<EquipmentItemData>();
        if (!DataManager.Need<CharacterData>().TryGetCharacterData(member.UniqueId, out var student))
            yield break;
        var constants = ConstData.CommonData;
        for (var slot = 0; slot < student.EquipmentSlotLength && slot < constants.EquipmentSlotOpenLevelLength; slot++)
            if (member.Level >= constants.EquipmentSlotOpenLevel(slot)
                && pieces.TryGetBaseTierEquipmentFromCategory(student.EquipmentSlot(slot), out var first))
            {
                var tiers = pieces.GetBaseTierToEndTierExcels(first.Id);
                var piece = tiers[Math.Min(tiers.Count - 1, tier)];
                yield return new()
                {
                    ServerId = member.ServerId * 10 + slot,
                    UniqueId = piece.Id,
                    Tier = (int)piece.TierInit,
                    Level = (int)Math.Min(piece.MaxLevel, member.Level),
                };
            }
    }
}
