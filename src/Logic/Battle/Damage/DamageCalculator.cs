/*
 * Turns one damage effect into a result: whether it hits, the drawn power, bullet against armour,
 * additions, the critical check, immunity, level and terrain, defence, damage ratios and last the
 * bounds. CalcDamage leads through these steps, and the private methods each supply one factor or
 * decision. Nothing is kept between calls; chance comes only from the random service passed in, so
 * the number and order of draws must stay the same for a battle to repeat. Rates are basis points,
 * 10,000 being one. Many steps yield whole numbers, so moving a factor to another place can change
 * the result.
 */
namespace Zorv.Battles;

/// <summary>
/// The game's formulas from an attacker's power to the damage done. Single and double precision change where they do on purpose:
/// each step's last digits are part of the result.
/// </summary>
public static class DamageCalculator
{
    /// <summary>
    /// Turns a constant given in basis points into a fraction, in single precision: 500 becomes
    /// 0.05.
    /// </summary>
    private const float OneRate = 0.0001f;
    private const int MaxLevelDifference = 50;

    /// <summary>Draws at most three times: whether it hits, how hard, whether it is critical.</summary>
    public static DamageResult CalcDamage(Battle battle, DamageEffect damageEffect, IRandomService battleRandom,
        StageTopography stageTopography)
    {
        ArgumentNullException.ThrowIfNull(damageEffect);
        ArgumentNullException.ThrowIfNull(battleRandom);
        var invoker = damageEffect.Invoker ?? throw new ArgumentNullException(nameof(damageEffect.Invoker));
        var target = damageEffect.Target ?? throw new ArgumentNullException(nameof(damageEffect.Target));
        // A miss returns before power and critical are drawn, so it uses up fewer random numbers
        // than a hit.
        if (!IsHit(invoker, target, damageEffect, battleRandom, stageTopography))
            return DamageResult.Missed;

        var power = CalcAttackPower(damageEffect, invoker, target, battleRandom);
        var (attribute, armorFactor) = damageEffect.ApplyBulletType
            ? CalcBulletArmorFactor(invoker, target, damageEffect.SkillId, damageEffect.SkillSlot,
                damageEffect.OverridebulletType ? damageEffect.BulletTypeToOverride : null)
            : (DamageAttribute.Normal, BasisPoint.One);
        // The share of hit points is capped by the invoker's attack power: with 2,000 attack power
        // and a maximum rate of three, a share of 9,000 adds only 6,000.
        if (damageEffect.ExtraStatDamageAddSource != ExtraStatType.None)
            power += Truncate.ToInt64(MathF.Min(invoker.CurrentStat[StatType.AttackPower] * damageEffect.MaxDamageRate,
                CalcExtraStatAmount(damageEffect)));
        // Added after the draw, so it does not vary by itself, but the multipliers below scale it
        // too. A negative amount counts as none.
        power += Math.Max(0, damageEffect.AddFixedAmount);
        if (damageEffect.PeriodMultiplier != BasisPoint.One)
            power *= damageEffect.PeriodMultiplier;
        if (damageEffect.DamageModifiers is List<DamageModifier> modifiers)
            foreach (var modifier in modifiers)
                power *= modifier.GetMultiplier(battle, invoker, target);

        // Decided before immunity is looked at, so an immune target does not change how many
        // random numbers are used.
        var isCritical = IsCritical(damageEffect.CriticalCheck, CalcCriticalChance(invoker, target), battleRandom);
        // Resistance can take away the bonus of a critical hit but not make it weaker than a plain
        // one: 20,000 against 5,000 gives 1.5, while 12,000 against 5,000 stays at one.
        var criticalMultiplier = isCritical
            ? new BasisPoint(Math.Max(BasisPoint.Multiplier,
                invoker.CurrentStat[StatType.CriticalDamageRate] - target.CurrentStat[StatType.CriticalDamageResistRate]))
            : BasisPoint.One;
        // Leaves before Limit, which would raise the zero to at least one where no bounds are set
        // for the invoker.
        if (HasImmunity(damageEffect, target))
            return new DamageResult(power, 0, criticalMultiplier.RawValue, FontType.Immune);

        var levelFactor = GetLevelDamageFactor(invoker.Level, target.Level);
        var terrainFactor = new BasisPoint(HeroService.GetTerrainAttackPowerFactor(stageTopography, invoker));
        power *= armorFactor * levelFactor * terrainFactor;

        var reduction = damageEffect.ApplyDefense ? DamageReductionRate(damageEffect, invoker, target) : 0f;
        // The fraction is cut off before the critical multiplier: a power of 1,001 with half of it
        // reduced gives 500, and a doubling critical makes that 1,000, not 1,001.
        var damage = Truncate.ToInt64((1f - reduction) * power) * criticalMultiplier;
        // A multiplier of zero counts as not set, just like one. One that is set leaves at least
        // one point of damage.
        if (damageEffect.DamageMultiplier != BasisPoint.Zero && damageEffect.DamageMultiplier != BasisPoint.One)
            damage = Math.Max(1, damage * damageEffect.DamageMultiplier);
        // The two ratios are separate factors: 1.2 from the first and 1.3 from the second give
        // 1.56, whereas stats within one ratio are summed.
        damage *= CalcApplyDamageRatio(damageEffect, invoker, target);
        damage *= CalcApplyDamageRatio2(damageEffect, invoker, target);
        if (damageEffect.IsParentDamageOverTime)
            damage = MultiplyDamageOverTime(damage, damageEffect, target);
        // The cap comes after all multipliers, so none of them can lift the damage above it. Limit
        // still follows, and its lower bound can exceed the cap.
        if (target.FindLogicEffectInDotProcessor<DamagedLimitEffect>() is DamagedLimitEffect limit)
            damage = Math.Min(damage, limit.LimitAmount + CalcExtraStatAmount(limit));
        return new DamageResult(power, Limit(BattleCalculationStat.FinalDamage, invoker, damage), criticalMultiplier.RawValue,
            HitResultOf(attribute, isCritical));
    }

