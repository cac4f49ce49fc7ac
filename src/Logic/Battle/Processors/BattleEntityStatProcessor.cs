/*
 * Keeps an entity's current stats in step with its own sheet and the effects on it.
 * AddRuntimeEffect records a timed effect twice, as a holder in RuntimeEffects and as an entry in
 * effectTable, and marks its stat dirty; UpdateExpiry later drops what ended and recomputes the
 * dirty stats. ApplyEffects, InitEquipmentOptions, ApplyStatCorrection and ClearExpirable
 * recompute at once. These paths meet in Apply, which calculates a stat afresh from DefaultStat
 * and, for MaxHP, adjusts the owner's hit points through KeepHitPointRate.
 */
namespace Zorv.Battles;

/// <summary>The stats of one entity as they are now: its own, with everything that works on them.</summary>
public sealed class BattleEntityStatProcessor(BattleEntity? owner, BattleEntityStat stat)
{
    private const int RatioTries = 1000;
    private const float OneOver10_4 = 0.0001f;

    /// <summary>Lasting and passing changes alike, in the order in which they came.</summary>
    private readonly OrderedDictionary<StatType, List<StatChangeEffect>> effectTable = [];
    private readonly List<StatType> dirtyStats = [];
    private readonly List<ExpirableObjectHolder<StatChangeEffect>> expired = new(4);
    /// <summary>
    /// The MaxHP effects seen at the last Apply, while lastMaxHP holds the maximum they led to;
    /// FirstNew and Rescale compare against these two.
    /// </summary>
    private readonly List<StatChangeEffect> lastMaxHPEffects = [];
    private long lastMaxHP = stat[StatType.MaxHP];

    /// <summary>
    /// The sheet handed in, not a copy: ApplyStatCorrection writes to it. CurrentStat starts as a
    /// clone so that the results of effects don't reach this one.
    /// </summary>
    public BattleEntityStat DefaultStat { get; set; } = stat;

    public BattleEntityStat CurrentStat { get; set; } = stat.Clone();

    public long BattlePower { get; set; }

    public List<ExpirableObjectHolder<StatChangeEffect>> RuntimeEffects { get; } = [];

    public StatType AddRuntime(StatChangeEffect effect) => AddRuntimeEffect(effect, SkillService.IsChannelAndTypeEquals);

    /// <summary>
    /// What the new effect does to those it is compared with is its own rule: replace them, stand beside them, or give way.
    /// The stat changes in the next frame pass.
    /// </summary>
    public StatType AddRuntimeEffect(StatChangeEffect effect, Func<StatChangeEffect, StatChangeEffect, bool> evaluator)
    {
        ArgumentNullException.ThrowIfNull(effect);
        for (var i = 0; i < RuntimeEffects.Count; i++)
        {
            var holder = RuntimeEffects[i];
            // Two manual skills stand beside each other, as do effects the evaluator tells apart
            // and those with a negative StackSameEffectCount.
            if ((SkillService.IsManualSkill(effect.SkillSlot) && SkillService.IsManualSkill(holder.Value.SkillSlot))
                || !evaluator(holder.Value, effect)
                || effect.StackSameEffectCount < 0)
                continue;
            if (effect.StackSameEffectCount == 0)
            {
                if (!holder.IsExpired)
                    holder.Expire(false);
                continue;
            }
            // The count is taken again for each match and skips ended holders, so just enough old
            // effects go. With a limit of 3 and three running, the first match expires, the count
            // falls to 2 and the other two stay.
            if (CountSame(effect) < effect.StackSameEffectCount)
                continue;
            // Here the new effect gives way and isn't added; the returned stat type is the same as
            // for an added one.
            if (!effect.ExpireOldIfStackCountOver)
                return effect.StatType;
            holder.Expire(false);
        }
        RuntimeEffects.Add(new ExpirableObjectHolder<StatChangeEffect>(effect, effect.EndCondition, effect.EndConditionArgumentFirst,
            effect.EndConditionArgumentSecond, effect.RemoveCondition, effect.RemoveConditionArgumentFirst,
            effect.RemoveConditionArgumentSecond, owner));
        // Entry and holder must be added together, since UpdateExpiry finds the entry by the
        // holder's value.
        EffectsOn(effect.StatType).Add(effect);
        MarkDirty(effect.StatType);
        return effect.StatType;
    }

    private int CountSame(StatChangeEffect effect)
    {
        var count = 0;
        foreach (var holder in RuntimeEffects)
            if (!holder.IsExpired && holder.Value.TemplateId == effect.TemplateId
                && holder.Value.StackSameEffectCount == effect.StackSameEffectCount)
                count++;
        return count;
    }

    private List<StatChangeEffect> EffectsOn(StatType statType)
    {
        if (!effectTable.TryGetValue(statType, out var effects))
            effectTable.Add(statType, effects = []);
        return effects;
    }

    private void MarkDirty(StatType statType)
    {
        if (!dirtyStats.Contains(statType))
            dirtyStats.Add(statType);
    }

