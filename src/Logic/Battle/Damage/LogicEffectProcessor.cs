/*
 * Queues the effects of skills and resolves them in one drain. Push numbers and stores an effect;
 * Process sorts what waits, then hands each effect to ProcessLogicEffect, which drops it, reports
 * an immunity, or lets Resolve act on the target. Resolve chooses by the effect's type, and its
 * answer decides whether LogicEffectHit is raised and with which result. Effects pushed while a
 * drain runs join the end of the same list, so one call to Process also settles what its own
 * effects cause.
 */
namespace Zorv.Battles;

/// <summary>Resolves what skills do. Effects wait here and take hold together, by priority and then in the order they came.</summary>
public sealed partial class LogicEffectProcessor
{
    /// <summary>Far beyond any real frame. Content whose effects cause each other would else never let the frame end.</summary>
    private const int MostEffectsInOneDrain = 100_000;

    /// <summary>
    /// Counted against the remaining frames: with 2, 1 or 0 left effects are dropped, with 3 they
    /// still resolve.
    /// </summary>
    private const int LastFramesWithoutHits = 3;

    /// <summary>
    /// Waiting effects, and during a drain also those already resolved, which are cut off the front
    /// when it ends.
    /// </summary>
    private readonly List<LogicEffect> logicEffects = [];
    private readonly Comparison<LogicEffect> byPriority = new DataLogicEffectComparer().Compare;

    /// <summary>An immunity of the target has stopped an effect.</summary>
    public event EventHandler<LogicEffectImmuneEventArgs>? LogicEffectImmune;

    /// <summary>An effect has been resolved, whether it took hold or not.</summary>
    public event EventHandler<LogicEffectHitEventArgs>? LogicEffectHit;

    /// <summary>Before hit points are taken, on misses too.</summary>
    public event EventHandler<AttackEventArgs>? AttackProcessed;

    /// <summary>
    /// Raised after ApplyDamage, with what it returned. A DamageEffect that comes to zero damage
    /// does not raise it.
    /// </summary>
    public event EventHandler<DamageResultEventArgs>? DamageProcessed;

    /// <summary>
    /// Carries both the hit points gained and the amount asked for, which differ when AddHitPoint
    /// does not return the full amount. Shield heals do not raise it.
    /// </summary>
    public event EventHandler<LifeGainEventArgs>? LifeGain;

    /// <summary>
    /// May be called while Process runs, by a handler or a listener. The effect then waits for its
    /// turn in the same drain.
    /// </summary>
    public void Push(LogicEffect logicEffect)
    {
        ArgumentNullException.ThrowIfNull(logicEffect);
        // List.Sort does not keep equals in their order, so the arrival must be recorded on the
        // effect itself. Since resolved effects stay in the list until the drain ends, numbers go
        // on rising: with five listed, the next gets 5.
        logicEffect.ResolveIndex = logicEffects.Count;
        logicEffects.Add(logicEffect);
    }

    public void Clear() => logicEffects.Clear();

    /// <summary>What effects cause meanwhile is resolved too, after all that waited before.</summary>
    public void Process(Battle battle)
    {
        if (logicEffects.Count == 0)
            return;
        // Read once, so each effect of this drain is given the same value, even when an
        // OverrideStageTopographyEffect among them replaces the battle's own.
        var topography = battle.StageTopography;
        // Sorted once, before the loop. With A and B waiting, a C pushed by A runs after B,
        // whatever its priority.
        logicEffects.Sort(byPriority);
        var resolved = 0;
        try
        {
            // Count is read anew on each pass because the list can grow. A foreach would throw
            // once an effect pushed another.
            for (; resolved < logicEffects.Count; resolved++)
            {
                if (resolved == MostEffectsInOneDrain)
                {
                    // The message reads the list, so it has to be written before Clear empties it.
                    Log.Error($"Effects cause each other without end in frame {battle.CurrentFrame}; "
                        + $"{logicEffects.Count - resolved} are dropped, first '{logicEffects[resolved].GroupId}'.");
                    // Empties the list while resolved stays at its high count, which is why the
                    // finally block takes the smaller of the two before it removes anything.
                    Clear();
                    return;
                }
                ProcessLogicEffect(logicEffects[resolved], battle.PseudoRandom, topography, battle);
            }
        }
        finally
        {
            // After an error the one that raised it comes first.
            logicEffects.RemoveRange(0, Math.Min(resolved, logicEffects.Count));
        }
    }