    /// <summary>At least one, unless the kind of the invoker has bounds of its own.</summary>
    internal static long Limit(BattleCalculationStat stat, BattleEntity invoker, long amount) =>
        DataManager.Need<CharacterData>().GetBattleCalculationLimitData(invoker.TacticEntityType) is { } limits
        && limits.TryGetValue(stat, out var limit)
            ? Math.Max(limit.Min, Math.Min(limit.Max, amount)) : Math.Max(1, amount);

    /// <summary>
    /// RaidBattle gives groggy points for the two weak results, so a change here reaches beyond
    /// what is displayed.
    /// </summary>
    private static FontType HitResultOf(DamageAttribute attribute, bool isCritical) => attribute switch
    {
        DamageAttribute.Resist => isCritical ? FontType.CriticalResist : FontType.DamageResist,
        DamageAttribute.Weak => isCritical ? FontType.CriticalWeak : FontType.DamageWeak,
        DamageAttribute.Effective => isCritical ? FontType.CriticalEffective : FontType.Effective,
        _ => isCritical ? FontType.Critical : FontType.Damage,
    };

    // Whether it hits.

    private static bool IsHit(BattleEntity attacker, BattleEntity target, DamageEffect damageEffect, IRandomService random,
        StageTopography stageTopography)
    {
        // Asked before blindness, so a blow that can't be evaded hits even from a blind attacker.
        // Neither of these two exits draws.
        if (!damageEffect.CanEvade)
            return true;
        if (attacker.HasStatus(HeroStatus.Blind))
            return false;
        var constants = ConstData.CombatData;
        var factor = attacker.CurrentStat.LevelFactor.AccuracyFactor;
        // Only dodge beyond the attacker's accuracy counts; surplus accuracy earns nothing here.
        float missing = Math.Max(0, target.CurrentStat[StatType.DodgePoint] - attacker.CurrentStat[StatType.AccuracyPoint]);
        // With no points missing, the level factor cancels out and the constants A / B remain.
        // Missing points enlarge the divisor, less so with a higher factor.
        var byPoints = (double)(constants.AccuracyConstA * factor) / (missing * constants.AccuracyConstC
            + constants.AccuracyConstB * factor);
        var byRates = new BasisPoint(attacker.CurrentStat[StatType.AccuracyRate] - target.CurrentStat[StatType.DodgeRate]);
        var chance = BasisPoint.FromDouble(byPoints + constants.AccuracyConstD * OneRate + byRates.ToFloat())
            + (HeroService.GetTerrainAccuracyFactor(stageTopography, attacker) - HeroService.GetTerrainDodgeFactor(stageTopography, target))
                / BasisPoint.One;
        // Bounded only here, after everything is summed: parts of 1.2 and -0.3 give 0.9, where
        // bounding the first alone would give 0.7.
        return ProbabilityService.IsSuccess(random, BasisPoint.Clamp(chance, BasisPoint.Zero, BasisPoint.One));
    }