    /// <summary>For good, and at once.</summary>
    public void ApplyEffects(IEnumerable<StatChangeEffect>? effects)
    {
        if (effects is null)
            return;
        var changed = new List<StatType>();
        foreach (var effect in effects)
        {
            // No holder is made, so UpdateExpiry doesn't end these effects. All are entered before
            // the first Apply, which lets each stat be computed once with its full list.
            EffectsOn(effect.StatType).Add(effect);
            if (!changed.Contains(effect.StatType))
                changed.Add(effect.StatType);
        }
        foreach (var statType in changed)
            Apply(statType);
    }

    public void InitEquipmentOptions(IEnumerable<KeyValuePair<EquipmentOptionType, long>>? itemOptions,
        IEnumerable<KeyValuePair<EquipmentOptionType, long>>? favorRankOptions,
        IEnumerable<KeyValuePair<EquipmentOptionType, long>>? weaponOptions,
        IEnumerable<KeyValuePair<EquipmentOptionType, long>>? gearOptions)
    {
        // Starts the table over: entries made by ApplyEffects or AddRuntimeEffect go as well, so
        // call this before those. A null list counts as empty, and options that give no stat
        // effect are skipped.
        effectTable.Clear();
        CurrentStat = DefaultStat.Clone();
        foreach (var options in (IEnumerable<KeyValuePair<EquipmentOptionType, long>>?[])[itemOptions, weaponOptions, gearOptions,
            favorRankOptions])
            foreach (var (type, value) in options ?? [])
                if (EquipmentService.ToStatChangeEffect(type, value) is StatChangeEffect effect)
                    EffectsOn(effect.StatType).Add(effect);
        ApplyAll();
    }

    /// <summary>The ground's own rule of how far one sees and shoots.</summary>
    public void ApplyStatCorrection(StatCorrection statCorrection)
    {
        Correct(StatType.SightRange, statCorrection.SightRangeBase, statCorrection.SightRangeRate);
        Correct(StatType.WeaponRange, statCorrection.WeaponRangeBase, statCorrection.WeaponRangeRate);
    }

    /// <summary>
    /// Amount first, then rate: 700 with an amount of 100 and a rate of one half gives 400. The
    /// result replaces the default value, so a second call builds on the first.
    /// </summary>
    private void Correct(StatType statType, long amount, BasisPoint rate)
    {
        var limit = DefaultStat.GetMinMaxValue(statType);
        var value = (DefaultStat[statType]
            + amount) * new BasisPoint(MathHelper.Clamp(rate.RawValue, limit.StatRatioMinValue, limit.StatRatioMaxValue));
        DefaultStat.SetValue(statType, value);
        CurrentStat.SetValue(statType, value);
        Apply(statType);
    }

    /// <summary>Once a frame: lets go of what has ended and recomputes what has changed.</summary>
    public void UpdateExpiry(Battle battle)
    {
        for (var i = 0; i < RuntimeEffects.Count; i++)
        {
            var holder = RuntimeEffects[i];
            if (!holder.IsExpired && holder.Value.ExpirationCheck?.Invoke() == true)
                holder.Expire(false);
            if (!holder.IsExpired)
                continue;
            EffectsOn(holder.Value.StatType).Remove(holder.Value);
            MarkDirty(holder.Value.StatType);
            expired.Add(holder);
        }
        foreach (var statType in dirtyStats)
            Apply(statType);
        // Cleared before the events go out: a stat that a listener marks dirty then waits for the
        // next pass instead of being lost.
        dirtyStats.Clear();
        if (expired.Count == 0)
            return;
        RuntimeEffects.RemoveAll(holder => holder.IsExpired);
        foreach (var holder in expired)
            battle.OnLogicEffectExpired(new LogicEffectExpiredEventArgs(holder.Value));
        expired.Clear();
    }

    /// <summary>The skill's effects leave in the next frame pass.</summary>
    public void MarkRemove(int skillId)
    {
        for (var i = 0; i < RuntimeEffects.Count; i++)
            if (RuntimeEffects[i].Value.SkillId == skillId)
                RuntimeEffects[i].Expire(false);
    }

    public void ClearExpirable()
    {
        // Works at once and raises no expiry events, unlike UpdateExpiry. Effects without a holder
        // stay in the table and are applied again.
        foreach (var holder in RuntimeEffects)
            EffectsOn(holder.Value.StatType).Remove(holder.Value);
        RuntimeEffects.Clear();
        CurrentStat = DefaultStat.Clone();
        ApplyAll();
    }

    public void CalcBattlePower() => BattlePower = CurrentStat[StatType.MaxHP] + CurrentStat[StatType.AttackPower];

    private void ApplyAll()
    {
        foreach (var (statType, _) in effectTable)
            Apply(statType);
    }