    /// <summary>
    /// Passes an effect through its gates: both entities present, hits still allowed, chance,
    /// immunity. DecideApply is the gate that gets the random service, so moving it among the
    /// others can change the numbers that later effects draw.
    /// </summary>
    private void ProcessLogicEffect(LogicEffect effect, IPseudoRandomService random, StageTopography stageTopography, Battle battle)
    {
        if (effect.Invoker is not BattleEntity invoker || effect.Target is not BattleEntity target)
            return;
        if (battle.ImmuneHitBeforeTimeOutEnd && battle.RemainGameTimeFrame < LastFramesWithoutHits)
            return;
        // A failed chance is silent. As it comes before the immunity check, LogicEffectImmune is
        // raised just for effects that would otherwise have taken hold.
        if (!DecideApply(effect, invoker, target, random))
            return;
        if (target.FindLogicEffectImmune(effect) is ImmuneEffect immune)
        {
            LogicEffectImmune?.Invoke(this, new LogicEffectImmuneEventArgs(effect, immune));
            return;
        }
        // A null result does not match bool, so nothing is raised for it; false is raised as an
        // effect that did not hit. Transferred damage is reported without a skill type, the others
        // by the slot that the invoker has for the skill in its current form.
        if (Resolve(effect, invoker, target, random, stageTopography, battle) is bool isHit)
            LogicEffectHit?.Invoke(this, new LogicEffectHitEventArgs(effect, isHit, effect is TransferredDamageEffect ? SkillType.None
                : SkillService.GetSkillType(invoker.FindSkillSlot(effect.SkillId, invoker is Character { IsFormConversed: true }))));
    }

    private static bool DecideApply(LogicEffect effect, BattleEntity invoker, BattleEntity target, IPseudoRandomService random) =>
        ProbabilityService.IsSuccess(random,
            effect.Category == LogicEffectCategory.CrowdControl ? CalcCrowdControlChance(effect, invoker, target) : effect.ApplyRate);

    /// <summary>
    /// Shifts the apply rate by how far the invoker's oppression exceeds the target's resistance.
    /// When the two are equal the rate stays as it is. When factor times difference comes to half
    /// of Multiplier, a rate of 40 percent becomes 60. The clamp keeps a large difference either
    /// way between zero and one.
    /// </summary>
    private static BasisPoint CalcCrowdControlChance(LogicEffect effect, BattleEntity invoker, BattleEntity target)
    {
        var oppression = invoker.CurrentStat[StatType.OppressionPower] - target.CurrentStat[StatType.OppressionResist];
        var chance = (ConstData.CombatData.CrowdControlFactor * oppression + BasisPoint.Multiplier) * effect.ApplyRate;
        return BasisPoint.Clamp(new BasisPoint(chance), BasisPoint.Zero, BasisPoint.One);
    }