    // How hard.

    private static long CalcAttackPower(DamageEffect damageEffect, BattleEntity invoker, BattleEntity target, IRandomService random)
    {
        // Accumulated damage is taken as it stands, without a draw, the attacker's stats or the
        // extra rate below.
        if (damageEffect.IsAccumulatedDamage)
            return damageEffect.Amount;
        var stability = CalcStabilityRate(invoker);
        // The upper end of the draw. An amount of 100 and a stat of 1,000 at a rate of 1.5 make
        // 1,600; with a stability of 0.7 the draw runs from 1,120 up to 1,600.
        var full = damageEffect.Amount + invoker.CurrentStat[damageEffect.BonusSourceFirst] * damageEffect.BonusRateFirst;
        long power;
        if (damageEffect.UseFixedStabilityRate)
        {
            var rate = damageEffect.FixedStabilityRate;
            // Only the effect with index 1 draws a rate, between stability and one, and tells it
            // through the callback. Others use the fixed rate they carry and draw nothing.
            if (damageEffect.DotIndex == 1)
            {
                rate = new BasisPoint(random.Next((int)stability.RawValue, (int)BasisPoint.Multiplier));
                damageEffect.OnStabilityRateApplied?.Invoke(rate);
            }
            power = full * rate;
        }
        else
        {
            power = random.Next(Narrow(full * stability), Narrow(full));
        }
        // The rate comes on top of one: a constant of 0.2 and a target at half its hit points,
        // where that is the source, multiply the power by 1.7.
        return damageEffect.HasExtraStatDamage
            ? power * (BasisPoint.One
                + GetExtraStatRate(damageEffect.ExtraStatDamageMultiplierSource, damageEffect.ExtraStatDamageMultiplierConstant, invoker,
                    target))
            : power;
    }

    /// <summary>Power beyond the draw's range stays at its end; wrapped round, the strongest blow would be the weakest.</summary>
    private static int Narrow(long power) => (int)Math.Clamp(power, int.MinValue, int.MaxValue);

    /// <summary>The share of the power that no draw goes below.</summary>
    private static BasisPoint CalcStabilityRate(BattleEntity attacker)
    {
        var factor = attacker.CurrentStat.LevelFactor.StabilityFactor;
        // More stability points bring the lower end closer to full power: a factor of 1,000 with
        // 1,000 points gives 0.5, and a stability rate of 2,000 lifts it to 0.7. The divisor is
        // kept at one or more, so a sum of zero does not divide by zero.
        var rate = BasisPoint.FromDouble(1.0 - (double)factor / Math.Max(1, factor + attacker.CurrentStat[StatType.StabilityPoint]));
        return BasisPoint.Clamp(rate + new BasisPoint(attacker.CurrentStat[StatType.StabilityRate]), BasisPoint.Zero, BasisPoint.One);
    }

    /// <summary>Hit points count by their share of the full ones.</summary>
    private static BasisPoint GetExtraStatRate(ExtraStatType type, BasisPoint constant, BattleEntity invoker, BattleEntity target)
    {
        // A maximum is no share of itself that could vary, so for those sources the constant alone
        // counts.
        var share = type switch
        {
            ExtraStatType.None or ExtraStatType.InvokerMaxHP or ExtraStatType.TargetMaxHP => 0,
            ExtraStatType.InvokerCurrentHP => (double)invoker.HitPoint / invoker.MaxHitPoint,
            ExtraStatType.TargetCurrentHP => (double)target.HitPoint / target.MaxHitPoint,
            ExtraStatType.InvokerLostHP => (double)invoker.LostHitPoint / invoker.MaxHitPoint,
            ExtraStatType.TargetLostHP => (double)target.LostHitPoint / target.MaxHitPoint,
            _ => throw Unknown(type),
        };
        return BasisPoint.FromDouble(constant.ToDouble() + share);
    }