    private void Apply(StatType statType)
    {
        var effects = effectTable.TryGetValue(statType, out var found) ? found : null;
        CurrentStat.SetValue(statType, effects is null ? DefaultStat[statType] : Calculate(statType, effects, effects.Count));
        if (owner is not null && statType == StatType.MaxHP)
            KeepHitPointRate(owner, effects);
    }

    /// <summary>Amounts add up first; the summed rates then scale the whole once.</summary>
    private long Calculate(StatType statType, List<StatChangeEffect> effects, int count)
    {
        // Only the first count entries are taken in, which lets KeepHitPointRate ask for the
        // maximum after each new effect.
        if (count == 0)
            return StatService.Clamp(statType, DefaultStat[statType]);
        long amount = 0, casterAmount = 0, coefficient = 0;
        for (var i = 0; i < count; i++)
        {
            amount += effects[i].BaseAmount;
            casterAmount += effects[i].CasterStatAmount;
            coefficient += effects[i].TargetCoefficientAmount;
        }
        var limit = CurrentStat.GetMinMaxValue(statType);
        coefficient = MathHelper.Clamp(coefficient, limit.StatRatioMinValue, limit.StatRatioMaxValue);
        // A default of 1000 with an amount of 200 and rates of 1500 and 500 gives 1200 + 2000 *
        // 1200 * 0.0001 = 1440.
        float flat = amount + casterAmount + DefaultStat[statType];
        return StatService.Clamp(statType, BattleEntityStatFactory.Round(flat + coefficient * flat * OneOver10_4));
    }

    /// <summary>Each new effect that raises the maximum raises the hit points in proportion; a lower maximum only caps them.</summary>
    private void KeepHitPointRate(BattleEntity entity, List<StatChangeEffect>? effects)
    {
        // New effects move the hit points with the maximum, down as well as up: at 500 of 1000, a
        // new maximum of 800 gives 400. When effects have only left, FirstNew returns the end of
        // the list and just the cap below applies.
        if (effects is not null)
            for (var i = FirstNew(effects); i < effects.Count; i++)
                Rescale(entity, Calculate(StatType.MaxHP, effects, i + 1));
        var max = CurrentStat[StatType.MaxHP];
        if (max < entity.HitPoint)
            entity.SetHitPoint(max);
        // Copied, because the table's own list goes on changing. lastMaxHP takes the sheet's
        // value, which SetValue may have clamped below what Calculate gave.
        lastMaxHPEffects.Clear();
        lastMaxHPEffects.AddRange(effects ?? []);
        lastMaxHP = max;
    }

    private int FirstNew(List<StatChangeEffect> effects)
    {
        // Effects are appended to the table's lists, never inserted, so what follows the first
        // unseen one is new too.
        var index = 0;
        while (index < effects.Count && lastMaxHPEffects.Contains(effects[index]))
            index++;
        return index;
    }

    /// <summary>By the smallest rate that gives back at least the present hit points: rounding takes none away.</summary>
    private void Rescale(BattleEntity entity, long max)
    {
        var hitPoint = entity.HitPoint;
        var rate = RateOf(hitPoint);
        // Whole-number division can round the rate too low. With a multiplier of 10000, 1 hit
        // point of 30000 gives 0, 2 still give 0, and 3 give 1, which is enough. The cap on tries
        // also ends the search when lastMaxHP is below 1 and the rate stays 0.
        for (var more = 1; more <= RatioTries && lastMaxHP * rate < hitPoint; more++)
            rate = RateOf(hitPoint + more);
        var scaled = Math.Max(0, max * rate);
        // Scaling alone doesn't bring an entity that has hit points down to 0 while the maximum is
        // at least 1.
        if (max >= 1 && hitPoint >= 1 && scaled == 0)
            scaled = 1;
        if (scaled != hitPoint)
            entity.AddHitPoint(scaled - hitPoint);
        lastMaxHP = max;
    }

    private BasisPoint RateOf(long hitPoint) => new(lastMaxHP >= 1 ? hitPoint * BasisPoint.Multiplier / lastMaxHP : 0);

    /// <summary>
    /// This and the questions below look at RuntimeEffects only: effects from ApplyEffects or
    /// equipment aren't found.
    /// </summary>
    public bool HasLogicEffectTemplateId(string templateId) => RuntimeEffects.CountTemplate(templateId) > 0;

    public int GetLogicEffectTemplateIdCount(string templateId) => RuntimeEffects.CountTemplate(templateId);

    public int GetLogicEffectGroupIdCount(List<string>? groupIdList) => RuntimeEffects.CountGroups(groupIdList);

    public bool HasLogicEffect(string groupId) => RuntimeEffects.HasGroup(groupId);

    public bool HasLogicEffect(int skillId, string groupId) => RuntimeEffects.HasGroup(skillId, groupId);

    public bool HasLogicEffect(LogicEffectCategory category) => RuntimeEffects.CountCategory(category) > 0;

    public int GetLogicEffectCategoryCount(LogicEffectCategory category) => RuntimeEffects.CountCategory(category);
}
