/*
 * Builds stat sheets for characters and obstacles from table rows. CreateCharacterStat and
 * CreateObstacleStat set the limits first and then write the stats, grown by level where the row
 * has a pair of values. CalcLevelStat fetches the curve's ratio and Grow applies it; equipment
 * uses the same Grow once its level is mapped onto the curve. ApplyBonusStat adds the stars' share
 * on top of the grown value. Rows and ratios come from DataManager, so the tables must be loaded
 * first.
 */
namespace Zorv.Battles;

/// <summary>What an entity's stats are at its level. Single steps of single precision: peers must come to the same numbers.</summary>
public static class BattleEntityStatFactory
{
    private const float OneOver10_4 = 0.0001f;

    public static BattleEntityStat CreateCharacterStat(long characterId, long level, int grade)
    {
        var characters = DataManager.Need<CharacterData>();
        var character = characters.GetCharacterData(characterId);
        var row = characters.GetStatData(characterId);
        var growth = character.StatLevelUpType;
        var stat = new BattleEntityStat((int)level, grade);
        // Has to precede the first SetValue, which clamps only to limits already set.
        stat.SetMinMaxValue(characters.GetStatLimitData(character.TacticEntityType));

        // The order stays that of the sheet for good.
        stat.SetValue(StatType.BodyRadius, character.BodyRadius);
        // Only the three stats that ApplyBonusStat has a case for go through WithStars; another
        // one would need its own case there, or it would come back without a bonus.
        stat.SetValue(StatType.MaxHP, WithStars(StatType.MaxHP, row.MaxHP1, row.MaxHP100));
        stat.SetValue(StatType.AttackPower, WithStars(StatType.AttackPower, row.AttackPower1, row.AttackPower100));
        // Grows with level but gets no star bonus, like the two penetration stats further down.
        // Columns passed in directly depend on neither level nor grade.
        stat.SetValue(StatType.DefensePower, AtLevel(row.DefensePower1, row.DefensePower100));
        stat.SetValue(StatType.HealPower, WithStars(StatType.HealPower, row.HealPower1, row.HealPower100));
        stat.SetValue(StatType.MoveSpeed, row.MoveSpeed);
        stat.SetValue(StatType.SightRange, row.SightPoint);
        stat.SetValue(StatType.ActionCount, row.ActionCount);
        stat.SetValue(StatType.StrategyMobility, row.StrategyMobility);
        stat.SetValue(StatType.StrategySightRange, row.StrategySightRange);
        stat.SetValue(StatType.AccuracyPoint, row.AccuracyPoint);
        stat.SetValue(StatType.DodgePoint, row.DodgePoint);
        stat.SetValue(StatType.BlockRate, row.BlockRate);
        stat.SetValue(StatType.CriticalPoint, row.CriticalPoint);
        stat.SetValue(StatType.CriticalDamageRate, row.CriticalDamageRate);
        stat.SetValue(StatType.StabilityPoint, row.StabilityPoint);
        stat.SetValue(StatType.StabilityRate, row.StabilityRate);
        stat.SetValue(StatType.NormalAttackSpeed, row.NormalAttackSpeed);
        stat.SetValue(StatType.MaxBulletCount, row.AmmoCount);
        stat.SetValue(StatType.IgnoreDelayCount, row.IgnoreDelayCount);
        stat.SetValue(StatType.AmmoCost, row.AmmoCost);
        stat.SetValue(StatType.WeaponRange, row.Range);
        stat.SetValue(StatType.InitialWeaponRangeRate, row.InitialRangeRate);
        stat.SetValue(StatType.ActiveGauge, row.ActiveGauge);
        stat.SetValue(StatType.StreetBattleAdaptation, (long)row.StreetBattleAdaptation);
        stat.SetValue(StatType.OutdoorBattleAdaptation, (long)row.OutdoorBattleAdaptation);
        stat.SetValue(StatType.IndoorBattleAdaptation, (long)row.IndoorBattleAdaptation);
        stat.SetValue(StatType.HealEffectivenessRate, row.HealEffectivenessRate);
        stat.SetValue(StatType.CriticalChanceResistPoint, row.CriticalResistPoint);
        stat.SetValue(StatType.CriticalDamageResistRate, row.CriticalDamageResistRate);
        stat.SetValue(StatType.DamagedRatio, row.DamagedRatio);
        stat.SetValue(StatType.DamageRatio, row.DamageRatio);
        stat.SetValue(StatType.DamageRatio2Increase, row.DamageRatio2Increase);
        stat.SetValue(StatType.DamageRatio2Decrease, row.DamageRatio2Decrease);
        stat.SetValue(StatType.DamagedRatio2Increase, row.DamagedRatio2Increase);
        stat.SetValue(StatType.DamagedRatio2Decrease, row.DamagedRatio2Decrease);
        stat.SetValue(StatType.GroggyGauge, row.GroggyGauge);
        stat.SetValue(StatType.GroggyTime, row.GroggyTime);
        stat.SetValue(StatType.OppressionPower, row.OppressionPower);
        stat.SetValue(StatType.OppressionResist, row.OppressionResist);
        stat.SetValue(StatType.RegenCost, row.RegenCost);
        stat.SetValue(StatType.DefensePenetration, AtLevel(row.DefensePenetration1, row.DefensePenetration100));
        stat.SetValue(StatType.DefensePenetrationResisit, AtLevel(row.DefensePenetrationResist1, row.DefensePenetrationResist100));
        stat.SetValue(StatType.ExtendBuffDuration, row.ExtendBuffDuration);
        stat.SetValue(StatType.ExtendDebuffDuration, row.ExtendDebuffDuration);
        stat.SetValue(StatType.ExtendCrowdControlDuration, row.ExtendCrowdControlDuration);
        stat.SetValue(StatType.EnhanceExplosionRate, row.EnhanceExplosionRate);
        stat.SetValue(StatType.EnhancePierceRate, row.EnhancePierceRate);
        stat.SetValue(StatType.EnhanceMysticRate, row.EnhanceMysticRate);
        stat.SetValue(StatType.EnhanceSiegeRate, row.EnhanceSiegeRate);
        stat.SetValue(StatType.EnhanceNormalRate, row.EnhanceNormalRate);
        stat.SetValue(StatType.EnhanceSonicRate, row.EnhanceSonicRate);
        stat.SetValue(StatType.EnhanceLightArmorRate, row.EnhanceLightArmorRate);
        stat.SetValue(StatType.EnhanceHeavyArmorRate, row.EnhanceHeavyArmorRate);
        stat.SetValue(StatType.EnhanceUnarmedRate, row.EnhanceUnarmedRate);
        stat.SetValue(StatType.EnhanceStructureRate, row.EnhanceStructureRate);
        stat.SetValue(StatType.EnhanceNormalArmorRate, row.EnhanceNormalArmorRate);
        stat.SetValue(StatType.EnhanceElasticArmorRate, row.EnhanceElasticArmorRate);
        return stat;

        // The local functions capture growth, level, characterId and grade, so the list above
        // names just the stat and its two columns.
        long AtLevel(long stat1, long stat100) => CalcLevelStat(growth, stat1, stat100, level);

        long WithStars(StatType type, long stat1, long stat100) => ApplyBonusStat(type, characterId, AtLevel(stat1, stat100), grade);
    }