    /// <summary>Whether the effect took hold. None for one that comes to nothing: no listener is told of it.</summary>
    private bool? Resolve(LogicEffect logicEffect, BattleEntity invoker, BattleEntity target, IPseudoRandomService random,
        StageTopography stageTopography, Battle battle)
    {
        // Null for targets that are no characters. Cases that need one then do nothing but still
        // count as hits.
        var character = target as Character;
        // The first matching type wins, so an effect type derived from another listed here must
        // stand above it.
        switch (logicEffect)
        {
            case CountLogicEffectCategoryEffect effect:
                // The marker has no end by time; the real end condition and its two arguments go
                // to Attach beside it.
                character?.Attach(battle, DummyEffect.CarrierOf(effect, effect.Dispellable, EndCondition.Duration, int.MaxValue),
                    effect.EndCondition, effect.EndConditionArgument, effect.EndConditionArgumentSecond);
                return true;
            case OverrideStageTopographyEffect effect:
                battle.OverrideStageTopography(effect);
                return true;

            case DamageEffect effect:
                // A hit that does zero damage still counts, as long as its font type is neither of
                // these two.
                return ProcessDamage(effect, invoker, target, random, stageTopography, battle) is not (FontType.Miss or FontType.Immune);
            case TransferredDamageEffect effect:
                return ProcessTransferredDamage(effect, invoker, target);
            case DeadlyAttackEffect effect:
                return ProcessDeadlyAttack(effect, invoker, target);

            case ReviveEffect:
                // Reviving the living comes to nothing, so null keeps LogicEffectHit silent.
                if (!target.HasStatus(HeroStatus.Dead))
                    return null;
                target.RemoveStatus(HeroStatus.Dead);
                return true;
            case HealEffect effect:
                ProcessHeal(effect, invoker, target);
                return true;
            case ShieldHealEffect effect:
                ProcessShieldHeal(effect, invoker, character);
                return true;

            case StatusAddEffect effect:
                return ProcessStatusAdd(effect, target);
            case StatusRemoveEffect effect:
                target.RemoveStatus(effect.TargetStatus, effect.SkillId);
                return true;
            case StatChangeEffect effect:
                target.AddStatChangeEffect(effect);
                return true;
            // Nothing is done to the target here; the effect is just reported as a hit.
            case EquipmentOptionChangeEffect or ModifySkillEffect:
                return true;
            case DispelEffect effect:
                target.Dispel(effect.DispelTarget, effect.DispelCount, character?.StatusProcessor);
                return true;
            case DispelLogicEffectTemplateEffect effect:
                target.Dispel(effect.LogicEffectTemplateToDispel, effect.DispelCount, character?.StatusProcessor);
                return true;

            case ReloadAmmoEffect:
                character?.ReloadAmmo();
                return true;
            case AddCurrentAmmoEffect effect:
                character?.ChangeBulletCount(character.BulletCount + effect.AmmoCountToAdd);
                return true;
            case FormConversionEffect effect:
                ProcessFormConversion(effect, character, battle);
                return true;
            case BulletTypeChangeEffect effect:
                ProcessBulletTypeChange(effect, character, battle);
                return true;
            case BulletArmorDamageFactorChangeEffect effect:
                ProcessBulletArmorDamageFactorChange(effect, target, battle);
                return true;
            case SkillCostChangeEffect effect:
                // Uses a marker type of its own that holds the effect, and takes the end condition
                // as given instead of turning it into frames.
                target.Attach(battle, new SkillCostChangeDummyEffect(effect,
                    new DummyEffectValue(effect.Level, effect.Dispellable, effect.EndCondition,
                    effect.EndConditionArgument, effect.GroupId, effect.TemplateId, effect.Category, effect.Channel,
                    effect.CommonVisualId)), false);
                return true;

            case DamageOverTimeEffect effect:
                target.Attach(battle, effect);
                return true;
            case HealOverTimeEffect effect:
                target.Attach(battle, effect);
                return true;
            case ShieldHealOverTimeEffect effect:
                target.Attach(battle, effect);
                return true;
            case ShieldEffect effect:
                // Without a character the arguments are not evaluated, so no marker is attached
                // either.
                character?.AttachShield(Carry(effect, effect.IsDispellable, effect.DurationFrame, false, target, battle), effect);
                return true;
            case CrowdControlGaugeEffect effect:
                ProcessCrowdControlGauge(effect, target, battle);
                return true;
            case DamageTransferEffect effect:
                target.AttachDamageTransferEffect(battle, Carry(effect, effect.IsDispellable, effect.DurationFrame, true, target, battle),
                    effect);
                return true;
            case CostRegenBanEffect effect:
                Activate(effect, Carry(effect, effect.Dispellable, effect.DurationFrame, true, target, battle), battle);
                return true;
            case KnockbackEffect effect:
                // Compared with false because the value is null without a character. Both that and
                // an immunity skip the knockback.
                if (character?.HasStatusImmune(HeroStatus.Knockback) == false)
                    character.AttachKnockback(effect);
                return true;
            case DummyEffect effect:
                target.Attach(battle, effect, false);
                return true;

            case AddSkillCostEffect effect:
                // The cost goes to the cards of the target's group, and just where they are run by
                // a CostSkillCardManager. Amount is in basis points and is converted first.
                if (battle.FindGroup(target.GroupTag)?.GetSkillCardManager(target.AIGroupId,
                    target.TacticEntityType) is CostSkillCardManager cards)
                    cards.AddCost(new BasisPoint(effect.Amount).ToFloat());
                return true;
            case AddCurrentATGEffect effect:
                // Kept between zero and the ActiveGauge stat: with a gauge of 1,000 and 900 in it,
                // adding 200 gives 1,000 and adding -950 gives 0.
                if (character is not null)
                    character.CurrentActiveGauge = Math.Max(0,
                        Math.Min(character.CurrentStat[StatType.ActiveGauge], character.CurrentActiveGauge + effect.Amount));
                return true;
            case ImmuneEffect effect:
                // Immunity is asked for anew before each effect, so this can already stop later
                // ones in the same drain.
                target.AddLogicEffectImmune(effect);
                return true;
            case GroggyGaugeEffect effect:
                (battle as RaidBattle)?.AddPlayerGroggy(effect.Amount);
                return true;

            case StackDamageEffect effect:
                // The stack is tied to its marker, so it is not added when the target refuses
                // that.
                if (Carry(effect, effect.Value.Dispellable, effect.Value.DurationFrame, false, target,
                    battle) is ExpirableObjectHolder<DotAbility> stack)
                    target.StackDamageProcessor.Add(battle, invoker, target, stack, effect);
                return true;
            case AccumulateEffect effect:
                // Alive is tested before Carry, so the dead get no marker. This marker cannot be
                // dispelled.
                if (target.Alive && Carry(effect, false, effect.DurationFrame, false, target,
                    battle) is ExpirableObjectHolder<DotAbility> accumulation)
                    target.AccumulateEffectProcessor.Add(battle, invoker, target, accumulation, effect);
                return true;
            case DamageByHitEffect effect:
                Activate(effect, Carry(effect, effect.Dispellable, effect.DurationFrame, true, target, battle), battle);
                return true;
            case HealByHitEffect effect:
                Activate(effect, Carry(effect, effect.Dispellable, effect.DurationFrame, true, target, battle), battle);
                return true;
            case DamagedLimitEffect effect:
                target.Attach(battle, effect);
                return true;
            case HealedLimitEffect effect:
                // LimitHeal looks for this kind on the healed when it caps a heal.
                target.Attach(battle, effect);
                return true;
            case AddGroggyByDamagedRatioEffect effect:
                // CountOf parses the argument for conditions other than None and HitCount, so text
                // that is no number throws there.
                Activate(effect, target.Attach(battle, DummyEffect.CarrierOf(effect, effect.Dispellable, effect.EndCondition,
                    CountOf(effect.EndCondition, effect.EndConditionArgument)), true), battle);
                return true;
            case ConfrontationGaugeRecoverEffect effect:
                // The result is written on the effect and the target is left alone. LogicEffectHit
                // is raised afterwards with this same effect, so its listeners can read the
                // amount.
                effect.AmountApplied = effect.Amount + invoker.CurrentStat[effect.BonusSource] * effect.BonusRate;
                return true;
            case ConfrontationGaugeRecoverOverTimeEffect effect:
                target.Attach(battle, effect);
                return true;
            case DamagedMultiplierbyDamageOverTimeEffect effect:
                target.Attach(battle, effect);
                return true;
            case ForceApplyStatChangeToAllyEffect effect:
                // For a hit count the marker itself gets 0, and the condition goes to Attach with
                // both arguments.
                Activate(effect, target.Attach(battle, DummyEffect.CarrierOf(effect, effect.Dispellable, effect.EndCondition,
                    CountOf(effect.EndCondition, effect.EndConditionArgumentFirst)), effect.EndCondition, effect.EndConditionArgumentFirst,
                    effect.EndConditionArgumentSecond), battle);
                return true;
            case HealConvertDamageEffect effect:
                target.AttachHealConvertDamageEffect(battle, Carry(effect, effect.Dispellable, effect.Duration, true, target, battle),
                    effect);
                return true;
            default:
                // A kind without a case is dropped without any event, so a new kind of effect
                // needs one above.
                return null;
        }
    }
}
