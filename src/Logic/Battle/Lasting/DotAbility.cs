namespace Zorv.Battles;

/// <summary>
/// What works on its target again and again, or merely marks that a lasting effect runs. Frames count from its attachment.
/// </summary>
public sealed class DotAbility
{
    /// <summary>
    /// Raw basis points, wrapped again for PostProcess at every hit. Damage over time puts its
    /// DamageMultiplier here; the other lasting effects leave it at 0.
    /// </summary>
    private readonly long damageDistributeRate;
    private readonly List<AbilityModifier>? abilityModifiers;
    /// <summary>
    /// Set only for ChangeDamageOverTimeEffect. Other abilities leave the stability of each hit
    /// alone.
    /// </summary>
    private bool useFixedStabilityRate;
    private BasisPoint fixedStabilityRate = BasisPoint.One;

    public DotAbility(DotAbilityValue ability, BattleEntity? executer, BattleEntity? target, BattleEntity? originalTarget,
        string skillEntityName, int skillId, long damageDistributeRate, Vec2 hitPosition, Vec2 bulletPosition, Vec2 bulletDirection,
        Entity? bulletEntity, SkillSlot skillSlot, int extraCostUsed)
    {
        Executer = executer;
        Target = target;
        OriginalTargetWhenHitObstacle = originalTarget;
        SkillEntityName = skillEntityName;
        SkillId = skillId;
        HitPosition = hitPosition;
        BulletPosition = bulletPosition;
        BulletDirection = bulletDirection;
        BulletEntity = bulletEntity;
        SkillSlot = skillSlot;
        ExtraCostUsed = extraCostUsed;
        this.damageDistributeRate = damageDistributeRate;
        StartDelay = ability.StartDelay;
        Interval = ability.Interval;
        TotalCount = ability.TotalCount;
        EndCondition = EndCondition.Duration;
        // A delay of 10, an interval of 30 and 5 hits make 160 frames, although the last hit falls
        // in frame 130: one more interval passes after it. The sum is taken as long and capped, so
        // large counts can't wrap. A count below 1 lasts without limit but never hits, as
        // IsHitFrame needs CurrentCount below TotalCount.
        EndConditionArgument = TotalCount < 1 ? int.MaxValue : (int)Math.Min(int.MaxValue, StartDelay + (long)Interval * TotalCount);
        // The channel is that of the first value; the others aren't asked. Without values the list
        // stays null, Channel stays 0 and Apply does nothing.
        if (ability.LogicEffectValues.Count > 0)
        {
            LogicEffectValues = [.. ability.LogicEffectValues];
            Channel = LogicEffectValues[0].Channel;
        }
        abilityModifiers = ability.Modifiers;
        // The damage modifiers are handed to PostProcess at each hit, while the full list serves
        // the conditional check in IsHitFrame. Stays null, not empty, when there are none.
        if (abilityModifiers?.Exists(modifier => modifier is DamageModifier) == true)
            DamageModifiers = abilityModifiers.FindAll(modifier => modifier is DamageModifier);
    }

    /// <summary>
    /// For effects whose hit can be described by plain data: Describe stamps the identity of the
    /// effect on it before it becomes the value.
    /// </summary>
    private DotAbility(LogicEffect effect, bool isDispellable, int interval, int totalCount, EndCondition endCondition,
        int endConditionArgument, LogicEffectData data)
        : this(effect, isDispellable, interval, totalCount, endCondition, endConditionArgument, Describe(data, effect).ToLogicEffectValue())
    {
    }

    /// <summary>
    /// Caster, target, positions and channel are taken over from the running effect. StartDelay
    /// stays 0, so the first possible hit is in frame 0, and there are no ability modifiers to
    /// check.
    /// </summary>
    private DotAbility(LogicEffect effect, bool isDispellable, int interval, int totalCount, EndCondition endCondition,
        int endConditionArgument, LogicEffectValue value, long damageDistributeRate = 0)
    {
        LogicEffectToDispel = effect;
        IsDispellable = isDispellable;
        this.damageDistributeRate = damageDistributeRate;
        Executer = effect.Invoker;
        Target = effect.Target;
        OriginalTargetWhenHitObstacle = effect.Target;
        SkillEntityName = effect.SkillEntityName;
        SkillId = effect.SkillId;
        SkillSlot = effect.SkillSlot;
        ExtraCostUsed = effect.ExtraCostUsed;
        Channel = effect.Channel;
        HitPosition = effect.HitPosition;
        BulletPosition = effect.BulletPosition;
        BulletDirection = effect.BulletDirection;
        BulletEntity = effect.BulletEntity;
        Interval = interval;
        TotalCount = totalCount;
        EndCondition = endCondition;
        EndConditionArgument = endConditionArgument;
        LogicEffectValues = [value];
    }

