/*
 * Carries out damage, healing, shields, statuses, form changes and bullet overrides on one target
 * at a time. Resolve picks the handler by the kind of effect, and a handler that returns a bool or
 * a FontType thereby tells it whether the effect counts as a hit. The attack handlers announce the
 * attack first, then take hit points, then report what was applied. Lasting effects go through
 * Carry, which puts a timed marker on the target, and Activate, which starts the effect only when
 * that marker was accepted. The handlers keep no state of their own; what lasts is held by the
 * entities.
 */
using System.Globalization;

namespace Zorv.Battles;

// What the kinds of effects do.
public sealed partial class LogicEffectProcessor
{
    /// <summary>The marker on the target that times an effect. Frames beyond an int have no end.</summary>
    private static ExpirableObjectHolder<DotAbility>? Carry(LogicEffect effect, bool isDispellable, long durationFrame, bool checkSkillType,
        BattleEntity target, Battle battle) =>
        target.Attach(battle, DummyEffect.CarrierOf(effect, isDispellable, EndCondition.Duration,
            (int)Math.Min(durationFrame, int.MaxValue)), checkSkillType);

    /// <summary>Without an end there is no number, and hits are counted by their second argument.</summary>
    private static int CountOf(EndCondition endCondition, string argument) =>
        endCondition is EndCondition.None or EndCondition.HitCount ? 0
        : int.Parse(argument, NumberStyles.Integer, CultureInfo.InvariantCulture);

    /// <summary>Without a marker, which the target can refuse, there is nothing to end the effect.</summary>
    private static void Activate(LastingEffect effect, ExpirableObjectHolder<DotAbility>? holder, Battle battle)
    {
        if (holder is not null)
            effect.Activate(battle, holder);
    }

    // Damage.

    private FontType ProcessDamage(DamageEffect effect, BattleEntity invoker, BattleEntity target, IPseudoRandomService random,
        StageTopography stageTopography, Battle battle)
    {
        var result = DamageCalculator.CalcDamage(battle, effect, random, stageTopography);
        AttackProcessed?.Invoke(this, new AttackEventArgs(effect, result.Damage, result.HitResultType));
        // A miss carries zero damage and ends here: the attack has been announced, but no hit
        // points are taken, DamageProcessed stays silent and the invoker recovers nothing. The
        // font type is still returned, since by it Resolve tells a miss or an immunity from a hit.
        if (result.Damage > 0)
        {
            var applied = target.ApplyDamage(result.Damage, invoker, result.HitResultType);
            DamageProcessed?.Invoke(this, new DamageResultEventArgs(effect, result, applied));
            RecoverLifeOnHit(effect, invoker, result.Damage);
        }
        return result.HitResultType;
    }

    /// <summary>By the damage given, whatever a shield or few hit points made of it.</summary>
    private void RecoverLifeOnHit(DamageEffect effect, BattleEntity invoker, long damageGiven)
    {
        // The invoker may have died while the effect waited, or by this very hit if it is its own
        // target. The dead recover nothing.
        if (!invoker.Alive)
            return;
        var rate = new BasisPoint(invoker.CurrentStat[StatType.LifeRecoverOnHit]) + effect.LifeRecoverRate;
        // Stops before LifeGain, so listeners do not hear of an empty recovery on hits without any
        // rate.
        if (rate == BasisPoint.Zero)
            return;
        // The invoker heals itself, so both limits are its own: LimitHeal caps the share of the
        // damage first, then the FinalHeal limit is applied. A rate of 500 basis points on 2,000
        // damage asks for 100.
        var raw = DamageCalculator.Limit(BattleCalculationStat.FinalHeal, invoker, LimitHeal(invoker, damageGiven * rate));
        var gained = invoker.AddHitPoint(raw);
        LifeGain?.Invoke(this, new LifeGainEventArgs(invoker, invoker, effect.BulletEntity, effect.SkillId, 0, gained, raw,
            effect.HitPosition, effect.BulletPosition, effect.BulletDirection, LifeGainType.Recover, SkillSlot.None, "", true));
    }

    /// <summary>
    /// Caps a heal by the HealedLimitEffect on the healed, or passes it through when there is none.
    /// A LimitAmount of 300 with an extra stat amount of 50 turns a heal of 500 into 350 and leaves
    /// one of 200 alone.
    /// </summary>
    private static long LimitHeal(BattleEntity healed, long amount) =>
        healed.FindLogicEffectInDotProcessor<HealedLimitEffect>() is HealedLimitEffect limit
        ? Math.Min(amount, limit.LimitAmount + DamageCalculator.CalcExtraStatAmount(limit)) : amount;