    /// <summary>
    /// Level 1 needs no curve and no table, and levels below 1 give 0. From 2 on, the ratio is the
    /// share of the way from stat1 to stat100: 100 and 1000 at ratio 0.5 give 550.
    /// </summary>
    public static long CalcLevelStat(StatLevelUpType levelUpStatType, long stat1, long stat100, long level) => level switch
    {
        1 => stat1,
        < 1 => 0,
        _ => Grow(stat1, stat100, DataManager.Need<StatLevelInterpolationData>().GetStatRatio(levelUpStatType, level)),
    };

    public static long CalcObstacleLevelStat(long stat1, long stat100, long level) =>
        CalcLevelStat(StatLevelUpType.Obstacle, stat1, stat100, level);

    /// <summary>Items have fewer levels than the curve, which is stretched over them.</summary>
    public static long CalcEquipmentLevelStat(StatLevelUpType levelUpStatType, long stat1, long stat100, long level, long maxLevel)
    {
        // Same low end as CalcLevelStat, tested before the mapping, which could otherwise move
        // level 1 further up the curve.
        if (level <= 1)
            return level == 1 ? stat1 : 0;
        // The cast makes this a float division, so fractions survive until Round. If the curve
        // ended at 100, level 3 of 40 would map to 2.5 * 3 = 7.5 and read the ratio of level 8.
        var mapped = (float)StatLevelInterpolationData.GetEndLevelOfStatLevelInterpolationExcel() / maxLevel * level;
        return Grow(stat1, stat100, DataManager.Need<StatLevelInterpolationData>().GetStatRatio(levelUpStatType, Round(mapped)));
    }