    /// <summary>
    /// None has to be caught here because GetExtraStat throws for it. A negative product adds
    /// nothing.
    /// </summary>
    private static long GetExtraStatAmount(ExtraStatType type, BasisPoint rate, BattleEntity? invoker, BattleEntity? target) =>
        type == ExtraStatType.None ? 0 : Math.Max(0, rate * GetExtraStat(type, invoker, target));

    /// <summary>
    /// Gives plain hit points, not a share. Only the side named by the type is read, so the other
    /// may be null.
    /// </summary>
    internal static long GetExtraStat(ExtraStatType type, BattleEntity? invoker, BattleEntity? target) => type switch
    {
        ExtraStatType.InvokerCurrentHP => invoker!.HitPoint,
        ExtraStatType.TargetCurrentHP => target!.HitPoint,
        ExtraStatType.InvokerMaxHP => invoker!.MaxHitPoint,
        ExtraStatType.TargetMaxHP => target!.MaxHitPoint,
        ExtraStatType.InvokerLostHP => invoker!.LostHitPoint,
        ExtraStatType.TargetLostHP => target!.LostHitPoint,
        _ => throw Unknown(type),
    };

    /// <summary>
    /// A new source has to be added to both switches above; until then it stops the calculation
    /// instead of silently counting as zero.
    /// </summary>
    private static NotSupportedException Unknown(ExtraStatType type) => new($"[{type}] 은 아직 구현하지 않은 비율효과 원천 입니다.");

    /// <summary>What hit points add to a damage, a heal or a cap.</summary>
    public static long CalcExtraStatAmount(LogicEffect effect)
    {
        ArgumentNullException.ThrowIfNull(effect);
        var (type, rate) = effect switch
        {
            DamageEffect damage => (damage.ExtraStatDamageAddSource, damage.ExtraStatDamageAddRate),
            HealEffect heal => (heal.ExtraStatSource, heal.ExtraStatRate),
            DamagedLimitEffect limit => (limit.ExtraStatType, limit.LimitHPRate),
            HealedLimitEffect limit => (limit.ExtraStatType, limit.LimitHPRate),
            _ => (ExtraStatType.None, BasisPoint.Zero),
        };
        // Reads the invoker and target of the effect passed in. For a cap these are the ones of
        // the limiting effect, not those of the blow being capped. Other kinds of effect yield
        // zero.
        return GetExtraStatAmount(type, rate, effect.Invoker, effect.Target);
    }

    // Bullet against armour.

    private static (DamageAttribute Attribute, BasisPoint Factor) CalcBulletArmorFactor(BattleEntity attacker, BattleEntity target,
        int skillId, SkillSlot skillSlot, BulletType? bulletTypeToOverride)
    {
        var (factors, typeOverrides, factorOverrides) = attacker switch
        {
            Character character => (character.BulletArmorFactorTable, character.BulletTypeOverrideTable,
                character.BulletArmorDamageFactorOverrideTable),
            SkillActor actor => (actor.BulletArmorFactorTable, actor.BulletTypeOverrideTable, actor.BulletArmorDamageFactorOverrideTable),
            _ => default,
        };
        // An attacker of another kind, or one with an empty table, gets a factor of zero, not one:
        // its power is wiped out, and only the later minimums give any damage.
        if (factors is not { Count: > 0 })
            return (DamageAttribute.Normal, BasisPoint.Zero);
        // The effect's own override goes first, then the last one entered for the skill slot, and
        // only then the type of the skill.
        var bulletType = bulletTypeToOverride
            ?? (typeOverrides.TryGetValue(skillSlot, out var types) && types.Count > 0 ? types[^1].BulletType : FindBulletType(skillId));
        var entry = factors.GetValueOrDefault((bulletType, target.ArmorType));
        long add = 0, multiply = 0;
        if (factorOverrides.TryGetValue(bulletType, out var changes))
            foreach (var change in changes)
            {
                add += change.AddDamageRate;
                multiply += change.MultiplyDamageRate;
            }
        // Changes of the same kind are summed before they are used: a rate of 15,000 with
        // additions of 1,000 and 2,000 and two multipliers of 1,000 gives 1.8 * 1.2 = 2.16.
        var factor = new BasisPoint(entry.DamageRate + add) * new BasisPoint(BasisPoint.Multiplier + multiply);
        // Only a weak match gains from the enhancing stats, and the gain is added after the
        // multipliers, so they don't enlarge it.
        if (entry.Attribute == DamageAttribute.Weak)
            factor += new BasisPoint(GetBulletArmorDamageFactorStatCorrection(bulletType, attacker, target));
        // The bounds come from the table entry and hold after all changes. The lower one is
        // applied last and wins if the two should cross.
        return (entry.Attribute, new BasisPoint(Math.Max(entry.MinDamageRate, Math.Min(factor.RawValue, entry.MaxDamageRate))));
    }