    public BattleEntity? Executer { get; }
    public BattleEntity? Target { get; }
    public BattleEntity? OriginalTargetWhenHitObstacle { get; }
    public string SkillEntityName { get; }
    public int SkillId { get; }
    public int StartDelay { get; }
    /// <summary>Frames between hits: 0 for a single hit, -1 for one in every frame.</summary>
    public int Interval { get; }
    /// <summary>
    /// Effects over time have int.MaxValue here: their end condition stops them, not the number of
    /// hits.
    /// </summary>
    public int TotalCount { get; }
    public int Channel { get; }
    public List<LogicEffectValue>? LogicEffectValues { get; }
    public List<AbilityModifier>? DamageModifiers { get; private init; }
    public EndCondition EndCondition { get; }
    /// <summary>
    /// A number of frames when the condition is Duration, with int.MaxValue for no limit. Markers
    /// made from limit effects hold -1.
    /// </summary>
    public int EndConditionArgument { get; }
    public SkillSlot SkillSlot { get; }
    /// <summary>
    /// Hits counted so far, the current one included: it is already 1 while the first is applied.
    /// </summary>
    public int CurrentCount { get; private set; }
    public int ExtraCostUsed { get; }
    public Vec2 HitPosition { get; }
    public Vec2 BulletPosition { get; }
    public Vec2 BulletDirection { get; }
    public Entity? BulletEntity { get; }
    /// <summary>The effect that this ability stands for; none when it comes straight from a skill.</summary>
    public LogicEffect? LogicEffectToDispel { get; }
    public bool IsDispellable { get; }
    public Func<bool>? ExpirationCheck { get; private set; }
    public Entity? ExpirationCheckOwner { get; private set; }
    /// <summary>How many of the same may run side by side: 0 when one replaces the other, negative for any number.</summary>
    public int StackSameEffectCount { get; private init; }
    /// <summary>Which one yields when the stack is full: the old one, or else the new one.</summary>
    public bool ExpireOldIfStackCountOver { get; private init; }
    /// <summary>Change of the strength from hit to hit, 0 for none.</summary>
    public long ApplyPeriodRate { get; private init; }
    /// <summary>
    /// Both bounds matter only while ApplyPeriodRate isn't 0. With a change of +10% per hit and a
    /// maximum of 125%, the hits have 100%, 110%, 120% and from the fourth on 125%.
    /// </summary>
    public long PeriodMaxRate { get; private init; }
    public long PeriodMinRate { get; private init; }

    // Abilities that stand for a lasting effect.

    public static DotAbility ToDotAbility(DamageOverTimeEffect effect)
    {
        var value = effect.Value;
        // Null for plain damage over time, which then keeps the same strength at every hit and
        // takes no fixed stability.
        var change = effect as ChangeDamageOverTimeEffect;
        var data = Describe(new ExtraStatDamageEffectData
        {
            CriticalCheck = DamageCriticalType.Never,
            Amount = value.Amount,
            BonusSourceFirst = value.BonusSourceFirst,
            BonusRateFirst = value.BonusRateFirst.RawValue,
            ApplyBulletType = value.ApplyBulletType,
            ApplyDamageRatio = value.ApplyDamageRatio,
            ApplyDamageRatio2 = value.ApplyDamageRatio2,
            ApplyDefense = value.ApplyDefense,
            AddSource = value.AddSource,
            AddRate = value.AddRate,
            MaxDamageRate = value.MaxDamageRate,
            DefensePenetrationRate = value.DefensePenetrationRate,
            ChangeRateByCost = value.ChangeRateByCost,
        }, effect);
        var source = change is null ? DamageEffect.DamageSourceType.DamageOverTime : DamageEffect.DamageSourceType.ChangeDamageOverTime;
        // The multiplier goes in as damageDistributeRate and not into the data. An empty modifier
        // list becomes null and a filled one is copied, so later changes to the effect's own list
        // don't reach this ability.
        return new DotAbility(effect, effect.IsDispellable, effect.PeriodFrame, int.MaxValue, EndCondition.Duration,
            OrEndless(effect.DurationFrame), new ExtraStatDamageEffectValue(data, true, true, false, true, source, true),
            effect.DamageMultiplier.RawValue)
        {
            DamageModifiers = effect.DamageModifiers is { Count: > 0 } modifiers ? [.. modifiers] : null,
            ApplyPeriodRate = change?.ChangeDamageRate ?? 0,
            PeriodMaxRate = change?.MaxChangeDamageRate ?? 0,
            PeriodMinRate = change?.MinChangeDamageRate ?? 0,
            useFixedStabilityRate = change is not null,
        };
    }