    /// <summary>
    /// Only the growth passes through float; stat1 is added as a whole number and stays exact. A
    /// stat100 below stat1 gives negative growth, so the stat falls with level. Round turns a
    /// growth of 2.5 into 3 and -2.5 into -3, where the default of Math.Round would give the even 2
    /// and -2.
    /// </summary>
    private static long Grow(long stat1, long stat100, float ratio) => stat1 + Round(ratio * (stat100 - stat1));

    /// <summary>Halves go away from zero.</summary>
    internal static long Round(float value) => Truncate.ToInt64(Math.Round((double)value, MidpointRounding.AwayFromZero));

    /// <summary>Every star adds its own rate.</summary>
    public static long ApplyBonusStat(StatType statType, long characterId, long defaultStat, int grade)
    {
        // A character without a row keeps the stat as it is. Otherwise the rates of the stars up
        // to grade, or up to the row's length if that is shorter, are summed and the bonus is
        // rounded up. At grade 2 with rates of 500 and 700, a stat of 1001 gains 1001 * 1200 *
        // 0.0001 = 120.12, so 121, and ends at 1122.
        if (!DataManager.Need<CharacterData>().TryGetTranscendence(characterId, out var row))
            return defaultStat;
        // Stays 0 for stat types without a case below, whose bonus is then 0.
        long sum = 0;
        switch (statType)
        {
            case StatType.MaxHP:
                for (var i = 0; i < grade && i < row.StatBonusRateHPLength; i++)
                    sum += row.StatBonusRateHP(i);
                break;
            case StatType.HealPower:
                for (var i = 0; i < grade && i < row.StatBonusRateHealLength; i++)
                    sum += row.StatBonusRateHeal(i);
                break;
            case StatType.AttackPower:
                for (var i = 0; i < grade && i < row.StatBonusRateAttackLength; i++)
                    sum += row.StatBonusRateAttack(i);
                break;
        }
        // The two longs are multiplied as whole numbers and turn to float only at the last factor.
        // Another order of the factors could round differently and set peers apart.
        return defaultStat + Truncate.ToInt32(MathF.Ceiling(defaultStat * sum * OneOver10_4));
    }

    /// <summary>None for an obstacle that has no stats.</summary>
    public static BattleEntityStat? CreateObstacleStat(string obstacleId, long level)
    {
        if (DataManager.Need<ObstacleData>().GetStatExcel(obstacleId) is not ObstacleStatExcel row)
            return null;
        var stat = new BattleEntityStat((int)level, 1);
        stat.SetMinMaxValue(DataManager.Need<CharacterData>().GetStatLimitData(TacticEntityType.Obstacle));
        // Only MaxHP follows the level; the other two are copied from the row, and whatever isn't
        // written here reads as 0.
        stat.SetValue(StatType.MaxHP, CalcObstacleLevelStat(row.MaxHP1, row.MaxHP100, level));
        stat.SetValue(StatType.BlockRate, row.BlockRate);
        stat.SetValue(StatType.DodgePoint, row.Dodge);
        return stat;
    }
}