    /// <summary>A skill that no loaded group holds shoots plain bullets.</summary>
    private static BulletType FindBulletType(int skillId) => NewSkillDataRepository.Instance.TryFindSkillGroupKey(skillId, out var key)
        ? DataManager.Need<SkillData>().GetSkillBulletType(key) : BulletType.Normal;

    private static long GetBulletArmorDamageFactorStatCorrection(BulletType bulletType, BattleEntity attacker, BattleEntity target)
    {
        var enhancement = bulletType switch
        {
            BulletType.Normal => StatType.EnhanceNormalRate,
            BulletType.Pierce => StatType.EnhancePierceRate,
            BulletType.Explosion => StatType.EnhanceExplosionRate,
            BulletType.Siege => StatType.EnhanceSiegeRate,
            BulletType.Mystic => StatType.EnhanceMysticRate,
            BulletType.Sonic => StatType.EnhanceSonicRate,
            _ => StatType.None,
        };
        var protection = target.ArmorType switch
        {
            ArmorType.LightArmor => StatType.EnhanceLightArmorRate,
            ArmorType.HeavyArmor => StatType.EnhanceHeavyArmorRate,
            ArmorType.Unarmed => StatType.EnhanceUnarmedRate,
            ArmorType.Structure => StatType.EnhanceStructureRate,
            ArmorType.Normal => StatType.EnhanceNormalArmorRate,
            ArmorType.ElasticArmor => StatType.EnhanceElasticArmorRate,
            _ => StatType.None,
        };
        // Negative when the target's protection outweighs the enhancement, which then lowers the
        // factor.
        return attacker.CurrentStat[enhancement] - target.CurrentStat[protection];
    }

    // Whether it is critical.

    private static BasisPoint CalcCriticalChance(BattleEntity attacker, BattleEntity target)
    {
        var constants = ConstData.CombatData;
        var factor = attacker.CurrentStat.LevelFactor.CriticalFactor;
        float points = Math.Max(0, attacker.CurrentStat[StatType.CriticalPoint] - target.CurrentStat[StatType.CriticalChanceResistPoint]);
        // Runs opposite to the hit chance: points beyond the target's resistance enlarge the
        // divisor and so raise the chance. Without a surplus, 1 - A / B remains, whatever the
        // level factor.
        var byPoints = 1.0 - (double)(constants.CriticalConstA * factor) / (points * constants.CriticalConstC
            + constants.CriticalConstB * factor);
        var rates = attacker.CurrentStat[StatType.CriticalChanceRate] - target.CurrentStat[StatType.CriticalResistChanceRate];
        // The rates may be negative here. As with the hit chance, only the sum is bounded.
        var chance = BasisPoint.FromDouble(constants.CriticalConstD * BasisPoint.OneOver10_4 + byPoints + rates * BasisPoint.OneOver10_4);
        return BasisPoint.Clamp(chance, BasisPoint.Zero, BasisPoint.One);
    }

    /// <summary>
    /// Only Check uses a random number; Always succeeds without one, and any other type is never
    /// critical.
    /// </summary>
    private static bool IsCritical(DamageCriticalType criticalType, BasisPoint chance, IRandomService random) =>
        criticalType == DamageCriticalType.Always
        || (criticalType == DamageCriticalType.Check && ProbabilityService.IsSuccess(random, chance));

    // What the target makes of it.

    private static bool HasImmunity(DamageEffect damageEffect, BattleEntity target) =>
        IsImmuneToDamage(target, damageEffect.Category, damageEffect.SkillSlot);

    /// <summary>
    /// One match is enough: immunity to all damage, to the attack category alone, or to the type of
    /// skill in the slot.
    /// </summary>
    internal static bool IsImmuneToDamage(BattleEntity target, LogicEffectCategory category, SkillSlot skillSlot) =>
        target.HasStatus(HeroStatus.ImmuneDamageAll)
        || (category == LogicEffectCategory.Attack && target.HasStatus(HeroStatus.ImmuneDamageAttack))
        || target.HasImmune(SkillService.GetSkillType(skillSlot));

