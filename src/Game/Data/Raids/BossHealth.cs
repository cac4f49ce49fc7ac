namespace Zorv.Data;

/// The full health of a raid's bosses, before any battle: what the character's sheet begins with at the ground's level and grade.
internal static class BossHealth
{
    /// By boss index; null when the ground or a boss is unknown.
    public static Dictionary<int, long>? OfAll(long groundId, IReadOnlyList<long> bossCharacterIds)
    {
        if (DataManager.Get<GroundData>()?.TryGetValue(groundId, out var ground) != true)
            return null;
        var health = new Dictionary<int, long>();
        for (var i = 0; i < bossCharacterIds.Count; i++)
        {
            if (MaxHP(bossCharacterIds[i], ground.LevelBoss, ground.GradeBoss) is not { } hp)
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
        var (first, last) = (stat.MaxHP1, stat.MaxHP100);
        var hp = level == 1 ? first : level < 1 ? 0
            : first + (long)Math.Round((double)(DataManager.Need<StatLevelInterpolationData>().GetStatRatio(character.StatLevelUpType, level) * (last - first)), MidpointRounding.AwayFromZero);
        if (characters.TryGetTranscendence(characterId, out var stars))
            hp += (int)MathF.Ceiling(hp * stars.GetStatBonusRateHPArray().Take((int)grade).Sum() * 0.0001f);
        return characters.GetStatLimitData(character.TacticEntityType)?.TryGetValue(StatType.MaxHP, out var limit) == true ? Math.Clamp(hp, limit.StatMinValue, limit.StatMaxValue) : hp;
    }
}