    /// <summary>
    /// Goes round CalcDamage, so no random service is involved and the invoker recovers no life by
    /// it. An immune target gives false after the attack was announced, which Resolve passes on as
    /// an effect that did not hit.
    /// </summary>
    private bool ProcessTransferredDamage(TransferredDamageEffect effect, BattleEntity invoker, BattleEntity target)
    {
        AttackProcessed?.Invoke(this, new AttackEventArgs(effect));
        if (DamageCalculator.IsImmuneToDamage(target, effect.Category, effect.SkillSlot))
            return false;
        var damage = effect.TransferredDamage * DamageCalculator.CalcApplyDamageRatio(effect, invoker,
            target) * DamageCalculator.CalcApplyDamageRatio2(effect, invoker, target);
        var applied = target.ApplyDamage(damage, invoker, FontType.Damage);
        DamageProcessed?.Invoke(this, new DamageResultEventArgs(effect, applied));
        return true;
    }

    /// <summary>
    /// Hands Amount to ApplyDamage as it is, without the ratios that transferred damage gets.
    /// Immunity is asked first and is the one way to a false result.
    /// </summary>
    private bool ProcessDeadlyAttack(DeadlyAttackEffect effect, BattleEntity invoker, BattleEntity target)
    {
        AttackProcessed?.Invoke(this, new AttackEventArgs(effect));
        if (DamageCalculator.IsImmuneToDamage(target, effect.Category, effect.SkillSlot))
            return false;
        var applied = target.ApplyDamage(effect.Amount, invoker, FontType.Damage);
        DamageProcessed?.Invoke(this, new DamageResultEventArgs(effect, applied));
        return true;
    }

    // Heals.

    private void ProcessHeal(HealEffect effect, BattleEntity invoker, BattleEntity target)
    {
        // The bonus comes from a stat of the invoker, not of the healed. An Amount of 100 with a
        // stat of 2,000 and a BonusRate of 500 basis points makes 200, before the extra and fixed
        // amounts are added.
        var amount = effect.Amount + invoker.CurrentStat[effect.BonusSource] * effect.BonusRate
            + DamageCalculator.CalcExtraStatAmount(effect) + effect.AddFixedAmount;
        // Here the target's own effectiveness counts. The cap in LimitHeal has to come after both
        // multipliers, or they could lift the heal above it again.
        amount = amount * effect.PeriodMultiplier * new BasisPoint(target.CurrentStat[StatType.HealEffectivenessRate]);
        amount = LimitHeal(target, amount);
        // Too small a heal changes nothing and raises no LifeGain, yet Resolve still reports the
        // effect as a hit.
        if (amount < 1)
            return;
        var raw = DamageCalculator.Limit(BattleCalculationStat.FinalHeal, invoker, amount);
        var gained = target.AddHitPoint(raw);
        LifeGain?.Invoke(this, new LifeGainEventArgs(invoker, target, effect.BulletEntity, effect.SkillId, effect.DotIndex, gained, raw,
            effect.HitPosition, effect.BulletPosition, effect.BulletDirection, LifeGainType.Heal, effect.SkillSlot, effect.TemplateId,
            effect.TriggerOtherEffect));
    }

    /// <summary>
    /// Refills a shield that the character already has; it creates none, and raises no event. A
    /// shield with 80 of 100 left that is healed by 50 ends at 100, not 130.
    /// </summary>
    private static void ProcessShieldHeal(ShieldHealEffect effect, BattleEntity invoker, Character? character)
    {
        var amount = effect.Amount + invoker.CurrentStat[effect.BonusSource] * effect.BonusRate;
        if (amount >= 1 && character?.CurrentShield is ShieldInfo shield)
            shield.CurrentHP = Math.Min(Math.Max(0, amount + shield.CurrentHP), shield.MaxHP);
    }

    // Statuses.

    private bool ProcessStatusAdd(StatusAddEffect effect, BattleEntity target)
    {
        // A resisted status must not reach AddStatus. A character is told that it resisted, and
        // the false result makes LogicEffectHit report no hit.
        if (DecideImmune(effect))
        {
            (target as Character)?.ResistStatusAdd(true);
            return false;
        }
        target.AddStatus(new StatusParams(effect));
        return true;
    }

    /// <summary>
    /// Any one of four reasons is enough. The first two count for their own category alone, while
    /// immunity to the skill type or to the status itself counts for each category. Throws when the
    /// effect is null or has no target.
    /// </summary>
    public bool DecideImmune(StatusAddEffect statusAddEffect)
    {
        ArgumentNullException.ThrowIfNull(statusAddEffect);
        var target = statusAddEffect.Target ?? throw new ArgumentNullException(nameof(statusAddEffect), "The status has no target.");
        return (statusAddEffect.Category == LogicEffectCategory.CrowdControl && target.HasStatus(HeroStatus.ImmuneCrowdControl))
            || (statusAddEffect.Category == LogicEffectCategory.Attack && target.HasStatus(HeroStatus.ImmuneDamageAttack))
            || target.HasImmune(SkillService.GetSkillType(statusAddEffect.SkillSlot))
            || target.HasStatusImmune(statusAddEffect.ChangedStatus);
    }