    /// <summary>
    /// Levels further apart than the maximum count as the maximum: 90 against 20 is looked up as
    /// 50, and 20 against 90 as -50.
    /// </summary>
    private static BasisPoint GetLevelDamageFactor(int attackerLevel, int targetLevel) => new(DataManager.Need<CharacterData>()
        .GetLevelDamageFactor(Math.Clamp(attackerLevel - targetLevel, -MaxLevelDifference, MaxLevelDifference)));

    /// <summary>Resistance takes back penetration, up to all of it.</summary>
    private static float DamageReductionRate(DamageEffect damageEffect, BattleEntity invoker, BattleEntity target)
    {
        // Only characters have their defence counted; other targets take the power unreduced.
        if (target is not Character)
            return 0;
        var constants = ConstData.CombatData;
        var factor = target.CurrentStat.LevelFactor.DefenceFactor;
        float defense = Math.Max(0, target.CurrentStat[StatType.DefensePower]);
        float penetration = invoker.CurrentStat[StatType.DefensePenetration];
        float resistance = target.CurrentStat[StatType.DefensePenetrationResisit];
        // Defence 1,000 and penetration 400 leave 600, and a resistance of 150 brings that to 750.
        // A resistance of 500 gives back only the 400, so the result stays at 1,000. Penetration
        // beyond the defence ends at zero.
        var effective = MathF.Max(0, MathF.Min(MathF.Max(resistance, 0), penetration) + (defense - penetration));
        // The penetration rate scales the effective defence, so a smaller rate means less
        // reduction. The grouping of the products belongs to the single precision result.
        return 1f - constants.DefenceConstA * factor
            / (effective * (constants.DefenceConstC * damageEffect.DefensePenetrationRate) + constants.DefenceConstB * factor
                + constants.DefenceConstD * OneRate);
    }

    /// <summary>Not bounded: enough protection turns it negative.</summary>
    public static BasisPoint CalcApplyDamageRatio(LogicEffect effect, BattleEntity attacker, BattleEntity target) =>
        effect is DamageEffect { ApplyDamageRatio: false } or TransferredDamageEffect { ApplyDamageRatio: false } ? BasisPoint.One
            : new BasisPoint(attacker.CurrentStat[StatType.DamageRatio] - target.CurrentStat[StatType.DamagedRatio]
                + BasisPoint.Multiplier);

    /// <summary>
    /// Sums four stats, those for decrease being subtracted: 3,000 and 1,000 on the attacker with
    /// 500 and 1,500 on the target make 11,000, a factor of 1.1. Like the first ratio it has no
    /// lower bound.
    /// </summary>
    public static BasisPoint CalcApplyDamageRatio2(LogicEffect effect, BattleEntity attacker, BattleEntity target) =>
        effect is DamageEffect { ApplyDamageRatio2: false } or TransferredDamageEffect { ApplyDamageRatio2: false } ? BasisPoint.One
            : new BasisPoint(attacker.CurrentStat[StatType.DamageRatio2Increase] - attacker.CurrentStat[StatType.DamageRatio2Decrease]
                + target.CurrentStat[StatType.DamagedRatio2Increase] - target.CurrentStat[StatType.DamagedRatio2Decrease]
                + BasisPoint.Multiplier);

    private static long MultiplyDamageOverTime(long damage, DamageEffect damageEffect, BattleEntity target)
    {
        var rate = BasisPoint.Multiplier;
        // Multipliers without a template apply to any damage over time, others only to the effect
        // with their template. Their rates are summed and applied once: 1,000 and 2,000 make 1.3,
        // not 1.1 * 1.2.
        foreach (var multiplier in target.FindLogicEffectsInDotProcessor<DamagedMultiplierbyDamageOverTimeEffect>())
            if (string.IsNullOrEmpty(multiplier.ApplyLogicEffectTemplateId)
                || multiplier.ApplyLogicEffectTemplateId == damageEffect.TemplateId)
                rate += multiplier.AddRate;
        return rate == BasisPoint.Multiplier ? damage : damage * new BasisPoint(rate);
    }
}
