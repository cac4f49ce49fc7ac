namespace Zorv.Data;

/// <summary>
/// The full health of a raid's bosses, before any battle: what the character's sheet begins with at the ground's level and grade.
/// </summary>
internal static class BossHealth
{
    /// <summary>By boss index; null when the ground or a boss is unknown.</summary>
    public static Dictionary<int, long>? OfAll(long groundId, IReadOnlyList<long> bossCharacterIds)
    {
        if (DataManager.Get<GroundData>()?.TryGetValue(groundId, out var ground) != true)
            return null;
        var health = new Dictionary<int, long>();
        for (var i = 0; i < bossCharacterIds.Count; i++)
        {
            if (MaxHP(bossCharacterIds[i], ground.LevelBoss, ground.GradeBoss) is not long hp)
                return null;
            health.Add(i, hp);
        }
        return health;
    }

    private static long? MaxHP(long characterId, long level, long grade)
    {
        var characters = DataManager.Need<CharacterData>();
        if (!characters.TryGetCharacterData(characterId, out var character) || !characters.HasStatData(characterId))
            return null;
        var stat = characters.GetStatData(characterId);
        var hp = BattleEntityStatFactory.ApplyBonusStat(StatType.MaxHP, characterId,
            BattleEntityStatFactory.CalcLevelStat(character.StatLevelUpType, stat.MaxHP1, stat.MaxHP100, level), (int)grade);
        return characters.GetStatLimitData(character.TacticEntityType)?.TryGetValue(StatType.MaxHP, out var limit) == true
            ? Math.Clamp(hp, limit.StatMinValue, limit.StatMaxValue) : hp;
    }
}