    public static DotAbility ToDotAbility(ConfrontationGaugeRecoverOverTimeEffect effect) =>
        new(effect, effect.IsDispellable, effect.PeriodFrame, int.MaxValue, EndCondition.Duration, OrEndless(effect.DurationFrame),
            new ConfrontationGaugeRecoverEffectData
            {
                Amount = effect.Value.Amount,
                BonusSource = effect.Value.BonusSource,
                BonusRate = effect.Value.BonusRate.RawValue,
            });

    public static DotAbility ToDotAbility(HealOverTimeEffect effect) =>
        new(effect, effect.IsDispellable, effect.PeriodFrame, int.MaxValue, EndCondition.Duration, OrEndless(effect.DurationFrame),
            new HealEffectData
            {
                Amount = effect.Value.Amount,
                BonusSource = effect.Value.BonusSource,
                BonusRate = effect.Value.BonusRate.RawValue,
                ExtraStatSource = effect.Value.ExtraStatSource,
                ExtraStatRate = effect.Value.ExtraStatRate.RawValue,
                ChangeRateByCost = effect.Value.ChangeRateByCost,
            })
        {
            // Taken from the value of the effect, so healing can grow or fade from hit to hit just
            // as changing damage does.
            ApplyPeriodRate = effect.Value.ApplyPeriodRate,
            PeriodMaxRate = effect.Value.PeriodMaxHealRate,
            PeriodMinRate = effect.Value.PeriodMinHealRate,
        };

    public static DotAbility ToDotAbility(ShieldHealOverTimeEffect effect) =>
        new(effect, effect.IsDispellable, effect.PeriodFrame, int.MaxValue, EndCondition.Duration, OrEndless(effect.DurationFrame),
            new ShieldHealEffectData
            {
                Amount = effect.Amount,
                BonusSource = effect.BonusSource,
                BonusRate = effect.BonusRate.RawValue,
            });

    /// <summary>
    /// The end argument doubles as the interval, which does no harm with a count of 1: frame 0 is
    /// due whatever the interval, and after it TotalCount is reached.
    /// </summary>
    public static DotAbility ToDotAbility(DummyEffect effect) =>
        new(effect, effect.IsDispellable, effect.EndConditionArgument, 1, effect.EndCondition, OrEndless(effect.EndConditionArgument),
            new DummyEffectEmptyData())
        {
            StackSameEffectCount = effect.StackSameEffectCount,
            ExpireOldIfStackCountOver = effect.ExpireOldIfStackCountOver,
        };

    public static DotAbility ToDotAbility(DamagedLimitEffect effect) => Marker(effect, effect.Dispellable, effect.EndCondition);

    public static DotAbility ToDotAbility(HealedLimitEffect effect) => Marker(effect, effect.Dispellable, effect.EndCondition);

    public static DotAbility ToDotAbility(DamagedMultiplierbyDamageOverTimeEffect effect) =>
        Marker(effect, effect.IsDispellable, effect.RemoveCondition);

    /// <summary>
    /// An interval of -1 makes every frame due, but the count of 1 leaves only the first. The end
    /// argument is passed as -1 and doesn't go through OrEndless, so it isn't turned into an
    /// endless duration.
    /// </summary>
    private static DotAbility Marker(LogicEffect effect, bool isDispellable, EndCondition endCondition) =>
        new(effect, isDispellable, -1, 1, endCondition, -1, new DummyEffectEmptyData());

    /// <summary>
    /// A duration of 90 stays 90; 0 or less becomes int.MaxValue.
    /// </summary>
    private static int OrEndless(int frames) => frames < 1 ? int.MaxValue : frames;

    /// <summary>
    /// Writes into the object it is given and returns the same one, so callers pass a fresh one.
    /// Being generic, it keeps the concrete type that the value constructors need. ApplyRate is set
    /// to the full multiplier, not taken from the effect.
    /// </summary>
    private static T Describe<T>(T data, LogicEffect effect) where T : LogicEffectData
    {
        data.GroupId = effect.GroupId;
        data.TemplateId = effect.TemplateId;
        data.Category = effect.Category;
        data.Channel = effect.Channel;
        data.CommonVisualId = effect.CommonVisualId;
        data.ApplyRate = BasisPoint.Multiplier;
        return data;
    }

