/*
 * Calculates displayed stats from level and stars, and builds lasting stat changes from supporters
 * and arena constants. The growth path reads character tables and combines a level value with star
 * bonuses; the effect builders return lists and leave applying them to the caller.
 */
namespace Zorv.Battles;

/// <summary>Stats as growth screens show them, and what supporters and the arena add to a team's.</summary>
public static class StatService
{
    private const int Permanent = int.MaxValue;

    /// <summary>
    /// Health never falls below 1, and terrain adaptation stays within 0 and 5, so 7 becomes 5.
    /// Other stats pass unchanged, negative ones too.
    /// </summary>
    public static long Clamp(StatType statType, long value) => statType switch
    {
        StatType.MaxHP => Math.Max(1, value),
        StatType.StreetBattleAdaptation or StatType.OutdoorBattleAdaptation or StatType.IndoorBattleAdaptation => Math.Clamp(value, 0, 5),
        _ => value,
    };

    /// <summary>
    /// From the values at levels 1 and 100, with the bonuses of all stars reached. Rounded up in single precision, as the battle's own
    /// stats are.
    /// </summary>
    public static long StatPerLevel(long statMin, long statMax, long uniqueId, long level, int starGrade, StatType type)
    {
        var characters = DataManager.Need<CharacterData>();
        if (!characters.TryGetTranscendence(uniqueId, out var row))
            return 0;
        var rates = type switch
        {
            StatType.MaxHP => row.GetStatBonusRateHPArray(),
            StatType.AttackPower => row.GetStatBonusRateAttackArray(),
            StatType.HealPower => row.GetStatBonusRateHealArray(),
            _ => [],
        };
        // Bonuses add up rather than multiply, one rate for each star; grades beyond the array add
        // nothing. Stats without rates keep their plain level value.
        long bonus = 0;
        for (var i = 0; i < Math.Min(starGrade, rates.Length); i++)
            bonus += rates[i];
        var stat = BattleEntityStatFactory.CalcLevelStat(characters.GetCharacterData(uniqueId).StatLevelUpType, statMin, statMax, level);
        // Rates are in ten-thousandths. A level stat of 1001 with rates 500 and 700 gives 120.12,
        // rounded up to 121, so the result is 1122.
        return stat + Truncate.ToInt64(MathF.Ceiling((stat * bonus) * 0.0001f));
    }

    /// <summary>A share of the supporter's own stats.</summary>
    public static IList<StatChangeEffect>? GetSupporterTransEffects(SupportActor? supportActor)
    {
        if (supportActor is null)
            return null;
        var effects = new List<StatChangeEffect>();
        // The share is worked out from the stat at this moment and given as a flat sum with a
        // factor of 0.
        foreach (var row in DataManager.Need<CharacterData>().SupportorTransFactors)
            effects.Add(new StatChangeEffect(row.TransSupportStats,
                supportActor.CurrentStat[row.TransSupportStats] * new BasisPoint(row.TransSupportStatsFactor), 0, Permanent));
        return effects;
    }

    /// <summary>
    /// No supporters gives null, not an empty list. A null entry among them adds nothing.
    /// </summary>
    public static IList<StatChangeEffect>? BuildTransEffects(IList<SupportActor>? supportActors) =>
        supportActors is not { Count: > 0 } ? null : [.. supportActors.SelectMany(supporter => GetSupporterTransEffects(supporter) ?? [])];

    public static IList<StatChangeEffect> GetArenaModifiedEffects()
    {
        var constants = ConstData.ArenaData;
        var effects = new List<StatChangeEffect>();
        // The three constant columns are read in parallel, so both factor columns need an entry
        // for each stat type.
        for (var i = 0; i < constants.ModifiedStatTypeLength; i++)
            effects.Add(new StatChangeEffect(constants.ModifiedStatType(i), constants.StatSumFactor(i), constants.StatMulFactor(i),
                Permanent));
        return effects;
    }
}