    /// <summary>
    /// Keeps a single gauge on the target. The old marker has to expire before the new one is
    /// attached, since the search could not tell them apart by type.
    /// </summary>
    private static void ProcessCrowdControlGauge(CrowdControlGaugeEffect effect, BattleEntity target, Battle battle)
    {
        foreach (var holder in target.RuntimeDotAbilities)
            if (holder.Value.LogicEffectToDispel is CrowdControlGaugeMarker)
            {
                holder.Expire(false);
                // Leaving at once also avoids enumerating further over holders that the expiry may
                // have changed.
                break;
            }
        Activate(effect, target.Attach(battle, new CrowdControlGaugeMarker(effect), false), battle);
    }

    /// <summary>By it the next gauge finds the one that it replaces.</summary>
    private sealed class CrowdControlGaugeMarker(CrowdControlGaugeEffect effect)
        : DummyEffect(new DummyEffectValue(effect.Level, false, effect.DurationFrame, effect.GroupId,
        effect.TemplateId, effect.Category, effect.Channel, effect.CommonVisualId), EffectSource.From(effect, effect.Target),
        effect.IsDurationChangedByStat);

    // Forms and bullets.

    /// <summary>Ends by time, or when whatever else it waits for comes.</summary>
    private static long FramesOf(LogicEffectEndCondition endCondition, int argument) =>
        endCondition == LogicEffectEndCondition.Duration ? argument : int.MaxValue;

    /// <summary>
    /// For a target that is no character the null-conditional call skips its arguments too, so
    /// Carry does not run and no marker is left behind.
    /// </summary>
    private static void ProcessFormConversion(FormConversionEffect effect, Character? character, Battle battle) =>
        character?.RequestFormConversion(
        Carry(effect, effect.Dispellable, FramesOf(effect.FormConversionEndCondition, effect.EndConditionArgument), false, character,
            battle), effect.Channel, true, effect.ReleaseFormConversionRequired, effect.ReleaseFormConversionDuration,
            effect.FormConversionEndCondition, effect.EndConditionArgument, effect.DisableUseSkill);

    private static void ProcessBulletTypeChange(BulletTypeChangeEffect effect, Character? character, Battle battle)
    {
        if (character is null)
            return;
        Carry(effect, effect.Dispellable, FramesOf(effect.EndCondition, effect.EndConditionArgument), false, character, battle);
        // Each slot holds one override per channel. A second change on the same channel takes the
        // place of the first, while one on another channel is listed beside it.
        foreach (var slot in effect.ChangeSkillCategoryList)
            Replace(character.BulletTypeOverrideTable, slot, (effect.ChangeBulletType, effect.Channel),
                entry => entry.Channel == effect.Channel);
    }

    private static void ProcessBulletArmorDamageFactorChange(BulletArmorDamageFactorChangeEffect effect, BattleEntity target, Battle battle)
    {
        // Characters and support actors have such a table. For other targets the method returns
        // before Carry, so they get no marker either.
        var table = (target as Character)?.BulletArmorDamageFactorOverrideTable
            ?? (target as SupportActor)?.BulletArmorDamageFactorOverrideTable;
        if (table is null)
            return;
        Carry(effect, effect.Dispellable, FramesOf(effect.EndCondition, effect.EndConditionArgument), true, target, battle);
        // An entry is replaced when it has the same channel and the same skill type and did not
        // come from a manual skill. Entries of manual skills stay, and the new one is added after
        // them.
        Replace(table, effect.BulletType, new(effect.AddDamageRate, effect.MultiplyDamageRate, effect.Channel, effect.SkillSlot),
            entry => entry.Channel == effect.Channel
            && !SkillService.IsManualSkill(entry.SkillSlot) && SkillService.IsSkillTypeEquals(entry.SkillSlot, effect.SkillSlot));
    }

    /// <summary>In the place of the first that is meant, or at the end.</summary>
    private static void Replace<TKey, T>(OrderedDictionary<TKey, List<T>> table, TKey key, T entry,
        Predicate<T> isMeant) where TKey : notnull
    {
        if (!table.TryGetValue(key, out var entries))
            table[key] = entries = [];
        // FindIndex gives -1 when nothing matches, which sends the entry to the end. Writing in
        // place keeps the order: replacing B in A, B, C leaves the new entry between A and C.
        if (entries.FindIndex(isMeant) is var found and >= 0)
            entries[found] = entry;
        else
            entries.Add(entry);
    }
}