    /// <summary>
    /// Has to be set before Apply to have an effect on that hit. An Aura as owner also makes Apply
    /// skip values that the target already has from an aura.
    /// </summary>
    public void SetExpirationCheck(Func<bool>? expirationCheck, Entity? expirationCheckOwner) =>
        (ExpirationCheck, ExpirationCheckOwner) = (expirationCheck, expirationCheckOwner);

    /// <summary>Counts the hit when the frame is one. Conditional modifiers are asked for the first possible hit only.</summary>
    public bool IsHitFrame(Battle battle, int elapsed)
    {
        // A failed check costs only the hit in the frame of the delay: with an interval of 30 the
        // next one still comes 30 frames later. With an interval of 0 there is no other, and the
        // ability never hits.
        if (elapsed < StartDelay || (elapsed == StartDelay
            && !SkillService.CheckConditionalModifiers(battle, Executer, Target, abilityModifiers)) || CurrentCount >= TotalCount)
            return false;
        // An interval of 0 is handled apart because the remainder would divide by zero. With a
        // delay of 10 and an interval of 30 the frames 10, 40 and 70 are due; with -1 the
        // remainder is 0 in every frame.
        var isDue = Interval == 0 ? elapsed == StartDelay : (elapsed - StartDelay) % Interval == 0;
        // Asking changes the state: a second call in the same due frame would use up another hit.
        if (isDue)
            CurrentCount++;
        return isDue;
    }

    /// <summary>One hit: a new logic effect of each value.</summary>
    public void Apply(Battle battle)
    {
        if (LogicEffectValues is null)
            return;
        foreach (var value in LogicEffectValues)
        {
            // Keeps overlapping auras from stacking the same effect on one target. Only this value
            // is skipped; the others of the ability still apply.
            if (ExpirationCheckOwner is Aura && HasSameFromAura(value))
                continue;
            var effect = LogicEffectFactory.CreateFromValue(value,
                new EffectSource(Executer, Target, Target, SkillEntityName, SkillId, SkillSlot, ExtraCostUsed,
                HitPosition, BulletPosition, BulletDirection, BulletEntity));
            if (effect is null)
                continue;
            // The new effect gets the check of this ability, so that both depend on the same
            // condition of the aura.
            if (ExpirationCheckOwner is Aura)
                effect.SetExpirationCheck(ExpirationCheck, ExpirationCheckOwner);
            // Scales by distribution, damage modifiers and the period rate of the current hit. It
            // has to come before the push, which hands the effect over to the battle.
            LogicEffectFactory.PostProcess(battle, effect, new BasisPoint(damageDistributeRate), DamageModifiers,
                new BasisPoint(CalcPeriodModifierRate()));
            // Never 0 after a counted hit, which lets AmmoHitCounter tell periodic hits from
            // direct ones.
            effect.DotIndex = CurrentCount;
            // Passes the stored rate in and a callback that overwrites it, so what one hit reports
            // is what the next one starts from.
            if (useFixedStabilityRate && effect is DamageEffect damage)
                damage.SetFixedStabilitySetting(fixedStabilityRate, OnStabilityRateApplied);
            battle.Push(effect);
        }
    }

    /// <summary>
    /// Without a target there is nothing to compare with, and the answer is false.
    /// </summary>
    private bool HasSameFromAura(LogicEffectValue value) =>
        Target?.HasLogicEffect(effect => Aura.SameLogicEffectFromAuraExists(effect, value, SkillSlot)) == true;

    /// <summary>The lower bound wins when the two cross.</summary>
    public long CalcPeriodModifierRate() => ApplyPeriodRate == 0 ? BasisPoint.Multiplier
        : Math.Max(PeriodMinRate, Math.Min(PeriodMaxRate, ApplyPeriodRate * (CurrentCount - 1) + BasisPoint.Multiplier));

    /// <summary>All hits share the roll of the first.</summary>
    public void OnStabilityRateApplied(BasisPoint stabilityRate) => fixedStabilityRate = stabilityRate;

    /// <summary>
    /// An ability without values matches no template.
    /// </summary>
    public bool HasTemplateId(string templateId)
    {
        if (LogicEffectValues is not null)
            foreach (var value in LogicEffectValues)
                if (value.TemplateId == templateId)
                    return true;
        return false;
    }

    public override string ToString() => $"DotAbility:{CurrentCount}/{TotalCount}, Period:{Interval}, Duration:{EndConditionArgument}";
}
